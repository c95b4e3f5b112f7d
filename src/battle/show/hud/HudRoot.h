#pragma once

#include "battle/show/hud/FloatingText.h"
#include "battle/show/hud/HudSight.h"
#include "data/LayoutRecords.h"
#include "engine/base/PerWorld.h"

namespace engine {
class UIWidget;
}

namespace game {

class ActorHud;
class IActor;

/// What the interface shows in the world itself: health and names, numbers and words. Any scene with fighters may have one.
class HudRoot : public Component {
    COMPONENT(HudRoot, Component)
public:
    /// The present scene's, or null.
    static HudRoot* Instance();
    /// Everything at once; time goes on for what isn't seen.
    void SetShown(bool on);
    /// Lists, strips and buttons: nothing of the world is seen over or behind them while they are there. Layouts name them by a HudCover.
    static void AddCover(UIWidget* widget);
    /// Where they are, in the interface's world.
    const std::vector<Rect>& Covered() const { return covered; }
    /// 1 away from them, 0 there, as a place of the interface.
    float Clear(Vec3 place) const;
    /// By how much a box of the interface has to move to be seen whole beside them.
    Vec3 WayOut(Rect box) const;
    /// How far a place of the world has to go in the picture to be seen beside them, or at all: right and up, as shares of it.
    Vec2 WayIntoSight(Vec3 world) const;

    void Attach(IActor& actor);
    ActorHud* FindHud(const IActor& actor) const;
    const HudSight& Sight() const { return sight; }
    /// Around somebody's great moment.
    bool IsDark() const { return isDark; }
    /// For whom the player's heroes fight.
    static TeamFlagType OwnSide();

    /// `target`: follows it from there; null: stays. `id` above 0: there is one such text on a pile.
    void AddText(const FloatingText::Look& look, const String& text, GameObject* target, Vec3 place, const FloatingText::Pile& pile,
                 int32_t id);
    /// Words over somebody, for players who want them. Looks as HudTextSkinTable says of its kind; a kind without a row isn't shown.
    void AddNotice(std::string_view kind, const String& text, GameObject* target, Vec3 place, float height, int32_t id);
    void RemoveText(const IActor& actor, int32_t id);
    void RestartText(const IActor& actor, int32_t id);

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    FloatingText* FindText(const GameObject* pileOf, int32_t id) const;
    bool IsSaidBeside(const String& text, Vec3 place) const;
    Vec3 FreePlace(Vec3 place, Vec2 room, const GameObject* pileOf) const;
    void Take(FloatingText& text);
    void KeepReadable(float seconds);
    void KeepNamesApart(float seconds);

    static inline PerWorld<Ref<HudRoot>> instance;
    static inline PerWorld<std::vector<Ref<UIWidget>>> covers;  // whichever comes first, they or the scene
    HudSight sight;
    std::vector<Rect> covered;  // in this frame, in the interface's world
    std::vector<Rect> written;  // by the texts
    std::vector<Rect> named;    // where names are read
    std::vector<Ref<ActorHud>> huds;
    std::vector<Ref<FloatingText>> texts, idle;  // in the order in which they came
    bool isDark = false, driftsLeft = false;
};

}  // namespace game
