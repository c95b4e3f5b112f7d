#pragma once

#include "battle/rules/actor/IActor.h"
#include "core/Singleton.h"

namespace game {

/// A spot of the stage that some are told to go for as if somebody stood there. It never falls.
class FragPoint : public IActor {
    COMPONENT(FragPoint, IActor)
public:
    FragPoint();
    void DestroyActor(float) override {}
};

/// Where a stage wants one. Tactics ask for it by number, from 1 on.
class CreateFragPoint : public Component {
    COMPONENT(CreateFragPoint, Component)
public:
    int32_t id = 0;

protected:
    void OnCreate() override;
};

class FragPointManager : public Component, public Singleton<FragPointManager> {
    COMPONENT(FragPointManager, Component)
public:
    static constexpr const char* ObjectName = "~FragPointManager";
    static constexpr bool DiesWithItsScene = true;

    /// The first one keeps a number given twice.
    static void Register(int32_t id, FragPoint& point) { Instance()._fragPoints.emplace_back(id, &point); }
    static IActor* Find(int32_t id);

private:
    std::vector<std::pair<int32_t, Ref<FragPoint>>> _fragPoints;
};

}  // namespace game
