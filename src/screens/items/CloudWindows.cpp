/*
 * Tells the player why a cloud stays closed, sells the island behind a golden one, and shows a few
 * messages about islands and the camp. TellWhyClosed turns the reason for a tap into the window
 * that fits it, and the SetArgs of the two cloud windows then fill those from the arguments and
 * the player's cat power. The functions share no state of their own. Those that wait for something
 * start a task and release it, so it isn't tied to the caller.
 */
#include "screens/items/CloudWindows.h"

#include "board/World.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/ShopLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "framework/windows/WindowManager.h"
#include "screens/items/ItemTexts.h"
#include "screens/map/LevelInfoWindow.h"
#include "screens/map/MapCat.h"
#include "screens/map/WorldMap.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/UIManager.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

void ShowNeededKey(World& world, int group) {
    const ItemData* key = ItemLoader::Instance().Get(world.clouds.KeyOf(group));
    // A key that the catalogue lacks leaves the text empty and the picture out, but the message
    // with the group's number still opens.
    SceneMessage::Show({.title = TextTemplate::Tpl(Translate("cloud_window_title"),
                                                   {{"cloud_number", std::to_string(group)}}),
                        .text = key ? Translate("cloud_needs_key") + "\n" + Translate(key->Label) : "",
                        .yes = Translate("got_it"),
                        .no = {},
                        .picture = key ? PictureOf(*key) : nullptr});
}

} // namespace

void TellWhyClosed(World& world, int region, CloudTap why) {
    // Looked up before the reason is examined, so the region must be a valid index even for the
    // reasons that show nothing.
    const CloudRegion& cloud = world.clouds.Regions().at(std::size_t(region));
    auto& windows = Service<IWindowManager>();
    switch (why) {
    case CloudTap::NeedsCatPower:
        windows.Show<CloudLockedWindow>({Player().CatPower(), cloud.Power});
        break;
    case CloudTap::NeedsKey:
        ShowNeededKey(world, cloud.KeyGroup);
        break;
    case CloudTap::OfferPurchase:
        // A second tap while the window is open does not open another.
        if (!windows.GetWindow(GoldCloudWindow::Id)) windows.Show<GoldCloudWindow>({cloud.Preset()});
        break;
    case CloudTap::PurchasesAreOff:
        ShowInfo("CannotPurchaseInfoWindow");
        break;
    // In these two cases there is nothing to explain, and the tap gets no answer from here.
    case CloudTap::Opened:
    case CloudTap::Gone:
        break;
    }
}

void CloudLockedWindow::SetArgs(const Args& args) {
    // Capped at what is required: a power of 12 where 10 is needed is shown as 10/10.
    const int power = std::min(args.catPower, args.required);
    SetText("Window/Title/Text", Translate("cat_power_level"));
    // Merges make cats stronger at home alone.
    const bool isHome = Service<Location>().IsSpecialLevel();
    SetText("Window/Body/Text", Translate(isHome ? "cloud_locked_description" : "cat_power_text"));
    SetText("Window/Body/Bar/Text", Labelled(Translate("cat_power_level"),
                                             std::to_string(power) + "/" + std::to_string(args.required)));
    // A requirement of 0 fills the bar and avoids a division by zero. Otherwise 3 of 12 gives
    // 0.25; the casts matter, as whole numbers would give 0.
    Owner()
        .NeedChild("Window/Body/Bar")
        .Need<ProgressBar>()
        .SetValue(args.required > 0 ? float(power) / float(args.required) : 1);
    SetText("Window/Buttons/Ok/Text", Translate("got_it"));
    OnClick("Window/Buttons/Ok", [this] { CloseWith(DialogButtonType::Ok); });
}

void GoldCloudWindow::SetArgs(const Args& args) {
    Object& buy = Owner().NeedChild("Window/Buttons/Buy");
    Object& close = Owner().NeedChild("Window/Buttons/Later");
    SetText("Window/Buttons/Later/Text", Translate("close"));
    OnClick("Window/Buttons/Later", [this] { Close(); });
    const PresetData* preset = args.preset;
    // Buy and Later are never shown together. Without a preset only Later stays, and the method
    // ends after the texts.
    buy.SetActive(preset != nullptr);
    close.SetActive(!preset);
    SetText("Window/Title/Text",
            Translate(preset ? "preset_" + preset->StoreID : "gold_cloud_no_preset_title"));
    SetText("Window/Body/Description",
            Translate(preset ? preset->Description : "gold_cloud_no_preset_description"));
    if (!preset) return;

    const IsleData* isle = IsleLoader::Instance().Get(preset->StoreID);
    if (isle)
        Owner()
            .NeedChild("Window/Body/Picture")
            .Need<Image>()
            .SetSprite(&Service<Sprites>().Get(isle->SpriteWithoutBg.Name()));
    // A preset whose store id has no isle asks for no power and keeps the picture that the window
    // came with.
    const int required = isle ? isle->CatPower : 0, power = Player().CatPower();
    const bool isStrongEnough = power >= required;
    Owner().NeedChild("Window/Body/CatPower").SetActive(!isStrongEnough);
    buy.SetActive(isStrongEnough);
    close.SetActive(!isStrongEnough);
    // Who is too weak sees the power he has and the power he needs, such as 7/10. The return comes
    // before the purchase button is given anything to sell.
    if (!isStrongEnough)
        return SetText("Window/Body/CatPower",
                       Labelled(Translate("cat_power_level"),
                                std::to_string(power) + "/" + std::to_string(required) + "<sprite=0>"));
    auto& button = buy.Need<PurchaseButton>();
    button.Sell(preset->StoreID);
    // Pending and Busy leave the window open, as the purchase hasn't come to an end. Whatever
    // other status arrives closes it.
    Life() += button.ended.Connect([this](PurchaseStatus status) {
        if (status != PurchaseStatus::Pending && status != PurchaseStatus::Busy) Close();
    });
}

// ---- Short messages

void ShowIsleInfo(const IsleData& isle) {
    ShowMessage("GoldCloudInfoWindow", {.title = Translate(isle.Title),
                                        .text = Translate(isle.DetailedDescription) + "\n<color=#9A21D2>" +
                                                Translate(isle.Tape) + "</color>",
                                        .yes = Translate("got_it"),
                                        .no = {},
                                        .picture = &Service<Sprites>().Get(isle.SpriteWithoutBg.Name())});
}

void ShowCompensation(const std::vector<std::string>& storeIds, int gems) {
    std::string names;
    // An id without an isle is left out of the names; the sum of gems above them is shown as it
    // was given.
    for (const std::string& storeId : storeIds)
        if (const IsleData* isle = IsleLoader::Instance().Get(storeId))
            names += " <color=#166800>" + Translate(isle->Title) + "</color>.";
    const Message message{.title = "+" + std::to_string(gems) + "!",
                          .text = Translate("compensation_description") + names,
                          .yes = Translate("win_great"),
                          .no = {},
                          .picture = PictureOf(MoneyName::GEMS)};
    // Without a UIManager nothing is shown. The callback holds the message by value, because the
    // released task may run on after this function has returned.
    if (UIManager* ui = UIManager::Find())
        Spawn(ui->OpenWindow(CommonWindowType::WINDOWS, [message] {
            return &SceneMessage::Show(message);
        })).Release();
}

void ShowForceToCamp() {
    // The window is passed as a parameter and not captured, since the task goes on after this
    // lambda is gone.
    const auto lead = [](MessageWindow* window) -> Task<> {
        // The null check must come first, as the second half waits on the window. An answer other
        // than Yes ends the task.
        if (!window || co_await window->Closed() != DialogButtonType::Yes) co_return;
        // Asked only after the Yes: a player whose camp is still closed sees the question first
        // and then the hint.
        if (!Player().IsCampEnabled) {
            ShowInfo("NoCampHintWindow");
            co_return;
        }
        CloseLevelInfoWindow();
        // On the map the loading is handed to the cat's move as its callback; elsewhere the camp
        // loads at once.
        if (const WorldMap* map = WorldMap::Find())
            map->Cat().MoveToCamp([] { Service<GameScene>().LoadCamp(); });
        else
            Service<GameScene>().LoadCamp();
    };
    MessageWindow* window = ShowMessage("ForceToCampWindow", {.title = Translate("ui_camp"),
                                                              .text = Translate("ui_force_to_camp"),
                                                              .yes = Translate("continue"),
                                                              .no = {},
                                                              .figure = "cat/ginger"});
    // Nobody here waits for the task, so it is released to run by itself.
    Spawn(lead(window)).Release();
}

} // namespace Purrfold
