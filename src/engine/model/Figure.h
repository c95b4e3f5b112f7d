#pragma once

#include "engine/model/Animator.h"
#include "engine/object/Asset.h"
#include "engine/scene/SceneCamera.h"

namespace engine {

/// A model in a costume, as the graphics card has it. Figures share it, and it stays while somebody holds it.
struct FigureMeshes;
/// What the first sight of such a figure would have to wait for.
Ptr<const FigureMeshes> MakeFigureMeshes(World& world, Renderer& renderer, const Ptr<const Model>& model, int32_t costume);

/// Shows a model on its object, in the pose of the Animator beside it (made when there is none).
///
/// Bones that others follow ("Bone001 Spine", "hand R" ...) are children of the object and move with the figure, drawn or not:
/// effects hang on them, shots start there. While the child "hips" is switched off, nothing of the figure shows.
class Figure : public Drawable {
    COMPONENT(Figure, Drawable)
public:
    AssetRef<const Model> model;    // for templates; later changes go through SetModel
    int32_t costume = 0;            // and SetCostume
    Material look;                  // of all parts: tint, flash, rim, dissolving ...
    Vec3 sway;                      // drawn so far beside its place: it trembles, and nothing else moves
    float turn = 0;                 // degrees: drawn turned so far from where it looks, and nothing else turns
    Color outline{0, 0, 0, 0};      // the flat shape that is seen through what stands still before it; clear: none
    bool followsWhenAsked = false;  // where no camera looks, bones are only placed for whoever calls PlaceBones

    const Model* GetModel() const { return shown.get(); }
    void SetModel(Ptr<const Model> value);
    void SetCostume(int32_t number);
    bool HasFacial(std::string_view name) const { return shown && Wears().FindFacial(name); }
    /// Another expression; without a name the face that it always has.
    void ChangeFacial(std::string_view name);
    void Hold(Held value);

    Animator& GetAnimator();
    /// In the world. An unknown name gives the object's own place.
    Vec3 SocketPosition(std::string_view socket);
    /// Brings the children for bones to where they are now. Animator::Step does it.
    void PlaceBones();
    bool IsFollowed() const;

    void Collect(SceneItems& items) override;

protected:
    void OnCreate() override;

private:
    friend class FigureCopy;
    struct Follower {
        Ref<GameObject> object;
        int bone;
    };

    void MakeFollowers();
    void Pose();
    void AddSpot(SceneItems& items) const;
    const Costume& Wears() const { return shown->CostumeOf(costume); }

    Ptr<const Model> shown;
    String facial;
    Held held;
    Ref<Animator> animator;
    std::vector<Follower> followers;
    uint64_t followed = 0;  // bones that they need, by bit
    Ref<GameObject> hips;
    Ptr<const FigureMeshes> meshes;
    std::vector<Mat4> bones;
    uint32_t posed = 0, placed = 0;  // versions of the player for which bones and followers stand
    Material soft;                   // `look` without shadow
    Material shape;                  // of the outline
};

/// A figure's body as it stood at one moment. It stays so, whatever the figure does later.
class FigureCopy : public Drawable {
    COMPONENT(FigureCopy, Drawable)
public:
    Material look;

    void Take(Figure& figure);
    void LetGo();  // shows nothing, and keeps no model in memory
    void Collect(SceneItems& items) override;

private:
    Ptr<const Model> shown;
    int costume = 0;
    Ptr<const FigureMeshes> meshes;
    std::vector<Mat4> bones;
};

}  // namespace engine
