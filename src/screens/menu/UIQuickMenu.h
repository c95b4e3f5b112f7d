#pragma once

#include "core/Game.h"
#include "core/ViewParam.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"
#include "ui/UISwitcher.h"
#include "ui/ViewType.h"

namespace engine {
class UIPanel;
class UIWidget;
}  // namespace engine

namespace game {

enum class QuickSubType : int32_t;
class UIUnlockInfo;

/// The menu over the whole screen that leads from a base screen to everything else. Its groups open the sub-menu beside them.
///
/// The base screen's parameter remembers whether the menu was open, and with which group: who comes back finds it as he left it.
class UIQuickMenu : public Component {
    COMPONENT(UIQuickMenu, Component)
public:
    enum class QuickMenuType : int32_t { None, Normal, GuildSquare = 3 };
    enum class DepthMenuType : int32_t {
        Hero = 1,
        Event,
        Community,
        Challenge,
        Pvp,
        Raid,
        Shop,
        GuildMgr,
        GuildRanking,
        GuildRaid,
        GuildAchievement,
        Forge,
        Inn,
        Move,
        GuildWar_Guild,
        GuildWar_Normal,
        Collection,
        Chess,
    };
    enum class ConditionViewType : int32_t { None, CampView, AdventureView, PlazaView, ManorLayoutView, GuildSquareView };

    struct UnlockConfig {
        int32_t unlockId = 0;
        Ref<UIUnlockInfo> unlockInfo;
        static const RecordType Type;
    };
    /// The panel of one group, which stands before the dimmed others while it is open.
    struct DepthMenuConfig {
        DepthMenuType type{};
        Ref<UIPanel> panel;
        Ref<GameObject> effectRoot;  // shown while the group is open
        static const RecordType Type;
    };
    struct ConditionMenuConfig {
        ConditionViewType type{};
        Ptr<UISwitcherByBool> switcherByCondition;  // true on that base screen
        static const RecordType Type;
    };
    struct FadeInSequenceConfig {
        QuickMenuType type{};
        List<Ref<UIWidget>> fadeInSequence;
        static const RecordType Type;
    };

    static UIQuickMenu* Instance();
    static void Preload();
    static void Show(QuickMenuType type, bool force);
    /// By a button of its own, which never showed the menu: from there one step leads back past it.
    static void ShowGroup(const String& group);
    static void Hide(bool force);
    static void HideQuickSubMenu(bool force);
    /// One step back: the open group first, then the menu. False when neither was open.
    static bool GoBack();

    static void ResetAutoOpenFlag();
    static void ResetSubMenuAutoOpenFlag();
    static void SetAutoOpenFlag(QuickMenuType type);
    static void SetAutoOpenFlag(const String& group, bool value);

    /// To a base screen, with the camp always beneath.
    static void LoadBaseView(ViewType type, Ptr<ViewParam> param);

    /// Why none of a group's entries leads anywhere. Null: one does.
    static String WhyClosed(DepthMenuType group);

    bool Visible() const { return _visible; }
    QuickMenuType Type() const { return _type; }

    // ---- the groups ----
    void ClickHero() { Open("clickHero"); }
    void ClickEvent() { Open("clickEvent"); }
    void ClickCommunity() { Open("clickCommunity"); }
    void ClickChallenge() { Open("clickChallenge"); }
    void ClickPvp() { Open("clickPvp"); }
    void ClickRaid() { Open("clickRaid"); }
    void ClickShop() { Open("clickShop"); }
    void ClickForge() { Open("clickForge"); }
    void ClickCollection() { Open("clickCollection"); }
    void ClickInn() { Open("clickInn"); }
    void ClickGuildRanking() { Open("clickGuildRanking"); }
    void ClickGuildMgr() { Open("clickGuildMgr"); }
    void ClickGuildRaid() { Open("clickGuildRaid"); }
    void ClickGuildAchievement() { Open("clickGuildAchievement"); }
    void ClickGuildWarNormal() { Open("clickGuildWar_normal"); }
    void ClickGuildWarGuild() { Open("clickGuildWar_guild"); }
    void ClickMove() { Open(Empty); }

    // ---- what opens at once ----
    void ClickChess();
    void ClickMail();
    void ClickPackage();
    void ClickSeasonPass();
    void ClickGuildInfo();
    void ClickGuildShop();
    void ClickGuildMail();
    void Close();  // a touch beside the groups

protected:
    void OnDestroy() override;

private:
    void Open(const String& group, bool force = false);
    void ShowInternal(bool force, QuickMenuType type);
    void HideInternal(bool force);
    void StartHighlightAnim(bool force, const DepthMenuConfig* config);
    void RevertHighlightAnim(bool force);
    const DepthMenuConfig* GetDepthMenuConfig(DepthMenuType type) const;
    const List<Ref<UIWidget>>& GetFadeInSequenceByQuickMenuType(QuickMenuType type) const;
    void LeaveGroup();

    float fadeInInterval = 0.1f, fadeInTime = 0.5f, fadeOutTime = 0.1f;
    List<Ptr<FadeInSequenceConfig>> fadeInSequenceByQuickMenuType;
    List<Ptr<UnlockConfig>> unlockConfigs;
    List<Ptr<DepthMenuConfig>> depthMunuConfigs;
    List<Ptr<ConditionMenuConfig>> conditionMenuConfigs;
    Ptr<UISwitcherByString> switcherQuickMenuType;
    float backgroundFadeInTime = 0.2f;
    Ref<UIPanel> panelBackground;

    bool _visible = false;
    QuickMenuType _type = QuickMenuType::None;
};
const EnumType* EnumNames(const UIQuickMenu::QuickMenuType*);
const EnumType* EnumNames(const UIQuickMenu::DepthMenuType*);
const EnumType* EnumNames(const UIQuickMenu::ConditionViewType*);

}  // namespace game
