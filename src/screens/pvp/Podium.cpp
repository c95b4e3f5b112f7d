/*
 * Puts the heroes that teams show to others on the background's stage and lets them bow in turn.
 * Stand fills one place or hides it. Bow plays the animation, then sets who is next and how long
 * to wait; OnUpdate counts that time down and calls Bow again.
 */
#include "screens/pvp/Podium.h"

#include "battle/rules/actor/Character.h"
#include "core/MersenneTwister.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "screens/rank/RankLight.h"
#include "showcase/CampCharacterMaker.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/OptionalParts.h"

namespace game {

RECORD(PodiumPlace, root, labelRank, labelName)
MEMBERS(Podium)

void PodiumPlace::Stand(int32_t i, int32_t rank, const String& said, const Ptr<TeamSchema>& team) const {
    // A missing team and an id that none of its actors has both leave the place hidden.
    const Ptr<ActorSchema> hero = team ? team->FindActor(team->repActorId) : nullptr;
    Show(root, hero != nullptr);
    if (!hero) return;
    Write(labelRank, said);
    if (labelName) labelName->SetPlainText(team->name);
    CampModelSideKick::ShowOf(ViewBackgroundManager::Instance().CreateActor(i, hero, false, TeamFlagType::None, 0), false);
    LightRank(hero->_id, rank);
}

void Podium::Bow(size_t place) {
    constexpr float Least = 6, Most = 8;
    const auto* heroes = ViewBackgroundManager::HasInstance() ? ViewBackgroundManager::Instance().GetActors() : nullptr;
    // Returning here leaves the interval below zero, so OnUpdate tries again each frame until
    // there are heroes.
    if (!heroes || heroes->empty()) return;
    // An empty place makes nobody bow, yet the turn still passes on: of 3 heroes, 1 hands on to 2,
    // and 2 to 0.
    if (place < heroes->size() && (*heroes)[place]) (*heroes)[place]->AnimationSystem().ChangeState(AnimationStateType::Victory1);
    _curAutoAnimActorIdx = place + 1 < heroes->size() ? place + 1 : 0;
    _autoAnimInterval = Least + MersenneTwister::Instance().NextFloat() * (Most - Least);
}
int32_t Podium::TurnPage(int32_t page, int32_t by, size_t places, size_t companies) {
    // Rounded up: 7 companies on 3 places make (7 + 2) / 3 = 3 pages. Adding the pages before the
    // remainder keeps a step back from page 0 above zero: (0 - 1 + 3) % 3 = 2.
    const int32_t pages = places > 0 ? int32_t((companies + places - 1) / places) : 0;
    return pages > 0 ? (page + by + pages) % pages : 0;
}
void Podium::OnUpdate() {
    if ((_autoAnimInterval -= GetWorld().Clock().unscaledDelta) < 0) Bow(_curAutoAnimActorIdx);
}

}  // namespace game
