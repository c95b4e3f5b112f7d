/*
 * Sets a badge up on first use, counts what waits and shows the sum. Init ties a nested badge to
 * its parent and takes its own target and label away, so that only the outer one shows. Count asks
 * NotifierManager, lets NewsIn take off what was seen before, and adds the children's counts.
 */
#include "screens/parts/notifier/UINotifier.h"

#include <algorithm>

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "engine/object/MayLack.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UINotifier, notifierName, target, countLabel, types, newsOf, isNewEachDay)
MAY_LACK(UINotifier, target, countLabel)
MEMBERS(UINotifierInvalidator, targets, interval)

void UINotifier::Init() {
    // The flag goes up first, since OnInited may lead back here through SetContext.
    if (std::exchange(_inited, true)) return;
    Object().SetActive(true);
    if (GameObject* parent = Object().Parent()) {
        _parentNotifier = parent->Get<UINotifier>();
        if (_parentNotifier) {
            target = nullptr;
            countLabel = nullptr;
        } else {
            NotifierManager::Instance().RegisterParentWidget(*this);
        }
    }
    for (const auto& child : Object().Children())
        if (UINotifier* badge = child->Get<UINotifier>()) _children.push_back(badge);
    Show(target, false);
    UIButton* button = newsOf.empty() ? nullptr : Object().GetInParent<UIButton>();
    if (button)
        button->OnClick.Add(this, [this] {
            TeamSaveData* seen = Session::Instance().TeamSaveData();
            if (!seen) return;
            seen->SetSeenWaiting(newsOf, _waiting);
            if (isNewEachDay) seen->SetSeenToday(newsOf);
        });
    NotifierManager::Instance().RegisterWidget(*this);
    OnInited();
}

void UINotifier::OnEnable() {
    // A nested badge is counted by its parent.
    if (!_parentNotifier) Invalidate();
}
void UINotifier::OnDisable() { Show(target, false); }

int32_t UINotifier::Count(const NotifierContextBase* context) {
    // Kept with the old news still in it, because a press on the button stores this number as
    // seen.
    _waiting = leadsNowhere && leadsNowhere(*this) ? 0 : NotifierManager::Check(types, context);
    int32_t count = NewsIn(_waiting);
    std::erase_if(_children, [](const Ref<UINotifier>& child) { return !child || child->IsDying(); });
    for (const Ref<UINotifier>& child : _children) count += child->InvalidateIndirect();
    _notifyCount = count;
    Show(target, count > 0 && !_isHeldBack);
    Write(countLabel, std::to_string(count));
    return count;
}

void UINotifier::HoldBack(bool holds) {
    // Works from the last count; nothing is counted anew.
    if (std::exchange(_isHeldBack, holds) != holds) Show(target, _notifyCount > 0 && !holds);
}

int32_t UINotifier::NewsIn(int32_t count) const {
    TeamSaveData* seen = newsOf.empty() ? nullptr : Session::Instance().TeamSaveData();
    // With 5 seen and 3 waiting, 3 is stored and nothing is new; if 4 wait later, 1 is. With
    // isNewEachDay nothing is known before the day's first press.
    const int32_t known = seen && (!isNewEachDay || seen->WasSeenToday(newsOf)) ? seen->SeenWaiting(newsOf) : 0;
    if (count < known) seen->SetSeenWaiting(newsOf, count);  // he has seen to some: what comes next is new
    return std::max(0, count - known);
}

void UINotifierInvalidator::OnEnable() {
    if (interval > 0) GetWorld().Start(*this, InvalidateIntervally());
}
Routine UINotifierInvalidator::InvalidateIntervally() {
    for (;;) {
        if (targets.empty()) {
            // Gathered anew each round, so badges that were added meanwhile are found.
            _below.clear();
            Object().GetAllInChildren(_below);
            for (UINotifier* badge : _below)
                if (!badge->IsNested()) badge->Invalidate();
        }
        for (const Ref<UINotifier>& badge : targets)
            if (badge) badge->Invalidate();
        co_await Seconds(interval);
    }
}

}  // namespace game
