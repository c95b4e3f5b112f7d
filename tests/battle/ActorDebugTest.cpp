/*
 * Switches the filters and options of the debug text one after another and checks what is told
 * about a single hero. An answer may be empty or null, and the two mean different things here. The
 * switches are static and shared by the whole program, so they are put back at the end.
 */
#include "battle/show/screen/ActorDebug.h"

#include <gtest/gtest.h>

#include "battle/rules/actor/Character.h"
#include "data/ExtraBuffOpUtil.h"
#include "tests/battle/PlainBattle.h"

namespace game {
namespace {

TEST(ActorDebug, TellsWhatIsAskedOfWhomItIsAskedAbout) {
    const PlainContent content;
    PlainField field(1);
    Character& hero = field.Add(3, TeamFlagType::Red, {0, 0, 0}, false);
    field.Begin();
    const auto told = [&hero] { return ActorDebug::BuildActorDebugInfo(hero); };

    ActorDebugInfoFilter::allEnemy = true;
    EXPECT_FALSE(told().IsNull());
    EXPECT_TRUE(told().empty()) << "nobody asks about heroes";
    ActorDebugInfoFilter::allActor = true;
    EXPECT_TRUE(told().IsNull()) << "no section is asked for";
    List<int32_t> ops = Empty;
    // Ability 0 comes twice and is summed up, 1.5 + 1.5 = 3. That leaves six entries: five on the
    // first line and one on the second.
    for (const int32_t ability : {0, 1, 2, 4, 5, 6, 0}) ops.push_back(ExtraBuffOpUtil::MakeOpVal(ability, 1.5f));
    hero.ChangeParameter().SetExtraBuffOps(ops);
    ActorDebugInfoOption::showExtraBuffOpInfo = true;
    const String text = told();
    EXPECT_TRUE(text.View().starts_with("ExBuf:[Stm:3], ")) << text;
    EXPECT_EQ(std::ranges::count(text, '\n'), 2) << "five in a line: " << text;
    ActorDebugInfoOption::showExtraBuffOpInfo = ActorDebugInfoFilter::allActor = ActorDebugInfoFilter::allEnemy = false;
}

}  // namespace
}  // namespace game
