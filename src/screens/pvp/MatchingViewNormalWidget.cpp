#include "screens/pvp/MatchingViewNormalWidget.h"

#include <algorithm>
#include <utility>

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "screens/hero/UIActorInfo.h"
#include "screens/pvp/UIAimLines.h"
#include "screens/pvp/UIFlagPvpEntryInfo.h"
#include "screens/team/SquadTacticsBalloonWidget.h"
#include "screens/team/UITargetTacticsList.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/OptionalParts.h"
#include "ui/UIFollowTarget.h"

namespace game {

MEMBERS(MatchingViewNormalWidget, myInfo, opponentInfo, listMyTacticsActor, listOppTacticsActor, rootTactics, rootTargetTactics,
        labelSelectedActor, listTargetTactics, aimLines, crown)
METHODS(MatchingViewNormalWidget, OnSelectedTargetTacticsListElem)

namespace {

constexpr int32_t MyMiddle = 2, TheirFirst = 5, TheirMiddle = 7;  // places of the background

/// From the middle of the stage, whose boards are painted there. Both see the same from where they stand.
Vec3 OnBoards(int32_t middle, float side, SquadGrid::Cell cell) {
    constexpr float SizeX = 1.2f, SizeY = 1.5f, Farthest = 4.3f;
    const GameObject* anchor = ViewBackgroundManager::Instance().GetActorPosition(middle);
    if (!anchor) return {};
    const float row = float(cell.y) - float(SquadEditor::GridNumY - 1) / 2;
    return anchor->Position() + Vec3{side * (SizeX * float(cell.x) - Farthest), 0, side * SizeY * row};
}
Vec3 MyPlaceOf(SquadGrid::Cell cell) { return OnBoards(MyMiddle, 1, cell); }
Vec3 TheirPlaceOf(SquadGrid::Cell cell) { return OnBoards(TheirMiddle, -1, cell); }

}  // namespace

// ---- coming and going ----

void MatchingViewNormalWidget::OnEnter(int32_t mySquadIdx, const FlagPvpBattle::Side& rival, const Ptr<SquadSchema>& theirSquad) {
    OnExit();
    changes = std::make_unique<SquadViewParam>();
    changes->initialSquadIdx = mySquadIdx;
    editor.Begin(*changes, SquadEditor::Rules::League);
    const Ptr<TeamSchema> team = Session::Instance().TeamPtr();
    mine.who = {team, rival.entry ? team->FindFlagPvpEntry(rival.entry->type) : nullptr, Empty};
    mine.squad = editor.CurrentSquad();
    theirs.who = rival;
    theirs.squad = theirSquad;
    UISystem& touches = GetWorld().Service<UISystem>();
    touches.AnyPressed.Add(this, [this](const UITouch& touch) { OnTouched(touch); });
    touches.AnyDragged.Add(this, [this](const UITouch& touch) { OnCarried(touch); });
    touches.AnyReleased.Add(this, [this](const UITouch&) { mine.grid.LetGo(); });
    Begin();
}
void MatchingViewNormalWidget::OnEnter(const FlagPvpBattle::Side& left, const FlagPvpBattle::Side& right) {
    OnExit();
    mine.who = left;
    mine.squad = left.squads.ValueAt(0);
    theirs.who = right;
    theirs.squad = right.squads.ValueAt(0);
    Begin();
}

void MatchingViewNormalWidget::Begin() {
    constexpr int32_t Gear = int32_t(EquipPresetIdx::Pvp);
    mine.figures = SquadFigures({0, TeamFlagType::Red, Gear});
    mine.grid = SquadGrid(MyPlaceOf, 90);
    theirs.figures = SquadFigures({TheirFirst, TeamFlagType::Blue, Gear});
    theirs.grid = SquadGrid(TheirPlaceOf, -90);
    isEntered = true;
    Show(rootTactics, false);
    ShowSide(mine);
    ShowSide(theirs);
    Select(Empty);
    Rearrange();
}

void MatchingViewNormalWidget::OnExit() {
    if (!std::exchange(isEntered, false)) return;
    UISystem& touches = GetWorld().Service<UISystem>();
    for (const auto* event : {&touches.AnyPressed, &touches.AnyDragged, &touches.AnyReleased})
        const_cast<Event<const UITouch&>*>(event)->RemoveAllOf(this);
    for (const auto& balloon : std::exchange(balloons, {}))
        if (balloon) balloon->Object().Destroy();
    if (ViewBackgroundManager::HasInstance()) {
        mine.figures.Clear();
        theirs.figures.Clear();
    }
    if (aimLines) aimLines->Show({}, nullptr);
    editor.End();
    changes = nullptr;
    mine = Side();
    theirs = Side();
    targets = FirstTargets();
    selected = Empty;
    isComparing = false;
}

// ---- who stands there ----

void MatchingViewNormalWidget::SetMySquad(int32_t squadIdx) {
    if (!changes) return;
    editor.ChangeSquadIdx(squadIdx);
    mine.squad = editor.CurrentSquad();
    ShowSide(mine);
    Select(Empty);
    Rearrange();
}
void MatchingViewNormalWidget::SetOppSquad(const Ptr<SquadSchema>& squad) {
    if (!isEntered || !squad) return;
    theirs.squad = squad;
    ShowSide(theirs);
    Rearrange();
}

void MatchingViewNormalWidget::ShowSide(Side& side) {
    if (!side.who.team || !side.squad) return;
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const auto& slot : side.squad->slots) {
        const Ptr<ActorSchema> hero = side.who.team->FindActor(slot->actorId);
        heroes.push_back(hero ? hero : std::make_shared<ActorSchema>());
    }
    side.figures.Show(heroes);
    const bool isMine = &side == &mine;
    targets.SetSide(isMine ? TeamFlagType::Red : TeamFlagType::Blue, *side.who.team, *side.squad);

    const auto& info = isMine ? myInfo : opponentInfo;
    if (info && side.who.entry) {
        const auto param = std::make_shared<UIFlagPvpEntryInfoParam>(side.who.team, 0);
        (isMine ? param->specificAtkSquadIdx : param->specificDefSquadIdx) = side.squad->idx;
        info->SetSource(side.who.entry, param);
    }
}

void MatchingViewNormalWidget::Rearrange() {
    if (!mine.squad || !theirs.squad) return;
    mine.grid.Arrange(*mine.squad, mine.figures);
    theirs.grid.Arrange(*theirs.squad, theirs.figures);
    targets.Reckon();
    ShowLines();
}

// ---- who goes for whom ----

int32_t MatchingViewNormalWidget::ShowFirstTargetInfo() {
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    return save ? save->FlagPvpShowFirstTargetInfoMode() : int32_t(Ours);
}
void MatchingViewNormalWidget::SetShowFirstTargetInfoMode(int32_t mode) {
    if (TeamSaveData* save = Session::Instance().TeamSaveData()) save->SetFlagPvpShowFirstTargetInfoMode(mode);
    ShowLines();
}

void MatchingViewNormalWidget::ShowLines() {
    if (!aimLines) return;
    constexpr Color Red{0.97f, 0.55f, 0.45f, 1}, Blue{0.47f, 0.7f, 0.95f, 1}, Gold{1, 0.84f, 0.42f, 1};
    const int32_t mode = isComparing ? int32_t(Nobodys) : ShowFirstTargetInfo();
    std::vector<UIAimLines::Line> lines;
    const auto add = [&](const Side& side, const Side& others, Color color) {
        for (const auto& slot : side.squad->slots) {
            const Character *from = side.figures.Find(slot->actorId), *to = others.figures.Find(targets.TargetOf(slot->actorId));
            if (!from || !to) continue;
            const auto middle = [](const Character& who) { return who.Object().Position() + Vec3{0, who.Height() / 2, 0}; };
            const bool isChosen = slot->actorId == selected;
            lines.push_back({middle(*from), middle(*to), isChosen ? Gold : color, isChosen});
        }
    };
    if (mode == Everybodys || mode == Ours) add(mine, theirs, Red);
    if (mode == Everybodys || mode == Theirs) add(theirs, mine, Blue);
    aimLines->Show(std::move(lines), ViewBackgroundManager::Instance().GetCamera(0));
}

void MatchingViewNormalWidget::ShowBalloons() {
    for (const auto& balloon : std::exchange(balloons, {}))
        if (balloon) balloon->Object().Destroy();
    if (!changes || isComparing) return;
    for (const auto& slot : mine.squad->slots) {
        const Character* figure = mine.figures.Find(slot->actorId);
        SquadTacticsBalloonWidget* balloon =
            figure ? SquadTacticsBalloonWidget::Create(Object(), *figure, ViewBackgroundManager::Instance().GetCamera(0)) : nullptr;
        if (!balloon) continue;
        balloon->Set(slot, slot->actorId == selected);
        balloons.push_back(balloon);
    }
}

void MatchingViewNormalWidget::Select(const String& actorId) {
    selected = actorId;
    const Ptr<SquadSlotSchema> slot = changes && !selected.empty() ? mine.squad->FindSquadSlotByActorId(selected) : nullptr;
    const Ptr<ActorSchema> hero = slot ? mine.who.team->FindActor(selected) : nullptr;
    Show(rootTargetTactics, hero != nullptr);
    if (hero) {
        Write(labelSelectedActor, ActorDescTool::GetActorName(hero->race));
        if (listTargetTactics) listTargetTactics->ShowChosen(slot->aiTargetTactics);
    }
    mine.figures.Light(selected);
    if (crown) {
        const Ptr<SquadSlotSchema> leader = mine.squad ? mine.squad->GetControlActor() : nullptr;
        const Character* figure = leader ? mine.figures.Find(leader->actorId) : nullptr;
        crown->target = figure ? &const_cast<GameObject&>(figure->Object()) : nullptr;
        crown->heightOffset = figure ? figure->Height() : 0;
        crown->gameCamera = ViewBackgroundManager::Instance().GetCamera(0);
    }
    ShowBalloons();
    ShowLines();
}

void MatchingViewNormalWidget::OnSelectedTargetTacticsListElem(UITargetTacticsListElem& element) {
    const Ptr<SquadSlotSchema> slot = changes && !selected.empty() ? mine.squad->FindSquadSlotByActorId(selected) : nullptr;
    if (!slot || slot->aiTargetTactics == element.Source()) return;
    editor.SetTargetTactics(selected, element.Source());
    for (const auto& balloon : balloons)
        if (balloon) balloon->Refresh();
    Rearrange();
}

// ---- a finger ----

void MatchingViewNormalWidget::OnTouched(const UITouch& touch) {
    if (touch.pressed || isComparing) return;  // a button has it
    const String actorId = mine.grid.Take(touch, *mine.squad, mine.figures);
    if (!actorId.empty()) UISoundTable::PlaySound(UISoundType::ClickBattleHero);
    if (actorId != selected) Select(actorId);
}
void MatchingViewNormalWidget::OnCarried(const UITouch& touch) {
    const auto cell = mine.grid.CellUnder(touch);
    if (cell && editor.MoveTo(mine.grid.Carried(), *cell)) Rearrange();
}

// ---- what the server hears ----

void MatchingViewNormalWidget::SwapSquads(int32_t squadIdxA, int32_t squadIdxB) {
    if (!changes) return;
    const Ptr<SquadSchema> a = editor.GetSquadSchema(squadIdxA), b = editor.GetSquadSchema(squadIdxB);
    if (!a || !b || a->slots.size() != b->slots.size()) return;
    for (size_t i = 0; i < a->slots.size(); ++i) std::swap(*a->slots[i], *b->slots[i]);
    for (size_t i = 0; i < std::min(a->breakIntoSlots.size(), b->breakIntoSlots.size()); ++i)
        std::swap(a->breakIntoSlots[i], b->breakIntoSlots[i]);
    SetMySquad(editor.CurrentSquadIdx());
    editor.Save([self = Ref<MatchingViewNormalWidget>(this)](bool isStored) {
        if (isStored || !self || !self->changes) return;
        self->editor.TakeBack();
        self->SetMySquad(self->editor.CurrentSquadIdx());
    });
}
void MatchingViewNormalWidget::ApplyModifiedMySquad(Func<void()> done) {
    if (!changes) return done();
    editor.Save([done = std::move(done)](bool) { done(); });
}

// ---- both as lists ----

void MatchingViewNormalWidget::CompareTactics() {
    isComparing = !isComparing;
    UISoundTable::PlaySound(UISoundType::ClickSub_1);
    Show(rootTactics, isComparing);
    if (isComparing) {
        ShowTactics(listMyTacticsActor, mine);
        ShowTactics(listOppTacticsActor, theirs);
    }
    Select(Empty);
}
void MatchingViewNormalWidget::ShowTactics(const Ref<UIActorList>& list, const Side& side) const {
    if (!list || !side.squad || !side.who.team) return;
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const auto& slot : side.squad->slots)
        if (const Ptr<ActorSchema> hero = side.who.team->FindActor(slot->actorId)) heroes.push_back(hero);
    const auto about = std::make_shared<UIActorInfoParam>();
    about->teamSchema = side.who.team;
    about->targetPresetIdx = int32_t(EquipPresetIdx::Pvp);
    list->postProcessor = [squad = side.squad, about](UIActorListElem& element) {
        element.SetParamOnly(about);
        const Ptr<SquadSlotSchema> slot = squad->FindSquadSlotByActorId(element.Source()->_id);
        element.squadIdx = squad->idx;
        element.AIAggressionTactics = slot ? slot->aiAggressionTactics : 0;
        element.AITargetTactics = slot ? slot->aiTargetTactics : 0;
    };
    list->SetSourceList(heroes).Renew();
}

}  // namespace game
