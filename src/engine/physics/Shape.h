#pragma once

#include "engine/base/Math.h"

namespace engine {

/// A box whose edges are rounded by `radius`: without a size it is a sphere, with nothing but a height an upright capsule.
struct Shape {
    Vec3 center;
    Vec3 half;         // half its size along its axes, without the rounding
    float radius = 0;  // goes on top
    Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};

    static Shape Sphere(Vec3 center, float radius) { return {center, {}, radius}; }
    /// `height` from end to end; never less than its width.
    static Shape Capsule(Vec3 center, float radius, float height) {
        return {center, {0, height > 2 * radius ? height / 2 - radius : 0, 0}, radius};
    }
    static Shape Box(Vec3 center, Vec3 half, Quat rotation = {}) {
        return {center, half, 0, Rotate(rotation, {1, 0, 0}), Rotate(rotation, {0, 1, 0}), Rotate(rotation, {0, 0, 1})};
    }
    /// Half the size of the upright box around it.
    Vec3 Reach() const;
};

/// Where something that moves along a line first touches a shape.
struct Touch {
    float distance = 0;
    Vec3 point, normal;  // on the shape that was met, and away from it
};

bool Overlap(const Shape& a, const Shape& b);
/// `direction` has the length 1. A line that starts inside of a shape doesn't meet it.
bool Raycast(Vec3 from, Vec3 direction, float distance, const Shape& shape, Touch& touch);
/// Moves a shape along a line. One that overlaps the other from the start touches it at once.
bool Sweep(const Shape& moving, Vec3 direction, float distance, const Shape& shape, Touch& touch);

}  // namespace engine
