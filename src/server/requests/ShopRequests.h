#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct CashShopProductSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct MailSchema;
struct ShopEventSchema;
struct ShopSchema;
struct Tuple2;

namespace GameRequest {

/// Opens a shop whose opening condition was met.
struct OpenShop {
    struct RequestData {
        String guildId;
        int32_t shopType = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<ShopSchema> newShop;
        static const RecordType Type;
    };
    GAME_REQUEST(OpenShop, GameRequestOption::NoOption)
};

/// Fetches a shop's current state, letting the server renew its products when their time has come.
struct RefreshShop {
    struct RequestData {
        String guildId;
        int32_t shopType = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<ShopSchema> newShop;
        bool refreshed = false;
        static const RecordType Type;
    };
    GAME_REQUEST(RefreshShop, GameRequestOption::NoOption)
};

/// Renews a shop's products at once (request flow ResetShopSequence).
struct ResetShop {
    struct RequestData {
        String guildId;
        int32_t shopType = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> products;
        static const RecordType Type;
    };
    GAME_REQUEST(ResetShop, GameRequestOption::NoOption)
};

/// Buys buyCnt times the product productId (the product's tag) of a shop.
struct BuyShopProduct {
    struct RequestData {
        String guildId;
        int32_t shopType = 0;
        int32_t productId = 0;
        int32_t buyCnt = 0;
        int32_t selectedHeroBonusType = 0;
        int32_t selectedRaceType = 0;
        int64_t lastResetTime = 0;
        int64_t lastRefreshTime = 0;
        int64_t lastOpenTime = 0;
        bool isDiscountFlag = false;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(BuyShopProduct, GameRequestOption::NoOption)
};

/// The current shop events.
struct GetShopEvents {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<ShopEventSchema>> shopEvents;
        static const RecordType Type;
    };
    GAME_REQUEST(GetShopEvents, GameRequestOption::NoOption)
};

/// Sells items: from the bag one item id with the amount to sell (SellItemInBagSequence), from the equipment screen several item ids with
/// count 1 (SellItemInEquipSequence).
struct SellItem {
    struct RequestData {
        List<String> itemIds;
        int32_t count = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SellItem, GameRequestOption::NoOption)
};

/// Performs the exchange exchangeId count times.
struct Exchange {
    struct RequestData {
        int32_t exchangeId = 0;
        int32_t count = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(Exchange, GameRequestOption::NoOption)
};

/// Lets the server renew the monthly shop when its period has turned.
struct RefreshMonthlyShop {
    using RequestData = NoData;
    struct ResponseData {
        bool refreshed = false;
        static const RecordType Type;
    };
    GAME_REQUEST(RefreshMonthlyShop, GameRequestOption::NoOption)
};

/// Buys the product of monthly shop slot slotId, paying with the slot's cost option costId.
struct BuyMonthlyShopProduct {
    struct RequestData {
        int32_t slotId = 0;
        int32_t costId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(BuyMonthlyShopProduct, GameRequestOption::NoOption)
};

/// Replaces the product of a slot for a cost.
struct ResetMonthlyShopSlotByCost {
    struct RequestData {
        int32_t slotId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GameResourceData> newProduct;
        List<Ptr<Tuple2>> newCostDisRates;
        static const RecordType Type;
    };
    GAME_REQUEST(ResetMonthlyShopSlotByCost, GameRequestOption::NoOption)
};

/// The same with a free reset.
struct ResetMonthlyShopSlotByFree {
    struct RequestData {
        int32_t slotId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GameResourceData> newProduct;
        List<Ptr<Tuple2>> newCostDisRates;
        static const RecordType Type;
    };
    GAME_REQUEST(ResetMonthlyShopSlotByFree, GameRequestOption::NoOption)
};

/// Announces that the player is about to watch a rewarded ad to reset slot slotId.
struct StartWatchingMonthlyShopSlotAd {
    struct RequestData {
        int32_t slotId = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(StartWatchingMonthlyShopSlotAd, GameRequestOption::NoOption)
};

/// Replaces the product of a slot after a watched ad.
struct ResetMonthlyShopSlotByAd {
    struct RequestData {
        int32_t slotId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        bool shouldIncreaseCnt = false;
        Ptr<GameResourceData> newProduct;
        List<Ptr<Tuple2>> newCostDisRates;
        static const RecordType Type;
    };
    GAME_REQUEST(ResetMonthlyShopSlotByAd, GameRequestOption::NoOption)
};

/// Buys amount gacha coins.
struct ChargeGotchaCoin {
    struct RequestData {
        int32_t amount = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChargeGotchaCoin, GameRequestOption::NoOption)
};

/// Buys count charges of pet coins.
struct ChargePetCoin {
    struct RequestData {
        int32_t count = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChargePetCoin, GameRequestOption::NoOption)
};

/// Buys amount paid chess coins for crystals at the chess balance data's crystal price per coin.
struct ChargeChessPaidCoin {
    struct RequestData {
        int32_t id = 0;
        int32_t amount = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChargeChessPaidCoin, GameRequestOption::NoOption)
};

/// Hands in a store's receipt for something that was bought with money. Each receipt counts once, for whoever hands it in. What was bought
/// comes by letter.
struct BuyCashShopProduct {
    struct RequestData {
        String receipt;
        int32_t actorCardRaceType = 0;  // whose cards, where the product leaves that to the buyer
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<CashShopProductSchema> cashShopProduct;
        int32_t accumPoint = 0;  // of the event that adds purchases up
        List<Ptr<MailSchema>> newMails;
        static const RecordType Type;
    };
    GAME_REQUEST(BuyCashShopProduct, GameRequestOption::NoOption)
};

/// Buys a product at the store that the stand-in servers play. Other servers don't know it: there a device's own store gives the receipt.
struct BuyAtStandInStore {
    struct RequestData {
        String productId;
        static const RecordType Type;
    };
    struct ResponseData {
        String receipt;
        static const RecordType Type;
    };
    GAME_REQUEST(BuyAtStandInStore, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
