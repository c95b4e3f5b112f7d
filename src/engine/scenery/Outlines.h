#pragma once

#include "engine/base/Triangulate.h"

namespace engine {

/// Random numbers for looks: the same seed gives the same tree on every machine.
class Chance {
public:
    explicit Chance(uint32_t seed) : state(seed ? seed : 1) {}
    float operator()();  // from 0 up to 1
    float Around(float reach) { return ((*this)() * 2 - 1) * reach; }
    size_t Index(size_t count) { return size_t((*this)() * float(count)); }

private:
    uint32_t state;
};

// What sheets of paper are cut to. Feet stand at y 0.

Outline Spruce(Chance& chance, float height, float width, int tiers);
/// A round crown with scallops.
Outline Crown(Chance& chance, float width, float height, int scallops, Vec2 center = {});
Outline LeafHole(Vec2 center, float angle, float length);
Outline TreeTrunk(float height);
Outline Tuft(Chance& chance, float height);
Outline Circle(Vec2 center, float radius, int corners);
Outline Star(float radius);
Outline Moon(float radius);
/// A round-headed window or door.
Outline Arch(Vec2 foot, float width, float height);

/// A chain of hills from three sine waves.
struct RidgeShape {
    float width = 30, height = 3;
    float waves = 1;
    int points = 60;
    float trees = 0, treeHeight = 1;  // share of points that carry a spruce
    float dipAt = 0, dipWidth = 0;    // a gap that lets one look through
};
Outline Ridge(Chance& chance, const RidgeShape& shape);

// For painted ground.

/// A smooth line through points.
Outline SmoothLine(std::span<const Vec2> points, int steps, bool closed);
/// An outline around a line; `halfWidth` at its start and end.
Outline Band(std::span<const Vec2> line, float halfWidthFrom, float halfWidthTo);
/// Torn paper: its points are moved by up to half of `amount`.
Outline Torn(Chance& chance, std::span<const Vec2> outline, float amount);
bool Contains(std::span<const Vec2> outline, Vec2 point);

}  // namespace engine
