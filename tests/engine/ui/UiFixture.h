/*
 * Gives interface tests a small world of their own, in which they build widgets, pass time and
 * touch things by hand. The Make functions hang objects under one root, Frame moves the world and
 * the interface on together, and Touch hands fingers to the same UISystem. Places given to Make
 * and to Touch share one measure, so a test can tap a widget at the numbers it was made with, as
 * long as its parents stand in the middle.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/object/World.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISystem.h"

namespace engine {

/// A world with an interface of 1280 by 720 units, and a finger.
class UiFixture : public testing::Test {
protected:
    // Ends with a first Frame, so the interface has been built once before a test adds anything.
    UiFixture() {
        root->Add<UIRoot>();
        root->SetLayer(8);
        camera = &world.Create("camera").Add<UICamera>();
        Frame();
    }

    /// Places are units from the middle, y up, like all places in the interface.
    GameObject& Make(const char* name, float x, float y, GameObject* parent = nullptr) {
        GameObject& object = world.Create(name, parent ? parent : root.Get());
        // A child takes its parent's layer; without a parent it gets 8, the layer of the root.
        object.SetLayer(parent ? parent->Layer() : 8);
        object.SetLocalPosition({x, y, 0});
        return object;
    }
    UICollider& MakeTouchable(const char* name, float x, float y, int width, int height, int depth = 0, GameObject* parent = nullptr) {
        GameObject& object = Make(name, x, y, parent);
        UIWidget& widget = object.Add<UIWidget>();
        widget.SetSize(width, height);
        widget.SetDepth(depth);
        return object.Add<UICollider>();
    }
    /// Shows so much of what lies in it.
    UIScrollView& MakeView(Vec2 size, UIScrollView::Movement movement = UIScrollView::Movement::Vertical, GameObject* parent = nullptr) {
        GameObject& object = Make("view", 0, 0, parent);
        UIPanel& panel = object.Add<UIPanel>();
        panel.SetClips(true);
        panel.SetClip({0, 0}, size);
        UIScrollView& view = object.Add<UIScrollView>();
        view.movement = movement;
        return view;
    }

    void Frame(float seconds = 0.02f) {
        ui.Update();
        world.Step(seconds);
        ui.Build({1280, 720});
        world.Sweep();
    }
    void Touch(InputEvent::Kind kind, float x, float y, int finger = 1) {
        InputEvent event;
        event.kind = kind;
        event.finger = finger;
        // Turns units from the middle into fractions of the screen with y down: (320, 180) becomes
        // (0.75, 0.25). The divisors must match the size that Frame builds for.
        event.position = {0.5f + x / 1280, 0.5f - y / 720};
        ui.Handle(event);
    }
    void Down(float x, float y, int finger = 1) { Touch(InputEvent::Kind::PointerDown, x, y, finger); }
    void Move(float x, float y, int finger = 1) { Touch(InputEvent::Kind::PointerMove, x, y, finger); }
    void Up(float x, float y, int finger = 1) { Touch(InputEvent::Kind::PointerUp, x, y, finger); }
    void Tap(float x, float y) {
        Down(x, y);
        Up(x, y);
    }

    World world;
    UISystem& ui = world.Service<UISystem>();
    // Stands after the world because members are made in the order of their declaration.
    Ref<GameObject> root = &world.Create("root");
    UICamera* camera = nullptr;
};

}  // namespace engine
