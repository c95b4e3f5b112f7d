/*
 * Shows where a thing can be got: a popup with a list of signposts, each drawn from the context of
 * its place. Init sets the thing and calls Refresh, which finds the places anew, fills the list
 * and lets ShowBest mark one board. Refresh runs again when the account changes and when the
 * player has done something at a place without leaving the page. A tap goes through
 * OnSelectedLocation to UILocationUtil, whose result decides between telling the opener and
 * refreshing.
 */
#include "screens/parts/economy/UILocationInfo.h"

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "data/ChessRecords.h"
#include "data/RaceUtil.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/hero/UIActorCostumeConditionInfo.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UILocationInfo, sprIcon, labelName, labelDesc, labelBtn, switcherByState)
MEMBERS(UILocationListElem)
MEMBERS(UILocationList)
MEMBERS(UIGameResourceLocationInfoPopup, labelMsg, labelGameResourceLocation, labelOwned, infoThing, listLocation, rootNowhere,
        labelNowhere, listConditions, rootConditions)
METHODS(UIGameResourceLocationInfoPopup, OnSelectedLocation)

namespace {

// Passes over a label that the layout doesn't have.
void Set(const Ref<UILabel>& label, const String& text) {
    if (label) label->SetText(text);
}

const Fills locationsOfWhatIsLacking([] {
    // Puts the popup behind a function slot, so that GameResourceNotAppliablePopupUtil can open it
    // through the slot without naming its class.
    GameResourceNotAppliablePopupUtil::showLocations = [](const String& message, bool canMoveView, GameResourceType type,
                                                          Func<void()> moved, UIPopupCallback closed) {
        UIGameResourceLocationInfoPopup::Show(message, canMoveView, type, std::move(moved), std::move(closed));
    };
});

}  // namespace

void UILocationInfo::OnRefresh() {
    if (!Source()) return;
    const LocationContext context = UILocationUtil::GetLocationContext(*Source());
    const LocationKind::Facts* kind = LocationKind::Find(Source()->type);
    // A sprite named by the context goes before the kind's own. For an unknown kind the old
    // picture stays.
    if (kind && sprIcon) sprIcon->SetSprite(context.sprite ? context.sprite : kind->sprite);
    Set(labelName, context.name);
    Set(labelDesc, context.desc);
    // In the order of ActionType, which is the index: Cook is 3 and gives "LocationAction_Cook".
    constexpr const char* actions[] = {"Move", "Buy", "Check", "Cook", "Extend"};
    Set(labelBtn, Localizer::LT(Format("LocationAction_{0}", actions[size_t(context.actionType)]).View()));
    // Locked goes before everything else. "Move" here means that the board can be used, whatever
    // the action: a shop with Buy on its button is in state "Move", too.
    if (switcherByState) switcherByState->Switch(!context.isUnlocked ? "Locked" : context.isActable ? "Move" : "CantMove");
}
// Changes the switcher alone, and the next OnRefresh undoes it. It therefore has to follow each
// renewal of the list, as ShowBest does.
void UILocationInfo::ShowShut() { Switch(switcherByState, "CantMove"); }

// ---- the popup ----

using Popup = UIGameResourceLocationInfoPopup;
constexpr const char* Path = "Ui/Popup/Gotcha/GameResourceLocationInfoPopup";

Popup* Popup::Show(const String& message, bool canMoveView, GameResourceType type, Func<void()> moved, UIPopupCallback callback) {
    Popup* popup = UIPopupBase::Show<Popup>(Path, std::move(callback));
    if (!popup) return nullptr;
    // Set before Init, because Init already draws the boards and MayGoTo reads it there.
    popup->_canMoveView = canMoveView;
    popup->_moveViewCallback = std::move(moved);
    popup->Init(message, GameResourceDataUtil::MakePointReward(type, Team().GetGameResourcePoint(type)));
    return popup;
}
// Leaves `_canMoveView` at true, so no board is shut here; the empty message makes Init show the
// usual title.
Popup* Popup::Show(const Ptr<GameResourceData>& thing, Func<void()> moved, UIPopupCallback closed) {
    Popup* popup = UIPopupBase::Show<Popup>(Path, std::move(closed));
    if (!popup) return nullptr;
    popup->_moveViewCallback = std::move(moved);
    popup->Init(Empty, thing);
    return popup;
}

Popup* Popup::ShowItem(int32_t itemType, Func<void(bool)> leaves) {
    // `leaves` is called without a test, so callers must pass one. It is copied into both
    // callbacks, which outlive this call.
    return Show(GameResourceDataUtil::MakeMaterialCost(itemType, Team().CountItemByItemType(itemType)), [leaves] { leaves(true); },
                [leaves](UIPopupResult) {
        // A popup that closes while a view is loading isn't reported as staying; without this
        // test, leaving could be told as true and then as false.
        if (!ViewLoader::Instance().IsLoading()) leaves(false);
    });
}

void Popup::Init(const String& message, const Ptr<GameResourceData>& thing) {
    // Comes first, as Refresh and the listener below read `_thing`. `thing` must not be null.
    _thing = thing;
    Set(labelMsg, message.empty() ? Localizer::LT("ui.where.title") : message);
    const String name = ResourceLook::Of(*thing).name;
    Set(labelGameResourceLocation, Localizer::LTFormat("code.uigameresourcelocationinfopopup.1", name));
    if (infoThing) infoThing->SetSource(thing);
    Refresh();
    // Some places open above this. Whoever has bought something there may have enough now.
    AccountChanges::Instance().Told.Add(this, [this, had = ViewCommonUtil::CountOwned(*thing)](uint32_t) {
        // `had` stays at the count from the opening. With 3 then and 5 now, the message about the
        // lack gives way to the title; with 2 it stays.
        if (ViewCommonUtil::CountOwned(*_thing) > had) Set(labelMsg, Localizer::LT("ui.where.title"));
        Refresh();
    });
}

void Popup::Refresh() {
    const int32_t owned = ViewCommonUtil::CountOwned(*_thing);
    // A count below zero means that there is nothing to tell, and clears the label.
    Set(labelOwned, owned < 0 ? String(Empty) : Localizer::LTFormat("ui.where.owned", owned));
    const UILocationFinder::Places places = UILocationFinder::FindLocationsOf(*_thing);
    // ListConditions also fills its list, and runs only when no place was found. A costume that
    // some shop sells shows its places, not its conditions.
    const bool isEarned = places.empty() && ListConditions();
    // Written with `game::` because the popup's own Show would hide the free function. At most one
    // of the two roots is visible, and neither when there are places.
    game::Show(rootConditions, isEarned);
    game::Show(rootNowhere, places.empty() && !isEarned);
    const String brings = GameResourceNotAppliablePopupUtil::WhatBrings(*_thing);  // much money comes from where no signpost leads
    Set(labelNowhere, brings.empty() ? Localizer::LT("ui.where.nowhere") : brings);
    if (!listLocation) return;
    // The sorter must be there before Renew builds the boards, and ShowBest after it, since that
    // goes through the finished boards in their order.
    listLocation->customSorter = UILocationFinder::DefaultSorter;
    listLocation->SetSourceList(places).Renew();
    ShowBest();
}

/// Whoever has a report or the like before him buys on the spot, and leaves later.
bool Popup::MayGoTo(const LocationContext& place) const { return _canMoveView || place.actionType != LocationContext::ActionType::Move; }

/// Where he can make it of what he has; else the first board where it can be had now. Better one that is sure than a shelf that nobody has
/// looked at today, and better that than a stall whose price he can't pay.
void Popup::ShowBest() {
    UILocationListElem* best = nullptr;
    int most = 0;
    for (UILocationListElem* board : listLocation->ContElems()) {
        const LocationContext context = UILocationUtil::GetLocationContext(*board->Source());
        if (!MayGoTo(context)) {
            // A board that may not be used is shut and can't become the best.
            board->ShowShut();
            continue;
        }
        const bool isSure = context.actionType != LocationContext::ActionType::Check;
        // The first test that holds decides. A place to Check whose price he can't pay is worth 1,
        // not 2, and one where he can make it is worth 4 even if it can't be got there now.
        const int worth = context.canMake ? 4 : !context.canGetNow ? 0 : !context.canPay ? 1 : !isSure ? 2 : 3;
        // Of equals the first stays, and worth 0 never wins: 0, 2, 3, 3 marks the third board, and
        // 0, 0 marks none.
        if (worth <= most) continue;
        best = board;
        most = worth;
    }
    // Goes through shut boards as well, to take the mark off one that had it before the refresh.
    for (UILocationListElem* board : listLocation->ContElems()) {
        board->SetTagActive("Best", board == best);
        board->RefreshTags();
    }
}

/// A costume may wait for what its hero does. False: it doesn't.
bool Popup::ListConditions() {
    if (!listConditions || _thing->type != int32_t(GameResourceType::Costume)) return false;
    const auto [race, costume] = RaceTypeUtil::SplitRaceAndCostumeType(_thing->raceAndCostume);
    // Has to come before Sources is read, which tells whether this costume has conditions at all.
    listConditions->ListFor(race, costume);
    return !listConditions->Sources().empty();
}

void Popup::OnSelectedLocation(UILocationListElem& elem) {
    const UILocationInfoSource& place = *elem.Source();
    // The same test by which ShowBest shut the board, so a tap on a shut board is answered with
    // the reason. The words differ for the achievement and report views.
    if (!MayGoTo(UILocationUtil::GetLocationContext(place))) {
        const ViewType view = ViewLoader::Instance().CurrentViewType();
        const bool isPage = view == ViewType::AchievementView || view == ViewType::ReportView;
        return UIAlert::Refuse(isPage ? "code.uigameresourcelocationinfopopup.2" : "code.uigameresourcelocationinfopopup.3");
    }
    // The answer may come when the popup is gone, hence the Ref and its test.
    UILocationUtil::CheckAndMoveToLocation(place, [self = Ref<Popup>(this)](LocationResult result) {
        if (!self || result == LocationResult::Fail) return;
        // When the view changes, the opener is told and nothing is redrawn. A place that was used
        // without leaving goes on to Refresh, as the counts may have changed.
        if (result != LocationResult::OkButNoViewChange) return self->_moveViewCallback ? self->_moveViewCallback() : void();
        const ByItself happens;  // whoever buys on goes on where he was
        self->Refresh();
    });
}

}  // namespace game
