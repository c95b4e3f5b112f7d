/*
 * Decides whether an item is marked as new by comparing it with what the save data has recorded.
 * Gotcha tickets are looked up by type; equipment must have been created strictly after the
 * timestamp kept for its kind. Without save data nothing is new.
 */
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"

namespace game {

bool ItemSchema::IsNew() const {
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    if (!seen) return false;
    if (ItemTypeUtil::IsGotchaTicket(type)) return !seen->LoadLatestStackableItemChecked(type);
    if (!ItemTypeUtil::IsEquipment(type)) return false;
    return createdTime() > (ItemTypeUtil::IsRune(type)      ? seen->LatestRuneTimestamp()
                            : ItemTypeUtil::IsElStone(type) ? seen->LatestElStoneTimestamp()
                            : ItemTypeUtil::IsPet(type)     ? seen->LatestPetTimestamp()
                                                            : seen->LatestEquipmentTimestamp());
}

}  // namespace game
