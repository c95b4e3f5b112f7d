/*
 * Builds the hazards and gifts of a run, drives them, and makes the actors they put in the ring.
 * The Setup methods fill one list with entries for different cycles at once; the manager then
 * passes time and events on to all of them and makes no cycle check of its own.
 * AddGimmicksAfterMaxCycle extends that list once the cycle number has passed the data.
 */
#include "battle/rules/survival/SurvivalPvpGimmick.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(SurvivalPvpTrapSpawnGroup, id)

static const SurvivalPvpData& Rows() { return *StageRows().survivalPvpData; }

// ---- what comes when ----

void SurvivalPvpGimmickManager::SetupBonusGimmicks(const List<Ptr<SurvivalPvpBonusStateSchema>>& bonusStates) {
    // A null state and a gift that can't be made are both dropped here, because the loops further
    // down call every entry without a null check.
    for (const auto& state : bonusStates)
        if (auto gift = state ? SurvivalPvpGifts::Create(_context, *state) : nullptr) _gimmicks.push_back(std::move(gift));
}

// Blends between x and y: with 60 and 90, a draw of 0.5 gives 60 + 0.5 * 30 = 75.
float SurvivalPvpGimmickManager::GetWorldBossSpawnTime(const Tuple2f& time, MersenneTwister& random) {
    return time.x + random.NextFloat() * (time.y - time.x);
}

static const SurvivalPvpGimmickTrapData* GetRandomTrapData(MersenneTwister& random) {
    const auto& traps = Rows().trapDatas;
    if (traps.empty()) return nullptr;
    // A single row takes no draw, so adding a second one shifts what the later draws decide.
    return traps[traps.size() == 1 ? 0 : size_t(random.Next()) % traps.size()].get();
}

// Keep the order of these loops: boss times, trap rows and cannon layouts draw from one generator,
// and a swap would give other results for the same seed.
void SurvivalPvpGimmickManager::SetupGimmicks() {
    const SurvivalPvpData& rows = Rows();
    MersenneTwister& random = _context.CurCycleRandom();
    for (const auto& area : rows.damageAreaDatas) _gimmicks.push_back(SurvivalPvpHazards::DamageArea(_context, area->cycle, *area));
    for (const auto& boss : rows.worldBossDatas)
        _gimmicks.push_back(SurvivalPvpHazards::WorldBoss(_context, boss->cycle, GetWorldBossSpawnTime(*boss->time, random), *boss));
    for (const auto& times : rows.trapSpawnTimeDatas)
        if (const auto* trap = GetRandomTrapData(random)) _gimmicks.push_back(SurvivalPvpHazards::Trap(_context, *times, *trap));
    for (const auto& cannon : rows.cannonDatas)
        _gimmicks.push_back(SurvivalPvpHazards::Cannon(_context, *cannon, StageRows().GetSurvivalPvpRandomCannonLayout(random)));
}

// Each call appends another set for the current cycle, so a second call in the same cycle would
// double the hazards.
void SurvivalPvpGimmickManager::AddGimmicksAfterMaxCycle() {
    const SurvivalPvpData& rows = Rows();
    const int32_t cycle = _context.CurCycle(), beyond = cycle - rows.maxCycle;
    if (beyond <= 0) return;
    for (const auto& boss : rows.worldBossDatas) {
        if (boss->cycle != rows.maxCycle) continue;
        const bool ends = SurvivalPvpWorldBossType(boss->type) == SurvivalPvpWorldBossType::GameOver;
        const float sooner = ends ? rows.gameEndWorldBossSpawnTimeDecFactor : rows.penaltyWorldBossSpawnTimeDecFactor;
        const float earliest = ends ? rows.gameEndWorldbossMinimumSpawnTime : rows.penaltyWorldbossMinimumSpawnTime;
        // With maxCycle 5, cycle 7 and a factor of 10, a draw of 75 becomes 75 - 10 * 2 = 55; a
        // minimum of 60 would then lift it to 60.
        const float time = GetWorldBossSpawnTime(*boss->time, _context.CurCycleRandom()) - sooner * float(beyond);
        _gimmicks.push_back(SurvivalPvpHazards::WorldBoss(_context, cycle, std::max(time, earliest), *boss));
    }
    const auto area = std::ranges::find_if(rows.damageAreaDatas, [&](const auto& each) { return each->cycle == rows.maxCycle; });
    if (area != rows.damageAreaDatas.end()) _gimmicks.push_back(SurvivalPvpHazards::DamageArea(_context, cycle, **area));
}

void SurvivalPvpGimmickManager::Update(float seconds) {
    // Index and re-read size keep this loop valid if an update adds a gimmick; the list must not
    // grow inside the range loops below.
    for (size_t i = 0; i < _gimmicks.size(); ++i) _gimmicks[i]->Update(seconds);
}
void SurvivalPvpGimmickManager::OnStartState(SurvivalPvpStateType type) {
    for (const auto& gimmick : _gimmicks) gimmick->OnStartState(type);
}
void SurvivalPvpGimmickManager::OnEndState(SurvivalPvpStateType type) {
    for (const auto& gimmick : _gimmicks) gimmick->OnEndState(type);
}
void SurvivalPvpGimmickManager::OnOppActorDead(IActor& actor) {
    for (const auto& gimmick : _gimmicks) gimmick->OnOppActorDead(actor);
}

// ---- who comes ----

IActor* SurvivalPvpActorCreator::Create(const Fixture& fixture) {
    if (!RowOf::Race(fixture.race)) return nullptr;
    GameCharacterCreateParam param;
    param.type = ActorType::Npc;
    param.schema = GameCharacterMaker::MakeStranger(fixture.race, fixture.level);
    param.name = ActorDescTool::GetActorName(fixture.race);
    param.pos = fixture.pos;
    // A point and not a direction: from (2, 0, 3) facing (0, 0, 1) he looks at (2, 0, 4).
    param.lookPos = fixture.pos + fixture.forward;
    param.teamFlag = fixture.teamFlag;
    param.equipPresetIdx = int32_t(EquipPresetIdx::Pvp);
    if (!fixture.hasBar) param.hpBarType = HpBarType::None;
    param.useAI = fixture.thinks;
    return GameCharacterMaker::Create(param);
}
void SurvivalPvpActorCreator::LetGo(IActor& actor) { actor.DestroyActor(actor.RenderingSystem().Dissolve("die")); }

}  // namespace game
