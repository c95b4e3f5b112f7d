/*
 * Shows one squad against another on the floor, with lines from heroes to their first targets.
 * Entered with a squad index, the player's side can be edited: touches select and move heroes, the
 * editor records it, and OnUpdate saves after a pause. Entered with two sides, changes stays null
 * and both are merely looked at. Whatever alters a squad ends in Rearrange, which places the
 * figures, reckons the targets and draws the lines, in that order. Select redraws all that depends
 * on the chosen hero or on the open tactics panel.
 */
#include "screens/pvp/MatchingViewNormalWidget.h"

#include <algorithm>
#include <utility>

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/tables/SoundTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/pvp/UIAimLines.h"
#include "screens/pvp/UIFlagPvpEntryInfo.h"
#include "screens/pvp/UIMatchingTactics.h"
#include "screens/team/SquadTacticsBalloonWidget.h"
#include "screens/team/UITargetTacticsList.h"
#include "server/GameClient.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/OptionalParts.h"
#include "ui/UIFollowTarget.h"

namespace game {

MEMBERS(MatchingViewNormalWidget, myInfo, opponentInfo, tactics, rootTargetTactics, labelSelectedActor, listTargetTactics, aimLines, crown,
        rivalsCrown)
MAY_LACK(MatchingViewNormalWidget, myInfo, opponentInfo, rootTargetTactics, labelSelectedActor, listTargetTactics, rivalsCrown)
METHODS(MatchingViewNormalWidget, OnSelectedTargetTacticsListElem)

// ---- coming and going ----

void MatchingViewNormalWidget::OnEnter(int32_t mySquadIdx, const FlagPvpBattle::Side& rival) {
    OnExit();
    changes = std::make_unique<SquadViewParam>();
    changes->initialSquadIdx = mySquadIdx;
    editor.Begin(*changes, SquadEditor::Rules::League);
    const Ptr<TeamSchema> team = Session::Instance().TeamPtr();
    // The player's entry is the one for the rival's league; without a rival's entry there is none
    // on this side either.
    const Ptr<FlagPvpEntrySchema> entry = rival.entry ? team->FindFlagPvpEntry(rival.entry->type) : nullptr;
    mine = MatchingBoard::Ours({team, entry, Empty}, editor.CurrentSquad());
    theirs = MatchingBoard::Theirs(rival, rival.squads.ValueAt(0));
    // Subscribed here and not in the other OnEnter, so two sides that are merely looked at don't
    // react to a finger.
    UISystem& touches = GetWorld().Service<UISystem>();
    touches.AnyPressed.Add(this, [this](const UITouch& touch) { OnTouched(touch); });
    touches.AnyDragged.Add(this, [this](const UITouch& touch) { OnCarried(touch); });
    touches.AnyReleased.Add(this, [this](const UITouch& touch) { OnReleased(touch); });
    Begin();
}
void MatchingViewNormalWidget::OnEnter(const FlagPvpBattle::Side& left, const FlagPvpBattle::Side& right) {
    OnExit();
    mine = MatchingBoard::Ours(left, left.squads.ValueAt(0));
    theirs = MatchingBoard::Theirs(right, right.squads.ValueAt(0));
    Begin();
}

void MatchingViewNormalWidget::Begin() {
    isEntered = true;
    if (tactics) tactics->Close();
    // Figures come first, because Select looks them up for crowns and balloons. Select also draws
    // lines, but with targets not yet reckoned; Rearrange then replaces them.
    ShowSide(mine);
    ShowSide(theirs);
    Select(Empty);
    Rearrange();
}

void MatchingViewNormalWidget::OnExit() {
    // Lets the cleaning up run once per entering, so OnEnter can call this at any time.
    if (!std::exchange(isEntered, false)) return;
    UISystem& touches = GetWorld().Service<UISystem>();
    // The handlers hold a bare this, so they have to go before the widget does. The loop sees the
    // events as const, hence the cast.
    for (const auto* event : {&touches.AnyPressed, &touches.AnyDragged, &touches.AnyReleased})
        const_cast<Event<const UITouch&>*>(event)->RemoveAllOf(this);
    for (const auto& balloon : std::exchange(balloons, {}))
        if (balloon) balloon->Object().Destroy();
    if (ViewBackgroundManager::HasInstance()) {
        mine.figures.Clear();
        theirs.figures.Clear();
    }
    if (aimLines) aimLines->Show({}, nullptr);
    // The editor works on changes by reference and so has to end before they are freed.
    editor.End();
    changes = nullptr;
    mine = MatchingBoard();
    theirs = MatchingBoard();
    // Otherwise the next battle would begin with these targets and this selection.
    targets = FirstTargets();
    selected = Empty;
}

// ---- who stands there ----

void MatchingViewNormalWidget::SetMySquad(int32_t squadIdx) {
    if (!changes) return;
    editor.ChangeSquadIdx(squadIdx);
    mine.squad = editor.CurrentSquad();
    // The tactics panel may be open over the floor and has to follow the new squad.
    if (tactics) tactics->ChangeOurs({mine.squad});
    ShowSide(mine);
    Select(Empty);
    Rearrange();
}
void MatchingViewNormalWidget::ShowSide(MatchingBoard& side) {
    if (!side.who.team || !side.squad) return;
    side.ShowFigures();
    // Told by address, so the argument must be the member mine or theirs itself; a copy of mine
    // would count as the rival's.
    const bool isMine = &side == &mine;
    targets.SetSide(isMine ? TeamFlagType::Red : TeamFlagType::Blue, *side.who.team, *side.squad);

    const auto& info = isMine ? myInfo : opponentInfo;
    if (info && side.who.entry) {
        // The player's squad is named as the attacking one, the rival's as the defending one.
        const auto param = std::make_shared<UIFlagPvpEntryInfoParam>(side.who.team, 0);
        (isMine ? param->specificAtkSquadIdx : param->specificDefSquadIdx) = side.squad->idx;
        info->SetSource(side.who.entry, param);
    }
}

void MatchingViewNormalWidget::Rearrange() {
    // With one side missing there are no targets to reckon.
    if (!mine.squad || !theirs.squad) return;
    mine.Arrange();
    theirs.Arrange();
    targets.Reckon();
    ShowLines();
}

// ---- who goes for whom ----

int32_t MatchingViewNormalWidget::ShowFirstTargetInfo() {
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    // Without save data the player's own lines are shown.
    return save ? save->FlagPvpShowFirstTargetInfoMode() : int32_t(Ours);
}
void MatchingViewNormalWidget::SetShowFirstTargetInfoMode(int32_t mode) {
    // Without save data the mode isn't kept, and the redrawing below falls back to Ours.
    if (TeamSaveData* save = Session::Instance().TeamSaveData()) save->SetFlagPvpShowFirstTargetInfoMode(mode);
    ShowBalloons();
    ShowLines();
}

void MatchingViewNormalWidget::ShowLines() {
    if (!aimLines) return;
    constexpr Color Red{0.97f, 0.55f, 0.45f, 1}, Blue{0.47f, 0.7f, 0.95f, 1}, Gold{1, 0.84f, 0.42f, 1};
    // An open tactics panel hides all lines, whatever mode is stored.
    const int32_t mode = IsShowingTactics() ? int32_t(Nobodys) : ShowFirstTargetInfo();
    std::vector<UIAimLines::Line> lines;
    const auto add = [&](const MatchingBoard& side, const MatchingBoard& others, Color color) {
        for (const auto& slot : side.squad->slots) {
            const Character *from = side.figures.Find(slot->actorId), *to = others.figures.Find(targets.TargetOf(slot->actorId));
            // No line for a hero without a figure or without a target that has one.
            if (!from || !to) continue;
            // Lines run from body to body: a figure 2 high is met 1 above its position.
            const auto middle = [](const Character& who) { return who.Object().Position() + Vec3{0, who.Height() / 2, 0}; };
            const bool isChosen = slot->actorId == selected;
            lines.push_back({middle(*from), middle(*to), isChosen ? Gold : color, isChosen});
        }
    };
    if (mode == Everybodys || mode == Ours) add(mine, theirs, Red);
    if (mode == Everybodys || mode == Theirs) add(theirs, mine, Blue);
    // Called even with no lines, which takes the former ones away.
    aimLines->Show(std::move(lines), ViewBackgroundManager::Instance().GetCamera(0));
}

void MatchingViewNormalWidget::ShowBalloons() {
    // All balloons are made anew at each call; the old ones are scene objects and have to be
    // destroyed, not just forgotten.
    for (const auto& balloon : std::exchange(balloons, {}))
        if (balloon) balloon->Object().Destroy();
    constexpr float BesideSign = -0.45f;  // in the world: the sign of his order has the place over his head
    // Orders are shown while the squad can be edited, in every mode but Nobodys, so with Theirs as
    // well.
    const bool showsOrders = changes && !IsShowingTactics() && ShowFirstTargetInfo() != Nobodys;
    if (crown) crown->widthOffset = showsOrders ? BesideSign : 0;
    if (!showsOrders) return;
    for (const auto& slot : mine.squad->slots) {
        const Character* figure = mine.figures.Find(slot->actorId);
        SquadTacticsBalloonWidget* balloon =
            figure ? SquadTacticsBalloonWidget::Create(Object(), *figure, ViewBackgroundManager::Instance().GetCamera(0),
                                                       SquadTacticsBalloonWidget::Place::Head)
                   : nullptr;
        if (!balloon) continue;
        balloon->Set(slot, slot->actorId == selected);
        balloons.push_back(balloon);
    }
}

// The parameter hides the member of the same name, so one method serves both crowns.
void MatchingViewNormalWidget::Crown(const Ref<UIFollowTarget>& crown, const MatchingBoard& side) const {
    if (!crown) return;
    // With the tactics open, or without a leader, the crown loses its target.
    const Ptr<SquadSlotSchema> leader = side.squad && !IsShowingTactics() ? side.squad->GetControlActor() : nullptr;
    const Character* figure = leader ? side.figures.Find(leader->actorId) : nullptr;
    crown->target = figure ? &const_cast<GameObject&>(figure->Object()) : nullptr;
    crown->heightOffset = figure ? figure->Height() : 0;
    crown->gameCamera = ViewBackgroundManager::Instance().GetCamera(0);
}

void MatchingViewNormalWidget::Select(const String& actorId) {
    selected = actorId;
    // The orders panel needs an editable squad. Otherwise slot and hero stay null and the panel is
    // hidden, though the figure is still lit.
    const Ptr<SquadSlotSchema> slot = changes && !selected.empty() ? mine.squad->FindSquadSlotByActorId(selected) : nullptr;
    const Ptr<ActorSchema> hero = slot ? mine.who.team->FindActor(selected) : nullptr;
    Show(rootTargetTactics, hero != nullptr);
    if (hero) {
        Write(labelSelectedActor, ActorDescTool::GetActorName(hero->race));
        if (listTargetTactics) listTargetTactics->ShowChosen(slot->aiTargetTactics);
    }
    mine.figures.Light(selected);
    Crown(crown, mine);
    Crown(rivalsCrown, theirs);
    ShowBalloons();
    ShowLines();
}

void MatchingViewNormalWidget::OnSelectedTargetTacticsListElem(UITargetTacticsListElem& element) {
    const Ptr<SquadSlotSchema> slot = changes && !selected.empty() ? mine.squad->FindSquadSlotByActorId(selected) : nullptr;
    // Choosing the order he already has changes nothing.
    if (!slot || slot->aiTargetTactics == element.Source()) return;
    editor.SetTargetTactics(selected, element.Source());
    // The same heroes keep their balloons, so refreshing is enough; the targets may differ under
    // the new order, hence Rearrange.
    for (const auto& balloon : balloons)
        if (balloon) balloon->Refresh();
    Rearrange();
}

// ---- a finger ----

void MatchingViewNormalWidget::OnTouched(const UITouch& touch) {
    if (touch.pressed || IsShowingTactics()) return;  // a button has it
    // An empty id means that nobody was touched, and a touch beside the figures then ends the
    // selection.
    const String actorId = mine.grid.Take(touch, mine.figures);
    if (!actorId.empty()) UISoundTable::PlaySound(UISoundType::ClickBattleHero);
    // Only noted here. Whether it was a tap or the start of a carry shows before the release.
    isTouchedAgain = !actorId.empty() && actorId == selected;
    if (actorId != selected) Select(actorId);
}
void MatchingViewNormalWidget::OnCarried(const UITouch& touch) {
    const auto cell = mine.grid.CellUnder(touch);
    if (!cell) return;
    const Ptr<SquadSlotSchema> there = mine.squad->FindSquadSlotByGridXY(cell->x, cell->y);
    // Within his own cell it can still be a tap. Once over another cell the mark is gone, and he
    // stays selected after the release.
    if (!there || there->actorId != mine.grid.Carried()) isTouchedAgain = false;  // he is only carried
    // Targets and lines are redone during the carrying, but only when the editor accepted the
    // move.
    if (editor.MoveTo(mine.grid.Carried(), *cell)) Rearrange();
}
/// A second touch puts his orders away.
void MatchingViewNormalWidget::OnReleased(const UITouch& touch) {
    // Each release starts the wait again, so several quick moves are saved together.
    pause.BeginAnew();
    mine.grid.LetGo(touch);
    if (std::exchange(isTouchedAgain, false)) Select(Empty);
}

// ---- what the server hears ----

void MatchingViewNormalWidget::OnUpdate() {
    if (!changes || !pause.IsOver(GetWorld().Clock().delta)) return;
    // Has a name so that it lives until the end of the method and spans the saving; a temporary
    // would be gone before it.
    const GameClient::Glance glance;
    ApplyModifiedMySquad([] {});
}
// Calls done in every case: at once when nothing can be edited, otherwise after the saving,
// whether it succeeded or not.
void MatchingViewNormalWidget::ApplyModifiedMySquad(Func<void()> done) {
    if (!changes) return done();
    editor.Save([done = std::move(done)](bool) { done(); });
}

// ---- both as lists ----

bool MatchingViewNormalWidget::IsShowingTactics() const { return tactics && tactics->IsOpen(); }
bool MatchingViewNormalWidget::HasReserves() const {
    // The same condition under which FlagPvpViewUtil lets the reserves fight. Without an entry or
    // a rival's team the answer is no.
    return mine.who.entry && theirs.who.team && mine.who.entry->opponentsBreakInto.Contains(theirs.who.team->_id);
}
void MatchingViewNormalWidget::CompareTactics() {
    if (!tactics) return;
    // Set before opening; it is true when both sides are merely looked at.
    tactics->showsEverybody = !changes;
    if (tactics->IsOpen()) tactics->Close();
    else tactics->Open({mine.who.team, nullptr, {mine.squad}}, {theirs.who.team, nullptr, {theirs.squad}}, HasReserves());
    // Comes after the switch, because crowns, balloons and lines ask whether the panel is open.
    Select(Empty);
}

}  // namespace game
