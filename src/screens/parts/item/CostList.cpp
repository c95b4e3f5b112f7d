/*
 * Shows what something takes: things in a row, points as a number on a label. ListCosts first
 * builds its own list, sorted and with equal stacks joined, and then lets each element turn its
 * record into what is owned beside what is needed. The label functions all lead to WriteCost,
 * which picks the colour, except where nothing has to be paid in gold. HasThings answers for the
 * things alone.
 */
#include "screens/parts/item/CostList.h"

#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "data/tables/ColorTable.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

void ListCosts(const Ref<UIGameResourceList>& list, const GameResources& costs) {
    if (!list) return;
    GameResources shown = Empty;
    // Two passes over the same costs: first cards and what the player chooses, then the rest, each
    // in the order given. Stone, gold, card becomes card, stone.
    for (const bool isFirst : {true, false})
        for (const auto& cost : costs) {
            const bool isCard = cost->item && ItemTypeUtil::IsActorCard(cost->item->type);
            const bool isChosenByPlayer = cost->tag == int32_t(GameResourceTag::CustomItemCost);
            if (cost->type == int32_t(GameResourceType::Gold) || isFirst != (isCard || isChosenByPlayer)) continue;
            // A rune may take the same twice: for what it is, and for whose it is.
            const auto same = FirstRecord(shown, [&](const GameResourceData& other) {
                // Joins only stackable things of one type and one tag: 3 and 5 of a stone become
                // one entry of 8. What the player chooses stays an entry of its own, even while
                // its place is empty.
                return !isChosenByPlayer && cost->item && other.item && other.tag == cost->tag && other.item->type == cost->item->type &&
                       ItemTypeUtil::IsStackable(cost->item->type);
            });
            if (same) same->item->count += cost->item->count;
            else shown.push_back(Clone(cost));
        }
    // Set before the list is renewed, so that the elements drawn then go through it.
    list->postProcessor = [](UIGameResourceListElem& elem) {
        GameResourceData& cost = *elem.Source();
        const bool isChosenByPlayer = cost.tag == int32_t(GameResourceTag::CustomItemCost);
        elem.SetTagActive("Choose", isChosenByPlayer && !cost.item);
        elem.SetTagActive("Chosen", isChosenByPlayer && cost.item);
        if (!cost.item || cost.op != int32_t(GameResourceOpType::Cost)) return;
        // The needed amount must be saved before the count is overwritten: for 5 needed and 12
        // owned, RequiredAmount becomes 5 and the count 12. A chosen piece keeps its own count.
        // Once op is changed below, a second pass over this record stops at the check above and
        // doesn't take the 12 for the need.
        elem.RequiredAmount = cost.item->count;
        if (!isChosenByPlayer) cost.item->count = Team().CountItemByItemType(cost.item->type);
        cost.op = int32_t(GameResourceOpType::Nothing);  // the panel would otherwise compare once more
    };
    list->SetSourceList(shown).Renew();
}

void FindCost(UIGameResourceListElem& elem) {
    if (elem.Source() && elem.Source()->item) UIGameResourceLocationInfoPopup::Show(elem.Source());
}

void WriteCost(const Ref<UILabel>& label, int32_t needed, int32_t owned) {
    if (!label) return;
    // Having exactly enough counts as enough: 300 of 300 is plain, 299 of 300 gets the colour code
    // in front.
    label->SetText(owned >= needed ? Format("{0:N0}", needed)
                                   : Format("[{0}]{1:N0}", ColorTable::GetColorHexRGB(ColorType::ItemNotEnoughQuantity), needed));
}
void WriteGoldCost(const Ref<UILabel>& label, int32_t gold) { WriteCost(label, gold, Team().gold); }
void WriteGoldCost(const Ref<UILabel>& label, const GameResources& costs, int32_t times) {
    // The sum for one time is multiplied before it is compared: 200 gold five times needs 1,000.
    WriteGoldCost(label, GameResourceDataUtil::GetTotalPointCost(costs, GameResourceType::Gold) * times);
}

void WriteGoldCostOrFree(const Ref<UILabel>& label, const GameResources& costs) {
    // Only gold decides this: a cost of things alone also reads as free.
    if (GameResourceDataUtil::GetTotalPointCost(costs, GameResourceType::Gold) > 0) WriteGoldCost(label, costs);
    else Write(label, Localizer::LT("ui.cost.free"));
}

bool HasThings(const GameResources& costs) {
    // True doesn't mean that the whole cost can be paid; the gold has to be checked separately.
    return GameResourceDataUtil::CanPayCosts(GameResourceDataUtil::GetItemCostsToGameResource(costs), Team(), Now());
}

}  // namespace game
