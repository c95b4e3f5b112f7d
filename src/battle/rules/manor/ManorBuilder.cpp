/*
 * Turns a saved layout into standing towers. Load clears the grid and the old towers, then has
 * each entry built by CreateTower and lets the tower take its squares. For a real battle, a tower
 * also gets its AI, may block the way, and has its statistics booked to the player's team.
 */
#include "battle/rules/manor/ManorBuilder.h"

#include "account/team/Session.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/manor/Tower.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ManorDataUtil.h"
#include "data/RowOf.h"

namespace game {

void ManorBuilder::Load(const ManorData& manor, const ManorLayoutSchema& layout, bool fights) {
    StageGrid* grid = StageGrid::Instance();
    if (!grid) return;
    // The squares are freed before the new towers ask for theirs, or the old holders would still
    // be on them.
    grid->Reset();
    ActorManager::Instance().DestroyAll([](const IActor& actor) { return actor.ActorType == ActorType::Tower; });
    for (const auto& said : layout.towers) {
        Tower* tower = said ? CreateTower(said->type, ManorDataUtil::GetTowerUpgradeCount(manor, layout.degree, said->type),
                                          {said->x, 0, said->z}, said->angle, fights)
                            : nullptr;
        // An entry for which no tower could be made is left out, and the rest are still built.
        if (tower) tower->TakePlace();
    }
}

/// What it does is the company's doing: whoever has chosen which one to raise wants to know.
static void CountAsOwn(const Tower& tower) {
    // The statistics are found by actor id, so this can run only after the figure has been
    // created.
    const Ptr<BattleStat> stat = BattleStatManager::Instance().GetBattleStat(tower.Parameter().ActorId().View());
    if (!stat) return;
    stat->teamId = Team()._id;
    stat->owned = true;
    stat->towerType = tower.Type();
    const StageGridCell* cell = StageGrid::Instance() ? StageGrid::Instance()->GetCell(tower.Position()) : nullptr;
    if (cell) stat->cellX = cell->x, stat->cellY = cell->y;
}

Tower* ManorBuilder::CreateTower(int32_t type, int32_t upgradeCnt, Vec3 pos, float angle, bool fights) {
    const ManorDefenseBalanceData* rules = BalanceManager::GetManorDefenseBalanceData();
    const TowerData* data = rules ? rules->FindTower(type) : nullptr;
    const RaceData* race = data ? RowOf::Race(data->raceType) : nullptr;
    if (!race) return nullptr;
    GameCharacterCreateParam param;
    param.type = ActorType::Tower;
    param.schema = GameCharacterMaker::MakeStranger(data->raceType, ManorDataUtil::GetLevel(*data, upgradeCnt));
    // The packed number starts at 1: a tower without upgrades gets 1, one with two upgrades gets
    // 3.
    for (const auto& skill : race->actorSkillList)
        if (skill) param.extraSkills.push_back(Global::MakeLong(skill->skillType, upgradeCnt + 1));
    param.teamFlag = TeamFlagType::Red;
    param.pos = pos;
    param.hpBarType = HpBarType::None;
    param.cantBeTarget = true;
    param.useAI = fights;
    // Adds a Tower as the figure's character, and the static_cast below relies on that.
    param.body = [data, upgradeCnt](GameObject& figure) -> Character& {
        Tower& tower = figure.Add<Tower>();
        tower.Init(*data, upgradeCnt);
        return tower;
    };
    auto* tower = static_cast<Tower*>(GameCharacterMaker::Create(param));
    if (!tower) return nullptr;
    tower->SetPosition(pos);  // also where nobody could walk
    // Position and base side have to be set before TakePlace, because the footprint is taken from
    // both.
    tower->SetBaseAngle(angle);
    if (fights && data->isNavMeshObstacle) tower->StandInTheWay();
    if (fights) CountAsOwn(*tower);
    return tower;
}

}  // namespace game
