/*
 * Throws thousands of random touches, drags and Escape keys at the running game and checks at
 * intervals that it comes to rest on a view that can be used. Frames are left out now and then, so
 * that inputs pile up faster than the game can follow. In the end it goes back to the camp, if the
 * camp is still behind the current view.
 */
#include <random>

#include "engine/ui/UISystem.h"
#include "tests/startup/RoadFixture.h"
#include "ui/UIBlockerManager.h"

namespace game {

/// Whatever is touched, however fast: there is always a screen, it can be touched, and there is a way back.
TEST_F(RoadFixture, HastyHandsNeverLockThePlayerOut) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    // The fixed seed gives the same touches on each run, so a failure can be repeated.
    std::mt19937 dice(3);
    // Runs from 0 to 0.9999 and never reaches 1.
    const auto share = [&dice] { return float(dice() % 10000) / 10000; };
    std::string last;
    const auto isAtRest = [&] {
        const ViewLoader& loader = ViewLoader::Instance();
        return !loader.IsLoading() && loader.CurrentView() && loader.CurrentView()->IsActive() && loader.CurrentView()->IsStarted() &&
               !UIBlockerManager::IsBlocked();
    };
    for (int i = 0; i < 4000 && !app.WantsToQuit(); ++i) {
        InputEvent event;
        event.finger = 1 + int(dice() % 2);
        event.position = {share(), share()};
        UICollider* aim = nullptr;
        // If eight places in a row hit nothing, the last of them is touched all the same.
        for (int tries = 0; tries < 8 && !aim; ++tries) {  // mostly at something
            event.position = {share(), share()};
            aim = app.Ui().Pick(event.position);
        }
        // The name is copied before the touch, which may destroy the object it belongs to.
        last = aim ? std::string(aim->Object().Name()) : "nothing";
        if (dice() % 12 == 0) {
            event.kind = InputEvent::Kind::KeyDown;
            event.key = Key::Escape;
            app.Handle(event);
        } else {
            event.kind = InputEvent::Kind::PointerDown;
            app.Handle(event);
            if (dice() % 6 == 0) {
                event.kind = InputEvent::Kind::PointerMove;
                event.position = {share(), share()};
                app.Handle(event);
            }
            event.kind = InputEvent::Kind::PointerUp;
            app.Handle(event);
        }
        // About one input in three gets no frame after it, so the next one meets a game that
        // hasn't yet reacted.
        if (dice() % 3) app.Frame(0.05f);
        if (i % 50 == 0) ASSERT_TRUE(FramesUntil(isAtRest)) << "after touch " << i << " on " << last;
    }
    ASSERT_TRUE(FramesUntil(isAtRest)) << last;
    if (ViewLoader::Instance().HasViewInStack(ViewType::CampView) && ViewLoader::Instance().CurrentViewType() != ViewType::CampView)
        ViewLoader::Instance().BackTo(ViewType::CampView, std::make_shared<ViewLoaderParam>(ViewLoaderParam{-1, true}));
    EXPECT_TRUE(FramesUntil(isAtRest));
}

}  // namespace game
