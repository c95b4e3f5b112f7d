/*
 * Keeps the health bars and texts of a scene in step with its camera. OnLateUpdate first takes the
 * cameras' sight, then gathers the covered rectangles, then moves the bars, settles which names
 * and texts yield, and last moves the texts; each step reads what the earlier ones left. Texts go
 * round between two lists: AddText takes one from idle or makes it, and Take brings it back once
 * it is over, removed or replaced. The queries about covered places answer from the rectangles of
 * the latest frame that had a sight.
 */
#include "battle/show/hud/HudRoot.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/hud/ActorHud.h"
#include "battle/show/screen/ActorIndicator.h"
#include "data/tables/BattleTables.h"
#include "data/tables/ColorTable.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIWidget.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(HudRoot)

static const FighterPart hud([](IActor& actor) {
    if (HudRoot* root = HudRoot::Instance()) root->Attach(actor);
});

void HudRoot::OnCreate() {
    instance = this;
    // Only the flag is kept here; the texts react to it in the next OnLateUpdate.
    ActorManager::Darkened.Add(this, [this](bool dark) { isDark = dark; });
}
HudRoot* HudRoot::Instance() { return instance.Get(); }
void HudRoot::SetShown(bool on) {
    if (UIPanel* panel = Object().Get<UIPanel>()) panel->SetAlpha(on ? 1.0f : 0.0f);
}

TeamFlagType HudRoot::OwnSide() {
    const ActorGroup* group = Stage::PlayerGroup();
    return group ? group->TeamFlag() : TeamFlagType::Red;
}

void HudRoot::Attach(IActor& actor) {
    // Comes before the bar is made, so the actor has its indicator even if the prefab can't be
    // loaded.
    if (actor.IsControllable) ActorIndicatorManager::Instance().Register(actor);
    GameObject* object = UILoader::Instantiate("ui/prefab/ActorHud");
    if (!object) return;
    object->SetParent(&Object(), true);
    ActorHud* made = object->Get<ActorHud>();
    if (!made) return object->Destroy();
    made->Init(*this, actor);
    huds.push_back(made);
}
ActorHud* HudRoot::FindHud(const IActor& actor) const {
    const auto found = std::ranges::find_if(huds, [&](const auto& hud) { return hud && hud->Body() == &actor; });
    return found == huds.end() ? nullptr : found->Get();
}

// ---- the frame ----

void HudRoot::OnLateUpdate() {
    // Without both cameras nothing moves in this frame, and the covered places stay as they were.
    if (!sight.Look(GetWorld(), Object().Layer())) return;
    covered.clear();
    // Widgets may be destroyed at any time, and the loop below uses each one without asking again.
    std::erase_if(*covers, [](const auto& widget) { return !widget; });
    for (const auto& widget : *covers) {
        if (!widget->Object().IsActive() || widget->FinalAlpha() <= 0) continue;
        Vec3 corners[4];
        widget->WorldCorners(corners);
        covered.push_back({corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y});
    }
    const WorldClock& clock = GetWorld().Clock();
    std::erase_if(huds, [](const auto& hud) { return !hud; });
    // By index, since an iterator wouldn't survive if the list grew during a call.
    for (size_t i = 0; i < huds.size(); ++i)
        if (huds[i]) huds[i]->Advance(clock.delta);
    // Both come before the texts advance, so that what yields now is already fainter in this
    // frame. The texts are compared where the last Advance put them.
    KeepNamesApart(clock.delta);
    KeepReadable(clock.delta);
    // The index moves on only when a text stays: Take and erase both remove the entry at i, and
    // the next one slides into its place.
    for (size_t i = 0; i < texts.size();) {
        FloatingText* text = texts[i].Get();
        const bool shows = text && (!isDark || text->IsInLight());
        // A text that the dark hides still advances with alpha 0, so its time runs out as usual.
        if (text && text->Advance(sight, clock.time, shows ? Clear(sight.Place(text->Place())) : 0)) ++i;
        else if (text) Take(*text);
        else texts.erase(texts.begin() + ptrdiff_t(i));
    }
}

/// Where those who have names stand together, that of whom the player means is read, and of all others those that it and the earlier ones
/// leave room for.
void HudRoot::KeepNamesApart(float seconds) {
    // Two passes over the same bars: the large ones claim their places first. Sideways any overlap
    // counts; in height, lower edges closer than 0.8 of the name's own height do, so with a height
    // of 10 names 8 apart are both read.
    constexpr float Grazes = 0.8f;
    named.clear();
    for (const bool isMeant : {true, false})
        for (const auto& hud : huds) {
            const Rect place = hud && hud->IsLarge() == isMeant ? hud->NamePlace() : Rect();
            if (place.width <= 0) continue;
            const bool yields = std::ranges::any_of(named, [&place](const Rect& other) {
                return std::abs(place.x + place.width / 2 - other.x - other.width / 2) < (place.width + other.width) / 2 &&
                       std::abs(place.y - other.y) < place.height * Grazes;
            });
            hud->YieldName(yields, seconds);
            // Only names that are read take up room; one that yields doesn't push others away.
            if (!yields) named.push_back(place);
        }
}

/// Where many fight, of two texts that lie over each other one is read: the larger one, or of equals the later.
void HudRoot::KeepReadable(float seconds) {
    constexpr float Larger = 1.25f, Touching = 0.7f;
    written.clear();
    // Lost texts get an empty Rect so that both lists share their indices. With height 0 it can't
    // win against a text.
    for (const auto& text : texts) written.push_back(text ? text->OnScreen() : Rect{});
    const auto covers = [](const Rect& a, const Rect& b) {
        return std::abs(a.x + a.width / 2 - b.x - b.width / 2) < (a.width + b.width) / 2 * Touching &&
               std::abs(a.y + a.height / 2 - b.y - b.height / 2) < (a.height + b.height) / 2 * Touching;
    };
    for (size_t i = 0; i < texts.size(); ++i) {
        if (!texts[i]) continue;
        bool yields = false;
        for (size_t j = 0; j < texts.size() && !yields; ++j) {
            const float own = written[i].height, other = written[j].height;
            // Of two that touch, exactly one yields. Heights 30 and 20: 30 is above 25, so the
            // larger wins whichever came first. Heights 24 and 20: neither is 1.25 times the
            // other, so the later wins. Unlike with names, a text that yields itself still counts
            // against others.
            const bool wins = other > own * Larger || (j > i && own <= other * Larger);
            yields = j != i && wins && covers(written[i], written[j]);
        }
        texts[i]->Yield(yields, seconds);
    }
}

// Measures how far the place is outside each rectangle, by the larger of the two axes, and takes
// the nearest one. 10 units beside a cover give 10 / 40 = 0.25; inside it gives 0, and from 40
// units on, or without covers, 1.
float HudRoot::Clear(Vec3 place) const {
    constexpr float Unit = 1 / UnitsPerWorld, Soft = 40 * Unit;
    float clear = 1;
    for (const Rect& rect : covered) {
        const float x = std::max({rect.x - place.x, place.x - rect.x - rect.width, 0.0f});
        const float y = std::max({rect.y - place.y, place.y - rect.y - rect.height, 0.0f});
        clear = std::min(clear, std::max(x, y) / Soft);
    }
    return clear;
}

// May be called before there is a HudRoot, as the list belongs to the world and not to the
// component.
void HudRoot::AddCover(UIWidget* widget) {
    if (widget) covers->emplace_back(widget);
}

// Brings the box into the picture first, and only if it then lies over a cover looks for another
// place. The result is the way from the box as given, so it holds both moves.
Vec3 HudRoot::WayOut(Rect box) const {
    constexpr float Edge = 6 / UnitsPerWorld;
    if (sight.Picture().width <= 0) return {};
    const Vec2 at = sight.Inside(box);
    const auto isFree = [&](Vec2 place) {
        return std::ranges::none_of(covered, [&](const Rect& other) {
            return place.x < other.x + other.width && other.x < place.x + box.width && place.y < other.y + other.height &&
                   other.y < place.y + box.height;
        });
    };
    if (isFree(at)) return {at.x - box.x, at.y - box.y, 0};
    // The nearest place that is free in the picture lies beside one of them, above or below one, or both.
    std::vector<float> columns{at.x}, rows{at.y};
    // Each cover adds two columns and two rows, so two covers give 5 * 5 = 25 places to try. Edge
    // leaves a gap, without which rounding could make neighbours overlap.
    for (const Rect& rect : covered) {
        columns.insert(columns.end(), {rect.x - box.width - Edge, rect.x + rect.width + Edge});
        rows.insert(rows.end(), {rect.y - box.height - Edge, rect.y + rect.height + Edge});
    }
    Vec2 best = at;
    float least = std::numeric_limits<float>::max();
    for (const float x : columns)
        for (const float y : rows) {
            const float way = std::abs(x - at.x) + std::abs(y - at.y);
            // Inside gives a place back unchanged only if the box already fits there, which is why
            // exact equality works. The cheap test on the way comes first. If no place passes, the
            // box stays in the picture over the cover.
            if (way >= least || !(sight.Inside({x, y, box.width, box.height}) == Vec2{x, y}) || !isFree({x, y})) continue;
            least = way;
            best = {x, y};
        }
    return {best.x - box.x, best.y - box.y, 0};
}

Vec2 HudRoot::WayIntoSight(Vec3 world) const {
    constexpr float Margin = 0.06f, Outside = 0.1f, Inner = 0.3f;  // what comes up further in goes soon
    const Rect all = sight.Picture();
    if (all.width <= 0) return {};
    // Share counts y from the top, here it counts upwards. The clamp limits the way for places far
    // outside: a share of -0.5 becomes -0.1 and has to go 0.16, up to the margin.
    const Vec2 share = sight.Share(world), at{std::clamp(share.x, -Outside, 1 + Outside), std::clamp(1 - share.y, -Outside, 1 + Outside)};
    Vec2 way{std::clamp(at.x, Margin, 1 - Margin) - at.x, std::clamp(at.y, Margin, 1 - Margin) - at.y};
    const auto further = [](float a, float b) { return std::abs(a) > std::abs(b) ? a : b; };
    for (const Rect& cover : covered) {
        const Vec2 size{cover.width / all.width / 2 + Margin, cover.height / all.height / 2 + Margin};
        const Vec2 middle{(cover.x - all.x + cover.width / 2) / all.width, (cover.y - all.y + cover.height / 2) / all.height};
        const Vec2 off{at.x - middle.x, at.y - middle.y};
        const bool isInner = std::abs(middle.x - 0.5f) < Inner && std::abs(middle.y - 0.5f) < Inner;
        // Covers near the middle of the picture are passed over, as are those that the place is
        // already clear of, margin included.
        if (isInner || std::abs(off.x) >= size.x || std::abs(off.y) >= size.y) continue;
        // Towards the middle of the picture, by the shorter way.
        const Vec2 out{(middle.x < 0.5f ? size.x : -size.x) - off.x, (middle.y < 0.5f ? size.y : -size.y) - off.y};
        // Shares of width and height aren't the same length, so they are compared as lengths. The
        // furthest way per axis is kept, so that several covers don't add up.
        if (std::abs(out.x) * all.width < std::abs(out.y) * all.height) way.x = further(out.x, way.x);
        else way.y = further(out.y, way.y);
    }
    return way;
}

// ---- numbers and words ----

void HudRoot::AddText(const FloatingText::Look& look, const String& text, GameObject* target, Vec3 place, const FloatingText::Pile& pile,
                      int32_t id) {
    // The older one goes first: it must not climb with the pile, and its object can serve for the
    // new text at once.
    if (FloatingText* same = id > 0 ? FindText(pile.of.Get(), id) : nullptr) Take(*same);
    while (!idle.empty() && !idle.back()) idle.pop_back();
    if (idle.empty()) {
        GameObject* object = UILoader::Instantiate("ui/prefab/FloatingText");
        if (!object) return;
        object->SetParent(&Object(), true);
        idle.emplace_back(&object->GetOrAdd<FloatingText>());
    }
    // Before the new one is listed, so it stays below while the others climb. With a spacing of 36
    // the first of three ends up 72 higher.
    if (pile.of)
        for (const auto& other : texts)
            if (other && other->InPile().of == pile.of && other->InPile().kind == pile.kind) other->Climb(pile.spacing);
    FloatingText& made = *idle.back();
    idle.pop_back();
    texts.emplace_back(&made);
    // Only a text that follows nobody is moved aside; one with a target keeps the offset it was
    // given.
    made.Begin(look, text, target, target ? place : FreePlace(place, FloatingText::RoomOf(text, look.size), pile.of.Get()), pile, id,
               GetWorld().Clock().time);
    // Puts it in its place now, or it could be drawn once where Take had left it.
    made.Advance(sight, GetWorld().Clock().time, 1);
}

/// Beside or above those that came up over others a moment ago: two numbers in one place are none.
Vec3 HudRoot::FreePlace(Vec3 place, Vec2 room, const GameObject* pileOf) const {
    constexpr double Seen = 0.6;
    // In widths and heights of the new text, tried in this order; if all seven are taken, it comes
    // up in the first place after all.
    static constexpr Vec2 Around[] = {{0, 0}, {1, 0.1f}, {-1, 0.1f}, {0, 1}, {1, 1.1f}, {-1, 1.1f}, {0, 2}};
    const double now = GetWorld().Clock().time;
    for (const Vec2 aside : Around) {
        const Vec3 free = place + Vec3{aside.x * room.x, aside.y * room.y, 0};
        const bool isFree = std::ranges::none_of(texts, [&](const auto& text) {
            // Those of its own pile make room by climbing and need no avoiding.
            if (!text || now - text->Began() > Seen || text->InPile().of.Get() == pileOf) return false;
            const Vec3 away = free - text->Place();
            // Equal steps in y and z cancel each other out here.
            return std::abs(away.x) < (room.x + text->Room().x) / 2 && std::abs(away.y - away.z) < (room.y + text->Room().y) / 2;
        });
        if (isFree) return free;
    }
    return place;
}

/// Whatever number stands with them.
static bool SameWords(std::string_view a, std::string_view b) {
    // Cut at the first digit: "Block 12" and "Block 7" are the same words, and texts that begin
    // with a digit all count as equal.
    const auto letters = [](std::string_view text) { return text.substr(0, text.find_first_of("0123456789")); };
    return letters(a) == letters(b);
}

/// What hits several who stand together is said once: the same words over each other can't be read.
bool HudRoot::IsSaidBeside(const String& text, Vec3 place) const {
    constexpr float Together = 3;
    constexpr double Moment = 0.7;
    return std::ranges::any_of(texts, [&](const auto& other) {
        return other && GetWorld().Clock().time - other->Began() < Moment && Length(other->Place() - place) < Together &&
               SameWords(other->Words().View(), text.View());
    });
}

void HudRoot::AddNotice(std::string_view kind, const String& text, GameObject* target, Vec3 place, float height, int32_t id) {
    constexpr float Between = 6;
    const HudTextSkin* skin = GameOptionManager::Instance().ShowBattleText() ? HudTextSkinTable::GetSkin(kind) : nullptr;
    // Changes sides with every call, even for a notice that isn't shown.
    driftsLeft = !driftsLeft;
    // One with an id is never dropped as a repetition, since it replaces its predecessor in
    // AddText.
    if (!skin || (id <= 0 && IsSaidBeside(text, place))) return;
    FloatingText::Look look;
    look.size = float(skin->fontSize);
    look.color = ColorTable::GetColor(skin->color);
    look.letterSpacing = skin->spacingX;
    // The curves are pointed to, not copied, so the table's row has to outlive the text.
    look.rises = &skin->offsetCurve;
    look.grows = &skin->scaleCurve;
    look.fades = &skin->alphaCurve;
    look.drifts = &skin->horzOffsetCurve;
    look.driftWeight = !skin->useFlow ? 0.0f : driftsLeft ? -1.0f : 1.0f;
    look.stays = skin->stayDuration;
    look.follows = skin->followDuration;
    look.loops = skin->isLoop;
    place.y += skin->useOffsetHeight ? height : height / 2;
    // The target is both what it follows and its pile. Without a group the spacing is 0, so
    // climbing changes nothing.
    AddText(look, text, target, place, {target, skin->groupId, skin->groupId ? float(skin->fontSize) + Between : 0}, id);
}

FloatingText* HudRoot::FindText(const GameObject* pileOf, int32_t id) const {
    const auto found =
        std::ranges::find_if(texts, [&](const auto& text) { return text && text->Id() == id && text->InPile().of.Get() == pileOf; });
    return found == texts.end() ? nullptr : found->Get();
}
void HudRoot::RemoveText(const IActor& actor, int32_t id) {
    if (FloatingText* text = FindText(&actor.Object(), id)) Take(*text);
}
void HudRoot::RestartText(const IActor& actor, int32_t id) {
    // Only the clock starts again: the height it has climbed and its fading for others stay.
    if (FloatingText* text = FindText(&actor.Object(), id)) text->Restart(GetWorld().Clock().time);
}

/// Out of sight, until it is needed again.
void HudRoot::Take(FloatingText& text) {
    // The object is neither destroyed nor switched off, only moved far away. This changes the list
    // of texts, so a loop over it must not step on after a call.
    constexpr Vec3 Away{20000, 20000, 20000};
    std::erase_if(texts, [&](const auto& other) { return other.Get() == &text; });
    text.Object().SetPosition(Away);
    idle.emplace_back(&text);
}

}  // namespace game
