/*
 * Connects the top bar, the back action, battles and button sounds through callbacks, so that the
 * code which asks needn't know the features that answer. The hook itself preloads the top bar and
 * stores the functions; they look up the current state whenever they are called.
 */
#include "battle/show/screen/PlayerController.h"
#include "battle/show/speech/Speech.h"
#include "client/Client.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/ui/UIButton.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/menu/UITopBar.h"
#include "ui/ViewHeading.h"
#include "ui/ViewLoader.h"
#include "ui/ViewRoot.h"

namespace game {

/// What stands around every screen.
static const StartupHook hub(300, "top bar and menus", [](Client&) {
    UITopBarManager::Instance().Preload();
    ViewHeading::isReplaced = [] {
        const UITopBar* bar = UITopBarManager::Instance().TopBar();
        return bar && bar->SlideIn();
    };
    // True means that the step back is used up: a running speech takes it as a click, and without
    // one false is returned.
    ViewRoot::SetBackHandler(ViewRoot::BackOrder::Speech, [] {
        Speech* speech = SpeechManager::HasInstance() ? SpeechManager::Instance().CurSpeech() : nullptr;
        if (speech) speech->OnClick();
        return speech != nullptr;
    });
    ViewRoot::SetBackHandler(ViewRoot::BackOrder::QuickMenu, [] { return UIQuickMenu::GoBack(); });
    // HasInstance comes first, so the question outside a battle doesn't create a controller.
    ViewRoot::isBattlePaused = [] {
        return PlayerController::HasInstance() && PlayerController::Instance().ControlState() == ControlState::Paused;
    };
    ViewRoot::isHeroLed = [] { return PlayerController::HasInstance() && PlayerController::Instance().IsActive(); };
    TimeEventSystem::IsHeld = [] {  // what comes due in a battle waits for its end
        const ViewType view = ViewLoader::Instance().CurrentViewType();
        return view == ViewType::BattleView || view == ViewType::ReportView;
    };
    UIButton::playSound = [](int32_t sound) {
        constexpr int32_t Usual = int32_t(UISoundType::ClickMain);
        // A button with sound 0 has none of its own and gets ClickMain.
        UISoundTable::PlaySound(UISoundType(sound ? sound : Usual));
    };
});

}  // namespace game
