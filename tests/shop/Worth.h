// What things are worth in coins to somebody at home who merges and sells as cleverly as he can.
#pragma once

#include "data/ConditionSources.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/GoodsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/RewardChoosers.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/ChoicesLoader.h"
#include "data/rewards/ComboResultData.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"

#include <algorithm>
#include <map>
#include <numeric>

namespace Purrfold {

// What a gem costs in the shop, at best.
constexpr double shopGem = 2500. / 45;
// Were gems traded at this price, nobody would earn by any exchange of coins, gems, fish and things. So no
// chain of exchanges leads back to its beginning with a profit. Between 300 and 500 it holds.
constexpr double fairGem = 400;

class Worth {
public:
    explicit Worth(double coinsForAGem)
        : _coinsForAGem(coinsForAGem) {}

    // Stones, carrots and stars buy nothing that can be sold.
    double OfMoney(const MoneyList& money) const {
        double sum = 0;
        for (const StuffMoney& one : money)
            sum += one.GetCount() * (one.Name == MoneyName::COINS  ? 1
                                     : one.Name == MoneyName::GEMS ? _coinsForAGem
                                                                   : 0);
        return sum;
    }
    double Of(const StuffList& stuffs) {
        double sum = 0;
        for (const auto& stuff : stuffs)
            if (const auto money = As<StuffMoney>(stuff))
                sum += OfMoney({*money});
            else if (const auto item = As<StuffItem>(stuff))
                sum += item->GetCount() * OfItem(item->Name);
            else if (const auto cat = As<StuffCat>(stuff))
                sum += cat->GetCount() * OfCat(cat->Name);
            else if (const auto good = As<StuffGood>(stuff); good && good->GetData())
                sum += Of({good->GetData()->Stuff});
        return sum;
    }
    double OfReward(const std::string& name) {
        const RewardData* reward = RewardLoader::Instance().Get(name);
        if (!reward) return 0;
        constexpr int draws = 300;
        double sum = 0;
        for (int i = 0; i < draws; ++i) {
            sum += Of(RewardCompiler::CompileRewardStuff(*reward)) / draws;
            if (const auto choice = RewardCompiler::CompileChoiceStuff(*reward))
                sum += OfBest(*choice) / draws;
        }
        return sum;
    }
    double OfItem(const std::string& name) {
        const auto [known, isNew] = _known.try_emplace(name, 0);
        const ItemData* item = ItemLoader::Instance().Get(name);
        if (!isNew || !item) return known->second;
        double worth = OfMoney(item->SellCost);
        if (item->MergeResult)
            worth =
                std::max(worth, OfMerge(OfItem(item->MergeResult->GetOne()), item->MergeBonusResult.get()));
        if (item->Disposable && item->DropReward) {
            double inside = -OfMoney(item->DropRewardCost);
            for (const std::string& reward : item->DropReward->Get())
                inside += OfReward(reward);
            worth = std::max(worth, inside);
        }
        return _known[name] = worth;
    }

private:
    // Five make two, each with its bonus; a merge may be one of a long chain.
    double OfMerge(double next, const MergeResultData* bonuses) {
        constexpr int merged = 5, made = 2;
        if (bonuses)
            for (const MergeResultData::Item& bonus : bonuses->List)
                next += OfReward(bonus.Result);
        return (made * next + OfReward("combo_3")) / merged;
    }
    double OfCat(const std::string& name) {
        const CatData* cat = CatLoader::Instance().Get(name);
        if (!cat) return 0;
        const std::string next = name.substr(0, name.size() - 1) + std::to_string(cat->Level + 1);
        return std::max(OfMoney(cat->SellCost), 0.4 * OfCat(next));
    }
    double OfBest(const RewardCompiler::Choice& choice) {
        std::vector<double> worths;
        for (const auto& stuff : choice.Items)
            worths.push_back(Of({stuff}));
        std::ranges::sort(worths, std::greater());
        worths.resize(std::min(worths.size(), std::size_t(choice.Count)));
        return std::accumulate(worths.begin(), worths.end(), 0.);
    }

    const double _coinsForAGem;
    std::map<std::string, double> _known;
};

} // namespace Purrfold
