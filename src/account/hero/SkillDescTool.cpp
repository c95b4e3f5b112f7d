/*
 * Turns the localized texts of skills into finished descriptions, by replacing each key in them
 * with a coloured value for one skill at one level. A Build function picks the text,
 * ParseSkillDesc hands it to TextTemplate::Expand, and SkillValues answers key by key: the family
 * of the key selects a data row, and the last part, a Field, selects the value and how it is
 * written. Keys that nobody knows give TextTemplate::Unknown, while missing rows or a missing
 * owner throw Error. Texts that compare two levels expand every key twice and merge the numbers.
 * The remaining functions give names, dialogue and unlock conditions straight from localization
 * keys.
 */
#include "account/hero/SkillDescTool.h"

#include <cfloat>
#include <cmath>

#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/ColorTable.h"
#include "engine/text/TextLayout.h"
#include "text/TextTemplate.h"
#include "text/Words.h"

namespace game {
namespace {

using Key = TextTemplate::Key;
using Error = TextTemplate::Error;

// The index comes out of a text, so it may be anything: a negative one, one past the end and an
// empty row all throw Error instead of being read.
template <class Row>
const Row& At(const List<Ptr<Row>>& rows, int32_t index) {
    if (index < 0 || size_t(index) >= rows.size() || !rows[size_t(index)]) throw Error("there is no such row");
    return *rows[size_t(index)];
}

/// "weight:%": the last part of a name, and what follows the number.
struct Field {
    std::string name;
    // A view into the text given to the constructor, so a Field must not outlive that text.
    std::string_view suffix;

    // "Weight:%" becomes the name "weight" and the suffix "%". Only the name is put into lower
    // case, so the words given to Is and IsAmount must be in lower case, while the suffix is shown
    // as written. A colon at the very end splits nothing off and stays in the name.
    explicit Field(std::string_view text) {
        const size_t colon = text.find(':');
        const bool hasSuffix = colon != text.npos && colon + 1 < text.size();
        name = hasSuffix ? text.substr(0, colon) : text;
        for (char& sign : name)
            if (sign >= 'A' && sign <= 'Z') sign = char(sign + 32);
        if (hasSuffix) suffix = text.substr(colon + 1);
    }
    bool Is(std::string_view word) const { return name == word; }
    // Accepts both "amount" and "rawamount" for the word "amount". Amount looks at the same "raw"
    // again to leave out the sign, so use the two together.
    bool IsAmount(std::string_view word) const { return Is(word) || (name.starts_with("raw") && name.compare(3, name.npos, word) == 0); }

    // The suffix goes inside the colour, so "%" is tinted like its number.
    String Text(const String& words, ColorType color) const { return ColorTable::MakeColorString(words + std::string(suffix), color); }
    String Real(float value, ColorType color = ColorType::SkillAmount) const { return Text(FormatValue(value).Text("0.0#"), color); }
    String Count(int32_t value) const { return Text(FormatValue(value).Text(), ColorType::SkillAmount); }
    /// With its sign, or for "raw..." without.
    String Amount(float value) const { return Amount(value, !name.starts_with("raw")); }
    // 5 gives "+5.0" and -5 gives "-5.0"; unsigned, both give "5.0". Zero gets no plus.
    String Amount(float value, bool isSigned) const {
        const String digits = FormatValue(isSigned ? value : std::abs(value)).Text("0.0#");
        return Text((isSigned && value > 0 ? "+" : "") + digits, ColorType::SkillAmount);
    }
};

/// One skill at one level, as its texts ask for it.
class SkillValues {
public:
    // A skill type without a row leaves `skill` null, and Of then answers Unknown before anything
    // else touches it. The owner may be null as well; keys that can't do without one go through
    // Owner(), which throws.
    SkillValues(const SkillOwner* o, int32_t skillType, int32_t l) : owner(o), skill(RowOf::Skill(skillType)), level(l) {}

    // The first part of the key decides where to look, and `rest` is passed on to whoever knows
    // that kind of row. The private functions below count on the check for a null skill made here.
    String Of(std::string_view text) const {
        if (!skill) return TextTemplate::Unknown;
        const Key key(text);
        if (key.family == "op") return OfOperation(At(skill->opGroups, key.index), key.rest);
        if (key.family == "autouse") return OfConstraint(At(skill->autoUseConstraints, key.index), Field(key.rest));
        if (key.family == "rprecharge") {
            const Field field(key.rest);
            // Answered before the constraint is looked at, because a skill without a constraint
            // still has an amount.
            if (field.IsAmount("amount")) return field.Amount(skill->rpRechargeAmount);
            if (!skill->rpRechargeConstraint) throw Error("no constraint");
            return OfConstraint(*skill->rpRechargeConstraint, field);
        }
        if (key.family == "createaoe" || key.family == "fireproj" || key.family == "absorb") return OfAction(key);
        // A text may quote another skill. Its values are computed at the level this owner has in
        // it, not at the level of the skill being described, and the rest of the key is then
        // resolved as if it stood in that skill's own text.
        if (key.family == "skill") return SkillValues(&Owner(), key.index, LevelOf(key.index)).Of(key.rest);
        return TextTemplate::Unknown;
    }

private:
    // The base is the value at level 1: base 100 with an increase of 10 gives 100 at level 1 and
    // 140 at level 5. There is no lower limit, so level 0 would give 90; callers for which that
    // matters check the level themselves.
    float Grown(float base, float increase) const { return base + float(level - 1) * increase; }
    // Without an owner this is -1, which is also what BuildSkillName then receives as the race.
    int32_t Race() const { return owner ? owner->raceType : -1; }
    const SkillOwner& Owner() const {
        if (!owner) throw Error("nobody has this skill");
        return *owner;
    }

    // What the owner has learnt comes first, then the level listed for his race, then 1. The upper
    // 32 bits of an entry hold the skill type and the lower 32 the level, as SkillOwner packs
    // them: type 7 at level 3 is 7 * 2^32 + 3. If a type is listed twice, the first entry counts.
    int32_t LevelOf(int32_t skillType) const {
        for (const int64_t packed : Owner().skills)
            if (int32_t(packed >> 32) == skillType) return int32_t(packed);
        if (const RaceData* race = RowOf::Race(Race()))
            for (const Ptr<RaceData_SkillData>& own : race->actorSkillList)
                if (own && own->skillType == skillType) return own->level;
        return 1;
    }

    // The second step of an "op" key: the group is already chosen, and now the kind and its number
    // choose one operation within it. A kind without a number is Unknown, since there would be
    // nothing to index with. The overloads of Of are told apart by the type of the operation.
    String OfOperation(const SkillOpDataGroup& group, std::string_view text) const {
        const Key kind(text);
        if (!kind.isNumber) return TextTemplate::Unknown;
        const Field field(kind.rest);
        if (kind.family == "dmg") return Of(At(group.damageOp, kind.index), field);
        if (kind.family == "buff") return Of(At(group.addBuffOp, kind.index), field);
        if (kind.family == "drain") return Of(At(group.drainOp, kind.index), field);
        if (kind.family == "cond") return Of(At(group.addConditionOp, kind.index), field);
        if (kind.family == "heal") return Of(At(group.healOp, kind.index), field);
        if (kind.family == "stack") return Of(At(group.addStackOp, kind.index), field);
        if (kind.family == "removecond") {
            const auto& op = At(group.removeConditionOp, kind.index);
            return field.Is("type") ? ConditionName(op.type, field) : String(TextTemplate::Unknown);
        }
        if (kind.family == "summon") return Of(At(group.summonOp, kind.index), field);
        if (kind.family == "reducecooldown") return Of(At(group.reduceCooldownOp, kind.index), field);
        if (kind.family == "global") return Of(At(group.addGlobalBuffOp, kind.index), field);
        return TextTemplate::Unknown;
    }

    static String ConditionName(int32_t type, const Field& field) {
        return field.Text(SkillDescTool::BuildConditionName(ActorConditionType(type)), ColorType::SkillCondition);
    }
    static String AbilityName(int32_t type, const Field& field) {
        return field.Text(SkillDescTool::BuildAbilityName(ActorAbilityType(type)), ColorType::SkillDmgOrBuffType);
    }
    // A null key stands for a value that is none of the known ones; Unknown is then shown in the
    // usual colour and with the suffix.
    static String Choice(const char* key, const Field& field) {
        return field.Text(key ? Localizer::LT(key) : String(TextTemplate::Unknown), ColorType::SkillDmgOrBuffType);
    }

    String Of(const SkillDamageOpData& op, const Field& field) const {
        const float weight = Grown(op.damageWeight, op.damageInc);
        // The damage type is tested bit by bit, so one with both bits set is called by the word
        // for physical.
        if (field.Is("type"))
            return Choice(op.damageType & int32_t(DamageType::Physical) ? "code.skilldesctool.15"
                          : op.damageType & int32_t(DamageType::Magic)  ? "code.skilldesctool.16"
                                                                        : nullptr,
                          field);
        if (field.Is("weight") || field.Is("minusableshielddmg")) return field.Real(weight);
        // addDamageWeight is a fraction here and the weight a percentage: a weight of 150 with 0.5
        // added gives 150 + 50 = 200. The lower bound above is the weight alone.
        if (field.Is("maxusableshielddmg")) return field.Real(weight + 100 * op.addDamageWeight);  // of the attack, both
        if (field.Is("adddmgweight")) return field.Real(op.addDamageWeight);
        // What addDamageCondition means depends on the type beside it: a kind of stack, shown by
        // its name, or else a plain number.
        if (field.Is("adddmgcond"))
            return AddDamageConditionType(op.addDamageConditionType) == AddDamageConditionType::Stack
                       ? field.Text(SkillDescTool::BuildStackName(ActorStackType(op.addDamageCondition)), ColorType::SkillCondition)
                       : field.Count(op.addDamageCondition);
        return TextTemplate::Unknown;
    }

    String Of(const SkillAddBuffOpData& op, const Field& field) const {
        if (field.Is("keeptime")) {
            // Levels below 1 count as level 1 here. With 5000 and an increase of 500, level 3
            // gives 6000, shown as 6.0 when the type is OnTime.
            const int32_t time = op.keepTime + op.keepTimeInc * std::max(level - 1, 0);
            switch (SkillKeepType(op.keepType)) {
                // Only this type is stored in thousandths and divided; a negative time means
                // without end and is put into words. For OnAttack and OnDamaged the number is
                // shown as it is stored.
                case SkillKeepType::OnTime:
                    return time < 0 ? field.Text(Localizer::LT("SkillAbilSubStr_Infinity"), ColorType::SkillKeepTime)
                                    : field.Real(float(time) / 1000, ColorType::SkillKeepTime);
                case SkillKeepType::OnAttack:
                case SkillKeepType::OnDamaged:
                    return field.Real(float(time), ColorType::SkillKeepTime);
                default:
                    return field.Text(TextTemplate::Unknown, ColorType::SkillKeepTime);
            }
        }
        // Below level 1 the amount is 0, where Grown alone would give the base less one increase.
        if (field.IsAmount("amount")) return field.Amount(level < 1 ? 0 : Grown(op.fixAmount, op.amountInc));
        if (field.IsAmount("amountincratebyabil")) return field.Amount(op.amountIncRateByAbility);
        if (field.IsAmount("amountincbystack")) return field.Amount(Grown(op.amountIncByStack, op.amountIncByLvPerStack));
        if (field.Is("abiltype")) return AbilityName(op.abilityType, field);
        if (field.Is("refabiltype"))
            return field.Text(SkillDescTool::BuildRefAbilityName(op.refAbilityType), ColorType::SkillDmgOrBuffType);
        return TextTemplate::Unknown;
    }

    // A drain has no increase, so its amount is the same at every level.
    String Of(const SkillDrainOpData& op, const Field& field) const {
        if (field.IsAmount("amount")) return field.Amount(op.amount);
        if (field.Is("type"))
            return Choice(op.drainType == int32_t(SkillDrainType::Hp)   ? "code.skilldesctool.17"
                          : op.drainType == int32_t(SkillDrainType::Mp) ? "code.skilldesctool.18"
                                                                        : nullptr,
                          field);
        return TextTemplate::Unknown;
    }

    String Of(const SkillAddConditionOpData& op, const Field& field) const {
        if (field.Is("type")) return ConditionName(op.type, field);
        if (field.Is("chance")) return field.Real(Grown(op.chance, op.chanceInc));
        if (field.Is("val")) return field.Real(Grown(op.val, op.valInc));
        // Shown as stored, without the division by 1000 that the time of a buff gets, and without
        // growth by level.
        if (field.Is("keeptime")) return field.Real(op.keepTime, ColorType::SkillKeepTime);
        return TextTemplate::Unknown;
    }

    String Of(const SkillHealOpData& op, const Field& field) const {
        if (field.IsAmount("amount")) return field.Amount(Grown(op.amount, op.amountInc));
        if (field.IsAmount("amountincbystack")) return field.Amount(Grown(op.amountIncByStack, op.amountIncByLvPerStack));
        if (field.Is("type"))
            return Choice(op.amountType == int32_t(AmountType::POINT)     ? "code.skilldesctool.19"
                          : op.amountType == int32_t(AmountType::PERCENT) ? "code.skilldesctool.20"
                                                                          : nullptr,
                          field);
        return TextTemplate::Unknown;
    }

    String Of(const SkillAddStackOpData& op, const Field& field) const {
        if (field.Is("target")) {
            constexpr const char* keys[] = {"code.skilldesctool.21", "code.skilldesctool.22", "code.skilldesctool.18"};
            // The target is an index into `keys`. One outside of it gives no words, so that the
            // array is not read past its ends.
            const bool isKnown = op.stackCheckTarget >= 0 && op.stackCheckTarget < int32_t(std::size(keys));
            return field.Text(isKnown ? Localizer::LT(keys[op.stackCheckTarget]) : String(Empty), ColorType::SkillStackType);
        }
        if (field.Is("type")) return field.Text(SkillDescTool::BuildStackName(ActorStackType(op.stackType)), ColorType::SkillStackTarget);
        if (field.Is("addcount") || field.Is("minaddcount")) return field.Count(op.minAddCount);
        if (field.Is("maxaddcount")) return field.Count(op.maxAddCount);
        if (field.Is("maxcount")) return field.Count(op.maxCount);
        if (field.Is("duration")) return field.Real(op.duration, ColorType::SkillKeepTime);
        return TextTemplate::Unknown;
    }

    String Of(const SkillSummonOpData& op, const Field& field) const {
        if (field.Is("racetype")) return field.Text(ActorDescTool::GetActorName(op.raceType), ColorType::SkillRaceType);
        if (field.Is("duration")) return field.Real(op.duration, ColorType::SkillKeepTime);
        if (field.Is("count")) return field.Count(op.count);
        if (field.Is("maxsummoncount")) return field.Count(op.maxSummonCount);
        return TextTemplate::Unknown;
    }

    String Of(const SkillReduceCooldownOpData& op, const Field& field) const {
        // A target of 0 means all skills. Any other is named with its prefix, and the owner's race
        // is passed along because some skills are called after their hero.
        if (field.Is("skillname"))
            return op.targetSkill == 0 ? Localizer::LT("SkilAbilSubStr_AllSkills")
                                       : SkillDescTool::BuildSkillName(op.targetSkill, Race(), true);
        // FLT_MAX is a mark and not an amount: it stands for a full reset and is answered in
        // words, without colour or suffix.
        if (field.IsAmount("amount")) return op.amount == FLT_MAX ? Localizer::LT("SkillAbilSubStr_Reset") : field.Amount(op.amount);
        return TextTemplate::Unknown;
    }

    // Target and ability are left uncoloured, so they bypass Field::Text and must append the
    // suffix themselves. Only the amount is coloured.
    String Of(const SkillAddGlobalBuffOpData& op, const Field& field) const {
        const std::string suffix(field.suffix);
        if (field.Is("target")) return SkillDescTool::BuildGlobalBuffTargetName(op.targetType) + suffix;
        if (field.Is("abiltype")) return SkillDescTool::BuildAbilityName(ActorAbilityType(op.abilityType)) + suffix;
        if (field.IsAmount("amount")) return field.Amount(op.amount);
        return TextTemplate::Unknown;
    }

    // Two things can be asked for: the cooldown of the constraint, without sign, or its condition
    // as a sentence. The sentence is itself a localized pattern, and the switch chooses the one
    // value that is put into it.
    String OfConstraint(const SkillConstraint& constraint, const Field& field) const {
        if (field.Is("selfcooltime")) return field.Amount(constraint.selfCooltime, false);
        if (!field.Is("cond")) return TextTemplate::Unknown;
        using enum SkillConstraint_ConditionType;
        const String words = Localizer::LT(Format("SkillConditionType_{0}", constraint.cond));
        FormatValue value;
        switch (constraint.cond) {
            case Always:
                value = skill->cooldown;
                break;
            case HpRate:
            case MpRate:
            case RpRate:
                value = constraint.condCompareValue;
                break;
            case SkillHit:
            case SkillUsed:
            case SkillDone:
                // Only the low 24 bits are the skill type: 0x02000123 names skill 0x123.
                value = SkillDescTool::BuildSkillName(constraint.condCompareValue & 0xFFFFFF, Race(), true);
                break;
            // These conditions need no value, so their words are returned without formatting.
            default:
                return words + std::string(field.suffix);
        }
        std::string text;
        // Fails when the translated pattern does not fit the single value given. It is reported as
        // an Error, so that no half-formatted sentence gets into the text.
        if (!FormatTo(text, words.View(), {&value, 1})) throw Error("the text of the condition wants other values");
        return text + std::string(field.suffix);
    }

    // Times of actions are not in the skill's rows. They are asked of the timeOfAction hook by the
    // race's model, the skill's animations and the action's family, index and name. Hence an owner
    // with a known race is required, and both are checked before the hook is called. Without a
    // hook, or if it has no answer, the value is Unknown.
    String OfAction(const Key& key) const {
        const RaceData* race = RowOf::Race(Owner().raceType);
        if (!race) throw Error("no such race");
        std::string_view path = key.rest;
        if (key.family == "fireproj") {  // of the area that it leaves
            const size_t dot = path.find('.');
            // For a projectile only its area can be asked about. The part beginning with "aoe" is
            // checked and then cut off up to its dot: "aoe.delay:s" leaves "delay:s", which the
            // code below reads like the path of any other action.
            if (Field(path).name.rfind("aoe", 0) != 0) return TextTemplate::Unknown;
            if (dot != path.npos) path.remove_prefix(dot + 1);
        }
        const Field whole(path);
        const std::string name = whole.name.substr(0, whole.name.find('.'));
        const std::optional<float> time =
            SkillDescTool::timeOfAction ? SkillDescTool::timeOfAction(race->modelName, skill->animationTypes, key.family, key.index, name)
                                        : std::nullopt;
        return time ? whole.Real(*time, ColorType::SkillKeepTime) : String(TextTemplate::Unknown);
    }

    // Borrowed, not owned: both must live as long as this object, which is only used as a local or
    // a temporary while one text is being expanded.
    const SkillOwner* const owner;
    const SkillData* const skill;
    const int32_t level;
};

// Builds the key from the kind of text and the skill type, such as "SkillDesc_12", and has the
// text's own keys expanded on the way. A missing text is not hidden here; use DescribedOrEmpty
// where nothing should be shown instead.
String Described(std::string_view words, const SkillOwner* owner, int32_t skillType, int32_t skillLevel) {
    return Localizer::LTTransformKey(Format("{0}_{1}", words, skillType),
                                     [&](const String& text) { return SkillDescTool::ParseSkillDesc(text, owner, skillType, skillLevel); });
}
String DescribedOrEmpty(std::string_view words, const SkillOwner* owner, int32_t skillType, int32_t skillLevel) {
    const String text = Described(words, owner, skillType, skillLevel);
    return text == Format("{0}_{1}", words, skillType) ? String(Empty) : text;  // no words: the key itself
}

/// Where the number stands in a coloured value: from its first digit to its last.
struct Digits {
    // These starting values mean that no digit was found: `start` can then only become smaller,
    // and the test for bool checks whether it did. Of and the functions for signs need a found
    // digit.
    size_t start = std::string::npos, end = 0;

    // Tags in square brackets are skipped, because a colour code may contain digits too. In
    // "[FF8800]+12.5%[-]" the number runs from 9 to 13 and is "12.5", or "+12.5" with its sign.
    // The point is included because it lies between digits. A bracket that is never closed ends
    // the search.
    explicit Digits(std::string_view text) {
        for (size_t at = 0; at < text.size(); ++at) {
            if (text[at] == '[') {
                const size_t close = text.find(']', at);
                if (close == text.npos) break;
                at = close;
            } else if (text[at] >= '0' && text[at] <= '9') {
                start = std::min(start, at);
                end = at + 1;
            }
        }
    }
    explicit operator bool() const { return start != std::string::npos; }
    std::string Of(std::string_view text) const { return std::string(text.substr(start, end - start)); }
    bool IsSigned(std::string_view text) const { return start > 0 && (text[start - 1] == '-' || text[start - 1] == '+'); }
    std::string WithSign(std::string_view text) const {
        // IsSigned counts as 0 or 1 here: with a sign, the piece begins one character earlier and
        // is one longer.
        return std::string(text.substr(start - IsSigned(text), end - start + IsSigned(text)));
    }
};

// The words for a passive or an active skill, in their colour. "[-]" ends the colour, so the name
// that follows keeps its own.
String Prefix(const SkillData& skill) {
    return Format("[{0}][{1}][-] ", ColorTable::GetColorHexRGB(ColorType::SkillNamePrefix),
                  Localizer::LT(skill.HasTag(int32_t(SkillTagType::PassiveSlot)) ? "code.skilldesctool.1" : "code.skilldesctool.2"));
}

}  // namespace

SkillOwner::SkillOwner(const ActorSchema& actor) : raceType(actor.race) {
    // Packed as LevelOf reads it. The level passes through uint32_t so that a negative one can't
    // spread its sign over the upper half and wipe out the type.
    for (const Ptr<SkillSchema>& skill : actor.skills)
        if (skill) skills.push_back(int64_t(SkillSchemaUtil::GetActorSkillTypeById(actor.race, skill->sid)) << 32 | uint32_t(skill->level));
}

// The values are captured by reference, which holds because Expand finishes with them before this
// returns. Also called for single keys by AbilityFromTo.
String SkillDescTool::ParseSkillDesc(const String& desc, const SkillOwner* owner, int32_t skillType, int32_t skillLevel) {
    const SkillValues values(owner, skillType, skillLevel);
    return TextTemplate::Expand(desc.View(), [&values](std::string_view key) { return values.Of(key); });
}

String SkillDescTool::BuildSkillDesc(const SkillOwner* owner, int32_t skillType, int32_t skillLevel) {
    return DescribedOrEmpty("SkillDesc", owner, skillType, skillLevel);
}
// There is no owner here and the level is 1, so these texts can't use keys that need a hero, such
// as those for another skill or for times of actions: they throw Error.
String SkillDescTool::BuildSkillUse(int32_t skillType) { return DescribedOrEmpty("SkillUse", nullptr, skillType, 1); }
// Both tower texts are stripped of markup after expanding, so the colours set by Field are gone
// again.
String SkillDescTool::BuildTowerSkillDesc_Left(const SkillOwner* owner, int32_t skillType, int32_t skillLevel) {
    return StripMarkup(DescribedOrEmpty("TowerSkillDescLeft", owner, skillType, skillLevel).View());
}
String SkillDescTool::BuildTowerSkillDesc_Right(const SkillOwner* owner, int32_t skillType, int32_t skillLevel) {
    return StripMarkup(DescribedOrEmpty("TowerSkillDescRight", owner, skillType, skillLevel).View());
}
String SkillDescTool::BuildSkillChainDesc(const SkillOwner* owner, int32_t skillType, int32_t skillLevel) {
    return DescribedOrEmpty("SkillChain", owner, skillType, skillLevel);
}
// Unlike the descriptions above, this gives the key itself if there is no text, and so does the
// condition for automatic use below.
String SkillDescTool::BuildSkillAbilDesc(const SkillOwner* owner, int32_t skillType, int32_t skillLevel) {
    return Described("SkillAbil", owner, skillType, skillLevel);
}
String SkillDescTool::BuildSkillAutoUseCondition(int32_t skillType, int32_t skillLevel) {
    return Described("SkillAutoUseCond", nullptr, skillType, skillLevel);
}

enum class Between { Range, Growth };

/// Numbers that differ between two levels stand there twice. "-12.0 ~ 12.3%" has its sign for both, "-12.0 → -12.3%" and "+5.0 → +5.1%" say
/// it again.
static String AbilityFromTo(const SkillOwner* owner, int32_t skillType, int32_t minSkillLevel, int32_t maxSkillLevel, Between between) {
    // The text is taken unexpanded, so that each key can be computed at both levels. Inserted
    // sub-texts have to be in place first, as the loop only sees keys that stand in `text`.
    const std::string text = TextTemplate::WithSubTexts(Localizer::LT(Format("SkillAbil_{0}", skillType)).View());
    std::string out;
    size_t copied = 0;
    // Each round copies what lies before a key, then the merged value, and goes on behind the key.
    // Values are written to `out` and not searched again. An unclosed "<" ends the loop, and the
    // rest is copied as it is.
    for (size_t at = text.find('<'); at != text.npos; at = text.find('<', copied)) {
        const size_t end = text.find('>', at);
        if (end == text.npos) break;
        const String token(text.substr(at, end + 1 - at));
        String low = SkillDescTool::ParseSkillDesc(token, owner, skillType, minSkillLevel);
        const String high = SkillDescTool::ParseSkillDesc(token, owner, skillType, maxSkillLevel);
        const Digits from(low.View()), to(high.View());
        // Equal values, and those without a number on both sides, such as names, stand only once,
        // as at the lower level. Otherwise just the digits of `low` are replaced, so its colour,
        // sign and suffix stay: "+5.0%" and "+5.1%" become "+5.0 ~ 5.1%" or "+5.0 → +5.1%".
        if (!(low == high) && from && to)
            low.replace(from.start, from.end - from.start,
                        from.Of(low.View()) + (between == Between::Range ? " ~ " + to.Of(high.View()) : " → " + to.WithSign(high.View())));
        out.append(text, copied, at - copied).append(low);
        copied = end + 1;
    }
    return out.append(text, copied);
}
String SkillDescTool::BuildSkillMinMaxAbilDesc(const SkillOwner* owner, int32_t skillType, int32_t minSkillLevel, int32_t maxSkillLevel) {
    return AbilityFromTo(owner, skillType, minSkillLevel, maxSkillLevel, Between::Range);
}
String SkillDescTool::BuildSkillGrowthDesc(const SkillOwner* owner, int32_t skillType, int32_t fromLevel, int32_t toLevel) {
    return AbilityFromTo(owner, skillType, fromLevel, toLevel, Between::Growth);
}
// Compares the text at the old level with the growth text line by line and keeps the growth lines
// that differ. Both come from the same localized text, so their lines are expected to match in
// order; the comparison stops when either runs out. Without a difference the result is empty.
String SkillDescTool::BuildSkillGains(const SkillOwner* owner, int32_t skillType, int32_t fromLevel, int32_t toLevel) {
    std::istringstream before(std::string(BuildSkillAbilDesc(owner, skillType, fromLevel).View()));
    std::istringstream after(std::string(BuildSkillGrowthDesc(owner, skillType, fromLevel, toLevel).View()));
    std::string gains;
    for (std::string was, is; std::getline(before, was) && std::getline(after, is);)
        if (was != is) gains.append(gains.empty() ? "" : "\n").append(is);
    return gains;
}

String SkillDescTool::BuildSkillName(int32_t skillType, int32_t raceType, bool addPrefix) {
    const SkillData* skill = RowOf::Skill(skillType);
    // Skills of friendship and rage have no name of their own but a pattern filled with the hero's
    // name. Friendship is tested first and wins if both tags are set. Any other skill, and one
    // without a row, goes to the overload without a race.
    const char* own = !skill                                             ? nullptr
                      : skill->HasTag(int32_t(SkillTagType::Friendship)) ? "code.skilldesctool.27"
                      : skill->HasTag(int32_t(SkillTagType::Rage))       ? "code.skilldesctool.28"
                                                                         : nullptr;
    if (!own) return BuildSkillName(skillType, addPrefix);
    const String name = Format(Localizer::LT(own), ActorDescTool::GetActorName(raceType));
    return (addPrefix ? Prefix(*skill) : String()) + name;
}

String SkillDescTool::BuildSkillName(int32_t skillType, bool addPrefix) {
    // The row is only needed for the prefix, so it is looked up only then. If there is none, the
    // name is given without a prefix.
    const SkillData* skill = addPrefix ? RowOf::Skill(skillType) : nullptr;
    const String name = Localizer::LT(Format("SkillName_{0}", skillType));
    return (skill ? Prefix(*skill) : String()) + name;
}

// Goes from the particular to the general: words of this race for this skill, words for the skill,
// then the common words for enemies, which are only for skills that pass the tag test. Each key is
// checked with Contains first, so that a missing one leads on to the next and finally to an empty
// string.
String SkillDescTool::BuildSkillDialogue(int32_t raceType, const SkillData& skillData) {
    const String own = Format("SkillDialogue_{0}_{1}", raceType, skillData.type), common = Format("SkillDialogue_{0}", skillData.type);
    if (Localizer::Contains(own)) return Localizer::LT(own, false);
    if (Localizer::Contains(common)) return Localizer::LT(common, false);
    const String any = "SkillDialogue_Enemy_Common";
    const bool isFelt = skillData.HasTag(int32_t(SkillTagType::Friendship) | int32_t(SkillTagType::Rage));
    return isFelt && Localizer::Contains(any) ? Localizer::LT(any, false) : String(Empty);
}

String SkillDescTool::BuildConditionName(ActorConditionType type) {
    // The key is spelt like this in all tables.
    return Localizer::LT(type == ActorConditionType::Silence ? String("ActorAbility_Silience") : Format("ActorAbility_{0}", type));
}

String SkillDescTool::BuildStackName(ActorStackType type) {
    using enum ActorStackType;
    // Only the stacks listed have a name to show. A new type stays nameless until it is added
    // here, even if its text exists.
    switch (type) {
        case PenhallowMarking:
        case LillyMarking:
        case SeluviaMarking:
        case CorvaneMarking:
        case GwenMarking:
        case JuliaMarking:
        case IriStack:
        case MavrokStack:
        case MavrokMarking:
        case AntheaMarking:
            return Localizer::LT(Format("ActorStackType_{0}", type));
        default:
            return Empty;
    }
}

// These numbers are a numbering of their own and not values of ActorAbilityType, so they must not
// be cast to it. Anything outside 1 to 5 is Unknown.
String SkillDescTool::BuildRefAbilityName(int32_t refAbilityType) {
    switch (refAbilityType) {
        case 1:
            return BuildAbilityName(ActorAbilityType::AllAtk);
        case 2:
            return BuildAbilityName(ActorAbilityType::PhyDef);
        case 3:
            return BuildAbilityName(ActorAbilityType::MagDef);
        case 4:
            return BuildAbilityName(ActorAbilityType::AllDef);
        case 5:
            return Localizer::LT("code.skilldesctool.11");
        default:
            return TextTemplate::Unknown;
    }
}

String SkillDescTool::BuildAbilityName(ActorAbilityType type) {
    using enum ActorAbilityType;
    // Types outside this span are refused before their name is formatted, since the key below is
    // built from that name. The check relies on the order of the enum.
    if (type < Stm || type > LimitDamageByMaxHp2) return Empty;
    std::string name = Format("{0}", type);
    if (name.starts_with("Reserved") || name.starts_with("__Reserved")) return Empty;
    switch (type) {
        case FocusedNormalHitHpToAtkRate:
        case CriticalDmgRateToAtkRate:
        case SkillAtkRateToAtkRate:
            return Empty;
        // A share of something is called as the thing itself.
        case MagAtkRate:
        case PhyAtkRate:
        case AllAtkRate:
        case MagDefRate:
        case PhyDefRate:
        case AllDefRate:
        case HpRate:
        case MoveSpdRate:
        case AtkSpdRate:
        case ReflectAllDmgRate:
        case ReflectPhyDmgRate:
        case ReflectMagDmgRate:
            // Cuts off "Rate": MagAtkRate is looked up as "ActorAbility_MagAtk". Only names that
            // end in these four letters may be listed above.
            name.resize(name.size() - 4);
            break;
        case UsableShield:
            name = "Shield";
            break;
        default:
            break;
    }
    return Localizer::LT("ActorAbility_" + name, false);
}

String SkillDescTool::BuildSkillTagTypeName(int32_t skillTagType) {
    using enum SkillTagType;
    // Expects one single tag. Tags without a name to show give an empty string.
    switch (SkillTagType(skillTagType)) {
        case Damage:
        case Heal:
        case Buff:
        case Debuff:
        case Magic:
        case DefaultSlot:
        case UltimateSlot:
        case PassiveSlot:
        case SpecialSlot:
            return Localizer::LT(Format("SkillTagType_{0}", SkillTagType(skillTagType)));
        default:
            return Empty;
    }
}

String SkillDescTool::BuildAwkSkillCategoryName(int32_t type) { return Localizer::LT(Format("AwkSkillCategoryName_{0}", type)); }
String SkillDescTool::BuildAwkSkillCategoryDesc(int32_t type) { return Localizer::LT(Format("AwkSkillCategoryDesc_{0}", type)); }
String SkillDescTool::BuildGlobalBuffTargetName(int32_t type) { return Localizer::LT(Format("GlobalBuffTargetName_{0}", type)); }

// The id is first turned into a skill type for this race. An unknown skill and one without
// conditions get the same fixed text; otherwise there is one line for each condition.
String SkillDescTool::BuildSkillUnlockConstraint(int32_t skillId, int32_t actorRace) {
    const SkillData* skill = RowOf::Skill(SkillSchemaUtil::GetActorSkillTypeById(actorRace, skillId));
    if (!skill || skill->unlockConditions.empty()) return Localizer::LT("code.skilldesctool.10");
    std::string lines;
    for (const Ptr<Tuple2>& condition : skill->unlockConditions) {
        // Indexed by the kind of condition, from 1 to 3; the null at 0 only fills the place and is
        // kept out by the test below.
        constexpr const char* keys[] = {nullptr, "code.skilldesctool.24", "code.skilldesctool.25", "code.skilldesctool.26"};
        if (condition && condition->x >= 1 && condition->x <= 3) lines += Format(Localizer::LT(keys[condition->x]), condition->y);
        lines += '\n';
    }
    // Removes the line breaks at the end. If there is nothing else, find_last_not_of gives npos,
    // and npos + 1 wraps to 0, which leaves an empty string.
    lines.resize(lines.find_last_not_of('\n') + 1);
    return lines;
}

// Empty if the balance data is not there or has no entry for this skill; otherwise the hero's name
// and the level he needs are put into the text.
String SkillDescTool::BuildAwkSkillUnlockCond(int32_t sid, int32_t race) {
    const SkillBalanceData* data = BalanceManager::GetSkillBalanceData();
    const AwkSkillUnlockData* unlock = data ? data->FindAwkSkillUnlockData(sid) : nullptr;
    return unlock ? Format(Localizer::LT("code.heroviewcontextskill.4"), ActorDescTool::GetActorName(race), unlock->reqAwkLevel)
                  : String(Empty);
}

}  // namespace game
