#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

class Quest;
class UIModelViewer;
struct WorldPointData;

/// The dark lamp to which the road leads next, and what makes one curious about it.
struct NextLamp {
    const WorldPointData* point = nullptr;  // null: all of them burn
    const Quest* quest = nullptr;           // it is lit for it

    /// Of the field in which the point `after` stands, else of the main road.
    static NextLamp Find(int32_t after = 0);
    /// Whom one meets there for the first time, or after the longest while. Great foes go first.
    static int32_t NewcomerAt(const WorldPointData& point);
    /// What makes one curious: how its night is called, or what is told of the newcomer where that only names the place.
    String Tale() const;
};

/// It is promised after a victory: who waits there, in the dark, and what is told of the place. Or else whoever the story leads to first,
/// or who asked for the victory.
class UINextLamp : public Component {
    COMPONENT(UINextLamp, Component)
public:
    /// Gone when there is none. `favour`: for which it was won; null: for none.
    void Promise(int32_t after, const Quest* favour);

private:
    Ref<UIModelViewer> model;
    Ref<UILabel> labelPlace, labelTale, labelFoe;
};

}  // namespace game
