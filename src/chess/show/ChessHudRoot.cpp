/*
 * Keeps bars, resurrection marks and arrows over the pieces on the board. ChessHudRoot has a
 * record in _things for each object shown; Remove hides the object and puts it into _idle, where
 * Add looks before it loads a new one. Each late update with a view drops records whose piece or
 * object is gone, then places the rest and refreshes the bars. The number of effects a bar shows
 * decides, through Top, where an arrow stands.
 */
#include "chess/show/ChessHudRoot.h"

#include <algorithm>

#include "account/modes/ChessDescTool.h"
#include "battle/show/hud/UIHpBar.h"
#include "data/ChessSkillDataExtensions.h"
#include "data/tables/ColorTable.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(ChessActorHud, bar, sprAttr, sprActionGauge, effectList)
MEMBERS(ChessResurrectionMark, labelRemainedTurn)
MEMBERS(ChessIndicator, sprIndicator)
MEMBERS(ChessHudRoot)

static PerWorld<Ref<ChessHudRoot>> instance;

// ---- a piece's own ----

void ChessActorHud::Init(ChessActorBody& body, bool isOwn) {
    _body = &body;
    // The trail starts from the same share that UpdateHpBar later hands to Follow. A maximum of 0
    // gives 0 instead of a division by zero.
    _trail.Begin(body.OrgMaxHp > 0 ? float(body.Hp + body.Shield) / float(body.OrgMaxHp) : 0);
    if (sprAttr) sprAttr->SetSprite(ChessDescTool::GetAttrSpriteName(body.Attr()));
    if (bar) bar->SetColor(ColorTable::GetColor(isOwn ? ColorType::CombatGauge_PlayerHp : ColorType::CombatGauge_EnemyHp));
    RefreshEffectList();
    UpdateHpBar(0);
}

void ChessActorHud::RefreshEffectList() {
    if (!effectList || !_body) return;
    constexpr size_t Most = 5;
    List<Ptr<UIChessEffectListElemSource>> rows = Empty;
    for (const auto& effect : _body->EffectCtxs())
        if (ChessEffectExtentions::IsEnhanceEffect(effect.type) && rows.size() < Most)
            rows.push_back(std::make_shared<UIChessEffectListElemSource>(UIChessEffectListElemSource{effect.type, effect.keepTime}));
    // Top reads this, so it counts the rows shown, at most five, and not all the effects on the
    // piece.
    _effects = rows.size();
    if (rows.empty()) effectList->Clear();
    else effectList->SetSourceList(rows).Renew();
}

Vec3 ChessActorHud::Top() const {
    constexpr float Bar = 12, Effect = 26, ArrowFromFirst = 23;
    constexpr size_t Beside = 2;
    // In interface units: no effect gives x 0, one gives 26 - 23 = 3 and two give 29, all at
    // height 12. From three on the arrow returns to the middle at height 38.
    if (_effects > Beside) return {0, Bar + Effect, 0};
    return {std::max(0.0f, float(_effects) * Effect - ArrowFromFirst), Bar, 0};
}

void ChessActorHud::UpdateHpBar(float seconds) {
    if (!_body) return;
    // Shares are of OrgMaxHp and not of MaxHp: with 1000 and 800, 600 life and 100 shield give
    // parts of 0.6 and 0.1 and an end at 0.8. A dead piece gets an empty bar with its end at 1.
    const bool lives = _body->Hp > 0 && _body->OrgMaxHp > 0;
    const float whole = lives ? float(_body->OrgMaxHp) : 1;
    const float hp = lives ? float(_body->Hp) / whole : 0, shield = lives ? float(_body->Shield) / whole : 0;
    const float end = lives ? Clamp01(float(_body->MaxHp) / whole) : 1;
    const float taken = _trail.Follow(hp + shield, seconds);
    if (bar) bar->Show(UIHpBar::Fit(hp, shield, shield, taken, end));
    if (sprActionGauge) sprActionGauge->SetFillAmount(Clamp01(_body->ActionGaugePercent()));
}

void ChessResurrectionMark::SetRemainedTurn(int32_t turns) { Write(labelRemainedTurn, Format("{0}", turns)); }
void ChessIndicator::SetType(ChessIndicatorType type) {
    // The type's value is the index, so a new type needs its sprite at the same position as in the
    // enum.
    constexpr const char* Sprites[] = {"Battle_Arrow_Yellow", "Battle_Arrow_Red", "Battle_Arrow_Green", "Battle_Arrow_Yellow"};
    if (sprIndicator) sprIndicator->SetSprite(Sprites[size_t(type)]);
}

// ---- all of them ----

void ChessHudRoot::OnCreate() { instance = this; }
ChessHudRoot* ChessHudRoot::Instance() { return instance.Get(); }

GameObject* ChessHudRoot::Find(Kind kind, const ChessActorBody& body) const {
    const auto found = std::ranges::find_if(_things, [&](const Thing& thing) { return thing.kind == kind && thing.body.Get() == &body; });
    return found == _things.end() ? nullptr : found->object.Get();
}

// Does not look for an existing record, so a caller that wants one per piece has to remove or find
// it first, as AddActorHud and UpdateResurrectionMark do. The templates are in the order of Kind.
GameObject* ChessHudRoot::Add(Kind kind, ChessActorBody& body) {
    constexpr const char* Templates[] = {"ui/prefab/ChessActorHud", "ui/prefab/ChessResurrectionMark", "ui/prefab/ChessIndicator"};
    auto& idle = _idle[size_t(kind)];
    GameObject* object = nullptr;
    // An idle object may have been destroyed meanwhile, so empty references are dropped until a
    // living one turns up.
    while (!object && !idle.empty()) {
        object = idle.front().Get();
        idle.erase(idle.begin());
    }
    if (!object) {
        object = UILoader::Instantiate(Templates[size_t(kind)]);
        if (!object) return nullptr;
        object->SetParent(&Object(), true);
    }
    object->SetActive(true);
    _things.push_back({kind, object, &body});
    return object;
}

void ChessHudRoot::Remove(Kind kind, const ChessActorBody* body) {
    std::erase_if(_things, [&](const Thing& thing) {
        if (thing.kind != kind || (body && thing.body.Get() != body)) return false;
        if (thing.object) {
            thing.object->SetActive(false);
            _idle[size_t(kind)].push_back(thing.object);
        }
        return true;
    });
}
void ChessHudRoot::Clear() {
    for (const Kind kind : {Kind::Hud, Kind::Mark, Kind::Indicator}) Remove(kind, nullptr);
}

void ChessHudRoot::AddActorHud(ChessActorBody& body, bool isOwn) {
    RemoveActorHud(body);
    GameObject* object = Add(Kind::Hud, body);
    if (ChessActorHud* hud = object ? object->Get<ChessActorHud>() : nullptr) hud->Init(body, isOwn);
}
void ChessHudRoot::RefreshEffectList(const ChessActorBody& body) {
    GameObject* object = Find(Kind::Hud, body);
    if (ChessActorHud* hud = object ? object->Get<ChessActorHud>() : nullptr) hud->RefreshEffectList();
}
void ChessHudRoot::UpdateResurrectionMark(ChessActorBody& body, int32_t remainedTurn) {
    GameObject* object = Find(Kind::Mark, body);
    if (!object) object = Add(Kind::Mark, body);
    if (ChessResurrectionMark* mark = object ? object->Get<ChessResurrectionMark>() : nullptr) mark->SetRemainedTurn(remainedTurn);
}
void ChessHudRoot::AddIndicator(ChessActorBody& body, ChessIndicatorType type) {
    GameObject* object = Add(Kind::Indicator, body);
    if (ChessIndicator* indicator = object ? object->Get<ChessIndicator>() : nullptr) indicator->SetType(type);
}

Vec3 ChessHudRoot::PlaceOf(Kind kind, const ChessActorBody& body) const {
    constexpr float Above[] = {0.04f, 0.6f};         // in the world, over the head
    constexpr float HalfWidth = 46 / UnitsPerWorld;  // of a piece's bar with its element
    constexpr Vec3 MarkTop{0, 20, 0};
    // An arrow stands on what its own piece has over its head, however far away that is: higher up it would be at the next one's.
    if (kind == Kind::Indicator) {
        const bool isOnMark = Find(Kind::Mark, body) != nullptr;
        const GameObject* object = isOnMark ? nullptr : Find(Kind::Hud, body);
        const ChessActorHud* hud = object ? object->Get<ChessActorHud>() : nullptr;
        const Vec3 top = isOnMark ? MarkTop : hud ? hud->Top() : Vec3{};
        // The arrow starts from the place of the mark or the bar, including the bar's shift at the
        // edge of the view. Arrows must return here, because Above has no entry for them.
        return PlaceOf(isOnMark ? Kind::Mark : Kind::Hud, body) + top * (1 / UnitsPerWorld);
    }
    Vec3 at = _sight.Place(body.HeadPosition() + Vec3{0, Above[size_t(kind)], 0});
    // The bar's whole width has to fit, not just its middle: the left edge is brought inside and
    // half the width is added again.
    if (kind == Kind::Hud) at.x = _sight.Inside({at.x - HalfWidth, at.y, 2 * HalfWidth, 0}).x + HalfWidth;
    return at;
}

void ChessHudRoot::OnLateUpdate() {
    // PlaceOf relies on the sight taken here, so without it nothing is dropped, placed or
    // refreshed in this frame.
    if (!_sight.Look(GetWorld(), Object().Layer())) return;
    std::erase_if(_things, [](const Thing& thing) {
        // After this both references of every record are set, and the loop below uses them
        // unchecked. An object whose piece is gone is destroyed and does not return to the idle
        // ones.
        if (thing.body && thing.object) return false;
        if (thing.object) thing.object->Destroy();
        return true;
    });
    const float seconds = GetWorld().Clock().delta;
    for (const Thing& thing : _things) {
        thing.object->SetPosition(PlaceOf(thing.kind, *thing.body));
        if (thing.kind == Kind::Hud)
            if (ChessActorHud* hud = thing.object->Get<ChessActorHud>()) hud->UpdateHpBar(seconds);
    }
}

}  // namespace game
