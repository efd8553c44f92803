/*
 * Keeps a table of exchange rates, renews it by download once it is out of date, and remembers the
 * rate found for a pair of currencies. ConvertValue answers from its own map or asks
 * GetCurrencies, which passes on the current table or starts Download first. The built-in text,
 * the saved file and the downloaded document all go through setContent, which replaces the table
 * when the text can be used. A failed download is reported, and the callback still gets the table
 * there was before.
 */
#include "shop/rates/CurrencyRates.h"

#include "engine/files/DataFolder.h"
#include "engine/files/SafeFile.h"
#include "engine/net/HttpClient.h"
#include "online/ServiceEndpoints.h"
#include "shop/purchases/IAPManager.h"
#include "state/Clock.h"
#include "state/outside/Reporting.h"

#include <cmath>

namespace Purrfold {

namespace {

// Every new content starts from this table, so there are rates before a file or a download was
// read. Its date is long past, so GetCurrencies takes it for expired and tries a download if there
// is an address.
constexpr std::string_view DEFAULT_CONTENT =
    R"({"src":"USD","updated":"2020-06-17T04:01:23.141313555Z","rates":[
     {"cur":"CHF","value":0.9505435751202993}, {"cur":"TRY","value":6.858670468722152},
     {"cur":"AUD","value":1.457494207806095}, {"cur":"NZD","value":1.552307966494386},
     {"cur":"GBP","value":0.8022455890215647}, {"cur":"CNY","value":7.088308679379789},
     {"cur":"HKD","value":7.7501336660131885}, {"cur":"INR","value":76.34378898592051},
     {"cur":"ZAR","value":17.406344680092673}, {"cur":"EUR","value":0.8911067545891997},
     {"cur":"BGN","value":1.742826590625557}, {"cur":"SEK","value":9.40340402780253},
     {"cur":"ISK","value":136.78488682944214}, {"cur":"ILS","value":3.458474425236143},
     {"cur":"MYR","value":4.27802530743183}, {"cur":"SGD","value":1.3938691855284262},
     {"cur":"IDR","value":14085.002673320263}, {"cur":"NOK","value":9.542238460167527},
     {"cur":"CAD","value":1.356086259133844}, {"cur":"THB","value":31.124576724291565},
     {"cur":"CZK","value":23.782748173231152}, {"cur":"KRW","value":1211.2457672429157},
     {"cur":"MXN","value":22.511851719836034}, {"cur":"HUF","value":308.2694706825877},
     {"cur":"RUB","value":69.69016218142933}, {"cur":"BRL","value":5.323293530564961},
     {"cur":"PHP","value":50.17109249688112}, {"cur":"JPY","value":106.93281055070396},
     {"cur":"DKK","value":6.643735519515237}, {"cur":"PLN","value":3.9785243272143997},
     {"cur":"RON","value":4.312332917483514}, {"cur":"HRK","value":6.724558902156478}
]})";

// Refuses NaN, infinity, zero and negative numbers.
bool IsPossible(double rate) {
    return std::isfinite(rate) && rate > 0;
}

} // namespace

// ---- The rates

double CurrenciesUSDtoXXXContent::Rate(std::string_view code) const {
    // The source currency needs no entry of its own in the list: one unit of it is worth one.
    if (code == _info.src) return 1;
    const auto found = std::ranges::find(_info.rates, code, &CurrencyInfoItem::cur);
    return found == _info.rates.end() ? std::numeric_limits<double>::quiet_NaN() : found->value;
}

Result<Done> CurrenciesUSDtoXXXContent::setContent(std::string_view document) {
    // Parsed into a separate object, so that a failure on the way leaves _info as it was.
    CurrenciesInfo read;
    if (const auto parsed = FromJson(document, read); !parsed) return Failure{parsed.Reason()};
    if (read.src.empty() || read.rates.empty() || read.updated == UtcDate())
        return Failure{"a part of the document is missing"};
    // Rate still reads the old table here, so this must come before the move into _info. If EUR
    // arrives as 0 and 0.89 was known, 0.89 stays. A currency that was not known before gets NaN,
    // and the next step erases it. One that the new document leaves out is not carried over.
    for (CurrencyInfoItem& item : read.rates)
        if (!IsPossible(item.value)) item.value = Rate(item.cur);
    std::erase_if(read.rates, [](const CurrencyInfoItem& item) { return !IsPossible(item.value); });
    _info = std::move(read);
    return Done{};
}

void CurrenciesUSDtoXXXContent::ApplyDefaults() {
    if (const auto read = setContent(DEFAULT_CONTENT); !read) LogError("[CurrencyRates] " + read.Reason());
}

// ---- Their file and their document

std::filesystem::path USDCoursesFactory::SavedFilePath() {
    return Service<DataFolder>() / SaveName;
}

std::string USDCoursesFactory::GetRemoteFilePath() {
    const std::string base = ServiceEndpoints::GetCDN();
    return base.empty() ? "" : base + ServiceEndpoints::CURRENCY_SERVICE_RELATIVE_PATH;
}

CurrenciesUSDtoXXXContent USDCoursesFactory::Load() const {
    // Filled with the built-in rates already, so a missing or unreadable file still yields a
    // table, with IsStored false.
    CurrenciesUSDtoXXXContent content;
    const SafeFile file(SavedFilePath());
    if (!file.Exists()) return content;
    const auto text = file.Read();
    const auto read = text ? content.setContent(*text) : Result<Done>(Failure{text.Reason()});
    content.IsStored = bool(read);
    if (read)
        LogInfo("LOAD Currencies: " + SavedFilePath().string());
    else
        LogWarning("[CurrencyRates] " + SavedFilePath().string() + ": " + read.Reason());
    return content;
}

void USDCoursesFactory::Save(const CurrenciesUSDtoXXXContent& content) {
    // Set before the file is written: if writing fails, the new rates still serve for this run.
    _current = content;
    if (const auto written = SafeFile(SavedFilePath()).Write(content.ToDocument()); !written)
        LogWarning("[CurrencyRates] " + written.Reason());
}

void USDCoursesFactory::GetCurrencies(Callback callback) {
    if (!_current) _current = Load();
    // A table dated the 17th at 04:01 is expired after 04:01 on the 18th. Without an address the
    // old one goes on serving. The file is read at the first call, and later calls use _current.
    if (_current->Date().PlusDays(EXPIRE_DAYS_COUNT) < Now() && !GetRemoteFilePath().empty()) {
        _download = Spawn(Download(std::move(callback)));
        return;
    }
    // Save assigns to _current, so it is handed a copy and not a reference to that same object.
    if (!_current->IsStored) Save(CurrenciesUSDtoXXXContent(*_current));
    callback(*_current);
}

Task<> USDCoursesFactory::Download(Callback callback) {
    // The time makes the address differ from one second to the next, so a cache on the way doesn't
    // answer with an old document.
    const std::string address = GetRemoteFilePath() + "?ts=" + std::to_string(NowSeconds());
    LogInfo("Download Currency File " + address);
    HttpRequest request = HttpRequest::Get(address);
    request.timeLimit = RealSeconds{10};
    const HttpResponse answer = co_await Service<HttpClient>().Send(std::move(request));
    std::string error = answer.outcome == HttpOutcome::Success ? "" : answer.error;
    // A successful answer with an empty text is no error and changes nothing. After a failure the
    // table keeps its old date, so the next GetCurrencies tries again.
    if (error.empty() && !answer.text.empty())
        if (const auto read = _current->setContent(answer.text); !read) error = read.Reason();
    if (!error.empty()) Service<IGameLogging>().OnErrorExpected("GET_CURRENCY_FILE_ERROR", error);
    Save(CurrenciesUSDtoXXXContent(*_current));
    callback(*_current);
}

// ---- Exchange

void CurrencyExchangeVO::SetCurrencyExchangeValue(double value) {
    // A new object holds NaN, so an unknown rate leaves HasCurrencyExchangeValue false. NaN is not
    // equal to itself, hence isnan and no comparison.
    if (std::isnan(value) && std::isnan(_value)) return;
    _value = value;
    _hasValue = true;
}

// The number is the rate of the product's own currency; toCode goes into the key alone. A price in
// EUR asked for with "USD" is kept under "EUR_USD".
void CurrencyExchange::ConvertValue(const Product& product, const std::string& toCode, Callback callback) {
    const std::string key = product.IsoCurrencyCode + "_" + toCode;
    // The answer may come after a download, when the caller's product is gone, so it carries a
    // copy. It also holds this object, which must live until then.
    const auto answer = [this, key, asked = std::make_shared<const Product>(product), callback] {
        CurrencyExchangeVO& known = _known[key];
        known.Product = asked;
        if (callback) callback(known);
    };
    // A known pair is not asked for again, even if the rates were renewed since.
    if (_known.contains(key)) return answer();
    Service<USDCoursesFactory>().GetCurrencies(
        [this, key, code = product.IsoCurrencyCode, answer](const CurrenciesUSDtoXXXContent& rates) {
            CurrencyExchangeVO value;
            value.code = code;
            value.SetCurrencyExchangeValue(rates.Rate(code));
            _known[key] = value;
            answer();
        });
}

const CurrencyExchangeVO* CurrencyExchange::GetCurrencyExchangeValue(const std::string& fromCode,
                                                                     const std::string& toCode) const {
    // The entries of a map don't move, so the pointer stays good when other pairs are added. It is
    // null until the pair was answered.
    const auto found = _known.find(fromCode + "_" + toCode);
    return found == _known.end() ? nullptr : &found->second;
}

} // namespace Purrfold
