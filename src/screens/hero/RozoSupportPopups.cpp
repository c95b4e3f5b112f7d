/*
 * Runs three popups around a cheer: one explains it and lets it start, one announces the start and
 * fades out by itself, and one lists the gifts of the last cheer. Each static Show opens its
 * popup, gives up if none comes, and then fills those parts that are present. In the first, the
 * reason found by WhyNot drives both the switcher and the label, and it is worked out again as
 * time passes. The first and the last read the team's support record, which has to exist by then.
 */
#include "screens/hero/RozoSupportPopups.h"

#include "account/economy/GameResourceDataUtil.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/hero/HeroSequences.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIRozoSupportDetailPopup, infoSupport, labelWhyNot, switcherCanUse)
METHODS(UIRozoSupportDetailPopup, OnUse)
MEMBERS(UIRozoSupportStartPopup, infoSupport, alphaPanel, duration)
MEMBERS(UIRozoSupportRewardHistoryPopup, infoSupport, labelHistory, switcherHasNoSupport)

// ---- before ----

namespace {

/// Null: she can begin.
String WhyNot(const RozoSupportData& support) {
    using enum RozoSupportBuffUtil::CanUseSupportResult;
    const RozoSupportSchema& own = *Team().support;
    // The time is taken once, so the check and the time left in the message agree.
    const int64_t now = Now();
    const auto result = RozoSupportBuffUtil::CanUseSupport(own, support.supportType, now);
    // Two results are put into words: the daily limit here, and a cheer in progress below. Any
    // other result gives null.
    if (result == MaxDailyUseCnt) return Localizer::LT("code.userozosupportsequence.2");
    if (result != AlreadyInProgress) return nullptr;
    // The words speak of the cheer that is in the way, which may be another than the one asked
    // about.
    const RozoSupportData& running = *RozoSupportRows().FindRozoSupportData(own.lastSupportType);
    // A limit of -1 has no battles to count down, so the message turns to time instead. With a
    // limit of 10 and applyCnt 4 it names 6 battles.
    if (running.maxBuffApplyCount != -1) return Localizer::LTFormat("ui.hero.stillcheers", running.maxBuffApplyCount - own.applyCnt);
    // With neither a battle limit nor a plan there is no end to name, so a plain sentence has to
    // do.
    if (!running.applicableTimePlan) return Localizer::LT("code.userozosupportsequence.3");
    const int64_t end = PlanSchemaUtil::GetLastTimeRangeOfPlan(running.applicableTimePlan.get(), now).end;
    return Localizer::LTFormat("ui.hero.cheersuntil", TimeFormatter::GetSpecifiedTimeString(end - now, 2));
}

}  // namespace

void UIRozoSupportDetailPopup::Show(const RozoSupportData& support, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIRozoSupportDetailPopup>("Ui/Popup/RozoSupport/RozoSupportDetailPopup", std::move(callback));
    if (!popup) return;
    if (popup->infoSupport)  // the row itself: what was handed over may be gone before the popup is
        popup->infoSupport->SetSource(RozoSupportRows().FindRozoSupportData(support.supportType));
    // Called once directly, so that the button is right before the first time update arrives.
    popup->ShowWhyNot();
    // The callback holds popup as a bare pointer. It is therefore tied to the popup's own object
    // and must not be attached to anything that lives longer.
    TimeEventSystem::Attach(popup->Object())
        .SetPlanStartTime("NewDay", TimeEventPriority::Medium, RozoSupportRows().useCntResetPlan)
        .SetOnUpdate([popup](int64_t) { popup->ShowWhyNot(); });
}
/// It ends while the player looks on.
void UIRozoSupportDetailPopup::ShowWhyNot() {
    // Without a row there is nothing to judge, and the switcher and label stay as they are.
    if (!infoSupport || !infoSupport->Source()) return;
    const String why = WhyNot(*infoSupport->Source());
    Switch(switcherCanUse, why.IsNull());
    Write(labelWhyNot, why);
}
void UIRozoSupportDetailPopup::OnUse() {
    if (!infoSupport || !infoSupport->Source()) return;
    // Yes is given only when the sequence reports that it is done. Otherwise this callback gives
    // no answer at all.
    UseRozoSupportSequence::Run(infoSupport->Source()->supportType, {this, [this](bool done) {
        if (done) Yes();
    }});
}

// ---- now ----

void UIRozoSupportStartPopup::Show(int32_t supportType, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIRozoSupportStartPopup>("Ui/Popup/RozoSupport/RozoSupportStartPopup", std::move(callback));
    if (!popup) return;
    UISoundTable::PlaySound(UISoundType::RozoSupportStart);
    if (popup->infoSupport) popup->infoSupport->SetSource(RozoSupportRows().FindRozoSupportData(supportType));
    popup->PlayAnim();
}

/// It jumps up, rises a little further, and fades.
void UIRozoSupportStartPopup::PlayAnim() {
    // With duration at 1.2 the jump takes 0 to 0.1 seconds, the slow rise 0.1 to 1.3 and the fade
    // 1.2 to 2.2. The fade thus begins just before the rise is over.
    constexpr float Jump = 0.1f, Fade = 1;
    // The end of the fade is what answers Ok. With no panel to fade, the answer has to be given
    // here, or the callback would wait for it.
    if (!alphaPanel) return Ok();
    Tweens& tweens = GetWorld().GetTweens();
    GameObject& sheet = alphaPanel->Object();
    sheet.SetLocalScale(0.5f);
    tweens.Scale(sheet, {1, 1, 1}, {.seconds = Jump, .clock = TweenClock::Unscaled});
    sheet.SetLocalPosition({0, -100, 0});
    tweens.Move(sheet, {0, -20, 0}, {.seconds = Jump, .clock = TweenClock::Unscaled});
    // The delay equals the length of the jump, so the two moves of the same sheet follow each
    // other and don't compete.
    tweens.Move(sheet, {}, {.seconds = duration, .delay = Jump, .ease = Ease::OutSine, .clock = TweenClock::Unscaled});
    // The unscaled clock keeps this going while game time is slowed or halted. The popup ends
    // through done.
    tweens.Run(this, 1, 0, {.seconds = Fade, .delay = duration, .clock = TweenClock::Unscaled, .done = [this] { Ok(); }},
               [this](float alpha) {
        // The panel is tested at each step, as it may go while the fade still runs.
        if (alphaPanel) alphaPanel->SetAlpha(alpha);
    });
}

// ---- afterwards ----

void UIRozoSupportRewardHistoryPopup::Show(UIPopupCallback callback) {
    auto* popup =
        UIPopupBase::Show<UIRozoSupportRewardHistoryPopup>("Ui/Popup/RozoSupport/RozoSupportRewardHistoryPopup", std::move(callback));
    if (!popup) return;
    const RozoSupportSchema& own = *Team().support;
    const RozoSupportData* support = RozoSupportRows().FindRozoSupportData(own.lastSupportType);
    // A known cheer without gifts also counts as none here, yet the code goes on and writes its
    // empty history.
    Switch(popup->switcherHasNoSupport, !support || own.histories.empty());
    if (!support) return;
    if (popup->infoSupport) popup->infoSupport->SetSource(support);
    if (popup->labelHistory) popup->labelHistory->SetText(BuildHistory(*support, own.histories));
}

// Gifts and bonus steps are matched by their place in the lists: the first gift belongs to the
// first step, whose accumCnt is the battle named in the line.
String UIRozoSupportRewardHistoryPopup::BuildHistory(const RozoSupportData& support,
                                                     const List<Ptr<RozoSupportRewardHistorySchema>>& histories) {
    constexpr const char *Counted = "code.uirozosupportrewardhistorypopup.1", *Single = "code.uirozosupportrewardhistorypopup.2";
    String all;
    // The shorter list sets the end, which keeps both indexes in range. Three gifts and two steps
    // give two lines.
    for (size_t i = 0; i < histories.size() && i < support.accumBonusRewardDatas.size(); ++i) {
        const RozoSupportRewardHistorySchema& gift = *histories[i];
        const int32_t battle = support.accumBonusRewardDatas[i]->accumCnt;
        // The break goes before each line but the first, so the text doesn't end with an empty
        // one.
        if (i > 0) all += "\n";
        // Points are tested first because they are named by resType. Only the other gifts are
        // named by itemType, and those that don't stack are written without a count.
        if (GameResourceDataUtil::IsPointType(gift.resType))
            all += Localizer::LTFormat(Counted, battle, GameResourceDescTool::BuildName(GameResourceType(gift.resType)),
                                       GameResourceDescTool::Point(gift.count, GameResourceDescOption::Locale));
        else if (ItemTypeUtil::IsStackable(gift.itemType))
            all += Localizer::LTFormat(Counted, battle, ItemDescTool::GetItemName(gift.itemType), Format("{0:N0}", gift.count));
        else all += Localizer::LTFormat(Single, battle, ItemDescTool::GetItemName(gift.itemType));
    }
    return all;
}

}  // namespace game
