#pragma once

#include "engine/base/PerWorld.h"
#include "engine/object/Asset.h"
#include "engine/ui/Atlas.h"
#include "engine/ui/UIWidget.h"

namespace engine {

enum class FillDirection : int32_t { Right, Left, Up, Down };
const EnumType* EnumNames(const FillDirection*);

/// A picture of an atlas, stretched as its border says.
class UISprite : public UIWidget {
    COMPONENT(UISprite, UIWidget)
public:
    const Ptr<Atlas>& GetAtlas() const;  // the interface's own, unless another is set
    void SetAtlas(Ptr<Atlas> value);
    const String& Sprite() const { return sprite; }
    void SetSprite(const String& value);
    bool HasPicture() const { return GetAtlas() && !sprite.empty() && GetAtlas()->Has(sprite); }
    /// The picture's own size.
    void MakePixelPerfect();

    /// Left, bottom, right, top. Replaces the atlas entry's own border while any value is not 0.
    Vec4 CustomBorder() const { return customBorder; }
    void SetCustomBorder(Vec4 value);
    void SetFillAmount(float value);
    void SetFillDirection(FillDirection value);
    void SetGray(bool value);

    /// What sprites without an atlas of their own are taken from.
    static inline PerWorld<Ptr<Atlas>> defaultAtlas;

protected:
    void Draw(UIQuads& quads) override;
    void Prepare() override;

private:
    AssetRef<Atlas> atlas;
    String sprite;
    AtlasStrip strip{};  // where it was drawn from, if that may go
    Vec4 customBorder;
    float fillAmount = 1;
    FillDirection fillDirection = FillDirection::Right;
    bool mirrored = false, gray = false;
};

/// A texture as an asset: a picture that stands alone.
struct TextureAsset {
    static constexpr const char* AssetKind = "texture";
    Texture texture;
    Vec2 size;  // units
    String path;
    Renderer* renderer = nullptr;
    ~TextureAsset();
};

const EnumType* EnumNames(const UiShader*);

/// A picture of its own: photographs, backgrounds, what a camera sees.
class UITexture : public UIWidget {
    COMPONENT(UITexture, UIWidget)
public:
    const Ptr<TextureAsset>& GetPicture() const { return picture.Get(); }
    void SetPicture(Ptr<TextureAsset> value);
    void SetPicture(const String& path);
    /// A render target's texture, or any other that somebody else keeps.
    void SetTexture(Texture value);
    /// The part that is shown, in shares of the picture (y down); beyond 1 it repeats.
    void SetBorder(Vec4 border, float scale = 1);  // left, bottom, right, top, in texels
    Vec4 Border() const { return border; }
    /// With a border: the whole picture lies so many texels further on, so that its middle shows something else.
    void SetBorderOffset(Vec2 value);
    void SetFillAmount(float value);

protected:
    void Draw(UIQuads& quads) override;

private:
    void DrawRound(UIQuads& quads, Texture shown, const Rect& place, const Rect& uv) const;
    AssetRef<TextureAsset> picture;
    Texture texture;
    Rect uvRect{0, 0, 1, 1};
    Vec4 border;
    Vec2 borderOffset;  // texels
    float borderScale = 1, fillAmount = 1;
    UiShader shader =
        UiShader::Picture;  // how the picture meets what lies below it: gray, as light, as a mere shape in the widget's colour
    bool covers = false;    // fills the widget and keeps the picture's proportions: what doesn't fit is cut off
    bool round = false;     // only the ellipse that fits into the widget: faces in a ring
};

}  // namespace engine
