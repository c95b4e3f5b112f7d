#include "battle/show/view/ActorSounds.h"

#include "battle/rules/actor/GameCharacterMaker.h"
#include "battle/rules/actor/ModelData.h"
#include "data/tables/SoundTables.h"
#include "sound/SoundLoader.h"
#include "sound/SoundManager.h"

namespace game {
namespace {

const FighterPart sounds([](IActor& actor) { actor.AddSystem<ActorSounds>(); });

String SoundOf(const IActor& struck, const DamageInfo& blow) {
    const BattleSoundTable& table = BattleSoundTable::Instance();
    const bool isOurs = struck.TeamFlag == TeamFlagType::Red;
    if (blow.isCritical) return (isOurs ? table.playerCriticalDamageSound : table.enemyCriticalDamageSound).GetRandom();
    if (isOurs) return table.playerDamageSound.GetRandom();
    return table.GetImpactSound(blow.attacker ? std::max(0, blow.attacker->ModelData().impactSound) : 0);
}

}  // namespace

void ActorSounds::Preload() {
    if (!SoundLoader::findSound) return;
    for (const String& name : BattleSoundTable::Instance().GetClipsToPreload(false)) SoundManager::Instance().Load(name);
}

void ActorSounds::Init(IActor& actor) {
    _body = &actor;
    actor.Events().Damaged.Add([this](IActor& who, const DamageInfo& blow) {
        if (blow.amount > 0 && SoundLoader::findSound) PlaySound(SoundOf(who, blow), false, false);
    });
    actor.Events().Evaded.Add([this](IActor&, IActor*, int32_t) {
        if (SoundLoader::findSound) PlaySound(BattleSoundTable::Instance().missSound.GetRandom(), false, false);
    });
    actor.Events().Died.Add([this](IActor&, IActor*) { StopAllLoopSound(); });
    actor.Events().Destroyed.Add([this](IActor&) { StopAllLoopSound(); });
}

void ActorSounds::PlaySound(const String& clipName, bool loop, bool use2D) {
    if (clipName.empty() || !SoundLoader::findSound) return;  // no content, no sounds
    SoundManager& manager = SoundManager::Instance();
    const Ptr<SoundHandle> handle = use2D ? manager.Play2D(clipName, loop) : manager.Play3D(clipName, _body->Position(), loop);
    if (loop && handle) _loops.push_back(handle);
}

void ActorSounds::StopAllLoopSound() {
    for (const auto& loop : _loops)
        if (loop->IsValid()) loop->Stop();
    _loops.clear();
}

}  // namespace game
