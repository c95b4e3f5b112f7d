#include <algorithm>
#include <chrono>

#include "core/TimeUtil.h"
#include "engine/record/Record.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIWidget.h"
#include "screens/event/UnifiedEvents.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/parts/menu/Ways.h"
#include "tests/startup/RoadFixture.h"
#include "ui/Screen.h"
#include "ui/UIPopupBase.h"

namespace game {
namespace {

/// Whoever plays by the mouse has no back key: what opens must show him a way out, and nothing may lie over it.
class WaysOutTest : public RoadFixture {
protected:
    void Touch(Vec2 place) {
        for (const InputEvent::Kind kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            InputEvent event;
            event.kind = kind;
            event.position = place;
            app.Handle(event);
        }
    }
    /// Touches a button of one of these names at its middle, if that is what a hand gets there.
    bool TouchWayOut() {
        static constexpr std::string_view Names[] = {"Close", "Back", "Cancel", "No",      "Leave",   "Exit",   "Ok",
                                                     "Yes",   "Stop", "Reject", "TurnAll", "Welcome", "KeepOld"};  // the gentle ones first
        std::vector<UIButton*> buttons;
        for (const auto& scene : app.GetWorld().Scenes())
            for (const auto& root : scene->Roots()) root->GetAllInChildren(buttons);
        for (const auto& root : app.GetWorld().KeptRoots()) root->GetAllInChildren(buttons);
        for (const std::string_view name : Names)
            for (UIButton* button : buttons) {
                const GameObject& object = button->Object();
                const UICamera* camera = object.widget ? app.Ui().CameraOf(object.Layer()) : nullptr;
                if (object.Name() != name || !button->IsActive() || !camera) continue;
                Vec3 corners[4];
                object.widget->WorldCorners(corners);
                const Vec2 share = camera->FromWorld(Lerp(corners[0], corners[2], 0.5f));
                const Rect view = camera->Place();
                const Vec2 place{view.x + share.x * view.width, view.y + share.y * view.height};
                const UICollider* hit = app.Ui().Pick(place);
                if (!hit || !(hit->Object().IsBelow(object) || &hit->Object() == &object)) continue;
                Touch(place);
                return true;
            }
        return false;
    }
    /// Goes on touching for as long as a patient player would, at last beside what has opened.
    template <class IsLeft>
    bool Leaves(IsLeft isLeft) {
        const auto enough = std::chrono::steady_clock::now() + std::chrono::minutes(1);  // the servers may be busy
        for (int tries = 0; tries < 60 || std::chrono::steady_clock::now() < enough; ++tries) {
            for (int frame = 0; frame < 12; ++frame) {
                if (isLeft()) return true;
                Frames(1);
            }
            if (!TouchWayOut() && tries > 20) Touch({0.01f, 0.5f});
        }
        return false;
    }
    void ExpectPopupCloses(const std::string& name) {
        const Ref<UIPopupBase> popup = UIPopupBase::GetLastPopup();
        if (!popup) return;  // what comes and goes by itself
        EXPECT_TRUE(Leaves([] { return !UIPopupBase::GetLastPopup(); })) << name;
        UIPopupBase::ForceDestroyAllPopup();
    }
};

TEST_F(WaysOutTest, EveryScreenPopupAndPageIsLeftByATouch) {
    GoToCampAsWorkbench();
    ExpectPopupCloses("what greets him");
    ViewLoader& loader = ViewLoader::Instance();

    for (const std::string& name : PopupTrial::Names()) {
        if (int32_t view = 0; EnumTypeOf<ViewType>()->Parse(name, view)) continue;  // a screen: see below
        const std::string error = Do("open " + name);
        if (error.find(NotHere::Says) != std::string::npos) continue;  // it has nothing to be about
        EXPECT_EQ(error, "");
        Frames(10);
        ExpectPopupCloses(name);
    }
    for (const auto& event : UnifiedEventKind::Running(Now())) {
        Ways::unifiedEvent(int32_t(event->eventType), event->subType);
        Frames(10);
        ExpectPopupCloses("the festival's page " + std::to_string(int(event->eventType)) + " " + std::to_string(event->subType));
    }
    for (const EnumType::Name& known : EnumTypeOf<ViewType>()->names) {
        const auto view = ViewType(known.value);
        const ScreenFacts& facts = Screens::Of(view);
        if (view == ViewType::FlagPvpSquadView) continue;  // has no squad to begin with outside the league
        if (!loader.CanShow(view) || facts.needsParam || facts.isBeforeGame || facts.bar != Bar::Backable) continue;
        if (Do(std::string("open ") + known.name) != "" || !IsIn(view)) continue;  // it has sent the player elsewhere
        EXPECT_TRUE(Leaves([&] { return !IsIn(view) && !loader.IsLoading(); })) << known.name;
        ASSERT_TRUE(ComesHome());
    }
}

}  // namespace
}  // namespace game
