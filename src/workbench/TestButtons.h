// The panel with all tools: pages, a search, and a number for those that take one.
#pragma once

#include "framework/windows/Popup.h"
#include "workbench/Tool.h"

namespace Purrfold {

class LazyGrid;
class TextField;

class TestButtons final : public Popup<TestButtons> {
public:
    static constexpr const char* Id = "TestButtons";
    using Args = NoArgs;
    TestButtons() { SetTiming({.appear = 0.2f, .disappear = 0.15f}); }
    void SetArgs(const Args&);

private:
    void ShowPage(int page);
    void Filter();
    void Fill(Object& cell, const Tool& tool);
    void Use(const Tool& tool);

    Tools _tools; // of the page; cells point at them
    LazyGrid* _grid = nullptr;
    TextField *_search = nullptr, *_number = nullptr;
};

} // namespace Purrfold
