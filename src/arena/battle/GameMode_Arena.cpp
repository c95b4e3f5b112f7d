#include "arena/battle/GameMode_Arena.h"

#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRule.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/LiveMoves.h"
#include "arena/battle/LiveSigns.h"
#include "arena/battle/WorldInfo.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LiveBattle.h"
#include "arena/room/RoomCommands.h"
#include "arena/room/RoomNotices.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/stage/Stage.h"
#include "core/MemoryUtility.h"
#include "core/TimeUtil.h"
#include "engine/base/Hook.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Arena::ExGameState;
using Arena::GameState;
using Arena::ResultCode;

NetworkService* Service() { return NetworkServiceManager::Find<NS_Arena>(); }

/// Home. There is no line any more that anybody could go on with.
void GoBack() {
    NetworkServiceManager::Shutdown<NS_Arena>();
    ViewLoader::Instance().BackToPrev(Unasked());
}
void TellAndGoBack(const String& message) {
    UIMessagePopup::Show(message, [](auto) { GameMode_Arena::GoBackEarly(); });
}

/// Whoever is on the way stands still: there is nothing left to do.
void StandStill() {
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->NetId != 0) {
            actor->ActionSystem().StopAllTasks();
            actor->ActionSystem().ForceStop();
            if (ArenaLink* link = ArenaLink::Of(*actor)) link->placeAtEnd = actor->Position();
        }
}

const Fills filled([] {
    LiveBattle::played = LiveSigns::ShowBestMedal;
    LiveBattle::ended = [](NetworkService&, Arena::GameResultState state) {
        Stage* stage = Stage::Instance();
        if (!stage || !dynamic_cast<const GameMode_Arena*>(&stage->Mode())) return false;
        StandStill();
        using enum Arena::GameResultState;
        stage->Decide(state == Victory ? BattleResult::GameClear : state == Defeat ? BattleResult::GameOver : BattleResult::GameDraw);
        return true;
    };
});

}  // namespace

GameMode_Arena::GameMode_Arena() {
    traits.hasStageData = traits.shouldCreatePlayerTeam = false;
    traits.shouldExplictRetire = true;
}

void GameMode_Arena::Init() {
    Stage& stage = *Stage::Instance();
    NetworkService* service = Service();
    if (!service) return;
    Listen(*service);
    ViewLoader::Instance().onCompleteLoadingView.Add(&stage, [] { Stage::CurrentMode().OnCompleteLoadingView(); });
    const auto showOwner = [this](int32_t side) {
        using enum LiveGround::Owner;
        const NetworkService* arena = Service();
        ground.ShowOwner(*Stage::Instance()->Layout(), side == 0 ? None : arena && side == arena->MyTeamFlag() ? We : They);
    };
    auto& lamp = service->GetResponse<ArenaNet::OnChangeCaptureState>();
    showOwner(lamp.owner);
    lamp.Register(&stage, [showOwner](const ::Arena::Protocol::ChangeCaptureStateNotifyMsg& told) { showOwner(told.teamflag()); });
    service->GetResponse<ArenaNet::OnGameEnter>().Register(&stage, [](const auto&) {
        const NetworkService* arena = Service();
        if (arena && arena->GameState() == GameState::Play) LiveMoves::TellWhereTheyStand();
    });
    const ArenaRule* rule = service->Rule();
    if (!rule || MemoryUtility::IsLowMemory()) return;
    for (const auto& point : rule->spawnPoints)
        for (const auto& unit : point->spawnUnits)
            if (unit) ModelLoader::Instance().PreloadForBattle(unit->raceType, unit->costumeType, 1);
    for (const auto& entry : service->GameInfo()->entries)
        for (const auto& hero : ArenaExtensions::GetAllActors(*entry))
            if (hero) ModelLoader::Instance().PreloadForBattle(hero->race, hero->costume, 1);
}

void GameMode_Arena::ShowSubUI() {
    GameMode::ShowSubUI();
    ShowPanel({.name = "UIBattleNetworkLatency", .form = ArenaNet::AtArena, .templateName = LatencyTemplate()});
    ShowPanel({.name = "UIBattleQuickChat"});
    ShowPanel({.name = "UIBattleQuickEmoticon"});
}

void GameMode_Arena::OnUpdate(float) {
    const Stage* stage = Stage::Instance();
    if (stage && stage->Layout()) ground.Update(*stage->Layout());
    // A telephone with a new network may hold on to a connection of the old one, which nobody ends for most of a minute. Where a new line
    // falls silent, too, it is only slow.
    NetworkService* service = Service();
    if (!service || service->Silence() < patience || service->ExGameState() == ExGameState::End) return;
    patience *= 2;
    service->Disconnect();
}

// ---- time: the server's ----

/// While a lost line is being mended, nobody tells it: it goes on from what was known last.
float GameMode_Arena::RemainTime() const {
    const NetworkService* service = Service();
    if (service && service->GameState() == GameState::Start && service->Rule())  // the curtain is still down: all of it
        return _remainTime = float(service->Rule()->gameDuration) / 1000;
    const bool isOver = service && service->ExGameState() == Arena::ExGameState::End;  // its end is now, whatever was left
    if (!service || isOver || service->GameState() != GameState::Play) return _remainTime;
    if (service->GameInfo())
        _endTick = service->ToClientTick(service->BossKillTime() > 0 ? service->BossKillTime() : service->GameEndTime());
    return _remainTime = float(std::max<int64_t>(0, _endTick - TimeUtil::GetCurrentClientTick())) / 1000;
}
float GameMode_Arena::PlayTime() const {
    const NetworkService* service = Service();
    if (!service || service->GameStartTime() <= 0) return _playTime;
    const bool isPlayed = service->GameState() == GameState::Play;
    if (!isPlayed && service->GameState() != GameState::Destroy) return _playTime;
    int64_t end = service->ToClientTick(service->GameEndTime());
    if (isPlayed && service->BossKillTime() > 0) end = service->ToClientTick(service->BossKillTime());
    else if (isPlayed && service->ExGameState() != ExGameState::End)  // a device that has slept through the end hears of it later
        end = std::min(end, TimeUtil::GetCurrentClientTick());
    return _playTime = float(end - service->ToClientTick(service->GameStartTime())) / 1000;
}

// ---- who steers ----

/// Also where nobody is led: heroes who fight by themselves can be asked for a skill.
bool GameMode_Arena::CanControlPlayer() const {
    const NetworkService* service = Service();
    return IsSupportedController() && service && service->GameState() == GameState::Play;
}
AutoBattleModeType GameMode_Arena::GetAutoBattleModeOfActor(const IActor& actor) const {
    const bool isLed = actor.HasControlAuthority() && (playsItself || !ArenaLink::IsOwned(actor));
    return isLed ? AutoBattleModeType::FullAuto : AutoBattleModeType::Manual;
}
AutoBattleModeType GameMode_Arena::GetAutoBattleModeOfActorGroup(const ActorGroup& group) const {
    const IActor* first = group.Actors().empty() ? nullptr : group.Actors().front().Get();
    return first ? GetAutoBattleModeOfActor(*first) : AutoBattleModeType::Manual;
}

/// Friends who fight elsewhere, and foes that aren't people.
bool GameMode_Arena::ShouldShowOffscreenIndicators(const IActor& actor) {
    const NetworkService* service = Service();
    if (!service) return true;
    return (int32_t(actor.TeamFlag) == service->MyTeamFlag()) == (actor.ActorType == ActorType::Hero);
}

// ---- the way out ----

const char* GameMode_Arena::WhyStay() const {
    const NetworkService* service = Service();
    return service && service->BossKillTime() > 0 ? "ui.livebattle.won" : nullptr;
}
bool GameMode_Arena::AskBeforeExit() {
    if (IsEnded()) return false;
    if (const char* why = WhyStay()) {
        UIAlert::Refuse(why);
        return true;
    }
    UIMessagePopup::Show(Empty, Localizer::LT("code.battleview.5"), Empty, UIMessagePopup::OwnNo, [](UIPopupResult result) {
        auto* mode = dynamic_cast<GameMode_Arena*>(&Stage::CurrentMode());
        if (result != UIPopupResult::Yes || !mode || mode->IsEnded()) return;  // its report is on the way
        if (const char* why = mode->WhyStay()) UIAlert::Refuse(why);           // the others have fought on while he thought about it
        else mode->Retire();
    });
    return true;
}
void GameMode_Arena::Retire() {
    NetworkService* service = Service();
    if (!service || !service->IsConnected()) return GoHome();
    const auto goHome = [] {
        if (auto* mode = dynamic_cast<GameMode_Arena*>(&Stage::CurrentMode())) mode->GoHome();
    };
    service->GetCommand<ArenaNet::Retire>().Request([goHome](ResultCode result) {
        // On a slow line he hears only now that it was won, or over, before he gave up: then he has his report.
        const auto* mode = dynamic_cast<const GameMode_Arena*>(&Stage::CurrentMode());
        if (mode && result == ResultCode::Ok && (mode->IsEnded() || mode->WhyStay())) return;
        if (result == ResultCode::Ok) return goHome();
        UIMessagePopup::Show(Localizer::LTFormat("code.gamemode_raid.1", ArenaDescTool::BuildErrorMsg(result)),
                             [goHome](auto) { goHome(); });
    });
}
void GameMode_Arena::GoHome() { GoBack(); }
void GameMode_Arena::GoBackEarly() {
    const NetworkService* service = Service();
    if (!(service && service->IsSolo()) && LiveBattle::missed) LiveBattle::missed();
    GoBack();
}

// ---- a line that was lost ----

void GameMode_Arena::Listen(NetworkService& service) {
    const Stage* stage = Stage::Instance();
    service.DisconnectedEvent.RemoveAllOf(stage);
    service.DisconnectedEvent.Add(stage, [](NetworkService& lost) {
        if (auto* mode = dynamic_cast<GameMode_Arena*>(&Stage::CurrentMode())) mode->OnDisconnect(lost);
    });
}
void GameMode_Arena::OnDisconnect(NetworkService& service) {
    const Arena_GameInfo* room = service.GameInfo();
    if (!room) return GoBack();
    if (service.ExGameState() != ExGameState::End) TryReconnect(room->arenaServerIp, room->arenaServerPort);
    else if (ViewLoader::Instance().CurrentViewType() == ViewType::RaidFinaleView) GoBack();
}
/// The loading screen has lifted: only now can a line that broke meanwhile be mended.
void GameMode_Arena::OnCompleteLoadingView() {
    const ViewType view = ViewLoader::Instance().CurrentViewType();
    const NetworkService* service = Service();
    if (view != ViewType::BattleView && view != ViewType::RaidFinaleView) return;
    if (!service || !service->GameInfo()) return TellAndGoBack(Localizer::LT("code.gamemode_arena.4"));
    if (service->IsConnected()) return;
    if (view == ViewType::RaidFinaleView) return GoBack();
    TryReconnect(service->GameInfo()->arenaServerIp, service->GameInfo()->arenaServerPort);
}

/// A telephone that changes its network has none for some seconds. The player is asked only about a line that stays away, for his heroes
/// wait while he reads. Until then nothing can be touched, and he sees why. While he is asked the search goes on: once the line is there,
/// there is nothing left to answer.
struct GameMode_Arena::Search : std::enable_shared_from_this<Search> {
    ~Search() { End(); }
    void Begin() {
        since = TimeUtil::GetCurrentClientTick();
        block = UIBlockerManager::BlockWithProgress(Localizer::LT("ui.livebattle.again"));
    }
    void AskAfterAWhile() {
        constexpr int64_t Patience = 10'000;  // ms
        if (question || TimeUtil::GetCurrentClientTick() - since < Patience) return;
        End();
        question = UIMessagePopup::Show(Empty, Localizer::LT("code.gamemode_arena.2"), Empty, UIMessagePopup::OwnNo,
                                        [search = weak_from_this()](UIPopupResult again) {
            const std::shared_ptr<Search> present = search.lock();
            if (again == UIPopupResult::Ignore || !present || !dynamic_cast<const GameMode_Arena*>(&Stage::CurrentMode())) return;
            present->question = nullptr;
            if (again == UIPopupResult::Yes) present->Begin();
            else GoBackEarly();
        });
    }
    void End() {
        if (block != -1) UIBlockerManager::Unblock(std::exchange(block, -1));
        if (question) question->CloseWithResult(UIPopupResult::Ignore);
    }

private:
    int64_t since = 0;
    int32_t block = -1;
    Ref<UIMessagePopup> question;
};

void GameMode_Arena::TryReconnect(const String& ip, int32_t port, std::shared_ptr<Search> search) {
    if (ViewLoader::Instance().IsLoading()) return;  // asked for again once that has ended
    if (!search) {
        search = std::make_shared<Search>();
        search->Begin();
    }
    NS_Arena::Reconnect(ip, port, [ip, port, search](NS_Arena* arena, ResultCode result) {
        if (!dynamic_cast<const GameMode_Arena*>(&Stage::CurrentMode())) return;  // the player has gone meanwhile
        if (result == ResultCode::CantConnect) {
            search->AskAfterAWhile();
            constexpr float Pause = 1;
            Stage& stage = *Stage::Instance();
            stage.GetWorld().GetTweens().After(&stage, Pause, [ip, port, search] {
                if (auto* mode = dynamic_cast<GameMode_Arena*>(&Stage::CurrentMode())) mode->TryReconnect(ip, port, search);
            }, TweenClock::Unscaled);
            return;
        }
        search->End();
        if (!arena) return TellAndGoBack(Localizer::LTFormat("code.gamemode_arena.3", ArenaDescTool::BuildErrorMsg(result)));
        Listen(*arena);
        arena->GetCommand<ArenaNet::GetWorldInfo>().Request([](ResultCode shown) {
            NetworkService* service = Service();
            if (shown == ResultCode::CantConnect || !service) return;  // lost again: that is mended by itself
            if (shown != ResultCode::Ok)
                return TellAndGoBack(Localizer::LTFormat("code.gamemode_arena.1", ArenaDescTool::BuildErrorMsg(shown)));
            service->GetCommand<ArenaNet::EnterGame>().Request([](ResultCode entered) {
                auto* mode = dynamic_cast<GameMode_Arena*>(&Stage::CurrentMode());
                if (!mode || entered != ResultCode::Ok) return;
                mode->OnReconnect();
            });
        }, true);
    });
}

}  // namespace game
