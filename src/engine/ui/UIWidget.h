#pragma once

#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Ref.h"
#include "engine/render/Quads.h"

namespace engine {

struct EnumType;
class UIPanel;
class UISystem;

/// Interface units in one unit of the world.
inline constexpr float UnitsPerWorld = 360;

/// Nine places of a rectangle, row by row.
enum class Pivot : int32_t { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
const EnumType* EnumNames(const Pivot*);
/// From the rectangle's lower left corner, as a share of its size.
constexpr Vec2 PivotOffset(Pivot pivot) { return {float(int(pivot) % 3) / 2, 1 - float(int(pivot) / 3) / 2}; }

/// Vertices in a row that share their state.
struct UIRun {
    Texture texture;
    UiShader shader;
    uint32_t count;
};

/// One edge that follows another object's rectangle. Without a target the edge is free.
struct UIAnchor {
    Ref<GameObject> target;  // a widget, a panel, or the root for the whole screen
    float relative = 0;      // 0 its left or bottom edge, 1 its right or top edge
    float absolute = 0;      // units further right or up
};

/// A rectangle of the interface: place and size in whole units, depth within its panel, colour and alpha.
///
/// A widget's alpha multiplies into the widgets below it; several may share one object.
class UIWidget : public Component {
    COMPONENT(UIWidget, Component)
public:
    int Width() const { return width; }
    int Height() const { return height; }
    void SetSize(int newWidth, int newHeight);
    void SetWidth(int value) { SetSize(value, height); }
    void SetHeight(int value) { SetSize(width, value); }
    int Depth() const { return depth; }
    void SetDepth(int value);
    Color GetColor() const { return color; }
    void SetColor(Color value);
    float Alpha() const { return color.a; }
    void SetAlpha(float value) { SetColor({color.r, color.g, color.b, value}); }
    Pivot GetPivot() const { return pivot; }
    void SetPivot(Pivot value);  // the rectangle stays where it is

    /// The rectangle below this object: x, y is its lower left corner.
    Rect LocalRect() const;
    /// 0 lower left, 1 upper left, 2 upper right, 3 lower right.
    void WorldCorners(Vec3 (&corners)[4]) const;

    UIPanel* Panel() const;
    /// The alpha that is drawn: this one's times all above it, the panel's included.
    float FinalAlpha() const;

    // ---- anchors ----
    UIAnchor left, right, bottom, top;
    /// All four edges to one object, at the distances they have now or as given (left, bottom, right, top).
    void AnchorTo(GameObject* target);
    void AnchorTo(GameObject* target, int l, int b, int r, int t);
    bool IsAnchored() const { return left.target || right.target || bottom.target || top.target; }
    void UpdateAnchors();

    /// Something about its look changed: the next frame makes its quads anew.
    void Changed() { ++version; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;

    /// Adds its quads, in units below this object (y up); colours without the final alpha, which is multiplied in later.
    virtual void Draw(class UIQuads& quads);
    Color Tint() const { return {color.r, color.g, color.b, 1}; }
    /// Called once a frame before drawing, for what follows data or time.
    virtual void Prepare() {}
    virtual void SizeChanged() {}

    int width = 100, height = 100;
    int depth = 0;
    Pivot pivot = Pivot::Center;
    Color color;

private:
    friend class UISystem;
    friend class UIPanel;
    mutable uint32_t version = 1;
    // What UISystem keeps from frame to frame.
    mutable uint32_t drawnVersion = 0, drawnPlace = 0, alphaFrame = 0;
    mutable UIPanel* panel = nullptr;
    mutable UIWidget* parentWidget = nullptr;
    mutable float finalAlpha = 1, drawnAlpha = -1;
    std::vector<UiVertex> vertices;  // ready to copy: in world units of the interface, final colours
    std::vector<UIRun> runs;
};

/// Where a widget puts its quads.
class UIQuads {
public:
    /// `uv` is x, y, width, height in the texture, y down. Corners may be coloured apart: upper and lower.
    void Add(Texture texture, const Rect& place, const Rect& uv, Color upper, Color lower, UiShader shader = UiShader::Picture);
    void Add(Texture texture, const Rect& place, const Rect& uv, Color color, UiShader shader = UiShader::Picture) {
        Add(texture, place, uv, color, color, shader);
    }
    /// Any quad: upper left, upper right, lower right, lower left.
    void Add(Texture texture, const Vec2 (&corners)[4], const Vec2 (&uvs)[4], Color color, UiShader shader = UiShader::Picture);
    /// Without a picture: each corner in its own colour.
    void Add(const Vec2 (&corners)[4], const Color (&colors)[4]);

private:
    friend class UISystem;
    std::vector<UiVertex>* vertices = nullptr;
    std::vector<UIRun>* runs = nullptr;
    void Count(Texture texture, UiShader shader);
};

}  // namespace engine
