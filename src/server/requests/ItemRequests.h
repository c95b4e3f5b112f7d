#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct GameResourceApplyParam;
struct GameResourceData;
struct ItemSchema;

namespace GameRequest {

/// Equips items on a hero in one equipment preset (presetIdx), one unit per item and slot.
struct EquipItem {
    struct RequestUnit {
        String itemId;
        int32_t slot = 0;
        static const RecordType Type;
    };
    struct ResponseUnit {
        Ptr<RequestUnit> reqUnit;
        static const RecordType Type;
    };
    struct RequestData {
        String actorId;
        int32_t presetIdx = 0;
        List<Ptr<RequestUnit>> units;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<ResponseUnit>> units;
        static const RecordType Type;
    };
    GAME_REQUEST(EquipItem, GameRequestOption::NoOption)
};

/// Takes items off a hero in one preset.
struct UnequipItem {
    struct RequestUnit {
        String itemId;
        int32_t slot = 0;
        static const RecordType Type;
    };
    struct ResponseUnit {
        Ptr<RequestUnit> reqUnit;
        static const RecordType Type;
    };
    struct RequestData {
        String actorId;
        int32_t presetIdx = 0;
        List<Ptr<RequestUnit>> units;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<ResponseUnit>> units;
        static const RecordType Type;
    };
    GAME_REQUEST(UnequipItem, GameRequestOption::NoOption)
};

/// Sets the lock flag of an item (locked true locks, false unlocks).
struct LockItem {
    struct RequestData {
        String itemId;
        bool locked = false;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(LockItem, GameRequestOption::NoOption)
};

/// Enchants an item with material items.
struct EnchantItem {
    struct MaterialData {
        String _id;
        int32_t count = 0;
        static const RecordType Type;
    };
    struct RequestData {
        String itemId;
        List<Ptr<MaterialData>> materialDatas;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t randSeed = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EnchantItem, GameRequestOption::NoOption)
};

/// Upgrades the item matItemId itself: on OK the caller takes the upgrade costs of the item upgrade data for the item's type and rarity,
/// raises its rarity by one and resets its level to 1 and its experience to 0.
struct UpgradeItem {
    struct RequestData {
        String matItemId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(UpgradeItem, GameRequestOption::NoOption)
};

/// Tries to raise an item's awakening level with a material item.
struct LevelUpItemAwakeningLevel {
    struct RequestData {
        String itemId;
        String matId;
        static const RecordType Type;
    };
    struct ResponseData {
        bool success = false;
        static const RecordType Type;
    };
    GAME_REQUEST(LevelUpItemAwakeningLevel, GameRequestOption::NoOption)
};

/// Enchants the potential option at index targetIdx of an item with a material item.
struct EnchantItemPotential {
    struct RequestData {
        String itemId;
        String matId;
        int32_t targetIdx = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t enchantedOp = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EnchantItemPotential, GameRequestOption::NoOption)
};

/// Recharges an item's potential-enchant durability.
struct ChargeItemPotenEncDur {
    struct RequestData {
        String itemId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChargeItemPotenEncDur, GameRequestOption::NoOption)
};

/// Re-rolls an item's options.
struct TryItemOpChangeNormal {
    struct RequestData {
        String itemId;
        static const RecordType Type;
    };
    struct ResponseData {
        List<int32_t> changedOps;
        static const RecordType Type;
    };
    GAME_REQUEST(TryItemOpChangeNormal, GameRequestOption::NoOption)
};

/// Re-rolls one option (targetIdx) of an item.
struct TryItemOpChangeSpecial {
    struct RequestData {
        String itemId;
        int32_t targetIdx = 0;
        bool useMileage = false;
        static const RecordType Type;
    };
    struct ResponseData {
        List<int32_t> changedOps;
        static const RecordType Type;
    };
    GAME_REQUEST(TryItemOpChangeSpecial, GameRequestOption::NoOption)
};

/// Ends an option change: changeToNewOp true takes the newly drawn options, false keeps the old ones.
struct ConfirmItemOp {
    struct RequestData {
        String itemId;
        bool changeToNewOp = false;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ConfirmItemOp, GameRequestOption::NoOption)
};

/// Recharges an item's option-change durability.
struct ChargeItemOpDur {
    struct RequestData {
        String itemId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChargeItemOpDur, GameRequestOption::NoOption)
};

/// Crafts craftCount items of an item type, with the chosen hero bonus type and hero race and, where the recipe offers a choice of costs,
/// the chosen cost (customItemCostId).
struct CraftItem {
    struct RequestData {
        int32_t itemType = 0;
        int32_t selectedHeroBonusType = 0;
        int32_t selectedRaceType = 0;
        String customItemCostId;
        int32_t craftCount = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(CraftItem, GameRequestOption::NoOption)
};

/// Mixes items into a new one.
struct MixItem {
    struct RequestData {
        List<String> itemIds;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(MixItem, GameRequestOption::NoOption)
};

/// Disassembles items into materials.
struct DisassembleItems {
    struct RequestData {
        List<String> itemIds;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(DisassembleItems, GameRequestOption::NoOption)
};

/// The player's equipment collection: the collection screen asks for it only when the team cache holds no valid equipment collection, and
/// initialises the cache's collection with items.
struct GetEquipCollection {
    using RequestData = NoData;
    struct ResponseData {
        List<int32_t> items;
        static const RecordType Type;
    };
    GAME_REQUEST(GetEquipCollection, GameRequestOption::NoOption)
};

/// Fetches any item by id.
struct FindItemById {
    struct RequestData {
        String itemId;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<ItemSchema> item;
        static const RecordType Type;
    };
    GAME_REQUEST(FindItemById, GameRequestOption::NoOption)
};

/// Enlarges one bag (bagId) by one extension: on OK the flow raises cnt of the team's BagExtendSchema for that bag by one and takes the
/// extension's costs.
struct ExtendBagSize {
    struct RequestData {
        int32_t bagId = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ExtendBagSize, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
