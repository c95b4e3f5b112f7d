#pragma once

#include <vector>

#include "engine/input/InputEvent.h"
#include "engine/object/World.h"
#include "engine/render/Quads.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIPanel.h"

namespace engine {

class UISolids;

/// One finger or the mouse. The same number everywhere: 0 is the mouse, touches count from 1.
struct UITouch {
    int finger = -1;
    Vec2 position, downPosition;  // shares of the window
    Vec2 delta;                   // units since the last event
    Ref<UICollider> pressed;      // what was under it when it came down
    Ref<UICollider> hovered;
    Ref<UICamera> camera;
    bool down = false, dragging = false, longPressed = false;
    bool isEcho = false;  // the second half of a double click, over what the first half has brought
    double downTime = 0;
};

/// The interface of one world: draws all panels in one order, and finds in the same order what a finger touches.
///
/// The order is camera, sorting order, panel depth, widget depth, and among equals the one shown last lies on top.
class UISystem {
public:
    explicit UISystem(World& world) : world(world) {}

    // ---- drawing ----
    /// One list for each camera, from the lowest up. Lists and their memory are kept for the next frame.
    void Build(Vec2 windowPixels);
    /// Builds and draws everything: first the pictures that others show, then the window.
    void Draw(Renderer& renderer);
    struct Layer {
        UICamera* camera;
        UiList list;
    };
    const std::vector<Layer>& Layers() const { return layers; }

    // ---- input ----
    void Handle(const InputEvent& event);
    /// Long presses and the like: once a frame, before updates.
    void Update();

    /// Asked before every press and release; false refuses it. A refused release still ends the press.
    Func<bool(const UITouch& touch, UICollider* target, bool down)> filter;
    Event<const UITouch&> AnyPressed, AnyReleased, AnyDragged;  // also where nothing is hit
    Event<UICollider*> AnyClicked;
    Event<float> AnyPinched;  // change of the distance between two fingers anywhere, in units; also by the wheel
    Event<Key> AnyKey;
    Event<const InputEvent&> Typed;  // text and keys, for the focused input; AnyKey is silent meanwhile

    UICollider* Pick(Vec2 windowShare, UICamera** camera = nullptr);
    bool IsOverWidget(Vec2 windowShare) { return Pick(windowShare) != nullptr; }
    const UITouch* CurrentTouch() const { return current; }  // while an event is being told
    const std::vector<UITouch>& Touches() const { return touches; }
    bool WentDownThisFrame() const { return lastDownFrame == world.Clock().frame; }

    // ---- cameras ----
    const std::vector<UICamera*>& Cameras();  // by order
    UICamera* CameraOf(int layer);            // the first that sees the layer
    Vec2 WindowSize() const { return windowSize; }
    float PixelsPerUnit() const { return windowSize.x < windowSize.y * 1.2f ? windowSize.x / 720 : windowSize.y / 720; }

    /// Text input goes to one component at a time.
    Ref<Component> focus;

private:
    friend class UIWidget;
    friend class UIPanel;
    friend class UICamera;
    friend class UICollider;
    friend class UISolids;

    void SortOut();  // who belongs to which panel, when the tree has changed
    void DrawPanel(UIPanel& panel, UICamera& camera, UiList& list);
    void DrawSolids(UISolids& solid, UICamera& camera, UiList& list);
    void DrawWidget(UIWidget& widget);
    UITouch& TouchOf(int finger);
    void Press(UITouch& touch);
    void Move(UITouch& touch, Vec2 position);
    void Release(UITouch& touch);

    World& world;
    std::vector<UIWidget*> widgets;
    std::vector<UIPanel*> panels;
    std::vector<UICamera*> cameras;
    std::vector<UICollider*> colliders;
    std::vector<UISolids*> solids;
    Renderer* renderer = nullptr;  // while it draws
    std::vector<Layer> layers;
    std::vector<UITouch> touches;
    const UITouch* current = nullptr;
    Vec2 windowSize{1280, 720};
    uint32_t sortedVersion = 0;
    uint32_t frame = 0;
    uint64_t lastDownFrame = 0;
    bool orderStale = true;
};

}  // namespace engine
