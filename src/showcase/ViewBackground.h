#pragma once

#include "battle/rules/actor/Character.h"
#include "engine/object/Asset.h"
#include "engine/object/Tween.h"
#include "engine/scene/SceneCamera.h"

namespace engine {
struct TextureAsset;
}

namespace game {

struct ActorSchema;

struct ViewBgConfig {
    String key;
    AssetRef<TextureAsset> tex;
    static const RecordType Type;
};

/// Fills a camera's picture behind everything else, whatever the camera does, and can blend from one picture to another.
///
/// What doesn't fit of a picture is cut off at both sides alike. A camera that lies on its side sees it upright all the same.
class ViewBackdrop : public Drawable {
    COMPONENT(ViewBackdrop, Drawable)
public:
    Ref<SceneCamera> camera;

    void SetPictures(Ptr<TextureAsset> base, Ptr<TextureAsset> blend);
    void SetBlend(float value) { blendValue = value; }  // 0: the base picture, 1: the other
    float Blend() const { return blendValue; }
    /// The middle part of a picture that fills a frame. Shapes are width by height.
    static Rect VisiblePart(float frameAspect, float pictureAspect);

    void Collect(SceneItems& items) override;

protected:
    void OnDestroy() override;

private:
    struct Sheet {
        Ptr<TextureAsset> picture;
        Material material;
        Mesh mesh;
        float aspect = 0;  // of the frame that the mesh was made for
    };
    void Fit(Sheet& sheet, float aspect);

    Sheet base, blend;
    float blendValue = 0;
    Renderer* renderer = nullptr;
};

/// A stage behind a screen: a backdrop, light, cameras, and numbered places where heroes stand.
///
/// While it is on, the cameras of the world behind it rest. Its own ones see only what stands on its layer, LayerShowcase.
class ViewBackground : public Component {
    COMPONENT(ViewBackground, Component)
public:
    // ---- heroes, who belong to the background ----
    /// Null for a place that isn't there and for a hero without a model.
    Character* CreateActor(int32_t i, const Ptr<ActorSchema>& actorSchema, bool showAppear, TeamFlagType teamFlag, int32_t equipPresetIdx);
    void DestroyActor(const Character* actor);
    void ReparentActor(Character& actor, int32_t i);
    void ClearActors();
    void AttachEffectToActor(const String& actorId, const String& effectPath);
    Character* FindActorById(const String& id) const;
    Character* FindActorByRaceType(int32_t raceType) const;
    const List<Ref<Character>>& Actors() const { return _actors; }
    void ShowModels() { SetModelsActive(true); }
    void HideModels() { SetModelsActive(false); }

    SceneCamera* GetCamera(int32_t i) const { return cameras.ValueAt(i).Get(); }
    const List<Ref<SceneCamera>>& GetCameras() const { return cameras; }
    GameObject* GetActorPosition(int32_t i) const { return actorPositions.ValueAt(i).Get(); }

    /// At once, or over the template's time. Pictures change only when both keys are known.
    void ChangeBgMatBlendVlaue(float value, bool force, const String& baseTextureKey, const String& blendTextureKey);

    /// Several places share one stage. The first camera looks on as it is meant to there: `view` is one of the place's own.
    void ShowPlace(const String& place, int32_t view = 0);

    void OnEnter();
    double LastEnteredTime() const { return _lastEnteredTime; }

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    void SetModelsActive(bool on);

    List<Ref<SceneCamera>> cameras;
    List<Ref<GameObject>> actorPositions;
    Ref<ViewBackdrop> bgRenderer;
    String lightOfPlace;  // lit and graded as this place is
    float bgMatBlendDuration = 0.5f;
    List<Ptr<ViewBgConfig>> bgConfigs;

    List<Ref<Character>> _actors = Empty;
    TweenHandle _ltBgMatBlendValue;
    double _lastEnteredTime = 0;
};

}  // namespace game
