#pragma once

#include <type_traits>

#include "core/Game.h"
#include "engine/object/Members.h"

namespace game {

/// What a screen hands to its panels beside the record: base of all such parameters.
struct UIParam {
    virtual ~UIParam() = default;
};

/// How a record of type T is held: numbers, enumerations and small values as they are, rows of static data (const T) by pointer,
/// records of the account shared.
template <class T>
struct SourceValue {
    using Type = std::conditional_t<std::is_const_v<T>, T*, Ptr<T>>;
};
template <class T>
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, String>)
struct SourceValue<T> {
    using Type = T;
};
template <class T>
using SourceOf = typename SourceValue<T>::Type;

/// A value that can be absent is; numbers never are.
template <class V>
bool IsAbsent(const V& value) {
    if constexpr (std::is_arithmetic_v<V> || std::is_enum_v<V>) return false;
    else if constexpr (std::is_same_v<V, String>) return value.IsNull();
    else return !value;
}

/// The base of everything that shows one record and can be told to draw itself anew. Binding never draws; Refresh always does.
class UISourceBase : public Component {
    COMPONENT(UISourceBase, Component)
public:
    int refreshOrder = 0;  // lower ones load their pictures first

    virtual bool IsList() const { return false; }
    virtual void Refresh() {}
    virtual void RefreshTags() {}
    virtual void OnChangeLanguage() {}
    /// A list has just made and bound this element, and not yet drawn it.
    virtual void OnCreatedByList() {}

    /// The record as a T, when the component is declared for exactly T.
    template <class T>
    SourceOf<T> GetSourceAs() const {
        const void* value = SourceType() == TypeKey<T>() ? SourceAddress() : nullptr;
        return value ? *static_cast<const SourceOf<T>*>(value) : SourceOf<T>();
    }
    template <class P>
    P* GetParamAs() const {
        return dynamic_cast<P*>(ParamPointer().get());
    }

protected:
    virtual const void* SourceType() const { return nullptr; }
    virtual const void* SourceAddress() const { return nullptr; }  // of a SourceOf<T>; valid until the next binding
    virtual Ptr<UIParam> ParamPointer() const { return nullptr; }
};

/// Takes part in a chain though it shows another record: turns what it gets into its own.
template <class T>
class ISourceTarget {
public:
    virtual ~ISourceTarget() = default;
    virtual void SetChainedSource(const SourceOf<T>& source, const Ptr<UIParam>& param) = 0;
    virtual void SetChainedParam(const Ptr<UIParam>& param) = 0;
    virtual void RefreshChained() = 0;
};

/// The typed layer: panels, lists and tabs bind a value through it.
template <class T>
class UISource : public UISourceBase {
    COMPONENT(UISource, UISourceBase)
public:
    using Value = SourceOf<T>;

    virtual UISource& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) {
        (void)source, (void)param;
        return *this;
    }
    virtual UISource& SetParamOnly(const Ptr<UIParam>&) { return *this; }
    virtual Value Source() const { return Value(); }
    virtual Ptr<UIParam> Param() const { return nullptr; }

    UISource& SetSourceOnly(const Value& source) { return SetSourceOnly(source, nullptr); }
    void SetSource(const Value& source, const Ptr<UIParam>& param = nullptr) { SetSourceOnly(source, param).Refresh(); }
    /// What another component shows; nothing when there is none.
    void SetSourceOf(const UISource* other) {
        if (other) SetSourceOnly(other->Source(), other->Param()).Refresh();
        else SetSourceOnly(Value(), nullptr).Refresh();
    }

protected:
    const void* SourceType() const override { return TypeKey<T>(); }
    const void* SourceAddress() const override {
        asked = Source();
        return &asked;
    }
    Ptr<UIParam> ParamPointer() const override { return Param(); }

private:
    mutable Value asked{};
};
TEMPLATE_MEMBERS((class T), UISource, (T))

}  // namespace game
