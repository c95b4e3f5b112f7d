/*
 * Shows a hero's ordinary and awakening skills on two tabs, raises the levels of the former and
 * fits the latter into their places. OnTabSkill refills the list of the open tab, and the
 * selection made there sets skill, which the prices, the level-up and the chooser all work from.
 * The chooser is a component of its own that reports back through the callbacks set in OnStartup.
 * While it is open, account changes leave the lists alone; closing it through Hide renews the
 * places.
 */
#include "screens/hero/HeroViewContextSkill.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/SkillDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/SkillRecords.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "screens/hero/HeroSequences.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/menu/UIMoney.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

RECORD_IN(HeroViewContextSkill, Offer, labelGoldCost, labelActorCardCost, labelActorCardCnt, labelNextLevel, switcherRequireActorCard,
          switcherLeadsFurther)
MEMBERS(HeroViewContextSkill, one, all, listActorSkill, listEquippedAwkSkill, infoSkillTooltip, tabSkill, labelSkillSelect,
        labelAwkSkillUnlockCond, labelMaxLevel, awkSkillSelection, switcherCanSkillLevelUp, switcherCanAllSkillLevelUp, switcherIsMaxLevel,
        switcherIsUnlocked, switcherAwkSkillUnlocked, switcherIsFixedAwkSkill, switcherIsChoosing)
METHODS(HeroViewContextSkill, OnTabSkill, OnSelectedSkill, OnSelectedEquippedAwkSkill, OnSkillLevelUp, OnAllSkillLevelUp,
        ShowAwkSkillSelectionTooltipWidget)
MEMBERS(UIAwkSkillCategoryInfo, labelName, labelDesc)
MAY_LACK(UIAwkSkillCategoryInfo, labelName, labelDesc)
MEMBERS(UIAwkSkillCategoryListElem)
MEMBERS(UIAwkSkillCategoryList)
MEMBERS(AwkSkillSelectionTooltipWidget, listAwkCategory, listCandidateAwkSkill, infoSelectedAwkCategory, switcherIsSlotUnlocked,
        switcherHasChoice)
METHODS(AwkSkillSelectionTooltipWidget, Hide, SelectAwkSkill, OnAwkCategorySelected, OnCandidateAwkSkillSelected)

namespace {

/// None yet: an empty one of its kind.
Ptr<ItemSchema> CardsOf(const ActorSchema& hero) {
    // The card type follows from the race, so heroes of one race draw on the same stack.
    const int32_t type = ItemTypeUtil::ToActorCardType(hero.race);
    const Ptr<ItemSchema> own = Team().FindItemByItemType(type);
    return own ? own : ItemSchemaUtil::CreateMaterial(type, 0);
}
bool CanPay(const GameResources& costs) { return GameResourceDataUtil::CanPayCosts(costs, Team(), Now()); }

}  // namespace

void HeroViewContextSkill::OnStartup() {
    // What is bought can make a level payable, so prices and switchers are worked out again. The
    // callback is keyed by this object and stays until OnCleanup removes it.
    UIMoney::AddOnBuyPointSuccessCallback(this, [this] {
        if (Object().IsActive()) Refresh();
    });
    if (!awkSkillSelection) return;
    awkSkillSelection->OnCandidateAwkElemSelected = [this](UISkillListElem& element) {
        if (infoSkillTooltip) infoSkillTooltip->SetSourceOf(&element);
    };
    awkSkillSelection->OnOtherKind = [this] {  // none of them is chosen: what he has there is told again
        const auto place = listEquippedAwkSkill->SelectedElems();
        if (infoSkillTooltip && !place.empty()) infoSkillTooltip->SetSourceOf(place[0]);
    };
    awkSkillSelection->OnHide = [this] { RenewAwkSkills(); };
    // The disc is looked up when the function is called and not here, because the chooser's Hide
    // comes right after this and refills the list.
    awkSkillSelection->OnSelected = [this] { Celebrate([list = listEquippedAwkSkill] { return ChosenDisc(list); }); };
    // Switched off directly and not by Hide, which would call OnHide and renew the places.
    awkSkillSelection->Object().SetActive(false);
}

void HeroViewContextSkill::OnCleanup() { UIMoney::RemoveOnBuyPointSuccessCallback(this); }

void HeroViewContextSkill::OnEnter() {
    // The wish is used up by reading it, so it steers one entry only. OnExit stores the open tab
    // in the same field, which brings the player back to it next time.
    const String wanted = std::exchange(Param()->startupSkillTab, Empty);
    // The tab is set before the base class goes on, because OnSelectedActor reads it from
    // tabSkill.
    if (tabSkill) tabSkill->Init(wanted.empty() ? String("NormalSkill") : wanted);
    HeroViewContext::OnEnter();
}

void HeroViewContextSkill::OnExit() {
    if (tabSkill) Param()->startupSkillTab = tabSkill->Source();
    if (awkSkillSelection) awkSkillSelection->Object().SetActive(false);
}

/// Back leads from the choice to the skills.
bool HeroViewContextSkill::OnWhenBackCallback() {
    if (!awkSkillSelection || !awkSkillSelection->Object().IsActive()) return true;
    // Hide is needed here rather than a plain SetActive, since its OnHide renews the places, and
    // the selection made there ends the choosing state.
    awkSkillSelection->Hide();
    return false;
}

void HeroViewContextSkill::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    // The chooser still holds the hero before, so it must not stay open. OnHide isn't needed, as
    // OnTabSkill below fills the list for the new hero anyway.
    if (awkSkillSelection) awkSkillSelection->Object().SetActive(false);
    const auto* tab = tabSkill ? tabSkill->GetTabConfigBySource("AwkSkill") : nullptr;
    if (auto* dot = tab && tab->gameObject ? tab->gameObject->GetInChildren<UIActorContextNotifier>(true) : nullptr) {
        // The mark on the awakening tab gets its hero whichever tab is open, since it has to be
        // right before that tab is touched.
        const auto him = std::make_shared<ActorContext>();
        him->actor = hero;
        dot->SetContext(him);
    }
    OnTabSkill(tabSkill ? tabSkill->Source() : String("NormalSkill"));
}

void HeroViewContextSkill::OnTabSkill(const String& tab) {
    if (!Hero()) return;
    // Every name other than AwkSkill leads to the ordinary skills.
    if (tab == "AwkSkill") RenewAwkSkills();
    else RenewSkills();
}

void HeroViewContextSkill::RenewSkills() {
    if (!listActorSkill) return;
    // If the new list turns out empty, nothing is selected and skill stays null, which makes
    // Refresh and LevelUp do nothing instead of working on the former hero's skill.
    skill = nullptr;
    listActorSkill->SetSourceListFromActorSchema(Hero());
    const int count = int(listActorSkill->ContElems().size());
    // The place is kept from hero to hero where it exists: index 5 falls back to 0 for a hero with
    // 4 skills, while index 2 stays.
    if (selectedSkillIdx >= count) selectedSkillIdx = 0;
    // A wish for a certain skill counts once, and 0 means there is none. AnyThatGrows takes the
    // first skill for which ToLevelUpSkill has no objection to one more level; if no skill fits,
    // the remembered place is used.
    if (const int32_t wanted = std::exchange(Param()->startupSkill, 0)) {
        const auto& skills = listActorSkill->Sources();
        const auto found = std::ranges::find_if(skills, [this, wanted](const auto& one) {
            return wanted == HeroViewParam::AnyThatGrows ? !ActorGrowth::ToLevelUpSkill(*Hero(), one->sid(), 1) : one->sid() == wanted;
        });
        if (found != skills.end()) selectedSkillIdx = int32_t(found - skills.begin());
    }
    if (count > 0) listActorSkill->SelectIndex(selectedSkillIdx);
    // This works only after the selection, because OnSelectedSkill is what sets the skill that is
    // compared here.
    listActorSkill->Focus([this](UISkillListElem& element) { return element.Source() == skill; });
}

void HeroViewContextSkill::OnSelectedSkill(UISkillListElem& element) {
    skill = element.Source();
    // Taken once into a local, so that the found position and the beginning belong to the same
    // list when the index is worked out.
    const auto elements = listActorSkill->ContElems();
    selectedSkillIdx = int32_t(std::ranges::find(elements, &element) - elements.begin());
    if (infoSkillTooltip) infoSkillTooltip->SetSourceOf(&element);
    Refresh();
}

int32_t HeroViewContextSkill::CountPayable() const {
    const Ptr<ActorSchema> hero = Hero();
    // At least 1, even when nothing can be paid, so the second button still has a price to show. A
    // count of 0 becomes 1, and 4 stays 4.
    return !hero || !skill ? 1 : std::max(1, SkillRows().GetMaxSkillLevelUpCount(Team(), *hero, skill->GetSkillType(hero->race), Now()));
}

void HeroViewContextSkill::Refresh() {
    const Ptr<ActorSchema> hero = Hero();
    // Awakening skills have no level price, so nothing below applies to them.
    if (!hero || !skill || skill->IsAwkSkill()) return;
    Switch(switcherIsMaxLevel, SkillSchemaUtil::IsMaxActorSkillLevel(skill->sid(), skill->level(), *hero));
    // Two limits are told apart: the switcher asks about this hero, the text about his race. If he
    // may reach 5 for now and the race 10, a skill at 5 is described by the limit text, and at 10
    // by the one for the highest level.
    const bool isFinished = skill->level() >= SkillSchemaUtil::GetMaxActorSkillLevel(skill->sid(), hero->race);
    Write(labelMaxLevel, Localizer::LT(isFinished ? "ui.hero.highestlevel" : "ui.hero.skilllimit"));
    Switch(switcherIsUnlocked, SkillSchemaUtil::IsActorSkillSlotUnlocked(skill->sid(), hero->race, hero->grade, hero->level));
    Switch(switcherCanSkillLevelUp, Show(one, 1));
    Switch(switcherCanAllSkillLevelUp, Show(all, CountPayable()));
    if (infoSkillTooltip) infoSkillTooltip->Refresh();
}

/// Whether that can be done and paid.
bool HeroViewContextSkill::Show(const Ptr<Offer>& offer, int32_t count) const {
    const Ptr<ActorSchema> hero = Hero();
    const Ptr<SkillLevelUpCostData> price = SkillRows().MakeMergedActorSkillLevelUpCostData(skill->level(), count);
    // Without a price for that many levels the labels keep what they had, and the answer is no.
    if (!price) return false;
    const int32_t cards = CardsOf(*hero)->count;
    if (offer) {
        // The second button offers something of its own only from two levels up; with a count of 1
        // it would be the same as the first.
        Switch(offer->switcherLeadsFurther, offer == one || count > 1);
        WriteGoldCost(offer->labelGoldCost, price->costs);
        Switch(offer->switcherRequireActorCard, price->reqActorCardNum > 0);
        WriteCost(offer->labelActorCardCost, price->reqActorCardNum, cards);
        Write(offer->labelActorCardCnt, Localizer::LTFormat("ui.hero.cardsowned", cards));
        // The level that would be reached: from 3 with a count of 4 it shows 7.
        Write(offer->labelNextLevel, Format("{0}", skill->level() + count));
    }
    // Asked after the labels are written, so the price can be read even where the level-up isn't
    // allowed.
    if (ActorGrowth::ToLevelUpSkill(*hero, skill->sid(), count)) return false;
    // Cards are not part of the costs and are compared separately. With 5 required and 4 owned the
    // answer is no, however much gold there is.
    return CanPay(price->costs) && cards >= price->reqActorCardNum;
}

void HeroViewContextSkill::LevelUp(int32_t count) {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero || !skill || !skill->AsSkillSchema()) return;
    LevelUpActorSkillSequence::Run(hero, skill->AsSkillSchema(), count, {this, [this](bool done) {
        // The answer comes later, and the view may be gone by then; there is nothing to celebrate
        // on in that case.
        if (!done || !View()) return;
        Celebrate([list = listActorSkill] { return ChosenDisc(list); });
    }});
}

void HeroViewContextSkill::OnAccountChanged() {
    const bool isChoosing = awkSkillSelection && awkSkillSelection->Object().IsActive();
    // Refilling the list would select a place again, and with that replace the tooltip of the
    // candidate and end the choosing state.
    if (!isChoosing) OnTabSkill(tabSkill ? tabSkill->Source() : String("NormalSkill"));
}

/// One for each place: what every such hero has there, what this one has chosen, or nothing yet.
void HeroViewContextSkill::RenewAwkSkills() {
    const Ptr<ActorSchema> hero = Hero();
    if (!listEquippedAwkSkill || !hero) return;
    List<Ptr<UnifiedSkillSchema>> skills = Empty;
    for (const auto& place : SkillRows().awkSkillUnlockDatas) {
        // A new record is filled for display, so setting its type doesn't touch what the hero
        // really has.
        const auto shown = std::make_shared<AwkSkillSchema>();
        shown->sid = place->sid;
        const Ptr<AwkSkillSchema> own = hero->FindAwkSkillById(place->sid);
        // A fixed place shows the default of the race and disregards the hero's own entry.
        // Elsewhere his own skill is shown, unless its data is missing or marked Deactivate; then
        // the type is left unset and the place appears empty.
        if (place->isFixed) shown->type = hero->CachedRaceData() ? hero->CachedRaceData()->GetDefaultAwkSkillType(place->sid) : 0;
        else if (const SkillData* data = own ? SkillRows().FindSkillData(own->type) : nullptr;
                 data && !data->HasTag(int32_t(SkillTagType::Deactivate)))
            shown->type = own->type;
        skills.push_back(UnifiedSkillSchemaUtil::ToUnified(shown));
    }
    // Remembered before the list is replaced. The place is found again by its sid, because the
    // records were all made anew; with no earlier selection the first place is taken.
    const Ptr<UnifiedSkillSchema> before = listEquippedAwkSkill->Source();
    listEquippedAwkSkill->SetSkills(hero, skills);
    const int32_t sid = before ? before->sid() : skills.empty() ? 0 : skills[0]->sid();
    listEquippedAwkSkill->Select([sid](UISkillListElem& element) { return element.Source()->sid() == sid; });
}

void HeroViewContextSkill::OnSelectedEquippedAwkSkill(UISkillListElem& element) {
    const Ptr<ActorSchema> hero = Hero();
    skill = element.Source();
    if (infoSkillTooltip) infoSkillTooltip->SetSourceOf(&element);
    const AwkSkillUnlockData* place = SkillRows().FindAwkSkillUnlockData(skill->sid());
    if (!hero || !place) return;
    Write(labelAwkSkillUnlockCond, SkillDescTool::BuildAwkSkillUnlockCond(place->sid, hero->race));
    // Type 0 means that nothing is in the place, and the text on the button follows from that.
    Write(labelSkillSelect,
          Localizer::LT(skill->GetSkillType(hero->race) != 0 ? "code.heroviewcontextskill.2" : "code.heroviewcontextskill.3"));
    // The required level itself is enough: for 3, a hero at 2 finds the place closed and at 3
    // open.
    Switch(switcherAwkSkillUnlocked, hero->awkLevel >= place->reqAwkLevel);
    Switch(switcherIsFixedAwkSkill, place->isFixed);
    Switch(switcherIsChoosing, false);
}

void HeroViewContextSkill::ShowAwkSkillSelectionTooltipWidget() {
    if (!awkSkillSelection || !skill || !skill->IsAwkSkill() || !Hero()) return;
    awkSkillSelection->Show(skill->sid(), Hero());
    Switch(switcherIsChoosing, true);  // one touch more would begin anew
}

void UIAwkSkillCategoryInfo::OnRefresh() {
    // Show sets the source to null until a kind is picked, and this is what is read meanwhile.
    if (!Source()) return Write(labelDesc, Localizer::LT("ui.hero.whichskills"));
    Write(labelName, SkillDescTool::BuildAwkSkillCategoryName(Source()->type));
    Write(labelDesc, SkillDescTool::BuildAwkSkillCategoryDesc(Source()->type));
}

void AwkSkillSelectionTooltipWidget::Show(int32_t sid, const Ptr<ActorSchema>& actor) {
    Object().SetActive(true);
    _selectedSid = sid;
    _selectedActor = actor;
    Switch(switcherIsSlotUnlocked, SkillSchemaUtil::IsAwkSkillSlotUnlocked(sid, actor->awkLevel));
    Switch(switcherHasChoice, false);
    constexpr int32_t Permanent = 100;  // AwkSkillCategoryType
    List<const AwkSkillCategoryData*> categories = SkillRows().MakeActivatedAwkSkillCategoryDatas();
    // Skills of this kind are not offered for choice.
    std::erase_if(categories, [](const AwkSkillCategoryData* category) { return category->type == Permanent; });
    // The candidates of the last visit were made for another place or hero, and none may be left
    // to select.
    listCandidateAwkSkill->Clear();
    if (infoSelectedAwkCategory) infoSelectedAwkCategory->SetSource(nullptr);
    listAwkCategory->SetSourceList(categories).Renew();

    const Ptr<AwkSkillSchema> own = actor->FindAwkSkillById(sid);
    const SkillData* data = own ? SkillRows().FindSkillData(own->type) : nullptr;
    if (!data || data->HasTag(int32_t(SkillTagType::Deactivate))) return;  // what nobody can use any more is no choice
    const AwkSkillCategoryData* category = SkillRows().FindAwkCategoryDataBySkillType(own->type);
    if (!category) return;
    // The kind has to be selected first, because OnAwkCategorySelected fills the candidates among
    // which the next line looks for the skill.
    listAwkCategory->Select([category](UIAwkSkillCategoryListElem& element) { return element.Source() == category; });
    listCandidateAwkSkill->SelectAndFocus([&](UISkillListElem& element) { return element.SkillType() == own->type; });
}

void AwkSkillSelectionTooltipWidget::OnAwkCategorySelected(UIAwkSkillCategoryListElem& element) {
    Switch(switcherHasChoice, false);
    List<Ptr<UnifiedSkillSchema>> candidates = Empty;
    for (const int32_t type : element.Source()->skillTypes) {
        const SkillData* data = SkillRows().FindSkillData(type);
        if (!data || data->HasTag(int32_t(SkillTagType::Deactivate))) continue;
        const auto candidate = std::make_shared<AwkSkillSchema>();
        // Each candidate carries the sid of the place, as if it were already there.
        candidate->sid = _selectedSid;
        candidate->type = type;
        candidates.push_back(UnifiedSkillSchemaUtil::ToUnified(candidate));
    }
    listCandidateAwkSkill->SetSkills(_selectedActor, candidates);
    // Called once the candidates are replaced, since the tooltip may still point to one of the old
    // elements.
    if (OnOtherKind) OnOtherKind();
    if (infoSelectedAwkCategory) infoSelectedAwkCategory->SetSource(element.Source());
}

void AwkSkillSelectionTooltipWidget::OnCandidateAwkSkillSelected(UISkillListElem& element) {
    // Touching the skill that is already there is no choice, so it shows its description but
    // offers nothing to confirm.
    Switch(switcherHasChoice, !IsInPlace(element.SkillType()));
    if (OnCandidateAwkElemSelected) OnCandidateAwkElemSelected(element);
}

bool AwkSkillSelectionTooltipWidget::IsInPlace(int32_t skillType) const {
    const Ptr<AwkSkillSchema> own = _selectedActor->FindAwkSkillById(_selectedSid);
    // Only this one place is asked. If it holds type 40, then 40 is in place and 41 isn't,
    // whatever the hero has elsewhere.
    return own && own->type == skillType;
}

void AwkSkillSelectionTooltipWidget::SelectAwkSkill() {
    const auto chosen = listCandidateAwkSkill->SelectedElems();
    if (chosen.empty() || !chosen[0]) return UIAlert::Refuse("ui.hero.noskillchosen");
    if (IsInPlace(chosen[0]->SkillType())) return UIAlert::Refuse("ui.hero.skillthere");
    SelectActorAwkSkillSequence::Run(_selectedActor->_id, _selectedSid, chosen[0]->SkillType(), {this, [this](bool done) {
        // After a failure the chooser stays open with its selection, and the player can try again.
        if (!done) return;
        if (OnSelected) OnSelected();
        Hide();
    }});
}

void AwkSkillSelectionTooltipWidget::Hide() {
    // A chooser that is already closed returns here, so OnHide runs once for each closing.
    if (!Object().ActiveSelf()) return;
    Object().SetActive(false);
    if (OnHide) OnHide();
}

}  // namespace game
