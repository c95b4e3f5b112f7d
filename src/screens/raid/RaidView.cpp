/*
 * Runs the raid office, where the player searches for a raid card and then sets out, sweeps it or
 * throws it away. The state lives in the team's RaidSchema: server answers change it there, and
 * the screen is redrawn from it. Redrawing the card is asked for through `_shouldRefreshList`,
 * which OnUpdate turns into one ShowCard. ShowCard takes the first card into `_curCard` and
 * switches between the search desk and the sheet. Server answers hold the screen by a Ref, so the
 * data is updated even when the player has left.
 */
#include "screens/raid/RaidView.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaDeals.h"
#include "account/modes/RaidDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "arena/net/NetworkService.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/Keeper.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "platform/FirebaseHelper.h"
#include "screens/economy/ShopOpenManager.h"
#include "screens/friend/FriendUtil.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/raid/RaidPopups.h"
#include "screens/raid/UIArenaRewardInfo.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/RaidRequests.h"
#include "showcase/UIModelViewer.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINpcSpeech.h"
#include "ui/ViewLoader.h"
#include "ui/resource/UIGameResourceInfo.h"

namespace game {

MEMBERS(RaidView, labelHunterLv, labelHunterExp, labelCommonReward, labelReaminedRefreshTime, labelSearch, labelName, labelDegree,
        labelRemainedTime, barHunterExp, barRemainedTime, searchCostInfo, modelViewer, rewardInfo, npcSpeech, switcherByCanGetCommonReward,
        switcherByHasFreeCount, switcherCanSearch, switcherBySearching, switcherByHasRaid, switcherByCanSweep, switcherByHasRemainTime,
        searchingObj, sweepingObj, searchDuration, sweepDuration)
METHODS(RaidView, Search, SetOut, Sweep, Delete, ClickCommonReward)

namespace {

const Screen<RaidView> screen(
    {.title = "code.uitopbar.18", .music = ScreenMusic(SoundCategory::RaidView, 1), .hasPurses = false, .keepsLines = true});
const Fills filled([] { Ways::raid = [] { ArenaUtil::MoveToRaidViewFromNonArenaViews(); }; });

// Dereferences without a check, so the team has to have its raid data before this screen opens.
RaidSchema& Raid() { return *Team().GetRaid(); }

/// What can be held: neither experience nor the boxes that were opened at once.
GameResources ThingsOf(const GameResources& won) {
    // Merged into a list of its own, so `won` stays whole. The kinds of experience are recognised
    // by their range of enum values, both ends included; a new value between TeamExp and GuildExp
    // would be left out as well.
    GameResources things = GameResourceDataUtil::MergeGameResources(won);
    std::erase_if(things, [](const auto& thing) {
        return (thing->type >= int32_t(GameResourceType::TeamExp) && thing->type <= int32_t(GameResourceType::GuildExp)) ||
               thing->type == int32_t(GameResourceType::Gotcha);
    });
    return things;
}

}  // namespace

void RaidView::ResetPrivateVariables() {
    _shouldRefreshList = false;
    _curCard = nullptr;
    // These two remember what is already on show. Resetting them makes the next ShowBoss and
    // ShowDesk draw again instead of returning early.
    shownBoss = 0;
    shownStage = Empty;
}

void RaidView::OnStartup() {
    if (npcSpeech) npcSpeech->Begin(Localizer::LT("URaidView_NpcSpeech.Lb"));
    Enter();
}
/// The clerk alone, or aside while somebody hangs on the sheet.
void RaidView::ShowDesk(bool hasCard) {
    const char* stage = hasCard ? "Raid" : "RaidSearch";
    // ShowCard comes here at each refresh. The scene is loaded only when the stage differs from
    // the last one, so the clerk doesn't flicker.
    if (std::exchange(shownStage, stage) == stage) return;
    ViewBackgroundManager::Instance().ChangeBackground(stage, [] {
        const auto clerk = std::make_shared<ActorSchema>();
        clerk->race = Keeper::Ledga;
        // Actors of the former stage are cleared first, because the clerk takes place 0.
        ViewBackgroundManager::Instance().ClearActors();
        ViewBackgroundManager::Instance().CreateActor(0, clerk, false, TeamFlagType::None, 0);
    });
}
void RaidView::OnCleanup() {
    // The timers' callbacks hold a bare `this`, so they have to go with the screen.
    TimeEventSystem::Attach(Object()).Clear();
    ViewBackgroundManager::Leave();
}
void RaidView::OnUpdate() {
    ViewBaseEx::OnUpdate();
    // The flag is lowered before drawing. Several wishes between two updates thus give one
    // ShowCard, and a wish raised during it is kept for the next update.
    if (std::exchange(_shouldRefreshList, false)) ShowCard();
}
void RaidView::CheckWhenBack(Func<void(bool)> answer) {
    const NS_Lobby* yard = NetworkServiceManager::Find<NS_Lobby>();
    // Leaving is refused only while the lobby is connected and has a game type in matchmaking. A
    // lobby that has lost its connection doesn't hold anybody back.
    const bool waits = yard && yard->IsConnected() && yard->MatchMakingGameType != 0;
    if (waits) UIAlert::Refuse("code.raidview.3");
    answer(!waits);
}

// Runs at the start and again at each daily reset. What is known locally is shown at once, and the
// answer of the server draws it a second time.
void RaidView::Enter() {
    Switch(switcherBySearching, false);
    ShowCard();  // what he has found before
    ShowHunter();
    const Ref<RaidView> self(this);
    ArenaUtil::RequestEnterRaid([self] {
        if (!self) return;
        self->ShowHunter();
        self->_shouldRefreshList = true;
    }, [] { UIMessagePopup::Show(Localizer::LT("code.raidview.9"), [](auto) { ViewLoader::Instance().BackToPrev(); }); });
    TimeEventSystem::Attach(Object())
        .SetPlanStartTime("Raid.resetPlan", TimeEventPriority::Medium, ArenaRows().raidResetPlan)
        .SetOnUpdate([this](int64_t left) {
        Write(labelReaminedRefreshTime, Localizer::LTFormat("code.raidview.25", TimeFormatter::GetRemainTimeString(left)));
    }).SetOnTime([this](int64_t) { return Enter(), TimeEventOnTimeResult::KeepRunning; });  // the day's searches are back
}

// ---- what there is ----

void RaidView::ShowHunter() {
    const RaidSchema& raid = Raid();
    const int32_t most = ArenaRows().CalcMaxHunterExp(raid.hunterLv);
    const bool isGrown = raid.hunterLv >= ArenaRows().maxHunterLv;
    Write(labelHunterLv, Format("{0}", raid.hunterLv));
    Write(labelHunterExp, isGrown ? String("MAX") : Format("{0}/{1}", raid.hunterExp, most));
    // The bar is a share from 0 to 1: 30 of 120 gives 0.25. At the highest level, or when the
    // table gives no positive maximum, it is full, which also avoids dividing by zero.
    if (barHunterExp) barHunterExp->Set(isGrown || most < 1 ? 1 : float(raid.hunterExp) / float(most));
    const int32_t shared = Session::Instance().TeamCache()->FriendCommonRewardCount;
    Switch(switcherByCanGetCommonReward, shared > 0);
    Write(labelCommonReward, Localizer::LTFormat("code.raidview.33", shared));
}

void RaidView::ShowSearch() {
    const RaidCardCommonData& rules = *ArenaRows().raidCardCommon;
    // Used searches can exceed the limit if the rules change, hence the floor of 0. With limits of
    // 3 free and 2 paid, and one free search used, 2 + 2 are left and the label says 4 and 5.
    const int32_t free = std::max(0, rules.dailyFreeSearchCount - Raid().freeSearchCount);
    const int32_t paid = std::max(0, rules.dailyPaidSearchCount - Raid().paidSearchCount);
    Switch(switcherByHasFreeCount, free > 0);
    if (searchCostInfo) searchCostInfo->SetSource(rules.paidSearchCost);
    Switch(switcherCanSearch, free + paid > 0);
    Write(labelSearch, Localizer::LTFormat("code.raidview.24", free + paid, rules.dailyFreeSearchCount + rules.dailyPaidSearchCount));
}

void RaidView::ShowCard() {
    // One card is shown, the first. With no cards this has to give null, and the rest of the
    // method relies on it.
    _curCard = Raid().cards.ValueAt(0);
    Switch(switcherByHasRaid, _curCard != nullptr);
    ShowDesk(_curCard != nullptr);
    // Removed before the early return too: the timeout of a former card would otherwise go on
    // writing its time when that card is gone or another has taken its place.
    TimeEventSystem::Attach(Object()).RemoveEventByName("Timeout");
    if (!_curCard) return ShowSearch();

    const int64_t left = _curCard->expireTime - Now();
    Switch(switcherByCanSweep, left > 0);
    Switch(switcherByHasRemainTime, left > 0);
    Write(labelName, ActorDescTool::GetActorName(_curCard->bossType));
    Write(labelDegree, Localizer::LTFormat("code.raidview.21", _curCard->degree));
    if (rewardInfo) {
        const int32_t type = GameType::Make(GameCategoryType::Raid, _curCard->type, _curCard->degree);
        rewardInfo->SetSource(std::make_shared<UIRaidRewardInfoSource>(type));
    }
    ShowTime(left);
    ShowBoss(_curCard->bossType);
    // An expired card stays on the sheet without time and without the sweep; it needs no timer.
    if (left <= 0) return;
    TimeEventSystem::Attach(Object())
        .SetTimeout("Timeout", TimeEventPriority::Medium, left)
        .SetOnUpdate([this](int64_t remaining) {
        ShowTime(remaining);
    }).SetOnTime([this](int64_t) {
        // Only the flag is set here. Calling ShowCard directly would remove this very event while
        // it is still running.
        _shouldRefreshList = true;
        return TimeEventOnTimeResult::KeepRunning;
    });
}

void RaidView::ShowTime(int64_t left) {
    const RaidCardData* row = _curCard ? _curCard->CachedData() : nullptr;
    Write(labelRemainedTime,
          left > 0 ? Localizer::LTFormat("code.raidview.23", TimeFormatter::GetRemainTimeString(left)) : Localizer::LT("code.raidview.22"));
    // The share of the card's whole life: 6 hours left of 24 give 0.25. A card past its time gives
    // 0 through the clamp, and so does one without a row or with a keepTime of 0.
    if (barRemainedTime) barRemainedTime->Set(row && row->keepTime > 0 ? std::clamp(float(left) / float(row->keepTime), 0.0f, 1.0f) : 0);
}

/// He comes out of the mist.
void RaidView::ShowBoss(int32_t race) {
    // A refresh with the same boss ends here, so he doesn't fade in anew each time.
    if (!modelViewer || std::exchange(shownBoss, race) == race) return;
    modelViewer->SetActorRaceType(race, 0).Refresh();
    // The opacity rises from 0 to 1 within half a second.
    GetWorld().GetTweens().Run(modelViewer.Get(), 0, 1, {.seconds = 0.5f},
                               [this](float alpha) { modelViewer->SetColor({1, 1, 1, alpha}); });
}

// ---- looking for one ----

void RaidView::Search() {
    constexpr int32_t OnlyRaid = 1;
    const RaidCardCommonData& rules = *ArenaRows().raidCardCommon;
    const RaidSchema& raid = Raid();
    if (int32_t(raid.cards.size()) >= rules.maxCardCount) return UIAlert::Refuse("code.raidview.16");
    if (!raid.HasRemainedSearchCount()) return UIAlert::Refuse("code.raidview.26");
    // Free searches are used up first; the next one after them is a paid one.
    const bool isPaid = raid.freeSearchCount >= rules.dailyFreeSearchCount;
    if (isPaid && raid.paidSearchCount >= rules.dailyPaidSearchCount) return UIAlert::Refuse("code.raidview.28");
    // Asked last, after all limits, so nobody is sent to find money for a search that he couldn't
    // make anyway.
    if (isPaid && !GameResourceDataUtil::CanPayCost(rules.paidSearchCost, Team(), Now()))
        return GameResourceNotAppliablePopupUtil::Show(rules.paidSearchCost);
    AskServer<GameRequest::SearchRaidCard>({OnlyRaid, raid.maxDegree, isPaid}, [self = Ref<RaidView>(this), isPaid](const auto& answer) {
        // Booked before the check for the screen: the search has been spent on the server, whether
        // or not anybody is still watching. `isPaid` is the value that was sent, so the deal
        // counts the same kind of search.
        ApplyAnswer(answer, RaidDeals::Search(Raid(), answer.card, isPaid));
        if (!self) return;
        Switch(self->switcherBySearching, true);
        // The card is already in the data, but the sheet shows it only when the scene is over and
        // the flag is raised.
        self->Play(self->searchingObj, self->searchDuration, [self] {
            Switch(self->switcherBySearching, false);
            self->_shouldRefreshList = true;
        });
    });
}

void RaidView::Play(const Ref<GameObject>& scene, float seconds, Func<void()> then) {
    // Without a scene there is nothing to wait for, and the follow-up runs at once. Callers may
    // not count on a delay.
    if (!scene) return then();
    // Holds input back while the scene runs. Every hold needs its release, which is why the early
    // return stands before it.
    UIBlockerManager::HoldFor(*this);
    scene->SetActive(true);
    GetWorld().GetTweens().After(this, seconds, [this, scene, then] {
        // Released before `then` runs, since that may open popups the player has to answer.
        UIBlockerManager::ReleaseFor(*this);
        Show(scene, false);
        then();
    });
}

// ---- what can be done about him ----

/// With as many of the company's best as have room there.
static bool IsEnoughAlone(const RaidCardSchema& card) {
    const RaidCardData* row = card.CachedData();
    const int32_t type = GameType::Make(GameCategoryType::Raid, card.type, card.degree);
    // A card without a row counts as not enough, which is the cautious answer. Otherwise the best
    // heroes, as many as the row admits, in their raid outfit, have to reach at least the
    // suggested power; an equal sum is enough.
    return row && HeroPower::OfBest(size_t(row->maxEntryNum), int32_t(EquipPresetIdx::Raid)) >=
                      ArenaRows().CalcSuggestedBattlePower(type, card.randSeed, false);
}
void RaidView::SetOut() {
    if (!_curCard) return;
    // The card is captured and not read from `_curCard` later, because a refresh can replace that
    // while the check and the choice are under way.
    ArenaUtil::PreCheckCreateRaid(_curCard->id, [card = _curCard](bool may) {
        if (!may) return;
        UIArenaNetworkModeSelectPopup::Show(IsEnoughAlone(*card), [card](bool isSolo) { ArenaUtil::SetOut(*card, isSolo); });
    });
}

void RaidView::Sweep() {
    if (!_curCard) return;
    ArenaUtil::PreCheckSweepRaid(_curCard->id, [self = Ref<RaidView>(this), card = _curCard](bool may) {
        if (!may || !self) return;
        const String boss = ActorDescTool::GetActorName(card->bossType);
        UIMessagePopup::Show(Empty, Localizer::LTFormat("ui.raid.sweep", boss), Empty, UIMessagePopup::OwnNo,
                             [self, card](UIPopupResult result) {
            // The screen is needed for the sending, so it is checked once more after the player
            // has answered.
            if (self && result == UIPopupResult::Yes) self->SendSweep(*card);
        });
    });
}
void RaidView::SendSweep(const RaidCardSchema& card) {
    AskServer<GameRequest::SweepRaid>({card.id}, [self = Ref<RaidView>(this), id = card.id, degree = card.degree](const auto& answer) {
        // Worked out before the answer is applied, from the team as it is and with the time of the
        // server. The same deal then serves both the list of spoils and the booking.
        const Deal deal = ArenaDeals::Win(Team(), {answer.gameType, id, false, true}, GameClient::Instance().LastTimestamp());
        // Both parts of the reward have to be there. If one is missing, no spoils are shown and
        // the answer is applied without its data.
        const bool pays = !answer.rewards.IsNull() && !answer.gotchaRewards.IsNull();
        const GameResources won = pays ? ThingsOf(AnswerParts(answer).Resources(deal)) : GameResources(Empty);
        // Has to be read before ApplyAnswer, which can raise it. The comparisons below tell by it
        // whether a level was gained.
        const int32_t level = Raid().hunterLv;
        ApplyAnswer(pays ? AnswerParts(answer) : AnswerParts(NoData()), deal);      // without spoils it is a victory all the same
        if (Raid().hunterLv != level) ArenaUtil::RequestEnterRaid(nullptr, [] {});  // whoever is found next may be harder
        FirebaseHelper::UpdateRaidClearDegree(Team());
        FirebaseHelper::PlayRaid(degree);
        ShopOpenManager::CheckAndOpenShops();
        if (!self) return;
        // The spoils and the level are carried into the follow-up by value, as they are shown only
        // after the scene.
        self->Play(self->sweepingObj, self->sweepDuration, [self, won, level, isShared = answer.isRewardShared] {
            self->ShowHunter();
            self->_shouldRefreshList = true;
            // The news of the level comes after the rewards: it is handed to that popup as its
            // callback, or called directly when there is nothing to show. For 4 before and 5 now
            // it opens with 5; for equal levels it does nothing.
            const auto tellOfLevel = [now = Raid().hunterLv, level](UIPopupResult) {
                if (now != level) UIHunterLevelUpPopup::Show(now, true, nullptr);
            };
            if (won.empty()) return tellOfLevel(UIPopupResult::Ok);
            UIRewardPopup::Show(Localizer::LT("code.raidview.30"), won, isShared ? Localizer::LT("code.raidview.34") : String(Empty),
                                tellOfLevel);
        });
    });
}

void RaidView::Delete() {
    if (!_curCard) return;
    const String boss = ActorDescTool::GetActorName(_curCard->bossType);
    // The question and the request both take time, so the id and the boss's name are kept apart
    // from `_curCard`.
    UIMessagePopup::Show(Empty, Localizer::LTFormat("code.raidview.31", boss), Empty, UIMessagePopup::OwnNo,
                         [self = Ref<RaidView>(this), id = _curCard->id, boss](UIPopupResult result) {
        if (result != UIPopupResult::Yes) return;
        AskServer<GameRequest::DeleteRaidCard>({{id}}, [self, id, boss](const auto&) {
            // The card leaves the local data only after the server has answered, and it does so
            // even if the screen is closed. The refresh then finds the next card or goes back to
            // the search desk.
            Raid().DeleteCard(id);
            UIAlert::Tell("code.raidview.32", boss);
            if (self) self->_shouldRefreshList = true;
        });
    });
}

// ---- what friends share ----

void RaidView::ClickCommonReward() { FriendUtil::ShowCommonReward(); }

}  // namespace game
