/*
 * Keeps an arrow on the rim of the battle picture for things that matter but lie outside it.
 * Entries come in through Add, for fighters from the ActorAdded event, and OnLateUpdate runs the
 * steps in a fixed order: Update picks visibility, edge and raw position, gone entries are
 * dropped, Spread and KeepCorners move neighbours apart, and Point places the result. Until that
 * last step positions are in units of the field, y down, with the side strips of wide windows
 * taken off. The steps share the `entries` list, where an alpha above 0 marks an arrow that takes
 * part in the layout.
 */
#include "battle/show/hud/OffScreenIndicator.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/screen/ModeLook.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/VirtualJoyStick.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIWidget.h"
#include "ui/UILoader.h"
#include "ui/WideScreenAlignedObject.h"

namespace game {

MEMBERS(OffScreenIndicator, anchor, lockOnObj, sprite, texPortrait, widgetFade)
MAY_LACK(OffScreenIndicator, lockOnObj, texPortrait)
MEMBERS(OffScreenIndicatorManager, margins, besideList, buttons, upperLeft, upperRight, pointsAtFighters)

namespace {

constexpr float Gap = 50;  // units from one arrow to the next
constexpr float LayoutWidth = 1280;

class ActorEntry : public OffScreenEntry {
public:
    // Holds the fighter by Ref: IsGone reports true once that reads as null. Position, Height and
    // OnAttach dereference it unchecked, so IsGone has to be asked first, as Update does.
    explicit ActorEntry(IActor& actor) : actor(&actor) {}
    bool IsGone() const override { return !actor; }
    bool IsVisible() const override {
        // A dead, disabled or fogged fighter only loses his arrow for now. The entry stays and
        // shows again when this turns true, until the fighter himself is gone.
        return actor && !actor->IsDead() && actor->Enabled() && FogOfWar::VisibleManager::ShowsToPlayer(*actor);
    }
    const IActor* Whom() const override { return actor.Get(); }
    Vec3 Position() const override { return actor->Position(); }
    float Height() const override { return actor->Height(); }
    String PrefabPath() const override { return "ui/prefab/OffScreenIndicator"; }
    void OnAttach(OffScreenIndicator& indicator) const override {
        // Yellow counts as friendly whichever side the player is on.
        indicator.SetActor(*actor, actor->TeamFlag == HudRoot::OwnSide() || actor->TeamFlag == TeamFlagType::Yellow);
    }

private:
    Ref<IActor> actor;
};

/// The upper right corner of the stick that leads, in units of the screen. Without one, the screen's lower left corner.
Vec2 StickCorner(const UICamera& screen) {
    // The interface runs y down here, so the upper right corner is the greater x and the smaller y
    // of two opposite corners. Taking max and min makes it irrelevant which of them WorldCorners
    // lists first.
    const Vec2 size = screen.Size();
    const VirtualJoyStick* stick = VirtualJoyStick::GetJoyStick(VirtualJoyStick::JoyStickType::Move);
    const UIWidget* widget = stick ? stick->Object().Get<UIWidget>() : nullptr;
    if (!widget) return {0, size.y};
    Vec3 corners[4];
    widget->WorldCorners(corners);
    const Vec2 one = screen.FromWorld(corners[0]), other = screen.FromWorld(corners[2]);
    const float right = std::max(one.x, other.x);
    return right <= 0 ? Vec2{0, size.y} : Vec2{right * size.x, std::min(one.y, other.y) * size.y};  // it may have been put away
}

// Asked once, when a fighter is added, and not again later. The mode's look has the last word: a
// mode whose function returns false gets no fighter entries at all.
bool IsPointedAt(const IActor& actor) {
    return !actor.IsTrap() && !actor.IsSwitch() && !actor.HasTag(ShownActor) && !ActorTypeUtil::IsNonCharacterType(actor.ActorType) &&
           ModeLook::Current().shouldShowOffscreenIndicators(actor);
}

}  // namespace

// ---- one arrow ----

void OffScreenIndicator::SetActor(const IActor& actor, bool isFriend) {
    constexpr Color Friend{1, 0.81f, 0.42f, 1}, Foe{0.89f, 0.36f, 0.27f, 1};
    if (sprite) sprite->SetColor(isFriend ? Friend : Foe);
    if (texPortrait)
        texPortrait->SetPicture(PortraitTable::Instance().GetTexture(actor.Parameter().RaceType(), actor.Parameter().Schema()->costume));
}

// Stretches the way from the middle until its longer side touches the border. A share of (1.5,
// 0.75) gives the way (2, 0.5), divided by 2 that is (1, 0.25), and so the result is (1, 0.625) on
// the right edge. Behind the camera the way is turned round and always stretched: (0.6, 0.5)
// becomes (0, 0.5), on the left. A place in front that is within the picture comes back unchanged.
Vec2 OffScreenIndicator::OnBorder(Vec2 share, bool isBehind) {
    Vec2 way = (share - Vec2{0.5f, 0.5f}) * 2;
    if (isBehind) way = way * -1;
    const float longest = std::max(std::abs(way.x), std::abs(way.y));
    // Has to come before the division, which would otherwise be by zero.
    if (longest == 0) way = {0, 1};  // exactly behind: below
    else if (isBehind || longest > 1) way = way * (1 / longest);
    return way * 0.5f + Vec2{0.5f, 0.5f};
}

void OffScreenIndicator::Point(Vec3 place, Vec2 way) {
    Object().SetPosition(place);
    // The way has y down while angles count with y up, hence the minus. Right is 0 degrees, and
    // straight down, (0, 1), gives -90.
    if (anchor) anchor->SetLocalAngles({0, 0, std::atan2(-way.y, way.x) * 180 / Pi});
}
void OffScreenIndicator::SetAlpha(float alpha) {
    if (widgetFade) widgetFade->SetAlpha(alpha);
}

void OffScreenIndicator::SetDistance(float distance) {
    constexpr float Near = 10, Least = 0.8f;
    // Full size up to a distance of 10, 0.9 at 11, and 0.8 from 12 on.
    Object().SetLocalScale(std::clamp(1 - (distance - Near) / 10, Least, 1.0f));
}
void OffScreenIndicator::ShowLock(bool isMeant) {
    if (lockOnObj && lockOnObj->IsActive() != isMeant) lockOnObj->SetActive(isMeant);
}

// ---- all of them ----

void OffScreenIndicatorManager::OnCreate() {
    instance = this;
    // The filter runs as the fighter is added, so a later change of pointsAtFighters neither adds
    // nor removes entries.
    ActorManager::Instance().ActorAdded.Add(this, [this](IActor& actor) {
        if (pointsAtFighters && IsPointedAt(actor)) Add(std::make_unique<ActorEntry>(actor));
    });
}
void OffScreenIndicatorManager::Add(std::unique_ptr<OffScreenEntry> entry) { entries.emplace_back().entry = std::move(entry); }
// Finds the entry by its address, so the caller must keep the reference it got before handing over
// ownership. The entry is deleted here, and the reference is dead afterwards.
void OffScreenIndicatorManager::Remove(const OffScreenEntry& entry) {
    std::erase_if(entries, [&](const Shown& shown) {
        if (shown.entry.get() != &entry) return false;
        if (shown.indicator) shown.indicator->Object().Destroy();
        return true;
    });
}

/// Those below stand on what lies there, be it friends' skills or the cards of hired hands, and those at the left beside it.
static Vec3 KeepOff(const std::vector<Rect>& covered, int edge, Vec3 place) {
    // Places and covers are in world units with y up here, unlike the field's y down: cover.y is
    // the lower side of a cover.
    constexpr float Half = 26 / UnitsPerWorld, Arrow = 46 / UnitsPerWorld;  // which points outwards
    // One pass in the order of the list: a place that was moved is tested against the later covers
    // only. Arrows at the right and above pass through unchanged.
    for (const Rect& cover : covered) {
        const float top = cover.y + cover.height, right = cover.x + cover.width;
        if (place.x + Half <= cover.x || place.x - Half >= right) continue;
        if (edge == 3 && cover.y < place.y) place.y = std::max(place.y, top + Arrow);
        if (edge == 0 && cover.y < place.y + Half && top > place.y - Half) place.x = right + Arrow;
    }
    return place;
}

void OffScreenIndicatorManager::OnLateUpdate() {
    const HudRoot* hud = HudRoot::Instance();
    const UICamera* screen = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
    // ownSight is worked out only where there is no HudRoot, whose own sight is used otherwise. If
    // nobody looks, the arrows stay as they were in the last frame.
    if (!screen || (!hud && !ownSight.Look(GetWorld(), Object().Layer()))) return;
    const HudSight& sight = hud ? hud->Sight() : ownSight;
    // Who watches a battle that plays itself has nobody to turn to, and in a rest words stand along the edges.
    const bool rests = PlayerController::HasInstance() && PlayerController::Instance().ControlState() == ControlState::Paused;
    // Requiring a PlayerActor here is what lets Update dereference the leader without a check.
    const bool mayShow = isActive && !rests && !(hud && hud->IsDark()) && Stage::PlayerActor();
    // What stands at the sides of wide windows keeps off round corners and cameras, and these stand beside it.
    const Vec2 whole = screen->Size();
    // Width of the strip left out at each side. A screen 1600 wide with an extra width of 200
    // gives (1600 - 1280 - 200) / 2 = 60, and the field is then 1480 wide. The strip is subtracted
    // from the stick's corner and added back before ToWorld.
    const float corner = (whole.x - LayoutWidth - WideScreenAlignedObject::ExtraWidth(WideScreenAlignedObject::Side::LeftSafe, whole)) / 2;
    const Vec2 size{whole.x - 2 * corner, whole.y};
    for (Shown& shown : entries) Update(shown, sight, size, mayShow);
    // Must run before Spread, which collects pointers into `entries`: erasing moves the elements.
    // The indicator's object is destroyed by hand, as the entry doesn't own it.
    std::erase_if(entries, [](const Shown& shown) {
        if (!shown.entry->IsGone()) return false;
        if (shown.indicator) shown.indicator->Object().Destroy();
        return true;
    });
    const Vec2 stick = StickCorner(*screen) - Vec2{corner, 0};
    for (int edge = 0; edge < 4; ++edge) Spread(edge, size, stick);
    for (Shown& shown : entries) {
        // These come after Spread because they depend on the final height along the edge: an arrow
        // pushed down past the list may move out to the left beside it.
        if (shown.edge == 0 && shown.at.y > besideList.y) shown.at.x = besideList.x;
        if (shown.at.x < upperLeft.x) shown.at.y = std::max(shown.at.y, upperLeft.y);
        if (shown.at.x > size.x - upperRight.x) shown.at.y = std::max(shown.at.y, upperRight.y);
    }
    KeepCorners();
    for (const Shown& shown : entries) {
        // Alpha first rises above 0 in Update once an indicator has been made, so those skipped
        // here include entries that never had one.
        if (shown.alpha <= 0) continue;
        const Vec3 place = screen->ToWorld({(shown.at.x + corner) / whole.x, shown.at.y / whole.y});
        shown.indicator->Point(hud ? KeepOff(hud->Covered(), shown.edge, place) : place, shown.way);
    }
}

/// Where two edges meet, those above and below make room for those at the sides.
void OffScreenIndicatorManager::KeepCorners() {
    // Only arrows above and below give way, and only sideways. With one at the left at (236, 120)
    // and one above at (250, 92), both differences are under 50, and the upper one goes to x =
    // 286.
    for (Shown& above : entries) {
        if (above.alpha <= 0 || above.edge < 2) continue;
        for (const Shown& beside : entries)
            if (beside.alpha > 0 && beside.edge < 2 && std::abs(beside.at.x - above.at.x) < Gap && std::abs(beside.at.y - above.at.y) < Gap)
                above.at.x = beside.at.x + (beside.edge == 0 ? Gap : -Gap);
    }
}

void OffScreenIndicatorManager::Spread(int edge, Vec2 size, Vec2 stick) {
    // Returns a reference, so the same lambda serves as sort key and as target: y at the two
    // sides, x above and below.
    const auto along = [edge](Shown* shown) -> float& { return edge < 2 ? shown->at.y : shown->at.x; };
    row.clear();
    for (Shown& shown : entries)
        if (shown.alpha > 0 && shown.edge == edge) row.push_back(&shown);
    // Sorting by wanted position keeps the arrows in the order of what they point at, and both
    // passes below rely on it.
    std::ranges::sort(row, {}, along);
    if (edge == 3 && !row.empty()) along(row[0]) = std::max(along(row[0]), stick.x + Gap / 2);
    // First pass, forwards: each is pushed at least a Gap beyond the one before. Places 500, 510
    // and 520 become 500, 550 and 600, which may overshoot the end.
    for (size_t i = 1; i < row.size(); ++i) along(row[i]) = std::max(along(row[i]), along(row[i - 1]) + Gap);
    // At the right and below they end where the buttons begin.
    float end = edge == 1   ? size.y - buttons.y
                : edge == 3 ? size.x - buttons.x
                : edge == 0 ? std::min(size.y - margins.w, stick.y - Gap / 2)
                            : size.x - margins.z;
    // Second pass, backwards from the end: with an end of 560 the same three become 460, 510 and
    // 560. The end outranks the start, so a crowded edge runs over its beginning, and below over
    // the room kept for the stick, before its gaps shrink.
    for (size_t i = row.size(); i-- > 0; end = along(row[i]) - Gap) along(row[i]) = std::min(along(row[i]), end);
}

void OffScreenIndicatorManager::Update(Shown& shown, const HudSight& sight, Vec2 size, bool mayShow) {
    constexpr float FadeInTime = 0.5f;
    if (shown.entry->IsGone()) return;
    const Vec3 feet = shown.entry->Position(), middle = feet + Vec3{0, shown.entry->Height() / 2, 0};
    // Both feet and middle must be outside, so an arrow goes as soon as either is seen.
    const bool isOut = mayShow && shown.entry->IsVisible() && !sight.IsInside(feet) && !sight.IsInside(middle);
    if (!isOut) {
        // Starting again from 0 makes it fade in anew each time, while it vanishes at once.
        shown.alpha = 0;
        if (shown.indicator) shown.indicator->Object().SetActive(false);
        return;
    }
    // Made at the first need and then kept, so OnAttach runs once per indicator. If the prefab
    // yields none, the next frame tries again.
    if (!shown.indicator) {
        GameObject* object = UILoader::Instantiate(shown.entry->PrefabPath());
        shown.indicator = object ? object->Get<OffScreenIndicator>() : nullptr;
        if (!shown.indicator) return;
        object->SetParent(&Object(), true);
        shown.entry->OnAttach(*shown.indicator);
    }
    shown.indicator->Object().SetActive(true);
    // Unscaled time, so that the half second lasts as long in slowed battles.
    shown.alpha = std::min(1.0f, shown.alpha + GetWorld().Clock().unscaledDelta / FadeInTime);
    shown.indicator->SetAlpha(shown.alpha);
    const IActor& leader = *Stage::PlayerActor();  // without him none is shown
    const IActor* whom = shown.entry->Whom();
    // Multiplying by (1, 0, 1) drops the height: the distance is measured along the ground.
    shown.indicator->SetDistance(Length((feet - leader.Position()) * Vec3{1, 0, 1}));
    shown.indicator->ShowLock(whom &&
                              (GameModeUtility::IsArenaMode(Stage::CurrentMode().Type) || leader.AISystem().GetLockOnTarget() == whom));
    float distance = 0;
    // Share fills `distance` before the second declarator reads it; the order of the two matters.
    const Vec2 share = sight.Share(middle, &distance), at = OffScreenIndicator::OnBorder(share, distance < 0);
    // Scaled by the field's size, as the angle would be wrong in shares of a picture that isn't
    // square.
    shown.way = {(at.x - 0.5f) * size.x, (at.y - 0.5f) * size.y};
    // The share farther from the middle decides, and a tie goes to the sides. (1, 0.625) is 0.5
    // off across and 0.125 down, so edge 1, right; (0.5, 1) gives 2 + 1 = 3, below.
    shown.edge = std::abs(at.x - 0.5f) >= std::abs(at.y - 0.5f) ? at.x > 0.5f : 2 + (at.y > 0.5f);
    const float left = shown.edge == 3 ? besideList.x : margins.x;  // the list doesn't reach down there
    // In a field of 1280 by 720, (1, 0.625) is (1280, 450), and the right margin of 156 brings it
    // to x = 1124. Spread then lifts it to 400, where the buttons begin.
    shown.at = {std::clamp(at.x * size.x, left, size.x - margins.z), std::clamp(at.y * size.y, margins.y, size.y - margins.w)};
}

}  // namespace game
