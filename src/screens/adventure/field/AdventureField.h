#pragma once

#include "core/Game.h"

namespace game {

class AdventureEntityObject;

/// The field that is open, as those know it who stand or walk on it: AdventureViewContextNew is one.
class AdventureField {
public:
    virtual ~AdventureField() = default;
    /// Null unless the field is the current view.
    static AdventureField* Current();
    /// Below which marks hang over heads; null while no field is open.
    static GameObject* MarkRoot();

    /// As the action button does, once the party stands there.
    virtual void GoTo(AdventureEntityObject& somebody) = 0;
    /// False: there is nothing to do here.
    virtual bool OnClickActionButtonWithTarget(AdventureEntityObject* target) = 0;
    virtual void OnExclusiveActionEnterLeave(bool entering) = 0;

    /// The party's place has been set to where it goes next, and is no longer read from the scene.
    virtual void SetContextWasted() = 0;

    // ---- a way that is being walked ----
    /// A touch there leaves it alone: on the strip that began it, on the map that lies over the field, or on what covers a field that
    /// opens.
    static bool KeepsWay(Vec2 touch);
    virtual void OnAutoPathFindingStop() = 0;
};

}  // namespace game
