/*
 * Lists the mercenaries, shows the picked one in an info panel and a model viewer, and hires or
 * upgrades him through a request sequence. Renew builds the list from the data table, so those not
 * yet hired appear too. Selecting an element stores its type in Param()->mercenaryType, which
 * OnEnter reads to select the same one again. UpgradeMercenary runs HireSequence, which checks the
 * price, sends one of two requests and updates the team's data. The list is rebuilt when the
 * sequence reports success.
 */
#include "screens/manor/ManorDefenseViewContextMercenaryList.h"

#include "account/modes/ManorDeals.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "data/BalanceManager.h"
#include "data/ManorDataUtil.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Sort.h"
#include "engine/ui/LastClick.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/flow/RequestSequence.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "server/requests/ManorRequests.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

MEMBERS(ManorDefenseViewContextMercenaryList, labelOwnedCount, mercenaryList, mercenaryInfo, modelViewer, modelViewerRotationSensitivity)
METHODS(ManorDefenseViewContextMercenaryList, OnSelectedMercenaryListElem, OnSelectedGameResource, UpgradeMercenary, OnDrag)

namespace {

void Announce(UISoundType sound, const char* key) {
    UISoundTable::PlaySound(sound);
    UIAlert::Tell(key);
}
/// Hires somebody, or teaches him something once he is here.
class HireSequence : public RequestSequence {
public:
    // Whether this is a hire or a lesson is settled here, once: _own is null for somebody not yet
    // hired, and both PreCheck and Execute branch on it. The table row is held by reference, so it
    // must outlive the sequence.
    explicit HireSequence(const MercenaryData& hand) : _hand(hand), _own(Team().GetManorDefense()->FindMercenary(hand.type)) {}

protected:
    void PreCheck(ResultCallback report) override {
        // No cost for the present count means that there is no further step to learn. This is
        // ruled out first, so Teach below is asked for its costs only when a step exists. A new
        // hire has no _own and passes straight on.
        if (_own && !ManorDataUtil::GetUpgradeCost(_hand, _own->upgradeCnt))
            return Refuse(report, "code.uimanordefensemecenaryupgradepopup.1");
        CheckResources(report, _own ? ManorDeals::Teach(_hand, _own->upgradeCnt).costs : _hand.buyCosts);
    }
    void Execute(ResultCallback report) override {
        if (_own)
            return Send<GameRequest::UpgradeMercenary>(report, {_hand.type}, [hand = &_hand, own = _own](const auto& answer, int64_t) {
                // The deal must be worked out before the count is overwritten. If the count goes
                // from 2 to 3, Teach has to see 2 to give the step just paid for; one line later
                // it would give the next one.
                const Deal deal = ManorDeals::Teach(*hand, own->upgradeCnt);
                // The count comes from the answer instead of being raised by one here, so it
                // agrees with the server.
                own->upgradeCnt = answer.upgradeCnt;
                Announce(UISoundType::ManorDefense_Upgrade, "code.uimanordefensemercenaryupgradepopup.1");
                return deal;
            });
        Send<GameRequest::BuyMercenary>(report, {_hand.type}, [hand = &_hand](const auto& answer, int64_t) {
            // An answer without a mercenary adds nothing, which keeps nulls out of the list that
            // Renew counts.
            if (answer.merc) Team().GetManorDefense()->mercs.push_back(answer.merc);
            Announce(UISoundType::ManorDefense_Buy, "code.uimanordefensemercenaryupgradepopup.2");
            return ManorDeals::Buy(*hand);
        });
    }

private:
    const MercenaryData& _hand;
    Ptr<MercenarySchema> _own;
};

}  // namespace

void ManorDefenseViewContextMercenaryList::OnEnter() {
    if (modelViewer) modelViewer->RotateModel(0, true);
    // The list must be filled before anything in it can be selected.
    Renew();
    const int32_t wanted = Param()->mercenaryType;
    const auto isWanted = [wanted](UIMercenaryListElem& elem) { return elem.Source()->data->type == wanted; };
    if (wanted > 0) mercenaryList->SelectAndFocus(isWanted);
    // Reached with nothing selected when no type was asked for (0 or less) or when no element has
    // it. The first in sorted order is then taken, so that the panel and the viewer have somebody
    // to show.
    if (mercenaryList->SelectedElems().empty()) mercenaryList->SelectIndex(0);
}

void ManorDefenseViewContextMercenaryList::Renew() {
    List<Ptr<UIMercenaryInfoSource>> hands = Empty;
    for (const auto& row : ManorDefenseRows().mercenaries) hands.push_back(std::make_shared<UIMercenaryInfoSource>(row.get()));
    Sort(hands, [](const auto& a, const auto& b) {  // who knows most, and then who isn't here yet
        // Being hired counts as one level, so a hired hand without upgrades still comes before one
        // who isn't here. Upgrade counts of 3 and 0 and somebody not hired give 4, 1 and 0. Equal
        // levels fall back to the lower type, which keeps the order the same from one renewal to
        // the next.
        const int32_t levelOfA = a->Own() ? a->UpgradeCount() + 1 : 0, levelOfB = b->Own() ? b->UpgradeCount() + 1 : 0;
        return levelOfA != levelOfB ? levelOfA > levelOfB : a->data->type < b->data->type;
    });
    mercenaryList->SetSourceList(hands).Renew();
    Write(labelOwnedCount, Localizer::LTFormat("code.manordefenseviewcontextmercenarylist.1", Team().GetManorDefense()->mercs.size(),
                                               ManorDefenseRows().mercenaries.size()));
}

void ManorDefenseViewContextMercenaryList::OnSelectedMercenaryListElem(UIMercenaryListElem& elem) {
    Param()->mercenaryType = elem.Source()->data->type;
    if (mercenaryInfo) mercenaryInfo->SetSource(elem.Source());
    if (modelViewer) modelViewer->SetActorRaceType(elem.Source()->data->raceType, 0).RefreshInternal();
}

void ManorDefenseViewContextMercenaryList::OnSelectedGameResource(UIGameResourceListElem& elem) {
    // The popup may close after this context has gone or been left, hence the Ref and the checks
    // before use. Refreshing the panel is enough: the list is sorted by ownership and upgrades,
    // not by resources.
    UIGameResourceLocationInfoPopup::Show(elem.Source(), nullptr, [self = Ref(this)](UIPopupResult) {
        if (self && self->Object().IsActive() && self->mercenaryInfo) self->mercenaryInfo->Refresh();  // some can be had on the spot
    });
}

void ManorDefenseViewContextMercenaryList::UpgradeMercenary() {
    const Ptr<UIMercenaryInfoSource> hand = mercenaryList->Source();
    if (!hand) return;
    // isNew is read now, while Own() can still tell a hire from a lesson; in the callback it would
    // be too late. The type is copied because Renew replaces the sources.
    std::make_shared<HireSequence>(*hand->data)
        ->RunSequence(RequestSequence::ResultCallback{this, [this, type = hand->data->type, isNew = !hand->Own()](bool done) {
        if (!done) return;
        // Stays in scope until the callback ends, so it covers both the renewal and the selection
        // made by code below.
        const ByItself happens;
        Renew();
        // Sorting may have moved him, so he is found by type and not by his old index. A fresh
        // hire, for one, rises from level 0 to 1 and passes all who aren't hired.
        mercenaryList->SelectAndFocus([type](UIMercenaryListElem& elem) { return elem.Source()->data->type == type; });
        // Sets the flag after a hire; after a lesson isNew is false and the flag keeps the value
        // it had.
        GetWorld().Service<LastClick>().isDone |= isNew;  // now it teaches, for more
        NotifierManager::Instance().InvalidateAll();
    }});
}

void ManorDefenseViewContextMercenaryList::OnDrag(Vec2 delta) {
    // Only sideways movement turns the model. At the default sensitivity of 0.6, a drag of 10
    // across turns it by 6, and the vertical part is dropped.
    if (modelViewer) modelViewer->RotateModel(delta.x * modelViewerRotationSensitivity, false);
}

}  // namespace game
