#pragma once

#include "engine/object/Component.h"
#include "engine/physics/Collider.h"

namespace game {

class AdventureEntityObject;

/// Notices when the party's leader comes near an entity, and when he has gone.
class AdventureEntitySensor : public Component {
    COMPONENT(AdventureEntitySensor, Component)
public:
    void Init(AdventureEntityObject& object);
    /// It takes the place of one that the party stood at: whoever is still there isn't announced again.
    void HintRevivedSensoredObject() { _waitsForRevived = 2; }

protected:
    void OnPhysics() override;

private:
    bool IsPartyInside();

    Ref<AdventureEntityObject> _entityObject;
    Ref<Collider> _area;
    int _waitsForRevived = 0;  // steps
};

}  // namespace game
