#pragma once

#include <deque>

#include "engine/json/Json.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/PaperSheet.h"

namespace engine {

/// A place built of paper, ready to be drawn: camp, road, forest, harbour ... What moves in it is added by whoever draws.
///
/// Sheets that share a material become one mesh: a place is some twenty draw calls.
class Scenery {
public:
    /// `place` is one entry of the table of places; see content/look/places.md for its members.
    Scenery(Renderer& renderer, const Json& place);
    ~Scenery();
    Scenery(const Scenery&) = delete;

    const std::vector<DrawItem>& Items() const { return items; }
    SceneLight Light() const;  // its lamps live as long as the scenery
    const Grade& GetGrade() const { return grade; }

    /// Where the place is meant to be seen from.
    Vec3 eye{0, 4.3f, 11.6f}, target{0, 1.75f, -0.4f};
    float fieldOfView = 30;
    Color clearColor{0, 0, 0, 1};
    CameraView Camera(float aspect) const;

private:
    friend class PlaceBuilder;

    Renderer& renderer;
    std::vector<DrawItem> items;
    std::deque<Material> materials;
    std::vector<Texture> textures;
    std::vector<Lamp> lamps;
    SceneLight light;
    Grade grade;
};

}  // namespace engine
