#pragma once

namespace game {

/// A view that lets what others say in the chat appear over it for a few seconds.
class IChatNotificationAcceptable {
public:
    virtual ~IChatNotificationAcceptable() = default;
    virtual bool CanShowChatNotifictaion() const = 0;

protected:
    /// Whoever fights reads it if he has said so in the options, or if he only looks on.
    static bool IsWantedInBattles();
};

}  // namespace game
