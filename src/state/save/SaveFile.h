// One JSON file in the save folder, and the reserve copy that is read when it makes no sense. Saves writes
// them.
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
    bool HasReserve() const;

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

    using Reader = std::function<Result<Done>(std::string_view json)>;
    void Read(const Reader& read) const;

    std::string _name;
};

} // namespace Purrfold
