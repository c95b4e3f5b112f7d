#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/BattleStatUtil.h"
#include "battle/rules/stage/GameMode.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "battle/show/screen/VirtualJoyStick.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/WideScreenAlignedObject.h"

namespace game {

enum class RealtimeStatType : int32_t { Attack, Defense, Heal };
RECORD_ENUM(RealtimeStatType, Attack, Defense, Heal)

/// As everywhere in battles' records; of these together one hero has his share.
static float TotalOf(const BattleStat& stat, RealtimeStatType type) {
    using enum BattleStatValueType;
    constexpr BattleStatValueType values[] = {DamageDealt, DamageTaken, Heal};
    return BattleStatUtil::GetBattleStatValue(stat, values[size_t(type)]);
}
/// His own line also counts as struck what he has drawn from falling foes.
static float ValueOf(const BattleStat& stat, RealtimeStatType type) {
    return TotalOf(stat, type) + (type == RealtimeStatType::Attack ? stat.exploitedHp : 0);
}

/// One hero's share, in a line.
class UIBattleRealtimeStatListElem : public Component {
    COMPONENT(UIBattleRealtimeStatListElem, Component)
public:
    void Show(int32_t race, RealtimeStatType type, int64_t value, int64_t total) {
        constexpr Color Colors[] = {{0.86f, 0.33f, 0.25f, 1}, {0.35f, 0.52f, 0.84f, 1}, {0.42f, 0.68f, 0.32f, 1}};
        if (shownRace != race && labelName) labelName->SetText(ActorDescTool::GetActorName(race));
        if (shownValue != value && labelValue) labelValue->SetText(Format("{0:N0}", value));
        shownRace = race;
        shownValue = value;
        if (!gauge) return;
        gauge->Set(total > 0 ? std::min(float(value) / float(total), 1.0f) : 0);
        if (UISprite* front = gauge->Front()) front->SetColor(Colors[size_t(type)]);
    }

private:
    Ref<UILabel> labelName, labelValue;
    Ref<UIProgressBar> gauge;
    int32_t shownRace = -1;
    int64_t shownValue = -1;
};
MEMBERS(UIBattleRealtimeStatListElem, labelName, labelValue, gauge)

/// Who has struck, stood or healed how much until now, for players who want to see it.
class UIBattleRealtimeStat : public UIBattleSubUi {
    COMPONENT(UIBattleRealtimeStat, UIBattleSubUi)
public:
    void OnChangeTab(const String& type) {
        int32_t chosen = 0;
        if (EnumNames(static_cast<RealtimeStatType*>(nullptr))->Parse(type.View(), chosen)) _curType = RealtimeStatType(chosen);
        wait = 0;
    }

protected:
    void OnStart() override {
        if (statTab) statTab->Init("Attack");
        home = Object().LocalPosition();
    }
    void OnUpdate() override {
        KeepPlace();
        constexpr float Often = 0.5f;
        if ((wait -= GetWorld().Clock().delta) > 0 || !BattleStatManager::HasInstance()) return;
        wait = Often;
        const bool isOwn = GameOptionManager::Instance().RealtimeBattleStatMode() == RealtimeBattleStatModeType::MyHero;
        const String& own = Team()._id;
        auto stats = BattleStatUtil::GetTold(Stage::CurrentMode().Type);
        if (isOwn)  // also those whom a mind leads: in live battles they are companies of their own
            std::erase_if(stats, [&own](const auto& stat) { return stat->teamId != own && !Team().FindActor(stat->actorId); });
        std::erase_if(stats, [](const auto& stat) { return stat->towerType != 0; });  // there is room for heroes
        const auto mine = std::ranges::find(stats, own, [](const auto& stat) { return stat->teamId; });
        if (mine != stats.end()) std::erase_if(stats, [side = (*mine)->teamFlag](const auto& stat) { return stat->teamFlag != side; });
        float total = 0;
        for (const auto& stat : stats) total += TotalOf(*stat, _curType);
        KeepThoseWhoFight(stats);
        KeepRoom(stats);
        lines = stats.size();
        for (size_t i = 0; i < statList.size(); ++i) {
            statList[i]->Object().SetActive(i < stats.size());
            if (i < stats.size()) statList[i]->Show(stats[i]->race, _curType, int64_t(ValueOf(*stats[i], _curType)), int64_t(total));
        }
    }

private:
    /// Below the faces, and beside them where there are too many for that, or where it would reach the stick. In a rest more is told of
    /// each hero, and it stands over its button.
    void KeepPlace() {
        constexpr float BesideStick = 242, AtTheRight = 1010, Lowest = -156;  // with all its lines
        constexpr size_t AboveStick = 3;                                      // lines
        const UIBattleHeroList* heroes = BattleView::Instance() ? BattleView::Instance()->Heroes() : nullptr;
        const UICamera* screen = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
        Vec3 way{0, heroes ? -heroes->Overhang() : 0, 0};
        if (PlayerController::HasInstance() && PlayerController::Instance().ControlState() == ControlState::Paused)
            way = {AtTheRight + (screen ? WideScreenAlignedObject::ExtraWidth(WideScreenAlignedObject::Side::LeftSafe, screen->Size()) : 0),
                   0, 0};
        else if (way.y < Lowest || (lines > AboveStick && VirtualJoyStick::GetJoyStick(VirtualJoyStick::JoyStickType::Move)))
            way = {BesideStick, std::max(way.y, Lowest), 0};
        Object().SetLocalPosition(home + way);
    }

    /// Behind shut doors and at forts others take the place of whoever has fallen: they take his line, too.
    static void KeepThoseWhoFight(List<Ptr<BattleStat>>& stats) {
        const GameModeType mode = Stage::CurrentMode().Type;
        const ActorGroup* group = Stage::PlayerGroup();
        if (!group || (mode != GameModeType::SurvivalPvp && mode != GameModeType::GuildWarOffense)) return;
        std::erase_if(stats, [&](const auto& stat) {
            return std::ranges::none_of(group->Actors(), [&](const auto& hero) {
                return hero && hero->Parameter().ActorId() == stat->actorId && (mode != GameModeType::SurvivalPvp || !hero->IsDead());
            });
        });
    }

    /// When more have fought than there are lines, those come first whom the player has in the fight now.
    void KeepRoom(List<Ptr<BattleStat>>& stats) const {
        const ActorGroup* group = stats.size() > statList.size() ? Stage::PlayerGroup() : nullptr;
        if (!group) return;
        std::ranges::stable_partition(stats, [group](const auto& stat) {
            return std::ranges::any_of(group->Actors(),
                                       [&](const auto& hero) { return hero && hero->Parameter().ActorId() == stat->actorId; });
        });
    }

    Ref<UITabString> statTab;
    List<Ref<UIBattleRealtimeStatListElem>> statList;
    RealtimeStatType _curType = RealtimeStatType::Attack;
    float wait = 0;
    Vec3 home;
    size_t lines = 0;
};
MEMBERS(UIBattleRealtimeStat, statTab, statList)
METHODS(UIBattleRealtimeStat, OnChangeTab)

/// A button that asks for the table, first with everybody in it, and sends it away again.
class UIBattleRealTimeStatToggle : public Component {
    COMPONENT(UIBattleRealTimeStatToggle, Component)
public:
    void ToggleRealtimeStatMode() {
        using enum RealtimeBattleStatModeType;
        GameOptionManager& options = GameOptionManager::Instance();
        const auto mode = options.RealtimeBattleStatMode();
        options.SetRealtimeBattleStatMode(mode == None ? AllHero : mode == AllHero ? MyHero : None);
    }
    void Refresh() {
        const auto mode = GameOptionManager::Instance().RealtimeBattleStatMode();
        if (const char* name = EnumTypeOf<RealtimeBattleStatModeType>()->NameOf(int32_t(mode)); name && switcherByRealtimeStatMode)
            switcherByRealtimeStatMode->Switch(name);
    }

protected:
    void OnStart() override {
        GameOptionManager::Instance().RealtimeBattleStatModeChanged.Add(this, [this](RealtimeBattleStatModeType) { Refresh(); });
        Refresh();
    }

private:
    Ptr<UISwitcherByString> switcherByRealtimeStatMode;
};
MEMBERS(UIBattleRealTimeStatToggle, switcherByRealtimeStatMode)
MAY_LACK(UIBattleRealTimeStatToggle, switcherByRealtimeStatMode)
METHODS(UIBattleRealTimeStatToggle, ToggleRealtimeStatMode)

}  // namespace game
