/*
 * Lists the save backups in a popup and makes, renames, restores or deletes them. SetArgs wires
 * the two fixed buttons and calls RefreshList, which builds one entry per backup through Fill. The
 * outcome of an action goes through Tell, which shows the reason of a failure or clears the last
 * one, and the list is rebuilt after a change that worked. BackUpNow and CampTools do without the
 * window and report failures to the log.
 */
#include "workbench/SavesEditor.h"

#include "engine/device/Device.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "ui/windows/MessageWindow.h"
#include "workbench/ShowTool.h"

#include <algorithm>

namespace Purrfold {

void SavesEditor::SetArgs(const Args&) {
    SetText("Window/Body/Folder", SaveBackups::Folder().string());
    SetText("Window/Body/Name/Placeholder", SaveBackups::NameOfNow());
    OnClick("Window/Body/Backup", [this] { Run(Backup()); });
    OnClick("Window/Body/Open", [this] { Run(OpenFolder()); });
    RefreshList();
}

bool SavesEditor::Tell(const Purrfold::Result<Done>& outcome) {
    SetText("Window/Body/Problem", outcome ? "" : outcome.Reason());
    return bool(outcome);
}

void SavesEditor::RefreshList() {
    Object& list = Owner().NeedChild("Window/Body/List/Content");
    // The old entries go first, and with them the connections tied to their Life; otherwise a
    // refresh would add the whole list once more.
    list.DestroyChildren();
    const auto backups = SaveBackups::List();
    Owner().NeedChild("Window/Body/None").SetActive(backups.empty());
    for (const auto& backup : backups)
        Fill(Service<Templates>().Instantiate("Workbench/SaveEntry", &list), backup);
}

void SavesEditor::Fill(Object& entry, const SaveBackups::Backup& backup) {
    auto& name = entry.NeedChild("Name").Need<TextField>();
    name.SetText(backup.name);
    // The handlers capture backup by value, because the list it comes from is gone once
    // RefreshList returns.
    entry.Life() += name.submitted.Connect([this, backup](const std::string& text) {
        if (Tell(SaveBackups::Rename(backup, text))) RefreshList();
    });
    entry.Life() += entry.NeedChild("Restore").Need<Button>().clicked.Connect([this, backup] {
        if (Tell(SaveBackups::Restore(backup.path))) Close();
    });
    entry.Life() +=
        entry.NeedChild("Delete").Need<Button>().clicked.Connect([this, backup] { Run(Delete(backup)); });
}

Task<> SavesEditor::Backup() {
    const std::string& typed = Owner().NeedChild("Window/Body/Name").Need<TextField>().Text();
    // The name becomes a string of its own before the wait, so typing meanwhile does not change
    // it. An empty field gives the name of this moment.
    const auto made = co_await SaveBackups::Make(typed.empty() ? SaveBackups::NameOfNow() : typed);
    if (Tell(made)) RefreshList();
}

Task<> SavesEditor::OpenFolder() {
    std::error_code toldBelow;
    std::filesystem::create_directories(SaveBackups::Folder(), toldBelow);
    const auto opened = Service<Device>().OpenFolder(SaveBackups::Folder());
    if (!Tell(opened ? Purrfold::Result<Done>(Done{}) : Failure{opened.Reason()})) co_return;
    co_await Wait(RealSeconds{2});
    if (**opened) Tell(Failure{"no file manager has opened it"});
}

// Takes the backup by value, as the coroutine waits for an answer and the entry may be destroyed
// meanwhile. A question that could not be shown counts as No.
Task<> SavesEditor::Delete(SaveBackups::Backup backup) {
    auto* question = ShowTool<MessageWindow>(
        {.title = "Delete", .text = "Delete the save\n" + backup.name + "?", .yes = "Yes", .no = "No"});
    if (!question || co_await question->Closed() != DialogButtonType::Yes) co_return;
    if (Tell(SaveBackups::Delete(backup))) RefreshList();
}

void OpenSavesEditor() {
    ShowTool<SavesEditor>();
}

void BackUpNow() {
    Spawn([]() -> Task<> {
        const std::string name = SaveBackups::NameOfNow();
        const auto made = co_await SaveBackups::Make(name);
        made ? LogInfo("Backup done: " + name) : LogError("[SaveBackups] " + made.Reason());
    }())
        .Release();
}

Tools CampTools() {
    Tools camps;
    std::error_code missing;
    // With the error code, a folder that can't be opened gives an empty list rather than an
    // exception.
    for (const auto& entry : std::filesystem::directory_iterator(
             std::filesystem::path(PURRFOLD_WORKBENCH_CONTENT) / "Camps", missing))
        camps.push_back({.name = entry.path().stem().string(),
                         .note = "an advanced camp",
                         .picture = "map_bay_meadow",
                         .use =
                             [path = entry.path()](int) {
                                 if (const auto begun = SaveBackups::Restore(path); !begun)
                                     LogError("[Workbench] " + begun.Reason());
                             },
                         .then = Tool::Then::Closes});
    // The order of a directory is unspecified, so sorting keeps the cells in the same places.
    std::ranges::sort(camps, {}, &Tool::name);
    return camps;
}

} // namespace Purrfold
