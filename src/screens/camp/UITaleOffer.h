#pragma once

#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace game {

/// Kew's tale, one touch away from whoever hasn't heard it yet. Afterwards it is told in the collection.
class UITaleOffer : public Component {
    COMPONENT(UITaleOffer, Component)
public:
    void Hear();

protected:
    void OnEnable() override;

private:
    Routine Follow();

    Ref<GameObject> offer;
    bool waitsForFirstLamps = false;  // who is on his way to them has enough to learn
};

}  // namespace game
