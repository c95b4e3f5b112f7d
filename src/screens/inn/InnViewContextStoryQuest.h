#pragma once

#include "screens/adventure/packs/UISpecialQuestStoryActorPopup.h"
#include "screens/inn/InnView.h"

namespace game {

/// By the fire: heroes with a story to tell. Who is in the middle of one comes first, who has told all of it last.
class InnViewContextStoryQuest : public InnViewContext {
    COMPONENT(InnViewContextStoryQuest, InnViewContext)
public:
    static int32_t GetRaceScore(int32_t race, int32_t index);  // the higher, the earlier

    /// The name of an ActorRoleType.
    void EventOnTabSelected(const String& role);
    void EventOnStoryActorSelected(UISpecialQuestStoryActorListElem& element) { ShowStory(element.Source(), 0); }

protected:
    void OnEnter() override;

private:
    void EnterInternal();
    void Refresh();
    void ShowStory(int32_t race, int32_t packType);

    Ref<UITabString> tabMenu;
    Ref<UISpecialQuestStoryActorList> storyActorList;
    Ptr<UISwitcherByBool> switcherHasStory;
};

}  // namespace game
