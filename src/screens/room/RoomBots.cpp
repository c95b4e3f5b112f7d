/*
 * Makes companies out of the player's own heroes and brings heroes into a room in two steps: the
 * game server is told who comes, then the room's connection is asked to add him. In a solo room
 * the local server has to accept him in between, so its list of companies is set before anybody is
 * brought. FillAlone plans all guests for the free places first, then BringNext walks that list,
 * each successful answer starting the next request.
 */
#include "screens/room/RoomBots.h"

#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomCommands.h"
#include "arena/server/ActorInfo.h"
#include "arena/solo/Server.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "screens/parts/hero/HeroPower.h"
#include "server/AskServer.h"
#include "server/requests/ArenaRequests.h"

namespace game {

using Arena::ResultCode;

// Name, number and level are the player's, but the id is another, by which
// Global::IsMyHeroBotTeamId tells such a company from a hired one. The heroes' teamId is set to
// the same id.
Ptr<TeamSchema> RoomBots::OwnCompany(const Arena_GameInfo& game, const String& id) {
    const auto company = std::make_shared<TeamSchema>();
    company->_id = id.empty() ? Global::CreateRandomMyHeroBotTeamId() : id;
    company->name = Team().name;
    company->nameNo = Team().nameNo;
    company->level = Team().level;
    const int32_t preset = ArenaExtensions::ToRealEquipPresetIdx(GameType::GetCategory(game.type));
    for (const auto& hero : Team().actors) {
        company->actors.push_back(Arena::Virtual::ActorInfo::Create(*hero, preset)->schema);
        company->actors.back()->teamId = company->_id;
    }
    return company;
}

void RoomBots::Bring(const Arena_GameInfo& game, const String& teamId, const String& heroId, Func<void(ResultCode)> told) {
    const GameCategoryType category = GameType::GetCategory(game.type);
    const bool isOwn = Global::IsMyHeroBotTeamId(teamId);
    const int32_t preset = isOwn ? ArenaExtensions::ToRealEquipPresetIdx(category) : ArenaExtensions::ToEquipPresetIdx(category);
    AskServer<GameRequest::SetUserBotActorInfo>({teamId, heroId, preset, isOwn}, [room = game.id, teamId, heroId, told](const auto&) {
        NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        // The answer may come after the player has gone to another room, so the connection is
        // looked up anew and the room's id compared. In that case `told` isn't called either.
        if (!arena || !arena->GameInfo() || arena->GameInfo()->id != room) return;
        // The local server has to take this hero under this company before AddUserBot is sent; if
        // it doesn't, the request is dropped and `told` hears NoActor.
        if (arena->IsSolo() && !Arena::Virtual::Server::Instance().SetUserBotInfo(teamId, heroId)) return told(ResultCode::NoActor);
        arena->GetCommand<ArenaNet::AddUserBot>().Request(told);
    });
}

namespace {

struct Guest {
    String teamId, heroId;
};
/// Each comes when the one before has his place: the server knows of one at a time.
void BringNext(const Ptr<const Arena_GameInfo>& game, const std::shared_ptr<const std::vector<Guest>>& guests, size_t next) {
    if (next >= guests->size()) return;
    const Guest& guest = (*guests)[next];
    RoomBots::Bring(*game, guest.teamId, guest.heroId, [=](ResultCode result) {
        // Any other result ends the chain, as does a request that is never answered; the places
        // left stay free.
        if (result == ResultCode::Ok) BringNext(game, guests, next + 1);
    });
}

}  // namespace

void RoomBots::FillAlone(const Arena_GameInfo& game, const List<Ptr<ActorSchema>>& taken) {
    const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    if (!arena || !arena->IsSolo() || !arena->Rule() || !arena->Rule()->canUseMyHeroBot) return;
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const Ptr<ActorSchema>& hero : Team().actors)
        if (!taken.Contains(hero)) heroes.push_back(hero);
    const int32_t preset = ArenaExtensions::ToRealEquipPresetIdx(GameType::GetCategory(game.type));
    Sort(heroes, [preset](const auto& a, const auto& b) { return HeroPower::Of(*a, preset) > HeroPower::Of(*b, preset); });

    // A company has its first hero and maxSubActorNum more; a negative number counts as 0. With
    // maxSubActorNum 2, maxEntryNum 4 and one entry, each is 3 and places is 3, so at most nine
    // heroes come. Seven heroes make companies of 3, 3 and 1.
    const int32_t each = std::max(0, arena->Rule()->maxSubActorNum) + 1, places = arena->Rule()->maxEntryNum - int32_t(game.entries.size());
    const auto guests = std::make_shared<std::vector<Guest>>();
    List<Ptr<TeamSchema>> companies = Empty;
    for (int32_t i = 0; i < std::min(each * places, int32_t(heroes.size())); ++i) {
        if (i % each == 0) companies.push_back(OwnCompany(game));
        guests->push_back({companies.back()->_id, heroes[size_t(i)]->_id});
    }
    // This has to come before the first guest, because Bring asks the local server for these very
    // companies.
    Arena::Virtual::Server::Instance().SetUserBotList(companies);
    // The game is copied, since the requests go on after this call has returned.
    BringNext(std::make_shared<Arena_GameInfo>(game), guests, 0);
}

}  // namespace game
