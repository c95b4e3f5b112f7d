/*
 * Turns the story's JSON into records, proves that they survive the game's binary file, and lists
 * as text whatever would break while playing. ReadStory does the reading and the round trip;
 * CheckStory hands its result to a Rules object, whose methods append to one shared list of
 * faults. The checker plays the story only when both have found nothing. The numbers of groups,
 * quests, steps, entities and points are compared by name with a kept file, which the story-ids
 * command extends and the checker only reads.
 */
#include "tools/content/data/Story.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <map>
#include <set>

#include "account/adventure/AdventureFile.h"
#include "account/adventure/AdventureNames.h"
#include "data/AdventureRecords.h"
#include "engine/json/Json.h"
#include "engine/record/Copy.h"
#include "engine/record/RecordJson.h"
#include "tools/content/Command.h"
#include "tools/content/WriteFile.h"

namespace content {
namespace {

using namespace game;

constexpr const char* StoryFile = "/data/AdventureCoreData.json";
constexpr const char* IdsFile = "/data/adventure-ids.json";

/// The way to the first value that differs, for people. Empty when none does.
std::string Difference(const Type& type, const void* a, const void* b, const std::string& where) {
    // Past this line something differs, so the result is a place unless where is empty and nothing
    // deeper is found. The search goes down as far as it can and stops at the first difference,
    // giving a path such as ".questGroupDatas[2].quests[0].name".
    if (SameValue(type, a, b)) return {};
    const RecordType* record = type.kind == Kind::Record || type.kind == Kind::RecordPtr ? type.record : nullptr;
    if (record) {
        if (type.ptr) a = type.ptr->get(a), b = type.ptr->get(b);
        for (const Member& member : record->members)
            if (const std::string found = Difference(*member.type, member.In(a), member.In(b), where + "." + member.name); !found.empty())
                return found;
    }
    // Only lists of equal length are compared item by item. With lengths 3 and 4 the list itself
    // is the answer, since one inserted item would make every later pair look different.
    if (type.kind == Kind::List && type.list->size(a) == type.list->size(b))
        for (size_t i = 0; i < type.list->size(a); ++i)
            if (const std::string found = Difference(*type.element, type.list->at(const_cast<void*>(a), i),
                                                     type.list->at(const_cast<void*>(b), i), where + "[" + std::to_string(i) + "]");
                !found.empty())
                return found;
    // Reached by plain values, by lists of unequal length, and by anything whose parts show no
    // difference of their own.
    return where;
}

// When the file can't be loaded the result is empty, and Rules::Ids then reports every name in the
// story as new.
StoryIds ReadIds(const std::string& source) {
    StoryIds ids;
    if (const Ptr<const Json> json = Json::Load(source + IdsFile))
        for (const Json& id : *json) ids.Add(id.Name(), id.Int());
    return ids;
}

const Checker story("story", [](const std::string& source) {
    std::vector<std::string> faults;
    // These faults already name their file, so only those of CheckStory and PlayStory get the
    // prefix "story: " below.
    const Ptr<AdventureCoreData> data = ReadStory(source, faults);
    if (!data) return faults;
    // Keeps its defaults when its file doesn't load, and is passed on all the same, so
    // Rules::Packs runs in either case.
    SpecialQuestBalanceData packs;
    if (const Ptr<const Json> json = Json::Load(source + "/data/SpecialQuestBalanceData.json"))
        ReadJson(*json, SpecialQuestBalanceData::Type, &packs);
    for (std::string& fault : CheckStory(*data, ReadIds(source), &packs)) faults.push_back("story: " + std::move(fault));
    // Playing comes last and needs a story without faults, including those that ReadStory found: a
    // broken reference or a ring of flags would only show up again there, less clearly.
    if (faults.empty())
        for (std::string& fault : PlayStory(data)) faults.push_back("story: " + std::move(fault));
    return faults;
});

const Command storyIds("story-ids", "CONTENT", "remembers the numbers of what is new in the story; from then on they stay",
                       [](Arguments arguments) {
                           if (arguments.size() != 1) throw std::runtime_error("expected the folder CONTENT");
                           RememberStoryIds(arguments[0]);
                           return 0;
                       });

const Command storyText("story", "FILE", "prints the game's story file with the names that its authors write", [](Arguments arguments) {
    if (arguments.size() != 1) throw std::runtime_error("expected one FILE");
    std::ifstream in(arguments[0], std::ios::binary);
    // The empty braces are the iterator for the end of the stream, so the whole file is read, zero
    // bytes included.
    const std::string bytes{std::istreambuf_iterator<char>(in), {}};
    const Ptr<AdventureCoreData> data =
        AdventureTool::FileHandler::LoadFromServerData({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    if (!data) throw std::runtime_error(arguments[0] + " is no story");
    // Nothing mentions this object again: it works by being alive while WriteJson runs, so it has
    // to be made before the writing and stay in this scope.
    const AdventureNames names(*data);
    JsonWriter writer("\n");
    WriteJson(writer, AdventureCoreData::Type, data.get(), true);
    std::puts(writer.Result().c_str());
    return 0;
});

// ---- rules ----

class Rules {
public:
    // Flattens the groups into one list of pointers. The story is neither copied nor owned, so it
    // must outlive this object and its entity lists must not change meanwhile.
    Rules(const AdventureCoreData& story) : story(story) {
        for (const EntityGroupData& group : story.entityGroupDatas)
            for (const EntityData& entity : group.entities) entities.push_back(&entity);
    }

    // Good for one call, as the list of faults is moved out at the end. The order of the calls is
    // the order of the report; without packs their rules are left out.
    std::vector<std::string> Faults(const StoryIds& kept, const SpecialQuestBalanceData* packs) {
        Ids(kept);
        for (const QuestGroupData& group : story.questGroupDatas) Group(group);
        Offers();
        Conditions();
        FlagsThatNeverRest();
        Cameras();
        Points();
        if (packs) Packs(*packs);
        return std::move(faults);
    }

private:
    void Fault(const std::string& what, const std::string& where) { faults.push_back(where + ": " + what); }

    template <class F>
    void EachAction(F each) const {
        for (const EntityData* entity : entities)
            for (const EntityBehaviorData& behavior : entity->behaviors)
                for (const EntityActionData& action : behavior.actions) each(*entity, behavior, action);
    }

    // Checks the numbers twice: against each other within the story, then against the kept ones in
    // both directions.
    void Ids(const StoryIds& kept) {
        // Keyed by kind and number, so group 5 and quest 5 get along, while two quests with number
        // 5 collide even in different groups.
        std::set<std::pair<std::string, int32_t>> seen;
        const auto once = [&](const char* kind, int32_t id, const String& name) {
            // The brackets in kind + (" " + name) are needed: kind + " " would add two char
            // pointers, which doesn't compile.
            if (!seen.emplace(kind, id).second) Fault("another has its number " + std::to_string(id), kind + (" " + name));
            if (id == 0) Fault("number 0 means none", kind + (" " + name));
        };
        for (const QuestGroupData& group : story.questGroupDatas) {
            once("group", group.groupId, group.name);
            for (const QuestData& quest : group.quests) once("quest", quest.questId, quest.name);
        }
        for (const EntityData* entity : entities) {
            once("entity", entity->staticEntityId, entity->name);
            if (entity->staticEntityId < 0) Fault("numbers below 0 are made while playing", "entity " + entity->name);
        }
        const StoryIds now = IdsOf(story);
        // A renamed quest gives two faults: with "quest A" kept as 7 and the story now saying
        // "quest B" with 7, A is gone here and B is new in the loop below.
        for (const auto& [name, id] : kept) {
            const int32_t* found = now.Find(name);
            if (!found) Fault("is gone, and players' progress with it", name);
            else if (*found != id) Fault("was number " + std::to_string(id) + ": players' progress would be lost", name);
        }
        for (const auto& [name, id] : now)
            if (!kept.Contains(name)) Fault("is new: run `content story-ids`, so that its number stays", name);
    }

    void Group(const QuestGroupData& group) {
        // Lives for the whole group, unlike the set of steps, which starts afresh with each quest:
        // two quests may both have a step 1, but not both an objective 1.
        std::set<int32_t> objectives;
        for (const QuestData& quest : group.quests) {
            std::set<int32_t> steps;
            for (const QuestStepData& step : quest.steps) {
                const std::string where = "quest " + quest.name + ", step " + std::to_string(step.id);
                // A number of 0 or below is never put into the set, so it is reported for what it
                // is and not as a duplicate.
                if (step.id <= 0 || !steps.insert(step.id).second) Fault("a step needs a number of its own above 0", where);
                for (const QuestObjectiveData& objective : step.objectives) {
                    if (objective.id < 1 || objective.id > 32767) Fault("objectives have numbers from 1 to 32767", where);
                    if (!objectives.insert(objective.id).second)
                        Fault("objective " + std::to_string(objective.id) + " stands twice in its group: old progress would count for it",
                              where);
                    // The size becomes an int so that the comparison with count stays signed. 0 of
                    // 0 passes, 3 of 2 fails for want of targets, and 5 of 33 fails because of the
                    // 33.
                    const int count = objective.activeTargetCount, targets = int(objective.targets.size());
                    if (count < 0 || count > QuestObjectiveData::MaxActiveTargets || count > targets || targets > 32)
                        Fault(std::to_string(count) + " of " + std::to_string(targets) + " targets: at most 16 of 32 can be active", where);
                    for (const QuestObjectiveTargetData& target : objective.targets) {
                        // One fault per target at most: the template is looked up only for a
                        // DynamicEntity.
                        if (target.type != QuestObjectiveTargetData_Type::DynamicEntity)
                            Fault("nothing ends a target that always stands there", where);
                        else if (const EntityData* made = Entity(target.refEntityId); !made || !made->isTemplate)
                            Fault("a target has no template to be made from", where);
                    }
                }
            }
        }
    }

    // Null when no entity has the number. When several have it the first one counts; Ids reports
    // the others.
    const EntityData* Entity(int32_t id) const {
        const auto found = std::ranges::find(entities, id, &EntityData::staticEntityId);
        return found == entities.end() ? nullptr : *found;
    }

    /// A quest begins by itself only at the moment in which the one before it ends, and only when it is not locked then.
    void Offers() {
        // Kept apart because the actions do different things: the first set holds quests that
        // somebody hands out, the second those whose battle somebody opens. Both are filled from
        // all entities before any quest is judged.
        std::set<int32_t> offered, fought;
        EachAction([&](const EntityData&, const EntityBehaviorData&, const EntityActionData& action) {
            if (action.type == EntityActionType::AcceptQuest || action.type == EntityActionType::ShowQuestAcceptancePopup)
                offered.insert(action.refQuestId);
            if (action.type == EntityActionType::ShowAdventureEntryPopup) fought.insert(action.refQuestId);
        });
        for (const QuestGroupData& group : story.questGroupDatas)
            for (const QuestData& quest : group.quests) {
                // The address tells the first quest of a group, which has none before it to set it
                // off. In a group A, B, C where only C has requirements, A and C must be offered,
                // while B simply follows A.
                const bool mayWait = &quest == group.quests.data() || !quest.requirements.empty();
                if (!quest.steps.empty() && mayWait && !offered.contains(quest.questId))
                    Fault("nobody offers it, and it may be locked when its turn comes", "quest " + quest.name);
                // Without steps there is nothing to do anew, so only the old victory would count.
                // Quests without steps are exempt from the rule above.
                if (quest.steps.empty() && group.type == QuestGroupData_Type::SpecialQuest && fought.contains(quest.questId))
                    Fault("comes again, but is done as soon as its battle was ever won: give it a step with a battle",
                          "quest " + quest.name);
            }
    }

    /// Else the company walks out of a picture that stays where somebody spoke.
    void Cameras() {
        for (const EntityData* entity : entities)
            for (const EntityBehaviorData& behavior : entity->behaviors) {
                // Gives the place of the last such action, counted from 1: searching backwards
                // through 4 actions and finding it at index 2 gives 3.
                const auto last = [&](EntityActionType type) {
                    const auto found = std::ranges::find(behavior.actions.rbegin(), behavior.actions.rend(), type, &EntityActionData::type);
                    return behavior.actions.rend() - found;  // 0: none
                };
                // Compares the last taking with the last giving back, for each kind of camera use
                // by itself. Taken at 2 and released at 4 is fine, taken again at 5 is a fault;
                // with neither, 0 > 0 is false, and a release alone passes.
                if (last(EntityActionType::SetupCustomCamera) > last(EntityActionType::ReleaseCustomCamera) ||
                    last(EntityActionType::AcquireCameraTarget) > last(EntityActionType::ReleaseCameraTarget))
                    Fault("takes the camera and never gives it back", "entity " + entity->name + ", " + behavior.name);
            }
    }

    void Conditions() {
        // Walks one flat list in which blocks are marked by enter and leave entries; depth is the
        // number of blocks still open.
        const auto all = [&](const List<AdventureConditionData>& conditions, const std::string& where) {
            int depth = 0;
            for (const AdventureConditionData& condition : conditions) {
                using enum AdventureConditionData_Type;
                if (condition.type == BlockEnterAll || condition.type == BlockEnterAny) ++depth;
                // Stops with depth at -1, so that the test after the loop reports it. Counting on
                // would let a leave followed by an enter end at 0 and pass.
                if (condition.type == BlockLeave && --depth < 0) break;
                if (condition.type == All || condition.type == Any || condition.type == RaidEverCleared)
                    Fault(std::string("nobody can decide ") + EnumNames(&condition.type)->NameOf(int32_t(condition.type)), where);
            }
            if (depth != 0) Fault("blocks of conditions don't close as they open", where);
        };
        for (const QuestGroupData& group : story.questGroupDatas)
            for (const QuestData& quest : group.quests) all(quest.requirements, "quest " + quest.name);
        for (const EntityData* entity : entities) {
            // Generic because the six lists hold different types; all they need in common is a
            // member conditions.
            const auto each = [&](const auto& list) {
                for (const auto& item : list) all(item.conditions, "entity " + entity->name);
            };
            each(entity->lifetimes);
            each(entity->appearances);
            each(entity->locations);
            each(entity->animations);
            each(entity->behaviors);
            each(entity->timers);
        }
    }

    /// Behaviours that set flags because flags were set may call each other for ever.
    void FlagsThatNeverRest() {
        // A node of a graph: a behaviour that a flag event starts. next holds indexes into
        // reactions, one for each action that may start another behaviour, or this one again.
        struct Reaction {
            const EntityData* entity;
            const EntityBehaviorData* behavior;
            std::vector<size_t> next;
            int visit = 0;  // 1: on the way, 2: done
        };
        std::vector<Reaction> reactions;
        for (const EntityData* entity : entities)
            for (const EntityBehaviorData& behavior : entity->behaviors)
                if (AdventureEventTypeExtension::IsEntityFlagEvent(behavior.evt.type)) reactions.push_back({entity, &behavior, {}});
        // Names the event that an action sets off. All other actions give None, which leads
        // nowhere as long as IsEntityFlagEvent turns None down above.
        const auto raised = [](EntityActionType type) {
            switch (type) {
                case EntityActionType::SetEntityFlag:
                    return AdventureEventType::OnSetEntityFlag;
                case EntityActionType::UnsetEntityFlag:
                    return AdventureEventType::OnUnsetEntityFlag;
                case EntityActionType::SetEntityLocalFlag:
                    return AdventureEventType::OnSetEntityLocalFlag;
                case EntityActionType::UnsetEntityLocalFlag:
                    return AdventureEventType::OnUnsetEntityLocalFlag;
                default:
                    return AdventureEventType::None;
            }
        };
        // 0 stands for the entity itself, which is a different one on each side. An action of
        // entity 7 with 0 and an event of entity 9 that names 7 both come out as 7 and match.
        const auto idOr = [](int32_t id, const EntityData* self) { return id ? id : self->staticEntityId; };
        // The list must be complete by now, as the links are indexes into it and walk holds
        // references to its items. Conditions of behaviours aren't considered, so a ring that a
        // condition would stop is reported as well.
        for (Reaction& from : reactions)
            for (const EntityActionData& action : from.behavior->actions)
                for (size_t i = 0; i < reactions.size(); ++i) {
                    const AdventureEventData& evt = reactions[i].behavior->evt;
                    // Every bit that the event waits for must be among those of the action: an
                    // action with 3 starts an event on 1, since 3 & 1 is 1, but an action with 1
                    // doesn't start an event on 3.
                    if (raised(action.type) == evt.type &&
                        idOr(action.refEntityId, from.entity) == idOr(evt.refEntityId, reactions[i].entity) &&
                        (evt.entityFlag & action.entityFlag) == evt.entityFlag)
                        from.next.push_back(i);
                }
        // Goes depth first and gets itself as an argument, since a lambda can't name itself. With
        // A leading to B and B to A, both are at 1 when B looks at A, and the fault names A.
        const auto walk = [&](auto& self, Reaction& reaction) -> void {
            reaction.visit = 1;
            for (const size_t i : reaction.next) {
                if (reactions[i].visit == 1)
                    Fault("its flags lead back to itself, and would for ever",
                          "entity " + reactions[i].entity->name + ", " + reactions[i].behavior->name);
                else if (reactions[i].visit == 0) self(self, reactions[i]);
            }
            // Done, no longer on the way: arriving here again by another path is no ring, and
            // nothing behind it needs a second walk.
            reaction.visit = 2;
        };
        // Starts from each one not yet reached, because the graph may fall into separate pieces.
        for (Reaction& reaction : reactions)
            if (reaction.visit == 0) walk(walk, reaction);
    }

    void Points() {
        // Only areas with a Field point get an entry, so an area without one isn't reported by
        // this rule.
        std::map<int32_t, int32_t> first;  // open order, by area
        for (const Ptr<WorldPointData>& point : story.pointDatas)
            if (point->pointType == WorldPointType::Field) {
                // The first point of an area enters its order, later ones can only lower it.
                // Orders 3, 0, 2 end at 0 and pass; 2 and 1 end at 1 and are reported.
                const auto [area, isNew] = first.emplace(point->areaId, point->openOrder);
                if (!isNew) area->second = std::min(area->second, point->openOrder);
            }
        for (const auto& [area, order] : first)
            if (order != 0)
                Fault("its points open from " + std::to_string(order) + " on: from 0, or none ever will", "area " + std::to_string(area));
        if (first.empty()) Fault("has no point to begin with", "the world map");
        if (story.areaDatas.empty()) Fault("has no area to begin in", "the world map");
    }

    void Packs(const SpecialQuestBalanceData& data) {
        for (const Ptr<SpecialQuestPackData>& pack : data.questPacks)
            for (const Ptr<SpecialQuestGroupData>& slot : pack->questGroups) {
                const std::string where = "pack " + std::to_string(pack->questPackType);
                int possible = 0;
                for (const Ptr<SpecialQuestCandidateData>& candidate : slot->candidates) {
                    // Adds 1 for each candidate that can be drawn at all. With chances 50, 50 and
                    // 0 and a pickNum of 3 the slot is reported as picking 3 of 2.
                    possible += candidate->chance > 0;
                    if (std::ranges::find(story.questGroupDatas, candidate->questName, &QuestGroupData::name) ==
                        story.questGroupDatas.end())
                        Fault("there is no quest group " + candidate->questName, where);
                }
                if (possible < slot->pickNum) Fault("it picks " + std::to_string(slot->pickNum) + " of " + std::to_string(possible), where);
                // With a single pick no two candidates are ever out together from this slot, so
                // their things may share a place.
                if (slot->pickNum > 1) ThingsOf(*slot);
            }
    }

    /// Errands of one list are done together: what one of them asks for would lie within what another does.
    void ThingsOf(const SpecialQuestGroupData& slot) {
        constexpr float Apart = 2;
        // The targets seen so far, each with its quest. Each new target is compared with these and
        // then added, so a pair is looked at once.
        std::vector<std::pair<const QuestObjectiveTargetData*, const QuestData*>> known;
        for (const Ptr<SpecialQuestCandidateData>& candidate : slot.candidates) {
            const auto group = std::ranges::find(story.questGroupDatas, candidate->questName, &QuestGroupData::name);
            // Packs has already reported a name without a group.
            if (group == story.questGroupDatas.end()) continue;
            for (const QuestData& quest : group->quests)
                for (const QuestStepData& step : quest.steps)
                    for (const QuestObjectiveData& objective : step.objectives)
                        for (const QuestObjectiveTargetData& target : objective.targets) {
                            // Targets of one quest may lie together, but two quests of the same
                            // group may not. Height is ignored: (10, 4) and (11, 5) are about 1.41
                            // apart and reported, (10, 4) and (12, 4) are exactly 2 apart and
                            // pass.
                            for (const auto& [other, others] : known)
                                if (others != &quest && other->areaId == target.areaId &&
                                    std::hypot(other->x - target.x, other->z - target.z) < Apart)
                                    Fault("something of quest " + others->name + " lies there, too", "quest " + quest.name);
                            known.emplace_back(&target, &quest);
                        }
        }
    }

    const AdventureCoreData& story;
    std::vector<const EntityData*> entities;
    std::vector<std::string> faults;
};

}  // namespace

// Null only when the JSON can't be loaded, and then there is a fault that says why. Otherwise the
// data comes back even with faults, so a caller that needs a sound story has to look at both.
Ptr<AdventureCoreData> ReadStory(const std::string& source, std::vector<std::string>& faults) {
    String error;
    const Ptr<const Json> json = Json::Load(source + StoryFile, &error);
    if (!json) {
        faults.push_back(error);
        return nullptr;
    }
    const auto data = std::make_shared<AdventureCoreData>();
    {
        // The block ends the life of names as soon as the reading is over, before anything is
        // saved.
        const AdventureNames names(*json);
        std::vector<JsonProblem> problems;
        ReadJson(*json, AdventureCoreData::Type, data.get(), &problems);
        for (const JsonProblem& problem : problems) faults.push_back("data/AdventureCoreData.json: " + problem.where + ": " + problem.what);
    }
    try {  // what a type has no use for doesn't get into the file
        // A value that Save leaves out comes back as the default and so differs from what was
        // read. Only the first such place is reported; the next shows once that one is gone.
        const Ptr<AdventureCoreData> stored = AdventureTool::FileHandler::LoadFromServerData(AdventureTool::FileHandler::Save(*data));
        if (!stored) faults.push_back("data/AdventureCoreData.json can't be stored");
        else if (const std::string lost = Difference(*TypeOf<AdventureCoreData>(), data.get(), stored.get(), ""); !lost.empty())
            faults.push_back("data/AdventureCoreData.json: " + lost.substr(1) + " means nothing there");
    } catch (const AdventureFile::Error& wrong) {
        faults.push_back(std::string("data/AdventureCoreData.json: ") + wrong.what());
    }
    return data;
}

// The key is the kind and the name, so a quest and an entity may share a name. These keys are what
// the kept file holds, and changing their form would make every kept number look gone.
StoryIds IdsOf(const AdventureCoreData& story) {
    StoryIds ids;
    for (const QuestGroupData& group : story.questGroupDatas) {
        ids.Add("group " + group.name, group.groupId);
        for (const QuestData& quest : group.quests) {
            ids.Add("quest " + quest.name, quest.questId);
            // Steps have no name and go by their place. Putting a step with number 3 before steps
            // 1 and 2 makes place 0 change from 1 to 3 and place 1 from 2 to 1, so Ids reports
            // both; a step added at the end is merely new.
            int number = 0;
            for (const QuestStepData& step : quest.steps) ids.Add("step " + quest.name + " " + std::to_string(number++), step.id);
        }
    }
    for (const EntityGroupData& group : story.entityGroupDatas)
        for (const EntityData& entity : group.entities)
            if (!entity.isTemplate) ids.Add("entity " + entity.name, entity.staticEntityId);
    for (const Ptr<WorldPointData>& point : story.pointDatas) ids.Add("point " + point->name, point->uid);
    return ids;
}

void RememberStoryIds(const std::string& source) {
    std::vector<std::string> faults;
    const Ptr<AdventureCoreData> data = ReadStory(source, faults);
    // There is a first fault here, as ReadStory adds one before it returns null.
    if (!data) throw std::runtime_error(faults[0]);
    // Starts from what is kept, so names that have left the story stay in the file and Ids goes on
    // reporting them.
    StoryIds ids = ReadIds(source);
    for (const auto& [name, id] : IdsOf(*data)) ids.Add(name, id);
    std::string text = "{";  // a line for each, as in all files of rows
    // A size above 1 means that a row already follows the opening brace, so the comma goes before
    // each row but the first and none is left over at the end.
    for (const auto& [name, id] : ids) text += (text.size() > 1 ? ",\n\"" : "\n\"") + name + "\": " + std::to_string(id);
    WriteFile(source + IdsFile, text + "\n}\n");
}

// Makes new Rules for each call, since Faults empties them. A null packs leaves out the rules
// about packs.
std::vector<std::string> CheckStory(const AdventureCoreData& story, const StoryIds& kept, const SpecialQuestBalanceData* packs) {
    return Rules(story).Faults(kept, packs);
}

}  // namespace content
