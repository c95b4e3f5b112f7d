/*
 * Runs the team screen and its front page. The view's tab key doubles as the name of the page to
 * show and travels through the view's param, so it outlives the view. The front page draws
 * straight from Team() and keeps no copy: a button opens a popup or runs a sequence, and the
 * callback reads the team again and redraws what may have changed. Apart from its widgets the page
 * holds one thing of its own, the medal tooltip, which must be closed whenever the page is left.
 */
#include "screens/team/TeamView.h"

#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/progress/MedalDescTool.h"
#include "account/team/Session.h"
#include "content/CdnConfig.h"
#include "content/CdnConfigManager.h"
#include "content/CdnSetting.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "screens/parts/team/TeamWidgets.h"
#include "screens/parts/team/UITeamInfo.h"
#include "screens/team/TeamPopups.h"
#include "screens/team/TeamSequences.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIMessageTooltip.h"

namespace game {

MEMBERS(TeamView, tabMode)
MEMBERS(TeamViewContext)
MEMBERS(TeamViewContextBasic, infoTeam, modelRepActor, modelRepPet, labelServer, labelNames, tabHideActorRankDetail, listMedal,
        switcherHasMedals, medalTooltipOffset)
METHODS(TeamViewContextBasic, OnRepActorChangeBtnClicked, OnRepPetChangeBtnClicked, ChangeTeamDesc, ChangeTeamName, ChangeTeamCountry,
        ShowTeamRecord, OnHideActorRankDetailTab, OnMedalSelected, OnMedalUnselected)

static const Screen<TeamView> screen(
    {.title = "code.uitopbar.22", .music = SoundCategory::HeroView, .hasPurses = false, .keepsLines = true});

void TeamView::OnStartup() {
    // The remembered key is taken out of the param, so it serves one start; OnCleanup puts the
    // current tab back for the next. With nothing remembered, "Basic" opens.
    const String mode = std::exchange(Param()->startupMode, Empty);
    if (tabMode) tabMode->Init(mode.empty() ? String("Basic") : mode);
}
void TeamView::OnCleanup() {
    if (tabMode) Param()->startupMode = tabMode->Source();
}

// ---- the playbill ----

void TeamViewContextBasic::OnEnter() {
    Refresh();
    // These two keys must match the ones OnHideActorRankDetailTab works with; there, a key other
    // than "Hide" counts as open.
    if (tabHideActorRankDetail) tabHideActorRankDetail->Init(Team().hideActorRankDetail ? "Hide" : "Open");
    // Null covers both cases, no CDN in use and no region selected. The label's parent is switched
    // below rather than the label, so whatever shares that row disappears with it.
    const CdnRegionConfig* region = CdnSetting::UseCdn() ? CdnConfigManager::Instance().SelectedRegionConfig() : nullptr;
    if (labelServer) {
        if (region) labelServer->SetText(region->region_name);
        labelServer->Object().Parent()->SetActive(region != nullptr);  // who has chosen none has nothing to read there
    }
    // One result feeds both the switcher and the list, so they can't disagree about whether there
    // are medals. Refresh doesn't touch it; the medals are read anew when the page is entered.
    const List<int32_t> medals = MedalRows().GetAvailableMedals(Now(), Team().medals, {int32_t(MedalCategoryType::ActorRank)});
    Switch(switcherHasMedals, !medals.empty());
    if (listMedal) listMedal->SetSourceList(medals).Renew();
}

void TeamViewContextBasic::Refresh() {
    const TeamSchema& team = Team();
    infoTeam->SetSource(Session::Instance().TeamPtr());
    const Ptr<ActorSchema> hero = team.FindActor(team.repActorId);
    // No pet can be written as an empty id or as NilId, and neither is looked up. An id whose item
    // isn't found, or whose item has no data, ends up as no pet too, which hides the model.
    const Ptr<ItemSchema> pet = team.repPetId.empty() || team.repPetId == NilId ? nullptr : team.FindItemById(team.repPetId);
    const ItemData* petData = pet ? pet->CachedItemData() : nullptr;
    if (modelRepActor) {
        modelRepActor->Object().SetActive(hero != nullptr);
        if (hero) modelRepActor->SetActorRaceType(hero->race, hero->costume).Refresh();
    }
    if (modelRepPet) {
        modelRepPet->Object().SetActive(petData != nullptr);
        if (petData) modelRepPet->SetActorRaceType(petData->petRaceType, 0).Refresh();
    }
    if (!labelNames) return;
    const String name = hero ? ActorDescTool::GetActorName(hero->race) : String(Empty);
    // Without a pet the hero's name stands alone; without either it is empty, which clears what
    // the label said before.
    labelNames->SetText(petData ? Format(Localizer::LT("ui.team.together"), name, ActorDescTool::GetActorName(petData->petRaceType))
                                : name);
}

void TeamViewContextBasic::OnRepActorChangeBtnClicked() {
    UIActorSelectionPopup::ShowParam about;
    about.type = UIActorSelectionPopup::Type::TeamView;
    about.curActorId = Team().repActorId;
    about.selectCallback = [this](const Ptr<ActorSchema>& hero, const String&) {
        // A null hero sends nothing. The true below is returned at once, before the outcome is
        // known, so the redraw has to wait for the sequence's callback.
        if (hero)
            ChangeTeamRepActorSequence::Run(hero->_id, {this, [this](bool done) {
                if (done) Refresh();
            }});
        return true;
    };
    UIActorSelectionPopup::Show(std::move(about), nullptr);
}

void TeamViewContextBasic::OnRepPetChangeBtnClicked() {
    UIPetSelectionPopup::Show(Team().repPetId, [self = Ref(this)](UIPopupResult result, const Ptr<ItemSchema>& pet) {
        if (!self || result != UIPopupResult::Yes) return;
        // Yes with a null pet means that the player wants none, which is sent as NilId. Other
        // results leave the pet as it is.
        ChangeTeamRepPetSequence::Run(pet ? pet->_id : String(NilId), {self.Get(), [self](bool done) {
            if (done) self->Refresh();
        }});
    });
}

void TeamViewContextBasic::ChangeTeamDesc() {
    // The popup's result isn't looked at: infoTeam simply reads the team again. The models, names
    // and medals of this page don't depend on the description.
    UIChangeTeamDescPopup::Show([self = Ref(this)](UIPopupResult) {
        if (self) self->infoTeam->Refresh();
    });
}
void TeamViewContextBasic::ChangeTeamName() {
    UIChangeTeamNamePopup::Show([self = Ref(this)](UIPopupResult) {
        if (self) self->infoTeam->Refresh();
    });
}
void TeamViewContextBasic::ChangeTeamCountry() {
    UIChangeTeamCountryPopup::Show(Team().country, [self = Ref(this)](UIPopupResult) {
        if (self) self->infoTeam->Refresh();
    });
}
void TeamViewContextBasic::ShowTeamRecord() { UITeamRecordPopup::Show(); }

/// A refused choice springs back.
void TeamViewContextBasic::OnHideActorRankDetailTab(const String& key) {
    // The callback ignores its argument and lets the team's own flag decide. If the detail is open
    // and the player picks "Hide", a refusal leaves the flag false: now is "Open", the tab says
    // "Hide", and so it is set back. After a success both say "Hide" and nothing moves.
    ChangeTeamHideActorRankDetailSequence::Run(key == "Hide", {this, [this](bool) {
        const String now = Team().hideActorRankDetail ? "Hide" : "Open";
        if (tabHideActorRankDetail->Source() != now) tabHideActorRankDetail->SetSourceOnly(now);
    }});
}

void TeamViewContextBasic::OnMedalSelected(UIMedalListElem& element) {
    // The old tooltip has to go before _msgTooltip is overwritten, or nothing here could close it
    // later.
    CloseTooltip();
    const auto place = std::make_shared<UITooltipParam>();
    place->showPosPivot = Pivot::TopLeft;
    place->tooltipPivot = Pivot::TopRight;
    place->offset = medalTooltipOffset;
    _msgTooltip = UIMessageTooltip::Show(element.Object(), MedalDescTool::GetMedalName(element.Source()),
                                         MedalDescTool::GetMedalDesc(element.Source()), place);
}
void TeamViewContextBasic::CloseTooltip() {
    // May be called with nothing open, as OnExit does. Dropping the reference afterwards keeps a
    // second call from destroying it again.
    if (_msgTooltip) _msgTooltip->Object().Destroy();
    _msgTooltip = nullptr;
}

}  // namespace game
