#pragma once

#include "core/Game.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {
struct TextureAsset;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

struct GameResourceData;
struct RewardGenData;

/// What a thing that is paid, won or given looks like, whatever it is. All screens show it alike.
struct ResourceLook {
    String sprite;           // none: it is a face
    Ptr<TextureAsset> face;  // heroes, and what belongs to one. Their cards have both
    int32_t rarity = 1;      // 1 to 8: its frame
    String name, about;      // `about` may be empty
    String amount;           // empty: there is one, and never more

    /// Either widget may be missing.
    void ShowPicture(UISprite* icon, UITexture* portrait) const;

    static ResourceLook Of(const GameResourceData& resource);
    static ResourceLook Of(const RewardGenData& reward);
    /// One example of what a reward may become: the best.
    static Ptr<GameResourceData> ExampleOf(const RewardGenData& reward);
};

}  // namespace game
