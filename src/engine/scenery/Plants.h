#pragma once

#include "engine/scenery/Outlines.h"
#include "engine/scenery/SceneryParts.h"

namespace engine {

/// Colours of a plant's sheets, from the darkest at the back to the lightest in front.
using Palette = std::vector<PaperColors>;

struct Plant {
    Vec3 place;
    float height = 4;
    const Palette* colors = nullptr;
    uint32_t seed = 1;
};

/// A spruce seen from the side: three cards one behind the other.
void AddSpruce(SceneryParts& parts, const Plant& plant, int tiers = 6);
/// A round tree seen from the side, with leaf-shaped holes.
void AddRoundTree(SceneryParts& parts, const Plant& plant, const PaperColors& trunk);
/// A tree made to be seen from above: scalloped sheets on a trunk.
void AddSheetTree(SceneryParts& parts, const Plant& plant, float radius, int sheets, bool castsShadow);
/// Seven thick leaves.
void AddAgave(SceneryParts& parts, const Plant& plant);
void AddTuft(SceneryParts& parts, Chance& chance, Vec3 place, float height, const PaperColors& colors, float lean);

}  // namespace engine
