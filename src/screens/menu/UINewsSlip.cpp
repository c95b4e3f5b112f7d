#include "screens/menu/UINewsSlip.h"

#include "account/adventure/AdventureMainSystem.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UINewsSlip, slip, labelTitle, labelPlace)
MEMBERS(UIChatLine, labelName, labelText, labelNotice)

// ---- the story ----

namespace {

const Quest* Waiting() {
    const Quest* quest =
        AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().QuestManager().GetPlayingMainQuest() : nullptr;
    const QuestStateType state = quest ? quest->GetState() : QuestStateType::Locked;
    return state == QuestStateType::Locked || state == QuestStateType::Completed ? nullptr : quest;
}

}  // namespace

void UINewsSlip::OnEnable() {
    shown = nullptr;
    GetWorld().Start(*this, Follow());
}

Routine UINewsSlip::Follow() {
    for (;;) {
        Refresh();
        co_await Seconds(1);
    }
}

void UINewsSlip::Refresh() {
    const Quest* quest = Waiting();
    slip->SetActive(quest != nullptr);
    if (!quest || (shown == &quest->Data() && words == Localizer::Version())) return;
    shown = &quest->Data();
    words = Localizer::Version();
    labelTitle->SetText(Localizer::LT(quest->Data().name));
    labelPlace->SetText(AdventureQuestNameHelper::Instance().GetCommonQuestHead(*quest));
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
    labelName->SetPlainText(*lastName);
    labelText->SetPlainText(isSaid ? *lastText : String(Empty));
    labelNotice->SetPlainText(isSaid ? String(Empty) : lastText->empty() ? Localizer::LT("ui.hub.talk") : *lastText);
}

}  // namespace game
