/*
 * Draws the kettles of the inn from the team's data and the clock, takes finished brews out,
 * lights idle kettles, and swaps the list for the work at one kettle. Renew is the hub: it
 * rebuilds the list, then the figures and switches, then the timers, and a timer that runs out
 * calls Renew again. How a kettle stands is worked out by StateOf at each question, so a click is
 * judged by the present moment and not by what was drawn. The work screen is made at its first
 * use, kept in _craftMode and then only switched on and off; the list's timers rest while it is
 * open.
 */
#include "screens/inn/InnViewContextAlchemy.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/base/Hook.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/inn/AlchemyPopups.h"
#include "screens/inn/AlchemySequences.h"
#include "screens/inn/InnViewContextModeCraft.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/menu/UIContentsNoticePopup.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILoader.h"
#include "ui/UIScreenFade.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(InnViewContextAlchemy, listAlchemy, labelLevel, labelExp, labelInProgressCount, labelCompleteCount, barExp, craftModeRoot,
        switcherIsCraftMode, switcherIsMaxLevel, switcherCanGetReward, switcherCanStart, switcherIsMinded)
METHODS(InnViewContextAlchemy, OnSelectedAlchemyList, StartAllAlchemy, GetRewardAllAlchemy)

namespace {

using Phase = KettleState::Phase;

KettleState StateOf(int32_t slotIdx) { return AlchemyDeals::StateOf(Team(), slotIdx, Now()); }
// The last row of the table holds the number of kettles; without rows there are none, and every
// loop over them ends at once.
int32_t KettleCount() { return ItemRows().alchemySlotDatas.empty() ? 0 : ItemRows().alchemySlotDatas.back()->count; }

/// The kettles that stand so, by their numbers.
List<int32_t> KettlesThat(bool (*test)(const KettleState& state)) {
    List<int32_t> found = Empty;
    for (int32_t i = 0; i < KettleCount(); ++i)
        if (test(StateOf(i))) found.push_back(i);
    return found;
}
bool IsDone(const KettleState& state) { return state.phase == Phase::Done; }
bool IsIdle(const KettleState& state) { return state.phase == Phase::Idle; }

/// Whoever leaves with something still in the kettle is asked whether he wants to see to it first.
const Fills filled([] {
    // Sets what the notice popup does to open its contents: the inn is pushed with "Alchemy" as
    // its startup mode.
    UIContentsNoticePopup::openContents = [](UIContentsNoticePopup::ContentsType) {
        const auto param = std::make_shared<InnViewParam>();
        param->startupMode = "Alchemy";
        ViewLoader::Instance().Push(ViewType::InnView, param);
    };
});

}  // namespace

// Having a _craftMode is not enough, since it is kept, inactive, after the player has gone back to
// the list.
bool InnViewContextAlchemy::IsAtWork() const { return _craftMode && _craftMode->Object().IsActive(); }

// ---- coming and going ----

void InnViewContextAlchemy::OnEnter() {
    Switch(switcherIsCraftMode, false);
    // The list has to be filled before the next step can select a kettle in it.
    Renew();
    OpenWhereThePlayerWas();
}

/// Whoever went away from the work at a kettle, for what it lacks, comes back to it.
void InnViewContextAlchemy::OpenWhereThePlayerWas() {
    InnViewParam::AlchemyContextParam& back = Param()->alchemyContextParam;
    // Each wish is taken out and set back to -1, so that it is fulfilled once and not again at the
    // next entry.
    const int32_t type = std::exchange(back.startupAlchemyGameResourceType, -1), item = std::exchange(back.startupAlchemyItemType, -1);
    const int32_t slotIdx = std::exchange(back.startupSlotIdx, -1);
    // The type must be a real one: a slot for which the team has no schema is listed with -1 for
    // both type and item, and would otherwise match.
    if (type != -1 && listAlchemy)
        listAlchemy->Select([=](UIAlchemyListElem& elem) {
            const AlchemySchema& kettle = *elem.Source();
            // Without a slot number, type and item alone decide.
            return kettle.gameResourceType == type && kettle.itemType == item && (slotIdx == -1 || kettle.slotIdx == slotIdx);
        });
    if (std::exchange(back.showAllStartPopup, false)) StartAllAlchemy();
    if (std::exchange(back.showGameResourceLocationInfoPopup, false))
        UIGameResourceLocationInfoPopup::Show(Localizer::LT("code.innviewcontextalchemy.6"), true, GameResourceType::Energy,
                                              [tab = Ref<InnViewContextAlchemy>(this)] {
            // Raises the flag again when the player follows the popup elsewhere, so that the popup
            // is shown once more on his return.
            if (tab && tab->Param()) tab->Param()->alchemyContextParam.showGameResourceLocationInfoPopup = true;
        }, nullptr);
}

void InnViewContextAlchemy::OnExit() {
    if (IsAtWork()) {
        // What the way back needs is noted before Exit ends the work. Unlike SwitchCraftMode, this
        // path doesn't call Renew, as the whole tab is going.
        _craftMode->RememberForTheWayBack();
        _craftMode->Exit();
        _craftMode->Object().SetActive(false);
    }
    if (listAlchemy) listAlchemy->Clear();
    // The timers' callbacks hold a plain pointer to this screen, so they must not outlast the
    // visit.
    TimeEventSystem::Attach(Object()).Clear();
}
void InnViewContextAlchemy::OnCleanup() {
    // The member is emptied first, so that IsAtWork is already false while the object is being
    // destroyed.
    if (const auto work = std::exchange(_craftMode, nullptr)) work->Object().Destroy();
}

void InnViewContextAlchemy::OnViewCheckWhenBack(Func<void(bool)> callback) {
    // Read before ShowKettles, because without a fade the switch happens within that call and
    // IsAtWork would then say false. At work, the step back leads to the list and the callback
    // gets false, so the inn stays open.
    const bool isAtWork = IsAtWork();
    if (isAtWork) ShowKettles();
    callback(!isAtWork);
}

// ---- the kettles ----

void InnViewContextAlchemy::Renew() {
    RenewAlchemyList();
    RefreshAlchemyInfo();
    // Comes after the list, since the timers are hung on the elements now in it.
    SetTimeEventSystem();
    NotifierManager::Instance().InvalidateAll();
}

/// The one that is ready stands in front, then those that will be first.
void InnViewContextAlchemy::RenewAlchemyList() {
    if (!listAlchemy) return;
    List<Ptr<AlchemySchema>> kettles = Empty;
    for (int32_t i = 0; i < KettleCount(); ++i) {
        Ptr<AlchemySchema> kettle = Team().FindAlchemySchema(i);
        if (!kettle) {
            // A slot the team has no schema for still gets a row, made here for the list alone and
            // not put into the team's data.
            kettle = std::make_shared<AlchemySchema>();
            kettle->slotIdx = i;
            kettle->gameResourceType = kettle->itemType = -1;
        }
        kettles.push_back(kettle);
    }
    const auto rank = [](const Ptr<AlchemySchema>& kettle) {
        const KettleState state = StateOf(kettle->slotIdx);
        // Indexed by the number of the phase: phase 0 gets rank 4 and stands last, phase 4 gets 0
        // and stands first. Whoever adds or reorders phases has to change this table too.
        constexpr int32_t Order[] = {4, 3, 2, 1, 0};  // of the phases
        // Within a phase the shorter time left goes first, then the lower slot number. Of two
        // boiling kettles with 120 and 300 left, the one with 120 leads.
        return std::tuple(Order[size_t(state.phase)], state.left, kettle->slotIdx);
    };
    std::ranges::sort(kettles, {}, rank);
    listAlchemy->SetSourceList(kettles).Renew();
}

void InnViewContextAlchemy::RefreshAlchemyInfo() {
    const TeamBalanceData& company = TeamRows();
    const int32_t needed = company.alcExpTableData->CalcMaxExp(Team().alcLevel);
    Write(labelLevel, Format("{0}", Team().alcLevel));
    Write(labelExp, Format("{0:N0}/{1:N0}", Team().alcExp, needed));
    // A level without a needed amount leaves the bar as it is, instead of dividing by zero.
    if (barExp && needed > 0) barExp->Set(float(Team().alcExp) / float(needed));
    const List<int32_t> done = KettlesThat(IsDone);
    Write(labelInProgressCount, Format("{0}", KettlesThat([](const KettleState& state) { return state.phase == Phase::Boiling; }).size()));
    Write(labelCompleteCount, Format("{0}", done.size()));
    Switch(switcherIsMaxLevel, Team().alcLevel >= company.maxAlcLevel);
    Switch(switcherCanGetReward, !done.empty());
    Switch(switcherCanStart, !KettlesThat(IsIdle).empty());
    // On only when nothing at all speaks against lighting every idle kettle, by the same test that
    // StartAllAlchemy makes.
    Switch(switcherIsMinded, !WhyNotStartAll());
}

void InnViewContextAlchemy::SetTimeEventSystem() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // Old timers go first, as Renew may have given the list other elements.
    times.Clear();
    if (!listAlchemy) return;
    for (UIAlchemyListElem* elem : listAlchemy->ContElems()) {
        if (!elem || elem->State().phase != Phase::Boiling) continue;
        const KettleState state = StateOf(elem->Source()->slotIdx);
        // The time of the batches behind the present one, and the length of one batch, at least 1
        // because it is a divisor.
        const int64_t after = state.left - state.batchLeft, whole = std::max<int64_t>(1, elem->AlchemyData()->craftTime);
        times.SetTimeout(Format("ProgressInfo_{0}", elem->Source()->slotIdx), TimeEventPriority::VeryHigh, state.UntilDone())
            .SetOnUpdate([elem = Ref<UIAlchemyListElem>(elem), after, whole](int64_t left) {
            // The bar shows the present batch, the time shown beside it covers all of them. With a
            // craftTime of 60, 15 left on the timer and 120 behind it, the bar gets 0.75 and the
            // time 135.
            if (elem) elem->SetInProgressBar(float(1 - double(left) / double(whole)), left + after);
        }).SetOnTime([this](int64_t) {
            // Renew sets new timers for whatever still boils, so this one needn't run on.
            Renew();
            return TimeEventOnTimeResult::StopRunning;
        });
    }
}

void InnViewContextAlchemy::OnSelectedAlchemyList(UIAlchemyListElem& elem) {
    const int32_t slotIdx = elem.Source()->slotIdx;
    const Phase phase = StateOf(slotIdx).phase;
    // Of the phases, Locked is refused and Done is emptied on the spot; any other leads to the
    // work at that kettle.
    if (phase == Phase::Locked) UIAlert::Refuse("code.innviewcontextalchemy.2");
    else if (phase == Phase::Done) GetReward({slotIdx});
    else PlayInternal(true, slotIdx);
}

// ---- taking out, and lighting ----

void InnViewContextAlchemy::GetRewardAllAlchemy() {
    const List<int32_t> done = KettlesThat(IsDone);
    if (done.empty()) UIAlert::Refuse("code.innviewcontextalchemy.4");
    else GetReward(done);
}

void InnViewContextAlchemy::GetReward(const List<int32_t>& slotIdxs) {
    GetAlchemyRewardSequence::Units units;
    for (const int32_t slotIdx : slotIdxs) {
        const auto unit = std::make_shared<GameRequest::GetAlchemyReward::RequestUnit>();
        unit->slotIdx = slotIdx;
        units.push_back(unit);
    }
    // The level is noted before the request is sent, because the reward may raise it. The level
    // popup waits until the reward popup is closed.
    const auto show = [before = Team().alcLevel](const GameResources& rewards) {
        UIRewardPopup::Show(Localizer::LT("code.getcraftinnitemrewardsequence.2"), GameResourceDataUtil::MergeGameResources(rewards),
                            [before](UIPopupResult) {
            if (Team().alcLevel != before) UIAlchemyLevelUpPopup::Show(before);
        });
    };
    GetAlchemyRewardSequence::Run(units, show, {this, [this](bool isDone) {
        if (isDone && Object().IsActive()) Renew();
    }});
}

// Gives the text key of the first obstacle, or null if there is none. One idle kettle that is
// empty or can't be lit for a single batch holds back all of them.
const char* InnViewContextAlchemy::WhyNotStartAll() const {
    const List<int32_t> idle = KettlesThat(IsIdle);
    if (idle.empty()) return "code.innviewcontextalchemy.3";
    for (const int32_t slotIdx : idle)
        if (Team().FindAlchemySchema(slotIdx)->slots.empty()) return "code.innviewcontextalchemy.5";
    for (const int32_t slotIdx : idle)
        if (const char* why = AlchemyDeals::ToStart(Team(), slotIdx, 1, Now())) return why;
    return nullptr;
}
void InnViewContextAlchemy::StartAllAlchemy() {
    // Asked again at the click, as the switch on the button shows only how things stood at the
    // last Renew.
    if (const char* why = WhyNotStartAll()) return UIAlert::Refuse(why);
    const List<int32_t> idle = KettlesThat(IsIdle);
    UIAlchemyAllStartPopup::Show(idle, [tab = Ref<InnViewContextAlchemy>(this)](UIPopupResult result) {
        if (tab && tab->Object().IsActive() && result == UIPopupResult::Yes) tab->Renew();
    });
}

// ---- to the work at one of them, and back ----

/// Behind a cover, which goes again whatever becomes of this screen meanwhile.
void InnViewContextAlchemy::PlayInternal(bool isCraftMode, int32_t slotIdx) {
    constexpr float OutAndIn = 0.5f;
    UIBlockerManager::BlockForSeconds(OutAndIn);
    const Ref<UIScreenFade> fade = UIScreenFade::Create(UIScreenFade::Type::Empty, true);
    // Runs when the screen is covered. The tab may have been left by then, so it is checked, but
    // the fade is lifted in either case.
    const auto change = [tab = Ref<InnViewContextAlchemy>(this), fade, isCraftMode, slotIdx] {
        if (tab && tab->Object().IsActive()) tab->SwitchCraftMode(isCraftMode, slotIdx);
        if (fade) fade->FadeIn(nullptr);
    };
    if (fade) fade->FadeOut(change, -1);
    else change();
}

void InnViewContextAlchemy::SwitchCraftMode(bool isCraftMode, int32_t slotIdx) {
    if (isCraftMode && !_craftMode) {
        const Ptr<const Template> prefab = UILoader::LoadPrefab("UI/Prefab/View/InnView/InnViewContextModeCraft");
        // Leaves before any switch is touched, so the list stays on show if the prefab can't be
        // loaded.
        if (!prefab) return;
        _craftMode = prefab->Instantiate(GetWorld(), craftModeRoot ? craftModeRoot.Get() : &Object()).Get<InnViewContextModeCraft>();
    }
    if (!_craftMode) return;
    Switch(switcherIsCraftMode, isCraftMode);
    if (isCraftMode) {
        // Otherwise a kettle that finishes meanwhile would call Renew on the list behind the work.
        // The Renew on the way back sets the timers again.
        TimeEventSystem::Attach(Object()).Clear();
        _craftMode->Object().SetActive(true);
        // Stands between activation and Init, so that Init comes to a screen that has already been
        // started.
        GetWorld().StartPending();
        _craftMode->Init(*this, slotIdx);
    } else {
        _craftMode->Exit();
        _craftMode->Object().SetActive(false);
        Renew();
    }
    // Must come last: UseModelViewer depends on whether the work object is active, which has only
    // just been changed.
    View()->RefreshModelViewerState();
}

}  // namespace game
