/*
 * Keeps a camp figure's model loaded while the figure exists, and gives its object a character
 * when it starts. The loader is told of the model in OnCreate and released in OnDestroy, so the
 * two calls stay paired even for a figure that OnStart switches off.
 */
#include "screens/camp/PlacedCampCharacter.h"

#include "account/team/Session.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/ModelLoader.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "showcase/CampCharacterMaker.h"

namespace game {

MEMBERS(PlacedCampCharacter, startState, touchState, requireActorType)

void PlacedCampCharacter::OnCreate() {
    const ModelData* model = Object().Get<ModelData>();
    if (!model) return;
    modelRefName = model->modelName;
    ModelLoader::Instance().IncManualModelRef(modelRefName);
}
void PlacedCampCharacter::OnDestroy() {
    // An empty name means that OnCreate found no model and took no count, so there is none to give
    // back.
    if (!modelRefName.empty() && ModelLoader::HasInstance()) ModelLoader::Instance().DecManualModelRef(modelRefName);
}

void PlacedCampCharacter::OnStart() {
    if (requireActorType != Always && !Team().FindActorByRaceType(requireActorType)) {
        Object().SetActive(false);
        return;
    }
    auto schema = std::make_shared<ActorSchema>();
    schema->race = 1;
    Character& actor = CampCharacterMaker::Attach(Object(), CampActorCreateParam::CreateCampParam(std::move(schema)));
    // A startState of 0 leaves the character in the state it was attached with.
    if (startState != 0) actor.AnimationSystem().ChangeState(AnimationStateType(startState));
}

}  // namespace game
