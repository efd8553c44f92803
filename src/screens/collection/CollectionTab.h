// A type in the collection book, with how much of it was found and how many cards wait.
#pragma once

#include "engine/scene/Component.h"
#include "screens/collection/CollectionBook.h"

#include <functional>

namespace Purrfold {

class CollectionTab final : public Component {
public:
    void Show(const CollectionPage& page, std::function<void()> onTap, bool isOpen = false);
    void OnCreated() override;

private:
    std::function<void()> _onTap;
};

} // namespace Purrfold
