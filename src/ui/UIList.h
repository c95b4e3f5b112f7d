/*
 * Keeps a list of records and shows it by elements of type CompT, with the untyped work left to
 * UIListEngine. SetSourceList only stores; Renew filters, sorts and cuts the records and then lets
 * the engine build the elements, which asks back through the private Owner methods for the count,
 * the binding and the hooks. Selection calls go to the engine, and its answers come back as
 * OnSelected and SelectedEvent. Towards other code the list acts as a source whose record is that
 * of the first selected element.
 */
#pragma once

#include "core/AssertApplicationRunning.h"
#include "ui/UIListEngine.h"

namespace game {

/// A list of records: filtered, sorted, cut into pages, one element for each, with a selection. As a source it stands for the selected
/// record.
///
///     listMail->SetSourceList(mails).Renew();
template <class CompT, class SourceT>
class UIList : public UISource<SourceT>, private UIListEngine::Owner {
    COMPONENT(UIList, UISource<SourceT>)
public:
    using Value = SourceOf<SourceT>;
    using Elem = CompT;
    using UISource<SourceT>::SetSourceOnly;

    // ---- records ----
    UIList& SetSourceList(const List<Value>& sources) {
        // Nothing changes on screen before Renew; until the first one the unfiltered records are
        // what FilteredSources tells.
        _sources = sources;
        return *this;
    }
    const List<Value>& Sources() const { return _sources; }
    /// What the current page shows. AllFilteredSources has all pages.
    const List<Value>& FilteredSources() const { return renewed ? _filtered : _sources; }
    const List<Value>& AllFilteredSources() const { return renewed ? allFiltered : _sources; }
    int FilteredSourceCount() const { return int(FilteredSources().size()); }
    Func<List<Value>(const List<Value>&)> customFilter;
    Func<void(List<Value>&)> customSorter;

    int CurPage() const { return _curPage; }
    int PageCount() const { return _cachedPageCount; }
    // Goes by the page count of the last Renew, so before the first one only page 1 exists.
    bool HasPage(int page) const { return usePage && page >= 1 && page <= PageCount(); }
    UIList& SetPage(int page) {
        // A page that doesn't exist is ignored, which stops the next and previous steps at the
        // ends. Renew has to follow to show the new page.
        if (HasPage(page)) _curPage = page;
        return *this;
    }
    UIList& SetToNextPage() { return SetPage(_curPage + 1); }
    UIList& SetToPrevPage() { return SetPage(_curPage - 1); }

    // ---- elements ----
    void Renew() {
        FilterAndSort();
        renewed = true;
        // The creator's instances are kept in predefinedElems, so they are made once and serve
        // later renewals, too. They must stand there before the engine asks for its fixed
        // elements.
        if (predefinedElems.empty())
            if (auto* creator = this->Object().template Get<UIListPredefinedElemCreator>())
                for (const Ref<GameObject>& made : creator->Create())
                    if (CompT* element = made->Get<CompT>()) predefinedElems.push_back(element);
        engine.Renew();
    }
    void Clear() {
        // A list that is renewed and empty already is spared another round.
        if (renewed && _sources.empty() && engine.Elements().empty()) return;
        const bool keep = std::exchange(settings.keepScrollOnRenew, false);  // an emptied list starts at the top
        _sources = Empty;
        Renew();
        settings.keepScrollOnRenew = keep;
    }
    void Refresh() override { RefreshAllElems(); }
    void RefreshAllElems() {
        engine.ForEachChild([](UISourceBase& element, int index) {
            element.refreshOrder = index;
            element.Refresh();
        });
    }
    void RefreshAllTagsOfElems() {
        engine.ForEachChild([](UISourceBase& element, int) { element.RefreshTags(); });
    }
    void RefreshSelectedElems() {
        for (CompT* element : SelectedElems()) element->Refresh();
    }
    // Calls the function alone, not an overridden PostProcessComponent, and reaches just the
    // elements made so far.
    void PostProcessAllElems() {
        if (!postProcessor) return;
        for (CompT* element : ContElems())
            if (element) postProcessor(*element);
    }
    /// In the records' order; null for an absent record.
    List<CompT*> ContElems() const { return Typed(engine.Elements()); }
    List<CompT*> SelectedElems() const { return Typed(engine.SelectedElements()); }
    Func<void(CompT&)> postProcessor;

    // ---- selection ----
    Func<bool(CompT&)> selectionValidator;
    Event<CompT&> SelectedEvent, UnselectedEvent;
    void Select(const Func<bool(CompT&)>& wanted) { engine.Select(Test(wanted)); }
    void SelectIndex(int index) { engine.SelectIndex(index); }
    void SelectAndFocus(const Func<bool(CompT&)>& wanted) {
        Select(wanted);
        Focus(wanted);
    }
    void Unselect(const Func<bool(CompT&)>& wanted) { engine.Unselect(Test(wanted)); }
    void UnselectAll() { engine.UnselectAll(); }
    /// What was chosen before `renew`, and is still listed, is chosen afterwards: another filter or order is no other choice.
    void KeepChosen(const Func<void()>& renew) {
        // The records are noted, not the elements: a renewal reuses elements for other records.
        List<Value> chosen = Empty;
        for (const CompT* element : SelectedElems()) chosen.push_back(element->Source());
        renew();
        const auto wasChosen = [&chosen](const Value& record) {
            return std::ranges::any_of(chosen, [&record](const Value& one) { return IsSame(one, record); });
        };
        // Select in single mode drops the present choice first. So it is called only if a former
        // record is on the current page; else what the renewal chose would be lost.
        if (std::ranges::any_of(FilteredSources(), wasChosen)) Select([&](CompT& element) { return wasChosen(element.Source()); });
    }
    void SelectNext() { engine.SelectStep(1); }
    void SelectPrev() { engine.SelectStep(-1); }
    void Focus(const Func<bool(CompT&)>& wanted) { engine.Focus(Test(wanted)); }

    UIGrid* Grid() const { return engine.Grid(); }
    UITable* Table() const { return engine.Table(); }
    UIScrollView* ScrollView() const { return engine.ScrollView(); }
    bool IsPredefinedList() { return engine.IsPredefined(); }
    UIListSelectMode SelectMode() const { return settings.selectMode; }
    void SetSelectMode(UIListSelectMode mode) { settings.selectMode = mode; }

    // ---- as a source: the selection ----
    bool IsList() const override { return true; }
    // In single mode a record that no element shows leaves nothing selected; the param isn't used.
    UISource<SourceT>& SetSourceOnly(const Value& source, const Ptr<UIParam>&) override {
        Select([&](CompT& element) { return element.Source() == source; });
        return *this;
    }
    // With several selected, the one chosen first speaks for the list; with none it is an empty
    // Value.
    Value Source() const override {
        const auto chosen = SelectedElems();
        return chosen.empty() ? Value() : chosen[0]->Source();
    }
    Ptr<UIParam> Param() const override {
        const auto chosen = SelectedElems();
        return chosen.empty() ? nullptr : chosen[0]->Param();
    }

protected:
    // The derived class filters first, and customFilter then gets what is left; DoSort and
    // customSorter follow in the same way.
    virtual List<Value> DoFilter(const List<Value>& sources) { return sources; }
    virtual void DoSort(List<Value>&) {}
    /// The record of a fixed element; none leaves it as it is.
    virtual Value SelectPredefinedSource(const List<Value>& sources, CompT&, int index) { return sources.ValueAt(index); }
    virtual void PostProcessComponent(CompT& element) {
        if (postProcessor) postProcessor(element);
    }
    // The default picks the first element, and nobody if the first record is absent.
    virtual List<CompT*> SelectOnRenew(const List<CompT*>& elements) {
        return settings.selectOnRenew && !elements.empty() && elements[0] ? List<CompT*>{elements[0]} : List<CompT*>();
    }
    // Asked when an element is to be turned on; turning off needs no leave.
    virtual bool IsSelectable(CompT& element) { return !selectionValidator || selectionValidator(element); }
    virtual void OnSelected(CompT&) {}
    virtual void OnUnselected(CompT&) {}
    virtual void OnRenewed() {}

    void OnEnable() override { engine.Enabled(); }
    void OnDestroy() override { engine.Destroyed(AssertApplicationRunning::IsApplicationQuitting()); }

    UIListSettings settings;
    bool usePage = false;
    int32_t maxElemsNumInOnePage = 0;
    List<Ref<CompT>> predefinedElems;

private:
    /// The servers' answers may bring a record anew.
    static bool IsSame(const Value& one, const Value& other) {
        // A type with _id is compared by it, and null equals nothing, not even null. Other types
        // go by ==.
        if constexpr (requires { one->_id; }) return one && other && one->_id == other->_id;
        else return one == other;
    }
    void FilterAndSort() {
        _filtered = DoFilter(_sources);
        if (customFilter) _filtered = customFilter(_filtered);
        DoSort(_filtered);
        if (customSorter) customSorter(_filtered);
        allFiltered = _filtered;
        if (!usePage) return;
        // 23 records at 10 a page: (23 + 9) / 10 = 3 pages, and page 3 begins at record 20 and
        // ends before 23, which makes three. Without a size all records are one page, and an empty
        // list still has page 1.
        const int count = int(_filtered.size()), size = maxElemsNumInOnePage > 0 ? maxElemsNumInOnePage : std::max(count, 1);
        _cachedPageCount = std::max(1, (count + size - 1) / size);
        // The list may have shrunk since the page was chosen.
        _curPage = std::clamp(_curPage, 1, _cachedPageCount);
        const int first = size * (_curPage - 1), last = std::min(size * _curPage, count);
        _filtered = List<Value>(allFiltered.begin() + first, allFiltered.begin() + std::max(first, last));
    }
    // The casts hold since elements come from ElementOn, which finds nothing but CompT; null stays
    // null.
    static List<CompT*> Typed(const List<Ref<UISourceBase>>& elements) {
        List<CompT*> typed = Empty;
        for (const auto& element : elements) typed.push_back(static_cast<CompT*>(element.Get()));
        return typed;
    }
    static Func<bool(UISourceBase&)> Test(const Func<bool(CompT&)>& wanted) {
        return [wanted](UISourceBase& element) { return wanted(static_cast<CompT&>(element)); };
    }

    // What the engine asks.
    Component& ListComponent() override { return *this; }
    UISourceBase* ElementOn(GameObject& object) override { return object.Get<CompT>(); }
    int RecordCount() override { return int(_filtered.size()); }
    Value RecordAt(int index) {
        // In a list of pooled elements index is a place in _filtered and must lie within it. With
        // fixed ones it is the place of the element, and SelectPredefinedSource may choose another
        // record for it.
        if (predefinedElems.empty()) return _filtered[size_t(index)];
        return SelectPredefinedSource(_filtered, *predefinedElems[size_t(index)], index);
    }
    bool IsRecordAbsent(int index) override { return IsAbsent(RecordAt(index)); }
    // Sets without drawing; the engine calls Refresh later.
    void BindRecord(UISourceBase& element, int index) override { static_cast<CompT&>(element).SetSourceOnly(RecordAt(index)); }
    // Compares by ==, not by _id as KeepChosen can.
    bool IsRecordOf(UISourceBase& element, int index) override { return static_cast<CompT&>(element).Source() == RecordAt(index); }
    bool IsSelectable(UISourceBase& element) override { return IsSelectable(static_cast<CompT&>(element)); }
    void Selected(UISourceBase& element) override {
        // The class's own hook comes before the listeners.
        OnSelected(static_cast<CompT&>(element));
        SelectedEvent(static_cast<CompT&>(element));
    }
    void Unselected(UISourceBase& element) override {
        OnUnselected(static_cast<CompT&>(element));
        UnselectedEvent(static_cast<CompT&>(element));
    }
    void PostProcess(UISourceBase& element) override { PostProcessComponent(static_cast<CompT&>(element)); }
    List<UISourceBase*> ChooseOnRenew() override {
        List<UISourceBase*> chosen;
        for (CompT* element : SelectOnRenew(ContElems())) chosen.push_back(element);
        return chosen;
    }
    List<Ref<UISourceBase>> FixedElements() override { return List<Ref<UISourceBase>>(predefinedElems.begin(), predefinedElems.end()); }
    void Renewed() override { OnRenewed(); }

    // _sources is what was given, allFiltered what is left of it in order, and _filtered the
    // current page of that; without pages the last two are alike.
    List<Value> _sources, _filtered, allFiltered;
    int _curPage = 1, _cachedPageCount = 1;
    // From the first Renew on the filtered lists count, even when they are empty.
    bool renewed = false;
    UIListEngine engine{*this, settings};
};

}  // namespace game

// The settings lie in a struct that all lists share; templates see its members as the list's own.
#define UILIST_SETTING(m) {#m, ENGINE_OFFSET(Class, settings.m), engine::TypeOf<decltype(UIListSettings::m)>()},
namespace game {
template <class CompT, class SourceT>
struct UIList<CompT, SourceT>::DeclaredMembers {
    using Class = UIList<CompT, SourceT>;
    static std::span<const engine::Member> All() {
        static const engine::Member members[] = {
            ENGINE_FOR_EACH(UILIST_SETTING, cont, contElemPrefab, contElemScale, selectMode, selectOnRenew, selectCanBeNone, selectGroup,
                            keepScrollOnRenew, useDelayedRenew, delayedRenewInitialCnt, dontDestroyOnRenew, background, backgroundBorder)
                ENGINE_FOR_EACH(COMPONENT_MEMBER, usePage, maxElemsNumInOnePage, predefinedElems, SelectedEvent, UnselectedEvent)};
        return members;
    }
};
template <class CompT, class SourceT>
const ComponentType& UIList<CompT, SourceT>::StaticType() {
    // Each pair of CompT and SourceT has a type object of its own, though they share the name
    // "UIList".
    static const ComponentType type("UIList", &UISource<SourceT>::StaticType(), nullptr, DeclaredMembers::All(), DeclaredPhases(),
                                    DeclaredStart());
    return type;
}
}  // namespace game
