/*
 * Shows the name, portrait and health of one actor in whichever configured look fits the given
 * type. Init picks the look, moves the subscription to the new actor and draws everything once;
 * after that HpChanged brings each redraw of the health, so nothing is polled. The two Invalidate
 * methods do nothing until a look and a target exist, so SetCustomName may be called before Init
 * as well as after it.
 */
#include "battle/show/panel/UIBattleTargetHp.h"

#include "account/hero/ActorDescTool.h"
#include "data/HeroRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "text/PercentLeft.h"

namespace game {

RECORD_ENUM_NAMED(UIBattleTargetHp::Type, "UIBattleTargetHp.Type", None, MissionTarget, BigBoss)
RECORD_IN(UIBattleTargetHp, Config, type, root, labelName, labelHp, labelHpPer, labelHpFmt, labelHpPerFmt, hpBar, texPortrait)
MEMBERS(UIBattleSubUi)
MEMBERS(UIBattleTargetHp, configs)

void UIBattleTargetHp::Init(Type type, IActor* target) {
    // Without a target the panel stays as it was, with the former actor and its subscription.
    if (!target) return;
    for (const auto& config : configs) {
        // Roots of the other types are hidden in the same pass. If several configs share the type,
        // the last of them becomes the current one.
        if (config->root) config->root->SetActive(config->type == type);
        if (config->type == type) _curConfig = config;
    }
    // Init may run again. Without this the former actor would go on redrawing the panel, and the
    // same actor would be listened to twice.
    if (_target) _target->Events().HpChanged.RemoveAllOf(this);
    _target = target;
    target->Events().HpChanged.Add(this, [this](IActor&) { InvalidateTargetHp(); });
    if (_curConfig && _curConfig->texPortrait)
        _curConfig->texPortrait->SetPicture(
            PortraitTable::Instance().GetTexture(target->Parameter().RaceType(), target->Parameter().Schema()->costume));
    // The event tells only of changes, so the first values have to be written here.
    InvalidateName();
    InvalidateTargetHp();
}

void UIBattleTargetHp::SetCustomName(const String& customName) {
    _customName = customName;
    InvalidateName();
}
float UIBattleTargetHp::Height() const {
    // The height is 0 while no look is chosen, or if its root is missing or has no widget.
    const UIWidget* shown = _curConfig && _curConfig->root ? _curConfig->root->Get<UIWidget>() : nullptr;
    return shown ? shown->Height() : 0;
}
void UIBattleTargetHp::InvalidateName() {
    if (!_curConfig || !_curConfig->labelName || !_target) return;
    _curConfig->labelName->SetText(_customName.empty() ? ActorDescTool::GetActorName(_target->Parameter().RaceType()) : _customName);
}
void UIBattleTargetHp::InvalidateTargetHp() {
    if (!_curConfig || !_target) return;
    const float share = _target->CurHpRatio();
    if (_curConfig->labelHp) _curConfig->labelHp->SetText(Format(_curConfig->labelHpFmt.View(), _target->CurHp(), _target->MaxHp()));
    // Dividing by 100 makes a fraction of the percentage, as a P format expects: 37 becomes 0.37
    // and is written as 37 percent. The bar takes the share itself.
    if (_curConfig->labelHpPer) _curConfig->labelHpPer->SetText(Format(_curConfig->labelHpPerFmt.View(), float(PercentLeft(share)) / 100));
    if (_curConfig->hpBar) _curConfig->hpBar->Set(share);
}

}  // namespace game
