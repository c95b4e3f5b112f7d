#include "battle/rules/stage/GameMode.h"

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/show/camera/ColorCorrectionEffect.h"
#include "battle/show/effect/Navigator.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/UIBattleTargetHp.h"
#include "data/tables/BattleTables.h"

namespace game {

void GameMode::Start() {
    if (_isStarted) return;
    _isStarted = true;
    if (!NoObjectives) SetObjectives();
    OnStart();
}

void GameMode::Play() {
    if (_isPlayed) return;
    _isPlayed = true;
    OnPlay();
    if (UseNavigator()) Navigator::Create(1);
}

void GameMode::End() {
    if (_isEnded) return;
    _isEnded = true;
    OnEnd();
    if (UseNavigator()) Navigator::DestroyInstance();
}

void GameMode::PrepareNextRound() {
    _isStarted = _isPlayed = _isEnded = false;
    SetPlayTime(0);
    if (!NoObjectives) GameObjectiveManager::Instance().ResetAllObjectives();
    OnPrepareNextRound();
}

void GameMode::Update(float seconds) { OnUpdate(seconds); }

float GameMode::CalcWaveLength(int) const { return 0; }
float GameMode::GetWaveDelay(int) const { return 0; }
IActor* GameMode::DefaultControlActor() const {
    const ActorGroup* team = PlayerController::HasInstance() ? PlayerController::Instance().ControlGroup().get() : nullptr;
    if (!team) return nullptr;
    IActor* first = team->InitialControlActor.Get();
    return first && !first->IsDead() ? first : team->DefaultAnchor();
}

void GameMode::OnSpawn(IActor& actor) {
    if (actor.HpBar != HpBarType::BigBoss) return;
    _bigBossHpBarTarget = &actor;
    ShowSubUI();
}
void GameMode::OnDead(IActor& actor) {
    if (&actor != _bigBossHpBarTarget.Get()) return;
    _bigBossHpBarTarget = nullptr;
    if (BattleView* view = BattleView::Instance()) view->HideSubUI<UIBattleTargetHp>();
}
void GameMode::OnControlStateChanged(ControlState state) {
    constexpr auto Main = ColorCorrectionCameraType::Main;
    const ShaderConfigTable& look = ShaderConfigTable::Instance();
    if (state == ControlState::Paused)
        ColorCorrectionEffect::Play(ColorCorrectionEffect::GetCamera(Main), look.pauseStateLut, {},
                                    {.blendAmount = look.pauseStateLutBlendAmount, .fadeInDuration = 0.2f, .priority = 1});
    else if (state == ControlState::Playing) ColorCorrectionEffect::Stop(Main, 0.1f);
}
void GameMode::ShowSubUI() {
    BattleView* view = _bigBossHpBarTarget ? BattleView::Instance() : nullptr;
    UIBattleTargetHp* panel = view ? view->ShowSubUI<UIBattleTargetHp>() : nullptr;
    if (panel) panel->Init(UIBattleTargetHp::Type::BigBoss, _bigBossHpBarTarget.Get());
}

const std::vector<BattleMenuButtonType>& GameMode::MenuButtonTypes() const {
    using enum BattleMenuButtonType;
    static const std::vector<BattleMenuButtonType> all{Camera, SemiAuto, FullAuto, Pause, ChatInPlay,
                                                       Exit,   Chat,     Option,   Play,  CameraInPause};
    return all;
}

}  // namespace game
