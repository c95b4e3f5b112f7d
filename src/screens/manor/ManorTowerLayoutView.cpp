#include "screens/manor/ManorTowerLayoutView.h"

#include <algorithm>

#include "account/modes/ManorDeals.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/manor/ManorBuilder.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/LayoutCameraStrategy.h"
#include "battle/show/camera/PickingHelper.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "data/BalanceManager.h"
#include "data/ManorDataUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/ColorTable.h"
#include "data/tables/SoundTables.h"
#include "engine/object/World.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "server/requests/ManorRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ManorTowerLayoutView, labelName, labelDegree, labelCost, costPlaces, costMarks, towerList, towerInfo, towerEditMenu,
        switcherIsClose)
METHODS(ManorTowerLayoutView, OnSelectedTowerListElem, RotateTower, DeleteTower, ResetLayout, ToggleCameraDistance, Done)

namespace {

constexpr auto Required = StageGridCell::Required;

List<String> Level(const ScreenState& state) {
    const auto* param = state.Param<ManorTowerLayoutViewParam>();
    const ManorData* manor = param ? BalanceManager::GetManorDefenseBalanceData()->FindManor(param->type) : nullptr;
    return manor ? List<String>{manor->levelName} : List<String>(Empty);
}
const Screen<ManorTowerLayoutView> screen({.title = "code.uitopbar.46",
                                           .music = SoundCategory::ManorDefenseView,
                                           .scene = Level,
                                           .loadsSceneAnew = true,
                                           .cover = Cover::BattleWithoutTip,
                                           .hasPurses = false,
                                           .ground = Ground::World,
                                           .glows = false});

void PlayEffect(const Tower& tower, const char* path) {
    PoolingEffect* effect = EffectLoader::SpawnPoolingEffectByPath(Format(path, tower.Data().width, tower.Data().height));
    if (effect) effect->Object().SetPosition(tower.Position());
}

}  // namespace

// ---- coming and going ----

void ManorTowerLayoutView::ResetPrivateVariables() {
    _manor = nullptr;
    _layout = nullptr;
    _editTower = nullptr;
    _editTowerType = -1;
    _finger = NoFinger;
    _refusals = 0;
}

void ManorTowerLayoutView::OnStartup() {
    ViewBackgroundManager::Instance().ChangeBackground(Empty);
    const ManorData* manor = BalanceManager::GetManorDefenseBalanceData()->FindManor(Param()->type);
    Stage* stage = Stage::Instance();
    Show(towerEditMenu, false);
    if (towerInfo) towerInfo->Object().SetActive(false);
    if (!manor || !stage || !manor->GetDegreeData(Param()->degree)) return;  // one can only go back
    stage->Init(GameModeType::ManorDefenseTowerLayout, ManorDataUtil::GetLayoutId(*manor, Param()->degree), nullptr);
    _manor = Team().GetManorDefense()->GetManor(manor->type);
    _layout = Clone(*_manor->GetLayout(Param()->degree));
    Write(labelName, ManorDefenseDescTool::BuildManorName(manor->type));
    Write(labelDegree, Localizer::LTFormat("code.manortowerlayoutview.5", Param()->degree + 1));
    ManorBuilder::Load(*manor, *_layout, false);

    if (CameraController* camera = CameraController::Instance()) {
        camera->ChangeType(CameraType::ManorTowerLayout);
        camera->SetCameraDistanceMode(CameraDistanceModeType::Default);
        CameraArea::ActivateCameraAreaLayout(CameraLayoutId::ManorTowerLayoutView, false);
        if (CameraArea* area = CameraArea::FindCameraAreaByLayoutId(CameraLayoutId::ManorTowerLayoutView))
            CameraArea::OnEnteredToCameraArea(*area);
    }
    Switch(switcherIsClose, false);
    UISystem& touches = GetWorld().Service<UISystem>();
    touches.AnyPressed.Add(this, [this](const UITouch& touch) { OnTouched(touch); });
    touches.AnyDragged.Add(this, [this](const UITouch& touch) { OnDragged(touch); });
    touches.AnyReleased.Add(this, [this](const UITouch& touch) { OnReleased(touch); });
    Refresh();
}
void ManorTowerLayoutView::OnCleanup() {
    UISystem& touches = GetWorld().Service<UISystem>();
    for (auto* event : {&touches.AnyPressed, &touches.AnyDragged, &touches.AnyReleased}) event->RemoveAllOf(this);
}

bool ManorTowerLayoutView::CanSave() const { return ManorDeals::FindFault(Manor(), *_layout) == ManorDeals::LayoutFault::None; }

/// What can't be kept may be left behind. So may what the server doesn't take, once it has said so twice: nobody is locked in.
void ManorTowerLayoutView::Leave(Func<void(bool)> callback) {
    const auto ask = [callback](const char* why) {
        UIMessagePopup::Show(Empty, Localizer::LT(why), Localizer::LT("ui.squad.leave"), UIMessagePopup::OwnNo,
                             [callback](UIPopupResult result) { callback(result == UIPopupResult::Yes); });
    };
    if (!_layout) return callback(true);
    EndEdit();
    if (!CanSave()) return ask("code.manortowerlayoutview.1");
    GameRequest::SaveManorLayout::Request({_manor->type, _layout}, [self = Ref<ManorTowerLayoutView>(this), manor = _manor,
                                                                    layout = _layout, callback, ask](GameResponseType type, const auto&) {
        if (type == GameResponseType::OK) {
            ManorDeals::SaveLayout(*manor, *layout);
            callback(true);
            return true;
        }
        if (self && ++self->_refusals >= 2) ask("ui.manor.notkept");
        else callback(false);
        return false;
    });
}
void ManorTowerLayoutView::Done() { ViewLoader::Instance().BackToPrev(); }

// ---- what is seen ----

void ManorTowerLayoutView::Refresh() {
    const int32_t spent = _layout->GetCurrentCost(), most = ManorDataUtil::GetMaxCost(Manor(), _layout->degree);
    Write(labelCost, Format("{0}/{1}", spent, most));
    for (size_t i = 0; i < costPlaces.size(); ++i) costPlaces[i]->SetActive(int32_t(i) < most);
    for (size_t i = 0; i < costMarks.size(); ++i) costMarks[i]->SetActive(int32_t(i) < spent);
    if (!towerList) return;
    if (!towerList->Sources().empty()) return towerList->RefreshAllElems();
    List<Ptr<UITowerInfoSource>> kinds = Empty;
    for (const auto& kind : Manor().GetDegreeData(_layout->degree)->towers)
        if (const TowerData* data = BalanceManager::GetManorDefenseBalanceData()->FindTower(kind->x))
            kinds.push_back(std::make_shared<UITowerInfoSource>(data, kind->y, &Manor(), _layout));
    towerList->SetSourceList(kinds).Renew();
}

Tower* ManorTowerLayoutView::FindTower(int32_t type) const {
    return static_cast<Tower*>(ActorManager::Instance().FindActorByFilter(
        [type](const IActor& actor) { return actor.ActorType == ActorType::Tower && static_cast<const Tower&>(actor).Type() == type; }));
}
LayoutCameraStrategy* ManorTowerLayoutView::Camera() const {
    const CameraController* camera = CameraController::Instance();
    return camera ? camera->GetCameraStrategy<LayoutCameraStrategy>(CameraType::ManorTowerLayout) : nullptr;
}
void ManorTowerLayoutView::ToggleCameraDistance() {
    CameraController* camera = CameraController::Instance();
    if (!camera) return;
    using enum CameraDistanceModeType;
    const bool isClose = camera->Context().DistanceType() == Close;
    camera->SetCameraDistanceMode(isClose ? Default : Close);
    Switch(switcherIsClose, !isClose);
}

/// Squares under the tower in hand say whether it may stand there; all others, where else it could.
void ManorTowerLayoutView::ShowCells() {
    StageGrid& grid = *StageGrid::Instance();
    grid.Hide(Required);
    for (StageGridCell& cell : grid.AllCells())
        _editTower ? cell.Show(StageGridCell::Base, grid.baseColor) : cell.Hide(StageGridCell::Base);
    if (!_editTower) return;
    const bool fits = grid.CanOccupy(_editTower->Print(), _editTower->Id());
    StageGrid::Cells cells;
    grid.CollectCell(_editTower->Print(), cells);
    for (StageGridCell* cell : cells)
        cell->Show(Required,
                   ColorTable::GetColor(fits ? ColorType::ManorDefense_OccupiableCell : ColorType::ManorDefense_NotOccupiableCell));
}
void ManorTowerLayoutView::ShowMenu() {
    Show(towerEditMenu, _editTower != nullptr && _finger == NoFinger);
    if (towerInfo) towerInfo->Object().SetActive(_editTower != nullptr && _finger == NoFinger);
}

/// The menu keeps beside its tower.
void ManorTowerLayoutView::OnUpdate() {
    ViewBaseEx<ManorTowerLayoutViewParam>::OnUpdate();
    const CameraController* camera = CameraController::Instance();
    if (!towerEditMenu || !_editTower || !camera || !towerEditMenu->IsActive()) return;
    constexpr Vec2 Beside{-190, 30};
    const Vec2 share = camera->Eye().FromWorld(_editTower->CenterPos());
    towerEditMenu->SetLocalPosition({(share.x - 0.5f) * 1280 + Beside.x, (0.5f - share.y) * 720 + Beside.y, 0});
}

// ---- fingers ----

UITowerListElem* ManorTowerLayoutView::ElemUnder(const UITouch& touch) const {
    for (const GameObject* object = touch.pressed ? &touch.pressed->Object() : nullptr; object; object = object->Parent())
        if (auto* elem = object->Get<UITowerListElem>()) return elem;
    return nullptr;
}
Tower* ManorTowerLayoutView::TowerUnder(Vec2 position) const {
    const auto isTower = [](const IActor& actor) { return actor.ActorType == ActorType::Tower; };
    const auto picked = PickingHelper::ProcessPicking(position, isTower, true);
    if (picked && picked->actor) return static_cast<Tower*>(picked->actor);
    const auto ground = Camera() ? Camera()->GroundUnder(position) : std::nullopt;
    const StageGridCell* cell = ground ? StageGrid::Instance()->GetCell(*ground) : nullptr;
    return cell && !cell->OccupiedId().empty() ? FindTower(std::atoi(cell->OccupiedId().c_str())) : nullptr;
}

void ManorTowerLayoutView::OnTouched(const UITouch& touch) {
    if (!UIPopupBase::Popups().empty() || _finger != NoFinger) return;
    _towerMoved = false;
    if (touch.pressed) {  // something of the screen: only a tower's card can be dragged out of it
        const UITowerListElem* elem = ElemUnder(touch);
        if (!elem) return;
        EndEdit();
        if (!elem->Source()->IsPlaceable()) return;
        _editTowerType = elem->Source()->data->type;
        _finger = touch.finger;
        return;
    }
    Tower* tower = TowerUnder(touch.position);
    if (tower && tower != _editTower.Get()) {
        EndEdit();
        UISoundTable::PlaySound(UISoundType::ClickListItem);
        return Select(*tower);
    }
    _finger = touch.finger;
    if (tower) StageGrid::Instance()->Return(tower->Id());  // it is lifted
    else EndEdit();
}

void ManorTowerLayoutView::OnDragged(const UITouch& touch) {
    if (touch.finger != _finger) return;
    const Vec2 moved{touch.delta.x / 1280, touch.delta.y / 720};
    if (_editTowerType > 0) MoveTower(touch.position);
    else if (LayoutCameraStrategy* camera = Camera()) camera->Pan(touch.position - moved, touch.position);
}
void ManorTowerLayoutView::OnReleased(const UITouch& touch) {
    if (touch.finger != _finger) return;
    _finger = NoFinger;
    if (_editTower) ApplyEdit();
    else _editTowerType = -1;
    ShowMenu();
}

// ---- the tower in hand ----

void ManorTowerLayoutView::OnSelectedTowerListElem(UITowerListElem& elem) {
    if (Tower* tower = FindTower(elem.Source()->data->type); tower && tower != _editTower.Get()) Select(*tower);
    if (!towerInfo) return;
    towerInfo->SetSource(elem.Source());
    towerInfo->Object().SetActive(true);
}

void ManorTowerLayoutView::Select(Tower& tower) {
    _editTower = &tower;
    _editTowerType = tower.Type();
    tower.ShowsSensor = true;
    if (towerList) towerList->Select([&tower](UITowerListElem& elem) { return elem.Source()->data == &tower.Data(); });
    if (towerInfo) towerInfo->SetSource(std::make_shared<UITowerInfoSource>(&tower.Data(), tower.UpgradeCount(), &Manor(), _layout));
    ShowCells();
    ShowMenu();
}

void ManorTowerLayoutView::MoveTower(Vec2 position) {
    const auto ground = Camera() ? Camera()->GroundUnder(position) : std::nullopt;
    StageGrid& grid = *StageGrid::Instance();
    if (!ground || !grid.GetCell(*ground)) return;
    if (!_editTower) {
        const int32_t upgrades = ManorDataUtil::GetTowerUpgradeCount(Manor(), _layout->degree, _editTowerType);
        Tower* tower = ManorBuilder::CreateTower(_editTowerType, upgrades, *ground, 0, false);
        if (!tower) {
            _finger = NoFinger;
            return UIAlert::Show(Localizer::LT("code.manortowerlayoutview.2"));
        }
        Select(*tower);
    }
    const Vec3 at = grid.Snapped(_editTower->Print(*ground)).at;
    _towerMoved = true;
    if (Length(at - _editTower->Position() * Vec3{1, 0, 1}) < 0.01f) return;
    _editTower->SetPosition(at);
    ShowCells();
}

/// False: it can't stand there.
bool ManorTowerLayoutView::ApplyEdit() {
    if (!_editTower) return false;
    const bool moved = std::exchange(_towerMoved, false);
    StageGrid& grid = *StageGrid::Instance();
    const bool fits = grid.CanOccupy(_editTower->Print(), _editTower->Id());
    if (moved) {
        UISoundTable::PlaySound(fits ? UISoundType::ManorDefense_PlaceTowerSuccess : UISoundType::ManorDefense_PlaceTowerFail);
        PlayEffect(*_editTower, fits ? "Effect/Npc/Tower_Common/Effect_Tower_Common_PlaceSuccess_{0}x{1}"
                                     : "Effect/Npc/Tower_Common/Effect_Tower_Common_PlaceFail_{0}x{1}");
    }
    if (!fits) return false;
    _editTower->TakePlace();
    const auto tower = std::make_shared<TowerLayoutSchema>();
    const Vec3 at = _editTower->Position();
    *tower = {_editTower->Type(), at.x, at.z, _editTower->BaseAngle()};
    _layout->AddTower(tower);
    Refresh();
    return true;
}

void ManorTowerLayoutView::EndEdit() {
    if (_editTower && !ApplyEdit()) {
        if (const Ptr<TowerLayoutSchema> before = _layout->FindTower(_editTower->Type())) {
            _editTower->SetBaseAngle(before->angle);
            _editTower->SetPosition({before->x, 0, before->z});
            _editTower->TakePlace();
        } else {
            _editTower->DestroyActor(0);
            _editTower = nullptr;
        }
    }
    if (_editTower) _editTower->ShowsSensor = false;
    _editTower = nullptr;
    _editTowerType = -1;
    ShowCells();
    if (towerList) towerList->UnselectAll();
    ShowMenu();
}

void ManorTowerLayoutView::RotateTower() {
    if (!_editTower) return;
    StageGrid& grid = *StageGrid::Instance();
    const Footprint turned = grid.Turned(_editTower->Print(), Facing::GetNextAngle(_editTower->BaseAngle()));
    if (!grid.CanOccupy(turned, _editTower->Id())) return UIAlert::Show(Localizer::LT("code.manortowerlayoutview.3"));
    _editTower->SetBaseAngle(turned.angle);
    _editTower->SetPosition(turned.at);
    ApplyEdit();
    ShowCells();
}

void ManorTowerLayoutView::DeleteTower() {
    if (!_editTower) return;
    _layout->DeleteTower(_editTower->Type());
    StageGrid::Instance()->Return(_editTower->Id());
    _editTower->DestroyActor(0);
    _editTower = nullptr;
    EndEdit();
    Refresh();
}

void ManorTowerLayoutView::ResetLayout() {
    if (!_layout || (_layout->towers.empty() && !_editTower)) return;
    UIMessagePopup::Show(Localizer::LT("code.manortowerlayoutview.6"), [self = Ref<ManorTowerLayoutView>(this)](UIPopupResult result) {
        if (!self || result != UIPopupResult::Yes) return;
        self->DeleteTower();
        self->_layout->towers.clear();
        ManorBuilder::Load(self->Manor(), *self->_layout, false);
        self->Refresh();
        UIAlert::Show(Localizer::LT("code.manortowerlayoutview.7"));
    });
}

}  // namespace game
