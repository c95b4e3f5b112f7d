/*
 * Puts a hero's equipment on him and shows a duel record: wins, losses, battle power and the hero
 * himself. OnRefresh reads everything from the source, whose hero Equip can prepare.
 */
#include "screens/duel/UIDuelInfo.h"

#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIDuelInfo, labelTotal, labelToday, labelBattlePower, actorInfo)

Ptr<ActorSchema> UIDuelInfoSource::Equip(const Ptr<ActorSchema>& hero, const List<Ptr<ItemSchema>>& items) {
    // Changes the hero that was passed in and gives back the same pointer, not a copy. Empty
    // entries in the list are skipped.
    for (const auto& item : items)
        if (item) ActorSchemaUtil::SetEquipItemToActor(*hero, ItemSchemaUtil::GetEquippedSlotType(*item, 0, true), item, nullptr, 0);
    return hero;
}

void UIDuelInfo::OnRefresh() {
    const auto record = Source();
    if (!record) return;
    Write(labelToday, Localizer::LTFormat("code.uiduelinfo.1", record->todayWin, record->todayLose));
    Write(labelTotal, Localizer::LTFormat("code.uiduelinfo.1", record->totalWin, record->totalLose));
    // A source that is set must also carry an actorSchema, since it is dereferenced here.
    Write(labelBattlePower, Format("{0}", ActorSchemaUtil::CalcBattlePower(*record->actorSchema, 0, 15)));
    if (actorInfo) actorInfo->SetSource(record->actorSchema);
}

}  // namespace game
