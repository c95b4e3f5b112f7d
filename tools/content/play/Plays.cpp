/*
 * Stages plays written as JSON directions: it goes through the lines with a clock, writes timed
 * items and ends with a scene that holds them. ReadPlays keeps the result for its callers and has
 * StageAll work again when its key of files has changed. StageAll builds a Play per file, whose
 * constructor reads title and lamp and then runs a Stager. The Stager remembers who stands where,
 * in which state and under which camera; directions read and change this, so they must be acted in
 * order. Mistakes in a play are collected as faults, and staging mostly goes on after them.
 */
#include "tools/content/play/Plays.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <mutex>
#include <set>

#include "core/VantorHelper.h"
#include "data/tables/SoundTables.h"
#include "engine/json/Json.h"
#include "engine/model/Pose.h"
#include "engine/object/Component.h"
#include "engine/scene/SceneCamera.h"
#include "sound/SoundRules.h"
#include "tools/content/ActionFiles.h"

namespace content {

using namespace engine;

namespace {

// Multiplying by it turns radians into degrees, dividing turns degrees into radians: 90 / Degrees
// is half of Pi.
constexpr float Degrees = 180 / Pi;
constexpr float WalkPace = 1.7f, RunPace = 3.4f;  // units a second
// Seconds that a wait, a change of light, a shake and a turn take on the clock.
constexpr float Breath = 1.2f, Dusk = 0.8f, Tremble = 0.6f, Turning = 0.35f;

struct Box {
    Vec3 low{99, 99, 99}, high{-99, -99, -99};
};

/// What a figure does takes its time and its room.
struct Body {
    Model model;
    std::map<std::string, Box> boxes;  // by state

    // Poses the model in the state, measures its vertices and keeps the box, so a state is
    // measured once per model. The empty box goes into the map first and is filled on the way out.
    // The model must have been made before the first call, or the box meant for models without
    // vertices would be kept for that state.
    const Box& BoxIn(const std::string& state) {
        const auto [found, isNew] = boxes.try_emplace(state);
        if (!isNew) return found->second;
        // 0.99 is also what State writes for a share of 1: the box fits the state near its end,
        // somebody lying rather than somebody about to fall.
        StatePlayer player(&model);
        player.Play(state, 0.99f);
        player.Step(0);
        const Costume& costume = model.CostumeOf(0);
        std::vector<BonePlace> bones(model.bones.size());
        if (!bones.empty()) PlaceBones(player, costume, bones);
        std::vector<float> xs, ys, zs;
        for (const uint16_t part : costume.parts)
            for (const ModelVertex& vertex : model.parts[part].vertices) {
                // A vertex whose bone is not in the list, as in a model without bones, stays where
                // the model has it.
                const BonePlace* bone = vertex.bone < bones.size() ? &bones[vertex.bone] : nullptr;
                const Vec3 p = bone ? bone->at + Rotate(bone->turn, vertex.position * bone->scale) : vertex.position;
                for (const auto& [list, value] : {std::pair(&xs, p.x), std::pair(&ys, p.y), std::pair(&zs, p.z)}) list->push_back(value);
            }
        // With nothing to measure, a box 0.6 wide and deep and 1 high takes its place, so that the
        // camera still has something to frame.
        if (xs.empty()) return found->second = {{-0.3f, 0, -0.3f}, {0.3f, 1, 0.3f}};
        // A spear or a whip may reach out of the picture.
        const auto range = [](std::vector<float>& values) {
            std::ranges::sort(values);
            // Leaves out a twenty-fifth of the values at either end: of 100 sorted values it takes
            // the fifth and the ninety-sixth. With fewer than 25 values nothing is left out.
            const size_t aside = values.size() / 25;
            return std::pair(values[aside], values[values.size() - 1 - aside]);
        };
        const auto x = range(xs), y = range(ys), z = range(zs);
        // The measured low end of y gives way to 0, so the box begins at the level of the figure's
        // own position.
        return found->second = {{x.first, 0, z.first}, {x.second, y.second, z.second}};
    }
};

struct Flat {  // a rectangle of the picture: -1 to 1, y up
    // Starts inside out, with left at 9 and right at -9, so that the first min and max against a
    // real edge replace them.
    float left = 9, right = -9, low = 9, high = -9, depth = 0;
    float Width() const { return right - left; }
};

// The area that two rectangles have in common. From -0.5 to 0.5 and from 0.2 to 0.8 they share a
// width of 0.3; at a common height of 1 that gives 0.3. Both sides are tested, because two
// negative ones would multiply to a positive area.
float Shared(const Flat& a, const Flat& b) {
    const float width = std::min(a.right, b.right) - std::max(a.left, b.left), height = std::min(a.high, b.high) - std::max(a.low, b.low);
    return width > 0 && height > 0 ? width * height : 0;
}

}  // namespace

/// Goes through the directions, as the stage would, and writes down when what happens.
class Stager {
public:
    // Keeps references to what it is given, so all of that must outlive it. The play must already
    // have its name, place and point, which Run uses.
    Stager(Play& play, const Value& file, const std::string& source, const ModelMaker& models, std::vector<std::string>& faults)
        : play(play), file(file), source(source), models(models), faults(faults), items("") {}

    // The order matters: fighters, company and entrances look people up in the cast, the
    // directions need all of these, and the scene comes last because it takes in the finished
    // items and the final time.
    void Run() {
        for (const Value& entry : file["cast"].items) Cast(entry);
        for (const Value& name : file["fighters"].items)
            if (const PlayFigure* who = Find(name.text); !who || !who->race) Fault(name, name.text + " fights on no stage");
        for (const Value& name : file["company"].items)
            if (const PlayFigure* who = Find(name.text); !who || !who->race) Fault(name, name.text + " fights on no stage");
        for (const Value& entry : file["walls"].items) {
            if (entry.items.size() != 3) Fault(entry, "expected [x, z, width]");
            else walls[entry.name] = {float(entry.items[0].Number()), float(entry.items[1].Number()), float(entry.items[2].Number())};
        }
        // Somebody whose first direction is to enter begins off the stage, although the cast gives
        // him a place: that place is the mark he will walk to. If an earlier line begins with his
        // name, he was there from the start.
        for (size_t i = 0; i < file["play"].items.size(); ++i)
            if (const Value& line = file["play"].items[i]; line.items.size() > 1 && line.items[1].text == "enters")
                if (PlayFigure* who = Find(line.items[0].text); who && !HasBeenSeen(who->name, i)) who->isThere = false;
        // A copy, since the directions move, turn and hide the figures in cast, while the scene
        // has to place them as they are at time 0.
        const std::vector<PlayFigure> first = cast;
        items.BeginList();
        Sing();
        // The share of 1 puts them near the end of their state, so that a figure cast as down1
        // already lies there when the play begins.
        for (const PlayFigure& who : cast)
            if (who.state != "stay1") State(who, who.state, 0, 1);
        for (const Value& line : file["play"].items) Direct(line);
        // A tint is written only when it ends, so one that still lasts here would otherwise be
        // missing.
        Tint("", now);
        items.EndList();
        WriteScene(first);
    }

private:
    void Fault(const Value& at, const std::string& what) { faults.push_back(at.Place() + ": " + what); }

    /// The tune of the lamp's field, or the one that the play names, softly behind the words.
    void Sing() {
        constexpr float Softly = 0.5f;
        std::string tune = file["tune"].Text();
        if (tune.empty() && play.point) {
            // Whole division by 100 takes the area out of the point: 312 gives 3.
            const std::string field = EnumTypeOf<game::SoundCategoryType>()->NameOf(int32_t(game::SoundOfAdventureArea(play.point / 100)));
            const Ptr<const Json> music = Json::Load(source + "/sound/music.json");
            // An entry's text lists fields parted by spaces. The spaces added on both sides let
            // only a whole word match, so a field is not found inside a longer name. If several
            // entries match, the last one wins.
            for (const Json& uses : (*music)["table"])
                if ((" " + std::string(uses.Text()) + " ").find(" " + field + " ") != std::string::npos) tune = uses.Name();
        }
        if (tune.empty()) return Fault(file, "names no \"tune\", and belongs to no lamp whose field has one");
        Item("PlaySoundEvent", 0).Name("clip").Text("bgm_" + tune).Name("loop").Bool(true).Name("volume").Float(Softly).EndObject();
    }

    PlayFigure* Find(const std::string& name) {
        const auto found = std::ranges::find(cast, name, &PlayFigure::name);
        return found == cast.end() ? nullptr : &*found;
    }
    /// Whether the play has used somebody before this line: then he has only been away.
    bool HasBeenSeen(const std::string& name, size_t before) const {
        for (size_t i = 0; i < before; ++i)
            if (file["play"].items[i].items[0].text == name) return true;
        return false;
    }

    // Reads [figure, x, z]; after these a text sets the state and a number the height, in either
    // order. Most mistakes are noted without leaving, so one run can report several of them for
    // the same entry.
    void Cast(const Value& entry) {
        PlayFigure& who = cast.emplace_back();
        who.name = entry.name;
        if (entry.items.size() < 3) return Fault(entry, "expected [figure, x, z]");
        who.model = entry.items[0].text;
        who.at = {float(entry.items[1].Number()), 0, float(entry.items[2].Number())};
        for (size_t i = 3; i < entry.items.size(); ++i)
            if (entry.items[i].IsText()) who.state = entry.items[i].text;
            else who.at.y = float(entry.items[i].Number());
        try {
            Body& body = bodies[who.model];
            // A body that already has states is not made again, so figures of one model share it
            // along with its measured boxes.
            if (body.model.states.empty()) body.model = models.Make(who.model);
            if (body.model.parts.empty()) Fault(entry, "there is no figure " + who.model);
        } catch (const std::exception&) {
            Fault(entry, "there is no figure " + who.model);
        }
        if (body(who).FindState(who.state) < 0) Fault(entry, who.model + " can't do " + who.state);
        who.race = RaceOf(who.model);
        // The figure is already in cast and must not be compared with himself. Since only earlier
        // ones are there besides him, each pair is tested once.
        for (const PlayFigure& other : cast)
            if (&other != &who && Length(other.at - who.at) < 0.25f) Fault(entry, who.name + " stands where " + other.name + " stands");
        // Half towards the middle, half towards us. Things look at us.
        const bool lies = who.state == "down1" || who.state == "die1";  // across, with the head towards the others
        // A turn of 0 looks along z, to the side where Frame puts the camera. A figure at x = 2
        // gets atan2(-1.1, 1), about -48 degrees, and so looks towards the middle; at x = 0 he
        // looks straight ahead. What has no bones is not turned.
        who.turn = body(who).bones.empty() ? 0 : lies ? (who.at.x > 0 ? 80.0f : -80.0f) : std::atan2(-who.at.x * 0.55f, 1.0f) * Degrees;
    }
    const Model& body(const PlayFigure& who) { return bodies[who.model].model; }
    int RaceOf(const std::string& model) {
        // The table is loaded at the first question. Without it the race is 0, which Run takes for
        // somebody who cannot fight.
        if (!rows) rows = Json::Load(source + "/data/models.json");
        return rows ? (*rows)[model]["races"][0].Int() : 0;
    }

    // ---- directions ----

    void Direct(const Value& line) {
        if (line.IsObject()) return PlaceItem(line);
        // A copy, because "with" is taken off its front while the line itself stays whole.
        std::vector<Value> words = line.items;
        if (words.empty() || !words[0].IsText()) return Fault(line, "expected a direction");
        const bool isWith = words[0].text == "with" && words.size() > 1;
        if (isWith) words.erase(words.begin());
        // A line that starts with "with" begins together with the line before it. If that one
        // began at 5 and took 2, now is 7; the new line begins at 5, and if it takes 3, now
        // becomes 8. A further "with" begins at 5 too, because before keeps that time.
        const float begins = isWith ? before : now;
        before = begins;
        const float takes = Act(line, words, begins);
        // The maximum keeps the clock from running back when the accompanying line is the shorter
        // one.
        now = std::max(now, begins + takes);
    }

    // A direction written as an object is an item in its own words: its members are copied as they
    // stand, except item and with, which only steer the staging. Its duration moves the clock on,
    // so the next line waits for it.
    void PlaceItem(const Value& line) {
        const std::string type = line["item"].Text();
        if (!ComponentType::Find(type)) return Fault(line, "a timeline has no " + type);
        const float begins = line["with"].IsTrue() ? before : now;
        before = begins;
        items.BeginObject().Name("type").Text(type).Name("firetime").Float(begins);
        for (const Value& member : line.items)
            if (member.name != "item" && member.name != "with") items.Name(member.name).Raw(member.ToJson());
        items.EndObject();
        now = std::max(now, begins + float(line["duration"].Number()));
    }

    // Returns the seconds that the direction takes. The order of the tests decides what a word
    // means: fixed words come first, then walls, then people, so a figure named like a wall cannot
    // be directed. Speech comes last, because nothing but three words, the third a text, marks it.
    // A new verb with one text after it must be tested above that, or it would be taken for a line
    // in two languages.
    float Act(const Value& line, const std::vector<Value>& words, float begins) {
        const std::string& what = words[0].text;
        if (what == "see") return See(line, words, begins);
        if (what == "dark" || what == "light") return Light(what == "light", begins);
        if (what == "shake") {
            Item("ShakeAction", begins, Tremble).Name("camera").Text("Arm/Camera");
            items.EndObject();
            return Tremble;
        }
        if (what == "wait") return Breath;
        if (what == "tint") return Tint(words.size() > 1 ? words[1].text : "", begins);
        if (what == "follow" && words.size() == 2) return Follow(line, words[1].text, begins);
        if (walls.contains(what)) return Bar(line, what, words.size() > 1 ? words[1].text : "", begins);
        PlayFigure* who = Find(what);
        if (!who) return Fault(line, "nobody is called " + what), 0.0f;
        if (words.size() < 2) return Fault(line, what + " does nothing"), 0.0f;
        const std::string& does = words[1].text;
        if (does == "enters" || does == "leaves")
            return Come(line, *who, does == "enters", words.size() > 2 ? words[2].text : "right", begins);
        if (does == "walks" && words.size() == 4) {
            const float up = GetUp(*who, begins);
            return up + Walk(*who, {float(words[2].Number()), 0, float(words[3].Number())}, begins + up, WalkPace);
        }
        if (does == "turns" && words.size() == 3) return Turn(line, *who, words[2].text, begins);
        if (does == "appears" || does == "vanishes") return Dissolve(*who, does == "appears", begins);
        if (does == "breaks") {
            Item("BreakFracturedObjectEvent", begins).Name("fracturedObjectRoot").Text(who->name).EndObject();
            return 0.8f;
        }
        if (does == "does" && words.size() == 3) return Do(line, *who, words[2].text, begins);
        if (words.size() == 3 && words[2].IsText()) return Say(line, *who, words, begins);
        Fault(line, "what does " + what + " do?");
        return 0;
    }

    // Opens an item and leaves it open: the caller adds its members and must close it with
    // EndObject. A negative duration is left out, while 0 is written.
    JsonWriter& Item(const char* type, float at, float duration = -1) {
        items.BeginObject().Name("type").Text(type).Name("firetime").Float(at);
        if (duration >= 0) items.Name("duration").Float(duration);
        return items;
    }
    void Place(const char* name, Vec3 value) { items.Name(name).BeginList().Float(value.x).Float(value.y).Float(value.z).EndList(); }
    bool Fights(const PlayFigure& who) const {
        return std::ranges::find(file["fighters"].items, who.name, &Value::text) != file["fighters"].items.end();
    }
    bool IsCompany(const PlayFigure& who) const {
        return std::ranges::find(file["company"].items, who.name, &Value::text) != file["company"].items.end();
    }
    // Writes the change for fighters and for other figures as different items. A share of 1
    // becomes 0.99, just short of the end; with 0 no time is written. It does not touch who.state:
    // callers set that themselves, because later directions and the camera go by it.
    void State(const PlayFigure& who, const std::string& state, float at, float share = 0) {
        if (Fights(who)) {
            Item("ChangeStateCharacterEvent", at).Name("actor").Text(who.name).Name("Name").Text(state);
            if (share > 0) items.Name("NormalizedAnimTime").Float(share * 0.99f);
            items.EndObject();
            return;
        }
        Item("StateItem", at).Name("figure").Text(who.name).Name("state").Text(state);
        if (share > 0) items.Name("fade").Int(0).Name("at").Float(share * 0.99f);
        items.Name("parameter").Text("isDown").Name("value").Bool(state == "down1").EndObject();
    }
    void Show(const PlayFigure& who, bool isThere, float at) {
        Item("ObjectItem", at).Name("target").Text(who.name).Name("active").Bool(isThere).EndObject();
    }
    // A state that the model lacks has length 0, so the clock does not move for it.
    float LengthOf(const PlayFigure& who, const std::string& state) {
        const int found = body(who).FindState(state);
        return found < 0 ? 0 : body(who).states[size_t(found)].length;
    }
    /// The first of these that he can do.
    std::string FirstOf(const PlayFigure& who, std::initializer_list<const char*> states) {
        for (const char* state : states)
            if (body(who).FindState(state) >= 0) return state;
        return "stay1";
    }

    // Who lies or sits has to rise before he walks; for others this takes no time. Callers add the
    // result to their own beginning, or the walk would overlap the rising. Without a standup1 he
    // goes straight to stay1, and 0.3 seconds are allowed for that.
    float GetUp(PlayFigure& who, float begins) {
        if (who.state != "down1" && who.state != "die1" && who.state != "sit1") return 0;
        const std::string up = FirstOf(who, {"standup1"});
        State(who, up, begins);
        who.state = "stay1";
        return up == "standup1" ? LengthOf(who, up) : 0.3f;
    }

    // Writes the gait, the move and the halt, and puts him at the goal at once, so that later
    // directions and the camera find him where he arrives. At WalkPace 3.4 units take 2 seconds;
    // the least is 0.2, even for a walk to his own place.
    float Walk(PlayFigure& who, Vec3 to, float begins, float pace, bool turnsBack = true) {
        const Vec3 way = to - who.at;
        const float takes = std::max(Length(way) / pace, 0.2f);
        State(who, FirstOf(who, {pace > 2 ? "run1" : "walk1", "nwalk1", "nrun1", "run1"}), begins);
        const float ahead = std::atan2(way.x, way.z) * Degrees;
        // Having arrived, he looks half towards the middle again, by the same formula as in Cast.
        // Somebody who leaves keeps looking the way he goes.
        who.turn = turnsBack ? std::atan2(-to.x * 0.55f, 1.0f) * Degrees : ahead;
        Item("MoveAction", begins, takes).Name("target").Text(who.name).Name("points").BeginList();
        items.BeginList().Float(to.x).Float(to.y).Float(to.z).EndList().EndList().Name("turnTo").Float(who.turn).EndObject();
        State(who, "stay1", begins + takes);
        who.at = to;
        who.state = "stay1";
        return takes;
    }

    float Come(const Value& line, PlayFigure& who, bool enters, const std::string& side, float begins) {
        constexpr float Beside = 4.2f, Behind = 3;
        if (side != "left" && side != "right" && side != "back") Fault(line, "from the left, the right or the back, not " + side);
        const Vec3 mark = who.at;
        // From a side he comes from x = -4.2 or 4.2 at the depth of his mark; from the back he
        // starts 3 units behind the mark.
        const Vec3 away = side == "back" ? mark + Vec3{0, 0, -Behind} : Vec3{side == "left" ? -Beside : Beside, mark.y, mark.z};
        if (isDark) {  // they simply stand there when the light returns
            Show(who, enters, begins);
            who.isThere = enters;
            return 0;
        }
        if (!enters) {
            const float up = GetUp(who, begins), takes = up + Walk(who, away, begins + up, RunPace, false);
            Show(who, false, begins + takes);
            who.isThere = false;
            // Back to the mark although he has run off: the next entrance walks to who.at, and See
            // frames an absent subject there.
            who.at = mark;
            return takes;
        }
        who.at = away;
        who.isThere = true;
        // A move of no length sets him outside before he is shown, and the walk begins 0.05 later.
        // From the right to a mark at x = 1 he runs 3.2 units at 3.4 a second, about 0.94 seconds,
        // so the entrance takes 0.99.
        Item("MoveAction", begins, 0).Name("target").Text(who.name).Name("points").BeginList();
        items.BeginList().Float(away.x).Float(away.y).Float(away.z).EndList().EndList().EndObject();
        Show(who, true, begins);
        return 0.05f + Walk(who, mark, begins + 0.05f, side == "back" ? WalkPace : RunPace);
    }

    // Angles count from the z axis towards x: for somebody exactly to the right, with a difference
    // of 1 in x and 0 in z, the result is 90. An unknown name leaves the turn as it was.
    float Turn(const Value& line, PlayFigure& who, const std::string& where, float begins) {
        if (where == "here") who.turn = 0;
        else if (where == "away") who.turn = 170;
        else if (const PlayFigure* other = Find(where)) who.turn = std::atan2(other->at.x - who.at.x, other->at.z - who.at.z) * Degrees;
        else Fault(line, "nobody is called " + where);
        Item("MoveAction", begins, Turning).Name("target").Text(who.name).Name("turnTo").Float(who.turn).EndObject();
        return Turning;
    }

    float Do(const Value& line, PlayFigure& who, const std::string& state, float begins) {
        if (body(who).FindState(state) < 0) Fault(line, who.model + " can't do " + state);
        State(who, state, begins);
        Accompany(who, state, begins);
        // These states last until another direction ends them, and they are the ones that GetUp
        // looks for; keep the two lists alike. After other states he counts as standing, which
        // also decides the box that the camera measures.
        const bool stays = state == "down1" || state == "die1" || state == "sit1";
        who.state = stays ? state : "stay1";
        return state == "sit1" ? 0.6f : LengthOf(who, state);
    }

    /// What one hears and sees of it in a battle belongs to it here, too.
    void Accompany(const PlayFigure& who, const std::string& state, float begins) {
        if (Fights(who)) return;  // it does by itself
        // The file is looked for once per model. A load that gave nothing is kept as well, so it
        // is not tried again for each state.
        auto [actions, isNew] = actionsOf.try_emplace(who.model);
        if (isNew) actions->second = LoadActions(source + "/actiondata/" + who.model + ".json");
        if (!actions->second) return;
        for (const Json& action : (*actions->second)["datas"]) {
            if (action["clipName"].Text() != state) continue;
            const std::string_view kind = action["type"].Text(), value = action["value"].Text();
            // The JSON begins after the @. Without one, find gives npos, and adding 1 wraps round
            // to 0, so the whole value is parsed. What yields nothing is passed over below.
            const Ptr<const Json> what = Json::Parse(value.substr(std::min(value.find('@') + 1, value.size())));
            const float at = begins + action["time"].Float();
            if (!what) continue;
            if (kind == "PlaySound") Item("PlaySoundEvent", at).Name("clip").Text((*what)["clips"][0]["name"].Text()).EndObject();
            if (kind == "Effect")
                Item("ShowEffectEvent", at)
                    .Name("figure")
                    .Text(who.name)
                    .Name("boneName")
                    .Text((*what)["boneName"].Text())
                    .Name("effect")
                    .Text((*what)["resourcePath"].Text())
                    .EndObject();
        }
    }

    /// A wall of light comes, or goes.
    float Bar(const Value& line, const std::string& wall, const std::string& does, float begins) {
        constexpr float Rises = 0.8f;
        if (does != "closes" && does != "opens") Fault(line, wall + " closes or opens");
        // WriteScene sets the walls up inactive, so a wall stays open until its first "closes".
        Item("ObjectItem", begins).Name("target").Text(wall).Name("active").Bool(does == "closes").EndObject();
        return Rises;
    }

    /// Out of nothing, or into it.
    float Dissolve(PlayFigure& who, bool comes, float begins) {
        if (!dissolves) dissolves = Json::Load(source + "/table/ShaderConfigTable.json");
        float takes = 0;
        // The length comes from the entry named like the dissolve; without such an entry it is 0.
        for (const Json& course : (*dissolves)["datas"])
            if (course["type"].Text() == (comes ? "appear" : "die")) takes = course["duration"].Float();
        // Coming, he is switched on before the dissolve begins; going, he is switched off only
        // when it is over, or there would be nothing left to see dissolving.
        if (comes) Show(who, true, begins);
        Item("PlayActorDissolve", begins, takes).Name("actor").Text(who.name);
        items.Name("dissolveName").Text(comes ? "appear" : "die").EndObject();
        if (!comes) Show(who, false, begins + takes);
        who.isThere = comes;
        return takes;
    }

    /// One of look/gradings.json colours the pictures from here on; none: they have their own colours again.
    float Tint(const std::string& grading, float begins) {
        if (!tint.empty()) {  // it goes at once, with the next picture: time stands still over the first line there
            constexpr float Early = 0.01f;
            // How long a tint lasts is known only now, when the next one or the end of the play
            // arrives. From 3 to 8 it is written at 3 with 4.99 seconds. A change at the very time
            // it began would give -0.01, hence the maximum with 0.
            Item("ColorCorrectionAction", tintedSince, std::max(0.0f, begins - tintedSince - Early));
            items.Name("lutTexture").Text("grading/" + tint + ".png").Name("fadeInDuration").Float(0.5f).EndObject();
        }
        tint = grading;
        tintedSince = begins;
        return 0;
    }

    /// The camera turns after somebody until the next `see`.
    float Follow(const Value& line, const std::string& name, float begins) {
        if (!Find(name)) return Fault(line, "nobody is called " + name), 0.0f;
        // WriteScene gives everybody in this set the child Heart that the item attaches to, and
        // adds the viewer and its target only if the set has somebody in it.
        followed.insert(name);
        isFollowing = true;
        Item("AttachCutsceneCameraTarget", begins).Name("cutsceneTargetViewer").Text("Arm").Name("attachTo").Text(name + "/Heart");
        items.Name("interpolateTime").Float(0.6f).EndObject();
        return 0;
    }

    // isDark changes at once for the lines that follow, even those that run along with the fading.
    // Until the light returns, Come only switches people on or off and takes no time.
    float Light(bool comes, float begins) {
        Item("LightAction", begins, Dusk)
            .Name("place")
            .Text("Place")
            .Name("from")
            .Int(comes ? 0 : 1)
            .Name("to")
            .Int(comes ? 1 : 0)
            .EndObject();
        isDark = !comes;
        return Dusk;
    }

    // Checks the line against the picture at this point of the play, so the result depends on the
    // last See and on where the figure has gone since. The item carries a key instead of the text:
    // the third line of a play named tale gets Text_tale_3. The count follows the order of speech,
    // so a line put in between shifts the keys of those after it.
    float Say(const Value& line, const PlayFigure& who, const std::vector<Value>& words, float begins) {
        Value both = line;
        both.items = {words[1], words[2]};
        WrittenWords said(both);
        said.key = "Text_" + play.name + "_" + std::to_string(++lines);
        if (said.english.empty() || said.korean.empty()) Fault(line, "a line in one language only");
        constexpr size_t Longest = 90;
        for (const std::string& text : {said.english, said.korean})
            if (String(text).Length16() > Longest) Fault(line, "longer than " + std::to_string(Longest) + " letters");
        // He is out of the picture if his rectangle ends left of -0.95, begins right of 0.95 or
        // lies wholly below the edge. One from 0.9 to 1.3 still counts as seen.
        const Flat seen = Seen(who, shot);
        if (!who.isThere || seen.right < -0.95f || seen.left > 0.95f || seen.high < -1)
            Fault(line, who.name + " speaks, and isn't in the picture");
        if (IsHeadless(who, shot)) Fault(line, who.name + " speaks with his head above the picture: see him again");
        if (IsCompany(who)) Fault(line, who.name + " speaks, and may be somebody else: no one of the company says another's words");
        Item("ShowSpeechAction", begins, 0).Name("speechType").Text("NoPortraitAndModel").Name("raceType").Int(who.race);
        items.Name("speaker").Text(who.name).Name("msg").Text(said.key).Name("goesOn").Bool(true).EndObject();
        // Keeps the shot and the whole cast as they are at this line, since both change later.
        // This must come before said is moved away, because its texts are still needed here.
        play.pictures.push_back({shot, cast, who.name, said.english, said.korean});
        play.words.push_back(std::move(said));
        return 0.15f;  // the scene stands still while it is read
    }

    // ---- the camera ----

    static Vec3 Axis(const PlayShot& from, int which) {  // 0 right, 1 up, 2 ahead
        // The axes have length 1 and stand at right angles to each other. The eye must be apart
        // from the target and must not look straight up or down: the cross product with the
        // vertical would be zero and could not be brought to length 1.
        const Vec3 way = from.target - from.eye, ahead = way * (1 / Length(way));
        const Vec3 right = Cross(ahead, {0, 1, 0}) * (1 / Length(Cross(ahead, {0, 1, 0})));
        return which == 0 ? right : which == 1 ? Cross(right, ahead) : ahead;
    }
    // Projects the corners of the figure's box, turned and placed as he stands, and returns the
    // rectangle around them, where -1 and 1 are the edges of a picture of 16 to 9. With onlyHead
    // the box begins at 45 percent of its height: of 0 to 2 it keeps 0.9 to 2, which is also what
    // "near" frames.
    Flat Seen(const PlayFigure& who, const PlayShot& from, bool onlyHead = false) {
        const Box& box = bodies[who.model].BoxIn(who.state);
        const float tall = std::tan(PlayShot::FieldOfView / Degrees / 2), wide = tall * 16 / 9;
        const Vec3 right = Axis(from, 0), up = Axis(from, 1), ahead = Axis(from, 2);
        const float floor = onlyHead ? box.low.y + (box.high.y - box.low.y) * 0.45f : box.low.y;
        Flat seen;
        for (int corner = 0; corner < 8; ++corner) {
            // The three bits of corner choose one side each for x, y and z, so 0 to 7 give every
            // corner once.
            const Vec3 own{corner & 1 ? box.low.x : box.high.x, corner & 2 ? floor : box.high.y, corner & 4 ? box.low.z : box.high.z};
            const Vec3 p = who.at + Rotate(AxisAngle({0, 1, 0}, who.turn), own) - from.eye;
            // A corner level with the eye or behind it would divide by zero or change sides. It is
            // taken as 0.1 ahead instead, which throws it far outwards on its own side.
            const float depth = std::max(Dot(p, ahead), 0.1f), x = Dot(p, right) / depth / wide, y = Dot(p, up) / depth / tall;
            seen = {std::min(seen.left, x), std::max(seen.right, x), std::min(seen.low, y), std::max(seen.high, y), 0};
        }
        // Measured at his position rather than at the corners, so that See can tell which of two
        // people stands in front.
        seen.depth = Dot(who.at - from.eye, ahead);
        return seen;
    }

    bool IsHeadless(const PlayFigure& who, const PlayShot& from) {
        if (bodies[who.model].model.bones.empty()) return false;  // a thing
        const Flat all = Seen(who, from), head = Seen(who, from, true);
        // Only who reaches into the picture can lose his head there. If the head part goes from
        // 0.6 to 1.2, the limit is 1.15 and he counts as headless; from 0.6 to 1.1 the limit is
        // 1.125 and he passes.
        constexpr float Edge = 0.85f, Cut = 0.25f;  // hats may be cut
        return all.right > -Edge && all.left < Edge && all.low < 0.9f && head.high > 1 + Cut * (head.high - head.low);
    }

    /// All of them above the box with the words, between the curtains, as large as that allows.
    PlayShot Frame(const std::vector<const PlayFigure*>& subjects, bool near, float aside) {
        constexpr float Sides = 0.76f, Top = 0.8f, Ground = -0.48f, Lean = 5;
        Vec3 middle;
        for (const PlayFigure* who : subjects) middle = middle + who->at * (1 / float(subjects.size()));
        middle.y += 0.8f;
        PlayShot best;
        float distance = 7;
        // The camera stands on the side of positive z, tilted by Lean and swung round the vertical
        // by aside degrees.
        const Vec3 back = Rotate(AxisAngle({0, 1, 0}, aside), Rotate(AxisAngle({1, 0, 0}, -Lean), {0, 0, 1}));
        // Moving the camera changes the perspective and so the rectangle it was moved for. Each
        // round therefore measures anew, then corrects the middle and the distance. There must be
        // at least one subject, or the inside-out rectangle would be taken for a measurement.
        for (int round = 0; round < 12; ++round) {
            best = {middle + back * distance, middle};
            Flat all;
            for (const PlayFigure* who : subjects) {
                const Flat seen = Seen(*who, best, near);
                all = {std::min(all.left, seen.left), std::max(all.right, seen.right), std::min(all.low, seen.low),
                       std::max(all.high, seen.high), 0};
            }
            const float tall = std::tan(PlayShot::FieldOfView / Degrees / 2) * distance;
            // The room is 1.52 wide and 1.28 high in units of the picture, and the tighter side
            // decides. A group 0.76 wide and 0.96 high gives 0.5 and 0.75, so the distance shrinks
            // to 0.75 of itself, from 7 to 5.25.
            const float size = std::max(all.Width() / (2 * Sides), (all.high - all.low) / (Top - Ground));
            constexpr float Nearest = 2.6f, Farthest = 14;
            // Turns the offset in the picture back into units of the stage at this distance:
            // sideways until the group is centred, then upwards or downwards until its lowest
            // point lies at Ground.
            middle = middle + Axis(best, 0) * ((all.left + all.right) / 2 * tall * 16 / 9);
            middle.y += (all.low - Ground) * tall;
            // The limits win over the fit: a very wide group is not followed beyond 14, nor a
            // small thing approached closer than 2.6.
            distance = std::clamp(distance * size, Nearest, Farthest);
        }
        return best;
    }

    // Frames the subjects from nine angles and keeps the shot with the least wrong in it. Their
    // names stand in one text, so "Ann Bob" gives two subjects. If none is known, the camera stays
    // as it is. It is a cut and takes no time.
    float See(const Value& line, const std::vector<Value>& words, float begins) {
        std::vector<const PlayFigure*> subjects;
        std::string rest = words.size() > 1 ? words[1].text : "";
        while (!rest.empty()) {
            const size_t space = std::min(rest.find(' '), rest.size());
            const PlayFigure* who = Find(rest.substr(0, space));
            if (who) subjects.push_back(who);
            else Fault(line, "nobody is called " + rest.substr(0, space));
            rest.erase(0, space + 1);
        }
        if (subjects.empty()) return 0;
        const bool near = words.size() > 2 && words[2].text == "near";
        constexpr int Widest = 32, Step = 8;  // degrees: places are painted to be seen from the front
        float least = 1e9f;
        const auto isSubject = [&](const PlayFigure& who) { return std::ranges::find(subjects, &who) != subjects.end(); };
        for (int aside = -Widest; aside <= Widest; aside += Step) {
            PlayShot tried = Frame(subjects, near, float(aside));
            // Each degree away from the front costs 0.004. At 32 degrees that is 0.128, a little
            // less than one bystander cut by the edge.
            float wrong = std::abs(float(aside)) * 0.004f;
            // Who stands beside them is seen with his head, or not at all.
            std::vector<const PlayFigure*> all = subjects;
            for (const PlayFigure& who : cast)
                if (who.isThere && !isSubject(who) && IsHeadless(who, tried)) all.push_back(&who);
            // Takes in those whose heads would be cut and frames again, this time with whole
            // bodies even for "near". The extra 0.1 favours angles that manage without them.
            if (all.size() > subjects.size()) {
                tried = Frame(all, false, float(aside));
                wrong += 0.1f;
            }
            for (const PlayFigure& who : cast) {
                // Who is off the stage hides nobody. A subject counts all the same, because the
                // camera may wait at his mark before he enters.
                if (!who.isThere && !isSubject(who)) continue;
                const Flat own = Seen(who, tried, near && isSubject(who));
                for (const PlayFigure* subject : subjects) {
                    if (subject == &who) continue;
                    const Flat seen = Seen(*subject, tried, near);
                    // The share of the subject that is covered. If he is 0.4 by 1 and 0.1 of that
                    // is overlapped, the share is 0.25: a bystander in front then costs 0.5,
                    // another subject 0.175, a bystander behind nothing. Two subjects are each
                    // compared with the other, so their overlap costs from both sides.
                    const float share = Shared(own, seen) / std::max(0.001f, seen.Width() * (seen.high - seen.low));
                    if (isSubject(who) || own.depth < seen.depth) wrong += share * (isSubject(who) ? 0.7f : 2);
                }
                // Cut means crossing -0.9 or 0.9: from -1.2 to -0.5 somebody is cut, while one
                // wholly inside or wholly outside is not.
                const bool isCut = !isSubject(who) && own.right > -0.9f && own.left < 0.9f && (own.left < -0.9f || own.right > 0.9f);
                if (isCut) wrong += 0.15f;
            }
            // At equal cost the angle tried first stays, and they are tried from -32 upwards.
            if (wrong >= least) continue;
            least = wrong;
            shot = tried;
        }
        // The camera lets go of whoever it follows before the new shot is set. The exchange clears
        // the flag as well, so the next See writes no second release.
        if (std::exchange(isFollowing, false))
            Item("DetachCutsceneCameraTarget", begins).Name("cutsceneTargetViewer").Text("Arm").EndObject();
        Item("ShotItem", begins).Name("camera").Text("Arm/Camera").Name("arm").Text("Arm");
        Place("eye", shot.eye);
        Place("lookAt", shot.target);
        items.Name("fieldOfView").Float(PlayShot::FieldOfView).EndObject();
        return 0;
    }

    // ---- the template ----

    void WriteScene(const std::vector<PlayFigure>& first) {
        // Takes the figures from first, as they are at time 0, but now, items and followed as the
        // directions left them, so it must run after the last one. The items refer to objects by
        // the names given here: Arm, Arm/Camera, Place, the figures, their Heart and the walls. A
        // name changed here has to be changed there, too.
        const Ptr<const Json> places = Json::Load(source + "/look/places.json");
        const Json& look = (*places)[play.place];
        if (!look.IsObject()) Fault(file["place"], "there is no place " + play.place);
        JsonWriter json(" ");
        // Opens an object that the caller must close. All of them go on one layer, the only one in
        // the mask of the camera below.
        const auto object = [&json](const std::string& name) -> JsonWriter& {
            return json.BeginObject().Name("name").Text(name).Name("layer").Int(game::LayerShowcase);
        };
        const auto place = [&json](const char* name, Vec3 value) {
            json.Name(name).BeginList().Float(value.x).Float(value.y).Float(value.z).EndList();
        };
        json.BeginObject().Name("roots").BeginList();
        object(play.name).Name("components").BeginList();
        json.BeginObject().Name("type").Text("Timeline").Name("length").Float(now).EndObject();  // nothing happens while one waits at its
                                                                                                 // end
        if (!file["fighters"].items.empty()) json.BeginObject().Name("type").Text("CutsceneCharacterGroup").EndObject();
        json.BeginObject().Name("type").Text("CutsceneHelper").EndObject().EndList();
        json.Name("children").BeginList();
        object("Place").Name("components").BeginList();
        json.BeginObject().Name("type").Text("PlaceView").Name("place").Text(play.place).EndObject().EndList().EndObject();
        object("Arm");
        // The viewer starts disabled and names the object Target, so both depend on the same
        // condition and have to be written together.
        if (!followed.empty()) {
            json.Name("components").BeginList().BeginObject().Name("type").Text("CutsceneTargetViewer");
            json.Name("target").Text("Target").Name("enabled").Bool(false).EndObject().EndList();
        }
        json.Name("children").BeginList();
        object("Camera").Name("components").BeginList();
        json.BeginObject().Name("type").Text("SceneCamera").Name("order").Int(5).Name("mask").Int(1 << game::LayerShowcase);
        // The background takes the first colour of the place's fog without its leading #, or the
        // default given here.
        json.Name("usage")
            .Text("Cutscene")
            .Name("farthest")
            .Int(200)
            .Name("clearColor")
            .Text(look["fog"][0].Text("#12172f").substr(1))
            .EndObject();
        json.BeginObject().Name("type").Text("CutsceneCamera").EndObject().EndList().EndObject();
        json.EndList().EndObject();
        if (!followed.empty())
            object("Target")
                .Name("components")
                .BeginList()
                .BeginObject()
                .Name("type")
                .Text("CutsceneTarget")
                .EndObject()
                .EndList()
                .EndObject();
        for (const PlayFigure& who : first) {
            object(who.name);
            if (followed.contains(who.name)) {
                json.Name("children").BeginList();
                object("Heart");
                // Half the height of the box in his first state: a figure 1.8 high has the heart
                // at 0.9.
                place("position", {0, bodies[who.model].BoxIn(who.state).high.y / 2, 0});
                json.EndObject().EndList();
            }
            place("position", who.at);
            place("rotation", {0, who.turn, 0});
            if (!who.isThere) json.Name("active").Bool(false);
            json.Name("components").BeginList().BeginObject();
            // A fighter is written with his race and no model; the others carry the model that the
            // cast names.
            if (Fights(who)) json.Name("type").Text("CutsceneRaceTypeObject").Name("raceType").Int(who.race);
            else json.Name("type").Text("Figure").Name("model").Text(who.model);
            json.EndObject();
            if (IsCompany(who)) json.BeginObject().Name("type").Text("CompanyRole").Name("raceType").Int(who.race).EndObject();
            json.EndList().EndObject();
        }
        for (const auto& [name, wall] : walls) {
            object(name).Name("active").Bool(false);
            place("position", {wall.x, 0, wall.z});
            place("scale", {wall.width, 1, 0.3f});
            json.Name("components").BeginList().BeginObject().Name("type").Text("Blocker").EndObject().EndList().EndObject();
        }
        // Run has to close the list of items before this, because it goes in as finished JSON.
        object("Play").Name("components").Raw(items.Result()).EndObject();
        json.EndList().EndObject().EndList().EndObject();
        play.scene = json.Take();
    }

    Play& play;
    const Value& file;
    const std::string& source;
    const ModelMaker& models;
    std::vector<std::string>& faults;
    JsonWriter items;
    // Everybody as the current line finds him. Find and See hand out pointers into it, which hold
    // because nobody is added once the cast has been read.
    std::vector<PlayFigure> cast;
    struct Wall {
        float x = 0, z = 0, width = 0;
    };
    std::map<std::string, Wall> walls;
    std::map<std::string, Body> bodies;
    Ptr<const Json> rows, dissolves;
    std::set<std::string> followed;  // by the camera
    std::string tint;
    std::map<std::string, Ptr<const Json>> actionsOf;  // models
    PlayShot shot;
    // In seconds: where the next line begins, where the last one began, and since when the tint
    // lasts.
    float now = 0, before = 0, tintedSince = 0;
    int lines = 0;
    bool isDark = false, isFollowing = false;
};

// The title goes into words before the spoken lines, which the Stager adds. The Stager runs last
// because it needs the point for the tune, and the name and place for the scene.
Play::Play(const std::string& name, const Value& file, const std::string& source, const ModelMaker& models,
           std::vector<std::string>& faults)
    : name(name), at(file["at"].Text()), when(file["when"].Text()), place(file["place"].Text()) {
    if (WrittenWords::Are(file["title"])) {
        words.emplace_back(file["title"]);
        words[0].key = "Title_" + name;
    } else {
        faults.push_back(file.Place() + ": the title is missing");
    }
    if (!at.empty()) {
        const Ptr<const Json> ids = Json::Load(source + "/data/adventure-ids.json");
        // An unknown name gives 0, the same as a play without a lamp, so the staging goes on and
        // the fault tells the difference.
        point = ids ? (*ids)["point " + at].Int() : 0;
        if (!point) faults.push_back(file["at"].Place() + ": there is no point " + at);
        if (when != "Intro" && when != "Outro") faults.push_back(file.Place() + ": \"when\" is Intro or Outro");
    }
    Stager(*this, file, source, models, faults).Run();
}

static std::map<std::string, Play> StageAll(const std::string& source, std::vector<std::string>& faults) {
    namespace fs = std::filesystem;
    std::map<std::string, Play> plays;
    const std::string folder = source + "/play";
    const ModelMaker models(source);
    // The order in which a folder lists its files is not fixed. The set sorts them, so plays are
    // staged and faults reported in the same order each time.
    std::set<fs::path> files;
    for (const auto& entry : fs::directory_iterator(folder))
        if (entry.path().extension() == ".json") files.insert(entry.path());
    for (const fs::path& file : files) {
        try {
            const std::string name = file.stem().string();
            const Value text = Value::Load(file.string(), "play/" + file.filename().string());
            // The play is staged while it is built in its place in the map. If that throws, this
            // play is left out, the message joins the faults noted so far, and the next file has
            // its turn.
            plays.try_emplace(name, name, text, source, models, faults);
        } catch (const std::exception& fault) {
            faults.push_back(fault.what());
        }
    }
    return plays;
}

/// Several makers ask for them: they are staged once, until one of their files changes.
std::map<std::string, Play> ReadPlays(const std::string& source, std::vector<std::string>& faults) {
    namespace fs = std::filesystem;
    // Without the folder there are no plays, and that is no fault.
    if (!fs::exists(source + "/play")) return {};
    std::string state = source;
    const auto add = [&state](const fs::path& file) {
        // The key is made of paths and times of writing, so a file that is added, removed, renamed
        // or saved again changes it. last_write_time throws for a missing file, so those named
        // below must exist.
        state += file.string() + std::to_string(fs::last_write_time(file).time_since_epoch().count());
    };
    for (const auto& entry : fs::directory_iterator(source + "/play")) add(entry.path());
    for (const char* file : {"/look/figures.json", "/look/poses.json", "/look/places.json", "/data/models.json", "/sound/music.json"})
        add(source + file);

    static std::mutex lock;
    static std::string known;
    static std::map<std::string, Play> plays;
    static std::vector<std::string> found;
    // Held while staging, too: a second caller waits and then finds the finished plays instead of
    // staging them again.
    const std::lock_guard guard(lock);
    if (known != state) {
        found.clear();
        plays = StageAll(source, found);
        // Set only after the staging has succeeded: if StageAll throws, the old key stays and the
        // next call tries again.
        known = state;
    }
    // The faults are kept beside the plays, so a caller who gets the stored result hears of them
    // as well. They are added to what his list already holds.
    faults.insert(faults.end(), found.begin(), found.end());
    // The caller gets a copy, made before the lock is released, so a later staging does not change
    // what he holds.
    return plays;
}

}  // namespace content
