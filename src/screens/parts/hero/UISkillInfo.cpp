/*
 * Shows one skill of a hero, with icon, frame, texts, conditional parts and notifier badges, and
 * builds the lists and tooltips that hold such panels. OnRefresh looks up the skill's row from the
 * source and the hero's race, then passes each configured label and switcher through the value
 * provider and the condition checker. A missing row is a normal state: it stands for a place with
 * no skill in it. The hero and the display flags travel in the param, which UIActorSkillList hands
 * to each element as it is filled.
 */
#include "screens/parts/hero/UISkillInfo.h"

#include <algorithm>

#include "account/hero/SkillDescTool.h"
#include "account/team/Session.h"
#include "battle/rules/skill/ActionData.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "showcase/UIEffectUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

using Ask = UISkillInfo::LabelFormatterValueType;
using Condition = UISkillInfo::LabelFormatterConditionType;
using enum SkillTagType;

MEMBERS(UISkillInfo, nullObj, notNullObj, awkSkillNullEffectRoot, skillNotifier, awkSkillNotifier, attributeNotifier, addPrefixInName,
        texIcon, sprFrame, levelOffset, labelFormatters, switchers)
MAY_LACK(UISkillInfo)
MEMBERS(UISkillListElem)
MEMBERS(UIActorSkillList, forceUnlock, suppressNotifier)
MEMBERS(UISkillInfoTooltip, skillInfo)
MEMBERS(UISkillTooltipOpener)
METHODS(UISkillTooltipOpener, ShowSkillInfoTooltip)

static bool Has(const SkillData& skill, SkillTagType tag) { return skill.HasTag(int32_t(tag)); }
/// By its blows, or by those of what it sends out.
static bool CanApplyCritical(const SkillData& skill) { return Has(skill, Damage); }

// Gives 0 when the source or the hero is lacking. The type depends on the hero's race, so the same
// source can mean different skills for different heroes.
int32_t UISkillInfo::SkillType() const { return Source() && Hero() ? Source()->GetSkillType(Hero()->race) : 0; }
// Can be null; callers take that as a place without a skill and must test it before using the row.
const SkillData* UISkillInfo::SkillData() const { return RowOf::Skill(SkillType()); }
// Adds up the learned level, what the equipment of the target preset gives, and the preview
// offset: 3 learned, 2 from equipment and an offset of 1 make 6. Without a hero the equipment adds
// nothing, but a source is required.
int32_t UISkillInfo::AdjustedSkillLevel() const {
    const int32_t added = Hero() ? Hero()->CalcAppliedEquipItemSkillOpLevel(Source()->sid(), SkillParam()->targetPresetIdx) : 0;
    return Source()->level() + added + levelOffset;
}
// Replaces the offset instead of adding to it: calling this twice with 1 still previews one level
// up.
void UISkillInfo::ChangeLevelOffset(int32_t offset) {
    levelOffset = offset;
    Refresh();
}

// Needs both source and hero. Awakening slots open by the hero's awakening level alone, the others
// by race, grade and level.
bool UISkillInfo::IsUnlocked() const {
    const ActorSchema& hero = *Hero();
    return Source()->IsAwkSkill() ? SkillSchemaUtil::IsAwkSkillSlotUnlocked(Source()->sid(), hero.awkLevel)
                                  : SkillSchemaUtil::IsActorSkillSlotUnlocked(Source()->sid(), hero.race, hero.grade, hero.level);
}
// For an awakening skill the limit is in its row, so this may be called only where SkillData() is
// not null.
int32_t UISkillInfo::MaxLevel() const {
    return Source()->IsAwkSkill() ? SkillData()->maxLevel : SkillSchemaUtil::GetMaxActorSkillLevel(Source()->sid(), *Hero());
}

void UISkillInfo::OnRefresh() {
    if (!Source()) return;
    const game::SkillData* skill = SkillData();
    Show(nullObj, !skill);
    Show(notNullObj, skill);
    // The effect marks an awakening slot that is open but still empty. The call is made with false
    // as well, so a reused panel doesn't keep the state of the hero before.
    if (awkSkillNullEffectRoot)
        UIEffectUtil::AttachAwkSkillEmptyEffect(
            !skill && Hero() && SkillSchemaUtil::IsAwkSkillSlotUnlocked(Source()->sid(), Hero()->awkLevel), *awkSkillNullEffectRoot);
    const auto holds = [this](LabelFormatterConditionType condition) { return LabelFormatterConditionChecker(condition); };
    if (skill) {
        SkillIconTable& icons = SkillIconTable::Instance();
        // Friendship and rage skills have shared pictures, and friendship is tested first; other
        // skills are looked up by their type.
        if (texIcon)
            texIcon->SetPicture(Has(*skill, Friendship) ? icons.GetFriendshipSkillTexture()
                                : Has(*skill, Rage)     ? icons.GetRageSkillTexture()
                                                        : icons.GetTexture(skill->type));
        if (sprFrame) sprFrame->SetSprite(FrameName());
        ProcessLabelFormatters(labelFormatters, [this](LabelFormatterValueType value) { return LabelFormatterValueProvider(value); },
                               holds);
    } else {
        for (const auto& words : labelFormatters) Write(words->label, Empty);  // nor what another hero has in that place
    }
    // Runs without a skill too, since an empty awakening place still has to show whether it is
    // open or locked.
    ProcessSwitchers(switchers, holds);
    ShowBadges();
}

// Each badge gets a context of its own describing what it watches. Without a hero, or with
// suppressNotifier set, the badges are turned off.
void UISkillInfo::ShowBadges() {
    // The hero is tested first, because the param is read only when there is one.
    const bool isWatched = Hero() && !SkillParam()->suppressNotifier;
    // A panel may lack any of the badges. The context is set only on a badge that has just been
    // turned on.
    const auto watch = [isWatched](const auto& badge, const auto& context, bool isMeant = true) {
        if (!badge) return;
        badge->Object().SetActive(isWatched && isMeant);
        if (isWatched && isMeant) badge->SetContext(context);
    };
    const Ptr<ActorSchema> hero = SkillParam() ? SkillParam()->actorSchema : nullptr;
    if (skillNotifier) {
        const auto about = std::make_shared<ActorSkillContext>();
        about->actor = hero;
        about->skillType = SkillType();
        watch(skillNotifier, about, !Source()->IsAwkSkill());
    }
    if (awkSkillNotifier) {
        const auto about = std::make_shared<ActorContext>();
        about->actor = hero;
        // Lit only for an open awakening slot with no skill in it; a filled or closed one has
        // nothing to call for here.
        const bool isFree =
            Source()->IsAwkSkill() && !SkillData() && hero && SkillSchemaUtil::IsAwkSkillSlotUnlocked(Source()->sid(), hero->awkLevel);
        watch(awkSkillNotifier, about, isFree);
    }
    if (!attributeNotifier) return;
    const auto about = std::make_shared<ActorAttributeContext>();
    about->actor = hero;
    // Stays 0 if no attribute of the race refers to this skill. If several do, the last one
    // counts, as the loop doesn't stop at a match.
    about->attributeType = 0;
    if (const RaceData* race = hero ? hero->CachedRaceData() : nullptr)
        for (const auto& attr : race->attrDatas)
            if (attr->refSkillType == SkillType()) about->attributeType = attr->attrType;
    watch(attributeNotifier, about);
}

/// How far his model reaches with the skill's movements.
float UISkillInfo::SkillRange() const {
    const RaceData* race = Hero() ? Hero()->CachedRaceData() : nullptr;
    // Without race or action data the range stays 0. Otherwise the farthest of the skill's
    // animations counts: reaches of 1.2 and 3 give 3, while a single 0.4 falls under the limit
    // below and gives 0.
    const auto actions = race ? RuntimeActionData::Of(race->modelName) : nullptr;
    float farthest = 0;
    if (actions)
        for (const String& animation : SkillData()->animationTypes)
            farthest = std::max(farthest, actions->GetMaxActionRange(AnimationStateUtility::Parse(animation.View())));
    return farthest < 0.5f ? 0 : farthest;  // what a hero does to himself reaches as far as his sleeve
}

// Puts the sprite's name together from the race's element and the slot: the third element and a
// passive skill give "skill-earth-passive". Needs a hero and a skill row.
String UISkillInfo::FrameName() const {
    const RaceData* race = Hero()->CachedRaceData();
    // The order must match the bits of RaceTag counted up from Water, since the loop shifts that
    // bit by the index: 0 is water, 2 is earth.
    constexpr const char* elements[] = {"water", "fire", "earth", "wind", "dark", "light"};
    // Also the answer when race data is lacking or no element tag fits.
    const char* own = "light";
    for (size_t i = 0; race && i < std::size(elements); ++i)
        if (race->HasTag(int32_t(RaceTag::Water) << i)) own = elements[i];
    const game::SkillData& skill = *SkillData();
    return Format("skill-{0}{1}", own, Has(skill, PassiveSlot) ? "-passive" : Has(skill, UltimateSlot) ? "-ultimate" : "");
}

/// What kind of skill it is; of awakening skills, what they are good for.
String UISkillInfo::SlotName() const {
    const game::SkillData& skill = *SkillData();
    // The order of the tests decides when several tags fit: friendship and rage go before the
    // slots, and the slots before the awakening category. An awakening skill tagged as passive is
    // therefore called passive.
    if (Has(skill, Friendship) || Has(skill, Rage)) return Localizer::LT("code.uiskillinfo.4");
    if (Has(skill, PassiveSlot)) return Localizer::LT("code.uiskillinfo.1");
    if (Has(skill, UltimateSlot)) return Localizer::LT("code.uiskillinfo.3");
    if (!Source()->IsAwkSkill()) return Localizer::LT("code.uiskillinfo.2");
    const AwkSkillCategoryData* category = SkillRows().FindAwkCategoryDataBySkillType(skill.type);
    // A missing category is logged and leaves the label empty, so the rest of the panel still
    // fills.
    if (!category) LogError(Format("cannot find Awaken Category Data. skillType:{0}", skill.type));
    return category ? SkillDescTool::BuildAwkSkillCategoryName(category->type) : String(Empty);
}

// Turns what a label asks for into a number or text. An empty value comes back where there is no
// skill, or where an ordinary skill's hero has no race data; awakening skills do without that
// data.
FormatValue UISkillInfo::LabelFormatterValueProvider(LabelFormatterValueType valueType) const {
    const game::SkillData* skill = SkillData();
    if (!skill || (!Source()->IsAwkSkill() && !Hero()->CachedRaceData())) return {};
    const int32_t type = SkillType(), level = AdjustedSkillLevel();
    const SkillOwner owner(*Hero());
    switch (valueType) {
        case Ask::Level:
            return level;
        case Ask::Name:
            // Awakening skills aren't tied to a race, so -1 stands in place of one.
            return SkillDescTool::BuildSkillName(type, Source()->IsAwkSkill() ? -1 : Hero()->race, addPrefixInName);
        case Ask::MPCost:
            return skill->mpCost;
        case Ask::CoolTime:
            return skill->cooldown;
        case Ask::Desc:
            return SkillDescTool::BuildSkillDesc(&owner, type, level);
        case Ask::Use:
            return SkillDescTool::BuildSkillUse(type);
        case Ask::Abillity:
            return SkillDescTool::BuildSkillAbilDesc(&owner, type, level);
        case Ask::Growth:
            // Whether there is growth to show is decided by the learned level, while the text
            // compares adjusted levels: with 3 learned of 5 and 2 from equipment, it describes the
            // step from 5 to 6. Awakening skills and those at their limit show the plain ability
            // text.
            return Source()->IsAwkSkill() || Source()->level() >= MaxLevel()
                       ? SkillDescTool::BuildSkillAbilDesc(&owner, type, level)
                       : SkillDescTool::BuildSkillGrowthDesc(&owner, type, level, level + 1);
        case Ask::Chain:
            return SkillDescTool::BuildSkillChainDesc(&owner, type, level);
        case Ask::MaxLevel:
            return MaxLevel();
        case Ask::UnlockCondition:
            return SkillDescTool::BuildSkillUnlockConstraint(Source()->sid(), Hero()->race);
        case Ask::SwitchLevel:
            // Names the level on the other side of a preview. Without equipment levels, a skill
            // learned to 3 gives 4; once the offset is 1, the adjusted level is 4 and this gives 3
            // again.
            return level == Source()->level() ? level + 1 : level - levelOffset;
        case Ask::SkillSlotType:
            return SlotName();
        case Ask::AutoUseCond:
            return SkillDescTool::BuildSkillAutoUseCondition(type, level);
        case Ask::Dialog:
            return SkillDescTool::BuildSkillDialogue(0, *skill);
        case Ask::SkillRange:
            return SkillRange();
        case Ask::None:
            break;
    }
    return {};
}

// Decides which labels and switchers apply. Most conditions come in pairs of opposites, so a
// change to one side has to be matched in the other.
bool UISkillInfo::LabelFormatterConditionChecker(LabelFormatterConditionType type) const {
    const game::SkillData* skill = SkillData();
    if (!skill) {  // a place where nothing has been learned may be closed
        const bool isPlace = Source() && Source()->IsAwkSkill() && Hero();
        // Without a skill only the locked and unlocked conditions can hold, and only for an
        // awakening place with a hero. Everything else is false here, even Always.
        return isPlace && type == (IsUnlocked() ? Condition::IfIsUnlocked : Condition::IfIsLocked);
    }
    const bool isSpecial = Has(*skill, Friendship) || Has(*skill, Rage), isPassive = Has(*skill, PassiveSlot);
    // An awakening skill counts as having no cooldown whatever its row says: with a cooldown of 5
    // it still meets IfCooldownEqualToZero.
    const bool hasCooldown = !Has(*skill, Awaken) && skill->cooldown > 0;
    // Skills without conditions count as having some: their panels show the same line.
    const auto waits = [&] {
        // False only for an ordinary skill that has conditions, all of them met by the team level
        // and the hero's grade and level.
        return Source()->IsAwkSkill() || skill->unlockConditions.empty() || !skill->IsUnlocked(Team().level, Hero()->grade, Hero()->level);
    };
    switch (type) {
        case Condition::Always:
            return true;
        case Condition::IfIsUnlocked:
            // forceUnlock overrides the hero's real progress, here and in the opposite case below,
            // so that exactly one of the two holds.
            return SkillParam()->forceUnlock || IsUnlocked();
        case Condition::IfIsLocked:
            return !SkillParam()->forceUnlock && !IsUnlocked();
        case Condition::IfIsNotPassiveSkill:
            return !isPassive;
        case Condition::IfHasLearned:
            // Equipment doesn't count as learning. A skill at 0 with one level from equipment is
            // not learned, yet IfIsLevelZero is false for it too, because that one uses the
            // adjusted level.
            return Source()->level() > 0;
        case Condition::IfIsNotMaxLevel:
            return Source()->level() < MaxLevel();
        case Condition::IfCanApplyCritical:
            return CanApplyCritical(*skill);
        case Condition::IfIsAwkSkill:
            return Source()->IsAwkSkill();
        case Condition::IfHasUnlockCondition:
            return waits();
        case Condition::IfNotHasUnlockCondition:
            return !waits();
        case Condition::IfIsCurrentLevel:
            return levelOffset == 0;
        case Condition::IfIsLevelZero:
            return AdjustedSkillLevel() == 0;
        case Condition::IfCooldownGreaterThanZero:
            return hasCooldown;
        case Condition::IfCooldownEqualToZero:
            return !hasCooldown;
        case Condition::IfIsFriendshipOrRage:
            return isSpecial;
        case Condition::IfIsNotFriendshipOrRage:
            return !isSpecial;
        case Condition::IfIsNotPassiveAndCanApplyCritical:
            // This and the next case split only the skills that aren't passive; for a passive
            // skill both are false.
            return !isPassive && CanApplyCritical(*skill);
        case Condition::IfIsNotPassiveAndCanNotApplyCritical:
            return !isPassive && !CanApplyCritical(*skill);
    }
    return false;
}

// ---- lists ----

void UIActorSkillList::SetSourceListFromActorSchema(const Ptr<ActorSchema>& hero) {
    // Lists the skills the race provides, whether the hero has learned them or not. Without a hero
    // or his race data the list is cleared, so nothing of the hero before remains.
    const RaceData* race = hero ? hero->CachedRaceData() : nullptr;
    if (!race) return Clear();
    List<Value> skills = Empty;
    for (const auto& entry : race->actorSkillList) {
        const game::SkillData* data = RowOf::Skill(entry->skillType);
        // An entry whose skill row is missing is left out as well, since its id and tags couldn't
        // be read.
        const bool isFixed =
            !data || data->HasTag(int32_t(DefaultSlot) | int32_t(Equip) | int32_t(Friendship) | int32_t(Rage) | int32_t(SpecialSlot));
        if (isFixed) continue;
        // The hero's own skill carries his level. One he doesn't have is made up for display with
        // the level from the race's entry, so it still gets its place in the list.
        const Ptr<SkillSchema> own = hero->FindSkillById(data->skillId);
        skills.push_back(UnifiedSkillSchemaUtil::ToUnified(own ? own : SkillSchemaUtil::CreateSkillSchema(data->skillId, entry->level)));
    }
    // Sorted by sid, so the order on screen doesn't depend on the order in the race's table.
    std::ranges::sort(skills, {}, [](const Value& skill) { return skill->sid(); });
    SetSkills(hero, skills);
}
// The post-processor has to be in place before the list is renewed, because it gives each element
// the hero it belongs to. It reads the two flags from the list whenever it runs, so a later change
// to them shows after the next renewal.
void UIActorSkillList::SetSkills(const Ptr<ActorSchema>& hero, const List<Value>& skills) {
    postProcessor = [this, hero](UISkillListElem& element) {
        const auto param = std::make_shared<UISkillInfoParam>();
        param->actorSchema = hero;
        param->forceUnlock = forceUnlock;
        param->suppressNotifier = suppressNotifier;
        element.SetParamOnly(param);
    };
    SetSourceList(skills).Renew();
}

// Null if there is no list, nothing is chosen or the chosen element is null; of several chosen
// ones the first counts.
GameObject* ChosenDisc(const Ref<UIActorSkillList>& list) {
    const auto chosen = list ? list->SelectedElems() : List<UISkillListElem*>(Empty);
    return chosen.empty() || !chosen[0] ? nullptr : &chosen[0]->Object();
}

// Takes over the source of the panel that was touched, then attaches the tooltip to that panel's
// object.
void UISkillInfoTooltip::Show(UISkillInfo& info) {
    if (skillInfo) skillInfo->SetSourceOf(&info);
    SetTarget(info.Object());
}

void UISkillTooltipOpener::ShowSkillInfoTooltip(UISkillInfo& info) {
    // Hiding comes first: done after opening, it would take the new tooltip away with the others.
    HideAllTootips();
    if (auto* tooltip = Open<UISkillInfoTooltip>()) tooltip->Show(info);
}

}  // namespace game
