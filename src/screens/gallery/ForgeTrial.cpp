#include <algorithm>
#include <stdexcept>
#include <string>

#include "account/hero/ThingUse.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/app/Driver.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/item/ForgeView.h"
#include "screens/item/UIForgeScenePopup.h"
#include "screens/parts/item/UIForgeQuickMenuPopup.h"
#include "ui/ViewLoader.h"

// Every mode of the forge without a way there: "forge OpChange" in a script opens it on the player's first thing that suits it.

namespace game {
namespace {

using Menu = UIForgeQuickMenuPopup;

bool IsGear(const ItemSchema& item) { return IsPlainGear(item.type); }
bool HasTwin(const ItemSchema& item) {
    return std::ranges::any_of(Team().items, [&](const auto& other) {
        return other->type == item.type && other->_id != item._id && !other->IsEquipped() && !other->locked;
    });
}
bool CanGrow(const ItemSchema& item) { return Menu::IsEnchantAvalilable(item) && item.level < item.CachedMaxLevel(); }
bool IsGrown(const ItemSchema& item) {
    return ItemRows().CanUpgradeItem(item.type, item.rarity, item.level) == ItemBalanceData::CanUpgradeItemResult::Ok;
}
bool CanAwaken(const ItemSchema& item) { return ItemSchemaUtil::CanAwakening(item.type, item.awkLevel) && HasTwin(item); }
bool HasOption(const ItemSchema& item, bool (*can)(const ItemSchema&, int32_t)) {
    for (int32_t i = 0; i < int32_t(item.ops.size()); ++i)
        if (can(item, i)) return true;
    return false;
}
bool CanBeStronger(const ItemSchema& item) { return HasOption(item, ItemSchemaUtil::CanEnchantItemPotential); }
bool CanChange(const ItemSchema& item) {
    return Menu::IsOpChangeAvailable(item) && HasOption(item, [](const ItemSchema& one, int32_t i) {
        return ItemSchemaUtil::CanChangeItemOpSpecial(one, i) &&
               !ItemSchemaUtil::GetOpChangeCandidateIdxs(one.type, one.heroBonus, one.ops, i).empty();
    });
}

struct Mode {
    const char* name;
    bool (*isOfKind)(const ItemSchema&);
    bool (*suits)(const ItemSchema&);
};
bool IsRune(const ItemSchema& item) { return ItemTypeUtil::IsRune(item.type); }
bool IsElStone(const ItemSchema& item) { return ItemTypeUtil::IsElStone(item.type); }
bool IsPet(const ItemSchema& item) { return ItemTypeUtil::IsPet(item.type); }
const Mode modes[] = {
    {"Enchant", IsGear, CanGrow},
    {"Upgrade", IsGear, IsGrown},
    {"Awakening", IsGear, CanAwaken},
    {"PotenEnchant", IsGear, CanBeStronger},
    {"OpChange", IsGear, CanChange},
    {"RuneEnchant", IsRune, CanGrow},
    {"RuneUpgrade", IsRune, IsGrown},
    {"RuneAwakening", IsRune, CanAwaken},
    {"RunePotenEnchant", IsRune, CanBeStronger},
    {"RuneOpChange", IsRune, CanChange},
    {"ElStoneEnchant", IsElStone, CanGrow},
    {"PetEnchant", IsPet, CanGrow},
};

/// Grown as far as it goes, it is the main piece of something better.
bool IsReadyForMore(const ItemSchema& item) {
    return !Menu::FindUpgradeCraftDatas(item).empty() && item.level >= item.CachedMaxLevel() &&
           item.awkLevel >= ItemRows().itemAwakeningData->maxAwkLevel;
}

/// forge MODE [TYPE]: on a thing of that type, or on the first that suits the mode. From another mode the way leads back first. forge menu:
/// all ways of something that can become more.
const DriverStep forge("forge", [](const std::vector<std::string>& words) {
    ViewLoader& loader = ViewLoader::Instance();
    if (loader.IsLoading()) return false;
    if (loader.CurrentViewType() == ViewType::ForgeView) {
        loader.BackToPrev();
        return false;
    }
    const auto& items = Team().items;
    if (words.size() > 1 && words[1] == "menu") {  // the ways of something that can become more
        const auto item = std::ranges::find_if(items, [](const auto& one) { return IsReadyForMore(*one); });
        if (item == items.end()) throw std::runtime_error("nothing in the bag is ready for more");
        Menu::Show(*item);
        return true;
    }
    const auto param = std::make_shared<ForgeViewParam>();
    param->startupMode = words.size() > 1 ? words[1] : std::string();
    const int type = words.size() > 2 ? std::stoi(words[2]) : 0;
    const auto mode = std::ranges::find(modes, param->startupMode, &Mode::name);
    if (mode != std::end(modes)) {
        const auto item = std::ranges::find_if(items, [&](const auto& one) {
            return mode->isOfKind(*one) && (type != 0 ? one->type == type : mode->suits(*one)) && !one->locked;
        });
        if (item == items.end()) throw std::runtime_error("nothing in the bag suits " + words[1]);
        param->prevContextEquipId = (*item)->_id;
    }
    loader.Push(ViewType::ForgeView, param, Unasked());
    return true;
});

/// How it looks when something is raised by a rarity, in the forge that is open.
const PopupTrial upgrade("UIEffectItemUpgradeResult", +[] {
    ForgeView* view = ViewLoader::Instance().GetView<ForgeView>(ViewType::ForgeView);
    for (const auto& item : Team().items)
        if (const ItemUpgradeData* row = ItemRows().FindItemUpgradeData(item->type, item->rarity); view && row)
            return UIForgeScenePopup::Play(*view, item, UISoundType::ItemUpgrade, [] {},
                                           row->MakeCosts(item->type, item->rarity, item->heroes));
});

}  // namespace
}  // namespace game
