/*
 * Turns what happens to an actor into sounds. Blows and misses pick a clip from the battle's sound
 * table, animations name their own, and both end in one method that chooses a take and plays it.
 * Sounds that loop are kept, moved along with the actor, and stopped when his state changes, he
 * hides or he is destroyed.
 */
#include "battle/show/view/ActorSounds.h"

#include <algorithm>

#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "core/MersenneTwister.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Dict.h"
#include "engine/base/PerWorld.h"
#include "sound/SoundLoader.h"
#include "sound/SoundManager.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

const FighterPart sounds([](IActor& actor) { actor.AddSystem<ActorSounds>(); });

/// What one hears of a blow; a giant's sounds the same however it lands.
String SoundOf(const IActor& struck, const DamageInfo& blow) {
    // An empty name makes PlaySound return at once, so harm that doesn't come from an enemy is
    // silent.
    if (!blow.attacker || !blow.attacker->IsEnemyOf(struck)) return "";
    const BattleSoundTable& table = BattleSoundTable::Instance();
    const bool isHero = struck.ActorType == ActorType::Hero;
    // Asked before the critical blow, so a large attacker's critical hit on a hero still has the
    // boss sound.
    if (isHero && blow.attacker->ModelData().large) return table.playerBossDamageSound.GetRandom();
    if (blow.isCritical) return (isHero ? table.playerCriticalDamageSound : table.enemyCriticalDamageSound).GetRandom();
    if (isHero) return table.playerDamageSound.GetRandom();
    // A negative number of the model counts as 0.
    return table.GetImpactSound(std::max(0, blow.attacker->ModelData().impactSound));
}

}  // namespace

void ActorSounds::Preload() {
    if (!SoundLoader::findSound) return;
    for (const String& name : BattleSoundTable::Instance().GetClipsToPreload(false)) SoundManager::Instance().Load(name);
}

String ActorSounds::TakeOf(const String& clip) {
    static PerWorld<Dict<String, String>> last;
    const List<String> takes = BattleSoundTable::Instance().TakesOf(clip);
    // With fewer than two takes there is nothing to alternate. The drawing below also relies on
    // two different names among the takes, or it would not end.
    if (takes.size() < 2) return clip;
    String& take = (*last)[clip];
    // Remembered by clip and shared by all actors of a world, so two fighters in turn don't get
    // the same take either.
    const String before = take;
    while (take == before) take = takes[size_t(MersenneTwister::Range(0, int32_t(takes.size()) - 1))];
    return take;
}

void ActorSounds::Init(IActor& actor) {
    _body = &actor;
    actor.Events().Damaged.Add([this](IActor& who, const DamageInfo& blow) {
        if (blow.amount > 0 && SoundLoader::findSound) PlaySound(SoundOf(who, blow), false, false);
    });
    actor.Events().Evaded.Add([this](IActor& who, IActor*, int32_t) {
        // A miss is heard only for the fighter under control.
        if (who.IsControlled() && SoundLoader::findSound) PlaySound(BattleSoundTable::Instance().missSound.GetRandom(), false, false);
    });
    // A loop belongs to the state that started it; without this it would sound on into the next
    // one.
    actor.Events().AnimationStateChanged.Add([this](IActor&, AnimationStateType, AnimationStateType) { StopAllLoopSound(); });
    actor.Events().Hided.Add([this](IActor&) { StopAllLoopSound(); });
    actor.Events().Destroyed.Add([this](IActor&) { StopAllLoopSound(); });
}

/// Others fight on while somebody's screen is still closed.
static bool IsBehindTheCover(const IActor& actor) {
    return BattleServer::Of(actor) && ViewLoader::HasInstance() && ViewLoader::Instance().IsLoading();
}

void ActorSounds::PlaySound(const String& clipName, bool loop, bool use2D) {
    if (clipName.empty() || !SoundLoader::findSound || IsBehindTheCover(*_body)) return;  // no content, no sounds
    SoundManager& manager = SoundManager::Instance();
    const String take = TakeOf(clipName);
    if (!_loops.empty()) {
        const Ptr<AudioClip> clip = manager.Load(take);
        // While a loop of this very clip still plays, a new request for it is dropped, even one
        // that wouldn't loop.
        if (std::ranges::any_of(_loops, [&](const auto& playing) { return playing->IsValid() && playing->Clip() == clip; })) return;
    }
    const Ptr<SoundHandle> handle = use2D ? manager.Play2D(take, loop) : manager.Play3D(take, _body->Position(), loop);
    // A sound that plays once isn't kept: it stays where it began and StopAllLoopSound doesn't cut
    // it.
    if (!loop || !handle) return;
    _loops.push_back(handle);
    // One handler is enough for the actor's whole life, as it goes through whatever loops are
    // there at the time. Adding it again would only repeat the work.
    if (std::exchange(_follows, true)) return;
    _body->Events().Update.Add([this] {
        for (const auto& playing : _loops)
            if (playing->IsValid()) playing->SetPosition(_body->Position());
    });
}

void ActorSounds::StopAllLoopSound() {
    for (const auto& loop : _loops)
        if (loop->IsValid()) loop->Stop();
    _loops.clear();
}

}  // namespace game
