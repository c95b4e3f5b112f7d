#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <regex>

#include "engine/app/Application.h"
#include "engine/device/Window.h"
#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UISprite.h"
#include "tests/Pictures.h"
#include "tools/content/draw/MakeAtlases.h"
#include "tools/content/layout/Builder.h"

using namespace engine;

namespace {

/// Frames enough for the chosen field to take the focus.
Pixels PhotographGallery(const std::string& look) {
    Renderer& renderer = Window::Open({.visible = false}).Draw();
    Application app(renderer);
    const Ptr<Atlas> atlas = Atlas::Load(look, "look");
    atlas->Upload(app.Pages());
    *UISprite::defaultAtlas = atlas;
    app.GetWorld().AddScene("Gallery");
    // There are no tables of texts here, so each is shown as its key: the words of all languages.
    const std::string scene = std::regex_replace(content::CompileLayouts("content").templates.at("scene/Gallery"),
                                                 std::regex(R"re(("key": "[^"|]*)\|[^"]*)re"), "$1");
    Template::Read(Json::Parse(scene), "Gallery")->InstantiateScene(app.GetWorld());
    for (int i = 0; i < 4; ++i) app.Frame(0.02f);
    Pixels photo = renderer.Capture({});
    *UISprite::defaultAtlas = nullptr;
    atlas->Release(renderer);
    return photo;
}

}  // namespace

/// gallery.png is what the widgets shall look like. Photographs of things and faces are no widgets, and aren't laid in.
TEST(Gallery, EveryWidgetLooksAsItWasDesigned) {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("lantern-gallery-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    content::MakeAtlases("content/look", folder.string());
    const Pixels photo = PhotographGallery(folder.string());
    tests::ExpectLooksLike(photo, "tests/content_tool/gallery.png", {{20, 480, 720, 90}, {204, 600, 96, 96}, {806, 288, 72, 236}});
    std::filesystem::remove_all(folder);
}
