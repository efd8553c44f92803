/*
 * Fills one popup in either of two ways: as a chest still to be opened, or as news of a reward.
 * SetArgs chooses the way and wires the button. The placement name that ShowChest stores decides
 * what a click does later: without one the window closes with Ok, with one a video runs first and
 * its outcome picks Ok or Cancel. The price is checked and shown here, but not taken.
 */
#include "screens/items/ChestWindow.h"

#include "data/catalogue/ItemLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/RewardData.h"
#include "data/formats/StuffKinds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "screens/items/ItemTexts.h"
#include "state/entities/ItemState.h"
#include "state/outside/Ads.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

namespace {

// The kinds of things of which some will be in it.
StuffList WhatMayBeIn(const RewardData& reward) {
    constexpr std::size_t most = 5; // that fit
    StuffList contents;
    std::vector<const CollectionTypeData*> shown;
    for (const auto& reference : reward.MultiStuff) {
        const MultiStuffData* pool = reference.Get();
        // A missing pool counts as an empty list. The conditional yields a copy, which lives until
        // the loop ends.
        for (const auto& stuff : pool ? pool->Stuff : StuffList()) {
            const auto item = As<StuffItem>(stuff);
            const ItemData* data = item ? ItemLoader::Instance().Get(item->Name) : nullptr;
            // The first item met stands for its whole type, compared by address: two yarns of one
            // type and a sun of another give two pictures. Names that the catalogue lacks and
            // stuff that isn't an item are passed over.
            if (!data || contents.size() >= most || std::ranges::count(shown, data->Type) > 0) continue;
            shown.push_back(data->Type);
            contents.push_back(std::make_shared<StuffItem>(item->Name));
        }
    }
    return contents;
}

} // namespace

void ChestWindow::SetArgs(const Args& args) {
    const ItemData* chest = args.chest ? args.chest->GetProto() : nullptr;
    _price = args.price;
    // News wins: when it is given, reward and chest are ignored and _placement stays empty.
    if (args.news)
        ShowNews(*args.news);
    else if (args.reward && chest)
        ShowChest(*args.reward, *chest);
    else
        throw std::invalid_argument("[ChestWindow] opened without a chest");
    OnClick("Window/Buttons/Open", [this] { OnButtonClick(); });
}

void ChestWindow::ShowChest(const RewardData& reward, const ItemData& chest) {
    _placement = reward.VideoPlacementName;
    SetText("Window/Title/Text", Translate(chest.Label));
    SetText("Window/Body/Description", Translate(chest.Description));
    Object& body = Owner().NeedChild("Window/Body");
    body.NeedChild("Picture").Need<Image>().SetSprite(PictureOf(chest));
    std::string button = Translate("win_open");
    // A video takes the place of the price, which is then neither printed here nor checked at the
    // click. Whether a video is available is asked once, as the window fills.
    if (!_placement.empty()) {
        button = Translate("watch_video");
        Owner()
            .NeedChild("Window/Buttons/Open")
            .Need<Button>()
            .SetInteractable(Service<IADManager>().ContentHasAvailable(_placement));
    } else if (!reward.IsPreset() && StuffViewer::IsPrintable(_price)) {
        button = StuffViewer::PrintMoney(_price);
    }
    SetText("Window/Buttons/Open/Text", button);
    const auto print = [&](const StuffList& contents, const char* place) {
        const bool hasAny = StuffViewer::IsPrintable(contents);
        if (hasAny)
            StuffViewer::PrintStuffImage(contents, body.NeedChild(place), {.hideCountIfSingle = true});
        return hasAny;
    };
    const bool hasSure = print(reward.Stuff, "Rewards"), hasMore = print(WhatMayBeIn(reward), "Maybe/Goods");
    body.NeedChild("Picture").SetActive(!hasSure);
    body.NeedChild("Rewards").SetActive(hasSure);
    body.NeedChild("Maybe").SetActive(hasMore);
    if (!hasMore) return;
    constexpr float more = 150; // the window grows by it
    Area& window = Area::Of(Owner().NeedChild("Window"));
    // Added to the present height, so this step counts on running once for each window.
    window.SetSize(Axis::Y, window.Size().y + more);
    Area::Of(body.NeedChild("Description")).SetMargins(0, 0, 0, 168 + more);
}

void ChestWindow::ShowNews(const StuffRowItem& news) {
    SetText("Window/Title/Text", Translate("win_completion_title"));
    SetText("Window/Buttons/Open/Text", Translate("win_ok"));
    SetText("Window/Body/Description",
            "<color=#904A4A>" + Labelled(Translate("win_congrats"), "</color>\n<color=#9A21D2>") +
                news.ItemText + "</color>\n<color=#904A4A>(" + Translate("find_at_camp") + ")</color>");
    Owner().NeedChild("Window/Body/Picture").Need<Image>().SetSprite(news.ItemImage);
}

void ChestWindow::TurnAway() {
    if (!_isClicked) Popup::TurnAway();
}

// What it costs is taken by whoever gives the contents.
void ChestWindow::OnButtonClick() {
    // Who can't pay leaves _isClicked unset and may click again.
    if (_isClicked || (_placement.empty() && !MayBuy(_price))) return;
    _isClicked = true;
    if (_placement.empty()) return CloseWith(DialogButtonType::Ok);
    // The lambda captures nothing and gets the window as a parameter: the coroutine keeps its
    // parameters, but not the captures of a lambda that is gone.
    const auto watch = [](ChestWindow& window) -> Task<> {
        const bool isWatched = co_await WatchVideo(window._placement);
        window.CloseWith(isWatched ? DialogButtonType::Ok : DialogButtonType::Cancel);
    };
    Life() += Spawn(watch(*this));
}

} // namespace Purrfold
