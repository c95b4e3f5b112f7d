/*
 * Shows the portrait of the actor an item is equipped to, and hides its own object when there is
 * no item, nobody wears it or the team has no such actor.
 */
#include "screens/item/UIItemWearerInfo.h"

#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(UIItemWearerInfo, texPortrait)

void UIItemWearerInfo::OnRefresh() {
    const Ptr<ActorSchema> wearer = Source() && Source()->IsEquipped() ? Team().FindActor(Source()->actorId) : nullptr;
    Object().SetActive(wearer != nullptr);
    if (wearer && texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(wearer->race, wearer->costume));
}

}  // namespace game
