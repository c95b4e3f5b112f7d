/*
 * Asks by a popup whether to quit; only on Yes do the onQuit handlers run, and they do so before
 * the application is told to quit.
 */
#include "ui/UIClosePopup.h"

#include "engine/app/Application.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(UIClosePopup)

Event<>& UIClosePopup::onQuit() {
    static Event<> event;
    return event;
}

void UIClosePopup::Show() {
    UIPopupBase::Show<UIClosePopup>("Ui/Popup/ClosePopup", [](UIPopupResult result) {
        if (result != UIPopupResult::Yes) return;
        onQuit()();
        Application::Instance()->Quit();
    });
}

}  // namespace game
