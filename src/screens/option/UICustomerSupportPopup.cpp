/*
 * A popup with three pages: the questions of a category, the answer to one of them, and a page for
 * writing a letter. Show calls Init, which hides what has no address or link and chooses the first
 * tab. After that the events change the category, the question or the mode, and Refresh redraws
 * the popup from these three. Texts are found by keys that may hold a region or a language, with a
 * default for each, and are filled in with the player's and the device's data before they go into
 * a link.
 */
#include "screens/option/UICustomerSupportPopup.h"

#include <cstring>

#include "account/team/Session.h"
#include "content/CdnConfig.h"
#include "content/CdnConfigManager.h"
#include "core/ByItself.h"
#include "core/DeviceInfo.h"
#include "core/GlobalSaveData.h"
#include "core/SystemLanguageUtil.h"
#include "data/BalanceManager.h"
#include "data/GuideRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIScrollView.h"
#include "platform/Auth.h"
#include "platform/PlatformPlugin.h"
#include "screens/startup/UIOptionAuthPopup.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UITab.h"

namespace game {

MEMBERS(UICustomerSupportListElem, labelSubject)
MEMBERS(UICustomerSupportList)
MEMBERS(UICustomerSupportPopup, categoryTab, list, faqItemListRoot, faqFragmentRoot, mailFragmentRoot, couponRoot, labelFaqSubject,
        labelFaqBody, labelMailAddress, faqBodyScrollView)
METHODS(UICustomerSupportPopup, OnEvent_FaqCategorySelect, OnEvent_FaqElemClick, OnEvent_FaqCloseClick, OnEvent_MailClick,
        OnEvent_CouponClick)

namespace {

// Init looks for a tab by this name, and OnEvent_FaqCategorySelect tells the mail page from the
// question lists by it.
constexpr const char* MailCategory = "CsFaqCategoryMail";

// Only the first place is replaced, and a text without it comes back as it was. The mail link
// relies on this: a second "%40" stays escaped.
String Replaced(const String& text, std::string_view what, std::string_view with) {
    std::string changed(text.View());
    const size_t at = changed.find(what);
    return at == std::string::npos ? text : String(changed.replace(at, what.size(), with));
}

}  // namespace

void UICustomerSupportListElem::OnRefresh() {
    if (labelSubject && Source()) labelSubject->SetText(Localizer::LT(Source()->subjectKey));
}

UICustomerSupportPopup* UICustomerSupportPopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UICustomerSupportPopup>("Ui/Popup/CustomerSupportPopup", std::move(callback));
    if (popup) popup->Init();
    return popup;
}

void UICustomerSupportPopup::Init() {
    const CustomerSupportBalanceData* data = BalanceManager::GetCustomerSupportBalanceData();
    // As a size_t a negative index becomes huge, so one comparison refuses -1 as well as an index
    // past the end. The popup then chooses no tab.
    if (!data || !categoryTab || size_t(data->initialCategoryIndex) >= data->faqCategories.size()) return;
    const String address = TryLocalizeSpecial(data->mailAddressKey);
    Write(labelMailAddress, address);
    // The coupon button needs only a text under its key, while the mail tab further down needs one
    // that is not empty.
    game::Show(couponRoot, !TryLocalizeSpecial(data->couponUrl).IsNull());
    const auto* letters = categoryTab->GetTabConfigBySource(MailCategory);
    if (letters) game::Show(letters->gameObject, !address.empty());
    categoryTab->Init(data->faqCategories[size_t(data->initialCategoryIndex)]->nameKey);
}

// The category is found by its name key whenever it is needed. Null when no category bears the
// chosen name, and the list is then filled with nothing.
const CustomerSupportFaqCategoryData* UICustomerSupportPopup::CurrentFaqCategoryData() const {
    if (const CustomerSupportBalanceData* data = BalanceManager::GetCustomerSupportBalanceData())
        for (const auto& category : data->faqCategories)
            if (category->nameKey == _currCategoryName) return category.get();
    return nullptr;
}

void UICustomerSupportPopup::OnEvent_FaqCategorySelect(const String& name) {
    // Choosing the same tab again changes nothing, so an answer that is open stays open.
    if (name == _currCategoryName) return;
    // Must be kept before Refresh, which finds the questions by this name.
    _currCategoryName = name;
    _mode = name == MailCategory ? Mode::MailFragment : Mode::FaqItemList;
    Refresh();
}
void UICustomerSupportPopup::OnEvent_FaqElemClick(UICustomerSupportListElem& element) {
    // The list was filled with pointers to records that the balance data holds, so this points to
    // such a record and not to the row.
    _currFaqItemData = element.Source();
    _mode = Mode::FaqFragment;
    Refresh();
}
// Cancel is answered with false and brings the list of questions back; every other result is
// answered with true. Refresh decides which of the two a touch outside sends.
void UICustomerSupportPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    const bool isBack = result == UIPopupResult::Cancel;
    if (isBack) OnEvent_FaqCloseClick();
    answer(!isBack);
}
void UICustomerSupportPopup::OnEvent_FaqCloseClick() {
    _mode = Mode::FaqItemList;
    // It lasts until the function returns, so it has to stand before Refresh to cover it.
    const ByItself happens;  // the next question stands below the one that he has read
    Refresh();
}

void UICustomerSupportPopup::Refresh() {
    // While an answer is open, a touch outside counts as Cancel, which CheckWhenClose turns into a
    // step back. On the other pages it closes the popup.
    outsideTouchResult = _mode == Mode::FaqFragment ? UIPopupResult::Cancel : UIPopupResult::Close;
    const auto show = [this](const Ref<GameObject>& page, Mode mode) {
        // A page is active only in its own mode, so no two of them show together.
        if (page) page->SetActive(_mode == mode);
    };
    show(faqItemListRoot, Mode::FaqItemList);
    show(faqFragmentRoot, Mode::FaqFragment);
    show(mailFragmentRoot, Mode::MailFragment);
    if (_mode == Mode::FaqItemList && list) {
        List<const CustomerSupportFaqItemData*> questions;
        // Without a category the list still gets its empty source, so no questions of the former
        // tab remain.
        if (const CustomerSupportFaqCategoryData* category = CurrentFaqCategoryData())
            for (const auto& item : category->items) questions.push_back(item.get());
        list->SetSourceList(questions).Renew();
    } else if (_mode == Mode::FaqFragment && _currFaqItemData) {
        labelFaqSubject->SetText(LocalizeSpecial(_currFaqItemData->subjectKey));
        // Some advice holds only where a company can move to another account.
        const String linked = TryLocalizeSpecial(_currFaqItemData->subjectKey + "_WhereLinked");
        // The keys grow from the subject's: "Q1" has its answer under "Q1_Text", and
        // "Q1_WhereLinked" is added after a space if that text exists and the linking is offered.
        labelFaqBody->SetText(LocalizeSpecial(_currFaqItemData->subjectKey + "_Text") +
                              (linked.IsNull() || !UIOptionAuthPopup::IsOffered() ? String(Empty) : " " + linked));
        // Otherwise a new answer would open as far down as the last one was scrolled.
        faqBodyScrollView->ResetPosition();
    }
}

// ---- writing to somebody ----

void UICustomerSupportPopup::OnEvent_MailClick() {
    const CustomerSupportBalanceData* data = BalanceManager::GetCustomerSupportBalanceData();
    if (!data) return;
    // The values are filled in unescaped and the whole text is escaped once after that. Escaping
    // them before, too, would turn a "%20" into "%2520".
    const auto text = [](const String& key) { return EscapeURL(FormatWithAutoParams(LocalizeSpecial(key), false).View()); };
    // The address comes from downloaded texts: nothing in it may add receivers or files to the letter.
    const String to = Replaced(EscapeURL(LocalizeSpecial(data->mailAddressKey).View()), "%40", "@");
    // Only the first "@" is given back: "a@b,c@d" becomes "a@b%2Cc%40d", which is still a single
    // receiver.
    OpenAddress(Format("mailto:{0}?subject={1}&body={2}", to, text(data->mailSubjectKey), text(data->mailBodyKey)));
}
void UICustomerSupportPopup::OnEvent_CouponClick() {
    // Here the text is itself a link whose own signs must keep their meaning, so only the values
    // put into it are escaped.
    if (const CustomerSupportBalanceData* data = BalanceManager::GetCustomerSupportBalanceData())
        OpenAddress(FormatWithAutoParams(LocalizeSpecial(data->couponUrl), true));
}

String UICustomerSupportPopup::LocalizeSpecial(const String& key) {
    const String text = TryLocalizeSpecial(key);
    return text.IsNull() ? Localizer::LT(key) : text;
}

// Each call settles one placeholder, the region first. With region "eu",
// "M_{{Region}}_{{Language}}" is tried as "M_eu_" with the current language, then as
// "M_eu_default", and only then as "M_default_" with the language and "M_default_default". So the
// player's own region with the default language wins over the default region with his own
// language.
String UICustomerSupportPopup::TryLocalizeSpecial(const String& key) {
    constexpr std::string_view Region = "{{Region}}", Language = "{{Language}}";
    if (key.View().find(Region) != std::string_view::npos) {
        const CdnRegionConfig* region = CdnConfigManager::Instance().SelectedRegionConfig();
        const String own = region ? TryLocalizeSpecial(Replaced(key, Region, region->region_id.View())) : String();
        return own.IsNull() ? TryLocalizeSpecial(Replaced(key, Region, "default")) : own;
    }
    if (key.View().find(Language) != std::string_view::npos) {
        const SystemLanguageId language = Localizer::CurLanguage();
        const String own = Replaced(key, Language, EnumNames(&language)->NameOf(int32_t(language)));
        return Localizer::Contains(own) ? Localizer::LT(own) : TryLocalizeSpecial(Replaced(key, Language, "default"));
    }
    // Null means that there is no such text, which callers tell from a text that is there but
    // empty.
    return Localizer::Contains(key) ? Localizer::LT(key) : String();
}

// Texts name the values by their place: {0} model, {1} system, {2} team id, {3} name and number,
// {4} way of signing in, {5} region. A new value belongs at the end, or the texts would show the
// wrong ones. A team "Ann" with number 7 is "Ann#7", or "Ann%237" when escaped.
String UICustomerSupportPopup::FormatWithAutoParams(const String& format, bool escape) {
    const TeamSchema& team = Team();
    const auto signedInBy = SDK::Auth::AuthType(GlobalSaveData::Instance().AuthType());
    const CdnRegionConfig* region = CdnConfigManager::Instance().SelectedRegionConfig();
    const auto value = [escape](const String& text) { return escape ? EscapeURL(text.View()) : text; };
    return Format(format, value(DeviceInfo::Model()), value(DeviceInfo::OperatingSystem()), value(team._id),
                  value(Format("{0}#{1}", team.name, team.nameNo)), value(EnumNames(&signedInBy)->NameOf(int32_t(signedInBy))),
                  value(region ? region->region_name : String(Empty)));
}

// Works byte by byte, so a letter of two bytes in UTF-8 becomes two codes: "é" gives "%C3%A9".
String UICustomerSupportPopup::EscapeURL(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        const bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || std::strchr("-_.~", c);
        // strchr also finds the zero that ends its list, so a zero byte would pass as plain; the
        // second test sends it on to become "%00".
        if (plain && c) {
            escaped += c;
            continue;
        }
        char code[4];
        // Without the cast a byte above 127 could be a negative number and print as eight digits.
        // The buffer holds just "%", two digits and the closing zero.
        std::snprintf(code, sizeof code, "%%%02X", uint8_t(c));
        escaped += code;
    }
    return escaped;
}

}  // namespace game
