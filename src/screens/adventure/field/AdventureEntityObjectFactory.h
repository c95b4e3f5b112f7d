#pragma once

#include "screens/adventure/field/AdventureEntityObject.h"

namespace game {

/// Puts entities of the story on the field, keeps them as the story wants them, and takes them away.
struct AdventureEntityObjectFactory {
    /// Null when the entity has no look now, or nobody knows its figure. `location`: in place of its own. `isNew`: it wasn't there before.
    static AdventureEntityObject* CreateEntityObject(const Ptr<Entity>& entity, Ptr<const EntityLocationData> location, bool isNew);
    /// The same object, another one when its look has changed, or null.
    static AdventureEntityObject* InvalidateEntityObject(AdventureEntityObject& object);
    /// `withDestroyEvent`: its last behaviour plays first. `before` is called right before it goes.
    static void DestroyEntityObject(AdventureEntityObject& object, bool withDestroyEvent, Func<void(AdventureEntityObject&)> before);

    /// The entity that has the camera may stand there as another object.
    static void AcquireCameraTarget();
};

}  // namespace game
