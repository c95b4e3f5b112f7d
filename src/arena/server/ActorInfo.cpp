/*
 * Builds the record with which a hero goes into a game, either around the very schema given or
 * around a clone that wears one preset.
 */
#include "arena/server/ActorInfo.h"

#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "engine/record/Copy.h"

namespace game::Arena::Virtual {

Ptr<ActorInfo> ActorInfo::Create(Ptr<ActorSchema> hero, const String& teamName) {
    const auto info = std::make_shared<ActorInfo>();
    info->schema = std::move(hero);
    info->teamName = teamName;
    return info;
}

Ptr<ActorInfo> ActorInfo::Create(const ActorSchema& hero, int32_t equipPresetIdx) {
    List<Ptr<ItemSchema>> worn = Empty;
    // Cloned, so that the conversion below works on the copy's own items and not on those the hero
    // still holds.
    for (const auto& item : ActorSchemaUtil::BuildItemListForPreset(hero, equipPresetIdx, true, true, true, true))
        if (item) worn.push_back(Clone(*item));
    ItemSchemaUtil::ConvertItemPresetsToDefault(worn, equipPresetIdx);

    const Ptr<ActorSchema> copy = hero.Clone();
    copy->presetEquips.clear();
    copy->presetEquips.push_back(std::move(worn));
    return Create(copy);
}

}  // namespace game::Arena::Virtual
