/*
 * Turns a generator into the texts that tell a player what may be won, without drawing anything.
 * Names and descriptions come from the item or gacha tools when the payload fits the type, while
 * the range and the constraint are read from the record's own numbers.
 */
#include "account/economy/RewardGenDescTool.h"

#include "account/economy/GotchaDescTool.h"
#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "data/RewardRecords.h"
#include "text/GameResourceDescTool.h"

namespace game {

String RewardGenDescTool::BuildName(const RewardGenData& reward) {
    const GameResourceType type = GameResourceType(reward.type);
    if (type == GameResourceType::Item && reward.item) return ItemDescTool::GetItemName(reward.item->itemType);
    if (type == GameResourceType::Gotcha && reward.gotcha) return GotchaDescTool::BuildName(GotchaID(reward.gotcha->gotchaId));
    // Also catches an Item or Gotcha generator whose payload is missing: it gets the plain name of
    // its type.
    return GameResourceDescTool::BuildName(type);
}

String RewardGenDescTool::BuildDesc(const RewardGenData& reward) {
    const GameResourceType type = GameResourceType(reward.type);
    if (type == GameResourceType::Item && reward.item) return ItemDescTool::BuildItemDesc(reward.item->itemType);
    if (type == GameResourceType::Gotcha && reward.gotcha) return GotchaDescTool::BuildDesc(GotchaID(reward.gotcha->gotchaId));
    return Empty;
}

String RewardGenDescTool::BuildRange(const RewardGenData& reward) {
    const int32_t least = reward.item ? reward.item->numMin : reward.point ? reward.point->min : 0;
    const int32_t most = reward.item ? reward.item->numMax : reward.point ? reward.point->max : 0;
    const auto amount = [](int32_t count) { return GameResourceDescTool::Point(count, GameResourceDescOption::Locale); };
    // An item from 3 to 3 gives an empty text. With neither payload both ends are 0, which is
    // empty as well.
    return least == most ? String(Empty) : Localizer::LTFormat("ui.range", amount(least), amount(most));
}

String RewardGenDescTool::BuildConstraintDesc(const RewardGenData& reward) {
    // Null means there is no constraint record; a record with race 0 gives an empty text instead.
    if (!reward.constraint) return nullptr;
    const int32_t race = reward.constraint->reqRaceType;
    return race == 0 ? String(Empty) : Format(Localizer::LT("code.rewardgendesctool.1"), ActorDescTool::GetActorName(race));
}

}  // namespace game
