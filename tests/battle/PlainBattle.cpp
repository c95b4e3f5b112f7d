/*
 * Sets up small battles on made-up rows, skills, actions and a made-up model; just the behaviour
 * trees are read from content. PlainContent fills the global tables and loader hooks and empties
 * them at its end, PlainField builds a world with floors and a stage, and LeagueBattle puts two
 * equal teams on such a field and folds their state after each step. The content must therefore
 * exist before a field and outlast it. Fighters are added first, then comes Begin, then Step again
 * and again.
 */
#include "tests/battle/PlainBattle.h"

#include <stdexcept>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "core/VantorHelper.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/model/Model.h"
#include "engine/object/Asset.h"
#include "engine/physics/Collider.h"
#include "engine/record/RecordJson.h"

namespace game {
namespace {

// Race 3 stands here twice, so a team is five heroes of four races. A race named here also needs a
// row from PlainContent.
constexpr int32_t Heroes[] = {3, 4, 5, 9, 3};

// Not valid JSON until the constructor of PlainContent has put a number in place of WEAKEST. The
// highest critical and evasion rates are 0, which leaves both out of these battles.
constexpr const char* Rules = R"({"hpPerStamina": 10, "atkPerStr": 1, "phyDefPerRes": 1, "magDefPerInt": 1, "minDmgStart": WEAKEST,
    "defWeight1": 0.5, "defWeight2": 0.25, "criDmgRate": 150, "minCriDmgRate": 100, "maxCriDmgRate": 300, "minCriRate": 0, "maxCriRate": 0,
    "maxEvdRate": 0, "mpMax": 100, "rpMax": 100, "minBornAbilityHpWeight": 0.1, "maxBornAbilityHpWeight": 3})";

// The skill that Race gives to everybody. The name Attack1 ties it to the hit in Actions and to a
// state in PlainModel, so the three must change together.
constexpr const char* Skills = R"({"skillDataMap": {"100": {"type": 100, "skillId": 1, "tag": 256, "maxLevel": 5,
    "animationTypes": ["Attack1"], "opGroups": [{"damageOp": [{"damageType": 1, "damageWeight": 100, "applyCritical": true,
    "requireTargetType": 4}]}]}}})";

// Each value is a name, an @ and JSON inside a string, hence the escaped quotes. The times have to
// lie within the states of PlainModel: the hit at 0.3 of 0.8 in Attack1, the destroy at 0.9 of 1
// in Die1.
constexpr const char* Actions = R"({"modelName": "plain", "datas": [
    {"key": "hit", "type": "Hit", "clipName": "Attack1", "time": 0.3, "value":
     "hit@{\"clipName\":\"Attack1\",\"opIdx\":0,\"applyGroupId\":-1,\"target\":\"Enemy\",\"hitAreas\":[{\"type\":\"Circle\",\"value\":2}]}"},
    {"key": "destroy", "type": "Destroy", "clipName": "Die1", "time": 0.9, "value": "destroy@{\"clipName\":\"Die1\"}"}]})";

// Returns one member of raceDataMap with no comma behind it; the caller puts them together.
// Resistance is used for bornIntWeight too.
std::string Race(int32_t type, bool isHero, float strength, float resistance, float stamina) {
    const auto number = [](float value) { return std::to_string(value); };
    return "\"" + std::to_string(type) + "\": {\"type\": " + std::to_string(type) + ", \"grade\": 1, \"aiType\": " + (isHero ? "1" : "2") +
           ", \"tag\": 2, \"damageType\": 1, \"modelName\": \"plain\", \"normalAtkAtkFactor\": 1, \"skillAtkAtkFactor\": 1, "
           "\"bornStrWeight\": " +
           number(strength) + ", \"bornResWeight\": " + number(resistance) + ", \"bornIntWeight\": " + number(resistance) +
           ", \"bornStmWeight\": " + number(stamina) + ", \"actorSkillList\": [{\"skillType\": 100, \"level\": 1}]}";
}

// Throws with the parser's message instead of returning null, so callers may dereference the
// result unchecked.
Ptr<const Json> Parse(const std::string& text) {
    String error;
    Ptr<const Json> json = Json::Parse(text, &error);
    if (!json) throw std::runtime_error(std::string(error.View()));
    return json;
}

Ptr<const Model> PlainModel() {
    const auto model = std::make_shared<Model>();
    model->name = "plain";
    model->costumes.emplace_back();
    const auto add = [&](const char* name, float length, bool loop) {
        ModelState state;
        state.name = name;
        state.length = length;
        state.loop = loop;
        // Die1 gets no exit, so a fallen figure isn't led back to standing; looping states go on
        // until something else ends them.
        if (!loop && std::string_view(name) != "Die1") state.exits.emplace_back().atEnd = true;  // back to standing
        model->states.push_back(std::move(state));
    };
    add("Stay1", 1, true);
    add("Run1", 0.8f, true);
    for (const char* name : {"Attack1", "Damage1", "CriDamage1", "Down1"}) add(name, 0.8f, false);
    add("Die1", 1, false);
    add("Victory1", 1, true);
    return model;
}

}  // namespace

PlainContent::PlainContent(float stamina, int32_t weakestBlow) {
    std::string rules = Rules;
    const std::string_view mark = "WEAKEST";
    // Rules must hold the mark exactly once: a second would stay behind and spoil the JSON, and
    // with none replace would throw.
    rules.replace(rules.find(mark), mark.size(), std::to_string(weakestBlow));
    std::string races = "{\"baseValPerGrade\": [100, 100, 100, 100, 100], \"incValPerLevel\": 0, \"raceDataMap\": {";
    // The comma after the last hero is right because 10001 follows. A stamina of 2 gives heroes a
    // weight of 80 where 1 gives 40.
    for (const int32_t hero : {3, 4, 5, 9}) races += Race(hero, true, 20, 5, 40 * stamina) + ", ";
    races += Race(10001, false, 5, 10, 3) + ", " + Race(10002, false, 500, 10, 1000) + ", " + Race(20003, false, 5, 10, 3) + "}}";
    const std::pair<const char*, std::string> own[] = {
        {"ActorBalanceData", races}, {"BattleBalanceData", rules}, {"SkillBalanceData", Skills}};
    Dict<String, Ptr<void>> rows;
    // Tables that have no text here are registered as well, with their records just as create made
    // them.
    for (const String& name : BalanceManager::GetFileNames()) {
        const RecordType& type = *RecordType::Find(name);
        const Ptr<void> record = type.create();
        for (const auto& [which, text] : own)
            if (name == which) ReadJson(*Parse(text), type, record.get());
        rows.Add(name, record);
    }
    String wrong;
    // Thrown before the hooks below are set. The destructor doesn't run when a constructor fails,
    // so hooks set earlier would stay behind.
    if (!BalanceManager::RegisterBalanceDatas(rows, wrong)) throw std::runtime_error("wrong rows: " + std::string(wrong.View()));
    // The name is ignored, so any figure gets these actions, parsed anew at each call. The model
    // below is likewise the same for all, but built once and shared.
    RuntimeActionData::load = [](const String&) { return Parse(Actions); };
    BehaviorTree::load = [](const String& name) { return Json::Load("content/tree/" + name + ".json"); };
    AssetLoader<const Model>::load = [model = PlainModel()](const String&) { return model; };
}
// Rows and hooks are global: of two contents alive at once, the first to go would empty them for
// the other.
PlainContent::~PlainContent() {
    AssetLoader<const Model>::load = nullptr;
    BehaviorTree::load = nullptr;
    RuntimeActionData::load = nullptr;
    BalanceManager::Reset();
}

PlainField::PlainField(int32_t seed) {
    // Comes before anything is built, so that numbers drawn during the set-up also depend on the
    // seed.
    BattleRandom::InitSeed(seed);
    World& world = app.GetWorld();
    world.AddScene("Plain");
    GameObject& field = world.Create("Field");
    field.Add<Ground>();
    for (const int layer : {int(LayerNavMesh), int(LayerFloor)}) {
        GameObject& floor = world.Create("Floor", &field);
        floor.SetLayer(layer);
        floor.Add<Collider>().Set({0, -1, 0}, {40, 2, 40}, 0);
    }
    BattleManualUpdator::Instance().UpdateOrder = BattleManualUpdator::UpdateOrderType::LowerAttack;
    Stage& stage = field.Add<Stage>();
    stage.Init(GameModeType::Normal, 0, nullptr);
    stage.Mode().SetAutoBattleMode(AutoBattleModeType::FullAuto);
}
PlainField::~PlainField() { BattleRandom::Clear(); }

Character& PlainField::Add(int32_t race, TeamFlagType side, Vec3 place, bool useAI) {
    static int32_t count = 0;
    GameCharacterCreateParam param;
    param.schema = std::make_shared<ActorSchema>();
    param.schema->race = race;
    param.schema->grade = param.schema->level = 1;
    // The count runs on across fields, so ids differ even between two battles with the same seed;
    // FoldAll doesn't fold them, and such battles can still match.
    param.schema->_id = std::to_string(++count);
    param.teamFlag = side;
    param.dontDestroyAfterDie = true;
    param.pos = place;
    // Looks along x towards the middle of the field: from -5 to the right, from 5 to the left, so
    // the two sides face each other.
    param.lookPos = Vec3{0, 0, place.z};
    param.useAI = useAI;
    Character* actor = GameCharacterMaker::Create(param);
    if (!actor) throw std::runtime_error("no figure for race " + std::to_string(race));
    return *actor;
}
BattleResult PlainField::Result() const { return Stage::Instance()->Result(); }
void PlainField::Begin() {
    Stage::Instance()->OnStartBattle();
    Stage::Instance()->OnPlayBattle();
}
void PlainField::Step() {
    World& world = app.GetWorld();
    // Objects made since the last step are started before time moves on, and destroyed ones are
    // cleared away after it. The interval is fixed, so a battle doesn't depend on how fast the
    // machine runs.
    world.StartPending();
    BattleManualUpdator::Instance().Step(BattleManualUpdator::DefaultUpdateInterval);
    world.Sweep();
}

LeagueBattle::LeagueBattle(int32_t seed) : field(seed) {
    for (const TeamFlagType side : {TeamFlagType::Red, TeamFlagType::Blue}) {
        const std::shared_ptr<ActorGroup> group = ActorGroup::Create(false);
        for (size_t slot = 0; slot < std::size(Heroes); ++slot) {
            // Slots 0 to 4 stand at z -3, -1.5, 0, 1.5 and 3, so each hero has one of his own race
            // opposite.
            Character& hero = field.Add(Heroes[slot], side, {side == TeamFlagType::Red ? -5.0f : 5.0f, 0, (float(slot) - 2) * 1.5f});
            group->Add(hero, false);
            // Red gets the places 0 to 4 and blue 5 to 9; FoldAll names fighters by these numbers,
            // so the order must not change.
            fighters.push_back(&hero);
        }
    }
    field.Begin();
}
void LeagueBattle::Step() {
    field.Step();
    ++steps;
    FoldAll();
}

void LeagueBattle::FoldAll() {
    const auto indexOf = [this](const IActor* actor) {
        // A null actor skips the search and gives -1; otherwise it would match the first fighter
        // that is gone, whose reference is null as well.
        for (size_t i = 0; actor && i < fighters.size(); ++i)
            if (fighters[i].Get() == actor) return int32_t(i);
        return -1;
    };
    for (size_t i = 0; i < fighters.size(); ++i) {
        const IActor* actor = fighters[i].Get();
        // Folded even if the fighter is gone, so that his absence leaves its mark too.
        Fold(int32_t(i));
        if (!actor) continue;
        Fold(actor->Parameter().RaceType());
        Fold(int32_t(actor->TeamFlag));
        const Vec3 at = actor->Position();
        for (const float value : {at.x, at.y, at.z, actor->Angle(), actor->CurHp(), actor->CurMp(), actor->CurRp()}) Fold(value);
        Fold(int32_t(actor->AnimationSystem().CurState()));
        Fold(actor->AnimationSystem().CurStateElapsedTime());
        // A target goes in by its place in the list, since its address may differ from run to run.
        Fold(indexOf(actor->AISystem().GetTarget(true)));
        for (const Skill* skill : actor->SkillSystem().ActiveSkills()) Fold(skill->CoolDownDelay());
    }
    // Tells two runs apart as soon as one has drawn more random numbers, even if no fighter shows
    // a difference yet.
    Fold(BattleRandom::DrawCount());
    Fold(Stage::CurrentMode().PlayTime());
    Fold(int32_t(Result()));
}

}  // namespace game
