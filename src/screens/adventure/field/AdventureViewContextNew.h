#pragma once

#include <optional>

#include "account/adventure/AdventureMainSystem.h"
#include "engine/base/List.h"
#include "engine/input/InputEvent.h"
#include "screens/adventure/field/AdventureField.h"
#include "screens/adventure/field/AdventureView.h"
#include "ui/UISwitcher.h"

namespace game {

class AdventureEntityObject;
class UIAdventureGatheringState;
class UIAdventureMapContextSwitcher;
class UIQuestAutoPathFinder;
class UISlide;
struct CustomInput;

/// The field at work: ties the story's rules to the scene, the party, the player's fingers and the few widgets over them.
///
/// Who wants something of the field asks for the current one each time: it is left for battles, cutscenes and other screens.
class AdventureViewContextNew : public ViewContextEx<AdventureView, AdventureViewParam>,
                                public IAdventureEventHandler,
                                public AdventureField {
    COMPONENT(AdventureViewContextNew, ViewContextEx<AdventureView, AdventureViewParam>)
public:
    /// Null unless the field is the current view.
    static AdventureViewContextNew* GetCurrentContext();

    /// What covers the field.
    enum GuardFlag : int32_t { GatheringAction = 1, QuickMenu = 2, MapView = 4, SuspendMode = 8, ExclusiveAction = 16 };
    int32_t GetGuardFlags() const;
    bool IsSuspendedByAny() const { return GetGuardFlags() != 0; }
    bool IsSuspendedByAnyExceptExclusiveAction() const { return (GetGuardFlags() & ~ExclusiveAction) != 0; }
    void OnExclusiveActionEnterLeave(bool entering) override;

    void SetContextWasted() override { _isContextWasted = true; }

    void OnAutoPathFindingStop() override;

    // ---- what the player does; see FieldTouch.cpp ----
    void OnClickActionButton() {
        if (_nearestSensoredEntityObject) GoTo(*_nearestSensoredEntityObject);
    }
    /// To what the road goes on with: that of the lamp that burns here, the errand of which something has just been done, or the story's.
    void GoOnward();
    /// He would rather not fight for it now: the button leads elsewhere.
    static void LayDownErrand(const Quest& fight);
    bool OnClickActionButtonWithTarget(AdventureEntityObject* target) override;
    void GoTo(AdventureEntityObject& somebody) override;
    /// Only what it accepts can be touched, once: for whoever guides the player.
    void AddPickingAdventureEntityObjectFilter(Func<bool(const AdventureEntityObject&)> filter);
    bool PickingAdventureObject() const { return _isAdventurePicking; }
    void ShowQuickMenu();
    void ShowMap();
    void OnClickQuestChase();
    void GoBack();

    void CheckWhenBack(Func<void(bool)> callback);
    bool CanShowChatNotifictaion() const;

    // ---- what the story tells ----
    void OnEnityEvent(AdventureEventType type, int32_t entityId) override;
    void OnEnityFlagEvent(AdventureEventType type, int32_t entityId, int32_t flag) override;
    void OnQuestEvent(AdventureEventType type, int32_t questId) override;
    void OnQuestStepEvent(AdventureEventType type, int32_t questId, int32_t stepId) override;
    void OnQuestObjectiveEvent(AdventureEventType type, int32_t questId, int32_t stepId, int32_t objectiveId) override;
    void OnRaidEvent(AdventureEventType type, int32_t raidType, bool isFirstOpen) override;

protected:
    void ResetPrivateVariables() override;
    void OnEnter() override;
    void OnExit() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    friend class AdventureField;
    /// Chat is a talk that leads to nothing.
    enum class ActionButtonType : int32_t { None, Speech, Battle, Move, Custom, Again, Gathering, Search, Delivery, Chat, Read };

    bool ShowsControls() const;
    void ReadArea();
    void Listen();
    void GoOnWithTheStory(int32_t questThatEnds, bool wasInBattle);
    void ShowWhatWaits(bool hadMap);
    void UpdateInternal(bool exiting);
    void UpdateActionButton();
    void UpdateGuards(bool exiting);
    void UpdateTrackers(bool exiting);
    void StackTrackers();
    void FixPlayerPosition();
    void GoOn();
    void CancelUiActions(bool cancelAutoPathFinding);
    void OnQuestChanged(int32_t questId, bool choosesNext);
    static bool IsToBeDoneHere(Quest& quest);
    void CompleteWhatNobodyCan(Quest& quest);

    // FieldTouch.cpp
    static ActionButtonType ActionFor(QuestObjectiveData_Type objective);
    ActionButtonType GetActionButton(const AdventureEntityObject& object) const;
    struct Onward {
        int32_t quest = 0;     // 0: nothing is left to do
        bool isNight = false;  // it lights the next lamp; else something has to be done before
        bool operator==(const Onward&) const = default;
    };
    static Onward FindOnward(const AdventureEntityObject& lamp);
    Onward FollowStory() const;
    /// What the player has taken on and does here, or whose thanks wait. 0: nothing.
    int32_t QuestInHand() const;
    /// Something was taken on, gathered or found for it in this field: the button leads to the rest of it.
    static void TakeInHand(const Quest& quest);
    /// After a fight. A side path that was too hard isn't where the button leads next.
    static void EndErrand(bool hasWon);
    bool BeginGathering(AdventureEntityObject& target, const QuestObjectiveTargetContext& context);
    void EndGathering(int32_t entityId, bool success);
    AdventureEntityObject* PickAdventureObject(Vec2 point) const;
    bool CanPick(Vec2 point) const;
    void CancelPicking();
    void OnTouchStart(const CustomInput& touch);
    void OnDrag(const CustomInput& touch);
    void OnTouchEnd(const CustomInput& touch);
    void WalkTo(const CustomInput& touch);
    void CheckControlActorMoving();

    static inline PerWorld<Ref<AdventureViewContextNew>> entered;

    Ref<GameObject> rootActionButton, rootMarks, rootJoystick;
    UISwitcherByString switcherActionButton;
    Ref<UIAdventureGatheringState> gatheringState;
    List<Ref<UIQuestAutoPathFinder>> autoPathFinders;
    List<Ref<GameObject>> trackers;  // one below the other: first those of the path finders, in their order, then what follows
    Ref<GameObject> beyondStory;     // in their place, as long as none of the path finders leads anywhere
    Ref<UIAdventureMapContextSwitcher> mapView;
    List<Ref<UISlide>> exclusiveHidingSlides;

    Ref<AdventureEntityObject> _nearestSensoredEntityObject, _adventurePickingStartObject;
    std::optional<Vec2> _groundTouchStart;  // on the window, where a finger came down on nobody
    std::vector<Func<bool(const AdventureEntityObject&)>> _adventurePickingFilters;
    std::vector<Quest*> _autoCompleteQuestsByNoCompletionEntity;
    bool _isAdventurePicking = false, _isControlActorMoving = false, _isContextWasted = false;
    bool _pendingFixPlayerPosition = false, _pendingRefreshAutoPathFinder = false, _requestedEnterMainViews = false, _mapWaits = false;
    bool _inGatheringAction = false, _inExclusiveAction = false, _lastInQuickMenu = false, _inMapView = false, _inSuspendMode = false;
    std::vector<float> _trackerPlaces;   // their heights when all are seen
    std::optional<bool> _shownControls;  // as they were last moved
    ActionButtonType _shownButton = ActionButtonType::None;
    Onward _onward;  // where the button leads when it goes on
};

}  // namespace game
