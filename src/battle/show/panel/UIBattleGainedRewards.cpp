/*
 * Keeps running totals of gold and chests, fed by the stage's drop manager. Init subscribes to its
 * GetEvent; Add then raises a total, writes it, activates its root and attaches an effect, which
 * OnUpdate takes off when its time is over. The two meet in shinesUntil: above zero, an effect is
 * still to be taken off.
 */
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageDropManager.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "showcase/UIEffectUtil.h"
#include "ui/OptionalParts.h"

namespace game {

/// What the player's heroes have picked up: gold, and chests. Each shines when there is more of it.
class UIBattleGainedRewards : public UIBattleSubUi {
    COMPONENT(UIBattleGainedRewards, UIBattleSubUi)
public:
    void Init(const BattleSubUi&) override {
        Stage* stage = Stage::Instance();
        StageDropManager* drops = stage ? stage->Object().Get<StageDropManager>() : nullptr;
        // A repeated call with the same manager keeps the totals and doesn't subscribe again; a
        // different manager starts both from zero.
        if (!drops || drops == dropManager) return;
        dropManager = drops;
        gold.amount = chests.amount = 0;
        drops->GetEvent.Add(this, [this](StageDropType type, int32_t amount, StageObject&) {
            if (type == StageDropType::Coin) Add(gold, amount, rootGold, labelGoldAmount);
            // Counts one chest for each event, whatever amount it carries.
            if (type == StageDropType::Chest) Add(chests, 1, rootChests, labelChestCount);
        });
        for (const auto& root : {rootGold, rootChests}) Show(root, false);
    }

protected:
    void OnUpdate() override {
        const double now = GetWorld().Clock().time;
        const auto rest = [now](Gain& gain, const Ref<GameObject>& root) {
            if (gain.shinesUntil <= 0 || now < gain.shinesUntil || !root) return;
            gain.shinesUntil = 0;
            UIEffectUtil::DisableUIEffectTexture(*root, "Gained");
        };
        rest(gold, rootGold);
        rest(chests, rootChests);
    }

private:
    struct Gain {
        int32_t amount = 0;
        double shinesUntil = 0;
    };
    void Add(Gain& gain, int32_t amount, const Ref<GameObject>& root, const Ref<UILabel>& label) {
        constexpr double Shines = 0.5;
        gain.amount += amount;
        Write(label, Format("{0:N0}", gain.amount));
        if (!root) return;
        root->SetActive(true);
        const double now = GetWorld().Clock().time;
        // Pickups during the shine raise the number but don't prolong the effect: gains at 10.0
        // and 10.3 seconds shine once, until 10.5.
        if (now < gain.shinesUntil) return;
        gain.shinesUntil = now + Shines;
        UIEffectUtil::AttachUIEffectTexture("Effect/Ui/Gained", *root, "Gained");
    }

    Ref<GameObject> rootGold, rootChests;
    Ref<UILabel> labelGoldAmount, labelChestCount;
    Ref<StageDropManager> dropManager;
    Gain gold, chests;
};
MEMBERS(UIBattleGainedRewards, rootGold, rootChests, labelGoldAmount, labelChestCount)

}  // namespace game
