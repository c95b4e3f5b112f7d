#pragma once

#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/json/Json.h"

namespace content {

/// An object of a template that stands somewhere. Paths of references begin below the root.
struct Thing {
    std::string name;
    engine::Vec3 at;
    float turn = 0, scale = 1;
    int layer = 0;
    std::vector<std::string> components;  // as JSON
    std::vector<Thing> children;

    Thing& Add(Thing child) { return children.emplace_back(std::move(child)); }
    std::string Template() const;
};

std::string Number(double value);
/// `members` begin with a comma.
std::string Component(const std::string& type, const std::string& members = {});
std::string Box(double width, double height, double depth);
engine::Vec3 Point(const engine::Json& from, float height = 0);  // [x, z, ...]

}  // namespace content
