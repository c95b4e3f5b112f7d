// What plays look like: the playbills of the collection, and sheets for whoever stages them.

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "engine/app/Application.h"
#include "engine/device/Window.h"
#include "engine/gl/GlRenderer.h"
#include "engine/json/Json.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "tools/content/Command.h"
#include "tools/content/WriteFile.h"
#include "tools/content/media/MediaFile.h"
#include "tools/content/play/Plays.h"
#include "tools/content/scenery/CopyJson.h"
#include "tools/content/scenery/PlaceShot.h"
#include "tools/content/scenery/PlaceTable.h"
#include "tools/content/scenery/Studio.h"

using namespace engine;

namespace content {
namespace {

/// Takes the pictures that a play's camera sees.
class PlayPhotographer {
public:
    PlayPhotographer(Renderer& draw, const std::string& source, int width, int height)
        : draw(draw),
          models(source),
          places(LoadPlaces(source)),
          things(Json::Load(source + "/look/figures.json")),
          target(draw.CreateTarget(width, height)),
          aspect(float(width) / float(height)) {}
    // The target was made by `draw`, so the renderer has to outlive this object. A copy would
    // release the same target twice, hence no copying.
    ~PlayPhotographer() { draw.Release(target); }
    PlayPhotographer(const PlayPhotographer&) = delete;

    Pixels Take(const std::string& placeName, const PlayPicture& picture) {
        // The place is copied through JSON into a value that can be changed. The table itself is
        // shared by all pictures and has to stay as it was loaded.
        JsonWriter whole;
        CopyJson(whole, (*places)[placeName]);
        Value place = Value::Read(std::string(whole.Result()), placeName);
        const auto set = [&place](const char* name, const std::string& json) {
            Value value = Value::Read(json, name);
            value.name = name;
            place.Set(value);
        };
        const auto point = [](Vec3 p) { return "[" + std::to_string(p.x) + "," + std::to_string(p.y) + "," + std::to_string(p.z) + "]"; };
        set("eye", point(picture.shot.eye));
        set("target", point(picture.shot.target));
        set("fov", std::to_string(PlayShot::FieldOfView));
        JsonWriter cast;
        cast.BeginList();
        // Each figure becomes a list whose order carries the meaning: model, x, z, turn, state, a
        // number that depends on the state, and an object with the height. Figures that aren't
        // there are left out.
        for (const PlayFigure& who : picture.cast) {
            if (!who.isThere) continue;
            cast.BeginList().Text(who.model).Float(who.at.x).Float(who.at.z).Float(who.turn).Text(who.state);
            cast.Float(who.state == "stay1" ? 0.4f : 0.69f).BeginObject().Name("y").Float(who.at.y).EndObject().EndList();
        }
        set("cast", cast.EndList().Result());
        // Held in a variable because the shot works on a reference to it until the picture is
        // taken.
        const Ptr<const Json> changed = Json::Parse(place.ToJson());
        return Photographed(draw, [&](Renderer& on) { return PlaceShot(on, models, *changed, *things).Take(target, aspect); });
    }

private:
    Renderer& draw;
    const ModelMaker models;
    const Ptr<const Json> places;
    const Ptr<const Json> things;
    const Target target;
    const float aspect;
};

/// Where each play stands in the collection, and what opens it.
std::string Collection(const std::map<std::string, Play>& plays) {
    // Plays come in the order of their names, and each chapter counts from 1: the first play of
    // chapter 3 gets 1 even if other chapters came before.
    std::map<int, int> orders;  // by chapter
    JsonWriter table("\n");
    table.BeginObject().Name("datas").BeginList();
    for (const auto& [name, play] : plays) {
        // Point 304 belongs to chapter 3. Point 0 means that no point opens the play: it lands in
        // chapter 0 and is marked "Always".
        const int chapter = play.point / 100;
        table.BeginObject().Name("stateType").Text("Stable").Name("unlockType").Text(play.point ? "PointClear" : "Always");
        table.Name("cutsceneName").Text(name).Name("levelName").Text("Cutscene").Name("pointUid").Int(play.point);
        // The title is the key of the play's first words, so a play needs at least one line.
        table.Name("chapter").Int(chapter).Name("order").Int(++orders[chapter]).Name("title").Text(play.words.front().key);
        table.Name("bannerTexturePath").Text("play/" + name + ".jpg").EndObject();
    }
    return table.EndList().EndObject().Take();
}

/// The maker of templates tells what is wrong with them.
std::map<std::string, Play> PlaysOf(const std::string& source) {
    // Faults are dropped here, and the plays that could be read are used; the checker "plays"
    // returns the same faults.
    std::vector<std::string> faults;
    return ReadPlays(source, faults);
}

const std::vector<std::string> inputs{
    "play", "look/places.json", "look/figures.json", "look/poses.json", "data/models.json", "data/adventure-ids.json"};
const Maker table("playtable", inputs, [](const std::string& source, const std::string& output) {
    WriteFile(output + "/CutsceneCollectionDataTable.json", Collection(PlaysOf(source)));
});
const Maker maker("play", inputs, [](const std::string& source, const std::string& output) {
    const std::map<std::string, Play> plays = PlaysOf(source);
    std::filesystem::create_directories(output);
    constexpr int Width = 640, Height = 360, Quality = 3;
    InStudio([&](Renderer& draw) {
        PlayPhotographer photographer(draw, source, Width, Height);
        for (const auto& [name, play] : plays) {
            // Without pictures there is no middle one, and the index below would point past the
            // end.
            if (play.pictures.empty()) continue;
            MediaFile file(output + "/" + name + ".jpg", "mjpeg");
            // A single picture in a motion JPEG stream makes the file an ordinary JPEG, under the
            // name that Collection gives as the banner.
            const int frame = file.AddPictures("mjpeg", Quality, Width, Height, 1);
            file.Begin();
            // The middle of the play stands for the whole: of 7 pictures the one with index 3, of
            // 4 the one with index 2.
            file.Write(frame, photographer.Take(play.place, play.pictures[play.pictures.size() / 2]));
            file.End();
        }
    });
});

const Checker check("plays", [](const std::string& source) {
    std::vector<std::string> faults;
    ReadPlays(source, faults);
    return faults;
});

/// A picture for each line, with the words below.
int Storyboard(Arguments arguments) {
    if (arguments.size() < 2) throw std::runtime_error("expected the folder of sources and one for the sheets");
    std::vector<std::string> faults;
    const std::map<std::string, Play> plays = ReadPlays(arguments[0], faults);
    // Faults are printed but don't stop the work, so a play that is still being written can be
    // looked at.
    for (const std::string& fault : faults) std::fprintf(stderr, "%s\n", fault.c_str());
    std::filesystem::create_directories(arguments[1]);
    Renderer& draw = Window::Open({.visible = false}).Draw();
    constexpr int Width = 560, Height = 315, Words = 66, Columns = 3;
    for (const auto& [name, play] : plays) {
        // Names after the two folders choose the plays; without any, all are drawn. A name that
        // fits no play is passed over in silence.
        if (arguments.size() > 2 && std::ranges::find(arguments.subspan(2), name) == arguments.end()) continue;
        std::vector<Texture> textures;
        {
            // Lives just for this block, so its target is released before the sheet is laid out.
            // The textures stay.
            PlayPhotographer photographer(draw, arguments[0], Width, Height);
            for (const PlayPicture& picture : play.pictures) textures.push_back(draw.CreateTexture(photographer.Take(play.place, picture)));
        }
        // 7 pictures give 3 rows and a sheet of 1680 by 3 * (315 + 66) = 1143 pixels.
        const int rows = (int(textures.size()) + Columns - 1) / Columns, wide = Columns * Width, high = rows * (Height + Words);
        ResizeGlWindow(draw, wide, high);
        Application app(draw);
        World& world = app.GetWorld();
        world.AddScene("Sheet");
        // The camera's mask 256 is 1 << 8, layer 8 alone. Whatever is put under this root has to
        // be set to that layer, or it won't be seen.
        GameObject& root = *Template::Read(Json::Parse(R"({"name": "Sheet", "layer": 8, "components": [{"type": "UIRoot"},
            {"type": "UICamera", "mask": 256}, {"type": "UIPanel"}]})"),
                                           "sheet")
                                ->InstantiateScene(world)
                                .front();
        const float unit = 720.0f / float(high);  // the window is 720 units high
        for (size_t i = 0; i < textures.size(); ++i) {
            // From pixels to units around the middle of the window, with y upwards. In a sheet
            // 1680 wide the first column begins at -840 pixels, the second at -280.
            const float left = (float(int(i) % Columns * Width) - float(wide) / 2) * unit;
            const float top = (float(high) / 2 - float(int(i) / Columns * (Height + Words))) * unit;
            GameObject& shown = world.Create("Picture", &root);
            shown.SetLayer(8);
            shown.SetLocalPosition({left + Width * unit / 2, top - Height * unit / 2, 0});
            UITexture& picture = shown.Add<UITexture>();
            picture.SetSize(int(Width * unit), int(Height * unit));
            picture.SetTexture(textures[i]);
            GameObject& below = world.Create("Words", &root);
            below.SetLayer(8);
            // Positions are centres: the words lie Height + Words / 2 = 348 pixels below the top
            // of their cell, in the strip under the picture.
            below.SetLocalPosition({left + Width * unit / 2, top - (Height + Words / 2) * unit, 0});
            UILabel& label = below.Add<UILabel>();
            // Narrower than its cell by 24 pixels, so that the words of neighbouring pictures
            // don't touch.
            label.SetSize(int((Width - 24) * unit), int((Words - 8) * unit));
            label.SetFontSize(22 * unit);
            label.SetPlainText(play.pictures[i].speaker + ": " + play.pictures[i].english);
        }
        for (int i = 0; i < 3; ++i) app.Frame(0.05f);
        const std::string file = arguments[1] + "/" + name + ".png";
        if (!WritePng(draw.Capture({}), file)) throw std::runtime_error(file + ": can't be written");
        // Released after the capture, since the widgets draw from these textures until then.
        for (const Texture texture : textures) draw.Release(texture);
        std::printf("%s\n", file.c_str());
    }
    return 0;
}

const Command storyboard("storyboard", "SOURCE FOLDER [PLAY...]", "lays a picture for each line of a play on one sheet", Storyboard);

}  // namespace
}  // namespace content
