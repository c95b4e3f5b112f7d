#include "account/hero/ThingUse.h"

#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "text/Localizer.h"

namespace game {

static int32_t GainOf(const ActorSchema& hero, const ItemSchema& thing, ItemKindType kind) {
    const Ptr<ActorSchema> tried = hero.Clone();
    const int32_t free = tried->GetEmptyEquipSlotForItemKindType(int32_t(kind), 0);
    const int32_t slot = free != int32_t(EquipSlotType::None) ? free : int32_t(Global::GetFirstEquipSlotType(kind));
    if (const Ptr<ItemSchema> worn = tried->GetEquipItemSchemaAtSlot(slot, 0))
        ActorSchemaUtil::RemoveEquipItemFromActor(*tried, *worn, nullptr, 0);
    if (!ActorSchemaUtil::SetEquipItemToActor(*tried, slot, std::make_shared<ItemSchema>(thing), nullptr, 0)) return 0;
    constexpr int32_t All = 15;
    return ActorSchemaUtil::CalcBattlePower(*tried, 0, All) - ActorSchemaUtil::CalcBattlePower(hero, 0, All);
}

GearUse GearUse::Of(const ItemSchema& thing, const TeamSchema& team) {
    GearUse use;
    const ItemData* data = thing.CachedItemData();
    const Ptr<SquadSchema> road = team.GetSquad(0);
    if (!data) return use;
    for (const bool isOnTheRoad : {true, false}) {
        for (const Ptr<ActorSchema>& hero : team.actors) {
            if ((road && road->FindSquadSlotByActorId(hero->_id) != nullptr) != isOnTheRoad || !ItemSchemaUtil::CanEquip(thing, *hero))
                continue;
            use.canBeWorn = true;
            const int32_t gain = GainOf(*hero, thing, ItemKindType(data->kindType));
            if (gain > use.gain) use.hero = hero, use.gain = gain;
        }
        if (use.hero) break;
    }
    return use;
}

String GearUse::Words(const ItemSchema& thing) {
    const bool isGear = ItemTypeUtil::IsEquipment(thing.type) && !ItemTypeUtil::IsRune(thing.type) &&
                        !ItemTypeUtil::IsElStone(thing.type) && !ItemTypeUtil::IsPet(thing.type);
    if (!isGear || !thing.CachedItemData() || !Session::HasInstance() || !Session::Instance().TeamPtr()) return Empty;
    const GearUse use = Of(thing, Session::Instance().Team());
    const String words = use.hero        ? Localizer::LTFormat("ui.gear.gains", ActorDescTool::GetActorName(use.hero->race), use.gain)
                         : use.canBeWorn ? Localizer::LT("ui.gear.nobetter")
                                         : Localizer::LT("ui.gear.nobody");
    const bool isHeld = ItemKindTypeUtil::IsWeapon(ItemKindType(thing.CachedItemData()->kindType));
    return isHeld ? words : Format("{0} {1}", words, Localizer::LT("ui.gear.unseen"));
}

CardUse UseOfCards(int32_t cardType, const TeamSchema& team) {
    const Ptr<ActorSchema> hero = team.FindActorByRaceType(ItemTypeUtil::ActorCardTypeToRaceType(cardType));
    if (!hero) return CardUse::HeroIsMissing;
    const ActorBalanceData& rules = *BalanceManager::GetActorBalanceData();
    if (hero->encLevel < rules.GetActorMaxEnchantLevel(hero->grade)) return CardUse::Refining;
    return hero->grade < rules.GetActorMaxGrade() ? CardUse::RefiningAfterNextStar : CardUse::SkillsAlone;
}

}  // namespace game
