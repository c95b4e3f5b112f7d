/*
 * Answers what the layouts ask about skills that come from items: texts, colours and conditions.
 * One part describes a skill level packed into a single number, with a parameter that says how it
 * changed or whether it applies. The other describes an item's own skill, whose source is built by
 * Of before the view gets it. In both, OnRefresh checks the source and then hands the value and
 * condition methods to AnswerLayout, so those methods can rely on the source being there.
 */
#include "screens/parts/item/UIItemSkillInfo.h"

#include <charconv>
#include <limits>

#include "account/hero/SkillDescTool.h"
#include "account/hero/SkillSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/ColorUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/tables/ColorTable.h"
#include "engine/object/Members.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISprite.h"

namespace game {

using OpAsk = UIItemSkillOpInfo::LabelFormatterValueType;
using OpCondition = UIItemSkillOpInfo::LabelFormatterConditionType;
using SkillAsk = UIEquipSkillInfo::LabelFormatterValueType;
using SkillCondition = UIEquipSkillInfo::LabelFormatterConditionType;

MEMBERS(UIItemSkillOpInfo, sprUpArrow, sprDownArrow, labelFormatters, switchers)
MEMBERS(UIItemSkillOpListElem)
MEMBERS(UIItemSkillOpList)
MEMBERS(UIEquipSkillInfo, anchors, labelFormatters, switchers)

// ---- levels added to skills ----

const UIItemSkillOpInfoParam& UIItemSkillOpInfo::Given() const {
    // Stands in when there is no parameter or one of another type, so callers can read the fields
    // without a check. It is static because a reference to it is returned.
    static const UIItemSkillOpInfoParam nothing;
    const auto* param = dynamic_cast<const UIItemSkillOpInfoParam*>(Param().get());
    return param ? *param : nothing;
}
std::optional<int32_t> UIItemSkillOpInfo::Difference() const {
    const std::string_view text = Given().exStr.View();
    int32_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text must be a number that fits: "3" gives 3 and "-2" gives -2, while an empty
    // text, "2a" or "+2" gives none, as from_chars takes no leading plus. The check of the end
    // rejects a number with something behind it.
    return !text.empty() && error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

FormatValue UIItemSkillOpInfo::LabelFormatterValueProvider(OpAsk valueType) const {
    const UIItemSkillOpInfoParam& given = Given();
    // The source holds race, skill id and level in one number; each is unpacked through
    // ItemSchemaUtil.
    const int32_t race = ItemSchemaUtil::GetItemSkillOpRaceType(Source());
    const auto color = [](ColorType type) { return FormatValue(ColorTable::GetColorHexRGB(type)); };
    const FormatValue white = ColorUtil::ToHexStringRGB({1, 1, 1, 1});
    switch (valueType) {
        case OpAsk::None:
            return {};
        case OpAsk::SkillName:
            // The id counts within one hero's skills, so it is turned into a skill type with the
            // race before the name can be looked up.
            return SkillDescTool::BuildSkillName(SkillSchemaUtil::GetActorSkillTypeById(race, ItemSchemaUtil::GetItemSkillOpId(Source())),
                                                 race, false);
        case OpAsk::SkillLevel:
            // A removed skill shows a dash, although the packed number still has a level.
            return given.isRemoved ? FormatValue("-") : FormatValue(ItemSchemaUtil::GetItemSkillOpLevel(Source()));
        case OpAsk::ExStr:
            return given.exStr;
        case OpAsk::ColorSkillName:
            return color(given.isDisable ? ColorType::ItemNotAppliableBuffOp : ColorType::ItemBuffOpValue);
        case OpAsk::ColorSkillLevel:
            return given.isDisable ? color(ColorType::ItemNotAppliableBuffOp) : white;
        case OpAsk::ColorUpOrDown:
            return !Difference() ? white : color(*Difference() > 0 ? ColorType::ItemBuffOpUp : ColorType::ItemBuffOpDown);
        case OpAsk::ColorUp:
            return color(ColorType::ItemBuffOpUp);
        case OpAsk::ColorDown:
            return color(ColorType::ItemBuffOpDown);
    }
    return {};
}

bool UIItemSkillOpInfo::LabelFormatterConditionChecker(OpCondition type) const {
    switch (type) {
        case OpCondition::Always:
            return true;
        case OpCondition::IfIsExStrParseFailedOrIsDisable:
            // Holds for a text that is no plain number as well as for a disabled skill, whatever
            // its text: "5" on a disabled skill passes too.
            return !Difference() || Given().isDisable;
        case OpCondition::IfIsRemoved:
            return Given().isRemoved;
        case OpCondition::IfIsNotRemoved:
            return !Given().isRemoved;
        case OpCondition::IfIsDisable:
            return Given().isDisable;
        case OpCondition::IfIsEnable:
            return !Given().isDisable;
    }
    return false;
}

void UIItemSkillOpInfo::OnRefresh() {
    // 0 means no skill. The labels and arrows are left as they were.
    if (Source() == 0) return;
    const std::optional<int32_t> difference = Difference();
    const auto arrow = [](const Ref<UISprite>& sprite, bool shown, ColorType color) {
        if (!sprite) return;
        sprite->SetColor(ColorTable::GetColor(color));
        sprite->Object().SetActive(shown);
    };
    // Without a readable difference both arrows are hidden; with one, its sign picks exactly one
    // of them.
    arrow(sprUpArrow, difference && *difference >= 0, ColorType::ItemBuffOpUp);
    arrow(sprDownArrow, difference && *difference < 0, ColorType::ItemBuffOpDown);
    const auto holds = [this](OpCondition condition) { return LabelFormatterConditionChecker(condition); };
    AnswerLayout([this](OpAsk value) { return LabelFormatterValueProvider(value); }, holds);
}

// ---- a thing's own skill ----

const SkillData* UIEquipSkillInfoSource::CachedSkillData() const {
    // Looked up at first use and kept. A later change of skillType wouldn't be noticed once a row
    // is found, so the type has to be set before the first call. A failed search is tried again
    // next time.
    if (!data) data = RowOf::Skill(skillType);
    return data;
}

Ptr<UIEquipSkillInfoSource> UIEquipSkillInfoSource::Of(const Ptr<ItemSchema>& item, int32_t minPoten, int32_t maxPoten) {
    // Covers both a missing item and one whose type has no row.
    const ItemData* row = item ? item->CachedItemData() : nullptr;
    if (!row) return nullptr;
    const ItemBalanceData& rules = ItemRows();
    // The level in battle follows the item's average potential. The two bounds passed in are
    // merely stored, for showing the range.
    const float potential = ItemSchemaUtil::GetItemPotentialAvgRate(*item);
    const auto source = std::make_shared<UIEquipSkillInfoSource>();
    source->item = item;
    source->minPoten = minPoten;
    source->maxPoten = maxPoten;
    // The first bonus that has a skill decides: rune, then talisman, then a hero's own weapon. A
    // row whose bonus lacks its operation falls through to the next. The first two compute the
    // level from rarity and potential, the last takes it from the table.
    if (const auto* rune = rules.FindRuneBonusData(row->runeBonusType); rune && rune->runeOp) {
        source->skillType = rune->runeOp->skillType;
        source->skillLevel = ItemSchemaUtil::CalcRuneSkillLevel(item->rarity, potential);
    } else if (const auto* charm = rules.FindTalismanBonusData(row->talismanBonusType); charm && charm->talismanOp) {
        source->skillType = charm->talismanOp->skillType;
        source->skillLevel = ItemSchemaUtil::CalcTalismanSkillLevel(item->rarity, potential);
    } else if (const auto* own = rules.FindExclusiveBonusData(row->exclusiveBonusType); own && own->exclusiveOp) {
        source->skillType = own->exclusiveOp->skillType;
        source->skillLevel = own->exclusiveOp->level;
    }
    // A source is handed out only with a skill whose row exists, so views made from it find the
    // data already loaded.
    return source->skillType != 0 && source->CachedSkillData() ? source : nullptr;
}

FormatValue UIEquipSkillInfo::LabelFormatterValueProvider(SkillAsk valueType) const {
    // Read without a check, since OnRefresh stops at an empty source. Other callers must have set
    // one first.
    const UIEquipSkillInfoSource& about = *Source();
    const auto levelAt = [&about](int32_t potential) {
        // The bounds are in thousandths while the level formulas take a fraction: 250 becomes
        // 0.25. Without an item there is nothing to reckon from, and the level is 0.
        const float rate = float(potential) / 1000.0f;
        return !about.item                                  ? 0
               : ItemTypeUtil::IsRune(about.item->type)     ? ItemSchemaUtil::CalcRuneSkillLevel(about.item->rarity, rate)
               : ItemTypeUtil::IsTalisman(about.item->type) ? ItemSchemaUtil::CalcTalismanSkillLevel(about.item->rarity, rate)
                                                            : about.skillLevel;  // a hero's own weapon has but one
    };
    switch (valueType) {
        case SkillAsk::None:
            return {};
        case SkillAsk::Ability:
            return SkillDescTool::BuildSkillAbilDesc(nullptr, about.skillType, about.skillLevel);
        case SkillAsk::AutoUseCond:
            return SkillDescTool::BuildSkillAutoUseCondition(about.skillType, about.skillLevel);
        case SkillAsk::CoolTime:
            return about.CachedSkillData() ? about.CachedSkillData()->cooldown : 0.0f;
        case SkillAsk::Name:
            return SkillDescTool::BuildSkillName(about.skillType, false);
        case SkillAsk::PotentialAbility:
            // Describes the skill at both ends of the potential range. For a hero's own weapon
            // both ends have the same level.
            return SkillDescTool::BuildSkillMinMaxAbilDesc(nullptr, about.skillType, levelAt(about.minPoten), levelAt(about.maxPoten));
    }
    return {};
}

bool UIEquipSkillInfo::LabelFormatterConditionChecker(SkillCondition type) const {
    // The largest float marks a skill without a usable cooldown, so it mustn't be shown as
    // seconds. A cooldown of 12.5 meets the first condition below, the mark meets the second, and
    // 0 meets neither.
    constexpr float Never = std::numeric_limits<float>::max();
    const float cooldown = Source()->CachedSkillData() ? Source()->CachedSkillData()->cooldown : 0;
    switch (type) {
        case SkillCondition::Always:
            return true;
        case SkillCondition::IfCooldownGreaterThanZero:
            return cooldown > 0 && cooldown != Never;
        case SkillCondition::IfCooldownMaxValue:
            return cooldown == Never;
        case SkillCondition::IfIsTalisman:
            return Source()->item && ItemTypeUtil::IsTalisman(Source()->item->type);
    }
    return false;
}

void UIEquipSkillInfo::OnRefresh() {
    // Must come before AnswerLayout, as both methods it calls read through the source.
    if (!Source()) return;
    const auto holds = [this](SkillCondition condition) { return LabelFormatterConditionChecker(condition); };
    AnswerLayout([this](SkillAsk value) { return LabelFormatterValueProvider(value); }, holds);
    // The anchors are updated after the texts are written, because widgets tied to a label depend
    // on its new size. The scroll view is reset last, when the sizes of its content are settled.
    for (const auto& widget : anchors)
        if (widget) widget->UpdateAnchors();
    if (auto* words = Object().GetInChildren<UIScrollView>(true)) words->ResetPosition();
}

}  // namespace game
