/*
 * Declares an info that shows an item of whatever kind, a list of such infos with a filter by
 * kind, and a tooltip around one. The list element adds only a reset of its tags, and the list
 * leaves the filtering to FilterByKind.
 */
#pragma once

#include "screens/parts/item/UIItemList.h"

namespace game {

/// A thing of any kind: what is common to all, and the one part that suits its kind.
class UIItemAllInOneInfo : public UIInfo<ItemSchema> {
    COMPONENT(UIItemAllInOneInfo, UIInfo<ItemSchema>)
public:
    // Null without a source; otherwise it is what CachedItemData gives, which callers have to
    // check as well.
    const game::ItemData* ItemData() const { return Source() ? Source()->CachedItemData() : nullptr; }

protected:
    void OnRefresh() override;

private:
    Ref<UIItemInfo> infoCommon;
    Ref<GameObject> rootEquipment;
    Ref<UIItemInfo> infoEquipment;
    Ref<GameObject> rootMaterial;
    Ref<UIItemInfo> infoMaterial;
    Ref<GameObject> rootEmoticon;
    Ref<UIItemInfo> infoEmoticon;
    Ref<GameObject> rootActorCard;
    Ref<UIItemInfo> infoActorCard;
    Ref<GameObject> rootWildCard;
    Ref<UIItemInfo> infoWildCard;
};

class UIItemAllInOneListElem : public UIItemAllInOneInfo {
    COMPONENT(UIItemAllInOneListElem, UIItemAllInOneInfo)
public:
    using UIItemAllInOneInfo::SetSourceOnly;
    UISource<ItemSchema>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        // Cleared before the new item is set, so tags from the item shown earlier don't stay on
        // the element.
        ResetTags();
        return UIItemAllInOneInfo::SetSourceOnly(source, param);
    }
};
class UIItemAllInOneList : public UIList<UIItemAllInOneListElem, ItemSchema> {
    COMPONENT(UIItemAllInOneList, UIList<UIItemAllInOneListElem, ItemSchema>)
public:
    List<ItemKindType> kindTypeFilters;  // empty: all

protected:
    List<Value> DoFilter(const List<Value>& sources) override { return FilterByKind(sources, kindTypeFilters); }
};

class UIItemAllInOneInfoTooltip : public UITooltipBase {
    COMPONENT(UIItemAllInOneInfoTooltip, UITooltipBase)
public:
    void SetSource(const Ptr<ItemSchema>& item);

private:
    Ref<UIItemAllInOneInfo> itemAllInOneInfo;
    // SetSource hides these and doesn't bring them back.
    List<Ref<GameObject>> hideOthers;
};

}  // namespace game
