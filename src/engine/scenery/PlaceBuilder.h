#pragma once

#include "engine/scenery/Outlines.h"
#include "engine/scenery/Painter.h"
#include "engine/scenery/PlaceLook.h"
#include "engine/scenery/Plants.h"
#include "engine/scenery/Scenery.h"
#include "engine/scenery/SceneryParts.h"

namespace engine {

/// Puts a place together from its entry in the table, piece by piece. Needs no renderer, so any thread may do it.
class PlaceBuilder {
public:
    PlaceBuilder(Scenery& scenery, const Json& place, const Json& things);
    SceneryParts Build();

private:
    void AddSky();
    void AddGround();
    void PaintFloor(Painter& painter, const Json& floor);  // sheets given in full
    void PaintGround(Painter& painter);                    // the short form: a base, a clearing, a path
    void AddBackgrounds();
    void AddPlants();
    void AddTufts(const Json& tufts);
    void AddThings();
    void AddLights();
    void AddSwarm(int count, Vec3 from, Vec3 to, float size, std::string_view color, float alpha, float rise);
    void AddHangings();
    void Hang(Outline outline, Vec3 at, float turn, const PaperColors& colors, float thread);

    void AddSun();
    void AddFlags();    // a string of them across
    void AddIcicles();  // stone teeth from above
    void AddBanners();
    void AddFlagpoles();

    float FromRoad(Vec2 place) const;

    Scenery& scenery;
    PlaceLook look;
    const Json& place;
    const Json& things;
    Chance chance;
    SceneryParts parts;
    Outline road;  // its middle line
    std::vector<Palette> palettes;
};

}  // namespace engine
