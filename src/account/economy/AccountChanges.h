#pragma once

#include "core/Singleton.h"
#include "engine/base/DateTime.h"
#include "engine/object/Event.h"

namespace game {

struct TeamSchema;

/// What of an account has changed. Several make a sum.
enum class AccountPart : uint32_t {
    Points = 1,
    Things = 2,
    Heroes = 4,
    Records = 8,
    Seen = 16  // what this device remembers of the player: badges ask it
};

/// Tells what has changed in the signed-in player's account, all of a frame together and once. Purses, badges and open pages listen, so
/// that whoever changes something needn't think of them:
///
///     AccountChanges::Instance().Told.Add(this, [this](uint32_t parts) { if (parts & uint32_t(AccountPart::Points)) Refresh(); });
///
/// ApplyAnswer notes what it changes, the servers' client that an answer has come, and TeamSaveData what the player has seen. A new day is
/// told of, too: with it comes again whatever was used up.
class AccountChanges : public Component, public Singleton<AccountChanges> {
    COMPONENT(AccountChanges, Component)
public:
    static constexpr const char* ObjectName = "~AccountChanges";

    /// Of any account: only the player's own is told of.
    static void Note(const TeamSchema& team, AccountPart part);
    /// A sum of AccountParts.
    Event<uint32_t> Told;

protected:
    void OnLateUpdate() override;

private:
    uint32_t noted = 0;
    DateTime day;  // on which it told last
};

}  // namespace game
