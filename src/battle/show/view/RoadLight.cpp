#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "data/AdventureRecords.h"
#include "data/TeamRecords.h"
#include "engine/json/Json.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/PlaceLook.h"
#include "engine/scenery/PlaceView.h"
#include "engine/text/Format.h"

namespace game {
namespace {

/// Whoever fights for a lamp that is still dark does so by the light of the road at night, and by what the company carries. The day comes
/// back with the lamp.
class RoadLight : public Component {
    COMPONENT(RoadLight, Component)
public:
    static constexpr const char* Name = "RoadLight";

    void Fall(SceneLighting& place, const Json& dark) {
        constexpr float Dusk = 0.25f;  // one has to tell friend from foe
        lighting = &place;
        night = Between(PlaceLook(dark).light, place.light, Dusk);
        ofPlace = place.lamps;
    }

protected:
    /// In each frame: a scene of the story may have had the place, and given it back as it is by day.
    void OnLateUpdate() override {
        constexpr Lamp Leads{{-1, 2.6f, 1}, 9, {1, 0.77f, 0.53f, 0.95f}}, Follows{{0, 2, 0.8f}, 4, {1, 0.77f, 0.53f, 0.16f}};
        const ActorGroup* heroes = Stage::PlayerGroup();
        if (!lighting || !heroes) return;
        lighting->light = night;
        lighting->lamps = ofPlace;
        for (const auto& hero : heroes->Actors()) {
            if (!hero || hero->IsDead()) continue;
            Lamp lamp = hero == Stage::PlayerActor() ? Leads : Follows;
            lamp.position = lamp.position + hero->Position();
            lighting->lamps.push_back(lamp);
        }
    }

private:
    Ref<SceneLighting> lighting;
    SceneLight night;
    std::vector<Lamp> ofPlace;
};
MEMBERS(RoadLight)

/// The lamp for which a battle is fought. Null: it burns already, or there is none.
const WorldPointData* DarkLamp(const Stage& stage) {
    const Ptr<AdventureSchema>& road = Team().adventure;
    const WorldData* world = road && stage.Battle() && stage.Battle()->feature ? road->GetWorldData() : nullptr;
    const WorldPointData* lamp = world ? world->GetWorldPointData(stage.Battle()->feature->WorldPointUid()) : nullptr;
    const Ptr<WorldPointSchema> lit = lamp ? road->GetWorldPoint(lamp->uid) : nullptr;
    return lit && lit->GetRank(0) > 0 ? nullptr : lamp;
}

const FighterPart roadLight([](IActor& actor) {
    const Stage* stage = actor.ActorType == ActorType::Hero ? Stage::Instance() : nullptr;
    const PlaceView* place = stage ? stage->Object().GetInParent<PlaceView>() : nullptr;
    const WorldPointData* lamp = place && PlaceView::table ? DarkLamp(*stage) : nullptr;
    if (!lamp || actor.GetWorld().FindObject(RoadLight::Name)) return;
    const Json& dark = (*PlaceView::table)[Format("Adventure_{0:D2}", lamp->areaId).View()]["play"]["dark"];
    auto* lighting = place->Object().Get<SceneLighting>();
    if (lighting && dark.Has("light")) actor.GetWorld().Create(RoadLight::Name, &place->Object()).Add<RoadLight>().Fall(*lighting, dark);
});

}  // namespace
}  // namespace game
