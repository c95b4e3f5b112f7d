/*
 * Plays a hero's new costume, higher awakening level or new star as a timed scene on a stage of
 * its own. Begin starts the scene's Run, which darkens the screen, calls TakeStage, places `shot`
 * and the hero, lightens again and closes with Ok, the one result that calls the caller back.
 * During a scene nothing sets the camera directly: Fly and Tremble change `shot` and `trembles`
 * over time, and OnLateUpdate applies them. What TakeStage hides is given back in OnDestroy, so a
 * scene that is cut short restores the screen too. The costume scene ends by lending its camera to
 * a result popup, and StarRow gives the evolution scene its places to fly to.
 */
#include "screens/hero/HeroScenes.h"

#include <cmath>

#include "account/hero/ActorDescTool.h"
#include "account/hero/CostumeManager.h"
#include "battle/show/effect/EffectLoader.h"
#include "core/Reply.h"
#include "core/VantorHelper.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/tables/LookTables.h"
#include "data/tables/SoundTables.h"
#include "engine/effects/EffectSheet.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UILabel.h"
#include "screens/menu/UITopBar.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "showcase/ViewBackgroundManager.h"
#include "sound/BackgroundSoundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/PopupLayer.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIScreenFade.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIHeroScenePopup)
MEMBERS(UIEffectUnlockCostume)
MEMBERS(UIUnlockCostumeResultPopup, switcherPortrait, labelCostumeName, dragSensitivity)
METHODS(UIUnlockCostumeResultPopup, ToggleScreenOrientation, OnDrag)
MEMBERS(UIEffectLevelUpActorAwakeningLevel, labelTitle)
MEMBERS(UIEffectActorEvolution, actorInfo, panelInfo, flash)
MEMBERS(StarRow, stars, lineWidth, hides, lineColor)

// ---- the stage, and the screen before it ----

void UIHeroScenePopup::Begin(const Ptr<ActorSchema>& actor, int32_t costume) {
    // Both are stored before Run starts, because the scenes read them from their first lines on.
    hero = actor;
    oldCostume = costume;
    // Held before the screen begins to darken, so that no touch gets through during the fade. The
    // costume scene releases it early, since its result popup needs touches.
    UIBlockerManager::HoldFor(*this);
    GetWorld().Start(*this, Run());
}

Routine UIHeroScenePopup::Darken(float seconds) {
    const Done isDark;
    const Func<void()> tell = isDark;
    // The cover stays in `cover` after the wait and keeps everything black until Lighten. Whatever
    // must not be seen changing belongs between the two. Without a cover the callback is called at
    // once, or the wait below would never end.
    cover = UIScreenFade::Create(UIScreenFade::Type::Empty, false);
    if (cover) cover->FadeOut(tell, seconds);
    else tell();
    co_await isDark;
}
void UIHeroScenePopup::Lighten() {
    // Letting go of the cover makes a second call do nothing, which is why OnDestroy can call this
    // whether or not the screen is dark.
    if (cover) cover->FadeIn(nullptr, Dusk);
    cover = nullptr;
}

void UIHeroScenePopup::TakeStage(const String& picture) {
    // The first call hides the screen and builds the stage. Later calls skip to the picture, so
    // nothing is hidden, locked or remembered twice.
    if (!std::exchange(hasStage, true)) {
        if (const ViewBase* view = ViewLoader::Instance().CurrentView()) screen.Add(view->Object());
        // This popup has to stay out of the list, or its own labels and panels would fade with the
        // screen it covers.
        for (const Ref<UIPopupBase>& beneath : UIPopupBase::Popups())
            if (beneath && beneath.Get() != this) screen.Add(beneath->Object());
        screen.Show(0);
        if (PopupLayer* layer = PopupLayer::Instance()) layer->HideBlurredBackground(0, nullptr);
        UITopBarManager::Instance().Lock(true);
        if (ViewBackgroundManager::HasInstance()) behind = ViewBackgroundManager::Instance().Current();
        if (behind) behind->Object().SetActive(false);
        // Without the template `stage` and `camera` stay null. Enter, Play and OnLateUpdate then
        // do nothing, and a scene runs out its time or closes early, but it still ends.
        if (const auto prefab = LoadAsset<const Template>("viewbg/ViewBackgroundHeroScene")) {
            GameObject& made = prefab->Instantiate(GetWorld());
            VantorHelper::SetLayer(made, LayerShowcase);
            stage = made.Get<ViewBackground>();
            if (stage) camera = stage->GetCamera(0);
        }
    }
    // A plain change has nothing to blend towards, so both ends get the same picture.
    // UIEffectActorEvolution passes two different ones and moves between them.
    if (stage) stage->ChangeBgMatBlendVlaue(0, true, picture, picture);
}

void UIHeroScenePopup::OnDestroy() {
    // A scene that is left before its first TakeStage has changed nothing, so there is nothing to
    // give back.
    if (hasStage) {
        if (stage) stage->Object().Destroy();
        // The view may have changed its background meanwhile. The old one is woken only if it is
        // still the current one, or two would be active together.
        if (behind && ViewBackgroundManager::HasInstance() && ViewBackgroundManager::Instance().Current() == behind.Get())
            behind->Object().SetActive(true);
        screen.Show(1);
        if (PopupLayer* layer = PopupLayer::Instance()) layer->BlurAgain();
        UITopBarManager::Instance().Unlock(true);
    }
    // Outside the condition, because Darken can leave a cover before the stage has been taken.
    Lighten();
}

Character* UIHeroScenePopup::Enter(int32_t costume) {
    if (!stage) return nullptr;
    // A copy wears the costume, so the team's own hero is untouched when the old look is shown.
    const Ptr<ActorSchema> shown = hero->Clone();
    shown->costume = costume;
    // Whoever entered before is cleared away. A result that is needed after a wait is therefore
    // kept in a Ref and not as a bare pointer.
    stage->ClearActors();
    return stage->CreateActor(0, shown, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
}

/// He stands with his back to us, and turns.
void UIHeroScenePopup::TurnRound(Character* actor, float seconds) {
    constexpr float Away = 150;
    if (!actor) return;
    GameObject& body = actor->Object();
    // Read before he is turned away, so that he ends as the stage had placed him: with 180 he
    // starts at 330 and comes back to 180.
    const float faces = body.LocalAngles().y;
    body.SetLocalAngles({0, faces + Away, 0});
    // The delay is as long as Lighten's fade, so the turn isn't lost in the dark. Scenes that wait
    // for it count Dusk as well as `seconds`.
    GetWorld().GetTweens().Turn(body, {0, faces, 0}, {.seconds = seconds, .delay = Dusk, .ease = Ease::InOutQuad});
}

void UIHeroScenePopup::Play(const char* effect, Vec3 place) {
    // The scene classes have a static Play of their own, which hides this one by name. They must
    // call it with UIHeroScenePopup in front.
    const Ptr<const Template> prefab = stage ? EffectLoader::LoadPrefab(effect) : nullptr;
    if (!prefab) return;
    GameObject& played = prefab->Instantiate(GetWorld(), &stage->Object());
    VantorHelper::SetLayer(played, LayerShowcase);
    played.SetPosition(place);
}

// ---- the camera ----

UIHeroScenePopup::Shot UIHeroScenePopup::ShotOf(const char* cameraConfig) const {
    const auto zoom = ActorCameraConfigTable::GetCamZoomPosition(cameraConfig, cameraConfig, hero->race, {}, {0, 0, 1}, 0, 0);
    const Vec3 eye = zoom.cameraPosition, look = zoom.characterPosition;
    return {{eye.x, eye.y, -eye.z}, {look.x, look.y, -look.z}};  // the table's cameras look along +z, those of the world along -z
}

void UIHeroScenePopup::Fly(const Shot& to, Vec3 pull, float seconds) {
    const Shot from = shot;
    // `pull` moves both inner points of the curve, so halfway the eye is three quarters of it off
    // the straight line: {0, 0, 1.5} gives 1.125. With {} the way is straight. The point looked at
    // always moves in a straight line.
    const Bezier way{from.eye, from.eye + pull, to.eye + pull, to.eye};
    // Each flight writes `shot` on every step, so one has to be over before the next begins.
    GetWorld().GetTweens().Run(this, 0, 1, {.seconds = seconds, .ease = Ease::InOutQuad},
                               [this, way, from, to](float share) { shot = {way.GetPointAtTime(share), Lerp(from.look, to.look, share)}; });
}
void UIHeroScenePopup::Tremble(float reach) {
    // Kept apart from `shot`, so it can overlap a flight. In the evolution scene the first one
    // lasts 0.5 s and the next flight begins after 0.35 s.
    GetWorld().GetTweens().Run(this, reach, 0, {.seconds = 0.5f}, [this](float left) { trembles = left; });
}

void UIHeroScenePopup::OnLateUpdate() {
    // A lent camera is moved by its borrower alone. An eye that lies on the point it looks at
    // gives no direction to turn to.
    if (!camera || shot.eye == shot.look) return;
    const double time = GetWorld().Clock().time;
    // Two different rates keep the shaking from running along one line. It reaches at most
    // `trembles` to each side, and at 0 it is gone.
    const Vec3 off = Vec3{float(std::sin(time * 71)), float(std::sin(time * 53)), 0} * trembles;
    camera->Object().SetPosition(shot.eye + off);
    // Eye minus look, not the reverse, because the world's cameras look along -z.
    camera->Object().SetRotation(LookRotation(shot.eye - shot.look));
}

// ---- another look ----

void UIEffectUnlockCostume::Play(const Ptr<ActorSchema>& actorSchema, int32_t oldCostume, Func<void()> callback) {
    Open<UIEffectUnlockCostume>("Ui/Popup/Hero/EffectUnlockCostume", actorSchema, oldCostume, std::move(callback));
}

Routine UIEffectUnlockCostume::Run() {
    constexpr float Turns = 0.9f, Looks = 0.4f, Comes = 0.9f, Changes = 0.6f, Shows = 1.3f, Back = 0.9f;
    const auto costume = CostumeType(hero->costume);
    if (costume == CostumeType::Grade5) UISoundTable::PlaySound(UISoundType::UnlockCostumeGrade5);
    if (costume == CostumeType::Awakening) UISoundTable::PlaySound(UISoundType::UnlockCostumeAwakening);

    const bool isReported = ViewLoader::Instance().CurrentViewType() == ViewType::ReportView;
    co_await Darken(isReported ? 0 : Dusk);  // where he has his new look already: nobody sees it before
    TakeStage("LevelUp");
    shot = ShotOf("UnlockCostume_ZoomIn");
    TurnRound(Enter(oldCostume), Turns);
    Lighten();
    // The fade, the turn and a moment to look: 0.3 + 0.9 + 0.4 = 1.6 s.
    co_await Seconds(Dusk + Turns + Looks);

    co_await Darken();
    const Shot close = ShotOf("UnlockCostume_Appearance");
    // Starts 0.9 further out on the same line of sight, so the camera only comes closer: an eye 4
    // away begins at 4.9.
    shot = {close.eye + Normalized(close.eye - close.look) * Back, close.look};
    Fly(close, {}, Comes);
    Lighten();
    // The change comes 0.6 s into a flight of 0.9 s, so the old costume is seen once more from
    // near, and the effect plays just as the new one takes its place.
    co_await Seconds(Changes);
    const Ref<Character> now = Enter(hero->costume);
    UIHeroScenePopup::Play("Effect/Hero/NewLook", {});
    if (now) now->AnimationSystem().ForceChangeState(AnimationStateType::Victory1);
    co_await Seconds(Shows);

    UIBlockerManager::ReleaseFor(*this);
    // Taking the camera out of the member stops OnLateUpdate from moving it against the popup's
    // controller. If the camera or the hero is missing, the popup is left out and the scene just
    // ends.
    if (const Ref<SceneCamera> lent = std::exchange(camera, nullptr); lent && now) {
        const Reply<UIPopupResult> closed;
        UIUnlockCostumeResultPopup::Show(*now, *lent, closed);
        co_await closed;
    }
    // Dark first: Ok leads to OnDestroy, which puts the screen back under the cover and then lifts
    // it.
    co_await Darken();
    Ok();
}

void UIUnlockCostumeResultPopup::Show(Character& actor, SceneCamera& camera, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIUnlockCostumeResultPopup>("Ui/Popup/Hero/UnlockCostumeResultPopup", std::move(callback));
    if (!popup) return;
    ViewActorCameraControllerCreatorParam param;
    param.camera = &camera;
    param.dragSensitivity = popup->dragSensitivity;
    // The same configuration as the scene's last shot, so the view doesn't jump when the
    // controller takes over.
    param.getCameraZoomInConfigNameFunc = [] { return String("UnlockCostume_Appearance"); };
    // Asked again later, when the device may have been turned or the popup may be gone, hence the
    // Ref instead of a plain pointer.
    param.getCameraZoomOutConfigNameFunc = [self = Ref<UIUnlockCostumeResultPopup>(popup)] {
        return String(self && self->_isPortrait ? "Costume" : "UnlockCostume_Appearance");
    };
    popup->controller = &ViewActorCameraController::Create(param);
    popup->controller->ChangeActor(actor);
    Switch(popup->switcherPortrait, false);
    const ActorSchema& hero = *actor.Parameter().Schema();
    Write(popup->labelCostumeName, ActorDescTool::GetCostumeName(hero.race, hero.costume));
}

void UIUnlockCostumeResultPopup::ToggleScreenOrientation() {
    constexpr float Seconds = 0.03f, Upright = 90;
    if (!controller) return;
    // Changed before the roll starts, so dragging and zooming follow the new orientation at once.
    // The roll below then goes from 0 to 90 when this has become true, and from 90 to 0 otherwise.
    _isPortrait = !_isPortrait;
    controller->SetCustomSmoothTime(true, Seconds);
    GetWorld().GetTweens().Run(this, _isPortrait ? 0 : Upright, _isPortrait ? Upright : 0,
                               {.seconds = Seconds,
                                .done =
                                    [this] {
        if (controller) controller->SetCustomSmoothTime(false, 0);
        Switch(switcherPortrait, _isPortrait);
    }},
                               [this](float roll) {
        if (controller) controller->SetCameraRollOffset(roll);
    });
}

void UIUnlockCostumeResultPopup::OnDrag(Vec2 delta) {
    // Upright, the picture is rolled by 90 degrees, and so is the drag: {10, 0} becomes {0, 10},
    // and {0, 10} becomes {-10, 0}.
    if (controller) controller->OnDrag(_isPortrait ? Vec2{-delta.y, delta.x} : delta);
}

void UIUnlockCostumeResultPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    // Closing while upright takes two attempts. The first turns the picture back and is answered
    // with no, the second finds `_isPortrait` false and closes.
    if (_isPortrait) ToggleScreenOrientation();
    else return answer(true);
    answer(false);
}
void UIUnlockCostumeResultPopup::OnDestroy() {
    // Only the controller is this popup's own. The camera belongs to the stage of the scene that
    // lent it.
    if (controller) controller->Object().Destroy();
}

// ---- further awake ----

void UIEffectLevelUpActorAwakeningLevel::Play(const Ptr<ActorSchema>& actorSchema, Func<void()> callback) {
    Open<UIEffectLevelUpActorAwakeningLevel>("Ui/Popup/Hero/EffectAwakeningLevel", actorSchema, actorSchema->costume, std::move(callback));
}

Routine UIEffectLevelUpActorAwakeningLevel::Run() {
    constexpr float Turns = 0.9f, Comes = 1.2f, Light = 0.5f, Shows = 1.5f, Back = 1.4f;
    constexpr int32_t Second = 2, Third = 3;
    Write(labelTitle, Localizer::LTFormat("code.uiawakeningresultpopup.1", ActorDescTool::GetActorName(hero->race)));
    co_await Darken();
    TakeStage("LevelUp");
    shot = ShotOf("UnlockCostume_ZoomIn");
    // He isn't replaced in the dark between the two shots, as his costume stays the same, so this
    // one reference serves until he cheers at the end.
    const Ref<Character> actor = Enter(hero->costume);
    TurnRound(actor.Get(), Turns);
    Lighten();
    co_await Seconds(Dusk + Turns);

    co_await Darken();
    TakeStage("Evolution");
    const Shot close = ShotOf("UnlockCostume_Appearance");
    shot = {close.eye + Normalized(close.eye - close.look) * Back, close.look};
    Fly(close, {}, Comes);
    Lighten();
    co_await Seconds(Light);
    // Only these two levels have a sound and an effect of their own. With any other the scene
    // plays the same without them.
    if (hero->awkLevel == Second || hero->awkLevel == Third) {
        const bool isSecond = hero->awkLevel == Second;
        UISoundTable::PlaySound(isSecond ? UISoundType::ActorAwkLevel2 : UISoundType::ActorAwkLevel3);
        UIHeroScenePopup::Play(isSecond ? "Effect/Hero/Awake2" : "Effect/Hero/Awake3", {});
    }
    if (actor) actor->AnimationSystem().ForceChangeState(AnimationStateType::Victory1);
    co_await Seconds(Shows);
    co_await Darken();
    Ok();
}

// ---- another star ----

void UIEffectActorEvolution::Play(const Ptr<ActorSchema>& actorSchema, int32_t oldCostume, Func<void()> callback) {
    Open<UIEffectActorEvolution>("Ui/Popup/Hero/EffectActorEvolution", actorSchema, oldCostume, std::move(callback));
}

Routine UIEffectActorEvolution::Run() {
    constexpr float Past = 1.5f, Born = 0.35f, Down = 1.2f, Stays = 1.1f, Up = 1, Flash = 0.3f;
    BackgroundSoundManager::Instance().PauseSoundFor(*this);
    ShowInfo(hero->grade - 1);
    co_await Darken();
    TakeStage("Night");
    const Ref<StarRow> row = stage ? stage->Object().GetInChildren<StarRow>(true) : nullptr;
    // Ok and not a plain return, so that the caller still hears of the end. From here on the stage
    // is known to exist, and the lines below use it without asking.
    if (!row) co_return Ok();
    // The hero has the new star already, so one fewer is lit. With grade 6 the places 0 to 4
    // shine, and `star` is place 5, still dark.
    row->Light(hero->grade - 1);
    const Ref<Character> actor = Enter(oldCostume);
    const Vec3 first = row->PlaceOf(0), star = row->PlaceOf(hero->grade - 1);

    shot = {first + Vec3{-1.2f, -0.5f, 3.4f}, first};
    Fly({star + Vec3{0.7f, -0.6f, 3.4f}, star}, {0, 0.3f, 0}, Past);
    Lighten();
    UISoundTable::PlaySound(UISoundType::ActorEvolution);
    co_await Seconds(Past);
    UIHeroScenePopup::Play("Effect/Hero/StarBorn", star);
    Tremble(0.04f);
    co_await Seconds(Born);

    stage->ChangeBgMatBlendVlaue(1, false, "Night", "Evolution");
    constexpr float Back = 0.16f;  // room for what the winner lifts over his head
    Shot whole = ShotOf("EvolutionEffect");
    // A share above 1 goes past the eye, away from the hero: a distance of 5 becomes 5.8.
    whole.eye = Lerp(whole.look, whole.eye, 1 + Back);
    Fly(whole, {0, 0, 1.5f}, Down);
    co_await Seconds(Down);
    if (actor) actor->AnimationSystem().ForceChangeState(AnimationStateType::Victory1);
    if (panelInfo) GetWorld().GetTweens().Run(this, 0, 1, {.seconds = 0.3f}, [this](float alpha) { panelInfo->SetAlpha(alpha); });
    co_await Seconds(Stays);

    stage->ChangeBgMatBlendVlaue(0, false, "Night", "Evolution");
    Fly({star + Vec3{0, -0.2f, 2.6f}, star}, {0, 0, 1.5f}, Up);
    // The flight and the fall both take `Up`, and only the fall is waited for. The star may be lit
    // only after it, when the spark has landed.
    co_await Fall(star, Up);
    row->Light(hero->grade);
    ShowInfo(hero->grade);
    UIHeroScenePopup::Play("Effect/Hero/StarBorn", star);
    Tremble(0.12f);
    // This scene ends under the flash and not in the dark, so the wait below lasts exactly as long
    // as the flash needs to rise.
    if (flash) {
        flash->Object().SetActive(true);
        GetWorld().GetTweens().Run(this, 0, 1, {.seconds = Flash}, [this](float alpha) { flash->SetAlpha(alpha); });
    }
    co_await Seconds(Flash);
    Ok();
}

/// A spark comes down on it, and arrives with the camera.
Routine UIEffectActorEvolution::Fall(Vec3 star, float seconds) {
    constexpr float Falls = 0.6f;
    // `seconds` must not be less than Falls. With 1 s the spark waits 0.4 s and falls for 0.6 s,
    // so it lands as the flight ends.
    co_await Seconds(seconds - Falls);
    GameObject& spark = GetWorld().Create("ShootingStar", &stage->Object());
    spark.SetPosition(star + Vec3{-2, 1.5f, 0});
    if (const Ptr<const Template> look = EffectLoader::LoadPrefab("Effect/Hero/ShootingStar")) look->Instantiate(GetWorld(), &spark);
    VantorHelper::SetLayer(spark, LayerShowcase);
    GetWorld().GetTweens().MoveInWorld(spark, star, {.seconds = Falls, .ease = Ease::InQuad});
    co_await Seconds(Falls);
    spark.Destroy();
}

void UIEffectActorEvolution::ShowInfo(int32_t grade) {
    if (!actorInfo) return;
    const Ptr<ActorSchema> shown = hero->Clone();
    shown->grade = grade;
    // The old costume stays in the panel even when the new grade is shown, as it does on the
    // stage.
    shown->costume = oldCostume;
    actorInfo->SetSource(shown);
}

// ---- the stars ----

void StarRow::Light(int32_t count) {
    // The other scenes share this stage without lighting the row, so it is switched on only here.
    Object().SetActive(true);
    for (size_t i = 0; i < stars.size(); ++i)
        if (stars[i]) stars[i]->SetActive(int32_t(i) < count);
}
Vec3 StarRow::PlaceOf(int32_t index) const {
    // A negative index counts as the first star, as for grade 0, whose last star would be at -1. A
    // star that is missing lies where the row is.
    const GameObject* star = stars.ValueAt(std::max(0, index)).Get();
    return star ? star->Position() : Object().Position();
}

/// Away from each star the thread comes into sight, and it fades before the next.
void StarRow::Collect(SceneItems& items) {
    EffectBrush brush(items, GetWorld(), {.shines = true, .lies = true});
    const Color clear{lineColor.r, lineColor.g, lineColor.b, 0};
    // Written with i + 1, because size() - 1 would wrap round to a huge number for an empty list.
    for (size_t i = 0; i + 1 < stars.size(); ++i) {
        const Vec3 from = PlaceOf(int32_t(i)), to = PlaceOf(int32_t(i) + 1);
        const Vec3 way = Normalized(to - from), side = Normalized(Cross(way, {0, 0, 1})) * (lineWidth / 2);
        // Half of `hides` is left free at each end. Between stars 1 apart the thread runs from
        // 0.225 to 0.775.
        const Vec3 begins = from + way * (hides / 2), ends = to - way * (hides / 2), middle = Lerp(from, to, 0.5f);
        // Two bands for each gap, because colours are given at the corners: the first goes from
        // clear to full, the second back to clear.
        brush.AddBand({begins - side, begins + side, middle + side, middle - side}, {clear, clear, lineColor, lineColor});
        brush.AddBand({middle - side, middle + side, ends + side, ends - side}, {lineColor, lineColor, clear, clear});
    }
}

}  // namespace game
