#pragma once

#include "screens/adventure/packs/UISpecialQuestPackInfo.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

class UIModelViewer;
class UINpcSpeech;

/// How far a hero has told his story. The source is his race.
class UISpecialQuestStoryActorListElem : public UIInfo<int32_t> {
    COMPONENT(UISpecialQuestStoryActorListElem, UIInfo<int32_t>)
public:
    static String GetStatusString(int32_t race);    // empty: nothing to be said
    static String GetProgressString(int32_t race);  // empty: no story

protected:
    void OnRefresh() override;

private:
    Ref<UIActorInfo> actorInfo;
    Ref<UILabel> labelStatus, labelProgress;
    Ptr<UISwitcherByBool> switcherIsTelling;          // a chapter is being played
    Ref<UISpecialQuestPackContextNotifier> notifier;  // one can be begun, or has come to its end
};
class UISpecialQuestStoryActorList : public UIList<UISpecialQuestStoryActorListElem, int32_t> {
    COMPONENT(UISpecialQuestStoryActorList, UIList<UISpecialQuestStoryActorListElem, int32_t>)
};

/// A hero tells his story, chapter by chapter. Each is a pack of quests.
class UISpecialQuestStoryActorPopup : public UIPopupBase {
    COMPONENT(UISpecialQuestStoryActorPopup, UIPopupBase)
public:
    /// With a pack, that chapter is opened at once.
    static void Show(int32_t race, int32_t packType, UIPopupCallback callback);

    /// "InProgress" or "Completed".
    void OnChangeTab(const String& tab);
    /// What he can tell now he tells at once. Of any other chapter one sees what is to be seen.
    void OnStoryQuestPackSelected(UISpecialQuestPackListElem& element);

protected:
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> callback) override;

private:
    void Init(int32_t race, int32_t packType);
    void Refresh();
    void Speak(const SpecialQuestStoryData& story, bool isCompleteTab);
    void ShowSpecialQuestPackPopup(int32_t packType);

    Ref<UILabel> labelTitle;
    Ref<UITabString> tabMenu;
    Ref<UIModelViewer> modelViewer;
    Ref<UINpcSpeech> speechDialogue;
    Ref<UISpecialQuestPackList> storyQuestPackList;
    Ptr<UISwitcherByBool> switcherHasQuestPack;
    int32_t _race = 0;
};

}  // namespace game
