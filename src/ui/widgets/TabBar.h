// Toggles below one object of which one is on: tabs, and other choices of one among a few.
//
//     auto& tabs = Owner().NeedChild("Window/Tabs").Need<TabBar>();
//     Life() += tabs.chosen.Connect([this](int tab) { Show(tab); });
//     tabs.Choose(0);
#pragma once

#include "engine/base/Signal.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class TabBar final : public Component {
public:
    Signal<int> chosen; // by the player or by Choose; a tab that is on already isn't told again

    void Choose(int tab); // its place among the children
    int Chosen() const { return _chosen; }
    void OnCreated() override;

private:
    void ShowChoice();
    int _chosen = -1;
    bool _isShowing = false;
};

} // namespace Purrfold
