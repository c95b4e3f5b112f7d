/*
 * Walks through the steps of a fighter's model and loads the effects and sounds that they name, so
 * that they are there before a step is carried out. A second path goes through the skills of a
 * race instead and counts whom they summon, so that a caller can learn which other races matter.
 * Both begin with the race's row and do nothing without it.
 */
#include "battle/show/view/ActionPreload.h"

#include "battle/rules/skill/ActionData.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/view/LookArg.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/SkillRecords.h"
#include "sound/SoundManager.h"

namespace game {

// Tells the kind of a step by casting, and takes the first kind that fits. A kind that isn't
// listed loads nothing, so a new step with an effect or a sound of its own needs a branch here.
static void PreloadStep(const ActionArg::Header& step, int32_t costumeType) {
    constexpr int AtOnce = 2;  // one follows the other before it has gone
    const auto see = [](const String& path) { EffectLoader::Preload(path, AtOnce); };
    const auto hear = [](const String& clip) { SoundManager::Instance().Load(clip); };
    if (const auto* effect = dynamic_cast<const ActionArg::Effect*>(&step)) {
        // The costume may have its own effect, so the path must be chosen with the same costume
        // that the fighter will wear.
        see(effect->costumeResourcePathInfo.For(costumeType, effect->resourcePath));
    } else if (const auto* sound = dynamic_cast<const ActionArg::PlaySound*>(&step)) {
        for (const auto& clip : sound->clips) hear(clip.name);
    } else if (const auto* shot = dynamic_cast<const ActionArg::FireProjectile*>(&step)) {
        see(shot->costumeResourcePathInfo.For(costumeType, shot->resourcePath));
        see(shot->aoe.resourcePath);
        see(shot->summon.effectPath);
        hear(shot->explosionSound);
    } else if (const auto* area = dynamic_cast<const ActionArg::CreateAoE*>(&step)) {
        see(area->resourcePath);
        for (const String* clip : {&area->beginSound, &area->progressLoopSound, &area->endSound}) hear(*clip);
    } else if (const auto* move = dynamic_cast<const ActionArg::Move*>(&step)) {
        see(move->explosionResourcePath);
        hear(move->explosionSound);
    } else if (const auto* absorb = dynamic_cast<const ActionArg::Absorb*>(&step)) {
        see(absorb->resourcePath);
    } else if (const auto* flash = dynamic_cast<const ActionArg::Flash*>(&step)) {
        see(flash->resourcePath);
    } else if (const auto* summon = dynamic_cast<const ActionArg::Summon*>(&step)) {
        see(summon->effectPath);
    }
}

static const RaceData* RaceOf(int32_t raceType) {
    const ActorBalanceData* rows = BalanceManager::GetActorBalanceData();
    return rows ? rows->FindRaceData(raceType) : nullptr;
}

// Counts summoning entries, not skills: two entries for race 7 within one skill give 7 the count
// 2. The costume makes no difference here. Without the tables or the race the result is empty.
Dict<int32_t, int32_t> ActionPreload::SummonsOf(int32_t raceType, int32_t) {
    Dict<int32_t, int32_t> summons = Empty;
    const RaceData* race = RaceOf(raceType);
    const SkillBalanceData* rows = BalanceManager::GetSkillBalanceData();
    if (!race || !rows) return summons;
    for (const auto& known : race->actorSkillList)
        if (const SkillData* skill = known ? rows->FindSkillData(known->skillType) : nullptr)
            for (const auto& group : skill->opGroups)
                if (group)
                    for (const auto& op : group->summonOp)
                        if (op) ++summons[op->raceType];
    return summons;
}

void ActionPreload::Of(int32_t raceType, int32_t costumeType) {
    const RaceData* race = RaceOf(raceType);
    if (!race) return;
    // Steps belong to the model, so races that share a model name share them too.
    const auto data = RuntimeActionData::Of(race->modelName);
    for (const RuntimeActionData::Step& step : data->Steps()) PreloadStep(*step.arg, costumeType);
}

}  // namespace game
