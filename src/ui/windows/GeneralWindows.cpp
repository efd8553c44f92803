/*
 * Registers the windows that don't belong to one feature, each class with the template it is made
 * from. Some are registered here directly, others through the functions of their own files. One
 * class and template can serve several ids, so that callers open them by different names.
 */
#include "ui/windows/GeneralWindows.h"

#include "framework/windows/WindowManager.h"
#include "ui/money/MoneyInfoWindow.h"
#include "ui/money/NoMoney.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/windows/EmptyPlaceholderWindow.h"
#include "ui/windows/GemChestWindow.h"
#include "ui/windows/HintWindow.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/ItemCollectionRewardWindow.h"
#include "ui/windows/MessageWindow.h"
#include "ui/windows/ReceivedWindow.h"
#include "ui/windows/StartFailedWindow.h"
#include "ui/windows/WonderCreatedEffect.h"

namespace Purrfold {

void RegisterGeneralWindows(WindowManager& windows) {
    windows.Register<MessageWindow>("Windows/Message");
    // ShowError opens "ErrorWindow" by this very text, so the two have to be changed together.
    for (const char* id : {"OrbsInfoWindow", "ErrorWindow"})
        windows.Register<MessageWindow>("Windows/Message", id);
    RegisterNoMoney(windows);
    // These ids come from the table in InfoWindows.cpp; a new row there needs no line here.
    RegisterInfoWindows(windows);
    RegisterMoneyInfoWindows(windows);
    windows.Register<ItemCollectionRewardWindow>("Collection/Present");
    windows.Register<GemChestWindow>("Windows/GemChest");
    windows.Register<HintWindow>("Windows/Hint");
    RegisterPurchaseWindows(windows);
    windows.Register<EmptyPlaceholderWindow>("Windows/Placeholder");
    windows.Register<WonderCreatedEffect>("Windows/Wonder");
    windows.Register<StartFailedWindow>("Windows/StartFailed");
    for (const char* id : {ReceivedWindow::Id, "PromoRewardWindow"})
        windows.Register<ReceivedWindow>("Windows/Received", id);
}

} // namespace Purrfold
