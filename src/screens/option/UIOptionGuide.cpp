/*
 * Lists the guides of a category that are enabled for the player's region, and opens the chosen
 * one in a browser. Ways::guide opens the options with a guide's type; the first filling of the
 * list reads it from UIOption's parameter, moves to that guide and lets it glow. A click picks the
 * address for the current language, and OpenPage completes it if it is only a path.
 */
#include "screens/option/UIOptionGuide.h"

#include <utility>

#include "account/team/Session.h"
#include "content/CdnConfigManager.h"
#include "content/CdnSetting.h"
#include "core/SystemLanguageUtil.h"
#include "data/BalanceManager.h"
#include "data/GuideUtil.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "platform/PlatformPlugin.h"
#include "screens/option/UICustomerSupportPopup.h"
#include "screens/option/UIOption.h"
#include "screens/parts/menu/Ways.h"
#include "server/ServerSettings.h"
#include "showcase/UIEffectTexture.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIGuideListElem, labelGuideTitleName, labelGuideName, focusEffect)
MEMBERS(UIGuideList)
MEMBERS(UIOptionGuide, tabCategory, listGuide)
METHODS(UIOptionGuide, OnChangeGuideCategory, OnClickGuide)

namespace {

const Fills way([] { Ways::guide = [](int32_t type) { UIOption::Show({UIOption::OptionTapType::Guide, type}); }; });

std::string_view NameOf(SystemLanguageId language) {
    const char* name = EnumNames(&language)->NameOf(int32_t(language));
    return name ? name : "";
}
String Region() {
    const CdnRegionConfig* region = CdnSetting::UseCdn() ? CdnConfigManager::Instance().SelectedRegionConfig() : nullptr;
    // Without a content network or a chosen region, "kr" decides which guides are enabled and
    // which code the coupon page gets.
    return region ? region->region_id : String("kr");
}

}  // namespace

void OpenPage(const String& address) {
    if (address.empty()) return;
    // A colon marks a whole address. Anything else is a path, and "guide/a.html" is joined to the
    // place below with one slash, so it should not begin with its own.
    if (address.find(':') != String::npos) {
        OpenAddress(address);
        return;
    }
    // Servers without a content network hand the pages out themselves.
    const ServerSettings& servers = ServerSettings::Instance();
    const String place =
        CdnSetting::UseCdn() ? CdnSetting::resourceUrl() : Format("{0}://{1}:{2}", servers.scheme, servers.entryHost, servers.entryPort);
    OpenAddress(Format("{0}/{1}", place, address));
}

void UIGuideListElem::OnRefresh() {
    if (!Source()) return;
    // The null pointer only picks the right EnumNames by its type. A type named "Coupon" leads to
    // the texts "GuideTitleName_Coupon" and "GuideName_Coupon".
    const String topic = EnumNames(static_cast<GuideType*>(nullptr))->NameOf(Source()->type);
    Write(labelGuideTitleName, Localizer::LT("GuideTitleName_" + topic));
    Write(labelGuideName, Localizer::LT("GuideName_" + topic));
    // A row that gets another guide must not keep the former one's glow.
    HideFocusEffect();
}
void UIGuideListElem::SpawnFocusEffect() {
    if (!Source() || !focusEffect) return;
    focusEffect->Object().SetActive(true);
    focusEffect->Spawn("glow");
}
void UIGuideListElem::HideFocusEffect() {
    if (focusEffect) focusEffect->Object().SetActive(false);
}

void UIOptionGuide::OnChangeGuideCategory(const String& name) {
    const GuideBalanceData* data = BalanceManager::Get<GuideBalanceData>();
    if (!data || !listGuide) return;
    int32_t category = int32_t(GuideCategoryType::All);
    // An unknown name shows all guides. The value is set again, so that nothing Parse may have
    // left in it counts.
    if (!EnumNames(static_cast<GuideCategoryType*>(nullptr))->Parse(name, category)) category = int32_t(GuideCategoryType::All);
    const String region = Region();
    List<Ptr<GuideData>> guides = Empty;
    for (const auto& group : data->guideGroupDatas)
        if (category == int32_t(GuideCategoryType::All) || group->category == category)
            for (const auto& guide : group->guideDatas)
                if (GuideUtil::IsGuideEnabled(*guide, region)) guides.push_back(guide);
    listGuide->SetSourceList(guides).Renew();

    const UIOption::Param* opened = UIOption::UIOptionParam();
    // The exchange stands first, so the first filling uses up the flag even when no guide is
    // wanted. Later changes of category do not move the list or light a guide again.
    if (!std::exchange(_isFirstTime, false) || !opened || opened->focusGuideType == -1) return;
    // Follows Renew, because it searches the new rows and their refresh turns the glow off. The
    // row that answers true is the wanted one.
    listGuide->Focus([wanted = opened->focusGuideType](UIGuideListElem& elem) {
        if (elem.Source()->type != wanted) return false;
        elem.SpawnFocusEffect();
        return true;
    });
}

void UIOptionGuide::OnClickGuide(UIGuideListElem& elem) {
    if (!elem.Source()) return;
    const SystemLanguageId language = Localizer::CurLanguage();
    const String* found = elem.Source()->urlByLanguage.Find(SystemLanguageUtil::GetLanguageCodeBySystemLanguage(language));
    // Without an address for this language it stays empty, and OpenPage then opens nothing.
    String address = found ? *found : String(Empty);
    if (GuideType(elem.Source()->type) == GuideType::Coupon) {
        const GuideBalanceData& data = *BalanceManager::Get<GuideBalanceData>();
        // The coupon page's address has places for the region code {0}, the team's name {1} and
        // the language code {2}. The name is escaped, since a space or "&" in it would break the
        // link.
        address = Format(address, GuideUtil::GetCouponUrlRegionCode(data, Region()), UICustomerSupportPopup::EscapeURL(Team().name.View()),
                         GuideUtil::GetCouponUrlLanguageCode(data, NameOf(language)));
    }
    OpenPage(address);
}

}  // namespace game
