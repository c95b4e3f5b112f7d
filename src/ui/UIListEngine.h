#pragma once

#include "engine/object/Asset.h"
#include "engine/object/Routine.h"
#include "engine/object/Template.h"
#include "engine/ui/UIGrid.h"
#include "ui/UISource.h"

namespace engine {
class UIScrollView;
class UIToggle;
}  // namespace engine

namespace game {

/// SingleSelect: one at a time. MultiSelect: any number. NoSelect: only shows. EventSelect: buttons, which tell and stay off.
enum class UIListSelectMode : int32_t { SingleSelect, MultiSelect, NoSelect, EventSelect };
const EnumType* EnumNames(const UIListSelectMode*);

inline constexpr int32_t SoundOfEntries = 104;  // UISoundType::ClickListItem

/// One template for several fixed places of a layout.
struct UIListPredefinedElemConfig {
    AssetRef<const Template> prefab;
    List<Ref<GameObject>> targets;
    static const RecordType Type;
};

/// Beside a list: makes its fixed elements once, place by place.
class UIListPredefinedElemCreator : public Component {
    COMPONENT(UIListPredefinedElemCreator, Component)
public:
    List<Ref<GameObject>> Create();

private:
    List<Ptr<UIListPredefinedElemConfig>> configs;
};

/// What a template sets of a list.
struct UIListSettings {
    Ref<GameObject> cont;  // holds the elements; its grid or table places them
    AssetRef<const Template> contElemPrefab;
    Vec3 contElemScale{1, 1, 1};
    UIListSelectMode selectMode = UIListSelectMode::SingleSelect;
    bool selectOnRenew = false;  // the first element
    bool selectCanBeNone = false;
    int32_t selectGroup = -1;  // -1: one of its own for each renewal
    bool keepScrollOnRenew = false;
    bool useDelayedRenew = false;
    int32_t delayedRenewInitialCnt = 1;
    List<Ref<GameObject>> dontDestroyOnRenew;
    Ref<UIWidget> background;  // resized to cover the grid
    Vec2 backgroundBorder;
};

/// All of a list that doesn't depend on its record type: elements in a container, their reuse, selection and scrolling.
///
/// A renewal reuses the elements of the last one in order; more come from the shared pool and go back to it. Long lists make theirs as
/// players come near them. Selection lives in the elements' toggles.
class UIListEngine {
public:
    /// The typed list behind it.
    class Owner {
    public:
        virtual ~Owner() = default;
        virtual Component& ListComponent() = 0;
        virtual UISourceBase* ElementOn(GameObject& object) = 0;  // its element component, or null
        virtual int RecordCount() = 0;
        virtual bool IsRecordAbsent(int index) = 0;
        virtual void BindRecord(UISourceBase& element, int index) = 0;  // for a fixed element: the record chosen for it
        virtual bool IsRecordOf(UISourceBase& element, int index) = 0;  // which it has shown until now
        virtual bool IsSelectable(UISourceBase&) { return true; }
        virtual void Selected(UISourceBase&) {}
        virtual void Unselected(UISourceBase&) {}
        virtual void PostProcess(UISourceBase&) {}
        virtual List<UISourceBase*> ChooseOnRenew() = 0;
        virtual List<Ref<UISourceBase>> FixedElements() = 0;
        virtual void Renewed() {}
    };

    UIListEngine(Owner& owner, UIListSettings& settings) : owner(owner), s(settings) {}

    void Renew();
    void ResetScroll();
    const List<Ref<UISourceBase>>& Elements() const { return elements; }  // an absent record leaves an empty one
    const List<Ref<UISourceBase>>& SelectedElements() const { return selected; }
    void ForEachChild(const Func<void(UISourceBase&, int)>& visit);

    void Select(const Func<bool(UISourceBase&)>& wanted);
    void SelectIndex(int index);
    void Unselect(const Func<bool(UISourceBase&)>& wanted);
    void UnselectAll();
    void SelectStep(int step);
    /// Scrolls so that the first one stands in the middle; waits for the layout if need be.
    void Focus(const Func<bool(UISourceBase&)>& wanted);

    bool IsPredefined();
    UIGrid* Grid() const;
    UITable* Table() const;
    UIScrollView* ScrollView() const { return scrollView.Get(); }

    void Enabled();
    void Destroyed(bool quitting);

private:
    void HoldPressed();
    GameObject* Reuse(int index);
    UISourceBase* CreateElem(int index, GameObject* fixed);
    void Wire(GameObject& object, UISourceBase& element);
    void Return(GameObject& element);
    void OnToggleInternal();
    UIToggle* ToggleOf(const Ref<UISourceBase>& element) const;
    void LayOut();
    void LaidOut();
    void InvalidateBackground();
    void ContinueDelayedRenew();
    Routine AdvanceDelayedRenew();
    bool CreateDelayed();
    void ShowParked();
    void CompleteFor(const Func<bool(UISourceBase&)>& wanted);
    bool IsKept(const GameObject& child) const;
    World& GetWorld() const { return owner.ListComponent().GetWorld(); }

    Owner& owner;
    UIListSettings& s;
    List<Ref<UISourceBase>> elements, selected;
    List<Ref<GameObject>> recycled;
    Ref<GameObject> held;                 // of them the one under a finger
    int heldFor = -1;                     // the place of its record now
    List<Ref<UISourceBase>> parked;       // made later than the others, and not laid out yet
    int nextDelayed = 0, endDelayed = 0;  // records whose elements are still to come
    int group = 0;                        // of the elements' toggles
    RoutineHandle delayedRoutine;
    Ref<UIScrollView> scrollView;
    Ref<UISourceBase> focusTarget;
    Subscription layoutDone;
    int predefined = -1;
    bool isFirstRenew = true, isChildScrollView = false, repositioned = false, resetOnEnable = false;
};

}  // namespace game
