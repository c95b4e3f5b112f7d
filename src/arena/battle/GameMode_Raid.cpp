/*
 * Adds to GameMode_Arena what a raid needs: automatic fighting, getting up again after death, and
 * a way home of its own. Init takes the stored auto battle option, then listens for two notices of
 * the server. A death notice leads to ReviveByHimself, which may send a Revive request a little
 * later. The notice that the creator has left asks the player whether he goes, too. The chosen
 * mode in _autoBattleMode steers both who leads an actor and whether the fallen rise unasked.
 */
#include "arena/battle/GameMode_Raid.h"

#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "arena/battle/ActorNotices.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/chat/Chat.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LiveBattle.h"
#include "arena/room/RoomCommands.h"
#include "arena/room/RoomNotices.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/ModeLook.h"
#include "data/ArenaGameRecords.h"
#include "engine/text/Format.h"
#include "text/Localizer.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

const ModeOf<GameMode_Raid> raid(GameModeType::Raid);

using enum BattleMenuButtonType;
// WorldBoss shares this look, while the mode registered above is for Raid alone.
const LookOf look({GameModeType::Raid, GameModeType::WorldBoss},
                  {.menuButtonTypes = {ChatInPlay, FullAuto, ExitInPlay, Option, Play},  // one place for one of them
                   .shouldShowDefaultHeroList = false,                                   // the panel has friends, too
                   .canUseCameraDistance = true,
                   .keepsCameraDistance = true,
                   .shouldShowOffscreenIndicators = GameMode_Arena::ShouldShowOffscreenIndicators,
                   .playVictoryCamera = true,
                   .victoryCamera = "VictoryLeft"});

NS_Arena* Line() { return NetworkServiceManager::Find<NS_Arena>(); }

}  // namespace

GameMode_Raid::GameMode_Raid() { traits.supportAutoMoveToNextWave = traits.supportAssembleGroupAI = traits.supportChangeDeadActor = true; }

void GameMode_Raid::Init() {
    GameMode_Arena::Init();
    SetAutoBattleMode(GameOptionManager::Instance().AutoBattleMode());
    NS_Arena* arena = Line();
    if (!arena || !arena->GameInfo()) return;
    // This is the raid's own Listen, which hides the one of GameMode_Arena; that one has already
    // run in the base's Init.
    Listen(*arena);
    const Arena_GameInfo& game = *arena->GameInfo();
    SDK::Chat::JoinToCustomRoom(ChatRoomType::Custom, Format("{0}:{1}:{2}", ChatName(), game.id, game.type), true, true);
}

void GameMode_Raid::ShowSubUI() {
    ShowPanel({.name = "UIBattleRaid"});
    ShowPanel({.name = "UIArenaNotification"});
    GameMode_Arena::ShowSubUI();
}

void GameMode_Raid::Listen(NS_Arena& arena) {
    const Stage* stage = Stage::Instance();
    arena.GetResponse<ArenaNet::OnActorDie>().Register(stage, [this](const ::Arena::Protocol::DieNotifyMsg& told) {
        if (IActor* fallen = ActorManager::Instance().FindActorByNetId(told.id())) ReviveByHimself(*fallen);
    });
    // A Yes goes straight to GoHome and not through Retire, so no Retire command is sent. The mode
    // is looked up anew because the stage may have another one by the time he answers.
    arena.GetResponse<ArenaNet::OnCreatorDisconnect>().Register(stage, [this](const auto&) {
        if (IsEnded()) return;
        UIMessagePopup::Show(Empty, Localizer::LT("code.gamemode_raid.2"), Empty, UIMessagePopup::OwnNo, [](UIPopupResult result) {
            auto* mode = dynamic_cast<GameMode_Raid*>(&Stage::CurrentMode());
            if (!mode || result != UIPopupResult::Yes) return;
            if (LiveBattle::missed) LiveBattle::missed();  // his heroes fight on: he hears how it ends, and has his share
            mode->GoHome();
        });
    });
}

// ---- who leads ----

void GameMode_Raid::SetAutoBattleMode(AutoBattleModeType mode) {
    // A mode that can't be used here is dropped without a word, and the earlier choice stays.
    if (CanUseAutoBattleMode(mode)) _autoBattleMode = mode;
}
// In the finale view this reads Manual, but the choice itself is kept in _autoBattleMode.
AutoBattleModeType GameMode_Raid::AutoBattleMode() const {
    const bool isFinale = ViewLoader::HasInstance() && ViewLoader::Instance().CurrentViewType() == ViewType::RaidFinaleView;
    return isFinale ? AutoBattleModeType::Manual : _autoBattleMode;
}
// The player's own heroes follow AutoBattleMode() and so turn Manual in the finale. Actors this
// machine leads for others take _autoBattleMode directly and keep fighting there as chosen.
AutoBattleModeType GameMode_Raid::GetAutoBattleModeOfActor(const IActor& actor) const {
    if (!Line() || !actor.HasControlAuthority()) return AutoBattleModeType::Manual;
    return ArenaLink::IsOwned(actor) ? AutoBattleMode() : _autoBattleMode;
}

/// Where heroes fight by themselves they get up by themselves, as long as it costs nothing.
void GameMode_Raid::ReviveByHimself(IActor& fallen) const {
    constexpr float Breath = 1;
    // Checked twice, at the death and again after the pause, since things may change in between.
    // If the hero has been revived by then, IsDead() is false, the line stays null and no second
    // request goes out.
    const auto canRise = [](const IActor& hero) {
        const ArenaSystem* system = ArenaSystem::Of(hero);
        return hero.IsDead() && system && system->CanRevive() && system->CanFreeRevive();
    };
    // As AutoBattleMode() is asked, nobody gets up by himself in the finale, even if FullAuto was
    // chosen.
    if (AutoBattleMode() != AutoBattleModeType::FullAuto || fallen.ActorType != ActorType::Hero || !ArenaLink::IsOwned(fallen) ||
        !canRise(fallen))
        return;
    fallen.GetWorld().GetTweens().After(&fallen, Breath, [hero = Ref<IActor>(&fallen), canRise] {
        NetworkService* line = hero && canRise(*hero) ? ArenaLink::ServiceOf(*hero) : nullptr;
        if (line) line->GetCommand<ArenaNet::Revive>().Request(*hero, ArenaSystem::Of(*hero)->TotalDeath);
    });
}

bool GameMode_Raid::CanChangeDeadActor(const IActor& fallen) const {
    const ArenaSystem* system = ArenaSystem::Of(fallen);
    return ArenaLink::IsOwned(fallen) && system && system->CanReviveDirectly();
}
void GameMode_Raid::ChangeActorOnDead(IActor& fallen) {
    // Does nothing as long as no handler has been put into LiveBattle::mend.
    if (LiveBattle::mend) LiveBattle::mend(fallen);
}

// ---- the way out ----

void GameMode_Raid::GoHome() {
    NetworkServiceManager::Shutdown<NS_Arena>();
    ViewLoader::Instance().ProcessQueue(
        {ViewStackUpdaterCreator::BackTo(ViewType::LoginView), ViewStackUpdaterCreator::Push(ViewType::CampView)}, Unasked());
}

}  // namespace game
