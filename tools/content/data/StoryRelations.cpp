/*
 * Registers a command that looks up one name in the story and prints what it changes and what it
 * waits for. The story is read from the folder, and its quests, entities and points go into one
 * flat list of kind, number and name. DetaildRelations answers in numbers alone, so that list
 * serves twice: to find the numbers behind the wanted name, and to turn the answers back into
 * names.
 */
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "account/adventure/DetaildRelations.h"
#include "data/AdventureRecords.h"
#include "tools/content/Command.h"
#include "tools/content/data/Story.h"

namespace content {
namespace {

using namespace game;
using Element = DetaildRelations::Element;

/// What a thing of the story is called, and its number.
struct Named {
    Element element;
    int32_t id;
    std::string name;
};

const Command storyRelations("story-relations", "CONTENT NAME",
                             "prints what a quest, entity or point of the story changes, and what it waits for", [](Arguments arguments) {
                                 if (arguments.size() != 2) throw std::runtime_error("expected the folder CONTENT and a NAME");
                                 std::vector<std::string> faults;
                                 const Ptr<AdventureCoreData> story = ReadStory(arguments[0], faults);
                                 // A null story has to come with at least one fault, since the
                                 // first becomes the error's text.
                                 if (!story) throw std::runtime_error(faults[0]);

                                 std::vector<Named> all;
                                 for (const QuestGroupData& group : story->questGroupDatas)
                                     for (const QuestData& quest : group.quests) all.push_back({Element::Quest, quest.questId, quest.name});
                                 for (const EntityGroupData& group : story->entityGroupDatas)
                                     for (const EntityData& entity : group.entities)
                                         all.push_back({Element::Entity, std::abs(entity.staticEntityId), entity.name});
                                 for (const Ptr<WorldPointData>& point : story->pointDatas)
                                     all.push_back({Element::Point, point->uid, point->name});

                                 const DetaildRelations relations(*story);
                                 // Indexed by the number of an Element, so the order has to follow
                                 // that enum.
                                 constexpr const char* kinds[] = {"quest", "entity", "point"};
                                 bool isKnown = false;
                                 // Names needn't be unique: a quest and an entity of the same name
                                 // are both printed, each under its own heading.
                                 for (const Named& one : all) {
                                     if (one.name != arguments[1]) continue;
                                     isKnown = true;
                                     std::printf("%s %s\n", kinds[int(one.element)], one.name.c_str());
                                     // Asks `list` once for each thing of the story, by that
                                     // thing's kind, and compares numbers within the kind alone.
                                     // So quest 5 isn't taken for entity 5, and a number that
                                     // belongs to nothing in `all` prints no line.
                                     const auto print = [&](const char* title, auto list) {
                                         for (const Named& other : all)
                                             for (const int32_t id : list(other.element))
                                                 if (id == other.id)
                                                     std::printf("  %s %s %s\n", title, kinds[int(other.element)], other.name.c_str());
                                     };
                                     print("changes", [&](Element what) { return relations.Modified(one.element, one.id, what); });
                                     print("waits for", [&](Element what) { return relations.ListenedTo(one.element, one.id, what); });
                                 }
                                 if (!isKnown) throw std::runtime_error("the story has no " + arguments[1]);
                                 return 0;
                             });

}  // namespace
}  // namespace content
