#pragma once

#include "showcase/CampCharacterMaker.h"

namespace game {

/// The spots of a camp, for the squad's heroes, the companion and the pet.
class CampModelLocations : public Component {
    COMPONENT(CampModelLocations, Component)
public:
    static CampModelLocations* Instance();

    /// Null for a spot that isn't there and for a hero without a model.
    Character* CreateActor(int index, const Ptr<ActorSchema>& schema);
    void ClearActors();
    size_t ActorCount() const { return actors.size(); }

protected:
    void OnDestroy() override { ClearActors(); }

private:
    List<Ref<GameObject>> locations;
    std::vector<Ref<Character>> actors;
};

}  // namespace game
