#pragma once

#include "core/Game.h"
#include "engine/base/Ptr.h"

namespace engine {
struct TextureAsset;
}

namespace game {

struct ActorSchema;

/// Pictures of a hero as the company's own one is dressed; in his first clothes where it has none.
struct OwnLook {
    static Ptr<ActorSchema> Hero(int32_t race);  // null: it has none
    static Ptr<engine::TextureAsset> Face(int32_t race);
    static Ptr<engine::TextureAsset> Figure(int32_t race);
    static int32_t CostumeOf(int32_t race);
};

}  // namespace game
