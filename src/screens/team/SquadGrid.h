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
    using Places = Vec3 (*)(Cell cell);

    /// Lines lie further and further away. The first is level with the stage's middle.
    static Vec3 PlaceOf(Cell cell);
    /// Another stage has its cells elsewhere. Everybody there looks that way, in degrees.
    explicit SquadGrid(Places places = PlaceOf, float heading = 0) : places(places), heading(heading) {}
    void Arrange(const SquadSchema& squad, const SquadFigures& figures) const;

    // ---- one finger at a time ----
    /// Who is touched, and carried from now on. Empty: nobody.
    String Take(const UITouch& touch, const SquadFigures& figures);
    /// Where he would stand now. Null: that finger carries nobody.
    std::optional<Cell> CellUnder(const UITouch& touch) const;
    const String& Carried() const { return actorId; }
    void LetGo() { finger = -1; }
    void LetGo(const UITouch& touch);  // when it is that finger

private:
    Places places;
    float heading;
    int finger = -1;
    String actorId;
    Vec2 grip;  // from the finger to his feet
};

}  // namespace game
