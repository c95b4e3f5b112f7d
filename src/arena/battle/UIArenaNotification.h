#pragma once

#include <deque>
#include <vector>

#include "battle/rules/actor/IActor.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "ui/UISwitcher.h"

namespace Arena::Protocol {
class ChangeCaptureStateNotifyMsg;
class DieNotifyMsg;
class GainKillBonusScoreNotifyMsg;
}  // namespace Arena::Protocol

namespace engine {
class UILabel;
class UIPanel;
class UITexture;
}  // namespace engine

namespace game {

/// Who has brought whom down, and what that gives; who has taken a lamp. One after the other; what still waits ends with the battle.
class UIArenaNotification : public UIBattleSubUi {
    COMPONENT(UIArenaNotification, UIBattleSubUi)
public:
    enum class Kind : int32_t { Kill, Fall, Bonus, OurCapture, TheirCapture, Trunk };
    struct Face {
        String name;
        int32_t race = 0;
    };
    struct Notice {
        Kind kind = Kind::Kill;
        bool isOurs = true;  // it is good for the player's side
        String killer = Empty, target = Empty;
        int32_t killerFace = 0, targetFace = 0;  // races; 0: nobody's
        String text = Empty;
        std::vector<Face> lighters = {};  // who has taken the lamp
    };
    struct Lighter {
        Ref<GameObject> root;
        Ref<UITexture> texPort;
        Ref<UILabel> labelName;
        static const RecordType Type;
    };
    void Init(const BattleSubUi&) override;
    void Show(Notice notice) { waiting.push_back(std::move(notice)); }

protected:
    void OnUpdate() override;

private:
    void Tell(const ::Arena::Protocol::DieNotifyMsg& told);
    void Tell(const ::Arena::Protocol::GainKillBonusScoreNotifyMsg& told);
    void Tell(const ::Arena::Protocol::ChangeCaptureStateNotifyMsg& told);
    void Begin(const Notice& notice);

    Ref<UIPanel> panel;
    Ref<UILabel> labelKillerName, labelTargetName;
    List<Ref<UILabel>> labelKillBuffs = Empty;  // one of them is seen, by whom it is good for
    Ref<GameObject> rootKillerPort, rootTargetPort;
    Ref<UITexture> texKillerPort, texTargetPort;
    List<Ptr<Lighter>> lighters = Empty;
    Ptr<UISwitcherByString> switcherByKind;
    Ptr<UISwitcherByBool> switcherByIsOurs;

    std::deque<Notice> waiting;
    float age = -1;  // of the one on the screen, seconds; below 0: none
    bool listens = false;
};
const EnumType* EnumNames(const UIArenaNotification::Kind*);

}  // namespace game
