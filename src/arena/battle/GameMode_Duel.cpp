/*
 * Runs a duel on top of GameMode_Arena, which keeps the connection, the clock and the way out.
 * Init needs the base to be set up first and then joins a chat room, if there is game info to name
 * it by. WhyStay and GoHome are hooks that the base calls while a player tries to leave.
 */
#include "arena/battle/DuelRecord.h"
#include "arena/battle/GameMode_Arena.h"
#include "arena/chat/Chat.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/ModeLook.h"
#include "data/ArenaGameRecords.h"
#include "engine/text/Format.h"

namespace game {
namespace {

/// Two heroes, round after round.
class GameMode_Duel : public GameMode_Arena {
public:
    GameMode_Duel() { traits.battleKind = BattleType::PvP; }
    void Init() override {
        GameMode_Arena::Init();
        const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        if (!arena || !arena->GameInfo()) return;
        // No team is part of the name, so both sides talk in one room.
        const String room = Format("duel:{0}:{1}", arena->GameInfo()->id, arena->GameType());
        SDK::Chat::JoinToCustomRoom(ChatRoomType::Custom, room, true, true);
    }
    // OnReconnect calls this too, so the panels are shown again once a lost line is mended.
    void ShowSubUI() override {
        GameMode_Arena::ShowSubUI();
        ShowPanel({.name = "UIBattleDuel"});
    }

protected:
    // Any text but null keeps the player here. The base asks before its question, after a Yes, and
    // again when the server has accepted Retire.
    const char* WhyStay() const override {
        const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        return arena && DuelRecord::IsDecided(*arena) ? "ui.livebattle.decided" : GameMode_Arena::WhyStay();
    }
    String LatencyTemplate() const override { return "UIBattleNetworkLatencyInDuel"; }
    void GoHome() override {
        DuelRecord::Update();  // who gives up sees no report
        GameMode_Arena::GoHome();
    }
};
const ModeOf<GameMode_Duel> duel(GameModeType::Duel);

using enum BattleMenuButtonType;
const LookOf look({GameModeType::Duel}, {.menuButtonTypes = {ChatInPlay, Camera, ExitInPlay, Option, Play},
                                         .shouldShowDefaultHeroList = false,
                                         .canUseCameraDistance = true,
                                         .keepsCameraDistance = true,
                                         .shouldShowOffscreenIndicators = GameMode_Arena::ShouldShowOffscreenIndicators});

}  // namespace
}  // namespace game
