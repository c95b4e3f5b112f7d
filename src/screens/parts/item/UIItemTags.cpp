/*
 * Small parts for item views: one names an item's set, one shows the hero whom it favours, one
 * plays its sound on a click. The first two hide themselves when there is nothing to tell.
 */
#include "screens/parts/item/UIItemTags.h"

#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(UIItemSetInfo, lableItemSetName)
MEMBERS(UIItemActorBonusInfo, labelName, texPortrait)
MEMBERS(UIItemButtonSound, ItemType)

void UIItemSetInfo::OnRefresh() {
    const Ptr<ItemSchema> item = Source();
    // An item of type 0 counts as none, and a set bonus without a row hides the part as well.
    const bool isOfSet = item && item->type != 0 && ItemRows().FindSetBonusData(item->setBonus);
    Object().SetActive(isOfSet);
    if (isOfSet && lableItemSetName)
        lableItemSetName->SetText(Localizer::LTFormat("code.uiitemsetinfo.1", ItemDescTool::BuildItemSetName(item->setBonus)));
}

void UIItemActorBonusInfo::OnRefresh() {
    int32_t race = 0;
    if (const Ptr<ItemSchema> item = Source(); item && item->type != 0)
        for (const auto& option : ItemSchemaUtil::BuildBuffOps(*item))
            if (option.HasHeroBonus()) {
                // The first option with a hero bonus decides, and of its races the first; later
                // ones aren't shown. With none found race stays 0 and the part is hidden.
                race = option.reqHeroRaceTypes.ValueAt(0);
                break;
            }
    Object().SetActive(race > 0);
    if (race < 1) return;
    if (texPortrait) texPortrait->SetPicture(OwnLook::Face(race));
    Write(labelName, Localizer::LTFormat("code.uiitemactorbonusinfo.1", ActorDescTool::GetActorName(race)));
}

void UIItemButtonSound::OnStart() {
    Object().GetOrAdd<UICollider>().Clicked.Add(this, [this] {
        // Checked at the click, so a type set after the start still counts, and 0 stays silent.
        if (IsActive() && ItemType != 0) ItemSoundTable::PlayClickSound(ItemType);
    });
}

}  // namespace game
