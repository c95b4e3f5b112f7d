#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "account/modes/SurvivalPvpOpponents.h"
#include "account/team/Session.h"
#include "arena/server/Actor.h"
#include "arena/server/World.h"
#include "arena/solo/Server.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/fort/GameMode_GuildWarOffense.h"
#include "battle/rules/manor/GameMode_ManorDefense.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/survival/SurvivalPvpBattle.h"
#include "battle/show/screen/ActorDebug.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/Narration.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"
#include "engine/base/PerWorld.h"
#include "engine/record/Copy.h"
#include "screens/gallery/BattleTrial.h"
#include "screens/gallery/BuiltInRows.h"
#include "ui/ViewLoader.h"
#include "ui/ViewRoot.h"

namespace game {

bool IsReadyForTrial() {
    static bool loads = false, lacksRows = false;
    ViewLoader& loader = ViewLoader::Instance();
    if (loader.IsLoading() || loads || !ViewRoot::Instance()) return false;  // the first scene is still to come
    if (BalanceManager::GetStageBalanceData()) return true;
    if (std::exchange(lacksRows, false)) throw std::runtime_error("there are no rows in the content beside the program");
    loads = true;
    loader.GetWorld().Start(loader, LoadBuiltInRows(&loader, [](bool success) {
        loads = false;
        lacksRows = !success;
    }));
    return false;
}

void MakeWayForTrial() {
    if (!ViewLoader::IsBeforeContent()) return;
    ViewLoader::Instance().ClearStack();
    ViewLoader::Instance().PushStackForce(ViewType::NullView);
}

static constexpr int32_t TrialSquadIdx = 999;      // no squad of the game has it
static constexpr const char* TrialHero = "trial";  // begins their ids

/// Heroes whom only this client knows go with their battle: a company that has signed in sends its own somewhere afterwards.
static void ForgetTrialHeroes() {
    Session& session = Session::Instance();
    if (!session.IsOnlineMode || ViewLoader::Instance().CurrentViewType() == ViewType::BattleView) return;
    session.Team().RemoveSquad(TrialSquadIdx);
    std::erase_if(session.Team().actors, [](const auto& hero) { return hero->_id.View().starts_with(TrialHero); });
}

void PushTrial(const std::shared_ptr<BattleViewParam>& param) {
    static PerWorld<bool> isWatched;
    if (!std::exchange(*isWatched, true)) ViewLoader::Instance().onCompleteLoadingView.Add(&ViewLoader::Instance(), ForgetTrialHeroes);
    MakeWayForTrial();
    ViewLoader::Instance().Push(ViewType::BattleView, param, Unasked());
}

namespace {

constexpr int32_t LevelsAnAwakening = 20;

/// One of each category, as far as he is awake.
void ChooseAwakened(ActorSchema& hero) {
    const SkillBalanceData& data = SkillRows();
    for (const auto& place : data.awkSkillUnlockDatas) {
        const size_t category = hero.awkSkills.size();
        if (place->isFixed || hero.awkLevel < place->reqAwkLevel || category >= data.awkSkillCategoryDatas.size()) continue;
        hero.awkSkills.push_back(std::make_shared<AwkSkillSchema>());
        hero.awkSkills.back()->sid = place->sid;
        hero.awkSkills.back()->type = data.awkSkillCategoryDatas[category]->skillTypes.front();
    }
}

/// Heroes by number, in a squad of their own. Only this client knows them: the account on the server stays as it is.
void MakeSquad(TeamSchema& team, int32_t level, const List<int32_t>& races) {
    team.RemoveSquad(TrialSquadIdx);
    const auto squad = std::make_shared<SquadSchema>();
    squad->idx = TrialSquadIdx;
    for (const int32_t race : races) {
        if (!RowOf::Race(race)) throw std::runtime_error("there is no hero " + std::to_string(race));
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = TrialHero + std::to_string(race);
        hero->race = race;
        hero->level = level;
        hero->teamId = team._id;  // by which the record knows them
        hero->grade = 1;
        hero->awkLevel = level / LevelsAnAwakening;
        ChooseAwakened(*hero);
        std::erase_if(team.actors, [&](const auto& other) { return other->_id == hero->_id; });
        team.actors.push_back(hero);
        const auto slot = std::make_shared<SquadSlotSchema>();
        slot->actorId = hero->_id;
        slot->isControlActor = squad->slots.empty();
        squad->slots.push_back(slot);
    }
    team.AddSquad(squad);
}

/// The place where the game fights on this stage; the one that is wished for, when no mission names one.
void FindPlace(BattleViewParam& param, const String& otherwise) {
    param.levelSceneNames = {otherwise};
    if (!param.stageData->bosses.empty()) param.customLayoutId = 1;  // the layout in which a boss has his place
    for (const auto& set : StageRows().missionSetDatas)
        for (const auto& mission : set->missionDatas) {
            const int32_t degree = mission->GetDegreeByStageId(param.stageData->stageId);
            if (degree < 0) continue;
            param.levelSceneNames = {mission->levelNamesByDegree.ValueAt(degree)};
            param.customLayoutId = mission->customLayoutIdsByDegree.ValueAt(degree);
        }
}

/// scene NAME: a scene of the story, at any time; in a battle it takes the stage, and gives it back.
const DriverStep scene("scene", [](const std::vector<std::string>& words) {
    if (!IsReadyForTrial()) return false;
    const String name = words.size() > 1 ? words[1] : "";
    if (ViewLoader::Instance().CurrentViewType() == ViewType::BattleView && CutsceneEventManager::PlayByName(name)) return true;
    PushTrial(CutsceneOnly::MakeParam(name, "Cutscene"));
    return true;
});

/// narrate Normal|Letter|Chapter "WORDS": a caption over whatever is there. A chapter's first line has its number before "::".
const DriverStep narrate("narrate", [](const std::vector<std::string>& words) {
    int32_t type = 0;
    if (!EnumNames(static_cast<Narration::Type*>(nullptr))->Parse(words.at(1), type))
        throw std::runtime_error("no caption is a " + words[1]);
    NarrationManager::Instance().Show(Narration::Type(type), Empty, words.at(2), 0.5f, 0.5f, 3, nullptr);
    return true;
});

/// battle STAGE [LEVEL HERO...] [in SCENE]: any stage, at any time, with the player's first squad or with these heroes. Nobody need have
/// signed in, and no server hears of it. Stages of the story are fought in the yard, unless a scene is named.
const DriverStep battle("battle", [](const std::vector<std::string>& words) {
    const auto number = [&](size_t i) { return i < words.size() ? std::atoi(words[i].c_str()) : 0; };
    if (!IsReadyForTrial()) return false;
    const auto param = std::make_shared<BattleViewParam>();
    param->stageData = BattleViewParam::StageOf(number(1));
    if (!param->stageData) throw std::runtime_error("there is no such stage");
    param->contentsType = BattleContentsType::Test;
    param->modeType = GameModeType(param->stageData->stageType);
    const auto in = std::find(words.begin(), words.end(), "in");
    FindPlace(*param, in != words.end() && in + 1 != words.end() ? String(in[1]) : String("Battle_Yard"));

    Session& session = Session::Instance();
    if (session.Team().actors.empty()) session.Init(Clone(TeamRows().initialTeamData));
    List<int32_t> races = Empty;
    for (size_t i = 3; i < size_t(in - words.begin()); ++i) races.push_back(number(i));
    if (!races.empty()) {
        MakeSquad(session.Team(), number(2), races);
        param->squadIdx = TrialSquadIdx;
    }
    PushTrial(param);
    return true;
});

/// A run that nobody keeps: its doors follow from their numbers, and what is won there is gone with it.
struct TrialRun : SurvivalPvpBattle {
    SurvivalPvpDoor door;

    SurvivalPvpDoor Open(int32_t cycle) const {
        constexpr int32_t Apart = 7919;  // no two doors have the same luck
        SurvivalPvpDoor next{.cycle = cycle, .cycleSeed = cycle * Apart};
        if (const auto team = SurvivalPvpOpponents::Make(next.cycle, next.cycleSeed)) next.opponentTeams.push_back(team);
        return next;
    }
    void AskStanding(Func<void(const SurvivalPvpStanding&)> then) override {
        SurvivalPvpStanding standing{.door = door};
        const TeamSchema& team = Team();
        for (const auto& slot : team.GetSquad(TrialSquadIdx)->slots) {
            standing.actorStates.push_back(std::make_shared<SurvivalPvpActorStateSchema>());
            *standing.actorStates.back() = {.actorId = slot->actorId, .hpRate = 1, .inSquad = true};
        }
        then(standing);
    }
    void BeginDoor(Func<void()> then) override { then(); }
    void AskNextDoor(const SurvivalPvpProgress&, Func<void(const SurvivalPvpDoor&)> then) override { then(door = Open(door.cycle + 1)); }
    void TakeBreak() override { ViewLoader::Instance().BackToPrev(Unasked()); }
};

/// door NUMBER LEVEL HERO...: the House of Shut Doors, from this door on, with these heroes. Up to five fight; the others come in for those
/// who fall.
const DriverStep door("door", [](const std::vector<std::string>& words) {
    if (!IsReadyForTrial()) return false;
    if (words.size() < 4) throw std::runtime_error("door NUMBER LEVEL HERO...");
    constexpr size_t Places = 5;
    List<int32_t> races = Empty;
    for (size_t i = 3; i < words.size(); ++i) races.push_back(std::atoi(words[i].c_str()));
    Session& session = Session::Instance();
    if (session.Team().actors.empty()) session.Init(Clone(TeamRows().initialTeamData));
    if (!session.IsOnlineMode) session.Team().actors.clear();  // a company that has signed in goes on afterwards
    MakeSquad(session.Team(), std::atoi(words[2].c_str()), races);
    auto& slots = session.Team().GetSquad(TrialSquadIdx)->slots;
    if (slots.size() > Places) slots.resize(Places);
    const auto run = std::make_shared<TrialRun>();
    run->door = run->Open(std::max(1, std::atoi(words[1].c_str())));
    const Ptr<BattleViewParam> param = SurvivalPvpBattle::ParamOf(run);
    param->contentsType = BattleContentsType::Test;
    param->squadIdx = TrialSquadIdx;
    PushTrial(param);
    return true;
});

/// manor TYPE STEP [LEVEL HERO...] [with TOWER X Z TURN...]: holds a manor's door behind these towers; without heroes with the player's
/// first squad. All hired hands can be called. No server hears of it.
const DriverStep manor("manor", [](const std::vector<std::string>& words) {
    if (!IsReadyForTrial()) return false;
    const auto number = [&](size_t i) { return i < words.size() ? std::atoi(words[i].c_str()) : 0; };
    const ManorDefenseBalanceData& rows = ManorDefenseRows();
    const auto with = size_t(std::find(words.begin(), words.end(), "with") - words.begin());
    const auto battle = std::make_shared<ManorBattle>();
    const auto layout = std::make_shared<ManorLayoutSchema>();
    layout->degree = number(2) - 1;
    for (size_t i = with + 1; i + 3 < words.size(); i += 4) {
        const auto tower = std::make_shared<TowerLayoutSchema>();
        *tower = {number(i), std::strtof(words[i + 1].c_str(), nullptr), std::strtof(words[i + 2].c_str(), nullptr), float(number(i + 3))};
        layout->AddTower(tower);
    }
    battle->manor = rows.FindManor(number(1));
    battle->layout = layout;
    for (const auto& hand : rows.mercenaries) {
        battle->hands.push_back(std::make_shared<MercenarySchema>());
        battle->hands.back()->type = hand->type;
        if (std::ssize(battle->hands) == rows.mercenarySlotCount) break;
    }
    const Ptr<BattleViewParam> param = battle->manor ? ManorBattle::ParamOf(battle) : nullptr;
    if (!param) throw std::runtime_error("there is no such manor, or it has no such step");
    param->contentsType = BattleContentsType::Test;
    Session& session = Session::Instance();
    if (session.Team().actors.empty()) session.Init(Clone(TeamRows().initialTeamData));
    List<int32_t> races = Empty;
    for (size_t i = 4; i < std::min(with, words.size()); ++i) races.push_back(number(i));
    if (!races.empty()) {
        MakeSquad(session.Team(), number(3), races);
        param->squadIdx = TrialSquadIdx;
    }
    PushTrial(param);
    return true;
});

/// raze LEVEL HERO... [against LEVEL]: attacks a fort that is held by three in each room. Up to four go in; all others of the company may
/// come in for them. As many hired hands as one can have can be called. No server hears of it.
const DriverStep raze("raze", [](const std::vector<std::string>& words) {
    if (!IsReadyForTrial()) return false;
    const auto number = [&](size_t i) { return i < words.size() ? std::atoi(words[i].c_str()) : 0; };
    const auto against = size_t(std::find(words.begin(), words.end(), "against") - words.begin());
    constexpr size_t Places = 4;
    constexpr int32_t Rooms = 4, Apart = 20, Races[] = {2, 5, 8, 3, 6, 9};
    constexpr Vec2 Posts[] = {{-3, -3}, {3, -3}, {0, -7}};
    const GuildWarBalanceData& rows = GuildWarRows();
    const auto battle = std::make_shared<GuildWarBattle>();
    battle->fortress = std::make_shared<GuildWarFortressSchema>();
    battle->fortress->season = rows.seasons.front()->season;
    battle->fortress->team = std::make_shared<TeamSchema>();
    for (int32_t i = 0; i < Rooms * std::ssize(Posts); ++i) {
        const auto hero = GameCharacterMaker::MakeStranger(Races[size_t(i) % std::size(Races)], std::max(1, number(against + 1)));
        battle->fortress->team->actors.push_back(hero);
        const Vec2 post = Posts[size_t(i) % std::size(Posts)];
        const auto place = std::make_shared<GuildWarFortressHeroLocationSchema>();
        *place = {hero->_id, post.x, post.y - float(i / std::ssize(Posts) * Apart)};
        battle->fortress->heroLocations.push_back(place);
    }
    for (const auto& kind : rows.units) {
        if (kind->category != int32_t(GuildFortressUnitCategoryType::Mercenary)) continue;
        battle->units.push_back(std::make_shared<GuildWarFortressUnitSchema>());
        *battle->units.back() = {"trial" + std::to_string(kind->type), kind->type};
        if (std::ssize(battle->units) == rows.maxMercenarySlot) break;
    }
    const Ptr<BattleViewParam> param = GuildWarBattle::ParamOf(battle);
    param->contentsType = BattleContentsType::Test;
    Session& session = Session::Instance();
    if (session.Team().actors.empty()) session.Init(Clone(TeamRows().initialTeamData));
    List<int32_t> races = Empty;
    for (size_t i = 2; i < std::min(against, words.size()); ++i) races.push_back(number(i));
    if (races.empty()) throw std::runtime_error("raze LEVEL HERO... [against LEVEL]");
    MakeSquad(session.Team(), number(1), races);
    auto& slots = session.Team().GetSquad(TrialSquadIdx)->slots;
    if (slots.size() > Places) slots.resize(Places);
    param->squadIdx = TrialSquadIdx;
    PushTrial(param);
    return true;
});

/// over [lost]: decides the battle that goes on, and its report comes. In one on the server inside the client a side falls: of a duel that
/// is a round. There `over own` fells those alone whom the player leads.
const DriverStep over("over", [](const std::vector<std::string>& words) {
    Stage* stage = Stage::Instance();
    if (!stage || ViewLoader::Instance().CurrentViewType() != ViewType::BattleView) throw std::runtime_error("there is no battle");
    const bool isWon = words.size() < 2;
    using Arena::Virtual::Server;
    const Arena::Virtual::Game* live = Server::HasInstance() ? Server::Instance().CurrentGame() : nullptr;
    if (!live || !GameModeUtility::IsArenaMode(Stage::CurrentMode().Type))
        return stage->Decide(isWon ? BattleResult::GameClear : BattleResult::GameOver), true;
    const bool isOwn = !isWon && words[1] == "own";
    for (const auto& actor : std::vector(live->GetWorld().Actors())) {
        const bool isOurs = actor->TeamFlag() == int32_t(TeamFlagType::Red);
        if (isOwn ? actor->TeamId() == Team()._id && !actor->IsAi() : isOurs != isWon) actor->SelfDestruct();
    }
    return true;
});

/// describe: all about everybody in the battle, where the script was started.
const DriverStep describe("describe", [](const std::vector<std::string>&) {
    using Option = ActorDebugInfoOption;
    ActorDebugInfoFilter::allActor = ActorDebugInfoFilter::allEnemy = true;
    for (bool* each : {&Option::showAIInfo, &Option::showTacticsInfo, &Option::showConditionInfo, &Option::showBasicAbilityInfo,
                       &Option::showItemStaticBuffOpInfo, &Option::showSkillStaticBuffOpInfo, &Option::showDynamicBuffOpInfo,
                       &Option::showExtraBuffOpInfo, &Option::showGlobalBuffOpInfo, &Option::showStackInfo, &Option::showActionInfo,
                       &Option::showTargetInfo, &Option::showSkillInfo})
        *each = true;
    for (const auto& actor : ActorManager::Instance().Actors())
        std::printf("%s\n%s\n", actor->Object().Name().c_str(), ActorDebug::BuildActorDebugInfo(*actor).c_str());
    return true;
});

/// fog: lies over the battle that goes on, and the player sees what his heroes see.
const DriverStep fog("fog", [](const std::vector<std::string>&) {
    FogOfWar::Begin(TeamFlagType::Red);
    return true;
});

/// film: without the interface, as somebody who records wants it, until the back key.
const DriverStep film("film", [](const std::vector<std::string>&) {
    if (ViewRoot* root = ViewRoot::Instance()) root->SetIsRecodingMode(true);
    return true;
});

}  // namespace
}  // namespace game
