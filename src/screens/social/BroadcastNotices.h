#pragma once

#include "account/social/GameNotice.h"
#include "core/Singleton.h"

namespace game {

/// What the operator says to everybody who is playing, brought before the player as long as it counts.
///
/// The notices come over the connection to the chat's server: whoever holds that tells them here, and nothing else is to be done.
class BroadcastNotices : public Component, public Singleton<BroadcastNotices> {
    COMPONENT(BroadcastNotices, Component)
public:
    static constexpr const char* ObjectName = "~BroadcastNotices";

    /// All that there are: they take the place of those before. None of them: the banners go at once.
    void Receive(const List<Ptr<SDK::GameNotice>>& notices);
    /// The first of its kind that counts now; null when there is none.
    Ptr<SDK::GameNotice> Current(SDK::GameNotice::Kind kind) const;

protected:
    void OnUpdate() override;

private:
    void ShowCurrent();
    static constexpr float checkInterval = 2;
    List<Ptr<SDK::GameNotice>> _notices = Empty;
    float checkElapsed = 0;
};

}  // namespace game
