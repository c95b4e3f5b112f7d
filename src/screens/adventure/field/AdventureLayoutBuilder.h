#pragma once

#include <vector>

#include "core/Singleton.h"
#include "screens/adventure/field/AdventureEntityObject.h"

namespace game {

/// Keeps those who stand on the field in step with the story.
///
/// One pass says of every entity of this field whether it comes, stays or goes, then what hangs over its head. What asks for a pass while
/// one runs gets another sweep of the same.
class AdventureLayoutBuilder : public Component, public Singleton<AdventureLayoutBuilder> {
    COMPONENT(AdventureLayoutBuilder, Component)
public:
    static constexpr const char* ObjectName = "~AdventureLayoutBuilder";
    static constexpr bool DiesWithItsScene = true;

    /// The field has opened.
    static void Init() { Instance().InvalidateInternal(true); }
    /// Something has changed. Nothing happens while no field is open.
    static void Invalidate();
    /// Once after each pass: the ground may have changed under the party.
    static bool IsPendingFixPlayerPosition() { return std::exchange(*_pendingFixPlayerPosition, false); }

    // ---- for the factory ----
    static void DestroyEntityObject(AdventureEntityObject& object, bool outOfLifetime);
    static void RunSpawnSequence(const AdventureEntityObject& object, bool comes);

private:
    void InvalidateInternal(bool init);
    void Sweep();
    void Place(Entity& entity, Ptr<const EntityLocationData> location);
    void PlaceTargets(Quest& quest);
    void ShowMarks();
    void Remove();

    static inline PerWorld<bool> _pendingFixPlayerPosition;
    bool _isInvalidating = false, _reservedInvalidation = false, _isInitInvalidation = false;
    int32_t _layoutRevisionId = 0;
    struct Doomed {
        Ref<AdventureEntityObject> object;
        bool outOfLifetime;
    };
    std::vector<Doomed> _pendingDestroyEntityObjects;
    std::vector<int32_t> _layoutRevisionEntities;  // those that were there after the last pass
    std::vector<Ref<AdventureEntityObject>> _removeEntityObjects;
};

}  // namespace game
