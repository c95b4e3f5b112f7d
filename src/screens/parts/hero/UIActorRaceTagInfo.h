#pragma once

#include "data/Enums.h"
#include "data/RewardRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UISprite;
class UITexture;
}  // namespace engine

// Elements: which a hero has, and whom they beat.

namespace game {

class UIEffectTexture;

/// An element, and how somebody fares against it.
struct UIActorRaceTagInfoSource {
    int32_t tag = 0;  // a RaceTag
    bool isStrong = false, isWeak = false;

    /// One for each element among the tags.
    static List<Ptr<UIActorRaceTagInfoSource>> Of(int32_t raceTags);
};

class UIActorRaceTagInfo : public UIInfo<UIActorRaceTagInfoSource>, public ISourceTarget<ActorSchema> {
    COMPONENT(UIActorRaceTagInfo, UIInfo<UIActorRaceTagInfoSource>)
    LAYOUT_ASKS((None, Name, Type, Desc), (Always))
public:
    // Of a hero it shows his element.
    void SetChainedSource(const Ptr<ActorSchema>& hero, const Ptr<UIParam>& param) override;
    void SetChainedParam(const Ptr<UIParam>& param) override { SetParamOnly(param); }
    void RefreshChained() override { Refresh(); }

protected:
    void OnRefresh() override;

private:
    Ref<UITexture> texIcon;
    Ref<UISprite> sprElement;  // the sign that heroes bear, too
};

class UIActorRaceTagListElem : public UIActorRaceTagInfo {
    COMPONENT(UIActorRaceTagListElem, UIActorRaceTagInfo)
};
class UIActorRaceTagList : public UIList<UIActorRaceTagListElem, UIActorRaceTagInfoSource> {
    COMPONENT(UIActorRaceTagList, UIList<UIActorRaceTagListElem, UIActorRaceTagInfoSource>)
};

/// All elements, one of them chosen and explained.
class UIActorStrongWeakInfo : public UIInfo<int32_t> {
    COMPONENT(UIActorStrongWeakInfo, UIInfo<int32_t>)
public:
    struct StrongWeakConfig {
        RaceTag tag = RaceTag::None;
        Ref<GameObject> root, select;  // what is touched, and what marks it
        Ref<UIEffectTexture> effectTexture;
        static const RecordType Type;
    };
    void SelectTag(int32_t tag);

protected:
    void OnRefresh() override;
    void OnStart() override;
    void OnEnable() override { Highlight(); }

private:
    /// Light on the one that it was opened with.
    void Highlight();

    List<Ptr<StrongWeakConfig>> strongWeakConfigs;
    Ref<UIActorRaceTagInfo> infoTag;
};

class UIActorStrongWeakPopup : public UIPopupBase {
    COMPONENT(UIActorStrongWeakPopup, UIPopupBase)
public:
    static void Show(int32_t tag, int32_t race, UIPopupCallback callback);

private:
    Ref<UIActorStrongWeakInfo> info;
    Ref<UILabel> labelTitle;
};

/// How a hero fares against those who wait: "strong", "weak", "conflict", or nothing.
struct UIActorStrongWeakInfoForTargetSource {
    const RaceData* raceData = nullptr;
    int32_t targetRaceTag = 0;
};
class UIActorStrongWeakInfoForTarget : public UIInfo<UIActorStrongWeakInfoForTargetSource> {
    COMPONENT(UIActorStrongWeakInfoForTarget, UIInfo<UIActorStrongWeakInfoForTargetSource>)
protected:
    void OnRefresh() override;

private:
    Ptr<UISwitcherByString> switcherByRaceTagRelationState;
};

}  // namespace game
