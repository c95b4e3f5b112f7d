/*
 * Lays signs for lamps, quests and gates on the picture of an area, and keeps them, the party's
 * marker and the words about one chosen sign in place. Refresh rebuilds the signs for a source: it
 * sets the picture, gives the old signs back to the pool, adds new ones by context, then the
 * gates, and chooses the sign to recommend. Step closes each Refresh and runs again on every
 * update of the map; it puts the signs where their entities are and then moves apart what would
 * overlap. A sign works out its own state and texts from its source, which carries the quest and
 * the entity.
 */
#include "screens/adventure/map/UIAdventureMapObjectManager.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/RelationManager.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorParameter.h"
#include "battle/rules/actor/IActor.h"
#include "battle/show/screen/PlayerController.h"
#include "core/VantorHelper.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "engine/json/Json.h"
#include "engine/object/Members.h"
#include "engine/scenery/PlaceView.h"
#include "engine/ui/UISprite.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureEntityObject.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/adventure/map/UIAdventureMapRoad.h"
#include "screens/adventure/map/UIWorldPointInfo.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "screens/adventure/quests/UISubQuestDetailPopup.h"
#include "ui/OptionalParts.h"
#include "ui/UISpawnPool.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(UIAdventureMapPoint, pointInfo, labelFormatters, switchers)
METHODS(UIAdventureMapPoint, OnClickPoint, ShowDetails)
MEMBERS(UIAdventureMapTexManager, texGenCameraAngle, texGenCameraSize, texture, picture)
MEMBERS(UIAdventureMapObjectManager, texManager, anchorWidget, pointPrefab, playerObject, texPlayer, roadAhead, infoChosen, buttonWalk)
METHODS(UIAdventureMapObjectManager, WalkToChosen)

namespace {

AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }

}  // namespace

// ---- one sign ----

UIAdventureMapPoint::PointStat UIAdventureMapPoint::GetStat(int32_t areaId) const {
    const UIAdventureMapPointSource& point = *Source();
    const auto location = point.entity->DesiredLocationData();
    // A sign counts only while its entity belongs to the area; if the entity is meant to be
    // elsewhere, or nowhere, the sign hides.
    if (!location || location->areaId != areaId) return PointStat::Hide;
    // Only gates come without a quest. Ready just fills the gap, as their branch does not read the
    // state; the other branches use the quest without a test, so Add must be given one for them.
    const QuestStateType state = point.quest ? point.quest->GetState() : QuestStateType::Ready;
    switch (point.type) {
        case PointType::Chapter:
        case PointType::Areal: {
            if (!AdventureMapUtil::IsNormalQuestOpen(*point.quest)) return PointStat::Lock;
            const auto playing = point.quest->Group().GetPlayingQuestWithState();
            // Next is the quest that its group is playing, until that is completed; other open
            // quests of the group are plain Open.
            return playing.quest == point.quest && playing.state != QuestStateType::Completed ? PointStat::Next : PointStat::Open;
        }
        case PointType::SubQuest: {
            // The flag holds one bit for each state: 4, binary 100, hides the quest in the state
            // with the value 2. The shift binds tighter than the &, so it is done first.
            const bool isHidden = point.quest->Data().hideInQuestBookStateFlag >> int(state) & 1;
            return isHidden || state == QuestStateType::Locked ? PointStat::Hide : PointStat::Open;
        }
        case PointType::Portal:
            return AdventureMapUtil::IsAreaPortalOpen(areaId, *point.entity) ? PointStat::Open : PointStat::Lock;
        case PointType::SpecialQuest:
            // A completed special quest leaves the map, whereas a lamp is never hidden for being
            // completed.
            if (state == QuestStateType::Completed) return PointStat::Hide;
            return state == QuestStateType::Locked ? PointStat::Lock : PointStat::Open;
    }
    return PointStat::Hide;
}

void UIAdventureMapPoint::OnRefresh() {
    if (!Source()) return;
    // stat has to be set before AnswerLayout, because Holds reads it. A hidden sign is only
    // switched off and stays in the manager's list, so the manager must test Stat or IsActive
    // where that matters.
    stat = GetStat(Source()->areaId);
    Object().SetActive(stat != PointStat::Hide);
    AnswerLayout([this](auto value) { return ValueOf(value); }, [this](auto condition) { return Holds(condition); });
    if (!pointInfo) return;
    const Ptr<WorldPointSchema> lamp = WonLamp();
    pointInfo->Object().SetActive(lamp != nullptr);
    if (lamp) pointInfo->SetSource(lamp);
}

FormatValue UIAdventureMapPoint::ValueOf(LabelFormatterValueType value) const {
    const UIAdventureMapPointSource& point = *Source();
    const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
    // A gate answers Name with nothing, and the next step answers its other values with the area
    // behind it. Both must stand before the lines that dereference the quest.
    if (value == LabelFormatterValueType::None || (value == LabelFormatterValueType::Name && !point.quest)) return String(Empty);
    if (!point.quest)
        return StageDescTool::BuildWorldAreaName(AdventureMapUtil::GetAreaPortalInfo(point.areaId, point.entity).targetAreaId);
    if (value == LabelFormatterValueType::Place) return PlaceNameOf(*point.quest);
    if (point.type == PointType::SpecialQuest) return names.GetSpecialQuestHead(&point.quest->Group(), point.quest);
    // Special quests have returned already, so this leaves Chapter and Areal. They give the main
    // quest text for Name and the common title for what else comes this far; a subquest gives the
    // common title for both.
    const bool isOnRoad = point.type != PointType::SubQuest;
    return value == LabelFormatterValueType::Name && isOnRoad ? names.GetMainQuestDesc(*point.quest)
                                                              : names.GetCommonQuestMapPointTitle(*point.quest);
}

bool UIAdventureMapPoint::Holds(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    const PointType type = Source()->type;
    switch (condition) {
        case Always:
            return true;
        case TypeLamp:
            return type == PointType::Chapter || type == PointType::Areal;
        case TypeSubQuest:
            return type == PointType::SubQuest;
        case TypePortal:
            return type == PointType::Portal;
        case TypeSpecialQuest:
            return type == PointType::SpecialQuest;
        case StateLock:
            return stat == PointStat::Lock;
        case StateOpen:
            return stat == PointStat::Open;
        case StateNext:
            return stat == PointStat::Next;
        case IsAsked:
            // Also true for a gate: without a quest it is neither under way nor done.
            return !Holds(IsUnderWay) && !Holds(IsDone);
        case IsUnderWay:
        case IsDone:
            // One expression answers both conditions. Once taken on, a quest in WaitComplete holds
            // for IsDone (true == true), and in another state for IsUnderWay (false == false).
            return Source()->quest && UIQuestChaseSource::IsTakenOn(*Source()->quest) &&
                   (Source()->quest->GetState() == QuestStateType::WaitComplete) == (condition == IsDone);
        case IsFollowed: {
            const Ptr<UIQuestChaseSource>& followed = QuestChaseManager::Instance().Source();
            return followed && Source()->quest && followed->TargetQuest() == Source()->quest;
        }
    }
    return false;
}

// Null stands for a sign that is no lamp, for a team without an adventure, and for a lamp that is
// not yet won. Callers need not tell these apart.
Ptr<WorldPointSchema> UIAdventureMapPoint::WonLamp() const {
    const UIAdventureMapPointSource& point = *Source();
    const Ptr<AdventureSchema>& road = Team().adventure;
    if (!road || !point.quest || !Holds(LabelFormatterConditionType::TypeLamp)) return nullptr;
    // The first related world point with a rank above 0 is taken; one without a rank is passed
    // over, and the search goes on.
    for (const WorldPointRelation& relation : Story().RelationManager().GetWorldPointRelation(*point.quest))
        if (const auto lamp = road->GetWorldPoint(relation.worldPointUid); lamp && lamp->GetRank(0) > 0) return lamp;
    return nullptr;
}

// A won lamp opens its entry popup, a subquest or special quest the quest popup. A lamp that is
// not yet won opens nothing, and neither does a gate, which has no quest.
void UIAdventureMapPoint::ShowDetails() {
    if (!Source() || !Source()->quest) return;
    if (const Ptr<WorldPointSchema> lamp = WonLamp()) {
        UIAdventureEntryPopup::Show(lamp, nullptr, {.movePlayerToWorldPointPosition = true});
        return;
    }
    if (!Holds(LabelFormatterConditionType::TypeLamp)) UISubQuestDetailPopup::Show(*Source()->quest);
}

// For a gate the quest is null, and only the entity says where to go.
void UIAdventureMapPoint::OnClickPoint() {
    if (Source()) AdventureMapUtil::AutoFind_Launch(Source()->quest, Source()->entity);
}

// ---- the picture ----

void UIAdventureMapTexManager::ShowArea(int32_t areaId) {
    // Refresh also comes here when only the tab has changed; the picture is then left as it is.
    if (texAreaId == areaId) return;
    texAreaId = areaId;
    if (texture) texture->SetPicture(Format(picture, areaId));
}

// Turns a place on the field into shares of the picture, 0 in the middle and 1 at the right or
// upper edge. With a camera size of 18 and an angle of 90 degrees, x 48 gives 16 / 32 = 0.5, and z
// 23 at height 0 gives 9 / 18 = 0.5. A greater z lies further down. The settings must be those the
// picture was taken with, or signs drift off what they mark.
Vec2 UIAdventureMapTexManager::Convert(Vec3 place) const {
    constexpr float Middle = 32, Wide = 1.7777778f;
    const float angle = texGenCameraAngle * 0.017453292f;
    const float south = place.z - std::cos(angle) * place.y;  // what is higher is seen further up, as if it stood further away
    return {(place.x - Middle) / (texGenCameraSize * Wide), (Middle - south) * std::sin(angle) / texGenCameraSize};
}

// ---- what stands on it ----

Vec3 UIAdventureMapObjectManager::OnMap(Vec3 place) const {
    // Shares run from the middle to the edge, hence half the widget's size: 0.5 on a width of 1920
    // gives 480.
    const Vec2 share = texManager->Convert(place);
    return {share.x * float(anchorWidget->Width()) / 2, share.y * float(anchorWidget->Height()) / 2, 0};
}

bool UIAdventureMapObjectManager::GetEntityMapPosition(const Entity& entity, Vec3& position) const {
    // An entity that stands on the field is shown where it is at this moment. One without an
    // object there falls back on its desired location; without that, position stays untouched and
    // the result is false.
    if (const AdventureEntityObject* object = AdventureEntityObject::FindEntityObjectById(entity.EntityId())) {
        position = OnMap(object->Object().Position());
        return true;
    }
    const auto location = entity.DesiredLocationData();
    if (!location) return false;
    position = OnMap({location->x, location->y, location->z});
    return true;
}

// A sign may have been destroyed meanwhile, so each Ref is tested before its object goes back to
// the pool. The numbers restart as well, so that the first sign of each type is 1 after every
// Refresh.
void UIAdventureMapObjectManager::Clear() {
    for (const Ref<UIAdventureMapPoint>& point : points)
        if (point) UISpawnPool::Despawn(&point->Object());
    points.clear();
    std::ranges::fill(numbers, 0);
}

void UIAdventureMapObjectManager::Add(PointType type, Quest* quest, const Ptr<Entity>& entity) {
    Vec3 position;
    if (!GetEntityMapPosition(*entity, position)) return;
    GameObject* object = UISpawnPool::Spawn(pointPrefab.Get(), &anchorWidget->Object());
    auto* point = object ? object->Get<UIAdventureMapPoint>() : nullptr;
    if (!point) return;
    // A sign from the pool can bring along the layer, place and scale of its last use, so they are
    // set anew.
    VantorHelper::SetLayer(*object, anchorWidget->Object().Layer());
    object->SetLocalPosition(position);
    object->SetLocalScale(1);
    // The source is set before the sign joins points, because the manager reads Source() of listed
    // signs without a test. The number goes up only here, so an entity without a place, or a
    // failed spawn, leaves no gap in the count.
    point->SetSource(
        std::make_shared<UIAdventureMapPointSource>(UIAdventureMapPointSource{_source.areaId, type, ++numbers[int(type)], quest, entity}));
    points.push_back(point);
}

/// Between two lamps the road may lead to somebody first.
void UIAdventureMapObjectManager::AddInterlude() {
    const QuestGroup* road = Story().QuestManager().GetMainQuestGroup();
    if (!road) return;
    const auto playing = road->GetPlayingQuestWithState();
    if (!playing.quest || playing.state == QuestStateType::Completed) return;
    // The chapter relations may have given this quest a sign already; a second one would lie on
    // top of it.
    if (std::ranges::any_of(points, [&](const auto& point) { return point->Source()->quest == playing.quest; })) return;
    const auto relations = Story().RelationManager().GetEntityAndQuestRelations(*playing.quest);
    if (relations.empty()) return;
    const auto location = relations.front().entity->DesiredLocationData();
    // Only the first related entity is looked at, and only if it belongs in this area. As a
    // Chapter sign it can become Next and be chosen like a lamp.
    if (location && location->areaId == _source.areaId) Add(PointType::Chapter, playing.quest, relations.front().entity);
}

void UIAdventureMapObjectManager::AddSpecialQuests() {
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();
    if (!inn) return;
    // 0 lets every running pack through; with 2, packs of another questPackType are skipped below.
    const int32_t only = AdventureMapGlobalController::Instance().questPackType;
    const auto add = [this](AdventureMapUtil::Relation relation) {
        // The area is taken from the locations in the entity's data, not from where it stands now.
        // GetStat still hides the sign if its desired location lies in another area.
        if (relation && AdventureCoreUtil::GetMajorAreaFromLocationDataArray(relation->entity->Data().locations, 0) == _source.areaId)
            Add(PointType::SpecialQuest, relation->quest, relation->entity);
    };
    for (const SpecialQuestManager::RunningPack& pack : inn->RunningQuestPacks())
        for (const int32_t gid : pack.schema->gids) {
            const QuestGroup* group = Story().QuestManager().GetQuestGroupByGid(gid);
            if (!group || (only != 0 && pack.data->questPackType != only)) continue;
            // A chapter group can get a sign for each of its quests, another group gets at most
            // one for the whole.
            if (group->IsChapter())
                for (const Quest* quest : group->Quests()) add(AdventureMapUtil::GetSpecialQuestRelation(*group, quest));
            else add(AdventureMapUtil::GetSpecialQuestRelation(*group));
        }
}

void UIAdventureMapObjectManager::Refresh(const UIAdventureMapContextSource& source) {
    _source = source;
    texManager->ShowArea(source.areaId);
    Clear();
    switch (source.context) {
        case UIAdventureMapContextSource::Context::Chapter:
            for (const auto* relation : AdventureMapUtil::GetAreaChapterRelations(source.areaId)) {
                const bool isMain = relation->quest->Group().Data().type == QuestGroupData_Type::MainQuest;
                Add(isMain ? PointType::Chapter : PointType::Areal, relation->quest, relation->entity);
            }
            AddInterlude();
            break;
        case UIAdventureMapContextSource::Context::SubQuest:
            for (const auto* relation : AdventureMapUtil::GetAreaLiveSubQuestRelations(source.areaId, true))
                Add(PointType::SubQuest, relation->quest, relation->entity);
            break;
        case UIAdventureMapContextSource::Context::SpecialQuest:
            AddSpecialQuests();
    }
    // Counted before the gates are added, so that they don't pass for something to do: two hidden
    // subquests and three gates give false.
    hasQuests = std::ranges::any_of(points, [](const auto& point) { return point->Stat() != UIAdventureMapPoint::PointStat::Hide; });
    for (const AdventureMapUtil::PortalInfo& portal : AdventureMapUtil::GetAreaPortals(source.areaId))
        Add(PointType::Portal, nullptr, portal.entity);
    ShowRoadAhead();
    // Choose needs the full list, gates included. Step comes last, because it hangs the words on
    // the sign that Choose has found.
    Choose();
    Step();
}

/// From the last lamp to which one can go.
void UIAdventureMapObjectManager::ShowRoadAhead() {
    if (!roadAhead) return;
    const AdventureAreaData* area = StageRows().FindAdventureAreaData(_source.areaId);
    std::vector<Vec2> way;
    // A scene without an entry in the table has no road, and way stays empty.
    if (area && PlaceView::table && PlaceView::table->Has(area->sceneName.View()))
        for (const Json& point : (*PlaceView::table)[area->sceneName.View()]["play"]["road"]) {
            // A road point is a pair of x and z; its height is taken as 0.
            const Vec3 place = OnMap({point[0].Float(), 0, point[1].Float()});
            way.push_back({place.x, place.y});
        }
    // Each lamp that is not locked is matched with the nearest road point, and the furthest of
    // these becomes the start. If open lamps lie nearest to points 2 and 5 and a locked one
    // follows, points 0 to 4 are erased and the road runs from 5 to its end. With an empty way the
    // nearest is its end, which gives 0.
    size_t begin = 0;
    bool isDark = false;
    for (const Ref<UIAdventureMapPoint>& point : points) {
        const PointType type = point->Source()->type;
        if (type != PointType::Chapter && type != PointType::Areal) continue;
        const Vec3 place = point->Object().LocalPosition();
        const auto away = [place](Vec2 step) { return Length(step - Vec2{place.x, place.y}); };
        if (point->Stat() == UIAdventureMapPoint::PointStat::Lock) isDark = true;
        else begin = std::max(begin, size_t(std::ranges::min_element(way, {}, away) - way.begin()));
    }
    // Without a locked lamp there is nothing ahead, and the whole road is erased. Show still gets
    // the empty way, so that the road of the area shown before doesn't stay.
    way.erase(way.begin(), isDark ? way.begin() + ptrdiff_t(std::min(begin, way.size())) : way.end());
    roadAhead->Show(way);
}

/// Fields lie along the road by their numbers, and side areas hang on one of them.
static bool LeadsTowards(int32_t from, int32_t gate, int32_t goal) {
    using Areas = AdventureCoreUtil;
    // gate is the area behind the gate. Without a valid goal no direction can be worked out, and
    // only equality counts.
    if (gate == goal || goal <= 0) return gate == goal;
    // A side area that is not the goal itself is a dead end.
    if (Areas::GetAreaLocal(gate) != 0) return false;
    // From a side area any gate to a main field will do. From a main field the gate must lead the
    // same way as the goal: from theme 3 towards theme 5, a gate to 4 fits and one to 2 does not.
    return Areas::GetAreaLocal(from) != 0 ||
           (Areas::GetAreaTheme(gate) > Areas::GetAreaTheme(from)) == (Areas::GetAreaTheme(goal) > Areas::GetAreaTheme(from));
}

/// The next lamp or the gate towards it, else the first thing to do.
void UIAdventureMapObjectManager::Choose() {
    // The lowest rank wins: 1 is the next quest, 2 a gate on the way to it, 3 an open subquest or
    // special quest. 4 is never chosen; it covers locked and hidden signs, lamps that are open but
    // not next, and the remaining gates.
    const int32_t roadGoesOnIn = AdventureContextHelper::GetMainQuestAreaId().areaId;
    const auto rank = [&](const UIAdventureMapPoint& point) {
        if (point.Stat() == UIAdventureMapPoint::PointStat::Next) return 1;
        const UIAdventureMapPointSource& source = *point.Source();
        if (point.Stat() != UIAdventureMapPoint::PointStat::Open) return 4;
        if (source.type == PointType::Portal) {
            // Gates count only in the Chapter view, and only while the main road goes on in
            // another area. LeadsTowards relies on this, as it expects a goal other than the area
            // it starts from.
            const bool isOnTheWay = _source.context == UIAdventureMapContextSource::Context::Chapter && roadGoesOnIn != _source.areaId;
            const int32_t behind = AdventureMapUtil::GetAreaPortalInfo(_source.areaId, source.entity).targetAreaId;
            return isOnTheWay && LeadsTowards(_source.areaId, behind, roadGoesOnIn) ? 2 : 4;
        }
        return source.type == PointType::Chapter || source.type == PointType::Areal ? 4 : 3;
    };
    UIAdventureMapPoint* chosen = nullptr;
    // Among equal ranks the sign that was added first stays, as a later one must be strictly
    // better.
    for (const Ref<UIAdventureMapPoint>& point : points)
        if (rank(*point) < 4 && (!chosen || rank(*point) < rank(*chosen))) chosen = point.Get();
    // Set even when nothing was found: the signs of the last Refresh have gone back to the pool,
    // and Step must not follow one of them.
    _chosen = chosen;
    if (infoChosen) {
        infoChosen->Object().SetActive(chosen != nullptr);
        // infoChosen is a sign too and shares the source of the chosen one, so it finds the same
        // state and can be clicked in its place.
        if (chosen) infoChosen->SetSource(chosen->Source());
    }
    Show(buttonWalk, chosen != nullptr);
}

void UIAdventureMapObjectManager::WalkToChosen() {
    if (infoChosen && infoChosen->Source()) infoChosen->OnClickPoint();
}

void UIAdventureMapObjectManager::Step() {
    // Signs return to their entities' places first, so the shifts made by PutApart and ShowParty
    // start afresh each time and don't add up. The words come last, since they look for room among
    // the signs as they finally stand.
    Vec3 place;
    for (const Ref<UIAdventureMapPoint>& point : points)
        if (point && GetEntityMapPosition(*point->Source()->entity, place)) point->Object().SetLocalPosition(place);
    PutApart();
    ShowParty();
    if (infoChosen && _chosen) infoChosen->Object().SetLocalPosition(PlaceForWords());
}

/// To the left of their sign.
static bool HasNameBeside(const UIAdventureMapPoint& point) {
    using enum UIAdventureMapPointSource::PointType;
    return point.Source()->type == SubQuest || point.Source()->type == SpecialQuest;
}

/// Those who wait at one board have their signs and names one below the other.
void UIAdventureMapObjectManager::PutApart() {
    constexpr Vec2 Sign{48, 48}, Name{200, 26};  // the name stands beside it
    // Two signs collide if either their pictures or their names would overlap. Exactly 48 or 26
    // apart is enough, as the comparison is strict.
    const auto hides = [](Vec3 away) {
        const Vec2 by{std::abs(away.x), std::abs(away.y)};
        return (by.x < Sign.x && by.y < Sign.y) || (by.x < Name.x && by.y < Name.y);
    };
    std::vector<UIAdventureMapPoint*> named;
    for (const Ref<UIAdventureMapPoint>& point : points)
        if (point && point->IsActive() && HasNameBeside(*point)) named.push_back(point.Get());
    // From top to bottom, because signs are only pushed downwards and the highest keeps its place.
    // The sort is stable so that signs at the same height don't change places from one update to
    // the next.
    std::ranges::stable_sort(named, std::greater(), [](const auto* point) { return point->Object().LocalPosition().y; });
    for (size_t i = 0; i < named.size(); ++i)
        for (size_t above = 0; above < i; ++above) {
            Vec3 place = named[i]->Object().LocalPosition();
            const Vec3 other = named[above]->Object().LocalPosition();
            if (!hides(place - other)) continue;
            // Signs nearly in one column need the height of the picture between them, others only
            // that of the name. Three at the same place with y 100 end at 100, 52 and 4; one that
            // stands 100 to the side and 10 lower moves to 74.
            place.y = other.y - (std::abs(place.x - other.x) < Sign.x ? Sign.y : Name.y);
            named[i]->Object().SetLocalPosition(place);
        }
}

/// Words about the chosen sign hang below it, or where else beside it they hide the fewest others, and stay on the picture.
Vec3 UIAdventureMapObjectManager::PlaceForWords() const {
    // Half the size of the words. Their box reaches from 44 to 128 below the position that is
    // returned.
    constexpr Vec2 Half{180, 42};
    constexpr float Below = -86;  // their middle
    // Limits for the position, with more room kept at the bottom for the words that hang below it.
    // On 1920 by 1080 x stays within 756 to either side and y between -320 and 480. The widget
    // must be at least 408 wide and 280 high, or std::clamp gets its bounds the wrong way round.
    const float wide = float(anchorWidget->Width()) / 2 - Half.x - 24, low = 220 - float(anchorWidget->Height()) / 2,
                high = float(anchorWidget->Height()) / 2 - 60;
    const Vec3 sign = _chosen->Object().LocalPosition();
    const auto hides = [&](const Vec3& words) {
        return std::ranges::count_if(points, [&](const Ref<UIAdventureMapPoint>& point) {
            if (!point || !point->IsActive()) return false;
            const Vec3 away = point->Object().LocalPosition() - words;
            // Sign and name form one box, from 212 to the left of the sign to 36 to its right,
            // hence the middle at 88. The words hide it if the middles are nearer than the two
            // halves together.
            if (HasNameBeside(*point)) return std::abs(away.x - 88) < Half.x + 124 && std::abs(away.y - Below) < Half.y + 24;
            // A gate has a wide, low box for its name, a lamp a narrow, high one; both have their
            // middle 10 below the sign.
            const Vec2 sign = point->Source()->type == PointType::Portal ? Vec2{104, 16} : Vec2{36, 46};  // with what stands below it
            return std::abs(away.x) < Half.x + sign.x && std::abs(away.y - Below - 10) < Half.y + sign.y;
        });
    };
    Vec3 best;
    long fewest = LONG_MAX;
    // The order is the preference: straight below the sign first, then above it, to the sides and
    // further down. A later place wins only if it hides fewer signs.
    for (const Vec2 by : {Vec2{0, 0}, Vec2{0, 180}, Vec2{110, 180}, Vec2{-110, 180}, Vec2{290, 86}, Vec2{-290, 86}, Vec2{0, -48},
                          Vec2{0, -96}}) {  // or below all who wait at one board
        // Clamped before counting, so that a place pushed back by the edge is judged by where the
        // words would really stand.
        const Vec3 words{std::clamp(sign.x + by.x, -wide, wide), std::clamp(sign.y + by.y, low, high), 0};
        if (const long hidden = hides(words); hidden < fewest) best = words, fewest = hidden;
    }
    return best;
}

void UIAdventureMapObjectManager::ShowParty() {
    if (!playerObject) return;
    const PlayContext& play = Story().PlayContext();
    // When another area is looked at, the party's marker disappears and the gates stay where they
    // are.
    const bool isHere = play.CurrentAreaId() == _source.areaId;
    playerObject->SetActive(isHere);
    if (!isHere) return;
    const IActor* leader = PlayerController::HasInstance() ? PlayerController::Instance().ControlActor() : nullptr;
    // Without a controlled actor the party's stored x and z are used, at height 0.
    const Vec3 here = OnMap(leader ? leader->Object().Position() : Vec3{play.CurrentPositionX(), 0, play.CurrentPositionZ()});
    playerObject->SetLocalPosition(here);
    for (const Ref<UIAdventureMapPoint>& point : points) {  // whoever has come in by a gate would stand on its name
        constexpr Vec2 Hidden{100, 46};
        if (!point || point->Source()->type != PointType::Portal) continue;
        const Vec3 gate = point->Object().LocalPosition();
        // A gate too near the marker is put 46 below it: with the party at y 0, a gate at 20 moves
        // to -46. When the party walks on, the next Step puts it back.
        if (std::abs(gate.x - here.x) < Hidden.x && std::abs(gate.y - here.y) < Hidden.y)
            point->Object().SetLocalPosition({gate.x, here.y - Hidden.y, gate.z});
    }
    if (!texPlayer) return;
    const TeamSchema& team = Team();
    const Ptr<SquadSchema> squad = team.GetSquad(SquadSchema::MainSquadIdx);
    // 0 means that no face is known yet. The actor under control comes first, then the main
    // squad's slots in order until a hero with a race is found; if none is, the picture stays as
    // it was.
    int32_t race = leader ? leader->Parameter().RaceType() : 0;
    for (size_t i = 0; race == 0 && squad && i < squad->slots.size(); ++i)
        if (const Ptr<ActorSchema> hero = team.FindActor(squad->slots[i]->actorId)) race = hero->race;
    if (race != 0) texPlayer->SetPicture(OwnLook::Face(race));
}

}  // namespace game
