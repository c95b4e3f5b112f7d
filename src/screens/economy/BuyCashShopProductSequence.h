#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

struct CashShopProductData;

/// Buys what costs money: at a store first, which gives a receipt, then at the server, which sends a letter.
///
/// The receipt is kept on this device until the server has taken it. One that is left over is handed in on the next arrival in the camp.
class BuyCashShopProductSequence : public RequestSequence {
public:
    static void Run(const String& productId, ResultCallback callback);
    explicit BuyCashShopProductSequence(const String& productId) : _productId(productId) {}
    /// From a purchase that was cut short.
    static void HandInLeftOver();

    /// The device's own store. Without one the stand-in servers play it; others know none, and the player is told.
    static inline Func<void(const String& productId, Func<void(const String& receipt)> done)> askStore;
    /// As the player reads it. Rows are written in the money of the region that they are for; the stand-in store serves readers of every
    /// language with one set of rows, and has a price list in the money of each (texts "StorePrice_...").
    static String PriceOf(const CashShopProductData& product);

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    static void HandIn(const String& productId, const String& receipt, int32_t race, const ResultCallback& report);

    String _productId;
    int32_t _race = 0;
};

}  // namespace game
