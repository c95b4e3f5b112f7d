#pragma once

#include "core/Game.h"
#include "core/Singleton.h"
#include "engine/object/Component.h"
#include "ui/ViewType.h"

namespace engine {
class UILabel;
class UIPanel;
}  // namespace engine

namespace game {

class UIMoney;
class UISlide;
class ViewBase;
class ViewContext;

/// The strip above every menu screen: who the player is or how the screen is called, the way back, and the money.
///
/// Each view has one of its layouts. The title follows the view and its sub-screens.
class UITopBar : public Component {
    COMPONENT(UITopBar, Component)
public:
    enum class ContextType : int32_t { None, Portrait, Backable, GuildPortrait };  // as Bar

    /// One layout. Only the current one's target is active.
    struct Context {
        ContextType contextType = ContextType::None;
        Ref<GameObject> target;
        Ref<UILabel> labelName, labelBattlePower;
        List<game::ViewType> types;  // views that have it though they say otherwise
        static const RecordType Type;
    };
    struct ViewBackFadeDurationPair {
        game::ViewType viewType = game::ViewType::NoView;
        float fadeDuration = 0;
        static const RecordType Type;
    };

    static bool IsNotUseTopBar(game::ViewType type);
    static String GetTitleName(game::ViewType type);

    bool SlideIn() const;
    void BackToPrev();
    void MoveToTeamView();
    /// What the title follows has changed, and the screen is the same.
    void RefreshCurrent();
    Func<void()> onViewLoadCallback;  // before the team's view is opened from here

    // ---- for the manager ----
    void ShowInternal(bool force);
    void HideInternal(bool force);
    void SetAlphaInternal(float alpha);
    void SetOverrideContextTypeInternal(ContextType type);

protected:
    void OnCreate() override;

private:
    void InvalidateContext(game::ViewType type);
    void RefreshUI(game::ViewType type);
    int32_t BattlePower();

    Ptr<Context> defaultContext;
    List<Ptr<Context>> contexts;
    List<Ptr<ViewBackFadeDurationPair>> viewBackFadeDurations;

    struct PanelInfo {
        Ref<UIPanel> panel;
        float alpha;
    };
    List<Ref<UIMoney>> _moneyUis;
    Ref<UISlide> _slide;
    Ptr<Context> _curContext;
    List<PanelInfo> _panels;
    ContextType _overrideContextType = ContextType::None;
    int32_t _cachedBattlePower = 0;  // of the view that is open; 0: not worked out yet
};
const EnumType* EnumNames(const UITopBar::ContextType*);

/// Has the one top bar: makes it when the first view needs it, and hides it for as long as anybody asks for the whole screen.
class UITopBarManager : public Component, public Singleton<UITopBarManager> {
    COMPONENT(UITopBarManager, Component)
public:
    static constexpr const char* ObjectName = "~UITopBarManager";

    void Init();
    void Preload() {}
    void SetAlpha(float alpha);
    /// Counted: the bar comes back with the last unlock. `force`: at once.
    void Lock(bool force = false);
    void Unlock(bool force = false);
    /// None lifts the force. Kept while the bar is locked away.
    void SetOverrideContextType(UITopBar::ContextType type);
    UITopBar* TopBar() const { return _topBar.Get(); }

protected:
    void OnCreate() override;

private:
    Ref<UITopBar> _topBar;
    int32_t _lock = 0;
    UITopBar::ContextType forced = UITopBar::ContextType::None;
};

/// Shows the purses that count on a screen, in a row that ends at the right.
class UITopbarMoneySwitcherByViewType : public Component {
    COMPONENT(UITopbarMoneySwitcherByViewType, Component)
public:
    struct ConfigValue {
        game::ViewType viewType = game::ViewType::NoView;
        String contextName = Empty;  // empty: every sub-screen
        static const RecordType Type;
    };
    struct Config {
        List<Ptr<ConfigValue>> values;
        List<Ref<GameObject>> targets;  // from left to right
        static const RecordType Type;
    };

protected:
    void OnEnable() override;

private:
    void Switch(game::ViewType type, const String& contextName);
    void Follow(ViewBase& view);

    Ptr<Config> defaultConfig;
    List<Ptr<Config>> customConfigs;
    List<Ref<GameObject>> allTargets;
    float _spacing = 10, _anchorX = 175;
    bool hooked = false;
};

}  // namespace game
