/*
 * Loads a JSON file and throws the loader's message on failure, so callers never get null.
 */
#include "tools/content/LoadJson.h"

#include <stdexcept>

namespace content {

engine::Ptr<const engine::Json> LoadJson(const std::string& path) {
    engine::String error;
    if (auto json = engine::Json::Load(path, &error)) return json;
    throw std::runtime_error(error);
}

}  // namespace content
