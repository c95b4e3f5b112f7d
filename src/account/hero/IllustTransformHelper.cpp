/*
 * Fits the picture beside it to a row of the table, or to its own size when there is none.
 */
#include "account/hero/IllustTransformHelper.h"

#include "data/tables/LookTables.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(IllustTransformHelper, category)

void IllustTransformHelper::Refresh(int32_t raceType, const IllustTransformConfig* config) {
    UITexture* texture = Object().Get<UITexture>();
    if (!texture || !texture->GetPicture()) return;
    if (!config) config = IllustTransformTable::Instance().GetTransformConfig(category.View(), raceType);
    // The whole product is cut to whole units below: 333 at a scale of 0.5 becomes 166. Without a
    // row the place goes back to zero, too.
    const Vec2 size = config ? config->orgSize * config->scale : texture->GetPicture()->size;
    texture->SetSize(int(size.x), int(size.y));
    Object().SetLocalPosition(config ? Vec3{config->offset.x, config->offset.y, 0} : Vec3());
}

}  // namespace game
