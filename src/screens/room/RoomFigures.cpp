/*
 * Keeps one figure on the stage for each hero of the last list and replaces those whose hero, race
 * or costume has changed.
 */
#include "screens/room/RoomFigures.h"

#include "data/HeroRecords.h"
#include "data/RewardRecords.h"
#include "showcase/ViewBackgroundManager.h"

namespace game {

void RoomFigures::Show(const List<Ptr<ActorSchema>>& heroes) {
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    // The list never shrinks: places beyond a shorter list are still visited, so their figures are
    // destroyed. Clear relies on this.
    figures.resize(std::max(figures.size(), heroes.size()));
    for (size_t i = 0; i < figures.size(); ++i) {
        Figure& here = figures[i];
        const Ptr<ActorSchema> hero = heroes.ValueAt(int(i));
        if (hero && here.character && here.id == hero->_id && here.race == hero->race && here.costume == hero->costume) continue;
        stage.DestroyActor(here.character.Get());
        here = {};
        if (hero) here = {hero->_id, hero->race, hero->costume, stage.CreateActor(int32_t(i), hero, false, TeamFlagType::Red, 0)};
    }
}

}  // namespace game
