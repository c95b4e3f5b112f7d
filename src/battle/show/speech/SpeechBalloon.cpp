/*
 * Puts a balloon with words or a picture over an actor or another object and takes it away again.
 * The manager turns a request down or spawns a pooled balloon, which Init resets before it is
 * filled and sized. Each frame the balloons step aside in the order they were shown, get their
 * alpha, and only then have their time counted down. One that is done leaves the list at once, but
 * its object lives on in the Hide routine until it has shrunk, told its callback and gone back to
 * the pool.
 */
#include "battle/show/speech/SpeechBalloon.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/screen/ModeLook.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UITween.h"
#include "sound/VoicePlayer.h"
#include "text/Localizer.h"
#include "ui/UIFollowTarget.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"

namespace game {

RECORD_ENUM(SpeechBalloonBgType, Normal, Battle, Special)
RECORD_IN(SpeechBalloon, BgConfig, bgType, bgBalloon, bgBorder, baselineOffset, alpha)
MEMBERS(SpeechBalloon, label, sprImage, tail, root, scaleTween, bgConfigs, widthOffset, heightOffset)
MEMBERS(SpeechBalloonManager)

namespace {

/// Over the middle of whoever speaks; over the very object of anything else.
GameObject* AnchorOf(const SpeechBalloonParam& param) {
    return param.speaker ? param.speaker->Object().FindDeep("bone001") : param.followTransform.Get();
}

}  // namespace

// ---- one balloon ----

SpeechBalloon::BgConfig* SpeechBalloon::FindBgConfig() const {
    for (const auto& config : bgConfigs)
        if (config && config->bgType == _bgType) return config.get();
    return nullptr;
}

// Common start of Show and ShowSprite. The object comes from a pool, so the state of its last use
// is overwritten here; a voice handle left behind would let Process hold this balloon up for an
// older recording.
void SpeechBalloon::Init(const SpeechBalloonParam& param, Callback callback) {
    _bgType = param.bgType;
    _isCall = param.isCall;
    _finishCallback = std::move(callback);
    for (const auto& config : bgConfigs)
        if (config && config->bgBalloon) config->bgBalloon->Object().SetActive(config->bgType == _bgType);
    _speaker = param.speaker;
    _target = param.speaker && param.fixedHeight != 0 ? &param.speaker->Object() : AnchorOf(param);
    float height = param.heightOffset + heightOffset;
    // The anchor sits at the speaker's middle, so half his height is added: an actor 2 high, with
    // no offset in the request and the usual 0.3, gets 0.3 + 1 = 1.3. A fixedHeight replaces the
    // whole sum, offsets included, and counts from the speaker's own object.
    if (param.speaker) height += param.speaker->Height() * (_target ? 0.5f : 1.0f);
    if (param.fixedHeight != 0) height = param.fixedHeight;
    _stayDuration = param.stayDuration;
    _voiceHandle = nullptr;
    UIFollowTarget& follows = UIFollowTarget::Attach(Object(), *Object().Parent(), param.widthOffset + widthOffset, height);
    follows.target = _target;
    follows.UpdatePosition();
    _followTarget = &follows;
    if (scaleTween) scaleTween->PlayFromStart();
}

void SpeechBalloon::SetBgSize(Vec2 size, Color color) {
    const BgConfig* config = FindBgConfig();
    if (!config || !config->bgBalloon) return;
    config->bgBalloon->SetSize(int(size.x), int(size.y));
    config->bgBalloon->SetColor(color);
    if (tail) {  // a corner of a sheet that stands on its point, towards whoever speaks
        tail->SetColor(color);
        tail->Object().SetLocalRotation(AxisAngle({0, 0, 1}, 45));
    }
    // Raises the middle by half the height, so that the lower edge stays put however tall the
    // words are. The int division drops an odd unit: 45 gives 22.
    if (root) root->SetLocalPosition({0, float(int(size.y) / 2) + config->baselineOffset, 0});
}

void SpeechBalloon::Show(const SpeechBalloonParam& param, Callback callback, const TextSetter& setText) {
    constexpr int UsualSize = 18, Spacing = 2;
    Init(param, std::move(callback));
    label->Object().SetActive(true);
    if (sprImage) sprImage->Object().SetActive(false);
    const int size = param.labelSize ? param.labelSize : UsualSize;
    // Font and text have to be in place before PrintedSize is asked below. Markup is switched on
    // before the setter runs, so a setter can still switch it off.
    label->SetFontSize(float(size));
    label->SetOverflow(TextOverflow::ResizeFreely);
    label->SetMaxLines(0);
    label->SetMarkup(true);
    if (setText) setText(*label, param.msg);
    else label->SetText(param.msg);
    label->SetColor(ColorTable::GetColor(param.labelColor));
    if (const BgConfig* config = FindBgConfig()) {
        const Vec2 printed = label->PrintedSize();
        // Counts the lines beyond the first, which the two borders have to cover. At size 18 a
        // line takes 20, so a printed height of 40 gives 2 - 1 = 1 and a background of 20 plus
        // both borders; a single line gets the borders alone.
        const float lines = std::max(std::nearbyint(printed.y / float(size + Spacing)) - 1, 0.0f);
        Color color = ColorTable::GetColor(param.bgColor);
        color.a = param.hideBg ? 0 : config->alpha;
        SetBgSize({std::trunc(printed.x) + 2 * config->bgBorder.x, lines * float(size + Spacing) + 2 * config->bgBorder.y}, color);
    }
    if (!param.localKey.empty()) _voiceHandle = VoicePlayer::Instance().Play(VoiceLayer::Speech, param.localKey);
}

void SpeechBalloon::ShowSprite(const SpeechBalloonParam& param, Callback callback) {
    constexpr float Room = 1.2f;
    Init(param, std::move(callback));
    label->Object().SetActive(false);
    if (!sprImage) return;
    sprImage->Object().SetActive(true);
    sprImage->SetAtlas(param.atlas);
    sprImage->SetSprite(param.sprName);
    // Back to the picture's own size first, or a pooled sprite would be scaled from what its last
    // use left. A picture of 100 x 50 at 0.5 becomes 50 x 25, on a background of 60 x 30.
    sprImage->MakePixelPerfect();
    sprImage->SetSize(int(float(sprImage->Width()) * param.sprScale), int(float(sprImage->Height()) * param.sprScale));
    Color color = ColorTable::GetColor(param.bgColor);
    if (param.hideBg) color.a = 0;
    SetBgSize({float(sprImage->Width()) * Room, float(sprImage->Height()) * Room}, color);
}

bool SpeechBalloon::Process(float deltaTime) {
    constexpr float WhileItSpeaks = 0.01f;
    if (!_target || !_followTarget || !_followTarget->gameCamera) return false;
    _stayDuration -= deltaTime;
    // A recording that outlasts the stay holds it at 0.01 or more: with 2 seconds to stay and 3.5
    // of voice, the balloon remains until the voice stops and the last 0.01 has run out.
    if (_voiceHandle && _voiceHandle->IsPlaying()) _stayDuration = std::max(_stayDuration, WhileItSpeaks);
    else _voiceHandle = nullptr;
    return _stayDuration > 0;
}
// Measures anew from the balloon's own position and gives the shift to scaleTween's object. The
// list has to be empty at the start of a frame and pass from balloon to balloon, so that earlier
// ones keep their place.
void SpeechBalloon::StepAside(std::vector<Rect>& taken) {
    const BgConfig* config = FindBgConfig();
    if (!scaleTween || !config || !config->bgBalloon) return;
    const Vec3 at = Object().Position();
    const float width = float(config->bgBalloon->Width()) / UnitsPerWorld, height = float(config->bgBalloon->Height()) / UnitsPerWorld;
    const Rect box{at.x - width / 2, at.y, width, height};
    Vec3 way;
    if (const HudRoot* hud = HudRoot::Instance()) {
        way = hud->WayOut(box);
    } else if (HudSight sight; sight.Look(GetWorld(), Object().Layer())) {  // on the road, below its buttons and beside what there is to do
        constexpr float Header = 80 / UnitsPerWorld;
        constexpr Vec2 ToDo{430 / UnitsPerWorld, 150 / UnitsPerWorld};
        Vec2 seen = sight.Inside({box.x, box.y, width, height + Header});
        const Rect picture = sight.Picture();
        // If its top would reach into the upper 150 units of the picture, its left edge is kept at
        // least 430 units from the left.
        if (seen.y + height > picture.y + picture.height - ToDo.y) seen.x = std::max(seen.x, picture.x + ToDo.x);
        way = {seen.x - box.x, seen.y - box.y, 0};
    }
    constexpr float Gap = 4 / UnitsPerWorld;
    Rect seen{box.x + way.x, box.y + way.y, width, height};
    // One pass is enough because the list is sorted by lower edge: a lift can only run into boxes
    // that come later. With a height of 30 at 0, boxes at 10 to 40 and 42 to 72 and a gap of 4, it
    // goes to 44 and then to 76.
    for (const Rect& other : taken)  // from below to above
        if (seen.x < other.x + other.width && other.x < seen.x + width && seen.y < other.y + other.height && other.y < seen.y + height)
            seen.y = other.y + other.height + Gap;
    way.y = seen.y - box.y;
    // Goes in before the first box that lies higher, which keeps the order that the loop above
    // relies on.
    taken.insert(std::ranges::find_if(taken, [&](const Rect& other) { return other.y > seen.y; }), seen);
    scaleTween->Object().SetPosition(at + way);
    if (tail) tail->Object().SetActive(HasTail() && way == Vec3{});  // it would point at nobody
}
float SpeechBalloon::Shrink() {
    if (!scaleTween) return 0;
    scaleTween->PlayBackward();
    return scaleTween->delay + scaleTween->seconds;
}
void SpeechBalloon::OnFinished() {
    // Emptied before the call, so the callback is heard once at most, even if it leads back here.
    if (const Callback callback = std::exchange(_finishCallback, nullptr)) callback(*this);
}

// ---- all of them ----

template <class Goes>
void SpeechBalloonManager::RemoveIf(Goes goes) {
    // Runs backwards, so that an erase doesn't shift those still to be looked at. The Ref is
    // copied because erase ends the one in the list. Once erased, a balloon no longer counts for
    // IsSpeaking, Spawn or StepAside while it shrinks.
    for (size_t i = _balloons.size(); i-- > 0;) {
        const Ref<SpeechBalloon> balloon = _balloons[i];
        if (balloon && !goes(*balloon)) continue;
        _balloons.erase(_balloons.begin() + ptrdiff_t(i));
        if (balloon) GetWorld().Start(*this, Hide(balloon));
    }
}

SpeechBalloon* SpeechBalloonManager::Spawn(const SpeechBalloonParam& param) {
    const GameObject* anchor = AnchorOf(param);
    // One over each head, and in a fight only one at all: the last word counts, but for calls.
    const bool isOfFight = param.bgType != SpeechBalloonBgType::Normal;
    if (isOfFight && !param.isCall && std::ranges::any_of(_balloons, [](const auto& other) { return other && other->IsCall(); }))
        return nullptr;
    RemoveIf([anchor, isOfFight](const SpeechBalloon& other) {
        // The test of anchor keeps a null one from matching balloons whose target is gone.
        return (anchor && other.Target() == anchor) || (isOfFight && other.IsOfFight());
    });
    const UICamera* camera = GetWorld().Service<UISystem>().CameraOf(LayerUi);
    GameObject* object = camera ? UISpawnPool::Spawn(UILoader::LoadPrefab("Ui/Prefab/SpeechBalloon"), &camera->Object()) : nullptr;
    SpeechBalloon* balloon = object ? object->Get<SpeechBalloon>() : nullptr;
    if (balloon) _balloons.push_back(balloon);
    return balloon;
}

SpeechBalloon* SpeechBalloonManager::Show(SpeechBalloonParam param, SpeechBalloon::Callback callback, SpeechBalloon::TextSetter setText) {
    // Exactly one of speaker and followTransform must be set. These refusals come before Spawn,
    // because Spawn sends other balloons away.
    if (!ModeLook::Current().shouldShowSpeechBalloon || bool(param.speaker) == bool(param.followTransform) || param.msg.empty())
        return nullptr;
    if (param.speaker && !FogOfWar::VisibleManager::ShowsToPlayer(*param.speaker)) return nullptr;
    SpeechBalloon* balloon = Spawn(param);
    if (!balloon) return nullptr;
    // Only without a setter: words that are to be shown as typed stay so even if they happen to
    // equal a key.
    if (!setText && Localizer::Contains(param.msg)) param.msg = Localizer::LT(param.msg);
    balloon->Show(param, std::move(callback), setText);
    return balloon;
}
SpeechBalloon* SpeechBalloonManager::ShowSprite(const SpeechBalloonParam& param, SpeechBalloon::Callback callback) {
    if (!ModeLook::Current().shouldShowSpeechBalloon || bool(param.speaker) == bool(param.followTransform) || !param.atlas ||
        param.sprName.empty())
        return nullptr;
    SpeechBalloon* balloon = Spawn(param);
    if (balloon) balloon->ShowSprite(param, std::move(callback));
    return balloon;
}

void SpeechBalloonManager::RemoveAllBalloons() {
    RemoveIf([](SpeechBalloon&) { return true; });
}
bool SpeechBalloonManager::IsSpeaking(const IActor& actor) const {
    return std::ranges::any_of(_balloons, [&actor](const auto& balloon) { return balloon && balloon->Speaker() == &actor; });
}
void SpeechBalloonManager::RemoveBalloonsByActor(const IActor* actor) {
    // Without this check, null would match the balloons that stand over objects and have no
    // speaker.
    if (actor) RemoveIf([actor](const SpeechBalloon& balloon) { return balloon.Speaker() == actor; });
}

Routine SpeechBalloonManager::Hide(Ref<SpeechBalloon> balloon) {
    // Waits in unscaled time, so a slowed game doesn't draw out the shrinking. The balloon may be
    // gone after the wait or after its own callback, hence the two checks.
    co_await UnscaledSeconds(balloon->Shrink());
    if (!balloon) co_return;
    balloon->OnFinished();
    if (balloon) UISpawnPool::Despawn(&balloon->Object());
}

void SpeechBalloonManager::OnUpdate() {
    // In the dark around a great moment only those are heard whom it concerns. In a rest one looks at the fight, and nobody speaks.
    const bool isDark = HudRoot::Instance() && HudRoot::Instance()->IsDark();
    const bool rests = PlayerController::HasInstance() && PlayerController::Instance().ControlState() == ControlState::Paused;
    _taken.clear();
    for (const Ref<SpeechBalloon>& balloon : _balloons) {
        UIPanel* panel = balloon ? balloon->Object().Get<UIPanel>() : nullptr;
        const IActor* speaker = panel ? balloon->Speaker() : nullptr;
        if (balloon) balloon->StepAside(_taken);
        const bool isHeard = !rests && (!isDark || !speaker || ActorManager::Instance().IsInFocusTime(*speaker));
        // Alpha only: an unheard balloon keeps its place, and its time runs on.
        if (panel) panel->SetAlpha(isHeard ? 1.0f : 0.0f);
    }
    const float seconds = GetWorld().Clock().delta;
    const bool isScene = CutsceneEventManager::IsPlaying();  // what was said in the fight isn't part of it
    // Process takes time off its balloon, so this has to stay its one call in a frame.
    RemoveIf([seconds, isScene](SpeechBalloon& balloon) { return !balloon.Process(seconds) || (isScene && balloon.IsOfFight()); });
}

}  // namespace game
