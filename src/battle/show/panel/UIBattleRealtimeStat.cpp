#include "account/hero/ActorDescTool.h"
#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"

namespace game {

/// One hero's share, in a line.
class UIBattleRealtimeStatListElem : public Component {
    COMPONENT(UIBattleRealtimeStatListElem, Component)
public:
    void Show(int32_t race, int32_t damage, int32_t total) {
        if (shownRace != race && labelName) labelName->SetText(ActorDescTool::GetActorName(race));
        if (shownDamage != damage && labelValue) labelValue->SetText(Format("{0:N0}", damage));
        shownRace = race;
        shownDamage = damage;
        if (gauge) gauge->Set(total > 0 ? float(damage) / float(total) : 0);
    }

private:
    Ref<UILabel> labelName, labelValue;
    Ref<UIProgressBar> gauge;
    int32_t shownRace = -1, shownDamage = -1;
};
MEMBERS(UIBattleRealtimeStatListElem, labelName, labelValue, gauge)

/// Who has struck how much until now, for players who want to see it.
class UIBattleRealtimeStat : public UIBattleSubUi {
    COMPONENT(UIBattleRealtimeStat, UIBattleSubUi)
protected:
    void OnUpdate() override {
        constexpr float Often = 0.5f;
        if ((wait -= GetWorld().Clock().delta) > 0 || !BattleStatManager::HasInstance()) return;
        wait = Often;
        const auto stats = BattleStatManager::Instance().CollectBattleStats(Session::Instance().Team()._id);
        int32_t total = 0;
        for (const auto& stat : stats) total += stat->damageDealt;
        for (size_t i = 0; i < statList.size(); ++i) {
            statList[i]->Object().SetActive(i < stats.size());
            if (i < stats.size()) statList[i]->Show(stats[i]->race, stats[i]->damageDealt, total);
        }
    }

private:
    List<Ref<UIBattleRealtimeStatListElem>> statList;
    float wait = 0;
};
MEMBERS(UIBattleRealtimeStat, statList)

}  // namespace game
