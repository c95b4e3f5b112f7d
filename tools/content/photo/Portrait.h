#pragma once

#include "engine/base/Pixels.h"
#include "engine/model/Model.h"

namespace content {

enum class Framing : uint8_t {
    Card,  // head and chest
    Face,  // fills the picture; a hat may be cut; without weapons
    Whole,
    Creature,  // its face, with so much around it that one knows whose it is; whole where it is nothing but face
};

/// A figure at rest, in the light and with the outline that things have.
engine::Pixels TakePortrait(const engine::Model& model, int costume, Framing framing, int pixels);
/// One moment of a movement, from the side. All moments of a figure have the same ground and the same size.
engine::Pixels TakeMoment(const engine::Model& model, const char* state, float seconds, int pixels);

}  // namespace content
