/*
 * Settles battles without a player by running them in programs of their own. Write packs both
 * sides and a seed into one line of JSON; Decide deals such lines out in batches, and DecideSome
 * hands each batch to a program through a temporary file and reads back one number per fight. In
 * that program Run loads content and rules, then IsWonByRed rebuilds the teams and steps the
 * battle to its result. Loaders, stage, updater and BattleRandom belong to the whole process, so
 * loading comes first and battles follow one another.
 */
#include "sandbox/Fights.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <future>
#include <iostream>
#include <span>
#include <stdexcept>

#include "account/team/ServerBulkDatas.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/league/FlagPvpBattle.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/stage/Stage.h"
#include "content/ContentFiles.h"
#include "content/PrefabLoader.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "data/tables/AssetTable.h"
#include "engine/app/Application.h"
#include "engine/model/Model.h"
#include "engine/object/Asset.h"
#include "engine/object/Template.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"
#include "engine/render/Renderer.h"
#include "sandbox/Sandbox.h"

namespace game {
namespace {

/// One line of the program's input: who fights, with all that they wear.
struct FightLine {
    struct Side {
        String teamId;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<ItemSchema>> items;
        Ptr<SquadSchema> squad;
        static const RecordType Type;
    };
    Ptr<Side> red, blue;
    int32_t seed = 0;
    static const RecordType Type;
};
RECORD_IN(FightLine, Side, teamId, actors, items, squad)
RECORD(FightLine, red, blue, seed)

Ptr<FightLine::Side> LineOf(const Fights::Side& who) {
    const auto side = std::make_shared<FightLine::Side>();
    side->teamId = who.team->_id;
    side->squad = who.squad;
    for (const auto& slot : who.squad->slots) {
        const Ptr<ActorSchema> hero = who.team->FindActor(slot->actorId);
        if (!hero) continue;
        side->actors.push_back(hero);
        // One piece may be worn in several presets; it goes into the line once, told apart by its
        // _id.
        for (const auto& preset : hero->presetEquips)
            for (const Ptr<ItemSchema>& worn : preset)
                if (!FindRecord(side->items, &ItemSchema::_id, worn->_id)) side->items.push_back(worn);
    }
    return side;
}
FlagPvpBattle::Side Read(const FightLine::Side& side) {
    return {Fights::Side::Of(side.teamId, side.actors, side.items, side.squad).team, nullptr, {side.squad}};
}

/// What fighters are made of, from the content that players get.
void LoadFrom(const std::string& content) {
    ContentFiles::folder = content;
    AssetLoader<const Template>::load = PrefabLoader::Load;
    // Models are kept by name as long as this loader lives, so a second fighter with the same
    // model costs no reading. A name without a file stays null and is looked for again next time.
    AssetLoader<const Model>::load = [known = std::make_shared<Dict<String, Ptr<const Model>>>()](const String& name) {
        Ptr<const Model>& model = (*known)[name];
        const auto file = model ? std::nullopt : ContentFiles::Read("model/" + name + ".model");
        if (file) model = Model::Read(*file, nullptr);
        return model;
    };
    RuntimeActionData::load = [](const String& model) { return ContentFiles::ReadJson("actiondata/" + model + ".json"); };
    Ground::load = [](const String& mesh) { return ContentFiles::Read("navmesh/" + mesh + ".navmesh"); };
    BehaviorTree::load = [](const String& name) { return ContentFiles::ReadJson("tree/" + name + ".json"); };
    // How skills are aimed. What else there is belongs to those who watch.
    TableFiles::load = [nothing = Json::Parse("{}")](const String& name) {
        const Ptr<const Json> table = ContentFiles::ReadJson("table/" + name + ".json");
        return table ? table : nothing;
    };
}

/// By a program of its own.
std::vector<bool> DecideSome(std::span<const std::string> fights, const std::string& content, const std::stop_token& stop);

/// Beside the program that runs, whatever it is.
std::filesystem::path Program() { return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "sandbox"; }

}  // namespace

Fights::Side Fights::Side::Of(const String& teamId, const List<Ptr<ActorSchema>>& actors, const List<Ptr<ItemSchema>>& items,
                              const Ptr<SquadSchema>& squad) {
    const auto team = std::make_shared<TeamSchema>();
    team->_id = teamId;
    team->SetupServerBulkDatas({.actors = actors, .squads = {squad}, .items = items});
    return {team, squad};
}

bool Fights::IsWonByRed(const std::string& fight) {
    const FightLine line = *FromJson<FightLine>(fight);
    // Seconds of battle time, not of the clock: the loop adds one interval per step. A fight still
    // open after 200 has no winner, which counts as lost for red.
    constexpr float Patience = 200;
    const auto battle = std::make_shared<FlagPvpBattle>();
    battle->red = Read(*line.red);
    battle->blue = Read(*line.blue);
    const Ptr<BattleViewParam> param = FlagPvpBattle::ParamOf(battle);
    param->battleSeed = line.seed;

    // Must outlive the application, which is given a reference to it; locals are destroyed in
    // reverse order.
    const std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app(*renderer);
    World& world = app.GetWorld();
    // The seed comes with the line, so a fight begins with the same random numbers whenever it is
    // fought.
    BattleRandom::InitSeed(line.seed);
    world.AddScene("Ground");
    const Ptr<const Template> place = PrefabLoader::Load("battle/FlagPvp");
    if (!place) throw std::runtime_error("there is no stage to fight on");
    place->Instantiate(world);
    BattleManualUpdator& steps = BattleManualUpdator::Instance();
    Stage& stage = *Stage::Instance();
    stage.Init(param);
    stage.OnStartBattle();
    stage.OnPlayBattle();
    for (float seconds = 0; stage.Result() == BattleResult::None && seconds < Patience;
         seconds += BattleManualUpdator::DefaultUpdateInterval) {
        world.StartPending();
        steps.Step(BattleManualUpdator::DefaultUpdateInterval);
        world.Sweep();
    }
    BattleRandom::Clear();
    return stage.Result() == BattleResult::GameClear;
}

int Fights::Run(const std::string& content) {
    // Comes first, because reading the rules needs the folder that this sets.
    LoadFrom(content);
    const std::optional<std::string> rows = ContentFiles::Read("data/balance.zip");
    if (!rows) throw std::runtime_error("no data in " + content);
    LoadRules(*rows);
    for (std::string line; std::getline(std::cin, line);) {
        std::printf("%d\n", int(IsWonByRed(line)));
        // Into a pipe, stdout is buffered in blocks. Without the flush the reader would hear
        // nothing until the end, and couldn't stop the program between two fights.
        std::fflush(stdout);
    }
    return 0;
}

std::string Fights::Write(const Fight& fight) {
    FightLine line;
    line.red = LineOf(fight.red);
    line.blue = LineOf(fight.blue);
    line.seed = fight.seed;
    return ToJson(line);
}

std::vector<bool> Fights::Decide(const std::vector<std::string>& fights, const std::string& content, const std::stop_token& stop) {
    constexpr size_t AtOnce = 8;  // a program takes as long to begin as for three of them
    std::vector<std::future<std::vector<bool>>> parts;
    // 20 fights become parts of 8, 8 and 4, each on its own thread. The parts only look into the
    // caller's list, which outlives them: a future of std::async waits for its thread when
    // destroyed, even if another part has thrown.
    for (size_t i = 0; i < fights.size(); i += AtOnce)
        parts.push_back(
            std::async(std::launch::async, DecideSome, std::span(fights).subspan(i, std::min(AtOnce, fights.size() - i)), content, stop));
    // Parts are gathered in the order they were cut, so won[i] belongs to fights[i] whichever
    // ended first. An exception of a part comes out of get.
    std::vector<bool> won;
    for (auto& part : parts)
        for (const bool red : part.get()) won.push_back(red);
    return won;
}

namespace {

std::vector<bool> DecideSome(std::span<const std::string> fights, const std::string& content, const std::stop_token& stop) {
    namespace fs = std::filesystem;
    std::string made = (fs::temp_directory_path() / "lantern-fights-XXXXXX").string();
    // Closes the handle on every way out, exceptions included. O_CLOEXEC keeps it from programs
    // that other threads start meanwhile.
    const struct File {
        const int handle;
        ~File() { close(handle); }
    } file{mkostemp(made.data(), O_CLOEXEC)};
    if (file.handle < 0) throw std::runtime_error("no room for the fights");
    fs::remove(made);  // it goes with whoever has it open, however these servers end
    // The removed file has no path left, but this one still opens it, from its beginning. The
    // process number is spelled out because /proc/self would mean the shell that opens it.
    const std::string name = "/proc/" + std::to_string(getpid()) + "/fd/" + std::to_string(file.handle);
    {
        // The stream lives in a block of its own, so it is flushed and closed before the program
        // begins to read.
        std::ofstream lines(name);
        for (const std::string& fight : fights) lines << fight << '\n';
        if (!lines.flush()) throw std::runtime_error("no room for the fights");
    }
    std::vector<bool> won;
    // For the shell: a'b becomes 'a'\''b', where the quote is closed, a single one escaped, and
    // the quote opened again.
    const auto quoted = [](const std::string& path) {
        std::string all = "'";
        for (const char c : path) all += c == '\'' ? std::string("'\\''") : std::string(1, c);
        return all + "'";
    };
    const std::string command = quoted(Program().string()) + " --content " + quoted(content) + " --fight < " + name;
    FILE* program = popen(command.c_str(), "r");
    // Whoever is told to stop hears no more of them, and the program ends with its next word.
    for (int result; program && !stop.stop_requested() && std::fscanf(program, "%d", &result) == 1;) won.push_back(result != 0);
    // pclose waits for the program and gives its status. Fewer numbers than fights, as after a
    // stop or a crash, end in an exception, so the caller doesn't get a short list.
    if (!program || pclose(program) != 0 || won.size() != fights.size()) throw std::runtime_error("the fights have no end");
    return won;
}

}  // namespace

}  // namespace game
