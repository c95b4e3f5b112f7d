/*
 * Fills the quest widgets: objective lines, the conditions of a locked quest, and the entry of a
 * quest that can be followed. Each OnRefresh leaves at once when there is no source. The objective
 * and chase widgets then hand the layout two callbacks, ValueOf for texts and numbers and Holds
 * for conditions. Those read the source without testing it again, so they rely on being asked from
 * such a refresh. LinesOf builds the sources for an objective list beforehand, and the acceptance
 * popup uses it together with the host and story functions.
 */
#include "screens/adventure/quests/QuestWidgets.h"

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/AdventureQuestDescTool.h"
#include "account/hero/ActorDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/QuestWords.h"
#include "account/progress/SpecialQuestDescTool.h"
#include "data/RaceUtil.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/QuestRewards.h"
#include "ui/OptionalParts.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(UIQuestObjectiveInfo, labelFormatters, switchers)
MEMBERS(UIQuestObjectiveListElem)
MEMBERS(UIQuestObjectiveList)
MEMBERS(UISubQuestUnlockConditionListElem, stateNotComplete, stateComplete, labelDesc)
MEMBERS(UISubQuestUnlockConditionList)
MEMBERS(UIQuestChaseInfo, textureGiver, lamp, labelFormatters, switchers)
MEMBERS(UIQuestChaseListElem)
MEMBERS(UIQuestChaseList)

namespace {

AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }
const AdventureQuestNameHelper& Names() { return AdventureQuestNameHelper::Instance(); }
bool IsSpecial(const Quest& quest) { return quest.Group().Data().type == QuestGroupData_Type::SpecialQuest; }

// Where several entities are tied to the quest, the first relation decides; null when there are
// none.
const Entity* FirstEntity(const Quest& quest) {
    const auto relations = Story().RelationManager().GetEntityAndQuestRelations(quest);
    return relations.empty() ? nullptr : relations.front().entity.get();
}

}  // namespace

// The sign of raceVar is dropped before the lookup, so -7 and 7 give the same race. A quest
// without an entity, an entity without an appearance and a look that is not character based all
// end as 0, which callers take as nobody to draw.
int32_t HostRaceOf(const Quest& quest) {
    const Entity* host = FirstEntity(quest);
    const EntityAppearanceData* look = host ? host->DesiredAppearanceData() : nullptr;
    return look && AdventureCoreExtension::IsCharacterBased(look->type) ? RaceTypeUtil::GetRaceType(std::abs(look->raceVar)) : 0;
}

String PlaceNameOf(const Quest& quest) {
    // The relation counts only if it belongs to this very quest. If it doesn't, or its point has
    // no name, the search goes on to the host's name and then to the area's, and ends with an
    // empty text.
    if (const WorldPointRelation* point = Names().GetFirstWorldPointRelation(quest); point && point->quest == &quest) {
        const String name = StageDescTool::BuildWorldPointName(point->worldPointUid);
        if (!name.empty()) return name;
    }
    const int32_t race = HostRaceOf(quest);
    if (race != 0) return ActorDescTool::GetActorName(race);
    const int32_t area = Names().GetQuestAreaId(quest);
    return area > 0 ? StageDescTool::BuildWorldAreaName(area) : String(Empty);
}

String StoryOfQuest(const Quest& quest) {
    switch (quest.Group().Data().type) {
        case QuestGroupData_Type::SpecialQuest:
            return Localizer::LT(AdventureQuestNameHelper::GetSpecialQuestLocalKeyDesc(quest));
        case QuestGroupData_Type::SubQuest:
            return AdventureQuestDescTool::BuildSubQuestDesc(quest.Data().rewardAchievementId);
        default:
            // A quest with a battle is told as a win at its place; without one, the long heading
            // stands in for the story.
            return BattleOfQuest(quest) ? Localizer::LTFormat("ui.quest.winat", PlaceNameOf(quest)) : Names().GetMainQuestHeadLong(quest);
    }
}

// ---- what is to be done ----

List<Ptr<UIQuestObjectiveInfoSource>> UIQuestObjectiveInfo::LinesOf(Quest& quest) {
    List<Ptr<UIQuestObjectiveInfoSource>> lines = Empty;
    const auto add = [&](int32_t stepId, const QuestObjectiveData* objective) {
        lines.push_back(std::make_shared<UIQuestObjectiveInfoSource>(UIQuestObjectiveInfoSource{&quest, stepId, objective}));
    };
    const QuestGroupData_Type type = quest.Group().Data().type;
    const bool isAsked = type == QuestGroupData_Type::SubQuest || type == QuestGroupData_Type::SpecialQuest;  // the road goes on by itself
    // A sub quest with one step of two objectives gives four lines: the start, both objectives and
    // the end. A main quest with the same step gives two. Without steps there is a single line
    // with step 0, whatever the type.
    if (isAsked || quest.Data().steps.empty()) add(0, nullptr);
    for (const QuestStepData& step : quest.Data().steps)
        for (const QuestObjectiveData& objective : step.objectives) add(step.id, &objective);
    // The closing line needs steps before it, otherwise a quest without steps would get two lines
    // where one is meant to carry its whole description.
    if (isAsked && !quest.Data().steps.empty()) add(QuestGroupSchema::StepIdAsCompleted, nullptr);
    return lines;
}

void UIQuestObjectiveInfo::OnRefresh() {
    if (!Source()) return;
    AnswerLayout([this](auto value) { return ValueOf(value); }, [this](auto condition) { return Holds(condition); });
}

FormatValue UIQuestObjectiveInfo::ValueOf(LabelFormatterValueType value) const {
    const UIQuestObjectiveInfoSource& line = *Source();
    const Quest& quest = *line.quest;
    const QuestObjectiveData* objective = line.objectiveData;
    switch (value) {
        case LabelFormatterValueType::CurCount:
            // The start and end lines carry no objective, so both of their counts are 0.
            return objective ? quest.GetObjectiveProgress(line.stepId, objective->id) : 0;
        case LabelFormatterValueType::MaxCount:
            return objective ? objective->activeTargetCount : 0;
        // A title leaves the switch and is chosen below from the quest, the objective and the step
        // id.
        case LabelFormatterValueType::Title:
            break;
        default:
            return String(Empty);
    }
    // This must come before the tests on the step id: the single line of a quest without steps has
    // step 0 and would otherwise be titled as a start.
    if (quest.Data().steps.empty()) return Names().GetMainQuestDesc(quest);
    const int32_t reward = quest.Data().rewardAchievementId;
    if (objective)
        return IsSpecial(quest) ? Localizer::LT(AdventureQuestNameHelper::GetSpecialQuestLocalKeyCode(quest, objective->code))
                                : AdventureQuestDescTool::BuildQuestCode(reward, objective->code);
    if (line.stepId == 0)
        return IsSpecial(quest) ? Localizer::LT(AdventureQuestNameHelper::GetSpecialQuestLocalKeyStart(quest))
                                : AdventureQuestDescTool::BuildSubQuestStepName(reward, "Start");
    // Only the end line gets this far: objectives and step 0 have returned above.
    if (!IsSpecial(quest)) return AdventureQuestDescTool::BuildSubQuestStepName(reward, "End");
    const String outcome = Localizer::LT(AdventureQuestNameHelper::GetSpecialQuestLocalKeyEnd(quest));  // nobody is to go back to anybody
    // Until the quest is completed the outcome is wrapped as something still to come; afterwards
    // it stands by itself.
    return quest.GetState() == QuestStateType::Completed ? outcome : Localizer::LTFormat("ui.quest.then", outcome);
}

bool UIQuestObjectiveInfo::Holds(LabelFormatterConditionType condition) const {
    const UIQuestObjectiveInfoSource& line = *Source();
    // A target of 1 is not worth a counter, so counting begins at 2. Start and end lines have no
    // objective and never count.
    const bool counts = line.objectiveData && line.objectiveData->activeTargetCount > 1;
    const auto isDone = [&] {
        if (line.objectiveData) return line.quest->GetObjectiveState(line.stepId, line.objectiveData->id) == QuestObjectiveStateType::Done;
        // Relies on the order of QuestStateType: the start line is done from InProgress on, the
        // end line from Completed on.
        return line.quest->GetState() >= (line.stepId == 0 ? QuestStateType::InProgress : QuestStateType::Completed);
    };
    switch (condition) {
        case LabelFormatterConditionType::Always:
            return true;
        case LabelFormatterConditionType::StateInProgress:
            return !isDone();
        case LabelFormatterConditionType::StateDone:
            return isDone();
        case LabelFormatterConditionType::HasCount:
            return counts;
        case LabelFormatterConditionType::HasNotCount:
            return !counts;
    }
    return false;
}

// ---- what a locked quest waits for ----

void UISubQuestUnlockConditionListElem::OnRefresh() {
    if (!Source()) return;
    const AdventureConditionData& waits = *Source()->requirement;
    const bool isMet = Source()->quest->GetState() == QuestStateType::Completed;
    Show(stateComplete, isMet);
    Show(stateNotComplete, !isMet);
    if (!labelDesc) return;
    if (waits.type == AdventureConditionData_Type::IfQuestCompleted) {
        const Quest* quest = Story().QuestManager().GetQuestById(waits.refQuestId);
        // A condition that names an unknown quest shows the id it asked for, so the faulty record
        // can be found from the screen.
        labelDesc->SetText(quest ? QuestWords::CompleteCondition(quest->Data().name)
                                 : Format("NO QUEST WITH THAT ID ({0})", waits.refQuestId));
    } else if (waits.type == AdventureConditionData_Type::HasAnyEntityFlag) {
        const Ptr<Entity> entity = Story().EntityManager().GetEntityById(waits.refEntityId);
        labelDesc->SetText(
            Format(Localizer::LT("code.uisubquestunlockconditionlistelem.2"), entity ? Localizer::LT(entity->Data().name) : String(Empty)));
    } else {
        // Any other condition type is written out with its type name and the quest's name and id,
        // so the label doesn't keep the text of an earlier source.
        labelDesc->SetText(Format("알 수 없는 조건 형식: {0}, 퀘스트: {1}({2})", EnumNames(&waits.type)->NameOf(int32_t(waits.type)),
                                  Source()->quest->Data().name, Source()->quest->Data().questId));
    }
}

// ---- a quest that can be followed ----

void UIQuestChaseInfo::OnRefresh() {
    if (!Source()) return;
    // The refresh comes before the layout is answered, because the title of a chapter is looked up
    // among the running packs.
    if (SpecialQuestManager* inn = SpecialQuestManager::Instance(); inn && Source()->specialQuestGroup) inn->RefreshSimple();
    AnswerLayout([this](auto value) { return ValueOf(value); }, [this](auto condition) { return Holds(condition); });
    const Quest* target = Source()->TargetQuest();
    // The race also stays 0 when there is no picture to fill, so the lamp shows then as well.
    const int32_t race = textureGiver && target ? HostRaceOf(*target) : 0;
    // A null picture takes away the face that an earlier source may have left.
    if (textureGiver) textureGiver->SetPicture(race != 0 ? OwnLook::Face(race) : nullptr);
    Show(lamp, race == 0);
}

/// "Clean the small lamps 1/3"; empty while nothing is counted.
static String CountIn(Quest& quest) {
    String count = Empty;
    quest.ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption::OnlyInProgress,
                                                [&](const QuestObjectiveTargetContext& context) {
        const QuestObjectiveData& objective = *context.objectiveData;
        // The walk isn't stopped after a hit, so a filled count makes the later objectives pass.
        // With targets of 1 and 5, the first is skipped as uncounted and the second gives, at a
        // progress of 2, "2/5" after its text.
        if (!count.empty() || objective.activeTargetCount < 2) return;
        count = Format("{0} {1}/{2}", AdventureQuestDescTool::BuildQuestCode(quest.Data().rewardAchievementId, objective.code),
                       quest.GetObjectiveProgress(context.stepData->id, objective.id), objective.activeTargetCount);
    });
    return count;
}

FormatValue UIQuestChaseInfo::ValueOf(LabelFormatterValueType value) const {
    const UIQuestChaseSource& source = *Source();
    QuestGroup* group = source.specialQuestGroup;
    Quest* quest = source.RepQuest();
    if (value == LabelFormatterValueType::Place) return quest ? PlaceNameOf(*quest) : String(Empty);
    if (value == LabelFormatterValueType::Title) {
        // The title has three sources: without a group the quest's own heading, for a group
        // outside a chapter the group's heading, and for a chapter the name of its running pack.
        // The marked text at the end shows that no such pack was found.
        if (!group) return quest ? Names().GetCommonQuestHead(*quest) : String(Empty);
        if (!group->IsChapter()) return Names().GetSpecialQuestHead(group, nullptr);
        const SpecialQuestManager* inn = SpecialQuestManager::Instance();
        const SpecialQuestPackData* pack = inn ? inn->GetRunningQuestPackDataWithQuestGroup(group->Data().groupId) : nullptr;
        return pack ? SpecialQuestDescTool::BuildName(pack->questPackType) : String("!! NON RUNNING QUEST PACK !!");
    }
    if (value == LabelFormatterValueType::Desc) {
        if (group) return Names().GetSpecialQuestDesc(*group);
        const String count = quest ? CountIn(*quest) : String(Empty);
        // Without a quest the count is empty and is returned as it is, so the quest is not
        // dereferenced. With one, a running count goes before the general description.
        return !quest || !count.empty() ? count : Names().GetCommonQuestDesc(*quest);
    }
    return String(Empty);
}

/// Something can be done for it in the field where the party is.
static bool IsInCurrentArea(const UIQuestChaseSource& source) {
    if (source.type == UIQuestChaseSource::Type::Raid) return true;
    // A main quest is given no target here, so this condition is false for it wherever the party
    // stands.
    const Quest* quest = source.type == UIQuestChaseSource::Type::MainQuest ? nullptr : source.TargetQuest();
    if (!quest) return false;
    const int32_t current = Story().PlayContext().CurrentAreaId();
    // Sub quests and quests with steps are matched against all areas where they are live. What
    // remains has no steps and is placed by its host.
    if (source.type == UIQuestChaseSource::Type::SubQuest || !quest->Data().steps.empty())
        return Names().GetQuestLiveAreaIds(*quest).Contains(current);
    const Entity* host = FirstEntity(*quest);
    // Only the host's first location is compared, so further ones don't make the area count.
    return host && !host->Data().locations.empty() && host->Data().locations.front().areaId == current;
}

bool UIQuestChaseInfo::Holds(LabelFormatterConditionType condition) const {
    using Type = UIQuestChaseSource::Type;
    using enum LabelFormatterConditionType;
    const UIQuestChaseSource& source = *Source();
    const auto isChased = [&] {
        const Ptr<UIQuestChaseSource>& chased = QuestChaseManager::Instance().Source();
        // Compared by value and not by pointer, so a source built separately for a list can still
        // match the one being chased.
        return chased && *chased == source;
    };
    switch (condition) {
        case Always:
            return true;
        case IsSubQuest:
            return source.type == Type::SubQuest;
        case IsArealQuest:
            return source.type == Type::ArealQuest;
        case IsSpecialQuest:
            return source.type == Type::SpecialQuest;
        case IsRaid:
            return source.type == Type::Raid;
        case IsMainQuest:
            return source.type == Type::MainQuest;
        case HasDetails:
            return source.type == Type::SubQuest || source.type == Type::SpecialQuest;
        case IsChaseOn:
            return isChased();
        case IsChaseAvail:
            return source.IsAvailableInAutoPathFind();
        case IsChaseAvailAndOn:
            return source.IsAvailableInAutoPathFind() && isChased();
        case IsChaseAvailAndOff:
            return source.IsAvailableInAutoPathFind() && !isChased();
        case IsCurrentArea:
            return IsInCurrentArea(source);
        case IsChaseRunning:
            return source.IsChaseRunning();
        case IsTakenOn:
            return source.IsTakenOn();
        case IsUnderWay:
        case IsDone:
            // Both conditions need a quest that is taken on, and that test comes first because the
            // target is dereferenced after it. In WaitComplete the left side is true, which equals
            // true for IsDone and differs from the false of IsUnderWay. In other states the left
            // side is false, and IsUnderWay holds instead.
            return source.IsTakenOn() && (source.TargetQuest()->GetState() == QuestStateType::WaitComplete) == (condition == IsDone);
        default:  // each negation follows what it denies
            // IsChaseOff is 31 and asks for IsChaseOn at 30, then turns the answer round. A new
            // condition without its own case would also land here and be answered as the opposite
            // of the number below it, so give it a case unless it is such a negation.
            return !Holds(LabelFormatterConditionType(int32_t(condition) - 1));
    }
}

}  // namespace game
