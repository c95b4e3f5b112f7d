#pragma once

#include "core/ViewParam.h"
#include "screens/duel/UIDuelInfo.h"
#include "server/requests/DuelRequests.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

class UIItemList;
struct Arena_GameInfo;

struct DuelRoomViewParam : ViewParam {
    String targetId = Empty;  // whom the player has challenged; empty: he was
};

/// Somebody who was touched in a yard: what his company is called, who fights for it, and a way to ask for a duel.
class UIArenaSelectedHeroInfoPopup : public UIPopupBase {
    COMPONENT(UIArenaSelectedHeroInfoPopup, UIPopupBase)
public:
    /// Asks the game server first.
    static void Show(const String& teamId);
    void SendChallenge();

private:
    using Told = GameRequest::GetDuelInfo::ResponseData;
    void Init(const String& teamId, const Told& told);
    void GoTo(const Arena_GameInfo& room);
    void OpenRoom();
    /// A key; null: he can be asked.
    const char* WhyNoDuel() const;

    Ref<UILabel> labelLevel, labelTeamName, labelTeamNameNumber, labelTeamDesc;
    Ref<UIDuelInfo> duelInfo;
    Ref<UIModelViewer> modelViewer;
    Ref<UIItemList> listEquip;
    Ptr<UISwitcherByBool> switcherBySelf, switcherCanChallenge;

    static inline PerWorld<Ref<UIArenaSelectedHeroInfoPopup>> _instance;
    String _targetId;
};

}  // namespace game
