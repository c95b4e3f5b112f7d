#pragma once

#include <array>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "engine/base/Func.h"
#include "engine/object/Routine.h"

namespace engine {
class UILabel;
class UITween;
}  // namespace engine

namespace game {

class BattleView;
class UIMessagePopup;
class UISlide;

enum class IntroTutorialType : int32_t { None, Move, Attack, Battle, Skill };
const EnumType* EnumNames(const IntroTutorialType*);

/// A place that says when a hero has come there, once: any hero, or the one who is led after a certain lesson.
class IntroTutorialTrigger : public Component {
    COMPONENT(IntroTutorialTrigger, Component)
public:
    enum class ConditionType : int32_t { MoveTargetPoint, NextTutorial };

    /// Asked for only while somebody listens: whoever came before that still counts.
    Event<> MoveTargetPointEvent;

protected:
    void OnUpdate() override;

private:
    ConditionType conditionType = ConditionType::MoveTargetPoint;
    IntroTutorialType prevType = IntroTutorialType::None;
    float radius = 1;
    bool _expired = false;
};
const EnumType* EnumNames(const IntroTutorialTrigger::ConditionType*);

/// The introductory battle: four heroes, and a script that hands the player one thing after the other to do: to walk, to strike, to lead,
/// to use skills. Can be left at any time; nothing of it is kept, and its way of steering ends with it. Whoever has won a night already
/// hears the tale and fights, and is only told what differs from there.
class IntroTutorial : public Component {
    COMPONENT(IntroTutorial, Component)
public:
    /// The loaded scene's; without one, an idle one.
    static IntroTutorial& Instance();
    /// The tale counts as heard once it ends or the player leaves it: one that was cut off is offered again.
    static void StartTutorial();
    /// Kew offers to tell it.
    static void OfferTale();
    /// To where the player came from.
    static void ExitIntroTutorial();

    IntroTutorialType CurType() const { return _curType; }
    IntroTutorialType PrevType() const { return _prevType; }

    void ShowSkipPopup() { SetActiveSkipPopup(true); }
    /// True only when it has opened one. While a cutscene plays it neither opens nor closes.
    bool SetActiveSkipPopup(bool active);
    void StartNextTutorial();
    void PlayTutorial(IntroTutorialType type);
    void MoveToNextView();
    void ForceMoveToNextView();
    void PlayMovieAndExitIntroTutorial(bool isSkip);

    // ---- what the template sets ----

    /// What all lessons speak with.
    struct ContextCommon {
        List<Ref<UISlide>> slidesEdgeGradation;  // dark edges while the script has the stage
        Ref<GameObject> objMainGuide, objSubGuide;
        Ref<UITween> tweenMainGuideNext;
        Ref<UILabel> labelMainGuideText, labelSubGuideText;
        Ref<UISlide> slideMainGuide, slideSubGuide;
        float mainGuideHoldingTime = 1, mainGuideActiveDelay = 1;

        void Reset() const;
        void SetEdgeGradation(bool value) const;
        void ShowSubGuide(const String& localKey) const;
        static const RecordType Type;
    };
    struct ContextMove {
        Ref<GameObject> targetMovePosHalvard;  // where he goes by himself
        bool useStartCameraTarget = false;
        List<Ref<GameObject>> startCameraTargets;
        Ref<GameObject> wallCameraTarget;
        float delayActorMove = 1;
        Ref<IntroTutorialTrigger> moveTargetPoint;
        Ref<GameObject> objGuide;
        static const RecordType Type;
    };
    struct ContextAttack {
        Ref<SpawnPoint> spawnPoint;
        Ref<GameObject> objGuide;  // marks the button
        static const RecordType Type;
    };
    struct ContextBattle {
        Ref<GameObject> cameraTarget;
        List<Ref<SpawnPoint>> spawnPointsForBattle, spawnPointsForFinish;
        static const RecordType Type;
    };
    struct ContextSkill {
        // Halvard, Mirelle, Richard, Brannoc
        List<Ref<GameObject>> startPosForMidBoss, startPosForBoss;
        Ref<GameObject> objLookPosForMidBoss, objLookPosForBoss;
        List<Ref<SpawnPoint>> spawnPointsForMob;
        Ref<SpawnPoint> spawnPointsForMidBoss, spawnPointsForBoss;
        Ref<GameObject> objBridge;  // what stands at its far end; gone when the last fight begins
        static const RecordType Type;
    };

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    enum HeroIndex : size_t { Halvard, Mirelle, Richard, Brannoc, HeroCount };

    // ---- the course ----
    void Begin(BattleView& view);
    void Stop();  // whatever runs
    void EndStep(IntroTutorialType type);
    Routine PlayMove();
    Routine PlayAttack();
    Routine PlayBattle();
    Routine PlaySkill();
    Routine FightMidBoss();
    Routine FightBoss();
    Routine TeachTeamSkill();
    Routine TeachChange();
    /// False: there is none of that name, and nothing to wait for.
    bool PlayCutscene(const String& name);

    // ---- heroes ----
    void CreatePlayerTeam(bool useSkill);
    static void DestroyPlayerTeam();
    static IActor* CreateActor(int32_t actorRaceType, Vec3 pos, Vec3 lookPos, bool useSkill);
    void KeepStanding(IActor& who, float least);
    IActor* Hero(HeroIndex index) const { return heroes[index].Get(); }
    void EnableAI(std::initializer_list<HeroIndex> who, bool on) const;
    void SetTargetFlag(std::initializer_list<HeroIndex> who, int32_t flags) const;
    void PlaceHeroes(const List<Ref<GameObject>>& places, const Ref<GameObject>& look) const;
    bool HasEnemies() const;
    IActor* LastEnemy() const;
    static void DestroyAllNpc();
    static void ResetSkillCooldownTime(IActor* actor);

    // ---- what the player sees and may touch ----
    void Reset();
    void ActiveAllUi(bool active);
    void SetActivePlayerControl(bool active);
    static void SetEnableHeroListCollider(bool enable);
    static void LookAt(GameObject* target);  // null: the camera is free again
    void FrameFight();
    GameObject* AttachTouchGuideOn(GameObject* target, float customScaleRate, bool showMask) const;

    // ---- things to wait for ----
    Routine ShowMainGuide(String localKey, bool useNext, bool useTouchInput, bool useDragInput, Func<bool()> done, Ref<GameObject> shown);
    static Routine ShowSpeech(Ref<IActor> actor, String localKey, bool dontDespawn = false);
    Routine ShowSpeechBalloon(Ref<IActor> actor, String msg, float duration, float delay, bool holdOnFinished);

    Ref<GameObject> objGuides;  // stands on the battle's screen from its beginning
    Ref<GameObject> skipButton;
    List<IntroTutorialType> sequences;
    List<Ref<GameObject>> startPositions;  // Halvard, Mirelle, Richard, Brannoc
    Ref<GameObject> objLookTarget;
    ContextCommon common;
    ContextMove move;
    ContextAttack attack;
    ContextBattle battle;
    ContextSkill skill;

    IntroTutorialType _curType = IntroTutorialType::None, _prevType = IntroTutorialType::None;
    size_t _curTutorialIdx = 0;
    bool _isBattleViewStarted = false;
    bool teaches = true;
    bool _isOpenedSkipPopup = false, _canOpenSkipPopup = true;
    Ref<UIMessagePopup> _skipPopup;
    std::array<Ref<IActor>, HeroCount> heroes;
    RoutineHandle _running;
    bool hidesUi = false, holdsControl = false;  // of the battle's counted switches
    Ref<IActor> boss;
    bool framesFight = false;  // the camera keeps the leader and the boss in the picture
};

}  // namespace game
