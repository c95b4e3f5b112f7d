/*
 * Shows the quest packs hanging at the inn one tab at a time, with one paper in front and the rest
 * in a list. On entry RefreshComplex runs first, and EnterInternal then picks the tab and the
 * front paper from what Param() remembers. A new tab, a touched paper, a closed popup or a
 * TimeEvent leads to RefreshQuestPackListAndCountLabel, which renews the papers and after them the
 * countdowns, because the countdowns hold on to the papers on screen. The chosen front paper lives
 * in two fields between refreshes, and OnExit writes the current one back.
 */
#include "screens/inn/InnViewContextSpecialQuest.h"

#include <algorithm>

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/PlanRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/TextureTables.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/packs/UISpecialQuestPackPopup.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(InnViewContextSpecialQuest, questPackList, infoFront, totalQuestPackCountLabel, remainedResetTimeLabel, remainedCompletesCountLabel,
        tabFilter, switcherHasQuestPack)
METHODS(InnViewContextSpecialQuest, OnTab, OnSpecialQuestPackSelected, OpenFrontPack)

namespace {

// Takes the manager for granted, so OnExit doesn't use it and tests Instance() for null itself.
SpecialQuestManager& Inn() { return *SpecialQuestManager::Instance(); }
SpecialQuestPackCategory CategoryOf(const String& tab) {
    return tab == "Daily"    ? SpecialQuestPackCategory::Daily
           : tab == "Battle" ? SpecialQuestPackCategory::Battle
                             : SpecialQuestPackCategory::None;
}

}  // namespace

// ---- coming and going ----

void InnViewContextSpecialQuest::OnEnter() {
    frontPack = frontPackOfOthers = 0;
    Inn().TimeEvent.Add(this, [this] { RefreshQuestPackListAndCountLabel(); });
    // A pack that is completed or cancelled leaves the front place. 0 matches no paper, so the
    // next refresh looks for another; nothing is redrawn here.
    const auto makeRoom = [this](int32_t packType) {  // for the next one
        if (frontPack == packType) frontPack = 0;
    };
    Inn().QuestComplete.Add(this, makeRoom);
    Inn().QuestCancel.Add(this, makeRoom);
    // The answer may come when the view is gone or shut, so both are tested. Otherwise
    // EnterInternal could open a popup over some other screen.
    Inn().RefreshComplex(true, [self = Ref(this)] {
        if (self && self->Object().IsActive()) self->EnterInternal();
    });
}

void InnViewContextSpecialQuest::EnterInternal() {
    InnViewParam::SpecialQuestContextParam& before = Param()->specialQuestContextParam;
    // Taken out of the parameter as it is read, so the popup opens once and not again when the
    // player comes back.
    const int32_t wanted = std::exchange(before.startupSpecialQuestPackType, 0);
    const SpecialQuestPackData* pack = wanted == 0 ? nullptr : Inn().GetQuestPackData(wanted);
    // A pack that is unknown or not visible now is passed over: the remembered tab opens, without
    // a popup.
    const bool isThere = pack && Inn().GetQuestPackStatusInfo(wanted, Now()).isVisible;
    if (isThere) {
        before.openTab = pack->questPackCategory == int32_t(SpecialQuestPackCategory::Battle) ? "Battle" : "Daily";
        before.frontPack = wanted;
    }
    // Must be set before the tab opens, so that a refresh set off by the tab already finds the
    // right paper.
    frontPack = before.frontPack;
    tabFilter->Init(before.openTab);
    if (isThere) ShowSpecialQuestPackPopup(wanted);
}

void InnViewContextSpecialQuest::OnExit() {
    // While the tab is still empty, as when the player leaves before EnterInternal ran, frontPack
    // is just the 0 from OnEnter and must not overwrite what is remembered.
    if (!tabFilter->Source().empty()) {  // whoever comes back finds what he has been reading
        Param()->specialQuestContextParam.openTab = tabFilter->Source();
        Param()->specialQuestContextParam.frontPack = frontPack;
    }
    if (SpecialQuestManager* inn = SpecialQuestManager::Instance()) {
        inn->TimeEvent.RemoveAllOf(this);
        inn->QuestComplete.RemoveAllOf(this);
        inn->QuestCancel.RemoveAllOf(this);
    }
    SpecialQuestPackElemTextureTable::Instance().UnloadAll();
    // The countdowns must go with the view: the one for the new day holds a bare this.
    TimeEventSystem::Attach(Object()).Clear();
}

// ---- what hangs there ----

int32_t InnViewContextSpecialQuest::MatrixId() const {
    return int32_t(tabFilter->Source() == "Battle" ? SpecialQuestMatrixId::CategoryBattle : SpecialQuestMatrixId::CategoryLife);
}

/// What was seen isn't new any more.
void InnViewContextSpecialQuest::OnTab(const String& tab) {
    RefreshQuestPackListAndCountLabel();
    const int64_t now = Now();
    TeamSaveData* saved = Session::Instance().TeamSaveData();
    // Goes through the packs of this category whether visible or not, and stores the present
    // answer, so a pack that can't be taken now is stored as false and not as seen.
    for (const auto& pack : Inn().QuestPacks())
        if (saved && pack->questPackCategory == int32_t(CategoryOf(tab)))
            saved->SaveSpecialQuestChecked(pack->questPackType, Inn().GetQuestPackStatusInfo(pack->questPackType, now).isAcceptable(true));
}

void InnViewContextSpecialQuest::RefreshQuestPackListAndCountLabel() {
    if (!Object().IsActive() || tabFilter->Source().empty()) return;
    const int64_t now = Now();
    const SpecialQuestPackCategory category = CategoryOf(tabFilter->Source());
    int32_t acceptable = 0, all = 0;
    List<Ptr<UISpecialQuestPackInfoSource>> papers = Empty;
    // Both counts run over the visible packs of either tab, while papers takes just those of the
    // open one. With 5 visible, 2 of them acceptable, the label reads 2/5 on both tabs.
    for (const auto& status : Inn().ListVisibleQuestPacks(now)) {
        ++all;
        acceptable += status.isAcceptable(false);
        if (status.questPackData->questPackCategory == int32_t(category))
            papers.push_back(std::make_shared<UISpecialQuestPackInfoSource>(status.questPackData->questPackType));
    }
    // Decided before the front paper is taken out below: a single paper leaves the list empty, yet
    // there is something to show.
    Switch(switcherHasQuestPack, !papers.empty());
    Write(totalQuestPackCountLabel, Format("{0}/{1}", acceptable, all));
    if (remainedCompletesCountLabel) {
        const SpecialQuestMatrixData* matrix = SpecialQuestRows().FindSpecialQuestMatrixData(MatrixId());
        const Ptr<SpecialQuestMatrixSchema> own = Team().FindSpecialQuestMatrixSchema(MatrixId());
        const int32_t done = own ? int32_t(own->GetTodayCompletes(now, matrix).size()) : 0;
        // A limit of 0 or less means there is none, and the label stays empty. With a limit of 3
        // and 1 done today it tells 2 of 3; more done than allowed shows 0.
        const bool isLimited = matrix && matrix->maxDailyCompletes > 0;
        remainedCompletesCountLabel->SetText(isLimited ? Format(Localizer::LT("code.innviewcontextspecialquest.1"),
                                                                std::max(0, matrix->maxDailyCompletes - done), matrix->maxDailyCompletes)
                                                       : String(Empty));
    }
    // One of them hangs in front.
    const auto find = [&papers](int32_t type) {
        return std::ranges::find(papers, type, [](const auto& paper) { return paper->questPackType; });
    };
    // Say 7 hangs in front on Daily and Battle has nothing chosen. Opening Battle doesn't find 7,
    // so the two change places: front 0, others 7. 0 isn't found either, and the first paper, say
    // 12, goes in front. Back on Daily 12 isn't found, and the swap brings 7 again.
    if (find(frontPack) == papers.end()) std::swap(frontPack, frontPackOfOthers);  // the other tab is open now
    auto front = find(frontPack);
    if (front == papers.end()) front = papers.begin();
    if (front != papers.end()) {
        ShowFront((*front)->questPackType);
        // The front paper must not hang in the list a second time.
        papers.erase(front);
    }
    questPackList->SetSourceList(papers).Renew();
    SetTimeEventSystem();
}

void InnViewContextSpecialQuest::ShowFront(int32_t packType) {
    frontPack = packType;
    infoFront->SetSource(std::make_shared<UISpecialQuestPackInfoSource>(packType));
}

void InnViewContextSpecialQuest::SetTimeEventSystem() {
    TimeEventSystem& events = TimeEventSystem::Attach(Object());
    // Runs after each refresh, so the old countdowns are dropped before those for the present
    // papers are set.
    events.Clear();
    const SpecialQuestMatrixData* matrix = SpecialQuestRows().FindSpecialQuestMatrixData(MatrixId());
    if (matrix && matrix->dailyCompletesResetPlan)
        events.SetPlanStartTime("NewDay", TimeEventPriority::Medium, matrix->dailyCompletesResetPlan)
            .SetOnUpdate([this](int64_t remaining) {
            if (remainedResetTimeLabel)
                remainedResetTimeLabel->SetText(
                    Format(Localizer::LT("commonstring.msg.refreshAfterSometime"), TimeFormatter::GetRemainTimeString(remaining)));
        });
    const auto watch = [&events](UISpecialQuestPackInfo& paper) {
        const SpecialQuestPackData& data = paper.Source()->CachedQuestPackData();
        const Ptr<SpecialQuestPackSchema> own = paper.Source()->CachedQuestPackSchema();
        const int64_t now = Now();
        const Ref<UISpecialQuestPackInfo> shown(&paper);
        // A pack without an end gets INT64_MAX for both times and needs no countdown.
        if (data.plan && data.plan->endDate == INT64_MAX) paper.SetRemainedEndTime(INT64_MAX, INT64_MAX);
        else if (data.plan && now < data.plan->endDate)
            events.SetTimeout(Format("End_{0}", data.questPackType), TimeEventPriority::Medium, data.plan->endDate - now)
                .SetOnUpdate([shown, total = data.plan->endDate - data.plan->startDate](int64_t remaining) {
                if (shown) shown->SetRemainedEndTime(total, remaining);
            });
        // End_ and Wait_ with the pack type keep the two countdowns of one paper, and those of
        // different papers, apart.
        if (own && own->IsWaitingForNextAcceptanceDelay(now))
            events.SetTimeout(Format("Wait_{0}", data.questPackType), TimeEventPriority::Medium, own->GetCooldownTimeToBeAbleToAccept(now))
                .SetOnUpdate([shown](int64_t remaining) {
                if (shown) shown->SetRemainedWaitTime(remaining);
            }).SetOnTime([shown](int64_t) {
                // Once the wait is over the paper redraws itself; the list and its counts are left
                // as they are.
                if (shown) shown->Refresh();
                return TimeEventOnTimeResult::StopRunning;
            });
    };
    if (infoFront->Source()) watch(*infoFront);
    for (UISpecialQuestPackListElem* paper : questPackList->ContElems())
        if (paper) watch(*paper);
}

// ---- taking one down ----

void InnViewContextSpecialQuest::OnSpecialQuestPackSelected(UISpecialQuestPackListElem& element) {
    const ByItself happens;  // whoever reads one paper after another stays where they hang
    // Read before the refresh, which gives the list new sources. The paper that hung in front goes
    // back into the list by the same refresh.
    frontPack = element.Source()->questPackType;
    RefreshQuestPackListAndCountLabel();
}
void InnViewContextSpecialQuest::OpenFrontPack() { ShowSpecialQuestPackPopup(frontPack); }

void InnViewContextSpecialQuest::ShowSpecialQuestPackPopup(int32_t packType) {
    // The popup opens after the pack is picked and if the view still exists. When it closes,
    // whatever the result, the board is refreshed, since the pack may have changed state
    // meanwhile.
    SpecialQuestManager::EnsureQuestPackPicked(packType, [self = Ref(this), packType](bool isPicked) {
        if (!self || !isPicked) return;
        UISpecialQuestPackPopup::Show(packType, [self](UIPopupResult) {
            const ByItself happens;
            if (self) self->RefreshQuestPackListAndCountLabel();
        });
    });
}

}  // namespace game
