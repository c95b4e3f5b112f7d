/*
 * Keeps the camp's slips up to date: where the story or the road leads, what the next levels open,
 * and the last words of the chat. A routine looks again every five seconds, while chat lines are
 * refreshed at once when something is said. What was said is kept per world and shared by its chat
 * lines.
 */
#include "screens/menu/UINewsSlip.h"

#include <utility>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/StoryAhead.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/field/QuestLead.h"
#include "screens/adventure/map/DarkLamp.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "screens/adventure/quests/UIQuestAutoPathFinder.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/menu/NextStep.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UINewsSlip, slip, labelTitle, labelPlace, door, labelDoor)
METHODS(UINewsSlip, Go)
MEMBERS(UIChatLine, labelName, labelText, labelNotice)

// ---- what comes next ----

namespace {

/// The next level that opens something, and what. Empty when all stands open.
String NextDoor(int32_t level) {
    // At level 7, with nothing opened by 8 and something by 9, the text names level 9. At the
    // highest level the loop doesn't run and the text is empty, which hides the door slip.
    for (const int32_t highest = TeamRows().maxLevel; level < highest; ++level)
        if (const auto doors = UIQuickWays::DoorsOpenedBetween(level, level + 1); !doors.empty())
            return Localizer::LTFormat("ui.hub.door", level + 1, UnlockDescTool::BuildUnlockContentNames(doors));
    return Empty;
}

/// The story's next quest, then what is left in the side areas and still is a fight. Null: nothing.
const Quest* NextOnTheRoad() {
    if (const Quest* story = NextStep::Story()) return story;
    const auto next = UIQuestAutoPathFinder::NextOnTheRoad();
    const Quest* quest = next && next->IsAvailableInAutoPathFind() ? next->TargetQuest() : nullptr;
    // A side quest counts only if the path finder can lead there and DarkLamp finds it worth the
    // walk.
    return quest && DarkLamp::IsWorthTheWalk(*quest) ? quest : nullptr;
}

}  // namespace

void UINewsSlip::OnEnable() {
    level = 0;
    GetWorld().Start(*this, Follow());
}

Routine UINewsSlip::Follow() {
    constexpr float Pause = 5;
    for (;;) {
        // Setting level to 0 makes RefreshDoor see a change and build its text again in the new
        // language. It must come before that call; the story's text is written anew each round
        // anyway.
        if (std::exchange(words, Localizer::Version()) != Localizer::Version()) level = 0;
        RefreshStory();
        RefreshDoor();
        co_await Seconds(Pause);
    }
}

void UINewsSlip::RefreshStory() {
    const bool hasRoad = AdventureMainSystem::HasInstance();
    Show(slip, hasRoad);
    if (!hasRoad) return;
    const Quest* quest = NextStep::Story() ? StoryAhead::Find(AdventureMainSystem::Instance().QuestManager(), Team()) : NextOnTheRoad();
    // A next step is looked for only when no quest was found. If it leads nowhere either, the slip
    // falls back to a fixed title and the area where the party stands.
    const NextStep step = quest ? NextStep() : NextStep::Find();  // as the way out says
    Write(labelTitle, step.go ? step.title : Localizer::LT(quest ? quest->Data().name : "code.uitopbar.11"));
    Write(labelPlace, step.go ? step.place
                      : quest ? PlaceNameOf(*quest)
                              : StageDescTool::BuildWorldAreaName(AdventureMainSystem::Instance().PlayContext().CurrentAreaId()));
}

void UINewsSlip::Go() {
    const Quest* quest = NextOnTheRoad();
    const NextStep step = quest ? NextStep() : NextStep::Find();
    // A step that leads somewhere is followed; otherwise the party sets out for the quest, with 0
    // when there is none.
    if (step.go) step.Follow();
    else QuestLead::SetOutFor(quest ? quest->Data().questId : 0);
}

void UINewsSlip::RefreshDoor() {
    const int32_t now = Team().level;
    // The search through the levels is done only when the company's level has changed.
    if (std::exchange(level, now) == now) return;
    const String next = NextDoor(now);
    Show(door, !next.empty());
    Write(labelDoor, next);
}

// ---- the others ----

namespace {
PerWorld<String> lastName, lastText;
PerWorld<List<Ref<UIChatLine>>> lines;
}  // namespace

void UIChatLine::Say(const String& name, const String& text) {
    *lastName = name;
    *lastText = text;
    // Lines that are gone or going must leave the list first, as the loop below calls each one
    // without a test.
    std::erase_if(*lines, [](const Ref<UIChatLine>& each) { return !each || each->IsDying(); });
    for (const Ref<UIChatLine>& each : *lines) each->Refresh();
}

void UIChatLine::Unsay(const String& name) {
    if (*lastName == name) Say(Empty, Empty);
}

void UIChatLine::OnEnable() {
    // A line enabled again isn't listed twice. Refreshing at once shows it what was said before it
    // was there.
    if (!lines->Contains(Ref<UIChatLine>(this))) lines->push_back(this);
    Refresh();
}

void UIChatLine::Refresh() {
    const bool isSaid = !lastName->empty();
    if (labelName) labelName->SetPlainText(*lastName);
    if (labelText) labelText->SetPlainText(isSaid ? *lastText : String(Empty));
    // Text without a name is shown as a notice. With neither, the line invites to talk, which is
    // how Unsay leaves it.
    if (labelNotice) labelNotice->SetPlainText(isSaid ? String(Empty) : lastText->empty() ? Localizer::LT("ui.hub.talk") : *lastText);
}

}  // namespace game
