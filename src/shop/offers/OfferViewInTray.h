// An icon of the offer tray, for one special offer or one showcase that the player holds. It opens the
// offer's window and counts down to its end.
//
// An offer is closed by its delivery, or by its end. While the store may still bring a purchase of it, its
// end waits: what was bought at the last second was bought, not missed.
#pragma once

#include "engine/scene/Component.h"
#include "state/offers/ISpecialOfferState.h"

#include <memory>

namespace Purrfold {

class HudButton;
class OffersShowcaseState;
class SpecialOfferState;
class Window;
struct PresetData;
struct Sprite;

enum class Opening { ByTap, Automatic };

class OfferViewInTray : public Component {
public:
    const ISpecialOfferState& State() const { return *_state; }
    virtual const PresetData* Preset() const { return nullptr; }
    std::string Key() const;               // by which the tray remembers what it has opened by itself
    virtual Window* Show(Opening how) = 0; // none when it stays closed

protected:
    void Init(std::shared_ptr<ISpecialOfferState> state, const Sprite* picture);
    virtual bool IsAwaited() const = 0;

private:
    void OnExpire();

    std::shared_ptr<ISpecialOfferState> _state;
    Connection _waiting;
};

class SpecialOffer final : public OfferViewInTray {
public:
    void Init(std::shared_ptr<SpecialOfferState> state);
    const PresetData* Preset() const override;
    Window* Show(Opening how) override;

private:
    bool IsAwaited() const override;
    std::shared_ptr<SpecialOfferState> _offer;
};

class OffersShowcaseViewInTray final : public OfferViewInTray {
public:
    void Init(std::shared_ptr<OffersShowcaseState> state);
    Window* Show(Opening how) override;

private:
    bool IsAwaited() const override;
    std::shared_ptr<OffersShowcaseState> _showcase;
};

// Whether the store may still bring a purchase of this offer, or of one in this showcase.
bool IsAwaited(const SpecialOfferState& offer);
bool IsAwaited(const OffersShowcaseState& showcase);

} // namespace Purrfold
