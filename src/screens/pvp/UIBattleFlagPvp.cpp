/*
 * Keeps the display of a flag battle up to date: faces, health and time left, round, speed, and
 * the numbers each hero has earned. Init reads the battle, listens to the mode's events and builds
 * both sides; after that OnUpdate recomputes rates and time and writes a text only when its value
 * has changed. Both sides keep their faces and the number of reserves still to come, from which
 * their rate is drawn. The chosen mode runs from the button through ShowMode to every face, and
 * mode and speed are stored in the team's settings.
 */
#include "screens/pvp/UIBattleFlagPvp.h"

#include <algorithm>

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/league/GameMode_FlagPvp.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/BattleStatUtil.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/hud/HudRoot.h"
#include "data/HeroRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/pvp/LeagueDescTools.h"
#include "screens/pvp/UIFlagPvpEntryInfo.h"
#include "screens/pvp/UIFlagPvpNotices.h"
#include "text/Localizer.h"
#include "text/PercentLeft.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UIBattleFlagPvpHeroListElem, texPortrait, labelValue, barHp, deadState, leaderState, reserveState, redState, blueState)
MEMBERS(UIBattleFlagPvp, playerEntryInfo, opponentEntryInfo, barPlayerRate, barOpponentRate, labelPlayerRate, labelOpponentRate,
        labelPlayerName, labelOpponentName, labelRemainedTime, labelRound, labelSpeed, labelMode, switcherCanSpeedUp, switcherCanSpeedDown,
        rootPlayerHeroes, rootOpponentHeroes, elem, step)
METHODS(UIBattleFlagPvp, SpeedUp, SpeedDown, ToggleMode)

namespace {

constexpr const char *Faces = "Default", *Dealt = "Atk", *Taken = "Def", *Healed = "Heal";

TeamSaveData* Settings() { return Session::Instance().TeamSaveData(); }
GameMode_FlagPvpBase* Rules() { return Stage::CurrentMode().As<GameMode_FlagPvpBase>(); }

// Slots holding NilId are empty and don't count. A battle without reserves, or a side without a
// squad for this round, gives 0.
int CountReserves(const FlagPvpBattle& battle, const FlagPvpBattle::Side& side, int round) {
    const Ptr<SquadSchema> squad = battle.usesReserves ? side.squads.ValueAt(round) : nullptr;
    return squad ? int(std::ranges::count_if(squad->breakIntoSlots, [](const String& id) { return id != NilId; })) : 0;
}

void ShowEntry(const Ref<UIFlagPvpEntryInfo>& info, const FlagPvpBattle::Side& side, bool isTournament) {
    if (!info) return;
    info->Object().SetActive(side.entry != nullptr);
    if (!side.entry) return;
    const auto param = std::make_shared<UIFlagPvpEntryInfoParam>(side.team, 0);
    param->isTournament = isTournament;
    info->SetSource(side.entry, param);
}

BattleStatValueType StatOf(const String& mode) {
    // Whatever is neither dealt nor taken counts as healing; the faces-only mode doesn't get here,
    // as OnUpdate returns before it.
    return mode == Dealt ? BattleStatValueType::DamageDealt : mode == Taken ? BattleStatValueType::DamageTaken : BattleStatValueType::Heal;
}

}  // namespace

// ---- one hero ----

void UIBattleFlagPvpHeroListElem::Set(IActor& value) {
    actor = &value;
    // May be missing; OnUpdate then leaves the number alone.
    stat = BattleStatManager::Instance().GetBattleStat(value.Parameter().ActorId().View());
    const ActorSchema& hero = *value.Parameter().Schema();
    if (texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(hero.race, hero.costume));
    Show(leaderState, value.Blackboard().Get<bool>("isControlActor"));
    Show(reserveState, value.HasTag(BreakIntoActor));
    const bool isOurs = value.TeamFlag == HudRoot::OwnSide();
    Show(redState, !isOurs);
    Show(blueState, isOurs);
}
void UIBattleFlagPvpHeroListElem::SetMode(const String& value) {
    mode = value;
    // Forces the next update to write, for the new mode's value could equal the old one and the
    // label would keep its former text.
    shown = -1;
    if (labelValue) labelValue->Object().SetActive(mode != Faces);
}
void UIBattleFlagPvpHeroListElem::OnUpdate() {
    if (!actor) return;
    if (barHp) barHp->Set(actor->CurHpRatio());
    // Switches the object only when life and display differ, not on every update.
    if (deadState && deadState->IsActive() != actor->IsDead()) deadState->SetActive(actor->IsDead());
    if (!labelValue || !stat || mode == Faces) return;
    const auto value = int32_t(BattleStatUtil::GetBattleStatValue(*stat, StatOf(mode)));
    if (std::exchange(shown, value) != value) labelValue->SetText(Format("{0:N0}", value));
}

// ---- the whole battle ----

void UIBattleFlagPvp::Init(const BattleSubUi&) {
    GameMode_FlagPvpBase* rules = Rules();
    const BattleViewParam* param = Stage::Instance()->Battle();
    const auto* battle = param ? param->As<FlagPvpBattle>() : nullptr;
    if (!rules || !battle) return;
    // Init may run again for a later round, so its own handlers are taken off first; otherwise one
    // event would be answered twice.
    rules->ReserveCame.RemoveAllOf(this);
    rules->EverybodyBuffed.RemoveAllOf(this);
    rules->Defeated.RemoveAllOf(this);
    if (*showKillNotification)
        rules->Defeated.Add(this, [](IActor& killer, IActor& target) { UIFlagPvpNotification::ShowKill(killer, target); });
    // A reserve turns into a face: the count falls by one as the list grows by one, so the total
    // by which ShowRate divides stays the same.
    rules->ReserveCame.Add(this, [this](IActor& actor) {
        --(actor.TeamFlag == TeamFlagType::Red ? _player : _opponent).reserves;
        AddFace(actor);
    });
    rules->EverybodyBuffed.Add(this, [](float time, const List<int32_t>& ops) { UIFlagPvpBuffNotification::ShowTimeBuffs(time, ops); });
    if (auto* rounds = Stage::CurrentMode().As<GameMode_FlagPvpGrand>()) {
        rounds->RoundEnded.RemoveAllOf(this);
        rounds->RoundEnded.Add(this, [](int total, const std::vector<bool>& wins, Func<void()> done) {
            UIBattleFlagPvpGrandRoundResult::Show(total, wins, std::move(done));
        });
    }
    if (labelPlayerName) labelPlayerName->SetPlainText(battle->red.team->name);
    if (labelOpponentName) labelOpponentName->SetPlainText(battle->blue.team->name);
    const bool isGame = battle->purpose == FlagPvpBattle::Purpose::Tournament, isGrand = battle->type == FlagPvpType::Grand;
    ShowEntry(playerEntryInfo, battle->red, isGame);
    ShowEntry(opponentEntryInfo, battle->blue, isGame);
    if (labelRound) labelRound->Object().SetActive(isGame || isGrand);
    // Rounds count from 0 and are shown from 1; a tournament game is named by its round and order
    // instead.
    Write(labelRound, isGame ? TournamentDescTool::BuildGameName(battle->round, battle->order)
                             : Localizer::LTFormat("ui.league.round", rules->Round() + 1));
    _player.reserves = CountReserves(*battle, battle->red, rules->Round());
    _opponent.reserves = CountReserves(*battle, battle->blue, rules->Round());
    // A mode chosen earlier in this view survives a new Init. The setting only knows whether
    // numbers are shown, so it can bring back damage dealt but not which of the three was last
    // seen.
    if (_mode.empty()) _mode = Settings() && Settings()->ShowFlagPvpDamage() ? Dealt : Faces;
    ShowSides();
    ShowMode();
    ShowSpeed();
    if (barPlayerRate && barPlayerRate->Front()) barPlayerRate->Front()->SetFillDirection(FillDirection::Left);  // both run to the middle
    // No real value is -1, so the first update writes time and both rates.
    _lastSecond = _player.percent = _opponent.percent = -1;
}

void UIBattleFlagPvp::ShowSides() {
    // The list is emptied by the exchange before the faces are destroyed, so AddFace starts
    // counting places from 0 again.
    for (Side* side : {&_player, &_opponent})
        for (const auto& face : std::exchange(side->faces, {}))
            if (face) face->Object().Destroy();
    for (const auto& fighter : Rules()->Fighters())
        if (fighter) AddFace(*fighter);
}
/// One beside the other, from the edge of the screen on.
void UIBattleFlagPvp::AddFace(IActor& actor) {
    const bool isRed = actor.TeamFlag == TeamFlagType::Red;
    Side& side = isRed ? _player : _opponent;
    const Ref<GameObject>& root = isRed ? rootPlayerHeroes : rootOpponentHeroes;
    GameObject* object = root ? UILoader::Instantiate(elem) : nullptr;
    auto* face = object ? object->Get<UIBattleFlagPvpHeroListElem>() : nullptr;
    if (!face) return;
    object->SetParent(root.Get(), true);
    // The number of faces so far is the place: the first stands at 0, the third at 2 * step, and
    // the opponent's run the other way with -step.
    object->SetLocalPosition({(isRed ? step : -step) * float(side.faces.size()), 0, 0});
    face->Set(actor);
    // A reserve may come in mid-battle, so the new face takes over the mode the others are already
    // in.
    face->SetMode(_mode);
    side.faces.emplace_back(face);
}

void UIBattleFlagPvp::OnUpdate() {
    ShowRate(_player, barPlayerRate, labelPlayerRate);
    ShowRate(_opponent, barOpponentRate, labelOpponentRate);
    ShowTime();
}
void UIBattleFlagPvp::ShowRate(Side& side, const Ref<UIProgressBar>& bar, const Ref<UILabel>& label) {
    // A reserve still waiting counts as one in full health. Three faces at 1, 0.5 and 0 with two
    // reserves give 3.5 / 5 = 0.7; the dead stay in the divisor, so the rate sinks with each loss.
    float left = float(side.reserves);
    for (const auto& face : side.faces)
        if (face && face->Actor()) left += face->Actor()->CurHpRatio();
    const size_t all = side.faces.size() + size_t(std::max(side.reserves, 0));
    const float rate = all == 0 ? 0 : left / float(all);
    if (bar) bar->Set(rate);
    const int percent = PercentLeft(rate);
    if (std::exchange(side.percent, percent) != percent) Write(label, Format("{0}%", percent));
}
void UIBattleFlagPvp::ShowTime() {
    const GameMode& mode = Stage::CurrentMode();
    // Whole seconds, rounded down: 90 s at a progress of 0.25 leave 67.5, shown as 01:07. Below a
    // minute only the seconds are written.
    const int second = int(mode.TimeAttackDuration() * (1 - std::clamp(mode.Progress(), 0.0f, 1.0f)));
    if (std::exchange(_lastSecond, second) == second) return;
    Write(labelRemainedTime, second < 60 ? Format("{0:00}", second) : Format("{0:00}:{1:00}", second / 60, second % 60));
}

// ---- the buttons ----

void UIBattleFlagPvp::ToggleMode() {
    // Faces, dealt, taken, healed, then faces again. Only whether there are numbers at all is
    // stored.
    _mode = _mode == Faces ? Dealt : _mode == Dealt ? Taken : _mode == Taken ? Healed : Faces;
    if (TeamSaveData* settings = Settings()) settings->SetShowFlagPvpDamage(_mode != Faces);
    ShowMode();
}
void UIBattleFlagPvp::ShowMode() {
    for (const Side* side : {&_player, &_opponent})
        for (const auto& face : side->faces)
            if (face) face->SetMode(_mode);
    // The sides' percentages belong to the numbers and vanish with them in the mode that shows
    // only faces.
    for (const auto& rate : {labelPlayerRate, labelOpponentRate})
        if (rate) rate->Object().SetActive(_mode != Faces);
    Write(labelMode, Localizer::LT(_mode == Dealt    ? "FlagPvpStatHeader_AvgAtk"
                                   : _mode == Taken  ? "FlagPvpStatHeader_AvgDef"
                                   : _mode == Healed ? "FlagPvpStatHeader_AvgHeal"
                                                     : "ui.league.numbers"));
}

/// Stored as 0 usual, 1 double, 2 half.
void UIBattleFlagPvp::ChangeSpeed(int change) {
    // The stored numbers from slow to fast, so that a step along this row is a step in speed. From
    // 0, the middle, +1 leads to 1 and -1 to 2; at either end the clamp keeps the value. A stored
    // number that isn't in the row changes nothing.
    constexpr int32_t Order[] = {2, 0, 1};
    TeamSaveData* settings = Settings();
    if (!settings) return;
    const auto now = std::ranges::find(Order, settings->FlagPvpBattleSpeed());
    if (now == std::end(Order)) return;
    settings->SetFlagPvpBattleSpeed(Order[std::clamp(int(now - Order) + change, 0, 2)]);
    ShowSpeed();
}
void UIBattleFlagPvp::ShowSpeed() {
    enum { Double = 1, Half = 2 };
    constexpr const char* Words[] = {"1.0×", "2.0×", "0.5×"};
    // Without settings the usual speed is shown; the clamp keeps the index within the three words.
    const int32_t speed = Settings() ? std::clamp(Settings()->FlagPvpBattleSpeed(), 0, 2) : 0;
    Write(labelSpeed, String(Words[speed]));
    Switch(switcherCanSpeedUp, speed != Double);
    Switch(switcherCanSpeedDown, speed != Half);
    // The running battle takes the same stored number, not the factor written on the label.
    if (BattleManualUpdator::IsActivating()) BattleManualUpdator::Instance().Speed = speed;
}

}  // namespace game
