#pragma once

#include "chess/show/ChessBattlePlayer.h"

namespace engine {
class UICollider;
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

/// A skill that a piece may use: its picture, and why it can't.
class UIChessSkillButton : public Component {
    COMPONENT(UIChessSkillButton, Component)
public:
    void Set(int32_t skillType, int32_t cooltime, bool isBlocked);
    void SetSelected(bool selected);
    int32_t SkillType() const { return _skillType; }
    int32_t Cooltime() const { return _cooltime; }
    bool CanUse() const { return _cooltime < 1 && !_isBlocked; }

    Func<void(UIChessSkillButton&, bool)> onPress;

protected:
    void OnStart() override;

private:
    Ref<UITexture> texIcon;
    Ref<GameObject> stateInCooltime, stateIsBlocked, stateSelected;
    Ref<UILabel> labelCooltime, labelName;
    int32_t _skillType = 0, _cooltime = 0;
    bool _isBlocked = false;
};

/// What the piece in turn may do: its skills, whom they reach, and the touch that says whom.
///
/// It sends nothing; whoever shows it hears of choices. Pieces of the other side are shown smaller, and only looked at.
class UIChessSkillController : public Component {
    COMPONENT(UIChessSkillController, Component)
public:
    using SelectCallback = Func<void(int32_t skillType)>;
    using UseCallback = Func<void(int32_t skillType, const std::vector<int32_t>& targetIds)>;

    void ShowSkillButtons(ChessBattlePlayer& player, int32_t battleActorId, bool canControl, SelectCallback select, UseCallback use);
    void HideSkillButtons();
    /// What the other side aims at.
    void SelectSkillButton(int32_t gameActorId, int32_t turn, int32_t skillType);
    void ShowBodyCircle(const ChessBattlePlayer& player, int32_t battleActorId);
    void HideBodyCircle();
    void HideAll();

protected:
    void OnStart() override;
    void OnDestroy() override {
        HideBodyCircle();
        Light(0);
    }

private:
    void OnPress(UIChessSkillButton& button, bool down);
    void Tell(const UIChessSkillButton& button);
    String WhyNot(const UIChessSkillButton& button) const;  // empty: it can be used
    void Select(int32_t skillType);
    std::vector<ChessBattleActor*> Reached(int32_t skillType) const;
    /// Marks whomever that skill would reach now; 0: nobody.
    std::vector<ChessBattleActor*> Light(int32_t skillType);
    void OnPick();
    ChessBattleActor* Actor() const;

    Ref<GameObject> root, buttonRoot;
    List<Ref<UIChessSkillButton>> buttons;  // the last ones are used first: they stand at the edge
    Ref<UICollider> pickCollider;
    float pickPixelRange = 60, smallButtonScaleCanNotControl = 0.6f;
    Ref<GameObject> rootTooltip;
    Ref<UILabel> labelTooltipSkillName, labelTooltipSkillTurn, labelTooltipSkillDesc, labelTooltipReach;

    Ref<ChessBattlePlayer> _player;
    int32_t _battleActorId = 0, _selected = 0;
    bool _canControl = false;
    SelectCallback _select;
    UseCallback _use;
    std::vector<ChessBattleActor*> _candidates;
    Ref<GameObject> _bodyCircle;
    std::vector<Ref<GameObject>> _lights;  // under whomever the skill reaches that is held or chosen
};

}  // namespace game
