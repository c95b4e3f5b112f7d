// Who is asked along to a raid or a great boss, and who comes.

#include <algorithm>

#include "account/progress/UnlockManager.h"
#include "arena/net/RoomRights.h"
#include "arena/server/ActorInfo.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Whereabouts.h"
#include "sandbox/live/Companions.h"
#include "server/requests/ArenaRequests.h"

namespace game {
namespace {

/// One friend a day asks the player along, to a raid that everybody may play.
void LetFriendCall(Caller& caller) {
    const TeamSchema& own = caller.Team();
    const auto& raids = ArenaRows().raidCards;
    // raids[0] and degrees[0] are read further down, so a list without cards or degrees has to end
    // the call here.
    if (raids.empty() || raids[0]->degrees.empty() || !UnlockManager::IsUnlock(own, UnlockId::Raid)) return;
    List<Ptr<TeamSchema>> friends = Empty;
    for (const auto& company : Neighbours::All())
        if (own.FindFriend(company->_id.View()) && Whereabouts::HasTime(*company, caller.Now())) friends.push_back(company);
    // The friends are gathered first, so on a day when nobody has time IsFirstToday isn't even
    // asked.
    if (friends.empty() || !Neighbours::IsFirstToday(caller, "called")) return;

    const int32_t type = GameType::Make(GameCategoryType::Raid, raids[0]->type, raids[0]->degrees[0]->degree);
    // The clock picks the friend: at 100000 the quotient is 100, and among three friends that is
    // index 1.
    const TeamSchema& host = *friends[size_t(caller.Now() / 1000) % friends.size()];
    const Ptr<Arena_GameInfo> room = Companions::RoomOf(caller.Live(), host, type);
    if (!room) return;
    room->isPrivate = true;
    // The desk gets a copy without entries, while the room itself keeps them for Companions.
    const auto shown = std::make_shared<Arena_GameInfo>(*room);
    shown->entries.clear();
    caller.Live().desk.SetRoom(room->id, shown);
    caller.Live().desk.Invite(own._id, room->id);
    // The room is captured by value and so lives on until the posted work runs. The caller is not
    // captured, just its live part.
    caller.Live().Post([&live = caller.Live(), room] { live.Part<Companions>().Open(room); });
}

const Answers<GameRequest::GetArenaInvitationList> getInvitations([](Caller& caller, const auto&, auto& answer) {
    // This comes first, so that a friend's call made just now is already in the list.
    LetFriendCall(caller);
    answer.list = caller.Live().desk.InvitationsOf(caller.Team()._id);
});

const Answers<GameRequest::SendArenaInvitation> invite([](Caller& caller, const auto& sent, auto& answer) {
    constexpr size_t Most = 50;  // at a time
    const Ptr<const Arena_GameInfo> room = caller.Live().desk.Room(sent.gameId);
    if (!room || !RoomRights::IsHost(*room, caller.Team()._id.View())) throw Refusal("Arena_NotPossible");
    answer.invitedTargetIds = Empty;
    for (const String& id : List<String>(sent.targetIds.begin(), sent.targetIds.begin() + std::min(Most, sent.targetIds.size()))) {
        // The caller's own id and one already invited become null and are skipped below, so a
        // repeated id is asked once.
        const Ptr<TeamSchema> team =
            id == caller.Team()._id || answer.invitedTargetIds.Contains(id) ? nullptr : Neighbours::Find(caller, id);
        if (!team || !Whereabouts::CanCome(*team, room->type, caller.Now())) continue;
        if (!team->isAI) {
            caller.Live().desk.Invite(id, room->id);
        } else {
            // The heroes are picked now and travel by value, so the posted work needs neither team
            // nor caller.
            caller.Live().Post([&live = caller.Live(), gameId = room->id, heroes = Companions::HeroesFor(*team, room->type, 8)] {
                live.Part<Companions>().Invite(gameId, heroes);
            });
        }
        answer.invitedTargetIds.push_back(id);
    }
});

}  // namespace
}  // namespace game
