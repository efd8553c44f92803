// Remembers which stuff its object shows; a tap tells about it.
#pragma once

#include "data/formats/StuffBase.h"
#include "engine/input/Touch.h"
#include "engine/scene/Component.h"
#include "ui/stuff/PrintStuffOptions.h"

namespace Purrfold {

class StuffInfo : public Component, public IPointerClick {
public:
    void Init(StuffPointer stuff, const PrintStuffOptions& options = {});
    const StuffPointer& Stuff() const { return _stuff; }

    void OnPointerClick(const Touch&) override;
    static void Show(const StuffPointer& stuff); // its window, unless there is nothing to tell

private:
    StuffPointer _stuff;
    PrintStuffOptions _options;
};

} // namespace Purrfold
