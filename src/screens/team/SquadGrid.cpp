#include "screens/team/SquadGrid.h"

#include <cmath>
#include <limits>

#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISystem.h"
#include "showcase/ViewBackgroundManager.h"

namespace game {
namespace {

constexpr float CellSize = 1.5f;

/// Shares of the window.
Vec2 Seen(Vec3 place) {
    const SceneCamera* camera = ViewBackgroundManager::Instance().GetCamera(0);
    return camera ? camera->FromWorld(place) : Vec2{};
}

}  // namespace

Vec3 SquadGrid::PlaceOf(Cell cell) {
    const GameObject* middle = ViewBackgroundManager::Instance().GetActorPosition(0);
    if (!middle) return {};
    const float side = float(SquadEditor::GridNumY - 1) / 2 - float(cell.y);
    return middle->Position() + Vec3{side * CellSize, 0, -CellSize * float(SquadEditor::GridNumX - 1 - cell.x)};
}

void SquadGrid::Arrange(const SquadSchema& squad, const SquadFigures& figures) const {
    for (const auto& slot : squad.slots)
        if (Character* figure = slot->IsEmpty() ? nullptr : figures.Find(slot->actorId)) {
            figure->Object().SetPosition(places({slot->GridX(), slot->GridY()}));
            figure->Object().SetRotation(AxisAngle({0, 1, 0}, heading));
        }
}

String SquadGrid::Take(const UITouch& touch, const SquadSchema& squad, const SquadFigures& figures) {
    if (finger >= 0) return Empty;
    float nearest = std::numeric_limits<float>::max();
    for (const auto& slot : squad.slots) {
        const Character* figure = slot->IsEmpty() ? nullptr : figures.Find(slot->actorId);
        if (!figure) continue;
        const Vec3 stands = figure->Object().Position();
        const Vec2 feet = Seen(stands), head = Seen(stands + Vec3{0, figure->Height(), 0}), side = Seen(stands + Vec3{CellSize / 3, 0, 0});
        const bool isHit =
            std::abs(touch.position.x - feet.x) < side.x - feet.x && touch.position.y > head.y && touch.position.y < feet.y + 0.02f;
        const float distance = -feet.y;  // who stands lower is nearer
        if (!isHit || distance >= nearest) continue;
        nearest = distance;
        finger = touch.finger;
        actorId = slot->actorId;
        grip = feet - touch.position;
    }
    return finger < 0 ? String(Empty) : actorId;
}

std::optional<SquadGrid::Cell> SquadGrid::CellUnder(const UITouch& touch) const {
    if (finger < 0 || touch.finger != finger) return std::nullopt;
    const Vec2 feet = touch.position + grip;
    Cell best;
    float nearest = std::numeric_limits<float>::max();
    for (int32_t x = 0; x < SquadEditor::GridNumX; ++x)
        for (int32_t y = 0; y < SquadEditor::GridNumY; ++y) {
            const Vec2 away = Seen(places({x, y})) - feet;
            const float distance = std::hypot(away.x * 16 / 9, away.y);
            if (distance >= nearest) continue;
            nearest = distance;
            best = {x, y};
        }
    return best;
}

}  // namespace game
