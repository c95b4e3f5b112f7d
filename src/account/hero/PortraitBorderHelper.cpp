/*
 * Fits a hero's picture into its frame by working out the texture's border and drawn size from
 * `innerSize`, `outerSize` and the picture's own size. Apply and a change of size noticed in
 * OnUpdate both lead to Refresh, which remembers the race for later updates. Without a picture
 * Refresh leaves the texture as it is.
 */
#include "account/hero/PortraitBorderHelper.h"

#include <algorithm>

#include "data/tables/LookTables.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(PortraitBorderHelper, configName, outerSize, innerSize)

void PortraitBorderHelper::Apply(UITexture& texture, int32_t raceType) {
    if (PortraitBorderHelper* helper = texture.Object().Get<PortraitBorderHelper>()) helper->Refresh(raceType);
}

// The order counts: inner becomes at least 1, then outer at least inner, so Refresh divides by 1
// or more.
void PortraitBorderHelper::ClampSizes() {
    innerSize = {std::max(innerSize.x, 1.0f), std::max(innerSize.y, 1.0f)};
    outerSize = {std::max(outerSize.x, innerSize.x), std::max(outerSize.y, innerSize.y)};
}

void PortraitBorderHelper::Refresh(int32_t raceType) {
    UITexture* texture = Object().Get<UITexture>();
    if (!texture || !texture->GetPicture()) return;
    texture->SetBorderOffset({PortraitBorderConfigTable::GetBorderOffsetX(configName.View(), raceType),
                              PortraitBorderConfigTable::GetBorderOffsetY(configName.View(), raceType)});
    ClampSizes();
    const Vec2 size = texture->GetPicture()->size;
    // A picture 240 wide, with outer 120 and inner 100, gets 240 - 200 = 40: 20 on either side,
    // drawn 140 wide.
    const Vec2 border{size.x - size.x * innerSize.x / outerSize.x, size.y - size.y * innerSize.y / outerSize.y};
    texture->SetBorder({border.x / 2, border.y / 2, border.x / 2, border.y / 2});
    texture->SetSize(int(border.x + innerSize.x), int(border.y + innerSize.y));
    _lastRaceType = raceType;
}

void PortraitBorderHelper::OnCreate() { ClampSizes(); }

void PortraitBorderHelper::OnUpdate() {
    if (Length(outerSize - _prevOuterSize) < 1e-4f && Length(innerSize - _prevInnerSize) < 1e-4f) return;
    Refresh(_lastRaceType);
    _prevOuterSize = outerSize;
    _prevInnerSize = innerSize;
}

}  // namespace game
