/*
 * Shows a hero's figure inside a widget, with a clipping panel and a shadow of its own.
 * RefreshInternal throws away the old figure and builds a new one, poses it, tints it and measures
 * it. After that OnLateUpdate places it every frame: Frame decides which part of the figure is to
 * be seen, and Place turns that into position, scale and clipping for the widget's window. Changes
 * to rotation, zoom or camera settings therefore show without a rebuild, while another race or
 * costume needs one.
 */
#include "showcase/UIModelViewer.h"

#include <cmath>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ActorSystem.h"
#include "battle/rules/actor/AnimationSystem.h"
#include "battle/rules/actor/ModelLoader.h"
#include "core/VantorHelper.h"
#include "data/tables/LookTables.h"
#include "data/tables/SceneTables.h"
#include "engine/model/Figure.h"
#include "engine/model/Pose.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UISolids.h"
#include "engine/ui/UISprite.h"

namespace game {

RECORD_ENUM_NAMED(UIModelViewer::CamPosType, "CamPosType", Manual, Auto)
MEMBERS(UIModelViewer, camPosType, pitch, distance, width, height, modelRotation, autoFit, campActorTableConfigName,
        campActorTableZoomInConfigName, fov, defaultActorType, forceNormalState, actorAnimationStateName, actorAnimationSpeed,
        actorAnimationNormalizedTime, actorFacialName, useFloorClipPlane, syncRefresh)

namespace {

// One list for each world, holding the viewers that have a figure at the moment;
// FindModelViewerByActor searches it.
std::vector<UIModelViewer*>& Viewers() {
    static PerWorld<std::vector<UIModelViewer*>> viewers;
    return *viewers;
}

}  // namespace

UIModelViewer& UIModelViewer::SetActorRaceType(int32_t race, int32_t costume) {
    _actorRaceType = race;
    _actorCostumeType = costume;
    // Another hero starts at the normal scale, so SetActorScale or UseOriginalScale has to be
    // called after this.
    _useOriginalScale = false;
    _actorScale = 1;
    return *this;
}
UIModelViewer& UIModelViewer::SetActorScale(float scale) {
    _actorScale = scale;
    _useOriginalScale = false;
    return *this;
}
UIModelViewer& UIModelViewer::UseOriginalScale() {
    _useOriginalScale = true;
    return *this;
}

void UIModelViewer::OnStart() {
    // The default hero steps in only if nobody has chosen one, which -1 stands for.
    if (_actorRaceType != -1) return;
    SetActorRaceType(defaultActorType, 0);
    Refresh();
}
void UIModelViewer::OnEnable() {
    if (_actorRaceType > 0) Refresh();
}

void UIModelViewer::RefreshInternal() {
    if (!IsActive()) return;  // shown as soon as it can be seen
    // Comes before the check of the race, so that a race below 1 empties the viewer.
    Reset();
    if (_actorRaceType < 1) return;
    CampActorCreateParam param = CampActorCreateParam::CreateModelViewerParam(_actorRaceType, _actorCostumeType);
    param.createType = campActorCreateType;
    param.useNullActionSystem = _useNullActionSystem;
    Character* character = CampCharacterMaker::Create(param);
    if (!character) return;
    _root = &GetWorld().Create(std::string(Format("_ModelViewerRoot:{0}", _actorRaceType).View()), &Object());
    _root->SetLayer(Object().Layer());
    _panel = &_root->Add<UIPanel>();
    _panel->SetClips(true);
    // At once: of panels with the same place, the one that took it first is drawn first.
    if (const UIPanel* around = Object().GetInParent<UIPanel>()) {
        _panel->SetDepth(around->Depth());
        _panel->SetSortingOrder(around->SortingOrder());
    }
    _root->Add<UISolids>();
    _shadow = &GetWorld().Create("_Shadow", &Object()).Add<UISprite>();
    _shadow->SetSprite("spot");
    _shadow->SetColor(Color::Rgba(0x140818c4));
    _character = character;
    character->Object().SetParent(_root.Get());
    character->SetLayer(LayerUi);  // no camera of the world sees it
    ResetAnimation();
    // The new figure knows nothing of a tint set earlier, so the stored one is given to it again.
    SetColor(_color);
    Measure();
    Viewers().push_back(this);
    // Taken out before it is called: it is heard once, and may itself set another for the next
    // figure.
    if (const Func<void()> loaded = std::exchange(_onLoad, nullptr)) loaded();
}

/// Fights are reckoned with a grown body for everybody. Here a fox is as small as he looks, and is shown all the larger.
void UIModelViewer::Measure() {
    _tall = _wide = 0;
    float corners = 0;
    const Figure* figure = _character->Object().Get<Figure>();
    const Model* model = figure ? figure->GetModel() : nullptr;
    if (model && !model->costumes.empty())
        EachStandingPoint(*model, model->CostumeOf(figure->costume), [&](const ModelPart&, Vec3 at) {
            _tall = std::max(_tall, at.y);
            // Adds up each point's distance from the upright axis; the height is left out.
            _wide += Length(Vec3{at.x, 0, at.z});
            ++corners;
        });
    // Twice the mean distance serves as the half width: points 0.3 away on average give 0.6.
    if (corners > 0) _wide *= 2 / corners;  // a tail that sticks out makes nobody broad
    constexpr float Hat = 1.2f;             // may stand out of the picture's middle; whoever reaches higher is shown smaller
    // The figure counts as no taller than its fighting body, unless that would leave more than the
    // hat's share outside. With a body of 1.8, a model of 2.4 gives max(1.8, 2.0) = 2.0, and one
    // of 1.0 stays 1.0. Without points the body's own measure is taken.
    _tall = _tall > 0 ? std::max(std::min(_tall, _character->Height()), _tall / Hat) : _character->Height();
    _wide = _wide > 0 ? std::min(_wide, _character->Radius()) : _character->Radius();
}

void UIModelViewer::Reset() {
    // The viewer leaves the list first, so that a search can't find it without a figure.
    std::erase(Viewers(), this);
    // The figure hangs below _root, so it has to be handed back before _root is destroyed and
    // takes its children along. The shadow hangs below the viewer itself and needs a call of its
    // own.
    if (_character) ModelLoader::Despawn(&_character->Object());
    if (_root) _root->Destroy();
    if (_shadow) _shadow->Object().Destroy();
    _character = nullptr;
    _root = nullptr;
}

UIModelViewer* UIModelViewer::FindModelViewerByActor(const IActor& actor) {
    for (UIModelViewer* viewer : Viewers())
        if (viewer->GetCharacter() == &actor) return viewer;
    return nullptr;
}

// ---- how it stands there ----

void UIModelViewer::ResetAnimation() {
    if (!_character) return;
    const AnimationStateType state = AnimationStateUtility::Parse(actorAnimationStateName);
    const bool atPeace = state == AnimationStateType::NStay1 || state == AnimationStateType::NRun1 || state == AnimationStateType::NWalk1;
    const bool walks = state == AnimationStateType::Walk1 || state == AnimationStateType::NWalk1;
    const bool canRest = _character->HasState(AnimationStateType::NStay1);
    IAnimationSystem& animation = _character->AnimationSystem();
    // A figure without the peaceful stance is kept in the battle set, even when the peaceful one
    // is asked for.
    animation.SetNormalState(canRest && (forceNormalState || atPeace) ? AnimationNormalState::Normal : AnimationNormalState::Battle);
    animation.SetWalkingState(walks ? AnimationWalkingState::Walking : AnimationWalkingState::Running);
    animation.SetBool("isDown", state == AnimationStateType::Down1);
    animation.ResetState(state, actorAnimationNormalizedTime);
    animation.SetSpeedMultiplier(actorAnimationSpeed);
    if (!actorFacialName.empty()) ChangeCharacterFacial(actorFacialName);
}

void UIModelViewer::ChangeCharacterState(const String& stateName) {
    // Kept even when there is no figure yet, because ResetAnimation reads it for the next one.
    actorAnimationStateName = stateName;
    if (auto* animation = _character ? _character->FindSystem<AnimationSystem>() : nullptr) animation->ForceChangeState(stateName.View());
}
void UIModelViewer::ChangeCharacterFacial(const String& name) {
    actorFacialName = name;
    if (Figure* figure = _character ? _character->Object().Get<Figure>() : nullptr) figure->ChangeFacial(name.View());
}
void UIModelViewer::ShowSideKicks(bool on) { CampModelSideKick::ShowOf(_character.Get(), on); }
void UIModelViewer::RotateModel(float rotation, bool absolute) { modelRotation = absolute ? rotation : modelRotation + rotation; }
void UIModelViewer::SetColor(Color color) {
    _color = color;
    if (_character) _character->RenderingSystem().SetTintColor(color);
}
// A dim, bluish tint rather than true grey. It takes the place of any colour set before, and
// switching it off leaves white, not that colour.
void UIModelViewer::SetGrayscale(bool value) { SetColor(value ? Color{0.45f, 0.45f, 0.5f, 1} : Color{1, 1, 1, 1}); }

// ---- how it is framed ----

void UIModelViewer::SetSpeechModelAnimationConfig(const SpeechModelAnimationConfig& config) {
    camPosType = CamPosType::Manual;
    distance = config.distance;
    modelRotation = config.rotation;
    width = config.width;
    height = config.height;
    pitch = config.pitch;
}
void UIModelViewer::SetActorCameraConfig(const String& name) {
    camPosType = CamPosType::Auto;
    campActorTableConfigName = name;
}
void UIModelViewer::UseZoom(float rate) {
    camPosType = CamPosType::Auto;
    _zoomRate = Clamp01(rate);
}

UIModelViewer::Framing UIModelViewer::FrameOf(std::string_view table) const {
    // The height that a camera sees at a distance d is 2 * d * tan(fov / 2). fov is in degrees, so
    // fov * Pi / 360 is half of it in radians: 60 degrees at a distance of 3 give about 3.46.
    const Vec2 offset = ActorCameraConfigTable::GetCameraOffset(table, _actorRaceType);
    return {{offset.x, offset.y, 0},
            ActorCameraConfigTable::GetCameraDist(table, _actorRaceType) * 2 * std::tan(fov * Pi / 360),
            modelRotation + ActorCameraConfigTable::GetActorAngle(table, _actorRaceType),
            ActorCameraConfigTable::GetPitch(table, _actorRaceType)};
}

UIModelViewer::Framing UIModelViewer::Frame() const {
    if (camPosType == CamPosType::Auto) {
        Framing framing = FrameOf(campActorTableConfigName.View());
        // Between the two tables the middle, the height and the pitch are blended, but the turn
        // stays that of the first.
        if (_zoomRate > 0 && !campActorTableZoomInConfigName.empty()) {
            const Framing near = FrameOf(campActorTableZoomInConfigName.View());
            framing.middle = Lerp(framing.middle, near.middle, _zoomRate);
            framing.height = Lerp(framing.height, near.height, _zoomRate);
            framing.pitch = Lerp(framing.pitch, near.pitch, _zoomRate);
        }
        // A table that yields no height can't frame anything, so the whole figure is shown
        // instead.
        if (framing.height > 0) return framing;
    } else if (!autoFit && distance > 0) {
        return {{width, height, 0}, distance * 2 * std::tan(fov * Pi / 360), modelRotation, pitch};
    }
    // All of it, with a little room around.
    const float scale = _character->Object().LocalScale().y > 0 ? _actorScale : 1;
    // Half the height is the least reach, so a slim figure is framed by its height: 1.8 tall and
    // 0.6 wide gives 2.4 * 0.9 = 2.16. With a width of 1.2 that decides, and gives 2.88.
    const float tall = _tall * scale, reach = std::max(_wide * scale, tall / 2);
    return {{0, tall / 2, 0}, 2.4f * reach, modelRotation, pitch, true};
}

Rect UIModelViewer::Window() const {
    const UIWidget* widget = Object().Get<UIWidget>();
    return widget ? widget->LocalRect() : Rect{-150, -200, 300, 400};
}

void UIModelViewer::OnLateUpdate() {
    if (!_character || !_root) return;
    if (_root->Layer() != Object().Layer()) _root->SetLayer(Object().Layer());  // its popup went below another, or came up again
    if (_shadow && _shadow->Object().Layer() != Object().Layer()) _shadow->Object().SetLayer(Object().Layer());
    Place();
    const UIWidget* widget = Object().Get<UIWidget>();
    const UIPanel* around = widget ? widget->Panel() : nullptr;
    if (!around || around == _panel.Get()) return;
    // The figure's panel is either fully there or gone: it vanishes once its widget has faded to
    // half.
    _panel->SetAlpha(widget->FinalAlpha() > 0.5f ? 1 : 0);
    if (_panel->Depth() != around->Depth()) _panel->SetDepth(around->Depth());
    if (_panel->SortingOrder() != around->SortingOrder()) _panel->SetSortingOrder(around->SortingOrder());
    // Two panels of one depth stand in any order: who came while the other was being raised would hide behind its pictures.
    _root->Get<UISolids>()->drawingOrder = around->DrawingOrder() + 100;
}

/// What a scrolled list or a picture's frame around it leaves of that.
Rect UIModelViewer::Shown(Rect seen) const {
    const UIWidget* widget = Object().Get<UIWidget>();
    const UIPanel* around = widget ? widget->Panel() : nullptr;
    if (!around || around == _panel.Get() || !around->Clips()) return seen;
    // Carries points from the outer panel's space into the viewer's, where the window is measured.
    // Two opposite corners are enough as long as the two aren't turned against each other.
    const Mat4 toOwn = Object().WorldMatrix().Inverted() * around->Object().WorldMatrix();
    const Rect frame = around->ClipRect();
    const Vec3 low = toOwn.Point({frame.x, frame.y, 0}), high = toOwn.Point({frame.x + frame.width, frame.y + frame.height, 0});
    const float x = std::max(seen.x, low.x), y = std::max(seen.y, low.y);
    // What both rectangles share. If x runs from -150 to 150 in one and from -50 to 400 in the
    // other, -50 with a width of 200 is left; without any overlap the size is 0, not negative.
    return {x, y, std::max(0.0f, std::min(seen.x + seen.width, high.x) - x), std::max(0.0f, std::min(seen.y + seen.height, high.y) - y)};
}

void UIModelViewer::Place() {
    const Rect window = Window();
    const Framing framing = Frame();
    if (framing.height <= 0) return;
    // Interface units for each unit of the model: a window 400 high that shows a height of 2 gives
    // 200.
    const float scale = window.height / framing.height;
    const Vec2 center{window.x + window.width / 2, window.y + window.height / 2};
    const float room = framing.isWhole ? 2.0f : 1 + 0.32f * _zoomRate;  // hats, weapons and Burrel's leaves reach further than the figure
    const Quat tilt = AxisAngle({1, 0, 0}, framing.pitch);
    // The model's origin is moved so that the framed middle falls on the window's centre: a middle
    // 0.9 up at a scale of 200 puts the feet 180 below it. Turning that offset by the pitch makes
    // the figure tilt about the middle and not about its feet.
    const Vec3 feet = Rotate(tilt, framing.middle * -scale);
    // Bister's beast stands beside him, also where those in a row have little room each.
    const float broad = framing.isWhole ? std::max(window.width, window.height * 0.7f) : window.width;
    const Vec2 seen{broad * room, window.height * room};
    // How much of the clip lies below the feet and is cut off. If the clip reaches 400 below the
    // centre and the feet are at -180, 220 goes and the lower edge meets the feet.
    const float buried = useFloorClipPlane ? Clamp(feet.y + seen.y / 2, 0.0f, seen.y) : 0;
    const Rect within = Shown({center.x - seen.x / 2, center.y - seen.y / 2 + buried, seen.x, seen.y - buried});
    _panel->SetClip({within.x + within.width / 2, within.y + within.height / 2}, {within.width, within.height});
    GameObject& model = _character->Object();
    model.SetLocalPosition({center.x + feet.x, center.y + feet.y, feet.z});
    // The turn is applied first, about the figure's own upright axis, and the tilt after it; the
    // other way round the figure would lean to a different side as it turns.
    model.SetLocalRotation(tilt * AxisAngle({0, 1, 0}, framing.turn));
    const float own = _useOriginalScale ? 1 : _actorScale;
    model.SetLocalScale({scale * own, scale * own, scale * own});
    if (!_shadow) return;
    const float wide = _wide * scale * own;
    _shadow->SetSize(int(std::min(wide * 3.4f, window.width)), int(wide * 0.7f));
    _shadow->Object().SetLocalPosition({center.x + feet.x, center.y + feet.y, 0});
    // The ground may lie a little below the window before the shadow is hidden, at most a
    // twentieth of the height. With a window 400 high whose lower edge is at -200, and a width of
    // 100, that is min(30, 20) = 20: feet at -215 keep their shadow, feet at -230 don't.
    const float below = std::min(wide * 0.3f, window.height * 0.05f);
    _shadow->Object().SetActive(center.y + feet.y > window.y - below);  // of faces, and of what flies, nobody sees the ground
}

}  // namespace game
