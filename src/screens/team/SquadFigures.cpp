/*
 * Puts a squad's heroes on the shared stage as characters and remembers who stands where, so that
 * a changed squad costs only the difference. Show turns the order of the heroes into places,
 * compares them with that list, and closes the gap in the middle when their number is even.
 * Finding, touching and lighting work on the same list, so they know only whom the last Show put
 * there.
 */
#include "screens/team/SquadFigures.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ActorManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "engine/scene/SceneCamera.h"
#include "showcase/CampCharacterMaker.h"
#include "showcase/ViewBackgroundManager.h"

namespace game {

// Takes out the middle one again and again, so places run outwards and change sides: A B C D E
// becomes C B D A E. An even number gets a blank schema in front that keeps the first place free:
// A B C D becomes blank, B, C, A, D.
List<Ptr<ActorSchema>> SquadFigures::GetSortedActorSchemasForBackground(List<Ptr<ActorSchema>> heroes) {
    List<Ptr<ActorSchema>> order = Empty;
    if (heroes.size() % 2 == 0) order.push_back(std::make_shared<ActorSchema>());
    while (!heroes.empty()) {
        const auto middle = heroes.begin() + ptrdiff_t((heroes.size() + 1) / 2 - 1);
        order.push_back(*middle);
        heroes.erase(middle);
    }
    return order;
}

void SquadFigures::Show(const List<Ptr<ActorSchema>>& heroes) {
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    const List<Ptr<ActorSchema>> order = GetSortedActorSchemasForBackground(heroes);
    // Comes before anybody is placed: a hero whose character is gone leaves the list here, too,
    // and so is made anew below.
    std::erase_if(figures, [&](const Figure& figure) {
        const bool stays = figure.character && order.Contains(figure.hero);
        if (!stays) stage.DestroyActor(figure.character.Get());
        return !stays;
    });
    for (size_t i = 0; i < order.size(); ++i) {
        const int32_t place = side.firstPlace + int32_t(i);
        if (order[i]->_id == NilId) continue;
        const auto known = std::ranges::find(figures, order[i], &Figure::hero);
        if (known == figures.end()) {
            if (Character* made = stage.CreateActor(place, order[i], false, side.flag, side.equipPreset))
                figures.push_back({order[i], made, place});
        } else {
            if (known->place != place) stage.ReparentActor(*known->character, place);
            known->place = place;
            // CloseRanks and the grid move figures off their places. Without this reset, a half
            // step would remain when the number turns odd.
            known->character->Object().SetLocalPosition({});
            known->character->Object().SetLocalRotation({});
        }
    }
    if (heroes.size() % 2 == 0) CloseRanks();
}

/// Nobody stands in the middle. All take half a step towards it, so that no place seems to wait for somebody.
void SquadFigures::CloseRanks() const {
    const ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    for (const Figure& figure : figures) {
        // Two places back is the neighbour on the same side: 3 goes towards 1, 4 towards 2, while
        // 1 and 2 both go towards 0. It starts from the place, not from the figure, so repeating
        // it adds nothing.
        const int32_t fromMiddle = figure.place - side.firstPlace;
        const GameObject *own = stage.GetActorPosition(figure.place),
                         *next = stage.GetActorPosition(side.firstPlace + std::max(0, fromMiddle - 2));
        if (figure.character && own && next) figure.character->Object().SetPosition(Lerp(own->Position(), next->Position(), 0.5f));
    }
}

Character* SquadFigures::Find(const String& actorId) const {
    const auto found = std::ranges::find_if(figures, [&](const Figure& figure) { return figure.hero->_id == actorId; });
    return found == figures.end() ? nullptr : found->character.Get();
}

String SquadFigures::At(Vec2 finger) const {
    constexpr float HalfWidth = 0.5f;
    const SceneCamera* camera = ViewBackgroundManager::Instance().GetCamera(0);
    if (!camera) return Empty;
    String found = Empty;
    float lowest = 0;  // who stands lower is nearer
    const auto look = [&](const IActor& actor, const String& actorId) {
        const Vec3 stands = actor.Object().Position();
        const Vec2 feet = camera->FromWorld(stands), head = camera->FromWorld(stands + Vec3{0, actor.Height(), 0}),
                   side = camera->FromWorld(stands + Vec3{HalfWidth, 0, 0});
        // The width is measured through the camera, so it fits the figure's size on the screen.
        // With feet at (0.5, 0.8), side at 0.54 and head at 0.5, a finger hits from 0.46 to 0.54
        // across and from 0.5 to 0.82 down.
        const bool isHit = std::abs(finger.x - feet.x) < std::abs(side.x - feet.x) && finger.y > head.y && finger.y < feet.y + 0.02f;
        if (!isHit || feet.y <= lowest) return;
        lowest = feet.y;
        found = actorId;
    };
    for (const Figure& figure : figures)
        if (figure.character) look(*figure.character, figure.hero->_id);
    // A small one beside a hero is touched for him.
    for (const Ref<IActor>& actor : ActorManager::Instance().Actors()) {
        const auto* kick = actor ? actor->FindSystem<CampModelSideKick>() : nullptr;
        if (!kick || !kick->Master()) continue;
        // A master who isn't in this list, such as one of another squad on the stage, is passed
        // over.
        const auto master = std::ranges::find(figures, kick->Master(), [](const Figure& figure) { return figure.character.Get(); });
        if (master != figures.end()) look(*actor, master->hero->_id);
    }
    return found;
}

void SquadFigures::Light(const String& actorId) {
    constexpr float Seconds = 0.2f;
    constexpr Color Lit{1, 1, 1, 1}, Shade{0.68f, 0.67f, 0.74f, 1};
    for (const Figure& figure : figures) {
        if (!figure.character) continue;
        const Color color = actorId.empty() || figure.hero->_id == actorId ? Lit : Shade;
        figure.character->RenderingSystem().SetTintColor(color, Seconds);
        const RaceData* race = figure.hero->CachedRaceData();
        if (!race || race->sideKickRaceTypes.empty()) continue;
        for (const Ref<IActor>& other : ActorManager::Instance().Actors())
            if (other && other->HasTag(CampActor) && race->sideKickRaceTypes.Contains(other->Parameter().Schema()->race))
                other->RenderingSystem().SetTintColor(color, Seconds);
    }
}

void SquadFigures::Clear() {
    for (const Figure& figure : figures) ViewBackgroundManager::Instance().DestroyActor(figure.character.Get());
    figures.clear();
}

}  // namespace game
