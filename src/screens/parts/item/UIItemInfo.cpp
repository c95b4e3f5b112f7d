/*
 * Fills an item's tile, card or tooltip from one ItemSchema, touching optional widgets only where
 * the layout has them. MakeCache works out the options of equipment, and OnRefresh then passes
 * them to the Show methods for name, options, skills, power and gauges, so the cache has to be
 * built before a refresh. Texts, badges, glows and the portrait go through RefreshHeavyWidget,
 * either at once or after RefreshWhenSeen has waited for the entry to become visible.
 * isHeavyPending ties these together: OnRefresh sets it, OnEnable restarts the wait while it
 * holds, and RefreshHeavyWidget clears it.
 */
#include "screens/parts/item/UIItemInfo.h"

#include <algorithm>

#include "account/economy/RewardPictures.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorPower.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/IconTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/item/UIItemCompareInfo.h"
#include "screens/parts/item/UIItemSkillInfo.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "showcase/UIEffectUtil.h"
#include "ui/OptionalParts.h"
#include "ui/UIAsyncTexture.h"
#include "ui/resource/OwnLook.h"

namespace game {

// Lists the widget references and layout settings. State that lives only while running, such as
// cachedBuffOps, isHeavyPending, waiting and portraitLoader, is not among them.
MEMBERS(UIItemInfo, bound, gridGrade, sprBgFrame, sprRarityFrame, sprRarity, sprGotchaRarityBg, sprPotentialGrade, addPrefixInName,
        addLevelInName, addSuffixInName, labelName, sprIcon, levelOffset, infoMainBuffOp, listBasicBuffOp, listActorBonusBuffOp,
        listSetBuffOp, listAwkBuffOp, listElStoneBuffOp, hideMainOpInListBasicOps, infoEquipSkill, listSkillOp, battlePowerInfo,
        texPortrait, barExpRate, barActorCardQuantity, labelActorCardQuantity, objUnlockBtn, objEvolutionBtn, objUnlocked, objLocked,
        actorName, barAwkMileageRate, barOpChangeRemainedDurRate, barPotenEnchantRemainedDurRate, equipNotifier, upgradableEquipNotifier,
        gotchaTicketNotifier, eventGotchaNotifier, glowEffect, setEffect, heroEffect, rarityRoot, gridActorGrade, grids, labelFormatters,
        switchers)
MAY_LACK(UIItemInfo)

namespace {

using Category = ItemBuffOpCategoryType;

void SetPart(const Ref<UIProgressBar>& bar, float part, float whole) {
    // A whole of 0 gives an empty bar instead of a division by zero. The share is not clamped
    // here: 15 of 10 is passed on as 1.5.
    if (bar) bar->Set(whole > 0 ? part / whole : 0);
}
void SetSprite(const Ref<UISprite>& sprite, const String& name) {
    if (sprite) sprite->SetSprite(name);
}
/// -1 stands for one that was never used.
int32_t Left(int32_t durability, int32_t most) { return durability == -1 ? most : durability; }

// An option without an orgOp does not count as a main one.
bool IsMain(const ItemBuffOpResultData& option) { return option.orgOp && option.orgOp->groupId == int32_t(ItemBuffOpGroupID::Primary); }

}  // namespace

// Callers must set RequiredQuantity after this, since an earlier value is lost. With 0 the card
// gauge stays empty.
UISource<ItemSchema>& UIItemInfo::SetSourceOnly(const Value& source, const Ptr<UIParam>& param) {
    RequiredQuantity = 0;
    return UIInfo::SetSourceOnly(source, param);
}

void UIItemInfo::MakeCache() {
    // Cleared first, so that an entry reused for a potion after a sword does not keep the sword's
    // options.
    cachedBuffOps = nullptr;
    if (!IsEmpty() && ItemTypeUtil::IsEquipment(Source()->type)) cachedBuffOps = ItemSchemaUtil::BuildBuffOps(*Source());
    cachedHasActorBonusBuffOp = std::ranges::any_of(cachedBuffOps, &ItemBuffOpResultData::HasHeroBonus);
}

// Keeps the order of the options. One that has another category is simply left out.
UIItemInfo::Options UIItemInfo::OfCategory(const Options& options, Category category) {
    Options found = Empty;
    for (const auto& option : options)
        if (option.categoryType == category) found.push_back(option);
    return found;
}

// Equipment shows the rarity it has itself, other things the maxRarity of their data row. Without
// a row the item's own rarity is used. Reads Source() unchecked, so there must be one.
int32_t UIItemInfo::DisplayRarity() const {
    const game::ItemData* data = ItemData();
    return ItemTypeUtil::IsEquipment(Source()->type) || !data ? Source()->rarity : data->maxRarity;
}

void UIItemInfo::OnRefresh() {
    // No source and a source of type 0 are treated alike: the switchers are still answered, so
    // that a layout can show its empty state, and the frame falls back to rarity 1. Everything
    // below reads Source() without a check and relies on this return.
    if (IsEmpty()) {
        ProcessSwitchers(switchers, [this](LabelFormatterConditionType condition) { return LabelFormatterConditionChecker(condition); });
        SetSprite(sprRarityFrame, ItemDescTool::GetRarityFrameSpriteName(1));
        return;
    }
    const ItemSchema& item = *Source();
    ShowGradeStars();
    SetSprite(sprBgFrame, ItemDescTool::GetEquipBgSpriteName(item.grade));
    if (sprRarity) sprRarity->SetSprite(ItemDescTool::GetRarityIconSpriteName("", DisplayRarity()));
    SetSprite(sprGotchaRarityBg, ItemDescTool::GetGotchaRarityBgSpriteName(item.rarity));
    if (sprPotentialGrade)
        sprPotentialGrade->SetSprite(ItemDescTool::GetPotentialGradeSpriteName(
            ItemRows().CalcItemBuffOpPotentialRank(ItemSchemaUtil::GetItemPotentialAvgRate(item))));
    if (labelName) {
        // The name depends on the cached options as well, and its level includes levelOffset, so
        // it can differ from the stored level.
        labelName->SetText(ItemDescTool::GetItemName(item.type, item.setBonus, item.grade, AdjustedItemLevel(), item.rarity, &cachedBuffOps,
                                                     {addPrefixInName, addLevelInName, addSuffixInName, false}));
        labelName->Object().SetActive(true);
    }
    ShowPicture();
    ShowOptions();
    ShowSkill();
    ShowPower();
    ShowOwnerOfCard();
    ShowGauges();
    SetTagActivator("New", [this] {  // other companies' things are theirs to look at
        return Source() && Source()->IsNew() && Team().FindItemById(Source()->_id);
    });
    if (!grids.empty() && grids[0]) grids[0]->Reposition();
    SetSprite(sprRarityFrame, ItemDescTool::GetRarityFrameSpriteName(DisplayRarity()));

    // Only an active entry with a bound widget waits. Without one, or while the object is
    // inactive, the rest is filled immediately.
    isHeavyPending = bound && Object().IsActive();
    if (!isHeavyPending) return RefreshHeavyWidget(false);
    // A wait left from an earlier refresh is stopped first, so that two routines do not fill the
    // same entry.
    waiting.Stop();
    waiting = GetWorld().Start(*this, RefreshWhenSeen());
}

void UIItemInfo::ShowGradeStars() {
    if (!gridGrade) return;
    const bool isWorn = ItemTypeUtil::IsEquipment(Source()->type);
    gridGrade->Object().SetActive(isWorn);
    if (!isWorn) return;
    const float width = gridGrade->cellWidth;
    for (size_t i = 0; i < gridGrade->Object().Children().size(); ++i) {
        GameObject& star = *gridGrade->Object().Children()[i];
        star.SetActive(int32_t(i) < Source()->grade);
        // Centres the lit stars around 0. With a width of 20 and grade 3 the first three stand at
        // -20, 0 and 20; the ones after them are placed further right but stay inactive.
        star.SetLocalPosition({float(i) * width - width * float(Source()->grade - 1) * 0.5f, 0, 0});
    }
}

void UIItemInfo::ShowPicture() {
    if (!sprIcon) return;
    const ItemSchema& item = *Source();
    // Some draws have a picture of their own, which their tickets share.
    const GotchaIconTable& draws = GotchaIconTable::Instance();
    // The default name serves as the mark for "no picture of its own": things that are not tickets
    // get it here, and the next step then takes the ordinary reward picture.
    const String& ofDraw = ItemTypeUtil::IsGotchaTicket(item.type)
                               ? draws.GetSpriteName(ItemTypeUtil::GotchaTicketTypeToGotchaId(item.type))
                               : draws.defaultSpriteName;
    sprIcon->SetSprite(ofDraw == draws.defaultSpriteName ? RewardPictures::OfItem(item.type, item.rarity) : ofDraw);
    sprIcon->Object().SetActive(true);
}

// ---- what it does for its wearer ----

Ptr<UIItemBuffOpInfoParam> UIItemInfo::AboutOptions() const {
    const auto about = std::make_shared<UIItemBuffOpInfoParam>();
    about->itemSchema = Source();
    // A missing parameter, or one of another type, leaves the hero, preset and potential fields at
    // their defaults, and the options are described for the item alone.
    if (const UIItemInfoParam* param = ItemParam()) {
        about->reqActorSchema = param->targetActorSchema;
        about->targetPresetIdx = param->targetActorPresetIdx;
        about->minPoten = param->minEquipmentPoten;
        about->maxPoten = param->maxEquipmentPoten;
    }
    return about;
}

void UIItemInfo::Renew(const Ref<UIItemBuffOpList>& list, Options options) {
    if (!list) return;
    List<Ptr<ItemBuffOpResultData>> lines = Empty;
    for (auto& option : options) lines.push_back(std::make_shared<ItemBuffOpResultData>(std::move(option)));
    // One description is built now and shared by all lines. It is in place before Renew, so that
    // the lines can receive it; a changed parameter shows only after the next refresh.
    list->postProcessor = [about = AboutOptions()](UIItemBuffOpListElem& line) { line.SetParamOnly(about); };
    list->SetSourceList(lines).Renew();
}

void UIItemInfo::ShowOptions() {
    const ItemSchema& item = *Source();
    const auto withoutMain = [this](Options options) {
        // Applies to the basic list only, for layouts where infoMainBuffOp already shows the main
        // option.
        if (hideMainOpInListBasicOps) std::erase_if(options, IsMain);
        return options;
    };
    if (infoMainBuffOp) {
        // Takes the first default option of the primary group. If there is none, the widget is
        // hidden and not given a source.
        const auto main = std::ranges::find_if(
            cachedBuffOps, [](const auto& option) { return option.categoryType == Category::Default && IsMain(option); });
        infoMainBuffOp->Object().SetActive(main != cachedBuffOps.end());
        if (main != cachedBuffOps.end()) infoMainBuffOp->SetSource(std::make_shared<ItemBuffOpResultData>(*main), AboutOptions());
    }
    Renew(listBasicBuffOp, withoutMain(GetDefaultBuffOps(cachedBuffOps)));
    Renew(listActorBonusBuffOp, GetHeroBonusBuffOps(cachedBuffOps));
    Renew(listElStoneBuffOp, GetElStoneBuffOps(cachedBuffOps));  // its first one is no main option
    // Built from the item type alone, not from the cache, and only when a layout has the list.
    if (listAwkBuffOp) Renew(listAwkBuffOp, ItemSchemaUtil::BuildAwkBuffOps(item.type));
    if (!listSetBuffOp) return;
    const UIItemInfoParam* param = ItemParam();
    // Without a hero to judge by, or without a data row to find a slot from, the set options come
    // from the cache as they are.
    if (!param || !param->targetActorSchema || !ItemData()) return Renew(listSetBuffOp, GetSetBonusBuffOps(cachedBuffOps));
    // A slot of 0 is taken as not worn in this preset. The first slot for the item's kind then
    // stands in, so that the set bonus is worked out as if the item were put on there.
    int32_t slot = ItemSchemaUtil::GetEquippedSlotType(item, param->targetActorPresetIdx, false);
    if (slot == 0) slot = int32_t(Global::GetFirstEquipSlotType(ItemKindType(ItemData()->kindType)));
    const List<int32_t> rarities =
        ItemSchemaUtil::GetSortedSetRaritiesForCompare(*param->targetActorSchema, item, param->targetActorPresetIdx, slot);
    // Built anew and not read from the cache, because these options depend on the rarities of the
    // set pieces this hero has.
    Renew(listSetBuffOp, GetSetBonusBuffOps(ItemSchemaUtil::BuildBuffOps(item, rarities)));
}

void UIItemInfo::ShowSkill() {
    if (listSkillOp) listSkillOp->SetSourceList(Source()->sks).Renew();
    if (!infoEquipSkill) return;
    const UIItemInfoParam* param = ItemParam();
    // Only the minimum is tested: from 0 on, both limits of the parameter are used, so a caller
    // has to set them together. At -1 the general limits of the item tables apply.
    const Tuple2 range = param && param->minEquipmentPoten >= 0 ? Tuple2{param->minEquipmentPoten, param->maxEquipmentPoten}
                                                                : Tuple2{ItemRows().itemPotentialMin, ItemRows().itemPotentialMax};
    const Ptr<UIEquipSkillInfoSource> skill = UIEquipSkillInfoSource::Of(Source(), range.x, range.y);
    infoEquipSkill->Object().SetActive(skill != nullptr);
    if (skill) infoEquipSkill->SetSource(skill);
}
void UIItemInfo::ShowPower() {
    const UIItemInfoParam* param = ItemParam();
    // The power is simulated for one certain hero, so nothing is set without one, or while
    // ActorPower::current is absent.
    if (!battlePowerInfo || !param || !param->targetActorSchema || !ActorPower::current) return;
    battlePowerInfo->SetSource(ActorPower::current->SimulateItemBattlePower(*Source(), *param->targetActorSchema,
                                                                            param->targetActorPresetIdx, param->equipPresetApplyFlag));
}

// ---- cards of heroes ----

void UIItemInfo::ShowOwnerOfCard() {
    const ItemSchema& item = *Source();
    const TeamSchema& team = Team();
    const int32_t race = ItemTypeUtil::ActorCardTypeToRaceType(item.type);
    // A race of 0 means the item is no hero card, so there is no quantity to show. With 3 owned
    // and 10 required the bar gets 0.3 and the label "3/10"; a card that is not owned counts as 0.
    if (race != 0) {
        const Ptr<ItemSchema> owned = team.FindItemByItemType(item.type);
        const int32_t count = owned ? owned->count : 0;
        SetPart(barActorCardQuantity, float(count), float(RequiredQuantity));
        Write(labelActorCardQuantity, Format("{0}/{1}", count, RequiredQuantity));
    }
    // Spares the search for the hero when the layout has no widget that depends on him.
    if (!objUnlockBtn && !objEvolutionBtn && !objLocked && !objUnlocked && !actorName && !gridActorGrade) return;
    const Ptr<ActorSchema> hero = team.FindActorByRaceType(race);
    const bool isOwned = hero != nullptr;
    if (gridActorGrade) {
        const auto& stars = gridActorGrade->Object().Children();
        // Without a hero all stars go dark. For grade 2 the ones at index 0 and 1 are lit.
        for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(hero && int32_t(i) < hero->grade);
        gridActorGrade->RepositionLater();
    }
    Show(objUnlockBtn, !isOwned);
    Show(objLocked, !isOwned);
    Show(objEvolutionBtn, isOwned);
    Show(objUnlocked, isOwned);
    Write(actorName, ActorDescTool::GetActorName(race));
}

void UIItemInfo::ShowGauges() {
    const ItemSchema& item = *Source();
    // At the highest enchant level the bar is given 1 of 1 and so is full, without asking for the
    // experience of a next level. Below it, the amount required follows the adjusted level, which
    // includes levelOffset.
    if (barExpRate)
        SetPart(barExpRate, LabelFormatterConditionChecker(LabelFormatterConditionType::IfIsMaxEnchant) ? 1 : float(item.exp),
                LabelFormatterConditionChecker(LabelFormatterConditionType::IfIsMaxEnchant)
                    ? 1
                    : float(ItemRows().CalcRequiredEnchantExpAmount(item.type, item.grade, item.rarity, AdjustedItemLevel())));
    if (barAwkMileageRate) SetPart(barAwkMileageRate, float(item.awkMileage), float(ItemRows().itemAwakeningData->maxAwkMileage));
    if (barOpChangeRemainedDurRate) {
        const int32_t most = ItemRows().itemOpChangeData->maxDurability;
        // An item without an opChange record counts as never used. With a maximum of 50, a missing
        // record or -1 fills the bar, and a durability of 10 gives 0.2.
        SetPart(barOpChangeRemainedDurRate, float(Left(item.opChange ? item.opChange->dur : -1, most)), float(most));
    }
    if (barPotenEnchantRemainedDurRate) {
        const int32_t most = ItemRows().itemPotentialEnchantData->maxDurability;
        // Same rule as for the option change above, with the limit from the potential enchant
        // data.
        SetPart(barPotenEnchantRemainedDurRate, float(Left(item.potenEnc ? item.potenEnc->dur : -1, most)), float(most));
    }
}

// ---- what can wait until somebody looks ----

/// A list that was hidden in between ends this routine; the entry then begins again.
void UIItemInfo::OnEnable() {
    if (isHeavyPending) waiting = GetWorld().Start(*this, RefreshWhenSeen());
}
Routine UIItemInfo::RefreshWhenSeen() {
    // Waits for the end of at least one frame before the first look, even when the entry is
    // already visible. A bound widget without a panel counts as unseen; if the bound widget itself
    // is gone, the wait ends and the entry is filled.
    do co_await FrameEnd();
    while (bound && (!bound->Panel() || !bound->Panel()->IsVisible(*bound)));
    RefreshHeavyWidget(true);
}

void UIItemInfo::RefreshHeavyWidget(bool delayed) {
    // Cleared before the work, so that a later OnEnable does not start another wait for what is
    // already filled.
    isHeavyPending = false;
    const auto holds = [this](LabelFormatterConditionType condition) { return LabelFormatterConditionChecker(condition); };
    // Answers both the texts and the conditions of the layout. The branch for an empty source in
    // OnRefresh answers conditions only, as there is no item to take values from.
    AnswerLayout([this](LabelFormatterValueType value) { return LabelFormatterValueProvider(value); }, holds);

    ShowBadges();
    ShowGlows();
    LoadPortrait(delayed);
}

void UIItemInfo::ShowBadges() {
    const int32_t type = Source()->type;
    if (gotchaTicketNotifier) {
        const auto context = std::make_shared<StackableItemContext>();
        context->itemType = type;
        gotchaTicketNotifier->types = {NotifierType::StackableItemNew};
        gotchaTicketNotifier->SetContext(context);
    }
    if (eventGotchaNotifier) {
        const bool pays = ItemTypeUtil::IsEventGotchaMat(type);
        // The badge is hidden for anything that is no event draw material, and in that case gets
        // no new context either.
        eventGotchaNotifier->Object().SetActive(pays);
        const auto context = std::make_shared<EventGotchaContext>();
        context->costItemTypes = {type};
        eventGotchaNotifier->types = {NotifierType::EventGotcha};
        if (pays) eventGotchaNotifier->SetContext(context);
    }
    const bool isRune = ItemTypeUtil::IsRune(type);
    // Each badge gets a context of its own around the same item. Runes use notifier types apart
    // from those of other equipment, which is why the type is chosen at the call.
    const auto watch = [this](UIItemContextNotifier* badge, NotifierType type) {
        if (!badge) return;
        badge->types = {type};
        const auto context = std::make_shared<ItemContext>();
        context->item = Source();
        badge->SetContext(context);
    };
    watch(equipNotifier.Get(), isRune ? NotifierType::RuneNew : NotifierType::EquipNew);
    watch(upgradableEquipNotifier.Get(), isRune ? NotifierType::RuneUpgradable : NotifierType::EquipUpgradable);
}

// Needs both a set, so a setBonus above 0, and a hero in the parameter. Only the preset named
// there is looked at.
bool UIItemInfo::IsOfWornSet() const {
    const UIItemInfoParam* param = ItemParam();
    return Source()->setBonus > 0 && param && param->targetActorSchema &&
           param->targetActorSchema->GetPresetEquipsItemSetTypes(param->targetActorPresetIdx).Contains(Source()->setBonus);
}
void UIItemInfo::ShowGlows() {
    // The test is passed as a function and runs only if the sprite exists, so a layout without
    // glows pays nothing for the lookups.
    const auto light = [](const Ref<UISprite>& glow, const auto& isLit) {
        if (glow) glow->Object().SetActive(isLit());
    };
    light(glowEffect, [this] { return ItemData() && ItemData()->exclusiveBonusType != 0; });
    light(setEffect, [this] { return IsOfWornSet(); });
    light(heroEffect, [this] {
        const UIItemInfoParam* param = ItemParam();
        const int32_t type = Source()->type;
        // Runes are ruled out here although they pass as equipment, so they do not light this
        // sprite even when the race would match.
        return param && param->targetActorSchema && ItemTypeUtil::IsEquipment(type) && !ItemTypeUtil::IsRune(type) &&
               Source()->MatchHeroBonusRequirement(param->targetActorSchema->race);
    });
    if (rarityRoot) UIEffectUtil::AttachRarityEffect(DisplayRarity(), *rarityRoot);
}

/// Of the hero to whom a card, a weapon of his own, or the thing's wearer belongs.
void UIItemInfo::LoadPortrait(bool delayed) {
    if (!texPortrait) return;
    const game::ItemData* data = ItemData();
    // A hero card names its race through its type, an exclusive weapon through its data row.
    // Anything else yields 0, and then neither the texture nor its frame is touched.
    const int32_t race = ItemTypeUtil::IsActorCard(Source()->type)           ? ItemTypeUtil::ActorCardTypeToRaceType(Source()->type)
                         : data && ItemTypeUtil::IsExcWeapon(Source()->type) ? data->exclusiveRaceType
                                                                             : 0;
    if (race == 0) return;
    // Fetched or added on first need and then kept, so entries that never show a portrait do not
    // carry the component.
    if (!portraitLoader) portraitLoader = &Object().GetOrAdd<UIAsyncTexture>();
    portraitLoader->LoadPortrait(delayed ? refreshOrder : -1, {texPortrait}, race, OwnLook::CostumeOf(race));
    if (GameObject* frame = texPortrait->Object().Parent()) frame->SetActive(true);
}

}  // namespace game
