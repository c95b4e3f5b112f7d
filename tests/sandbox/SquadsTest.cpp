/*
 * Changes squads in the editor, saves them through the servers and checks that both sides agree
 * afterwards. The last test goes past the editor and sends assignments directly, to see which of
 * them the server refuses.
 */
#include "screens/team/SquadEditor.h"
#include "tests/sandbox/FlowFixture.h"

namespace game {
namespace {

class SquadsTest : public FlowFixture {
protected:
    bool Save() {
        // Shared with the callback, which may still come after the wait has run out and this
        // function has returned. No answer counts as not saved.
        const auto answer = std::make_shared<std::optional<bool>>();
        editor.Save([answer](bool saved) { *answer = saved; });
        EXPECT_TRUE(FramesUntil([answer] { return answer->has_value(); }));
        return answer->value_or(false);
    }
    SquadViewParam param;
    SquadEditor editor;
};

}  // namespace

TEST_F(SquadsTest, TheServerKeepsWhatThePlayerHasDecided) {
    SignIn();
    editor.Begin(param, SquadEditor::Rules::Squad);
    EXPECT_TRUE(Save());
    EXPECT_EQ(sandbox->TimesExecuted("AssignActorsToSquads"), 0) << "nothing has changed";

    const String leader = editor.CurrentSquad()->GetControlActor()->actorId;
    editor.Remove(leader);
    // Holds for one request: the first Save fails and keeps the change in the editor, and the
    // second sends it again with success.
    sandbox->Refuse("AssignActorsToSquads", "Squad_NotPossible");
    EXPECT_FALSE(Save());
    EXPECT_TRUE(editor.IsChanged());
    EXPECT_TRUE(Save());
    EXPECT_FALSE(editor.IsChanged());
    EXPECT_EQ(Difference(), "");
}

TEST_F(SquadsTest, WhoeverWaitsMovesUpWhenTheFirstOfThemGoesAtOnce) {
    SignIn();
    param.initialSquadIdx = SquadSchema::FlagPvpAtk1SquadIdx;
    editor.Begin(param, SquadEditor::Rules::League);
    const auto& own = editor.CurrentSquad();
    ASSERT_GT(own->breakIntoSlots.size(), 1u);
    const auto hero = [](size_t index) { return Team().actors.at(index); };
    editor.Assign(0, hero(0));
    // The first reserve place is left empty and hero(1) waits one place behind it. After saving he
    // must be at index 0 of the waiting list, without a gap before him.
    editor.Assign(SquadEditor::FirstReserve + 1, hero(1));
    EXPECT_TRUE(Save());
    EXPECT_EQ(own->breakIntoSlots[0], hero(1)->_id) << "an empty place has a turn of its own";
    EXPECT_FALSE(editor.IsChanged());
    EXPECT_EQ(Difference(), "");
}

TEST_F(SquadsTest, TheServerBelievesNobody) {
    using Request = GameRequest::AssignActorsToSquads;
    const auto with = [](std::initializer_list<String> ids) {
        List<Ptr<SquadSlotSchema>> slots = Empty;
        for (const String& id : ids) slots.push_back(std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = id}));
        return slots;
    };
    const String one = Account()->actors.at(0)->_id, two = Account()->actors.at(1)->_id;
    // An assignment that is accepted comes first; the others depart from it.
    EXPECT_EQ(Refused<Request>({{0}, {with({one, two})}, {Empty}, 0}), "");
    EXPECT_EQ(Refused<Request>({{0}, {with({one, one})}, {Empty}, 0}), "Squad_DuplicatedActor");
    EXPECT_EQ(Refused<Request>({{0}, {with({"65f000000000000000000009"})}, {Empty}, 0}), "Actor_Gone");
    // No hero is twice within either list, but the two squads are sent together and share one.
    EXPECT_EQ(Refused<Request>({{20, 21}, {with({one}), with({two, one})}, {Empty, Empty}, 0}), "Squad_DuplicatedActor");
    EXPECT_EQ(Refused<Request>({{7}, {with({one})}, {Empty}, 0}), "Squad_NotPossible");
    EXPECT_EQ(Refused<Request>({{0}, {with({one})}, {{two}}, 0}), "Squad_NotPossible");
}

}  // namespace game
