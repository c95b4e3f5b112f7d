#pragma once

#include "screens/menu/UIQuickMenu.h"
#include "screens/menu/UIQuickWays.h"

namespace engine {
class UIGrid;
}

namespace game {

/// Entries of the quick menu's groups. The numbers stand in templates.
enum class QuickSubType : int32_t {
    Growth = 1,
    NotUsed,
    Equip,
    Bag,
    Collection,
    Achievement,
    Attendance,
    Friend,
    Guild,
    NormalMission,
    AdventMission,
    FlagPvpNormal,
    _NotUsed_FlagPvpGrand,
    Plaza,
    RaidOffice,
    Raid,
    Shop,
    Package,
    SpecialShop,
    _NotUsed1,
    PetCollection,
    ElStoneCollection,
    EquipCollection,
    ManorDefense,
    Tournament,
    WorldBoss,
    RuneCollection,
    EventMission,
    SurvivalPvp,
    GuildMgr,
    GuildSquareMgr,
    GuildRanking,
    Deprecated_GuildMemberRanking,
    GuildRankReward,
    GuildMemberWeeklyAchievement,
    GuildAchievement,
    GuildWar,
    GuildWarMgr,
    GuildWarFortress,
    EquipForge,
    RuneForge,
    ElStoneForge,
    PetForge,
    ActorScout = 50,
    SpecialQuest,
    AlchemyAndCook,
    Expedition,
    _NotUsed3 = 60,
    _NotUsed4 = 70,
    StoryQuest = 80,
    Adventure = 90,
    Camp,
    UnifiedEvent = 100,
    AdmobShop = 110,
    Gotcha = 120,
};
const EnumType* EnumNames(const QuickSubType*);
/// Of UIQuickWays, that an entry's button calls.
std::string MethodOf(QuickSubType type);

/// The column beside an open group of the quick menu: the group decides which entries stand in it, and in what order.
class UIQuickSubMenu : public UIQuickWays {
    COMPONENT(UIQuickSubMenu, UIQuickWays)
public:
    struct MenuConfig {
        QuickSubType type{};
        UIQuickMenu::DepthMenuType group{};  // in place of a type: stands below that group's own entries
        Ref<UIWidget> fadeIn;                // the whole entry
        static const RecordType Type;
    };

    static UIQuickSubMenu* Instance();
    static void Preload();
    static void Show(bool force, UIQuickMenu::DepthMenuType group, const List<QuickSubType>& types);
    static void Hide(bool force);
    static void ShowCommercialLawButton();
    bool Visible() const { return _visible; }

protected:
    void OnDestroy() override;

private:
    void ResetMenuConfigs();
    void ShowInternal(bool force, UIQuickMenu::DepthMenuType group, const List<QuickSubType>& types);
    void HideInternal(bool force);

    Ref<UIGrid> grid;
    float fadeInInterval = 0.1f, fadeInTime = 0.5f, fadeOutTime = 0.1f;
    List<Ptr<MenuConfig>> menuConfigs;
    List<Ptr<UIQuickMenu::UnlockConfig>> unlockConfigs;
    Ptr<UISwitcherByString> switcherCurView;
    Ref<GameObject> stateCrystalShopEvent, statePacakageShopEvent, stateShopEvent, stateCommercialLaw;

    List<Ptr<MenuConfig>> _visibleMenuConfigs;
    bool _visible = false;
};

}  // namespace game
