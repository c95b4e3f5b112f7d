#include "account/economy/RewardPictures.h"

#include "data/tables/IconTables.h"
#include "text/GameResourceDescTool.h"

namespace game {

String RewardPictures::OfPoint(GameResourceType type) {
    const String small = GameResourceDescTool::BuildPointSmallSprName(type);
    return small.empty() ? String("Item_Icon_TeamExp") : small;  // all kinds of practice look alike
}

/// Most things look the same in every rarity.
String RewardPictures::OfItem(int32_t itemType, int32_t rarity) {
    const ItemIconTable& pictures = ItemIconTable::Instance();
    const String& ofRarity = pictures.GetSpriteName(itemType, rarity);
    return ofRarity == pictures.defaultSpriteName ? pictures.GetSpriteName(itemType) : ofRarity;
}

}  // namespace game
