/*
 * Turns a row of objects into tabs, each with a key of type T, by way of the toggles that sit on
 * them. Init gives the toggles one shared group, a validator and a handler. After that a touch and
 * a call to Select take the same path: the toggle's handler repaints the row, stores the chosen
 * key, and then tells the subclass and the listeners. Source only reads that stored key. With
 * initOnStart off, the screen has to call Init itself.
 */
#pragma once

#include "core/VantorHelper.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIToggle.h"
#include "engine/ui/UIWidget.h"
#include "ui/UISource.h"

namespace game {

/// One tab: its key, what is touched, what it shows, and how it looks chosen, not chosen and locked.
template <class T>
struct UITabConfig {
    T type{};
    Ref<GameObject> gameObject, effectRoot, context, stateOn, stateOff, stateLocked;
    bool isLocked = false;
    static const RecordType Type;
};
RECORD_TEMPLATE((class T), UITabConfig, (T), nullptr, type, gameObject, effectRoot, context, stateOn, stateOff, stateLocked, isLocked)

int NextTabGroup();
inline constexpr int32_t SoundOfTabs = 111;  // UISoundType::ClickOpenTab

/// A row of tabs of which exactly one is chosen. As a source it stands for the chosen key.
template <class T>
class UITab : public UISource<T> {
    COMPONENT(UITab, UISource<T>)
public:
    using UISource<T>::SetSourceOnly;

    /// Wires every tab and chooses the first one shown; again after a screen has changed `isLocked`.
    void Init(const T& initialType) {
        // One number for the whole row. A second Init moves all its tabs to a new group together,
        // so none stays behind in the old one.
        const int group = NextTabGroup();
        Ptr<UITabConfig<T>> first;
        for (const auto& config : tabConfigs) {
            if (!config || !config->gameObject) continue;
            UIToggle& toggle = config->gameObject->template GetOrAdd<UIToggle>();
            toggle.Forget();
            toggle.canBeNone = false;
            toggle.group = group;
            toggle.sound = SoundOfTabs;
            // Turning off is let through, as the checks concern only the tab that is to be chosen.
            // isLocked is read at the moment of the touch, so a change counts without another
            // Init, though the looks do not follow until the row is painted again. A locked tab
            // raises LockedEvent and never gets to IsSelectable.
            toggle.validator = [this, config](bool on) {
                if (!on) return true;
                if (!config->isLocked) return IsSelectable(config->type);
                LockedEvent(config->type);
                return false;
            };
            toggle.handler = [this] { _OnToggleInternal(); };
            // There is no break: of several tabs with this key the last one is taken, and if none
            // has it, nothing is turned on below.
            if (config->type == initialType) first = config;
        }
        for (const auto& config : tabConfigs) {
            if (!config) continue;
            ShowState(*config, false);
            GameObject* badge = config->gameObject ? config->gameObject->Find("Notifier") : nullptr;
            if (badge) badge->SetActive(!config->isLocked);  // nobody can see to what waits there
        }
        // Toggles that were added just above get their start before one of them is set.
        this->GetWorld().StartPending();
        if (first) first->gameObject->template Get<UIToggle>()->Set(true);
    }
    void Select(const Func<bool(const T&)>& wanted) {
        for (const auto& config : tabConfigs)
            if (config && config->gameObject && wanted(config->type))
                if (UIToggle* toggle = config->gameObject->template Get<UIToggle>()) toggle->Set(true);
    }
    UITabConfig<T>* GetTabConfigBySource(const T& source) const {
        for (const auto& config : tabConfigs)
            if (config && config->type == source) return config.get();
        return nullptr;
    }
    UISource<T>& SetSourceOnly(const T& source, const Ptr<UIParam>&) override {
        // Does not write _selectedTab itself. That is left to the toggle's handler, so Source
        // keeps its old key when no tab has the wanted one.
        Select([&](const T& key) { return key == source; });
        return *this;
    }
    T Source() const override { return _selectedTab; }

    Func<bool(const T&)> validator;
    Event<T> SelectedEvent, LockedEvent;

protected:
    virtual bool IsSelectable(const T& source) { return !validator || validator(source); }
    virtual void OnSelected(const T&) {}
    void OnStart() override {
        if (initOnStart) Init(initialTabOnStart);
    }

    List<Ptr<UITabConfig<T>>> tabConfigs;
    bool initOnStart = true;
    T initialTabOnStart{};
    AssetRef<const Template> selectedTabEffect;

private:
    // A chosen tab shows context and stateOn, whatever isLocked says. One not chosen shows
    // stateOff at full strength when it is open, stateLocked alone when it is locked, and stateOff
    // at 0.4 when it is locked but has no stateLocked.
    static void ShowState(const UITabConfig<T>& tab, bool chosen) {
        const auto show = [](const Ref<GameObject>& object, bool on) {
            if (object) object->SetActive(on);
        };
        show(tab.context, chosen);
        show(tab.stateOn, chosen);
        show(tab.stateLocked, !chosen && tab.isLocked);
        // One that has no look of its own for it is seen all the same, only fainter.
        const bool isFaint = tab.isLocked && !tab.stateLocked;
        show(tab.stateOff, !chosen && (!tab.isLocked || isFaint));
        UIWidget* off = tab.stateOff ? tab.stateOff->template Get<UIWidget>() : nullptr;
        // Alpha goes back to 1 too, so a faint tab recovers once it is unlocked. Where stateLocked
        // exists, the template's own alpha stays.
        if (off && !tab.stateLocked) off->SetAlpha(isFaint ? 0.4f : 1);
    }
    void _OnToggleInternal() {
        const UIToggle* toggle = UIToggle::Current();
        if (!toggle || !toggle->Value()) return;
        Ptr<UITabConfig<T>> chosen;
        for (const auto& config : tabConfigs) {
            if (!config) continue;
            // The whole row is painted as not chosen before the chosen tab is painted, so a
            // context that two tabs share ends up shown.
            ShowState(*config, false);
            if (config->gameObject == &toggle->Object()) chosen = config;
        }
        if (chosen) {
            ShowState(*chosen, true);
            MoveEffect(*chosen);
        }
        // Stored before anybody is told, so a listener that asks Source gets the new key.
        _selectedTab = chosen ? chosen->type : T();
        OnSelected(_selectedTab);
        SelectedEvent(_selectedTab);
    }
    void MoveEffect(const UITabConfig<T>& tab) {
        GameObject& place = tab.effectRoot ? *tab.effectRoot : *tab.gameObject;
        // Made at the first choice that needs it, then only moved from tab to tab.
        if (!effect && selectedTabEffect) effect = &selectedTabEffect->Instantiate(this->GetWorld(), &place);
        if (!effect) return;
        effect->SetParent(&place, true);
        VantorHelper::SetLayer(*effect, place.Layer());
    }

    T _selectedTab{};
    Ref<GameObject> effect;
};
TEMPLATE_MEMBERS((class T), UITab, (T), tabConfigs, initOnStart, initialTabOnStart, selectedTabEffect, SelectedEvent, LockedEvent)

class UITabInt : public UITab<int32_t> {
    COMPONENT(UITabInt, UITab<int32_t>)
};
class UITabString : public UITab<String> {
    COMPONENT(UITabString, UITab<String>)
};

}  // namespace game
