/*
 * Draws figures in chosen states and moments and joins the pictures into one PNG. Each argument
 * after the first three is parsed into a Wish; ModelMaker builds its model straight from the
 * sources, a StatePlayer brings it to the wanted time, and the posed meshes are drawn into one
 * small target that serves all pictures. Each picture is copied to its place in the sheet before
 * the next one is drawn over it. The sheet is written once, at the end, so a wish that fails
 * leaves no new picture.
 */
#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <stdexcept>

#include "engine/device/Window.h"
#include "engine/model/Pose.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/PaperSheet.h"
#include "tools/content/Command.h"
#include "tools/content/model/HeldThings.h"
#include "tools/content/model/MakeModels.h"

using namespace engine;

namespace content {
namespace {

constexpr int Width = 240, Height = 300;

/// What one picture shows: "tallo", "tallo/attack1", "tallo/attack1/0.3" or, with a costume, "tallo+2/stay1"; with a weapon of that type in
/// his hand, "tallo=31".
struct Wish {
    std::string model, state = "stay1";
    float seconds = 0.4f;
    int costume = 0, held = 0;

    // "tallo+2=31/attack1/0.3" is cut at the slashes into "tallo+2=31", "attack1" and 0.3; then
    // "=" takes 31 and "+" takes 2, leaving "tallo". The weapon has to come after the costume: in
    // "tallo=31+2" everything from "=" on is cut away, and the costume stays 0.
    explicit Wish(const std::string& text) {
        const size_t slash = text.find('/'), next = slash == std::string::npos ? slash : text.find('/', slash + 1);
        model = text.substr(0, slash);
        if (slash != std::string::npos) state = text.substr(slash + 1, next == std::string::npos ? next : next - slash - 1);
        if (next != std::string::npos) std::from_chars(text.data() + next + 1, text.data() + text.size(), seconds);
        TakeNumber('=', held);
        TakeNumber('+', costume);
    }

private:
    // Cuts the name off at the mark, whatever follows it. If no number can be read there, the
    // field keeps its default.
    void TakeNumber(char mark, int& number) {
        const size_t at = model.find(mark);
        if (at == std::string::npos) return;
        std::from_chars(model.data() + at + 1, model.data() + model.size(), number);
        model.resize(at);
    }
};

// Eye, target, fog and shadow all grow with `size`, so a larger figure is seen from the same angle
// and in the same light, just from further off. The fog has the colour of the background, which
// lets the floor fade out without an edge.
SceneView Studio(float size) {
    SceneView view;
    const Vec3 eye = Vec3{0, 1.35f, 9.5f} * size, target = Vec3{0, 0.92f, 0} * size;
    view.camera.view = Mat4::LookAt(eye, target, {0, 1, 0});
    view.camera.projection = Mat4::Perspective(15.2f, float(Width) / Height, 0.5f, 60);
    view.camera.clearColor = Color::Rgb(0x6C6C86);
    view.light.sun = true;
    view.light.position = {-0.62f, 0.9f, 0.7f};
    view.light.color = Color::Rgb(0xFFE2BE);
    view.light.strength = 0.78f;
    view.light.high = Color::Rgb(0x7B83AA);
    view.light.low = Color::Rgb(0x6C5C7C);
    view.light.rim = Color::Rgb(0x9FB4F0);
    view.light.fog = Color::Rgb(0x6C6C86);
    view.light.fogFrom = 9 * size;
    view.light.fogTo = 16 * size;
    view.light.shadowSize = 3 * size;
    return view;
}

/// Figures side by side, to lay beside each other after a change.
int PhotographFigures(Arguments arguments) {
    if (arguments.size() < 4) throw std::runtime_error("expected the sources, a picture's name, how many stand in a row, and figures");
    const ModelMaker maker(arguments[0]);
    const HeldThings things(arguments[0]);
    // Text that isn't a number gives 0 and so one column, which also keeps the division below from
    // being by zero.
    const int columns = std::max(std::atoi(arguments[2].c_str()), 1);
    const auto wishes = arguments.subspan(3);
    // Rounds up: five figures in two columns need (5 + 2 - 1) / 2 = 3 rows.
    const int rows = (int(wishes.size()) + columns - 1) / columns;

    Renderer& draw = Window::Open({.visible = false}).Draw();
    const Target target = draw.CreateTarget(Width, Height);
    MeshData ground;
    AddQuad(ground, {60, 60}, Color::Rgb(0x877E92), Mat4::Compose({}, Euler({-90, 0, 0}), {1, 1, 1}));
    const Mesh floor = draw.CreateMesh(ground);
    Material floorLook, look, soft;
    floorLook.rimShare = 0;
    soft.castsShadow = false;

    Pixels sheet(Width * columns, Height * rows);
    for (int i = 0; i < int(wishes.size()); ++i) {
        const Wish wish(wishes[size_t(i)]);
        const Model model = maker.Make(wish.model);
        const Costume& costume = model.CostumeOf(wish.costume);
        StatePlayer player(&model);
        // An unknown state stops the whole run, rather than putting a figure in some other pose on
        // the sheet.
        if (!player.Play(wish.state)) throw std::runtime_error(wish.model + " can't do " + wish.state);
        player.Step(wish.seconds);
        std::vector<BonePlace> places(model.bones.size());
        PlaceBones(player, costume, places);
        std::vector<Mat4> bones;
        for (const BonePlace& place : places) bones.push_back(place.Matrix());

        Held held;
        // Type 0 stands for empty hands, so nothing is made for it.
        if (wish.held) held.thing = std::make_shared<const Model>(things.Make(wish.held));
        float highest = 1.7f;  // so that all of it fits
        std::vector<Mesh> meshes;
        std::vector<DrawItem> items{{floor, {}, &floorLook, {}}};
        const Mat4 turn = Mat4::Compose({}, Euler({0, -32, 0}), {1, 1, 1});
        // Two passes, because parts that cast no shadow need a material of their own.
        for (const bool casts : {true, false}) {
            const MeshData data = model.MeshOf(costume, casts, {}, held);
            if (data.indices.empty()) continue;
            for (const Vertex& v : data.vertices) {
                // Measures the figure as posed and turned, not as it was built. A vertex follows
                // its first bone here, which is enough for choosing the distance; a model without
                // bones is measured as it lies.
                const Vec3 p = turn.Point(bones.empty() ? v.position : bones[v.bones[0]].Point(v.position));
                // The picture is narrower than it is high, so width counts for more: a point 1.4
                // to the side weighs as much as a height of 2.45.
                highest = std::max({highest, p.y, std::abs(p.x) * 1.75f});
            }
            meshes.push_back(draw.CreateMesh(data));
            items.push_back({meshes.back(), turn, casts ? &look : &soft, bones});
        }
        // Up to a height of 2.05 the size stays 1, so that ordinary figures are shown at one scale
        // and can be compared. A height of 4.1 gives 2 and moves the camera twice as far away.
        SceneView view = Studio(std::max(highest / 2.05f, 1.0f));
        view.items = items;
        draw.DrawScene(target, view);
        const Pixels picture = draw.Capture(target);
        // With three columns, picture 5 goes to column 2 and row 1, so its corner is at 480, 300.
        // A pixel takes four bytes.
        for (int y = 0; y < Height; ++y)
            std::memcpy(sheet.At(i % columns * Width, i / columns * Height + y), picture.At(0, y), size_t(Width) * 4);
        // The floor isn't in this list, as the next picture needs it again.
        for (const Mesh mesh : meshes) draw.Release(mesh);
    }
    if (!WritePng(sheet, arguments[1].c_str())) throw std::runtime_error("cannot write " + arguments[1]);
    return 0;
}

const Command photograph("figures", "SOURCE PICTURE COLUMNS FIGURE[+COSTUME][=WEAPON][/STATE[/SECONDS]]...",
                         "photographs figures side by side", PhotographFigures);

}  // namespace
}  // namespace content
