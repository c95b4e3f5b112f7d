/*
 * Runs the league's popups: the assigning of a tier, the reward for an earlier place, the rewards
 * of all tiers, and the records of attacks and defences. Each Show fills its popup only if it
 * opened. Both reward popups reckon with MakeFlagPvpRewards, one from the entry's present place
 * and the other from the reward fields stored beside it. Record elements learn their side and
 * league from a param that their list hands them, and draw nothing without it.
 */
#include "screens/pvp/FlagPvpPopups.h"

#include <algorithm>

#include "account/modes/FlagPvpDeals.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/pvp/LeagueDescTools.h"
#include "screens/pvp/UIFlagPvpEntryInfo.h"
#include "screens/pvp/UIFlagPvpOppEntryInfoPopup.h"
#include "screens/pvp/UIRankingPopupBase.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/requests/FlagPvpRequests.h"
#include "showcase/UIEffectUtil.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/LessAndMore.h"
#include "ui/OptionalParts.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

MEMBERS(UIFlagPvpAssignTierPopup, switcherByState, switcherByDone, texPromotionIcon, labelPromotion, labelResult, wingEffectRoot,
        wingEffectPath, assigningTime, assignedTime)
MEMBERS(UIFlagPvpGetRewardPopup, myEntryInfo, labelMyRankRate, listReward)
METHODS(UIFlagPvpGetRewardPopup, GetReward)
MEMBERS(UIFlagPvpRewardPopup, labelTier, labelCurReward, listRankRewards, listHigherRankRewards, switcherHasHigherRewards)
METHODS(UIFlagPvpRewardPopup, ShowLowerTier, ShowHigherTier)
MEMBERS(UIFlagPvpRecordListElem, labelTeamName, labelElapsedTime, labelBattlePower, labelResult, texPortrait, switcherWin)
METHODS(UIFlagPvpRecordListElem, ShowRival)
MEMBERS(UIFlagPvpRecordList)
MEMBERS(UIFlagPvpRecordPopup, listAtkRecords, listDefRecords, tabRecord, switcherNoRecord, switcherIsAtkRecord)
METHODS(UIFlagPvpRecordPopup, OnChangeTab)

namespace {

/// Bills of whichever money the league pays.
String InWords(const GameResources& rewards) {
    // Adds up each of the three types over all rewards and joins the sums in this fixed order.
    // Honor 100, Crystal 50 and Honor 20 become 120 of Honor, then 50 of Crystal. Other types are
    // left out, and with no sum above zero the text stays empty.
    String words = Empty;
    for (const GameResourceType type : {GameResourceType::Honor, GameResourceType::GloryCoin, GameResourceType::Crystal}) {
        int32_t sum = 0;
        for (const auto& reward : rewards)
            if (reward && reward->type == int32_t(type)) sum += reward->point;
        if (sum > 0)
            words += (words.empty() ? "" : ", ") +
                     Localizer::LTFormat("ui.amountof", Format("{0:N0}", sum), GameResourceDescTool::BuildName(type));
    }
    return words;
}

}  // namespace

// ---- the lamp ----

void UIFlagPvpAssignTierPopup::Show(const FlagPvpEntrySchema& entry, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIFlagPvpAssignTierPopup>("Ui/Popup/FlagPvp/FlagPvpAssignTierPopup", std::move(callback));
    // The coroutine gets a copy of the entry, since it runs on after the caller's reference may
    // have gone.
    if (popup) popup->GetWorld().Start(*popup, popup->Run(std::make_shared<FlagPvpEntrySchema>(entry)));
}
// Plays in two waits: "Assigning" for assigningTime, then "Assigned" with texts, sound and wings
// for assignedTime. With 2 and 3 seconds, done turns true after 5.
Routine UIFlagPvpAssignTierPopup::Run(Ptr<FlagPvpEntrySchema> entry) {
    // As everybody begins: places and points come later.
    const FlagPvpStanding standing{entry->type, entry->tier, entry->tierAssignedBp, 0, 0};
    done = false;
    Switch(switcherByDone, false);
    if (texPromotionIcon) texPromotionIcon->SetPicture(FlagPvpDescTool::GetPromotionIcon(standing));
    if (switcherByState) switcherByState->Switch("Assigning");
    co_await UnscaledSeconds(assigningTime);
    Write(labelPromotion, FlagPvpDescTool::BuildPromotionName(standing));
    Write(labelResult, FlagPvpDescTool::BuildAssignPromotionResult(standing));
    if (switcherByState) switcherByState->Switch("Assigned");
    UISoundTable::PlaySound(UISoundType::OpenFlagPvpAssignTierPopup);
    // The wings take the layer of their root, so that they are drawn with it.
    if (wingEffectRoot && !wingEffectPath.empty()) UIEffectUtil::AttachEffect(wingEffectPath, *wingEffectRoot, wingEffectRoot->Layer());
    co_await UnscaledSeconds(assignedTime);
    // The switcher and the flag change together, here and at the start.
    Switch(switcherByDone, true);
    done = true;
}

// ---- yesterday's place ----

void UIFlagPvpGetRewardPopup::Show(const Ptr<FlagPvpEntrySchema>& entry, UIPopupCallback callback) {
    if (auto* popup = UIPopupBase::Show<UIFlagPvpGetRewardPopup>("Ui/Popup/FlagPvp/FlagPvpGetRewardPopup", std::move(callback)))
        popup->Init(entry);
}
void UIFlagPvpGetRewardPopup::Init(const Ptr<FlagPvpEntrySchema>& entry) {
    _entry = entry;
    // The entry holds both today's standing and the one to be rewarded. The info panel reads the
    // ordinary fields, so a copy gets the reward values there and the account's own entry stays as
    // it is.
    const auto then = std::make_shared<FlagPvpEntrySchema>(*entry);
    then->tier = entry->rewardTier;
    then->rank = entry->rewardRank;
    then->tierAssignedBp = entry->rewardAssignedBp;  // a new lamp may have been lit since
    if (myEntryInfo) myEntryInfo->SetSource(then, std::make_shared<UIFlagPvpEntryInfoParam>(Session::Instance().TeamPtr(), 0));
    Write(labelMyRankRate, UIRankingPopupBase::OwnPlace(entry->rewardRank, entry->rewardTotalRank));
    if (listReward) listReward->SetSourceList(Rewards()).Renew();
}
// Used for the list as well as for the bag check, so that both speak of the same rewards.
GameResources UIFlagPvpGetRewardPopup::Rewards() const {
    return StageRows().MakeFlagPvpRewards(0, _entry->type, _entry->rewardTier, _entry->rewardRank, _entry->rewardTotalRank,
                                          _entry->rewardAssignedBp);
}
void UIFlagPvpGetRewardPopup::GetReward() {
    // If the bag can't take everything, the player is shown what is too much, nothing is asked of
    // the server and this popup stays open.
    if (GameResources tooMuch; !ViewCommonUtil::CheckBagSpace(Rewards(), tooMuch)) return GameResourceNotAppliablePopupUtil::Show(tooMuch);
    // The league is copied into the callback because the popup, and _entry with it, may be gone
    // when the answer comes.
    AskServer<GameRequest::GetFlagPvpReward>({_entry->type},
                                             [self = Ref<UIFlagPvpGetRewardPopup>(this), league = _entry->type](const auto& answer) {
        ApplyAnswer(answer, FlagPvpDeals::TakeReward(*Team().FindFlagPvpEntry(league)));  // midnight has brought another entry
        // The popup closes with Yes only after the rewards have been shown, if it is still there.
        UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, [self] {
            if (self) self->CloseWithResult(UIPopupResult::Yes);
        });
    });
}

// ---- all places ----

void UIFlagPvpRewardPopup::Show(const Ptr<FlagPvpEntrySchema>& entry, int32_t totalRank, int32_t lastTier) {
    auto* popup = UIPopupBase::Show<UIFlagPvpRewardPopup>("Ui/Popup/FlagPvp/FlagPvpRewardPopup");
    if (!popup) return;
    popup->_entry = entry;
    popup->_totalRank = totalRank;
    const GameResources now = StageRows().MakeFlagPvpRewards(0, entry->type, entry->tier, entry->rank, totalRank, entry->tierAssignedBp);
    const String words = InWords(now);
    // A place that earns none of the three types gets a text of its own instead of an empty label.
    Write(popup->labelCurReward, words.empty() ? Localizer::LT("code.uiflagpvpentryinfo.3") : words);
    // A team without a tier begins at lastTier.
    popup->ShowTier(entry->tier > 0 ? entry->tier : lastTier);
}
// Shows one tier's rewards and remembers it in _tier, from which the lower and higher buttons are
// set.
void UIFlagPvpRewardPopup::ShowTier(int32_t tier) {
    const Tuple2 range = StageRows().GetFlagPvpTierRange(_entry->type);
    // Any number may be asked for: in a range of 1 to 5, a 6 becomes 5, and the way to a higher
    // tier is closed.
    _tier = std::clamp(tier, range.x, range.y);
    ShowEnds(Object(), _tier > range.x, _tier < range.y, "ShowLowerTier", "ShowHigherTier");
    Write(labelTier, FlagPvpDescTool::BuildTierName(_tier));
    const FlagPvpData* data = FlagPvpDeals::DataOf(_entry->type);
    // Stays null if the data has no row for this tier; both lists are then filled with nothing, so
    // that the last tier's rewards don't remain.
    const FlagPvpTierRewardData* rows = nullptr;
    for (const auto& row : data->tierRewardDatas)
        if (row->tier == _tier) rows = row.get();
    const auto fill = [this](const Ref<UIRankRewardList>& list, const List<Ptr<RankRewardData>>& all) {
        // The player's rank belongs to his own tier only; for another tier 0 is passed.
        if (list) list->ShowFor(all, _tier == _entry->tier ? _entry->rank : 0, _totalRank);
    };
    Switch(switcherHasHigherRewards, rows && !rows->higherRankRewardDatas.empty());
    fill(listRankRewards, rows ? rows->rankRewardDatas : List<Ptr<RankRewardData>>(Empty));
    fill(listHigherRankRewards, rows ? rows->higherRankRewardDatas : List<Ptr<RankRewardData>>(Empty));
}

// ---- battles ----

void UIFlagPvpRecordListElem::OnRefresh() {
    const auto* param = dynamic_cast<const UIFlagPvpRecordInfoParam*>(Param().get());
    // The param tells attack from defence, which the result text needs, so without it the element
    // is left as it was.
    if (!Source() || !param) return;
    const FlagPvpRecordSchema& record = *Source();
    if (labelTeamName) labelTeamName->SetPlainText(Format("Lv.{0} {1}", record.oppLevel, record.oppName));
    WriteSince();
    int32_t power = 0;
    // An empty place among the heroes adds nothing to the power.
    for (const auto& hero : record.oppActors) power += hero ? hero->bp : 0;
    Write(labelBattlePower, Format("{0:N0}", power));
    if (texPortrait && !record.oppActors.empty() && record.oppActors[0])
        texPortrait->SetPicture(PortraitTable::Instance().GetTexture(record.oppActors[0]->race, record.oppActors[0]->costume));
    Switch(switcherWin, record.win);
    // One of four texts, by result and side: a record without a win in the defence list takes the
    // last, number 5.
    Write(labelResult, Localizer::LT(record.win           ? param->isAtkRecord ? "code.uiflagpvprecordinfo.2" : "code.uiflagpvprecordinfo.3"
                                     : param->isAtkRecord ? "code.uiflagpvprecordinfo.4"
                                                          : "code.uiflagpvprecordinfo.5"));
}

/// The list may lie open for hours, on a device that sleeps.
void UIFlagPvpRecordListElem::OnUpdate() {
    const int64_t now = Now() / 1000;
    // Writes only when the second has changed: 5999 ms and 5000 ms are both second 5, and 6000 ms
    // brings the next text.
    if (std::exchange(second, now) != now && Source()) WriteSince();
}
void UIFlagPvpRecordListElem::WriteSince() {
    // Never less than one second: 300 ms, or a timestamp slightly ahead of this clock, is shown as
    // 1000 ms.
    const int64_t since = std::max<int64_t>(1000, Now() - Source()->timestamp);
    Write(labelElapsedTime, Localizer::LTFormat("code.uiflagpvprecordinfo.1", TimeFormatter::GetSpecifiedTimeString(since, 1)));
}

void UIFlagPvpRecordListElem::ShowRival() {
    if (const auto* param = dynamic_cast<const UIFlagPvpRecordInfoParam*>(Param().get()); param && Source())
        UIFlagPvpOppEntryInfoPopup::Show(*Source(), param->flagPvpType, param->isAtkRecord);
}

void UIFlagPvpRecordPopup::Show(const List<Ptr<FlagPvpRecordSchema>>& attacks, const List<Ptr<FlagPvpRecordSchema>>& defenses,
                                FlagPvpType type) {
    auto* popup = UIPopupBase::Show<UIFlagPvpRecordPopup>("Ui/Popup/FlagPvp/FlagPvpRecordPopup");
    if (!popup) return;
    // Prepares one list. Sorter and processor are set before Renew, so that the first filling
    // already uses them.
    const auto fill = [type](const Ref<UIFlagPvpRecordList>& list, const List<Ptr<FlagPvpRecordSchema>>& records, bool isAttack) {
        if (!list) return;
        const auto param = std::make_shared<UIFlagPvpRecordInfoParam>();
        param->isAtkRecord = isAttack;
        param->flagPvpType = type;
        list->customSorter = [](List<Ptr<FlagPvpRecordSchema>>& all) {
            // Newest first; records with the same timestamp keep the order they came in.
            std::ranges::stable_sort(all, [](const auto& a, const auto& b) { return a->timestamp > b->timestamp; });
        };
        // All elements of a list share one param, which lives as long as the processor holds it.
        list->postProcessor = [param](UIFlagPvpRecordListElem& element) { element.SetParamOnly(param); };
        list->SetSourceList(records).Renew();
    };
    fill(popup->listAtkRecords, attacks, true);
    fill(popup->listDefRecords, defenses, false);
    // Comes after both lists are filled, because OnChangeTab looks at their sources to tell
    // whether there are records.
    if (popup->tabRecord) popup->tabRecord->Init("Atk");
}
void UIFlagPvpRecordPopup::OnChangeTab(const String& tab) {
    // Any name other than "Atk" means the defences.
    const bool isAttack = tab == "Atk";
    const Ref<UIFlagPvpRecordList>& shown = isAttack ? listAtkRecords : listDefRecords;
    Switch(switcherIsAtkRecord, isAttack);
    // A list missing from the layout counts as having no records.
    Switch(switcherNoRecord, !shown || shown->Sources().empty());
}

}  // namespace game
