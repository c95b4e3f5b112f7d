/*
 * Takes small pictures of simple shapes and checks single pixels for framing, outline, light and
 * shadow. It also checks the folder in which taken pictures are kept, and how an item table puts a
 * mesh together from shapes, series and rarity. The picture tests build their meshes with Make and
 * look at them from straight ahead, so the expected pixel positions can be worked out by hand. The
 * folder for kept pictures is a static setting shared by the whole process.
 */
#include "engine/render/Renderer.h"
#include "tools/content/photo/Photographer.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/shapes/Shape.h"
#include "tools/content/photo/ItemTable.h"
#include "tools/content/photo/TakenPictures.h"

using namespace engine;
using namespace content;

namespace {

constexpr int Side = 84;

// The JSON has to be valid, since the parsed shape is used unchecked. Whatever material it names,
// the surface gets the same opaque colour.
MeshData Make(const char* json) {
    const auto shape = Json::Parse(json);
    MeshData mesh;
    AddShape(mesh, *shape, ShapePlace(*shape), [](std::string_view) { return ShapeSurface{0xFF8080FF, {}}; });
    return mesh;
}

// With the tilt taken away, a box shows just its front, and its edges run along pixel rows and
// columns.
Pose FromAhead() {
    Pose pose;
    pose.tilt = {};
    return pose;
}

// Almost opaque and almost black; the third channel may be a little higher, so a bluish black
// counts too.
bool IsInk(const uint8_t* pixel) { return pixel[3] > 250 && pixel[0] < 40 && pixel[1] < 40 && pixel[2] < 70; }
int Brightness(const uint8_t* pixel) { return pixel[0] + pixel[1] + pixel[2]; }

}  // namespace

TEST(Photographer, AThingFillsFourFifthsWithAnOutlineAroundIt) {
    // The box lies away from the origin to show that the picture is centred on the thing itself.
    const MeshData mesh = Make(R"({"kind":"box","size":[3,3,0.01],"round":0,"at":[7,7,0]})");
    const Pixels picture = Photograph(mesh, FromAhead(), Side);
    // Four fifths of 84 are 67: from 8.4 to 75.6, and 1.9 of outline on both sides.
    const auto at = [&](int x) { return picture.At(x, Side / 2); };
    // The outline runs from about 6.5 to 8.4 on the left and from 75.6 to 77.5 on the right. So
    // columns 7 and 76 are ink, 10 and 73 lie on the box, and 4 and 79 are outside.
    EXPECT_LT(at(4)[3], 10);
    EXPECT_TRUE(IsInk(at(7)));
    EXPECT_EQ(at(10)[3], 255);
    EXPECT_GT(Brightness(at(10)), 250);
    EXPECT_GT(Brightness(at(73)), 250);
    EXPECT_TRUE(IsInk(at(76)));
    EXPECT_LT(at(79)[3], 10);
    // Below it there is a shadow, above there is none.
    EXPECT_GT(picture.At(Side / 2, 79)[3], 20);
    EXPECT_EQ(picture.At(Side / 2, 4)[3], 0);

    EXPECT_EQ(Photograph(mesh, FromAhead(), Side).data, picture.data);
}

TEST(Photographer, LightComesFromTheUpperLeftAndThingsStandInEachOthersWay) {
    const Pixels ball = Photograph(Make(R"({"kind":"sphere","size":[1,1,1],"sides":24,"facet":0})"), FromAhead(), Side);
    // The middle is at 42, 42, so the first pixel lies up and to the left of it and the second
    // down and to the right.
    EXPECT_GT(Brightness(ball.At(30, 26)), Brightness(ball.At(54, 60)) + 150);

    // A roof in front of a wall: the wall below it lies in its shadow.
    MeshData mesh = Make(R"({"kind":"box","size":[4,4,0.1],"round":0})");
    const Pixels wall = Photograph(mesh, FromAhead(), Side);
    // The roof stays within the wall's width and height, so the same pixel can be compared in both
    // pictures.
    const MeshData roof = Make(R"({"kind":"box","size":[4,0.3,1.5],"round":0,"at":[0,0.8,0.8]})");
    // Has to be taken before the roof's vertices are added: its indices count from 0 and are moved
    // up by the number of vertices the wall has.
    const auto first = uint32_t(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), roof.vertices.begin(), roof.vertices.end());
    for (const uint32_t i : roof.indices) mesh.indices.push_back(first + i);
    const Pixels shaded = Photograph(mesh, FromAhead(), Side);
    EXPECT_GT(Brightness(wall.At(50, 42)), Brightness(shaded.At(50, 42)) + 100);
    // Near the foot of the wall the roof's shadow no longer matters.
    EXPECT_NEAR(Brightness(wall.At(50, 70)), Brightness(shaded.At(50, 70)), 30);
}

TEST(Photographer, TakesAPictureAgainOnlyWhenItsSubjectHasChanged) {
    namespace fs = std::filesystem;
    // The process id keeps test runs that go on at the same time out of each other's folder.
    const fs::path folder = fs::temp_directory_path() / ("lantern-taken-" + std::to_string(getpid()));
    TakenPictures::folder = folder.string();
    const auto kept = [&] { return std::distance(fs::directory_iterator(folder), {}); };
    const MeshData ball = Make(R"({"kind":"sphere","size":[1,1,1],"sides":24,"facet":0})");
    Pose pose = FromAhead();
    const Pixels first = Photograph(ball, pose, Side);
    ASSERT_EQ(kept(), 1);
    const fs::path file = fs::directory_iterator(folder)->path();
    // A blank picture of the same size takes the place of the kept one. If the next result differs
    // from the first, it was read from the file and not taken anew.
    WritePng(Pixels(Side, Side), file.string());
    EXPECT_NE(Photograph(ball, pose, Side).data, first.data) << "what is kept counts";
    // Twenty bytes are too few for the picture, so it has to be taken again and match the first.
    fs::resize_file(file, 20);
    EXPECT_EQ(Photograph(ball, pose, Side).data, first.data) << "a picture that was cut short is no picture";
    pose.tilt.y = 10;
    Photograph(ball, pose, Side);
    // Another tilt is another subject: it gets a file of its own and the old one stays.
    EXPECT_EQ(kept(), 2);
    // The setting would outlast this test, so it is cleared before the folder goes.
    TakenPictures::folder.clear();
    fs::remove_all(folder);
}

TEST(ItemTable, SeriesAndRaritiesAddTheirPieces) {
    // A plain cube; series "Yard" sets a peg at the socket, rarity 4 to 7 a carving, from 5 a band.
    const auto json = Json::Parse(R"({
        "palette": {"main":"#808080","metal":"#808080"},
        "series": {"Yard": {"sign":"peg","pal":{"main":"#ff0000"}}},
        "rarities": [{},{},{},{"colour":1},{"colour":1,"metal":"#00ff00"}],
        "materials": {"main":{"colour":"$main"}, "metal":{"colour":"$metal"}},
        "pieces": {"peg":{"shapes":[{"kind":"box","size":[1,1,1],"round":0,"mat":"main"}]},
                   "carving":{"shapes":[{"kind":"box","size":[1,1,1],"round":0,"mat":"main"}]},
                   "band":{"shapes":[{"kind":"box","size":[1,1,1],"round":0,"mat":"metal"}]}},
        "items": {"cube": {"sockets":{"sign":[{"at":[0,1,0]}],"mark":[{},{}],"band":[{}]},
                           "shapes":[{"kind":"box","size":[1,1,1],"round":0,"mat":"main"},
                                     {"kind":"box","size":[1,1,1],"round":0,"mat":"main","series":"none|mill"},
                                     {"kind":"box","size":[1,1,1],"round":0,"mat":"main","upto":4}]}}})");
    const ItemTable table(*json);
    // A box has 24 vertices, four for each of six faces. Without a series the three shapes of the
    // cube remain. "Yard" drops the "none|mill" shape and adds a peg, which makes three again.
    // Rarity 4 adds a carving at both marks: five. Rarity 5 loses the "upto" 4 shape and gains a
    // band: five again. Carvings and bands don't count as fitted, which leaves 3 and 2.
    struct {
        const char* series;
        int rarity;
        size_t boxes, fitted;
    } cases[] = {{"", 0, 3, 3}, {"Yard", 0, 3, 3}, {"Yard", 4, 5, 3}, {"Yard", 5, 5, 2}};
    for (const auto& c : cases) {
        const ItemTable::Item item = table.Make("cube", {c.series, c.rarity, {}, {}, {}});
        EXPECT_EQ(item.mesh.vertices.size(), c.boxes * 24) << c.series << c.rarity;
        EXPECT_EQ(item.pose.fitted, c.fitted * 24) << c.series << c.rarity;
    }
    const ItemTable::Item item = table.Make("cube", {"Yard", 5, {}, {}, {}});
    // The cube's own shape comes first, in the red of the series; the band comes last, in the
    // green metal of the rarity.
    EXPECT_EQ(item.mesh.vertices.front().color, Color::Rgb(0xFF0000).Packed());
    EXPECT_EQ(item.mesh.vertices.back().color, Color::Rgb(0x00FF00).Packed());
    // An unknown item and an unknown series are errors, not empty results.
    EXPECT_THROW(table.Make("sphere"), std::runtime_error);
    EXPECT_THROW(table.Make("cube", {"Moor", 0, {}, {}, {}}), std::runtime_error);
}
