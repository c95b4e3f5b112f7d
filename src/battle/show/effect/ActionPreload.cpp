/*
 * Spreads loading over many calls in small steps. Add queues a fighter; GoOn works until its time
 * is up, letting MakeFigure build the fighter's meshes and turn the steps of its fight animations
 * into _things, which GoOn then loads one by one. GoOn takes the next fighter only when _things is
 * empty, so one fighter is finished before another begins.
 */
#include "battle/show/effect/ActionPreload.h"

#include <algorithm>
#include <chrono>

#include "battle/rules/skill/ActionData.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/view/LookArg.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/tables/SoundTables.h"
#include "engine/model/Figure.h"
#include "sound/SoundLoader.h"
#include "sound/SoundManager.h"

namespace game {
namespace {

/// Of one animation. Those that nobody plays in a fight don't count.
struct Needs {
    // Copies by path, added up over the steps of one animation, since they may all be on screen
    // together.
    Dict<String, int32_t> effects;
    List<String> sounds;

    void Add(const ActionArg::Header& arg, int32_t costume) {
        const auto effect = [this](const String& path, int32_t count = 1) {
            if (!path.empty()) effects[path] += count;
        };
        // The first type that matches decides; an argument of a type not listed here adds nothing.
        if (const auto* shown = dynamic_cast<const ActionArg::Effect*>(&arg)) {
            effect(shown->costumeResourcePathInfo.For(costume, shown->resourcePath));
        } else if (const auto* absorb = dynamic_cast<const ActionArg::Absorb*>(&arg)) {
            effect(absorb->resourcePath);
            effect(absorb->targetEffectResourcePath, std::max(1, absorb->maxTargetNo));
        } else if (const auto* hit = dynamic_cast<const ActionArg::Hit*>(&arg)) {
            effect(hit->effectPath);
            effect(hit->selfEffectPath);
        } else if (const auto* area = dynamic_cast<const ActionArg::CreateAoE*>(&arg)) {
            effect(area->resourcePath);
            for (const String& sound : {area->beginSound, area->progressLoopSound, area->endSound}) sounds.push_back(sound);
        } else if (const auto* shot = dynamic_cast<const ActionArg::FireProjectile*>(&arg)) {
            // One copy for each projectile: three need 3, and an empty list still counts as 1.
            effect(shot->costumeResourcePathInfo.For(costume, shot->resourcePath), std::max(1, int32_t(shot->projectiles.size())));
            sounds.push_back(shot->explosionSound);
        } else if (const auto* move = dynamic_cast<const ActionArg::Move*>(&arg)) {
            effect(move->explosionResourcePath);
            effect(move->aoe.resourcePath);
            sounds.push_back(move->explosionSound);
        } else if (const auto* heard = dynamic_cast<const ActionArg::PlaySound*>(&arg)) {
            for (const auto& clip : heard->clips) sounds.push_back(clip.costumeResourcePathInfo.For(costume, clip.name));
        } else if (const auto* summon = dynamic_cast<const ActionArg::Summon*>(&arg)) {
            effect(summon->effectPath);
        }
    }
};

bool IsPlayedInFights(AnimationStateType state) {
    using enum AnimationStateType;
    constexpr AnimationStateType others[] = {Damage1, Damage2, CriDamage1, Die1, Victory1, Charge1, Spawn1, Stay1, Run1, BackStep};
    return AnimationStateUtility::IsAttackState(state) || AnimationStateUtility::IsSkillState(state) ||
           std::ranges::find(others, state) != std::end(others);
}

}  // namespace

void ActionPreload::Add(int32_t raceType, int32_t costumeType) {
    // Both numbers in one key. It stays in _known after the work is done, so adding the same pair
    // again queues nothing.
    const int64_t who = Global::MakeLong(raceType, costumeType);
    if (std::ranges::find(_known, who) != _known.end()) return;
    _known.push_back(who);
    _waiting.push_back({raceType, costumeType});
}

bool ActionPreload::GoOn(World& world, Renderer& renderer, float seconds) {
    if (_waiting.empty() && _things.empty()) return false;
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<float>(seconds);
    // The clock is read only between steps: even with 0 seconds one step is done, and a long step
    // may overrun the time. The call that does the last step still returns true; the next one
    // returns false.
    do {
        if (_things.empty()) {
            MakeFigure(_waiting.front(), world, renderer);
            // Removed only now, because MakeFigure works on a reference to this entry.
            _waiting.pop_front();
            continue;
        }
        const Thing thing = _things.front();
        _things.pop_front();
        if (thing.count) EffectLoader::Preload(thing.path, thing.count);
        else SoundManager::Instance().Load(thing.path);
    } while (Clock::now() < end && !(_waiting.empty() && _things.empty()));
    return true;
}

void ActionPreload::MakeFigure(const Who& who, World& world, Renderer& renderer) {
    const RaceData* race = RowOf::Race(who.race);
    if (!race) return;
    if (const Ptr<const Model> model = LoadAsset<const Model>(race->modelName))
        _figures.push_back(MakeFigureMeshes(world, renderer, model, who.costume));
    // Grouped by state because counts add up within an animation but not between animations. If
    // one state needs a path twice and a later one three times, _effects goes to 2 and then to 3,
    // not to 5; a further state that needs 2 queues nothing. The same holds between fighters, who
    // share _effects.
    Dict<int32_t, Needs> states;
    for (const RuntimeActionData::Step& step : RuntimeActionData::Of(race->modelName)->Steps())
        if (IsPlayedInFights(step.state)) states[int32_t(step.state)].Add(*step.arg, who.costume);
    for (const auto& [state, needs] : states) {
        for (const auto& [path, count] : needs.effects)
            if (int32_t& ready = _effects[path]; ready < count) {
                ready = count;
                _things.push_back({path, count});
            }
        // Without findSound no sounds are queued, but the effects of the remaining states still
        // are.
        if (!SoundLoader::findSound) continue;
        for (const String& sound : needs.sounds)
            for (const String& take : BattleSoundTable::Instance().TakesOf(sound)) _things.push_back({take, 0});
    }
}

}  // namespace game
