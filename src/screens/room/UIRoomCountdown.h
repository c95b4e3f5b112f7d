#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
class UIProgressBar;
}  // namespace engine

namespace game {

/// Counts down to a server's time, once a second, on real time. An ArenaRoom runs the one that it finds in its view.
class UIRoomCountdown : public Component {
    COMPONENT(UIRoomCountdown, Component)
public:
    /// From the server's tick `from` on, for so many ms. `done` hears when they are over; less than 1 ms shows no countdown at all.
    void Run(int64_t from, int32_t duration, Func<void()> done = nullptr);
    /// There is nothing (more) to wait for.
    void Stop();

protected:
    void OnUpdate() override;

private:
    void Show(int64_t left);

    Ref<UILabel> labelCountdown;
    Ref<UIProgressBar> barCountdown;
    int64_t end = 0, shown = -1;
    int32_t duration = 0;  // 0: doesn't run
    Func<void()> done;
};

}  // namespace game
