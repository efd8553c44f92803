// The small shop of an event's island: most things cost the event's own money, and some are free again after
// a while, or at once for a video.
#pragma once

#include "framework/windows/Popup.h"
#include "state/events/EventState.h"

namespace Purrfold {

class GameContext;
struct EventShopItemData;

class EventShopWindow final : public Popup<EventShopWindow> {
public:
    static constexpr const char* Id = "EventShopWindow";
    struct Args {
        std::shared_ptr<EventState> event;
    };
    void SetArgs(const Args& args);
};

class EventShopItem final : public Component {
public:
    std::string videoPlacement = "video_event_shop";

    void Init(std::shared_ptr<EventState> event, const EventShopItemData& item);

private:
    void Draw();
    void UpdateTimer();
    std::string PriceText() const;
    void TellThatPointsLack() const;
    Task<> AskAndBuy();
    void Buy();
    void WatchForFree();

    std::shared_ptr<EventState> _event;
    const EventShopItemData* _item = nullptr;
    MoneyList _price;
};

// On the button beside the event's board: hidden until the level opens its shop, with a badge while something
// is free.
class EventShopMenuButton final : public Component {
public:
    void OnStarted() override;

private:
    void CheckVisibility();

    std::shared_ptr<EventState> _event;
    Connection _land; // until it is open
};

void OpenEventShop();
void BindEventShop(GameContext& context);

} // namespace Purrfold
