/*
 * Drives the popup for one pack of quests, from taking it on to handing it in. Init fills the
 * pack's details and its quest list, and RefreshSwitch turns the pack's status into the name of
 * one button layout. The button handlers start the accept, cancel or complete sequence, and on
 * success they tell the SpecialQuestManager and then redraw or close the popup. _popupPickTime
 * remembers which day's selection is on screen, so that accepting from an outdated one is refused.
 * Several callbacks that come later hold a Ref to the popup and test it before use.
 */
#include "screens/adventure/packs/UISpecialQuestPackPopup.h"

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/Quest.h"
#include "account/progress/QuestWords.h"
#include "account/progress/SpecialQuestDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/SpecialQuestSequences.h"
#include "screens/adventure/packs/SpecialQuestRunner.h"
#include "screens/parts/menu/Ways.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"

namespace game {

MEMBERS(UISpecialQuestListElem, labelTitle, stateCompleted, stateInProgress, stateLocked)
MEMBERS(UISpecialQuestList)
MEMBERS(UISpecialQuestPackPopup, questPackInfo, questList, switchState)
METHODS(UISpecialQuestPackPopup, OnAcceptBtnClicked, OnInactiveAcceptBtnClicked, OnCancelBtnClicked, OnInactiveCancelBtnClicked,
        OnCompleteBtnClicked, OnMoveBtnClicked, OnAutoBtnClicked)

namespace {

SpecialQuestManager& Inn() { return *SpecialQuestManager::Instance(); }
// A pack outside a matrix gives 0. OnAcceptBtnClicked then compares 0 with the 0 that Init stored,
// so such a pack does not go out of date with the day.
int64_t PickTimeOf(int32_t packType) {
    const SpecialQuestMatrixData* matrix = Inn().GetBelongingQuestMatrixData(packType);
    return matrix ? matrix->GetTodayPickTime(Now()) : 0;
}
bool IsStory(int32_t packType) {
    // An unknown pack type has no data and counts as no story.
    const SpecialQuestPackData* data = Inn().GetQuestPackData(packType);
    return data && data->questPackCategory == int32_t(SpecialQuestPackCategory::Story);
}
/// The board counts it as new once more. A story stays known.
void ForgetSeen(int32_t packType) {
    TeamSaveData* saved = Session::Instance().TeamSaveData();
    if (saved && !IsStory(packType)) saved->SaveSpecialQuestChecked(packType, false);
}

}  // namespace

void UISpecialQuestListElem::OnRefresh() {
    if (!Source()) return;
    const Quest& quest = *Source()->quest;
    const QuestStateType state = quest.GetState();
    const auto show = [](const Ref<GameObject>& object, bool on) { Show(object, on); };
    Write(labelTitle, QuestWords::Head(quest.Data().name));
    show(stateCompleted, state == QuestStateType::Completed);
    show(stateLocked, state == QuestStateType::Locked);
    // Whatever is neither Completed nor Locked, Ready included, is shown as in progress. The three
    // objects are set on each refresh, so a row that gets another quest loses its old mark.
    show(stateInProgress, state != QuestStateType::Completed && state != QuestStateType::Locked);
}

void UISpecialQuestPackPopup::Show(int32_t questPackType, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UISpecialQuestPackPopup>("Ui/Popup/SpecialQuestPackPopup", std::move(callback));
    if (!popup) return;
    popup->Init(questPackType);
    // A wait ends, and another day brings other quests.
    Inn().TimeEvent.Add(popup, [popup] {
        // The answer may come after the popup is gone, so the Ref is tested. Init runs again for
        // the same pack because it takes the new pick time along with the new quests; with the old
        // time kept, the next accept would be refused.
        SpecialQuestManager::EnsureQuestPackPicked(popup->_questPackType, [self = Ref(popup)](bool isPicked) {
            if (self && isPicked) self->Init(self->_questPackType);
        });
    });
}

void UISpecialQuestPackPopup::Init(int32_t questPackType) {
    _questPackType = questPackType;
    _popupPickTime = PickTimeOf(questPackType);
    Inn().RefreshSimple();
    const auto source = std::make_shared<UISpecialQuestPackInfoSource>(questPackType);
    questPackInfo->SetSource(source);
    List<Ptr<UISpecialQuestInfoSource>> quests = Empty;
    // Hidden quests get no row, so the list can be shorter than the groups it is built from.
    for (const QuestGroup* group : source->GetQuestGroups())
        for (Quest* quest : group->Quests())
            if (!AdventureCoreUtil::IsQuestHidden(quest->Data())) quests.push_back(std::make_shared<UISpecialQuestInfoSource>(quest));
    if (questList) questList->SetSourceList(quests).Renew();
    RefreshSwitch();
}

void UISpecialQuestPackPopup::RefreshSwitch() {
    const auto status = Inn().GetQuestPackStatusInfo(_questPackType, Now());
    const bool isOver = status.isExpired || !status.isVisible || status.isReachedMaxCompleteCount || status.isMaxDailyCompletes;
    // The order decides when several flags hold. An accepted pack that has also expired gets one
    // of the three accepted names, not "Ended", and a pack in cooldown that has reached its
    // maximum gets "Ended", not "InWaitTime". "Locked" therefore means that none of the earlier
    // cases holds and a condition is unmet. The schema is read only for an accepted pack.
    if (switchState)
        switchState->Switch(status.isAccepted         ? (status.questPackSchema->IsAllQuestsCompleted(Team()) ? "CanComplete"
                                                         : IsStory(_questPackType)                            ? "StoryAccepted"
                                                                                                              : "AfterAccept")
                            : isOver                  ? "Ended"
                            : status.isCooldown       ? "InWaitTime"
                            : !status.isConditionPass ? "Locked"
                                                      : "BeforeAccept");
}

// ---- taking it on ----

void UISpecialQuestPackPopup::OnAcceptBtnClicked() {
    // The day may have turned while the popup stood open, and the matrix may have picked other
    // packs since.
    if (PickTimeOf(_questPackType) != _popupPickTime) return UIAlert::Refuse("code.uispecialquestpackpopup.11");
    const auto status = Inn().GetQuestPackStatusInfo(_questPackType, Now());
    // The limit on live packs counts only inside a matrix. With a limit of 1 the running pack can
    // be exchanged for this one; with a limit of 3 the player is refused, since ReplaceRunning
    // gives up just one pack.
    if (!status.matrixData || !status.isMaxLiveAccepts) return RunAcceptSpecialQuestPackSequence();
    const Ptr<SpecialQuestMatrixSchema> matrix = Inn().GetBelongingQuestMatrixSchema(_questPackType);
    if (status.matrixData->maxLiveAccepts != 1 || !matrix) return UIAlert::Refuse("code.uispecialquestpackpopup.12");
    ReplaceRunning(matrix);
}

/// Only one of its kind can run: the player may change his mind.
void UISpecialQuestPackPopup::ReplaceRunning(const Ptr<SpecialQuestMatrixSchema>& matrix) {
    if (matrix->currentAccepts.empty()) return RunAcceptSpecialQuestPackSequence();
    // One running pack with the Uncancellable trait is enough to refuse the exchange. The trait is
    // one bit among others, hence the test with &.
    for (const int32_t type : matrix->currentAccepts)
        if (const auto* data = Inn().GetQuestPackData(type); data && data->questPackTrait & int32_t(SpecialQuestPackTrait::Uncancellable))
            return UIAlert::Refuse("code.uispecialquestpackpopup.12");
    // The first entry is enough, because OnAcceptBtnClicked comes here only when the limit is 1.
    const int32_t running = matrix->currentAccepts[0];
    const bool wasTold = SpecialQuestStoryQuestStateHelper::IsCompletedOnceOrMore(Inn().GetStoryQuestPackState(running));
    const Ptr<SpecialQuestPackSchema> other = Team().FindSpecialQuestPackSchema(running);
    const bool isDone = other && other->IsAllQuestsCompleted(Team());  // only its reward is still to be fetched
    // The category is that of the new pack, the other two facts are those of the running one. For
    // a story it matters whether the running pack was completed before; otherwise it matters
    // whether its reward still waits.
    const char* question = !IsStory(_questPackType) ? (isDone ? "ui.inn.handinfirst" : "code.uispecialquestpackpopup.7")
                           : wasTold                ? "code.uispecialquestpackpopup.18"
                                                    : "code.uispecialquestpackpopup.10";
    UIMessagePopup::Show(Empty, Localizer::LT(question), Localizer::LT("code.uispecialquestpackpopup.8"),
                         Localizer::LT("code.uispecialquestpackpopup.9"), [self = Ref(this), running](UIPopupResult result) {
        if (!self || result != UIPopupResult::Yes) return;
        // The player has just agreed, so dontAsk is true. The new pack is accepted only after the
        // cancel has reported success, because until then the old one fills the limit.
        CancelSpecialQuestPack(running, true, [self](bool done) {
            if (self && done) self->RunAcceptSpecialQuestPackSequence();
        });
    });
}

void UISpecialQuestPackPopup::RunAcceptSpecialQuestPackSequence() {
    AcceptSpecialQuestPackSequence::Run(_questPackType, _popupPickTime, {this, [this](bool done, bool dateChanged) {
        if (!done) return;
        // The sequence can come back done although the date has changed. Leaving here keeps
        // PropagateQuestAccept from announcing the pack as accepted.
        if (dateChanged) return UIAlert::Refuse("code.uispecialquestpackpopup.11");
        Inn().PropagateQuestAccept(_questPackType);
        RefreshSwitch();
        questPackInfo->Refresh();
        if (questList) questList->Refresh();
        if (IsStory(_questPackType)) return OnMoveBtnClicked();
        const String name = SpecialQuestDescTool::BuildName(_questPackType);
        const bool runsItself =
            questPackInfo->LabelFormatterConditionChecker(UISpecialQuestPackInfo::LabelFormatterConditionType::IsAbleToAutoRun);
        // The captures by reference hold because ask is called right here. The answer comes later,
        // so the inner callback takes its own copy of answered and a Ref to the popup.
        const auto ask = [&](const char* question, const char* yes, const char* no, auto answered) {
            UIMessagePopup* popup = UIMessagePopup::Show(Empty, Format(Localizer::LT(question), name), Localizer::LT(yes),
                                                         Localizer::LT(no), [self = Ref(this), answered](UIPopupResult result) {
                if (self) answered(*self, result);
            });
            if (popup) popup->ShowCross();
        };
        if (runsItself)
            ask("code.uispecialquestpackpopup.13", "code.uispecialquestpackpopup.14", "code.uispecialquestpackpopup.15",
                [](UISpecialQuestPackPopup& popup, UIPopupResult result) {
                // Here the second button, with the result No, starts the automatic run. Any other
                // result leaves this popup as it is.
                if (result == UIPopupResult::No) popup.OnAutoBtnClicked();
            });
        else
            ask("code.uispecialquestpackpopup.2", "code.uispecialquestpackpopup.3", "code.uispecialquestpackpopup.4",
                [](UISpecialQuestPackPopup& popup, UIPopupResult result) {
                if (result == UIPopupResult::Yes) popup.OnMoveBtnClicked();
            });
    }});
}

void UISpecialQuestPackPopup::OnInactiveAcceptBtnClicked() {
    // The sequence names the reason for the refusal; an empty answer falls back to general words.
    const String why = AcceptSpecialQuestPackSequence::GetAcceptErrorMessage(_questPackType);
    UIAlert::Show(why.empty() ? Localizer::LT("code.uispecialquestpackpopup.1") : why);
}

// ---- giving it up, handing it in ----

void UISpecialQuestPackPopup::CancelSpecialQuestPack(int32_t questPackType, bool dontAsk, Func<void(bool)> callback) {
    // Needs no open popup, so ReplaceRunning and OnCancelBtnClicked share it. The manager is
    // looked up when the sequence ends and may be gone by then. The callback may be empty, and
    // otherwise hears of failure as well as success.
    CancelSpecialQuestPackSequence::Run(questPackType, dontAsk, [questPackType, callback](bool done) {
        if (done) {
            ForgetSeen(questPackType);
            if (SpecialQuestManager* inn = SpecialQuestManager::Instance()) inn->PropagateQuestCancel(questPackType);
        }
        if (callback) callback(done);
    });
}
void UISpecialQuestPackPopup::OnCancelBtnClicked() {
    CancelSpecialQuestPack(_questPackType, false, [self = Ref(this)](bool done) {
        if (self && done) self->Ok();
    });
}
void UISpecialQuestPackPopup::OnInactiveCancelBtnClicked() { UIAlert::Refuse("code.uispecialquestpackpopup.5"); }

void UISpecialQuestPackPopup::OnCompleteBtnClicked() {
    CompleteSpecialQuestPackSequence::Run(_questPackType, {this, [this](bool done) {
        if (!done) return;
        // The seen mark is cleared before the news goes out, so whoever reacts to it and reads the
        // mark finds it already cleared.
        ForgetSeen(_questPackType);
        Inn().PropagateQuestComplete(_questPackType);
        Ok();
    }});
}

// ---- setting out ----

void UISpecialQuestPackPopup::OnMoveBtnClicked() {
    // The popup closes only if a way was found; otherwise it stays open behind the refusal.
    if (!SpecialQuestWay::Lead(_questPackType)) return UIAlert::Refuse("code.uispecialquestpackpopup.6");
    Ok();
}
void UISpecialQuestPackPopup::OnAutoBtnClicked() {
    // A run that does not start leaves the popup open, and no message is shown from here.
    if (SpecialQuestWay::Run(_questPackType)) Ok();
}

}  // namespace game
