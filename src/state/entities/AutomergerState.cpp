/*
 * Holds the status and experience of one automerger and tells listeners when they change. Its
 * level is not stored: the getters work it out from the experience and the level list of its
 * type's leveling model. Changing either the experience or the settings therefore changes what
 * they return.
 */
#include "state/entities/AutomergerState.h"

#include "data/settings/AutomergerSettings.h"
#include "state/save/Json.h"

namespace Purrfold {

AutomergerState::AutomergerState(std::string typeName, AutomergerStatus status, int stamina, int experience,
                                 std::vector<std::string> itemsDisabledFromMerge, BoardPosition position)
    : TypeName(std::move(typeName))
    , Stamina(stamina)
    , ItemsDisabledFromMerge(std::move(itemsDisabledFromMerge))
    , Position(position)
    , _status(status)
    , _experience(experience) {}

void AutomergerState::SetStatus(AutomergerStatus status) {
    // Told before the field is written, so a listener can still read the old status from the
    // object. Setting the same status again tells nobody.
    if (status != _status) StatusChangedEvent(status);
    if (status == AutomergerStatus::SLEEP) ResourceSpent = 0;
    _status = status;
}

void AutomergerState::SetExperience(int experience) {
    // Must be read before the experience is overwritten, because the level is derived from it.
    const auto* before = GetLevelData();
    const auto* last = GetLastLevelData();
    _experience = experience;
    ResourceSpent += experience;
    // Running past the last level in one leap is the way to it as well.
    const bool reached = before && experience >= before->NextLevelExp;
    // With levels ending at 10 and 30, going from 5 to 12 or from 5 to 40 upgrades, and so does
    // going from 12 to exactly 30. From 30 to 31 does not, since the last level was already
    // complete. The last level exists whenever a level was found before.
    if (reached && (experience <= last->NextLevelExp || before != last)) UpgradeEvent(*this);
    ExperienceChangedEvent(experience);
}

const AutomergerTypeSettings* AutomergerState::GetTypeData() const {
    return Service<IAutomergerTypeSettingsProvider>().GetSetting(TypeName);
}

namespace {

using Levels = std::vector<const AutomergerLevelSettings*>;

// The shared empty list lets callers loop without a null check when the type or its leveling model
// is unknown.
const Levels& LevelsOf(const AutomergerState& state) {
    static const Levels none;
    const auto* type = state.GetTypeData();
    const Levels* levels =
        type ? Service<IAutomergerLevelSettingsProvider>().GetSettingsByModel(type->LevelingModel) : nullptr;
    return levels ? *levels : none;
}

// Matches the level's number, not its place in the list, so a gap in the numbering gives null.
const AutomergerLevelSettings* FindLevel(const AutomergerState& state, int steps) {
    const auto* current = state.GetLevelData();
    if (!current) return nullptr;
    for (const auto* level : LevelsOf(state))
        if (level->Level == current->Level + steps) return level;
    return nullptr;
}

} // namespace

// Takes the first level whose end is still ahead, so the list has to be in ascending order. With
// ends at 10 and 30, experience 10 is already in the second level, and 30 or more stays in the
// last.
const AutomergerLevelSettings* AutomergerState::GetLevelData() const {
    for (const auto* level : LevelsOf(*this))
        if (level->NextLevelExp > _experience) return level;
    return GetLastLevelData();
}

const AutomergerLevelSettings* AutomergerState::GetLastLevelData() const {
    const Levels& levels = LevelsOf(*this);
    return levels.empty() ? nullptr : levels.back();
}

const AutomergerLevelSettings* AutomergerState::GetNextLevelData() const {
    return FindLevel(*this, 1);
}
const AutomergerLevelSettings* AutomergerState::GetPrevLevelData() const {
    return FindLevel(*this, -1);
}

const AutomergerViewSettings* AutomergerState::GetViewData() const {
    const auto* level = GetLevelData();
    return level ? Service<IAutomergerViewSettingsProvider>().GetSetting(level->AnimKey) : nullptr;
}

void AutomergerState::ProceedRemove() {
    RemoveFromBoard(*this);
}

template <class Archive> void AutomergerState::Fields(Archive& a) {
    a("ID", ID);
    a("TypeName", TypeName);
    a("Status", _status);
    a("Stamina", Stamina);
    a("Experience", _experience);
    a("ItemsDisabledFromMerge", ItemsDisabledFromMerge);
    a("X", Position.X);
    a("Y", Position.Y);
    a("Z", Position.Z);
}
// The template's body is visible only here, so both archives must be instantiated here for other
// sources to link.
template void AutomergerState::Fields(JsonWriter&);
template void AutomergerState::Fields(JsonReader&);

} // namespace Purrfold
