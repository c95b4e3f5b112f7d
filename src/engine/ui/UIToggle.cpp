/*
 * Holds an on/off value and keeps a group down to one that is on. A tap goes through Set, which
 * asks the validator, and then Apply, which turns off the group's others, stores the value, shows
 * the mark and reports to handler and Changed. Apply finds the others in a list shared by the
 * whole world. Until OnStart has run, Set only writes startValue.
 */
#include "engine/ui/UIToggle.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "engine/input/DoubleClick.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIWidget.h"

namespace engine {
namespace {

/// The started toggles of one world that are on: few, so that turning one off is cheap however many there are.
struct ActiveToggles {
    explicit ActiveToggles(World&) {}
    std::vector<UIToggle*> all;
};

/// By a finger.
struct LastTap {
    explicit LastTap(World&) {}
    const UIToggle* toggle = nullptr;
    double at = 0;
};

UIToggle* current = nullptr;

}  // namespace

MEMBERS(UIToggle, startValue, group, canBeNone, mark, sound, Changed)

UIToggle* UIToggle::Current() { return current; }

bool UIToggle::Set(bool newValue) {
    if (newValue == Value()) return true;
    if (validator && !validator(newValue)) return false;
    if (!started) startValue = newValue;
    else Apply(newValue);
    return true;
}

void UIToggle::Apply(bool newValue) {
    auto& active = GetWorld().Service<ActiveToggles>().all;
    if (newValue && group != 0) {
        const std::vector<UIToggle*> others = active;  // reports may change the list, even the toggles
        for (UIToggle* other : others)
            if (other != this && other->group == group && std::find(active.begin(), active.end(), other) != active.end())
                other->Apply(false);
    }
    // Tested after the group's others have reported, because one of their handlers may already
    // have switched this toggle.
    if (value == newValue) return;
    value = newValue;
    if (value) active.push_back(this);
    else std::erase(active, this);
    ShowMark();

    // A handler may switch another toggle, so the outer one is put back afterwards for Current().
    UIToggle* const outer = current;
    current = this;
    // The copy keeps the running function alive if it replaces handler or calls Forget.
    if (const Func<void()> call = handler) Guarded("toggle", [&] { call(); });
    Changed();
    current = outer;
}

void UIToggle::ShowMark() {
    if (mark) mark->SetAlpha(Value() ? 1 : 0);
}

/// Whoever clicks twice out of habit wants what the first click does, not on and off again.
void UIToggle::Tap() {
    auto& last = GetWorld().Service<LastTap>();
    const double now = GetWorld().Clock().unscaledTime;
    const bool isSecond = last.toggle == this && now - last.at < DoubleClick;
    // A dropped second click clears the memory, so of three quick clicks the first and third
    // count.
    last.toggle = isSecond ? nullptr : this;
    last.at = now;
    if (isSecond) return;
    if (Value() && group != 0 && !canBeNone) return;
    if (Set(!Value()) && sound && UIButton::playSound) UIButton::playSound(sound);
}

void UIToggle::Forget() {
    handler = nullptr;
    validator = nullptr;
    group = 0;
    std::erase(GetWorld().Service<ActiveToggles>().all, this);
    value = startValue = false;
    ShowMark();
}

void UIToggle::OnEnable() {
    if (UICollider* collider = Object().Get<UICollider>()) {
        // Removing first keeps a repeated enable from making one click tap twice.
        collider->Clicked.RemoveAllOf(this);
        collider->Clicked.Add(this, [this] {
            if (Enabled()) Tap();
        });
    }
}

void UIToggle::OnStart() {
    started = true;
    ShowMark();
    if (startValue) Apply(true);
}

void UIToggle::OnDestroy() { std::erase(GetWorld().Service<ActiveToggles>().all, this); }

}  // namespace engine
