#include "account/modes/ArenaRule.h"
#include "arena/battle/DominionGate.h"
#include "arena/battle/GameMode_Arena.h"
#include "arena/chat/Chat.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomNotices.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/ModeLook.h"
#include "text/Words.h"
#include "ui/UIMessagePopup.h"

namespace game {
namespace {

/// The Ring of Lamps: two sides in the fog, and gates that open when it is played.
class GameMode_Dominion : public GameMode_Arena {
public:
    GameMode_Dominion() {
        traits.shouldExplictRetire = false;
        traits.battleKind = BattleType::Dominion;  // heroes and creatures of both sides: neither kind's rates count
    }

    void Init() override {
        GameMode_Arena::Init();
        NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        if (!arena || !arena->GameInfo()) return;
        const auto side = TeamFlagType(arena->MyTeamFlag());
        FogOfWar::Begin(side);
        arena->GetResponse<ArenaNet::OnGamePlay>().Register(Stage::Instance(), [](const auto&) {
            DominionGate::Open();
            if (const Stage* stage = Stage::Instance()) stage->ReadyAnimationWanted([] {});
        });
        SDK::Chat::LeaveFromRoomOfType(ChatRoomType::Custom);  // each side talks among itself
        const String room =
            Format("dominion:{0}:{1}:{2}", arena->GameInfo()->id, arena->GameType(), EnumNames(&side)->NameOf(int32_t(side)));
        SDK::Chat::JoinToCustomRoom(ChatRoomType::Custom, room, true, true);
    }
    void ShowSubUI() override {
        GameMode_Arena::ShowSubUI();
        ShowPanel({.name = "UIBattleDominion"});
        ShowPanel({.name = "UIArenaNotification"});
    }
    void OnPlay() override { HideOpenGates(); }

    /// His place waits for him, and a mind leads his hero. Only ranked games punish whoever doesn't come back.
    bool AskBeforeExit() override {
        if (IsEnded()) return false;
        const NetworkService* arena = NetworkServiceManager::Find<NS_Arena>();
        const int32_t penalty = arena && arena->Rule() ? arena->Rule()->escapePenaltyDuration / 1000 : 0;
        String question = Localizer::LT("code.battleview.3");
        if (penalty > 0) question = Localizer::LTFormat("code.uidominionroomexitpopup.2", penalty) + "\n" + question;  // its answers last
        UIMessagePopup::Show(Empty, question, Empty, UIMessagePopup::OwnNo, [](UIPopupResult result) {
            auto* mode = dynamic_cast<GameMode_Dominion*>(&Stage::CurrentMode());
            if (mode && !mode->IsEnded() && result == UIPopupResult::Yes) mode->GoHome();
        });
        return true;
    }

protected:
    /// The notice that opens them may have come while the line was down.
    void OnReconnect() override {
        GameMode_Arena::OnReconnect();
        HideOpenGates();
    }

private:
    static void HideOpenGates() {
        const NetworkService* arena = NetworkServiceManager::Find<NS_Arena>();
        if (arena && arena->GameState() == Arena::GameState::Play) DominionGate::Hide();
    }
};
const ModeOf<GameMode_Dominion> dominion(GameModeType::Dominion);

using enum BattleMenuButtonType;
const LookOf look({GameModeType::Dominion}, {.menuButtonTypes = {ChatInPlay, ExitInPlay, Option, Play, Record},
                                             .shouldShowDefaultHeroList = false,
                                             .keepsCameraDistance = true,
                                             .shouldShowOffscreenIndicators = GameMode_Arena::ShouldShowOffscreenIndicators});

}  // namespace
}  // namespace game
