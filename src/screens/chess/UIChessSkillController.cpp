/*
 * Lays out one piece's skills as a row of buttons and turns touches into a skill and its targets.
 * ShowSkillButtons binds the row to a player and an actor id. Pressing a button down explains the
 * skill and marks whom it reaches; letting go either selects it or says why it can't be used.
 * Select keeps the reached pieces in _candidates, and a later touch on the pick collider chooses
 * among them and calls the use callback. Marks on the board are kept in _lights and are replaced
 * by each call of Light, whether the skill is merely looked at or really chosen.
 */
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
#include "screens/chess/UIChessSkillInfo.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIChessSkillButton, texIcon, stateInCooltime, stateIsBlocked, stateSelected, labelCooltime, labelName)
MEMBERS(UIChessSkillController, root, buttonRoot, buttons, pickCollider, pickPixelRange, smallButtonScaleCanNotControl, rootTooltip,
        labelTooltipSkillName, labelTooltipSkillTurn, labelTooltipSkillDesc, labelTooltipReach)

/// On the board, under a piece.
static GameObject* PutCircle(ChessActorBody& body, bool isOwn) {
    // Spawning may give nothing, so a null can land in _lights or _bodyCircle; the code that takes
    // circles away tests for it.
    GameObject* circle = EffectLoader::SpawnNormalEffectByPath(isOwn ? "Effect/Common/own_circle" : "Effect/Common/target_circle");
    if (!circle) return nullptr;
    circle->SetParent(&body.Object(), true);
    circle->SetLocalPosition({0, 0.01f, 0});
    circle->SetLocalRotation({});
    circle->SetLocalScale(1);
    return circle;
}

// ---- a button ----

void UIChessSkillButton::OnStart() {
    UICollider* collider = Object().Get<UICollider>();
    if (collider)
        collider->Pressed.Add(this, [this](bool down) {
            if (onPress) onPress(*this, down);
        });
}
// Ends unselected, so a button that is filled again doesn't keep the highlight and the larger
// scale of the skill it showed before.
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
    Object().SetLocalScale(selected ? 1.08f : 1);
}

// ---- the row ----

void UIChessSkillController::OnStart() {
    for (const auto& button : buttons)
        if (button) button->onPress = [this](UIChessSkillButton& pressed, bool down) { OnPress(pressed, down); };
    if (pickCollider) pickCollider->Clicked.Add(this, [this] { OnPick(); });
}

// Looked up by id at each call instead of being kept, so the result is null once the row is hidden
// or the world no longer finds the piece.
ChessBattleActor* UIChessSkillController::Actor() const {
    ChessBattleWorld* world = _player ? _player->World() : nullptr;
    return world ? world->FindBattleActorById(_battleActorId) : nullptr;
}

void UIChessSkillController::ShowSkillButtons(ChessBattlePlayer& player, int32_t battleActorId, bool canControl, SelectCallback select,
                                              UseCallback use) {
    // Clears the callbacks, marks and selection of the piece shown before. If no race data is
    // found below, the row simply stays hidden.
    HideSkillButtons();
    _player = &player;
    _battleActorId = battleActorId;
    const ChessBattleActor* actor = Actor();
    const ChessRaceData* race = actor ? ChessRows().FindChessRaceData(actor->Race()) : nullptr;
    if (!race) return;
    _canControl = canControl;
    _select = std::move(select);
    _use = std::move(use);
    std::vector<int32_t> skills;
    // The leader skill gets no button, nor does a skill without data.
    for (const int32_t skill : actor->Skills())
        if (skill != race->leaderSkill && ChessRows().FindChessSkillData(skill)) skills.push_back(skill);
    // Counts the buttons left over at the front, so that skills fill the row's end. With 4 buttons
    // and 2 skills it is 2: buttons 2 and 3 take skills 0 and 1. With 5 skills the min keeps the
    // unsigned subtraction from wrapping, the result is 0, and the fifth skill isn't shown.
    const size_t empty = buttons.size() - std::min(buttons.size(), skills.size());
    for (size_t i = 0; i < buttons.size(); ++i) {
        if (!buttons[i]) continue;
        buttons[i]->Object().SetActive(i >= empty);
        if (i >= empty)
            buttons[i]->Set(skills[i - empty], actor->GetSkillCooltime(skills[i - empty]), actor->IsBlockedSkill(skills[i - empty]));
    }
    if (buttonRoot) buttonRoot->SetLocalScale(canControl ? 1 : smallButtonScaleCanNotControl);
    Show(root, true);
    // A piece that can't be controlled gets no target picking; OnPress also ignores its buttons.
    if (pickCollider) pickCollider->Object().SetActive(canControl);
}

// _player is cleared before Light(0), which then finds no actor, removes the old marks and adds
// none. Dropping _use also makes OnPick return early. The body circle is left alone; HideAll
// removes that too.
void UIChessSkillController::HideSkillButtons() {
    _use = nullptr;
    _select = nullptr;
    _player = nullptr;
    _battleActorId = _selected = 0;
    _candidates.clear();
    Show(root, false);
    Show(rootTooltip, false);
    if (pickCollider) pickCollider->Object().SetActive(false);
    Light(0);
}
void UIChessSkillController::HideAll() {
    HideSkillButtons();
    HideBodyCircle();
}

void UIChessSkillController::OnPress(UIChessSkillButton& button, bool down) {
    // The check of Actor() covers Tell as well, which uses the actor without testing it again.
    if (!_canControl || !Actor()) return;
    if (down) {
        Tell(button);
        return UISoundTable::PlaySound(UISoundType::ClickSkill1);
    }
    // This part runs on release. A skill that can't be used was still explained on the way down.
    const String why = WhyNot(button);
    if (why.empty()) {
        Select(button.SkillType());
        if (_select) _select(button.SkillType());
    } else {
        // Pressing down had marked the reach of the refused skill, so the marks go back to the
        // selected one, or to nobody while _selected is 0.
        Light(_selected);
        UIAlert::Show(why);
    }
}

// The first reason that applies wins: no action with a chosen target, then turns of rest left,
// then a block, then nobody in reach. CanUse tests the rest too, but that case has returned by
// then, so what it refuses here is a blocked skill.
String UIChessSkillController::WhyNot(const UIChessSkillButton& button) const {
    const int32_t skill = button.SkillType();
    if (!ChessRows().FindChessSkillActionData(skill, ChessSkillTrigger::SelectTarget))
        return Localizer::LT("code.uichessskillcontroller.4");
    if (button.Cooltime() > 0) return Localizer::LTFormat("code.uichessskillcontroller.3", button.Cooltime());
    if (!button.CanUse()) return Localizer::LT("code.uichessskillcontroller.2");
    return Reached(skill).empty() ? Localizer::LT("code.uichessskillcontroller.6") : String(Empty);
}

/// What it does stays to be read until another one is touched, or the turn is over.
void UIChessSkillController::Tell(const UIChessSkillButton& button) {
    const int32_t type = button.SkillType();
    const ChessSkillData* skill = ChessRows().FindChessSkillData(type);
    const ChessBattleAbilitySet& abilities = Actor()->FinalAbilitySet();
    // Lets the description be worked out with this piece's final attack and hp.
    const ChessStrength strength{abilities.attack, abilities.hp};
    Write(labelTooltipSkillName, ChessDescTool::GetSkillName(type));
    Write(labelTooltipSkillTurn, ChessRestOf("code.uichessskillcontroller.1", type));
    Write(labelTooltipSkillDesc, ChessDescTool::GetSkillDesc(type, &strength));
    // Changes the marks but not _selected or _candidates, so looking at a skill doesn't alter what
    // a later pick would use.
    Light(type);
    // A usable skill names its target in the wording for picking. Others get the general text,
    // which also covers passive skills.
    Write(labelTooltipReach, !skill ? String(Empty)
                             : WhyNot(button).empty()
                                 ? Localizer::LTFormat("code.uichessskillcontroller.5", ChessDescTool::GetSkillTarget(skill->target))
                                 : ChessReachOf(*skill));
    Show(rootTooltip, true);
}

// Empty for skill 0, for a missing actor and for a skill without data. An actor can be found only
// through _player, so _player is set wherever it is dereferenced here.
std::vector<ChessBattleActor*> UIChessSkillController::Reached(int32_t skillType) const {
    std::vector<ChessBattleActor*> reached;
    ChessBattleActor* actor = skillType != 0 ? Actor() : nullptr;
    const ChessSkillData* skill = actor ? ChessRows().FindChessSkillData(skillType) : nullptr;
    if (skill) ChessBattleTargetFinder::FindPossibleTargets(*_player->World(), *actor, *skill, reached);
    return reached;
}

std::vector<ChessBattleActor*> UIChessSkillController::Light(int32_t skillType) {
    // The list is emptied as it is walked, and an effect that is no longer spawned is skipped
    // instead of being despawned a second time.
    for (const Ref<GameObject>& light : std::exchange(_lights, {}))
        if (light && EffectLoader::IsSpawned(light.Get())) EffectLoader::Despawn(light.Get());
    ChessHudRoot* hud = ChessHudRoot::Instance();
    if (hud) hud->ClearIndicators();
    std::vector<ChessBattleActor*> reached = Reached(skillType);
    // Past this point both the actor and the skill's data exist, since Reached gives nobody
    // without them; the lookups below rely on that.
    if (reached.empty()) return reached;
    const ChessBattleActor* actor = Actor();
    const bool hasAdvantage = ChessSkillDataExtensions::HasAttrAdvantage(ChessRows().FindChessSkillData(skillType)->actionDatas);
    for (const ChessBattleActor* each : reached) {
        ChessActorBody* body = _player->FindBodyByBattleActorId(each->Id());
        if (!body) continue;
        // The acting piece gets an indicator when it is reached, but no circle. The circle's
        // colour depends on whether the piece is mine, while the indicator compares it with the
        // acting piece's side, so the two differ when the opponent acts.
        if (each != actor) _lights.emplace_back(PutCircle(*body, each->ClientId() == _player->MyClientId()));
        if (!hud) continue;
        // The sign decides: above 0 is WeakEnemy, below 0 StrongEnemy, 0 NormalEnemy. A skill with
        // attribute advantage overrides it, so -0.2 becomes WeakEnemy with such a skill and
        // StrongEnemy without.
        const float relation = ChessBattleFormula::GetAttrCounterCoefficient(actor->Attr(), each->Attr());
        using enum ChessIndicatorType;
        hud->AddIndicator(*body, each->ClientId() == actor->ClientId() ? Friend
                                 : hasAdvantage || relation > 0        ? WeakEnemy
                                 : relation < 0                        ? StrongEnemy
                                                                       : NormalEnemy);
    }
    return reached;
}

void UIChessSkillController::Select(int32_t skillType) {
    _selected = skillType;
    // Who can be picked is settled now; OnPick reads this list and doesn't search again.
    _candidates = Light(skillType);
    for (const auto& button : buttons)
        if (button && button->Object().ActiveSelf()) button->SetSelected(button->SkillType() == skillType);
}
// Ignored unless both the piece and its turn match what is shown, so a late message can't mark the
// wrong skill. It calls Select directly, and so the select callback isn't told.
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
    const ChessSkillData* skill = ChessRows().FindChessSkillData(_selected);
    if (!touch || !camera || !hud || !skill || !Actor() || !_use) return;
    // Finger and bodies are compared in the space of the UI camera; hud->Sight() brings a body's
    // centre there from the board.
    const Vec3 finger = camera->ToWorld(touch->position);
    float least = 1e9f;
    int32_t chosen = 0;
    for (const ChessBattleActor* candidate : _candidates) {
        const ChessActorBody* body = _player->FindBodyByBattleActorId(candidate->Id());
        if (!body) continue;
        const Vec3 away = (hud->Sight().Place(body->CenterPosition()) - finger) * UnitsPerWorld;
        const float distance = std::hypot(away.x, away.y);
        // The touch must fall in a box around the body's centre, whose height grows with the body:
        // with a range of 60 and a height of 2, less than 60 sideways and less than 120 up or
        // down. Among those that fit the smallest distance wins, so 30 beats 50, and on a tie the
        // earlier candidate stays.
        if (std::abs(away.x) >= pickPixelRange || std::abs(away.y) >= body->Height() * pickPixelRange || distance >= least) continue;
        least = distance;
        chosen = candidate->Id();
    }
    // 0 stands for no piece, so a touch beside them all does nothing and the selection remains.
    if (chosen == 0) return;
    std::vector<int32_t> targets;
    if (ChessSkillDataExtensions::IsSingle(skill->target)) targets = {chosen};
    else
        for (const ChessBattleActor* candidate : _candidates) targets.push_back(candidate->Id());
    // The callback may hide the row, which clears _use; the copy keeps the function alive while it
    // runs.
    const UseCallback use = _use;
    use(_selected, targets);
}

// There is one body circle at a time, apart from _lights, so changing the marked targets doesn't
// remove it.
void UIChessSkillController::ShowBodyCircle(const ChessBattlePlayer& player, int32_t battleActorId) {
    HideBodyCircle();
    if (ChessActorBody* body = player.FindBodyByBattleActorId(battleActorId))
        _bodyCircle = PutCircle(*body, body->ClientId() == player.MyClientId());
}
void UIChessSkillController::HideBodyCircle() {
    if (_bodyCircle && EffectLoader::IsSpawned(_bodyCircle.Get())) EffectLoader::Despawn(_bodyCircle.Get());
    _bodyCircle = nullptr;
}

}  // namespace game
