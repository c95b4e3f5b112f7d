#pragma once

#include "battle/rules/stage/GameMode.h"
#include "engine/base/Hook.h"

namespace game {

/// The root of all battles that one fights against what a stage holds: they count the time that is played.
class GameMode_BattleContentsBase : public GameMode {
public:
    void Init() override { _playTime = 0; }
    float PlayTime() const override { return _playTime; }
    void SetPlayTime(float value) override { _playTime = value; }
    float RemainTime() const override;
    AISkillUseModeType AiSkillUseMode() const override;
    /// Whoever shows the battle plays it; where nobody does, it is over at once.
    bool Pausable() const override { return IsPlayed() && !IsEnded(); }
    /// Battles that begin again by themselves go on while nobody looks.
    bool PausableWhenAppPaused() const override;

protected:
    void OnUpdate(float seconds) override;

private:
    float _playTime = 0;
};

/// Those that play themselves, while the player watches.
class GameMode_BattleContentsAuto : public GameMode_BattleContentsBase {
public:
    GameMode_BattleContentsAuto();
    bool Pausable() const override { return false; }
    bool CanUseAutoBattleMode(AutoBattleModeType mode) const override { return mode == AutoBattleModeType::FullAuto; }
    AutoBattleModeType AutoBattleMode() const override { return AutoBattleModeType::FullAuto; }
};

/// Those in which the player leads a hero, or lets him go by himself.
class GameMode_BattleContentsManual : public GameMode_BattleContentsBase {
public:
    GameMode_BattleContentsManual();
    bool CanUseAutoBattleMode(AutoBattleModeType mode) const override;
    String GetReasonWhyCantUseAutoBattleMode(AutoBattleModeType mode) const override;
    AutoBattleModeType AutoBattleMode() const override;
    /// Also kept while the battle plays itself: it counts from the moment in which that is stopped.
    void SetAutoBattleMode(AutoBattleModeType mode) override;
    AIFocusTimeModeType AiFocusTimeMode() const override;

    /// Whoever leaves his errands to the company leaves it the battles on the way, too.
    static inline Hook<bool()> questsPlayThemselves{"GameMode_BattleContentsManual::questsPlayThemselves", "quests that play themselves"};

private:
    static bool PlaysItself();

    AutoBattleModeType _autoMode = AutoBattleModeType::Manual;
};

/// Battles of adventures and missions: beat everybody and stay alive.
class GameMode_Normal : public GameMode_BattleContentsManual {
public:
    GameMode_Normal();
    void SetObjectives() override;
};

/// One hero alone, or a few of a kind. Chests stay shut.
class GameMode_Solo : public GameMode_Normal {
public:
    GameMode_Solo();
    bool CanDropStageObject(StageDropType type) const override;
    void ShowSubUI() override;
};

class GameMode_Reflect : public GameMode_Normal {
public:
    GameMode_Reflect();
};

/// Against the clock. Where the layout's way points say so, heroes begin on them and keep to them.
class GameMode_TimeAttack : public GameMode_BattleContentsManual {
public:
    GameMode_TimeAttack();
    float Progress() const override;
    bool UseDefaultPlayerTeamPosition() const override;
    void ShowSubUI() override;

protected:
    void OnStart() override;
    /// Of the panel that tells how far it has come; empty: the clock alone.
    virtual String CourseTemplate() const { return Empty; }
};

/// Beat everybody before the time is over.
class GameMode_Conquest : public GameMode_TimeAttack {
public:
    float TimeAttackDuration() const override;
    void SetObjectives() override;

protected:
    String CourseTemplate() const override { return "UIBattleConquestProgress"; }
};

/// Stay alive until then.
class GameMode_Survival : public GameMode_TimeAttack {
public:
    float TimeAttackDuration() const override;
    void SetObjectives() override;
};

/// For trying things out: nothing ends it.
class GameMode_BattleTest : public GameMode_BattleContentsManual {
public:
    void SetObjectives() override;
};

/// For authors: somebody plays his animations with all that they do. Whoever opens it puts him there.
class GameMode_ActionEditor : public GameMode_BattleContentsManual {
public:
    GameMode_ActionEditor();
    bool Pausable() const override { return false; }
};

/// Puts each hero on the way point of his place in the formation, looking where that one points. Without one he stays where he is.
void PlaceHeroesOnWayPoints();

}  // namespace game
