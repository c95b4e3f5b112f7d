/*
 * Draws UI templates in a hidden window and saves them as PNG files. Studio keeps the loaded
 * textures and templates and answers the engine's static loaders; its Take sets up a new
 * Application, fills one template with samples, runs a few frames and captures the window.
 * PhotographScreens calls Take for each path, in four kinds of sample data and three widths, and
 * PutSmall lays the results at half size on a sheet. The Studio has to exist before anything is
 * loaded and to outlive all loading.
 */
#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <stdexcept>

#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/device/Window.h"
#include "engine/gl/GlRenderer.h"
#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "engine/text/FontSet.h"
#include "engine/ui/UISprite.h"
#include "tools/content/Command.h"
#include "tools/content/photo/ScreenSamples.h"

using namespace engine;

namespace content {
namespace {

namespace fs = std::filesystem;

constexpr int Height = 720;

/// Screens as `content make` has built them, without a game behind them.
class Studio {
public:
    explicit Studio(const std::string& content)
        : content(content), renderer(Window::Open({.visible = false}).Draw()), names(Json::Load(content + "/picture/names.json")) {
        if (!names) throw std::runtime_error("no content in " + content + ": run `content make` first");
        // The loaders are static and hold `this`, so the Studio must stay where it is for as long
        // as anything may load.
        AssetLoader<TextureAsset>::load = [this](const String& path) { return Picture(path); };
        AssetLoader<const Template>::load = [this](const String& path) { return Find(path); };
    }

    Pixels Take(const std::string& path, int width, ScreenSamples& samples) {
        const Rect used = UsedPartOf({float(width), float(Height)});  // narrow windows show everything, smaller
        // The window takes only the used share of width and height, so the captured picture can be
        // smaller than asked.
        ResizeGlWindow(renderer, int(used.width * float(width)), int(used.height * float(Height)));
        Application app(renderer);
        const Ptr<Atlas> look = Atlas::Load(content + "/look", "look");
        if (!look) throw std::runtime_error("no content in " + content + ": run `content make` first");
        look->Upload(app.Pages());
        look->SetMore([this](std::string_view sprite) { return PictureOfThing(sprite); }, {84, 84});
        *UISprite::defaultAtlas = look;

        World& world = app.GetWorld();
        world.AddScene("Screen");
        // Mask 256 is 1 << 8, the bit of the layer 8 that the scene names.
        const Ptr<const Json> ground =
            Json::Parse(R"({"name": "Screen", "layer": 8, "components": [{"type": "UIRoot"}, {"type": "UICamera", "mask": 256}],
            "children": [{"name": "Backdrop", "position": [0, 440, 0], "components": [
                {"type": "UITexture", "picture": "look/backdrop.png", "covers": true, "width": 1600, "height": 1600, "depth": -100}]}]})");
        GameObject& root = *Template::Read(ground, "ground")->InstantiateScene(world).front();
        // The template is built and filled below an inactive shelf and moves to the root only
        // afterwards, so that it is first shown with its data in place.
        GameObject& shelf = world.Create("Shelf", &root);
        shelf.SetActive(false);
        GameObject& shown = Find(path)->Instantiate(world, &shelf);
        game::VantorHelper::SetLayer(shown, game::LayerUi);
        samples.Fill(shown);
        game::VantorHelper::SetLayer(shown, game::LayerUi);  // the entries too
        shown.SetParent(&root, true);
        shown.SetActive(true);
        // Whatever needs more than one frame to settle gets three before the picture is taken.
        for (int i = 0; i < 3; ++i) app.Frame(0.05f);
        Pixels picture = renderer.Capture({});
        *UISprite::defaultAtlas = nullptr;
        // The picture is already taken, so the static default can let go of this call's atlas; the
        // next call sets its own.
        return picture;
    }

    /// The paths of all templates that a name means: a path, or the name of a file below ui/.
    std::vector<std::string> PathsOf(const std::string& name) const {
        std::vector<std::string> paths;
        for (const auto& file : fs::recursive_directory_iterator(content + "/template/ui")) {
            if (!file.is_regular_file()) continue;
            // Makes "ui/popup/Shop" of the file ui/popup/Shop.json below the template folder, the
            // form that Studio::Find expects.
            const std::string path = fs::relative(file.path(), content + "/template").replace_extension().generic_string();
            const bool isScreen = path.starts_with("ui/prefab/") || path.starts_with("ui/popup/");
            // An empty name takes all of prefab and popup. Any other name is compared with the
            // whole path and the bare file name in every folder below ui/, so it can match several
            // templates.
            if (name.empty() ? isScreen : path == name || file.path().stem() == name) paths.push_back(path);
        }
        if (paths.empty()) throw std::runtime_error("no template is called " + name);
        // A directory is walked in no fixed order; sorting makes the runs alike.
        std::sort(paths.begin(), paths.end());
        return paths;
    }

private:
    Pixels ReadPicture(const std::string& path) const {
        std::ifstream file(content + "/" + path, std::ios::binary);
        // A file that can't be opened gives no bytes rather than an error here. Picture then goes
        // by the width of the decoded result.
        const std::string bytes{std::istreambuf_iterator<char>(file), {}};
        return DecodePicture(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
    }
    /// Sprites that the atlas lacks, as the game has them.
    Pixels PictureOfThing(std::string_view sprite) const {
        // Sprites that share a picture are listed in `names`; one that isn't listed is its own
        // file name.
        const std::string file((*names)[sprite].Text(sprite));
        return file.find('/') == file.npos ? ReadPicture("picture/item/" + file + ".png") : Pixels();
    }

    Ptr<TextureAsset> Picture(const String& path) {
        // The reference is the slot in the map, so filling `texture` below also fills the cache. A
        // missing picture leaves the slot empty and is tried again next time.
        Ptr<TextureAsset>& texture = pictures[path];
        if (texture) return texture;
        const Pixels pixels = ReadPicture(std::string(path.View()));
        if (!pixels.width) return nullptr;
        texture = std::make_shared<TextureAsset>();
        texture->texture = renderer.CreateTexture(pixels);
        texture->size = {float(pixels.width), float(pixels.height)};
        return texture;
    }

    Ptr<const Template> Find(const String& path) {
        // Reading a template can call Find for nested ones and so add to the map while `made` is
        // held. That works because std::map keeps references valid when it grows.
        Ptr<const Template>& made = templates[path];
        if (made) return made;
        const Ptr<const Json> json = Json::Load(content + "/template/" + path + ".json");
        return json ? made = Template::Read(json, path, [this](const String& nested) { return Find(nested); }) : nullptr;
    }

    std::string content;
    Renderer& renderer;
    Ptr<const Json> names;  // of pictures that several sprites share
    std::map<String, Ptr<TextureAsset>> pictures;
    std::map<String, Ptr<const Template>> templates;
};

/// Half as large, each pixel the mean of four.
void PutSmall(const Pixels& picture, Pixels& sheet, int left, int top) {
    // The 2 added before dividing by 4 rounds to the nearest: 10, 10, 11 and 11 give 44 / 4 = 11.
    // An odd last row or column is left out.
    for (int y = 0; y < picture.height / 2; ++y)
        for (int x = 0; x < picture.width / 2; ++x)
            for (int c = 0; c < 4; ++c)
                sheet.At(left + x, top + y)[c] = uint8_t((picture.At(2 * x, 2 * y)[c] + picture.At(2 * x + 1, 2 * y)[c] +
                                                          picture.At(2 * x, 2 * y + 1)[c] + picture.At(2 * x + 1, 2 * y + 1)[c] + 2) /
                                                         4);
}

int PhotographScreens(Arguments arguments) {
    const bool isPlain = !arguments.empty() && arguments[0] == "--plain";
    // Dropped here, so that the folder is the first argument in both forms.
    if (isPlain) arguments = arguments.subspan(1);
    if (arguments.empty()) throw std::runtime_error("expected a folder for the pictures");
    const std::string content = "build/content", output = arguments[0];
    fs::create_directories(output);
    Studio studio(content);

    struct Row {
        const char *language, *fonts;
        bool hasLongWords;
        SampleAmount amount;
    };
    constexpr Row Rows[] = {{"en", "en", false, SampleAmount::Some},
                            {"kr", "ko", false, SampleAmount::Some},
                            {"en", "en", false, SampleAmount::None},
                            {"en", "en", true, SampleAmount::TooMuch}};
    constexpr int Widths[] = {1280, 960, 1600}, Gap = 12;
    std::vector<ScreenSamples> samples;
    // Made in the order of Rows, because samples[r] is used together with Rows[r] below.
    for (const Row& row : Rows) samples.emplace_back(content, row.language, row.hasLongWords, row.amount);

    std::vector<std::string> names(arguments.begin() + 1, arguments.end());
    // One empty name makes PathsOf return all screens.
    if (names.empty()) names.emplace_back();
    for (const std::string& name : names)
        for (const std::string& path : studio.PathsOf(name)) {
            const std::string file = output + "/" + fs::path(path).filename().string() + ".png";
            // Three half widths with four gaps are 1920 + 48 = 1968; four rows of 372 and a last
            // gap are 1500.
            Pixels sheet((1280 + 960 + 1600) / 2 + 4 * Gap, int(std::size(Rows)) * (Height / 2 + Gap) + Gap);
            if (isPlain) {
                sheet = studio.Take(path, Widths[0], samples[0]);
            } else {
                // Touches only each fourth byte, the alpha, so that the gaps between the pictures
                // are opaque.
                for (size_t i = 3; i < sheet.data.size(); i += 4) sheet.data[i] = 255;
                int top = Gap;
                for (size_t r = 0; r < std::size(Rows); ++r, top += Height / 2 + Gap) {
                    // The font set is shared by the whole program, so it must be switched before
                    // Take lays out this row's texts.
                    FontSet::Instance().SetLanguage(Rows[r].fonts);
                    int left = Gap;
                    for (const int width : Widths) {
                        PutSmall(studio.Take(path, width, samples[r]), sheet, left, top);
                        // The columns start at 12, 664 and 1156; the last step ends at 1968, the
                        // width of the sheet.
                        left += width / 2 + Gap;
                    }
                }
            }
            if (!WritePng(sheet, file)) throw std::runtime_error(file + ": can't be written");
        }
    return 0;
}

const Command photograph("photograph-screens", "[--plain] FOLDER [NAME...]",
                         "a sheet for each screen: 1280, 960 and 1600 wide; in Korean, with no data, with too much. --plain: one picture",
                         PhotographScreens);

}  // namespace
}  // namespace content
