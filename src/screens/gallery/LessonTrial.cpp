// Lessons, given to a script: for whoever writes them and wants to see each at once.

#include <algorithm>
#include <stdexcept>

#include "account/team/Session.h"
#include "battle/show/speech/Speech.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"
#include "engine/object/World.h"
#include "engine/ui/UICamera.h"
#include "screens/lesson/TutorialData.h"
#include "screens/lesson/UIGuide.h"
#include "screens/lesson/UITutorialDialog.h"
#include "server/AskServer.h"
#include "server/requests/TeamRequests.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// lesson NAME: it begins, whatever it waits for. Signed in, on the screen that it is about.
const DriverStep lesson("lesson", [](const std::vector<std::string>& words) {
    int32_t id = 0;
    TutorialManager& manager = TutorialManager::Instance();
    const bool isKnown = EnumNames(static_cast<TutorialId*>(nullptr))->Parse(words.at(1), id);
    TutorialData* data = isKnown ? manager.FindTutorialData(id) : nullptr;
    if (!data) throw std::runtime_error("there is no lesson " + words[1]);
    if (ViewLoader::Instance().IsLoading()) return false;
    manager.ClearCurTutorialAndDelayedTutorial();
    return manager.Begin(*data);
});

/// Where a finger goes that follows the lesson; nowhere while it waits for something else.
std::optional<Vec2> NextTouch() {
    constexpr Vec2 OnTheBox{0.5f, 0.8f};
    if (SpeechManager::HasInstance() && SpeechManager::Instance().IsShowing()) return OnTheBox;  // the lesson waits for the story
    if (const UIGuide* guide = UIGuideManager::CurGuide()) return guide->IsTelling() ? std::nullopt : guide->PlaceOfTarget();
    return UITutorialDialog::HasInstance() && UITutorialDialog::Instance()->IsShowing() ? std::optional(OnTheBox) : std::nullopt;
}

// learn [once]: does what the lesson asks for, touch by touch, until it is over or one touch is done. What it gives is put away.
const DriverStep learn("learn", [](const std::vector<std::string>& words) {
    constexpr double Pace = 0.6, Held = 0.1, Patience = 40;  // seconds
    static double since = 0, last = 0;
    static std::optional<Vec2> held;
    static int covered = 0;
    World& world = ViewLoader::Instance().GetWorld();
    const double now = world.Clock().unscaledTime;
    const auto touch = [&](InputEvent::Kind kind) {
        InputEvent event;
        event.kind = kind;
        event.finger = 1;
        event.position = *held;
        world.Service<UISystem>().Handle(event);
    };
    if (since == 0 || now - last > Patience) since = last = now;
    if (now - last < (held ? Held : Pace)) return false;
    last = now;
    if (held) {
        touch(InputEvent::Kind::PointerUp);
        held.reset();
        if (words.size() < 2) return false;
        since = 0;
        return true;
    }
    UIPopupBase* popup = UIPopupBase::GetLastPopup();
    const bool isTaught = TutorialManager::Instance().HasRunningOrDelayedTutorial();
    if (!isTaught || now - since > Patience) {
        since = 0;
        if (isTaught) throw std::runtime_error("the lesson waits for something that nobody can do");
        return true;
    }
    if (ViewLoader::Instance().IsLoading()) return false;
    held = popup && TutorialManager::Instance().IsPaused() ? std::nullopt : NextTouch();  // it waits until that is closed
    if (const UIGuide* guide = UIGuideManager::CurGuide(); !held || !guide || !guide->IsCovered()) {
        covered = 0;
    } else {
        constexpr int Looks = 5;  // a page that has just come is uncovered only then
        held.reset();
        if (++covered < Looks) return false;
        since = covered = 0;
        throw std::runtime_error("something lies over what the lesson points at");
    }
    if (held) touch(InputEvent::Kind::PointerDown);
    else if (popup) popup->Close();
    return false;
});

// taught: every lesson that could begin by now counts as given, for a company that has come here without `lessons`. Signed in.
const DriverStep taught("taught", [](const std::vector<std::string>&) {
    TeamSchema& team = Team();
    for (const auto& name : EnumNames(static_cast<TutorialId*>(nullptr))->names) {
        const TutorialData* lesson = TutorialManager::Instance().FindTutorialData(name.value);
        if (!lesson || lesson->repetitive || team.IsClearedTutorial(name.value)) continue;
        const bool isDue = std::ranges::any_of(lesson->startOn, [&](const TutorialStartCondData& occasion) {
            return lesson->CanStart(team, occasion.condType, Tutorial::PartsOf(occasion.condVar.View(), ',').front());
        });
        if (!isDue) continue;
        AskServer<GameRequest::CompleteTutorial>({name.value}, [](const auto&) {});
        team.tutorials.push_back(name.value);
    }
    return true;
});

}  // namespace
}  // namespace game
