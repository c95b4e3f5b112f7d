#pragma once

#include "engine/render/Renderer.h"

namespace engine {

/// The same thing with fewer corners, for when it is small in the picture: corners within a cell of that size become one.
/// What is thinner than a cell loses its edges, but nothing tears.
MeshData CoarseMesh(const MeshData& fine, float cell);

}  // namespace engine
