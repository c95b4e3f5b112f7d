#pragma once

#include "data/ShopRecords.h"
#include "screens/parts/flow/RequestSequence.h"
#include "ui/UIPopupBase.h"

namespace game {

/// Buys so many pieces of one thing at a counter. The popup asks how many, and for whom; then the server.
///
/// Boxes whose content is shown by a popup, and costumes that are put on at once, report a second time when that is over.
class BuyShopProductSequence : public RequestSequence {
public:
    /// `onViewChange` hears when the player leaves to make room in his bag. `selectedRaceType`: for whom the box before this one was,
    /// or whose cards somebody came for.
    static void Run(const Ptr<ShopSchema>& shopSchema, const Ptr<GameResourceData>& gameResourceData, ResultCallback callback,
                    Func<void()> onViewChange = nullptr, int32_t selectedRaceType = 0);
    BuyShopProductSequence(const Ptr<ShopSchema>& shopSchema, const Ptr<GameResourceData>& gameResourceData, Func<void()> onViewChange);
    /// Its discount is in force.
    bool IsDiscountProduct() const;

protected:
    void Ask(ResultCallback report) override;
    void Execute(ResultCallback report) override;
    bool HandleError(GameResponseType type) override;

private:
    const ShopData* Data() const;
    bool RefuseEarly(const ResultCallback& report) const;
    void CheckAnswer(const ResultCallback& report, UIPopupResult result, int32_t count, int32_t race);
    void Present(const ResultCallback& report, const GameResources& rewards, const List<GameResources>& draws) const;
    void OfferToWear(const ResultCallback& report) const;

    Ptr<ShopSchema> _shopSchema;
    Ptr<GameResourceData> _originalGameResourceData, _clonedGameResourceData;  // as it hangs there; as the player wants it
    int32_t _buyCount = 1, _selectedRaceType = 0;
    int64_t _lastResetTime = 0, _lastRefreshTime = 0, _lastOpenTime = 0;
    bool _isDiscountFlag = false;
    Func<void()> _onViewChange;
};

/// New goods at once, for a price.
class ResetShopSequence : public RequestSequence {
public:
    static void Run(int32_t shopType, ResultCallback callback);
    explicit ResetShopSequence(int32_t shopType) : _shopType(shopType) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t _shopType;
};

}  // namespace game
