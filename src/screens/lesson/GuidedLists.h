#pragma once

#include "ui/UIList.h"

namespace game {

/// Lets lessons point at the entries of one kind of list, by their place or by a number of their records:
///
///     const GuidedList<UIItemList> things("ItemElem", [](const ItemSchema& item) { return item.type; });
struct GuidedListKind {
    const char* name;  // its "targetType" in lessons

    virtual ~GuidedListKind() = default;
    virtual bool IsOn(const GameObject& object) const = 0;
    virtual GameObject* FindByIndex(GameObject& listObject, int32_t index) const = 0;
    virtual GameObject* FindByKey(GameObject& listObject, int32_t key) const = 0;

    static const GuidedListKind* Find(std::string_view name);

protected:
    explicit GuidedListKind(const char* name);
};

template <class ListT>
class GuidedList final : public GuidedListKind {
public:
    using Record = std::remove_reference_t<decltype(*std::declval<typename ListT::Value>())>;
    enum Scrolling { Scrolls, Stays };
    /// A record without a key is passed over; without `key` there is none to look for.
    GuidedList(const char* name, std::optional<int32_t> (*key)(const Record&), Scrolling scrolling = Scrolls)
        : GuidedListKind(name), key(key), scrolling(scrolling) {}

    bool IsOn(const GameObject& object) const override { return object.GetInChildren<ListT>() != nullptr; }
    GameObject* FindByIndex(GameObject& listObject, int32_t index) const override {
        ListT& list = *listObject.GetInChildren<ListT>();
        return Shown(list, list.ContElems().ValueAt(index));
    }
    GameObject* FindByKey(GameObject& listObject, int32_t wanted) const override {
        ListT& list = *listObject.GetInChildren<ListT>();
        if (key)
            for (typename ListT::Elem* element : list.ContElems())
                if (element && element->Source() && key(*element->Source()) == wanted) return Shown(list, element);
        return nullptr;
    }

private:
    GameObject* Shown(ListT& list, typename ListT::Elem* element) const {
        if (!element) return nullptr;
        if (scrolling == Scrolls) list.Focus([element](typename ListT::Elem& each) { return &each == element; });
        return &element->Object();
    }
    std::optional<int32_t> (*key)(const Record&);
    Scrolling scrolling;
};

}  // namespace game
