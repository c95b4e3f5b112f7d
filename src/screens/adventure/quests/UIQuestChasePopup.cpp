/*
 * Gathers the quests that can be done now, sorts them into a list and lets the player set out for
 * one. Candidates collects the sources and drops those of other areas; Refresh then takes away
 * unwanted kinds, ranks the rest and hands them to the list. Selecting an entry puts its quest on
 * the info page, and OnChase asks that page to go, so a quest is followed only if the page doesn't
 * refuse. The filter popup is given the book's filter context, and its callback makes the book
 * refresh. The source followed at opening must be known before the first Refresh, which ranks by
 * it.
 */
#include "screens/adventure/quests/UIQuestChasePopup.h"

#include <algorithm>
#include <charconv>
#include <tuple>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/quests/UIQuestAutoPathFinder.h"
#include "screens/adventure/quests/UISubQuestDetailPopup.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

// These names are also what the type filter's keys are read by: GetTypeFilterString writes them
// and OnSelectTypeFilter parses them, so a renamed one has to be renamed in the tab's keys as
// well.
RECORD_ENUM_NAMED(UIQuestChaseSource::Type, "Type", MainQuest, SubQuest, ArealQuest, SpecialQuest, Raid)
MEMBERS(UIQuestChasePopup, areaTab, labelNumTasks, questList, info, rootPage, objectsQuestListEmpty, switcherByNothingLeft,
        switcherByChoice)
METHODS(UIQuestChasePopup, OnClickTab, OnClickFilter, OnSelect, OnChase, ShowAll)
MEMBERS(UIQuestFilterPopup, typeFilterTab)
METHODS(UIQuestFilterPopup, OnSelectTypeFilter, Reset)

static int32_t AreaOfKey(const String& key) {
    // Stays -1 when the key doesn't begin with a number, as from_chars leaves its target alone on
    // failure. "12:Woods" gives 12.
    int32_t area = -1;
    // Without a colon find returns a value beyond any size, and min then lets the whole key be
    // read.
    std::from_chars(key.data(), key.data() + std::min(key.find(':'), key.size()), area);
    return area;
}

UIQuestChasePopup* UIQuestChasePopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIQuestChasePopup>("Ui/Popup/QuestChasePopup", std::move(callback));
    if (popup) popup->Init();
    return popup;
}

void UIQuestChasePopup::Init() {
    // Taken once and before anything is listed: Candidates adds it and Refresh puts it first, even
    // if another quest is followed later.
    _initialChaseSource = QuestChaseManager::Instance().Source();
    if (areaTab) areaTab->Init("0:All");
    else Refresh();
}

void UIQuestChasePopup::OnClickTab(const String& key) {
    // A key without a number gives -1 and so counts as 0, which is every area.
    _selectedAreaId = std::max(0, AreaOfKey(key));
    Refresh();
}

void UIQuestChasePopup::OnClickFilter() {
    // The callback holds a Ref and tests it, because the book may be gone by the time the filter
    // popup answers.
    UIQuestFilterPopup::Show(_questFilterContext, [self = Ref<UIQuestChasePopup>(this)](bool canRenew) {
        if (self && canRenew) self->Refresh();
    });
}

void UIQuestChasePopup::ShowAll() {
    // Reset before the tab is touched, so that a refresh set off from there would already list all
    // kinds.
    _questFilterContext->typeFilter = QuestFilterContext::AllTypes;
    if (areaTab) areaTab->Init("0:All");
    Refresh();
}

/// Nobody has to ask for them. A side area's lamps lie at the road, too, for whoever reads the book.
static bool IsOfRoad(const UIQuestChaseSource& source) {
    return source.type == UIQuestChaseSource::Type::MainQuest || source.type == UIQuestChaseSource::Type::ArealQuest;
}

/// The road's next lamp, side quests that wait or run, and the inn's.
List<Ptr<UIQuestChaseSource>> UIQuestChasePopup::Candidates() const {
    List<Ptr<UIQuestChaseSource>> found = Empty;
    // Drops null and anything equal to a source already found, so the calls below may name the
    // same quest twice; the first one stays.
    const auto add = [&](const Ptr<UIQuestChaseSource>& source) {
        if (source && std::ranges::none_of(found, [&](const auto& other) { return *other == *source; })) found.push_back(source);
    };
    const QuestManager& quests = AdventureMainSystem::Instance().QuestManager();
    if (Quest* next = quests.GetPlayingMainQuest(); next && next->GetState() != QuestStateType::Completed)
        add(UIQuestChaseSource::FromQuest(next));
    if (const auto next = UIQuestAutoPathFinder::NextOnTheRoad(); next && next->IsAvailableInAutoPathFind()) add(next);
    for (const auto* relation : AdventureMapUtil::GetAreaLiveSubQuestRelations(0, true))
        add(UIQuestChaseSource::FromQuest(relation->quest));
    if (const SpecialQuestManager* inn = SpecialQuestManager::Instance())
        for (const SpecialQuestManager::RunningPack& pack : inn->RunningQuestPacks())
            for (const int32_t gid : pack.schema->gids)
                if (const auto source = UIQuestChaseSource::FromSpecialQuest(quests.GetQuestGroupByGid(gid));
                    source && source->TargetQuest()) {
                    // A quest that is Ready is listed without the accessibility check; in any
                    // other state it has to pass it.
                    const bool isToBegin = source->TargetQuest()->GetState() == QuestStateType::Ready;  // the list as a whole is taken on
                    if (isToBegin || source->CheckAccessibility(true)) add(source);
                }
    // Comes last, for the case that none of the lists above had it. It still has to be accessible.
    if (_initialChaseSource && _initialChaseSource->CheckAccessibility(true)) add(_initialChaseSource);
    // The tab's number is compared with the theme of the source's area, not with the area itself.
    if (_selectedAreaId != 0)
        std::erase_if(found,
                      [this](const auto& source) { return AdventureCoreUtil::GetAreaTheme(source->GetAreaId()) != _selectedAreaId; });
    return found;
}

void UIQuestChasePopup::Refresh() {
    List<Ptr<UIQuestChaseSource>> found = Candidates();
    // Read after the area filter but before the type filter: with two side quests here and only
    // raids wanted, the list is empty and hasAny is still true.
    const bool hasAny = !found.empty();
    if (const int32_t wanted = _questFilterContext->typeFilter; wanted >= 0)
        std::erase_if(found, [wanted](const auto& source) {
            // Areal quests pass as main ones here, so a filter of 0 keeps both kinds.
            return int32_t(IsOfRoad(*source) ? UIQuestChaseSource::Type::MainQuest : source->type) != wanted;
        });
    // Tuples compare from left to right and false comes before true: first the source followed at
    // opening, then what is of the road or taken on, then the kind by its position in order, then
    // the area. Areas up to 99 are multiplied by 100 to stand with their longer numbers: 5 becomes
    // 500, so 501 follows it and 6, as 600, comes after both.
    const auto rank = [this](const Ptr<UIQuestChaseSource>& source) {
        using Type = UIQuestChaseSource::Type;
        static constexpr Type order[] = {Type::MainQuest, Type::SubQuest, Type::SpecialQuest, Type::Raid, Type::ArealQuest};
        const int32_t area = source->GetAreaId();
        const bool canWait = !IsOfRoad(*source) && !source->IsTakenOn();
        return std::tuple(!_initialChaseSource || !(*source == *_initialChaseSource), canWait,
                          std::ranges::find(order, source->type) - order, area <= 99 ? area * 100 : area);
    };
    engine::Sort(found, [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
    if (labelNumTasks) labelNumTasks->SetText(Format(Localizer::LT("code.uiquestchasepopup.1"), found.size()));
    for (const Ref<GameObject>& object : objectsQuestListEmpty)
        if (object) object->SetActive(found.empty());
    switcherByNothingLeft.Switch(hasAny);
    switcherByChoice.Switch(_selectedAreaId != 0 || _questFilterContext->typeFilter >= 0);
    if (rootPage) rootPage->SetActive(!found.empty());
    if (info && found.empty()) info->Hide();
    // Has to be read before the list gets its new sources. With nothing selected the older choice
    // is kept, so it can be found again after a detour through a tab that lacks it.
    if (const Ptr<UIQuestChaseSource> chosen = questList->Source()) _chosen = chosen;
    questList->SetSourceList(found).Renew();
    const auto isChosen = [this](const Ptr<UIQuestChaseSource>& source) { return _chosen && *source == *_chosen; };
    if (std::ranges::any_of(found, isChosen))
        questList->SelectAndFocus([&](UIQuestChaseListElem& quest) { return isChosen(quest.Source()); });
}

void UIQuestChasePopup::OnSelect(UIQuestChaseListElem& elem) {
    // Null for an entry without a source, and for a group that has no present quest; the page then
    // keeps what it shows.
    Quest* quest = elem.Source() ? elem.Source()->TargetQuest() : nullptr;
    if (info && quest) info->Show(*quest);
}

void UIQuestChasePopup::OnChase() {
    const Ptr<UIQuestChaseSource> chosen = questList->Source();
    if (!chosen || !info) return;
    // Go calls this only after its own checks, and before it closes this popup. The source is
    // captured by value, so it doesn't hang on the list.
    info->Go([chosen] {
        if (QuestChaseManager::Instance().TryToChaseQuest(chosen->TargetQuest())) UIAlert::Tell("code.uiquestchasepopup.2");
    });
}

// ---- which kind ----

void UIQuestFilterPopup::Show(const Ptr<QuestFilterContext>& ctx, CallbackDelegate callback) {
    auto* popup = UIPopupBase::Show<UIQuestFilterPopup>("Ui/Popup/FilterPopup/QuestFilterPopup");
    if (popup) popup->Init(ctx, std::move(callback));
}
String UIQuestFilterPopup::GetTypeFilterString(int32_t typeFilter) {
    // Anything below 0 is "All"; 1 gives "SubQuest".
    return typeFilter < 0 ? String("All") : EnumNames(static_cast<UIQuestChaseSource::Type*>(nullptr))->NameOf(typeFilter);
}
void UIQuestFilterPopup::Init(const Ptr<QuestFilterContext>& ctx, CallbackDelegate callback) {
    // The base comes first, as OnSelectTypeFilter does nothing while there is no context.
    UIFilterBasePopup::Init(ctx, std::move(callback));
    if (typeFilterTab) typeFilterTab->Init(GetTypeFilterString(ctx->typeFilter));
}
void UIQuestFilterPopup::Reset() {
    UIFilterBasePopup::Reset();
    if (sortTypeTab) sortTypeTab->SetSourceOnly("Basic");
    if (typeFilterTab) typeFilterTab->SetSourceOnly("All");
}
void UIQuestFilterPopup::OnSelectTypeFilter(const String& type) {
    if (!Context()) return;
    int32_t chosen = QuestFilterContext::AllTypes;
    // An unknown name leaves before the context is written, so the old filter stays. "Raid" parses
    // to 4, and "All" keeps the -1 set above.
    if (type != "All" && !EnumNames(static_cast<UIQuestChaseSource::Type*>(nullptr))->Parse(type, chosen)) return;
    Context()->typeFilter = chosen;
    Changed();
}

}  // namespace game
