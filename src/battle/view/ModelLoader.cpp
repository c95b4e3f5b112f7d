/*
 * Creates world objects from model names. A race is first turned into its model name through the
 * balance data, then takes the same way as any other model.
 */
#include "battle/view/ModelLoader.h"

#include "battle/actor/ModelData.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "engine/app/Application.h"
#include "engine/model/Figure.h"
#include "engine/object/World.h"

namespace game {

bool ModelLoader::CanSpawnByModelName(const String& modelName) { return LoadAsset<const Model>(modelName) != nullptr; }

GameObject* ModelLoader::SpawnByModelName(const String& modelName, int32_t costumeType) {
    // Loaded before the object is created, so an unknown name leaves nothing behind in the world.
    Ptr<const Model> model = LoadAsset<const Model>(modelName);
    if (!model) return nullptr;
    GameObject& object = Application::Instance()->GetWorld().Create(modelName);
    Figure& figure = object.Add<Figure>();
    figure.SetModel(std::move(model));
    figure.SetCostume(costumeType);
    object.Add<ModelData>().modelName = modelName;
    return &object;
}

// Null when the balance data, the race or its model is missing.
GameObject* ModelLoader::SpawnByRaceType(int32_t raceType, int32_t costumeType) {
    const ActorBalanceData* data = BalanceManager::GetActorBalanceData();
    const RaceData* race = data ? data->FindRaceData(raceType) : nullptr;
    return race ? SpawnByModelName(race->modelName, costumeType) : nullptr;
}

}  // namespace game
