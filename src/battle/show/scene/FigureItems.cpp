/*
 * Gives timelines items that act on figures and on the fighters the player controls. One action
 * sets a figure's dissolve value from a configured course while it runs; the others are events
 * whose Reverse switches back on or off what Fire switched. Hiding and showing the team share one
 * function and are each other's opposite. What an item refers to may be missing: then it does
 * nothing.
 */
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/IActor.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/screen/PlayerController.h"
#include "data/tables/BattleTables.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/timeline/Timeline.h"

// What scenes can do with whoever stands in them, beside what every figure can.

namespace game {

/// A figure comes out of nothing, or crumbles into it. Which way it goes stands in the ShaderConfigTable.
class PlayActorDissolve : public TimelineAction {
    COMPONENT(PlayActorDissolve, TimelineAction)
public:
    void Process(Timeline&, float seconds) override {
        const DissolveConfig* course = figure ? ShaderConfigTable::Instance().FindDissolove(dissolveName.View()) : nullptr;
        // The value depends on the time alone, not on the frame before, so a jump in time needs no
        // steps between. With a course from 1 to 0 and a duration of 2, half a second gives 0.75.
        // Without a duration the end value holds at once; an unknown name leaves the figure as it
        // is.
        if (course) figure->look.dissolve = Lerp(course->from, course->to, duration > 0 ? Clamp01(seconds / duration) : 1);
    }

private:
    Ref<Figure> figure;
    String dissolveName = "appear";
};
MEMBERS(PlayActorDissolve, figure, dissolveName)

/// All that stands below an object bursts, and the pieces fly away from a point.
class BreakFracturedObjectEvent : public TimelineItem {
    COMPONENT(BreakFracturedObjectEvent, TimelineItem)
public:
    void Fire(Timeline&) override {
        if (!fracturedObjectRoot) return;
        std::vector<Figure*> whole;
        fracturedObjectRoot->GetAllInChildren(whole);
        for (Figure* thing : whole) {
            // The whole thing goes first, so it is gone even where no splinters can be spawned.
            thing->SetEnabled(false);
            PoolingEffect* pieces = EffectLoader::SpawnPoolingEffectByPath("Effect/Stage/splinters");
            if (!pieces) continue;
            const Vec3 place = thing->Object().Position(), way = explosionPos ? place - explosionPos->Position() : Vec3();
            pieces->SetForceLayer(thing->Object().Layer());
            pieces->Object().SetPosition(place);
            // Turned away from the point. Without explosionPos, or within 0.01 of it, there is no
            // direction to take, and the pieces keep their own rotation.
            if (Length(way) > 0.01f) pieces->Object().SetRotation(LookRotation(way));
            // Grows with the root of the power: 4 gives scale 2, and below 0.1 it stays at about
            // 0.32.
            pieces->Object().SetLocalScale(std::sqrt(std::max(explosionPower, 0.1f)));
        }
    }
    void Reverse(Timeline&) override {
        std::vector<Figure*> whole;
        if (fracturedObjectRoot) fracturedObjectRoot->GetAllInChildren(whole);
        for (Figure* thing : whole) thing->SetEnabled(true);
    }

private:
    Ref<GameObject> fracturedObjectRoot, explosionPos;
    float explosionPower = 1;
};
MEMBERS(BreakFracturedObjectEvent, fracturedObjectRoot, explosionPos, explosionPower)

static void ShowPlayerTeam(bool isThere) {
    if (!PlayerController::HasInstance() || !PlayerController::Instance().ControlGroup()) return;
    for (const Ref<IActor>& hero : PlayerController::Instance().ControlGroup()->Actors())
        if (hero) isThere ? hero->Show() : hero->Hide();
}

/// The player's heroes leave the picture ...
class HidePlayerTeamEvent : public TimelineItem {
    COMPONENT(HidePlayerTeamEvent, TimelineItem)
public:
    void Fire(Timeline&) override { ShowPlayerTeam(false); }
    void Reverse(Timeline&) override { ShowPlayerTeam(true); }
};
MEMBERS(HidePlayerTeamEvent)

/// ... and come back.
class ShowPlayerTeamEvent : public TimelineItem {
    COMPONENT(ShowPlayerTeamEvent, TimelineItem)
public:
    void Fire(Timeline&) override { ShowPlayerTeam(true); }
    void Reverse(Timeline&) override { ShowPlayerTeam(false); }
};
MEMBERS(ShowPlayerTeamEvent)

}  // namespace game
