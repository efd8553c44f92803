/*
 * Reads the tuning constants and the new player's starting values while their loaders are
 * constructed. A constants row is matched by key to a known constant, whose own function writes
 * the value into Constants. The player comes from one row by cell position, apart from the
 * cat-power level, which is worked out.
 */
#include "data/catalogue/ConstantsLoader.h"

#include "data/catalogue/EnemiesLoader.h"
#include "data/catalogue/KnownConstants.h"
#include "data/catalogue/RecordReader.h"
#include "engine/base/Log.h"

namespace Purrfold {

namespace {

std::string Print(const MoneyList& money) {
    if (money.empty()) return "none";
    std::string text = "{ ";
    // By reference, because the first entry is told by its address; a copy would not match it, and
    // a comma would stand before the first entry too.
    for (const auto& entry : money)
        text += (&entry == &money.front() ? "" : ", ") + entry.ToString();
    return text + " }";
}
const char* Print(bool flag) {
    return flag ? "True" : "False";
}

void LogStart(const PlayerData& p) {
    LogInfo(
        "Start player data, money: " + Print(p.Money) + ", maxMoney: " + Print(p.MaxMoney) +
        ", catPower: " + std::to_string(p.CatPower) + ", catPowerLevel: " + std::to_string(p.CatPowerLevel) +
        ", power: " + std::to_string(p.Power) + ", starCount: " + std::to_string(p.StarCount) +
        ", isPlayEnabled: " + Print(p.IsPlayEnabled) + ", isCampEnabled: " + Print(p.IsCampEnabled) +
        ", isNurseryEnabled: " + Print(p.IsNurseryEnabled) + ", isSoundEnabled: " + Print(p.IsSoundEnabled));
}

} // namespace

ConstantsLoader::ConstantsLoader() {
    // A constant without a row keeps its default from ConstantsData, such as 3600 for
    // BonusesRefreshTimeInSeconds.
    ReadTable("constants", [this](const RecordReader& row) {
        const std::string key = row.Text(0);
        if (const KnownConstant* constant = FindConstant(key)) {
            constant->toCatalogue(Constants, row);
        } else {
            LogWarning("Unknown constant: " + key);
        }
    });
}

PlayerLoader::PlayerLoader() {
    const CsvTable table = CsvTable::Load("Data\\player");
    if (table.RowCount() == 0) throw std::runtime_error("player.csv has no row for the new player");
    bool isRead = false;
    table.ForEach([&](const TableRow& cells) {
        // The exchange returns the old flag while setting it: false for the first row, which is
        // read, and true for later rows, which are skipped.
        if (std::exchange(isRead, true)) return;
        const RecordReader row(cells);
        _player.Money = row.Money(0);
        _player.MaxMoney = row.Money(1);
        _player.CatPower = row.Int(2);
        // Needs CatPower from the line above, and the thresholds of the cat_power table.
        _player.CatPowerLevel = CatPowerLoader::Instance().CalcLevel(_player.CatPower);
        _player.Power = row.Int(3);
        _player.StarCount = row.Int(4);
        _player.IsPlayEnabled = row.Bool(5);
        _player.IsCampEnabled = row.Bool(6);
        _player.IsNurseryEnabled = row.Bool(7);
        _player.IsSoundEnabled = row.Bool(8);
    });
    LogStart(_player);
}

} // namespace Purrfold
