// One JSON file in the save folder, with the version before it as a reserve copy.
#pragma once

#include "engine/base/GameContext.h"
#include "engine/base/Result.h"
#include "state/save/Json.h"

#include <filesystem>
#include <string>

namespace Purrfold {

// Inside the player's data folder; made when it is missing.
std::filesystem::path GetSaveFolder();

// Without any folder in it.
bool IsPlainFileName(std::string_view name);

class SaveFile {
public:
    static constexpr std::string_view JSON_EXTENSION = ".json";
    static constexpr std::string_view RESERVE_POSTFIX = "RESERVE";

    // Nothing but a plain file name is accepted.
    explicit SaveFile(std::string name);

    std::string Name() const { return _name + std::string(JSON_EXTENSION); }
    std::filesystem::path Path() const;
    std::filesystem::path ReservePath() const;
    bool Exists() const;

    // Logs a failure; the old file is then still whole.
    template <class State> bool Save(const State& state) const {
        std::string& text = Service<LastText>().text;
        text.clear();
        JsonWriter(text).Write(state);
        return Write(text);
    }
    bool Write(std::string_view json) const;

    // Nothing when there is no save, or none that makes sense: that is logged, and the broken file set aside.
    // `begin` makes what the file's members are read into; `read` may refuse them.
    template <class State> using Reading = Result<Done> (*)(std::string_view json, State& state);
    template <class State, class Begin>
    std::unique_ptr<State> Load(Begin begin, Reading<State> read = FromJson<State>) const {
        std::unique_ptr<State> state;
        Read([&](std::string_view json) {
            state = begin();
            auto done = read(json, *state);
            if (!done) state = nullptr;
            return done;
        });
        return state;
    }

    template <class State> std::unique_ptr<State> Load() const {
        return Load<State>([] { return std::make_unique<State>(); });
    }

private:
    void SetAside() const;
    // Kept from save to save: a full board is a megabyte, and growing to it took longer than writing.
    struct LastText {
        std::string text;
    };

    using Reader = std::function<Result<Done>(std::string_view json)>;
    void Read(const Reader& read) const;

    std::string _name;
};

} // namespace Purrfold
