/*
 * Registers the simpler modes and holds what the battle modes share: the clock, the choice of
 * automatic play and the placing of heroes. OnUpdate feeds the play time, from which RemainTime
 * and the progress of timed modes are worked out. Whether a battle plays itself is asked anew each
 * time and outranks the player's stored choice. The modes at the end mostly differ in the
 * conditions they hand to the objective manager and in where their duration comes from.
 */
#include "battle/rules/stage/GameModes.h"

#include <algorithm>
#include <limits>

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/Stage.h"
#include "data/StageRecords.h"
#include "text/Localizer.h"

namespace game {
namespace {

// Two types share one class; CreateGameMode writes the type into the new mode, which tells them
// apart.
const ModeOf<GameMode_Normal> normal(GameModeType::Normal), cutscene(GameModeType::Cutscene);
const ModeOf<GameMode_Solo> solo(GameModeType::Solo);
const ModeOf<GameMode_Reflect> reflect(GameModeType::Reflect);
const ModeOf<GameMode_Conquest> conquest(GameModeType::Conquest);
const ModeOf<GameMode_Survival> survival(GameModeType::Survival);
const ModeOf<GameMode_BattleTest> battleTest(GameModeType::BattleTest);
const ModeOf<GameMode_ActionEditor> actionEditor(GameModeType::ActionEditor);

}  // namespace

// ---- the roots ----

AISkillUseModeType GameMode_BattleContentsBase::AiSkillUseMode() const { return GameOptionManager::Instance().AiSkillUseMode(); }
// Never below 0: 62 seconds played of 60 leave 0. Without a duration the largest float stands for
// no limit, so a comparison with the rest needs no special case.
float GameMode_BattleContentsBase::RemainTime() const {
    const float whole = TimeAttackDuration();
    return whole > 0 ? std::max(0.0f, whole - PlayTime()) : std::numeric_limits<float>::max();
}
/// One of a series: nobody need be there.
static bool IsRepeated() {
    const Stage* stage = Stage::Instance();
    return stage && stage->Battle() && stage->Battle()->doContinuousBattle;
}
// A series goes on while the app is paused. Pausable itself is not changed by this, so the
// player's own pause is a separate matter.
bool GameMode_BattleContentsBase::PausableWhenAppPaused() const { return Pausable() && !IsRepeated(); }
// The hook may be unset, so it is tested before the call. In a series it isn't asked at all.
bool GameMode_BattleContentsManual::PlaysItself() { return IsRepeated() || (questsPlayThemselves && questsPlayThemselves()); }
/// Whoever tries something out wants to do it himself.
static bool IsTrial() {
    const Stage* stage = Stage::Instance();
    return stage && stage->Battle() && stage->Battle()->contentsType == BattleContentsType::Test;
}
// Three cases: a battle that plays itself takes FullAuto alone, a trial takes Manual alone, and
// any other takes each mode.
bool GameMode_BattleContentsManual::CanUseAutoBattleMode(AutoBattleModeType mode) const {
    return PlaysItself() ? mode == AutoBattleModeType::FullAuto : mode == AutoBattleModeType::Manual || !IsTrial();
}
// Checks for a trial but not for a battle that plays itself. A choice made during one is kept, and
// AutoBattleMode returns it once PlaysItself turns false.
void GameMode_BattleContentsManual::SetAutoBattleMode(AutoBattleModeType mode) {
    if (mode == AutoBattleModeType::Manual || !IsTrial()) _autoMode = mode;
}
String GameMode_BattleContentsManual::GetReasonWhyCantUseAutoBattleMode(AutoBattleModeType mode) const {
    if (CanUseAutoBattleMode(mode)) return "";
    // A refusal without self-play can only come from a trial, so this text is the one for trials.
    if (!PlaysItself()) return Localizer::LT("code.gamemode_manualcontents.2");
    return Localizer::LT(IsRepeated() ? "code.gamemode_battlecontentsmanualbase.1" : "code.gamemode_battlecontentsmanualbase.2");
}
AutoBattleModeType GameMode_BattleContentsManual::AutoBattleMode() const {
    return PlaysItself() ? AutoBattleModeType::FullAuto : _autoMode;
}
// Time counts between Play and End only. A mode that overrides this has to call it, or its clock
// stands still.
void GameMode_BattleContentsBase::OnUpdate(float seconds) {
    if (IsPlayed() && !IsEnded()) _playTime += seconds;
}

GameMode_BattleContentsAuto::GameMode_BattleContentsAuto() { traits.isSupportedController = false; }

GameMode_BattleContentsManual::GameMode_BattleContentsManual() { traits.supportAssembleGroupAI = true; }
AIFocusTimeModeType GameMode_BattleContentsManual::AiFocusTimeMode() const { return GameOptionManager::Instance().AiFocusTimeMode(); }

// ---- against everybody ----

static void AddObjectives(std::initializer_list<GameObjectiveConditionType> victory,
                          std::initializer_list<GameObjectiveConditionType> defeat) {
    for (const GameObjectiveConditionType condition : victory) GameObjectiveManager::Instance().Add(condition, GameObjectiveType::Victory);
    for (const GameObjectiveConditionType condition : defeat) GameObjectiveManager::Instance().Add(condition, GameObjectiveType::Defeat);
}
using enum GameObjectiveConditionType;

GameMode_Normal::GameMode_Normal() { traits.supportAutoMoveToNextWave = true; }
void GameMode_Normal::SetObjectives() { AddObjectives({AllSpawnEnemyDead}, {AllPlayerDead}); }

GameMode_Solo::GameMode_Solo() { traits.shouldPlayReadyAnimation = true; }
bool GameMode_Solo::CanDropStageObject(StageDropType type) const { return type != StageDropType::Chest; }
void GameMode_Solo::ShowSubUI() {
    GameMode_Normal::ShowSubUI();
    ShowPanel({.name = "UIBattleElapsedTime"});
}

GameMode_Reflect::GameMode_Reflect() { traits.shouldPlayReadyAnimation = true; }

// ---- against the clock ----

void PlaceHeroesOnWayPoints() {
    const Stage* stage = Stage::Instance();
    ActorGroup* heroes = Stage::PlayerGroup();
    if (!stage || !stage->Layout() || !heroes) return;
    const Markers<WayPoint>& posts = stage->Layout()->All<WayPoint>();
    const std::vector<Formation::Unit>& units = heroes->Formation().Units();
    // Unit i gets way point i. With five units and three points the last two stay where they are.
    // An empty slot leaves its point free and doesn't move the others up.
    for (size_t i = 0; i < std::min(units.size(), posts.size()); ++i) {
        IActor* hero = units[i].actor.Get();
        if (!hero || !posts[i]) continue;
        hero->SetPosition(posts[i]->Object().Position());
        // Direction 0 looks along positive z. The factor 2 merely sets a point some way off to
        // look at, reckoned from the position just given.
        hero->LookAt(hero->Position() + MathHelper::Rotate({0, 0, 1}, posts[i]->defenseMode_Dir) * 2.0f, true);
    }
}

static const StageData* Data() { return Stage::Instance() ? Stage::Instance()->GetStageData() : nullptr; }
static bool KeepsPoints() {
    const Stage* stage = Stage::Instance();
    return stage && stage->Layout() && stage->Layout()->HasKeepPointMode();
}

GameMode_TimeAttack::GameMode_TimeAttack() {
    traits.shouldPlayReadyAnimation = traits.supportAutoMoveToNextWave = traits.hasProgress = traits.isTimeAttack = true;
}
float GameMode_TimeAttack::Progress() const {
    const float whole = TimeAttackDuration();
    // 30 seconds of 120 give 0.25; without a duration it stays 0 instead of dividing by it.
    return whole > 0 ? PlayTime() / whole : 0;
}
// Has to agree with OnStart: the same test that declines the usual position makes OnStart place
// the heroes on way points.
bool GameMode_TimeAttack::UseDefaultPlayerTeamPosition() const { return !KeepsPoints(); }
void GameMode_TimeAttack::OnStart() {
    if (KeepsPoints()) PlaceHeroesOnWayPoints();
}
void GameMode_TimeAttack::ShowSubUI() {
    GameMode::ShowSubUI();
    ShowPanel({.name = "UIBattleTimeAttackProgress", .templateName = CourseTemplate()});
}

// Without stage data it is 0, which RemainTime takes as no limit.
float GameMode_Conquest::TimeAttackDuration() const { return Data() ? Data()->conquestTime : 0; }
// Running out of time loses here, while in Survival the same condition wins.
void GameMode_Conquest::SetObjectives() { AddObjectives({AllSpawnEnemyDead}, {AllPlayerDead, TimeOver}); }

float GameMode_Survival::TimeAttackDuration() const { return Data() ? Data()->survivalTime : 0; }
void GameMode_Survival::SetObjectives() { AddObjectives({TimeOver}, {AllPlayerDead}); }

void GameMode_BattleTest::SetObjectives() { AddObjectives({Never}, {Never}); }

GameMode_ActionEditor::GameMode_ActionEditor() { traits.shouldCreatePlayerTeam = false; }

}  // namespace game
