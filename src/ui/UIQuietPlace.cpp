#include "ui/UIQuietPlace.h"

#include <algorithm>
#include <cmath>

#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIWidget.h"
#include "ui/SeenParts.h"
#include "ui/UIPopupBase.h"
#include "ui/UIScreenFade.h"
#include "ui/ViewLoader.h"
#include "ui/WideScreenAlignedObject.h"

namespace game {

MEMBERS(UIQuietPlace, places, isInPassing, mayBeMissed, stays)

static constexpr Vec3 OutOfSight{20000, 20000, 0};

static PerWorld<std::vector<UIQuietPlace*>> shown;  // in the order in which they came

void UIQuietPlace::OnCreate() {
    widget = Object().Get<UIWidget>();
    // On a new screen it looks around as if it had just come.
    ViewLoader::Instance().onCompleteLoadingView.Add(this, [this] { Begin(); });
}
void UIQuietPlace::OnEnable() {
    Begin();
    shown->push_back(this);
}
void UIQuietPlace::Begin() {
    sinceLook = INFINITY;
    looks = 0;
    ceded.clear();
}
void UIQuietPlace::OnDisable() { std::erase(*shown, this); }
void UIQuietPlace::OnLateUpdate() {
    constexpr float LookEvery = 0.25f, SecondLook = 0.08f;  // before it has quite come
    const UICamera* camera = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
    if (!camera || !widget || places.empty()) return;
    sinceLook += GetWorld().Clock().unscaledDelta;
    if (ViewLoader::Instance().IsLoading()) {  // it goes with the screen on which it came
        if (looks > 0) sinceLook = 0;
    } else if (IsCovered(*camera)) {
        Begin();
        return Object().SetPosition(OutOfSight);
    }
    if (sinceLook >= (looks == 1 ? SecondLook : LookEvery)) Settle(*camera);
    if (!hasPlace) return Object().SetPosition(OutOfSight);
    const Vec2 window = camera->Size();
    const Vec3 place = camera->ToWorld({settled.x / window.x, settled.y / window.y});
    Object().SetPosition({place.x, place.y, Object().Position().z});
}

/// The cover still lifts from a new screen: where its buttons are can't be told yet.
bool UIQuietPlace::IsCovered(const UICamera& camera) const {
    const Rect view = camera.Place();
    const UICollider* top = GetWorld().Service<UISystem>().Pick({view.x + view.width / 2, view.y + view.height / 2});
    return top && top->Object().Get<UIScreenFade>();
}

Vec2 UIQuietPlace::MiddleOf(Vec2 place, Vec2 window) const {
    constexpr Vec2 Layout{1280, 720};
    constexpr float NearLeft = 200;
    const float aside = place.x < NearLeft ? WideScreenAlignedObject::ExtraWidth(WideScreenAlignedObject::Side::LeftSafe, window) : 0;
    return {place.x + (float(widget->Width()) + window.x - Layout.x - aside) / 2,
            place.y + (float(widget->Height()) + window.y - Layout.y) / 2};
}

bool UIQuietPlace::IsTaken(Vec2 middle) const {
    return std::any_of(shown->begin(), std::ranges::find(*shown, this), [&](const UIQuietPlace* other) {
        const Vec2 apart = other->settled - middle;
        return other->widget && 2 * std::abs(apart.x) < float(widget->Width() + other->widget->Width()) &&
               2 * std::abs(apart.y) < float(widget->Height() + other->widget->Height());
    });
}

/// At how many points of a grid.
int UIQuietPlace::CoveredButtons(Vec2 middle, const UICamera& camera) const {
    constexpr float Smallest = 24, Grazed = 3;  // of all buttons; of one that is only touched by the edge
    const Vec2 window = camera.Size(), size{float(widget->Width()) - 2 * Grazed, float(widget->Height()) - 2 * Grazed};
    const Rect view = camera.Place();
    const int columns = int(std::ceil(size.x / Smallest)), rows = int(std::ceil(size.y / Smallest));
    int covered = 0;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            const float x = middle.x + size.x * (float(column) / float(columns) - 0.5f);
            const float y = middle.y + size.y * (float(row) / float(rows) - 0.5f);
            const UICollider* touched =
                GetWorld().Service<UISystem>().Pick({view.x + x / window.x * view.width, view.y + y / window.y * view.height});
            const Rect place = touched ? touched->LocalRect() : Rect();
            // Larger ones are figures that tell who they are, turn the scene, or shield it; or cards, which have a ground of their own.
            const float share = place.width * place.height / (window.x * window.y);
            covered += touched && share < (touched->Object().Get<UISprite>() ? 1 / 8.0f : 1 / 21.0f);
        }
    return covered;
}

/// In units from the camera's upper left corner.
static Rect PlaceOf(const UIWidget& widget, const UICamera& camera) {
    Vec3 corners[4];
    widget.WorldCorners(corners);
    const Vec2 window = camera.Size(), from = camera.FromWorld(corners[1]), to = camera.FromWorld(corners[3]);
    return {from.x * window.x, from.y * window.y, (to.x - from.x) * window.x, (to.y - from.y) * window.y};
}

/// Where the screen's own words stand, and cards and posters. What must be seen may cover small print and pictures for a moment.
void UIQuietPlace::ReadWords(const UICamera& camera) {
    constexpr float SmallPrint = 18, Title = 30, Faint = 0.3f;
    std::vector<UILabel*> labels;
    std::vector<UITexture*> pictures;
    for (const auto& scene : GetWorld().Scenes())
        for (const auto& root : scene->Roots()) {
            root->GetAllInChildren(labels);
            root->GetAllInChildren(pictures);
        }
    words.clear();
    titles.clear();
    details.clear();
    const Vec2 window = camera.Size();
    const UIPopupBase* popup = UIPopupBase::GetLastPopup();
    const bool isBlurred = popup && popup->useBlurredBackground;  // nobody reads what lies beneath
    const auto isSeen = [this, isBlurred](const UIWidget& widget) {
        if (isBlurred && widget.Object().Layer() == LayerUi) return false;
        const GameObject* above = &widget.Object();
        while (above && above != &Object()) above = above->Parent();
        return !above && widget.FinalAlpha() >= Faint;
    };
    for (const UITexture* picture : pictures) {
        constexpr float Smallest = 80;  // smaller ones mark something, larger ones are what the page stands before
        const Rect place = PlaceOf(*picture, camera);
        if (std::min(place.width, place.height) < Smallest || place.width * place.height >= window.x * window.y / 8 || !isSeen(*picture))
            continue;
        details.push_back(place);
        if (mayBeMissed) words.push_back(place);
    }
    for (const UILabel* label : labels) {
        if (label->Text().empty() || !isSeen(*label)) continue;
        const Rect printed = PrintedPlace(*label);
        const Mat4& place = label->Object().WorldMatrix();
        const Vec2 from = camera.FromWorld(place.Point({printed.x, printed.y + printed.height, 0})),
                   to = camera.FromWorld(place.Point({printed.x + printed.width, printed.y, 0}));
        const Rect text{from.x * window.x, from.y * window.y, (to.x - from.x) * window.x, (to.y - from.y) * window.y};
        details.push_back(text);
        if (!mayBeMissed && !stays && label->PrintedFontSize() <= SmallPrint) continue;
        words.insert(words.end(), label->PrintedFontSize() < Title ? 1 : 3, text);  // without its title nobody knows a page
        if (label->PrintedFontSize() >= Title) titles.push_back(text);
    }
    KeepWhatStays();
}

/// It doesn't hop about for what flies or walks by, as numbers do over a fight: after its first look only what has stayed counts. A popup's
/// words move only while it opens.
void UIQuietPlace::KeepWhatStays() {
    std::vector<Rect> seen = words;
    const auto hasMoved = [this](const Rect& place) {
        return std::ranges::none_of(
            seenBefore, [&place](const Rect& before) { return std::abs(before.x - place.x) + std::abs(before.y - place.y) < 1; });
    };
    if (looks++ > 0 && !UIPopupBase::GetLastPopup())
        for (std::vector<Rect>* places : {&words, &titles}) std::erase_if(*places, hasMoved);
    seenBefore = std::move(seen);
}
void UIQuietPlace::ReadSheet(const UICamera& camera) {
    sheet = {};
    const UIPopupBase* popup = UIPopupBase::GetLastPopup();
    const GameObject* paper = popup ? popup->Object().Find("Sheet") : nullptr;
    if (!paper || !paper->widget) return;
    sheet = PlaceOf(*paper->widget, camera);
}

static auto Touches(Vec2 middle, const UIWidget& widget) {
    return [middle, width = float(widget.Width()), height = float(widget.Height())](const Rect& other) {
        return std::abs(other.x + other.width / 2 - middle.x) * 2 < other.width + width &&
               std::abs(other.y + other.height / 2 - middle.y) * 2 < other.height + height;
    };
}
int UIQuietPlace::CoveredWords(Vec2 middle) const { return int(std::ranges::count_if(words, Touches(middle, *widget))); }
bool UIQuietPlace::IsForbidden(Vec2 middle) const {
    if (!isInPassing) return false;
    const auto touches = Touches(middle, *widget);
    const Vec2 half{float(widget->Width()) / 2, float(widget->Height()) / 2};
    const bool isOnSheet = sheet.Contains(middle - half) && sheet.Contains(middle + half);
    return std::ranges::any_of(titles, touches) || (touches(sheet) && (mayBeMissed || !isOnSheet));
}

/// On crowded pages none of its places may be free. Then it lies wherever nothing at all is, rather below: faces are above.
bool UIQuietPlace::FindGap(const UICamera& camera) {
    constexpr float Step = 40, Edge = 16;
    for (float y = 720 - Edge - float(widget->Height()); y >= 0; y -= Step)
        for (float x = Edge; x + float(widget->Width()) <= 1280 - Edge; x += Step) {
            const Vec2 middle = MiddleOf({x, y}, camera.Size());
            if (std::ranges::any_of(details, Touches(middle, *widget)) || IsForbidden(middle) || IsTaken(middle) ||
                CoveredButtons(middle, camera) > 0)
                continue;
            chosen = {x, y};
            settled = middle;
            return true;
        }
    return false;
}

void UIQuietPlace::Settle(const UICamera& camera) {
    constexpr int Forbidden = 300, Taken = 1000;  // worse than all buttons
    constexpr int Unseemly = 10;                  // better than half a button: a popup's "Buy" is needed sooner than its edge
    sinceLook = 0;
    Object().SetPosition(OutOfSight);  // what can be pressed itself would find itself everywhere
    const bool hasLooked = looks > 0;
    ReadWords(camera);
    ReadSheet(camera);
    int least = INT32_MAX;
    const auto isFree = [&](Vec2 place) {
        const Vec2 middle = MiddleOf(place, camera.Size());
        const int buttons = CoveredButtons(middle, camera);
        const bool isForbidden = IsForbidden(middle) || (mayBeMissed && buttons > 0);
        if (!ceded.Contains(place) && IsTaken(middle)) ceded.push_back(place);
        const int worse = !isForbidden ? 0 : mayBeMissed ? Forbidden : Unseemly;
        const int covered = ceded.Contains(place) ? Taken : worse + buttons + CoveredWords(middle);
        if (covered < least) {
            chosen = place;
            settled = middle;
            least = covered;
        }
        return least == 0;
    };
    // Whoever reads it isn't made to look elsewhere without need.
    const bool isQuiet = (hasLooked && isFree(chosen)) || std::ranges::any_of(places, isFree);
    const bool isComing = looks <= 2;  // later a search would hold up the game
    hasPlace = isQuiet || (isComing && FindGap(camera)) || !mayBeMissed || least < Forbidden;
}

}  // namespace game
