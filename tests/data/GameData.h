/*
 * Puts a full set of game data into BalanceManager for as long as a GameData object lives, either
 * written down in the test or read from the content folder. Both ways build a dictionary of
 * records by container name and pass it to Register. The manager is shared by the whole process,
 * so two living objects would get in each other's way.
 */
#pragma once

#include <gtest/gtest.h>

#include <initializer_list>

#include "data/BalanceManager.h"
#include "engine/record/RecordJson.h"

namespace game {

/// Registers game data for the length of a test: containers as a test writes them down, all others empty.
///
///     GameData data{{"SkillBalanceData", R"({"skillDataMap": {"7": {"skillId": 1}}})"}};
class GameData {
public:
    // The container must be one of the names the manager lists, as it is looked up without a
    // check. The JSON is read during construction and needn't live longer.
    struct Rows {
        const char* container;
        std::string_view json;
    };

    GameData(std::initializer_list<Rows> rows = {}) {
        Dict<String, Ptr<void>> set;
        // Creates all containers first, so the set is complete whatever the test gives.
        for (const String& name : BalanceManager::GetFileNames()) set.Add(name, RecordType::Find(name)->create());
        for (const Rows& container : rows) {
            String error;
            const Ptr<const Json> json = Json::Parse(container.json, &error);
            EXPECT_TRUE(json) << error;
            std::vector<JsonProblem> problems;
            // JSON that doesn't parse leaves the container empty and fails the test, and so does
            // each problem found while reading.
            if (json) ReadJson(*json, *RecordType::Find(container.container), set.Find(container.container)->get(), &problems);
            for (const JsonProblem& problem : problems)
                ADD_FAILURE() << container.container << ": " << problem.where << ": " << problem.what;
        }
        Register(set);
    }
    /// The world as players meet it.
    static GameData World() {
        // This registers an empty set first, which the Register call below replaces with the
        // loaded one.
        GameData data;
        Dict<String, Ptr<void>> set;
        for (const String& name : BalanceManager::GetFileNames()) {
            String error;
            // The path is relative, so tests that use this must run from the directory that holds
            // content.
            const Ptr<const Json> json = Json::Load("content/data/" + name + ".json", &error);
            EXPECT_TRUE(json) << error;
            const Ptr<void> record = RecordType::Find(name)->create();
            if (json) ReadJson(*json, *RecordType::Find(name), record.get());
            set.Add(name, record);
        }
        data.Register(set);
        return data;
    }
    // Takes over the duty to reset. Without clearing the flag in the source, its destructor would
    // throw away the data the new object stands for.
    GameData(GameData&& other) : registered(std::exchange(other.registered, false)) {}
    ~GameData() {
        if (registered) BalanceManager::Reset();
    }

private:
    void Register(const Dict<String, Ptr<void>>& set) {
        String wrong;
        // The flag follows the outcome, so the destructor resets only after a registration that
        // succeeded.
        registered = BalanceManager::RegisterBalanceDatas(set, wrong);
        EXPECT_TRUE(registered) << wrong;
    }
    bool registered = false;
};

}  // namespace game
