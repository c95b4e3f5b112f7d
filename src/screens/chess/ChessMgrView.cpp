/*
 * Shows the chess pieces, the owned ones and the rest, lets one be picked from a filtered list and
 * pays for its level-ups. TakeStock builds the entries from the race table and the account,
 * RefreshChessActorList filters and sorts them, and the selected entry then drives the info panel,
 * the skill texts and the figure on the background stage. These steps share _selectedActor, which
 * points into _actors, so the list has to be rebuilt after each TakeStock. Filter, selected race
 * and an open location popup are kept in Param() between visits.
 */
#include "screens/chess/ChessMgrView.h"

#include <algorithm>
#include <tuple>

#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "screens/chess/ChessSequences.h"
#include "screens/chess/UIChessPiecePopups.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/social/ConfirmMailSequence.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(ChessMgrView, tabAttrFilter, listChessActors, labelLevelUpMax, labelLevelUpOnce, labelReqChessActorCardMax,
        labelReqChessActorCardOnce, labelReqChessTokenMax, labelReqChessTokenOnce, switcherByMaxLevel, switcherByCanLevelUp,
        switcherByLeaderSkill, switcherByCanGetChessActorCard, infoSelectedActor, listSkill, infoSelectedSkill)
METHODS(ChessMgrView, OnChangeAttrFilter, OnChessActorSelected, OnSkillSelected, OnLevelUpChessActor, OnMaxLevelUpChessActor,
        OnToggleLocationToolTip)

namespace {

const Screen<ChessMgrView> screen({.title = "code.uitopbar.65", .music = SoundCategory::ChessMainView, .hasPurses = false});

// The filter's number is cast straight to ChessAttr, here and in RefreshChessActorList, so the
// values of the two enums must stay in step.
String NameOf(AttrTabFilterType type) { return type == AttrTabFilterType::All ? String("All") : Format("{0}", ChessAttr(int32_t(type))); }

}  // namespace

// ---- what can be paid ----

bool ChessMgrView::CanLevelUpChessActor(const ChessActorSchema* chessActor, bool showAlert) {
    // A null piece is refused without an alert, even when showAlert is set.
    if (!chessActor) return false;
    // The first obstacle found is the one reported: level, then cards, then tokens. Testing the
    // maximum first also keeps the per-level costs from being looked up for a piece that can't
    // rise further.
    const char* why = chessActor->level >= ChessRows().maxChessActorLevel                          ? "code.chessmgrview.3"
                      : chessActor->cardNum < ChessRows().GetReqCardNumByLevel(chessActor->level)  ? "code.chessmgrview.4"
                      : Team().chessToken < ChessRows().GetReqChessTokenByLevel(chessActor->level) ? "code.chessmgrview.5"
                                                                                                   : nullptr;
    if (why && showAlert) UIAlert::Refuse(why);
    return !why;
}
// Tries one level more each round and compares the total cost from the present level with what is
// owned. If one level costs 10 cards and two cost 30, a piece with 25 cards passes the first
// round, stops in the second and gets 1. The result is 0 at the maximum level or when the first
// step is too dear.
int32_t ChessMgrView::CalcMaxLevelUpIncLevel(const ChessActorSchema& chessActor) {
    int32_t levels = 0;
    for (; chessActor.level + levels < ChessRows().maxChessActorLevel; ++levels) {
        const auto costs = ChessRows().CalcLevelUpChessActorCosts(chessActor.level, levels + 1);
        if (costs.cards > chessActor.cardNum || costs.tokens > Team().chessToken) break;
    }
    return levels;
}

// ---- the screen ----

void ChessMgrView::OnStartup() {
    // Zeroed so that ShowFigure doesn't take a figure from an earlier visit for the one now
    // wanted.
    _shownRace = 0;
    _selectedActor = nullptr;
    const ChessMgrViewParam& param = *Param();
    _curAttrTabFilterType = param.startupFilterType;
    TakeStock();
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    // Must follow TakeStock: without save data the present possessions serve as the earlier ones,
    // and so no piece counts as new.
    _prevPossessed = saved ? saved->LoadPrevPossessedChessRaces(Team()) : _racePossessed;
    for (const auto& actor : _actors)
        if (actor->race == param.startupRaceType) _selectedActor = actor;
    // ShowFigure does nothing while the background is changing, so this callback places the figure
    // once the stage is ready.
    ViewBackgroundManager::Instance().ChangeBackground("ChessMgr", [self = Ref<ChessMgrView>(this)] {
        if (self) self->ShowFigure();
    });
    // The tab's handler refills the list; without a tab the list has to be filled directly.
    if (tabAttrFilter) tabAttrFilter->Init(NameOf(_curAttrTabFilterType));
    else RefreshChessActorList();
    // The flag is cleared as it is read, so the popup reopens once and not on each later visit.
    if (std::exchange(Param()->showLocationToolip, false)) OnToggleLocationToolTip();
    // Confirmed mail may have changed what is owned, so the entries are made anew before the list
    // that shows them.
    ConfirmMailSequence::MailConfirmed().Add(this, [this] {
        TakeStock();
        RefreshChessActorList();
    });
}
/// Whoever comes back looks at the same piece.
void ChessMgrView::OnCleanup() {
    Param()->startupFilterType = _curAttrTabFilterType;
    Param()->startupRaceType = _selectedActor ? _selectedActor->race : -1;
    ConfirmMailSequence::MailConfirmed().RemoveAllOf(this);
    ViewBackgroundManager::Leave();
}
void ChessMgrView::CheckWhenBack(Func<void(bool)> callback) {
    // What is owned now becomes the earlier stock for the next visit, which ends the "new" marks.
    // OnCleanup doesn't save it, so leaving without passing through here keeps them.
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SavePrevPossessedChessRaces(_racePossessed);
    callback(true);
}

void ChessMgrView::TakeStock() {
    _actors = Empty;
    _racePossessed = Empty;
    for (const auto& race : ChessRows().raceDatas) {
        const Ptr<ChessActorSchema> own = Team().FindChessActorByRaceType(race->race);
        if (own) _racePossessed.push_back(race->race);
        _actors.push_back(own ? own : std::make_shared<ChessActorSchema>(ChessActorSchema{.race = race->race, .level = 1}));
        if (_selectedActor && _selectedActor->race == race->race) _selectedActor = _actors.back();
    }
}

void ChessMgrView::OnChangeAttrFilter(const String& type) {
    using enum AttrTabFilterType;
    // A name that matches none of the attributes leaves the filter at All.
    _curAttrTabFilterType = All;
    for (const AttrTabFilterType each : {Light, Dark, Fire, Water, Earth})
        if (type == NameOf(each)) _curAttrTabFilterType = each;
    RefreshChessActorList();
}

void ChessMgrView::RefreshChessActorList() {
    if (!listChessActors) return;
    List<Ptr<ChessActorSchema>> shown = Empty;
    for (const auto& actor : _actors) {
        const ChessRaceData* race = ChessRows().FindChessRaceData(actor->race);
        // A piece whose race data is missing appears only under All.
        if (_curAttrTabFilterType == AttrTabFilterType::All || (race && int32_t(race->attr) == int32_t(_curAttrTabFilterType)))
            shown.push_back(actor);
    }
    // Tuples compare from left to right and false sorts before true: owned first, then new ones,
    // then higher tier, higher level and lower race number. An owned new piece of tier 3 gives
    // (false, false, -3, ...) and so precedes an owned older one of tier 5 with (false, true, -5,
    // ...). The race at the end settles ties, which the sort itself would leave in no fixed order.
    const auto key = [this](const ChessActorSchema& actor) {
        const ChessRaceData* race = ChessRows().FindChessRaceData(actor.race);
        return std::tuple(!_racePossessed.Contains(actor.race), !IsNew(actor.race), race ? -race->tier : 0, -actor.level, actor.race);
    };
    std::ranges::sort(shown, [&](const auto& a, const auto& b) { return key(*a) < key(*b); });
    listChessActors->postProcessor = [this](UIChessActorListElem& elem) {
        elem.SetTagActive("disabled", !_racePossessed.Contains(elem.Source()->race));
        elem.SetTagActive("new", IsNew(elem.Source()->race));
        elem.RefreshTags();
    };
    listChessActors->SetSourceList(shown).Renew();
    // If the filter hides the selected piece, the first one shown takes its place.
    const Ptr<ChessActorSchema> wanted = _selectedActor && shown.Contains(_selectedActor) ? _selectedActor : shown.ValueAt(0);
    listChessActors->SelectAndFocus([&](UIChessActorListElem& elem) { return elem.Source() == wanted; });
}

void ChessMgrView::OnChessActorSelected(UIChessActorListElem& elem) {
    _selectedActor = elem.Source();
    RefreshChessActorInfo();
    ShowFigure();
}

void ChessMgrView::ShowFigure() {
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    const ChessRaceData* race = _selectedActor ? ChessRows().FindChessRaceData(_selectedActor->race) : nullptr;
    // The order of the tests matters: _shownRace is set only once the stage can take a figure.
    // Were it set during a change, the later call from the background callback would find the race
    // already noted and place nothing. Selecting the same race again keeps the figure that stands
    // there.
    if (!race || stage.IsChanging() || std::exchange(_shownRace, race->race) == race->race) return;
    stage.ClearActors();
    // The stage is given a hero, so a temporary one is made from the piece's orgRace; it isn't
    // taken from the account.
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = race->orgRace;
    stage.CreateActor(0, hero, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
}

void ChessMgrView::RefreshChessActorInfo() {
    const ChessRaceData* race = _selectedActor ? ChessRows().FindChessRaceData(_selectedActor->race) : nullptr;
    if (!race) return;
    const ChessActorSchema& actor = *_selectedActor;
    const int32_t most = ChessRows().maxChessActorLevel;
    Switch(switcherByMaxLevel, actor.level >= most);
    Switch(switcherByCanLevelUp, CanLevelUpChessActor(&actor, false));
    Switch(switcherByCanGetChessActorCard, !ChessRows().HasEnoughCardNumForMaxLevel(actor.level, actor.cardNum));
    // At the maximum there is no next level to price, so the cost labels are left as they were.
    if (actor.level < most) {
        // When nothing can be paid for, the labels show the whole way to the top as a goal. With a
        // maximum of 10 and a piece at level 4, payable 2 shows level 6 and its cost, while
        // payable 0 shows level 10 and the cost of all six levels.
        const int32_t payable = CalcMaxLevelUpIncLevel(actor), levels = payable > 0 ? payable : most - actor.level;
        const auto all = ChessRows().CalcLevelUpChessActorCosts(actor.level, levels),
                   one = ChessRows().CalcLevelUpChessActorCosts(actor.level, 1);
        const auto writeAll = [](const List<Ref<UILabel>>& labels, const String& text) {
            for (const auto& label : labels) Write(label, text);
        };
        writeAll(labelLevelUpMax, Format(Localizer::LT("code.chessmgrview.1").View(), actor.level + levels));
        writeAll(labelReqChessActorCardMax, Format("{0:N0}", all.cards));
        writeAll(labelReqChessTokenMax, Format("{0:N0}", all.tokens));
        writeAll(labelLevelUpOnce, Format(Localizer::LT("code.chessmgrview.2").View(), actor.level + 1));
        writeAll(labelReqChessActorCardOnce, Format("{0:N0}", one.cards));
        writeAll(labelReqChessTokenOnce, Format("{0:N0}", one.tokens));
    }
    if (infoSelectedActor) infoSelectedActor->SetSource(_selectedActor);
    if (listSkill) listSkill->ShowSkillsOf(*race);
}
void ChessMgrView::OnSkillSelected(UIChessSkillListElem& elem) {
    const ChessRaceData* race = _selectedActor ? ChessRows().FindChessRaceData(_selectedActor->race) : nullptr;
    if (!race) return;
    Switch(switcherByLeaderSkill, elem.Source() == race->leaderSkill);
    // The skill's figures follow from the strength of this race at its present level, so the same
    // skill can read differently for another piece.
    const ChessPiece piece{race->race, _selectedActor->level};
    if (infoSelectedSkill) infoSelectedSkill->SetSource(elem.Source(), std::make_shared<UIChessSkillInfoParam>(piece.Strength()));
}

/// Where his cards are found, and the ways there. Whoever comes back finds it open.
void ChessMgrView::OnToggleLocationToolTip() {
    if (!_selectedActor) return;
    // The amount is 0 because the reward only tells the popup which race's cards to look for.
    const auto cards = GameResourceDataUtil::MakePointReward(GameResourceType::ChessActorCard, 0, _selectedActor->race);
    UIGameResourceLocationInfoPopup::Show(cards, [self = Ref<ChessMgrView>(this)] {
        // Kept in Param() so that it outlasts this visit; OnStartup reads it.
        if (self) self->Param()->showLocationToolip = true;
    });
}

void ChessMgrView::RequestLevelUpChessActor(bool isMaxLevelUp) {
    // This also turns away an empty selection, which makes the dereferences below valid.
    if (!CanLevelUpChessActor(_selectedActor.get(), true)) return;
    const int32_t race = _selectedActor->race, levels = isMaxLevelUp ? CalcMaxLevelUpIncLevel(*_selectedActor) : 1;
    // Copied before the request, since after success the selected entry is read for the new level
    // and the popup needs both.
    const int32_t before = _selectedActor->level;
    LevelUpChessActorSequence::Run(race, levels, {this, [this, race, before](bool done) {
        if (!done) return;
        UIChessActorLevelUpResultPopup::Show(race, before, _selectedActor->level, nullptr);
        // The elements are redrawn in place: the order by level stays as it was until the list is
        // next rebuilt.
        if (listChessActors) listChessActors->RefreshAllElems();  // all rise by the same Pegs
        RefreshChessActorInfo();
    }});
}

}  // namespace game
