#include "screens/chess/UIChessSkillController.h"

#include <algorithm>
#include <cmath>

#include "account/modes/ChessDescTool.h"
#include "battle/show/effect/EffectLoader.h"
#include "chess/battle/ChessBattleFormula.h"
#include "chess/battle/ChessBattleTargetFinder.h"
#include "chess/show/ChessHudRoot.h"
#include "data/BalanceManager.h"
#include "data/ChessSkillDataExtensions.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIChessSkillButton, texIcon, stateInCooltime, stateIsBlocked, stateSelected, labelCooltime, labelName)
MEMBERS(UIChessSkillController, root, buttonRoot, buttons, pickCollider, pickPixelRange, smallButtonScaleCanNotControl, rootTooltip,
        labelTooltipSkillName, labelTooltipSkillTurn, labelTooltipSkillDesc)
MEMBERS(UIChessSkillInfo, texIcon, labelFormatters, switchers)
MEMBERS(UIChessSkillListElem)
MEMBERS(UIChessSkillList)

static const ChessBalanceData& Rows() { return *BalanceManager::GetChessBalanceData(); }

String ChessRestOf(const char* key, int32_t skillType) {
    const ChessSkillActionData* action = Rows().FindChessSkillActionData(skillType, ChessSkillTrigger::SelectTarget);
    return action && action->cooltime > 0 ? Format(Localizer::LT(key).View(), action->cooltime) : String(Empty);
}

// ---- a button ----

void UIChessSkillButton::OnStart() {
    UICollider* collider = Object().Get<UICollider>();
    if (collider)
        collider->Pressed.Add(this, [this](bool down) {
            if (onPress) onPress(*this, down);
        });
}
void UIChessSkillButton::Set(int32_t skillType, int32_t cooltime, bool isBlocked) {
    _skillType = skillType;
    _cooltime = cooltime;
    _isBlocked = isBlocked;
    if (texIcon) texIcon->SetPicture(ChessSkillIconTable::Instance().GetTexture(skillType));
    Show(stateInCooltime, cooltime > 0);
    Show(stateIsBlocked, isBlocked);
    Write(labelCooltime, Format("{0}", cooltime));
    Write(labelName, ChessDescTool::GetSkillName(skillType));
    SetSelected(false);
}
void UIChessSkillButton::SetSelected(bool selected) {
    Show(stateSelected, selected);
    Object().SetLocalScale(selected ? 1.2f : 1);
}

// ---- the row ----

void UIChessSkillController::OnStart() {
    for (const auto& button : buttons)
        if (button) button->onPress = [this](UIChessSkillButton& pressed, bool down) { OnPress(pressed, down); };
    if (pickCollider) pickCollider->Clicked.Add(this, [this] { OnPick(); });
    HideSkillButtons();
}

ChessBattleActor* UIChessSkillController::Actor() const {
    ChessBattleWorld* world = _player ? _player->World() : nullptr;
    return world ? world->FindBattleActorById(_battleActorId) : nullptr;
}

void UIChessSkillController::ShowSkillButtons(ChessBattlePlayer& player, int32_t battleActorId, bool canControl, SelectCallback select,
                                              UseCallback use) {
    HideSkillButtons();
    _player = &player;
    _battleActorId = battleActorId;
    const ChessBattleActor* actor = Actor();
    const ChessRaceData* race = actor ? Rows().FindChessRaceData(actor->Race()) : nullptr;
    if (!race) return;
    _canControl = canControl;
    _select = std::move(select);
    _use = std::move(use);
    std::vector<int32_t> skills;
    for (const int32_t skill : actor->Skills())
        if (skill != race->leaderSkill && Rows().FindChessSkillData(skill)) skills.push_back(skill);
    const size_t empty = buttons.size() - std::min(buttons.size(), skills.size());
    for (size_t i = 0; i < buttons.size(); ++i) {
        if (!buttons[i]) continue;
        buttons[i]->Object().SetActive(i >= empty);
        if (i >= empty)
            buttons[i]->Set(skills[i - empty], actor->GetSkillCooltime(skills[i - empty]), actor->IsBlockedSkill(skills[i - empty]));
    }
    if (buttonRoot) buttonRoot->SetLocalScale(canControl ? 1 : smallButtonScaleCanNotControl);
    Show(root, true);
    if (pickCollider) pickCollider->Object().SetActive(canControl);
}

void UIChessSkillController::HideSkillButtons() {
    _use = nullptr;
    _select = nullptr;
    _player = nullptr;
    _battleActorId = _selected = 0;
    _candidates.clear();
    Show(root, false);
    Show(rootTooltip, false);
    if (pickCollider) pickCollider->Object().SetActive(false);
    if (ChessHudRoot* hud = ChessHudRoot::Instance()) hud->ClearIndicators();
}
void UIChessSkillController::HideAll() {
    HideSkillButtons();
    HideBodyCircle();
}

void UIChessSkillController::OnPress(UIChessSkillButton& button, bool down) {
    if (!_canControl) return;
    Show(rootTooltip, down);
    if (down) {
        const int32_t skill = button.SkillType();
        Write(labelTooltipSkillName, ChessDescTool::GetSkillName(skill));
        Write(labelTooltipSkillTurn, ChessRestOf("code.uichessskillcontroller.1", skill));
        Write(labelTooltipSkillDesc, ChessDescTool::GetSkillDesc(skill));
        return UISoundTable::PlaySound(UISoundType::ClickSkill1);
    }
    if (!Actor()) return;
    if (!button.CanUse()) return UIAlert::Show(Localizer::LT("code.uichessskillcontroller.2"));
    const int32_t skill = button.SkillType();
    if (Select(skill) && _select) _select(skill);
}

/// False for a skill that works by itself.
bool UIChessSkillController::Select(int32_t skillType) {
    ChessBattleActor* actor = Actor();
    const ChessSkillData* skill = Rows().FindChessSkillData(skillType);
    ChessHudRoot* hud = ChessHudRoot::Instance();
    if (!actor || !skill || !Rows().FindChessSkillActionData(skillType, ChessSkillTrigger::SelectTarget)) return false;
    _selected = skillType;
    _candidates.clear();
    ChessBattleTargetFinder::FindPossibleTargets(*_player->World(), *actor, *skill, _candidates);
    const bool hasAdvantage = ChessSkillDataExtensions::HasAttrAdvantage(skill->actionDatas);
    if (hud) hud->ClearIndicators();
    for (const ChessBattleActor* candidate : _candidates) {
        ChessActorBody* body = _player->FindBodyByBattleActorId(candidate->Id());
        if (!body || !hud) continue;
        const float relation = ChessBattleFormula::GetAttrCounterCoefficient(actor->Attr(), candidate->Attr());
        using enum ChessIndicatorType;
        hud->AddIndicator(*body, candidate->ClientId() == actor->ClientId() ? Friend
                                 : hasAdvantage || relation > 0             ? WeakEnemy
                                 : relation < 0                             ? StrongEnemy
                                                                            : NormalEnemy);
    }
    for (const auto& button : buttons)
        if (button && button->Object().ActiveSelf()) button->SetSelected(button->SkillType() == skillType);
    return true;
}
void UIChessSkillController::SelectSkillButton(int32_t gameActorId, int32_t turn, int32_t skillType) {
    const ChessBattleActor* actor = Actor();
    if (actor && actor->ExternalId() == gameActorId && actor->Turn() == turn) Select(skillType);
}

/// The touch means the nearest of those whom the skill reaches. One that reaches all is only confirmed by it.
void UIChessSkillController::OnPick() {
    UISystem& ui = GetWorld().Service<UISystem>();
    const UITouch* touch = ui.CurrentTouch();
    const UICamera* camera = ui.CameraOf(Object().Layer());
    const ChessHudRoot* hud = ChessHudRoot::Instance();
    const ChessSkillData* skill = Rows().FindChessSkillData(_selected);
    if (!touch || !camera || !hud || !skill || !Actor() || !_use) return;
    const Vec3 finger = camera->ToWorld(touch->position);
    float least = 1e9f;
    int32_t chosen = 0;
    for (const ChessBattleActor* candidate : _candidates) {
        const ChessActorBody* body = _player->FindBodyByBattleActorId(candidate->Id());
        if (!body) continue;
        const Vec3 away = (hud->Sight().Place(body->CenterPosition()) - finger) * UnitsPerWorld;
        const float distance = std::hypot(away.x, away.y);
        if (std::abs(away.x) >= pickPixelRange || std::abs(away.y) >= body->Height() * pickPixelRange || distance >= least) continue;
        least = distance;
        chosen = candidate->Id();
    }
    if (chosen == 0) return;
    std::vector<int32_t> targets;
    if (ChessSkillDataExtensions::IsSingle(skill->target)) targets = {chosen};
    else
        for (const ChessBattleActor* candidate : _candidates) targets.push_back(candidate->Id());
    const UseCallback use = _use;
    use(_selected, targets);
}

void UIChessSkillController::ShowBodyCircle(const ChessBattlePlayer& player, int32_t battleActorId) {
    HideBodyCircle();
    ChessActorBody* body = player.FindBodyByBattleActorId(battleActorId);
    GameObject* circle = body ? EffectLoader::SpawnNormalEffectByPath(
                                    body->ClientId() == player.MyClientId() ? "Effect/Common/own_circle" : "Effect/Common/target_circle")
                              : nullptr;
    if (!circle) return;
    circle->SetParent(&body->Object(), true);
    circle->SetLocalPosition({0, 0.01f, 0});
    circle->SetLocalRotation({});
    circle->SetLocalScale(1);
    _bodyCircle = circle;
}
void UIChessSkillController::HideBodyCircle() {
    if (_bodyCircle && EffectLoader::IsSpawned(_bodyCircle.Get())) EffectLoader::Despawn(_bodyCircle.Get());
    _bodyCircle = nullptr;
}

void UIChessSkillInfo::OnRefresh() {
    const int32_t skill = Source();
    if (skill == 0) return;
    if (texIcon) texIcon->SetPicture(ChessSkillIconTable::Instance().GetTexture(skill));
    const bool exists = Rows().FindChessSkillData(skill) != nullptr;
    AnswerLayout(
        [&](LabelFormatterValueType value) -> FormatValue {
            if (!exists) return String(Empty);
            if (value == LabelFormatterValueType::Name) return ChessDescTool::GetSkillName(skill);
            if (value == LabelFormatterValueType::Desc) return ChessDescTool::GetSkillDesc(skill);
            return value == LabelFormatterValueType::Cooltime ? ChessRestOf("code.uichessskillinfo.1", skill) : String(Empty);
        },
        [exists](LabelFormatterConditionType) { return exists; });
}

}  // namespace game
