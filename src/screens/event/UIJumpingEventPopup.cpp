/*
 * Lets the player pick one hero of an event, shows him as he would be with the gift, and then asks
 * for it. Init makes the cards from the event's equipment sets and OnActorSelected keeps the
 * choice in _raceType, where 0 means nobody yet; OnReceive and MoveToCollectionView both work from
 * that field. After a successful request the popup closes, the hero's gear is changed, and a
 * question offers the way to his view.
 */
#include "screens/event/UIJumpingEventPopup.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "account/progress/JumpingEventUtil.h"
#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "screens/hero/CollectionViewParam.h"
#include "screens/hero/HeroSequences.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/hero/UIActorFilterPopup.h"
#include "screens/progress/EventRewardSequences.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIJumpingEventPopup, listActor, actorFilter, modelViewer, labelTitle, labelDesc, labelSkill, listReward, selectedElem)
METHODS(UIJumpingEventPopup, OnActorSelected, OnReceive, MoveToCollectionView)

void UIJumpingEventPopup::Show(const JumpingEventData& event, int32_t unitIdx, int32_t first, Func<void(int32_t)> leaves,
                               UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIJumpingEventPopup>("Ui/Popup/JumpingEvent/JumpingEventPopup", std::move(callback));
    if (!popup) return;
    popup->_leaves = std::move(leaves);
    popup->Init(event, unitIdx);
    // Has to follow Init, which fills the list that is searched here. With 0 no card is asked for.
    if (first) popup->listActor->SelectAndFocus([first](UIActorListElem& elem) { return elem.Source()->race == first; });
}

void UIJumpingEventPopup::Init(const JumpingEventData& event, int32_t unitIdx) {
    // Only the address is kept, so the event's row has to outlive the popup.
    _jumpingEventData = &event;
    _jumpingEventUnitIdx = unitIdx;
    selectedElem->Switch(false);
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const auto& set : event.equipSetDatas) {
        const RaceData* race = RowOf::Race(set->raceType);
        // A set is left out when its race has no row, is tagged as a dummy, or carries the
        // NoAvailable bit, whatever other bits are set beside it.
        if (!race || race->HasTag(int32_t(RaceTag::Dummy)) || race->contentsFilter & int32_t(RaceContentsFilter::NoAvailable)) continue;
        if (const Ptr<ActorSchema> own = Team().FindActorByRaceType(set->raceType)) {
            heroes.push_back(own);  // his card says how far he is already
            continue;
        }
        // He gets no _id here. The lookups by _id further down are what tell him from a hero of
        // the team.
        const auto hero = std::make_shared<ActorSchema>();  // as he will be
        hero->race = set->raceType;
        hero->grade = event.actorGrade;
        hero->level = event.actorLevel;
        hero->encLevel = event.actorEncLevel;
        hero->awkLevel = event.actorAwkLevel;
        heroes.push_back(hero);
    }
    // Whoever gains most comes first, and is chosen beforehand.
    const auto ownLevel = [](const Ptr<ActorSchema>& hero) { return Team().FindActor(hero->_id) ? hero->level : 0; };
    // Sorts upwards by the level the player already has, with 0 for a hero he lacks. Levels 40, 0,
    // 15, 0 become 0, 0, 15, 40, and the two zeros keep the order of the event's sets.
    std::ranges::stable_sort(heroes, {}, ownLevel);
    listActor->SetSourceList(heroes);
    SetupFilter();
    listActor->Renew();
}

/// By role. Their order stays.
void UIJumpingEventPopup::SetupFilter() {
    if (!actorFilter) return;
    const auto filter = std::make_shared<ActorFilterContext>();
    // The list of heroes is copied now, so the sources must be set before this runs. A role counts
    // as valid only if one of them has it.
    filter->actorRoleValidityPredicate = [heroes = listActor->Sources()](const String& role) {
        return UIActorFilterPopup::HasRole({}, role, heroes);
    };
    // The filter is stored on each call, but the list is rebuilt only when canRenew allows it.
    actorFilter->Set(filter, [this, filter](bool canRenew) {
        listActor->customFilter = UIActorFilterPopup::Filter(*filter);
        if (canRenew) UIActorFilterPopup::RenewAndKeep(*listActor);
    });
}

/// What he does in a fight: his great skill says it best.
static String GreatSkillOf(const ActorSchema& hero) {
    // The first skill tagged for the ultimate slot is taken; a hero without one gets an empty
    // text.
    for (const auto& known : hero.CachedRaceData()->actorSkillList) {
        const SkillData* skill = RowOf::Skill(known->skillType);
        if (!skill || !skill->HasTag(int32_t(SkillTagType::UltimateSlot))) continue;
        const SkillOwner owner(hero);
        return "[b]" + SkillDescTool::BuildSkillName(skill->type, hero.race, false) + ".[/b] " +
               SkillDescTool::BuildSkillAbilDesc(&owner, skill->type, known->level);
    }
    return Empty;
}

void UIJumpingEventPopup::OnActorSelected(UIActorListElem& elem) {
    _raceType = elem.Source()->race;
    selectedElem->Switch(true);
    modelViewer->SetActorRaceType(_raceType, 0).Refresh();
    const JumpingEventData& event = *_jumpingEventData;
    const ActorSchema& hero = *elem.Source();  // nothing that he has beyond the gift is lost
    // The team must be asked too: a hero made in Init has exactly the event's level and would pass
    // the comparison alone. With a gift of level 60, an own hero of 72 gets the "already" text
    // with 72, and one of 45 the usual text with 60.
    const bool isFurther = Team().FindActor(hero._id) && hero.level >= event.actorLevel;
    labelTitle->SetText(Localizer::LTFormat(isFurther ? "ui.practice.already" : "code.uijumpingeventpopup.1",
                                            ActorDescTool::GetActorName(_raceType), std::max(hero.level, event.actorLevel)));
    // Each number is compared by itself. Own grade 5 and encLevel 2 against a gift of 4 and 10 are
    // shown as 5 and 10.
    labelDesc->SetText(Localizer::LTFormat("code.uijumpingeventpopup.2", std::max(hero.grade, event.actorGrade),
                                           std::max(hero.encLevel, event.actorEncLevel)));
    labelSkill->SetText(GreatSkillOf(hero));
    listReward->SetSourceList(_jumpingEventData->FindRewardsByRaceType(_raceType)).Renew();
}

/// He comes in what he has brought along, or in better things from the bag.
static void PutOnNewGear(int32_t race, RequestSequence::ResultCallback callback) {
    // Looked up afresh, as he may have joined only with the reward. He must be in the team by now,
    // because he is used at once.
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(race);
    const auto change = OutfitChoice::ToBest("Equip", *hero, Team().items, 0);
    ChangeOutfitSequence::Run(hero, change.off, change.on, 0, 0, callback);
}
static void AskToLookAtHim(int32_t race, const Func<void(int32_t)>& leaves) {
    UIMessagePopup::Show(Empty, Localizer::LTFormat("code.uijumpingeventpopup.4", ActorDescTool::GetActorName(race)),
                         Localizer::LT("PopupBtn_Yes"), UIMessagePopup::OwnNo, [race, leaves](UIPopupResult result) {
        if (result != UIPopupResult::Yes) return;
        // 0, because the choice is made and there is nobody left to read about. It is told before
        // the view changes.
        if (leaves) leaves(0);
        const auto param = std::make_shared<HeroViewParam>();
        param->startupMode = "Equip";
        param->startupActorRaceType = race;
        ViewLoader::Instance().Push(ViewType::HeroView, param);
    });
}

/// Who he is, and what else he can do, before anybody decides for good.
void UIJumpingEventPopup::MoveToCollectionView() {
    if (_raceType == 0) return;
    // The race goes along so that it can come back as `first` when the popup is shown again.
    if (_leaves) _leaves(_raceType);
    const auto param = std::make_shared<CollectionViewParam>();
    param->startupActorRaceType = _raceType;
    ViewLoader::Instance().Push(ViewType::CollectionView, param);
}

void UIJumpingEventPopup::OnReceive() {
    if (_raceType == 0) return UIAlert::Refuse("code.uijumpingeventheroselectionpopup.1");
    ReceiveJumpingEventRewardSequence::Run(_jumpingEventData->type, _jumpingEventUnitIdx, _raceType, {this, [this](bool isDone) {
        // After a failed request the popup stays open with the same choice.
        if (!isDone) return;
        // Both are copied before Ok closes the popup, since the steps after it must not lean on
        // its fields.
        const int32_t race = _raceType;
        const Func<void(int32_t)> leaves = _leaves;
        Ok();
        // The question comes whether or not the change of gear succeeded.
        PutOnNewGear(race, [race, leaves](bool) { AskToLookAtHim(race, leaves); });
    }});
}

}  // namespace game
