#pragma once

#include "core/Singleton.h"
#include "engine/model/Figure.h"

namespace game {

class AfterImageEffect;
class IActor;
namespace ActionArg {
struct CreateAfterImage;
}

/// Keeps after-images by what made them, so that the next one needs no new object. Where no camera looks there are none.
class AfterImageEffectLoader : public Component, public Singleton<AfterImageEffectLoader> {
    COMPONENT(AfterImageEffectLoader, Component)
public:
    static constexpr const char* ObjectName = "~AfterImageLoader";

    static void Create(const String& guid, IActor& actor, const ActionArg::CreateAfterImage& how);
    static void Destroy(AfterImageEffect& effect);

private:
    std::vector<Ref<AfterImageEffect>> _effects;  // idle
};

/// A copy of an actor's body in one colour, in the pose that the body had. It comes, stays and fades at its place.
class AfterImageEffect : public Component {
    COMPONENT(AfterImageEffect, Component)
public:
    String Guid;
    void Play(IActor& actor, const ActionArg::CreateAfterImage& how);
    void SetColor(Color color, float opacity);
};

}  // namespace game
