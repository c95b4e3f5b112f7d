/*
 * Fills the parts of one letter from its MailSchema, for a row in the box as well as for the
 * opened letter. OnRefresh writes title, sender, message and remaining time, then leaves the
 * contents to ShowRewards, which picks out the best reward and gives the rest to the list.
 * CountDown runs apart from this: it rewrites the remaining time as it passes and calls Refresh at
 * the end, so that the letter turns into a faded one.
 */
#include "screens/social/UIMailInfo.h"

#include "account/social/MailDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/TimeEventSystem.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIMailInfo, labelTitle, labelSender, labelMsg, labelNoticeMsg, labelRemainTime, labelYesBtn, infoBest, rootAlone, rewardGenList,
        labelRest, notifier, switcherIsCashShopProduct, switcherHasNotReward, switcherHasExpiredTime, switcherIsNoticeMail)
MAY_LACK(UIMailInfo, labelNoticeMsg, labelYesBtn, rootAlone, rewardGenList, labelRest, notifier, switcherIsNoticeMail)
MEMBERS(UIMailListElem)
MEMBERS(UIMailList)

namespace {

void Set(const Ref<UILabel>& label, const String& text) { Write(label, text); }
void Set(const Ptr<UISwitcherByBool>& switcher, bool value) { Switch(switcher, value); }

/// Heroes and things before sums of money.
int Worth(const RewardGenData& reward) {
    // An actor counts 100, an item with rarity 5 counts 15, a point 1, and a reward with none of
    // the three 50. The actor is tested first, so it decides even when an item is set too.
    if (reward.actor) return 100;
    return reward.item ? 10 + reward.item->GetMinRarity(true) : reward.point ? 1 : 50;
}

}  // namespace

void UIMailInfo::OnRefresh() {
    if (!Source()) return;
    const MailSchema& mail = *Source();
    const MailSchemaType type = MailSchemaUtil::GetMailType(mail);
    if (notifier) {
        notifier->types = {type == MailSchemaType::GuildMail ? NotifierType::GuildMailOpened : NotifierType::MailOpened};
        const auto context = std::make_shared<MailContext>();
        context->mailKeys = {MailSchemaUtil::GetMailKey(mail)};
        notifier->SetContext(context);
    }
    Set(labelTitle, MailDescTool::BuildTitle(mail));
    Set(labelSender, MailDescTool::BuildSender(mail));
    const int64_t now = Now();
    // An expire of 0 or less means kept for good. A letter with expire 1000 has faded at 1000
    // already, so the refresh at the end of the countdown finds it faded.
    const bool hasFaded = mail.expire > 0 && mail.expire <= now;
    const String message = hasFaded ? Localizer::LT("Error_Mail_Expired") : MailDescTool::BuildMessage(mail);
    Set(labelMsg, message);
    Set(labelNoticeMsg, message);
    if (mail.expire <= 0) Set(labelRemainTime, Localizer::LT("code.uimailinfo.2"));
    else if (hasFaded) Set(labelRemainTime, Localizer::LT("code.uimailinfo.1"));
    else SetRemainedExpiredTimeString(mail.expire - now);
    Set(switcherHasExpiredTime, mail.expire > 0);
    ShowRewards(!hasFaded && type != MailSchemaType::NoticeMail);
    Set(switcherIsCashShopProduct, mail.tag == "CashShopProduct");
}

void UIMailInfo::ShowRewards(bool canTake) {
    List<Ptr<RewardGenData>> rewards;
    // For a faded letter or a notice the list stays empty, and the lines below show a letter
    // without rewards.
    if (canTake) rewards = Source()->GetGainableRewardGens(Team());
    // Asked before the best is taken out below, or a letter with a single reward would count as
    // empty.
    Set(switcherHasNotReward, rewards.empty());
    Set(switcherIsNoticeMail, rewards.empty());  // others that hold nothing but words are read as notices are
    Set(labelYesBtn, Localizer::LT(rewards.empty() ? "code.uimailinfo.3" : "code.uimailinfo.4"));
    if (infoBest) {
        const auto best = std::ranges::max_element(rewards, {}, [](const auto& reward) { return Worth(*reward); });
        infoBest->Object().SetActive(best != rewards.end());
        if (best != rewards.end()) {
            infoBest->SetSource(*best);
            // Taken out so that the list and the count below hold the rest: of three rewards,
            // labelRest tells of two. Without infoBest the list gets all three.
            rewards.erase(best);
            if (rootAlone && rewards.empty()) infoBest->Object().SetLocalPosition(rootAlone->LocalPosition());
        }
    }
    if (rewardGenList) rewardGenList->SetSourceList(rewards).Renew();
    Set(labelRest, rewards.empty() ? "" : Localizer::LTFormat("code.uimailinfo.7", rewards.size()));
}

void UIMailInfo::SetRemainedExpiredTimeString(int64_t remainedTime) {
    Set(labelRemainTime, Localizer::LTFormat("code.uimailinfo.5", TimeFormatter::GetRemainTimeString(remainedTime)));
}

void UIMailInfo::CountDown() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // A second call replaces the running countdown instead of adding another.
    times.Clear();
    const int64_t left = Source() ? Source()->expire - Now() : 0;
    if (left <= 0) return;
    times.SetTimeout("RemainedMailExpiredTimeOfMail", TimeEventPriority::High, left)
        .SetOnUpdate([this](int64_t remaining) {
        SetRemainedExpiredTimeString(std::max<int64_t>(0, remaining));
    }).SetOnTime([this](int64_t) {
        Refresh();
        return TimeEventOnTimeResult::StopRunning;
    });
}

}  // namespace game
