/*
 * Turns the arena's notices about a room into the few kinds of news that screens understand. One
 * table pairs each notice type with its meaning, and both Listen and Forget walk through it, so a
 * new row is registered and unregistered alike.
 */
#include "arena/room/RoomNews.h"

#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomNotices.h"

namespace game {

using namespace ArenaNet;

/// Each notice with what it means.
template <class Each>
static void ForEachNotice(Each each) {
    using enum RoomNews::What;
    each.template operator()<OnGameReady>(AllReady);
    each.template operator()<OnGameDestroy>(Closed);
    each.template operator()<OnPlayerConnect>(Came);
    each.template operator()<OnPlayerDisconnect>(Left);
    each.template operator()<OnChangeMaster>(NewMaster);
    // Choosing a hero and giving one up are the same news: the listener looks at the heroes again.
    each.template operator()<OnSelectHero>(Heroes);
    each.template operator()<OnUnSelectHero>(Heroes);
    each.template operator()<OnPlayerReady>(Ready);
    each.template operator()<OnKickPlayer>(ShownOut);
    each.template operator()<OnAddBot>(Bot);
    each.template operator()<OnChangeTeam>(Side);
    each.template operator()<OnChangeGameVisibility>(Terms);
    each.template operator()<OnChangeGameRequiredBattlePower>(Terms);
}

void RoomNews::Listen(NetworkService& service, const Living& owner, Func<void(What, const String&)> hear) {
    ForEachNotice([&]<class Notice>(What what) {
        // The owner's address is the key, so Forget must be given the same object to find these
        // registrations again.
        service.GetResponse<Notice>().Register(&owner, [hear, what](const auto& told) {
            // Decided for each notice type at compile time: a message without a `teamid` passes on
            // Empty.
            if constexpr (requires { told.teamid(); }) hear(what, told.teamid());
            else hear(what, Empty);
        });
    });
}
void RoomNews::Forget(NetworkService& service, const Living& owner) {
    ForEachNotice([&]<class Notice>(What) { service.GetResponse<Notice>().Unregister(&owner); });
}

}  // namespace game
