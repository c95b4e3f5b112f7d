/*
 * Keeps, for each world, the race of the enemy that last killed a hero together with the battle's
 * seed, so that a question about another battle gets 0.
 */
#include "battle/show/report/LastBlow.h"

#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/show/screen/BattleView.h"
#include "engine/base/PerWorld.h"

namespace game {
namespace {

struct Blow {
    int32_t battleSeed = 0, race = 0;
};
PerWorld<Blow> last;

const FighterPart victims([](IActor& actor) {
    if (actor.ActorType != ActorType::Hero) return;
    actor.Events().Died.Add([](IActor& hero, IActor* by) {
        const BattleView* view = BattleView::Instance();
        // A death without a killer, or by the hero's own side, leaves the earlier entry as it is.
        if (view && view->Param() && by && hero.IsEnemyOf(*by)) *last = {view->Param()->battleSeed, by->Parameter().RaceType()};
    });
});

}  // namespace

int32_t LastBlowBy(int32_t battleSeed) { return last->battleSeed == battleSeed ? last->race : 0; }

}  // namespace game
