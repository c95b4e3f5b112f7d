/*
 * Turns the tables of figures, poses, states and actions into finished models. ModelMaker loads
 * the shared tables once; Names says which models are wanted, and Make builds one of them, either
 * as a prop of plain shapes or as a body with bones, costumes and clips. AddStates has to run
 * before clips are given out and before AddEvents, as both work on the states it leaves in the
 * model. The maker at the end writes the models to files, and the checker builds the same ones in
 * memory and reads them back.
 */
#include "tools/content/model/MakeModels.h"
#include "tools/content/ActionFiles.h"
#include "tools/content/LoadJson.h"
#include "tools/content/layout/Value.h"

#include <algorithm>
#include <filesystem>
#include <set>
#include <stdexcept>

#include "engine/base/Sort.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/SceneryParts.h"
#include "engine/shapes/Shape.h"
#include "tools/content/Command.h"
#include "tools/content/WriteFile.h"
#include "tools/content/model/BodyBuilder.h"

namespace content {

using namespace engine;

namespace {

/// Names of things are written with spaces in the table, and without in files and data.
std::string FileName(std::string_view name) {
    std::string file;
    for (const char c : name)
        if (c != ' ') file += c;
    return file;
}

// Goes through the whole tree, so a "model" counts at whatever depth an effect names it. Texts and
// numbers end the descent, and the set drops repeated names.
void AddModelsIn(const Json& recipe, std::set<std::string, std::less<>>& names) {
    if (recipe.IsObject() && recipe.Has("model")) names.emplace(recipe["model"].Text());
    if (recipe.IsObject() || recipe.IsList())
        for (const Json& part : recipe) AddModelsIn(part, names);
}

/// What everybody can do although no row asks for it.
constexpr std::string_view MoreStates[] = {"standup1", "sit1", "action1", "action2", "social3", "nstay1"};

}  // namespace

// The pose table keeps a reference to *poses and views of its texts, so poses has to be loaded
// before poseTable and live as long as it does. The order of the members in the class sees to
// both.
ModelMaker::ModelMaker(const std::string& source)
    : source(source),
      figures(LoadJson(source + "/look/figures.json")),
      poses(LoadJson(source + "/look/poses.json")),
      models(LoadJson(source + "/data/models.json")),
      places(LoadJson(source + "/look/places.json")),
      effects(LoadJson(source + "/look/effects.json")),
      poseTable(*poses, (*figures)["skeleton"]) {}

// Entries of models.json come first, in their own order, and props of the figures table follow. A
// prop that stands in some place is left out unless it is also in `flying`.
std::vector<std::string> ModelMaker::Names() const {
    std::vector<std::string> names;
    for (const Json& entry : *models)
        if (entry.IsObject()) names.emplace_back(entry.Name());
    // What stands about in places becomes part of them. Only what flies or falls in an effect, or has a part in a play, needs a model of
    // its own, too.
    std::set<std::string, std::less<>> scenery, flying;
    // These names are kept as the places spell them, with spaces, and are compared with the prop's
    // raw name below. Those in `flying` are compared with the name without spaces.
    for (const Json& place : *places)
        for (const Json& prop : place["props"]) scenery.emplace(prop[0].Text());
    AddModelsIn(*effects, flying);
    // The folder may be absent, and iterating over a folder that isn't there would throw. The
    // order in which files turn up doesn't matter, because the names go into a sorted set.
    if (std::filesystem::exists(source + "/play"))
        for (const auto& entry : std::filesystem::directory_iterator(source + "/play")) {
            if (entry.path().extension() != ".json") continue;
            const Value play = Value::Load(entry.path().string(), entry.path().string());
            for (const Value& figure : play["cast"].items)
                if (!figure.items.empty()) flying.insert(figure.items[0].text);
        }
    for (const Json& prop : (*figures)["props"]) {
        const std::string name = FileName(prop.Name());
        // The search through `names` keeps a prop that also has an entry in models.json from being
        // made twice.
        if ((!scenery.contains(prop.Name()) || flying.contains(name)) && std::find(names.begin(), names.end(), name) == names.end())
            names.push_back(name);
    }
    return names;
}

// Compares without spaces, so "street lamp" in the table answers to "streetlamp". Null tells Make
// that the figure is a body rather than a prop. The pointer leads into the figures table.
const Json* ModelMaker::FindProp(std::string_view name) const {
    for (const Json& prop : (*figures)["props"])
        if (FileName(prop.Name()) == name) return &prop;
    return nullptr;
}

Model ModelMaker::Make(const std::string& name) const {
    Model model;
    model.name = name;
    const Json& entry = (*models)[name];
    // Several models can share one figure under different names; without a "figure" the model's
    // own name is looked up.
    const std::string_view figure = entry["figure"].Text(name);
    if (const Json* prop = FindProp(figure)) {
        std::vector<std::string> materials;
        Costume costume;
        const Json& colors = (*figures)["propColours"][entry["colours"].Text(prop->Name())];
        MeshData casting, soft;
        // Numbers the materials in the order they first appear: wood, iron, wood gives 0, 1, 0.
        // The list of names and the costume's palette grow together, so a number fits both.
        const auto surface = [&](std::string_view material) {
            auto at = std::find(materials.begin(), materials.end(), material);
            if (at == materials.end()) {
                const Json& look = (*figures)["materials"][material];
                if (look.IsNull()) throw std::runtime_error("no material " + std::string(material));
                costume.palette.push_back(SurfaceOf(look, colors, (*figures)["defaults"]));
                at = materials.insert(at, std::string(material));
            }
            return ShapeSurface{uint32_t(at - materials.begin()), {}};
        };
        for (const Json& shape : *prop) {
            MeshData& mesh = shape["cast"].Bool(true) ? casting : soft;
            AddShape(mesh, shape, ShapePlace(shape), surface);
            if (shape["mirror"].Bool()) AddShape(mesh, shape, Mirrored(ShapePlace(shape)), surface);
        }
        // Shapes that cast a shadow and those that don't become separate parts, and an empty one
        // is skipped. The index is noted before AddPart, while the count of parts is still the
        // place of the next one.
        for (const bool casts : {true, false}) {
            const MeshData& mesh = casts ? casting : soft;
            if (mesh.indices.empty()) continue;
            costume.parts.push_back(uint16_t(model.parts.size()));
            AddPart(model, name, mesh, casts);
        }
        model.costumes.push_back(costume);
        // A prop has no way of fighting, so the empty text keeps AddStates from adding the states
        // that everybody can do.
        AddStates(model, entry, {});
    } else {
        BodyBuilder body(model, *figures, figure);
        body.AddSkeleton();
        body.AddCostumes();
        AddStates(model, entry, Recipe(*figures, figure)["way"].Text());
        std::vector<std::string> made;
        const Manner manner = body.MannerOfMoving();
        for (ModelState& state : model.states) {
            const Json& known = entry["states"][state.name.View()]["pose"];
            // A pose named by the model's own entry wins over what the pose table would choose. If
            // neither finds one, MakeClip throws for want of such a pose.
            const std::string pose =
                known.IsText() ? std::string(known.Text()) : poseTable.StateFor(Recipe(*figures, figure)["way"].Text(), state.name);
            // States with the same pose share a clip: poses a, a, b give clips 0, 0, 1. For a new
            // pose the position is the old size of `made`, which is the index it gets when it is
            // appended below.
            auto at = std::find(made.begin(), made.end(), pose);
            state.clip = int(at - made.begin());
            if (at != made.end()) continue;
            made.push_back(pose);
            model.clips.push_back(poseTable.MakeClip(pose, manner));
        }
    }
    for (const Json& child : entry["children"])
        model.sockets.push_back({String(child.Name()), -1, Vec3Of(child["at"]), Euler(Vec3Of(child["rot"])), true});
    AddEvents(model);
    return model;
}

// The order of steps matters: the table's states, then the idle one moved to the front, then the
// extra ones appended, and the exits last, when the indices no longer change.
void ModelMaker::AddStates(Model& model, const Json& entry, std::string_view way) const {
    for (const Json& from : entry["states"]) {
        ModelState& state = model.states.emplace_back();
        state.name = from.Name();
        state.length = from["length"].Float(1);
        // Reads state.name, so the name has to be set first. With its loop taken away, "appear1"
        // also gets an exit at its end further down.
        state.loop = from["loop"].Bool() && state.name != "appear1";  // who has appeared goes on to stand there
        state.hit = from["hit"].Float(-1);
        const Json& config = entry["actionConfigs"][from.Name()];
        state.speed = config["speed"].Float(1);
        state.movable = config["movable"].Bool();
        state.interruptable = config["interruptable"].Bool();
    }
    // A model without states in the table still gets one, so that states[0] exists for the swap
    // below.
    if (model.states.empty()) {
        model.states.emplace_back().name = "stay1";
        model.states[0].loop = true;
    }
    // Without a "stay1" the first state is swapped with itself and stays in front. This has to
    // happen before an exit stores an index, or the exit would lead to the wrong state.
    const int idle = std::max(model.FindState("stay1"), 0);
    std::swap(model.states[0], model.states[size_t(idle)]);
    if (!way.empty())
        for (const std::string_view name : MoreStates) {
            // Make asks the pose table again with the same way and name when it chooses the clip,
            // so the length taken here belongs to the pose that is played.
            const std::string pose = poseTable.StateFor(way, name);
            if (pose.empty() || model.FindState(name) >= 0) continue;
            ModelState& state = model.states.emplace_back();
            state.name = name;
            state.length = poseTable.Length(pose);
            // Even if its pose loops, "action1" or "social3" plays once and gets an exit; sitting
            // and "nstay1" may go on.
            state.loop = poseTable.Loops(pose) && (name == "sit1" || name == "nstay1");
        }
    for (ModelState& state : model.states) {
        // A looping state gets no exit at its end, and "die1" gets none so that nothing leads out
        // of it from here.
        if (state.loop || state.name == "die1") continue;
        ModelExit exit;
        exit.atEnd = true;
        if (state.name == "down1") {  // lies there until it may get up
            exit.parameter = "isDown";
            // "standup1" may have been added just above, which is one reason why exits come last.
            // If the figure has none, the way leads to state 0.
            exit.to = std::max(model.FindState("standup1"), 0);
        }
        state.exits.push_back(exit);
    }
}

// A model without an action file simply has no events, and actions for a clip that the model has
// no state for are passed over.
void ModelMaker::AddEvents(Model& model) const {
    const Ptr<const Json> actions = LoadActions(source + "/actiondata/" + std::string(model.name) + ".json");
    if (!actions) return;
    for (const Json& action : (*actions)["datas"]) {
        const int state = model.FindState(action["clipName"].Text());
        if (state < 0) continue;
        ModelEvent event{action["time"].Float(), String(action["type"].Text()), String(action["value"].Text())};
        // The table's types may start with a capital, while events get a small first letter:
        // "PlaySound" becomes "playSound". The rest of the word is kept.
        if (!event.function.empty() && event.function[0] >= 'A' && event.function[0] <= 'Z') event.function[0] += 'a' - 'A';
        model.states[size_t(state)].events.push_back(event);
    }
    // Actions may stand in the file in another order than they happen, so each state's events are
    // put in order of time.
    for (ModelState& state : model.states) Sort(state.events, [](const ModelEvent& a, const ModelEvent& b) { return a.time < b.time; });
}

// Models are written one by one, so an exception in Make leaves those before it on the disk and
// those after it unwritten.
void MakeModels(const std::string& source, const std::string& output) {
    const ModelMaker maker(source);
    std::filesystem::create_directories(output);
    for (const std::string& name : maker.Names()) {
        WriteFile(output + "/" + name + ".model", maker.Make(name).Write());
    }
}

namespace {

// Each model has its own try, so a fault in one doesn't hide those in the next. Tables that can't
// be loaded throw before the loop and are not gathered as faults.
const Checker figures("figures", [](const std::string& source) {
    std::vector<std::string> faults;
    const ModelMaker maker(source);
    for (const std::string& name : maker.Names()) {
        try {
            String error;
            if (!Model::Read(maker.Make(name).Write(), &error)) faults.push_back("look/figures.json: " + name + ": " + error);
        } catch (const std::exception& fault) {
            faults.push_back("look/figures.json: " + name + ": " + fault.what());
        }
    }
    return faults;
});

// "actiondata" is here for AddEvents, and "play" because Names looks through the casts for props
// that need a model.
const Maker models("model",
                   {"look/figures.json", "look/poses.json", "look/places.json", "look/effects.json", "data/models.json", "actiondata",
                    "play"},
                   MakeModels);

}  // namespace
}  // namespace content
