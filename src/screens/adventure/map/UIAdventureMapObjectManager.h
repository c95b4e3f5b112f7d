#pragma once

#include "engine/object/Template.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "ui/UIInfo.h"

namespace engine {
class UITexture;
class UIWidget;
}  // namespace engine

namespace game {

class UIAdventureMapRoad;
class UIWorldPointInfo;

struct UIAdventureMapPointSource {
    enum class PointType : int32_t { Chapter, SubQuest, Portal, SpecialQuest, Areal };
    int32_t areaId = 0;
    PointType type = PointType::Chapter;
    int32_t pointNumber = 0;       // among those of its kind that are shown, from 1
    game::Quest* quest = nullptr;  // null for a portal
    Ptr<Entity> entity;
};

/// A sign on the map: a lamp, somebody with a wish, a gate. A touch leads there.
class UIAdventureMapPoint : public UIInfo<UIAdventureMapPointSource> {
    COMPONENT(UIAdventureMapPoint, UIInfo<UIAdventureMapPointSource>)
    /// Title has the number, Name is without it; Place is the lamp, or who stands there.
    LAYOUT_ASKS((None, Title = 10, Name, Place), (Always, TypeLamp = 1, TypeSubQuest, TypePortal, TypeSpecialQuest, StateLock = 10,
                                                  StateOpen, StateNext, IsAsked = 30, IsUnderWay, IsDone, IsFollowed))
public:
    using PointType = UIAdventureMapPointSource::PointType;
    enum class PointStat : int32_t { Hide, Lock, Open, Next };

    PointStat Stat() const { return stat; }
    PointStat GetStat(int32_t areaId) const;
    void OnClickPoint();
    /// The quest's page; of a lamp that burns the way into its battle, to fight there once more.
    void ShowDetails();

protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;
    /// Of a lamp that burns; null: it is none.
    Ptr<WorldPointSchema> WonLamp() const;

    Ref<UIWorldPointInfo> pointInfo;  // of such a lamp

    PointStat stat = PointStat::Hide;
};

/// The picture of a field, and where on it a place of the field lies.
class UIAdventureMapTexManager : public Component {
    COMPONENT(UIAdventureMapTexManager, Component)
public:
    void ShowArea(int32_t areaId);
    /// From the middle, in shares of the picture's half width and half height.
    Vec2 Convert(Vec3 place) const;

    // How the pictures were taken: from the south, so far away that everything has one scale, at the middle of the field.
    float texGenCameraAngle = 43;  // looking down
    float texGenCameraSize = 32;   // half of what is seen from top to bottom

private:
    Ref<UITexture> texture;
    String picture = Empty;  // its path, with {0} for the area
    int32_t texAreaId = -1;
};

/// What stands on the map, and where the party is. Keeps up with both as long as it is seen.
class UIAdventureMapObjectManager : public Component {
    COMPONENT(UIAdventureMapObjectManager, Component)
public:
    void Refresh(const UIAdventureMapContextSource& source);
    void Step();
    bool HasQuests() const { return hasQuests; }  // not only gates
    /// Sets out for the one that is shown large, or stops.
    void WalkToChosen();

protected:
    void OnDisable() override { Clear(); }

private:
    using PointType = UIAdventureMapPointSource::PointType;
    void Clear();
    void Add(PointType type, Quest* quest, const Ptr<Entity>& entity);
    void AddInterlude();
    void AddSpecialQuests();
    void Choose();
    bool GetEntityMapPosition(const Entity& entity, Vec3& position) const;
    Vec3 OnMap(Vec3 place) const;
    void PutApart();
    Vec3 PlaceForWords() const;
    void ShowParty();
    void ShowRoadAhead();

    Ref<UIAdventureMapTexManager> texManager;
    Ref<UIWidget> anchorWidget;  // 16 to 9, as high as the picture
    AssetRef<const Template> pointPrefab;
    Ref<GameObject> playerObject;
    Ref<UITexture> texPlayer;
    Ref<UIAdventureMapRoad> roadAhead;
    Ref<UIAdventureMapPoint> infoChosen;  // says where the next way leads
    Ref<GameObject> buttonWalk;

    UIAdventureMapContextSource _source;
    List<Ref<UIAdventureMapPoint>> points;
    Ref<UIAdventureMapPoint> _chosen;  // the one that is shown large
    int32_t numbers[5] = {};
    bool hasQuests = false;
};

}  // namespace game
