/*
 * Fills the inn's two guest tabs, the popup for getting to know somebody and the popup for taking
 * a guest into the company. A free chair in the first tab leads to the second, which lists
 * everybody who is neither guest nor hero yet. A choice there opens UIInnRelationPopup; when that
 * ends with Yes, the first tab is selected again and the new guest's own view is pushed on top.
 * All of them work on the shared Team() data and look up states and prices again when they need
 * them. What has to outlive a tab is kept in the relationContextParam of the inn's view
 * parameters.
 */
#include "screens/inn/InnViewContextGuests.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/CostumeManager.h"
#include "account/inn/InnDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/PlanRecords.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/ColorTable.h"
#include "data/tables/SceneTables.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/economy/UICashShopProductInfo.h"
#include "screens/hero/CollectionViewParam.h"
#include "screens/inn/InnInteractionView.h"
#include "screens/inn/InnSequences.h"
#include "screens/parts/hero/UISkillInfo.h"
#include "showcase/UIModelViewer.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINpcSpeech.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(InnViewContextInteraction, listActorRelation, switcherHasRelationActor)
METHODS(InnViewContextInteraction, OnSelectedActor)
MEMBERS(InnViewContextRelation, listActorRelation, switcherCanRelationActor)
METHODS(InnViewContextRelation, OnSelectedActor)
MEMBERS(UIInnRelationPopup, npcSpeech, infoInnRelation, listInnRelationCondtion, spriteCost, labelCost, labelWhyNot, switcherCanCreate,
        switcherHasConditions, switcherHasPackage, switcherCanPay)
MEMBERS(UIActorScoutPopup, labelActorName, labelRole, labelStar1Cost, spriteScoutCost, star1ModelViewer, awkModelViewer, listSkill,
        switcherHasPackage)
METHODS(UIActorScoutPopup, ScoutInnActor, OpenCashShopProductPopup)
METHODS(UIInnRelationPopup, OnCreateInnRelation, OnMoveToCollection, OnPrevBtn, OnNextBtn, OpenCashShopProductPopup)

namespace {

// Knowing somebody means having him as a guest or as a hero. Without inn data only the heroes
// count.
bool IsStranger(int32_t race) { return !(Team().inn && Team().inn->FindRelation(race)) && !Team().FindActorByRaceType(race); }
// A race of -1 makes a free chair, which OnSelectedActor tells apart by that value.
Ptr<UIInnRelationInfoSource> Sit(int32_t race) { return std::make_shared<UIInnRelationInfoSource>(UIInnRelationInfoSource{race}); }

// `isNew` is true just after the two have met and false for a guest picked from his chair. It is
// handed on as the view's startup flag for the relation popup.
void SitDownWith(int32_t race, bool isNew) {
    const auto param = std::make_shared<InnInteractionViewParam>();
    param->race = race;
    param->startupShowInnRelationPopup = isNew;
    ViewLoader::Instance().Push(ViewType::InnInteractionView, param);
}

/// The package on sale that brings this hero. Null: none does.
const CashShopProductData* FindPackageWith(int32_t race) {
    constexpr int32_t IfRace = 1;
    // The first product that fits wins. One that brings the hero but isn't on sale at this moment
    // is passed over and the search goes on, so the answer can change with time and shouldn't be
    // kept.
    for (const CashShopProductData* product : ItemRows().FindAllCashShopProductDataByType(CashShopProductType::AwkActor))
        for (const auto& reward : product->subRewards)
            if (reward->condData && reward->condData->condType == IfRace && reward->condData->race == race &&
                CashShopProductSchemaUtil::GetSaleState(product->productId.View(), Team(), Now()) == CashShopSaleState::Ok)
                return product;
    return nullptr;
}

}  // namespace

// ---- the player's guests ----

void InnViewContextInteraction::OnEnter() {
    // The clearing comes first, since both the chairs and the switch are worked out from the
    // relations that are left.
    RemoveOldRelations();
    RenewActorList();
    if (switcherHasRelationActor) switcherHasRelationActor->Switch(HasGuests());
}
bool InnViewContextInteraction::HasGuests() const { return Team().inn && !Team().inn->relations.empty(); }

/// Some guests have gone for good since the player was last here.
void InnViewContextInteraction::RemoveOldRelations() {
    // A guest has gone when the inn's data has no row for his race any more. He is erased from the
    // team's own list, so everything that reads it afterwards misses him too.
    if (Team().inn) std::erase_if(Team().inn->relations, [](const auto& guest) { return !InnRows().FindRelationData(guest->race); });
}

void InnViewContextInteraction::RenewActorList() {
    // Guests come first, then free chairs up to maxRelationNum: with a maximum of 5 and 2 guests,
    // 3 chairs are added. If there are more guests than that, all of them are still shown and no
    // chair is free.
    UIInnRelationPopup::Sources chairs = Empty;
    if (Team().inn)
        for (const auto& guest : Team().inn->relations) chairs.push_back(Sit(guest->race));
    while (int32_t(chairs.size()) < InnRows().maxRelationNum) chairs.push_back(Sit(-1));
    if (listActorRelation) listActorRelation->SetSourceList(chairs).Renew();
}

void InnViewContextInteraction::OnSelectedActor(UIInnRelationListElem& elem) {
    if (elem.Race() == -1) View()->Select("Relation");
    else SitDownWith(elem.Race(), false);
}

// ---- who might become one ----

void InnViewContextRelation::OnEnter() {
    // The list has to be filled before an element can be selected in it.
    RenewActorList();
    InnViewParam::RelationContextParam& back = Param()->relationContextParam;
    // Taking the race out leaves -1 behind, so it serves for one visit. The flag beside it stays
    // until Closed clears it.
    const int32_t race = std::exchange(back.startupRaceType, -1);
    if (back.startupShowInnRelationPopup && listActorRelation)
        listActorRelation->SelectAndFocus([race](UIInnRelationListElem& elem) { return elem.Race() == race; });
}

// Here it means that somebody is left to get to know, not that the player has guests as in the
// other tab.
bool InnViewContextRelation::HasGuests() const {
    return std::ranges::any_of(InnRows().relationDatas, [](const auto& guest) { return IsStranger(guest->race); });
}

void InnViewContextRelation::RenewActorList() {
    if (!listActorRelation) return;
    UIInnRelationPopup::Sources strangers = Empty;
    for (const auto& guest : InnRows().relationDatas)
        if (IsStranger(guest->race)) strangers.push_back(Sit(guest->race));
    // The sources are gathered in the order of the data. The sorter puts them into the order
    // shown, so it is set before Renew.
    listActorRelation->customSorter = UIInnRelationListSorter::DefaultSorter();
    listActorRelation->SetSourceList(strangers).Renew();
    Switch(switcherCanRelationActor, HasGuests());
    // A run that is still going walks the elements from before the renewal, so it is stopped
    // before a new one starts from the first.
    loading.Stop();
    loading = GetWorld().Start(*this, LoadModels());
}

/// They come in one after the other: two dozen figures at once would hold up the picture.
Routine InnViewContextRelation::LoadModels() {
    for (size_t i = 0; listActorRelation && i < listActorRelation->ContElems().size(); ++i) {
        UIInnRelationListElem* elem = listActorRelation->ContElems()[i];
        // An element without a viewer, or whose figure is already there, is skipped without
        // waiting, so frames are spent only on figures that are really loaded.
        UIModelViewer* viewer = elem ? elem->Object().GetInChildren<UIModelViewer>() : nullptr;
        if (!viewer || viewer->GetCharacter()) continue;
        viewer->RefreshInternal();
        const InnRelationData* guest = InnRows().FindRelationData(elem->Race());
        // Somebody without a row in the data counts as not coming and is dimmed.
        const bool wouldCome = guest && InnDeals::WouldCome(*guest, Team());
        viewer->SetColor(wouldCome ? Color{1, 1, 1, 1} : Color{0.5f, 0.48f, 0.62f, 1});  // the others stand out of the light
        // One figure per frame: 24 of them take about 24 frames. The list and its size are read
        // again after each wait, because they may have changed meanwhile.
        co_await NextFrame();
    }
}

void InnViewContextRelation::OnSelectedActor(UIInnRelationListElem& elem) {
    const int32_t race = elem.Race();
    // He may have joined the company since the list was built. Renewing it after the message takes
    // him out.
    if (Team().FindActorByRaceType(race)) {
        UIMessagePopup::Show(Localizer::LT("code.innviewcontextrelation.1"), [tab = Ref<InnViewContextRelation>(this)](UIPopupResult) {
            if (tab) tab->RenewActorList();
        });
        return;
    }
    // The callback has to be made before Show returns the popup it asks about, so both share a
    // holder that is filled afterwards. The race is read from the popup at the end and not taken
    // from `race`, because the player may have leafed on to somebody else.
    const auto popup = std::make_shared<Ref<UIInnRelationPopup>>();
    *popup = UIInnRelationPopup::Show(race, listActorRelation->FilteredSources(),
                                      [tab = Ref<InnViewContextRelation>(this), popup](UIPopupResult result) {
        if (tab && *popup) tab->Closed(result, (*popup)->SelectedRace());
    });
}

void InnViewContextRelation::Closed(UIPopupResult result, int32_t race) {
    if (!Param()) return;
    // No comes from OnMoveToCollection, which has just written down where to come back to, so that
    // is kept. Any other end clears it, or the next visit would select him again.
    if (result != UIPopupResult::No) Param()->relationContextParam = {};
    if (result != UIPopupResult::Yes) return;
    View()->Select("Interaction");  // there the player comes back to
    SitDownWith(race, true);
}

/// Whoever would come along now has been seen. If he has to wait again later, he is news again afterwards.
void InnViewContextRelation::OnExit() {
    // The routine works on the elements of this tab's list, so it mustn't run on once the tab is
    // left.
    loading.Stop();
    TeamSaveData* seen = Session::Instance().TeamSaveData();
    if (!seen) return;
    for (const auto& guest : InnRows().relationDatas) {
        // Somebody who has become a guest or a hero is no stranger, so his mark is taken back as
        // well.
        const bool wouldCome = IsStranger(guest->race) && InnDeals::WouldCome(*guest, Team());
        // Only marks that differ are written, which spares a save for everybody whose state is as
        // before.
        if (seen->LoadInnRelationActorChecked(guest->race) != wouldCome) seen->SaveInnRelationActorChecked(guest->race, wouldCome);
    }
}

// ---- one of them ----

UIInnRelationPopup* UIInnRelationPopup::Show(int32_t race, const Sources& sources, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIInnRelationPopup>("Ui/Popup/Inn/InnRelationPopup", std::move(callback));
    if (!popup) return nullptr;
    popup->_sources = sources;
    popup->Init(race);
    // An account change renews just the price and the obstacle. A full Init would make him begin
    // his speech again.
    AccountChanges::Instance().Told.Add(popup, [popup](uint32_t) { popup->ShowCost(); });  // some may have been bought on the spot
    return popup;
}

// Runs on opening and again for each one leafed to, so whatever depends on the race is set here.
// `_race` comes first because ShowCost reads it.
void UIInnRelationPopup::Init(int32_t race) {
    _race = race;
    if (infoInnRelation) infoInnRelation->SetSource(Sit(race));
    const InnRelationData* guest = InnRows().FindRelationData(race);
    // A race without a row gets an empty list, which clears the conditions of the one shown
    // before.
    if (listInnRelationCondtion) listInnRelationCondtion->SetSourceList(guest ? guest->conds : Empty).Renew();
    Switch(switcherHasConditions, guest && !guest->conds.empty());
    Switch(switcherHasPackage, FindPackageWith(race) != nullptr);
    ShowCost();
    if (npcSpeech)
        npcSpeech->Begin(
            Format("\"{0}\"", Localizer::LT(InnDialogueTable::Instance().GetHeroKey(race, InnDialogueTable::HeroDialogueType::Normal))));
}

void UIInnRelationPopup::ShowCost() {
    const InnRelationData* guest = InnRows().FindRelationData(_race);
    // Only the first cost is written on the button, but canPay weighs all of them.
    if (const Ptr<GameResourceData> cost = guest ? guest->costs.ValueAt(0) : nullptr) {
        const bool canPay = GameResourceDataUtil::CanPayCosts(guest->costs, Team(), Now());
        Switch(switcherCanPay, canPay);
        const String sum = Format("{0:N0}", cost->point);
        for (const auto& money : spriteCost) money->SetSprite(GameResourceDescTool::BuildPointSmallSprName(GameResourceType(cost->type)));
        // A sum of 1200 reads 1,200 while it can be paid, and is wrapped in the colour for missing
        // quantities otherwise.
        if (labelCost)
            labelCost->SetText(canPay ? sum : Format("[{0}]{1}[-]", ColorTable::GetColorHexRGB(ColorType::ItemNotEnoughQuantity), sum));
    }
    // The obstacle is asked for even if there is no cost. It serves twice: as the condition for
    // the button and as the key of the text that says why not.
    const InnDeals::Obstacle why = InnDeals::ToCreate(Team(), _race);
    Switch(switcherCanCreate, !why);
    Write(labelWhyNot, why ? Localizer::LT(why) : String(Empty));
}

void UIInnRelationPopup::Leaf(int step) {
    const int count = int(_sources.size());
    const auto here = std::ranges::find(_sources, _race, [](const auto& source) { return source->race; });
    // Leafing goes round in a circle. Adding count keeps the index from going negative: with 5
    // sources, one step back from 0 gives (0 - 1 + 5) % 5 = 4. If the race isn't among the
    // sources, nothing happens, which also keeps an empty list from dividing by zero.
    if (here != _sources.end()) Init(_sources[size_t((int(here - _sources.begin()) + step + count) % count)]->race);
}

void UIInnRelationPopup::OnCreateInnRelation() {
    // The popup closes with Yes only when the sequence reports success. Otherwise it stays open
    // and the player can try again or leaf on.
    CreateInnRelationSequence::Run(_race, {this, [this](bool done) {
        if (done) Yes();
    }});
}

void UIInnRelationPopup::OnMoveToCollection() {
    // This has to be written before No() closes the popup, since Closed leaves the parameters
    // alone for that result alone.
    if (InnViewParam* inn = ViewLoader::Instance().GetViewParam<InnViewParam>(ViewType::InnView))
        inn->relationContextParam = {_race, true};  // the player finds this open again
    const auto param = std::make_shared<CollectionViewParam>();
    param->startupActorRaceType = _race;
    ViewLoader::Instance().Push(ViewType::CollectionView, param);
    No();
}

void UIInnRelationPopup::OpenCashShopProductPopup() {
    // Looked up again at the touch, because the sale may have ended since the button was shown.
    const CashShopProductData* package = FindPackageWith(_race);
    if (!package) return UIAlert::Refuse("code.uiinnrelationpopup.1");
    // Whoever pays sees first what is in it.
    UICashShopProductPopup::Show(package->productId, [self = Ref<UIInnRelationPopup>(this)](UIPopupResult) {
        // The switch is worked out again whatever the result, for a purchase or the end of the
        // sale may have taken the package away. The Ref covers a popup that has been closed
        // meanwhile.
        if (self) Switch(self->switcherHasPackage, FindPackageWith(self->_race) != nullptr);
    });
}

// ---- asked along ----

void UIActorScoutPopup::Show(const InnRelationSchema& relation, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIActorScoutPopup>("Ui/Popup/Inn/ActorScoutPopup", std::move(callback));
    if (!popup) return;
    // Only the race is kept from the relation; ScoutInnActor and the package lookup need no more.
    popup->_race = relation.race;
    Switch(popup->switcherHasPackage, FindPackageWith(relation.race) != nullptr);
    Write(popup->labelActorName, ActorDescTool::GetActorName(relation.race));
    if (const RaceData* race = RowOf::Race(relation.race)) Write(popup->labelRole, ActorDescTool::BuildRoleName(race->roleType));
    // The same hero stands here twice, in his default costume and in the awakened one.
    if (popup->star1ModelViewer) popup->star1ModelViewer->SetActorRaceType(relation.race, int32_t(CostumeType::Default)).Refresh();
    if (popup->awkModelViewer) popup->awkModelViewer->SetActorRaceType(relation.race, int32_t(CostumeType::Awakening)).Refresh();
    if (popup->listSkill) {
        // The skill list wants a hero, and this one isn't in the company yet. A makeshift one that
        // has only its race set stands in and is never added to the team.
        const auto hero = std::make_shared<ActorSchema>();
        hero->race = relation.race;
        popup->listSkill->SetSourceListFromActorSchema(hero);
    }
    const InnRelationData* guest = InnRows().FindRelationData(relation.race);
    // The price depends on how close the two have become, so it is calculated from the relation
    // and not read from the row.
    const GameResources costs = guest ? InnDeals::CalcScoutCosts(*guest, relation.closeness) : GameResources(Empty);
    // The label and the icon can show points only. This stays the last step, since returning here
    // skips whatever follows.
    if (costs.empty() || !GameResourceDataUtil::IsPointType(costs[0]->type)) return;
    if (popup->labelStar1Cost) popup->labelStar1Cost->SetText(Format("{0:N0}", costs[0]->point));
    if (popup->spriteScoutCost)
        popup->spriteScoutCost->SetSprite(GameResourceDescTool::BuildPointSmallSprName(GameResourceType(costs[0]->type)));
}

void UIActorScoutPopup::ScoutInnActor() {
    // As with getting to know him, a failure leaves the popup open, and Yes tells the caller that
    // he has joined.
    ScoutInnActorSequence::Run(_race, {this, [this](bool done) {
        if (done) Yes();
    }});
}

void UIActorScoutPopup::OpenCashShopProductPopup() {
    const CashShopProductData* package = FindPackageWith(_race);
    if (!package) return UIAlert::Refuse("code.uiactorscoutpopup.1");
    // The player is asked first, and only Yes opens the product. The id is copied into the
    // callback, so the later step doesn't need the product's row. Each step checks `self` again,
    // because this popup may be gone by then.
    UIMessagePopup::Show(Empty, Localizer::LT("code.uiactorscoutpopup.2"), Empty, UIMessagePopup::OwnNo,
                         [self = Ref<UIActorScoutPopup>(this), id = package->productId](UIPopupResult result) {
        if (result != UIPopupResult::Yes || !self) return;
        UICashShopProductPopup::Show(id, [self](UIPopupResult) {
            if (self) Switch(self->switcherHasPackage, FindPackageWith(self->_race) != nullptr);
        });
    });
}

}  // namespace game
