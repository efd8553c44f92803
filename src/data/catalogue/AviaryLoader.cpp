/*
 * Reads the upgrade states, then the aviaries that own them, and answers lookups by aviary and
 * state name. The states come first because LoadAviaries copies their list into each aviary.
 * Aviaries, lists and links all share pointers to the records in _states, so these must stay put
 * while the loader lives.
 */
#include "data/catalogue/AviaryLoader.h"

#include "data/catalogue/RecordReader.h"

namespace Purrfold {

AviaryLoader::AviaryLoader() {
    LoadStates();
    LoadAviaries();
    // Each entry was made along with its first state, so front() has something to return.
    for (const auto& [name, states] : _states)
        if (!_aviaries.Contains(name))
            ReportGap("Unknown aviary name " + name + " in aviary state " + states.inOrder.front()->Name);
}

const AviaryLoader::States* AviaryLoader::FindStates(std::string_view aviaryName) const {
    const auto states = _states.find(aviaryName);
    return states == _states.end() ? nullptr : &states->second;
}

void AviaryLoader::LoadStates() {
    // Only rows that stand together follow each other.
    States* previous = nullptr;
    std::string previousName;
    ReadTable("aviary_states", [&](const RecordReader& row) {
        AviaryStateData state;
        state.Name = row.Text(0);
        const std::string aviary = row.Text(1);
        state.ItemName = row.Name(2, NameKind::Item);
        state.Image = row.Image(3);
        state.StarCount = row.Int(4);
        state.Cost = row.Money(5);

        // Adding to a std::map does not move its other entries, so the previous pointer stays good
        // when a new aviary appears.
        States* states = &_states[aviary];
        const AviaryStateData& added = states->byName.Set(state.Name, state);
        states->inOrder.push_back(&added);
        // Rows s1, s2 of one aviary give next["s1"] = s2. With another aviary's row between them,
        // s1 gets no follower, though both remain in inOrder.
        if (previous == states) states->next[previousName] = &added;
        previous = states;
        previousName = added.Name;
    });
}

void AviaryLoader::LoadAviaries() {
    ReadTable("aviaries", [this](const RecordReader& row) {
        const std::string name = row.Text(0);
        const States* states = FindStates(name);
        if (!states) {
            // The aviary is left out after the report, so Get does not find it.
            ReportFault("No states for aviary " + name);
            return;
        }
        _aviaries.Set(name, AviaryData{name, row.TextKey(1), row.TextKey(2), states->inOrder});
    });
}

const AviaryStateData* AviaryLoader::GetState(std::string_view aviaryName, std::string_view stateName) const {
    const States* states = FindStates(aviaryName);
    return states ? states->byName.Find(stateName) : nullptr;
}

const AviaryStateData* AviaryLoader::GetNextState(std::string_view aviaryName,
                                                  std::string_view stateName) const {
    const States* states = FindStates(aviaryName);
    // An unknown aviary, an unknown state and a state without a follower all give null.
    if (!states) return nullptr;
    const auto next = states->next.find(stateName);
    return next == states->next.end() ? nullptr : next->second;
}

} // namespace Purrfold
