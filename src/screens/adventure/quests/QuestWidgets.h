#pragma once

#include "account/adventure/Quest.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UITexture;
}

namespace game {

// ---- what is to be done for a quest, line by line ----

struct UIQuestObjectiveInfoSource {
    game::Quest* quest = nullptr;
    int32_t stepId = 0;                                 // 0: it is accepted; -1: it is handed in
    const QuestObjectiveData* objectiveData = nullptr;  // null for those two
};

class UIQuestObjectiveInfo : public UIInfo<UIQuestObjectiveInfoSource> {
    COMPONENT(UIQuestObjectiveInfo, UIInfo<UIQuestObjectiveInfoSource>)
    LAYOUT_ASKS((None, Title = 10, CurCount = 20, MaxCount), (Always, StateInProgress = 10, StateDone, HasCount = 20, HasNotCount))
public:
    /// Asking for it, each target, and handing it in. A quest without steps has only its beginning.
    static List<Ptr<UIQuestObjectiveInfoSource>> LinesOf(Quest& quest);

protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;
};

class UIQuestObjectiveListElem : public UIQuestObjectiveInfo {
    COMPONENT(UIQuestObjectiveListElem, UIQuestObjectiveInfo)
};
class UIQuestObjectiveList : public UIList<UIQuestObjectiveListElem, UIQuestObjectiveInfoSource> {
    COMPONENT(UIQuestObjectiveList, UIList<UIQuestObjectiveListElem, UIQuestObjectiveInfoSource>)
};

// ---- what a locked quest waits for ----

struct QuestRequirement {
    game::Quest* quest = nullptr;
    const AdventureConditionData* requirement = nullptr;
};

class UISubQuestUnlockConditionListElem : public UIInfo<QuestRequirement> {
    COMPONENT(UISubQuestUnlockConditionListElem, UIInfo<QuestRequirement>)
protected:
    void OnRefresh() override;

private:
    Ref<GameObject> stateNotComplete, stateComplete;
    Ref<UILabel> labelDesc;
};
class UISubQuestUnlockConditionList : public UIList<UISubQuestUnlockConditionListElem, QuestRequirement> {
    COMPONENT(UISubQuestUnlockConditionList, UIList<UISubQuestUnlockConditionListElem, QuestRequirement>)
};

// ---- a quest that can be followed: on the tracker and in the book ----

class UIQuestChaseInfo : public UIInfo<UIQuestChaseSource> {
    COMPONENT(UIQuestChaseInfo, UIInfo<UIQuestChaseSource>)
    /// Place is the lamp that waits, or who asks.
    LAYOUT_ASKS((None, Title = 10, Desc, Place),
                (Always, IsSubQuest = 10, IsSubQuestInv, IsArealQuest, IsArealQuestInv, IsSpecialQuest, IsSpecialQuestInv, IsRaid,
                 IsRaidInv, IsMainQuest, IsMainQuestInv, HasDetails, HasDetailsInv, IsChaseOn = 30, IsChaseOff, IsChaseAvail,
                 IsChaseAvailInv, IsChaseAvailAndOn, IsChaseAvailAndOff, IsCurrentArea = 40, IsCurrentAreaInv, IsChaseRunning = 50,
                 IsChaseRunningInv, IsTakenOn = 60, IsTakenOnInv, IsUnderWay = 70, IsDone = 80))
protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;

    Ref<UITexture> textureGiver;  // who asks
    Ref<GameObject> lamp;         // in his place where nobody does
};

class UIQuestChaseListElem : public UIQuestChaseInfo {
    COMPONENT(UIQuestChaseListElem, UIQuestChaseInfo)
public:
    using UIQuestChaseInfo::SetSourceOnly;
    UISource<UIQuestChaseSource>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIQuestChaseInfo::SetSourceOnly(source, param);
    }
};
class UIQuestChaseList : public UIList<UIQuestChaseListElem, UIQuestChaseSource> {
    COMPONENT(UIQuestChaseList, UIList<UIQuestChaseListElem, UIQuestChaseSource>)
};

/// Who belongs to a quest, as a race; 0: nobody that one could draw. Lamps are nobody.
int32_t HostRaceOf(const Quest& quest);
/// The lamp's name, or that of whoever asks.
String PlaceNameOf(const Quest& quest);
/// What it is about, in a sentence.
String StoryOfQuest(const Quest& quest);

}  // namespace game
