/*
 * Checks the exchange rates against a pretend server inside the test. It answers each request with
 * the text in document and counts it in asked, so a test can tell a rate that was fetched from one
 * that was remembered. A test sets document, asks a factory for a rate, lets frames run until the
 * answer is in, and then compares. A second factory on the same data folder shows what is left
 * when the first one's memory plays no part.
 */
#include "shop/ShopGame.h"
#include "shop/rates/CurrencyRates.h"

#include <cmath>
#include <cstdlib>

using namespace Purrfold;

namespace {

constexpr const char* cdn = "https://docs.purrfold.invalid/";

struct CurrencyRateTest : testing::Test {
    TestFolder data;
    ShopGame game{data.path};
    std::string document; // what the server has
    int asked = 0;
    // Declared last, so it is destroyed first, while the members its handler reaches through this
    // still exist.
    Connection serving;

    CurrencyRateTest() {
        ::setenv("PURRFOLD_CDN", cdn, 1);
        serving = Service<HttpClient>().Serve(cdn, [this](const HttpRequest&) {
            ++asked;
            return HttpAnswer{.status = document.empty() ? 500 : 200, .text = document};
        });
    }
    ~CurrencyRateTest() override { ::unsetenv("PURRFOLD_CDN"); }

    double Rate(const std::string& code, USDCoursesFactory& factory) {
        // Stays at -1 when no answer comes within the ten frames, which differs from the NaN of an
        // unknown currency.
        double rate = -1;
        factory.GetCurrencies([&](const CurrenciesUSDtoXXXContent& rates) { rate = rates.Rate(code); });
        game.Frames(10);
        return rate;
    }
    static std::string Document(const std::string& updated, const std::string& rates) {
        return R"({"src":"USD","updated":")" + updated + R"(","rates":[)" + rates + "]}";
    }
};

TEST_F(CurrencyRateTest, RatesAreAskedForOnceADayAndOutliveTheRun) {
    document = Document("2027-01-15T07:00:00Z", R"({"cur":"EUR","value":0.5},{"cur":"CHF","value":0.9})");
    USDCoursesFactory factory;
    EXPECT_EQ(Rate("EUR", factory), 0.5);
    EXPECT_EQ(Rate("USD", factory), 1);
    EXPECT_TRUE(std::isnan(Rate("XYZ", factory)));
    EXPECT_EQ(asked, 1);
    USDCoursesFactory next;
    EXPECT_EQ(Rate("CHF", next), 0.9);
    EXPECT_EQ(asked, 1);
    // 25 hours, just past the day for which the rates are kept.
    game.Wait(25 * 3600);
    Rate("CHF", next);
    EXPECT_EQ(asked, 2);
}

TEST_F(CurrencyRateTest, WhatCannotBeTrueLeavesTheLastGoodRate) {
    USDCoursesFactory factory;
    document = Document("2027-01-14T06:00:00Z", R"({"cur":"EUR","value":0.5},{"cur":"CHF","value":0.9})");
    EXPECT_EQ(Rate("EUR", factory), 0.5);
    // The zero for EUR is refused, yet 0.8 for CHF is taken from the same document: each entry is
    // judged by itself.
    document = Document("2027-01-14T06:00:00Z", R"({"cur":"EUR","value":0},{"cur":"CHF","value":0.8})");
    EXPECT_EQ(Rate("EUR", factory), 0.5);
    EXPECT_EQ(Rate("CHF", factory), 0.8);
    // The list is built before the loop overwrites document, so the second text is the first 60
    // characters of a good one.
    for (const std::string& broken : {std::string(), std::string(document, 0, 60), Document("", ""),
                                      std::string("{}"), std::string("<html>")}) {
        document = broken;
        EXPECT_EQ(Rate("CHF", factory), 0.8) << broken;
    }
    USDCoursesFactory next;
    EXPECT_EQ(next.Load().Rate("CHF"), 0.8);
}

TEST_F(CurrencyRateTest, AProductsPriceIsConvertedFromMemoryTheSecondTime) {
    document = Document("2027-01-15T07:00:00Z", R"({"cur":"EUR","value":0.5})");
    Product cheap, dear;
    cheap.IsoCurrencyCode = dear.IsoCurrencyCode = "EUR";
    dear.Id = "dear";
    CurrencyExchange exchange;
    exchange.ConvertValue(cheap, "USD");
    game.Frames(10);
    std::string told;
    exchange.ConvertValue(dear, "USD", [&](const CurrencyExchangeVO& value) { told = value.Product->Id; });
    // No frame has run since the call, so the callback came from within ConvertValue.
    EXPECT_EQ(told, "dear");
    EXPECT_EQ(exchange.GetCurrencyExchangeValue("EUR", "USD")->CurrencyExchangeValue(), 0.5);
    EXPECT_EQ(asked, 1);
    dear.IsoCurrencyCode = "XYZ";
    exchange.ConvertValue(dear, "USD");
    EXPECT_FALSE(exchange.GetCurrencyExchangeValue("XYZ", "USD")->HasCurrencyExchangeValue());
}

} // namespace
