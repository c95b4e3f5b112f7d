#pragma once

#include "engine/text/FontSet.h"

namespace engine {

/// One style of the interface's letters as an asset: whoever holds it can exchange where its letters come from.
struct UIFont {
    static constexpr const char* AssetKind = "ui font";
    FontStyle style = FontStyle::Text;

    /// Null: the faces that this machine has.
    const Ptr<const DynamicFont>& GetDynamicFont() const { return FontSet::Instance().GetDynamicFont(style); }
    void SetDynamicFont(Ptr<const DynamicFont> font) const { FontSet::Instance().SetDynamicFont(style, std::move(font)); }
};

}  // namespace engine
