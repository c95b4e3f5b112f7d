/*
 * Names the sprite that a list of rewards shows for points, by their type, and for items, by type
 * and rarity. Both fall back to a more general picture where no special one is found.
 */
#include "account/economy/RewardPictures.h"

#include "data/tables/IconTables.h"
#include "text/GameResourceDescTool.h"

namespace game {

String RewardPictures::OfPoint(GameResourceType type) {
    using enum GameResourceType;
    switch (type) {  // won, but never paid with: purses don't know them
        case HeroExp:
            return "Item_Icon_HeroExp";
        case CookExp:
            return "Item_Icon_CookExp";
        case AlcExp:
            return "Item_Icon_AlcExp";
        case GuildExp:
            return "Item_Icon_GuildExp";
        default:
            break;
    }
    const String small = GameResourceDescTool::BuildPointSmallSprName(type);
    // Types without a small sprite get the picture of the team's experience, so the name is never
    // empty.
    return small.empty() ? String("Item_Icon_TeamExp") : small;
}

/// Most things look the same in every rarity.
String RewardPictures::OfItem(int32_t itemType, int32_t rarity) {
    const ItemIconTable& pictures = ItemIconTable::Instance();
    const String& ofRarity = pictures.GetSpriteName(itemType, rarity);
    // Getting the default sprite back means that this rarity has no picture of its own; only then
    // is the type asked for alone.
    return ofRarity == pictures.defaultSpriteName ? pictures.GetSpriteName(itemType) : ofRarity;
}

}  // namespace game
