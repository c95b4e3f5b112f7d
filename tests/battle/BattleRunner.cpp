/*
 * Feeds the battle rules from the files under content/ and plays one battle in fixed steps,
 * folding what happens into a running hash. BattleContent fills global tables and loader hooks, so
 * it has to exist before a BattleRunner and outlive it. Both runner constructors seed the random
 * numbers, subscribe through Prepare, set up the stage, bring heroes where asked and then start
 * the play. From there Step drives the updator, and the ActorsStepped listener, FoldActors, counts
 * the step and extends the hash.
 */
#include "tests/battle/BattleRunner.h"

#include <algorithm>
#include <stdexcept>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/BattleTables.h"
#include "engine/object/Template.h"
#include "engine/record/Copy.h"
#include "engine/record/RecordJson.h"
#include "tests/battle/FairFight.h"
#include "tests/battle/MadeModels.h"
#include "tools/content/ActionFiles.h"
#include "tools/content/made/BattleTemplates.h"

namespace game {
namespace {

/// A source, read once.
const Ptr<const Json>& Load(const String& path) {
    static Dict<String, Ptr<const Json>> known;
    // The reference is the slot in the cache itself, so a read that works fills it for later
    // calls. A failed one leaves it null, and the next call tries the disk again.
    Ptr<const Json>& json = known[path];
    String error;
    if (!json) json = Json::Load("content/" + path + ".json", &error);
    if (!json) throw std::runtime_error(std::string(error.View()));
    return json;
}

/// One that the content tool would make.
Ptr<const Json> Ground(const std::string& name) {
    static const content::MadeTemplates made = [] {
        content::MadeTemplates all;
        content::MakeBattleTemplates("content", all);
        return all;
    }();
    String error;
    // Yard becomes content/template/battle/Yard.json, First is looked for under night/, and a name
    // with a slash keeps its own folder. A file on disk wins over the made template.
    const std::string folder = name == "First" ? "night/" : name.find('/') == std::string::npos ? "battle/" : "";
    if (const Ptr<const Json> own = Json::Load("content/template/" + folder + name + ".json", &error)) return own;
    return Json::Parse(made.at("battle/" + name));
}

}  // namespace

BattleContent::BattleContent() {
    Dict<String, Ptr<void>> rows;
    for (const String& name : BalanceManager::GetFileNames()) {
        const RecordType& type = *RecordType::Find(name);
        const Ptr<void> record = type.create();
        ReadJson(*Load("data/" + name), type, record.get());
        rows.Add(name, record);
    }
    String wrong;
    if (!BalanceManager::RegisterBalanceDatas(rows, wrong)) throw std::runtime_error("wrong rows: " + std::string(wrong.View()));

    // Skills are aimed as in the game: at a spot, ahead, or at somebody.
    ReadJson(*Load("table/SkillControlDataTable"), SkillControlDataTable::Type, &SkillControlDataTable::Instance());

    RuntimeActionData::load = [](const String& model) { return content::LoadActions("content/actiondata/" + model + ".json"); };
    BehaviorTree::load = [](const String& name) { return Load("tree/" + name); };
    // The closure shares ownership of the models, so they live until the destructor clears this
    // hook.
    AssetLoader<const Model>::load = [models = std::make_shared<MadeModels>()](const String& name) { return models->Find(name); };
}
BattleContent::~BattleContent() {
    AssetLoader<const Model>::load = nullptr;
    BehaviorTree::load = nullptr;
    RuntimeActionData::load = nullptr;
    SkillControlDataTable::Forget();
    BalanceManager::Reset();
}

BattleRunner::BattleRunner(int32_t stageId, int32_t seed, const char* ground, int32_t level, bool isLed) {
    BattleRandom::InitSeed(seed);
    Begin(stageId, ground, level, isLed);
}
BattleRunner::~BattleRunner() { BattleRandom::Clear(); }

BattleRunner::BattleRunner(const Ptr<BattleViewParam>& battle, const char* ground, int32_t level) {
    BattleRandom::InitSeed(battle->battleSeed);
    Prepare(ground);
    Stage& stage = *Stage::Instance();
    stage.Init(battle);
    if (level != 0) BringHeroes(level, false);
    stage.OnStartBattle();
    stage.OnPlayBattle();
}

void BattleRunner::Prepare(const char* ground) {
    World& world = app.GetWorld();
    BattleContent::AddGround(world, ground);
    BattleManualUpdator::Instance().ActorsStepped.Add([this](float) { FoldActors(); });
    // Subscribed before Stage::Init, so that actors who join during the setup get their Damaged
    // listener as well.
    ActorManager& actors = ActorManager::Instance();
    actors.ActorAdded.Add([this](IActor& actor) {
        actor.Events().Damaged.Add([this](IActor& hurt, const DamageInfo& blow) {
            if (IsOver()) return;
            Fold(hurt.Parameter().RaceType());
            Fold(blow.skillType);
            Fold(blow.amount);
        });
    });
    actors.ActorDied.Add([this](IActor& actor) {
        if (!IsOver()) Fold(actor.Parameter().RaceType());
    });
}

void BattleContent::AddGround(World& world, const char* name) {
    world.AddScene("Ground");
    Template::Read(Ground(name), name, [](const String& path) -> Ptr<const Template> {
        // Nested templates are named by path, but Ground picks the folder itself, so only the last
        // part is passed on: a/b/Wall gives Wall. Without a slash rfind returns npos, npos + 1
        // wraps to 0, and the whole name stays.
        const std::string part(path.View().substr(path.View().rfind('/') + 1));
        return Template::Read(Ground(part), path);
    })->Instantiate(world);
}

void BattleRunner::Begin(int32_t stageId, const char* ground, int32_t level, bool isLed) {
    const Ptr<const StageData> data = BattleViewParam::StageOf(stageId);
    if (!data) throw std::runtime_error("no stage " + std::to_string(stageId));
    Prepare(ground);
    Stage& stage = *Stage::Instance();
    stage.Init(GameModeType(data->stageType), data->bosses.empty() ? 0 : 1, data);
    BringHeroes(level, isLed);
    stage.OnStartBattle();
    stage.OnPlayBattle();
}

void BattleRunner::BringHeroes(int32_t level, bool isLed) {
    Stage& stage = *Stage::Instance();
    stage.Mode().SetAutoBattleMode(isLed ? AutoBattleModeType::Manual : AutoBattleModeType::FullAuto);
    const Vec3 start = stage.Layout()->GetFirstStartPoint()->Object().Position();
    // A copy, because the slots, the dress and the levels set below must not change the shared row
    // that later battles start from.
    const Ptr<TeamSchema> team = Clone(TeamRows().initialTeamData);
    if (stage.GetStageData() && stage.GetStageData()->stageType == StageType::Solo) team->squads.front()->slots.resize(1);
    FairFight::Dress(*team);
    // One star for each eight levels, held between 1 and 6: level 1 gives 0 and is raised to 1,
    // level 30 gives 3, and from 48 on it stays 6.
    constexpr int32_t LevelsAStar = 8, Stars = 6;
    for (const auto& hero : team->actors) {
        if (level <= 0) continue;
        hero->level = level;
        hero->grade = std::clamp(level / LevelsAStar, 1, Stars);
    }
    stage.SetControlGroup(
        GameCharacterMaker::CreatePlayerTeam(*team, BattleViewParam(), start, stage.NextWavePosition(start).value_or(Vec3{})));
}

// Finds by bisection the one bonus rate, for health, attack and defence alike, at which the summed
// power of the group meets battlePower. That works as long as power grows with the rate.
void BattleRunner::Equip(int32_t battlePower) {
    const auto wear = [](float rate) {
        List<int32_t> ops = Empty;
        for (const ActorAbilityType type : {ActorAbilityType::HpRate, ActorAbilityType::AllAtkRate, ActorAbilityType::AllDefRate})
            ops.push_back(ExtraBuffOpUtil::MakeOpVal(int32_t(type), rate));
        int32_t power = 0;
        for (const auto& hero : Stage::PlayerGroup()->Actors()) {
            hero->ChangeParameter().SetExtraBuffOps(ops);
            // The rate changes MaxHp, so health is filled up to the new value. Once the fight is
            // on, this would undo damage.
            hero->SetCurHp(hero->MaxHp());
            power += BattleRows().CalcActorBattlePower(hero->Parameter(), true);
        }
        return power;
    };
    // Sixteen halvings of a span of 4080 leave about 0.06. The first try is 1960; if that is too
    // weak, the next is 2980. The heroes keep the last rate tried, and a target beyond the range
    // ends next to its nearer end.
    float least = -80, most = 4000;
    for (int i = 0; i < 16; ++i) {
        const float rate = (least + most) / 2;
        (wear(rate) < battlePower ? least : most) = rate;
    }
}

void BattleRunner::EquipAsAdvised(float share) {
    Equip(int32_t(float(FairFight::AdvisedPower(*Stage::Instance()->GetStageData())) * share));
}

void BattleRunner::Step() {
    World& world = app.GetWorld();
    world.StartPending();
    BattleManualUpdator::Instance().Step(BattleManualUpdator::DefaultUpdateInterval);
    world.Sweep();
}

// steps stands still once there is a result, so this stays at the length of the battle even if
// stepping goes on.
float BattleRunner::Seconds() const { return float(steps) * BattleManualUpdator::DefaultUpdateInterval; }

// FNV-1a: each byte is xored in before the multiplication, which wraps at 64 bits, so order
// matters. The raw bytes count, so a folded type must have no padding, and 0.0 and -0.0 give
// different hashes.
void BattleRunner::Fold(const void* bytes, size_t size) {
    for (size_t i = 0; i < size; ++i) hash = (hash ^ static_cast<const uint8_t*>(bytes)[i]) * 1099511628211u;
}

void BattleRunner::FoldActors() {
    if (IsOver()) return;
    ++steps;
    for (const auto& actor : ActorManager::Instance().Actors()) {
        Fold(actor->CurHp());
        Fold(actor->Position());
        Fold(actor->Angle());
    }
}

}  // namespace game
