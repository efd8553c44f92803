/*
 * Creates enemies, links them to their catalogue data, and reports their defeat to the quests
 * before taking them off the board. An enemy created while a board is in play is registered there
 * at once.
 */
#include "state/entities/EnemyState.h"

#include "data/catalogue/EnemiesLoader.h"
#include "data/formats/StuffKinds.h"
#include "state/outside/QuestReports.h"
#include "state/save/Json.h"

namespace Purrfold {

std::shared_ptr<EnemyState> EnemyState::Create(std::string name, EnemyStatus status, BoardPosition position,
                                               int healthPower, Ref<Mortal> script) {
    auto enemy = std::make_shared<EnemyState>();
    enemy->Name = std::move(name);
    enemy->Status = status;
    enemy->Position = position;
    enemy->HealthPower = healthPower;
    enemy->Script = script;
    // Without a board in play the enemy is still returned, but its ID stays 0.
    if (auto* enemies = OnScreen<EnemyState>()) StateFactory::RegisterState(enemy, *enemies);
    return enemy;
}

const EnemyData* EnemyState::GetProto() const {
    if (!_proto) _proto = EnemiesLoader::Instance().Get(Name);
    return _proto;
}

StuffPointer EnemyState::AsStuff() const {
    auto stuff = std::make_shared<StuffEnemy>(Name);
    stuff->EnemyStateID = ID;
    return stuff;
}

void EnemyState::ProceedRemove() {
    const EnemyData* proto = GetProto();
    const std::vector<std::string> tags = proto ? proto->Tags : std::vector<std::string>();
    auto& quests = Service<QuestReports>();
    // Four reports go out: each code with the enemy's name, and each code with "_tag" added with
    // its tags. An enemy missing from the catalogue reports an empty tag list.
    for (const std::string code : {"die_collect", "kill_enemies"}) {
        quests.ProgressAim(code, {Name});
        quests.ProgressAim(code + "_tag", {tags});
    }
    // Comes last, because the board may hold the last reference and removal may then destroy this
    // object.
    RemoveFromBoard(*this);
}

template <class Archive> void EnemyState::Fields(Archive& a) {
    a("ID", ID);
    a("Name", Name);
    a("Status", Status);
    a("X", Position.X);
    a("Y", Position.Y);
    a("Z", Position.Z);
    a("HealthPower", HealthPower);
}
template void EnemyState::Fields(JsonWriter&);
template void EnemyState::Fields(JsonReader&);

} // namespace Purrfold
