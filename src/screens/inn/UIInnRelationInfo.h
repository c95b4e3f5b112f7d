#pragma once

#include "data/InnRecords.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UIProgressBar;
class UITexture;
}  // namespace engine

namespace game {

class UIActorInfo;

/// Somebody at the inn, whether the company knows him or not.
struct UIInnRelationInfoSource {
    int32_t race = -1;  // -1: a free chair
};

/// A guest: who he is, how close one has come, and what he still waits for.
class UIInnRelationInfo : public UIInfo<UIInnRelationInfoSource> {
    COMPONENT(UIInnRelationInfo, UIInfo<UIInnRelationInfoSource>)
    LAYOUT_ASKS((None, Closeness = 10, ClosenessPer, MaxCloseness, SatisfiedConditionCount = 20, MaxConditionCount, Dialogue),
                (Always, IfIsEmpty, IsBeforeRelation = 10, IsAfterRelation, IsAllConditionsSatisfied = 20, IsNotAllConditionsSatisfied,
                 KnowsEverybody = 30))
public:
    int32_t Race() const { return Source() ? Source()->race : -1; }
    void SetRemainedTimeLabel(const String& timeMsg);
    void SetRemainedTimeProgressBar(int64_t totalTime, int64_t remainedTime);

protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;

    Ref<UIActorInfo> infoActorForBefore, infoActorForAfter;
    Ref<UITexture> textureRelationPortrait;
    Ref<UILabel> labelRemainedTime;
    Ref<UIProgressBar> barRemainedTime, barCloseness;
    Ref<UIInnFreeInteractionContextNotifier> freeInteractionNotifier;
    Ref<UIInnRelationContextNotifier> relationNotifier;
};

class UIInnRelationListElem : public UIInnRelationInfo {
    COMPONENT(UIInnRelationListElem, UIInnRelationInfo)
public:
    using UIInnRelationInfo::SetSourceOnly;
    UISource<UIInnRelationInfoSource>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIInnRelationInfo::SetSourceOnly(source, param);
    }
};
class UIInnRelationList : public UIList<UIInnRelationListElem, UIInnRelationInfoSource> {
    COMPONENT(UIInnRelationList, UIList<UIInnRelationListElem, UIInnRelationInfoSource>)
};

struct UIInnRelationListSorter {
    using Sorter = Func<void(List<Ptr<UIInnRelationInfoSource>>&)>;
    /// Whom the player hasn't seen yet, then who would come, then those who wait for the least.
    static const Sorter& DefaultSorter();
};

/// One thing that a guest waits for.
class UIInnRelationConditionInfo : public UIInfo<InnRelationCondData> {
    COMPONENT(UIInnRelationConditionInfo, UIInfo<InnRelationCondData>)
    LAYOUT_ASKS((None, Desc), (Always, IsCleard = 10, IsNotCleard))
protected:
    void OnRefresh() override;
};

class UIInnRelationConditionListElem : public UIInnRelationConditionInfo {
    COMPONENT(UIInnRelationConditionListElem, UIInnRelationConditionInfo)
};
class UIInnRelationConditionList : public UIList<UIInnRelationConditionListElem, InnRelationCondData> {
    COMPONENT(UIInnRelationConditionList, UIList<UIInnRelationConditionListElem, InnRelationCondData>)
};

/// The first hello: who has just become a guest of the player's, in passing.
class UIInnRelationAlert : public Component {
    COMPONENT(UIInnRelationAlert, Component)
public:
    static void Show(int32_t race);

private:
    Ref<UITexture> texPortrait;
    Ref<UILabel> labelActorName;
};

}  // namespace game
