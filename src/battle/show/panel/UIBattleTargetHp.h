#pragma once

#include "battle/rules/actor/IActor.h"
#include "battle/show/panel/UIBattleSubUi.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UITexture;
}  // namespace engine

namespace game {

/// The name and health of the one who matters: whom a mission is about, or its big boss.
class UIBattleTargetHp : public UIBattleSubUi {
    COMPONENT(UIBattleTargetHp, UIBattleSubUi)
public:
    enum class Type : int32_t { None, MissionTarget, BigBoss };

    /// The look for one type. Everything may be missing.
    struct Config {
        Type type = Type::None;
        Ref<GameObject> root;
        Ref<UILabel> labelName, labelHp, labelHpPer;
        String labelHpFmt = "{0:N0} / {1:N0}", labelHpPerFmt = "{0:P0}";
        Ref<UIProgressBar> hpBar;
        Ref<UITexture> texPortrait;
        static const RecordType Type;
    };

    void Init(const BattleSubUi& panel) override { Init(UIBattleTargetHp::Type(panel.form), panel.about.Get()); }
    void Init(Type type, IActor* target);
    void SetCustomName(const String& customName);
    /// Of what is shown: messages stand below it.
    float Height() const;

private:
    void InvalidateName();
    void InvalidateTargetHp();

    List<Ptr<Config>> configs;
    Ptr<Config> _curConfig;
    Ref<IActor> _target;
    String _customName;
};
const EnumType* EnumNames(const UIBattleTargetHp::Type*);

}  // namespace game
