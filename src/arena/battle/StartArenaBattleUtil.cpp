/*
 * Leads the player from a room into the battle on a live server. Begin reports the start to the
 * game server and goes on only once the answer has been applied, ComeBack does the same and then
 * enters by itself, and EnterLevel turns the arena rule into a BattleViewParam and opens the view.
 * LiveGame passes the loading screen's requests on to the line found at the time of each call, and
 * EnterLevel attaches it to that line before the view opens.
 */
#include "arena/battle/StartArenaBattleUtil.h"

#include <stdexcept>

#include "account/modes/ArenaDeals.h"
#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/IArenaGame.h"
#include "arena/battle/GameMode_Arena.h"
#include "arena/battle/WorldInfo.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomCommands.h"
#include "arena/room/RoomNotices.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/requests/ArenaRequests.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// Looked up afresh at each use and not stored, as the line may go down between two calls; callers
// have to expect null.
NS_Arena* Service() { return NetworkServiceManager::Find<NS_Arena>(); }

/// The present line as the loading screen sees it.
class LiveGame final : public IArenaGame, public Living {
public:
    LiveGame() = default;
    /// Listens to this line, and to no former one.
    void Follow(NS_Arena& arena) {
        *current = this;
        // The same object follows every battle, so it is taken off before it is added; otherwise
        // entering twice on one line could run GameStarted twice for one message.
        arena.GetResponse<ArenaNet::OnGameStart>().Unregister(this);
        arena.GetResponse<ArenaNet::OnGameStart>().Register(this, [this](const auto&) { GameStarted(); });
        arena.DisconnectedEvent.RemoveAllOf(this);
        arena.DisconnectedEvent.Add(this, [this](NetworkService&) { Disconnected(); });
    }

    const Arena_GameInfo* GameInfo() const override { return Service() ? Service()->GameInfo() : nullptr; }
    void UpdateLoadingProgress(int32_t percent) override {
        if (NS_Arena* arena = Service()) arena->GetCommand<ArenaNet::UpdateLoadingProgress>().Request(percent);
    }
    // Without a line the callback still runs, at once and with CantConnect, so whoever waits for
    // it is not left hanging. EnterGame does likewise, while loading progress has no callback and
    // is simply dropped.
    void GetWorldInfo(Func<void(Arena::ResultCode)> callback) override {
        if (NS_Arena* arena = Service()) arena->GetCommand<ArenaNet::GetWorldInfo>().Request(std::move(callback), false);
        else callback(Arena::ResultCode::CantConnect);
    }
    void EnterGame(Func<void(Arena::ResultCode)> callback) override {
        if (NS_Arena* arena = Service()) arena->GetCommand<ArenaNet::EnterGame>().Request(std::move(callback));
        else callback(Arena::ResultCode::CantConnect);
    }
    void Leave() override { GameMode_Arena::GoBackEarly(); }
};

}  // namespace

void StartArenaBattleUtil::Begin(const NS_Arena& room, int32_t mainActorRace, Func<void()> then, Func<void()> refused) {
    const Arena_GameEntryInfo* own = room.FindEntry(Team()._id.View());
    const int32_t type = room.GameType();
    const bool isHelper = own && own->isHelper;
    // Made before the request and carried along by value, so that the answer is applied to the
    // very deal that was asked for.
    const Deal deal = ArenaDeals::Start(type, isHelper, {});
    AskServer<GameRequest::StartArenaBattle>({type, isHelper, room.IsSolo(), mainActorRace, Empty}, [deal, then](const auto& answer) {
        ApplyAnswer(answer, deal);
        then();
    }, [refused] {
        // Empty by default, so it has to be checked before the call.
        if (refused) refused();
    });
}

void StartArenaBattleUtil::ComeBack(const NS_Arena& room) {
    const Arena_GameEntryInfo* own = room.FindEntry(Team()._id.View());
    // Runs only after the server's answer, when the line or its game info may be gone; hence both
    // are looked up again instead of using `room`, and without them nothing is entered.
    const auto enter = [] {
        if (const NS_Arena* arena = Service(); arena && arena->GameInfo()) EnterLevel(*arena->GameInfo(), true);
    };
    // The race is -1 when he has no entry or no actor in it. A refusal shuts the arena line down,
    // and the battle is not entered.
    Begin(room, own && own->actorInfo ? own->actorInfo->race : -1, enter, [] { NetworkServiceManager::Shutdown<NS_Arena>(); });
}

void StartArenaBattleUtil::EnterLevel(const Arena_GameInfo& gameInfo, bool jumpToBattle) {
    // Type, boss and seed choose the rule together. Without a rule or a level name this throws
    // before any listener is attached or view opened.
    const Ptr<ArenaRule> rule = ArenaRows().GetRule(gameInfo.type, gameInfo.randBoss, gameInfo.randSeed);
    if (!rule || rule->levelName.empty()) throw std::runtime_error("levelName is null.");
    if (NS_Arena* arena = Service()) {
        static PerWorld<LiveGame> game;
        game->Follow(*arena);
    }
    const GameCategoryType category = GameType::GetCategory(gameInfo.type);
    const auto battle = std::make_shared<BattleViewParam>();
    battle->battleType = ArenaExtensions::ToBattleType(category);
    battle->contentsType = ArenaExtensions::ToContentsType(category);
    battle->modeType = ArenaExtensions::ToModeType(category);
    battle->levelSceneNames = {rule->levelName};
    // One's own side is blue to everybody: whoever begins at the red end sees the place with both colours exchanged.
    const NS_Arena* arena = Service();
    // Dominion only: for a player on the red side a level named Field becomes Field_Red, so each
    // such level needs a second scene under that name. Without a line his side is unknown and the
    // plain name stays.
    if (category == GameCategoryType::Dominion && arena && arena->MyTeamFlag() == int32_t(TeamFlagType::Red))
        battle->levelSceneNames = {Format("{0}_Red", rule->levelName)};
    battle->customLayoutId = rule->customLayoutId;
    // Stage id 0 means that the rule names no stage, and the view gets null.
    battle->stageData = rule->stageId != 0 ? BattleViewParam::StageOf(rule->stageId) : nullptr;
    battle->noObjectives = true;  // the server decides
    battle->feature = std::make_shared<ArenaBattle>(gameInfo.type);
    if (jumpToBattle) ViewLoader::Instance().Push(ViewType::BattleView, battle, Unasked());
    else ViewLoader::Instance().ChangeCurrent(ViewType::BattleView, battle, Unasked());
}

}  // namespace game
