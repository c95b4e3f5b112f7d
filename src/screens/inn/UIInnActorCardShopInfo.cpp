/*
 * Fills one entry of the hero card counter from the player's team: the card as owned, the hero it
 * belongs to, and the price. What the team lacks is replaced by a blank record, so the sub-panels
 * get a source either way.
 */
#include "screens/inn/UIInnActorCardShopInfo.h"

#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/item/UIItemInfo.h"
#include "ui/OptionalParts.h"
#include "ui/resource/UIGameResourceInfo.h"

namespace game {

MEMBERS(UIInnActorCardShopInfo, actorInfo, itemInfo, gameResourceInfo, switcherHasActor)
MEMBERS(UIInnActorCardShopListElem)
MEMBERS(UIInnActorCardShopList)

void UIInnActorCardShopInfo::OnRefresh() {
    if (!Source() || !Source()->item) return;
    const TeamSchema& team = Team();
    const int32_t card = Source()->item->type;
    Ptr<ItemSchema> held = team.FindItemByItemType(card);
    // None in the bag: a blank item of this type shows the card with a count of 0.
    if (!held) {
        held = std::make_shared<ItemSchema>();
        held->type = card;
        held->count = 0;
    }
    if (itemInfo) itemInfo->SetSource(held);

    const int32_t race = ItemTypeUtil::ActorCardTypeToRaceType(card);
    Ptr<ActorSchema> hero = team.FindActorByRaceType(race);
    // Has to run before the blank hero is made below, or the test would hold for everybody.
    Switch(switcherHasActor, hero != nullptr);
    if (!hero) {
        hero = std::make_shared<ActorSchema>();
        hero->race = race;
    }
    if (actorInfo) actorInfo->SetSource(hero);

    // Without a parameter of this type the cast gives null, and shop type 0 is used.
    const auto* counter = dynamic_cast<const UIInnActorCardShopInfoParam*>(Param().get());
    const auto param = std::make_shared<UIGameResourceInfoParam>();
    param->shopType = counter ? counter->shopType : 0;
    if (gameResourceInfo) gameResourceInfo->SetSource(Source(), param);
}

}  // namespace game
