/*
 * Fills four text columns with one row for each hero of the player's group, about once a second
 * while the numbers are open. Toggle switches their root on and off; OnUpdate looks up each hero's
 * record in BattleStatManager and writes names, damage dealt, damage taken and healing to a label
 * each.
 */
#include "account/hero/ActorDescTool.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "data/HeroRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"

namespace game {

/// For developers: what each hero has dealt, taken and healed, in exact numbers.
class UIBattleDevStat : public UIBattleSubUi {
    COMPONENT(UIBattleDevStat, UIBattleSubUi)
public:
    void Toggle() {
        if (rootNumbers) rootNumbers->SetActive(!rootNumbers->ActiveSelf());
    }

protected:
    void OnUpdate() override {
        // The wait runs down only while the numbers are open, since the tests before it end the
        // condition early. It starts at 0, so the first opening fills them at once.
        if (!rootNumbers || !rootNumbers->ActiveSelf() || (wait -= GetWorld().Clock().delta) > 0) return;
        wait = 1;
        std::string names, dealt, taken, healed;
        const ActorGroup* group = Stage::PlayerGroup();
        for (const auto& hero : group ? group->Actors() : std::vector<Ref<IActor>>()) {
            if (!hero) continue;
            const Ptr<BattleStat> stat = BattleStatManager::Instance().GetBattleStat(hero->Parameter().Schema()->_id.View());
            names += ActorDescTool::GetActorName(hero->Parameter().RaceType()) + "\n";
            // A hero without a record still gets a row of zeros, which keeps the rows level across
            // the four labels.
            dealt += Format("{0:N0}\n", stat ? stat->damageDealt : 0);
            taken += Format("{0:N0}\n", stat ? stat->damageTaken : 0);
            healed += Format("{0:N0}\n", stat ? stat->heal : 0);
        }
        const auto write = [](const Ref<UILabel>& label, const std::string& text) {
            if (label) label->SetPlainText(text);
        };
        write(labelName, names);
        write(labelAtk, dealt);
        write(labelDef, taken);
        write(labelHeal, healed);
    }

private:
    Ref<GameObject> rootNumbers;
    Ref<UILabel> labelName, labelAtk, labelDef, labelHeal;
    float wait = 0;
};
MEMBERS(UIBattleDevStat, rootNumbers, labelName, labelAtk, labelDef, labelHeal)
METHODS(UIBattleDevStat, Toggle)

}  // namespace game
