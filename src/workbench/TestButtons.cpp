/*
 * Shows the tools of one page in a grid, filters them by a search text and runs the one that is
 * tapped. Choosing a tab leads to ShowPage, which loads the page's tools into _tools and calls
 * Filter. Filter hands the grid pointers into _tools as keys, and Fill turns a key into a cell, so
 * the grid has to let go of its keys before _tools is replaced. Use reads the number, runs the
 * tool and shows what was logged meanwhile.
 */
#include "workbench/TestButtons.h"

#include "data/catalogue/SpriteHolder.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/LazyGrid.h"
#include "engine/ui/TextField.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/widgets/TabBar.h"
#include "ui/windows/MessageWindow.h"
#include "workbench/ShowTool.h"

#include <algorithm>
#include <charconv>

namespace Purrfold {

namespace {

struct LastToolPage {
    int page = 0; // the panel opens where it was closed
};

// Which tool a cell stands for by now.
class ToolCell final : public Component {
public:
    const Tool* tool = nullptr;
};

// The search gives an empty result for an empty word too, so that case is asked for on its own and
// matches. The unsigned char keeps std::tolower within the range it accepts.
bool Holds(const std::string& text, const std::string& word) {
    const auto same = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    return !std::ranges::search(text, word, same).empty() || word.empty();
}

} // namespace

void TestButtons::SetArgs(const Args&) {
    _grid = &Owner().NeedChild("Window/Tools/Content").Need<LazyGrid>();
    _search = &Owner().NeedChild("Window/Search").Need<TextField>();
    _number = &Owner().NeedChild("Window/Number").Need<TextField>();
    Life() += _search->changed.Connect([this](const std::string&) { Filter(); });
    Object& bar = Owner().NeedChild("Window/Tabs");
    for (const ToolPage& page : ToolPages)
        Service<Templates>()
            .Instantiate("Workbench/Tab", &bar)
            .NeedChild("Text")
            .Need<Label>()
            .SetText(page.title);
    auto& tabs = bar.Add<TabBar>();
    // Connected before Choose, so that the first choice can already reach ShowPage.
    Life() += tabs.chosen.Connect([this](int page) { ShowPage(page); });
    tabs.Choose(Service<LastToolPage>().page);
}

void TestButtons::ShowPage(int number) {
    Service<LastToolPage>().page = number;
    const ToolPage& page = ToolPages[number];
    const bool takesNumber = *page.numberMeans != 0;
    _number->Owner().SetActive(takesNumber);
    SetText("Window/NumberMeans", page.numberMeans);
    _number->SetText(std::to_string(page.number));
    _search->SetText({});
    // Empties the grid while its keys still point at living tools; the assignment to _tools below
    // ends the old ones.
    _grid->Show({}, {});
    _tools = page.tools();
    Filter();
}

void TestButtons::Filter() {
    std::vector<LazyGrid::Key> shown;
    for (const Tool& tool : _tools)
        if (Holds(tool.name, _search->Text()) || Holds(tool.note, _search->Text())) shown.push_back(&tool);
    _grid->Show(std::move(shown),
                [this](Object& cell, LazyGrid::Key key) { Fill(cell, *static_cast<const Tool*>(key)); });
}

void TestButtons::Fill(Object& cell, const Tool& tool) {
    auto* known = cell.Find<ToolCell>();
    if (!known) {
        known = &cell.Add<ToolCell>();
        // The same cell may come back for another tool, so the click is connected once and looks
        // up known->tool when it happens.
        cell.Life() += cell.Need<Button>().clicked.Connect([this, known] { Use(*known->tool); });
    }
    known->tool = &tool;
    SetText(cell, "Name", tool.name);
    SetText(cell, "Note", tool.note);
    StuffDisplay display;
    display.picture = SpriteHolder(tool.picture).GetSprite();
    display.figure = tool.figure;
    ShowPicture(cell.NeedChild("Picture"), display);
}

void TestButtons::Use(const Tool& tool) {
    const std::string& text = _number->Text();
    int number = 0;
    // "12a" stops before the a and an empty text is an error, so both are refused while the field
    // is shown. On a page without a number the outcome is not checked.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (_number->Owner().IsActive() && (error != std::errc() || end != text.data() + text.size()))
        return SetText("Window/Told", "\"" + text + "\" is no number");
    std::string told;
    bool isRunning = true;
    {
        const Connection listening = Service<LogHub>().Listen([&](const LogLine& line) {
            if (isRunning) told += line.message + "\n";
        });
        // What it changes may change the page, and the tool with it.
        const auto use = tool.use;
        Guard("Workbench", [&] { use(number); });
        isRunning = false;
    }
    SetText("Window/Told", told.empty() ? tool.name + ": done" : told.substr(0, told.find('\n')));
    if (tool.then == Tool::Then::Closes) Close();
    if (tool.then != Tool::Then::Tells) return;
    auto* window = ShowTool<MessageWindow>({.title = tool.name, .text = told, .yes = "OK", .no = {}});
    // A line break follows each logged message, so five messages or more get the larger window.
    if (window && std::ranges::count(told, '\n') > 4)
        Area::Of(window->Owner().NeedChild("Window")).SetSize({980, 600});
}

} // namespace Purrfold
