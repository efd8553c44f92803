// The backups of the player's progress: make, rename, delete, and go on with one of them.
#pragma once

#include "framework/windows/Popup.h"
#include "workbench/SaveBackups.h"
#include "workbench/Tool.h"

namespace Purrfold {

class SavesEditor final : public Popup<SavesEditor> {
public:
    static constexpr const char* Id = "SavesEditor";
    using Args = NoArgs;
    void SetArgs(const Args&);

private:
    void RefreshList();
    void Fill(Object& entry, const SaveBackups::Backup& backup);
    Task<> Backup();
    Task<> OpenFolder();
    Task<> Delete(SaveBackups::Backup backup);
    // False: the reason stands in the window.
    bool Tell(const Purrfold::Result<Done>& outcome);
};

void OpenSavesEditor();
void BackUpNow(); // under the name of this moment

// Camps that were lived in for some days: a tap goes on with one.
Tools CampTools();

} // namespace Purrfold
