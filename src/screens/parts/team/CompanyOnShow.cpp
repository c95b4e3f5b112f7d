/*
 * Puts the heroes of the main squad into the given viewers, in slot order and without gaps between
 * them.
 */
#include "screens/parts/team/CompanyOnShow.h"

#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "showcase/UIModelViewer.h"

namespace game {

void ShowCompany(const TeamSchema& team, const List<Ref<UIModelViewer>>& viewers, int32_t without) {
    const Ptr<SquadSchema> squad = team.GetSquad(SquadSchema::MainSquadIdx);
    size_t shown = 0;
    for (const auto& slot : squad ? squad->slots : List<Ptr<SquadSlotSchema>>(Empty)) {
        const Ptr<ActorSchema> hero = slot ? team.FindActor(slot->actorId) : nullptr;
        // A hero passed over uses up no viewer, so the next one moves up.
        if (!hero || hero->race == without || shown == viewers.size()) continue;
        viewers[shown++]->SetActorRaceType(hero->race, hero->costume).Refresh();
    }
}

}  // namespace game
