#include "arena/battle/DuelRecord.h"
#include "arena/battle/GameMode_Arena.h"
#include "arena/chat/Chat.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/ModeLook.h"
#include "data/ArenaGameRecords.h"
#include "engine/text/Format.h"
#include "ui/UIAlert.h"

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
        const String room = Format("duel:{0}:{1}", arena->GameInfo()->id, arena->GameType());
        SDK::Chat::JoinToCustomRoom(ChatRoomType::Custom, room, true, true);
    }
    void ShowSubUI() override {
        GameMode_Arena::ShowSubUI();
        ShowPanel({.name = "UIBattleDuel"});
    }
    /// Whoever left now would lose what he has just won.
    bool AskBeforeExit() override {
        const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        if (IsEnded() || !arena || !DuelRecord::IsDecided(*arena)) return GameMode_Arena::AskBeforeExit();
        UIAlert::Refuse("ui.livebattle.decided");
        return true;
    }

protected:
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
