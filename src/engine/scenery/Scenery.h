#pragma once

#include <deque>
#include <future>
#include <memory>

#include "engine/base/Func.h"
#include "engine/base/Ptr.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/Swarm.h"

namespace engine {

class Json;
class SceneryParts;

/// A place built of paper, ready to be drawn: camp, road, forest, harbour ... What moves in it is added by whoever draws.
///
/// Sheets that share a material become one mesh, and each tall tree is one of its own: a place is a few dozen draw calls.
class Scenery {
public:
    /// `place` is one entry of the table of places, content/look/places.json; the things that stand there are built from the
    /// shapes of content/look/figures.json.
    Scenery(Renderer& renderer, const Json& place, const Json& things);
    /// Not built yet: another thread works out the shapes from now on.
    Scenery(Renderer& renderer, Ptr<const Json> places, const String& place, Ptr<const Json> things);
    ~Scenery();
    Scenery(const Scenery&) = delete;

    /// Takes at most so many seconds more of the drawing thread, or as long as one piece takes. There is nothing to see until
    /// all is built.
    bool Build(double seconds);
    bool IsBuilt() const { return isBuilt; }

    const std::vector<DrawItem>& Items() const { return items; }
    /// Trees and huts that stand between an eye and one of the points fade towards `least`, the others come back; both by at most `step`.
    void Reveal(Vec3 eye, std::span<const Vec3> points, float least, float step);
    /// Whether one of them stands between, solid enough to hide what is there.
    bool Hides(Vec3 eye, Vec3 point) const;
    /// Colours each of them by where it stands: those in a fog are dark.
    void Shade(const Func<Color(Vec3)>& tintAt);
    /// Lets motes drift and snow fall: where they are after so many seconds.
    void Drift(double seconds);

private:
    friend class PlaceBuilder;
    friend class SceneryParts;
    struct Tree {  // or a hut: an upright cylinder around it, oval where the hut is long, and what it is drawn with
        Vec3 foot;
        Vec2 radii;
        float height;
        Quat turn;
        std::vector<Material*> materials = {};
        float opacity = 1;
        bool StandsBetween(Vec3 eye, Vec3 point) const;
    };

    Renderer& renderer;
    bool isBuilt = false;
    std::unique_ptr<SceneryParts> parts;  // still to be made
    std::vector<DrawItem> items;
    std::deque<Material> materials;
    std::vector<Texture> textures;
    std::vector<Tree> trees;
    std::vector<Swarm> swarms;                           // their meshes are those of the first items
    std::future<std::unique_ptr<SceneryParts>> planned;  // last: it writes into the others, and who is destroyed waits for it
};

}  // namespace engine
