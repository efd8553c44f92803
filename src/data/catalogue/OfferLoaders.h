// Special offers, showcases, the groups that choose among them, subscriptions and timed chests.
#pragma once

#include "data/catalogue/OfferData.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/RawTable.h"

namespace Purrfold {

class SpecialOfferLoader : public CatalogueLoader<SpecialOfferLoader> {
public:
    SpecialOfferLoader();
    const SpecialOfferData* Get(std::string_view name) const { return _offers.Find(name); }
    const std::vector<SpecialOfferData*>& GetAll() const { return _offers.InOrder(); }
    // Offers with a date that run now, without those of events.
    std::vector<std::string> GetStartToDateOfferNames() const;

private:
    NameMap<SpecialOfferData> _offers;
};

class OfferGroupsConditionsPriorityLoader : public CatalogueLoader<OfferGroupsConditionsPriorityLoader> {
public:
    OfferGroupsConditionsPriorityLoader();
    const ConditionPriorityData* Get(std::string_view conditionId) const {
        return _conditions.Find(conditionId);
    }
    // By rising priority number.
    const std::vector<const ConditionPriorityData*>& GetAll() const { return _byPriority; }

private:
    NameMap<ConditionPriorityData> _conditions;
    std::vector<const ConditionPriorityData*> _byPriority;
};

class OfferGroupsLoader : public CatalogueLoader<OfferGroupsLoader> {
public:
    OfferGroupsLoader();
    const OfferGroupsData* Get(std::string_view offerGroupId) const { return _groups.Find(offerGroupId); }

private:
    NameMap<OfferGroupsData> _groups;
};

class OffersShowcaseLoader : public CatalogueLoader<OffersShowcaseLoader> {
public:
    OffersShowcaseLoader();
    const OffersShowcaseData* Get(std::string_view id) const { return _showcases.Find(id); }
    bool Contains(std::string_view id) const { return _showcases.Contains(id); }
    const std::vector<OffersShowcaseData*>& GetAll() const { return _showcases.InOrder(); }
    std::vector<const OffersShowcaseData*> GetStartToDateShowcases() const;

private:
    NameMap<OffersShowcaseData> _showcases;
};

// Pictures with a line of text, shown on chests and cards.
class ShowcaseTagsLoader : public CatalogueLoader<ShowcaseTagsLoader> {
public:
    ShowcaseTagsLoader();
    // None for an unknown tag and for one without lines.
    const std::vector<TextImage>* Get(std::string_view tagName);
    std::vector<std::string> Names() const;
    // The texts are translated anew at their next use: for a change of language.
    void ClearCache() { _read.clear(); }

private:
    RawTable _table;
    std::map<std::string, std::vector<TextImage>, std::less<>> _read;
};

class SubscriptionsLoader : public CatalogueLoader<SubscriptionsLoader> {
public:
    SubscriptionsLoader();
    const SubscriptionData* Get(int presetId) const;
    const std::vector<SubscriptionData>& GetAll() const { return _subscriptions; }

private:
    std::vector<SubscriptionData> _subscriptions;
};

class TimedChestLoader : public CatalogueLoader<TimedChestLoader> {
public:
    TimedChestLoader();
    const TimedChestData* Get(std::string_view name) const { return _chests.Find(name); }

private:
    NameMap<TimedChestData> _chests;
};

} // namespace Purrfold
