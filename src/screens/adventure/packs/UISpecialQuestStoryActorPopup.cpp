/*
 * Shows how far a hero's story has come, as a row in a list and as a popup with its chapters. Both
 * find the story by race and read the chapters' states from the SpecialQuestManager at each
 * refresh, so they keep no progress of their own. The popup first asks the manager for fresh data,
 * then divides the visible chapters between two tabs and picks the line the hero speaks. Choosing
 * a chapter either closes the popup and starts the telling, or opens the pack's own popup, whose
 * end brings a refresh here.
 */
#include "screens/adventure/packs/UISpecialQuestStoryActorPopup.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/packs/SpecialQuestRunner.h"
#include "screens/adventure/packs/UISpecialQuestPackPopup.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UINpcSpeech.h"

namespace game {

MEMBERS(UISpecialQuestStoryActorListElem, actorInfo, labelStatus, labelProgress, switcherIsTelling, notifier)
MEMBERS(UISpecialQuestStoryActorList)
MEMBERS(UISpecialQuestStoryActorPopup, labelTitle, tabMenu, modelViewer, speechDialogue, storyQuestPackList, switcherHasQuestPack)
METHODS(UISpecialQuestStoryActorPopup, OnChangeTab, OnStoryQuestPackSelected)

namespace {

using State = SpecialQuestStoryQuestState;
using Told = SpecialQuestStoryQuestStateHelper;

SpecialQuestManager& Inn() { return *SpecialQuestManager::Instance(); }
Ptr<SpecialQuestPackContext> StoriesOf(int32_t race) {
    const auto context = std::make_shared<SpecialQuestPackContext>();
    context->storyQuestRaces = {race};
    return context;
}
// Null for a race without a story, which the callers test.
const SpecialQuestStoryData* StoryOf(int32_t race) { return SpecialQuestRows().GetStoryData(race); }

/// What the next chapter still waits for. Empty: nothing.
String WhatNextAsksFor(const SpecialQuestStoryData& story) {
    for (const auto& pack : story.packs) {
        // Chapters completed at least once are passed over. The first one left is the next, and
        // the break below keeps the demands of later chapters out. With 1 and 2 completed and 3
        // not, the conditions of 3 are read in order, and the first unmet one gives the words.
        if (!Told::IsNotCompletedOnceOrMore(Inn().GetStoryQuestPackState(pack->packType))) continue;
        const UISpecialQuestPackInfoSource next{pack->packType};
        for (const auto& condition : next.CachedQuestPackData().conds)
            if (!condition->IsSatisfied(Team())) return UISpecialQuestPackConditionListElem::Words(*condition);
        break;
    }
    return Empty;
}

}  // namespace

// ---- how far ----

String UISpecialQuestStoryActorListElem::GetStatusString(int32_t race) {
    const SpecialQuestStoryData* story = StoryOf(race);
    bool isPaused = false;
    if (!story) return Empty;
    for (const auto& pack : story->packs) {
        const State state = Inn().GetStoryQuestPackState(pack->packType);
        // An accepted chapter settles the answer at once, even if an earlier one is suspended:
        // words for a replay, nothing for a first telling.
        if (Told::IsAccepted(state))
            return Told::IsCompletedOnceOrMore(state) ? Localizer::LT("code.uispecialqueststoryactorinfo.1") : String(Empty);
        isPaused |= state == State::Suspended;
    }
    // The pause is reported only after the whole list has been read, since an accepted chapter may
    // follow the suspended one. It goes before the demands of the next chapter.
    return isPaused ? Localizer::LT("code.uispecialqueststoryactorinfo.3") : WhatNextAsksFor(*story);
}

String UISpecialQuestStoryActorListElem::GetProgressString(int32_t race) {
    const SpecialQuestStoryData* story = StoryOf(race);
    int32_t next = 0, accepted = 0, suspended = 0;  // chapters, from 1
    if (!story) return Empty;
    // With chapters 1 and 2 completed and 3 accepted for the first time at a rate of 0.5, next and
    // accepted both become 3, and the text is built from 3 and 50. With 3 not yet begun, accepted
    // and suspended stay 0 and the text names 3 as next. With each chapter completed and none
    // running, next stays 0 and has words of its own.
    for (int32_t chapter = 1; chapter <= int32_t(story->packs.size()); ++chapter) {
        const State state = Inn().GetStoryQuestPackState(story->packs[size_t(chapter - 1)]->packType);
        if (next == 0 && Told::IsNotCompletedOnceOrMore(state)) next = chapter;
        if (Told::IsAccepted(state)) accepted = chapter;
        if (state == State::Suspended) suspended = chapter;
    }
    // An accepted chapter goes before a suspended one, whichever comes first in the story.
    if (const int32_t playing = accepted != 0 ? accepted : suspended) {
        const UISpecialQuestPackInfoSource pack{story->packs[size_t(playing - 1)]->packType};
        return Format(Localizer::LT("code.uispecialqueststoryactorinfo.4"), playing, pack.GetQuestProgressRate() * 100);
    }
    return next == 0 ? Localizer::LT("code.uispecialqueststoryactorinfo.5")
                     : Format(Localizer::LT("code.uispecialqueststoryactorinfo.6"), next);
}

void UISpecialQuestStoryActorListElem::OnRefresh() {
    const int32_t race = Source();
    const SpecialQuestStoryData* story = StoryOf(race);
    // A fresh schema that holds just the race is enough here, so the hero need not be in the team.
    const auto teller = std::make_shared<ActorSchema>();
    teller->race = race;
    if (actorInfo) actorInfo->SetSource(teller);
    Write(labelStatus, GetStatusString(race));
    Write(labelProgress, GetProgressString(race));
    if (notifier) notifier->SetContext(StoriesOf(race));
    if (switcherIsTelling)
        switcherIsTelling->Switch(story && std::ranges::any_of(story->packs, [](const auto& pack) {
            // A pack without a schema counts as not accepted. One accepted chapter is enough to
            // switch to true, and a race without a story gives false.
            const Ptr<SpecialQuestPackSchema> own = Inn().GetQuestPackSchema(pack->packType);
            return own && own->IsAccepted();
        }));
}

// ---- the story ----

void UISpecialQuestStoryActorPopup::Show(int32_t race, int32_t packType, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UISpecialQuestStoryActorPopup>("Ui/Popup/SpecialQuestStoryActorPopup", std::move(callback));
    if (popup) popup->Init(race, packType);
}

void UISpecialQuestStoryActorPopup::Init(int32_t race, int32_t packType) {
    _race = race;
    Write(labelTitle, Format(Localizer::LT("code.uispecialqueststoryactorpopup.1"), ActorDescTool::GetActorName(race)));
    if (modelViewer) {
        // A hero of the team appears in the costume he wears; without him in the team it is
        // costume 0.
        const Ptr<ActorSchema> own = Team().FindActorByRaceType(race);
        modelViewer->SetActorRaceType(race, own ? own->costume : 0).Refresh();
    }
    if (auto* waits = tabMenu->Object().GetInChildren<UISpecialQuestPackContextNotifier>()) waits->SetContext(StoriesOf(race));
    // The tab is set before Refresh runs, which reads it to choose the chapters.
    tabMenu->Init("InProgress");
    // The list and the wanted chapter wait for the manager's answer, because both are judged by
    // the states it brings. The popup may have been closed by then. A packType of 0 opens the list
    // alone.
    Inn().RefreshComplex(true, [self = Ref(this), packType] {
        if (!self) return;
        self->Refresh();
        if (packType != 0) self->ShowSpecialQuestPackPopup(packType);
    });
}

void UISpecialQuestStoryActorPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> callback) {
    // Packs may have been begun or handed in from here, so this notice has to be worked out again,
    // whatever the result of the closing.
    NotifierManager::Instance().Invalidate({NotifierType::CompletableSpecialQuestPack});
    UIPopupBase::CheckWhenClose(result, std::move(callback));
}

void UISpecialQuestStoryActorPopup::OnChangeTab(const String&) { Refresh(); }

void UISpecialQuestStoryActorPopup::Refresh() {
    const SpecialQuestStoryData* story = StoryOf(_race);
    const bool isCompleteTab = tabMenu->Source() == "Completed";
    List<Ptr<UISpecialQuestPackInfoSource>> chapters = Empty;
    for (const auto& status : Inn().ListVisibleQuestPacks(Now())) {
        const int32_t type = status.questPackData->questPackType;
        const bool isTheirs = story && std::ranges::any_of(story->packs, [type](const auto& pack) { return pack->packType == type; });
        // Comparing the two bools serves both tabs. A Completed chapter on the tab "InProgress"
        // gives true == false and is left out; a Suspended one gives false == false and is listed.
        if (isTheirs && (Inn().GetStoryQuestPackState(type) == State::Completed) == isCompleteTab)
            chapters.push_back(std::make_shared<UISpecialQuestPackInfoSource>(type));
    }
    Switch(switcherHasQuestPack, !chapters.empty());
    // Set before the list is filled, so that it is in place for the new rows. Both tags are set
    // for each row, so a row used again cannot keep the wrong one.
    storyQuestPackList->postProcessor = [](UISpecialQuestPackListElem& elem) {
        const bool isTurn = Inn().IsChaptersTurn(elem.Source()->questPackType);
        elem.SetTagActive("Locked", !isTurn);
        elem.SetTagActive("Open", isTurn);
    };
    storyQuestPackList->SetSourceList(chapters).Renew();
    if (story && speechDialogue) Speak(*story, isCompleteTab);
}

void UISpecialQuestStoryActorPopup::Speak(const SpecialQuestStoryData& story, bool isCompleteTab) {
    const auto stateOf = [](const auto& pack) { return Inn().GetStoryQuestPackState(pack->packType); };
    // The first chapter that is accepted or suspended, or the end of the list. hasLine tests for
    // the end before it reads the chapter, and the choice below reads it only if hasLine is true.
    const auto playing = std::ranges::find_if(
        story.packs, [&](const auto& pack) { return Told::IsAccepted(stateOf(pack)) || stateOf(pack) == State::Suspended; });
    const bool isTold = std::ranges::all_of(story.packs, [&](const auto& pack) { return stateOf(pack) == State::Completed; });
    const bool hasLine = !isCompleteTab && playing != story.packs.end() && !(*playing)->speechKeyPlaying.empty();
    // The chapter's own line goes first, but not on the tab "Completed". After it come the closing
    // words, if that tab is open or each chapter is Completed, and then the idle ones. A story
    // without packs counts as told, since all_of is true for an empty list.
    speechDialogue->Begin(Localizer::LT(hasLine                   ? (*playing)->speechKeyPlaying
                                        : isCompleteTab || isTold ? story.speechKeyComplete
                                                                  : story.speechKeyIdle));
}

void UISpecialQuestStoryActorPopup::OnStoryQuestPackSelected(UISpecialQuestPackListElem& element) {
    // Copied before Ok closes the popup to which the element belongs, so that Tell needs nothing
    // of the row.
    const int32_t packType = element.Source()->questPackType;
    if (!Inn().CanBeToldNow(packType)) return ShowSpecialQuestPackPopup(packType);
    Ok();
    SpecialQuestWay::Tell(packType);
}

void UISpecialQuestStoryActorPopup::ShowSpecialQuestPackPopup(int32_t packType) {
    if (!StoryOf(_race)) return;
    // A chapter out of turn is refused with words; a pack that is not visible is passed over
    // silently.
    if (!Inn().IsChaptersTurn(packType)) return UIAlert::Refuse("code.uispecialqueststoryactorpopup.2");
    if (!Inn().GetQuestPackStatusInfo(packType, Now()).isVisible) return;
    // The pack's popup opens only if the pack proves to be picked. self is tested once more in the
    // inner callback, because this popup may have gone while the other was open.
    SpecialQuestManager::EnsureQuestPackPicked(packType, [self = Ref(this), packType](bool isPicked) {
        if (!self || !isPicked) return;
        UISpecialQuestPackPopup::Show(packType, [self](UIPopupResult) {
            const ByItself happens;
            if (self) self->Refresh();
        });
    });
}

}  // namespace game
