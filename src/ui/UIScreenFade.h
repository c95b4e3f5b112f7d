#pragma once

#include "core/Game.h"
#include "engine/base/Ptr.h"
#include "engine/object/Component.h"
#include "engine/object/Tween.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UITexture;
struct TextureAsset;
}  // namespace engine

namespace game {

/// A label that shows a percentage in its own words.
struct ProgressLabelConfig {
    String fmt = "{0}%";
    Ref<UILabel> label;
    static const RecordType Type;
};

/// Covers the whole screen while something loads behind it. Fading out covers, fading in uncovers and removes the cover.
class UIScreenFade : public Component {
    COMPONENT(UIScreenFade, Component)
public:
    enum class Type : int32_t { Empty, Simple, Full, SimpleWithProgress };

    static UIScreenFade* Create(Type type, bool keepAcrossScenes);
    void Init(Type type);
    /// A negative duration is the cover's own; 0 is at once. A running fade ends first, its callback included.
    void FadeOut(Func<void()> callback, float seconds, float alpha = 1);
    void FadeIn(Func<void()> callback, float seconds = -1);
    void Cancel();

    void SetBgTexture(const Ptr<TextureAsset>& picture);  // null: black
    void SetActorDesc(int32_t race);                      // who is seen on the picture
    void SetTip(const String& text);
    void SetProgress(float progress);
    void SetErrorMsg(const String& text);
    void ShowDecoration(bool on);

private:
    void Done();
    void SetAlpha(float alpha);

    Ptr<UISwitcherByString> switcherByType;
    float fadeDuration = 0.25f;
    List<Ptr<ProgressLabelConfig>> progressLabelConfigs;
    Ref<UIProgressBar> gaugeProgress;
    Ref<UITexture> texBg;
    Ref<GameObject> decoration;
    Ref<UILabel> labelError, labelBranch, labelTip, labelActorName, labelActorNickname, labelActorDesc;
    TweenHandle _ltDescr;
    Func<void()> _callback;
};

}  // namespace game
