#pragma once

#include "screens/pvp/UIFlagPvpEntryInfo.h"
#include "screens/pvp/UIRankingPopupBase.h"
#include "server/requests/FlagPvpRequests.h"

namespace game {

/// Who stands where in a league, tier by tier.
class UIFlagPvpRankingPopup : public UIRankingPopupBase {
    COMPONENT(UIFlagPvpRankingPopup, UIRankingPopupBase)
public:
    /// `lastTier`: where whoever has no place now had his last one.
    static void Show(const Ptr<FlagPvpEntrySchema>& entry, int32_t lastTier = 0);
    void ShowLowerTier() { ChangeTier(-1); }
    void ShowHigherTier() { ChangeTier(1); }

protected:
    void RequestPage(bool isTop, int32_t page, int32_t place) override;
    void RequestTrend(int32_t place) override;
    int32_t Ranking() const override { return _tier; }
    int64_t TrendStart() const override;

private:
    void ChangeTier(int32_t step);
    bool HasPlace() const;
    void ShowEntries(const GameRequest::GetFlagPvpRankingPaged::ResponseData& page);
    void ShowOwn(bool isEmpty);

    Ref<UIFlagPvpEntryInfo> myEntryInfo;
    Ref<UIFlagPvpEntryList> listEntries;
    Ref<UILabel> labelTier;
    Ptr<FlagPvpEntrySchema> _entry;
    int32_t _tier = 1, _ownTotal = 0;
};

}  // namespace game
