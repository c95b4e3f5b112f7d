#pragma once

#include "data/MissionRecords.h"
#include "screens/mission/MissionUtil.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UIProgressBar;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

struct StageData;

/// One degree of a mission, as a screen shows it.
struct UIDegreeInfoSource {
    String name, desc;  // and what it asks for, where that is told
    bool locked = false, cleared = false;
    int32_t degree = 0;
    int32_t rank = 0;  // the best one reached
    const StageData* stageData = nullptr;
    int32_t difficulty = 0;
    int32_t minHigherDegree = 0, maxHigherDegree = 0;  // of the difficulty
    int32_t higherDegree = 0, lowerDegree = 0;
};

class UIDegreeInfo : public UIInfo<UIDegreeInfoSource> {
    COMPONENT(UIDegreeInfo, UIInfo<UIDegreeInfoSource>)
    LAYOUT_ASKS((Name, Degree, Desc), (Always))
public:
    enum class FxMethod : int32_t { None, PlaySequence, PlaySound, ActivateStateLock, ActivateStateUnlock };
    /// One step of what is seen and heard when the degree has just opened.
    struct FxVarying {
        FxMethod method{};
        List<Ref<GameObject>> targets;  // an effect stands on the first
        bool enabled = true;
        float startTime = 0, duration = 0;  // seconds
        String fxSequencePath;
        int32_t soundType = 0;
        static const RecordType Type;
    };
    void PlayFrontEffect();

protected:
    void OnRefresh() override;
    void OnDisable() override { StopEffects(); }

private:
    void Play(const FxVarying& step);
    void ShowLock(bool locked);
    void StopEffects();

    Ref<GameObject> stateLocked, stateUnlocked, stateCleared, stateNotCleared;
    Ref<GameObject> starNull, starSilver, starGold;
    List<Ptr<FxVarying>> frontFxVarying;
    List<Ref<GameObject>> running;
};
const EnumType* EnumNames(const UIDegreeInfo::FxMethod*);

class UIDegreeListElem : public UIDegreeInfo {
    COMPONENT(UIDegreeListElem, UIDegreeInfo)
public:
    using UIDegreeInfo::SetSourceOnly;
    UISource<UIDegreeInfoSource>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIDegreeInfo::SetSourceOnly(source, param);
    }
};
class UIDegreeList : public UIList<UIDegreeListElem, UIDegreeInfoSource> {
    COMPONENT(UIDegreeList, UIList<UIDegreeListElem, UIDegreeInfoSource>)
};

/// One mission: what it is, whether it is open, and how many battles it still has.
class UIMissionInfo : public UIInfo<MissionSchema> {
    COMPONENT(UIMissionInfo, UIInfo<MissionSchema>)
    LAYOUT_ASKS((None, Name = 100, Desc, RemainedBattleCnt, MaxBattleCnt, RemainedWaitTime, DescShort, CurBattleCnt, UnlockDesc, EnergyCost,
                 BreakIntoCount, CurDegree),
                (Always, CanEnter, IsLock, HasRemainedTime, HasBreakIntoCount, IfIsAlwaysOpened = 10, ClearedFirstLevel = 20))
public:
    struct StateContext {
        MissionState state{};
        Ref<GameObject> objState;
        Ref<UITexture> textureIcon;
        Ref<UILabel> labelRemainedTime;
        Ref<UIProgressBar> barRemainedTime;
        static const RecordType Type;
    };

    MissionState State() const { return _state; }
    void RefreshState();
    void SetRemainedTimeForOpenLabel(const String& text) { SetTime(MissionState::WaitOpen, "code.uimissioninfo.2", text); }
    void SetRemainedTimeForCloseLabel(const String& text) { SetTime(MissionState::Open, "code.uimissioninfo.3", text); }
    void SetRemainedTimeLabel(const String& text) { SetTime(MissionState::WaitCoolTime, "code.uimissioninfo.1", text); }
    void SetRemainedTimeForCloseProgressBar(int64_t total, int64_t remained);
    void ClearRemainedTimes();

protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;
    const StateContext* ContextOf(MissionState state) const;
    void SetTime(MissionState state, const char* key, const String& text);

    List<Ptr<StateContext>> stateContexts;
    Ref<UITexture> textureHost;     // who asks for help
    Ref<UITexture> textureMission;  // the mission's own picture
    Ref<UISprite> spriteMissionRewardIcon;
    Ref<UILabel> labelMissionRewardDesc;
    MissionState _state{};
};

class UIMissionListElem : public UIMissionInfo {
    COMPONENT(UIMissionListElem, UIMissionInfo)
public:
    using UIMissionInfo::SetSourceOnly;
    UISource<MissionSchema>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIMissionInfo::SetSourceOnly(source, param);
    }
    /// Its place in the list, from 1, where there is no room for names.
    void SetNumber(int32_t number);

private:
    Ref<UILabel> labelNumber;
};
class UIMissionList : public UIList<UIMissionListElem, MissionSchema> {
    COMPONENT(UIMissionList, UIList<UIMissionListElem, MissionSchema>)
};

/// How many battles a set of missions still has together.
class UIMissionSetInfo : public UIInfo<MissionSetSchema> {
    COMPONENT(UIMissionSetInfo, UIInfo<MissionSetSchema>)
    LAYOUT_ASKS((None, RemainedBattleCnt = 100, MaxBattleCnt), (Always))
protected:
    void OnRefresh() override;
};

/// Orders of missions: first those that are open, then by when and which.
struct UIMissionListSorter {
    static void AdventMissionSorter(List<Ptr<MissionSchema>>& missions);
    static void EventMissionSorter(List<Ptr<MissionSchema>>& missions);
};

}  // namespace game
