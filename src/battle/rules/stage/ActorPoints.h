#pragma once

#include <array>
#include <vector>

#include "battle/rules/actor/AIOption.h"
#include "battle/rules/actor/HpBarType.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/StageVolume.h"

namespace game {

class ActorGroup;

/// Keys that authors write in any case.
bool EqualsAnyCase(std::string_view a, std::string_view b);

/// Creates one particular actor when a trigger says so, and tells how he fares.
class CreateActorPoint : public Component {
    COMPONENT(CreateActorPoint, Component)
public:
    struct BuffData {
        int32_t abilityType = 0;
        float value = 0;
        static const RecordType Type;
    };
    int32_t aiLayer = -1;
    String aiActorKey;
    game::ActorType actorType = game::ActorType::Hero;
    TeamFlagType teamFlagType = TeamFlagType::None;  // None: heroes Red, others Blue
    int32_t raceType = 0, costumeType = 0;
    SpawnGrade spawnGrade = SpawnGrade::Normal;
    float levelWeight = 1;  // of the stage's enemies' level
    List<BuffData> buffDatas = Empty;
    bool useSkill = true;
    HpBarType hpBarType = HpBarType::Auto;

    void Spawn();
    void Despawn();
    bool IsExpired() const { return _expired; }
    int32_t GetActorLevel() const;

    Event<CreateActorPoint&, IActor&> SpawnEvent;
    Event<CreateActorPoint&> ClearEvent;
    Event<IActor&> HpChangedEvent;

private:
    void Leave(const IActor& actor);

    bool _expired = false;
    Ref<IActor> _actor;
};

/// Changes the minds of those who are there already: named ones, or a whole group of the stage.
class SetActorAIPoint : public Component {
    COMPONENT(SetActorAIPoint, Component)
public:
    struct SelfDestroyInfo {
        bool destroy = false, withDeadMotion = false;
        static const RecordType Type;
    };
    struct SpeechInfo {
        bool clearSpeech = false, speechMsgSelectRand = false;
        List<String> speechMsgs = Empty;
        Vec2 speechStartDelay;  // seconds, from the least to the most
        float speechDuration = 2;
        Vec2 speechRepeatDelay;
        int32_t speechMaxCount = 1;
        static const RecordType Type;
    };
    struct Option {
        AIOptionType key = AIOptionType::HalfCoolDown;
        String value;  // see AIOption::Read
        static const RecordType Type;
    };
    int32_t guid = 0;
    List<String> actorKeys = Empty;
    int32_t layer = -1;
    bool clearPrevAITypes = true;
    List<int32_t> aiTypes = Empty;  // ActorGroup::AIType
    List<Option> options = Empty;   // a range to keep is around this point
    SpeechInfo speechInfo;
    SelfDestroyInfo destroyInfo;
    float forbidTargetingTime = 0;

    void Spawn(bool onlyPersistent);
    static IActor* FindActor(const String& aiActorKey);

private:
    bool Apply(IActor& actor, bool onlyPersistent) const;
    void ApplyTo(ActorGroup& group) const;
    std::vector<AIOption> BuildAiOptions() const;
};

/// Where those arrive who are escorted: within its collider.
class EscortPoint : public Component {
    COMPONENT(EscortPoint, Component)
public:
    void Init();
    Event<IActor&> TriggerEntered;

private:
    StageVolume _volume;
};

enum class StageSubGoalType : int32_t { SaveActorOfSpawnPoint, SaveActorOfCreateActorPoint };
const EnumType* EnumNames(const StageSubGoalType*);

/// Those whom one had better keep alive: one goal for whoever comes from a point.
class StageSubGoalGroup : public Component {
    COMPONENT(StageSubGoalGroup, Component)
public:
    struct SubGoal {
        StageSubGoalType type = StageSubGoalType::SaveActorOfSpawnPoint;
        Ref<GameObject> objParameter;
        bool success = true;
        static const RecordType Type;
    };
    int32_t groupId = 0;
    List<SubGoal> subGoals = Empty;

    void Init();
    int CurSuccessCount() const;
    int MaxSuccessCount() const { return int(subGoals.size()); }
};

}  // namespace game
