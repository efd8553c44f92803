// How much of each currency a US dollar is worth, asked for once a day at most and kept in a file.
//
//     Service<USDCoursesFactory>().GetCurrencies([](const auto& rates) { Use(rates.Rate("EUR")); });
#pragma once

#include "engine/time/Task.h"
#include "state/save/Json.h"
#include "state/save/JsonForms.h"

#include <filesystem>
#include <functional>
#include <limits>

namespace Purrfold {

struct CurrencyInfoItem {
    std::string cur;
    double value = 0; // units of it for one dollar

    template <class Archive> void Fields(Archive& a) {
        a("cur", cur);
        a("value", value);
    }
};

// The document, as it comes and as it is kept.
struct CurrenciesInfo {
    std::string src; // the currency that the others are measured by
    UtcDate updated;
    std::vector<CurrencyInfoItem> rates;

    template <class Archive> void Fields(Archive& a) {
        a("src", src);
        a("updated", updated);
        a("rates", rates);
    }
};

class CurrenciesUSDtoXXXContent {
public:
    CurrenciesUSDtoXXXContent() { ApplyDefaults(); }

    const std::string& Code() const { return _info.src; }
    ServerTime Date() const { return _info.updated; }
    const std::vector<CurrencyInfoItem>& Currencies() const { return _info.rates; }
    bool IsStored = false; // read from the file

    double Rate(std::string_view code) const; // NaN: unknown
    // A document that is cut changes nothing. A rate that can't be true, such as 0, leaves the one before.
    Result<Done> setContent(std::string_view document);
    void ApplyDefaults();
    std::string ToDocument() const { return ToJson(_info); }

private:
    CurrenciesInfo _info;
};

class USDCoursesFactory {
public:
    static constexpr const char* SaveName = "Currencies.gd";
    static constexpr int EXPIRE_DAYS_COUNT = 1;
    using Callback = std::function<void(const CurrenciesUSDtoXXXContent&)>;

    // At once when they are of today. Of several that wait for a download only the last one is called.
    void GetCurrencies(Callback callback);
    CurrenciesUSDtoXXXContent Load() const;
    void Save(const CurrenciesUSDtoXXXContent& content);
    static std::string GetRemoteFilePath(); // empty: nowhere
    static std::filesystem::path SavedFilePath();
    void StopDownload() { _download.Disconnect(); }

private:
    Task<> Download(Callback callback);

    std::optional<CurrenciesUSDtoXXXContent> _current;
    Connection _download;
};

struct Product;

struct CurrencyExchangeVO {
    std::string code = "NA";
    std::shared_ptr<const Purrfold::Product> Product; // the one that was asked for last

    double CurrencyExchangeValue() const { return _value; }
    void SetCurrencyExchangeValue(double value);
    bool HasCurrencyExchangeValue() const { return _hasValue; }

private:
    double _value = std::numeric_limits<double>::quiet_NaN();
    bool _hasValue = false;
};

// What a dollar is worth in the currency of a product's price.
class CurrencyExchange {
public:
    using Callback = std::function<void(const CurrencyExchangeVO&)>;

    void ConvertValue(const Product& product, const std::string& toCode, Callback callback = {});
    const CurrencyExchangeVO* GetCurrencyExchangeValue(const std::string& fromCode,
                                                       const std::string& toCode) const;

private:
    std::map<std::string, CurrencyExchangeVO> _known; // by "EUR_USD"
};

} // namespace Purrfold
