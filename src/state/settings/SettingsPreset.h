// The player's settings, in "Settings.json" among the saves. One record for the whole run; switches change it
// in memory until somebody saves.
#pragma once

#include "data/texts/Culture.h"
#include "engine/base/Signal.h"

#include <string>

namespace Purrfold {

enum class Graphics { Auto = 0, High = 1, Low = 2 };

class SettingsPreset {
public:
    static SettingsPreset& GameSettings(); // read at the first asking
    // What a new player gets, from the game's own files.
    static SettingsPreset DefaultSettings();

    bool sound = true, music = true;
    bool tutorial = true;  // a hand points at what to do next; never saved, so a new start shows it again
    bool purchases = true; // real money and gems can be spent
    bool notifications = true;
    Purrfold::Language language = Purrfold::Language::Russian;
    Purrfold::Graphics graphics = Purrfold::Graphics::Auto;
    bool sellConfirm = true, tapConfirm = true;
    bool preferCatFiveMerges = true; // cats wait for five alike
    bool allowChainReactions = true;
    bool onlyOverlapMerge = true; // in the camp an item merges only when dropped onto a like one

    static Signal<>& OnLanguageChanged();
    static Signal<>& OnGraphicsChanged();

    void Initialize(); // applies the whole record at the start of the game
    void Save() const;

    void EnableSound(bool on);
    void EnableMusic(bool on);
    void EnableNotifications(bool on);
    void SetLocalization(std::string_view languageName);
    void ChangeLocalization(int increment);
    std::string GetNextLanguage(int increment); // steps around and stores
    void SetGraphics(Purrfold::Graphics value);
    void ChangeGraphics(int increment);

    template <class Archive> void Fields(Archive& a);

private:
    bool _saveChanges = false; // a switch of the tools that edit the default record
};

} // namespace Purrfold
