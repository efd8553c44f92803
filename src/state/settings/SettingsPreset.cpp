/*
 * Holds the one record of the player's settings and passes changes on to the services concerned.
 * Loaded fills it from the "Settings" file or, where nothing was saved, from the defaults and the
 * language of the device. SetLocalization and SetGraphics save and signal on their own; the
 * setters for sound, music and notifications do neither, so their callers have to call Save for
 * the change to last.
 */
#include "state/settings/SettingsPreset.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/texts/TranslateManager.h"
#include "engine/files/Resources.h"
#include "framework/scene/PerformanceManager.h"
#include "state/outside/AudioMixer.h"
#include "state/save/SaveFile.h"
#include "state/save/Saves.h"

namespace Purrfold {

namespace {

const SaveFile& File() {
    static const SaveFile file("Settings");
    return file;
}

// Tries the culture of the device, then the language code from the tables; if neither is one of
// the game's languages, that of the default record stays. `speak` compares addresses, so a null
// culture matches none.
SettingsPreset ForThisDevice() {
    SettingsPreset settings = SettingsPreset::DefaultSettings();
    const auto speak = [&](const Culture* culture) {
        for (int i = 0; i < LanguageCount; ++i)
            if (&CultureOf(Language(i)) == culture) return settings.language = Language(i), true;
        return false;
    };
    if (speak(FindDeviceCulture())) return settings;
    Guard("SettingsPreset", [&] { // broken tables are told later, in some language
        if (const auto& code = ConstantsLoader::Instance().Constants.DefaultLanguageCode)
            speak(FindCultureByCode(*code));
    });
    return settings;
}

struct Loaded {
    SettingsPreset settings;
    Loaded() {
        const auto saved = File().Load<SettingsPreset>(
            [] { return std::make_unique<SettingsPreset>(SettingsPreset::DefaultSettings()); });
        // The device is asked only when nothing could be loaded. A saved file that lacks a
        // language gets the one of the default record instead.
        settings = saved ? *saved : ForThisDevice();
    }
};

// A type of its own, so that Service keeps it apart from other signals.
struct GraphicsSignal : Signal<> {};

float Volume(bool on) {
    return on ? 0.f : -80.f;
}

// A step forward or back on a ring.
int Wrap(int value, int count) {
    // The remainder keeps the sign of `value`, hence the second step: with a count of 5, -1 gives
    // -1, then 4, and 5 gives 0. `count` must be above zero.
    return ((value % count) + count) % count;
}

constexpr int graphicsCount = 3;

} // namespace

SettingsPreset& SettingsPreset::GameSettings() {
    return Service<Loaded>().settings;
}

SettingsPreset SettingsPreset::DefaultSettings() {
    SettingsPreset settings;
    // Read over the initial values of the members, which stay when the resource is missing.
    if (const auto text = Service<Resources>().LoadText("SettingsPreset", "json"))
        if (const auto read = FromJson(*text, settings); !read)
            LogError("[SettingsPresetConverter] ReadError: " + read.Reason());
    return settings;
}

Signal<>& SettingsPreset::OnLanguageChanged() {
    return Service<LanguageSignal>();
}
Signal<>& SettingsPreset::OnGraphicsChanged() {
    return Service<GraphicsSignal>();
}

// Sends the loaded values through their setters so that the services hear of them. SetGraphics
// sees no change and does not save; SetLocalization does.
void SettingsPreset::Initialize() {
    EnableNotifications(notifications);
    SetLocalization(ToString(language));
    SetGraphics(graphics);
    EnableSound(sound);
    EnableMusic(music);
}

void SettingsPreset::Save() const {
    Service<Saves>().WriteApart(File(), ToJson(*this));
}

void SettingsPreset::EnableSound(bool on) {
    sound = on;
    Service<AudioMixer>().SetVolume("SoundVolume", Volume(on));
}

void SettingsPreset::EnableMusic(bool on) {
    music = on;
    Service<AudioMixer>().SetVolume("MusicVolume", Volume(on));
}

void SettingsPreset::EnableNotifications(bool on) {
    LogInfo(std::string("[SettingsPreset] notifications are ") + (on ? "on" : "off"));
    notifications = on;
}

void SettingsPreset::SetLocalization(std::string_view languageName) {
    for (int i = 0; i < LanguageCount; ++i)
        if (ToString(Purrfold::Language(i)) == languageName) language = Purrfold::Language(i);
    ShowcaseTagsLoader::Instance().ClearCache(); // its texts were translated already
    Service<ITranslateManager>().SetCulture(languageName);
    Save();
    // Comes last, so that listeners who fetch their texts anew get them in the new culture.
    OnLanguageChanged()();
}

void SettingsPreset::ChangeLocalization(int increment) {
    SetLocalization(GetNextLanguage(increment));
}

// Moves `language` itself and does not just look ahead. The translations, the file and the signal
// follow only when the name goes to SetLocalization, as ChangeLocalization does.
std::string SettingsPreset::GetNextLanguage(int increment) {
    language = Purrfold::Language(Wrap(int(language) + increment, LanguageCount));
    return std::string(ToString(language));
}

void SettingsPreset::SetGraphics(Purrfold::Graphics value) {
    // The old value only decides about saving. The performance manager is told even when nothing
    // changed, which Initialize needs.
    const auto old = std::exchange(graphics, value);
    auto& performance = Service<IPerformanceManager>();
    if (value == Graphics::Auto)
        performance.SetAutoPerformanceState();
    else
        performance.SetExplicitPerformanceState(value == Graphics::Low ? Performance::Lo : Performance::High);
    OnGraphicsChanged()();
    if (value != old) Save();
}

// Stops at the ends instead of going round as the languages do: a target of -1 gives Low, and one
// of 3 gives Auto.
void SettingsPreset::ChangeGraphics(int increment) {
    const int target = int(graphics) + increment;
    SetGraphics(target < 0                ? Graphics::Low
                : target >= graphicsCount ? Graphics::Auto
                                          : Purrfold::Graphics(target));
}

template <class Archive> void SettingsPreset::Fields(Archive& a) {
    // What a file does not say stays as it is in the default record.
    a("_saveChanges", _saveChanges, _saveChanges);
    a("sound", sound, sound);
    a("music", music, music);
    a("purchases", purchases, purchases);
    a("notifications", notifications, notifications);
    a("language", language, language);
    a("graphics", graphics, graphics);
    a("sellConfirm", sellConfirm, sellConfirm);
    a("tapConfirm", tapConfirm, tapConfirm);
    a("preferCatFiveMerges", preferCatFiveMerges, preferCatFiveMerges);
    a("allowChainReactions", allowChainReactions, allowChainReactions);
    a("onlyOverlapMerge", onlyOverlapMerge, onlyOverlapMerge);
    // A value out of range is replaced and the file is not refused, so the other settings survive:
    // a graphics value of 3 becomes Auto.
    if constexpr (Archive::IsReading) {
        // Edited by hand, perhaps.
        if (int(language) < 0 || int(language) >= LanguageCount) language = Purrfold::Language::English;
        if (int(graphics) < 0 || int(graphics) >= graphicsCount) graphics = Purrfold::Graphics::Auto;
    }
}
// The body of Fields is in this file alone, so both archives are instantiated here for callers
// elsewhere to link.
template void SettingsPreset::Fields(JsonWriter&);
template void SettingsPreset::Fields(JsonReader&);

} // namespace Purrfold
