// What would go wrong in shops and draws without a word.

#include "engine/json/Json.h"
#include "tools/content/Command.h"

namespace content {
namespace {

using namespace engine;

using Faults = std::vector<std::string>;
// Compared with the op of a cost and with the type of a product.
constexpr int Cost = 1, Item = 400;

/// Whoever pays it would get it.
void CheckCost(const Json& cost, const std::string& place, Faults& faults) {
    // A cost that is no object passes without a word.
    if (cost.IsObject() && cost["op"].Int() != Cost)
        faults.push_back(place + ": a cost needs \"op\": 1. Without it the player is given what he should pay");
}

// Tests the costs first, then holds the packs of both tables against their chances, which are
// keyed by the number of the rarity group written as text.
void CheckDraw(const Json& draw, Faults& faults) {
    const std::string place = "data/GotchaBalanceData.json: draw " + std::to_string(draw["gotchaId"].Int());
    for (const Json& cost : draw["costs"]) CheckCost(cost, place, faults);
    for (const char* name : {"table", "guaranteeTable"}) {
        const Json& chances = draw[name]["groupChances"];
        // A table without chances isn't judged. With no keys to find, each of its packs would be
        // reported.
        if (!chances.IsObject() || chances.size() == 0) continue;
        // Chances for "1" and "2" with packs of groups 1, 2 and 3 give one fault, for group 3.
        for (const Json& pack : draw[name]["groupPacks"])
            if (!chances.Has(std::to_string(pack["rarityGroup"].Int())))
                faults.push_back(place + ": " + name + " has no chance for rarity group " + std::to_string(pack["rarityGroup"].Int()) +
                                 " in \"groupChances\", so it is never drawn");
    }
}

// Prices get the same test as the costs of a draw. The flag canSelectEquipOps belongs to the
// group, so each product in it has to fit.
void CheckShop(const Json& shop, Faults& faults) {
    for (const Json& group : shop["groups"]) {
        const std::string place = "data/ItemBalanceData.json: shop " + std::to_string(shop["shopType"].Int()) + ", group " +
                                  std::string(group["groupKey"].Text());
        for (const Json& table : group["productCandidateTables"])
            for (const Json& product : table["products"]) {
                CheckCost(product["price"], place, faults);
                const int type = product["item"]["itemType"].Int();
                // A product whose type isn't 400 passes whatever its item is. One of type 400
                // needs an item from 1 to 24999: in a group with canSelectEquipOps, item 25000 is
                // a fault, and so is item 0.
                const bool isEquipment = product["type"].Int() != Item || (type > 0 && type < 25000);
                if (group["canSelectEquipOps"].Bool() && !isEquipment)
                    faults.push_back(place + ": \"canSelectEquipOps\" is for equipment and draws. Nobody could buy item " +
                                     std::to_string(type));
            }
    }
}

/// Letters and accounts name a step of a growing product by its place.
void CheckSteps(const Json& product, Faults& faults) {
    // Places count from 0. Steps with idx 0, 2 and 2 give one fault, for the step at place 1.
    int place = 0;
    for (const Json& step : product["growRewards"]) {
        if (const int idx = step["idx"].Int(); idx != place)
            faults.push_back("data/ItemBalanceData.json: product " + std::string(product["productId"].Text()) + ": growRewards[" +
                             std::to_string(place) + "] has \"idx\": " + std::to_string(idx) + ", which must be its place in the list");
        ++place;
    }
}

const Checker market("market", [](const std::string& source) {
    Faults faults;
    // Notes why a file couldn't be read and hands back null. The caller then skips what depends on
    // that file and still goes on to the other one.
    const auto read = [&](const char* file) {
        String error;
        const Ptr<const Json> json = Json::Load(source + "/data/" + file, &error);
        if (!json) faults.push_back(std::string(error.View()));
        return json;
    };
    if (const auto draws = read("GotchaBalanceData.json"))
        for (const Json& draw : (*draws)["gotchas"]) CheckDraw(draw, faults);
    if (const auto items = read("ItemBalanceData.json")) {
        for (const Json& shop : (*items)["shopDatas"]) CheckShop(shop, faults);
        for (const Json& product : (*items)["cashShopProductDatas"]) CheckSteps(product, faults);
    }
    return faults;
});

}  // namespace
}  // namespace content
