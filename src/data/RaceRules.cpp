/*
 * Answers which elements and battle positions a hero is strong or weak against, finds its skill,
 * costume and attribute rows, and builds its AI pattern states. Both relations come from constant
 * tables: elements are matched as bits of a tag mask, positions by their neighbours in a ring.
 * Skills are found through an index joined from the hero's rows and the balance data.
 * AddAIPatternState appends a state and returns it, so that the setters, which return the same
 * state, can be chained onto it.
 */
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/Rows.h"
#include "data/SkillRecords.h"

namespace game {
namespace {

struct Element {
    RaceTag own, beats, fears;
};
// Row order is a priority: a mask with both Fire and Dark counts as Fire. The columns mirror each
// other, so an edit takes two rows: Water beats Fire, and Fire fears Water.
constexpr Element elements[] = {
    // The first one found among the tags decides.
    {RaceTag::Water, RaceTag::Fire, RaceTag::Wind},  {RaceTag::Fire, RaceTag::Earth, RaceTag::Water},
    {RaceTag::Earth, RaceTag::Wind, RaceTag::Fire},  {RaceTag::Wind, RaceTag::Water, RaceTag::Earth},
    {RaceTag::Dark, RaceTag::Light, RaceTag::Light}, {RaceTag::Light, RaceTag::Dark, RaceTag::Dark},
};
const Element* ElementOf(int32_t raceTag) {
    for (const Element& element : elements)
        if (raceTag & int32_t(element.own)) return &element;
    return nullptr;
}

// Each has the better of the one after it, and the last of the first.
constexpr ActorPositionType positions[] = {ActorPositionType::PureTanker,    ActorPositionType::OffensiveTanker,
                                           ActorPositionType::AttackSupport, ActorPositionType::PureSuport,
                                           ActorPositionType::MeleeAttacker, ActorPositionType::RangedAttacker};

}  // namespace

// A mask without an element gives 0, which shares no bit with any other mask and so reads as no
// relation.
int32_t RaceData::GetStrongTag(int32_t raceTag) {
    const Element* element = ElementOf(raceTag);
    return element ? int32_t(element->beats) : 0;
}
int32_t RaceData::GetWeakTag(int32_t raceTag) {
    const Element* element = ElementOf(raceTag);
    return element ? int32_t(element->fears) : 0;
}
const char* RaceData::GetRaceTagRelationState(int32_t raceTag) const {
    // Both tests succeed when raceTag has bits of each mask, so that case is sorted out before
    // either one alone.
    const bool strong = raceTag & StrongTag(), weak = raceTag & WeakTag();
    return strong && weak ? "conflict" : strong ? "strong" : weak ? "weak" : "";
}

// From this hero's side: a PureTanker gets 1 against an OffensiveTanker and -1 against a
// RangedAttacker. A positionType outside the ring, such as HybridAttacker, gives 0.
int32_t RaceData::GetPositionRelation(int32_t comparePositionType) const {
    constexpr size_t count = std::size(positions);
    for (size_t i = 0; i < count; ++i) {
        if (int32_t(positions[i]) != positionType) continue;
        if (int32_t(positions[(i + 1) % count]) == comparePositionType) return 1;
        // Adding count first keeps the unsigned index from wrapping below zero: for i = 0 it is (0
        // + 6 - 1) % 6 = 5, the last position.
        if (int32_t(positions[(i + count - 1) % count]) == comparePositionType) return -1;
    }
    return 0;
}
int32_t RaceData::GetAdjustedPositionType() const {
    return positionType == int32_t(ActorPositionType::HybridAttacker) ? int32_t(ActorPositionType::RangedAttacker) : positionType;
}

const RaceData_SkillData* RaceData::FindActorSkill(int32_t id) const {
    const SkillBalanceData* skills = BalanceManager::GetSkillBalanceData();
    // The builder below dereferences skills, so it must not run without the balance data.
    if (!skills) return nullptr;
    return skillsById
        .Get([&] {
        // Rows name a skillType while callers ask by skillId, hence the join. The index holds
        // plain pointers into actorSkillList, so the rows must outlive it.
        Dict<int32_t, const RaceData_SkillData*> byId;
        for (const Ptr<RaceData_SkillData>& row : actorSkillList) {
            const SkillData* skill = row ? skills->FindSkillData(row->skillType) : nullptr;
            // Null rows and rows whose skill type has no data are left out.
            if (skill) byId.Add(skill->skillId, row.get());
        }
        return byId;
    }).ValueOf(id);
}
const RaceData_CostumeData* RaceData::FindCostumeData(int32_t costumeType) const {
    return FindRow(costumeDatas, &RaceData_CostumeData::costumeType, costumeType);
}
const ActorAttrData* RaceData::FindAttrData(int32_t attrType) const { return FindRow(attrDatas, &ActorAttrData::attrType, attrType); }
int32_t RaceData::GetDefaultAwkSkillType(int32_t sid) const { return PairValue(awkDefaultSkillList, sid); }

RaceData_AIPatternStateData& RaceData::AddAIPatternState(AIPatternStateType patternType) { return AddAIPatternState(patternType, {}); }
RaceData_AIPatternStateData& RaceData::AddAIPatternState(AIPatternStateType patternType, const Tuple2f& duration) {
    const auto state = std::make_shared<RaceData_AIPatternStateData>();
    state->type = patternType;
    state->duration = std::make_shared<Tuple2f>(duration);
    aiPatternStateList.push_back(state);
    // The list holds a pointer to the state, so this reference survives the list growing, for as
    // long as the state is kept.
    return *state;
}

RaceData_AIPatternStateData& RaceData_AIPatternStateData::ExecGradSkillSequentially(bool value) {
    // False is stored as -1, which keeps it distinct from 0.
    execGradSkillSequentially = value ? 1 : -1;
    return *this;
}
RaceData_AIPatternStateData& RaceData_AIPatternStateData::CancelSkill() {
    cancelSkill = true;
    return *this;
}
RaceData_AIPatternStateData& RaceData_AIPatternStateData::StackConstraint(int32_t stackType, int32_t count) {
    stackConstraint = std::make_shared<Tuple2>(Tuple2{stackType, count});
    return *this;
}
RaceData_AIPatternStateData& RaceData_AIPatternStateData::FreePosition(int32_t target, int32_t direction, float minDist, float maxDist) {
    targetType = target;
    directionType = direction;
    minNormalizedDist = minDist;
    maxNormalizedDist = maxDist;
    return *this;
}

}  // namespace game
