#pragma once

#include "engine/model/Animator.h"
#include "engine/object/Asset.h"
#include "engine/scene/SceneCamera.h"

namespace engine {

/// Shows a model on its object, in the pose of the Animator beside it (made when there is none).
///
/// Bones that others follow ("Bone001 Spine", "hand R" ...) are children of the object and move with the figure, drawn or not:
/// effects hang on them, shots start there. While the child "hips" is switched off, nothing of the figure shows.
class Figure : public Drawable {
    COMPONENT(Figure, Drawable)
public:
    AssetRef<const Model> model;
    int32_t costume = 0;
    Material look;  // of all parts: tint, flash, rim, dissolving ...
    bool castsShadow = true;

    void SetModel(Ptr<const Model> value);
    const Model* GetModel() const { return model.Get().get(); }
    void SetCostume(int32_t number);

    Animator& GetAnimator();
    /// In the world; the object's own place for an unknown socket or bone.
    Vec3 SocketPosition(std::string_view socket);
    /// Brings the children for bones to where they are now: after a jump, or a step by hand.
    void PlaceBones();

    void Collect(SceneItems& items) override;

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnLateUpdate() override;

private:
    struct Meshes;
    void ModelChanged();
    void MakeMeshes(Renderer& renderer);

    struct Follower {
        Ref<GameObject> object;
        int bone;
    };
    std::vector<Follower> followers;
    Ref<Animator> animator;
    Ref<GameObject> hips;
    Ptr<Meshes> meshes;
    std::vector<Mat4> bones;
    uint32_t posed = 0, placed = 0;
    Material soft;  // of parts without shadow
};

}  // namespace engine
