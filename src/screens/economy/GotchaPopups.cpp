/*
 * Asks the questions around a draw and shows what comes of them: whether to draw, how to pay, what
 * a ticket shall bring, what it brought, and the odds. Where a popup has a CheckWhenClose, Yes
 * doesn't close it at once: the answer function gets true to close and false to stay, often after
 * a further popup or a sequence. Paying goes through CheckAndShow, which the card screen uses as
 * well. Choices travel as places in the gotcha's table, by pack, group and unit, and lastChoices
 * remembers them so that the next choice can begin with the same thing.
 */
#include "screens/economy/GotchaPopups.h"

#include <algorithm>

#include "account/economy/GotchaChances.h"
#include "account/economy/GotchaDataUtil.h"
#include "account/economy/GotchaDescTool.h"
#include "account/economy/GotchaLastPickTimeUpdater.h"
#include "account/economy/GotchaSelector.h"
#include "account/economy/RewardGenDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/ThingUse.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/PerCompany.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/economy/UIGotchaItemPickPopup.h"
#include "screens/inn/InnViewParam.h"
#include "screens/item/ItemSelectionPopups.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/item/UIItemInfo.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/GotchaRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/PopupReturns.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIGotchaAskPopup, infoGotcha, gotchaItemPickNotifier, labelGotchaSubTitle, switcherIsFreeGotcha, switcherCanItemPick,
        switcherHasHeroes, switcherIsInnOpen)
METHODS(UIGotchaAskPopup, ShowChanceInfoPopup, ShowGotchaItemPickPopup, MoveToInn)
MEMBERS(UISelectGotchaPopup, labelGotchaTicketTitle, labelRemainedGotchaTicket, labelWhatFor, labelHeld, listRewardGens, switcherIsOneTime)
MAY_LACK(UISelectGotchaPopup, labelWhatFor, labelHeld)
METHODS(UISelectGotchaPopup, OnChosen)
MEMBERS(UIActorSelectGotchaPopup, infoSelectedActor, switcherHasSelectedActor)
METHODS(UIActorSelectGotchaPopup, OnSelectHero)
MEMBERS(UIActorSelectGotchaConfirmPopup, infoItem, infoActor)
METHODS(UIActorSelectGotchaConfirmPopup, ShowSheet)
MEMBERS(UIGotchaTicketRewardPopup, labelTitle, labelRemainedGotchaTicket, labelMultipleGotchaCntOn, switcherHasRemainedGotchaTicket,
        swithcerCanUseMultipleGotcha, switcherIsOneTime)
METHODS(UIGotchaTicketRewardPopup, OnOneMoreBtnClicked, OnAutoOpenBtnClicked)
MEMBERS(UIGotchaChanceInfoListElem, labelName, labelChance, labelCount)
MAY_LACK(UIGotchaChanceInfoListElem, labelCount)
MEMBERS(UIGotchaChanceInfoList)
MEMBERS(UIGotchaChanceInfoPopup, labelTitle, labelDesc, labelOfWhich, listThings, listChances, rootSections)

// ---- the question ----

String TellHeldCards(const GotchaData& gotcha) {
    const int32_t held = Team().CountItemByItemType(ItemTypeUtil::ToGotchaTicketType(gotcha.gotchaId));
    return held > 0 ? Localizer::LTFormat("ui.ticket.paid", held) : String(Empty);
}

// The errand below keeps the plain pointer, so the row has to outlive the popup.
UIGotchaAskPopup* UIGotchaAskPopup::Show(const GotchaData* gotchaData, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIGotchaAskPopup>("Ui/Popup/Gotcha/GotchaAskPopup", std::move(callback));
    if (!popup) return nullptr;
    popup->gotchaData = gotchaData;
    popup->RefreshGotchaInfo();
    popup->SetTimeEventSystem();
    // Whoever leaves for the bag finds the same question again on his return. It comes back
    // without a callback: nobody waits for the second one.
    ReturnAfterErrands(*popup, [gotchaData](ViewParam& left) {
        if (ViewLoader::Instance().ViewStack().back()->viewType != ViewType::BagView) return;  // the cards are drawn
        left.ReserveStartupAction([gotchaData](ViewBase&) { Show(gotchaData, nullptr); });
    });
    return popup;
}

void UIGotchaAskPopup::RefreshGotchaInfo() {
    if (!gotchaData) return;
    if (infoGotcha) infoGotcha->SetSource(gotchaData);
    const List<Ptr<RewardGenData>> cards = GotchaDataUtil::GetRewardGensFromGotchaData(*gotchaData);
    const Ptr<RewardGenData> first = cards.ValueAt(0);
    const String later = first && first->item ? GearUse::WhenLater(first->item->itemType) : String(Empty);
    const bool isFree = GotchaLastPickTimeUpdater::IsFreePickableNow(Team().gotchas, gotchaData->gotchaId, Now());
    const String held = isFree ? String(Empty) : TellHeldCards(*gotchaData);
    // First comes the word on later use, then the count of tickets, then the gotcha's own text:
    // gotcha 7 without the first two reads GotchaSubTitle_7. A free draw needs no ticket, so its
    // count is left out.
    Write(labelGotchaSubTitle, !later.empty()  ? later
                               : !held.empty() ? held
                                               : Localizer::LT(Format("GotchaSubTitle_{0}", gotchaData->gotchaId)));
    Switch(switcherIsFreeGotcha, isFree);
    Switch(switcherCanItemPick, gotchaData->canItemPick);
    if (gotchaItemPickNotifier) {
        const auto about = std::make_shared<GotchaContext>();
        about->gotchaIds = {gotchaData->gotchaId};
        gotchaItemPickNotifier->SetContext(about);
    }
    Switch(switcherHasHeroes, std::ranges::any_of(cards, [](const auto& unit) {
        return unit && unit->item && ItemTypeUtil::IsActorCard(unit->item->itemType);
    }));
    Switch(switcherIsInnOpen, UnlockDescTool::IsUnlocked(int32_t(UnlockId::Inn)));
}

/// A new period may begin while the player thinks.
void UIGotchaAskPopup::SetTimeEventSystem() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    times.Clear();
    if (!gotchaData || !gotchaData->freePickCntResetPlan) return;
    // The server is asked to reset the free draws, and the account follows by the client's last
    // timestamp once the reply is there. The account is brought up to date even if the popup has
    // closed meanwhile; just the refresh needs it alive.
    times.SetPlanStartTime("Gotcha.ResetPickCnt", TimeEventPriority::VeryHigh, gotchaData->freePickCntResetPlan).SetOnTime([this](int64_t) {
        AskServer<GameRequest::ResetFreeGotchasByTime>({}, [self = Ref<UIGotchaAskPopup>(this)](const auto&) {
            GotchaLastPickTimeUpdater::UpdateResetFreeGotchasByTime(Team().gotchas, GameClient::Instance().LastTimestamp());
            if (self) self->RefreshGotchaInfo();
        });
        // One question to the server is enough for a popup, so the timer doesn't go on, unlike
        // that of the card screen.
        return TimeEventOnTimeResult::StopRunning;
    });
}

void UIGotchaAskPopup::ShowChanceInfoPopup() {
    if (gotchaData) UIGotchaChanceInfoPopup::Show(gotchaData->gotchaId, nullptr);
}
void UIGotchaAskPopup::ShowGotchaItemPickPopup() {
    if (gotchaData) UIGotchaItemPickPopup::Show(gotchaData->gotchaId, nullptr);
}

void UIGotchaAskPopup::MoveToInn() {
    if (!UnlockDescTool::IsUnlocked(int32_t(UnlockId::Inn))) return UIAlert::Show(UnlockDescTool::BuildLockNotice(int32_t(UnlockId::Inn)));
    const auto inn = std::make_shared<InnViewParam>();
    inn->startupMode = "Relation";
    ViewLoader& views = ViewLoader::Instance();
    // The card table is replaced and not left beneath, so the way back from the inn doesn't lead
    // to cards already drawn.
    if (views.CurrentViewType() == ViewType::GotchaPickView) views.ChangeCurrent(ViewType::InnView, inn);
    else views.Push(ViewType::InnView, inn);
}

void UIGotchaAskPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    if (result != UIPopupResult::Yes) return answer(true);
    // The popup stays open until the payment is settled. If it fails the answer is no, and the
    // player stands before the same question again; if not, the sequence gets the answer function
    // and decides itself.
    UIGotchaCoinChargePopup::CheckAndShow(gotchaData, {this, [this, answer](bool canDraw) {
        if (!canDraw) return answer(false);
        GotchaSequence::Run(gotchaData, answer);
    }});
}

// ---- what is lacking ----

void UIGotchaCoinChargePopup::CheckAndShow(const GotchaData* gotchaData, RequestSequence::ResultCallback callback) {
    // The row must not be null, and the popup below holds it by reference until it has been
    // answered.
    const GotchaData& gotcha = *gotchaData;
    if (!GotchaSequence::CheckBag(gotcha)) return callback(false);
    if (GotchaLastPickTimeUpdater::IsFreePickableNow(Team().gotchas, gotcha.gotchaId, Now()) ||
        GameResourceDataUtil::CanPayCosts(gotcha.costs, Team(), Now()))
        return callback(true);
    // A price of 300 coins with 120 held leaves 180 lacking; other kinds of cost don't enter here.
    const int32_t lacking = GameResourceDataUtil::GetTotalPointCost(gotcha.costs, GameResourceType::GotchaCoin) - Team().gotchaCoin;
    if (lacking <= 0) {  // it is something else that is lacking
        using Util = GameResourceNotAppliablePopupUtil;
        Util::Show(GameResourceDataUtil::GetNotAppliableGameResources(gotcha.costs, Team(), Now()), Util::RewardOption::Ok,
                   [callback](Util::Result) { callback(false); });
        return;
    }
    // The price is taken from the very sequence that would charge the coins, so what the popup
    // names and what is paid come from one source.
    const int32_t amber = GameResourceDataUtil::GetTotalPointCost(ChargeGotchaCoinSequence(lacking).Resources(), GameResourceType::Crystal);
    if (Team().crystal < amber) return OfferAmber("code.uigotchacoinchargepopup.1", callback);
    UIMessagePopup::Show(Empty, Localizer::LTFormat("code.uigotchacoinchargepopup.2", amber, lacking), Empty, UIMessagePopup::OwnNo,
                         [callback, lacking, &gotcha](UIPopupResult result) {
        // The question may have stood there while a new period began, so a free draw is looked for
        // once more before any crystal is spent.
        if (result != UIPopupResult::Yes) callback(false);
        else if (GotchaLastPickTimeUpdater::IsFreePickableNow(Team().gotchas, gotcha.gotchaId, Now())) callback(true);  // a new day's
        else ChargeGotchaCoinSequence::Run(lacking, callback);
    });
}

// ---- a choice ----

void UISelectGotchaPopup::Choose(const GotchaData& gotcha, bool oneTime, Func<void(Choice)> callback) {
    // The closing callback is made before there is a popup to ask, so it gets an empty box that is
    // filled afterwards. If the popup is gone by then, the caller gets a default Choice, as he
    // does after anything but Yes.
    const auto opened = std::make_shared<Ref<UISelectGotchaPopup>>();
    auto* popup = UIPopupBase::Show<UISelectGotchaPopup>(
        gotcha.canSelectHeroCandidates ? "Ui/Popup/Gotcha/ActorSelectGotchaPopup" : "Ui/Popup/Gotcha/SelectGotchaPopup",
        [opened, callback](UIPopupResult result) { callback(result == UIPopupResult::Yes && *opened ? (*opened)->_chosen : Choice()); });
    if (!popup) return;
    *opened = popup;
    popup->Init(gotcha, oneTime);
}

static PerCompany<Dict<int32_t, UISelectGotchaPopup::Choice>> lastChoices;  // by draw

// Makes the next popup for this draw open with the given thing. The loops don't stop at a hit:
// where a thing lies in packs 0 and 1, the place in pack 1 stays. Without a hit the earlier choice
// is kept.
void UISelectGotchaPopup::BeginWith(const GotchaData& gotcha, int32_t itemType) {
    if (!gotcha.table) return;
    const auto& packs = gotcha.table->groupPacks;
    for (size_t p = 0; p < packs.size(); ++p)
        for (size_t g = 0; g < packs[p]->groups.size(); ++g) {
            const auto& units = packs[p]->groups[g]->units;
            for (size_t u = 0; u < units.size(); ++u)
                if (units[u]->item && units[u]->item->itemType == itemType)
                    (*lastChoices)[gotcha.gotchaId] = Choice{int32_t(p), int32_t(g), int32_t(u)};
        }
}

/// One of each is enough.
static bool IsHadAlready(const RewardGenData& unit) {
    const int32_t type = unit.item ? unit.item->itemType : 0;
    return (ItemTypeUtil::IsEmoticon(type) || ItemTypeUtil::IsEmblem(type)) && Team().FindItemByItemType(type);
}

void UISelectGotchaPopup::Init(const GotchaData& gotcha, bool oneTime) {
    _gotchaId = gotcha.gotchaId;
    const int32_t ticket = ItemTypeUtil::ToGotchaTicketType(gotcha.gotchaId);
    const Ptr<ItemSchema> held = Team().FindItemByItemType(ticket);
    Write(labelGotchaTicketTitle, ItemDescTool::GetItemName(ticket));
    Write(labelRemainedGotchaTicket, Localizer::LTFormat("code.uigotchaticketrewardpopup.1", held ? held->count : 0));
    // The table's tree becomes one flat list, and _ctxs keeps the way back for each unit, by its
    // address. Groups of two and three units in the first pack give five rows, the fourth of which
    // is pack 0, group 1, unit 1. The list has to hold these same objects, since a copy wouldn't
    // be found.
    List<Ptr<RewardGenData>> units = Empty;
    if (gotcha.table)
        for (size_t p = 0; p < gotcha.table->groupPacks.size(); ++p)
            for (size_t g = 0; g < gotcha.table->groupPacks[p]->groups.size(); ++g) {
                const auto& group = gotcha.table->groupPacks[p]->groups[g]->units;
                for (size_t u = 0; u < group.size(); ++u) {
                    _ctxs[group[u].get()] = Choice{int32_t(p), int32_t(g), int32_t(u)};
                    units.push_back(group[u]);
                }
            }
    if (listRewardGens) listRewardGens->SetSourceList(units).Renew();
    ChooseSameAgain();
    Switch(switcherIsOneTime, oneTime);
}

/// Cards are worth most for the strongest hero who still lacks some.
static int32_t WorthOf(const Ptr<RewardGenData>& unit) {
    // Below the 0 of what is merely of no use, so a thing he has already comes last.
    if (IsHadAlready(*unit)) return -1;
    const int32_t type = unit->item ? unit->item->itemType : 0, race = ItemTypeUtil::ActorCardTypeToRaceType(type);
    const Ptr<ActorSchema> hero = race != 0 ? Team().FindActorByRaceType(race) : nullptr;
    // A hero of power 900 who needs 20 cards gives 900 while 12 are held and 0 from 20 on. Things
    // that are no hero's cards give 0 as well.
    return hero && ActorGrowth::CountCardsToRefine(*hero) > Team().CountItemByItemType(type) ? HeroPower::Of(*hero) : 0;
}

// Searches all sources and not just the filtered ones, so a choice that the filter hides is still
// found. ChooseSameAgain tells the two cases apart.
Ptr<RewardGenData> UISelectGotchaPopup::LastChoice() const {
    const Choice* last = lastChoices->Find(_gotchaId);
    if (last && listRewardGens)
        for (const auto& unit : listRewardGens->Sources())
            if (const Choice* place = _ctxs.Find(unit.get()); place && *place == *last) return unit;
    return nullptr;
}
/// Whoever hasn't chosen yet begins with what he can use.
void UISelectGotchaPopup::ChooseSameAgain() {
    // With an empty list max_element would return the end, which must not be read.
    if (!listRewardGens || listRewardGens->FilteredSources().empty()) return;
    const List<Ptr<RewardGenData>>& offered = listRewardGens->FilteredSources();
    // Of equals max_element takes the first: worths of 0, -1, 900 and 900 give the third row.
    const Ptr<RewardGenData> last = LastChoice(), wanted = last ? last : *std::ranges::max_element(offered, {}, WorthOf);
    // A last choice that he has by now, or that doesn't suit the hero, isn't replaced by a guess:
    // he has to choose himself.
    if (last && (IsHadAlready(*last) || !offered.Contains(last))) return;
    listRewardGens->SelectAndFocus([&wanted](UIRewardGenListElem& elem) { return elem.Source() == wanted; });
}

/// Of a hero's cards: how many there are, and how many are of use.
static String HeldAndNeeded(int32_t itemType) {
    const Ptr<ItemSchema> held = Team().FindItemByItemType(itemType);
    const int32_t count = held ? held->count : 0, race = ItemTypeUtil::ActorCardTypeToRaceType(itemType);
    if (race == 0) return Localizer::LTFormat("ui.ticket.held", count);
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(race);
    if (!hero) return Localizer::LTFormat("ui.ticket.cards.stranger", count, ActorDescTool::BuildActorName(race));
    const int32_t needed = ActorGrowth::CountCardsToRefine(*hero);
    if (needed > 0) return Localizer::LTFormat("ui.ticket.cards", count, needed);
    // Where no cards are needed there are two texts: one below the highest grade, where another
    // star is still to come, and one at it.
    const bool isUntilNextStar = hero->grade < ActorRows().GetActorMaxGrade();
    return Localizer::LTFormat(isUntilNextStar ? "ui.ticket.cards.refined" : "ui.ticket.cards.full", count);
}

void UISelectGotchaPopup::OnChosen(UIRewardGenListElem& elem) {
    // An item type of 0 empties both labels, so nothing is left of the row before. It also guards
    // WhatFor, which reads the unit's item unchecked.
    const int32_t type = elem.Source() && elem.Source()->item ? elem.Source()->item->itemType : 0;
    Write(labelWhatFor, type ? WhatFor(*elem.Source()) : String(Empty));
    Write(labelHeld, type ? HeldAndNeeded(type) : String(Empty));
}

String UISelectGotchaPopup::WhatFor(const RewardGenData& unit) const { return ItemDescTool::BuildItemDesc(unit.item->itemType); }

void UISelectGotchaPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    if (result != UIPopupResult::Yes) return answer(true);
    // Used within this call alone, so it may hold answer by reference; the lambda for Confirm can
    // run later and has its own copy.
    const auto refuse = [&answer](const char* key) {
        UIAlert::Refuse(key);
        answer(false);
    };
    const Ptr<RewardGenData> unit = listRewardGens ? listRewardGens->Source() : nullptr;
    const Choice* place = unit ? _ctxs.Find(unit.get()) : nullptr;
    if (!place) return refuse("code.uiselectgotchapopup.1");
    if (IsHadAlready(*unit)) return refuse("code.uiselectgotchapopup.2");
    GameResources overflow;
    // CheckBagSpace returns true when the unit fits, else overflow tells what doesn't. The popup
    // waits open until Confirm has its answer.
    if (ViewCommonUtil::CheckBagSpace(List<Ptr<RewardGenData>>{unit}, overflow))
        return Confirm(*unit, [self = Ref<UISelectGotchaPopup>(this), answer, chosen = *place](bool isSure) {
            if (!self) return;
            // The places in _ctxs are made without a race, so the one set by ChooseHero is carried
            // over by hand; taking chosen as it is would lose for whom the thing is meant.
            if (isSure) self->_chosen = {chosen.packIdx, chosen.groupIdx, chosen.unitIdx, self->_chosen.race};
            if (isSure) (*lastChoices)[self->_gotchaId] = self->_chosen.race == 0 ? chosen : Choice();  // who has a weapon wants another
            answer(isSure);
        });
    using Util = GameResourceNotAppliablePopupUtil;
    const bool isAtBag = ViewLoader::Instance().CurrentViewType() == ViewType::BagView;
    Util::Show(overflow, isAtBag ? Util::RewardOption::Ok : Util::RewardOption::OnlyMoveView, [](Util::Result) {});
    // Not put off until the notice is closed: the choice stays open beneath it.
    answer(false);
}

// ---- for somebody ----

void UIActorSelectGotchaPopup::Init(const GotchaData& gotcha, bool oneTime) {
    _gotcha = &gotcha;
    Switch(switcherHasSelectedActor, false);
    if (listRewardGens)
        listRewardGens->customFilter = [this](const List<Ptr<RewardGenData>>& units) {
            // Read afresh at each run of the filter, so a change of hero shows after Renew.
            // Without a row for the race nothing suits, and the list is empty.
            const RaceData* race = RowOf::Race(_chosen.race);
            List<Ptr<RewardGenData>> suiting = Empty;
            for (const auto& unit : units) {
                const ItemData* item = unit->item ? RowOf::Item(unit->item->itemType) : nullptr;
                if (race && item && GotchaSelector::CanWear(*race, *item)) suiting.push_back(unit);
            }
            return suiting;
        };
    // First the base fills _ctxs and the list, from which WhoGainsMost reads the last choice. Its
    // own ChooseSameAgain came before a hero was chosen, therefore the second one after
    // ChooseHero.
    UISelectGotchaPopup::Init(gotcha, oneTime);
    ChooseHero(WhoGainsMost());
    ChooseSameAgain();
}

/// By the thing that he has come for, else by the first that suits him. Those who aren't here yet stand last, and gain nothing.
int32_t UIActorSelectGotchaPopup::WhoGainsMost() {
    const Ptr<RewardGenData> wanted = LastChoice();
    const ItemData* thing = wanted && wanted->item ? RowOf::Item(wanted->item->itemType) : nullptr;
    List<int32_t> races = Candidates();
    if (thing) std::erase_if(races, [thing](int32_t race) { return !GotchaSelector::CanWear(*RowOf::Race(race), *thing); });
    int32_t best = races.ValueAt(0), most = 0;
    for (const int32_t race : races) {
        const Ptr<ActorSchema> hero = Team().FindActorByRaceType(race);
        if (!hero || !listRewardGens) break;
        // Tried on for the moment: the filter and ItemOf both read the race from here. ChooseHero
        // sets the final one afterwards.
        _chosen.race = race;
        // Without a wanted thing the first suitable one stands for all of them; the others aren't
        // weighed.
        const List<Ptr<RewardGenData>> things =
            thing ? List<Ptr<RewardGenData>>{wanted} : listRewardGens->customFilter(listRewardGens->Sources());
        const int32_t gain = things.empty() ? 0 : BetterThing::For(*hero, {ItemOf(*things[0])}).gain;
        // Gains of 40, 65 and 65 choose the second hero: an equal one doesn't displace him. If
        // nobody gains, the first candidate stays.
        if (gain > most) most = gain, best = race;
    }
    return best;
}

List<int32_t> UIActorSelectGotchaPopup::Candidates() const {
    List<int32_t> races = GotchaDataUtil::GetSelectableHeroes(*_gotcha);
    // Stable, so within both halves the order of the gotcha's list is kept.
    std::ranges::stable_partition(races, [](int32_t race) { return Team().FindActorByRaceType(race) != nullptr; });
    return races;
}
void UIActorSelectGotchaPopup::ChooseHero(int32_t race) {
    if (race == 0) return;
    _chosen.race = race;
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = race;
    if (infoSelectedActor) infoSelectedActor->SetSource(hero);
    Switch(switcherHasSelectedActor, true);
    if (!listRewardGens) return;
    const Ptr<RewardGenData> thing = listRewardGens->Source();  // what he has chosen stays so where it is for this one, too
    listRewardGens->Renew();
    if (thing && listRewardGens->FilteredSources().Contains(thing))
        listRewardGens->SelectAndFocus([&thing](UIRewardGenListElem& elem) { return elem.Source() == thing; });
}

void UIActorSelectGotchaPopup::OnSelectHero() {
    UIItemActorCardSelectionPopup::Show(Candidates(), [self = Ref<UIActorSelectGotchaPopup>(this)](int32_t race) {
        if (self) self->ChooseHero(race);
    }, Localizer::LT("ui.market.forwhom"), _chosen.race, "Collection");
}

Ptr<ItemSchema> UIActorSelectGotchaPopup::ItemOf(const RewardGenData& unit) const {
    const Ptr<ItemSchema> item = RewardGenDataUtil::ToItemSchema(unit);
    // A thing bound to heroes is narrowed to the chosen one and gets his bonus, so that it is
    // judged and shown as made for him. A thing bound to nobody stays as it is.
    if (!item->heroes.empty()) {
        item->heroes = {_chosen.race};
        item->heroBonus = ItemSchemaUtil::FindHeroBonusFor(item->type, _chosen.race);
    }
    return item;
}

String UIActorSelectGotchaPopup::WhatFor(const RewardGenData& unit) const {
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(_chosen.race);
    // A comparison needs a hero who is in the team and a thing that is plain gear; for all else
    // the base's description has to do.
    if (!hero || !IsPlainGear(unit.item->itemType)) return UISelectGotchaPopup::WhatFor(unit);
    constexpr float Nearly = 0.8f;  // its traits are still drawn
    const Ptr<ItemSchema> item = ItemOf(unit);
    const int32_t gain = BetterThing::For(*hero, {item}).gain;
    const String name = ActorDescTool::GetActorName(hero->race);
    List<Ptr<ItemSchema>> alike = Empty;  // what the ticket before has brought lies there, too
    for (const auto& held : Team().items)
        if (held && held->CachedItemData() && held->CachedItemData()->kindType == item->CachedItemData()->kindType) alike.push_back(held);
    // If the thing gains 100 and what lies in the bag of its kind gains 80 or more, the bag is
    // named; at 79 the gain of 100 is. Without the first test a gain of 0 would pass as well,
    // since 0 >= 0, and name the bag wrongly.
    if (gain > 0 && float(BetterThing::For(*hero, alike).gain) >= Nearly * float(gain)) return Localizer::LTFormat("ui.ticket.inbag", name);
    return gain > 0 ? Localizer::LTFormat("ui.ticket.gains", name, gain) : Localizer::LTFormat("ui.ticket.nogain", name);
}

void UIActorSelectGotchaPopup::Confirm(const RewardGenData& unit, const Func<void(bool)>& answer) {
    UIActorSelectGotchaConfirmPopup::Show(ItemOf(unit), _chosen.race,
                                          [answer](UIPopupResult result) { answer(result == UIPopupResult::Yes); });
}

void UIActorSelectGotchaConfirmPopup::Show(const Ptr<ItemSchema>& item, int32_t race, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIActorSelectGotchaConfirmPopup>("Ui/Popup/Gotcha/ActorSelectGotchaConfirmPopup", std::move(callback));
    if (!popup) return;
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = race;
    if (popup->infoItem) popup->infoItem->SetSource(item);
    if (popup->infoActor) popup->infoActor->SetSource(hero);
}

void UIActorSelectGotchaConfirmPopup::ShowSheet() { UIItemSheetPopup::Show(infoItem->Source()); }

// ---- what a ticket brought ----

void UIGotchaTicketRewardPopup::Show(int32_t gotchaTicketItemType, const GameResources& gotchaRewards, bool oneTime,
                                     UIPopupCallback callback) {
    // The same box as in Choose, but here it leads to popupCallback: UseMore empties that field to
    // keep a closing popup silent, which a callback captured here couldn't know. The captured one
    // serves while the box is empty.
    const auto opened = std::make_shared<Ref<UIGotchaTicketRewardPopup>>();
    auto* popup =
        UIPopupBase::Show<UIGotchaTicketRewardPopup>("Ui/Popup/GotchaTicketRewardPopup", [opened, callback](UIPopupResult result) {
        const UIPopupCallback told = *opened ? (*opened)->popupCallback : callback;
        if (told) told(result);
    });
    if (!popup) return;
    *opened = popup;
    popup->popupCallback = callback;
    popup->Init(gotchaTicketItemType, gotchaRewards, oneTime);
}

// Looked up at each call, for the count changes as tickets are used and the item may be gone
// altogether.
int32_t UIGotchaTicketRewardPopup::Held() const {
    const Ptr<ItemSchema> ticket = Team().FindItemByItemType(gotchaTicketItemType);
    return ticket ? ticket->count : 0;
}

void UIGotchaTicketRewardPopup::Init(int32_t itemType, const GameResources& rewards, bool oneTime) {
    // Held reads this, so it comes before the labels.
    gotchaTicketItemType = itemType;
    Write(labelTitle, ItemDescTool::GetItemName(itemType));
    Write(labelRemainedGotchaTicket, Localizer::LTFormat("code.uigotchaticketrewardpopup.1", Held()));
    Switch(switcherHasRemainedGotchaTicket, Held() > 0);
    const GotchaBalanceData& draws = GotchaRows();
    const GotchaData* draw = draws.FindGotchaData(ItemTypeUtil::GotchaTicketTypeToGotchaId(itemType));
    // With 7 held and a limit of 10 it is 7, with 30 held it is 10, and with 1 the button for
    // several stays off.
    const int32_t several = std::min(Held(), draws.maxMultipleGotchaCnt);
    // All others are used one at a time, whatever the player holds.
    Switch(swithcerCanUseMultipleGotcha, several > 1 && draw && draw->showType == int32_t(GotchaShowType::Straight));
    Write(labelMultipleGotchaCntOn, Localizer::LTFormat("code.uigotchaticketrewardpopup.3", std::max(several, 2)));
    Switch(switcherIsOneTime, oneTime);
    OpenChest(rewards);
}

// The same bounds as for the label in Init, so the number used follows the number named.
void UIGotchaTicketRewardPopup::OnAutoOpenBtnClicked() { UseMore(std::max(2, std::min(Held(), GotchaRows().maxMultipleGotchaCnt))); }
/// Whoever waits for the popup hears when the last one has closed.
void UIGotchaTicketRewardPopup::UseMore(int32_t count) {
    if (Held() < 1) return UIAlert::Refuse("code.uigotchaticketrewardpopup.2");
    // Close runs the closing callback, which would tell the waiting one too early. It is taken out
    // first and told when the sequence has ended, with Ok whatever its result.
    const UIPopupCallback waits = std::exchange(popupCallback, nullptr);
    const int32_t ticket = gotchaTicketItemType;
    Close();
    UseGotchaTicketSequence::Run(ticket, count, [waits](bool) {
        if (waits) waits(UIPopupResult::Ok);
    });
}

// ---- the odds ----

void UIGotchaChanceInfoListElem::OnRefresh() {
    if (!Source()) return;
    const UIGotchaChanceInfoSource& row = *Source();
    const auto name = [&row] {
        switch (GotchaChanceInfoType(row.infoType)) {
            case GotchaChanceInfoType::Tier:
                // These two types are no rarities, so they are sorted out before a colour and a
                // name are looked up.
                if (row.type == GotchaChances::OtherThings) return Localizer::LT("code.uigotchachanceinfo.2");
                if (row.type == GotchaChances::Money) return Localizer::LT("code.uigotchachanceinfo.3");
                return Format("[{0}]{1}", ItemDescTool::GetRarityColorForText(row.type), ItemDescTool::BuildItemRarityName(row.type));
            case GotchaChanceInfoType::Potential:  // its letters are those of grades
                // The colours are shifted by one: rank 0 takes the colour of grade 1.
                return Format("[{0}]{1}", ItemDescTool::GetGradeColorForText(row.type + 1),
                              ItemDescTool::BuildItemBuffOpPotentialRankName(row.type));
            // Left to the line after the switch, as is a type that isn't known: a bonus of 5 reads
            // ★5.
            case GotchaChanceInfoType::Bonus:
                break;
        }
        return Format("★{0}", row.type);
    };
    Write(labelName, name());
    // The chance is in percent already: 12.5 becomes 12.50%.
    Write(labelChance, Format("{0:0.00}%", row.chance));
    Write(labelCount, row.count > 0 ? Localizer::LTFormat("code.uigotchachanceinfo.1", row.count) : String(Empty));
}

void UIGotchaChanceInfoPopup::Show(int32_t gotchaId, UIPopupCallback callback) {
    const GotchaData* gotcha = RowOf::Gotcha(gotchaId);
    auto* popup = UIPopupBase::Show<UIGotchaChanceInfoPopup>("Ui/Popup/Gotcha/GotchaChanceInfoPopup", std::move(callback));
    if (popup && gotcha) popup->Init(*gotcha);
}
void UIGotchaChanceInfoPopup::Init(const GotchaData& gotcha) {
    const auto id = GotchaID(gotcha.gotchaId);
    Write(labelTitle, gotcha.eventTitle.empty() ? GotchaDescTool::BuildName(id) : GotchaDescTool::BuildEventName(id));
    Write(labelDesc, GotchaDescTool::BuildDesc(id));            // below, all that is no gear shares one row
    // A draw of 10 cards with one guaranteed speaks of the first 9.
    if (!gotcha.guaranteeChances.empty() && gotcha.countRange)  // the others come out of a better deck
        Write(labelOfWhich, Localizer::LTFormat("ui.gotcha.ofthefirst", gotcha.countRange->x - int32_t(gotcha.guaranteeChances.size())));
    // The order is a rule: a section's index becomes the infoType of its rows, from which
    // OnRefresh picks their names, and it also finds their list and root.
    const GotchaChances::Rows sections[] = {gotcha.table ? GotchaChances::OfTiers(*gotcha.table) : GotchaChances::Rows(Empty),
                                            gotcha.table ? GotchaChances::OfPotentials(*gotcha.table) : GotchaChances::Rows(Empty),
                                            GotchaChances::OfBonuses(GotchaRows().FindSpecialGotchaBonusGroupByGotchaId(gotcha.gotchaId))};
    bool tells = false;
    for (size_t i = 0; i < std::size(sections) && i < listChances.size(); ++i) {
        List<Ptr<UIGotchaChanceInfoSource>> rows = Empty;
        for (const GotchaChances::Row& row : sections[i])
            rows.push_back(
                std::make_shared<UIGotchaChanceInfoSource>(UIGotchaChanceInfoSource{int32_t(i), row.type, row.count, row.chance}));
        listChances[i]->SetSourceList(rows).Renew();
        // A lone row for all other things would tell the player nothing, so its section is hidden
        // like an empty one.
        const bool saysNothing = rows.empty() || (rows.size() == 1 && rows[0]->type == GotchaChances::OtherThings);
        if (i < rootSections.size() && rootSections[i]) rootSections[i]->SetActive(!saysNothing);
        tells |= !saysNothing;
    }
    if (!listThings) return;
    // Either the sections or the plain list of things: the list shows when no section had anything
    // to tell.
    listThings->Object().SetActive(!tells);  // it lies over the others
    if (!tells) listThings->SetSourceList(GotchaDataUtil::UnitsOf(gotcha.table.get())).Renew();
}

}  // namespace game
