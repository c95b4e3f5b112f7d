#include "arena/battle/GameMode_Raid.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "sound/BackgroundSoundManager.h"

namespace game {
namespace {

/// Against a great boss one fights as in raids. Each brings his own music. Whoever has stood in for him goes when the true one comes.
class GameMode_WorldBoss final : public GameMode_Raid {
public:
    void Init() override {
        GameMode_Raid::Init();
        ActorManager::Instance().ActorAdded.Add(Stage::Instance(), [](IActor& actor) {
            if (actor.ActorName != "$boss" && actor.ActorName != "$fakeboss") return;
            BackgroundSoundManager::Instance().OnArenaBossAdded(actor.Parameter().RaceType());
            if (actor.ActorName != "$boss") return;
            IActor* other = ActorManager::Instance().FindActorByFilter([](const IActor& one) { return one.ActorName == "$fakeboss"; });
            if (other && other->IsDead()) other->DestroyActor(0);
        });
    }

protected:
    const char* ChatName() const override { return "worldboss"; }
};

const ModeOf<GameMode_WorldBoss> mode(GameModeType::WorldBoss);

}  // namespace
}  // namespace game
