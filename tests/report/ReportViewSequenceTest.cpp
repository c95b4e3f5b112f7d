/*
 * Tests the clock that plays a report's steps one after another, and how a battle's time is
 * written. The fixture is itself the handler: the sequence calls RunSequence for each step that is
 * due, and the fixture writes down its number. Begin has to run before each playthrough, as it
 * hands over the context and the handler and then enters the page.
 */
#include "screens/report/ReportViewSequence.h"

#include "battle/show/report/UIBattleRecordPopup.h"
#include "screens/report/ReportView.h"
#include "tests/ui/GameFixture.h"

namespace game {

class ReportViewSequenceTest : public GameFixture, public IReportViewSequenceHandler {
protected:
    ReportViewSequenceTest() {
        templates["Page"] =
            R"({"name":"Page","components":[{"type":"ReportViewContextMission"},{"type":"ReportViewSequence","startDelay":0.1,
            "sequences":[{"time":0,"type":"ClearTextAnim","duration":0.3,"pauseWhile":true},{"time":0.1,"type":"ClearGradeAnim"},
                         {"time":0.2,"type":"RewardAnim"}]}]})";
        GameObject& page = LoadAsset<const Template>("Page")->Instantiate(app.GetWorld(), nullptr);
        sequence = page.Get<ReportViewSequence>();
        context = page.Get<ReportViewContext>();
        Begin();
    }
    void Begin() {
        steps.clear();
        sequence->OnStartupViewContext(*context, this);
        sequence->OnEnterViewContext();
    }
    // Reports the step's own duration as the time it takes, which is what the sequence waits for
    // when pauseWhile is set.
    bool RunSequence(const Step& step, float& processedDuration) override {
        processedDuration = step.duration;
        steps += steps.empty() ? "" : " ";
        steps += std::to_string(int(step.type));
        return true;
    }
    // A frame lasts 0.05 seconds. The half rounds to the nearest whole number, since a quotient
    // just under 6 would otherwise lose a frame.
    void Seconds(float seconds) { Frames(int(seconds / 0.05f + 0.5f)); }

    ReportViewSequence* sequence = nullptr;
    ReportViewContext* context = nullptr;
    std::string steps;
};

TEST_F(ReportViewSequenceTest, StepsWaitForEachOtherAndWhoeverStopsTheClockStartsItAgain) {
    // After the delay of 0.1 the first step runs, number 104. It holds the clock for 0.3 seconds,
    // so the step at 0.1 is not yet due.
    Seconds(0.2f);
    EXPECT_EQ(steps, "104");
    sequence->PauseSequence();
    // A second is far longer than the 0.3 of the step, so only the explicit pause can still hold
    // back number 100.
    Seconds(1);
    EXPECT_EQ(steps, "104") << "the step is over, the page still waits";
    sequence->ResumeSequence();
    Seconds(0.1f);
    EXPECT_EQ(steps, "104 100");
    EXPECT_FALSE(sequence->IsLastSequenceDone());
    Seconds(0.3f);
    EXPECT_EQ(steps, "104 100 103");
    EXPECT_TRUE(sequence->IsLastSequenceDone());

    Begin();  // the same screen, after the next battle
    EXPECT_FALSE(sequence->IsLastSequenceDone());
    Seconds(2);
    EXPECT_EQ(steps, "104 100 103");
}

TEST(BattleTime, WhoeverWasAMomentTooLateReadsSo) {
    // Any started second counts as a whole one: 60.1 reads as 1:01, and 134.9 becomes 135 and
    // reads as 2:15, while an exact 60 stays 1:00.
    constexpr std::pair<float, const char*> cases[] = {{0, "0:00"}, {60, "1:00"}, {60.1f, "1:01"}, {134.9f, "2:15"}};
    for (const auto& [seconds, read] : cases) EXPECT_EQ(UIBattleRecordPopup::TimeOf(seconds), read);
}

}  // namespace game
