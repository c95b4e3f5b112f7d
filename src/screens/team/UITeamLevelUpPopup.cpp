/*
 * Tells the player, once and at a moment when he can read it, that his company has gained levels.
 * A rise only leaves a mark in the team's save data: the level from which he hasn't been told yet.
 * ShowReached later compares that mark with the present level, clears it and opens the popup; it
 * is reached through the reward popup's hook and whenever a view outside battle, report, login and
 * patch has finished loading. Callers that come while the popup is open are queued in a per-world
 * record and served when it closes.
 */
#include "screens/team/UITeamLevelUpPopup.h"

#include <algorithm>

#include "account/economy/AccountEvents.h"
#include "account/progress/UnlockDescTool.h"
#include "account/progress/UnlockManager.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/startup/LoginSteps.h"
#include "screens/parts/team/CompanyOnShow.h"
#include "screens/parts/team/UITeamInfo.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/TouchShield.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UITeamLevelUpPopup, prevTeamInfo, curTeamInfo, labelRechargeAmount, labelDoors, labelDoorsDesc, heroes)

namespace {

/// Rewards may come while it is open. What follows them waits until it has been read, too.
struct Shown {
    Ref<UITeamLevelUpPopup> popup;
    std::vector<Func<void()>> then;
};
PerWorld<Shown> shown;

/// A battle's report is left to itself: the player hears on the way home, or when he comes back to the game. Nothing lies over the login,
/// should the connection go first.
const PlayService onArrival(PlayService::Unlocks, [](const Ptr<TeamSchema>&, const LoginContext&) {
    static PerWorld<Ref<ViewLoader>> loader;
    // Remembers which loader has the handler already: a second run with the same loader would add
    // it twice, while a new loader needs its own.
    if (!ViewLoader::HasInstance() || loader == &ViewLoader::Instance()) return;
    loader = &ViewLoader::Instance();
    loader->onCompleteLoadingView.Add([] {
        constexpr ViewType Elsewhere[] = {ViewType::BattleView, ViewType::ReportView, ViewType::LoginView, ViewType::PatchView};
        if (std::ranges::find(Elsewhere, ViewLoader::Instance().CurrentViewType()) == std::end(Elsewhere))
            UITeamLevelUpPopup::ShowReached(nullptr);
    });
});

const Fills joins([] {
    UIRewardPopupUtil::showTeamLevel = UITeamLevelUpPopup::ShowReached;
    AccountEvents::TeamLevelChanged.Add([](TeamSchema& team, int32_t from, int32_t to) {
        if (to <= from || !Session::HasInstance() || &Team() != &team) return;
        TeamSaveData& kept = *Session::Instance().TeamSaveData();
        const int32_t told = kept.UntoldLevelsAfter();
        // Zero means that nothing is pending. Otherwise the lowest level stays: rises from 5 to 6
        // and then from 6 to 8 leave 5, so that one popup covers all three levels.
        if (told == 0 || told > from) kept.SetUntoldLevelsAfter(from);
    });
});

}  // namespace

UITeamLevelUpPopup* UITeamLevelUpPopup::Show(const Ptr<TeamSchema>& team, int32_t prevLevel, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UITeamLevelUpPopup>("Ui/Popup/TeamLevelUpPopup", std::move(callback));
    if (!popup) return nullptr;
    popup->Init(team, prevLevel);
    TouchShield::Cover(*popup);
    return popup;
}

void UITeamLevelUpPopup::ShowReached(Func<void()> done) {
    if (shown->popup) {
        if (done) shown->then.push_back(std::move(done));
        return;
    }
    const Ptr<TeamSchema>& team = Session::Instance().TeamPtr();
    TeamSaveData* kept = Session::Instance().TeamSaveData();
    const int32_t from = team && kept ? kept->UntoldLevelsAfter() : 0;
    // While a view is loading the mark is left as it is, so a later call can still show the popup.
    const bool isDue = from != 0 && from < team->level && !ViewLoader::Instance().IsLoading();
    if (!isDue) return done ? done() : void();
    // Cleared before the popup opens, so the calls made when it closes find only levels gained in
    // the meantime.
    kept->SetUntoldLevelsAfter(0);
    shown->then = {std::move(done)};
    shown->popup = Show(team, from, [](UIPopupResult) {
        shown->popup = nullptr;
        // The popup is forgotten and the queue emptied before anyone is served, because
        // ShowReached reads and refills both. If new levels came meanwhile, the first caller opens
        // another popup and the rest queue up behind that one.
        for (const auto& next : std::exchange(shown->then, {})) ShowReached(next);
    });
}

void UITeamLevelUpPopup::Init(const Ptr<TeamSchema>& team, int32_t prevLevel) {
    // Both infos share one team, so the old level is told as an offset: from 10 to 12 it is -2.
    prevTeamInfo->levelOffset = prevLevel - team->level;
    prevTeamInfo->SetSource(team);
    curTeamInfo->SetSource(team);
    labelRechargeAmount->SetText(Format("+{0}", TeamRows().CalcEnergyRechargeAmountByLevelUp(prevLevel, team->level)));
    const List<int32_t> doors = UIQuickWays::DoorsOpenedBetween(prevLevel, team->level);
    // All the doors are named, but only the first whose id CanPushToPopup refuses is described.
    const auto untold = std::ranges::find_if(doors, [](int32_t id) { return !UnlockIdUtil::CanPushToPopup(id); });
    Write(labelDoors,
          doors.empty() ? String(Empty) : Localizer::LTFormat("ui.levelup.doors", UnlockDescTool::BuildUnlockContentNames(doors)));
    Write(labelDoorsDesc, untold == doors.end() ? String(Empty) : UnlockDescTool::BuildUnlockContentDesc(*untold));
    ShowCompany(*team, heroes);
    UISoundTable::PlaySound(UISoundType::TeamLevelUp);
}

}  // namespace game
