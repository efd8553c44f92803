/*
 * Shows an item beside its next form and carries out the upgrade when the player agrees. SetArgs
 * checks that there is a next form, fills both sides and the bonus, and fixes the price. Upgrade
 * uses that kept price to check the player's money, to pay and to log.
 */
#include "screens/items/UpgradeWindow.h"

#include "board/World.h"
#include "board/rewards/StuffGivers.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/rewards/RewardCompiler.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "screens/items/ItemTexts.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

void UpgradeWindow::SetArgs(const Args& args) {
    World* world = World::Find();
    // A missing world, item or next form each end as a null next, so one check covers them all. It
    // comes before anything is drawn.
    const BoardItem* item = world ? world->board.Find(args.item) : nullptr;
    const ItemData* next = item ? ItemLoader::Instance().Get(item->Data->UpgradeItemName) : nullptr;
    if (!next) throw std::invalid_argument("[UpgradeWindow] there is nothing to upgrade");
    _item = args.item;
    SetText("Window/Title/Text", Translate("win_upgrade"));
    ShowSide("Before", *item->Data);
    ShowSide("After", *next);

    const RewardData* reward = item->Data->GetUpgradeReward();
    const StuffList bonus = reward ? RewardCompiler::CompileRewardStuff(*reward) : StuffList();
    Object& rewards = Owner().NeedChild("Window/Body/Rewards");
    // Without a bonus that can be shown the whole block is hidden and its texts aren't filled.
    rewards.SetActive(StuffViewer::IsPrintable(bonus));
    if (rewards.IsSelfActive()) {
        SetText("Window/Body/Rewards/Text", Translate("main_quest_wnd_quest_reward"));
        StuffViewer::PrintStuffImage(bonus, rewards.NeedChild("Goods"), {.hideCountIfSingle = true});
    }

    _price = FixPrice(item->Data->UpgradeCost);
    // A free upgrade has no price to print, so the button bears the plain word instead.
    SetText("Window/Buttons/Upgrade/Text",
            StuffViewer::IsPrintable(_price) ? StuffViewer::PrintMoney(_price) : Translate("win_upgrade"));
    OnClick("Window/Buttons/Upgrade", [this] { Upgrade(); });
}

void UpgradeWindow::ShowSide(std::string_view side, const ItemData& item) {
    const std::string path = "Window/Body/" + std::string(side);
    Owner().NeedChild(path + "/Tile/Picture").Need<Image>().SetSprite(PictureOf(item));
    SetText(path + "/Title", Translate(item.Label));
    SetText(path + "/Level", LevelLine(item.Level));
    SetText(path + "/Rarity", RarityText(item.Rarity));
}

// Stays open when it can't be paid: the player may get the money meanwhile.
void UpgradeWindow::Upgrade() {
    World* world = World::Find();
    if (!world || !MayBuy(_price)) return;
    const BoardItem* item = world->board.Find(_item);
    // Read before the upgrade, since the log needs the old name and the item pointer mustn't be
    // used after the board has changed.
    const std::string name = item ? item->Name() : "";
    // A refusal leaves the window open, just like a lack of money. Only a finished upgrade closes
    // it with Ok.
    if (world->items.Upgrade(_item, _price) != Refusal::None) return;
    // Free upgrades are not logged.
    if (StuffViewer::IsPrintable(_price)) Service<IGameLogging>().OnItemUpgraded(name, _price);
    CloseWith(DialogButtonType::Ok);
}

} // namespace Purrfold
