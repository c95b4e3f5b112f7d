/*
 * Base of panels that show one record: setting a record stores it and hands it on, and a separate
 * Refresh draws. Both go first through this panel and then through its chains, which are either
 * further sources of the same T or other targets that take a T. The tags are switched in between,
 * after the panel's own drawing. The static Process functions turn a template's formatters and
 * switchers into label texts and shown or hidden objects, by asking the panel for values and
 * conditions.
 */
#pragma once

#include "ui/UILabelFormatter.h"
#include "ui/UISource.h"

namespace game {

/// A named part of a panel that its screen shows or hides: a lock, a frame of selection. By a flag, or by asking each time.
struct UIInfoTagConfig {
    String name;
    Ref<GameObject> tagObject;

    // Set at run time.
    Func<bool()> tagActivator;
    // Whichever setter ran last decides: SetTagActive makes the flag count, SetTagActivator the
    // function.
    bool useActiveVariable = false, active = false;
    static const RecordType Type;
};

/// A panel that shows one record. Classes derive what depends on the record in MakeCache, and draw in OnRefresh.
template <class T>
class UIInfo : public UISource<T> {
    COMPONENT(UIInfo, UISource<T>)
public:
    using Value = SourceOf<T>;
    using UISource<T>::SetSourceOnly;

    // Nothing is drawn here. MakeCache runs before the chains get the record, so what it derives
    // is ready when they are set; a Refresh has to follow.
    UISource<T>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        _source = source;
        _param = param;
        MakeCache();
        ForEachChain([&](UISource<T>& c) { c.SetSourceOnly(source, param); },
                     [&](ISourceTarget<T>& c) { c.SetChainedSource(source, param); });
        return *this;
    }
    // MakeCache isn't run again: what it took from the param stays as it was until the next
    // SetSourceOnly.
    UISource<T>& SetParamOnly(const Ptr<UIParam>& param) override {
        _param = param;
        ForEachChain([&](UISource<T>& c) { c.SetParamOnly(param); }, [&](ISourceTarget<T>& c) { c.SetChainedParam(param); });
        return *this;
    }
    Value Source() const override { return _source; }
    Ptr<UIParam> Param() const override { return _param; }

    void Refresh() override {
        OnRefresh();
        RefreshTags();
        ForEachChain([](UISource<T>& c) { c.Refresh(); }, [](ISourceTarget<T>& c) { c.RefreshChained(); });
    }
    void RefreshTags() override {
        // A tag with neither flag nor activator is hidden.
        for (const auto& tag : tags)
            if (tag && tag->tagObject)
                tag->tagObject->SetActive(tag->useActiveVariable ? tag->active : tag->tagActivator && tag->tagActivator());
    }
    // Draws the panel's own part again, if it has a record; tags and chains are left out.
    void OnChangeLanguage() override {
        if (!IsAbsent(_source)) OnRefresh();
    }

    // ---- tags, by name; an unknown name does nothing ----
    void SetTagActivator(std::string_view name, Func<bool()> activator) {
        if (UIInfoTagConfig* tag = GetTagConfig(name)) {
            tag->useActiveVariable = false;
            tag->tagActivator = std::move(activator);
        }
    }
    void SetTagActive(std::string_view name, bool active) {
        if (UIInfoTagConfig* tag = GetTagConfig(name)) {
            tag->useActiveVariable = true;
            tag->active = active;
        }
    }
    // Tells the flag, not what is seen: an activator isn't asked.
    bool GetTagActivateState(std::string_view name) const {
        const UIInfoTagConfig* tag = GetTagConfig(name);
        return tag && tag->active;
    }
    GameObject* GetTagGameObject(std::string_view name) const {
        const UIInfoTagConfig* tag = GetTagConfig(name);
        return tag ? tag->tagObject.Get() : nullptr;
    }
    // Leaves the objects as they are; the next RefreshTags hides them, unless a setter ran in
    // between.
    void ResetTags() {
        for (const auto& tag : tags) {
            if (!tag) continue;
            tag->tagActivator = nullptr;
            tag->useActiveVariable = tag->active = false;
        }
    }

protected:
    virtual void OnRefresh() {}
    virtual void MakeCache() {}

    // ---- what a panel's template declares ----
    template <class F, class Provider, class Checker>
    static void ProcessLabelFormatters(const List<Ptr<F>>& formatters, Provider&& valueOf, Checker&& holds) {
        for (const auto& formatter : formatters)
            if (formatter && holds(formatter->condition)) Fill(*formatter, valueOf);
    }
    /// Only those that show one value, which changes while the record stays.
    template <class ValueT, class F, class Provider, class Checker>
    static void ProcessLabelFormatter(ValueT value, const List<Ptr<F>>& formatters, Provider&& valueOf, Checker&& holds) {
        for (const auto& formatter : formatters)
            if (formatter && formatter->args.Contains(value) && holds(formatter->condition)) Fill(*formatter, valueOf);
    }
    /// All hiding comes before any showing: an object that several name is shown when one asks for it.
    template <class S, class Checker>
    static void ProcessSwitchers(const List<Ptr<S>>& switchers, Checker&& holds) {
        // Conditions are asked once and before anything is switched, so that switching can't
        // change an answer halfway.
        List<bool> answers;
        for (const auto& switcher : switchers) answers.push_back(switcher && holds(switcher->condition));
        for (const bool show : {false, true})
            for (size_t i = 0; i < switchers.size(); ++i)
                for (size_t t = 0; switchers[i] && t < switchers[i]->targets.size(); ++t) {
                    const Ref<GameObject>& target = switchers[i]->targets[t];
                    // A target without an entry in actives counts as true. With actives {true,
                    // false} and a failing condition, target 0 gives 1 == 0 and is hidden, target
                    // 1 gives 0 == 0 and is shown.
                    const bool wanted = (switchers[i]->actives.ValueAt(int64_t(t), true) != 0) == (answers[i] != 0);
                    if (target && wanted == show) target->SetActive(show);
                }
    }

    List<Ref<UISourceBase>> chains;
    List<Ptr<UIInfoTagConfig>> tags;

private:
    template <class F, class Provider>
    static void Fill(F& formatter, Provider&& valueOf) {
        std::vector<FormatValue> values;
        values.reserve(formatter.args.size());
        for (const auto key : formatter.args) values.push_back(valueOf(key));
        formatter.Format(values);
    }
    UIInfoTagConfig* GetTagConfig(std::string_view name) const {
        // Of two tags with one name the first is found.
        for (const auto& tag : tags)
            if (tag && tag->name == name) return tag.get();
        return nullptr;
    }
    template <class Typed, class Target>
    void ForEachChain(Typed&& typed, Target&& target) {
        for (const Ref<UISourceBase>& chain : chains) {
            // A chain that is both counts as a source and is called once; one that is neither is
            // passed over.
            if (auto* same = dynamic_cast<UISource<T>*>(chain.Get())) typed(*same);
            else if (auto* other = dynamic_cast<ISourceTarget<T>*>(chain.Get())) target(*other);
        }
    }

    Value _source{};
    Ptr<UIParam> _param;
};
TEMPLATE_MEMBERS((class T), UIInfo, (T), chains, tags)

}  // namespace game
