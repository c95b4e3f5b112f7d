#pragma once

#include "engine/base/Func.h"
#include "screens/adventure/packs/UISpecialQuestPackInfo.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

class Quest;

/// One quest of a pack.
struct UISpecialQuestInfoSource {
    Quest* quest = nullptr;
};
class UISpecialQuestListElem : public UIInfo<UISpecialQuestInfoSource> {
    COMPONENT(UISpecialQuestListElem, UIInfo<UISpecialQuestInfoSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelTitle;
    Ref<GameObject> stateCompleted, stateInProgress, stateLocked;
};
class UISpecialQuestList : public UIList<UISpecialQuestListElem, UISpecialQuestInfoSource> {
    COMPONENT(UISpecialQuestList, UIList<UISpecialQuestListElem, UISpecialQuestInfoSource>)
};

/// Everything that a player does with one pack of quests: takes it on, sets out for it, gives it up, and hands it in.
class UISpecialQuestPackPopup : public UIPopupBase {
    COMPONENT(UISpecialQuestPackPopup, UIPopupBase)
public:
    static void Show(int32_t questPackType, UIPopupCallback callback);
    /// Whoever closes it with another result than Ok has changed nothing.
    static void CancelSpecialQuestPack(int32_t questPackType, bool dontAsk, Func<void(bool)> callback);

    void OnAcceptBtnClicked();
    void OnInactiveAcceptBtnClicked();
    void OnCancelBtnClicked();
    void OnInactiveCancelBtnClicked();
    void OnCompleteBtnClicked();
    void OnMoveBtnClicked();
    void OnAutoBtnClicked();

private:
    void Init(int32_t questPackType);
    void RefreshSwitch();
    void ReplaceRunning(const Ptr<SpecialQuestMatrixSchema>& matrix);
    void RunAcceptSpecialQuestPackSequence();

    Ref<UISpecialQuestPackInfo> questPackInfo;
    Ref<UISpecialQuestList> questList;
    Ptr<UISwitcherByString> switchState;  // "BeforeAccept", "AfterAccept", "StoryAccepted", "CanComplete", "InWaitTime", "Ended", "Locked"

    int32_t _questPackType = 0;
    int64_t _popupPickTime = 0;  // whose day's quests are shown
};

}  // namespace game
