#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"

namespace engine {
class UIGrid;
class UILabel;
}  // namespace engine

namespace game {

/// A lamp for each group of enemies that is to come, lit one by one. Part of every panel that tells a battle's course.
class UIWaveLamps : public Component {
    COMPONENT(UIWaveLamps, Component)
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Show(int lit, int count);

    Ref<UIGrid> gridWaves;
    List<Ref<GameObject>> waveLamps, waveLights;
    Ref<UILabel> labelWave;
    int shownLit = -1, shownCount = -1;
};

}  // namespace game
