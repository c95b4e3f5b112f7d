/*
 * Shows a Grand battle before it starts: both sides' squads as lists, and one leader per round on
 * the floor. OnEnter sets up the editor and both boards, and ShowSquads redraws the player's side
 * after every change. A swap is shown first and saved afterwards, and is taken back if the server
 * refuses it. While changes is null nothing is shown, and swapping or comparing does nothing.
 */
#include "screens/pvp/MatchingViewGrandWidget.h"

#include <algorithm>
#include <utility>

#include "account/modes/FlagPvpDeals.h"
#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/PvpRecords.h"
#include "engine/object/Members.h"
#include "screens/pvp/FlagPvpViewUtil.h"
#include "screens/pvp/UIFlagPvpEntryInfo.h"
#include "screens/pvp/UIFlagPvpGrandSquadList.h"
#include "screens/pvp/UIMatchingTactics.h"
#include "showcase/ViewBackgroundManager.h"

namespace game {

MEMBERS(MatchingViewGrandWidget, myInfo, opponentInfo, listMySquad, listOppSquad, tactics)
METHODS(MatchingViewGrandWidget, SwapSquad1Between2, SwapSquad2Between3, CompareTactics)

void MatchingViewGrandWidget::OnEnter(const FlagPvpBattle::Side& rival) {
    // Entering twice in a row clears the first rival away before the next is shown.
    OnExit();
    changes = std::make_unique<SquadViewParam>();
    changes->initialSquadIdx = SquadSchema::FlagPvpGrandSquad1Idx;
    editor.Begin(*changes, SquadEditor::Rules::League);
    ours = MatchingBoard::Ours({Session::Instance().TeamPtr(), Team().FindFlagPvpEntry(int32_t(FlagPvpType::Grand)), Empty}, nullptr);
    theirs = MatchingBoard::Theirs(rival, nullptr);
    // The rival's squads stay as they are, so his leaders are placed once here; the player's are
    // placed by ShowSquads.
    ShowLeaders(theirs);
    ShowSquads();
}
void MatchingViewGrandWidget::OnExit() {
    // Makes a second call harmless, such as OnDestroy after an ordinary exit.
    if (!changes) return;
    if (tactics) tactics->Close();
    // On destruction the background may have gone first, and it must not be asked for then.
    if (ViewBackgroundManager::HasInstance()) {
        ours.figures.Clear();
        theirs.figures.Clear();
    }
    // The editor was given a reference to changes, so it ends before they are freed.
    editor.End();
    changes = nullptr;
    ours = MatchingBoard();
    theirs = MatchingBoard();
}

void MatchingViewGrandWidget::ShowSquads() {
    // Collected anew from the team each time, which is how a swap or its taking back becomes
    // visible.
    ours.who.squads = Empty;
    for (const int32_t idx : FlagPvpDeals::AttackSquadsOf(Team(), int32_t(FlagPvpType::Grand)))
        if (const Ptr<SquadSchema> squad = Team().GetSquad(idx)) ours.who.squads.push_back(squad);
    ShowLeaders(ours);
    const auto show = [](const Ref<UIFlagPvpGrandSquadList>& list, const Ref<UIFlagPvpEntryInfo>& info, const FlagPvpBattle::Side& side) {
        if (info && side.entry) info->SetSource(side.entry, std::make_shared<UIFlagPvpEntryInfoParam>(side.team, 0));
        if (list) list->ShowSquadsOf(side.team, side.squads);
    };
    show(listMySquad, myInfo, ours.who);
    show(listOppSquad, opponentInfo, theirs.who);
    if (tactics) tactics->ChangeOurs(ours.who.squads);
}

/// They stand on the board as one squad, each in the line of his round: of the others whoever is the first of the faces beside it.
void MatchingViewGrandWidget::ShowLeaders(MatchingBoard& board) {
    constexpr int32_t Column = 2;
    const bool isOurs = board.who.team->_id == Team()._id;
    // A makeshift squad for the floor, which belongs to no team.
    board.squad = std::make_shared<SquadSchema>();
    for (size_t round = 0; round < board.who.squads.size(); ++round) {
        const SquadSchema& squad = *board.who.squads[round];
        const auto slot = std::make_shared<SquadSlotSchema>();
        if (isOurs) {
            if (const Ptr<SquadSlotSchema> leader = squad.GetControlActor()) slot->actorId = leader->actorId;
        } else {
            List<Ptr<ActorSchema>> heroes = Empty;
            for (const auto& other : squad.slots) heroes.push_back(board.who.team->FindActor(other->actorId));
            // Heroes who weren't found are dropped by the sort. If none is left, the slot keeps
            // its default actorId.
            const List<Ptr<ActorSchema>> faces = FlagPvpViewUtil::SortActorSchemasByBattlePower(heroes);
            if (!faces.empty() && faces.front()) slot->actorId = faces.front()->_id;
        }
        const auto line = int32_t(round) * 2;
        slot->SetGridXY(Column, isOurs ? line : SquadEditor::GridNumY - 1 - line);  // the other side counts from its own right
        board.squad->slots.push_back(slot);
    }
    board.ShowFigures();
    board.Arrange();
}

void MatchingViewGrandWidget::SwapSquads(int32_t squadIdxA, int32_t squadIdxB) {
    if (!changes) return;
    const Ptr<SquadSchema> a = editor.GetSquadSchema(squadIdxA), b = editor.GetSquadSchema(squadIdxB);
    if (!a || !b || a->slots.size() != b->slots.size()) return;
    // The contents change places, not the pointers: each squad keeps its idx and its slot objects,
    // while heroes and their settings move over. That needs equally many slots, as checked above.
    for (size_t i = 0; i < a->slots.size(); ++i) std::swap(*a->slots[i], *b->slots[i]);
    // Reserves are exchanged as far as both squads have places for them.
    for (size_t i = 0; i < std::min(a->breakIntoSlots.size(), b->breakIntoSlots.size()); ++i)
        std::swap(a->breakIntoSlots[i], b->breakIntoSlots[i]);
    ShowSquads();
    // The answer can come after the widget was destroyed or left; the Ref and changes tell, and
    // then nothing is touched.
    editor.Save([self = Ref<MatchingViewGrandWidget>(this)](bool isStored) {
        if (isStored || !self || !self->changes) return;
        self->editor.TakeBack();
        self->ShowSquads();
    });
}

bool MatchingViewGrandWidget::IsShowingTactics() const { return tactics && tactics->IsOpen(); }
void MatchingViewGrandWidget::CompareTactics() {
    if (!changes || !tactics) return;
    if (tactics->IsOpen()) return tactics->Close();
    tactics->Open(ours.who, theirs.who, ours.who.entry && ours.who.entry->opponentsBreakInto.Contains(theirs.who.team->_id));
}

}  // namespace game
