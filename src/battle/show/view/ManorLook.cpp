// What a manor's ground shows, or a fort's: squares where somebody may stand, what he sees, and where foes will come.

#include <cmath>

#include "battle/rules/fort/GuildFortress.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/manor/Tower.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/MinionSpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StagePart.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/hud/OffScreenIndicator.h"
#include "battle/show/view/GroundSheet.h"
#include "core/VantorHelper.h"
#include "data/tables/ColorTable.h"
#include "engine/object/Asset.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/PlaceView.h"
#include "engine/text/Format.h"

namespace game {
namespace {

// A fade from 0 to 1 takes half a second.
constexpr float FadeSpeed = 2;  // a second

}  // namespace

/// All squares of a grid at once. They fade to what each is to show.
class StageGridLook : public Drawable {
    COMPONENT(StageGridLook, Drawable)
public:
    Ref<StageGrid> grid;

    // Draws the colours that OnLateUpdate has stored, and skips the whole grid when none of them
    // can be seen.
    void Collect(SceneItems& items) override {
        if (!grid || !isSeen) return;
        constexpr float Gap = 0.03f, Above = 0.04f;
        GroundSheet sheet(items);
        const Mat4& place = grid->Object().WorldMatrix();
        for (const StageGridCell& cell : grid->AllCells())
            for (int layer = 0; layer < StageGridCell::Max; ++layer) {
                const Color color = Shown(cell, layer);
                if (color.a <= 0) continue;
                // Each layer lies 0.04 of a cell above the one before, so that layers on the same
                // square don't flicker through each other.
                const float x = float(cell.x), z = float(cell.y), y = Above * float(layer + 1);
                // Corners are reckoned in cells, then scaled and taken into the world by the
                // grid's matrix, so the gap is a share of a cell.
                const auto at = [&](float dx, float dz) { return place.Point(Vec3{x + dx, y, z + dz} * StageGrid::CellSize); };
                sheet.Quad(at(Gap, Gap), at(Gap, 1 - Gap), at(1 - Gap, 1 - Gap), at(1 - Gap, Gap), color, color);
            }
    }

protected:
    void OnLateUpdate() override {
        if (!grid) return Object().Destroy();
        const std::vector<StageGridCell>& cells = grid->AllCells();
        // Unscaled time, so the squares fade at the same pace when the battle is slowed.
        const float step = FadeSpeed * GetWorld().Clock().unscaledDelta;
        // One colour for each cell and layer, the layers of a cell side by side: i / Max is the
        // cell, i % Max the layer. New places start clear.
        colors.resize(cells.size() * StageGridCell::Max, Color{0, 0, 0, 0});
        isSeen = false;
        for (size_t i = 0; i < colors.size(); ++i) {
            const Color wanted = cells[i / StageGridCell::Max].ColorOf(StageGridCell::Layer(i % StageGridCell::Max));
            Color& now = colors[i];
            // The tint changes at once and only alpha climbs: towards 0.5 with a step of 0.02 it
            // takes 25 frames. What is no longer wanted goes out without a fade.
            if (wanted.a > 0) now = {wanted.r, wanted.g, wanted.b, std::min(now.a + step, wanted.a)};
            else now.a = 0;
            isSeen |= now.a > 0;
        }
    }

private:
    Color Shown(const StageGridCell& cell, int layer) const {
        // Finds the place by column and row, so AllCells has to run row by row: in a grid 10 wide,
        // cell (3, 2) is number 23. OnLateUpdate counts through the same order.
        const size_t index = size_t(cell.x + cell.y * grid->gridWidth) * StageGridCell::Max + size_t(layer);
        // The bound covers cells for which no colour is stored yet. The base layer is left out
        // where nothing can be placed.
        return index < colors.size() && (cell.placeable || layer != StageGridCell::Base) ? colors[index] : Color{0, 0, 0, 0};
    }
    std::vector<Color> colors;
    bool isSeen = false;
};
MEMBERS(StageGridLook)

/// What a tower stands on, and, while somebody plans, what whoever is placed sees: brighter towards the edge, and red where he may not
/// stand.
class PlacedLook : public Drawable {
    COMPONENT(PlacedLook, Drawable)
public:
    void Follow(PlacedActor& of) {
        placed = &of;
        const auto* tower = dynamic_cast<Tower*>(&of);
        const auto base = tower ? LoadAsset<const Template>(Format("Prefab/Tower/Tower_Base_{0}", tower->Data().baseType)) : nullptr;
        // Made under this look's own object, which OnLateUpdate moves to wherever the actor
        // stands.
        if (base) base->Instantiate(GetWorld(), &Object()).SetLayer(LayerActor);
    }

    void Collect(SceneItems& items) override {
        if (!placed || alpha <= 0) return;
        constexpr float Above = 0.1f, Near = 0.25f;
        const Sight& sight = placed->GetSight();
        Color far = ColorTable::GetColor(canStand ? ColorType::ManorDefense_SensorWhenOccupiableCell
                                                  : ColorType::ManorDefense_SensorWhenNotOccupiableCell);
        far.a *= alpha;
        Color near = far;
        // A quarter of the edge's alpha: 0.4 at the far side makes 0.1 near him.
        near.a *= Near;
        GroundSheet sheet(items);
        // His height is dropped, so the shape lies 0.1 above height zero even if he stands higher.
        const Vec3 middle = placed->Position() * Vec3{1, 0, 1} + Vec3{0, Above, 0};
        const auto at = [&](float x, float z) { return middle + MathHelper::RotateVector({x, 0, z}, placed->BaseAngle()); };
        if (sight.type == TowerSensorType::Rect) {
            // The strip begins at the offset and not at his feet: offset 1, length 4 and width 2
            // reach from 1 to 5 ahead and 1 to each side.
            const float half = sight.width / 2, end = sight.offset + sight.length;
            sheet.Quad(at(-half, sight.offset), at(half, sight.offset), at(half, end), at(-half, end), near, far);
        } else if (sight.type == TowerSensorType::Sector) {
            sheet.Sector(middle, sight.radius, sight.angle, placed->BaseAngle(), near, far);
        }
    }

protected:
    void OnLateUpdate() override {
        if (!placed) return Object().Destroy();
        Object().SetPosition(placed->Position());
        const bool shows = placed->ShowsSensor, can = shows && !placed->IsInWrongPlace();
        if (!shows || can != canStand) alpha = 0;  // it fades in anew
        else alpha = std::min(1.0f, alpha + FadeSpeed * GetWorld().Clock().unscaledDelta);
        // Stored after the comparison, which needs the last frame's answer. Collect picks the
        // colour by it.
        canStand = can;
    }

private:
    Ref<PlacedActor> placed;
    float alpha = 0;
    bool canStand = false;
};
MEMBERS(PlacedLook)

/// Somebody is about to come, and the player looks elsewhere.
class SpawnPointEntry : public OffScreenEntry {
public:
    explicit SpawnPointEntry(MinionSpawnPoint& point) : point(&point) {}
    bool IsGone() const override { return !point; }
    bool IsVisible() const override { return point && point->SendsWithin(Soon); }
    // Reads the point without a check, unlike IsVisible, so IsGone has to be asked first.
    Vec3 Position() const override { return point->Object().Position(); }
    float Height() const override { return 2; }
    String PrefabPath() const override { return "ui/prefab/OffScreenSpawnPoint"; }

private:
    static constexpr float Soon = 5;
    Ref<MinionSpawnPoint> point;
};

/// Stitches on the ground from where they come to the door, running the way that they will go.
class MinionWayLook : public Drawable {
    COMPONENT(MinionWayLook, Drawable)
public:
    Ref<MinionSpawnPoint> point;

    void Collect(SceneItems& items) override {
        if (!point || shown <= 0) return;
        constexpr float Apart = 0.9f, Long = 0.5f, Half = 0.06f, Above = 0.05f, Speed = 1;
        const Color thread{1, 0.97f, 0.88f, 0.55f * shown};
        GroundSheet sheet(items);
        // Age moves the first stitch on and wraps it after one spacing, which makes the row run:
        // at age 2 it begins at 0.2.
        float from = std::fmod(age * Speed, Apart);
        const std::vector<Vec3>& way = point->WayPoints();
        for (size_t i = 1; i < way.size(); ++i) {
            // Flattened, so lengths and directions are measured along the ground; a stitch keeps
            // the height of the point where its leg begins.
            const Vec3 leg = (way[i] - way[i - 1]) * Vec3{1, 0, 1};
            const float length = Length(leg);
            // Two points above each other give no direction, and the next line would divide by
            // zero.
            if (length <= 0) continue;
            const Vec3 ahead = leg * (1 / length), aside = Vec3{ahead.z, 0, -ahead.x} * Half, up{0, Above, 0};
            for (; from < length; from += Apart) {
                // A stitch ends at the corner at the latest: one from 4.8 on a leg of 5 is only
                // 0.2 long.
                const Vec3 a = way[i - 1] + ahead * from + up, b = way[i - 1] + ahead * std::min(from + Long, length) + up;
                sheet.Quad(a - aside, a + aside, b + aside, b - aside, thread, thread);
            }
            // The rest goes over to the next leg, so the spacing stays even round corners. From
            // 0.2 on a leg of 2.5, stitches begin at 0.2, 1.1 and 2.0; 2.9 ends the loop, and the
            // next leg starts at 0.4.
            from -= length;
        }
    }

protected:
    void OnLateUpdate() override {
        if (!point) return Object().Destroy();
        // The manager may not be there yet, so this is tried each frame until one has taken the
        // entry, and then no more.
        if (OffScreenIndicatorManager* arrows = isPointedAt ? nullptr : OffScreenIndicatorManager::Instance()) {
            arrows->Add(std::make_unique<SpawnPointEntry>(*point));
            isPointedAt = true;
        }
        const float seconds = GetWorld().Clock().delta;
        age += seconds;
        // Goes up or down by 2 a second between 0 and 1. Like the age it runs on the battle's
        // scaled time, unlike the fade of the squares.
        shown = Clamp01(shown + (point->ShowsWay() ? seconds : -seconds) * FadeSpeed);
    }

private:
    float age = 0, shown = 0;
    bool isPointedAt = false;
};
MEMBERS(MinionWayLook)

/// The sun's shadows reach over one room of a fort: the one that is looked at.
class FortShadows : public Component {
    COMPONENT(FortShadows, Component)
protected:
    void OnStart() override {
        // Looked up once; without a place or its lighting, OnLateUpdate leaves everything alone.
        if (const PlaceView* place = GetWorld().Find<PlaceView>()) lighting = place->Object().Get<SceneLighting>();
    }
    void OnLateUpdate() override {
        const CameraController* camera = CameraController::Instance();
        if (!camera || !lighting) return;
        Vec3 from, direction;
        camera->Eye().Ray({0.5f, 0.5f}, from, direction);
        // A level or rising view meets the ground far off or not at all, so the shadows stay where
        // they were. It also keeps the division below away from zero.
        if (direction.y > -0.01f) return;
        // Where the middle of the picture meets height zero: from a height of 10 with direction.y
        // at -0.5 it lies 20 along the ray.
        const Vec3 seen = from + direction * (-from.y / direction.y);
        // Every nearer room overwrites the centre, so the nearest is left at the end; with no
        // rooms it stays unchanged.
        float nearest = INFINITY;
        for (const StageGrid* room : StageGridManager::Grids())
            if (const float distance = Length(room->Center() - seen); distance < nearest) {
                nearest = distance;
                lighting->light.shadowCenter = room->Center();
            }
    }

private:
    Ref<SceneLighting> lighting;
};
MEMBERS(FortShadows)

namespace {

// Puts a look on an object of its own in the same world. The caller must set what it follows at
// once, because a look without it destroys its object in the next late update.
template <class Look>
Look& Beside(const Component& thing, const char* name) {
    GameObject& object = thing.GetWorld().Create(name);
    object.SetLayer(LayerActor);
    return object.Add<Look>();
}
const StagePart<StageGrid> squares([](StageGrid& grid) { Beside<StageGridLook>(grid, "~StageGridLook").grid = &grid; });
const StagePart<MinionSpawnPoint> ways([](MinionSpawnPoint& point) { Beside<MinionWayLook>(point, "~MinionWayLook").point = &point; });
// This runs for fighters of other kinds too; the cast picks out those who are placed.
const FighterPart placed([](IActor& actor) {
    if (auto* one = dynamic_cast<PlacedActor*>(&actor)) Beside<PlacedLook>(actor, "~PlacedLook").Follow(*one);
});
/// While a fort is furnished one sees where its attackers will come in.
const StagePart<GuildFortress> portals([](GuildFortress& fortress) {
    fortress.Object().Add<FortShadows>();
    std::vector<GuildFortressAreaEntryPoint*> entries;
    // Without a stage or a layout the list stays empty and no portal appears, but the shadows are
    // still looked after.
    if (const StageLayout* layout = Stage::Instance() ? Stage::Instance()->Layout() : nullptr) layout->Object().GetAllInChildren(entries);
    for (const GuildFortressAreaEntryPoint* entry : entries)
        if (PoolingEffect* portal = EffectLoader::SpawnPoolingEffectByPath("Effect/Level/Effect_Common_Portal_01"))
            portal->Object().SetPosition(entry->Object().Position());
});

}  // namespace
}  // namespace game
