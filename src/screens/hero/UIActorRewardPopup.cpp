/*
 * Queues newly won heroes and shows them one popup at a time. The hooks feed the queue from the
 * HeroRewarded event and hand ShowAll to the general reward popup. Show takes one entry off the
 * queue, and ShowAll goes on from each popup's callback until the queue is empty.
 */
#include "screens/hero/UIActorRewardPopup.h"

#include "account/economy/AccountEvents.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/CostumeManager.h"
#include "account/team/PerCompany.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/item/UIItemInfo.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/team/CompanyOnShow.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIActorRewardPopup, actorNormalRewardInfo, actorExchangeRewardInfo, actorCardInfo, stateNormal, stateExchange, labelTitle, company)

namespace {

struct Waiting {
    Ptr<ActorSchema> hero;
    Ptr<ItemSchema> card;
};
PerCompany<std::vector<Waiting>> queue;  // whoever signs in meets nobody whom another company has won

// Registered when the program's statics are set up, so nothing has to call this file to connect
// it.
const Fills hooks([] {
    AccountEvents::HeroRewarded.Add(
        [](TeamSchema&, const Ptr<ActorSchema>& hero, const Ptr<ItemSchema>& card) { UIActorRewardPopup::Push(hero, card); });
    UIRewardPopupUtil::showHeroes = UIActorRewardPopup::ShowAll;
});

}  // namespace

void UIActorRewardPopup::Push(const Ptr<ActorSchema>& hero, const Ptr<ItemSchema>& card) {
    if (hero) queue->push_back({hero, card});
}
void UIActorRewardPopup::ClearAll() { queue->clear(); }

// With two waiting, the first popup's callback opens the second, the second's finds the queue
// empty, and only then does `complete` run. After ClearAll it runs as well, so the caller is not
// left waiting.
void UIActorRewardPopup::ShowAll(Func<void()> complete) {
    if (queue->empty()) {
        if (complete) complete();
        return;
    }
    Show([complete = std::move(complete)](UIPopupResult) {
        if (ViewLoader::Instance().IsLoading()) ClearAll();  // it went with its screen: the others would lie over the next one
        ShowAll(complete);
    });
}

void UIActorRewardPopup::Show(UIPopupCallback callback) {
    if (queue->empty()) return;
    // Copied, because the erase destroys the element. It leaves the queue before the popup opens,
    // so it cannot be shown twice.
    const Waiting next = queue->front();
    queue->erase(queue->begin());
    if (auto* popup = UIPopupBase::Show<UIActorRewardPopup>("Ui/Popup/ActorRewardPopup", std::move(callback)))
        popup->Init(next.hero, next.card);
}

// A card decides between the two states: with one, the title is the bare name and the card is
// shown beside the hero. `hero` must not be null, which Push ensures.
void UIActorRewardPopup::Init(const Ptr<ActorSchema>& hero, const Ptr<ItemSchema>& card) {
    if (stateNormal) stateNormal->SetActive(!card);
    if (stateExchange) stateExchange->SetActive(card != nullptr);
    ShowCompany(Team(), company, hero->race);
    const String name = ActorDescTool::GetActorName(hero->race);
    if (labelTitle) labelTitle->SetText(card ? name : Localizer::LTFormat("code.uievolutiondetailpopup.1", name));
    if (card) {
        if (actorCardInfo) actorCardInfo->SetSource(card);
        if (actorExchangeRewardInfo) actorExchangeRewardInfo->SetSource(hero);
    } else if (actorNormalRewardInfo) {
        // The awakened look is put on a clone, so the company's hero keeps the costume he wears.
        const Ptr<ActorSchema> shown = hero->Clone();
        if (shown->awkLevel > 0) shown->costume = int32_t(CostumeType::Awakening);
        actorNormalRewardInfo->SetSource(shown);
    }
    UIRewardPopupUtil::PlayRewardSound(GetWorld(), UISoundType::OpenActorRewardPopup);
}

}  // namespace game
