#pragma once

#include "data/GuideRecords.h"

namespace game {

/// What the operator's rows say for one region or language. Languages go by their names; "Default" is for all others.
struct GuideUtil {
    static bool IsGuideEnabled(const GuideData& guide, const String& regionId) { return !guide.disabledRegionList.Contains(regionId); }
    static bool ShouldShowWriteStoreReview(const GuideBalanceData& data, const String& regionId) {
        return data.regionsToShowWriteStoreReview.Contains(regionId);
    }
    static String GetOfficialWebSiteUrl(const GuideBalanceData& data, std::string_view language) {
        return Spoken(data.officialWebSiteUrlByLanguageMap, language);
    }
    static String GetCouponUrlLanguageCode(const GuideBalanceData& data, std::string_view language) {
        return Spoken(data.couponUrlLanguageCodeMap, language);
    }
    static int32_t GetCouponUrlRegionCode(const GuideBalanceData& data, const String& region) {  // -1: it has none
        const int32_t* code = data.couponUrlRegionCodeMap.Find(region);
        return code ? *code : -1;
    }

private:
    static String Spoken(const Dict<String, String>& texts, std::string_view language) {
        const String* own = texts.Find(String(language));
        const String* found = own ? own : texts.Find("Default");
        return found ? *found : String(Empty);
    }
};

}  // namespace game
