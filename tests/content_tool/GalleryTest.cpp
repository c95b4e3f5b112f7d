#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "engine/app/Application.h"
#include "engine/device/Window.h"
#include "engine/object/Template.h"
#include "engine/ui/UISprite.h"
#include "tools/content/draw/MakeAtlases.h"
#include "tools/content/made/Everyday.h"

using namespace engine;

namespace {

std::string Bytes(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

/// Frames enough for the chosen field to take the focus.
Pixels PhotographGallery(const std::string& look) {
    Renderer& renderer = Window::Open({.visible = false}).Draw();
    Application app(renderer);
    const Ptr<Atlas> atlas = Atlas::Load(look, "look");
    atlas->Upload(app.Pages());
    UISprite::defaultAtlas = atlas;
    app.GetWorld().AddScene("Gallery");
    const std::string scene = content::GalleryScene(content::Brush(Theme::Load("content/look/theme.json")));
    Template::Read(Json::Parse(scene), "Gallery")->InstantiateScene(app.GetWorld());
    for (int i = 0; i < 4; ++i) app.Frame(0.02f);
    Pixels photo = renderer.Capture({});
    UISprite::defaultAtlas = nullptr;
    atlas->Release(renderer);
    return photo;
}

/// How far the means of a share of both pictures lie apart, in the colour that differs most.
int Difference(const Pixels& a, const Pixels& b, const Rect& share) {
    int most = 0;
    for (int c = 0; c < 3; ++c) {
        const auto mean = [&](const Pixels& p) {
            const int x0 = int(share.x * float(p.width)), y0 = int(share.y * float(p.height));
            const int w = int(share.width * float(p.width)), h = int(share.height * float(p.height));
            int sum = 0;
            for (int y = y0; y < y0 + h; ++y)
                for (int x = x0; x < x0 + w; ++x) sum += p.At(x, y)[c];
            return sum / (w * h);
        };
        most = std::max(most, std::abs(mean(a) - mean(b)));
    }
    return most;
}

}  // namespace

/// gallery.png is what the widgets shall look like. Photographs of things and faces are no widgets, and aren't laid in.
TEST(Gallery, EveryWidgetLooksAsItWasDesigned) {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("lantern-gallery-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    content::MakeAtlases("content/look", folder.string());
    const Pixels photo = PhotographGallery(folder.string());
    const std::string wanted = Bytes("tests/content_tool/gallery.png");
    const Pixels target = DecodePicture(reinterpret_cast<const uint8_t*>(wanted.data()), wanted.size());
    ASSERT_EQ(photo.width, 1280);
    ASSERT_EQ(target.width, 320);

    constexpr Rect Photographs[] = {{20, 480, 720, 90}, {204, 600, 96, 96}, {806, 288, 72, 236}};
    constexpr int Side = 40, Bearable = 16;
    for (int y = 0; y < 720; y += Side)
        for (int x = 0; x < 1280; x += Side) {
            const bool isPhotograph = std::any_of(std::begin(Photographs), std::end(Photographs), [&](const Rect& r) {
                return float(x + Side) > r.x && float(x)<r.x + r.width&& float(y + Side)> r.y && float(y) < r.y + r.height;
            });
            if (isPhotograph) continue;
            const Rect share{float(x) / 1280, float(y) / 720, float(Side) / 1280, float(Side) / 720};
            EXPECT_LE(Difference(photo, target, share), Bearable) << "at " << x << ", " << y;
        }
    if (HasFailure()) {
        const std::string kept = (std::filesystem::temp_directory_path() / "lantern-gallery.png").string();
        WritePng(photo, kept);
        ADD_FAILURE() << "the photograph is kept in " << kept;
    }
    std::filesystem::remove_all(folder);
}
