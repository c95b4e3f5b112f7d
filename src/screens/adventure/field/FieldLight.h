#pragma once

#include "core/Singleton.h"
#include "engine/scene/SceneCamera.h"

namespace game {

/// The road lies in the dark. Where a lamp burns, the field has its own light back; elsewhere there is what the company carries.
class FieldLight : public Component, public Singleton<FieldLight> {
    COMPONENT(FieldLight, Component)
public:
    static constexpr const char* ObjectName = "~FieldLight";
    static constexpr bool DiesWithItsScene = true;

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    void ShowLamps(Vec3 party);

    Ref<SceneLighting> _lighting;
    SceneLight _day, _dark;
    float _share = -1;  // of the day; -1: the first frame
};

}  // namespace game
