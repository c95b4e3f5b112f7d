/*
 * Plays the same battles twice, once running the commands directly and once copying each through a
 * Letter into a fresh command, and demands equal hashes. Postman is linked to the actors and
 * receives the commands of a step. When it writes, Travel is called twice with one Letter: on the
 * original to store the fields by name, then on the fresh command to fill them in.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>
#include <variant>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/skill/CmdKinds.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

/// What a command says of itself, by name; read back in the same way.
class Letter : public CmdArchive {
public:
    bool isReading = false;
    void Field(std::string_view name, int32_t& value) override { Keep(name, value); }
    void Field(std::string_view name, int64_t& value) override { Keep(name, value); }
    void Field(std::string_view name, float& value) override { Keep(name, value); }
    void Field(std::string_view name, bool& value) override { Keep(name, value); }
    void Field(std::string_view name, String& value) override { Keep(name, value); }
    void Field(std::string_view name, Ref<IActor>& value) override { Keep(name, value); }
    // The # keeps the count of a list apart from a field of the same name. While reading, the
    // written number is returned, so the receiver learns the size from the letter.
    size_t Count(std::string_view name, size_t count) override {
        auto number = int64_t(count);
        Keep(std::string(name) + "#", number);
        return size_t(number);
    }
    void Enter(std::string_view name, size_t index) override { path.push_back(std::string(name) + std::to_string(index) + "."); }
    void Leave() override { path.pop_back(); }

private:
    // The key is the path and the name, so damage in entry 2 of hits is hits2.damage. A name
    // written twice, or read without being written, fails the test; reading it as another type
    // makes std::get throw.
    template <class T>
    void Keep(std::string_view name, T& value) {
        std::string key;
        for (const std::string& part : path) key += part;
        key += name;
        if (!isReading) EXPECT_TRUE(values.emplace(key, value).second) << key << " is said twice";
        else if (const auto known = values.find(key); known != values.end()) value = std::get<T>(known->second);
        else ADD_FAILURE() << "nobody has said " << key;
    }
    std::map<std::string, std::variant<int32_t, int64_t, float, bool, String, Ref<IActor>>> values;
    std::vector<std::string> path;
};

/// Takes what fighters have done in a step, and does it: the commands themselves, or what has arrived of them.
struct Postman : BattleLink {
    explicit Postman(bool writes) : writes(writes) {}
    bool HasControl(const IActor&) const override { return true; }
    void Send(IActor& actor, std::span<ActorCmd* const> commands) override {
        // A derived struct can take the address of OnRun where outside code can't. The call is
        // still virtual and reaches the command's own version.
        struct Anyone : ActorCmd {
            static void Do(ActorCmd& command) { (command.*(&Anyone::OnRun))(); }
        };
        for (ActorCmd* command : commands) {
            kinds.insert(command->Order());
            if (!writes) {
                Anyone::Do(*command);
                continue;
            }
            Letter letter;
            command->Travel(letter);
            letter.isReading = true;
            ActorCmd* arrived = CmdKinds::Pop(command->Order(), &actor);
            ASSERT_TRUE(arrived) << int32_t(command->Order());
            arrived->Travel(letter);
            arrived->Run();
        }
    }
    bool writes;
    std::set<CmdArgType> kinds;
};

/// What isn't said of a command is missed by the battle sooner or later.
TEST(CommandTravel, ABattleGoesTheSameWayWhenEveryCommandIsWrittenAndReadBack) {
    const BattleContent content;
    std::set<CmdArgType> kinds;
    for (const int32_t stage : {101120, 105060, 300090}) {
        uint64_t hashes[2];
        for (const bool writes : {false, true}) {
            // Made before the battle and so destroyed after it, since the actors are given a
            // pointer to it.
            Postman post(writes);
            BattleRunner battle(stage, 5);
            const auto bind = [&post](IActor& actor) { actor.SetLink(&post); };
            for (const auto& actor : ActorManager::Instance().Actors()) bind(*actor);
            ActorManager::Instance().ActorAdded.Add(bind);
            while (battle.Result() == BattleResult::None && battle.Seconds() < 60) battle.Step();
            hashes[writes] = battle.Hash();
            kinds.insert(post.kinds.begin(), post.kinds.end());
        }
        EXPECT_EQ(hashes[0], hashes[1]) << stage;
    }
    // Guards the comparison: if few kinds of command were played, equal hashes would show little.
    EXPECT_GT(kinds.size(), 12u);
}

}  // namespace
}  // namespace game
