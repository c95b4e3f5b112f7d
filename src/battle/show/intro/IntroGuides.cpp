/*
 * Carries out the steps that a lesson is made of. ShowMainGuide, ShowSpeech and ShowSpeechBalloon
 * are routines that a script can await one after another, each ending when its words are done
 * with; the others act at once and return. Waits run in unscaled time, so a slowed or halted
 * battle doesn't hold up the lesson. Parts of the interface that are absent are passed over.
 */
#include "battle/show/camera/CameraController.h"
#include "battle/show/intro/IntroTutorial.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "battle/show/speech/Speech.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "battle/show/speech/SpeechConfig.h"
#include "core/VantorHelper.h"
#include "data/HeroRecords.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UITween.h"
#include "sound/VoicePlayer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"
#include "ui/UISlide.h"

// What the lessons of the introductory battle are told with: guides, speech, and marks on what is to be touched.

namespace game {

void IntroTutorial::ContextCommon::Reset() const {
    Show(objMainGuide, false);
    Write(labelMainGuideText, Empty);
    // The main guide vanishes at once, while the sub guide slides out, and only if it is out now.
    if (objSubGuide && objSubGuide->IsActive() && slideSubGuide) slideSubGuide->BeginSlide(false);
}
void IntroTutorial::ContextCommon::SetEdgeGradation(bool value) const {
    for (const auto& slide : slidesEdgeGradation)
        if (slide && slide->SlideIn() != value) slide->BeginSlide(value);
}
// One key names both the voice and the text. It doesn't wait, and the guide stays until Reset or
// another slide takes it away.
void IntroTutorial::ContextCommon::ShowSubGuide(const String& localKey) const {
    VoicePlayer::Instance().Play(VoiceLayer::System, localKey);
    Write(labelSubGuideText, Localizer::LT(localKey));
    if (slideSubGuide) slideSubGuide->BeginSlide(true);
}

void IntroTutorial::LookAt(GameObject* target) {
    // A null target clears the forced one.
    if (CameraController* camera = CameraController::Instance()) camera->ForcedCameraTarget = target;
}

void IntroTutorial::SetEnableHeroListCollider(bool enable) {
    const BattleView* view = BattleView::Instance();
    if (!view) return;
    // Affects only the first collider found in each element of the list.
    for (const auto& element : view->HeroList())
        if (UICollider* collider = element ? element->Object().GetInChildren<UICollider>(true) : nullptr) collider->SetEnabled(enable);
}

// Returns null without a target or a prefab. The mask hangs on the guide, so whoever destroys the
// returned object removes both.
GameObject* IntroTutorial::AttachTouchGuideOn(GameObject* target, float customScaleRate, bool showMask) const {
    GameObject* guide = target ? UILoader::Instantiate("Ui/Prefab/Guide/UIGuideTouch") : nullptr;
    if (!guide) return nullptr;
    // Read before SetParent and written after it, so the result doesn't depend on what attaching
    // does to the scale. Own 1, target 0.5 and a rate of 2 give 1.
    const Vec3 own = guide->LocalScale(), scale = target->LocalScale();
    guide->SetParent(target, true);
    guide->SetLocalPosition({});
    guide->SetLocalScale(Vec3{own.x * scale.x, own.y * scale.y, own.z * scale.z} * customScaleRate);
    Show(guide->FindDeep("string"), false);  // it would run through the words at the picture's upper edge
    if (!showMask) return guide;
    if (GameObject* mask = UILoader::Instantiate("Ui/Prefab/Guide/UIGuideMask")) {
        mask->SetParent(guide, true);
        mask->SetLocalPosition({});
        mask->SetLocalScale(1);
    }
    return guide;
}

// The parameters are taken by value because the routine outlives the call: references could dangle
// after the first wait. With neither kind of input, `done` has to be given, or the wait below
// never ends.
Routine IntroTutorial::ShowMainGuide(String localKey, bool useNext, bool useTouchInput, bool useDragInput, Func<bool()> done,
                                     Ref<GameObject> shown) {
    constexpr float Closing = 0.5f;
    Show(shown, false);
    VoicePlayer::Instance().Play(VoiceLayer::System, localKey);
    Write(common.labelMainGuideText, Localizer::LT(localKey));
    if (common.tweenMainGuideNext) common.tweenMainGuideNext->Object().SetActive(useNext);  // else it would ask for a tap
    Show(common.objMainGuide, true);
    if (common.slideMainGuide) common.slideMainGuide->BeginSlide(true);
    UISoundTable::PlaySound(UISoundType::OpenMoveTutorialPopup);
    co_await UnscaledSeconds(common.mainGuideActiveDelay);
    if (shown) {
        shown->SetActive(true);
        // The rest of the holding time, counted from the opening: with a delay of 0.5 and a
        // holding time of 2 it is 1.5 more. Without something to show this wait falls away.
        co_await UnscaledSeconds(std::max(0.0f, common.mainGuideHoldingTime - common.mainGuideActiveDelay));
    }
    if (useNext && common.tweenMainGuideNext) common.tweenMainGuideNext->PlayFromStart();

    // Shared, since both the handler and the condition of the wait keep hold of it.
    const auto touched = std::make_shared<bool>(false);
    const auto hears = [this, touched](const UITouch&) {
        // The popup is checked first, so a tap meant for it doesn't count as an answer. The
        // exchange lets the sound play once however many touches arrive.
        if (_isOpenedSkipPopup || std::exchange(*touched, true)) return;
        UISoundTable::PlaySound(UISoundType::ClickDetail);
    };
    UISystem& ui = GetWorld().Service<UISystem>();
    // Listening starts only now, so touches made while the guide was opening don't close it.
    const Subscription press = useTouchInput ? ui.AnyPressed.Add(this, hears) : Subscription();
    const Subscription drag = useDragInput ? ui.AnyDragged.Add(this, hears) : Subscription();
    co_await Until([touched, done] { return *touched || (done && done()); });
    // Taken off before the closing, so that the handler isn't called for later touches.
    ui.AnyPressed.Remove(press);
    ui.AnyDragged.Remove(drag);
    Show(shown, false);
    if (common.slideMainGuide) common.slideMainGuide->BeginSlide(false);
    // Gives the slide time to leave before its object is switched off.
    co_await UnscaledSeconds(Closing);
    Show(common.objMainGuide, false);
}

Routine IntroTutorial::ShowSpeech(Ref<IActor> actor, String localKey, bool dontDespawn) {
    if (!actor) co_return;
    const auto finished = std::make_shared<bool>(false);
    SpeechParam param;
    param.type = SpeechType::ModelMini;
    param.race = actor->Parameter().RaceType();
    if (const auto& schema = actor->Parameter().Schema()) param.costume = schema->costume;
    param.localKey = localKey;
    param.waitForInput = true;
    param.dontDespawn = dontDespawn;
    // The callback sets the flag that the wait below looks at. If nothing was shown it might never
    // come, hence the early return.
    if (!SpeechManager::Instance().Show(param, [finished](Speech&) { *finished = true; })) {
        LogError("nobody could say " + localKey);  // and nobody waits for it
        co_return;
    }
    co_await Until([finished] { return *finished; });
}

Routine IntroTutorial::ShowSpeechBalloon(Ref<IActor> actor, String msg, float duration, float delay, bool holdOnFinished) {
    co_await UnscaledSeconds(delay);
    // Checked after the delay, as the speaker may have gone meanwhile.
    if (!actor) co_return;
    const auto finished = std::make_shared<bool>(false);
    SpeechBalloonParam param;
    param.speaker = actor;
    param.msg = msg;
    // Without a positive duration it is worked out from the translated text, while the balloon
    // itself is given the key.
    param.stayDuration = duration > 0 ? duration : SpeechConfig::GetBalloonDurationInBattle(Localizer::LT(msg));
    UISoundTable::PlaySound(UISoundType::Line);
    const bool shows = SpeechBalloonManager::Instance().Show(param, [finished](SpeechBalloon&) { *finished = true; }) != nullptr;
    // Waits only if asked to and if a balloon was really made; otherwise the routine ends while
    // the balloon may still stand.
    if (holdOnFinished && shows) co_await Until([finished] { return *finished; });
}

}  // namespace game
