/*
 * Shows and steers a guild war attack from within the battle screen. Between rooms it lists heroes
 * and areas, counts down and lets the player swap heroes; during a fight it offers mercenaries.
 * Init hooks the panel to the game mode, whose state and hero changes lead to Refresh, while
 * OnUpdate polls cooldown, auto mode and countdown. StartBattle prepares the mode, then moves the
 * camera, and the fight begins only when that move ends; until then _cameraMoves hides the
 * intermission controls and stops a second start.
 */
#include "screens/guildwar/UIBattleGuildWarOffense.h"

#include <cmath>

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/GameCameraStrategy.h"
#include "battle/show/screen/BattleViewController.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/World.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "screens/pvp/UIFlagPvpNotices.h"
#include "text/Localizer.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"

namespace game {

MEMBERS(UIGuildWarHeroElem, texPortrait, labelHp, barHp, stateLeader, stateSpent, stateFallen, switcherIsTaken)
MEMBERS(UIGuildWarHeroList)
MEMBERS(UIGuildWarAreaElem, labelName, labelNumber, labelTime, switcherByState)
MEMBERS(UIGuildWarAreaList)
MEMBERS(UIBattleGuildWarOffense, labelCountdown, labelOnward, labelMercenaryCooltime, rootFight, heroList, restingHeroList, areaList,
        switcherByIsInIntermission, switcherByHasHands, switcherByCanSummon, switcherByAutoChange, switcherIsFullAuto, switcherCanGoIn,
        autoStartTimeAtFirst, autoStartTime)
MEMBERS(UIGuildWarMercenarySummonPopup, mercList)
METHODS(UIGuildWarMercenarySummonPopup, OnSelectedMercenaryListElem)
METHODS(UIBattleGuildWarOffense, StartBattle, GiveUp, SpawnMercenary, ToggleAutoChange, OnSelectedHeroListElem)

using State = GameMode_GuildWarOffense::State;

// ---- who goes on, and where they are ----

void UIGuildWarHeroElem::OnRefresh() {
    const IActor* hero = Source()->hero.Get();
    Switch(switcherIsTaken, hero != nullptr);
    Show(stateLeader, Source()->leads);
    Show(stateSpent, Source()->isSpent);
    Show(stateFallen, hero && hero->IsDead());
    // A free place has no hero, so only the switches above apply to it; OnUpdate returns early for
    // it as well.
    if (!hero) return;
    const ActorSchema& schema = *hero->Parameter().Schema();
    if (texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(schema.race, schema.costume));
    // Forgets the number last shown, so that the next OnUpdate writes label and bar for the hero
    // who now stands here.
    _shownHp = -1;
}
void UIGuildWarHeroElem::OnUpdate() {
    constexpr float Hurt = 0.4f;
    constexpr Color Bad = Color::Rgb(0xFF8A78), Fine = Color::Rgb(0xFFFFFF);
    const IActor* hero = Source() ? Source()->hero.Get() : nullptr;
    if (!hero) return;
    // Zero is kept for the dead: a living hero with a ratio of 0.004 would come to 0 and is raised
    // to 1. Otherwise the fraction is cut off, so 0.875 shows as 87.
    const int32_t hp = hero->IsDead() ? 0 : std::max(1, int32_t(hero->CurHpRatio() * 100));
    if (std::exchange(_shownHp, hp) == hp) return;
    Write(labelHp, Format("{0}%", hp));
    if (labelHp) labelHp->SetColor(hero->CurHpRatio() > Hurt ? Fine : Bad);
    if (barHp) barHp->Set(float(hp) / 100);
}

void UIGuildWarAreaElem::OnRefresh() {
    const UIGuildWarAreaSource& area = *Source();
    Write(labelName, Localizer::LTFormat("code.uiguildfortressunitinfo.1", area.id));
    Write(labelNumber, Format("{0}", area.id));
    // Whole seconds, split into minutes and two digits: 125.7 becomes 2:05.
    Write(labelTime, Format("{0}:{1:D2}", int32_t(area.time) / 60, int32_t(area.time) % 60));
    Switch(switcherByState, area.state);
}

// ---- the panel ----

GameMode_GuildWarOffense* UIBattleGuildWarOffense::Mode() { return Stage::CurrentMode().As<GameMode_GuildWarOffense>(); }

void UIBattleGuildWarOffense::Init(const BattleSubUi&) {
    GameMode_GuildWarOffense* mode = Mode();
    if (!mode) return;
    // The handlers are added once, however often Init is called; a second set would answer each
    // event twice.
    if (!std::exchange(_listens, true)) {
        mode->Said.Add(this, [](const String& text) { UIAlert::Show(text); });
        mode->HeroesChanged.Add(this, [this] {
            _goesByItself = true;
            Refresh();
        });
        mode->ExitWanted.Add(this, [this] {
            if (!_cameraMoves) GiveUp();
        });
        mode->StateChanged.Add(this, [this](State state) { OnChangeState(state); });
        mode->EverybodyBuffed.Add(this, [](float time, const List<int32_t>& ops) { UIFlagPvpBuffNotification::ShowTimeBuffs(time, ops); });
        // Taken here so that OnUpdate doesn't mistake the mode found at the start for a change and
        // call ChangeAllGroupActors.
        _lastAutoBattleModeType = mode->AutoBattleMode();
        const TeamSaveData* settings = Session::Instance().TeamSaveData();
        Switch(switcherByAutoChange, !settings || settings->GuildWarOffenseAutoChange());
        Switch(switcherIsFullAuto, _lastAutoBattleModeType == AutoBattleModeType::FullAuto);
        // StateChanged tells only of later changes, so the state the mode is already in is applied
        // by hand.
        OnChangeState(mode->CurState());
    }
}

/// Bars over heads are for fights.
void UIBattleGuildWarOffense::HideBars(bool hides) {
    // The flag is raised and lowered in pairs. Repeated calls with the same value do nothing, so
    // OnDestroy gives back the flag only if this panel still holds it.
    if (std::exchange(_hidesBars, hides) == hides) return;
    constexpr auto Bars = BattleViewController::DisableHudRoot;
    hides ? BattleViewController::IncFlag(Bars) : BattleViewController::DecFlag(Bars);
}

void UIBattleGuildWarOffense::OnChangeState(State state) {
    HideBars(state == State::PreBattle);
    _remainedAutoStartTime = -1;
    _goesByItself = true;
    // Comes before the Refresh below, because it may set _cameraMoves, which Refresh reads.
    if (state == State::PreBattle) LookAtRoom();
    if (state == State::PostBattle) UIAlert::Tell("code.gamemode_guildwaroffense.6", Mode()->CurArea()->Id());
    Refresh();
}

void UIBattleGuildWarOffense::Refresh() {
    const GameMode_GuildWarOffense& mode = *Mode();
    const ActorGroup* group = Stage::PlayerGroup();
    // While the camera travels, the mode may already be in intermission, but the controls stay
    // hidden until it has arrived.
    Switch(switcherByIsInIntermission, mode.IsInIntermission() && !_cameraMoves);
    if (heroList) heroList->Set(mode.IsInIntermission() ? nullptr : group);
    // What follows fills the intermission lists only. It needs the group for the heroes and the
    // current area to sort the rooms.
    if (!mode.IsInIntermission() || !group || !mode.CurArea()) return;
    Switch(switcherCanGoIn, !mode.WhyNotYet());

    List<Ptr<UIGuildWarHeroSource>> heroes = Empty;
    for (const auto& hero : group->Actors())
        if (hero)
            heroes.push_back(
                std::make_shared<UIGuildWarHeroSource>(hero, hero->Parameter().ActorId() == mode.LeaderId(), mode.ShouldChange(*hero)));
    // Fills up with sources without a hero, which show as free places: three heroes and a maximum
    // of five give two of them. Without a constraint, or with enough heroes, nothing is added and
    // nobody is cut.
    const SquadConstraint* places = GuildWarRows().squadConstraint.get();
    while (places && int32_t(heroes.size()) < places->maxActorNum) heroes.push_back(std::make_shared<UIGuildWarHeroSource>());
    if (restingHeroList) restingHeroList->SetSourceList(heroes).Renew();

    List<Ptr<UIGuildWarAreaSource>> areas = Empty;
    for (int32_t i = 0; i < mode.MaxAreaCount(); ++i) {
        // Area ids count from 1, the clear times from 0. In room 3, rooms 1 and 2 are "Cleared"
        // with the times at 0 and 1, room 3 is "Now", and later ones are "Ahead".
        const int32_t id = i + 1, now = mode.CurArea()->Id();
        areas.push_back(std::make_shared<UIGuildWarAreaSource>(id,
                                                               id < now    ? "Cleared"
                                                               : id == now ? "Now"
                                                                           : "Ahead",
                                                               mode.AreaClearTimes().ValueAt(size_t(i))));
    }
    if (areaList) areaList->SetSourceList(areas).Renew();
}

void UIBattleGuildWarOffense::OnUpdate() {
    GameMode_GuildWarOffense* mode = Mode();
    if (!mode) return;
    const float left = mode->MercenarySummonCoolTime();
    const bool rests = PlayerController::Instance().ControlState() == ControlState::Paused;  // the menu stands there then
    // Equal values mean that it stands wrong, since it should be active just when the game isn't
    // paused. So SetActive is called only on a change.
    if (rootFight && rootFight->ActiveSelf() == rests) rootFight->SetActive(!rests);
    Switch(switcherByHasHands, !mode->Mercenaries().empty());
    Switch(switcherByCanSummon, !mode->WhyNobodyComes());
    // Rounded up, so that 0.2 seconds left still reads 1 and the label empties only when the time
    // is up. The first frame differs from the initial -1 and therefore writes too.
    if (const auto seconds = int32_t(std::ceil(left)); std::exchange(_shownCooltime, seconds) != seconds)
        Write(labelMercenaryCooltime, seconds > 0 ? Format("{0}", seconds) : String(Empty));
    if (const AutoBattleModeType now = mode->AutoBattleMode(); std::exchange(_lastAutoBattleModeType, now) != now) {
        Switch(switcherIsFullAuto, now == AutoBattleModeType::FullAuto);
        mode->ChangeAllGroupActors();
    }
    UpdateCountdown();
}

// ---- by itself ----

bool UIBattleGuildWarOffense::CanDoAutoChange() const {
    const TeamSaveData* settings = Session::Instance().TeamSaveData();
    // Missing save data counts as switched on, as it does in Init. An open popup or a held blocker
    // also stops the count.
    return (!settings || settings->GuildWarOffenseAutoChange()) && Mode()->AutoBattleMode() == AutoBattleModeType::FullAuto &&
           UIPopupBase::Popups().empty() && !UIBlockerManager::IsBlocked();
}

/// Until they leave for the next room, and until they go in by themselves. Whoever opens something has all the time again.
void UIBattleGuildWarOffense::UpdateCountdown() {
    const GameMode_GuildWarOffense& mode = *Mode();
    const bool leaves = mode.CurState() == State::PostBattle;
    const bool counts = _goesByItself && mode.IsInIntermission() && !_cameraMoves && CanDoAutoChange();
    // A negative value marks a count that isn't running. The first counting frame sets the full
    // wait, by default 10 seconds before any room is cleared and 5 afterwards, and later frames
    // take off real time, whatever the speed of the game.
    if (!counts) _remainedAutoStartTime = -1;
    else if (_remainedAutoStartTime < 0) _remainedAutoStartTime = mode.AreaClearTimes().empty() ? autoStartTimeAtFirst : autoStartTime;
    else _remainedAutoStartTime -= GetWorld().Clock().unscaledDelta;
    const float left = leaves ? mode.TimeToWarp() : _remainedAutoStartTime;
    // Here -1 means that there is nothing to show, so a time that has run below zero is first
    // raised to 0. A remainder of 4.2 shows as 5.
    const int32_t seconds = leaves || counts ? int32_t(std::ceil(std::max(0.0f, left))) : -1;
    if (std::exchange(_shownCount, seconds) != seconds) {
        Write(labelOnward, leaves ? Localizer::LTFormat("code.uibattleguildwaroffense.2", seconds) : String(Empty));
        Write(labelCountdown, counts ? Localizer::LTFormat("code.uibattleguildwaroffense.4", seconds) : String(Empty));
    }
    if (!counts || _remainedAutoStartTime > 0) return;
    // A refused start would otherwise be tried again after each full wait. A change of heroes or
    // of state sets the flag again.
    _goesByItself = false;  // if they can't go, it is for the player to say who comes in
    StartBattle();
}

void UIBattleGuildWarOffense::ToggleAutoChange() {
    TeamSaveData* settings = Session::Instance().TeamSaveData();
    if (!settings || !Mode()) return;
    settings->SetGuildWarOffenseAutoChange(!settings->GuildWarOffenseAutoChange());
    Switch(switcherByAutoChange, settings->GuildWarOffenseAutoChange());
    Mode()->ChangeAllGroupActors();
}

// ---- where one looks ----

static GameCameraStrategy* Camera() {
    const CameraController* camera = CameraController::Instance();
    auto* strategy = camera ? camera->GetCameraStrategy<GameCameraStrategy>(CameraType::Game) : nullptr;
    // Gives the game strategy only while it is the one in charge. Callers must expect null and do
    // without the camera then.
    return strategy && camera->CurrentStrategy() == strategy ? strategy : nullptr;
}

/// All of it, between the upper edge and the faces of those who go in.
void UIBattleGuildWarOffense::LookAtRoom() {
    constexpr Vec3 Nearer{0, 0, 5.9f}, Eye{0, 14, 16.2f};
    std::vector<GuildFortressAreaCameraPoint*> points;
    if (const StageLayout* layout = Stage::Instance()->Layout()) layout->Object().GetAllInChildren(points);
    const int32_t room = Mode()->CurArea() ? Mode()->CurArea()->Id() : 0;
    const auto point = std::ranges::find(points, room, &GuildFortressAreaCameraPoint::areaId);
    GameCameraStrategy* camera = Camera();
    if (!camera || point == points.end()) return;
    // The eye is placed relative to the shifted target, not to the point itself: a point at (10,
    // 0, 20) gives the target (10, 0, 25.9) and the eye (10, 14, 42.1).
    const Vec3 target = (*point)->Object().Position() + Nearer;
    camera->SetOverrideCameraPos(target + Eye, target);
    // Before the first room is cleared there is no journey to show, so the two-second move, with
    // its blocker, is left out.
    if (Mode()->AreaClearTimes().empty()) camera->Invalidate();
    else MoveCamera(nullptr);
}

void UIBattleGuildWarOffense::MoveCamera(Func<void()> then) {
    constexpr float Lasts = 2;
    GameCameraStrategy* camera = Camera();
    // The next step must happen even without a camera to move, or StartBattle would prepare a
    // fight that never begins.
    if (!camera) return then ? then() : void();
    // Paired with the ReleaseFor in the callback below. The flag must be set before Refresh, which
    // hides the controls by it.
    UIBlockerManager::HoldFor(*this);
    _cameraMoves = true;
    Refresh();
    camera->SetEase(Lasts, int32_t(CameraEaseType::easeInOutQuad), Lasts, int32_t(CameraEaseType::easeOutQuad));
    camera->SetMoveEndCallback([self = Ref<UIBattleGuildWarOffense>(this), then] {
        if (GameCameraStrategy* camera = Camera()) camera->SetMoveEndCallback(nullptr);
        // If the panel has gone during the move, `then` is dropped with it.
        if (!self) return;
        UIBlockerManager::ReleaseFor(*self);
        // Cleared before Refresh and `then`: the first brings the controls back by it, and the
        // second may change the state and so lead into this panel again.
        self->_cameraMoves = false;
        self->Refresh();
        if (then) then();
    });
}

// ---- what the player does ----

void UIBattleGuildWarOffense::StartBattle() {
    // PrepareBattle comes last, so it isn't asked while the camera moves. If it refuses, view and
    // camera stay as they are.
    if (!Mode() || _cameraMoves || !Mode()->PrepareBattle()) return;
    // Drops the view of the room set by LookAtRoom, so that the move below leads back to the
    // normal game camera.
    if (GameCameraStrategy* camera = Camera()) camera->UnsetOverrideCameraPos();
    MoveCamera([] {
        // The mode is fetched anew, because the battle may have ended while the camera moved.
        if (GameMode_GuildWarOffense* mode = Mode()) mode->StartBattle();
    });
}
void UIBattleGuildWarOffense::GiveUp() {
    const bool hasCleared = Mode() && !Mode()->AreaClearTimes().empty();
    AskPlayer(*this, Localizer::LT(hasCleared ? "code.uibattleguildwaroffense.1" : "ui.war.stopfirst"), [] {
        if (Mode()) Mode()->GiveUp();
    });
}

/// The fight rests while one chooses.
void UIBattleGuildWarOffense::SpawnMercenary() {
    if (!Mode()) return;
    if (const char* whyNot = Mode()->WhyNobodyComes()) return UIAlert::Refuse(whyNot);
    PlayerController& player = PlayerController::Instance();
    // Remembers whether the pause is made here. If the game was paused already, or the mode can't
    // be paused, closing the popup must not set it to Playing.
    const bool pauses = player.ControlState() == ControlState::Playing && Mode()->Pausable();
    if (pauses) player.SetControlState(ControlState::Paused);
    UIGuildWarMercenarySummonPopup::Show(
        Mode()->Mercenaries(), [](const String& unitId) { return Mode() && Mode()->SummonMercenary(unitId); }, [pauses](UIPopupResult) {
        if (pauses && PlayerController::HasInstance()) PlayerController::Instance().SetControlState(ControlState::Playing);
    });
}

void UIGuildWarMercenarySummonPopup::Show(const List<Ptr<GuildWarFortressUnitSchema>>& mercenaries, SummonDelegate summon,
                                          UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIGuildWarMercenarySummonPopup>("Ui/Popup/GuildWar/GuildWarMercenarySummonPopup", callback);
    // The callback was passed on as a copy, so it can still be called here. It has to be:
    // SpawnMercenary may have paused the fight and relies on it to go on.
    if (!popup) return callback(UIPopupResult::No);
    popup->_summonDelegate = std::move(summon);
    if (popup->mercList) popup->mercList->SetSourceList(mercenaries).Renew();
}
void UIGuildWarMercenarySummonPopup::OnSelectedMercenaryListElem(UIGuildWarMercenaryListElem& elem) {
    // The id is copied before the question, so the answer doesn't depend on what the list element
    // shows by then. If the summons fails, the popup stays open for another choice.
    AskPlayer(*this, Localizer::LT("code.uiguildwarmercenarysummonpopup.1"), [this, id = elem.Source()->id] {
        if (_summonDelegate(id)) Close();
    });
}

void UIBattleGuildWarOffense::OnSelectedHeroListElem(UIGuildWarHeroElem& elem) {
    const IActor* hero = elem.Source()->hero.Get();
    // NilId stands for a free place; ChangeHero takes it to mean that there is nobody to remove.
    ChangeHero(hero ? hero->Parameter().ActorId() : String(NilId));
}

void UIBattleGuildWarOffense::ChangeHero(const String& curActorId) {
    GameMode_GuildWarOffense* mode = Mode();
    if (!mode || !mode->IsInIntermission()) return;
    UIActorSelectionPopup::ShowParam param;
    param.type = UIActorSelectionPopup::Type::GuildWarOffense;
    param.canBeNone = curActorId != NilId;
    // Late in a fort there may be nobody left to come for whoever rests: then his place stays empty.
    param.actionButtonType = param.canBeNone && !mode->IsUsableHero(curActorId) ? UIActorSelectionPopup::ActionButtonType::Unselect
                                                                                : UIActorSelectionPopup::ActionButtonType::SetAsLeader;
    param.curActorId = curActorId;
    param.equipPresetIdx = int32_t(EquipPresetIdx::Pvp);
    param.selectCallback = [](const Ptr<ActorSchema>& next, const String& current) {
        // Choosing the hero who is already there succeeds without troubling the mode. A null
        // `next` goes on to the mode, as the wish to leave the place empty.
        return (next && next->_id == current) || (Mode() && Mode()->ChangeHero(current, next));
    };
    param.assignedStateDelegate = [curActorId](const Ptr<ActorSchema>& hero) {
        // Marks heroes who hold another place in the group; the one whose place is being changed
        // is left out. The id is captured by copy, since the popup asks after this call has
        // returned.
        return hero->_id != curActorId && Mode() && Mode()->IsInGroup(hero->_id);
    };
    param.cantUseStateDelegate = [](const Ptr<ActorSchema>& hero) { return Mode() && !Mode()->IsUsableHero(hero->_id); };
    param.whyCantUse = [](const ActorSchema&) { return Localizer::LT("ui.war.spent"); };
    param.setAsLeaderDelegate = [](const Ptr<ActorSchema>& hero) { return Mode() && Mode()->SetLeader(hero->_id); };
    UIActorSelectionPopup::Show(std::move(param), nullptr);
}

}  // namespace game
