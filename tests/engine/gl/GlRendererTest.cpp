#include <gtest/gtest.h>

#include "engine/device/Window.h"
#include "engine/render/Renderer.h"

using namespace engine;

namespace {

Renderer& Draw() { return Window::Open({.visible = false}).Draw(); }

uint32_t PixelAt(const Pixels& p, int x, int y) {
    const uint8_t* c = p.At(x, y);
    return uint32_t(c[0]) << 16 | uint32_t(c[1]) << 8 | c[2];
}

void Quad(UiList& list, float x, float y, float w, float h, Color color, Rect clip = {}) {
    const uint32_t first = uint32_t(list.vertices.size()), c = color.Packed();
    list.vertices.insert(list.vertices.end(), {{x, y, 0, 0, c}, {x + w, y, 1, 0, c}, {x + w, y + h, 1, 1, c}, {x, y + h, 0, 1, c}});
    list.batches.push_back({{}, UiShader::Picture, clip, {}, first, 4, nullptr});
}

MeshData Square(Color color) {
    MeshData mesh;
    for (const Vec2 c : {Vec2{-1, -1}, Vec2{1, -1}, Vec2{1, 1}, Vec2{-1, 1}})
        mesh.vertices.push_back({{c.x, c.y, 0}, {0, 0, 1}, color.Packed(), c, {}, {255, 0, 0, 0}});
    mesh.indices = {0, 1, 2, 0, 2, 3};
    return mesh;
}

}  // namespace

TEST(GlRenderer, InterfaceIsDrawnInOrderAndClippedAndTwiceTheSame) {
    Renderer& draw = Draw();
    const Target target = draw.CreateTarget(320, 180);
    UiList list;
    list.size = {1280, 720};
    Quad(list, 0, 0, 1280, 720, Color::Rgb(0x204060));
    Quad(list, 100, 100, 400, 400, Color::Rgb(0xFF0000), {200, 200, 100, 100});
    Quad(list, 640, 0, 640, 720, {1, 1, 1, 0.5f});
    draw.DrawUi(target, list);
    const Pixels picture = draw.Capture(target);
    EXPECT_EQ(PixelAt(picture, 30, 30), 0x204060u);  // outside the clip
    EXPECT_EQ(PixelAt(picture, 60, 60), 0xFF0000u);  // inside
    EXPECT_NEAR(picture.At(300, 90)[0], 0x90, 2);
    draw.DrawUi(target, list);
    EXPECT_EQ(draw.Capture(target).data, picture.data);
    draw.Release(target);
}

TEST(GlRenderer, NearerThingsHideFartherOnesAndLightFallsOnThem) {
    Renderer& draw = Draw();
    const Target target = draw.CreateTarget(100, 100);
    const Mesh red = draw.CreateMesh(Square(Color::Rgb(0xFF0000))), green = draw.CreateMesh(Square(Color::Rgb(0x00FF00)));
    const DrawItem items[] = {{red, Mat4::Compose({0, 0, 1}, {}, {0.5f, 0.5f, 1}), nullptr, {}, false}, {green, {}, nullptr, {}, false}};
    SceneView view;
    view.camera.view = Mat4::LookAt({0, 0, 5}, {0, 0, 0}, {0, 1, 0});
    view.camera.projection = Mat4::Perspective(40, 1, 0.1f, 50);
    view.light.high = view.light.low = {0.5f, 0.5f, 0.5f, 1};
    view.light.sun = true;
    view.light.position = {0, 0.2f, 1};
    view.light.color = {0.5f, 0.5f, 0.5f, 1};
    view.light.rim = {0, 0, 0, 1};
    view.light.fogFrom = 100;
    view.light.fogTo = 200;
    view.items = items;
    draw.DrawScene(target, view);
    const Pixels picture = draw.Capture(target);
    EXPECT_GT(picture.At(50, 50)[0], 200);
    EXPECT_LT(picture.At(50, 50)[1], 30);
    EXPECT_GT(picture.At(50, 75)[1], 200);
    EXPECT_EQ(picture.At(2, 2)[1], 0);
    draw.Release(red);
    draw.Release(green);
    draw.Release(target);
}
