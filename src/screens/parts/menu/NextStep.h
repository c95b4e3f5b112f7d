#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

class Quest;
struct UISwitcherByBool;

/// What is worth doing when the story has nothing next, one touch away.
struct NextStep {
    String title = Empty, place = Empty;
    int32_t race = 0;  // whose face stands beside it; 0: nobody's
    Func<void()> go;   // null: there is nothing

    /// The first of them that has anything is named. Those between `Lamp` and `EasyLamp` take turns: each day begins with another one, and
    /// whoever has been led to one today finds the next. Nothing is named a third time in a row while there is anything else.
    enum class Kind { Tale, Lamp, Chapter, Doors, Awakening, Quest, Friend, Guest, Pieces, GreatBoss, EasyLamp, Count };
    Kind kind = Kind::Count;
    struct Offers {
        Offers(Kind kind, NextStep (*find)());
    };
    /// `first` goes before all others.
    static NextStep Find(Kind first = Kind::Tale);
    void Follow() const;

    /// A fight that asks for so much that the company still gains something there.
    static bool IsWorthTheWalk(int32_t asked, int32_t own);

    /// The main story's next quest, as long as it can go on. Null: it has nothing next.
    static const game::Quest* Story();
};

/// The slip that names it, for as long as it is switched on.
class UINextStep : public Component {
    COMPONENT(UINextStep, Component)
public:
    void Go();

protected:
    void OnEnable() override;

private:
    Routine Follow();

    Ref<GameObject> slip, sign;
    Ref<UILabel> labelTitle, labelPlace;
    Ref<UITexture> textureFace;
    Ptr<UISwitcherByBool> switcherHasStep;
    bool isOnRoad = false;  // whoever is there is nearest to those who ask for something
    bool isWayOut = false;  // it leads onto the road for as long as the story goes on there
    NextStep step;
};

}  // namespace game
