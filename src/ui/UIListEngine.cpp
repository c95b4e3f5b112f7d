#include "ui/UIListEngine.h"

#include "core/VantorHelper.h"
#include "engine/base/Guard.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UIToggle.h"
#include "ui/UISpawnPool.h"

namespace game {
namespace {

constexpr const char* Placeholder = "__nullelem__";  // keeps the cell of an absent record
constexpr int DelayedBatch = 5;                      // laid out together
constexpr Vec3 Parked{0, 0, 100000};

/// Two lists never share a group: they would turn each other's elements off.
int NextGroup() {
    static int last = 99999;
    return last = last >= 199999 ? 100000 : last + 1;
}

}  // namespace

RECORD_ENUM(UIListSelectMode, SingleSelect, MultiSelect, NoSelect, EventSelect)
RECORD(UIListPredefinedElemConfig, prefab, targets)
MEMBERS(UIListPredefinedElemCreator, configs)

List<Ref<GameObject>> UIListPredefinedElemCreator::Create() {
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
    for (size_t i = 0; i < children.size(); ++i)
        if (UISourceBase* element = children[i] ? owner.ElementOn(*children[i]) : nullptr) visit(*element, int(i));
}

// ---- renewal ----

void UIListEngine::ResetScroll() {
    if (s.keepScrollOnRenew || !scrollView || !isChildScrollView) return;
    if (scrollView->IsActive()) scrollView->ResetPosition();
    else resetOnEnable = true;
}

void UIListEngine::Renew() {
    UnselectAll();
    const int group = s.selectGroup >= 0 ? s.selectGroup : s.selectMode == UIListSelectMode::SingleSelect ? NextGroup() : 0;
    ResetScroll();
    GameObject& self = owner.ListComponent().Object();
    const bool fixed = IsPredefined();

    if (!fixed && s.cont) {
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
    }
    int listDepth = 0;
    for (GameObject* above = self.Parent(); above; above = above->Parent())
        if (const UISourceBase* source = above->Get<UISourceBase>(); source && source->IsList()) ++listDepth;

    elements.clear();
    selected.clear();
    delayed.clear();
    delayedRoutine.Stop();

    if (fixed) {
        const List<Ref<UISourceBase>> places = owner.FixedElements();
        for (size_t i = 0; i < places.size(); ++i)
            if (places[i]) CreateElem(int(i), group, listDepth, &places[i]->Object());
    } else {
        for (int i = 0, count = owner.RecordCount(); i < count; ++i) {
            if (!s.useDelayedRenew || i < s.delayedRenewInitialCnt) CreateElem(i, group, listDepth, nullptr);
            else delayed.push_back({i, group, listDepth});
        }
        for (const Ref<GameObject>& rest : recycled)
            if (rest) UISpawnPool::Despawn(rest.Get());
        recycled.clear();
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
    if (s.selectMode != UIListSelectMode::NoSelect && !elements.empty()) {
        for (UISourceBase* choice : owner.ChooseOnRenew()) {
            if (UIToggle* toggle = ToggleOf(choice)) toggle->Set(true);
            if (s.selectMode != UIListSelectMode::MultiSelect) break;
        }
    }
    if (!fixed) {
        LayOut();
        ResetScroll();
    }
    InvalidateBackground();
    owner.Renewed();
    if (delayed.empty()) return;
    if (self.IsActive()) delayedRoutine = GetWorld().Start(owner.ListComponent(), AdvanceDelayedRenew());
    else startDelayedOnEnable = true;
}

UISourceBase* UIListEngine::CreateElem(int index, int group, int listDepth, GameObject* fixed) {
    const bool absent = owner.IsRecordAbsent(index);
    GameObject* object = fixed;
    if (!fixed) {
        if (!s.cont) return nullptr;
        if (absent) {
            object = &GetWorld().Create(Placeholder, s.cont.Get());
        } else if (!recycled.empty()) {
            object = recycled.front().Get();
            recycled.erase(recycled.begin());
            if (!object) return CreateElem(index, group, listDepth, nullptr);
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
        }
    }
    if (absent) {
        elements.push_back(nullptr);
        return nullptr;
    }
    UISourceBase* element = owner.ElementOn(*object);
    if (!element) {
        LogError(object->Name() + ": no element of this list's kind on its root");
        return nullptr;
    }
    Wire(*object, *element, group);
    owner.BindRecord(*element, index);
    element->OnCreatedByList();
    elements.push_back(element);
    return element;
}

void UIListEngine::Wire(GameObject& object, UISourceBase& element, int group) {
    UIToggle* toggle = object.Get<UIToggle>();
    UIButton* button = object.Get<UIButton>();
    const bool selectable = s.selectMode != UIListSelectMode::NoSelect;
    if (button) button->SetEnabled(selectable);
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
    toggle->validator = [this, element = Ref<UISourceBase>(&element)](bool on) { return !on || (element && owner.IsSelectable(*element)); };
    toggle->handler = [this] { OnToggleInternal(); };
}

void UIListEngine::LayOut() {
    repositioned = false;
    UILayout* layout = s.cont ? s.cont->Get<UILayout>() : nullptr;
    if (!layout) return;
    layout->Repositioned.Remove(layoutDone);
    layoutDone = layout->Repositioned.Add(&owner.ListComponent(), [this] { LaidOut(); });
    layout->Reposition();
}

void UIListEngine::LaidOut() {
    if (UILayout* layout = s.cont->Get<UILayout>()) layout->Repositioned.Remove(layoutDone);
    repositioned = true;
    if (const Ref<UISourceBase> target = std::exchange(focusTarget, nullptr)) Focus([&](UISourceBase& e) { return target == &e; });
    if (s.keepScrollOnRenew && scrollView && isChildScrollView) {
        scrollView->InvalidateBounds();
        scrollView->RestrictWithinBounds(false);
    }
}

Routine UIListEngine::AdvanceDelayedRenew() {
    List<Ref<UISourceBase>> waiting;
    const auto show = [&] {
        for (const Ref<UISourceBase>& element : waiting)
            if (element) element->Object().SetLocalPosition({});
        waiting.clear();
        if (UILayout* layout = s.cont ? s.cont->Get<UILayout>() : nullptr) layout->Reposition();
        if (scrollView) {
            scrollView->InvalidateBounds();
            scrollView->RestrictWithinBounds(false);
        }
        InvalidateBackground();
    };
    for (size_t i = 0; i < delayed.size(); ++i) {
        const Delayed& next = delayed[i];
        if (UISourceBase* element = CreateElem(next.index, next.group, next.listDepth, nullptr)) {
            owner.PostProcess(*element);
            element->Refresh();
            element->Object().SetLocalPosition(Parked);
            waiting.push_back(element);
            if ((i + 1) % DelayedBatch == 0) show();
            co_await NextFrame();
        }
    }
    delayed.clear();
    if (!waiting.empty()) show();
}

void UIListEngine::InvalidateBackground() {
    const UIGrid* grid = Grid();
    if (!s.background || !grid) return;
    const int count = int(elements.size() + s.dontDestroyOnRenew.size());
    const int line = grid->perLine > 0 ? grid->perLine : std::max(count, 1), lines = (count + line - 1) / line;
    const bool across = grid->arrangement == UIGrid::Arrangement::Horizontal;
    s.background->SetSize(int(s.backgroundBorder.x + float(across ? line : lines) * grid->cellWidth),
                          int(s.backgroundBorder.y + float(across ? lines : line) * grid->cellHeight));
}

// ---- selection ----

void UIListEngine::OnToggleInternal() {
    UIToggle* toggle = UIToggle::Current();
    UISourceBase* element = toggle ? owner.ElementOn(toggle->Object()) : nullptr;
    if (!element || selected.Contains(Ref<UISourceBase>(element)) == toggle->Value()) return;
    if (toggle->Value()) {
        selected.push_back(element);
        owner.Selected(*element);
        if (s.selectMode == UIListSelectMode::EventSelect) toggle->Set(false);
    } else {
        std::erase(selected, Ref<UISourceBase>(element));
        if (s.selectMode != UIListSelectMode::EventSelect) owner.Unselected(*element);
    }
}

void UIListEngine::Select(const Func<bool(UISourceBase&)>& wanted) {
    if (s.selectMode == UIListSelectMode::NoSelect) return;
    if (s.selectMode == UIListSelectMode::SingleSelect) UnselectAll();
    const List<Ref<UISourceBase>> all = elements;  // a handler may renew this very list
    for (const Ref<UISourceBase>& element : all) {
        if (!element || !wanted(*element)) continue;
        if (UIToggle* toggle = ToggleOf(element)) toggle->Set(true);
        if (s.selectMode == UIListSelectMode::SingleSelect) return;
    }
}

void UIListEngine::SelectIndex(int index) {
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
        next = (i + step + count) % count;
        break;
    }
    if (UIToggle* toggle = ToggleOf(elements.ValueAt(next))) toggle->Set(true);
}

void UIListEngine::Focus(const Func<bool(UISourceBase&)>& wanted) {
    if (!scrollView || !isChildScrollView || IsPredefined()) return;
    for (const Ref<UISourceBase>& element : elements) {
        if (!element || !wanted(*element)) continue;
        if (!repositioned) {
            focusTarget = element;
            return;
        }
        scrollView->InvalidateBounds();
        resetOnEnable = false;
        scrollView->CenterOn(BoundsOf(element->Object(), scrollView->Object(), true).Center(), true);
        return;
    }
}

// ---- life ----

void UIListEngine::Enabled() {
    if (std::exchange(resetOnEnable, false) && scrollView && isChildScrollView) scrollView->ResetPosition();
    if (std::exchange(startDelayedOnEnable, false) || (!delayed.empty() && !delayedRoutine.IsRunning()))
        if (!delayed.empty()) {
            delayed.erase(delayed.begin(),
                          delayed.begin() + std::min(ptrdiff_t(delayed.size()),
                                                     std::max<ptrdiff_t>(0, ptrdiff_t(elements.size()) - s.delayedRenewInitialCnt)));
            delayedRoutine = GetWorld().Start(owner.ListComponent(), AdvanceDelayedRenew());
        }
}

void UIListEngine::Destroyed(bool quitting) {
    if (quitting || predefined > 0 || isFirstRenew || !s.cont) return;
    for (size_t i = s.cont->Children().size(); i-- > 0;) {
        GameObject& child = *s.cont->Children()[i];
        if (IsKept(child)) continue;
        if (UIToggle* toggle = child.Get<UIToggle>()) toggle->Forget();
        UISpawnPool::Despawn(&child);
    }
}

}  // namespace game
