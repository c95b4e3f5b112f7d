#pragma once

#include <vector>

#include "account/adventure/AdventureForEachStack.h"
#include "account/adventure/Entity.h"
#include "engine/object/Component.h"
#include "engine/object/Template.h"

namespace game {

class AdventureEntityPrefab;
class AdventureEntitySensor;
class IActor;
class UIHeadMark;
enum class AdventureEventForSound : int32_t;

/// What stands over somebody's head: he leads a quest on, is what one looks for, or only wants to talk; or the Night Watch hunts him.
enum class HeadMark : int32_t { None, MainQuest, SubQuest, ArealQuest, SpecialQuest, Target, Speech, RaidBoss };

/// Where one entity of the story stands on the field: its look, its head mark, who stands near it, and what it tells the rules.
///
/// Never kept across a layout pass: who comes back later looks it up again by the entity's number.
class AdventureEntityObject : public Component {
    COMPONENT(AdventureEntityObject, Component)
public:
    // ---- all of them; null: the entity isn't on this field now ----
    static AdventureEntityObject* FindEntityObjectById(int32_t entityId);
    /// Of those beside whom the party stands.
    static AdventureEntityObject* GetNearestSensoredEntityObjectFrom(Vec3 origin, bool (*filter)(const AdventureEntityObject&));
    /// Those that there are when the walk begins; it may change them.
    template <class F>
    static void ForEachEntityObject(F&& each) {
        forEachStack->ForEach(*objects, [&](const Ref<AdventureEntityObject>& object) {
            if (object) each(*object);
        });
    }
    static float GetActorHeight(const IActor* actor);

    void Init(const Ptr<game::Entity>& entity, const EntityAppearanceData& appearance);
    game::Entity& Entity() const { return *_entity; }
    int32_t EntityId() const { return _entity->EntityId(); }
    const EntityAppearanceData& AppearanceData() const { return *_appearanceData; }
    IActor* GetActor() const;
    AdventureEntitySensor* GetSensor() const;
    void SetSensor(AdventureEntitySensor* sensor);

    // ---- how it stands ----
    const Ptr<const EntityLocationData>& LocationData() const { return _locationData; }
    void SetLocationData(Ptr<const EntityLocationData> location) { _locationData = std::move(location); }
    void SetAnimationData(const EntityAnimationData* data);
    void SetTimerData(const EntityTimerData* data);
    float Height() const { return _height; }
    /// After its animation or its look has changed.
    void UpdateHeight();
    bool HasRealBody() const;
    bool Burns() const;  // it gives light

    // ---- the party beside it ----
    bool IsSensored() const { return _isSensored; }
    void OnEnterEntitySensor();
    void OnLeaveEntitySensor();
    /// Again, while the party is there.
    void OnClickEntitySensor();
    void OnClickActionButton();
    void OnBeginGathering();
    void OnEndGathering();

    /// What stands for it may have something to sound then.
    void FireSoundEvent(AdventureEventForSound evt) const;

    // ---- looking at somebody; 0 is the one whom the player leads ----
    void ProcessLookAt(int32_t targetEntityId, bool entering, bool byEntityBehaviorAction);

    // ---- the mark over its head. Hidden while the party is busy with it ----
    struct Mark {
        HeadMark kind = HeadMark::None;
        Quest* quest = nullptr;
        QuestObjectiveData_Type objective = QuestObjectiveData_Type::None;  // what is to be done with a target
        bool operator==(const Mark&) const = default;
    };
    Mark OwnMark() const;
    void ShowMark(Mark mark);
    void SetIsBusy(bool busy);

    // ---- for the layout and the factory ----
    /// Takes over what the party's being there has done to the one before.
    void TakeOver(const AdventureEntityObject& before);
    /// Others find this entity elsewhere from now on, or nowhere.
    void Detach();
    void DestroyEntityObject();
    void BeginDestroying();
    bool InDestroyBehavior() const { return _inDestroyBehavior; }
    int32_t layoutRevisionId = 0;
    bool isLazyDestruction = false;
    bool isDissolveDisappeared = false;  // it needs no cue when it goes

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void TryRunBehaviorWithEntityEvent(AdventureEventType type);
    bool IsRegistered() const { return FindEntityObjectById(EntityId()) == this; }
    bool IsSensoredByAny() const { return _isSensored || !_lookOwnerEntities.empty(); }
    void LookAt(int32_t targetEntityId, bool activate);
    void ReleaseLook();
    void LookSyncOnEntity(int32_t ownerEntityId, int32_t targetEntityId, bool entering);
    void AttachPrefab();
    void PlayAnimation();

    static inline PerWorld<std::vector<Ref<AdventureEntityObject>>> objects;  // by age
    static inline PerWorld<std::vector<int32_t>> sensoredList;                // entities, in the order in which the party came to them
    static inline PerWorld<AdventureForEachStack<Ref<AdventureEntityObject>>> forEachStack;

    Ptr<game::Entity> _entity;
    const EntityAppearanceData* _appearanceData = nullptr;
    Ptr<const EntityLocationData> _locationData;
    const EntityAnimationData* _animationData = nullptr;
    const EntityTimerData* _timerData = nullptr;
    Ref<AdventureEntitySensor> _sensor;
    Ref<AdventureEntityPrefab> _prefab;
    float _height = 0, _timerRemained = 0;

    bool _isSensored = false, _isLooking = false, _inDestroyBehavior = false, _isBusy = false;
    int32_t _lookTargetEntityId = 0;
    std::vector<int32_t> _lookOwnerEntities;  // others whose visitors this one looks at, too
    float _lookAtReleaseTimer = 0;

    Mark _mark;
    Ref<UIHeadMark> _markShown;
};

/// On the template of a thing that stands for an entity: how high it is, and whether it burns.
///
/// "PickUp.Cup" is the template PickUp that shows its part Cup; without a part of that name it shows the first.
class AdventureEntityPrefab : public Component {
    COMPONENT(AdventureEntityPrefab, Component)
public:
    float height = 1;
    bool burns = false;
    void ShowPart(std::string_view name);
};

}  // namespace game
