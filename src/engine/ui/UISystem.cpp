/*
 * Runs the interface of one world each frame and turns input into events on its colliders. Draw
 * calls Build, which lets widgets settle their anchors, sorts panels and widgets, and fills one
 * list of batches for each camera; then it hands these lists to the renderer. Input enters through
 * Handle, where Pick finds the topmost collider and a touch goes through Press, Move and Release,
 * while Update adds long presses. Handlers may change the tree or the list of touches in the
 * middle of all this, so events are told from copies of a touch, and `current` points to such a
 * copy just while handlers run. Positions of touches are shares of the window with y down;
 * widgets, deltas and the world have y up.
 */
#include "engine/ui/UISystem.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "engine/base/Sort.h"
#include "engine/input/DoubleClick.h"
#include "engine/render/Renderer.h"
#include "engine/ui/LastClick.h"
#include "engine/ui/PixelGrid.h"
#include "engine/ui/UIFastTaps.h"
#include "engine/ui/UIPerspective.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISolids.h"

namespace engine {
namespace {

constexpr float DragThreshold = 12;  // units that a finger may tremble
constexpr float MostSlip = 40;       // on a button that nothing pulls: it is still a click
constexpr float Thumb = 56;          // as large is what can be touched, where nothing else beside it can
constexpr double LongPressSeconds = 0.6;
constexpr float Left = -5;        // windows beside ours: whoever leaves it lets go far away, where that means no
constexpr float WheelPinch = 60;  // units that two fingers would go apart for one notch

// Strict, so two panels with equal sorting order and depth are before neither. Pick relies on
// that: among equals the later collider wins.
bool DrawnBefore(const UIPanel* a, const UIPanel* b) {
    return a->SortingOrder() != b->SortingOrder() ? a->SortingOrder() < b->SortingOrder() : a->Depth() < b->Depth();
}

Rect Intersect(const Rect& a, const Rect& b) {
    // Regions that don't meet give a negative width, which is raised: {0, 0, 100, 100} with {150,
    // 0, 50, 50} starts at x 150, ends at 100, and comes out 0.001 wide.
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    // A region without area still clips: width 0 would mean 'none'.
    return {x, y, std::max(std::min(a.x + a.width, b.x + b.width) - x, 1e-3f),
            std::max(std::min(a.y + a.height, b.y + b.height) - y, 0.0f)};
}

// Begins with the object itself. Whoever looks for the panel around a panel must therefore pass
// its parent, or he finds the same one for ever.
UIPanel* PanelAbove(const GameObject* at) {
    for (; at; at = at->Parent())
        if (at->panel) return at->panel;
    return nullptr;
}

Rect AtLeast(float size, const Rect& r) {
    if (r.width <= 0 || r.height <= 0) return r;  // can't be touched on purpose
    // Grows evenly to both sides and never shrinks: 40 x 60 at the origin with size 56 becomes 56
    // x 60, starting at x -8.
    const float wider = std::max(0.0f, size - r.width), higher = std::max(0.0f, size - r.height);
    return {r.x - wider / 2, r.y - higher / 2, r.width + wider, r.height + higher};
}

/// By itself: what is pressed and pulled, as a list, leaves that to what lies in it.
bool Answers(const UICollider& touched) {
    return !touched.Clicked.IsEmpty() || !touched.LongPressed.IsEmpty() || (!touched.Pressed.IsEmpty() && touched.Dragged.IsEmpty());
}

/// From units of the interface to those of a camera's list.
Vec2 OffsetFor(const UICamera& camera, const UiList& list) {
    // What stands where the camera stands lands in the middle of the list. The signs differ
    // because the list's y runs down: x is added to the offset, y is subtracted from it.
    const Vec3 eye = camera.Object().Position();
    return {list.size.x / 2 - eye.x * UnitsPerWorld, list.size.y / 2 + eye.y * UnitsPerWorld};
}

/// What a panel and all above it leave to be seen, in units of a list. False: everything.
bool ClipOf(const UIPanel* panel, Vec2 offset, Rect& clip) {
    // `clip` isn't touched when nothing clips, so the caller must look at the result before using
    // it.
    bool clipped = false;
    for (const UIPanel* at = panel; at; at = PanelAbove(at->Object().Parent())) {
        if (!at->Clips()) continue;
        Vec3 c[4];
        at->WorldCorners(c);
        // Corner 2 is the upper right one, and its y gives the region's upper edge, since y is
        // turned over on the way into the list.
        const Rect region{c[0].x * UnitsPerWorld + offset.x, offset.y - c[2].y * UnitsPerWorld, (c[2].x - c[0].x) * UnitsPerWorld,
                          (c[2].y - c[0].y) * UnitsPerWorld};
        clip = clipped ? Intersect(clip, region) : region;
        clipped = true;
    }
    return clipped;
}

/// Buttons lie on rows, and rows in lists: what one has no use for goes to whatever around it has.
template <class Told>
UICollider* WhoHears(UICollider* at, Event<Told> UICollider::* told) {
    while (at && (at->*told).IsEmpty()) at = at->Object().Parent() ? at->Object().Parent()->GetInParent<UICollider>() : nullptr;
    // Null if nobody up to the root listens, or if there was nothing to start from.
    return at;
}

/// A page's or a popup's own panel: those of lists clip.
UIPanel* PageOf(const UICollider* touched) {
    // Goes on past panels that clip, so a button in a list belongs to the page around the list.
    // Null for what lies on no page.
    for (const GameObject* at = touched ? &touched->Object() : nullptr; at; at = at->Parent())
        if (UIPanel* panel = at->Get<UIPanel>(); panel && !panel->Clips()) return panel;
    return nullptr;
}

/// What the finger lies on. A button shrinks a little while it is pressed: whoever holds it by its rim still does.
UICollider* Under(const UITouch& touch, UISystem& ui) {
    // The share of the way to the button's middle by which the finger is moved for a second try:
    // 100 units away from the middle, it is tried at 95.
    constexpr float Shrunk = 0.05f;
    UICollider* over = ui.Pick(touch.position);
    if (!touch.pressed || over == touch.pressed || !touch.pressed->IsActive() || !touch.camera) return over;
    const Rect shape = touch.pressed->LocalRect();
    const Vec3 middle = touch.pressed->Object().WorldMatrix().Point({shape.x + shape.width / 2, shape.y + shape.height / 2, 0});
    // The second try counts only if it finds the pressed button itself. If a popup covers it, the
    // popup is found both times, and the first answer stands.
    return ui.Pick(Lerp(touch.position, touch.camera->InWindow(middle), Shrunk)) == touch.pressed ? touch.pressed.Get() : over;
}

/// Whoever touches a list that glides stops it; what has come under his finger by then isn't meant.
bool StopsGlide(const UICollider* touched) {
    // Climbs to the root rather than to the first list, so that lists within lists all stop.
    bool stops = false;
    for (const GameObject* at = touched ? &touched->Object() : nullptr; at; at = at->Parent()) {
        UIScrollView* view = at->Get<UIScrollView>();
        if (!view || !view->Glides()) continue;
        for (const bool down : {true, false}) view->Press(down);  // a button in it wouldn't tell it
        stops = true;
    }
    return stops;
}

// A drag forwarder without a scroll view has nobody to pass the pull to, so its handler on Dragged
// doesn't count.
bool PullsNothing(const UICollider& touched) {
    const UIDragForwarder* forwarder = touched.Object().Get<UIDragForwarder>();
    return touched.Dragged.IsEmpty() || (forwarder && !forwarder->ScrollView());
}

}  // namespace

// ---- order ----

void UISystem::SortOut() {
    // Cheap to call whenever the order matters: without a new tree version or the stale mark, it
    // returns at once.
    if (sortedVersion == world.TreeVersion() && !orderStale) return;
    sortedVersion = world.TreeVersion();
    orderStale = false;
    Sort(cameras, [](const UICamera* a, const UICamera* b) { return a->order < b->order; });
    Sort(panels, DrawnBefore);
    // Steps of 1000 leave room for solids between two panels. The widget lists are emptied here
    // because the next loop fills them anew.
    for (int i = 0; i < int(panels.size()); ++i) {
        panels[size_t(i)]->drawingOrder = i * 1000;
        panels[size_t(i)]->widgets.clear();
    }
    // Climbs to the nearest panel and notes the first other widget met on the way as the parent.
    // The climb ends at the panel's object, so a widget further up is no parent.
    for (UIWidget* widget : widgets) {
        const GameObject* at = &widget->Object();
        widget->parentWidget = at->widget != widget ? at->widget : nullptr;
        while (at && !at->panel) {
            at = at->Parent();
            if (at && at->widget && !widget->parentWidget) widget->parentWidget = at->widget;
        }
        UIPanel* panel = at ? at->panel : nullptr;
        // A widget's vertices depend on its panel, whose perspective bends them, so a move to
        // another panel must have them made again.
        if (widget->panel != panel) widget->Changed();
        widget->panel = panel;
        // A widget under no panel gets into no list and so isn't drawn.
        if (panel) panel->widgets.push_back(widget);
    }
    for (UIPanel* panel : panels) Sort(panel->widgets, [](const UIWidget* a, const UIWidget* b) { return a->depth < b->depth; });
}

const std::vector<UICamera*>& UISystem::Cameras() {
    SortOut();
    return cameras;
}

// Takes the cameras in the order last sorted and doesn't sort them itself; the lowest one that
// sees the layer wins.
UICamera* UISystem::CameraOf(int layer) {
    for (UICamera* camera : cameras)
        if (camera->Sees(layer)) return camera;
    return nullptr;
}

// ---- drawing ----

void UISystem::Build(Vec2 windowPixels) {
    if (!(windowSize == windowPixels))
        for (UIWidget* widget : widgets) widget->Changed();  // other pixels to stand on
    windowSize = windowPixels;
    ++frame;
    // The size of a target can only be asked while Draw has set the renderer. When Build is called
    // by itself, such a camera gets the window's size.
    for (UICamera* camera : cameras) camera->SetTargetSize(camera->target && renderer ? renderer->SizeOf(camera->target) : windowPixels);
    // By index, so that the loop survives if the list grows meanwhile, and reaches what was added.
    for (size_t i = 0; i < widgets.size(); ++i) {
        UIWidget& widget = *widgets[i];
        if (widget.IsAnchored()) widget.UpdateAnchors();
        widget.Prepare();
    }
    // After anchors and Prepare, so that what they change in the tree already counts in this
    // frame.
    SortOut();
    for (UISolids* solid : solids) solid->panel = PanelAbove(&solid->Object());
    const auto isBelow = [](const UISolids* a, const UISolids* b) { return a->Order() < b->Order(); };
    if (!std::is_sorted(solids.begin(), solids.end(), isBelow)) Sort(solids, isBelow);  // which takes memory
    // Resizing keeps the lists that are there, and Clear empties them one by one.
    layers.resize(cameras.size());
    for (size_t i = 0; i < cameras.size(); ++i) {
        layers[i].camera = cameras[i];
        UiList& list = layers[i].list;
        list.Clear();
        list.size = cameras[i]->Size();
        list.viewport = cameras[i]->Place();
        // Solids and panels, both sorted, are merged in one pass. With panels at 0 and 1000, a
        // solid of order 500 is drawn between them, and one of order 2500 after both.
        size_t next = 0;
        for (UIPanel* panel : panels) {
            while (next < solids.size() && solids[next]->Order() < panel->drawingOrder) DrawSolids(*solids[next++], *cameras[i], list);
            DrawPanel(*panel, *cameras[i], list);
        }
        while (next < solids.size()) DrawSolids(*solids[next++], *cameras[i], list);
    }
}

// The renderer has to be known before Build, which asks it for the sizes of targets and lets
// solids make their views. It is forgotten again at the end.
void UISystem::Draw(Renderer& r) {
    renderer = &r;
    Build(r.SizeOf({}));
    for (const bool isWindow : {false, true})
        for (const Layer& layer : layers) {
            const UICamera& camera = *layer.camera;
            // The first round takes cameras with a target, the second those that draw to the
            // window, so a picture is finished before a widget in the window shows it.
            if (!camera.target != isWindow) continue;
            // A target starts out transparent. The window isn't cleared here: the interface goes
            // over what is already in it, blurred first if the camera wants that.
            if (!isWindow) r.Clear(camera.target, {0, 0, 0, 0});
            else if (camera.blurs) r.Blur({}, {}, camera.blurRadius, 2);
            r.DrawUi(camera.target, layer.list);
            if (camera.imageHook) Guarded("an image hook", [&] { camera.imageHook(r, camera.target); });
        }
    renderer = nullptr;
}

void UISystem::DrawSolids(UISolids& solid, UICamera& camera, UiList& list) {
    // Solids go to one camera alone, the first that sees their layer, whereas widgets are drawn by
    // each camera that does.
    if (!renderer || CameraOf(solid.Object().Layer()) != &camera || (solid.panel && solid.panel->Alpha() <= 0)) return;
    const Vec2 offset = OffsetFor(camera, list);
    Rect clip{0, 0, list.size.x, list.size.y};
    Rect region;
    if (ClipOf(solid.panel, offset, region)) clip = Intersect(clip, region);
    // Under one unit there is nothing worth a view.
    if (clip.width < 1 || clip.height < 1) return;
    // The visible part, back in world units with y up, so its origin is the lower edge: with
    // offset.y 360 and a clip from 0 to 720, that is -360 units.
    const Rect part{(clip.x - offset.x) / UnitsPerWorld, (offset.y - clip.y - clip.height) / UnitsPerWorld, clip.width / UnitsPerWorld,
                    clip.height / UnitsPerWorld};
    const SceneView& view = solid.See(*renderer, part);
    // The batch keeps only the address of the view, which must therefore live until the list has
    // been drawn. It has no vertices, and DrawPanel never adds any to a batch with a scene.
    if (!view.items.empty()) list.batches.push_back({{}, UiShader::Picture, clip, {}, 0, 0, &view});
}

void UISystem::DrawPanel(UIPanel& panel, UICamera& camera, UiList& list) {
    if (panel.widgets.empty() || panel.Alpha() <= 0) return;
    const Vec2 offset = OffsetFor(camera, list);
    Rect clip{};
    if (ClipOf(&panel, offset, clip) && !camera.target) {  // to the pixel as frames are, or the outer line of what fills it would be cut
        // Edges are rounded without the camera's offset, as positions in the interface, and the
        // offset is put back afterwards.
        const PixelGrid pixels(windowSize, PixelsPerUnit());
        const float left = pixels.EdgeX(clip.x - offset.x), right = pixels.EdgeX(clip.x + clip.width - offset.x);
        const float upper = pixels.EdgeY(offset.y - clip.y), lower = pixels.EdgeY(offset.y - clip.y - clip.height);
        // Rounding can make both sides meet. The width stays above 0 here too, because 0 would
        // switch clipping off.
        clip = {left + offset.x, offset.y - upper, std::max(right - left, 1e-3f), upper - lower};
    }
    // Only the panel's own softness: a list inside a soft panel still has hard edges unless it
    // sets its own.
    const Vec2 soft = panel.clips ? panel.clipSoftness : Vec2();

    for (UIWidget* widget : panel.widgets) {
        if (!camera.Sees(widget->Object().Layer()) || widget->FinalAlpha() <= 0.001f) continue;
        DrawWidget(*widget);
        // Runs lie one behind the other in the widget's vertices; this is where the current one
        // begins.
        uint32_t first = 0;
        for (const UIRun& run : widget->runs) {
            UiBatch* batch = list.batches.empty() ? nullptr : &list.batches.back();
            // Only the last batch can be continued, so that the drawing order stays as it is.
            // Three widgets from one atlas share a batch; a text with another texture between them
            // makes it three.
            if (!batch || batch->scene || !(batch->texture == run.texture) || batch->shader != run.shader || !(batch->clip == clip) ||
                !(batch->clipSoft == soft)) {
                list.batches.push_back({run.texture, run.shader, clip, soft, uint32_t(list.vertices.size()), 0, nullptr});
                batch = &list.batches.back();
            }
            batch->vertexCount += run.count;
            for (uint32_t i = 0; i < run.count; ++i) {
                // A copy, because the widget keeps its vertices in units of the interface for
                // later frames and for other cameras, each with its own offset.
                UiVertex v = widget->vertices[first + i];
                v.x += offset.x;
                v.y = offset.y - v.y;
                list.vertices.push_back(v);
            }
            first += run.count;
        }
    }
}

void UISystem::DrawWidget(UIWidget& widget) {
    const uint32_t place = widget.Object().PlaceVersion();
    // Vertices are kept until the widget's version, its place or its alpha changes. Whatever else
    // Draw depends on must raise the version, or the old picture stays.
    if (widget.drawnVersion == widget.version && widget.drawnPlace == place && widget.drawnAlpha == widget.finalAlpha) return;
    // Noted before Draw runs: if the version rises during it, the two differ and the next frame
    // draws again.
    widget.drawnVersion = widget.version;
    widget.drawnPlace = place;
    widget.drawnAlpha = widget.finalAlpha;
    widget.vertices.clear();
    widget.runs.clear();
    UIQuads quads;
    quads.vertices = &widget.vertices;
    quads.runs = &widget.runs;
    Guarded(widget.GetType().name, [&] { widget.Draw(quads); });
    const Mat4& m = widget.Object().WorldMatrix();
    const UIPerspective* depth = widget.Panel() ? widget.Panel()->Object().Get<UIPerspective>() : nullptr;
    // Out of 256 rather than 255, so that the shift by 8 keeps full alpha exact: 255 * 256 >> 8 is
    // 255, and at one half 255 * 128 >> 8 is 127.
    const uint32_t alpha = uint32_t(Clamp01(widget.finalAlpha) * 256);
    for (UiVertex& v : widget.vertices) {
        Vec3 p = m.Point({v.x, v.y, 0});
        if (depth) p = depth->See(p);
        v.x = p.x * UnitsPerWorld;
        v.y = p.y * UnitsPerWorld;
        v.color = (v.color & 0xFFFFFF) | ((v.color >> 24) * alpha >> 8) << 24;
    }
}

// ---- picking ----

UICollider* UISystem::Pick(Vec2 share, UICamera** pickedBy) {
    // The cameras must be in order, since they are searched from the last, topmost one down.
    SortOut();
    UICamera* camera = nullptr;
    // What lies on top there. What can be clicked is `least` wide and high, even where it is drawn smaller.
    const auto topmost = [&](float least) -> UICollider* {
        for (size_t c = cameras.size(); c-- > 0;) {
            // What a camera draws into a target isn't at that place in the window, so it can't be
            // touched there.
            if (cameras[c]->target || !cameras[c]->Place().Contains(share)) continue;
            const Vec3 point = cameras[c]->Under(share);
            UICollider* best = nullptr;
            const UIPanel* bestPanel = nullptr;
            int64_t bestDepth = 0;
            for (UICollider* collider : colliders) {
                const GameObject& object = collider->Object();
                if (!cameras[c]->Sees(object.Layer())) continue;
                // The point below the object, without inverting a whole matrix.
                const Mat4& m = object.WorldMatrix();
                // Only the x and y part of the matrix is inverted. With a scale of 2 it is 4, and
                // a point 10 away from the object lies at 2 * 10 / 4 = 5 in its own measure.
                const float determinant = m.m[0] * m.m[5] - m.m[4] * m.m[1];
                // Scaled to nothing, or seen exactly from the side: no point lies on it.
                if (determinant == 0) continue;
                const float x = point.x - m.m[12], y = point.y - m.m[13];
                const Rect shape = collider->Clicked.IsEmpty() ? collider->LocalRect() : AtLeast(least, collider->LocalRect());
                if (!shape.Contains({(m.m[5] * x - m.m[4] * y) / determinant, (m.m[0] * y - m.m[1] * x) / determinant})) continue;

                const UIPanel* panel = PanelAbove(&object);
                // A collider without a widget lies below every widget of its panel, so a page's
                // background doesn't take touches from its buttons.
                const int64_t depth = object.widget ? object.widget->Depth() : INT64_MIN;
                if (best) {
                    if (panel != bestPanel && panel && bestPanel && DrawnBefore(panel, bestPanel)) continue;
                    if (panel == bestPanel && depth < bestDepth) continue;
                }
                // Clipping panels further up count as well. This is asked before the collider
                // becomes the best, or a row scrolled out of sight would hide what can be seen.
                bool visible = true;
                for (const UIPanel* at = panel; at && visible; at = PanelAbove(at->Object().Parent()))
                    if (at->clips) visible = at->IsVisible(point);
                if (!visible) continue;
                best = collider;
                bestPanel = panel;
                bestDepth = depth;
            }
            // A camera with nothing at this point lets the touch through to the one below.
            if (best) {
                camera = cameras[c];
                return best;
            }
        }
        return nullptr;
    };
    UICollider* hit = topmost(0);
    // First exactly, then with room for a thumb, but only if the exact hit has no use for a touch
    // of its own. A button 30 wide gains 13 on either side, yet never takes a touch from a
    // neighbour that answers.
    if (!hit || !Answers(*hit)) {
        UICamera* exact = camera;
        const UICollider* pulled = hit && !hit->Dragged.IsEmpty() ? hit : nullptr;  // goes on being pulled, but by what is in it
        UICollider* near = topmost(Thumb);
        // On something that can be pulled, only a button within it may step in. Otherwise the
        // exact hit stays, and its camera with it, which the second search may have replaced.
        if (near && !near->Clicked.IsEmpty() && (!pulled || near->Object().IsBelow(pulled->Object()))) hit = near;
        else camera = exact;
    }
    // Without a hit `pickedBy` isn't written, so callers set it beforehand.
    if (hit && pickedBy) *pickedBy = camera;
    return hit;
}

// ---- touches ----

UITouch& UISystem::TouchOf(int finger) {
    for (UITouch& touch : touches)
        if (touch.finger == finger) return touch;
    // A new entry may move the list: references from earlier calls no longer hold after this.
    touches.emplace_back().finger = finger;
    return touches.back();
}

void UISystem::Handle(const InputEvent& event) {
    switch (event.kind) {
        case InputEvent::Kind::PointerDown: {
            UITouch& touch = TouchOf(event.finger);
            touch.position = touch.downPosition = event.position;
            Press(touch);
            break;
        }
        case InputEvent::Kind::PointerMove:
            Move(TouchOf(event.finger), event.position);
            break;
        case InputEvent::Kind::PointerUp: {
            UITouch& touch = TouchOf(event.finger);
            // The last stretch is pulled before the release, so that a list ends up where the
            // finger left it.
            if (!(touch.position == event.position)) Move(touch, event.position);
            Release(touch);
            break;
        }
        case InputEvent::Kind::Wheel:
            // On a desk the wheel stands for two fingers.
            AnyPinched(event.delta.y * WheelPinch);
            if (const Ref<UICollider> target = Pick(event.position)) {
                // The wheel has no touch of its own. This one lets handlers ask CurrentTouch for
                // the place and the delta.
                UITouch turn;
                turn.position = event.position;
                turn.delta = event.delta;
                current = &turn;
                if (const UICollider* list = WhoHears(target.Get(), &UICollider::Scrolled)) list->Scrolled(event.delta.y);
                current = nullptr;
                // Asked again, since a handler of Scrolled has run in between.
                if (target) target->Pinched(event.delta.y * WheelPinch);
            }
            break;
        case InputEvent::Kind::KeyDown:
            if (focus) Typed(event);  // who writes wants letters, not what hangs on their keys
            else AnyKey(event.key);
            break;
        case InputEvent::Kind::Text:
        case InputEvent::Kind::Composing:
            Typed(event);
            break;
        default:
            break;
    }
}

void UISystem::Press(UITouch& touch) {
    UICamera* camera = nullptr;
    UICollider* target = Pick(touch.position, &camera);
    touch.down = true;
    touch.dragging = touch.longPressed = false;
    touch.downTime = world.Clock().unscaledTime;
    touch.camera = camera;
    lastDownFrame = world.Clock().frame + 1;  // input comes before the frame that sees it
    touch.pressed = nullptr;
    UITouch told = touch;  // the filter and handlers may bring other touches, which moves the list
    current = &told;
    const LastClick& last = world.Service<LastClick>();
    const Vec2 size = camera ? camera->Size() : Vec2{1280, 720}, way = told.position - last.position;
    // An echo comes soon after the last click and less than 12 units from it, where that click has
    // changed what lies there. Shares are turned into units first: 0.01 of a width of 1280 is 12.8
    // and already too far. Colliders with UIFastTaps are exempt.
    told.isEcho = !(target && target->Object().Get<UIFastTaps>()) && told.downTime - last.time < DoubleClick &&
                  (last.HasMadeRoom(target) || PageOf(target) != last.page.Get()) &&
                  Length(Vec2{way.x * size.x, way.y * size.y}) < DragThreshold;
    // The filter isn't asked about an echo. When a press is refused, the touch is still down but
    // holds nothing, and nobody is told.
    const bool taken = !told.isEcho && (!filter || filter(told, target, true));
    if (taken) {
        told.pressed = target;
        told.longPressed = StopsGlide(target);  // no click follows, as after a long press
    }
    // Found again by its number, because `touch` may refer to memory that the list has given up.
    // It happens before the events, so that handlers see the finished state in Touches.
    for (UITouch& one : touches)
        if (one.finger == told.finger) one.pressed = told.pressed, one.isEcho = told.isEcho, one.longPressed = told.longPressed;
    if (taken) {
        AnyPressed(told);
        if (target) target->Pressed(true);
    }
    current = nullptr;
}

void UISystem::Move(UITouch& touch, Vec2 position) {
    const UICamera* camera = touch.camera ? touch.camera.Get() : cameras.empty() ? nullptr : cameras.front();
    const Vec2 size = camera ? camera->Size() : Vec2{1280, 720};
    const bool leaves = position.x < Left;  // what he has pulled or carried until then stays where it is
    // Leaving counts as no movement, so neither a pull nor a pinch gets the jump to the far
    // position.
    const Vec2 moved = leaves ? Vec2() : position - touch.position;
    touch.delta = {moved.x * size.x, -moved.y * size.y};
    touch.position = position;
    if (!touch.down) {
        // Only the mouse can hover; a finger that isn't down is nowhere.
        if (touch.finger != 0) return;
        UICollider* over = Pick(position);
        if (touch.hovered == over) return;
        if (touch.hovered) touch.hovered->Hovered(false);
        touch.hovered = over;
        if (over) over->Hovered(true);
        return;
    }
    const Vec2 way = position - touch.downPosition;
    const Ref<UICollider> button = touch.pressed;
    if (!touch.dragging) {
        if (Length(Vec2{way.x * size.x, way.y * size.y}) < DragThreshold) return;
        touch.dragging = true;
        if (!leaves) touch.delta = {way.x * size.x, -way.y * size.y};  // nothing of the way is lost
        // The pull goes to the nearest collider around the button that listens to it. If there is
        // none, or it would pull nothing, the button keeps the press and may still be clicked.
        if (UICollider* list = WhoHears(button.Get(), &UICollider::Dragged); list && !PullsNothing(*list)) touch.pressed = list;
    }

    const UITouch told = touch;
    // The pull has passed to a list, so the button is let go at once, and the release will not
    // click it.
    if (button && told.pressed != button) {
        current = &told;
        button->Pressed(false);
        current = nullptr;
    }
    for (const UITouch& other : touches) {
        if (other.finger == told.finger || !other.down) continue;
        const auto distance = [&](Vec2 a) { return Length(Vec2{(a.x - other.position.x) * size.x, (a.y - other.position.y) * size.y}); };
        // The distance now less the distance before. With the other finger at 0.5 and this one
        // going from 0.6 to 0.7 of a width of 1280, it is 256 - 128 = 128 units.
        const float wider = distance(position) - distance(position - moved);
        const bool pinches =
            told.pressed && told.pressed == other.pressed && !told.pressed->Pinched.IsEmpty();  // both fingers on one thing
        AnyPinched(wider);
        // Fingers on different things each go on pulling their own. Only the first other finger
        // that is down is considered.
        if (!pinches) break;
        if (told.pressed) told.pressed->Pinched(wider);
        // While two fingers pinch one thing, it isn't pulled as well.
        return;
    }
    if (leaves) return;
    current = &told;
    AnyDragged(told);
    // AnyDragged comes first and may have removed or hidden the target, hence both questions.
    if (told.pressed && told.pressed->IsActive()) told.pressed->Dragged(told.delta);
    current = nullptr;
}

void UISystem::Release(UITouch& touch) {
    // A release whose press was never seen tells nobody anything.
    if (!touch.down) return;
    const UITouch told = touch;
    // Cleared before any handler runs: whoever looks at Touches from one finds the finger up, and
    // the rest works on the copy.
    touch.down = touch.dragging = false;
    touch.pressed = nullptr;
    current = &told;
    const Vec2 way = told.position - told.downPosition, size = told.camera ? told.camera->Size() : Vec2{1280, 720};
    // After 30 units a touch is past DragThreshold and counts as dragging, but on a button that
    // pulls nothing it is under MostSlip and still clicks.
    const bool isSlip = told.pressed && PullsNothing(*told.pressed) && Length(Vec2{way.x * size.x, way.y * size.y}) < MostSlip;
    UICollider* over = Under(told, *this);
    const bool wanted = !told.isEcho && (!filter || filter(told, over, false));
    AnyReleased(told);
    // A press always ends, also under a popup that has opened meanwhile.
    if (told.pressed) {
        told.pressed->Pressed(false);
        // Asked again, because the handler of Pressed may have removed it.
        if (told.dragging && told.pressed) told.pressed->DragEnded();
    }
    if (wanted && (!told.dragging || isSlip) && !told.longPressed) {
        if (!told.pressed || !told.pressed->Clicked.IsEmpty()) {
            UICollider* clicked = told.pressed ? told.pressed.Get() : over;
            // Noted before the click is told, while the page is still the one that was clicked:
            // Press compares the next touch with it to recognise an echo.
            world.Service<LastClick>().Begin(clicked, PageOf(clicked), told.position, world.Clock().unscaledTime);
        }
        AnyClicked(over);
        // Press and release must meet on the same collider. AnyClicked is told even if they don't,
        // and also over nothing.
        if (over && told.pressed == over && over->IsActive()) over->Clicked();
    }
    current = nullptr;
}

void UISystem::Update() {
    // By index, since a handler may add touches and so move the list.
    for (size_t i = 0; i < touches.size(); ++i) {
        UITouch& touch = touches[i];
        if (!touch.down || touch.dragging || touch.longPressed || !touch.pressed) continue;
        if (world.Clock().unscaledTime - touch.downTime < LongPressSeconds || touch.pressed->LongPressed.IsEmpty()) continue;
        if (Under(touch, *this) != touch.pressed) continue;  // its page has gone, or a popup has come
        // Set before the handler runs: it is told once for each press, and Release then leaves out
        // the click.
        touch.longPressed = true;
        const UITouch told = touch;
        current = &told;
        told.pressed->LongPressed();
        current = nullptr;
    }
}

}  // namespace engine
