/*
 * Builds the elements of a list and keeps their selection, without knowing the records' type: what
 * depends on it is asked of the owner. Renew takes the old objects back, gives them new records,
 * has them drawn, makes the first choice and lays the cells out; LaidOut finishes what needs the
 * final positions. In a delayed list a routine makes the rest, or Select and Focus do when they
 * need it. Choices pass through the elements' toggles to OnToggleInternal, which alone tells the
 * owner. The state between frames lies in members, so that hiding the list loses nothing.
 */
#include "ui/UIListEngine.h"

#include "core/ByItself.h"
#include "core/VantorHelper.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Guard.h"
#include "engine/object/MayLack.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/LastClick.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIToggle.h"
#include "ui/UIButtonSound.h"
#include "ui/UISpawnPool.h"

namespace game {

MAY_LACK(UIList, cont, predefinedElems)
static_assert(SoundOfEntries == int32_t(UISoundType::ClickListItem));

namespace {

constexpr const char* Placeholder = "__nullelem__";  // keeps the cell of an absent record
constexpr int DelayedBatch = 5;                      // laid out together
constexpr Vec3 Parked{0, 100000, 100000};            // out of sight; the interface is flat, so that depth alone hides nothing

/// Two lists never share a group: they would turn each other's elements off.
int NextGroup() {
    static int last = 99999;
    return last = last >= 199999 ? 100000 : last + 1;
}

/// Of a long list players see a few screens: the rest isn't made before they come near it.
bool IsNearEnd(UIScrollView& view) {
    const Vec2 content = view.Bounds().Size(), seen = view.Object().Get<UIPanel>()->ClipSize(), at = view.DragAmount();
    // With content 5000 high and 600 seen, 4400 * (1 - at.y) < 1200 holds from about 0.73 on, that
    // is with less than two screens to go. Content that fits is near its end at once.
    return view.movement == UIScrollView::Movement::Horizontal ? (content.x - seen.x) * (1 - at.x) < 2 * seen.x
                                                               : (content.y - seen.y) * (1 - at.y) < 2 * seen.y;
}

bool IsSeen(const UIScrollView& view, Vec2 point) {
    const UIPanel& panel = *view.Object().Get<UIPanel>();
    const Vec2 apart = point - panel.ClipCenter() - panel.ClipOffset(), size = panel.ClipSize();
    // Twice the distance from the clip's middle against its full size; a point exactly on the edge
    // counts as unseen.
    return 2 * std::abs(apart.x) < size.x && 2 * std::abs(apart.y) < size.y;
}

/// Where two lists share a place, the ground of the empty one would take what is meant for the other.
void LetThrough(const UIScrollView& view, bool isEmpty) {
    const GameObject* ground = view.Object().Parent();
    if (UICollider* collider = ground && ground->Get<UIDragForwarder>() ? ground->Get<UICollider>() : nullptr)
        collider->SetEnabled(!isEmpty);
}

}  // namespace

RECORD_ENUM(UIListSelectMode, SingleSelect, MultiSelect, NoSelect, EventSelect)
RECORD(UIListPredefinedElemConfig, prefab, targets)
MEMBERS(UIListPredefinedElemCreator, configs)

List<Ref<GameObject>> UIListPredefinedElemCreator::Create() {
    // Configs first, then their targets: this order becomes the order of the fixed elements, and
    // so the index by which they get records.
    List<Ref<GameObject>> made;
    for (const auto& config : configs) {
        if (!config || !config->prefab) continue;
        for (const Ref<GameObject>& target : config->targets) {
            if (!target) continue;
            GameObject& instance = config->prefab->Instantiate(GetWorld(), target.Get());
            instance.SetLocalPosition({});
            instance.SetLocalScale(1);
            VantorHelper::SetLayer(instance, target->Layer());
            made.push_back(&instance);
        }
    }
    return made;
}

// ---- what there is ----

bool UIListEngine::IsPredefined() {
    // Asked once and kept; a negative value means not asked yet. A creator counts even if it
    // hasn't made anything so far.
    if (predefined < 0) predefined = !owner.FixedElements().empty() || owner.ListComponent().Object().Get<UIListPredefinedElemCreator>();
    return predefined > 0;
}
UIGrid* UIListEngine::Grid() const { return s.cont ? s.cont->Get<UIGrid>() : nullptr; }
UITable* UIListEngine::Table() const { return s.cont ? s.cont->Get<UITable>() : nullptr; }
UIToggle* UIListEngine::ToggleOf(const Ref<UISourceBase>& element) const { return element ? element->Object().Get<UIToggle>() : nullptr; }

bool UIListEngine::IsKept(const GameObject& child) const {
    for (const Ref<GameObject>& kept : s.dontDestroyOnRenew)
        if (kept == &child) return true;
    return false;
}

void UIListEngine::ForEachChild(const Func<void(UISourceBase&, int)>& visit) {
    if (!s.cont) return;
    std::vector<Ref<GameObject>> children;  // drawing may renew the list
    for (const auto& child : s.cont->Children()) children.push_back(child.get());
    // The index counts children of the container, also those that are no element. A ref may have
    // become empty through an earlier visit.
    for (size_t i = 0; i < children.size(); ++i)
        if (UISourceBase* element = children[i] ? owner.ElementOn(*children[i]) : nullptr) visit(*element, int(i));
}

// ---- renewal ----

void UIListEngine::ResetScroll() {
    // A view that merely contains the list isn't the list's to move. While the view is hidden, the
    // reset waits in resetOnEnable for LaidOut or Enabled.
    if (s.keepScrollOnRenew || !scrollView || !isChildScrollView) return;
    if (scrollView->IsActive()) scrollView->ResetPosition();
    else resetOnEnable = true;
}

void UIListEngine::Renew() {
    const int before = int(elements.size());
    // A visible list that is renewed by itself, with records before and after, must not jump away
    // under the player.
    const bool staysInPlace = ByItself::Happens() && before > 0 && owner.RecordCount() > 0 && owner.ListComponent().IsActive();
    // Raised for this call alone: ResetScroll reads it, and the usual value returns before the
    // owner hears of the renewal.
    const bool usual = std::exchange(s.keepScrollOnRenew, s.keepScrollOnRenew || staysInPlace);
    // First of all, while the old elements still stand with their records, so that the owner's
    // Unselected meets them intact.
    UnselectAll();
    // A given selectGroup wins; single selection takes a fresh group at each renewal, other modes
    // 0.
    group = s.selectGroup >= 0 ? s.selectGroup : s.selectMode == UIListSelectMode::SingleSelect ? NextGroup() : 0;
    ResetScroll();
    GameObject& self = owner.ListComponent().Object();
    const bool fixed = IsPredefined();

    if (!fixed && s.cont) {
        // The view is looked for once. The children found at this time come from the template;
        // later ones are the list's own and are reused.
        if (std::exchange(isFirstRenew, false)) {
            scrollView = s.cont->GetInParent<UIScrollView>();
            isChildScrollView = scrollView && scrollView->Object().IsBelow(self);
            for (const auto& child : s.cont->Children())
                if (!IsKept(*child)) child->Destroy();  // what the template shows for authors
        }
        for (const auto& child : s.cont->Children())
            if (child->Name() == Placeholder) child->Destroy();
        if (UILayout* layout = s.cont->Get<UILayout>()) layout->sorting = UISorting::None;
        recycled.clear();
        for (const Ref<UISourceBase>& element : elements)
            if (element) recycled.push_back(&element->Object());
        // After recycled is filled, since the held object is taken out of it, and before elements
        // is cleared, which it searches.
        HoldPressed();
    }
    elements.clear();
    selected.clear();
    parked.clear();
    nextDelayed = endDelayed = 0;
    // A routine left from the last renewal would go on making elements beside this one.
    delayedRoutine.Stop();

    if (fixed) {
        const List<Ref<UISourceBase>> places = owner.FixedElements();
        for (size_t i = 0; i < places.size(); ++i)
            if (places[i]) CreateElem(int(i), &places[i]->Object());
    } else {
        const int count = owner.RecordCount(), first = std::max(s.delayedRenewInitialCnt, staysInPlace ? before : 0);
        // With 50 records, 10 at first and 30 elements shown before, a list that stays in place
        // makes 30 at once, so that what was seen is there again; another makes 10.
        const int atOnce = s.useDelayedRenew ? std::clamp(first, 0, count) : count;
        for (int i = 0; i < atOnce; ++i) CreateElem(i, nullptr);
        nextDelayed = atOnce;
        endDelayed = count;
        // What wasn't reused goes back to the pool, and the held object after it, if its record is
        // gone or its turn comes later.
        for (const Ref<GameObject>& rest : recycled)
            if (rest) Return(*rest);
        recycled.clear();
        if (const Ref<GameObject> rest = std::exchange(held, nullptr)) Return(*rest);
    }
    // New toggles are there before anything is chosen.
    GetWorld().StartPending();

    const List<Ref<UISourceBase>> made = elements;
    for (const Ref<UISourceBase>& element : made)
        if (element) owner.PostProcess(*element);
    for (size_t i = 0; i < made.size(); ++i) {
        if (!made[i]) continue;
        made[i]->refreshOrder = int(i) + 1;
        Guarded(made[i]->GetType().name, [&] { made[i]->Refresh(); });
    }
    // After drawing, so that handlers of the choice meet finished elements. Except in MultiSelect
    // the first choice is the only one taken.
    if (s.selectMode != UIListSelectMode::NoSelect && !elements.empty()) {
        for (UISourceBase* choice : owner.ChooseOnRenew()) {
            if (UIToggle* toggle = ToggleOf(choice)) toggle->Set(true);
            if (s.selectMode != UIListSelectMode::MultiSelect) break;
        }
    }
    if (!fixed) {
        if (scrollView && isChildScrollView && s.dontDestroyOnRenew.empty()) LetThrough(*scrollView, elements.empty());
        LayOut();
        // At the first renewal this is the call that counts, as scrollView wasn't known at the one
        // above.
        ResetScroll();
    }
    s.keepScrollOnRenew = usual;
    InvalidateBackground();
    owner.Renewed();
    // A hidden list goes on with the rest in Enabled.
    if (self.IsActive()) ContinueDelayedRenew();
}

/// What lies under a finger goes on with its record, also to another place, or goes with it: whatever comes there instead doesn't get the
/// touch that was meant for it, nor the second half of a double click that has sent it away.
void UIListEngine::HoldPressed() {
    const auto placeOf = [this](UISourceBase& element) {
        const int count = owner.RecordCount();
        int place = 0;
        while (place < count && (owner.IsRecordAbsent(place) || !owner.IsRecordOf(element, place))) ++place;
        return place < count ? place : -1;
    };
    // Where all records are new ones nobody can tell which is which.
    const auto stays = [&](const Ref<UISourceBase>& element) { return element && placeOf(*element) >= 0; };
    const auto findUnder = [this](const UICollider& touched) {
        return std::ranges::find_if(elements, [&](const auto& element) { return element && touched.Object().IsBelow(element->Object()); });
    };
    if (LastClick& last = GetWorld().Service<LastClick>(); last.what) {
        const auto clicked = findUnder(*last.what);
        // The click counts as done if its element has lost its record while another kept one. An
        // earlier mark stays.
        last.isDone |= clicked != elements.end() && placeOf(**clicked) < 0 && std::ranges::any_of(elements, stays);
    }
    for (const UITouch& touch : GetWorld().Service<UISystem>().Touches()) {
        if (!touch.down || !touch.pressed) continue;
        const auto pressed = findUnder(*touch.pressed);
        if (pressed == elements.end()) continue;
        // Say A, B and C were shown, B is held and A's record goes: heldFor is 0, so B's object
        // takes place 0 and C's record gets A's object from recycled.
        heldFor = placeOf(**pressed);
        if (heldFor < 0 && std::ranges::none_of(elements, stays)) return;
        held = &(*pressed)->Object();
        std::erase(recycled, held);
        return;
    }
}

GameObject* UIListEngine::Reuse(int index) {
    // A held object without a place has heldFor -1 and so matches no index.
    if (held && index == heldFor) return std::exchange(held, nullptr).Get();
    // Taken from the front, so that an unchanged list gets its objects back in their places; those
    // destroyed meanwhile are dropped.
    while (!recycled.empty()) {
        const Ref<GameObject> next = recycled.front();
        recycled.erase(recycled.begin());
        if (next) return next.Get();
    }
    return nullptr;
}

// Makes or takes the object for one record, wires and binds it, and leaves drawing to the caller.
// Null isn't always a failure: an absent record gives it, too.
UISourceBase* UIListEngine::CreateElem(int index, GameObject* fixed) {
    const bool absent = owner.IsRecordAbsent(index);
    GameObject* object = fixed;
    if (!fixed) {
        if (!s.cont) return nullptr;
        if (absent) {
            object = &GetWorld().Create(Placeholder, s.cont.Get());
        } else if ((object = Reuse(index))) {
            // To the end of the siblings, so that their order becomes that of the records.
            object->SetSiblingIndex(int(s.cont->Children().size()) - 1);
        } else {
            object = UISpawnPool::Spawn(s.contElemPrefab.Get(), s.cont.Get());
            if (!object) return nullptr;
            VantorHelper::SetLayer(*object, owner.ListComponent().Object().Layer());
        }
        object->SetLocalPosition({});
        object->SetLocalRotation({});
        object->SetLocalScale(s.contElemScale);
        if (!absent) {
            UIWidget* widget = object->Get<UIWidget>();
            if (!widget) {
                widget = &object->Add<UIWidget>();
                widget->SetSize(2, 2);
            }
            widget->SetAlpha(1);  // at the end of a strip it may have been pale
        }
    }
    if (absent) {
        // The empty entry keeps the indexes of elements in step with the records.
        elements.push_back(nullptr);
        return nullptr;
    }
    UISourceBase* element = owner.ElementOn(*object);
    if (!element) {
        LogError(object->Name() + ": no element of this list's kind on its root");
        return nullptr;
    }
    Wire(*object, *element);
    owner.BindRecord(*element, index);
    element->OnCreatedByList();
    elements.push_back(element);
    return element;
}

void UIListEngine::Wire(GameObject& object, UISourceBase& element) {
    UIToggle* toggle = object.Get<UIToggle>();
    UIButton* button = object.Get<UIButton>();
    const bool selectable = s.selectMode != UIListSelectMode::NoSelect;
    if (button) button->SetEnabled(selectable);
    if (UIButtonSound* sound = object.Get<UIButtonSound>()) sound->SetEnabled(selectable);
    if (!selectable) {
        if (toggle) {
            toggle->Forget();
            toggle->SetEnabled(false);
        }
        return;
    }
    if (!toggle) toggle = &object.Add<UIToggle>();
    toggle->Forget();  // the last owner's handlers go first: they must not hear of this
    toggle->SetEnabled(true);
    toggle->canBeNone = s.selectCanBeNone || s.selectMode != UIListSelectMode::SingleSelect;
    toggle->group = group;
    // An object with a button or sound component doesn't get the list's sound on top.
    toggle->sound = object.Get<UIButton>() || object.Get<UIButtonSound>() ? 0 : SoundOfEntries;
    toggle->validator = [this, element = Ref<UISourceBase>(&element)](bool on) {
        if (!on) return true;
        if (!element || (IsPredefined() && !elements.Contains(element))) return false;  // a fixed element that shows no record now
        return owner.IsSelectable(*element);
    };
    toggle->handler = [this] { OnToggleInternal(); };
}

void UIListEngine::LayOut() {
    repositioned = false;
    UILayout* layout = s.cont ? s.cont->Get<UILayout>() : nullptr;
    if (!layout) return;
    // Two renewals before the layout is done must not leave two handlers.
    layout->Repositioned.Remove(layoutDone);
    layoutDone = layout->Repositioned.Add(&owner.ListComponent(), [this] { LaidOut(); });
    layout->Reposition();
}

void UIListEngine::LaidOut() {
    if (UILayout* layout = s.cont->Get<UILayout>()) layout->Repositioned.Remove(layoutDone);
    repositioned = true;
    if (scrollView && isChildScrollView) {  // until now the elements lay on each other
        scrollView->InvalidateBounds();
        if (std::exchange(resetOnEnable, false)) scrollView->ResetPosition();
    }
    // Now the place of the element that Focus had to put off is known.
    if (const Ref<UISourceBase> target = std::exchange(focusTarget, nullptr)) Focus([&](UISourceBase& e) { return target == &e; });
    // The new list may be too short for the position that was kept.
    if (s.keepScrollOnRenew && scrollView && isChildScrollView) scrollView->RestrictWithinBounds(false);
}

// ---- long lists, over several frames ----

void UIListEngine::ContinueDelayedRenew() {
    if ((nextDelayed < endDelayed || !parked.empty()) && !delayedRoutine.IsRunning())
        delayedRoutine = GetWorld().Start(owner.ListComponent(), AdvanceDelayedRenew());
}

/// Ends when the list is hidden; what is still to do stands in the members, so that showing it goes on from there.
Routine UIListEngine::AdvanceDelayedRenew() {
    while (nextDelayed < endDelayed) {
        const bool isScrolled = scrollView && isChildScrollView;
        if (isScrolled && !IsNearEnd(*scrollView)) {
            ShowParked();
            co_await NextFrame();
            continue;
        }
        if (!CreateDelayed()) continue;
        if (parked.size() == DelayedBatch) ShowParked();
        // In a scroll view five elements are made and shown together, then comes a pause;
        // elsewhere there is one a frame, still shown in fives.
        if (!isScrolled || parked.empty()) co_await NextFrame();  // whoever scrolls fast doesn't come to the end before its time
    }
    ShowParked();
}

bool UIListEngine::CreateDelayed() {
    // The index moves on even if no element comes of it, so that the loops around this end.
    UISourceBase* element = CreateElem(nextDelayed++, nullptr);
    if (!element) return false;
    // At the origin, where CreateElem puts it, it would be seen before it has its cell.
    element->Object().SetLocalPosition(Parked);
    parked.push_back(element);
    owner.PostProcess(*element);
    Guarded(element->GetType().name, [&] { element->Refresh(); });
    return true;
}

void UIListEngine::ShowParked() {
    if (parked.empty()) return;
    for (const Ref<UISourceBase>& element : parked)
        if (element) element->Object().SetLocalPosition({});
    parked.clear();
    if (UILayout* layout = s.cont ? s.cont->Get<UILayout>() : nullptr) layout->Reposition();
    if (scrollView) {
        scrollView->InvalidateBounds();
        scrollView->RestrictWithinBounds(false);
    }
    InvalidateBackground();
}

/// Who asks for an element gets it, also when its turn hasn't come yet.
void UIListEngine::CompleteFor(const Func<bool(UISourceBase&)>& wanted) {
    if (nextDelayed >= endDelayed) return;
    const bool isOneEnough = s.selectMode == UIListSelectMode::SingleSelect;
    // For a single choice one match will do, and it may be there already. Other modes make the
    // whole rest, as more may match.
    if (isOneEnough)
        for (const Ref<UISourceBase>& element : elements)
            if (element && wanted(*element)) return;
    while (nextDelayed < endDelayed)
        if (CreateDelayed() && isOneEnough && wanted(*elements.back())) break;
    GetWorld().StartPending();
    ShowParked();
}

void UIListEngine::InvalidateBackground() {
    const UIGrid* grid = Grid();
    if (!s.background || !grid) return;
    const int count = int(elements.size() + s.dontDestroyOnRenew.size());
    // 7 cells with 3 a line need (7 + 2) / 3 = 3 lines; across, at 100 by 50, that is 300 by 150
    // plus the border. Without perLine all lie in one line.
    const int line = grid->perLine > 0 ? grid->perLine : std::max(count, 1), lines = (count + line - 1) / line;
    const bool across = grid->arrangement == UIGrid::Arrangement::Horizontal;
    s.background->SetSize(int(s.backgroundBorder.x + float(across ? line : lines) * grid->cellWidth),
                          int(s.backgroundBorder.y + float(across ? lines : line) * grid->cellHeight));
}

// ---- selection ----

void UIListEngine::OnToggleInternal() {
    UIToggle* toggle = UIToggle::Current();
    UISourceBase* element = toggle ? owner.ElementOn(toggle->Object()) : nullptr;
    // A toggle that only repeats what selected already says is ignored, so that a change is told
    // once.
    if (!element || selected.Contains(Ref<UISourceBase>(element)) == toggle->Value()) return;
    if (toggle->Value()) {
        // Entered before the owner is told, so that its handlers see the new selection.
        selected.push_back(element);
        owner.Selected(*element);
        // The element can be chosen again at once. When it goes off it leaves selected, but the
        // owner gets no Unselected.
        if (s.selectMode == UIListSelectMode::EventSelect) toggle->Set(false);
    } else {
        std::erase(selected, Ref<UISourceBase>(element));
        if (s.selectMode != UIListSelectMode::EventSelect) owner.Unselected(*element);
    }
}

void UIListEngine::Select(const Func<bool(UISourceBase&)>& wanted) {
    if (s.selectMode == UIListSelectMode::NoSelect) return;
    if (s.selectMode == UIListSelectMode::SingleSelect) UnselectAll();
    CompleteFor(wanted);
    const List<Ref<UISourceBase>> all = elements;  // a handler may renew this very list
    for (const Ref<UISourceBase>& element : all) {
        if (!element || !wanted(*element)) continue;
        if (UIToggle* toggle = ToggleOf(element)) toggle->Set(true);
        if (s.selectMode == UIListSelectMode::SingleSelect) return;
    }
}

void UIListEngine::SelectIndex(int index) {
    // Looks at the count, not at the element: for index 12 with 10 made, single selection makes
    // three more and stops, absent records aside.
    const auto isThere = [this, index](UISourceBase&) { return index < int(elements.size()); };
    if (index >= int(elements.size())) CompleteFor(isThere);
    // An absent record gives null, which matches no element.
    const Ref<UISourceBase> wanted = elements.ValueAt(index);
    Select([wanted](UISourceBase& element) { return wanted == &element; });
}

void UIListEngine::Unselect(const Func<bool(UISourceBase&)>& wanted) {
    const List<Ref<UISourceBase>> all = elements;
    for (const Ref<UISourceBase>& element : all) {
        if (!element || !wanted(*element)) continue;
        if (UIToggle* toggle = ToggleOf(element); toggle && toggle->Value()) toggle->Set(false);
    }
}

void UIListEngine::UnselectAll() {
    if (s.selectMode != UIListSelectMode::NoSelect) Unselect([](UISourceBase&) { return true; });
}

void UIListEngine::SelectStep(int step) {
    const int count = int(elements.size());
    if (s.selectMode != UIListSelectMode::SingleSelect || !count) return;
    int next = step > 0 ? 0 : count - 1;
    for (int i = 0; i < count; ++i) {
        UIToggle* toggle = ToggleOf(elements[size_t(i)]);
        if (!toggle || !toggle->Value()) continue;
        toggle->Set(false);
        // Round the ends: of 5, forward from 4 gives (4 + 1 + 5) % 5 = 0 and back from 0 gives (0
        // - 1 + 5) % 5 = 4.
        next = (i + step + count) % count;
        break;
    }
    if (UIToggle* toggle = ToggleOf(elements.ValueAt(next))) toggle->Set(true);
}

void UIListEngine::Focus(const Func<bool(UISourceBase&)>& wanted) {
    if (!scrollView || !isChildScrollView || IsPredefined()) return;
    CompleteFor(wanted);
    for (const Ref<UISourceBase>& element : elements) {
        if (!element || !wanted(*element)) continue;
        if (!repositioned) {
            // The cells have no final places yet; LaidOut calls again for this element.
            focusTarget = element;
            return;
        }
        scrollView->InvalidateBounds();
        const Vec2 place = BoundsOf(element->Object(), scrollView->Object(), true).Center();
        // The player has pulled it where he wants it, or sees it anyway.
        if (ByItself::Happens() && (scrollView->DragAmount() != Vec2() || IsSeen(*scrollView, place))) return;
        // A reset still waiting would undo the centring.
        resetOnEnable = false;
        scrollView->CenterOn(place, true);
        return;
    }
}

// ---- life ----

void UIListEngine::Enabled() {
    // If the layout isn't done the mark stays, and LaidOut does the reset.
    if (repositioned && std::exchange(resetOnEnable, false) && scrollView && isChildScrollView) scrollView->ResetPosition();
    ContinueDelayedRenew();
}

void UIListEngine::Destroyed(bool quitting) {
    // Fixed elements don't come from the pool, and before the first renewal the children are still
    // the template's.
    if (quitting || predefined > 0 || isFirstRenew || !s.cont) return;
    // From the end, as returning a child may take it out of the list being walked.
    for (size_t i = s.cont->Children().size(); i-- > 0;) {
        GameObject& child = *s.cont->Children()[i];
        if (!IsKept(child)) Return(child);
    }
}

/// Back to the pool, and without a way to this list: the next owner may not be one.
void UIListEngine::Return(GameObject& element) {
    if (UIToggle* toggle = element.Get<UIToggle>()) toggle->Forget();
    UISpawnPool::Despawn(&element);
}

}  // namespace game
