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
#include "tools/content/made/PartPainter.h"
#include "tools/content/made/ReadDeclaration.h"

using namespace engine;

namespace content {
namespace {

namespace fs = std::filesystem;

std::vector<std::string> PicturesIn(const std::string& content, const std::string& folder, const char* without) {
    std::vector<std::string> pictures;
    for (const auto& entry : fs::directory_iterator(content + "/" + folder)) {
        const std::string name = entry.path().filename().string();
        if (name.find(without) == std::string::npos) pictures.push_back(folder + "/" + name);
    }
    std::sort(pictures.begin(), pictures.end());
    std::vector<std::string> mixed;  // neighbours by name look alike
    for (size_t i = 0; i < pictures.size(); ++i) mixed.push_back(pictures[i * 37 % pictures.size()]);
    return mixed;
}

void LoadPicturesFrom(const std::string& content, Renderer& renderer) {
    AssetLoader<TextureAsset>::load = [content, &renderer, known = std::map<std::string, Ptr<TextureAsset>>()](const String& path) mutable {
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

/// Layouts without a game behind them: each declaration of a file, with its own values and any pictures.
int PhotographScreens(Arguments arguments) {
    if (arguments.size() < 2) throw std::runtime_error("expected a file of declarations and a folder for the pictures");
    const std::string built = arguments.size() > 2 ? arguments[2] : "build/content";
    String error;
    const Ptr<const Json> file = Json::Load(arguments[0], &error);
    if (!file) throw std::runtime_error(error);
    fs::create_directories(arguments[1]);

    Renderer& renderer = Window::Open({.visible = false}).Draw();
    LoadPicturesFrom(built, renderer);
    const Brush brush(Theme::Load(built + "/look/theme.json"));
    PartPainter::Samples samples{PicturesIn(built, "picture/item", "---"), PicturesIn(built, "picture/portrait", "_")};
    for (const Json& entry : (*file)["cases"]) {
        if (entry["w"].Int() != 1280) continue;
        Application app(renderer);
        const Ptr<Atlas> look = Atlas::Load(built + "/look", "look");
        if (!look) throw std::runtime_error("no content in " + built + ": run `content make` first");
        look->Upload(app.Pages());
        UISprite::defaultAtlas = look;

        const Declaration declaration = ReadDeclaration(entry["declaration"]);
        PlanOptions options;
        options.measure = [&](std::string_view text, int size, Face face) { return brush.Width(text, size, face); };
        const PlannedScreen screen = PlanScreen(declaration, options);
        std::deque<Node> roots;
        Node& root = roots.emplace_back("Screen", Area{0, 0, 1280, 720}, game::LayerUi);
        root.With("UIRoot");
        root.With("UICamera").Set("mask", 1 << game::LayerUi);
        brush.Backdrop(root);
        PartPainter(brush, root, &samples).Paint(screen.parts);

        app.GetWorld().AddScene("Screen");
        Template::Read(Json::Parse(SceneJson(roots)), String(entry["name"].Text()))->InstantiateScene(app.GetWorld());
        for (int i = 0; i < 3; ++i) app.Frame(0.05f);
        const std::string picture = arguments[1] + "/" + std::string(entry["name"].Text()) + ".png";
        if (!WritePng(renderer.Capture({}), picture)) throw std::runtime_error(picture + ": can't be written");
        UISprite::defaultAtlas = nullptr;
    }
    return 0;
}

const Command photograph("photograph-screens", "FILE FOLDER [CONTENT]", "pictures of layouts, from declarations written down",
                         PhotographScreens);

}  // namespace
}  // namespace content
