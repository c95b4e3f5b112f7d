#pragma once

#include "battle/rules/actor/IActor.h"
#include "core/Singleton.h"
#include "data/tables/ColorTable.h"
#include "engine/base/Func.h"
#include "engine/object/Routine.h"
#include "sound/SoundHandle.h"

namespace engine {
class Atlas;
class UILabel;
class UISprite;
class UITween;
}  // namespace engine

namespace game {

class UIFollowTarget;

enum class SpeechBalloonBgType : int32_t { Normal, Battle, Special };
const EnumType* EnumNames(const SpeechBalloonBgType*);

/// Words or a picture over somebody's head. One of `speaker` and `followTransform` says over whose.
struct SpeechBalloonParam {
    SpeechBalloonBgType bgType = SpeechBalloonBgType::Normal;
    Ref<GameObject> followTransform;
    Ref<IActor> speaker;
    String localKey;  // of a recording
    String msg;       // words, or their key
    int32_t labelSize = 18;
    ColorType labelColor = ColorType::SpeechBalloon_Text_Normal;
    Ptr<Atlas> atlas;
    String sprName;
    float sprScale = 0;
    float stayDuration = 0;
    float widthOffset = 0, heightOffset = 0;
    float fixedHeight = 0;  // in place of the speaker's own
    bool hideBg = false;
    bool isCall = false;  // what matters now: in a fight nobody else speaks until it is read
    ColorType bgColor = ColorType::SpeechBalloon_Bg_Normal;
};

class SpeechBalloon : public Component {
    COMPONENT(SpeechBalloon, Component)
public:
    using Callback = Func<void(SpeechBalloon&)>;
    /// Puts words on the label in a way of its own: those of other players are shown as they were typed.
    using TextSetter = Func<void(UILabel& label, const String& text)>;

    /// What stands behind the words, one for each kind.
    struct BgConfig {
        SpeechBalloonBgType bgType = SpeechBalloonBgType::Normal;
        Ref<UISprite> bgBalloon;
        Vec2 bgBorder;  // units beside and above the words
        float baselineOffset = 0, alpha = 0.5f;
        static const RecordType Type;
    };

    void Show(const SpeechBalloonParam& param, Callback callback, const TextSetter& setText);
    void ShowSprite(const SpeechBalloonParam& param, Callback callback);
    /// False: it goes.
    bool Process(float deltaTime);
    void OnFinished();
    void Destroy() { _stayDuration = -1; }
    /// Never over lists, strips and buttons, nor half out of the picture, and above those that were there first: it steps aside. `taken` is
    /// where they are.
    void StepAside(std::vector<Rect>& taken);
    /// Gives the seconds that it takes.
    float Shrink();

    bool HasTail() const { return _bgType == SpeechBalloonBgType::Normal; }
    GameObject* Target() const { return _target.Get(); }
    IActor* Speaker() const { return _speaker.Get(); }
    bool IsOfFight() const { return _bgType != SpeechBalloonBgType::Normal; }
    bool IsCall() const { return _isCall; }

private:
    void Init(const SpeechBalloonParam& param, Callback callback);
    BgConfig* FindBgConfig() const;
    void SetBgSize(Vec2 size, Color color);

    Ref<UILabel> label;
    Ref<UISprite> sprImage, tail;
    Ref<GameObject> root;
    Ref<UITween> scaleTween;
    List<Ptr<BgConfig>> bgConfigs;
    float widthOffset = 0, heightOffset = 0.3f;

    SpeechBalloonBgType _bgType = SpeechBalloonBgType::Normal;
    bool _isCall = false;
    float _stayDuration = 0;
    Ref<GameObject> _target;
    Ref<IActor> _speaker;
    Ref<UIFollowTarget> _followTarget;
    Ptr<SoundHandle> _voiceHandle;
    Callback _finishCallback;
};

/// Shows, times and removes balloons: one over each head.
class SpeechBalloonManager : public Component, public Singleton<SpeechBalloonManager> {
    COMPONENT(SpeechBalloonManager, Component)
public:
    static constexpr const char* ObjectName = "~SpeechBalloonManager";

    /// Null: nobody is there to speak, or he has nothing to say. The callback then never hears.
    SpeechBalloon* Show(SpeechBalloonParam param, SpeechBalloon::Callback callback = nullptr, SpeechBalloon::TextSetter setText = nullptr);
    SpeechBalloon* ShowSprite(const SpeechBalloonParam& param, SpeechBalloon::Callback callback = nullptr);
    void RemoveAllBalloons();
    void RemoveBalloonsByActor(const IActor* actor);
    bool IsSpeaking(const IActor& actor) const;

protected:
    void OnUpdate() override;

private:
    SpeechBalloon* Spawn(const SpeechBalloonParam& param);
    /// From the last shown to the first.
    template <class Goes>
    void RemoveIf(Goes goes);
    Routine Hide(Ref<SpeechBalloon> balloon);

    std::vector<Ref<SpeechBalloon>> _balloons;  // in the order of showing
    std::vector<Rect> _taken;                   // where they are in this frame
};

}  // namespace game
