#pragma once

#include "data/ArenaGameRecords.h"
#include "screens/room/ArenaRoomView.h"
#include "screens/room/UIArenaSelectedHeroInfoPopup.h"
#include "screens/room/UIRoomExitPopup.h"

namespace game {

class UIRoomVoice;

/// Two heroes face to face. Whoever is ready stands in the light.
class DuelRoomView : public ArenaRoomView<DuelRoomViewParam> {
    COMPONENT(DuelRoomView, ArenaRoomView<DuelRoomViewParam>)
public:
    void OnSelectRed() { Touch(0); }
    void OnSelectBlue() { Touch(1); }

    /// One of the two places.
    struct Side {
        Ref<GameObject> empty, taken, own, choose, chooses, master, ready, light, dark;
        Ref<UILabel> labelTeamName, labelHeroName;
        Ref<UIRoomVoice> voice;
        static const RecordType Type;
    };

protected:
    void OnStartup() override;
    void Refresh() override;

private:
    void Touch(int32_t side);
    void SendInvitation();
    const Arena_GameEntryInfo* EntryOf(int32_t side) const;

    List<Ptr<Side>> sides = Empty;                 // Red, Blue
    String vsEffectPrefabPath, vsEffectFromRight;  // the own side is blue, as in the battle
    Ref<GameObject> effectRoot, rootGuestReady;    // he chooses his hero first
    Ref<UILabel> labelWaits;
    Ptr<UISwitcherByBool> switcherByIsMaster, switcherByIsBtnOn, switcherByIsReady;
};

/// Somebody asks for a duel: who he is, and yes or no. It closes by itself when he doesn't wait any more.
class UIDuelAnswerPopup : public UIPopupBase {
    COMPONENT(UIDuelAnswerPopup, UIPopupBase)
public:
    static void Show(const String& teamId, UIPopupCallback callback, Func<bool()> waits = nullptr);

protected:
    void OnUpdate() override {
        if (!waits || waits()) return;
        waits = nullptr;
        Close();
    }

private:
    Func<bool()> waits;
    Ref<UILabel> labelLevel, labelTeamName, labelDesc;
    Ref<UIDuelInfo> duelInfo;
};

class UIDuelRoomExitPopup : public UIRoomExitPopup {
    COMPONENT(UIDuelRoomExitPopup, UIRoomExitPopup)
public:
    static void Show(UIPopupCallback callback) {
        UIPopupBase::Show<UIDuelRoomExitPopup>("Ui/Popup/Arena/Duel/DuelRoomExitPopup", std::move(callback));
    }
};

}  // namespace game
