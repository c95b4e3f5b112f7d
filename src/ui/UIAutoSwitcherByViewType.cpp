/*
 * Switches groups of objects on and off by the current view and its sub-screen. OnStart listens to
 * the view loader; a view that has started goes to the first Switch, a sub-screen that was entered
 * to the second, which refines what the first has left. The default group shows when no other
 * group applies.
 */
#include "ui/UIAutoSwitcherByViewType.h"

#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD(UISwitcherByViewType, value, filterContextName)
RECORD(UISwitcherByViewTypeConfig, values, targets)
MEMBERS(UIAutoSwitcherByViewType, defaultConfig, configs)

namespace {

void Show(const Ptr<UISwitcherByViewTypeConfig>& group, bool active) {
    if (!group) return;
    for (const Ref<GameObject>& target : group->targets)
        if (target) target->SetActive(active);
}

/// The group's first entry for a view, or for one of its sub-screens.
const UISwitcherByViewType* Find(const UISwitcherByViewTypeConfig& group, ViewType view, bool ofContext) {
    // With ofContext, entries without a sub-screen name are passed over; otherwise the first entry
    // for the view counts, whichever kind it is.
    for (const auto& entry : group.values)
        if (entry && entry->value == view && !(ofContext && entry->filterContextName.empty())) return entry.get();
    return nullptr;
}

}  // namespace

void UIAutoSwitcherByViewType::OnStart() {
    ViewLoader& loader = ViewLoader::Instance();
    loader.onAfterStartupView.Add(this, [this](ViewBase& view) { OnAfterStartupView(view); });
    loader.onBeforeCleanupView.Add(this, [this](ViewBase& view) { view.onAfterEnterViewContext.RemoveAllOf(this); });
    const ViewType running = loader.CurrentViewType();
    ViewBase* view = loader.CurrentView();
    // A view that already runs has sent its events before this listened, so it is handled by hand
    // below.
    if (running == ViewType::NoView || running == ViewType::Changing || !view) return;
    OnAfterStartupView(*view);
    if (ViewContext* context = view->GetCurrentViewContext<ViewContext>()) OnAfterEnterViewContext(*context);
}

void UIAutoSwitcherByViewType::OnAfterStartupView(ViewBase& view) {
    // Taken off first, so that a view which starts again isn't heard twice.
    view.onAfterEnterViewContext.RemoveAllOf(this);
    view.onAfterEnterViewContext.Add(this, [this](ViewContext& context) { OnAfterEnterViewContext(context); });
    Switch(view.ViewType());
}

void UIAutoSwitcherByViewType::OnAfterEnterViewContext(ViewContext& context) {
    Switch(ViewLoader::Instance().CurrentViewType(), context.Object().Name());
}

void UIAutoSwitcherByViewType::Switch(ViewType value) {
    if (configs.IsNull()) return;
    bool shown = false, deferred = false;  // deferred: a sub-screen decides, about what follows too
    for (const auto& group : configs) {
        if (!group || group->values.empty()) continue;
        const UISwitcherByViewType* entry = Find(*group, value, false);
        // An entry without a sub-screen name holds for the whole view and ends the search, so the
        // order of configs decides.
        if (entry && entry->filterContextName.empty()) {
            Show(group, true);
            shown = true;
            break;
        }
        // Say group A names a sub-screen of this view and B doesn't name the view: both stay as
        // they are until a sub-screen is entered, and the default shows meanwhile.
        if (entry) deferred = true;
        else if (!deferred) Show(group, false);
    }
    Show(defaultConfig, !shown);
}

void UIAutoSwitcherByViewType::Switch(ViewType viewType, const String& contextName) {
    // Both carry over to later groups. With A and B as above, entering A's sub-screen shows both
    // and hides the default; entering another does the reverse.
    bool state = false, decided = false;
    for (const auto& group : configs) {
        if (!group || group->values.empty()) continue;
        if (const UISwitcherByViewType* entry = Find(*group, viewType, true)) {
            state = entry->filterContextName == contextName;
            decided = true;
        }
        if (decided) Show(group, state);
    }
    // If no group names a sub-screen of this view, what the view itself decided stays.
    if (decided) Show(defaultConfig, !state);
}

}  // namespace game
