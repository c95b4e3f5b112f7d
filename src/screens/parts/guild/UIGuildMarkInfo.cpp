/*
 * Shows one guild mark with its texts, icon and countdown, and runs the popup in which a mark is
 * chosen. Show fills the list and selects the guild's present mark; each selection is kept in
 * _selectedGuildMark and passed on to the info beside the list. When the popup is to close with
 * Yes, CheckWhenClose tests that kept mark against the guild.
 */
#include "screens/parts/guild/UIGuildMarkInfo.h"

#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIGuildMarkInfo, guildMarkIconSprite, labelRemainedExpireTime, switcherByExpired, labelFormatters, switchers)
MAY_LACK(UIGuildMarkInfo, labelRemainedExpireTime)
MEMBERS(UIGuildMarkListElem)
MEMBERS(UIGuildMarkList)
MEMBERS(UIGuildMarkSelectPopup, guildMarkList, guildMarkInfo, switcherIsOver)
METHODS(UIGuildMarkSelectPopup, OnEvent_GuildMarkSelect)

void UIGuildMarkInfo::OnRefresh() {
    // Both lambdas hold this local by reference, so they may be called only until OnRefresh
    // returns.
    const HouseThing mark{HouseThing::Mark, Source()};
    AnswerLayout([&mark](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::Name:
                return mark.Name();
            case LabelFormatterValueType::Desc:
                return mark.Desc();
            case LabelFormatterValueType::ExtendCost:
                return mark.ExtendCost();
            case LabelFormatterValueType::None:
                break;
        }
        return {};
    }, [&mark](LabelFormatterConditionType condition) {
        switch (condition) {
            case LabelFormatterConditionType::Always:
                return true;
            case LabelFormatterConditionType::HasGuildMark:
                return mark.IsOwned();
            case LabelFormatterConditionType::IsCurGuildMark:
                // Without a guild no mark is the current one; the test also guards the access
                // after it.
                return Team().guild && Team().guild->mark == mark.type;
            case LabelFormatterConditionType::HasExpireTime:
                return mark.ExpireTime() > 0;
            case LabelFormatterConditionType::HasExtendDuration:
                return mark.ExtendDuration() > 0;
        }
        return false;
    });
    if (guildMarkIconSprite) guildMarkIconSprite->SetSprite(mark.SpriteName());
    // Comes before the update, because the countdown skips a second that it has already drawn.
    // Another mark with just as many seconds left would otherwise keep the old state on screen.
    countdown.Restart();
    OnUpdate();
}

// Returns null when no popup came up. The guild must not be null, since its mark is read for the
// selection.
UIGuildMarkSelectPopup* UIGuildMarkSelectPopup::Show(const Ptr<GuildSchema>& guildSchema, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIGuildMarkSelectPopup>("Ui/Popup/Guild/GuildMarkSelectPopup", std::move(callback));
    if (!popup) return nullptr;
    popup->_guildSchema = guildSchema;
    if (!popup->guildMarkList) return popup;
    popup->guildMarkList->SetSourceList(GuildRows().activeGuildMarks).Renew();
    // The list is filled first, as there would be no row to find otherwise.
    popup->guildMarkList->SelectAndFocus([mark = guildSchema->mark](UIGuildMarkListElem& row) { return row.Source() == mark; });
    return popup;
}
// The mark is stored first, because CheckWhenClose later judges by it and not by what the list
// shows.
void UIGuildMarkSelectPopup::OnEvent_GuildMarkSelect(UIGuildMarkListElem& row) {
    _selectedGuildMark = row.Source();
    if (guildMarkInfo) guildMarkInfo->SetSource(_selectedGuildMark);
    Switch(switcherIsOver, HouseThing{HouseThing::Mark, _selectedGuildMark}.HasExpired());
}
void UIGuildMarkSelectPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    // Any result but Yes may close without a check. For Yes, ownership is tested before expiry, so
    // a mark that the guild does not have gives text 1 and one that has run out gives text 2.
    const char* whyNot = result != UIPopupResult::Yes                                      ? nullptr
                         : !GuildApi::HasGuildMark(_guildSchema.get(), _selectedGuildMark) ? "code.uiguildmarkselectpopup.1"
                         : HouseThing{HouseThing::Mark, _selectedGuildMark}.HasExpired()   ? "code.uiguildmarkselectpopup.2"
                                                                                           : nullptr;
    if (whyNot) UIAlert::Refuse(whyNot);
    // The answer is given on each path, also after a refusal, so whoever waits for it is not left
    // hanging.
    answer(!whyNot);
}

}  // namespace game
