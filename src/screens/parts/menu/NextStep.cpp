/*
 * Picks one thing for the player to do next and shows it on a slip. Each `Offers` object registers
 * a finder for its kind; `Find` asks the finders, first by rank and then by turn, for a step that
 * isn't resting. `UINextStep` asks again every few seconds and keeps the answer for `Go`.
 * `NextStep::Follow` notes the steps taken in `followed`, one list per company, and from that list
 * `Find` tells which steps rest and which kinds wait longest.
 */
#include "screens/parts/menu/NextStep.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/QuestManager.h"
#include "account/team/PerCompany.h"
#include "core/TimeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "ui/OptionalParts.h"
#include "ui/UISwitcher.h"
#include "ui/ViewLoader.h"
#include "ui/ViewType.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(UINextStep, slip, sign, labelTitle, labelPlace, textureFace, switcherHasStep, isOnRoad, isWayOut)
MAY_LACK(UINextStep, slip, sign, labelPlace, textureFace, switcherHasStep)
METHODS(UINextStep, Go)

namespace {

using Kind = NextStep::Kind;
using Finder = NextStep (*)();
// Static inside the function, so that the table exists as soon as the first `Offers` registers,
// even during another file's static initialisation. A kind without a finder stays null and counts
// as having nothing.
Finder* Finders() {
    static Finder all[size_t(Kind::Count)] = {};
    return all;
}

/// Where he has been led today, the latest last.
struct Followed {
    int64_t day = 0;
    std::vector<std::pair<Kind, String>> steps;  // and what was named
};
PerCompany<Followed> followed;

int64_t Today() { return TimeUtil::GetCurrentServerDateTime().WallMs() / PlanSchemaUtil::OneDay; }

/// So that the one which he hasn't seen for longest comes first. 0: not today.
ptrdiff_t LastTurnOf(Kind kind) {
    if (followed->day != Today()) return 0;
    // The place of the kind's latest entry, counted from the front: after Chapter, Quest, Chapter
    // it is 3 for Chapter, 2 for Quest and 0 for Doors.
    const auto& steps = followed->steps;
    return steps.rend() - std::ranges::find(steps.rbegin(), steps.rend(), kind, [](const auto& step) { return step.first; });
}
/// Named twice in a row: now it is something else's turn, if there is anything.
bool Rests(const NextStep& step) {
    const auto& steps = followed->steps;
    // The title counts too, so two different quests in a row don't make the kind rest. The size
    // check guards `end() - 2`.
    return followed->day == Today() && steps.size() > 1 &&
           std::all_of(steps.end() - 2, steps.end(), [&](const auto& last) { return last == std::pair(step.kind, step.title); });
}

}  // namespace

NextStep::Offers::Offers(Kind kind, NextStep (*find)()) { Finders()[size_t(kind)] = find; }

NextStep NextStep::Find(Kind first) {
    const auto find = [](Kind kind) {
        NextStep step = Finders()[size_t(kind)] ? Finders()[size_t(kind)]() : NextStep();
        step.kind = kind;
        return step;
    };
    NextStep rests;
    const auto isDue = [&rests](const NextStep& step) {
        if (step.go && !Rests(step)) return true;
        // The first resting step is kept as the answer for when nothing else is due.
        if (step.go && !rests.go) rests = step;
        return false;
    };
    for (const Kind kind : {first, Kind::Tale, Kind::Lamp})
        if (NextStep step = find(kind); isDue(step)) return step;
    // Only those that have anything count the days: else whoever follows some that have nothing would begin several days running.
    std::vector<NextStep> inTurn;
    for (int kind = int(Kind::Lamp) + 1; kind < int(Kind::EasyLamp); ++kind)
        if (NextStep step = find(Kind(kind)); step.go) inTurn.push_back(std::move(step));
    // With four offers on day 10, 10 % 4 = 2 brings the third to the front. An empty list would
    // mean a division by zero.
    if (!inTurn.empty()) std::rotate(inTurn.begin(), inTurn.begin() + Today() % std::ssize(inTurn), inTurn.end());
    // Has to be stable: kinds not followed today all share 0 and must keep the rotated order.
    std::ranges::stable_sort(inTurn, {}, [](const NextStep& step) { return LastTurnOf(step.kind); });
    for (const NextStep& step : inTurn)
        if (isDue(step)) return step;
    NextStep easy = find(Kind::EasyLamp);
    return isDue(easy) ? easy : rests;
}

void NextStep::Follow() const {
    // The list of an older day is dropped here, at the first step of a new one. `go` must be set,
    // which `UINextStep::Go` checks before it calls.
    if (followed->day != Today()) *followed = {Today(), {}};
    followed->steps.emplace_back(kind, title);
    go();
}

bool NextStep::IsWorthTheWalk(int32_t asked, int32_t own) {
    constexpr float Least = 0.6f;
    // For a company of 1000, a fight that asks 700 is enough and one that asks 500 isn't.
    return float(asked) >= Least * float(own);
}

const Quest* NextStep::Story() {
    const Quest* quest =
        AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().QuestManager().GetPlayingMainQuest() : nullptr;
    const QuestStateType state = quest ? quest->GetState() : QuestStateType::Locked;
    return state == QuestStateType::Locked || state == QuestStateType::Completed ? nullptr : quest;
}

void UINextStep::OnEnable() {
    Show(slip, false);
    Switch(switcherHasStep, false);
    GetWorld().Start(*this, Follow());
}

Routine UINextStep::Follow() {
    constexpr float Pause = 5;
    for (;;) {
        // While the story can go on, the way out holds an empty step: the slip hides, and `Go`
        // opens the adventure view instead.
        step = isWayOut && NextStep::Story() ? NextStep() : NextStep::Find(isOnRoad ? NextStep::Kind::Quest : NextStep::Kind::Tale);
        Show(slip, bool(step.go));
        Switch(switcherHasStep, bool(step.go));
        Write(labelTitle, step.title);
        Write(labelPlace, step.place);
        if (textureFace) textureFace->SetPicture(step.race != 0 ? OwnLook::Face(step.race) : nullptr);
        Show(sign, step.race == 0);
        co_await Seconds(Pause);
    }
}

void UINextStep::Go() {
    if (step.go) step.Follow();
    else if (isWayOut) ViewLoader::Instance().Push(ViewType::AdventureView);
}

}  // namespace game
