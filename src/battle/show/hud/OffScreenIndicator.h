#pragma once

#include "battle/show/hud/HudSight.h"
#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"

namespace engine {
class UICamera;
class UISprite;
class UITexture;
class UIWidget;
}  // namespace engine

namespace game {

class IActor;

/// Something that matters to the player and may be out of sight.
class OffScreenEntry {
public:
    virtual ~OffScreenEntry() = default;
    virtual bool IsGone() const = 0;
    virtual bool IsVisible() const = 0;  // to be pointed at, if it is out of sight
    virtual Vec3 Position() const = 0;
    virtual float Height() const { return 1; }
    virtual String PrefabPath() const = 0;
    virtual void OnAttach(class OffScreenIndicator&) const {}
    virtual const IActor* Whom() const { return nullptr; }  // when it is a fighter
};

/// An arrow at the edge of the field, with a face.
class OffScreenIndicator : public Component {
    COMPONENT(OffScreenIndicator, Component)
public:
    void SetActor(const IActor& actor, bool isFriend);
    /// Where on the picture's edge something is shown that lies at `share` (y down). What is behind the camera is mirrored.
    static Vec2 OnBorder(Vec2 share, bool isBehind);
    void Point(Vec3 place, Vec2 way);
    void SetAlpha(float alpha);
    /// The farther away somebody is, the smaller.
    void SetDistance(float distance);
    /// The hero who is led has set his mind on him.
    void ShowLock(bool isMeant);

private:
    Ref<GameObject> anchor;     // turns
    Ref<GameObject> lockOnObj;  // a mark that doesn't
    Ref<UISprite> sprite;
    Ref<UITexture> texPortrait;
    Ref<UIWidget> widgetFade;
};

/// Points at enemies and friends whom the picture doesn't show. Others register their own entries: on the road there are only those.
class OffScreenIndicatorManager : public Component {
    COMPONENT(OffScreenIndicatorManager, Component)
public:
    static OffScreenIndicatorManager* Instance() { return instance.Get(); }
    void SetActive(bool on) { isActive = on; }
    void Add(std::unique_ptr<OffScreenEntry> entry);
    void Remove(const OffScreenEntry& entry);

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    struct Shown {
        std::unique_ptr<OffScreenEntry> entry;
        Ref<OffScreenIndicator> indicator;
        float alpha = 0;
        int edge = 0;  // of the field: left, right, above, below
        Vec2 at, way;  // in units of the screen
    };
    void Update(Shown& shown, const HudSight& sight, Vec2 size, bool mayShow);
    /// Those at one edge beside each other, and none under the stick.
    void Spread(int edge, Vec2 size, Vec2 stick);
    void KeepCorners();

    static inline PerWorld<Ref<OffScreenIndicatorManager>> instance;
    Vec4 margins{236, 92, 156, 110};  // units that the field leaves: left, above, right, below
    Vec2 besideList{60, 364};         // at the left, below the list of heroes, there is room up to here
    Vec2 buttons{360, 320};           // the corner of the player's buttons, from the lower right
    Vec2 upperLeft, upperRight;       // corners that belong to others
    std::vector<Shown> entries;
    std::vector<Shown*> row;
    bool isActive = true, pointsAtFighters = true;
    HudSight ownSight;  // where no battle's interface looks
};

}  // namespace game
