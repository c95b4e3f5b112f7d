/*
 * Renders screens in an invisible window and writes one PNG each into a folder. With a single
 * argument it photographs the classes that ScreenMaker makes templates for; with a second it plans
 * and paints the declarations of that JSON file. Both ways end in Take, which builds a node tree,
 * turns it into a template, lets a short-lived Application draw it and captures the result.
 * Texture loading, template loading and the default atlas are process-wide settings, so each must
 * be in place before the frames that use it are drawn.
 */
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <stdexcept>

#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/device/Window.h"
#include "engine/object/Template.h"
#include "engine/ui/UISprite.h"
#include "tools/content/Command.h"
#include "tools/content/made/ReadDeclaration.h"
#include "tools/content/made/ScreenMaker.h"

using namespace engine;

namespace content {
namespace {

namespace fs = std::filesystem;

// The paths returned are relative to `content`, the form in which the texture loader expects them.
// Names that contain `without` are left out.
std::vector<std::string> PicturesIn(const std::string& content, const std::string& folder, const char* without) {
    std::vector<std::string> pictures;
    for (const auto& entry : fs::directory_iterator(content + "/" + folder)) {
        const std::string name = entry.path().filename().string();
        if (name.find(without) == std::string::npos) pictures.push_back(folder + "/" + name);
    }
    // Directory iteration has no defined order; sorting makes each run hand out the same pictures.
    std::sort(pictures.begin(), pictures.end());
    std::vector<std::string> mixed;  // neighbours by name look alike
    // Stepping by 37 spreads the neighbours: ten pictures come out as 0, 7, 4, 1, 8 and so on. As
    // 37 is prime, each picture appears exactly once unless the count is a multiple of 37.
    for (size_t i = 0; i < pictures.size(); ++i) mixed.push_back(pictures[i * 37 % pictures.size()]);
    return mixed;
}

// The loader keeps its cache inside the closure, hence `mutable`. It holds the renderer by
// reference, so the renderer must outlive each load.
void LoadPicturesFrom(const std::string& content, Renderer& renderer) {
    AssetLoader<TextureAsset>::load = [content, &renderer, known = std::map<std::string, Ptr<TextureAsset>>()](const String& path) mutable {
        // The lookup inserts an empty pointer for a new path and the reference fills it further
        // down. If loading throws, the entry stays empty and the next request tries again.
        Ptr<TextureAsset>& texture = known[path];
        if (texture) return texture;
        std::ifstream file(content + "/" + path, std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(file), {}};
        const Pixels pixels = DecodePicture(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
        if (!pixels.width) throw std::runtime_error("no picture " + path);
        texture = std::make_shared<TextureAsset>();
        texture->texture = renderer.CreateTexture(pixels);
        texture->size = {float(pixels.width), float(pixels.height)};
        return texture;
    };
}

/// Layouts without a game behind them.
class Studio {
public:
    Studio(const std::string& content, const std::string& output)
        : content(content),
          output(output),
          renderer(Window::Open({.visible = false}).Draw()),
          brush(Theme::Load(content + "/look/theme.json")),
          samples{PicturesIn(content, "picture/item", "#"), PicturesIn(content, "picture/portrait", "_")} {
        fs::create_directories(output);
        LoadPicturesFrom(content, renderer);
    }

    /// `paint` puts the screen into a root that has a camera for both of the interface's layers.
    void Take(const std::string& name, const Func<void(Node& root)>& paint) {
        // A new application for each picture keeps objects of one screen out of the next. The
        // atlas is therefore uploaded again to this application's pages.
        Application app(renderer);
        const Ptr<Atlas> look = Atlas::Load(content + "/look", "look");
        if (!look) throw std::runtime_error("no content in " + content + ": run `content make` first");
        look->Upload(app.Pages());
        UISprite::defaultAtlas = look;
        std::deque<Node> roots;
        Node& root = roots.emplace_back("Screen", Area{0, 0, 1280, 720}, game::LayerUi);
        root.With("UIRoot");
        root.With("UICamera").Set("mask", 1 << game::LayerUi | 1 << game::LayerPopup);
        brush.Backdrop(root);
        paint(root);
        app.GetWorld().AddScene("Screen");
        // The nodes go through JSON and back, so the picture shows what the written template
        // yields, not the nodes in memory.
        Template::Read(Json::Parse(SceneJson(roots)), name, [](const String& path) {
            return LoadAsset<const Template>(path);
        })->InstantiateScene(app.GetWorld());
        // The capture shows the state after three steps of 0.05, that is 0.15 seconds.
        for (int i = 0; i < 3; ++i) app.Frame(0.05f);
        if (!WritePng(renderer.Capture({}), output + "/" + name + ".png")) throw std::runtime_error(output + ": can't be written to");
        UISprite::defaultAtlas = nullptr;
    }

    /// Each declaration of a file, with its own values.
    void TakeDeclarations(const Json& cases) {
        for (const Json& entry : cases) {
            // Take's root is fixed at 1280 by 720, so cases planned for other widths are passed
            // over.
            if (entry["w"].Int() != 1280) continue;
            const Declaration declaration = ReadDeclaration(entry["declaration"]);
            PlanOptions options;
            // Planning measures with the brush that later paints, so the planned widths match the
            // painted text.
            options.measure = [&](std::string_view text, int size, Face face) { return brush.Width(text, size, face); };
            const PlannedScreen screen = PlanScreen(declaration, options);
            Take(std::string(entry["name"].Text()), [&](Node& root) { PartPainter(brush, root, &samples).Paint(screen.parts); });
        }
    }

    /// Each class that nobody has drawn a screen for.
    void TakeClasses() {
        MadeTemplates made;
        ScreenMaker(brush, made, &samples).MakeAll();
        // The loader refers to the local map, so templates must be loaded through it only while
        // this call runs. An unknown path gives null.
        AssetLoader<const Template>::load = [&made](const String& path) -> Ptr<const Template> {
            const auto found = made.find(path);
            return found == made.end() ? nullptr : Template::Read(Json::Parse(found->second), path);
        };
        for (const auto& [path, json] : made) {
            if (path.starts_with("ui/entry/")) continue;
            Take(fs::path(path).filename().string(), [&](Node& root) { root.AddTemplate("Shown", root.area, path); });
        }
    }

private:
    std::string content, output;
    Renderer& renderer;
    Brush brush;
    PartPainter::Samples samples;
};

int PhotographScreens(Arguments arguments) {
    if (arguments.empty()) throw std::runtime_error("expected a folder for the pictures");
    Studio studio("build/content", arguments[0]);
    if (arguments.size() < 2) {
        studio.TakeClasses();
        return 0;
    }
    String error;
    const Ptr<const Json> file = Json::Load(arguments[1], &error);
    if (!file) throw std::runtime_error(error);
    studio.TakeDeclarations((*file)["cases"]);
    return 0;
}

const Command photograph("photograph-screens", "FOLDER [FILE]", "pictures of all made screens, or of declarations written down",
                         PhotographScreens);

}  // namespace
}  // namespace content
