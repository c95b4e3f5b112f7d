#include "screens/menu/UINewsSlip.h"

#include <utility>

#include "account/adventure/AdventureMainSystem.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "screens/menu/UIQuickWays.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UINewsSlip, slip, beyondStory, labelTitle, labelPlace, door, labelDoor)
MEMBERS(UIChatLine, labelName, labelText, labelNotice)

// ---- what comes next ----

namespace {

const Quest* Waiting() {
    const Quest* quest =
        AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().QuestManager().GetPlayingMainQuest() : nullptr;
    const QuestStateType state = quest ? quest->GetState() : QuestStateType::Locked;
    return state == QuestStateType::Locked || state == QuestStateType::Completed ? nullptr : quest;
}

/// The next level that opens something, and what. Empty when all stands open.
String NextDoor(int32_t level) {
    for (const int32_t highest = BalanceManager::GetTeamBalanceData()->maxLevel; level < highest; ++level)
        if (const auto doors = UIQuickWays::DoorsOpenedBetween(level, level + 1); !doors.empty())
            return Localizer::LTFormat("ui.hub.door", level + 1, UnlockDescTool::BuildUnlockContentNames(doors));
    return Empty;
}

}  // namespace

void UINewsSlip::OnEnable() {
    shown = nullptr;
    level = 0;
    GetWorld().Start(*this, Follow());
}

Routine UINewsSlip::Follow() {
    for (;;) {
        if (std::exchange(words, Localizer::Version()) != Localizer::Version()) shown = nullptr, level = 0;
        RefreshStory();
        RefreshDoor();
        co_await Seconds(1);
    }
}

void UINewsSlip::RefreshStory() {
    const Quest* quest = Waiting();
    Show(slip, quest != nullptr);
    Show(beyondStory, quest == nullptr);
    if (!quest || std::exchange(shown, &quest->Data()) == &quest->Data()) return;
    Write(labelTitle, Localizer::LT(quest->Data().name));
    Write(labelPlace, PlaceNameOf(*quest));
}

void UINewsSlip::RefreshDoor() {
    const int32_t now = Session::Instance().Team().level;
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
    std::erase_if(*lines, [](const Ref<UIChatLine>& each) { return !each || each->IsDying(); });
    for (const Ref<UIChatLine>& each : *lines) each->Refresh();
}

void UIChatLine::OnEnable() {
    if (!lines->Contains(Ref<UIChatLine>(this))) lines->push_back(this);
    Refresh();
}

void UIChatLine::Refresh() {
    const bool isSaid = !lastName->empty();
    if (labelName) labelName->SetPlainText(*lastName);
    if (labelText) labelText->SetPlainText(isSaid ? *lastText : String(Empty));
    if (labelNotice) labelNotice->SetPlainText(isSaid ? String(Empty) : lastText->empty() ? Localizer::LT("ui.hub.talk") : *lastText);
}

}  // namespace game
