/*
 * Keeps the table from mode type to factory, and gives the answers of a mode that overrides
 * nothing. Registration objects fill the table during static initialisation, and CreateGameMode
 * reads it later. Start, Play and End run their hooks once a round, until PrepareNextRound arms
 * them again. The stage is looked up at each call, and without one these defaults do nothing or
 * give a neutral answer.
 */
#include "battle/rules/stage/GameMode.h"

#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/Stage.h"
#include "core/TimeController.h"
#include "data/StageRecords.h"
#include "engine/base/Dict.h"

namespace game {

// Built on the first call, so a registration object in another source file finds it ready,
// whatever order the files are initialised in.
static Dict<int32_t, ModeMaker::Make>& Makers() {
    static Dict<int32_t, ModeMaker::Make> makers;
    return makers;
}
ModeMaker::ModeMaker(GameModeType type, Make make) { Makers()[int32_t(type)] = make; }

bool GameModeUtility::HasRules(GameModeType type) { return Makers().Contains(int32_t(type)); }
std::shared_ptr<GameMode> GameModeUtility::CreateGameMode(GameModeType type) {
    const ModeMaker::Make* make = Makers().Find(int32_t(type));
    std::shared_ptr<GameMode> mode = make ? (*make)() : std::make_shared<GameMode>();
    mode->Type = type;
    return mode;
}

// The flag is raised before OnStart runs, so a Start called from within it returns at once.
// Objectives come after OnStart.
void GameMode::Start() {
    if (std::exchange(_isStarted, true)) return;
    OnStart();
    if (!NoObjectives) SetObjectives();
}
void GameMode::Play() {
    if (!std::exchange(_isPlayed, true)) OnPlay();
}
void GameMode::End() {
    if (!std::exchange(_isEnded, true)) OnEnd();
}

void GameMode::PrepareNextRound() {
    if (!_isEnded) return;
    _isStarted = _isPlayed = _isEnded = false;
    if (!NoObjectives) GameObjectiveManager::Instance().ResetAllObjectives();
    if (Stage* stage = Stage::Instance()) stage->ForgetResult();
    SetPlayTime(0);
    OnPrepareNextRound();
}

float GameMode::CalcWaveLength(int wave) const {
    const Stage* stage = Stage::Instance();
    return stage && stage->Layout() ? stage->Layout()->CalcWaveLength(wave) : 0;
}
// Clamped at both ends: with delays 5 and 8, waves 0 and 1 wait 5, wave 2 and any later one 8.
// Without a list it is 0.
float GameMode::GetWaveDelay(int wave) const {
    const Stage* stage = Stage::Instance();
    const StageData* data = stage ? stage->GetStageData() : nullptr;
    if (!data || !data->defenseData || data->defenseData->waveDelays.empty()) return 0;
    const List<float>& delays = data->defenseData->waveDelays;
    return delays[std::min(size_t(std::max(wave - 1, 0)), delays.size() - 1)];
}

IActor* GameMode::DefaultControlActor() const {
    const ActorGroup* team = Stage::PlayerGroup();
    if (!team) return nullptr;
    IActor* first = team->InitialControlActor.Get();
    return first && !first->IsDead() ? first : team->DefaultAnchor();
}

void GameMode::PlayReadyAnimation(Func<void()> done) {
    const Stage* stage = Stage::Instance();
    if (!stage || stage->ReadyAnimationWanted.IsEmpty()) done();
    else stage->ReadyAnimationWanted(done);
}

void GameMode::OnControlStateChanged(ControlState state) {
    Stage* stage = Stage::Instance();
    if (!stage) return;
    const bool stands = state == ControlState::Paused;
    TimeController::Instance().SetTimeScaleFor(*stage, TimeLayerType::System, stands ? 0.0f : 1.0f);
    stage->StoodStill(stands);
}

// ---- panels ----

void GameMode::ShowPanel(const BattleSubUi& panel) {
    if (const Stage* stage = Stage::Instance()) stage->SubUiShown(panel);
}
void GameMode::HidePanel(const String& name) {
    if (const Stage* stage = Stage::Instance()) stage->SubUiHidden(name);
}

void GameMode::ShowSubUI() {
    constexpr int32_t BigBoss = 2;
    if (_bigBossHpBarTarget) ShowPanel({.name = "UIBattleTargetHp", .about = _bigBossHpBarTarget, .form = BigBoss});
}
// A second big boss takes over the bar. The death of the first then leaves it alone, because
// OnDead compares with the one remembered here.
void GameMode::OnSpawn(IActor& actor) {
    if (actor.HpBar != HpBarType::BigBoss) return;
    _bigBossHpBarTarget = &actor;
    ShowSubUI();
}
void GameMode::OnDead(IActor& actor) {
    if (&actor != _bigBossHpBarTarget.Get()) return;
    _bigBossHpBarTarget = nullptr;
    HidePanel("UIBattleTargetHp");
}

}  // namespace game
