/*
 * Two popups, one for a season's start and one for its end. The announcement is drawn from the
 * current season, or from the announced one when none is current; its button leads on to the
 * season's window, and it reports how it was left and after how long. The end window is given the
 * season's name and the rewards that were sent, and shows their pictures one after another.
 */
#include "liveops/season/SeasonNews.h"

#include "data/catalogue/ItemData.h"
#include "data/catalogue/SeasonsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "data/formats/TextTemplate.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"
#include "liveops/season/SeasonPass.h"
#include "liveops/season/SeasonReports.h"
#include "liveops/season/SeasonWindow.h"
#include "state/events/SeasonStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

// ---- The beginning

void SeasonAnnounceWindow::SetArgs(const Args& args) {
    _args = args;
    const auto current = Player().SeasonStates->GetCurrent();
    _season = current ? current->Proto() : SeasonsLoader::Instance().GetAnnounced();
    // Everything below, and Report later on, relies on _season being set.
    if (!_season) throw std::invalid_argument("SeasonAnnounceWindow was opened without a season");
    const SeasonData& season = *_season;
    SetText("Window/Title/Text", Translate("season_window_label") + " " + SeasonPass::TitleOf(season));
    SetText("Window/Body/Subtitle", Translate(season.Name + "_announce_desc_title"));
    SetText("Window/Body/Description", Translate(season.Name + "_announce_desc"));
    Owner().NeedChild("Window/Body/Frame/Scene").Need<Image>().SetSprite(season.WindowImage);
    Owner().NeedChild("Window/Body/Picture").Need<Image>().SetSprite(season.IntroImage);

    // The buttons and the notice exclude each other: a player short of cat power reads how much
    // the season asks for and gets no button to go on.
    const bool canPlay = season.IsEnoughCatPower();
    Owner().NeedChild("Window/Buttons").SetActive(canPlay);
    Owner().NeedChild("Window/NotAvailable").SetActive(!canPlay);
    SetText("Window/NotAvailable/Text", TextTemplate::Tpl(Translate(season.Name + "_not_available"),
                                                          {{"count", std::to_string(season.CatPower)}}));
    // A season that is only announced has no state yet, so it counts as not bought and its sale is
    // still shown.
    const bool isBought = canPlay && current && current->Subscribed();
    Owner().NeedChild("Window/Tape").SetActive(season.SubsGoldSalePercent > 0 && !isBought);
    SetText("Window/Tape/Text", SeasonPass::Discount(season.SubsGoldSalePercent));
    OnClick("Window/Buttons/Go", [this] { GoOn(); });
    OnClick("Window/Close", [this] { Report("close"); });
}

void SeasonAnnounceWindow::GoOn() {
    // Reported while the window is still open. After Close only the local season is used, so
    // nothing there depends on this window's members.
    Report("button");
    const auto season = Player().SeasonStates->GetCurrent();
    Close();
    if (!season) return; // it has ended meanwhile
    // Keeps an announcement that is still waiting in the news from opening later.
    season->AnnounceShown = true;
    Service<IWindowManager>().Show<SeasonWindow>({season});
}

void SeasonAnnounceWindow::OnFocus(bool hasFocus) {
    // The time starts with the focus, so what passes before the window first gets it isn't
    // counted.
    if (hasFocus) _stay.Begin();
}

void SeasonAnnounceWindow::Report(std::string_view how) {
    SeasonReports::Announced(_season->Name, {_args.isAuto, how, _stay.Seconds()});
}

// ---- The end

void SeasonEndWindow::SetArgs(const Args& args) {
    // Null for a name the catalogue doesn't know. The title and the scene are then left alone,
    // while the description, the button, the rewards' pictures and the report do without it.
    const SeasonData* season = SeasonsLoader::Instance().Get(args.season);
    const int count = int(args.sent.size());
    if (season) SetText("Window/Title/Text", SeasonPass::TitleOf(*season));
    SetText("Window/Body/Description", TextTemplate::WithCount("season_end_desc", count, "plural_items"));
    OnClick("Window/Buttons/Ok", [this] { Close(); });
    // Each picture is kept once, in the order of its first appearance. Stuff that is no item, or
    // has no picture, is left out here but still counted in the text: of five rewards, two of them
    // boosters and two items sharing a sprite, the text says five and two pictures take turns.
    std::vector<const Sprite*> pictures;
    for (const StuffPointer& stuff : args.sent)
        if (const auto item = As<StuffItem>(stuff);
            const ItemData* data = item ? FindItem(item->Name) : nullptr)
            if (const Sprite* picture = data->Image.GetSprite();
                picture && std::ranges::find(pictures, picture) == pictures.end())
                pictures.push_back(picture);
    if (season) {
        Owner().NeedChild("Window/Body/Frame/Scene").Need<Image>().SetSprite(season->WindowImage);
        Owner().NeedChild("Window/Body/Picture").Need<Image>().SetSprite(season->IntroImage);
    }
    // ShowInTurn takes the front picture at once, so it must not get an empty list; the season's
    // own picture stays then.
    if (!pictures.empty()) Run(ShowInTurn(std::move(pictures)));
    SeasonReports::LeftRewardsSeen(args.season);
}

// The list is taken by value because the task goes on after SetArgs has returned.
Task<> SeasonEndWindow::ShowInTurn(std::vector<const Sprite*> pictures) {
    constexpr RealSeconds period{3};
    Object& place = Owner().NeedChild("Window/Body/Picture");
    place.Need<Image>().SetSprite(pictures.front());
    // The condition doesn't look at the counter: a single picture ends the task at once, several
    // go round for as long as the task lives. With three of them the counter 1, 2, 3, 4 shows the
    // indices 1, 2, 0, 1.
    for (std::size_t shown = 1; pictures.size() > 1; ++shown) {
        co_await Wait(period);
        place.Need<Image>().SetSprite(pictures[shown % pictures.size()]);
        Tween::PunchScale(place, {0.2f, 0.2f}, 1, 4).Unscaled();
    }
}

} // namespace Purrfold
