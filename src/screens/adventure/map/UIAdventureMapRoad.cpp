/*
 * Turns a path into evenly spaced dots and draws the widget's sprite at each. Show rebuilds the
 * list and reports the change; Draw just reads it.
 */
#include "screens/adventure/map/UIAdventureMapRoad.h"

#include "engine/object/Members.h"

namespace game {

MEMBERS(UIAdventureMapRoad)

void UIAdventureMapRoad::Show(const std::vector<Vec2>& way) {
    constexpr float Apart = 12;
    dots.clear();
    float next = 0;  // from the beginning of the stretch
    for (size_t i = 1; i < way.size(); ++i) {
        const Vec2 stretch = way[i] - way[i - 1];
        const float length = Length(stretch);
        for (; next < length; next += Apart) dots.push_back(way[i - 1] + stretch * (next / length));
        // The rest of the spacing carries over the corner: stretches of 30 and 20 get dots at 0,
        // 12, 24 and then at 6, 18.
        next -= length;
    }
    Changed();
}

void UIAdventureMapRoad::Draw(UIQuads& quads) {
    constexpr float Size = 5;
    const Ptr<Atlas>& from = GetAtlas();
    const AtlasSprite* dot = from ? from->Find(Sprite()) : nullptr;
    if (!dot) return;
    for (const Vec2 at : dots) {
        SpriteQuad cut[9];
        const int count = dot->Cut({at.x - Size / 2, at.y - Size / 2, Size, Size}, cut);
        for (int i = 0; i < count; ++i) quads.Add(from->PageTexture(dot->page), cut[i].place, cut[i].uv, Tint());
    }
}

}  // namespace game
