// Automergers, the helpers that merge by themselves: what can be unlocked, what each level can do and how it
// looks.
#pragma once

#include "data/catalogue/CatalogueEntry.h"
#include "data/settings/Settings.h"

namespace Purrfold {

struct AutomergerTypeSettings {
    std::string TypeName, TemplateName;
    int UnlockCatPower = 0; // from here on it is free
    MoneyList UnlockCost;
    std::string LevelingModel;
    Color EffectColor1, EffectColor2, HighlightColor;

    std::string GetTemplate() const { return "Prefabs/Cats/" + TemplateName; }
};

struct AutomergerLevelSettings {
    std::string LevelingModel;
    int Level = 0;
    Purrfold::Rarity Rarity = Purrfold::Rarity::NONE;
    std::vector<std::string> ItemsToMergeTags; // with those of all earlier levels
    int NextLevelExp = 0;
    std::string AnimKey;
    std::vector<std::string> UpgradeBonusRewards;
    float MoveSpeed = 0, MergeTimeMultiplyer = 0;
};

// An entry of the collection book, named by its type.
struct AutomergerViewSettings final : ICollectionItemData {
    std::string AnimKey; // such as "bunny_2": its kind and how far it has grown
    std::string AutomergerType;
    float ColliderRadius = 0, ColliderYPos = 0; // of the circle that is tapped, in pixels

    std::string Skeleton() const;
};

class IAutomergerTypeSettingsProvider : public ISettings {
public:
    virtual const std::vector<AutomergerTypeSettings*>& GetSettings() const = 0;
    virtual const AutomergerTypeSettings* GetSetting(std::string_view typeName) const = 0;
};
class IAutomergerLevelSettingsProvider : public ISettings {
public:
    virtual const std::vector<const AutomergerLevelSettings*>& GetSettings() const = 0;
    // None for an unknown model.
    virtual const std::vector<const AutomergerLevelSettings*>*
    GetSettingsByModel(std::string_view levelingModel) const = 0;
    // The first level that can merge any of these; throws when none can.
    virtual int GetLevelByTags(std::string_view modelName, const std::vector<std::string>& tags) const = 0;
};
class IAutomergerViewSettingsProvider : public ISettings {
public:
    virtual const std::vector<AutomergerViewSettings*>& GetSettings() const = 0;
    virtual const AutomergerViewSettings* GetSetting(std::string_view animKey) const = 0;
};

class CSVResourceAutomergerTypeSettingsProvider final
    : public SettingsProvider<IAutomergerTypeSettingsProvider> {
public:
    const std::vector<AutomergerTypeSettings*>& GetSettings() const override { return _types.InOrder(); }
    const AutomergerTypeSettings* GetSetting(std::string_view typeName) const override {
        return _types.Find(typeName);
    }

protected:
    void Load() override;

private:
    NameMap<AutomergerTypeSettings> _types;
};

class CSVResourceAutomergerLevelSettingsProvider final
    : public SettingsProvider<IAutomergerLevelSettingsProvider> {
public:
    const std::vector<const AutomergerLevelSettings*>& GetSettings() const override { return _all; }
    const std::vector<const AutomergerLevelSettings*>*
    GetSettingsByModel(std::string_view levelingModel) const override {
        return _byModel.Find(levelingModel);
    }
    int GetLevelByTags(std::string_view modelName, const std::vector<std::string>& tags) const override;

protected:
    void Load() override;

private:
    std::vector<std::unique_ptr<AutomergerLevelSettings>> _levels;
    std::vector<const AutomergerLevelSettings*> _all;
    NameMap<std::vector<const AutomergerLevelSettings*>> _byModel;
};

class CSVResourceAutomergerViewSettingsProvider final
    : public SettingsProvider<IAutomergerViewSettingsProvider> {
public:
    const std::vector<AutomergerViewSettings*>& GetSettings() const override { return _views.InOrder(); }
    const AutomergerViewSettings* GetSetting(std::string_view animKey) const override {
        return _views.Find(animKey);
    }

protected:
    void Load() override;

private:
    NameMap<AutomergerViewSettings> _views;
};

} // namespace Purrfold
