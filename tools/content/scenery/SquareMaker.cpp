// The yards of houses as their plans show them: from straight above, and three views to choose by. What stands where is told by the same
// words from which the yards themselves are made.

#include <cmath>
#include <filesystem>
#include <stdexcept>

#include "engine/json/Json.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/WriteFile.h"
#include "tools/content/media/MediaFile.h"
#include "tools/content/scenery/PlaceShot.h"
#include "tools/content/scenery/Studio.h"

using namespace engine;

namespace content {
namespace {

constexpr int PlanSide = 720, Width = 960, Height = 540, Quality = 3;
constexpr float PlanFov = 12;  // nearly without perspective

struct Camera {
    Vec3 eye, target;
    float fov;
};
// Recursive copy of a parsed value. The kinds are tested one by one, and what remains at the end
// is taken as a bool.
void Put(JsonWriter& out, const Json& value) {
    if (value.IsObject()) {
        out.BeginObject();
        for (const Json& member : value) Put(out.Name(member.Name()), member);
        out.EndObject();
    } else if (value.IsList()) {
        out.BeginList();
        for (const Json& element : value) Put(out, element);
        out.EndList();
    } else if (value.IsText()) out.Text(value.Text());
    else if (value.IsNumber()) out.Double(value.Double());
    else if (value.IsNull()) out.Null();
    else out.Bool(value.Bool());
}
/// The place without people, seen from elsewhere. From far above there is no haze.
Ptr<const Json> Seen(const Json& place, const Camera& camera, bool isPlan) {
    JsonWriter out;
    out.BeginObject();
    // The camera is written first, and the loop below skips the same names, so none occurs twice.
    const auto put = [&out](const char* name, Vec3 at) { out.Name(name).BeginList().Double(at.x).Double(at.y).Double(at.z).EndList(); };
    put("eye", camera.eye);
    put("target", camera.target);
    out.Name("fov").Double(camera.fov);
    // Keeps the colour and moves the distances to 200 and 400. A yard whose play camera spans 24
    // is seen from about 186 up, nearer than either.
    if (isPlan) out.Name("fog").BeginList().Text(place["fog"][0].Text()).Double(200).Double(400).EndList();
    for (const Json& member : place) {
        const std::string_view name = member.Name();
        // People and the rules of play are dropped from each picture, fog and motes only from
        // plans, where fog has been written above.
        if (name != "eye" && name != "target" && name != "fov" && name != "cast" && name != "play" &&
            !(isPlan && (name == "fog" || name == "motes")))
            Put(out.Name(name), member);
    }
    out.EndObject();
    return Json::Parse(out.Result());
}

/// Half of what the plan shows, along the ground.
float Reach(const Json& play) { return std::max(play["camera"][2].Float(), play["camera"][3].Float()) / 2 + 7.5f; }
// The height at which half the field of view covers Reach. A play camera of 30 by 20 gives 30 / 2
// + 7.5 = 22.5, and 22.5 / tan(6°) is about 214. The 0.01 keeps the line of sight from being
// exactly vertical, where the picture would have no defined top.
Camera Above(const Json& play) { return {{0, Reach(play) / std::tan(PlanFov / 2 * Pi / 180), 0.01f}, {0, 0, 0}, PlanFov}; }
// View 0 looks from the usual side, 1 and 2 are turned by 32 degrees either way around the target
// and lowered to 0.7 of the height. All three stand 1.35 times as far away. An eye 10 above and 20
// in front of the target gives, for view 1, an offset of about (14.3, 9.5, 22.9).
Camera Around(const Json& place, int view) {
    const auto vec = [](const Json& at) { return Vec3{at[0].Float(), at[1].Float(), at[2].Float()}; };
    const Vec3 eye = vec(place["eye"]), target = vec(place["target"]);
    const float turn = (view == 0 ? 0.0f : view == 1 ? 32.0f : -32.0f) * Pi / 180, s = std::sin(turn), c = std::cos(turn);
    const Vec3 out = eye - target;
    return {target + Vec3{out.x * c + out.z * s, out.y * (view ? 0.7f : 1.0f), out.z * c - out.x * s} * 1.35f, target,
            place["fov"].Float()};
}

// The first place that plays the scene, or null. The pointer leads into the table, so it is valid
// only as long as that is.
const Json* PlaceOf(const Json& places, std::string_view scene) {
    for (const Json& place : places)
        if (place["play"]["scene"].Text() == scene) return &place;
    return nullptr;
}

// Takes four pictures for each row of the squares' table, a plan and three views. Both targets are
// made once, used for all rows and released at the end.
void Take(Renderer& draw, const std::string& source, const std::string& output) {
    const auto places = LoadJson(source + "/look/places.json"), things = LoadJson(source + "/look/figures.json"),
               houses = LoadJson(source + "/data/GuildBalanceData.json");
    const ModelMaker models(source);
    const Target plan = draw.CreateTarget(PlanSide, PlanSide), view = draw.CreateTarget(Width, Height);
    const auto take = [&](const std::string& name, const Json& place, const Camera& camera, bool isPlan) {
        // Has to outlive the call of Photographed, which may build the shot from it twice.
        const Ptr<const Json> seen = Seen(place, camera, isPlan);
        const int width = isPlan ? PlanSide : Width, height = isPlan ? PlanSide : Height;
        const Pixels taken = Photographed(draw, [&](Renderer& on) {
            return PlaceShot(on, models, *seen, *things).Take(isPlan ? plan : view, float(width) / float(height));
        });
        MediaFile file(output + "/" + name + ".jpg", "mjpeg");
        const int frame = file.AddPictures("mjpeg", Quality, width, height, 1);
        file.Begin();
        file.Write(frame, taken);
        file.End();
    };
    // A square whose scene no place plays stops everything, with the scene's name in the message.
    for (const Json& row : (*houses)["guildSquareDatas"]) {
        const Json* place = PlaceOf(*places, row["sceneName"].Text());
        if (!place) throw std::runtime_error("look/places.json: no place plays " + std::string(row["sceneName"].Text()));
        const std::string type = std::to_string(row["type"].Int());
        // Type 2 gives plan-2 and view-200 to view-202. WriteTables computes the same names as
        // type * 100 + i, so both have to change together.
        take("plan-" + type, *place, Above((*place)["play"]), true);
        for (int i = 0; i < 3; ++i) take("view-" + type + "0" + std::to_string(i), *place, Around(*place, i), false);
    }
    draw.Release(plan);
    draw.Release(view);
}

void WriteTables(const Json& rows, const Json& places, const std::string& output) {
    // Writes one table: an object with a single list, which fill extends for each row. It gets the
    // row's type and the play part of its place.
    const auto write = [&](const char* table, const char* list, const auto& fill) {
        JsonWriter out("\n");
        out.BeginObject().Name(list).BeginList();
        for (const Json& row : rows) fill(out, row["type"].Int(), (*PlaceOf(places, row["sceneName"].Text()))["play"]);
        out.EndList().EndObject();
        WriteFile(output + "/" + table + ".json", out.Result());
    };
    write("GuildSquareConfigTable", "configs", [](JsonWriter& out, int type, const Json& play) {
        // The plan's full width. It has to come from the same Reach as the plan's camera, or the
        // marks would miss their places in the picture.
        const double reach = Reach(play) * 2;
        out.BeginObject().Name("guildSquareType").Int(type).Name("previewTextureCnt").Int(3).Name("placeConfigs").BeginList();
        for (const Json& place : play["places"]) {
            out.BeginObject().Name("id").Int(place[0].Int()).Name("size").Int(place[1].Int()).Name("uiPos").BeginList();
            // From the ground to shares of the picture, with the yard's middle at 0.5. If the plan
            // is 45 wide, a place at 9 comes to 0.5 + 9 / 45 = 0.7.
            out.Double(0.5 + place[2].Double() / reach).Double(0.5 + place[3].Double() / reach).EndList().EndObject();
        }
        out.EndList().EndObject();
    });
    write("GuildSquareNoticeConfigTable", "configs", [](JsonWriter& out, int type, const Json& play) {
        out.BeginObject().Name("square").Int(type).Name("location").BeginList();
        // The notice is stored as two coordinates on the ground; the height between them is 0.
        out.Double(play["notice"][0].Double()).Double(0).Double(play["notice"][1].Double()).EndList();
        out.Name("colliderRadius").Double(2.4).Name("speechHeight").Double(2.6).EndObject();
    });
    const auto textures = [&](const char* table, const char* file, int pictures) {
        write(table, "datas", [&](JsonWriter& out, int type, const Json&) {
            for (int i = 0; i < pictures; ++i) {
                // With several pictures each needs its own number, with one the type is enough.
                const int number = pictures > 1 ? type * 100 + i : type;
                out.BeginObject().Name("type").Int(number).Name("texturePath");
                // The number and the file can differ. For type 2 the layout is 2 with plan-2, the
                // thumbnail is 2 with view-200, and the previews are 200 to 202 with files of the
                // same numbers.
                out.Text("square/" + std::string(file) + std::to_string(pictures > 1 || file[0] == 'p' ? number : type * 100) + ".jpg")
                    .EndObject();
            }
        });
    };
    textures("GuildSquareLayoutTextureTable", "plan-", 1);
    textures("GuildSquareThumbnailTextureTable", "view-", 1);
    textures("GuildSquarePreviewTextureTable", "view-", 3);
}

// Only writes text, so it needs no turn in the studio.
const Maker tables("squaretable", {"look/places.json", "data/GuildBalanceData.json"},
                   [](const std::string& source, const std::string& output) {
                       const auto places = LoadJson(source + "/look/places.json"),
                                  houses = LoadJson(source + "/data/GuildBalanceData.json");
                       WriteTables((*houses)["guildSquareDatas"], *places, output);
                   });

// InStudio returns only when the work is done, so the lambda may refer to the folders' names.
const Maker squares("square",
                    {"look/places.json", "look/figures.json", "look/poses.json", "data/models.json", "data/GuildBalanceData.json",
                     "actiondata"},
                    [](const std::string& source, const std::string& output) {
                        std::filesystem::create_directories(output);
                        InStudio([&](Renderer& draw) { Take(draw, source, output); });
                    });

}  // namespace
}  // namespace content
