/*
 * Fills the popups about single pieces: a gained level, the elements, the choice among the known
 * pieces, and the entrance of a new one. The first three are set up once in Show. The entrance is
 * a routine that takes one piece after the other: while its popup is open, further calls of Show
 * queue their piece in _waiting, and Run works through that queue before it closes.
 */
#include "screens/chess/UIChessPiecePopups.h"

#include "account/modes/ChessDescTool.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RewardRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIPanel.h"
#include "showcase/UIEffectUtil.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIBlockerManager.h"

namespace game {

MEMBERS(UIChessActorLevelUpResultPopup, abilLabelConfigs, labelPrevLevel, labelCurLevel, infoActor, wingEffectRoot)
RECORD_IN(UIChessActorLevelUpResultPopup, AbilLabelConfig, HOLDS(abilType, ChessAbilityType), labelDesc, labelPrevVal, labelCurVal)
MEMBERS(UIChessActorStrongWeakPopup)
MEMBERS(UIChessGameActorListPopup, listActor)
METHODS(UIChessGameActorListPopup, OnSelectedGameActorListElem)
MEMBERS(UIChessActorCardHighlightPopup, chessActorInfo, panelInfo, rootHint)
METHODS(UIChessActorCardHighlightPopup, OnDrag, OnTouch)

void UIChessActorLevelUpResultPopup::Show(int32_t raceType, int32_t prevLevel, int32_t curLevel, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIChessActorLevelUpResultPopup>("Ui/Popup/Chess/ChessActorLevelUpResultPopup", std::move(callback));
    if (!popup) return;
    // The same race at two levels, so that each ability below is worked out twice by the same
    // formula. From level 2 to 3, the left values are those at 2 and the right ones those at 3.
    const ChessPiece before{raceType, prevLevel}, now{raceType, curLevel};
    Write(popup->labelPrevLevel, Format("{0}", prevLevel));
    Write(popup->labelCurLevel, Format("{0}", curLevel));
    if (popup->infoActor)
        popup->infoActor->SetSource(std::make_shared<ChessActorSchema>(ChessActorSchema{.race = raceType, .level = curLevel}));
    for (const auto& config : popup->abilLabelConfigs) {
        Write(config->labelDesc,
              Format(Localizer::LT("code.uichessactorlevelupresultpopup.1").View(), ChessDescTool::GetAbilityName(config->abilType)));
        Write(config->labelPrevVal, Format("{0:N0}", before.Ability(config->abilType)));
        Write(config->labelCurVal, Format("{0:N0}", now.Ability(config->abilType)));
    }
    if (popup->wingEffectRoot) UIEffectUtil::AttachEffect("Effect/Ui/RewardGlow", *popup->wingEffectRoot, popup->wingEffectRoot->Layer());
    UISoundTable::PlaySound(UISoundType::TeamLevelUp);
}

// The base has to be named, since the class's own Show hides the one it inherits.
void UIChessActorStrongWeakPopup::Show() { UIPopupBase::Show<UIChessActorStrongWeakPopup>("Ui/Popup/Chess/ChessActorStrongWeakPopup"); }

UIChessGameActorListPopup* UIChessGameActorListPopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIChessGameActorListPopup>("Ui/Popup/Chess/ChessGameActorListPopup", std::move(callback));
    if (!popup) return nullptr;
    // The empty piece goes first. Choosing it leaves a record that isn't null, which tells it
    // apart from closing without a choice.
    List<Ptr<ChessGameActor>> all{std::make_shared<ChessGameActor>()};
    for (const auto& race : ChessRows().raceDatas)
        all.push_back(std::make_shared<ChessGameActor>(ChessGameActor{0, race->race, 1, race->attr}));
    popup->listActor->SetSourceList(all).Renew();
    return popup;
}
void UIChessGameActorListPopup::OnSelectedGameActorListElem(UIChessGameActorListElem& elem) {
    // Kept before closing, so that whoever hears of the close can already read the choice.
    _selectedGameActor = elem.Source();
    Close();
}

// ---- a new piece ----

void UIChessActorCardHighlightPopup::Show(const GameResourceData& reward, Func<void()> callback) {
    const ChessRaceData* race = ChessRows().FindChessRaceData(reward.chessActorCardRace);
    // An unknown race has nothing to show, but the caller waits for the callback and gets it at
    // once.
    if (!race) return callback();
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = race->orgRace;
    // A reward without a level, or with one below 1, is shown at level 1.
    hero->level = std::max(1, reward.chessActorLevel);
    // A second popup isn't opened over the first. The piece joins the queue of the open one,
    // together with its callback.
    if (showing) showing->_waiting.push_back({hero, std::move(callback)});
    else Open<UIChessActorCardHighlightPopup>("Ui/Popup/Gotcha/ChessActorCardHighlightPopup", hero, 0, std::move(callback));
}

void UIChessActorCardHighlightPopup::OnDrag(Vec2 delta) {
    constexpr float Degrees = 0.5f;  // for each unit of the way
    if (!piece) return;
    const Vec3 angles = piece->Object().LocalAngles();
    // Turns around the upright axis alone: a drag of 100 to the side adds 50 degrees, and the tilt
    // stays.
    piece->Object().SetLocalAngles({angles.x, angles.y + delta.x * Degrees, angles.z});
}

Routine UIChessActorCardHighlightPopup::Run() {
    constexpr float Comes = 0.8f, Light = 0.35f, Poses = 1, Back = 0.9f;
    constexpr int32_t Grand = 3;  // from this tier on, the curtain opens for them
    showing = this;
    // The first round shows the piece given to Open, and round n after it shows _waiting[n - 1].
    // With two in the queue, the rounds are 0, 1 and 2. An index is used because the queue may
    // grow, and move in memory, during the waits.
    for (size_t guest = 0;; ++guest) {
        if (panelInfo) panelInfo->SetAlpha(0);
        game::Show(rootHint, false);
        if (chessActorInfo)
            chessActorInfo->SetSource(std::make_shared<ChessActorSchema>(ChessActorSchema{.race = hero->race, .level = hero->level}));
        UISoundTable::PlaySound(UISoundType::GotchaVeryHighCardOpenAnim);
        // Waited for, so that the stage changes in the dark.
        co_await Darken();
        const ChessRaceData* race = ChessRows().FindChessRaceData(hero->race);
        // Tier 3 gets the curtain and the greater effect; tier 2, or a race without data, gets the
        // plain ones.
        const bool isGrand = race && race->tier >= Grand;
        TakeStage(isGrand ? "Curtain" : "Evolution");
        if (stage) stage->ClearActors();
        const Shot close = ShotOf("UnlockCostume_Appearance");
        // Begins 0.9 further back on the line of sight. With the eye at (0, 1, 2) looking at (0,
        // 1, 0), that is (0, 1, 2.9), and the flight ends at the eye's proper place.
        shot = {close.eye + Normalized(close.eye - close.look) * Back, close.look};
        Fly(close, {}, Comes);
        // Neither the flight nor the light is awaited, so they go on while the piece enters.
        Lighten();
        co_await Seconds(Light);
        piece = Enter(0);
        Play(isGrand ? "Effect/Hero/Awake3" : "Effect/Hero/NewLook", {});
        if (panelInfo) GetWorld().GetTweens().Run(this, 0, 1, {.seconds = 0.3f}, [this](float alpha) { panelInfo->SetAlpha(alpha); });
        co_await Seconds(Light);
        if (piece) piece->AnimationSystem().ForceChangeState(AnimationStateType::Victory1);
        co_await Seconds(Poses);
        UIBlockerManager::ReleaseFor(*this);
        game::Show(rootHint, true);
        // Reset right before the wait, so that a touch during the entrance doesn't count as having
        // seen the piece.
        isSeen = false;
        co_await Until([this] { return isSeen; });
        UIBlockerManager::HoldFor(*this);
        // The size is read anew after the touch, so a piece that was queued meanwhile still gets
        // its turn.
        if (guest == _waiting.size()) break;
        hero = _waiting[guest].hero;
    }
    co_await Darken();
    // The callback of the first piece went to Open. Those of the queue run here together, and not
    // after the turn of each.
    for (const Guest& guest : _waiting) guest.callback();
    Ok();
}

}  // namespace game
