/*
 * Builds a screen cover from a prefab and tweens the alpha of its panel. Both directions share one
 * tween handle and one pending callback: a new fade first goes through Cancel, which stops the old
 * tween and runs its callback, while a tween that gets to its end goes through Done. Fading in
 * ends by destroying the topmost ancestor of the cover, so callers must let go of it then. The
 * setters fill picture, texts and progress, and do without parts that the prefab leaves unset.
 */
#include "ui/UIScreenFade.h"

#include "account/hero/ActorDescTool.h"
#include "core/VantorHelper.h"
#include "data/tables/TextureTables.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"

namespace game {

RECORD(ProgressLabelConfig, fmt, label)
MEMBERS(UIScreenFade, switcherByType, fadeDuration, progressLabelConfigs, gaugeProgress, texBg, decoration, labelError, labelBranch,
        labelTip, labelActorName, labelActorNickname, labelActorDesc)

UIScreenFade* UIScreenFade::Create(Type type, bool keepAcrossScenes) {
    World& world = Application::Instance()->GetWorld();
    const Ptr<const Template> prefab = UILoader::LoadFromResource("_Prefab/LoginScreenFade");
    if (!prefab) return nullptr;
    GameObject& object = prefab->Instantiate(world);
    if (keepAcrossScenes) world.Keep(object);
    // The cover may stand anywhere below the prefab's root. Without one the whole instance is
    // destroyed, so that nothing stays behind in the world.
    UIScreenFade* fade = object.GetInChildren<UIScreenFade>(true);
    if (!fade) {
        object.Destroy();
        return nullptr;
    }
    // Invisible at first: nothing is covered until FadeOut raises the alpha.
    fade->SetAlpha(0);
    fade->Init(type);
    return fade;
}

void UIScreenFade::Init(Type type) {
    // Indexed by the value of Type, so the order must follow the enum: SimpleWithProgress is 3 and
    // takes the fourth name. The names must also match the values in the prefab's switcher.
    static constexpr const char* Names[] = {"Empty", "Simple", "Full", "SimpleWithProgress"};
    if (gaugeProgress) gaugeProgress->Object().SetActive(false);
    for (const Ref<UILabel>& label : {labelError, labelTip, labelActorName, labelActorNickname, labelActorDesc, labelBranch})
        if (label) label->Object().SetActive(false);
    if (switcherByType) switcherByType->Switch(Names[int(type)]);
}

void UIScreenFade::SetAlpha(float alpha) {
    if (UIPanel* panel = Object().Get<UIPanel>()) panel->SetAlpha(alpha);
}

void UIScreenFade::Cancel() {
    // Taken out of the field before it runs, so a callback that calls Cancel again finds nothing
    // and isn't run twice.
    const Func<void()> callback = std::exchange(_callback, nullptr);
    GetWorld().GetTweens().Cancel(_ltDescr);
    if (callback) callback();
}

void UIScreenFade::Done() {
    // The handle is cleared before the callback runs. The callback may begin another fade, whose
    // handle must not be wiped afterwards.
    _ltDescr = {};
    if (const Func<void()> callback = std::exchange(_callback, nullptr)) callback();
}

void UIScreenFade::FadeOut(Func<void()> callback, float seconds, float alpha) {
    if (seconds < 0) seconds = fadeDuration;
    Cancel();
    Object().SetActive(true);
    // Without a tween the callback runs at once and is never stored, so a later Cancel can't run
    // it a second time.
    if (seconds <= 0) {
        SetAlpha(alpha);
        if (callback) callback();
        return;
    }
    const UIPanel* panel = Object().Get<UIPanel>();
    _callback = std::move(callback);
    // Starts at the panel's present alpha, so a cover caught half-way doesn't jump: from 0.4 it
    // goes to 1, and takes the full duration for it.
    _ltDescr = GetWorld().GetTweens().Run(&Object(), panel ? panel->Alpha() : 0, alpha,
                                          {.seconds = seconds, .clock = TweenClock::Unscaled, .done = [this] { Done(); }},
                                          [this](float a) { SetAlpha(a); });
}

void UIScreenFade::FadeIn(Func<void()> callback, float seconds) {
    if (seconds < 0) seconds = fadeDuration;
    Cancel();
    GameObject* root = &Object();  // the cover stands under a root and a camera of its own
    while (root->Parent()) root = root->Parent();
    // The same order as at the end of the tween: the cover is switched off, the callback runs, and
    // the root goes last, because the cover goes with it.
    if (seconds <= 0) {
        Object().SetActive(false);
        if (callback) callback();
        root->Destroy();
        return;
    }
    const UIPanel* panel = Object().Get<UIPanel>();
    _callback = std::move(callback);
    _ltDescr = GetWorld().GetTweens().Run(&Object(), panel ? panel->Alpha() : 1, 0,
                                          {.seconds = seconds,
                                           .clock = TweenClock::Unscaled,  // whoever pauses what lies beneath must get there
                                           .done =
                                               [this, root] {
        Object().SetActive(false);
        Done();
        root->Destroy();
    }},
                                          [this](float a) { SetAlpha(a); });
}

void UIScreenFade::SetBgTexture(const Ptr<TextureAsset>& picture) {
    if (!texBg) return;
    texBg->SetPicture(picture);
    // A missing picture leaves an opaque black surface; the default colour takes that black away
    // again when a picture comes.
    texBg->SetColor(picture ? Color{} : Color{0, 0, 0, 1});
    if (!picture) return;
    const std::string_view path = picture->path;
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole path is taken.
    // "bg/hero_a.png" becomes "hero_a.png", and the next line cuts it to "hero_a". When the table
    // gives 0, the labels about the hero stay as they are.
    const std::string_view file = path.substr(path.rfind('/') + 1);
    if (const int32_t race = LoadingScreenBgTable::HeroOn(String(file.substr(0, file.rfind('.'))))) SetActorDesc(race);
}
void UIScreenFade::SetActorDesc(int32_t race) {
    Show(decoration, false);  // where somebody stands nothing hangs
    for (const auto& label : {labelActorName, labelActorNickname, labelActorDesc})
        if (label) label->Object().SetActive(true);
    Write(labelActorName, ActorDescTool::GetActorName(race));
    Write(labelActorNickname, ActorDescTool::BuildActorNickname(race));
    Write(labelActorDesc, ActorDescTool::GetLoadingBgActorDesc(race));
}
void UIScreenFade::SetTip(const String& text) {
    if (!labelTip) return;
    // An empty tip hides its label, so a later text has to switch it on again.
    labelTip->Object().SetActive(!text.empty());
    labelTip->SetText(text);
}
void UIScreenFade::SetProgress(float progress) {
    if (gaugeProgress) {
        gaugeProgress->Object().SetActive(true);
        gaugeProgress->Set(progress);
    }
    // Cut, not rounded: 0.759 shows as 75, and 100 appears only when progress reaches 1.
    const std::string percent = std::to_string(int(progress * 100));
    for (const auto& config : progressLabelConfigs) {
        if (!config || !config->label) continue;
        // Works on a copy, so the format keeps its placeholder for the next call. Only the first
        // "{0}" is replaced: "{0}%" becomes "75%". A format without it is shown as it is.
        std::string text = config->fmt;
        if (const size_t at = text.find("{0}"); at != std::string::npos) text.replace(at, 3, percent);
        config->label->SetText(text);
    }
}
void UIScreenFade::SetErrorMsg(const String& text) {
    if (!labelError) return;
    // Unlike the tip, an empty text doesn't hide this label; within this class only Init switches
    // it off.
    labelError->Object().SetActive(true);
    labelError->SetText(text);
}
void UIScreenFade::ShowDecoration(bool on) { Show(decoration, on); }

}  // namespace game
