#pragma once

#include "battle/rules/fort/GuildFortressUnit.h"
#include "core/Singleton.h"

namespace game {

struct GuildWarFortressSchema;
struct GuildWarSeasonData;

/// The fort that is furnished: each of its rooms is a grid of its own, and holds only so many of each kind.
class GuildFortress : public Component, public Singleton<GuildFortress> {
    COMPONENT(GuildFortress, Component)
public:
    static constexpr const char* ObjectName = "~GuildFortress";
    static constexpr bool DiesWithItsScene = true;

    /// Puts everybody up, in place of those who stood there. What isn't known any more is left out.
    void Load(const GuildWarFortressSchema& fortress);
    /// He holds no squares yet. Null: there is no room, or no figure for him. `fights`: he has a mind.
    static GuildFortressUnit* CreateUnit(const Ptr<const GuildFortressUnitContext>& context, Vec3 position, float angle, bool fights);

    // ---- how many of a kind are in the room there; before a fort is loaded it is full ----
    int32_t GetMaxPopulation(GuildFortressUnitCategoryType category) const;  // -1: as many as one likes
    static int32_t GetPopulation(GuildFortressUnitCategoryType category, Vec3 position);
    bool IsOverPupulation(GuildFortressUnitCategoryType category, Vec3 position) const;
    bool IsMaxPupulation(GuildFortressUnitCategoryType category, Vec3 position) const;

protected:
    void OnStart() override;

private:
    const GuildWarSeasonData* _data = nullptr;
};

/// Where somebody comes into a room who attacks it.
class GuildFortressAreaEntryPoint : public Component {
    COMPONENT(GuildFortressAreaEntryPoint, Component)
public:
    int32_t areaId = 0, index = 0;

    void AddActor(IActor& actor) { _actors.emplace_back(&actor); }
    /// Nobody stands there, or he himself.
    bool IsEmpty(const IActor* actor) const;

private:
    std::vector<Ref<IActor>> _actors;
};

/// What one looks at to see a whole room.
class GuildFortressAreaCameraPoint : public Component {
    COMPONENT(GuildFortressAreaCameraPoint, Component)
public:
    int32_t areaId = 0;
};

}  // namespace game
