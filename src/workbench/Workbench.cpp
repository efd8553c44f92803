/*
 * Adds the developers' windows, content and gear button to the services of the game. BindWorkbench
 * registers the windows and asks for WorkbenchGear, whose constructor subscribes to the stage.
 * From then on a frame creates the gear if it is missing, decides whether it is seen and reads the
 * two keys. A click on the gear and F1 both end in OpenPanel.
 */
#include "workbench/Workbench.h"

#include "engine/files/Resources.h"
#include "engine/platform/Input.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "framework/windows/ScreenLocker.h"
#include "shop/purchases/PretendPaymentWindow.h"
#include "state/save/PlayerPersistence.h"
#include "ui/windows/CommonWindow.h"
#include "workbench/CellEditor.h"
#include "workbench/DatePickerWindow.h"
#include "workbench/PresentDay.h"
#include "workbench/SavesEditor.h"
#include "workbench/ShowTool.h"
#include "workbench/TestButtons.h"

namespace Purrfold {

namespace {

// The check keeps a second tap or key press from stacking another panel on the first.
void OpenPanel() {
    if (!Service<IWindowManager>().GetWindow(TestButtons::Id)) ShowTool<TestButtons>();
}

// The gear that opens the panel, wherever the player is.
struct WorkbenchGear {
    Lifetime life;
    Ref<Object> gear;
    bool isHidden = false;

    WorkbenchGear() {
        life += Service<Stage>().everyFrame.Connect([this] {
            if (!gear) Show();
            const Input& input = Service<Input>();
            // F2 is read even while the game is loading or locked, whereas F1 needs isPlaying. F1
            // still works when the gear is hidden.
            if (input.WasPressed(Key::F2)) isHidden = !isHidden;
            const bool isPlaying =
                PlayerPersistence::Instance().IsLoaded() && !Service<IScreenLockerManager>().IsLocked();
            // It would cover their titles.
            const bool isWindowOpen =
                !Service<IWindowManager>().GetWindows().empty() || !CommonWindow::Open().empty();
            gear->SetActive(isPlaying && !isHidden && !isWindowOpen);
            if (isPlaying && input.WasPressed(Key::F1)) OpenPanel();
        });
        life += Service<Stage>().sceneLoaded.Connect([] { EditCellsOfLevelEditor(); });
    }
    void Show() {
        Object& made = Service<Templates>().Instantiate("Workbench/Gear");
        Service<Stage>().KeepAcrossScenes(made);
        made.Life() += made.NeedChild("Open").Need<Button>().clicked.Connect(&OpenPanel);
        gear = made;
    }
};

} // namespace

void BindWorkbench(GameContext& context) {
    context.Get<Resources>().AddFirst(PURRFOLD_WORKBENCH_CONTENT);
    // The reference cast throws std::bad_cast if the manager is of another type, before a window
    // is registered.
    auto& windows = dynamic_cast<WindowManager&>(context.Get<IWindowManager>());
    windows.Register<TestButtons>("Workbench/Panel");
    windows.Register<DatePickerWindow>("Workbench/DatePicker");
    windows.Register<LevelEditor>("Workbench/CellEditor");
    windows.Register<SavesEditor>("Workbench/SavesEditor");
    context.Get<PretendTroubles>().areOffered = true;
    context.Get<PresentDay>();
    context.Get<WorkbenchGear>();
}

} // namespace Purrfold
