#pragma once

#include "screens/team/SquadEditor.h"
#include "screens/team/SquadFigures.h"

namespace engine {
struct UITouch;
}

namespace game {

/// The chalked boards of a league squad: everybody stands on a cell of his own, and a finger carries him to another.
class SquadGrid {
public:
    using Cell = SquadEditor::Cell;

    /// Lines lie further and further away. The first is level with the stage's middle.
    static Vec3 PlaceOf(Cell cell);
    static void Arrange(const SquadSchema& squad, const SquadFigures& figures);

    // ---- one finger at a time ----
    /// Who is touched, and carried from now on. Empty: nobody.
    String Take(const UITouch& touch, const SquadSchema& squad, const SquadFigures& figures);
    /// Where he would stand now. Null: that finger carries nobody.
    std::optional<Cell> CellUnder(const UITouch& touch) const;
    const String& Carried() const { return actorId; }
    void LetGo() { finger = -1; }

private:
    int finger = -1;
    String actorId;
    Vec2 grip;  // from the finger to his feet
};

}  // namespace game
