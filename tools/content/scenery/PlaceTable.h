#pragma once

#include <string>

#include "engine/json/Json.h"

namespace content {

/// A place's text with some colours in place of others.
std::string Recolored(std::string place, const engine::Json& colors);

/// content/look/places.json. A place that lies `on` another one is like that one, apart from what it says itself and `recolor`s.
engine::Ptr<const engine::Json> LoadPlaces(const std::string& source);

}  // namespace content
