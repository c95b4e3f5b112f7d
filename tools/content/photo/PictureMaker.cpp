/*
 * Turns tables of game data into picture files and into the JSON tables that point at them. The
 * Add methods only register: they put a function under a file path in the pictures map and, where
 * a number asks for the picture, a row in one of the lists. Write then runs these functions on
 * several threads and writes the tables, so it has to come last. The functions hold the maker's
 * this pointer, so the maker must neither move nor end before Write is done. A path that is
 * registered twice keeps its first function.
 */
#include "tools/content/photo/PictureMaker.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <mutex>
#include <span>
#include <stdexcept>
#include <thread>

#include "engine/scenery/SceneryParts.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/WriteFile.h"
#include "tools/content/draw/Frame.h"

namespace content {

using namespace engine;

namespace {

// Pixels along a side: twice the tile's 84 units. The forge shows gear twice as large.
constexpr int ThingSide = 168, EquipmentSide = 192, PortraitSide = 256, IllustrationSide = 512, SkillSide = 176;

// Lowers A to Z and turns spaces into dashes, so "Hot Tea" gives "hot-tea". Other bytes stay as
// they are. Names that differ only in this end up at the same file.
std::string FileName(std::string_view name) {
    std::string file;
    for (const char c : name) file += c == ' ' ? '-' : c >= 'A' && c <= 'Z' ? char(c + 32) : c;
    return file;
}

/// Names of a list's or an object's elements, by place.
std::string NameAt(const Json& list, int place) {
    // Places are computed from digits and differences of type numbers, so one can be -1 or past
    // the end. Throwing stops the run before a number gets another thing's picture.
    if (place < 0 || size_t(place) >= list.size()) throw std::runtime_error("the table of pictures has too few names");
    const Json& entry = list[place];
    return std::string(entry.Name().empty() ? entry.Text() : entry.Name());
}

// Blends one picture over another, with colours that aren't multiplied by their alpha. Colour 200
// at alpha 128 over a solid 100: below is 127, alpha is 255, and the result is (200 * 128 + 100 *
// 127) / 255 = 150.
void Lay(Pixels& to, const Pixels& from, int left, int top) {
    for (int y = 0; y < from.height; ++y)
        for (int x = 0; x < from.width; ++x) {
            // TakeSkill lays the ground at a negative offset, so what falls outside has to be
            // passed over before At is asked for it.
            if (left + x < 0 || top + y < 0 || left + x >= to.width || top + y >= to.height) continue;
            const uint8_t* s = from.At(x, y);
            uint8_t* d = to.At(left + x, top + y);
            const int below = d[3] * (255 - s[3]) / 255, alpha = s[3] + below;
            // Both pixels are clear here, and going on would divide by zero.
            if (!alpha) continue;
            for (int c = 0; c < 3; ++c) d[c] = uint8_t((s[c] * s[3] + d[c] * below) / alpha);
            d[3] = uint8_t(alpha);
        }
}

}  // namespace

// Members are built in the order in which the header declares them, whatever the order of this
// list. things is made from *items, so items has to stay declared before it.
PictureMaker::PictureMaker(const std::string& source)
    : items(LoadJson(source + "/look/items.json")),
      rules(LoadJson(source + "/look/pictures.json")),
      figures(LoadJson(source + "/look/figures.json")),
      frames(LoadJson(source + "/look/frames.json")),
      models(LoadJson(source + "/data/models.json")),
      heroes(LoadJson(source + "/data/ActorBalanceData.json")),
      skills(LoadJson(source + "/data/SkillBalanceData.json")),
      skillIndex(LoadJson(source + "/data/skills-index.json")),
      itemRows(LoadJson(source + "/data/ItemBalanceData.json")),
      ornaments(LoadJson(source + "/table/GuildOrnamentConfigTable.json")),
      things(*items),
      modelMaker(source) {}

// ---- things ----

std::string PictureMaker::AddItem(const std::string& thing, const Variant& variant) {
    // The name carries thing, garnish, series and rarity, but neither colours nor sign. Callers
    // that set those register the picture under a name of their own; otherwise two colours of a
    // thing would meet at one path.
    std::string name = FileName(thing);
    if (!variant.garnish.empty()) name += "-" + variant.garnish;
    if (!variant.series.empty()) name += "-" + FileName(variant.series);
    if (variant.rarity) name += "-" + std::to_string(variant.rarity);
    // Captured by value, since the function runs only in Write: by then AddItemType has changed
    // its variant for the next rarity and dropped it.
    pictures.emplace("item/" + name + ".png", [this, thing, variant] {
        const ItemTable::Item item = things.Make(thing, variant);
        return Photograph(item.mesh, item.pose, variant.rarity ? EquipmentSide : ThingSide);
    });
    return name;
}

void PictureMaker::AddItems() {
    for (const Json& row : (*itemRows)["itemDataMap"]) {
        const int type = row["itemType"].Int();
        const Json* rule = nullptr;
        // The loop doesn't stop at a match: where ranges overlap, the last rule wins. Both ends
        // belong to a range.
        for (const Json& candidate : (*rules)["items"])
            if (type >= candidate["types"][0].Int() && type <= candidate["types"][1].Int()) rule = &candidate;
        if (!rule) throw std::runtime_error("no picture is told for item type " + std::to_string(type));
        AddItemType(*rule, type, row["maxRarity"].Int(1));
    }
    // Rules for a single number are added even if no row has that number. Where a row had it, the
    // new icon rows come behind the earlier ones.
    for (const Json& rule : (*rules)["items"])
        if (rule["types"][0].Int() == rule["types"][1].Int()) AddItemType(rule, rule["types"][0].Int(), 1);  // it stands for any of several
    // Things with sockets are left out: Write names them by series and rarity, with "-yard-4" at
    // the end.
    for (const std::string& thing : things.NamesWithout("image"))
        if (!(*items)["items"][thing]["sockets"].IsObject()) AddItem(thing, {});
}

// The rule's keys decide, tested in this order: meal, own weapon, models, then things or thing.
// place is the distance from the rule's first type: in a range that begins at 500, type 503 has
// place 3 and takes the fourth name of a list.
void PictureMaker::AddItemType(const Json& rule, int type, int mostRarity) {
    const int place = type - rule["types"][0].Int();
    if (rule["meal"].Bool()) return AddMeal(type);
    if (rule.Has("own weapon")) return AddOwnWeapon(type, rule["own weapon"].Int());
    if (rule.Has("models")) {
        const std::string model = NameAt(rule["models"], place), name = "pet-" + model;
        pictures.emplace("item/" + name + ".png",
                         [this, model] { return TakePortrait(modelMaker.Make(model), 0, Framing::Whole, ThingSide); });
        itemIcons.push_back({type, 0, name});
        return;
    }
    const std::string thing = rule.Has("things") ? NameAt(rule["things"], place) : std::string(rule["thing"].Text());
    Variant variant;
    if (rule["each"].Text() == "series") variant.series = NameAt((*items)["series"], place);
    // The type stands in for the colours, which a name doesn't show. For an element, its name
    // replaces the type, so types with the same thing and element share a file.
    std::string name = FileName(thing) + "-" + std::to_string(type);
    if (rule["each"].Text() == "element") {
        const std::string element = NameAt((*rules)["elements"], place);
        name = FileName(thing) + "-" + element;
        variant.colors["main"] = variant.colors["gem"] = ColorOf((*rules)["elements"][element].Text());
    }
    for (const Json& color : rule["colors"][size_t(place)]) variant.colors[std::string(color.Name())] = ColorOf(color.Text());
    // Coloured things end here with rarity 0 and a single row, before the rule's rarities are
    // looked at.
    if (!variant.colors.empty()) {
        pictures.emplace("item/" + name + ".png", [this, thing, variant] {
            const ItemTable::Item item = things.Make(thing, variant);
            return Photograph(item.mesh, item.pose, ThingSide);
        });
        itemIcons.push_back({type, 0, name});
        return;
    }
    if (!rule.Has("rarities")) {
        itemIcons.push_back({type, 0, AddItem(thing, variant)});
        return;
    }
    // Whoever asks without a rarity gets the first row: carved, neither dull nor decked out.
    const int least = rule["rarities"].Int(1);
    // Rarity 4 comes first, or the nearest that the range allows. From 1 to 7 the order is 4, 1,
    // 2, 3, 5, 6, 7; from 1 to 3 it is 3, 1, 2. The inner max is needed because clamp demands that
    // its upper bound isn't below the lower one; if mostRarity is less than least, least alone is
    // taken.
    std::vector<int> order{std::clamp(4, least, std::max(mostRarity, least))};
    for (int rarity = least; rarity <= mostRarity; ++rarity)
        if (rarity != order[0]) order.push_back(rarity);
    for (const int rarity : order) {
        variant.rarity = rarity;
        itemIcons.push_back({type, rarity, AddItem(thing, variant)});
    }
}

// 30213 takes the series at place 1, the dish at place 0 and the fruit at place 2. A digit of 0
// gives place -1, at which NameAt throws.
void PictureMaker::AddMeal(int type) {  // 30000 + place * 100 + dish * 10 + fruit, all from 1
    Variant variant;
    variant.series = NameAt((*items)["series"], type / 100 % 10 - 1);
    variant.garnish = NameAt((*rules)["fruits"], type % 10 - 1);
    itemIcons.push_back({type, 0, AddItem(NameAt((*rules)["dishes"], type / 10 % 10 - 1), variant)});
}

/// A hero's weapon in his two colours, with the thing that it is named after.
void PictureMaker::AddOwnWeapon(int type, int rarity) {
    // The last three digits are the race: a type that ends in 017 belongs to race 17, and its sign
    // is the picture of skill 910017.
    const int race = type % 1000;
    const Json& hero = FigureOf(race);
    Variant variant;
    variant.rarity = rarity;
    variant.colors = {{"main", ColorOf(hero["c1"].Text())}, {"second", ColorOf(hero["c2"].Text())}};
    variant.sign = (*skillIndex)["pictures"][std::to_string(910000 + race)].Text();
    const std::string shape = FileName(hero["weaponShape"].Text());
    const std::string name = "own-" + FileName(hero["name"].Text()) + "-" + std::to_string(rarity);
    pictures.emplace("item/" + name + ".png", [this, shape, variant] {
        const ItemTable::Item item = things.Make(shape, variant);
        return Photograph(item.mesh, item.pose, EquipmentSide);
    });
    // The row has subType 0 although the weapon has a rarity: the rule gives one rarity to its
    // whole range, so the type alone is enough to find it.
    itemIcons.push_back({type, 0, name});
}

void PictureMaker::AddOrnaments() {
    for (const Json& row : (*ornaments)["configs"]) {
        // These files share the item folder with the pets. The prefix keeps a model that is used
        // as both from meeting itself at one path.
        const std::string model(row["modelName"].Text()), name = "ornament-" + model;
        pictures.emplace("item/" + name + ".png",
                         [this, model] { return TakePortrait(modelMaker.Make(model), 0, Framing::Whole, ThingSide); });
        ornamentIcons.push_back({row["type"].Int(), 0, name});
    }
}

// ---- skills ----

const Json& PictureMaker::FigureOf(int race) const {
    // The first model that lists the race decides, even if a later one lists it too.
    for (const Json& model : *models)
        for (const Json& own : model["races"])
            if (own.Int() == race) return (*figures)["figures"][model["figure"].Text()];
    return (*figures)["figures"][""];
}

std::string PictureMaker::ElementOf(int race) const {
    const std::string element = FileName(FigureOf(race)["element"].Text());
    // Without this, a figure that has no element would lead to a disc name with a gap in it.
    return element.empty() ? "dark" : element;
}

std::map<std::string, Color> PictureMaker::ElementColors(const std::string& element) const {
    std::map<std::string, Color> colors;
    for (const Json& color : (*items)["skills"]["elements"][element]["object"]) colors[std::string(color.Name())] = ColorOf(color.Text());
    return colors;
}

std::string PictureMaker::AddSkill(const std::string& thing, const std::string& element, const std::string& kind) {
    // "hot tea" with "light" and "-ultimate" gives the disc "skill-light-ultimate" and the name
    // "hot-tea-light-ultimate". The disc has to be a key of the frames table, but it is looked up
    // only when the picture is taken.
    const std::string disc = "skill-" + element + kind, name = FileName(thing) + "-" + element + kind;
    pictures.emplace("skill/" + name + ".png", [this, thing, element, disc] { return TakeSkill(thing, element, disc); });
    return name;
}

Pixels PictureMaker::TakeSkill(const std::string& thing, const std::string& element, const std::string& disc) const {
    Frame frame = ReadFrame((*frames)["frames"][disc], (*frames)["colours"]);
    std::erase_if(frame.layers, [](const FrameLayer& layer) { return layer.kind == FrameLayer::Kind::Shadow; });  // it would be cut off
    // Makes the frame's width the full 176 pixels. A frame 88 wide has scale 2, and with a bleed
    // of 3 the ground is shifted by 6 pixels, so that this margin falls outside the picture.
    const float scale = float(SkillSide) / frame.size.x;
    const Pixels ground = DrawFrame(frame, scale);
    Pixels picture(SkillSide, SkillSide);
    const int bleed = int(std::lround(frame.bleed * scale));
    Lay(picture, ground, -bleed, -bleed);
    const ItemTable::Item item = things.Make(thing, {{}, 0, ElementColors(element), {}, {}});
    struct Place {
        int side, x, y;  // in hundredths of the picture
    };
    // A single thing takes 82 hundredths with 9 left on either side, which is 176 * 82 / 100 = 144
    // pixels. Of the three, the small ones reach from 7 to 55 and from 45 to 93; the large one,
    // from 19 to 81, is last because Lay puts later pictures on top.
    static constexpr Place One[] = {{82, 9, 9}}, Every[] = {{48, 7, 17}, {48, 45, 17}, {62, 19, 27}};  // "All Present and Lit"
    // The kind is known here only by the end of the disc's name, so this has to match the suffix
    // that AddSkills gives.
    const bool isGreat = disc.ends_with("-ultimate");
    for (const auto& [side, x, y] : isGreat ? std::span<const Place>(Every) : One)
        Lay(picture, Photograph(item.mesh, item.pose, SkillSide * side / 100), SkillSide * x / 100, SkillSide * y / 100);
    return picture;
}

void PictureMaker::AddSkills() {
    const Json& rows = (*skills)["skillDataMap"];
    const Json& ofSteps = (*skillIndex)["steps"];
    for (const Json& entry : (*skillIndex)["pictures"]) {
        const int type = std::stoi(std::string(entry.Name()));
        const Json* row = nullptr;
        for (const Json& candidate : rows)
            if (candidate["type"].Int() == type) row = &candidate;
        // A picture whose number isn't in the skill data gets neither file nor row.
        if (!row) continue;
        const bool ofWeapon = type >= 910000 && type < 911000;
        const bool ofRace = type < 900000 || type >= 1000000;
        // 910017 and 17003 both belong to race 17, and 1017003 to race 1017. The other numbers
        // from 900000 to 999999 have no race to ask and get light.
        const std::string element = ofWeapon ? ElementOf(type - 910000) : ofRace ? ElementOf(type / 1000) : "light";
        const bool passive = !(*row)["animationTypes"].IsList();
        const bool ultimate = (*row)["skillId"].Int() == 21;
        // Ultimate is asked first, so an ultimate skill without a list of animations isn't shown
        // as passive.
        const std::string kind = ultimate ? "-ultimate" : passive ? "-passive" : "";
        const std::string name = AddSkill(std::string(entry.Text()), element, kind);
        skillIcons.push_back({type, 0, name});
        // A skill that grows by stages asks for a picture of each from the second on.
        for (int stage = 2; stage <= (*row)["maxGradation"].Int(1); ++stage) {
            // Stage 2 of skill 17003 is looked up as "17003_2". Without a text there, the stage
            // shows the skill's first picture.
            const std::string_view own = ofSteps[std::to_string(type) + "_" + std::to_string(stage)].Text();
            const std::string shows = own.empty() ? name : AddSkill(std::string(own), element, kind);
            // Copies the function, not a picture, so the stage is drawn again in Write. The file
            // keeps the skill's first name even if it shows another thing. at finds its entry
            // because AddSkill has registered it before.
            pictures.emplace("skill/" + name + "_" + std::to_string(stage) + ".png", pictures.at("skill/" + shows + ".png"));
        }
    }
    for (const Json& piece : (*skillIndex)["pieces"]) AddSkill(std::string(piece.Name()), std::string(piece.Text()), "");
    skillIcons.push_back({-2, 0, AddSkill("pepper", "fire", "-ultimate")});    // anger
    skillIcons.push_back({-3, 0, AddSkill("hot tea", "light", "-ultimate")});  // friendship
}

// ---- portraits ----

void PictureMaker::AddPortraits() {
    for (const Json& entry : *models) {
        if (!entry.IsObject()) continue;
        const std::string name(entry.Name());
        const Json& figure = (*figures)["figures"][entry["figure"].Text()];
        const std::string_view role = figure["role"].Text();
        const bool person = role == "hero" || role == "person" || role == "companion";
        std::vector<int> costumes{0};
        // The recipe is asked only for people, pets and figures that list costumes. Others keep
        // number 0 alone.
        if (person || role == "pet" || !figure["costumes"].IsNull()) costumes = Recipe(*figures, entry["figure"].Text()).Costumes();
        for (const int costume : costumes) {
            // Costume 0 adds nothing: "tallo.png", but "tallo_2.png" for costume 2. The portrait
            // rows below build the same suffix and have to change with it.
            const std::string file = name + (costume ? "_" + std::to_string(costume) : "") + ".png";
            const auto add = [&](const char* folder, Framing framing, int side) {
                pictures.emplace(std::string(folder) + "/" + file, [this, name, costume, framing, side] {
                    return TakePortrait(modelMaker.Make(name), costume, framing, side);
                });
            };
            const bool creature = role == "creature" || role == "boss";
            add("portrait", person ? Framing::Card : creature ? Framing::Creature : Framing::Whole, PortraitSide);
            if (role == "hero") add("face", Framing::Face, ThingSide);
            if (role == "hero") add("illustration", Framing::Whole, IllustrationSide);
        }
        for (const Json& race : entry["races"]) {
            // The first costume in the race's data chooses its portrait, while the illustration
            // row points at costume 0.
            const int own = (*heroes)["raceDataMap"][std::to_string(race.Int())]["costumeDatas"][0]["costumeType"].Int();
            portraits.push_back({race.Int(), 0, name + (own ? "_" + std::to_string(own) : "")});
            if (role == "hero") illustrations.push_back({race.Int(), 0, name});
        }
    }
}

void PictureMaker::AddNamed() {
    for (const Json& entry : (*rules)["textures"]) {
        const std::string file = std::string(entry.Name()) + ".png", thing(entry["thing"].Text());
        Variant variant;
        for (const Json& color : entry["colors"]) variant.colors[std::string(color.Name())] = ColorOf(color.Text());
        pictures.emplace(file, [this, thing, variant] {
            const ItemTable::Item item = things.Make(thing, variant);
            return Photograph(item.mesh, item.pose, PortraitSide);
        });
        // "picture/" stands for the output folder itself, since Write puts the file directly
        // beneath that. Several names may share one file; a name given twice keeps the last.
        for (const Json& name : entry["names"]) named[std::string(name.Text())] = "picture/" + file;
    }
}

/// Who runs along while content comes in.
void PictureMaker::AddRunner() {
    constexpr const char* Runner = "fletta";
    // state is kept as a bare pointer until Write runs, so callers have to pass string literals.
    const auto add = [&](const std::string& name, const char* state, float seconds) {
        pictures.emplace("runner/" + name + ".png",
                         [this, state, seconds] { return TakeMoment(modelMaker.Make(Runner), state, seconds, PortraitSide); });
    };
    // Six moments, 0.09 seconds apart: the run from 0 to 0.45, the jump from 0.2 to 0.65.
    for (int i = 0; i < 6; ++i) add("run_" + std::to_string(i), "run1", float(i) * 0.09f);
    for (int i = 0; i < 6; ++i) add("jump_" + std::to_string(i), "victory1", 0.2f + float(i) * 0.09f);
}

// ---- output ----

void PictureMaker::Write(const std::string& output) const {
    // Done before the threads start, so that they find their folders ready.
    for (const auto& [file, take] : pictures) std::filesystem::create_directories((std::filesystem::path(output) / file).parent_path());
    std::vector<const std::pair<const std::string, Take>*> due;
    // Pointers to a map's entries hold as long as none is removed, and the vector lets the workers
    // reach them by number.
    for (const auto& picture : pictures) due.push_back(&picture);
    std::atomic<size_t> next = 0;
    std::mutex mutex;
    std::string failure;
    const auto work = [&] {
        // The atomic counter gives each index to one worker, and whoever is done early takes the
        // next. Several functions thus run at once, and what they use of things and modelMaker has
        // to bear that.
        for (size_t i; (i = next++) < due.size();) {
            try {
                const std::string file = output + "/" + due[i]->first;
                if (!WritePng(due[i]->second(), file)) throw std::runtime_error("can't be written");
            } catch (const std::exception& error) {
                // An exception that left a thread would end the program, so it becomes a line of
                // text and the other pictures go on. The lock is needed because the workers share
                // this string.
                const std::lock_guard lock(mutex);
                failure += due[i]->first + ": " + error.what() + "\n";
            }
        }
    };
    std::vector<std::thread> hands;
    // Counts from 1 because the calling thread works too: 8 processors give 7 more threads.
    // hardware_concurrency may return 0 when it doesn't know.
    for (unsigned i = 1; i < std::max(std::thread::hardware_concurrency(), 1u); ++i) hands.emplace_back(work);
    work();
    for (std::thread& hand : hands) hand.join();
    // Thrown only after the joins, since destroying a thread that isn't joined ends the program.
    // After a failure no table is written, though the pictures that worked stay.
    if (!failure.empty()) throw std::runtime_error(failure);

    const auto write = [&](const char* table, const std::string& json) { WriteFile(output + "/" + table + ".json", json); };
    // Rows keep the order in which they were added, which AddItemType relies on for its first row.
    // subType holds the rarity, or 0.
    const auto icons = [&](const char* table, const char* otherwise, const std::vector<Row>& rows) {
        JsonWriter json("\n");
        json.BeginObject().Name("defaultSpriteName").Text(otherwise).Name("datas").BeginList();
        for (const Row& row : rows) {
            json.BeginObject().Name("type").Int(row.type).Name("subType").Int(row.subType);
            json.Name("spriteName").Text(row.picture).EndObject();
        }
        json.EndList().EndObject();
        write(table, json.Result());
    };
    icons("ItemIconTable", "parcel", itemIcons);
    icons("GuildOrnamentIconTable", "parcel", ornamentIcons);

    // Unlike the icon tables, these give a whole path with its ending and leave subType out.
    const auto textures = [&](const char* table, const char* folder, const std::vector<Row>& rows) {
        JsonWriter json("\n");
        json.BeginObject().Name("defaultTexturePath").Text("").Name("datas").BeginList();
        for (const Row& row : rows)
            json.BeginObject().Name("type").Int(row.type).Name("texturePath").Text(std::string(folder) + row.picture + ".png").EndObject();
        json.EndList().EndObject();
        write(table, json.Result());
    };
    textures("SkillIconTable", "picture/skill/", skillIcons);
    textures("PortraitTable", "picture/portrait/", portraits);
    textures("IllustTable", "picture/illustration/", illustrations);

    JsonWriter names("\n");
    names.BeginObject();
    for (const Json& sprite : (*rules)["sprites"]) {
        const Json& thing = (*items)["items"][sprite.Text()];
        // AddItems takes no plain picture of a thing with sockets, so the name points to one of
        // its variants: "Sword" becomes "sword-yard-4".
        names.Name(sprite.Name()).Text(FileName(sprite.Text()) + (thing["sockets"].IsObject() ? "-yard-4" : ""));
    }
    names.EndObject();
    write("names", names.Result());

    JsonWriter files("\n");
    files.BeginObject();
    for (const auto& [name, file] : named) files.Name(name).Text(file);
    files.EndObject();
    write("textures", files.Result());
}

namespace {

const Maker picture("picture",
                    {"look/items.json", "look/pictures.json", "look/figures.json", "look/frames.json", "look/poses.json",
                     "data/models.json", "data/ActorBalanceData.json", "data/SkillBalanceData.json", "data/skills-index.json",
                     "data/ItemBalanceData.json", "table/GuildOrnamentConfigTable.json", "actiondata"},
                    [](const std::string& source, const std::string& output) {
                        // The Add calls fill the map and the lists, and Write sees only what is in
                        // them by then, so a new kind of picture has to be added before it.
                        PictureMaker maker(source);
                        maker.AddItems();
                        maker.AddOrnaments();
                        maker.AddSkills();
                        maker.AddPortraits();
                        maker.AddNamed();
                        maker.AddRunner();
                        maker.Write(output);
                    });

}  // namespace
}  // namespace content
