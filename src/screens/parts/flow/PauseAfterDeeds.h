#pragma once

namespace game {

/// Where a page sends what was set up there only when it is left, it does so in each pause, too: whoever closes the game on it has done it
/// all the same.
class PauseAfterDeeds {
public:
    void BeginAnew() { left = Seconds; }
    void End() { left = 0; }
    /// Once, when nothing has been done for a moment. Asked in each frame.
    bool IsOver(float delta) { return left > 0 && (left -= delta) <= 0; }

private:
    static constexpr float Seconds = 2;
    float left = 0;
};

}  // namespace game
