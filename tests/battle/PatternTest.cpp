/*
 * Checks how a boss works through the list of pattern entries in the record of his race. Play
 * writes a pattern into the balance data, builds a Character with the Tricks skills and an
 * AISystem, and steps it until the asked number of turns has passed, noting the type and length of
 * each. The test compares that text with the expected one. Behaviour trees come through a static
 * hook, which the fixture sets and clears again.
 */
#include <cmath>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/mind/AISystem.h"
#include "battle/rules/skill/Skill.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

using State = AnimationStateType;

/// Has two skills: one ready, which may be broken off, and one that costs more than anybody has.
struct Tricks : ISkillSystem {
    void Init(IActor& actor) override {
        dear.mpCost = 1000;
        ready = std::make_unique<Skill>(actor, cheap, 1);
        ready->SetCancelable(State::Skill1, State::Stay1);
        never = std::make_unique<Skill>(actor, dear, 1);
    }
    Skill* GetBindingSkill(State state) const override {
        return state == State::Skill1 ? ready.get() : state == State::Skill2 ? never.get() : nullptr;
    }
    // Declared before the skills that are made from them, so they are destroyed after them.
    SkillData cheap, dear;
    std::unique_ptr<Skill> ready, never;
};

class PatternTest : public GameFixture {
protected:
    PatternTest() {
        // The path is relative, so the tests have to run from the directory that holds content.
        BehaviorTree::load = [](const String& name) { return Json::Load("content/tree/" + name + ".json"); };
        ActorManager::Instance().Playable = true;
    }
    ~PatternTest() override { BehaviorTree::load = nullptr; }

    /// What he does, and for how many seconds.
    std::string Play(const std::string& pattern, size_t entries) {
        const GameData data{
            {"ActorBalanceData", R"({"raceDataMap": {"1": {"type": 1, "aiType": 2, "aiPatternStateList": [)" + pattern + "]}}}"}};
        Character& boss = app.GetWorld().Create("Boss").Add<Character>();
        const auto record = std::make_shared<ActorSchema>();
        record->race = 1;
        boss.SetParameter(std::make_shared<ActorParameter>());
        boss.ChangeParameter().Setup(record, {});
        boss.AddSystem<Tricks>();
        AISystem& mind = boss.AddSystem<AISystem>();
        ActorManager::Instance().Add(boss);
        boss.SetCurHp(1);
        std::string told;
        constexpr float Step = 0.1f;
        float seconds = 0;
        // One update goes by before the turn number is first read, and its time isn't counted.
        boss.UpdateByTime(Step);
        for (uint32_t turn = mind.PatternTurn(); entries > 0;) {
            // Read before the update, which may already move on to the next entry; the type noted
            // is that of the entry that has just ended.
            const AIPatternStateType type = mind.GetCurrentAIPatternStateType();
            boss.UpdateByTime(Step);
            seconds += Step;
            if (std::exchange(turn, mind.PatternTurn()) == turn) continue;
            // Rounding to half seconds hides the error of adding up 0.1 and a step too many: 1.1
            // doubled is 2.2, rounded 2, halved 1.0. The exchange puts the clock back to 0 for the
            // next entry.
            told += Format("{0} {1:0.0} ", type, std::round(std::exchange(seconds, 0.0f) * 2) / 2).View();
            --entries;
        }
        // The test calls Play many times in one world, so this boss has to leave before the next
        // one comes.
        boss.DestroyActor(0);
        return told;
    }
};

TEST_F(PatternTest, EntriesFollowEachOtherAndWhatCannotBeDoneIsPassedOver) {
    // Doubled braces come out of the formatter as single ones. The extra fields are pasted
    // straight after the duration, so they must begin with a comma.
    const auto entry = [](const char* type, float x, float y, const char* more = "") {
        return std::string(Format(R"({{"type": "{0}", "duration": {{"x": {1}, "y": {2}}}{3}}})", type, x, y, more).View());
    };
    const std::string idle1 = entry("Idle", 1, 1), idle2 = entry("MoveAround", 2, 2), skill = entry("Skill1", 0, 0),
                      dear = entry("Skill2", 0, 0);
    // An entry that is passed over leaves no word in the text, and after the last entry the list
    // starts again. For JumpIfNoTarget, JumpIfSkillNotReady and Random, x is the entry to go to,
    // counted from 0: with 2 they land on MoveAround. If nothing in the list can be done, or
    // Random points far outside it, he idles for 0.5 seconds.
    struct {
        std::string pattern;
        size_t entries;
        const char* told;
    } cases[] = {
        {entry("DefaultAttack", 0, 0) + "," + skill + "," + idle1, 3, "DefaultAttack 8.0 Skill1 8.0 Idle 1.0 "},
        {idle1 + "," + entry("Skill1", 0, 0, R"(, "cancelSkill": true)") + "," + idle2, 3, "Idle 1.0 MoveAround 2.0 Idle 1.0 "},
        {idle1 + "," + dear, 2, "Idle 1.0 Idle 1.0 "},
        {dear + "," + dear, 2, "Idle 0.5 Idle 0.5 "},
        {entry("Skill1", 0, 0, R"(, "cancelSkill": true)"), 2, "Idle 0.5 Idle 0.5 "},
        {entry("JumpIfNoTarget", 2, 0) + "," + idle1 + "," + idle2, 2, "MoveAround 2.0 MoveAround 2.0 "},
        {entry("JumpIfSkillNotReady", 2, 2) + "," + idle1 + "," + idle2, 1, "MoveAround 2.0 "},
        {entry("JumpIfSkillNotReady", 1, 2) + "," + idle1 + "," + idle2, 1, "Idle 1.0 "},
        {entry("JumpIfTargetDistOver", 5, 2) + "," + idle1 + "," + idle2, 1, "Idle 1.0 "},
        {entry("Random", 2, 2) + "," + idle1 + "," + idle2, 1, "MoveAround 2.0 "},
        {entry("Random", 1e30f, 1e30f) + "," + idle1, 1, "Idle 0.5 "},
        {entry("Idle", 2, 2, R"(, "stackConstraint": {"x": 1, "y": 3})") + "," + idle1, 1, "Idle 1.0 "},
    };
    for (const auto& c : cases) EXPECT_EQ(Play(c.pattern, c.entries), c.told) << c.pattern;
}

}  // namespace
}  // namespace game
