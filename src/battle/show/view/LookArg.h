#pragma once

#include "battle/rules/skill/ActionArg.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/ColorCorrectionEffect.h"

/// Steps of an action that change nothing but what one sees and hears.
namespace game::ActionArg {

struct Effect : Header {
    /// What ends an effect that loops.
    enum class LoopOption : int32_t { CurState, Persistent, LifeTime, BuffKeepTime, MultiState, GradationTime };
    String resourcePath = Empty;
    CostumeResourcePathInfo costumeResourcePathInfo;
    String boneName = Empty;  // on the actor itself where there is no such bone
    bool worldspace = false, follow = false;
    bool useLocalOffset = false, useLocalScale = false, useLocalRotation = false, useWorldRotation = false;
    bool loop = false;
    LoopOption loopOption = LoopOption::CurState;
    List<AnimationStateType> multiStates = Empty;
    float lifeTime = 0;
    int32_t opIdx = 0, gradationIdx = -1;
    Vec3 localOffset, localScale{1, 1, 1}, localRotation, worldRotation;  // degrees
    bool applyChargeGuage = false;                                        // its particles grow with the strength that is gathered
    bool alignParticleDirection = false;                                  // they lie the way he looks
    bool useDissolve = false;
    String dissolveType = "die";
    float dissolveDelay = 0;
    bool useCustomDissolveColor = false;
    Color customDissolveColor{0, 0, 0, 0};  // of its edges while it dissolves; clear: as the table says
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

const EnumType* EnumNames(const Effect::LoopOption*);

struct StopEffect : Header {
    String resourcePath = Empty;
    CostumeResourcePathInfo costumeResourcePathInfo;
    bool immediate = true;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct PlaySound : Header {
    struct Clip {
        String name;
        CostumeResourcePathInfo costumeResourcePathInfo;
        int32_t rate = 100;  // in how many of a hundred times it is heard
        bool loop = false;   // until he does something else
        bool use2D = false;  // the same wherever he is
        static const RecordType Type;
    };
    List<Clip> clips = Empty;  // one of them
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// A great foe's name slides in while he has the camera.
struct ShowNamePlate : Header {
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// One of his bones carries the camera.
struct StartCameraAnimation : Header {
    String boneName;
    float fov = 60;
    bool autoStop = true;
    CameraAnimationType cameraAnimationType = CameraAnimationType::Default;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
struct StopCameraAnimation : Header {
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct SetFoV : Header {
    List<CustomKeyFrame> fov = Empty;  // degrees by seconds
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct SetTimeScale : Header {
    float fadeInDuration = 0, fadeOutDuration = 0, duration = 0, value = 0;
    bool onlyControlActor = true;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// A part of him that isn't seen for a while: until it is shown again, or until he does something else.
struct ShowChild : Header {
    String childName;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
struct HideChild : Header {
    String childName;
    List<AnimationStateType> keepInStates = Empty;
    bool permanent = false;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct ShakeCamera : Header {
    float intensity = 0, decay = 0, duration = 0;
    bool force = false;  // whoever does it
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// A copy in one colour stays behind, in the pose of this moment.
struct CreateAfterImage : Header {
    Color color{1, 1, 1, 0.5f};
    float duration = 0.1f, fadeInDuration = 0.1f, fadeOutDuration = 0.1f;
    float scale = 1, scaleDuration = 0;  // the size to which it grows
    int32_t scaleTweenType = 0;
    Vec3 offset;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// Lights the edges for a moment.
struct Rim : Header {
    int32_t type = 0;  // 0 or 1; others light nothing
    float duration = 0;
    float r = 0, g = 0, b = 0, a = 0;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct SetEmissionPower : Header {
    float from = 0, to = 0, duration = 0;
    int32_t tweenType = 0;
    bool pingpong = false;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct SetScale : Header {
    float scale = 0;
    float fadeInDuration = 0, duration = 0, fadeOutDuration = 0;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct ShowShadow : Header {
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
struct HideShadow : Header {
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// Other colours for the whole picture.
struct ColorCorrection : Header {
    int32_t lutTextureIndex = 0, maskTextureIndex = -1;  // in the ShaderConfigTable
    float blendAmount = 0;                               // what is left of the picture's own colours
    float fadeInDuration = 0.5f, fadeOutDuration = 0.5f, duration = 1;
    bool forcePlay = false;  // nothing is seen without it
    ColorCorrectionCameraType targetCameraType = ColorCorrectionCameraType::Main;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

}  // namespace game::ActionArg
