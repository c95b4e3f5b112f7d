/*
 * Finds the company's own hero of a race and chooses portrait and illustration by his costume.
 * Without a session, a team or such a hero, the costume is 0.
 */
#include "ui/resource/OwnLook.h"

#include "account/team/Session.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"

namespace game {

Ptr<ActorSchema> OwnLook::Hero(int32_t race) {
    // The order matters: the session may be asked for its team only once there is one.
    const bool hasCompany = Session::HasInstance() && Session::Instance().TeamPtr();
    return hasCompany ? Team().FindActorByRaceType(race) : nullptr;
}
int32_t OwnLook::CostumeOf(int32_t race) {
    const Ptr<ActorSchema> own = Hero(race);
    return own ? own->costume : 0;
}
Ptr<TextureAsset> OwnLook::Face(int32_t race) { return PortraitTable::Instance().GetTexture(race, CostumeOf(race)); }
Ptr<TextureAsset> OwnLook::Figure(int32_t race) { return IllustTable::Instance().GetTexture(race, CostumeOf(race)); }

}  // namespace game
