#pragma once

#include "engine/object/World.h"
#include "engine/record/Type.h"
#include "engine/ui/UIToggle.h"
#include "ui/UISwitcher.h"

namespace game {

/// What the options' pages do with every control: show what is kept, and keep what is changed.
struct OptionControls {
    static void Show(const Ref<UIToggle>& toggle, bool value) {
        if (toggle) toggle->Set(value);
    }
    /// Hears from now on; what was shown before is no choice of the player's.
    static void Follow(Component& page, const Ref<UIToggle>& toggle, Func<void()> changed) {
        page.GetWorld().StartPending();
        if (toggle) toggle->Changed.Add(&page, std::move(changed));
    }
    static bool IsOn(const Ref<UIToggle>& toggle) { return toggle && toggle->Value(); }
    template <class E>
    static void Show(const Ptr<UISwitcherByString>& switcher, E value) {
        const char* name = EnumTypeOf<E>()->NameOf(int32_t(value));
        if (switcher) switcher->Switch(name ? name : "");
    }
    /// Keeps the member of that name, and shows it.
    template <class E, class F>
    static void Choose(const Ptr<UISwitcherByString>& switcher, const String& name, F&& keep) {
        int32_t value = 0;
        if (EnumTypeOf<E>()->Parse(name.View(), value)) keep(E(value));
        if (switcher) switcher->Switch(name);
    }
};

}  // namespace game
