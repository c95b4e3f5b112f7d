/*
 * Turns the recorded actions of each model in raceDatas into the timed sounds, effects and hits
 * that a piece shows in a duel, and checks that used skills do land. The maker loads models and
 * rows, and TableOf gives each known state its own StateReader. Action rows go in through Add, and
 * Finish then places the hit, which depends on all shots added before. The checker at the end
 * reads the same two data files by itself and writes nothing.
 */
#include <algorithm>
#include <cctype>
#include <stdexcept>

#include "data/tables/ChessAnimatorDataTable.h"
#include "engine/json/Json.h"
#include "engine/record/RecordJson.h"
#include "tools/content/ActionFiles.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/WriteFile.h"

namespace content {
namespace {

using namespace game;
using EventType = ChessAnimatorEventType;

// FlightSeconds is both how long a shot moves and how much later it lands, so the picture and the
// hit agree. EffectSeconds is for effects that don't fly.
constexpr float FlightSeconds = 0.22f, EffectSeconds = 1.2f;

ChessAnimatorEventData SoundAt(float time, std::string_view clip) {
    ChessAnimatorEventData event{.enabled = true, .type = EventType::PlaySound, .time = time};
    event.soundData.clipPath = clip;
    return event;
}
// The fallback counts for the whole vector: callers pass zero for an offset and one for a scale.
Vec3 Vector(const Json& json, Vec3 otherwise) {
    return json.IsNull() ? otherwise : Vec3{json["x"].Float(), json["y"].Float(), json["z"].Float()};
}

/// What battles show of an animation is shown on the table, too: casts at the hand, shots that fly, areas on the ground.
class StateReader {
public:
    // Without a recorded hit the value is -1, which Finish takes as a state that has no blow.
    StateReader(ChessAnimatorState type, const Json& state) {
        data.stateType = type;
        data.actionLength = state["length"].Float(1);
        data.events = Empty;
        hit = state["hit"].Float(-1);
    }

    void Add(std::string_view kind, float time, const Json& value) {
        if (kind == "PlaySound") {
            // Of several clips the first is taken, and a row without clips adds nothing.
            if (value["clips"].size() > 0) data.events.push_back(SoundAt(time, value["clips"][0]["name"].Text()));
            return;
        }
        const bool flies = kind == "FireProjectile", isArea = kind == "CreateAoE";
        // This comes before the shot is looked at, so a projectile without a resourcePath delays
        // no hit and leaves no landing sound.
        if ((kind != "Effect" && !flies && !isArea) || value["resourcePath"].Text().empty()) return;
        ChessAnimatorEventData event{.enabled = true, .type = EventType::PlayFx, .time = time};
        ChessFxData& fx = event.fxData;
        fx.prefabPath = value["resourcePath"].Text();
        fx.duration = EffectSeconds;
        fx.applyLocalOffset = true;
        fx.localOffset = Vector(value["localOffset"], {});
        fx.applyLocalScale = value.Has("resourceScale");
        fx.localScale = Vector(value["resourceScale"], {1, 1, 1});
        // A shot is let go into the world instead of staying on a bone, turns to the target and is
        // removed on arrival. Its duration equals its movement, so it doesn't linger.
        if (flies) {
            fx.attach = ChessFxAttachType::World;
            fx.rotate = ChessFxRotateType::LookTarget;
            fx.destLocation = ChessFxLocationType::CenterOfTarget;
            fx.movement = Ease::Linear;
            fx.duration = fx.moveDuration = FlightSeconds;
            fx.parabolaHeight = value["parabolaHeight"].Float() / 2;
            fx.removeWhenMoveComplete = true;
            // The latest arrival counts: shots at 0.3 and 0.5 give 0.72. Of the explosion sounds,
            // the last one in row order that isn't empty is kept.
            lands = std::max(lands, time + FlightSeconds);
            if (const std::string_view sound = value["explosionSound"].Text(); !sound.empty()) atLanding = sound;
        } else if (isArea) {
            fx.emitLocation = ChessFxLocationType::GroundOfTarget;
        } else {
            fx.emitBoneName = value["boneName"].Text();
        }
        data.events.push_back(std::move(event));
    }

    /// A blow lands with the pose, a shot when it has arrived.
    ChessAnimatorData Finish() {
        // A state without a hit also drops its landing sound. Both ways out move the data away, so
        // a reader can be finished once.
        if (hit < 0) return std::move(data);
        // With a hit at 0.4 and a shot landing at 0.72, a state of length 1 hits at 0.72. At
        // length 0.7 the cap gives 0.665, so that the hit still falls within the animation.
        const float time = std::min(std::max(hit, lands), data.actionLength * 0.95f);
        ChessAnimatorEventData event{.enabled = true, .type = EventType::Hit, .time = time};
        event.hitData.shakeCamera = data.stateType == ChessAnimatorState::Skill3;
        data.events.push_back(std::move(event));
        // The sound uses the capped time, so it is heard together with the hit.
        if (!atLanding.empty()) data.events.push_back(SoundAt(time, atLanding));
        return std::move(data);
    }

private:
    ChessAnimatorData data;
    float hit, lands = 0;
    std::string atLanding;
};

// The names must match both the keys of a model's states and the clipName of action rows, letter
// for letter. A state that isn't listed here gets no events.
constexpr struct {
    const char* name;
    ChessAnimatorState state;
} States[] = {{"stay1", ChessAnimatorState::Stay1},    {"skill1", ChessAnimatorState::Skill1}, {"skill2", ChessAnimatorState::Skill2},
              {"skill3", ChessAnimatorState::Skill3},  {"die1", ChessAnimatorState::Die1},     {"run1", ChessAnimatorState::Run1},
              {"damage1", ChessAnimatorState::Damage1}};

// Throws when the model has no action file, since a table without events would hide the mistake.
ChessAnimatorDataTable TableOf(const std::string& source, const std::string& model, const Json& states) {
    const Ptr<const Json> actions = LoadActions(source + "/actiondata/" + model + ".json");
    if (!actions) throw std::runtime_error("there is no actiondata/" + model + ".json");
    ChessAnimatorDataTable table;
    for (const auto& [name, type] : States) {
        if (!states.Has(name)) continue;
        StateReader reader(type, states[name]);
        for (const Json& row : (*actions)["datas"]) {
            if (row["clipName"].Text() != name) continue;
            const std::string_view text = row["value"].Text();
            String error;
            // The JSON stands behind the first '@'. Without one, find gives npos, and adding 1
            // wraps to 0, so the whole text is parsed.
            const Ptr<const Json> value = Json::Parse(text.substr(text.find('@') + 1), &error);
            if (value) reader.Add(row["type"].Text(), row["time"].Float(), *value);
        }
        // Finished after the loop over all rows, because a later row can still move the landing.
        table.datas.push_back(reader.Finish());
    }
    return table;
}

/// When blows land in a duel, and what is seen and heard before: one table for each model that has a piece.
const Maker tables("chessanimatordatatable", {"actiondata", "data/models.json", "data/ChessBalanceData.json"},
                   [](const std::string& source, const std::string& output) {
                       const Ptr<const Json> models = LoadJson(source + "/data/models.json"),
                                             rows = LoadJson(source + "/data/ChessBalanceData.json");
                       // Races that share a model write the same path again, from the same input.
                       for (const Json& race : (*rows)["raceDatas"]) {
                           const std::string model(race["modelName"].Text());
                           WriteFile(output + "/chess_" + model + ".json", ToJson(TableOf(source, model, (*models)[model]["states"])));
                       }
                   });

/// A skill whose blow never lands would do nothing that is seen.
const Checker blows("blows of pieces", [](const std::string& source) {
    std::vector<std::string> faults;
    const Ptr<const Json> models = LoadJson(source + "/data/models.json"), rows = LoadJson(source + "/data/ChessBalanceData.json");
    for (const Json& race : (*rows)["raceDatas"])
        for (const char* place : {"skill1", "skill2", "skill3", "skill4"})
            for (const Json& skill : (*rows)["skillDatas"]) {
                // Skills are matched by type, so a place whose number fits no skill row passes
                // without a fault.
                if (skill["type"].Int() != race[place].Int()) continue;
                bool isUsed = false;
                // One action triggered by SelectTarget is enough for the skill to need a hit.
                for (const Json& action : skill["actionDatas"]) isUsed |= action["trigger"].Text() == "SelectTarget";
                std::string name(skill["animState"].Text());
                // The states' keys are in small letters, so Skill1 is sought as skill1. The cast
                // is needed because tolower is undefined for negative chars.
                for (char& letter : name) letter = char(std::tolower(static_cast<unsigned char>(letter)));
                const Json& state = (*models)[race["modelName"].Text()]["states"][name];
                // A hit right at the end passes. One at 0.9 in a state of 0.8 is reported here,
                // while StateReader would quietly pull it to 0.76.
                if (isUsed && (!state.Has("hit") || state["hit"].Float() > state["length"].Float()))
                    faults.push_back("chess skill " + std::to_string(skill["type"].Int()) + ": " + std::string(race["modelName"].Text()) +
                                     " has no hit in " + name + ", or one after its end");
            }
    return faults;
});

}  // namespace
}  // namespace content
