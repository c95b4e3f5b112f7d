/*
 * Lets the adventure tests play a story from JSON text and read back what its entities did. Begin
 * parses the text into the story record, hands it with the account to the shared system and then
 * sets the recording handler. Events that a test raises on E or on the system come to the handler
 * as begin, action and end calls, and Log gives them back as one line of text. With waits set, an
 * action stays open until the test calls Answer.
 */
#pragma once

#include <gtest/gtest.h>

#include "account/adventure/AdventureConditionChecker.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/AdventureNames.h"
#include "engine/app/Application.h"
#include "engine/json/Json.h"
#include "engine/record/RecordJson.h"
#include "engine/render/Renderer.h"
#include "tests/team/AccountFixture.h"

namespace game {

/// Does nothing but remember. While `waits`, answers are kept for the test to give.
class FakeActionHandler : public IEntityActionHandler {
public:
    bool OnBeginEntityBehavior(Entity& entity, const EntityBehaviorData& behavior) override {
        log.push_back("begin " + entity.Data().name + "." + behavior.name);
        return !refuses;
    }
    void OnEndEntityBehavior(Entity& entity, const EntityBehaviorData& behavior, bool stopped) override {
        log.push_back((stopped ? "stop " : "end ") + entity.Data().name + "." + behavior.name);
    }
    void OnEntityAction(const EntityActionHandlerContext& context, const IEntityActionHandlerCallback& callback) override {
        log.push_back("do " + context.behavior->name + " " + std::to_string(context.curActionIdx));
        if (waits) answers.push_back(callback);
        else callback(IEntityActionHandlerResult::Ok);
    }
    // The oldest answer is taken out before it is given, because giving it may start the next
    // action, which pushes into the same list.
    void Answer(IEntityActionHandlerResult result = IEntityActionHandlerResult::Ok) {
        const IEntityActionHandlerCallback answer = answers.front();
        answers.erase(answers.begin());
        answer(result);
    }
    // Log forgets what it returns, so an expectation sees only what has happened since the last
    // call.
    std::string Log() {
        std::string all;
        for (const std::string& line : log) all += (all.empty() ? "" : ", ") + line;
        log.clear();
        return all;
    }

    bool refuses = false, waits = false;
    std::vector<IEntityActionHandlerCallback> answers;
    std::vector<std::string> log;
};

/// A client whose story it is. To be named before the fixture: the story belongs to him.
struct WithClient {
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
};

/// A story that the test writes down as authors do.
class AdventureFixture : public AccountFixture {
protected:
    // The body runs before the members go, so the system is ended while the handler it points to
    // still lives. One test has ended it already by then.
    ~AdventureFixture() override { AdventureMainSystem::DestroySystem(); }

    static Ptr<AdventureCoreData> Story(std::string_view text) {
        String error;
        const Ptr<const Json> json = Json::Parse(text, &error);
        const auto story = std::make_shared<AdventureCoreData>();
        // The failure is noted, yet an empty story is returned, so Begin never gets a null one.
        if (!json) {
            ADD_FAILURE() << error;
            return story;
        }
        const AdventureNames names(*json);
        std::vector<JsonProblem> problems;
        ReadJson(*json, AdventureCoreData::Type, story.get(), &problems);
        for (const JsonProblem& problem : problems) ADD_FAILURE() << problem.where << ": " << problem.what;
        return story;
    }
    void Begin(std::string_view text) { Begin(Story(text)); }
    void Begin(const Ptr<AdventureCoreData>& story) {
        system.Init(story, account, nullptr);
        system.SetEntityActionHandler(&handler);
    }
    // The lookup's result is used unchecked: the id has to be one of the story's own.
    Entity& E(int32_t id) { return *system.EntityManager().GetEntityById(id); }
    Quest& Q(int32_t id) { return *system.QuestManager().GetQuestById(id); }

    FakeActionHandler handler;
    AdventureMainSystem& system = AdventureMainSystem::Instance();
    Ptr<AdventureSchema> account = std::make_shared<AdventureSchema>();
};

}  // namespace game
