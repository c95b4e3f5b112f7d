/*
 * Lets the player arrange the towers of one manor at one degree, on the manor's own ground.
 * OnStartup builds the stage and clones the stored layout; the editor's hooks (TakeCard, BringOut,
 * Keep, PutBack) then change that clone, and Refresh and ShowHand bring the display into line.
 * Saving sends a further copy and writes it into the account's data once the server has accepted
 * it. This happens from time to time in OnUpdate and again in Leave. If the manor or degree is
 * unknown, the layout stays null, so whatever can run without one has to test it first.
 */
#include "screens/manor/ManorTowerLayoutView.h"

#include <algorithm>
#include <cmath>

#include "account/modes/ManorDeals.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/manor/ManorBuilder.h"
#include "battle/rules/stage/MinionSpawnPoint.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/LayoutCameraStrategy.h"
#include "data/BalanceManager.h"
#include "data/ManorDataUtil.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/input/InputEvent.h"
#include "engine/object/World.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "screens/menu/UIQuickMenu.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/ManorRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIFollowTarget.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ManorTowerLayoutView, labelName, labelDegree, labelCost, costPlaces, costMarks, towerList, towerInfo, towerEditMenu, howTo,
        foesComeFrom, ourDoor, switcherIsClose, switcherHasTowers)
METHODS(ManorTowerLayoutView, OnSelectedTowerListElem, RotateTower, DeleteTower, ResetLayout, ToggleCameraDistance, ShowQuickMenu, Done)

namespace {

// Names the scene to load. Without a parameter, or for a manor with no row, the list is empty.
List<String> Level(const ScreenState& state) {
    const auto* param = state.Param<ManorTowerLayoutViewParam>();
    const ManorData* manor = param ? ManorDefenseRows().FindManor(param->type) : nullptr;
    return manor ? List<String>{manor->levelName} : List<String>(Empty);
}
const Screen<ManorTowerLayoutView> screen({.title = "code.uitopbar.46",
                                           .music = SoundCategory::ManorDefenseView,
                                           .scene = Level,
                                           .loadsSceneAnew = true,
                                           .cover = Cover::BattleWithoutTip,
                                           .hasPurses = false,
                                           .ground = ScreenGround::World,
                                           .glows = false});

}  // namespace

// ---- coming and going ----

void ManorTowerLayoutView::ResetPrivateVariables() {
    // A null layout is what Leave, OnUpdate and ResetLayout take as a sign that nothing can be
    // edited.
    _manor = nullptr;
    _layout = nullptr;
    _chosenType = 0;
}

void ManorTowerLayoutView::OnStartup() {
    ViewBackgroundManager::Leave();
    UIQuickMenu::Preload();
    const auto menu = Param()->GetMetaData<UIQuickMenu::QuickMenuType>("openQuickMenuType");
    if (menu != UIQuickMenu::QuickMenuType::None) UIQuickMenu::Show(menu, true);
    const ManorData* manor = ManorDefenseRows().FindManor(Param()->type);
    Stage* stage = Stage::Instance();
    // Hidden ahead of the early return below, so that neither part hangs about when there is
    // nothing to edit.
    Show(towerEditMenu, false);
    if (towerInfo) towerInfo->Object().SetActive(false);
    if (!manor || !stage || !manor->GetDegreeData(Param()->degree)) return;  // one can only go back
    // The stage comes first: the towers are loaded onto it, and ShowWays reads the spawn points
    // from its layout.
    stage->Init(GameModeType::ManorDefenseTowerLayout, ManorDataUtil::GetLayoutId(*manor, Param()->degree), nullptr);
    _manor = Team().GetManorDefense()->GetManor(manor->type);
    // A clone, so that moving towers leaves the account's layout alone until a save has gone
    // through.
    _layout = Clone(*_manor->GetLayout(Param()->degree));
    Write(labelName, ManorDefenseDescTool::BuildManorName(manor->type));
    Write(labelDegree, Localizer::LTFormat("code.manortowerlayoutview.5", Param()->degree + 1));
    ManorBuilder::Load(*manor, *_layout, false);

    Switch(switcherIsClose, false);
    Begin(*this, {.camera = CameraType::ManorTowerLayout, .area = CameraLayoutId::ManorTowerLayoutView, .pansGround = true});
    // The handler holds a bare this. OnCleanup has to remove it, or a wheel event would reach a
    // view that is gone.
    Application::Instance()->SystemEvent.Add(this, [this](const InputEvent& event) { TurnWheel(event); });
    ShowWays();
    Refresh();
}
void ManorTowerLayoutView::OnCleanup() {
    Application::Instance()->SystemEvent.RemoveAllOf(this);
    UIQuickMenu::Hide(true);
    End(*this);
}

// Needs both the manor and the layout, so callers test _layout before they come here.
bool ManorTowerLayoutView::CanSave() const { return ManorDeals::FindFault(Manor(), *_layout) == ManorDeals::LayoutFault::None; }

// Without a layout one may go at once. A tower held in a wrong place is not let go yet, because
// EndEdit would lose it; the player is asked first. Otherwise the edit is ended before the check,
// so that the tower in hand counts too. A faulty layout also leads to the question, and a sound
// one is saved before the callback hears true.
void ManorTowerLayoutView::Leave(Func<void(bool)> callback) {
    if (!_layout) return callback(true);
    const bool isInTheWay = Held() && Held()->IsInWrongPlace();  // without a word it would be gone
    if (!isInTheWay) EndEdit();
    if (isInTheWay || !CanSave()) return AskToLeave("code.manortowerlayoutview.1", callback);
    Save([callback] { callback(true); }, [self = Ref(this), callback] {
        // The answer may come after the view has gone. Then nobody can be asked, and the callback
        // hears false.
        self ? self->LeaveRefused("ui.manor.notkept", callback) : callback(false);
        return false;
    });
}
void ManorTowerLayoutView::Save(Func<void()> kept, Func<bool()> refused) {
    IsBeingKept();
    const Ptr<ManorLayoutSchema> layout = Clone(_layout);  // towers may be moved until the answer comes
    // Captures the manor's record and the copy, not the view, so the answer can be applied after
    // the player has left. If a tower is sent at x = 3 and moved to 5 before the answer, the
    // account gets 3 while _layout keeps 5.
    AskServer<GameRequest::SaveManorLayout>({_manor->type, layout}, [manor = _manor, layout, kept = std::move(kept)] {
        ManorDeals::SaveLayout(*manor, *layout);
        kept();
    }, std::move(refused));
}
void ManorTowerLayoutView::ShowQuickMenu() { UIQuickMenu::Show(UIQuickMenu::QuickMenuType::Normal, false); }
// Nothing is saved here; that is left to CheckWhenBack, which calls Leave.
void ManorTowerLayoutView::Done() { ViewLoader::Instance().BackToPrev(); }

// ---- what is seen ----

/// Where foes come from, and whose door they walk to.
void ManorTowerLayoutView::ShowWays() {
    const auto points = Stage::Instance()->Layout()->All<MinionSpawnPoint>();
    // Markers and spawn points are paired by index. With three markers and two points the third
    // marker is hidden; points beyond the last marker get none.
    for (size_t i = 0; i < foesComeFrom.size(); ++i) {
        MinionSpawnPoint* point = i < points.size() ? points[i].Get() : nullptr;
        foesComeFrom[i]->Object().SetActive(point && point->ShowsWay());
        if (point) foesComeFrom[i]->target = &point->Object();
    }
    const MinionTargetPoint* door = GetWorld().Find<MinionTargetPoint>();
    if (ourDoor) ourDoor->Object().SetActive(door != nullptr);
    if (!door) return;
    if (ourDoor) ourDoor->target = &door->Object();
    constexpr float TowardsIt = 0.36f;
    constexpr Vec3 TheHouseBehind{0, 0, -1.6f};  // below what stands at the window's upper edge
    const Vec3 middle = Ground()->Center();
    // Moves the view 36% of the way from the middle to the door, along x alone, then shifts it by
    // the fixed z. With the middle at (0, 0, 0) and the door at (10, 0, 4) it looks at (3.6, 0,
    // -1.6).
    Camera()->LookAt(middle + (door->Object().Position() - middle) * Vec3{TowardsIt, 0, 0} + TheHouseBehind, 0);
}

// Shows what the layout holds now, so it has to be called after each change to it. With 3 spent of
// 5 the label reads 3/5, five places are lit and three of them marked.
void ManorTowerLayoutView::Refresh() {
    const int32_t spent = _layout->GetCurrentCost(), most = ManorDataUtil::GetMaxCost(Manor(), _layout->degree);
    Write(labelCost, Format("{0}/{1}", spent, most));
    for (size_t i = 0; i < costPlaces.size(); ++i) costPlaces[i]->SetActive(int32_t(i) < most);
    for (size_t i = 0; i < costMarks.size(); ++i) costMarks[i]->SetActive(int32_t(i) < spent);
    // A new tower in hand is not in the layout yet, but it is enough to put the hint away.
    const bool isEmpty = _layout->towers.empty() && !Held();
    Show(howTo, isEmpty);
    Switch(switcherHasTowers, !isEmpty);
    if (!towerList) return;
    // The cards are built once and afterwards just redrawn. Their sources were given the _layout
    // pointer itself, so the layout must be changed in place: a new object put into _layout would
    // leave the cards showing the old one.
    if (!towerList->Sources().empty()) return towerList->RefreshAllElems();
    List<Ptr<UITowerInfoSource>> kinds = Empty;
    // In these rows x is the tower's type and y its upgrade count. A type without a data row gets
    // no card.
    for (const auto& kind : Manor().GetDegreeData(_layout->degree)->towers)
        if (const TowerData* data = ManorDefenseRows().FindTower(kind->x))
            kinds.push_back(std::make_shared<UITowerInfoSource>(data, kind->y, &Manor(), _layout));
    towerList->SetSourceList(kinds).Renew();
}

Tower* ManorTowerLayoutView::FindTower(int32_t type) const {
    // The actor's kind is tested before the cast to Tower. A tower is known by its type alone,
    // here as in the layout, so one type stands for one tower.
    return static_cast<Tower*>(ActorManager::Instance().FindActorByFilter(
        [type](const IActor& actor) { return actor.ActorType == ActorType::Tower && static_cast<const Tower&>(actor).Type() == type; }));
}
void ManorTowerLayoutView::ToggleCameraDistance() {
    CameraController* camera = CameraController::Instance();
    if (!camera) return;
    using enum CameraDistanceModeType;
    // Read before the mode changes, as both the new mode and the switcher are derived from it.
    const bool isClose = camera->Context().DistanceType() == Close;
    camera->SetCameraDistanceMode(isClose ? Default : Close);
    Switch(switcherIsClose, !isClose);
}
/// As in battles, but for what lies over the ground: lists move by the wheel, too.
void ManorTowerLayoutView::TurnWheel(const InputEvent& event) {
    CameraController* camera = CameraController::Instance();
    // Over a part of the interface the wheel is left to that part.
    if (event.kind != InputEvent::Kind::Wheel || !camera || GetWorld().Service<UISystem>().Pick(event.position)) return;
    if (std::abs(event.delta.y) <= std::abs(event.delta.x)) return;  // two fingers on a laptop also stroke sideways
    const bool isClose = camera->Context().DistanceType() == CameraDistanceModeType::Close;
    // Up asks for the close view and down for the far one, and it toggles only if that is not what
    // is shown. A long stroke sends many events: the first one upward goes close, the rest change
    // nothing.
    if ((event.delta.y > 0) != isClose) ToggleCameraDistance();
}

/// While a tower is in hand: where else it could stand.
void ManorTowerLayoutView::ShowGround() {
    StageGrid& ground = *Ground();
    // Hiding goes over all the cells as well, so no mark stays behind once the hand is empty.
    for (StageGridCell& cell : ground.AllCells())
        Held() ? cell.Show(StageGridCell::Base, ground.baseColor) : cell.Hide(StageGridCell::Base);
}
void ManorTowerLayoutView::ShowHand() {
    const auto* tower = static_cast<const Tower*>(Held());
    Show(howTo, _layout->towers.empty() && !tower);
    if (towerList && !tower) towerList->UnselectAll();
    // Compares addresses, not types: the card and the tower have to point at the same data row.
    if (towerList && tower) towerList->Select([tower](UITowerListElem& elem) { return elem.Source()->data == &tower->Data(); });
    if (towerInfo && tower)
        towerInfo->SetSource(std::make_shared<UITowerInfoSource>(&tower->Data(), tower->UpgradeCount(), &Manor(), _layout));
    // Menu and info appear for a tower that is held but at rest; while it is being moved they
    // would cover the ground.
    Show(towerEditMenu, tower && !IsMoving());
    if (towerInfo) towerInfo->Object().SetActive(tower && !IsMoving());
}

/// The menu keeps beside its tower, and clear of the signs above and below.
void ManorTowerLayoutView::OnUpdate() {
    ViewBaseEx<ManorTowerLayoutViewParam>::OnUpdate();
    // The order matters: _layout guards CanSave, and the layout is searched for faults only when a
    // save is due. A faulty one is not sent.
    if (_layout && IsToBeKept(GetWorld().Clock().delta) && CanSave()) {
        // Has to live until the end of this block, so that it spans the sending.
        const GameClient::Glance glance;  // he may go on meanwhile
        Save([] {}, Silently());          // whoever leaves is told
    }
    const CameraController* camera = CameraController::Instance();
    if (!towerEditMenu || !Held() || !camera || !towerEditMenu->IsActive()) return;
    constexpr Vec2 Beside{-190, 30};
    constexpr float Highest = 190, Lowest = -160;
    // Turns the tower's share of the screen, counted from the top left, into a position around the
    // middle of a 1280 by 720 layout. A tower in the centre (0.5, 0.5) puts the menu at (-190,
    // 30). At a share of 0.1 from the top the height would be 288 + 30 = 318 and is held at 190.
    const Vec2 share = camera->Eye().FromWorld(Held()->CenterPos());
    const float height = std::clamp((0.5f - share.y) * 720 + Beside.y, Lowest, Highest);
    towerEditMenu->SetLocalPosition({(share.x - 0.5f) * 1280 + Beside.x, height, 0});
}

// ---- towers ----

bool ManorTowerLayoutView::TakeCard(const GameObject& touched) {
    const auto* card = touched.GetInParent<UITowerListElem>();
    if (!card) return false;
    // The former edit is ended before the new type is noted. This happens even for a card that
    // cannot be placed now; the result just says whether a tower may be brought out for it.
    EndEdit();
    _chosenType = card->Source()->data->type;
    return card->Source()->IsPlaceable();
}
// Makes a tower of the type that TakeCard noted, so that must have run before. If none can be made
// the player is told, and the caller gets null.
PlacedActor* ManorTowerLayoutView::BringOut(Vec3 at) {
    const int32_t upgrades = ManorDataUtil::GetTowerUpgradeCount(Manor(), _layout->degree, _chosenType);
    Tower* tower = ManorBuilder::CreateTower(_chosenType, upgrades, at, 0, false);
    if (!tower) UIAlert::Refuse("code.manortowerlayoutview.2");
    return tower;
}
void ManorTowerLayoutView::OnSelectedTowerListElem(UITowerListElem& elem) {
    // If a tower of this type already stands, choosing its card takes it in hand. One already held
    // is left alone, as ShowHand in turn selects the card of the held tower.
    if (Tower* tower = FindTower(elem.Source()->data->type); tower && tower != Held()) Hold(*tower);
    if (!towerInfo) return;
    towerInfo->SetSource(elem.Source());
    towerInfo->Object().SetActive(true);
}

/// How much of the ways to the door it would see from there, in metres.
static float SeenOfWays(const PlacedActor& tower, float angle) {
    float seen = 0;
    // Angles are in degrees from the z axis: 0 looks along +z, 90 along +x.
    const Vec3 forward{std::sin(angle * Pi / 180), 0, std::cos(angle * Pi / 180)};
    for (const auto& point : Stage::Instance()->Layout()->All<MinionSpawnPoint>()) {
        const std::vector<Vec3> way = AIWaypointPathUtil::BuildWaypoints(*point);
        for (size_t i = 1; i < way.size(); ++i) {
            const float length = Length(way[i] - way[i - 1]);
            // Tests one point per metre, in the middle of that metre, and adds 1 for each one
            // seen. A stretch of 3.2 m is tested at 0.5, 1.5 and 2.5 and gives 3 at most; one of
            // half a metre or less gives nothing. Stretches shared by several spawn points count
            // once for each.
            for (float at = 0.5f; at < length; ++at)
                seen += tower.GetSight().Sees(tower.Position(), {angle}, forward, Lerp(way[i - 1], way[i], at / length), 0);
        }
    }
    return seen;
}

/// A new tower looks to the road, on whichever side of it he puts it, and so does one that would see nothing of it where he moves it.
/// Whoever turns one himself knows why.
void ManorTowerLayoutView::LookToRoad(Tower& tower) const {
    // The layout must still hold the old place at this point, for that is how a new, a moved and a
    // turned tower are told apart.
    const Ptr<TowerLayoutSchema> before = _layout->FindTower(tower.Type());
    const Vec3 at = tower.Position();
    // Leaves a known tower alone if it was turned, or if it stands where it stood.
    if (before && (before->angle != tower.BaseAngle() || (before->x == at.x && before->z == at.z))) return;
    const float behind = MathHelper::WrapAngle(tower.BaseAngle() + 180), seen = SeenOfWays(tower, tower.BaseAngle());
    // Only the present direction and its opposite are compared, and a tie keeps the present one.
    // With 4 ahead and 6 behind a new tower is turned, while a moved one stays, since it still
    // sees something.
    if ((!before || seen == 0) && SeenOfWays(tower, behind) > seen) tower.SetBaseAngle(behind);
}

void ManorTowerLayoutView::Keep(PlacedActor& placed) {
    // Comes before the place is written down: it compares with the old entry, and the angle it may
    // set has to be the one that is stored.
    LookToRoad(static_cast<Tower&>(placed));
    const auto place = std::make_shared<TowerLayoutSchema>();
    const Vec3 at = placed.Position();
    *place = {static_cast<Tower&>(placed).Type(), at.x, at.z, placed.BaseAngle()};
    _layout->AddTower(place);
    Refresh();
}
bool ManorTowerLayoutView::PutBack(PlacedActor& placed) {
    const Ptr<TowerLayoutSchema> before = _layout->FindTower(static_cast<Tower&>(placed).Type());
    // A tower that was never kept has no place to go back to; false tells the caller so.
    if (!before) return false;
    placed.SetBaseAngle(before->angle);
    placed.SetPosition({before->x, 0, before->z});
    // Takes its place only after angle and position are restored, so that it does so at the old
    // spot.
    placed.TakePlace();
    return true;
}
void ManorTowerLayoutView::DeleteTower() {
    if (!Held()) return;
    // The type is read while the tower is still held; after TakeHeldAway there would be nothing to
    // ask.
    _layout->DeleteTower(static_cast<Tower*>(Held())->Type());
    TakeHeldAway();
    Refresh();
}

void ManorTowerLayoutView::ResetLayout() {
    if (!_layout) return;
    if (_layout->towers.empty() && !Held()) return UIAlert::Refuse("code.manortowerlayoutview.8");
    AskPlayer(*this, Localizer::LT("code.manortowerlayoutview.6"), [this] {
        // The tower in hand goes first, as it may not be in the layout at all. The list is then
        // cleared in place, which keeps the pointer the cards hold, and loading the emptied layout
        // brings the ground into line. DeleteTower returns early when nothing is held, hence the
        // Refresh of its own below.
        DeleteTower();
        _layout->towers.clear();
        WasChanged();
        ManorBuilder::Load(Manor(), *_layout, false);
        Refresh();
        UIAlert::Tell("code.manortowerlayoutview.7");
    });
}

}  // namespace game
