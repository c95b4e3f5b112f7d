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

/// What is worth doing when the story has nothing next, one touch away.
struct NextStep {
    String title = Empty, place = Empty;
    int32_t race = 0;  // whose face stands beside it; 0: nobody's
    Func<void()> go;   // null: there is nothing

    /// The first of them that has anything is named. What can be done now goes before what takes days.
    enum class Kind { Lamp, Guest, Awakening, Quest, GreatBoss, Count };
    struct Offers {
        Offers(Kind kind, NextStep (*find)());
    };
    /// `first` goes before all others.
    static NextStep Find(Kind first);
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
    bool isOnRoad = false;  // whoever is there is nearest to those who ask for something
    NextStep step;
};

}  // namespace game
