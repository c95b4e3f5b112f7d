// Battles on live servers by a script, without the rooms and yards that lead there.

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "account/modes/ResultCode.h"
#include "account/team/Session.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/battle/GameMode_Arena.h"
#include "arena/battle/StartArenaBattleUtil.h"
#include "arena/chat/Chat.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LobbyCommands.h"
#include "arena/room/RoomCommands.h"
#include "arena/room/RoomNotices.h"
#include "arena/server/ActorInfo.h"
#include "arena/solo/Server.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/skill/Projectile.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/report/ReportViewParam.h"
#include "battle/show/screen/PlayerController.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/LayoutRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/WorldBossRecords.h"
#include "engine/app/Driver.h"
#include "engine/record/Copy.h"
#include "engine/record/RecordJson.h"
#include "screens/gallery/BattleTrial.h"
#include "server/AskServer.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/RaidRequests.h"
#include "text/Localizer.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIMessagePopup.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Arena::ResultCode;

/// What takes several frames is begun once, and asked for until it is done.
struct Deed {
    std::vector<std::string> of;  // the words of its line
    bool isDone = false;
    std::string fault = {};
} deed;

void End(ResultCode result) {
    deed.isDone = result == ResultCode::Ok;
    if (!deed.isDone) deed.fault = std::string("the live server says ") + EnumNames(&result)->NameOf(int32_t(result));
}

void EnterWhenReady(NS_Arena& arena) {
    arena.GetResponse<ArenaNet::OnGameReady>().Register([&arena](const auto&) {
        using enum ViewType;
        const ViewType here = ViewLoader::Instance().CurrentViewType();
        if (here == RaidRoomView || here == DominionRoomView || here == DuelRoomView || here == WorldBossRoomView)
            return;  // they go on themselves
        MakeWayForTrial();
        StartArenaBattleUtil::EnterLevel(*arena.GameInfo(), true);
    });
}

/// The first of the raids that has such a step.
Ptr<RaidCardSchema> CardOf(int32_t degree, int32_t seed) {
    for (const auto& raid : ArenaRows().raidCards) {
        const RaidCardDegreeData* row = raid->GetDegreeData(degree);
        if (!row || row->bossSet.empty()) continue;
        const auto card = std::make_shared<RaidCardSchema>();
        card->id = "trial";
        card->type = raid->type;
        card->degree = degree;
        card->bossType = row->bossSet.front()->raceType;
        card->randSeed = seed;
        return card;
    }
    throw std::runtime_error("no raid has that step");
}

/// Somebody who exists on this machine alone.
Ptr<ActorSchema> MakeHero(int32_t race, int32_t level) {
    const RaceData* row = RowOf::Race(race);
    if (!row) throw std::runtime_error("there is no such hero");
    const auto hero = std::make_shared<ActorSchema>();
    hero->_id = "trial" + std::to_string(race);
    hero->teamId = Team()._id;
    hero->race = race;
    hero->grade = 1;
    hero->level = level;
    return hero;
}

/// On the server inside the client, which `create` has told what is played.
void BeginAlone(int32_t race, int32_t level, int32_t seed, const Func<void(Arena::Virtual::Server&)>& create) {
    Session& session = Session::Instance();
    if (session.Team().actors.empty()) session.Init(Clone(TeamRows().initialTeamData));
    if (Team()._id.empty()) Team()._id = "trial";
    auto& server = Arena::Virtual::Server::Instance();
    server.luckSeed = seed;
    const Ptr<ActorSchema> own = Session::Instance().IsOnlineMode ? Team().FindActorByRaceType(race) : nullptr;
    const Ptr<ActorSchema> hero = own ? own : MakeHero(race, level);
    server.SetActorInfo(hero);
    create(server);
    NS_Arena& arena = NetworkServiceManager::Create<NS_Arena>();
    EnterWhenReady(arena);
    arena.GetCommand<ArenaNet::LoginByToken>().Request("vr", 9999, [&arena, hero](ResultCode result) {
        if (result != ResultCode::Ok) return End(result);
        arena.GetCommand<ArenaNet::SelectHero>().Send(hero->_id, Empty, [&arena, race = hero->race](ResultCode chosen) {
            if (Session::Instance().IsOnlineMode)  // so that somebody is there to tell of its end
                AskServer<GameRequest::StartArenaBattle>({arena.GameInfo()->type, false, true, race, Empty}, [] {}, Silently());
            if (chosen == ResultCode::Ok) arena.GetCommand<ArenaNet::Ready>().Request();
            End(chosen);
        });
    });
}
constexpr int32_t Lamps = GameType::Make(GameCategoryType::Dominion, 2, 0), Duel = GameType::Make(GameCategoryType::Duel, 0, 0);

// ---- with others: after `signin` ----

void EnterRoom(const Arena_GameToken& token) {
    NS_Arena::ConnectByToken(token.ip, token.port, [](NS_Arena* arena, ResultCode result) {
        if (arena) EnterWhenReady(*arena);
        End(result);
    });
}
/// With a card of the company's, whoever wins is paid.
void OpenRoom(int32_t type, const Ptr<RaidCardSchema>& card = nullptr) {
    NS_Lobby::Connect([type, card](NS_Lobby* yard, ResultCode result) {
        if (!yard) return End(result);
        const auto enter = [](ResultCode made, const Ptr<Arena_GameToken>& token) { token ? EnterRoom(*token) : End(made); };
        auto& create = yard->GetCommand<ArenaNet::CreateCustomGame>();
        if (card) create.Request(*card, false, 0, false, enter);
        else create.Request(type, false, 0, false, false, enter);
    });
}
void OpenRaid(int32_t degree) {
    const int32_t type = CardOf(degree, 1)->type;
    const int32_t game = GameType::Make(GameCategoryType::Raid, type, degree);
    AskServer<GameRequest::SearchRaidCard>({type, degree, false}, [game](const auto& answer) { OpenRoom(game, answer.card); }, [game] {
        OpenRoom(game, nullptr);
        return true;
    });
}
/// The one of this season.
void OpenGreatBoss(int32_t degree) {
    const WorldBossData* season = ArenaRows().GetLastWorldBossData(Now());
    if (!season) throw std::runtime_error("there is no great boss now");
    OpenRoom(GameType::Make(GameCategoryType::WorldBoss, season->season, degree));
}
/// The first that is open, or that of one company, as soon as there is one.
void JoinRoom(const std::string& host) {
    NS_Lobby::Connect([host](NS_Lobby* yard, ResultCode result) {
        if (!yard) return End(result);
        yard->GetCommand<ArenaNet::GetGameList>().Request([host](const auto* rooms) {
            if (!rooms) return deed = {}, void();  // asked again
            const auto found = std::ranges::find_if(*rooms, [&host](const auto& room) { return host.empty() || room.creatorName == host; });
            if (found == rooms->end()) return deed = {}, void();
            const ArenaNet::OpenRoom& room = *found;
            NS_Arena::ConnectByGameId(room.ip, room.port, room.id, false, true, false, [](NS_Arena* arena, ResultCode entered) {
                if (arena) EnterWhenReady(*arena);
                End(entered);
            });
        });
    });
}
/// This client was killed, or has lost its way: the game still keeps a place for the player.
void ComeBack() {
    const auto none = [] { return End(ResultCode::NoGameToken), true; };
    AskServer<GameRequest::GetArenaToken>({}, [none](const auto& answer) {
        const auto token = FromJson<Arena_GameToken>(answer.token.View());
        if (!token) return void(none());
        NS_Arena::ConnectByToken(token->ip, token->port, [](NS_Arena* arena, ResultCode result) {
            if (!arena) return End(result);
            EnterWhenReady(*arena);
            if (arena->GameState() > Arena::GameState::Prepare) {
                MakeWayForTrial();
                StartArenaBattleUtil::EnterLevel(*arena->GameInfo(), true);
            }
            End(result);
        });
    }, none);
}
/// The host gets ready last.
bool HasOthersToWaitFor(const NS_Arena& arena) {
    const Arena_GameInfo* room = arena.GameInfo();
    return room && room->creatorId == Team()._id &&
           std::ranges::any_of(room->entries, [](const auto& entry) { return entry->id != Team()._id && !entry->isReady; });
}
/// With the hero who stands for the company, or with one of that race.
void GetReady(NS_Arena& arena, int32_t race) {
    const Ptr<ActorSchema> hero = race ? Team().FindActorByRaceType(race) : Team().FindActor(Team().repActorId);
    if (!hero) throw std::runtime_error("this company has no such hero");
    const auto getReady = [&arena](ResultCode chosen) {
        if (chosen != ResultCode::Ok) return End(chosen);
        arena.GetCommand<ArenaNet::PreReady>().Request([&arena](ResultCode may) {
            if (may == ResultCode::Ok) arena.GetCommand<ArenaNet::Ready>().Execute({});
            End(may);
        });
    };
    const Arena_GameEntryInfo* own = arena.FindEntry(Team()._id);
    const String before = own && own->actorInfo ? own->actorInfo->_id : String(Empty);  // a room that is seen has chosen somebody
    if (before == hero->_id) return getReady(ResultCode::Ok);
    arena.GetCommand<ArenaNet::SelectHero>().Request(hero->_id, before, 1, getReady);
}

/// What this machine sees of the battle, for whoever compares it with another's.
void Describe(NS_Arena& arena) {
    std::string text = "live " + std::to_string(int32_t(arena.GameState())) + "." + std::to_string(int32_t(arena.ExGameState())) + ":";
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor || actor->NetId == 0) continue;
        const IActor* target = actor->AISystem().GetTarget(true);
        text += " " + std::to_string(actor->NetId) + "/" + std::to_string(actor->Parameter().RaceType()) + "=" +
                std::to_string(int32_t(actor->CurHp())) + (actor->HasControlAuthority() ? "*" : "") + "@" +
                std::to_string(int32_t(actor->Position().x)) + "," + std::to_string(int32_t(actor->Position().z)) +
                (!actor->AISystem().Enabled() ? " asleep"
                 : target                     ? ">" + std::to_string(target->NetId)
                                              : "");
    }
    const auto& shots = World::Here().Service<ProjectileManager>();
    text += " shots " + std::to_string(shots.Projectiles.size()) + " of " + std::to_string(shots.LastId);
    std::puts(text.c_str());
    std::fflush(stdout);
}

/// What is still there of a room after its end.
void TellWhatIsLeft() {
    const auto say = [](const char* what, bool isThere) { std::printf(" %s %s", what, isThere ? "yes" : "no"); };
    std::printf("left in %s:", NameOf(ViewLoader::Instance().CurrentViewType()));
    say("room", NetworkServiceManager::Find<NS_Arena>() != nullptr);
    say("yard", NetworkServiceManager::Find<NS_Lobby>() != nullptr);
    say("chat", !SDK::Chat::GetJoinedRooms(ChatRoomType::Custom).empty());
    say("popup", UIPopupBase::GetLastPopup() != nullptr);
    say("block", UIBlockerManager::IsBlocked());
    std::puts("");
    std::fflush(stdout);
}

/// Which report stands there, and what it tells, for whoever compares it with another's or with the account.
void TellReport() {
    const ViewLoader& views = ViewLoader::Instance();
    const auto* report =
        views.CurrentViewType() == ViewType::ReportView ? views.GetViewParam<ReportViewParam>(ViewType::ReportView) : nullptr;
    std::string text =
        report ? report->isWin ? "report won" : "report lost" : std::string("no report in ") + NameOf(views.CurrentViewType());
    for (const auto& one : report ? report->rewardParams->rewards : GameResources(Empty))
        text += " " + (one->item ? "item" + std::to_string(one->item->type) + "x" + std::to_string(one->item->count)
                                 : std::to_string(one->type) + "x" + std::to_string(one->point));
    const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    if (!report && arena && arena->BossKillTime() > 0) text += " after the boss";
    std::puts(text.c_str());
    std::fflush(stdout);
}

/// A company's, after the step's two words.
std::string NameIn(const std::vector<std::string>& words) {
    std::string name;
    for (size_t i = 2; i < words.size(); ++i) name += (i > 2 ? " " : "") + words[i];
    return name;
}
bool Touch(const std::vector<std::string>& words) {
    const std::string name = NameIn(words);
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->ActorName.View() == name) return PlayerController::touched(*actor), true;
    return false;
}

/// live DEGREE HERO [LEVEL] [SEED]: a raid's step alone, on the server inside the client, with that hero. Needs no account.
/// live open [DEGREE] | join [COMPANY] | ready [HERO]: a raid with others, after `signin`: one opens a room, the others join it, all get
/// ready. In place of the degree: lamps, duel, boss [DEGREE]. `open RaidRoomView` or the like shows the room, and begins the battle as
/// players do. live back: into the game where the player still has a place, after `signin` on a client that was killed. live left: whether
/// a line, a chat room, a popup or a block is still there when one has left a room. live report: the report that is open, or where the
/// player is without one. live nod: says yes to the question that is open, if there is one. live through PORT: from now on lines go there,
/// to somebody who breaks them; needs no battle. live tell: who is there, as this machine sees it (* are those whom it leads), whom he
/// means, and how many shots still fly of all that were fired. live cut: the line breaks, to a game or, without one, to the yard. live
/// revive: the fallen hero gets up. live retire: gives up. live watch: the own hero fights by himself, until live watch off. live touch
/// NAME: whoever walks about in the yard for that company.
const DriverStep live("live", [](const std::vector<std::string>& words) {
    const auto number = [&](size_t i, int32_t otherwise) { return i < words.size() ? std::atoi(words[i].c_str()) : otherwise; };
    const std::string& what = words.at(1);
    if (deed.of == words) {
        if (!deed.fault.empty()) throw std::runtime_error(std::exchange(deed, {}).fault);
        if (deed.isDone) deed = {};
        return deed.of.empty();
    }
    if (!IsReadyForTrial()) return false;
    if (what == "touch") return Touch(words);
    if (what == "left") return TellWhatIsLeft(), true;
    if (what == "report") return TellReport(), true;
    if (what == "nod") {
        if (auto* question = dynamic_cast<UIMessagePopup*>(UIPopupBase::GetLastPopup())) question->Yes();
        return true;
    }
    if (what == "through") return *NetworkClient::detour = number(2, 0), true;
    NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    if (NS_Lobby* yard = NetworkServiceManager::Find<NS_Lobby>(); what == "cut" && yard && !arena) return yard->Disconnect(), true;
    const bool isAlone = what[0] >= '0' && what[0] <= '9';
    if (!isAlone && what != "open" && what != "join" && what != "back" && !arena) throw std::runtime_error("there is no line to a battle");
    if (what == "tell") return Describe(*arena), true;
    if (what == "cut") return arena->Disconnect(), true;
    if (what == "retire") return Stage::CurrentMode().Retire(), true;
    if (what == "watch") {
        const bool isOn = words.size() < 3;
        Stage::CurrentMode().SetAutoBattleMode(isOn ? AutoBattleModeType::FullAuto
                                                    : AutoBattleModeType::Manual);  // of raids, as their button does
        return dynamic_cast<GameMode_Arena&>(Stage::CurrentMode()).playsItself = isOn, true;
    }
    if (what == "revive") {
        for (const auto& actor : ActorManager::Instance().Actors())
            if (ArenaSystem* system = actor && actor->IsDead() && ArenaLink::IsOwned(*actor) ? ArenaSystem::Of(*actor) : nullptr)
                arena->GetCommand<ArenaNet::Revive>().Request(*actor, system->TotalDeath);
        return true;
    }
    if (what == "ready" && HasOthersToWaitFor(*arena)) return false;
    deed = {words};
    if (isAlone)
        BeginAlone(number(2, 1), number(3, 40), number(4, 1),
                   [&](auto& server) { server.CreateGame(*CardOf(number(1, 1), number(4, 1)), true, [](auto*) {}); });
    else if (what == "open" && words.size() > 2 && words[2] == "lamps") OpenRoom(Lamps);
    else if (what == "open" && words.size() > 2 && words[2] == "duel") OpenRoom(Duel);
    else if (what == "open" && words.size() > 2 && words[2] == "boss") OpenGreatBoss(number(3, 1));
    else if (what == "open") OpenRaid(number(2, 1));
    else if (what == "join") JoinRoom(NameIn(words));
    else if (what == "back") ComeBack();
    else if (what == "ready") GetReady(*arena, number(2, 0));
    else throw std::runtime_error("live knows no " + what);
    return false;
});

/// WORD [HERO] [SEED], begun once: a game against minds, on the server inside the client. Needs no account.
bool PlayAlone(const std::vector<std::string>& words, const Func<void(Arena::Virtual::Server&)>& create) {
    if (deed.of == words) {
        if (!deed.fault.empty()) throw std::runtime_error(std::exchange(deed, {}).fault);
        if (deed.isDone) deed = {};
        return deed.of.empty();
    }
    if (!IsReadyForTrial()) return false;
    deed = {words};
    BeginAlone(words.size() > 1 ? std::atoi(words[1].c_str()) : 1, 30, words.size() > 2 ? std::atoi(words[2].c_str()) : 1, create);
    return false;
}

/// The Ring of Lamps with that hero, two borrowed friends and three foes.
const DriverStep lamps("lamps", [](const std::vector<std::string>& words) {
    return PlayAlone(words, [](auto& server) { server.CreateGame(Lamps, true, false, Empty, [](auto*) {}); });
});

/// The first great boss with that hero. All companies have hunted him, which pays for the trunks.
const DriverStep hunt("hunt", [](const std::vector<std::string>& words) {
    constexpr int32_t Season = 1, Degree = 1, Hunted = 100'000;
    return PlayAlone(words, [](auto& server) {
        server._CreateGame(GameType::Make(GameCategoryType::WorldBoss, Season, Degree), true, false, Hunted, -1, -1, Empty);
    });
});

/// Three rounds with that hero against one like him.
const DriverStep duel("duel", [](const std::vector<std::string>& words) {
    return PlayAlone(words, [&words](auto& server) {
        const Ptr<ActorSchema> rival = MakeHero(words.size() > 1 ? std::atoi(words[1].c_str()) : 1, 30);
        rival->_id = "rival";
        rival->teamId = "rivals";
        server.CreateGame(Duel, true, false, Empty, [rival](Arena::Virtual::Game* game) {
            const char* name = Localizer::CurLanguage() == SystemLanguageId::Korean ? "구리 깽깽이" : "Copper Fiddles";
            if (game) game->TakeIn(int32_t(TeamFlagType::Blue), *Arena::Virtual::ActorInfo::Create(rival, name));
        });
    });
});

}  // namespace
}  // namespace game
