/*
 * Stands the figures of a squad on the cells of its slots and lets one finger carry one of them.
 * Arrange comes after each Show of the figures, which puts them back on their stage places. A
 * touch goes through Take, then CellUnder, and LetGo last, because CellUnder answers nothing once
 * the finger is forgotten.
 */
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
    // Cells count from the middle one: y 0 lies at +3, y 2 at 0, y 4 at -3. Line x 3 is level with
    // the middle, x 0 is 4.5 behind it.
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

String SquadGrid::Take(const UITouch& touch, const SquadFigures& figures) {
    const String taken = finger < 0 ? figures.At(touch.position) : String(Empty);
    if (taken.empty()) return Empty;
    finger = touch.finger;
    actorId = taken;
    // Keeps the distance between finger and feet, so that he is judged by where he stands, not by
    // where he was touched.
    grip = Seen(figures.Find(taken)->Object().Position()) - touch.position;
    return taken;
}

void SquadGrid::LetGo(const UITouch& touch) {
    if (touch.finger == finger) LetGo();
}

std::optional<SquadGrid::Cell> SquadGrid::CellUnder(const UITouch& touch) const {
    if (finger < 0 || touch.finger != finger) return std::nullopt;
    const Vec2 feet = touch.position + grip;
    Cell best;
    float nearest = std::numeric_limits<float>::max();
    for (int32_t x = 0; x < SquadEditor::GridNumX; ++x)
        for (int32_t y = 0; y < SquadEditor::GridNumY; ++y) {
            const Vec2 away = Seen(places({x, y})) - feet;
            // Shares of the width are stretched to the scale of the height: 0.09 across counts as
            // 0.16. There is no greatest distance, so a finger beside the board still gets the
            // nearest cell.
            const float distance = std::hypot(away.x * 16 / 9, away.y);
            if (distance >= nearest) continue;
            nearest = distance;
            best = {x, y};
        }
    return best;
}

}  // namespace game
