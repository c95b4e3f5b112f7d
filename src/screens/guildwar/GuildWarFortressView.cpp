/*
 * Lets a player lay out the units of a guild fortress room by room, or look at somebody else's
 * layout. Startup loads the fortress onto the stage, picks the first room and then fills the tabs,
 * list and labels. Afterwards the placed units themselves are the truth: list, battle power and
 * the plan to be saved are read from them each time. The plan goes to the server while the view is
 * open and again on leaving, and the fortress record changes only once the server has accepted it.
 * The hooks for holding a unit work on _curGrid and _chosen.
 */
#include "screens/guildwar/GuildWarFortressView.h"

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/fort/GuildFortress.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/LayoutCameraStrategy.h"
#include "core/ByItself.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/base/Sort.h"
#include "engine/object/World.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "screens/guildwar/GuildWarPopups.h"
#include "screens/guildwar/LeaveWithTheWar.h"
#include "screens/guildwar/UIGuildWarTowerBuyPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIFollowTarget.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(GuildWarFortressView, areaMoveTime, labelSeason, labelRemainedTime, labelOwnerName, labelBattlePower, tabUnitCategory, areaInfo,
        unitList, foesComeFrom, unitEditMenu, switcherByCanEdit, switcherByIsEmpty, switcherByRefuseAssign, switcherByHasPrevGrid,
        switcherByHasNextGrid)
METHODS(GuildWarFortressView, OnSelectedUnitListElem, OnUnitCategoryChanged, RotateUnit, DeleteUnit, MoveToPrevGrid, MoveToNextGrid,
        ToggleRefuseAssign)

namespace {

using Category = GuildFortressUnitCategoryType;
using UnitSource = UIGuildFortressUnitInfoSource;

// Names the level to load from the fortress's season. It is an empty list when there is no
// fortress or the season is unknown.
List<String> Level(const ScreenState& state) {
    const auto* param = state.Param<GuildWarFortressViewParam>();
    const int32_t number = param && param->_fortress ? param->_fortress->season : 0;
    const GuildWarSeasonData* season = GuildWarRows().FindSeason(number);
    return season ? List<String>{season->levelName} : List<String>(Empty);
}
const Screen<GuildWarFortressView> screen({.title = "code.uitopbar.58",
                                           .music = SoundCategory::GuildWarFortressView,
                                           .scene = Level,
                                           .loadsSceneAnew = true,
                                           .cover = Cover::BattleWithoutTip,
                                           .hasPurses = false,
                                           .ground = ScreenGround::World,
                                           .glows = false});

// Visits the fortress units among all actors and passes over the rest. It walks the manager's own
// list, so the callback must not create or destroy actors; DismissedLeave collects its units first
// for that reason.
template <class Act>
void ForEachUnit(Act act) {
    for (const auto& actor : ActorManager::Instance().Actors())
        if (auto* unit = dynamic_cast<GuildFortressUnit*>(actor.Get())) act(*unit);
}

}  // namespace

// ---- coming and going ----

void GuildWarFortressView::ResetPrivateVariables() {
    _curGrid = nullptr;
    _chosen = nullptr;
}

void GuildWarFortressView::OnStartup() {
    ViewBackgroundManager::Leave();
    ShowMenu(nullptr);
    Stage* stage = Stage::Instance();
    if (!Fortress() || !stage) return;  // one can only go back
    Session::Instance().TeamSaveData()->DisableGuildWarFortressNotifierToday();
    stage->Init(GameModeType::GuildFortressLayout, 0, nullptr);
    if (CanEdit()) {  // whoever has been put there since the servers told of it
        // A fresh copy of the player's team takes the place of the one that came with the answer.
        // It has to be set before Load is given the fortress and before the owner's name is
        // written.
        const auto own = std::make_shared<TeamSchema>(Team());
        Fortress()->team = own;
    }
    GuildFortress::Instance().Load(*Fortress());

    Write(labelSeason, Localizer::LTFormat("code.guildwarfortressview.1", Fortress()->season, Fortress()->day));
    if (Fortress()->team)
        Write(labelOwnerName, Localizer::LTFormat("code.guildwarfortressview.2", EscapeMarkup(Fortress()->team->name.View())));
    Switch(switcherByCanEdit, CanEdit());
    Switch(switcherByRefuseAssign, Param()->_refuseAssign);
    Begin(*this, {.camera = CameraType::GuildFortressLayout, .area = CameraLayoutId::GuildFortressLayout, .liftsAtOnce = true});
    // The room comes before the tabs and Refresh: OnUnitCategoryChanged does nothing without a
    // room, and Refresh draws the ground only when there is one. Zero seconds puts the camera
    // there at once.
    ChangeArea(StageGridManager::FindByAreaId(1), 0);
    if (tabUnitCategory) tabUnitCategory->Init(int32_t(Category::Hero));
    Refresh();
    // The label is written only when the whole second changes: 5999 and 5000 both give 5, and 4999
    // gives 4 and a new text. The starting -1 lets the first value through.
    LeaveWithTheWar(*this, "code.guildwarfortressview.4", [this, shown = int64_t(-1)](int64_t left) mutable {
        if (std::exchange(shown, left / 1000) == left / 1000) return;
        Write(labelRemainedTime, Localizer::LTFormat("code.guildwarfortressview.3", TimeFormatter::GetRemainTimeString(left)));
    });
}
void GuildWarFortressView::OnCleanup() {
    End(*this);
    if (auto* times = Object().Get<TimeEventSystem>()) times->Clear();
}

/// Whoever is in hand and can't stand there is dropped first: else his whole room would count as too full.
void GuildWarFortressView::Leave(Func<void(bool)> callback) {
    // Answering true lets the player go. With nothing to save that happens at once; otherwise it
    // waits for the server or for the player's own decision.
    if (!Fortress() || !_curGrid || !CanEdit()) return callback(true);
    EndEdit();
    const Plan plan = MakePlan();
    // A plan with too few heroes isn't sent at all. The player is asked instead, and the last
    // accepted layout remains in the record.
    if (int32_t(plan.heroes.size()) < GuildWarRows().reqHeroCountForDefense) return AskToLeave("code.guildwarfortressview.5", callback);
    // The view may be gone by the time a refusal arrives. Then nobody is left to ask, and the
    // callback gets false so that it is answered in any case.
    Save(plan, [callback] { callback(true); }, [self = Ref(this), callback] {
        self ? self->LeaveRefused("ui.fort.notkept", callback) : callback(false);
        return false;
    });
}
void GuildWarFortressView::OnUpdate() {
    ViewBaseEx<GuildWarFortressViewParam>::OnUpdate();
    // IsToBeKept stands first so that it receives the time of every frame, whatever the other
    // conditions say.
    if (!IsToBeKept(GetWorld().Clock().delta) || !Fortress() || !CanEdit()) return;
    const Plan plan = MakePlan();
    // While the player is still rearranging there may be too few heroes for a while. Nothing is
    // sent then and no message appears; Leave deals with it.
    if (int32_t(plan.heroes.size()) < GuildWarRows().reqHeroCountForDefense) return;
    const GameClient::Glance glance;  // he may go on meanwhile
    Save(plan, [] {}, Silently());    // whoever leaves is told
}

// Reads the layout from where the units stand now. Units in a wrong place are left out, and those
// that aren't heroes must also still belong to the fortress. Only they carry an angle; a hero is
// stored with his position alone. The caller must have made sure that there is a fortress.
GuildWarFortressView::Plan GuildWarFortressView::MakePlan() const {
    Plan plan;
    plan.bp = CalcBattlePower();
    ForEachUnit([&](const GuildFortressUnit& unit) {
        const Vec3 at = unit.Position();
        if (unit.IsInWrongPlace()) return;
        if (unit.Context().category == Category::Hero)
            plan.heroes.push_back(
                std::make_shared<GuildWarFortressHeroLocationSchema>(GuildWarFortressHeroLocationSchema{unit.Id(), at.x, at.z}));
        else if (Fortress()->FindUnit(unit.Id()))
            plan.units.push_back(std::make_shared<GuildWarFortressUnitLocationSchema>(
                GuildWarFortressUnitLocationSchema{unit.Id(), at.x, at.z, unit.BaseAngle()}));
    });
    return plan;
}
void GuildWarFortressView::Save(const Plan& plan, Func<void()> kept, Func<bool()> refused) {
    IsBeingKept();
    // The callback holds the fortress and a copy of the plan rather than the view, so the record
    // is brought up to date even if the view has closed meanwhile. Until the server agrees the
    // record keeps the old layout.
    AskServer<GameRequest::SaveGuildWarFortressLayout>(plan, [fortress = Fortress(), plan, kept = std::move(kept)] {
        fortress->bp = plan.bp;
        fortress->unitLocations = plan.units;
        fortress->heroLocations = plan.heroes;
        kept();
    }, std::move(refused));
}

void GuildWarFortressView::ToggleRefuseAssign() {
    const bool refuse = !Param()->_refuseAssign;
    // The switch moves only after the server has answered. The value sent is captured, so what is
    // shown matches what was asked for.
    AskServer<GameRequest::SetRefuseAssignGuildFortressEntry>({refuse}, [self = Ref<GuildWarFortressView>(this), refuse](const auto&) {
        if (!self) return;
        self->Param()->_refuseAssign = refuse;
        Switch(self->switcherByRefuseAssign, refuse);
    });
}

// ---- rooms ----

void GuildWarFortressView::ChangeArea(StageGrid* grid, float seconds) {
    // Callers may pass the result of a search unchecked: a room that doesn't exist, or the one
    // already shown, changes nothing.
    if (!grid || grid == _curGrid.Get()) return;
    if (_curGrid) {
        // The old room's squares must go before _curGrid is replaced, as nothing here refers to
        // that room afterwards.
        _curGrid->Hide(StageGridCell::Base);
        _curGrid->Hide(StageGridCell::Required);
    }
    _curGrid = grid;
    std::vector<GuildFortressAreaCameraPoint*> points;
    std::vector<GuildFortressAreaEntryPoint*> entries;
    if (const StageLayout* layout = Stage::Instance()->Layout()) {
        layout->Object().GetAllInChildren(points, true);
        layout->Object().GetAllInChildren(entries, true);
    }
    // Only the entries of this room remain. The marker then follows the middle one: of 3 entries
    // the one at index 1, of 4 the one at index 2. Without entries it is hidden.
    std::erase_if(entries, [grid](const auto* entry) { return entry->areaId != grid->areaId; });
    if (foesComeFrom) {
        foesComeFrom->Object().SetActive(!entries.empty());
        foesComeFrom->target = entries.empty() ? nullptr : &entries[entries.size() / 2]->Object();
    }
    // The room's centre serves only when no camera point bears its number. If several do, the last
    // one counts.
    Vec3 look = grid->Center();
    for (const GuildFortressAreaCameraPoint* point : points)
        if (point->areaId == grid->areaId) look = point->Object().Position();
    if (Camera()) Camera()->LookAt(look, seconds);
    if (areaInfo) areaInfo->SetSource(grid->areaId);
    // Neighbours are found by number alone, so rooms must be numbered without gaps; MoveBy would
    // stop at one.
    Switch(switcherByHasPrevGrid, StageGridManager::FindByAreaId(grid->areaId - 1) != nullptr);
    Switch(switcherByHasNextGrid, StageGridManager::FindByAreaId(grid->areaId + 1) != nullptr);
    ShowSquares();
}
void GuildWarFortressView::MoveBy(int32_t areas) {
    if (!_curGrid) return;
    // Whoever is in hand is settled while his own room is still the current one.
    EndEdit();
    ChangeArea(StageGridManager::FindByAreaId(_curGrid->areaId + areas), areaMoveTime);
}

/// Free squares show as long as one more of the chosen kind may stand in the room.
void GuildWarFortressView::ShowGround() {
    // Needs a current room, which Refresh checks before calling.
    constexpr Color Free{1, 0.92f, 0.62f, 0.36f}, Full{0.45f, 0.8f, 0.45f, 0.3f};
    const auto kind = Category(tabUnitCategory ? tabUnitCategory->Source() : 0);
    // A full room keeps its free squares visible and only changes their colour. Occupied squares
    // are hidden, and so are all of them for someone who can't edit.
    const Color color = GuildFortress::Instance().IsMaxPupulation(kind, _curGrid->Center()) ? Full : Free;
    for (StageGridCell& cell : _curGrid->AllCells())
        CanEdit() && cell.OccupiedId().empty() ? cell.Show(StageGridCell::Base, color) : cell.Hide(StageGridCell::Base);
}

// ---- who there is ----

GuildFortressUnit* GuildWarFortressView::FindUnit(const String& id) {
    // Stays null when nobody with this id stands in the fortress, which callers take to mean that
    // the unit isn't placed.
    GuildFortressUnit* found = nullptr;
    ForEachUnit([&](GuildFortressUnit& unit) {
        if (unit.Id() == id) found = &unit;
    });
    return found;
}

void GuildWarFortressView::OnUnitCategoryChanged(int32_t) {
    if (!_curGrid) return;
    EndEdit();
    RenewUnitList();
}

/// Whoever has a place, room by room, and then the strongest.
void GuildWarFortressView::RenewUnitList() {
    if (!unitList || !CanEdit()) return;
    const auto kind = Category(tabUnitCategory ? tabUnitCategory->Source() : 0);
    // Rooms are noted once for all units, so that building the list needs no search per row. A
    // unit outside every room gets no entry and ends up with -1, that is, unplaced.
    Dict<String, int32_t> areas;
    ForEachUnit([&](const GuildFortressUnit& unit) {
        if (const StageGrid* grid = StageGridManager::Get(unit.Position())) areas[unit.Id()] = grid->areaId;
    });
    List<Ptr<UnitSource>> units = Empty;
    const auto add = [&](const Ptr<GuildFortressUnitContext>& context) {
        if (!context || context->category != kind) return;
        units.push_back(std::make_shared<UnitSource>(context));
        units.back()->AreaId = areas.ValueOf(context->id, -1);
    };
    // Heroes come from the player's whole team, placed or not; the other kinds from the units the
    // fortress owns.
    if (kind == Category::Hero)
        for (const auto& hero : Team().actors) add(GuildFortressUnitContext::Create(hero));
    else
        for (const auto& unit : Fortress()->units) add(GuildFortressUnitContext::Create(unit->type, unit->id));
    // Power decides only among the unplaced. With A in room 2, B in room 1, and C and D unplaced
    // at 500 and 800, the order is B, A, D, C.
    Sort(units, [](const auto& a, const auto& b) {
        if (a->IsPlaced() != b->IsPlaced()) return a->IsPlaced();
        return a->IsPlaced() ? a->AreaId < b->AreaId : a->BattlePower > b->BattlePower;
    });
    // Added after sorting so that it stays last. It has no context, and that is how
    // OnSelectedUnitListElem recognises it.
    if (kind != Category::Hero) units.push_back(std::make_shared<UnitSource>());  // where more of them come from
    unitList->SetSourceList(units).Renew();
}
void GuildWarFortressView::RefreshUnitList() {
    // Brings the room numbers of the existing rows up to date without sorting them again, so rows
    // don't jump while units are being moved. Only rows whose room has changed are redrawn.
    for (UIGuildFortressUnitListElem* elem : unitList ? unitList->ContElems() : List<UIGuildFortressUnitListElem*>()) {
        if (!elem || !elem->Source()->Context) continue;
        const GuildFortressUnit* unit = FindUnit(elem->Source()->Id());
        const StageGrid* grid = unit ? StageGridManager::Get(unit->Position()) : nullptr;
        const int32_t area = grid ? grid->areaId : -1;
        if (std::exchange(elem->Source()->AreaId, area) != area) elem->Refresh();
    }
}

/// Hired hands who were let go leave their place, too.
void GuildWarFortressView::DismissedLeave() {
    // Collected first and removed afterwards, because destroying a unit inside ForEachUnit would
    // change the list being walked.
    std::vector<GuildFortressUnit*> gone;
    ForEachUnit([&](GuildFortressUnit& unit) {
        if (unit.Context().category != Category::Hero && !Fortress()->FindUnit(unit.Id())) gone.push_back(&unit);
    });
    for (GuildFortressUnit* unit : gone) {
        unit->LeavePlace();
        unit->DestroyActor(0);
    }
    const ByItself happens;  // who is new stands last, beside the card that brought him
    RenewUnitList();
    Refresh();
}

/// With what they wear against other companies. Only heroes hold a fort.
int32_t GuildWarFortressView::CalcBattlePower() const {
    // Somebody else's fortress shows the power saved with it. One's own is added up from the
    // heroes standing there, so it changes with each move.
    if (!CanEdit()) return Fortress()->bp;
    int32_t power = 0;
    ForEachUnit([&](const GuildFortressUnit& unit) {
        if (unit.Context().category == Category::Hero && !unit.IsInWrongPlace()) power += UnitSource::PowerOf(*unit.Context().actorSchema);
    });
    return power;
}

void GuildWarFortressView::Refresh() {
    RefreshUnitList();
    // The room's populations depend on who stands there, so they are redrawn even though the
    // source is still the same room.
    if (areaInfo) areaInfo->Refresh();
    if (_curGrid) ShowGround();
    Write(labelBattlePower, Format("{0:N0}", CalcBattlePower()));
    bool isEmpty = true;
    ForEachUnit([&isEmpty](const GuildFortressUnit&) { isEmpty = false; });
    Switch(switcherByIsEmpty, isEmpty && CanEdit());
}

// ---- whoever is in hand ----

bool GuildWarFortressView::CanHold(PlacedActor& one) {
    // Only a unit with a row in the list can be taken, which leaves out the kinds of the other
    // tabs. The lambda reads unit unchecked and relies on the null test coming first in the
    // return.
    const auto* unit = dynamic_cast<GuildFortressUnit*>(&one);
    const auto isHis = [unit](UIGuildFortressUnitListElem* elem) { return elem && elem->Source()->Id() == unit->Id(); };
    return unit && CanEdit() && unitList && std::ranges::any_of(unitList->ContElems(), isHis);
}

bool GuildWarFortressView::TakeCard(const GameObject& touched) {
    const auto* card = touched.GetInParent<UIGuildFortressUnitListElem>();
    if (!card || !CanEdit()) return false;
    // The previous edit ends before _chosen changes. The card that leads to more units has no
    // context, so it leaves _chosen null and can't be dragged.
    EndEdit();
    _chosen = card->Source()->Context;
    return _chosen != nullptr;
}
/// Somebody who stands in another room stays there.
PlacedActor* GuildWarFortressView::BringOut(Vec3 at) {
    // Relies on TakeCard having returned true, since _chosen is read unchecked. An unplaced unit
    // is created at the given point, and one already in this room is handed back instead of being
    // made twice.
    GuildFortressUnit* unit = FindUnit(_chosen->id);
    if (!unit) return GuildFortress::CreateUnit(_chosen, at, 0, false);
    const StageGrid* room = StageGridManager::Get(unit->Position());
    if (room == _curGrid.Get()) return unit;
    if (room) UIAlert::Refuse("ui.fort.elsewhere", ActorDescTool::GetActorName(_chosen->actorSchema->race), room->areaId);
    return nullptr;
}

void GuildWarFortressView::OnSelectedUnitListElem(UIGuildFortressUnitListElem& elem) {
    const Ptr<GuildFortressUnitContext> context = elem.Source()->Context;
    // This card leads to the popup for more towers or mercenaries, depending on the tab. It is
    // unselected first, as it stands for no unit. The popup's callback may outlive the view and
    // therefore checks its Ref.
    if (!context) {
        unitList->UnselectAll();
        const auto renew = [self = Ref<GuildWarFortressView>(this)] {
            if (self) self->DismissedLeave();
        };
        if (tabUnitCategory->Source() == int32_t(Category::Tower)) UIGuildWarTowerBuyPopup::Show(Fortress(), renew);
        else UIGuildWarMercenaryPopup::Show(Fortress(), renew);
        return;
    }
    GuildFortressUnit* unit = FindUnit(context->id);
    if (unit == Held() && unit) return;
    if (unit) {
        // The room changes before the unit is held, because ShowHand takes the unit's room from
        // _curGrid.
        ChangeArea(StageGridManager::Get(unit->Position()), areaMoveTime);
        return Hold(*unit);
    }
    // Not placed yet: the menu only describes the unit, and its source has no room, so neither
    // remove nor rotate is offered.
    ShowMenu(elem.Source());
}

void GuildWarFortressView::ShowHand() {
    // The cast is unchecked because CanHold admits nothing but fortress units.
    const auto* unit = static_cast<const GuildFortressUnit*>(Held());
    if (unitList && !unit) unitList->UnselectAll();
    if (unitList && unit) unitList->Select([unit](UIGuildFortressUnitListElem& elem) { return elem.Source()->Id() == unit->Id(); });
    // The menu stays away while the unit is being moved and returns when ShowHand is called with
    // it at rest.
    if (!unit || IsMoving()) return ShowMenu(nullptr);
    const auto source = std::make_shared<UnitSource>(std::make_shared<GuildFortressUnitContext>(unit->Context()));
    source->AreaId = _curGrid->areaId;
    ShowMenu(source);
}
void GuildWarFortressView::ShowMenu(const Ptr<UnitSource>& unit) {
    if (!unitEditMenu) return;
    // The source is set before the menu appears, so it never opens with the previous unit. When
    // hidden, it simply keeps its last source.
    if (unit) unitEditMenu->SetSource(unit);
    unitEditMenu->Object().SetActive(unit != nullptr);
}

}  // namespace game
