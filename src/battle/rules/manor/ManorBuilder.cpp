#include "battle/rules/manor/ManorBuilder.h"

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/manor/Tower.h"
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
    grid->Reset();
    ActorManager::Instance().DestroyAll([](const IActor& actor) { return actor.ActorType == ActorType::Tower; });
    for (const auto& said : layout.towers) {
        Tower* tower = said ? CreateTower(said->type, ManorDataUtil::GetTowerUpgradeCount(manor, layout.degree, said->type),
                                          {said->x, 0, said->z}, said->angle, fights)
                            : nullptr;
        if (tower) tower->TakePlace();
    }
}

Tower* ManorBuilder::CreateTower(int32_t type, int32_t upgradeCnt, Vec3 pos, float angle, bool fights) {
    const ManorDefenseBalanceData* rules = BalanceManager::GetManorDefenseBalanceData();
    const TowerData* data = rules ? rules->FindTower(type) : nullptr;
    const RaceData* race = data ? RowOf::Race(data->raceType) : nullptr;
    if (!race) return nullptr;
    GameCharacterCreateParam param;
    param.type = ActorType::Tower;
    param.schema = GameCharacterMaker::MakeStranger(data->raceType, ManorDataUtil::GetLevel(*data, upgradeCnt));
    for (const auto& skill : race->actorSkillList)
        if (skill) param.extraSkills.push_back(Global::MakeLong(skill->skillType, upgradeCnt + 1));
    param.teamFlag = TeamFlagType::Red;
    param.pos = pos;
    param.hpBarType = HpBarType::None;
    param.cantBeTarget = true;
    param.useAI = fights;
    param.body = [data, upgradeCnt](GameObject& figure) -> Character& {
        Tower& tower = figure.Add<Tower>();
        tower.Init(*data, upgradeCnt);
        return tower;
    };
    auto* tower = static_cast<Tower*>(GameCharacterMaker::Create(param));
    if (!tower) return nullptr;
    tower->SetPosition(pos);  // also where nobody could walk
    tower->SetBaseAngle(angle);
    if (fights && data->isNavMeshObstacle) tower->StandInTheWay();
    return tower;
}

}  // namespace game
