/*
 * Cuts one background layer of a place out of flat paper sheets, as a JSON array describes it.
 * AddBackground builds a Layer from the array and calls the one method that fits its kind. That
 * method lays out outlines in the layer's own plane, x across and y up from the foot, and passes
 * them to Put for paper or to Shine for lit panes, which add them to the SceneryParts. Sizes and
 * gaps come from a shared Chance, so one more or one less draw from it changes what is cut
 * afterwards.
 */
#include "engine/scenery/Background.h"

#include <stdexcept>

#include "engine/json/Json.h"

namespace engine {
namespace {

/// One layer while it is being cut: cards stand side by side at its depth.
class Layer {
public:
    // The array holds the kind, the depth, the height, the colours from index 3 on and the options
    // at 6. Members are set in the order of their declaration, and `width` needs `options` and `z`
    // before it. Layers farther off are wider by default: a z of -10 gives 16 + 17 = 33. `options`
    // is a reference that the methods read later, so the JSON must outlive the layer.
    Layer(SceneryParts& parts, const Json& layer, Color pane, Chance& chance)
        : parts(parts),
          options(layer[6]),
          chance(chance),
          pane(pane),
          colors(layer, 3),
          z(layer[1].Float()),
          height(layer[2].Float()),
          width(options["width"].Float(16 - z * 1.7f)),
          fog(options["fog"].Float(0.45f)),
          foot(options["foot"].Float(-0.05f)) {}

    void Hills(float waves, int points, float trees) {
        RidgeShape shape;
        shape.width = width;
        // With trees the ridge takes 0.55 of the height and leaves room for them. This follows the
        // kind's own `trees`, not the option that may replace it below.
        shape.height = trees > 0 ? height * 0.55f : height;
        shape.waves = options["waves"].Float(waves);
        shape.points = options["points"].Int(points);
        shape.trees = options["trees"].Float(trees);
        shape.treeHeight = options["treeHeight"].Float(height * 0.62f);
        shape.dipAt = options["dip"][0].Float();
        shape.dipWidth = options["dip"][1].Float();
        Chance own(uint32_t(options["seed"].Int()));
        // A layer with a seed draws from its own Chance and keeps its form whatever was cut before
        // it. The choice yields the object itself, not a copy, so without a seed the shared one
        // moves on.
        Put(Ridge(options.Has("seed") ? own : chance, shape));
    }

    void Peaks() {
        // The height must be above 0, because each step is a share of it. A mountain is 1.4 w wide
        // but the next one starts 0.8 w further on, so their feet overlap without a gap.
        for (float x = -width / 2; x < width / 2;) {
            const float w = height * (0.8f + chance() * 0.7f), top = height * (0.55f + chance() * 0.5f), middle = x + w / 2;
            const float ahead = chance() * 0.3f;
            Put({{x - w * 0.2f, -1}, {middle, top}, {x + w * 1.2f, -1}}, ahead);
            // Snow on its upper third, torn below.
            constexpr float Cap = 0.36f;
            // The cap's points are shares: x of this half width, y of the cap's depth down from
            // the summit. With a top of 5, a y of 0.86 lies at 5 * (1 - 0.36 * 0.86), about 3.45.
            // The tip stands 0.03 above the summit to cover it.
            const float half = w * 0.7f * Cap;
            Outline snow;
            for (const Vec2 p :
                 {Vec2{-0.96f, 0.86f}, {0, 0}, {0.96f, 0.86f}, {0.55f, 0.98f}, {0.25f, 0.74f}, {-0.1f, 1.08f}, {-0.45f, 0.78f}})
                snow.push_back({middle + half * p.x, top * (1 - Cap * p.y) + (p.y == 0 ? 0.03f : 0)});
            Put(snow, ahead + 0.08f, PaperColors(colors.edge));
            x += w * 0.8f;
        }
    }

    void Mesas() {
        for (float x = -width / 2; x < width / 2;) {
            const float w = height * (0.8f + chance() * 0.7f), top = height * (0.55f + chance() * 0.5f);
            Outline rock;
            for (const Vec2 p : {Vec2{0.12f, 0.55f}, {0.2f, 0.6f}, {0.22f, 1}, {0.72f, 1.02f}, {0.76f, 0.62f}, {0.9f, 0.5f}})
                rock.push_back({x + w * p.x, top * p.y});
            rock.insert(rock.begin(), {x, -1});
            rock.push_back({x + w, -1});
            // Some rocks are left out so that gaps remain. Their width and top have been drawn by
            // then, and x moves on all the same. As with the peaks, the height must be above 0.
            if (chance() < 0.62f) Put(rock, chance() * 0.3f);
            x += w * 0.8f;
        }
    }

    void Waves() {
        constexpr float Length = 0.8f;
        Outline sea{{-width / 2, -1.5f}};
        for (int i = 0; i < int(width / Length + 0.5f); ++i)
            for (int j = 0; j < 5; ++j) {
                const float along = float(j) / 5;
                // Each wave has five points, and the power below 1 makes its back broad and the
                // dip between two waves sharp. `along` stays below 1, so the sine is never
                // negative, which a fractional power couldn't take.
                sea.push_back({-width / 2 + (float(i) + along) * Length, height + 0.16f * exact::Pow(exact::Sin(Pi * along), 0.7f)});
            }
        sea.push_back({width / 2, height});
        sea.push_back({width / 2, -1.5f});
        Put(sea);
    }

    void Sails() {
        const PaperColors wood(Color::Rgb(0x5C3C44), Color::Rgb(0x7C5048), colors.edge), flag(colors.edge);
        const float top = height;
        for (const Vec2 ship : {Vec2{-3.9f, 1}, {2.6f, 0.82f}, {6.2f, 0.62f}}) {  // place and size
            // Scales a copy of the points about the ship's foot, then moves it sideways. The mast
            // is scaled as well: with a height of 3 and a size of 0.62 it ends at 3.3 * 0.62,
            // about 2.05.
            const auto put = [&](Outline points, float ahead, const PaperColors& c) {
                for (Vec2& p : points) p = {ship.x + p.x * ship.y, p.y * ship.y};
                Put(points, ahead, c);
            };
            put({{-1.7f, 0.9f}, {1.8f, 0.9f}, {1.3f, 0.1f}, {-1.2f, 0.1f}}, 0, wood);
            put({{-0.05f, 0.8f}, {0.05f, 0.8f}, {0.04f, top + 0.3f}, {-0.04f, top + 0.3f}}, 0.05f, wood);
            put({{0.12f, 1.2f}, {1.5f, 1.3f}, {1.1f, 2.4f}, {0.12f, top}}, 0.1f, colors);
            put({{-0.12f, 1.3f}, {-1.35f, 1.3f}, {-0.95f, 2.5f}, {-0.12f, top * 0.9f}}, 0.1f, flag);
            put({{0, top + 0.3f}, {0.7f, top + 0.12f}, {0, top - 0.05f}}, 0.1f, flag);
        }
    }

    void CaveMouth() {
        // Farther mouths are narrower, so that several stand inside one another: 3.4 at a z of
        // -5.6, but 2.2 at -15.6.
        const float half = 3.4f + (z + 5.6f) * 0.12f;
        Outline wall{{-width / 2, -1}, {-half, -1}};
        for (int i = 0; i <= 18; ++i) {
            // Goes over the opening from left to right, its edge roughened by up to 11 percent.
            // The opening is a notch in the outline, not a hole, as it reaches down to the lower
            // edge.
            const float angle = Pi - float(i) / 18 * Pi, reach = 1 + (chance() - 0.5f) * 0.22f;
            wall.push_back({exact::Cos(angle) * half * reach, exact::Sin(angle) * 4.3f * reach});
        }
        wall.insert(wall.end(), {{half, -1}, {width / 2, -1}, {width / 2, height}, {-width / 2, height}});
        Put(wall);
    }

    void Arcade(bool windows) {
        const int count = windows ? 5 : 9;
        const float apart = windows ? 2.75f : 2.3f;
        std::vector<Outline> holes;
        for (int i = 0; i < count; ++i) {
            // Centres the row on 0: five windows stand at -5.5, -2.75, 0, 2.75 and 5.5.
            const float x = (float(i) - float(count - 1) / 2) * apart;
            holes.push_back(windows ? Arch({x, 2}, 1.25f, 2.9f) : Arch({x, 3.3f}, 1.2f, 2.2f));
            if (!windows) continue;
            Put(Bar(x - 0.03f, 2, x + 0.03f, 4.9f), 0.02f);
            Put(Bar(x - 0.6f, 3.3f, x + 0.6f, 3.37f), 0.02f);
        }
        // Comes last because the holes are moved into it. The pane of light lies behind the wall
        // and shows through them.
        Put(Bar(-width / 2, -1, width / 2, height), 0, colors, std::move(holes));
        if (windows) Shine(Bar(-width / 2, 1, width / 2, height - 0.2f), pane, -0.12f);
    }

    void Crowd() {
        static constexpr uint32_t Skins[] = {0xF0C890, 0xD98C62, 0x8C5A44, 0xE9B57C},
                                  Cloths[] = {0xB8543F, 0x4F9489, 0x465F8C, 0xD9B768, 0x70496B};
        Put(Bar(-width / 2, -1, width / 2, height * 0.72f));
        for (float x = -width / 2 + 0.3f; x < width / 2; x += 0.52f) {
            // Bodies reach down to y - 0.5, which is 0.28 to 0.4 below the upper edge of the wall.
            // The wall stands in front of them and hides where they end.
            const float y = height * 0.72f + 0.1f + chance() * 0.12f;
            const PaperColors skin(Color::Rgb(Skins[chance.Index(4)])), cloth(Color::Rgb(Cloths[chance.Index(5)]));
            Put(Circle({x, y + 0.2f}, 0.18f, 9), -0.06f, skin);
            Put({{x - 0.24f, y - 0.5f}, {x + 0.24f, y - 0.5f}, {x + 0.2f, y + 0.04f}, {x - 0.2f, y + 0.04f}}, -0.1f, cloth);
            if (chance() < 0.5f)
                Put({{x - 0.22f, y + 0.3f}, {x + 0.22f, y + 0.3f}, {x + 0.1f, y + 0.55f}, {x - 0.1f, y + 0.55f}}, -0.04f, cloth);
        }
    }

    void Houses() {
        static constexpr uint32_t Tints[] = {0xA8746A, 0x6A6690, 0xB58C74, 0x5F7D8A};
        const PaperColors roof(Color::Rgb(0x8C3F44), Color::Rgb(0xB8584A), colors.edge), frame(Color::Rgb(0x4A3040));
        for (float x = -width / 2; x < width / 2;) {
            const float w = 1.7f + chance() * 1.2f, wall = height * (0.5f + chance() * 0.32f), gable = 0.8f + chance() * 0.7f,
                        ahead = chance() * 0.25f;
            // 0 stands for the layer's own foot colour, 1 to 4 for the tints, hence one more
            // choice than the table has entries.
            const size_t tint = chance.Index(5);
            Color color = Lerp(tint ? Color::Rgb(Tints[tint - 1]) : colors.foot, colors.top, 0.38f);
            const float top = wall + gable, middle = x + w / 2;
            Put({{x, -1}, {x, wall}, {x - 0.14f, wall}, {middle, top}, {x + w + 0.14f, wall}, {x + w, wall}, {x + w, -1}}, ahead,
                PaperColors(color, color, colors.edge));
            // Walls stand up to 0.25 ahead at random, while roofs, panes and frames have fixed
            // places beyond that. So they lie in front of whichever wall they belong to, and of a
            // neighbour's where the eaves overlap.
            Put({{x - 0.2f, wall - 0.04f},
                 {middle, top + 0.1f},
                 {x + w + 0.2f, wall - 0.04f},
                 {x + w + 0.2f, wall + 0.08f},
                 {middle, top + 0.26f},
                 {x - 0.2f, wall + 0.08f}},
                0.34f, roof);
            for (int i = 0; i < 2; ++i)
                for (int j = 0; j < int(wall / 1.3f); ++j) {
                    // Chance is asked before the option, so houses come out the same whether their
                    // windows are lit or dark.
                    if (chance() >= 0.8f || !options["lit"].Bool(true)) continue;
                    const float at = x + w * (0.3f + float(i) * 0.4f), y = 0.7f + float(j) * 1.2f;
                    Shine({{at - 0.17f, y}, {at + 0.17f, y}, {at + 0.17f, y + 0.42f}, {at, y + 0.56f}, {at - 0.17f, y + 0.42f}},
                          Color::Rgb(0xFFD48A), 0.36f);
                    Put(Bar(at - 0.02f, y, at + 0.02f, y + 0.55f), 0.38f, frame);
                    Put(Bar(at - 0.17f, y + 0.24f, at + 0.17f, y + 0.28f), 0.38f, frame);
                }
            x += w + 0.12f;
        }
    }

    void Room() {
        const PaperColors beam(colors.top, colors.edge, colors.edge);
        Put(Bar(-width / 2, -1, width / 2, height), 0, colors, {Arch({-4.3f, 2.1f}, 1.3f, 2.1f), Arch({4.3f, 2.1f}, 1.3f, 2.1f)});
        // One pane serves both windows: it reaches from -6 to 6 behind the wall and is seen only
        // through the holes.
        Shine(Bar(-6, 1.5f, 6, 5), pane, -0.12f);
        for (const float x : {-6.4f, -2.5f, 2.5f, 6.4f}) Put(Bar(x - 0.16f, -1, x + 0.16f, height), 0.1f, beam);
        Put(Bar(-width / 2, 4.7f, width / 2, 5), 0.14f, beam);
        for (const float x : {-4.3f, 4.3f}) {
            Put(Bar(x - 0.04f, 2, x + 0.04f, 4.3f), 0.04f);
            Put(Bar(x - 0.65f, 3, x + 0.65f, 3.08f), 0.04f);
        }
    }

    /// Towers and gables far away, with lights in them.
    void Town() {
        Outline roofs;
        for (float x = -6; x < 6;) {
            const float w = 0.5f + chance() * 0.8f, h = 0.9f + chance() * 1.7f;
            roofs.insert(roofs.end(), {{x, 0}, {x, h}, {x + w / 2, h + 0.55f + chance() * 0.5f}, {x + w, h}});
            x += w;
        }
        roofs.insert(roofs.end(), {{6.5f, 0}, {6.5f, -2}, {-6.5f, -2}});
        // Here `height` is where the town stands, not how high it is: a roof at 2 ends up at 3 +
        // height. The outline goes down to -2, which becomes height - 3.
        for (Vec2& p : roofs) p = {p.x * 1.25f + 0.8f, p.y * 1.5f + height};
        Put(roofs);
        for (int i = 0; i < 26; ++i) {
            const float x = 0.8f + (chance() - 0.5f) * 13;
            // The lights are strewn over the roofs' range without regard to single towers, and 0.2
            // in front of the sheet so that it doesn't hide them.
            parts.Glow({x, height + 0.5f + chance() * 1.9f, z + 0.2f}, 0.42f, Color::Rgb(0xFFC46A), 1);
        }
    }

private:
    static Outline Bar(float left, float bottom, float right, float top) {
        return {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
    }

    void Put(const Outline& outline, float ahead = 0) { Put(outline, ahead, colors); }
    // The colours run over the whole layer, from just below the foot up to `height`, not over the
    // single sheet. A low piece and a high one therefore match where they meet.
    void Put(const Outline& outline, float ahead, const PaperColors& c, std::vector<Outline> holes = {}) {
        PaperSheet sheet;
        sheet.outline = outline;
        sheet.holes = std::move(holes);
        sheet.thickness = 0.1f;
        sheet.footAt = -0.3f;
        sheet.topAt = height;
        parts.Add(std::move(sheet), c, At(ahead), Paper::Far, fog);
    }
    void Shine(const Outline& outline, Color color, float ahead) {
        PaperSheet sheet;
        sheet.outline = outline;
        sheet.thickness = 0.02f;
        sheet.grain = 0.1f;
        parts.Add(std::move(sheet), PaperColors(color), At(ahead), Paper::Shining);
    }
    // Moves without turning or scaling, so an outline's x is the place's own x. A larger `ahead`
    // raises z, which is how pieces of one layer are stacked.
    Mat4 At(float ahead) const { return Mat4::Compose({0, foot, z + ahead}, {}, {1, 1, 1}); }

    SceneryParts& parts;
    const Json& options;
    Chance& chance;
    Color pane;
    PaperColors colors;
    float z, height, width, fog, foot;
};

}  // namespace

void AddBackground(SceneryParts& parts, const Json& json, Color pane, Chance& chance) {
    // Depth, size and colours are read before the kind is looked at, so every kind needs them in
    // the same places.
    Layer layer(parts, json, pane, chance);
    const std::string_view kind = json[0].Text();
    if (kind == "hills") layer.Hills(2.2f, 60, 0);
    else if (kind == "trees") layer.Hills(2.2f, 60, 0.75f);
    else if (kind == "dunes") layer.Hills(1.5f, 40, 0);
    else if (kind == "peaks") layer.Peaks();
    else if (kind == "mesa") layer.Mesas();
    else if (kind == "waves") layer.Waves();
    else if (kind == "sails") layer.Sails();
    else if (kind == "arch") layer.CaveMouth();
    else if (kind == "windows") layer.Arcade(true);
    else if (kind == "arcade") layer.Arcade(false);
    else if (kind == "crowd") layer.Crowd();
    else if (kind == "houses") layer.Houses();
    else if (kind == "room") layer.Room();
    else if (kind == "town") layer.Town();
    else throw std::runtime_error("place: there is no background \"" + std::string(kind) + "\"");
}

}  // namespace engine
