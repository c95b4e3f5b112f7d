#pragma once

#include "screens/guide/NotifierContexts.h"
#include "screens/minigame/MiniGameEventContext.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"

namespace game {

/// The notice of a stall, by its MiniGameType.
class UIStallListElem : public UIInfo<int32_t> {
    COMPONENT(UIStallListElem, UIInfo<int32_t>)
protected:
    void OnRefresh() override;

private:
    Ref<UITexture> texPoster;
    Ref<UILabel> labelName;
    Ref<UIMiniGameContextNotifier> notifier;
};
class UIStallList : public UIList<UIStallListElem, int32_t> {
    COMPONENT(UIStallList, UIList<UIStallListElem, int32_t>)
};

/// Skitta's stalls side by side: one is chosen, and its page stands beside them.
class UIStallsPopup : public UIPopupBase {
    COMPONENT(UIStallsPopup, UIPopupBase)
public:
    static void Show(MiniGameType type);
    void ChooseGame(UIStallListElem& notice);

private:
    void Init(MiniGameType type);
    Ref<UIStallList> listGames;
    Ref<MiniGameEventContext> page;
};

}  // namespace game
