/*
 * Asks for consent to the terms and the privacy policy of a region, or just shows them. Show()
 * either calls back at once or opens the popup, whose texts are fetched while the player can
 * already tick. The arrival of the texts and each accepted tick lead to CheckAndClose(), which
 * stores the consent and closes as soon as all three conditions hold, in whatever order they came.
 */
#include "screens/startup/UIAccessTermsPopup.h"

#include "core/GlobalSaveData.h"
#include "engine/input/DoubleClick.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIScrollView.h"
#include "platform/Push.h"
#include "screens/startup/LoginViewCdnUtil.h"
#include "screens/startup/UIPushAgreementAlert.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIAccessTermsPopup, labelAccessTerms, labelPrivacy, scrollAccessTerms, scrollPrivacy, switcherByViewMode, switcherByTerms,
        switcherByPrivacy)
METHODS(UIAccessTermsPopup, OnToggleTerms, OnTogglePrivacy)

namespace {

/// Texts mark where older clients had to part them.
String WithoutMarks(const String& text) {
    constexpr std::string_view Mark = "<SPLIT_LINE>\r\n";
    std::string plain = text;
    // Each pass shortens the text, so the loop ends. "a<SPLIT_LINE>\r\nb" becomes "a\nb"; a mark
    // without that exact line end stays.
    for (size_t at; (at = plain.find(Mark)) != plain.npos;) plain.replace(at, Mark.size(), "\n");
    return plain;
}

}  // namespace

void UIAccessTermsPopup::Show(bool readOnly, Func<void()> callback) {
    const String region = LoginViewCdnUtil::TermsRegion();
    // `callback` may be empty only for reading: here it is called unchecked.
    if (!readOnly && GlobalSaveData::Instance().IsGrantedAccessTerms(region)) return callback();
    auto* popup = ShowFromResource<UIAccessTermsPopup>("_Prefab/AccessTermsPopup", [callback](UIPopupResult) {
        if (callback) callback();  // who only reads them waits for nothing
    });
    if (popup) popup->Init(readOnly, region);
}

void UIAccessTermsPopup::Init(bool readOnlyMode, const String& regionId) {
    readOnly = readOnlyMode;
    region = regionId;
    if (!readOnly) outsideTouchResult = UIPopupResult::None;
    Switch(switcherByViewMode, readOnly);
    Switch(switcherByTerms, false);
    Switch(switcherByPrivacy, false);
    // The answer may come after the popup is gone, hence a reference that is tested before use.
    const Ref<UIAccessTermsPopup> self = this;
    LoginViewCdnUtil::FetchTerms(*this, [self](const String& access, const String& personal) {
        if (self) self->SetTerms(access, personal);
    });
}

void UIAccessTermsPopup::SetTerms(const String& access, const String& personal) {
    Write(labelAccessTerms, WithoutMarks(access));
    Write(labelPrivacy, WithoutMarks(personal));
    downloaded = true;
    CheckAndClose();  // both may have been ticked meanwhile
}

void UIAccessTermsPopup::OnToggleTerms() { Toggle(terms, switcherByTerms); }
void UIAccessTermsPopup::OnTogglePrivacy() { Toggle(privacy, switcherByPrivacy); }
void UIAccessTermsPopup::Toggle(Consent& consent, const Ptr<UISwitcherByBool>& switcher) {
    const double now = GetWorld().Clock().unscaledTime;
    // The time is stored even for a tap that is ignored, so quick taps keep prolonging the pause.
    // Were DoubleClick 0.3, of taps at 1.0, 1.2 and 1.4 only the first would count. Each box has
    // its own time, so ticking one right after the other works.
    if (now - std::exchange(consent.touched, now) < DoubleClick) return;
    consent.isGiven = !consent.isGiven;
    Switch(switcher, consent.isGiven);
    CheckAndClose();
}

void UIAccessTermsPopup::CheckAndClose() {
    if (readOnly || granted || !downloaded || !terms.isGiven || !privacy.isGiven) return;
    // Has to be set before Close(), as CheckWhenClose() refuses until then; it also keeps a later
    // call from granting twice.
    granted = true;
    GlobalSaveData::Instance().GrantAccessTerms(region);
    if (SDK::Push::IsPushAllowed()) UIPushAgreementAlert::Show();
    Close();
}

}  // namespace game
