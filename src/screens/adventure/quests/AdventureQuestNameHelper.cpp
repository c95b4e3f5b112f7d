/*
 * Builds the headings, descriptions and map titles of quests from their kind, their place in the
 * world and their progress. The constructor fills two tables, by point uid and by quest id:
 * IndexPoints enters the field points, then NumberQuests counts the main and areal quests and adds
 * those without such a point. Headings on the main road read area and number from these tables,
 * while side quests get their area and current objective from their own data and state. At the end
 * the same names are handed to QuestWords and UnlockDescTool through function slots, which also
 * have answers for when no story exists.
 */
#include "screens/adventure/quests/AdventureQuestNameHelper.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/AdventureQuestDescTool.h"
#include "account/adventure/WorldMap.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/QuestWords.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/quests/PerStory.h"

namespace game {
namespace {

using Type = QuestGroupData_Type;

// Null while the team has no adventure. PointOf turns that into a null point, so its callers have
// just the point to test.
const AdventureSchema* Road() { return Team().adventure.get(); }
const WorldPointData* PointOf(int32_t uid) {
    const WorldData* world = Road() ? Road()->GetWorldData() : nullptr;
    return world ? world->GetWorldPointData(uid) : nullptr;
}

Type TypeOf(const Quest& quest) { return quest.Group().Data().type; }
bool IsSpecial(const Quest& quest) { return TypeOf(quest) == Type::SpecialQuest; }
bool IsMainOrAreal(const Quest& quest) { return TypeOf(quest) == Type::MainQuest || TypeOf(quest) == Type::ArealQuest; }

Ptr<Entity> FirstRelatedEntity(const Quest& quest) {
    // Several entities may belong to a quest; the first one speaks for it.
    const auto relations = quest.MainSystem().RelationManager().GetEntityAndQuestRelations(quest);
    return relations.empty() ? nullptr : relations.front().entity;
}
/// Where whoever belongs to the quest stands; `otherwise` when nobody does, or nowhere.
int32_t MajorAreaOf(const Quest& quest, int32_t otherwise) {
    const Ptr<Entity> entity = FirstRelatedEntity(quest);
    return entity ? AdventureCoreUtil::GetMajorAreaFromLocationDataArray(entity->Data().locations, otherwise) : otherwise;
}

/// Names change nothing, but the story's own questions want the quest itself.
Quest& Own(const Quest& quest) { return *quest.Group().GetQuestAt(quest.Index()); }

// May be null, which both callers test.
Quest* RepresentativeOf(const QuestGroup& group) { return AdventureContextHelper::GetRepQuest(group.GetPlayingQuest(), 1); }

String SubQuestTitle(const Quest& quest) {
    return AdventureQuestDescTool::BuildSubQuestTitleName(quest.Data().name, quest.Data().rewardAchievementId);
}

}  // namespace

AdventureQuestNameHelper& AdventureQuestNameHelper::Instance() {
    static PerStory<AdventureQuestNameHelper> instance;
    return instance.Get();
}

AdventureQuestNameHelper::AdventureQuestNameHelper() : story(AdventureMainSystem::Instance()) {
    // The points must go first. IndexPoints writes whole entries and would wipe out the numbers,
    // while NumberQuests keeps an entry it finds and only adds what is missing.
    IndexPoints();
    story.QuestManager().ForEachQuestGroup([this](const QuestGroup& group) {
        if (group.Data().type == Type::MainQuest || group.Data().type == Type::ArealQuest) NumberQuests(group);
    });
}

void AdventureQuestNameHelper::IndexPoints() {
    // Without a world no points are entered. NumberQuests still makes entries, with areas taken
    // from the related entities or the areal group.
    if (!Road() || !Road()->GetWorldData()) return;
    std::map<int32_t, std::vector<const WorldPointData*>> areas;
    // A point without a relation is left out here, so the front() below has something to return.
    for (const Ptr<WorldPointData>& point : Road()->GetWorldData()->points)
        if (point->pointType == WorldPointType::Field && !story.RelationManager().GetWorldPointRelation(point->uid).empty())
            areas[point->areaId].push_back(point.get());
    for (auto& [areaId, points] : areas) {
        // The uid settles ties in openOrder, so equal orders give the same numbers each time.
        std::ranges::sort(points, {}, [](const WorldPointData* point) { return std::pair(point->openOrder, point->uid); });
        int32_t counts[2] = {};  // nights, interludes
        for (const WorldPointData* point : points) {
            Quest* quest = story.RelationManager().GetWorldPointRelation(point->uid).front().quest;
            // isSubPoint chooses the counter, false for 0 and true for 1. Four points in the order
            // night, night, interlude, night get the dataOrder 0, 1, 0, 2. questOrder is left to
            // NumberQuests, which counts quests instead of points.
            const MainQuestPointInfo info{.quest = quest,
                                          .pointUid = point->uid,
                                          .isSubPoint = point->isSubPoint,
                                          .isAreaLastOrder = point == points.back(),
                                          .areaId = areaId,
                                          .openOrder = point->openOrder,
                                          .dataOrder = counts[point->isSubPoint]++};
            _mainQuestPointsByUid[point->uid] = info;
            // Each table holds its own copy. A point whose relation has no quest is found by uid
            // alone, and of several points with the same quest the last one entered stays in this
            // table.
            if (quest) _mainQuestPointsByQuestId[quest->Data().questId] = info;
        }
    }
}

void AdventureQuestNameHelper::NumberQuests(const QuestGroup& group) {
    const bool isMain = group.Data().type == Type::MainQuest;
    int32_t counts[2] = {}, lastArea = 0;
    for (Quest* quest : group.Quests()) {
        // A quest without a field point counts as an interlude. Otherwise the first field point
        // among its relations decides, and points of other types are skipped.
        bool isInterlude = true;
        int32_t area = 0;
        for (const WorldPointRelation& relation : story.RelationManager().GetWorldPointRelation(*quest)) {
            const WorldPointData* point = PointOf(relation.worldPointUid);
            if (!point || point->pointType != WorldPointType::Field) continue;
            isInterlude = point->isSubPoint;
            area = point->areaId;
            break;
        }
        // A missing entry is created empty here, and its null quest shows that IndexPoints knew no
        // point for it. A main quest then takes the area where its entity stands, or 0, and an
        // areal quest that of its group.
        MainQuestPointInfo& info = _mainQuestPointsByQuestId[quest->Data().questId];
        if (!info.quest) {
            if (area == 0) area = isMain ? MajorAreaOf(*quest, 0) : AdventureContextHelper::GetArealQuestGroupAreaId(group);
            info = {.quest = quest, .isSubPoint = isInterlude, .areaId = area};
        }
        // Both counters start again when the main road enters another area. A night, an interlude
        // and a night in area 1, then a night in area 2, get the questOrder 0, 0, 1, 0. A quest
        // with area 0 restarts nothing and counts on. In an areal group the count runs through the
        // whole group.
        if (isMain && info.areaId >= 1 && info.areaId != lastArea) {
            lastArea = info.areaId;
            counts[0] = counts[1] = 0;
        }
        info.questOrder = counts[isInterlude];
        // The entry by point is a separate copy, so the number has to be written there as well.
        if (info.pointUid >= 0)
            if (MainQuestPointInfo* point = _mainQuestPointsByUid.Find(info.pointUid)) point->questOrder = info.questOrder;
        // If the second night is hidden it gets questOrder 1, the counter stays at 1, and the
        // third night gets 1 too. Players thus see no gap.
        if (!AdventureCoreUtil::IsQuestHidden(quest->Data())) ++counts[isInterlude];  // a hidden one shares the next one's number
    }
}

// ---- points ----

const AdventureQuestNameHelper::MainQuestPointInfo* AdventureQuestNameHelper::GetBattlePointInfoByPointUid(int32_t pointUid) const {
    return _mainQuestPointsByUid.Find(pointUid);
}
const AdventureQuestNameHelper::MainQuestPointInfo* AdventureQuestNameHelper::GetBattlePointInfoByQuestId(int32_t questId) const {
    return _mainQuestPointsByQuestId.Find(questId);
}

const WorldPointRelation* AdventureQuestNameHelper::GetFirstWorldPointRelationOfType(std::span<const WorldPointRelation> relations,
                                                                                     bool isSubPoint) const {
    // A relation whose point is not in the table counts as a sub point, so it is not returned when
    // a main point is wanted. The result points into relations, whose data must outlive it.
    for (const WorldPointRelation& relation : relations) {
        const MainQuestPointInfo* info = GetBattlePointInfoByPointUid(relation.worldPointUid);
        if ((!info || info->isSubPoint) == isSubPoint) return &relation;
    }
    return nullptr;
}

template <class F>
const WorldPointRelation* AdventureQuestNameHelper::FirstFrom(const Quest& quest, F&& choose) const {
    // The search begins with the quest itself and goes on to the end of its group. A quest without
    // a fitting point thus gets that of the next one that has it; earlier quests are not looked
    // at.
    for (int32_t i = quest.Index(); i < quest.Group().CountQuests(); ++i)
        if (const WorldPointRelation* found = choose(story.RelationManager().GetWorldPointRelation(*quest.Group().GetQuestAt(i))))
            return found;
    return nullptr;
}
const WorldPointRelation* AdventureQuestNameHelper::GetFirstWorldPointRelation(const Quest& quest) const {
    return FirstFrom(quest, [](auto relations) { return relations.empty() ? nullptr : &relations.front(); });
}
const WorldPointRelation* AdventureQuestNameHelper::GetFirstMainWorldPointRelation(const Quest& quest) const {
    return FirstFrom(quest, [this](auto relations) { return GetFirstWorldPointRelationOfType(relations, false); });
}
const WorldPointData* AdventureQuestNameHelper::GetFirstWorldPointData(const Quest& quest) const {
    // Null if neither this quest nor a later one of the group has a relation, or if the world does
    // not know the point.
    const WorldPointRelation* relation = GetFirstWorldPointRelation(quest);
    return relation ? PointOf(relation->worldPointUid) : nullptr;
}

// ---- areas ----

static int32_t AreaOfTargets(const Quest& quest) {
    // -1 means that no area is known, 0 that there are several. Without a related entity the
    // targets are not looked at.
    if (!FirstRelatedEntity(quest)) return -1;
    int32_t area = MajorAreaOf(quest, -1);
    for (const QuestStepData& step : quest.Data().steps)
        for (const QuestObjectiveData& objective : step.objectives)
            for (const QuestObjectiveTargetData& target : objective.targets) {
                // The entity's area is the measure, or the first target's if the entity has none.
                // An entity in 3 with targets in 3 and 3 gives 3; a target in 5 among them gives
                // 0. An entity without an area and targets in 5 and 5 give 5.
                if (area == -1) area = target.areaId;
                if (area != target.areaId) return 0;
            }
    return area;
}
int32_t AdventureQuestNameHelper::GetQuestAreaId(const Quest& quest) const {
    const int32_t id = quest.Data().questId;
    // Contains is asked and not the value, so -1 and 0 are kept like any other result. The quest's
    // progress has no part in it, so a step forward does not make the entry stale;
    // GetQuestLiveAreaIds is the one that follows progress.
    if (!_questAreaIdByQuestId.Contains(id)) _questAreaIdByQuestId.Add(id, AreaOfTargets(quest));
    return _questAreaIdByQuestId.ValueOf(id);
}

List<int32_t> AdventureQuestNameHelper::GetQuestLiveAreaIds(const Quest& quest) const {
    List<int32_t> areas = Empty;
    // Without steps there are no targets, and the entity's area is the whole answer. An unknown
    // one goes in as 0 here, whereas below an unknown home is left out.
    if (quest.Data().steps.empty()) {
        if (FirstRelatedEntity(quest)) areas.push_back(MajorAreaOf(quest, 0));
        return areas;
    }
    std::vector<QuestObjectiveTargetContext> contexts;
    const int32_t home = GetSubQuestInProgressObjectives(quest, contexts);
    // Each area goes in once, those of open targets first and home last. Targets in 4, 4 and 6
    // with home in 2 give 4, 6, 2.
    for (const QuestObjectiveTargetContext& context : contexts)
        if (!areas.Contains(context.targetData->areaId)) areas.push_back(context.targetData->areaId);
    if (home >= 1 && !areas.Contains(home)) areas.push_back(home);
    return areas;
}

int32_t AdventureQuestNameHelper::GetSubQuestInProgressObjectives(const Quest& quest,
                                                                  std::vector<QuestObjectiveTargetContext>& contexts) const {
    // Open targets are added to contexts, which is not emptied first. A quest that is not in
    // progress adds nothing, but its home area is returned all the same, -1 if unknown.
    if (quest.GetState() == QuestStateType::InProgress)
        for (const QuestObjectiveTargetContext& context : quest.Group().GetCurrentObjectiveTargetContexts(Own(quest)))
            if (!context.targetFinished) contexts.push_back(context);
    return MajorAreaOf(quest, -1);
}

std::optional<QuestObjectiveTargetContext> AdventureQuestNameHelper::GetSubQuestInProgressTargetContext(const Quest& quest) const {
    // One target out of possibly several, the nearest by the path finder's reckoning. It may be
    // empty, and GetSubQuestDesc then falls back to the closing words.
    return AdventureAutoPathFinder::GetNearestSubQuestObjectiveTargetContext(Own(quest)).context;
}

const QuestStepData* AdventureQuestNameHelper::GetSubQuestInProgressStepData(const Quest& quest) const {
    // The first step in data order with an objective that is not Done. Null if there are no steps
    // or nothing is left to do.
    for (const QuestStepData& step : quest.Data().steps)
        for (const QuestObjectiveData& objective : step.objectives)
            if (quest.GetObjectiveState(step.id, objective.id) != QuestObjectiveStateType::Done) return &step;
    return nullptr;
}

// ---- any quest ----

String AdventureQuestNameHelper::GetCommonQuestHead(const Quest& quest) const {
    // There is no default case: a value outside these four kinds ends in the exception and not in
    // an empty heading.
    switch (TypeOf(quest)) {
        case Type::MainQuest:
        case Type::ArealQuest:
            return GetMainQuestHeadLong(quest);
        case Type::SubQuest:
            return GetSubQuestHeadShort(quest);
        case Type::SpecialQuest:
            return GetSpecialQuestHead(&quest.Group(), &quest);
    }
    throw std::logic_error("a quest of an unknown kind has no heading");
}
String AdventureQuestNameHelper::GetCommonQuestDesc(const Quest& quest) const {
    switch (TypeOf(quest)) {
        case Type::MainQuest:
        case Type::ArealQuest:
            return GetMainQuestDesc(quest);
        case Type::SubQuest:
            return GetSubQuestDesc(quest);
        case Type::SpecialQuest:
            return GetSpecialQuestDesc(quest.Group());
    }
    throw std::logic_error("a quest of an unknown kind has no description");
}
String AdventureQuestNameHelper::GetCommonQuestBattleEntryPopupTitle(const Quest& quest) const {
    // Main and areal quests get their description along with the short heading here; the other
    // kinds have just their common heading.
    return IsMainOrAreal(quest) ? GetMainQuestHeadAndDescShort(quest) : GetCommonQuestHead(quest);
}
String AdventureQuestNameHelper::GetCommonQuestMapPointTitle(const Quest& quest) const {
    // An areal quest is the one kind whose title at a point differs from its title on other map
    // elements: short heading and description instead of number and battle count.
    if (TypeOf(quest) == Type::ArealQuest) return GetMainQuestHeadAndDescShort(quest);
    return GetCommonQuestMapElementTitle(quest);
}
String AdventureQuestNameHelper::GetCommonQuestMapElementTitle(const Quest& quest) const {
    // The battles left today are asked for with areal quests only.
    return IsMainOrAreal(quest) ? GetMainQuestNumberAndDescShort(quest, TypeOf(quest) == Type::ArealQuest) : GetCommonQuestHead(quest);
}

// ---- the main road ----

String AdventureQuestNameHelper::GetMainQuestHeadLong(const Quest& quest) const {
    const MainQuestPointInfo* info = GetBattlePointInfoByQuestId(quest.Data().questId);
    if (!info) return Localizer::LT("MQHeadStoryLongNoArea");
    // questOrder counts from 0, the heading from 1: the first night of area 2 has questOrder 0 and
    // is written with the area's name and 1. Interludes have their own wording and their own
    // count, so a night and an interlude of one area can share a number.
    return Format(Localizer::LT(info->isSubPoint ? "MQHeadStoryLong" : "MQHeadChapterLong"),
                  StageDescTool::BuildWorldAreaName(info->areaId), info->questOrder + 1);
}
String AdventureQuestNameHelper::GetMainQuestHeadShort(const Quest& quest) const {
    const MainQuestPointInfo* info = GetBattlePointInfoByQuestId(quest.Data().questId);
    if (!info) return Localizer::LT("MQHeadStoryShortNoArea");
    return Format(Localizer::LT(info->isSubPoint ? "MQHeadStoryShort" : "MQHeadChapterShort"), info->questOrder + 1);
}
String AdventureQuestNameHelper::GetMainQuestHeadAndDescShort(const Quest& quest) const {
    return Format(Localizer::LT("MQHeadAndDescShort"), GetMainQuestHeadShort(quest), GetCommonQuestDesc(quest));
}
String AdventureQuestNameHelper::GetMainQuestNumberAndDescShort(const Quest& quest, bool withBattleCount) const {
    const MainQuestPointInfo* info = GetBattlePointInfoByQuestId(quest.Data().questId);
    // A quest without an entry gets 0, which no counted quest can have, as those begin at 1.
    const int32_t number = info ? info->questOrder + 1 : 0;
    const WorldPointData* point = withBattleCount && info ? PointOf(info->pointUid) : nullptr;
    // A point that was found means that the road exists, so it is used here without a test. A null
    // point also makes own null, and the next line tests own before it reads the point.
    const Ptr<WorldPointSchema> own = point ? Road()->GetWorldPoint(info->pointUid) : nullptr;
    if (!own || point->maxDailyBattleCnt <= 0) return Format(Localizer::LT("MQNumberAndDescShort"), number, GetCommonQuestDesc(quest));
    // The battles left today come first, then the daily limit, as in 2 of 3. A limit of 0 or less
    // has already taken the form without a count.
    return Format(Localizer::LT("MQNumberAndDescShortWithBattleCount"), number, GetCommonQuestDesc(quest),
                  WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*Road(), *own, Now()), point->maxDailyBattleCnt);
}
String AdventureQuestNameHelper::GetMainQuestDesc(const Quest& quest) const {
    return Format(Localizer::LT("MQDesc"), AdventureQuestDescTool::BuildNormalQuestTitleName(quest.Data().name));
}
String AdventureQuestNameHelper::GetMainQuestLabelInConditionColor(const Quest& quest) const {
    return Format(Localizer::LT("MQLabelInConditionColor"), GetCommonQuestHead(quest), GetCommonQuestDesc(quest));
}

// ---- side quests ----

String AdventureQuestNameHelper::GetSubQuestHeadShort(const Quest& quest) const {
    return Format(Localizer::LT("SQHeadShort"), SubQuestTitle(quest));
}
String AdventureQuestNameHelper::GetSubQuestHeadLong(const Quest& quest) const {
    // The area may be 0 or -1 here, for targets in several areas or an unknown place, and is
    // passed on as it is.
    return Format(Localizer::LT("SQHeadLong"), StageDescTool::BuildWorldAreaName(GetQuestAreaId(quest)), SubQuestTitle(quest));
}
String AdventureQuestNameHelper::GetSubQuestHeadAndDescLong(const Quest& quest) const {
    return Format(Localizer::LT("SQHeadAndDescLong"), StageDescTool::BuildWorldAreaName(GetQuestAreaId(quest)), SubQuestTitle(quest));
}
String AdventureQuestNameHelper::GetSubQuestLabelInConditionColor(const Quest& quest) const {
    return Format(Localizer::LT("SQLabelInConditionColor"), StageDescTool::BuildWorldAreaName(GetQuestAreaId(quest)), SubQuestTitle(quest));
}

String AdventureQuestNameHelper::GetSubQuestDesc(const Quest& quest) const {
    const int32_t reward = quest.Data().rewardAchievementId;
    // Takes both ways of naming a step and uses one: special quests have a text key, other quests
    // are built from the reward achievement and the step's name.
    const auto step = [&](const char* name, const String& key) {
        return IsSpecial(quest) ? Localizer::LT(key) : AdventureQuestDescTool::BuildSubQuestStepName(reward, name);
    };
    const QuestStateType state = quest.GetState();
    if (state == QuestStateType::Locked || state == QuestStateType::Ready) return step("Start", GetSpecialQuestLocalKeyStart(quest));

    // Locked and Ready have been answered above. A quest in progress speaks of its nearest target;
    // one without such a target, or in a later state, gets the words for the end.
    const auto context = state == QuestStateType::InProgress ? GetSubQuestInProgressTargetContext(quest) : std::nullopt;
    if (!context) return step("End", GetSpecialQuestLocalKeyEnd(quest));
    const QuestObjectiveData& objective = *context->objectiveData;
    const String words = IsSpecial(quest) ? Localizer::LT(GetSpecialQuestLocalKeyCode(quest, objective.code))
                                          : AdventureQuestDescTool::BuildQuestCode(reward, objective.code);
    // A count is added from two active targets on. With 1 of 3 done the words are followed by
    // (1/3); a single target needs no count.
    if (objective.activeTargetCount < 2) return words;
    return Format("{0} ({1}/{2})", words, quest.GetObjectiveProgress(context->stepData->id, objective.id), objective.activeTargetCount);
}

// ---- special quests ----

String AdventureQuestNameHelper::GetSpecialQuestHead(const QuestGroup* group, const Quest* quest) const {
    // Either argument may be null, but not both: without a group the quest must supply it.
    if (!group) group = &quest->Group();
    if (group->IsChapter()) {
        // A chapter is named after one quest, the given one or else the group's representative. If
        // there is none, the group's own title below is used.
        if (!quest) quest = RepresentativeOf(*group);
        if (quest) return GetMainQuestDesc(*quest);
    }
    return AdventureQuestDescTool::BuildSpecialQuestGroupTitleName(group->Data().name);
}
String AdventureQuestNameHelper::GetSpecialQuestDesc(const QuestGroup& group) const {
    Quest* quest = RepresentativeOf(group);
    if (!quest) return "NO STEP";
    // A quest without steps has no start, objective or end to speak of, so its title has to do.
    return quest->Data().steps.empty() ? GetMainQuestDesc(*quest) : GetSubQuestDesc(*quest);
}
// A quest named Foo and the word Start give the key Foo_Start.
String AdventureQuestNameHelper::KeyOf(const Quest& quest, const String& what) { return Format("{0}_{1}", quest.Data().name, what); }

// The raid type is part of the text key: type 3 asks for RaidTitle_3.
String AdventureQuestNameHelper::GetRaidHead(int32_t raidType) { return Localizer::LT(Format("RaidTitle_{0}", raidType)); }
String AdventureQuestNameHelper::GetRaidDesc(int32_t raidType) { return Localizer::LT(Format("RaidDesc_{0}", raidType)); }

// ---- others who speak of quests ----

namespace {

Quest* QuestOf(const String& name) {
    // HasInstance is asked first, because a name may be wanted while no story exists. The slots
    // below answer a null quest with an empty string.
    return AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().QuestManager().GetQuestByName(name) : nullptr;
}

// Code outside the screens gets quest names through these slots. Each one looks for the story and
// the helper when it is called, not when it is set, so the slots can be filled before a story
// exists.
const Fills joins([] {
    // Nights are counted on the map. What happens between two of them players know by what the road's sign calls it.
    QuestWords::head = [](const String& name) {
        Quest* quest = QuestOf(name);
        if (!quest) return String();
        const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
        // Side and special quests get null here and so take their common heading. For the others
        // the entry tells nights from interludes, and an interlude is named by its description in
        // quotes.
        const auto* point = IsMainOrAreal(*quest) ? names.GetBattlePointInfoByQuestId(quest->Data().questId) : nullptr;
        return point && point->isSubPoint ? Format("\"{0}\"", names.GetCommonQuestDesc(*quest)) : names.GetCommonQuestHead(*quest);
    };
    QuestWords::conditionLabel = [](const String& name) {
        Quest* quest = QuestOf(name);
        if (!quest) return String();
        const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
        // Whatever is not a side quest, a special quest included, takes the form of the main road.
        return TypeOf(*quest) == Type::SubQuest ? names.GetSubQuestLabelInCondition(*quest) : names.GetMainQuestLabelInCondition(*quest);
    };
    QuestWords::ofPoint = [](int32_t areaId, int32_t openOrder) -> QuestWords::PointQuest {
        const bool isTold = AdventureMainSystem::HasInstance();
        const WorldPointData* point = isTold ? AdventureContextHelper::GetAreaWorldPoint(areaId, openOrder) : nullptr;
        // The three ways out differ in what they know. Without a story or point, or without an
        // entry, there is a marker text alone. An entry without a quest also gives a marker, but
        // its area and number are still filled in, the number counted from 1.
        if (!point) return {"NO POINT"};
        const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
        const auto* info = names.GetBattlePointInfoByPointUid(point->uid);
        if (!info) return {"NOT A QUEST POINT"};
        return {info->quest ? names.GetCommonQuestHead(*info->quest) : String("NOT A QUEST POINT"), info->areaId, info->questOrder + 1};
    };
    QuestWords::pointTitle = [](int32_t uid, bool withoutHead) -> String {
        if (!AdventureMainSystem::HasInstance()) return "INVALID !!";
        const auto relations = AdventureMainSystem::Instance().RelationManager().GetWorldPointRelation(uid);
        if (relations.empty() || !relations.front().quest) {  // fought for somebody's favour, which has no lamp of its own
            const WorldPointData* place = PointOf(uid);
            return place ? StageDescTool::BuildWorldAreaName(place->areaId) : String("INVALID !!");
        }
        Quest& quest = *relations.front().quest;
        const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
        // The point is looked up only if the heading is to be left out, so null leads to the full
        // title. withoutHead works on interludes in the field alone; a night keeps its heading
        // even then.
        const WorldPointData* point = withoutHead ? PointOf(uid) : nullptr;
        if (point && point->pointType == WorldPointType::Field && point->isSubPoint) return names.GetCommonQuestDesc(quest);
        return names.GetCommonQuestBattleEntryPopupTitle(quest);
    };
    QuestWords::groupHead = [](int32_t groupId) {
        QuestGroup* group =
            AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().QuestManager().GetQuestGroupByGid(groupId) : nullptr;
        // With a null quest, GetSpecialQuestHead picks the representative itself if the group is a
        // chapter.
        return group ? AdventureQuestNameHelper::Instance().GetSpecialQuestHead(group, nullptr) : String();
    };
    UnlockDescTool::questLockNotice = [](const String& name) {
        Quest* quest = QuestOf(name);
        if (!quest) return String();
        const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
        // The two notices have different text keys, and each is filled with the label in condition
        // color that belongs to its kind.
        if (TypeOf(*quest) == Type::SubQuest)
            return Format(Localizer::LT("UnlockDescTool.WorldPointClear.SubQuestPoint"), names.GetSubQuestLabelInConditionColor(*quest));
        return Format(Localizer::LT("code.unlockdesctool.2"), names.GetMainQuestLabelInConditionColor(*quest));
    };
});

}  // namespace
}  // namespace game
