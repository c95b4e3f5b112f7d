/*
 * Shows the map's areas in a popup, split into main and side areas, and hands the chosen one to
 * the caller. Show stores the caller's data, then the tab or Show itself calls RefreshList, which
 * builds the sources and gives the list its filter and sorter. The filter context is shared by all
 * openings of the popup: the filter popup writes to it, and RefreshList reads it anew. Show
 * therefore has to create it before the first refresh. Each row draws itself through
 * UIAdventureAreaInfo.
 */
#include "screens/adventure/map/UIAdventureAreaSelectPopup.h"

#include <algorithm>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIAdventureAreaInfo, areaTexture, labelFormatters, switchers)
MEMBERS(UIAdventureAreaListElem)
MEMBERS(UIAdventureAreaList)
RECORD_ENUM_NAMED(AdventureAreaFilterContext::Type, "Type", All, Story, Chapter, Quest, Special)
MEMBERS(UIAdventureAreaFilterPopup, typeFilterTab)
METHODS(UIAdventureAreaFilterPopup, SortAscending, SortDescending, ChangeSorterType, OnSelectTypeFilter, Reset)
MEMBERS(UIAdventureAreaSelectPopup, list, tabPage, switcherByNoAvailableArea, switcherByNothingLeft, switcherByNarrowed)
METHODS(UIAdventureAreaSelectPopup, OnEvent_TabClick, OnEvent_AreaClick, OnEvent_AreaFilterClick, ShowAll)

static bool IsSideArea(int32_t areaId) { return AdventureCoreUtil::GetAreaLocal(areaId) != 0; }

void UIAdventureAreaInfo::OnRefresh() {
    if (!Source()) return;
    const int32_t area = Source()->areaId;
    // Answers the layout's questions for texts. A value that isn't handled here becomes an empty
    // text.
    const auto valueOf = [area](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::Name:
                return StageDescTool::BuildWorldAreaName(area);
            case LabelFormatterValueType::SubAreaStoryCompletionPercent:
                return AdventureMapUtil::GetSubAreaClearedStoryStats(area).Percent();
            case LabelFormatterValueType::AreaChapterGradeAchievedPercent:
                return AdventureMapUtil::GetAreaAchievedChapterGradeStats(area).Percent();
            default:
                return String(Empty);
        }
    };
    AnswerLayout(valueOf, [this](auto condition) { return Holds(condition); });
    if (areaTexture) areaTexture->SetPicture(Format("behind/Foes_{0}.jpg", area));
}

// Reads the source without a check, so it may only be asked while there is one. OnRefresh makes
// sure of that before it hands this to the layout.
bool UIAdventureAreaInfo::Holds(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    const UIAdventureAreaInfoSource& area = *Source();
    const bool isMain = !IsSideArea(area.areaId);
    // Compares the counts and not the percentage: 0 of 0 is full here, though Percent() gives 0
    // for it. An area without stories thus counts as completed.
    const auto isFull = [](AdventureMapUtil::Stats stats) { return stats.achieved == stats.total; };
    switch (condition) {
        case Always:
            return true;
        case IsMainArea:
            return isMain;
        case IsSubArea:
            return !isMain;
        case CanOpen:
            return area.canOpen;
        case CanNotOpen:
            return !area.canOpen;
        case IsSubAreaStoryCompleted:
        case IsSubAreaStoryNotCompleted:
            // One comparison serves both opposite conditions. If the stories aren't full and the
            // "not completed" one is asked, false == false gives true.
            return isFull(AdventureMapUtil::GetSubAreaClearedStoryStats(area.areaId)) == (condition == IsSubAreaStoryCompleted);
        case IsAreaChapterGradeAchievedFully:
        case IsAreaChapterGradeNotAchievedFully:
            return isFull(AdventureMapUtil::GetAreaAchievedChapterGradeStats(area.areaId)) ==
                   (condition == IsAreaChapterGradeAchievedFully);
        case IsCurrentArea:
            return area.isCurrentArea;
    }
    return false;
}

// ---- their order ----

namespace {

using Area = UIAdventureAreaInfoSource;
using Comparison = int32_t (*)(const Area& a, const Area& b);

// Negative puts `a` first. Main areas come before side areas and follow their theme number, while
// side areas follow the order of the data rows.
int32_t CompareStory(const Area& a, const Area& b) {
    if (IsSideArea(a.areaId) != IsSideArea(b.areaId)) return IsSideArea(a.areaId) ? 1 : -1;
    if (!IsSideArea(a.areaId)) return AdventureCoreUtil::GetAreaTheme(a.areaId) - AdventureCoreUtil::GetAreaTheme(b.areaId);
    const auto& rows = StageRows().adventureData->adventureAreaDatas;
    // An area missing from the rows gets the end position and so sorts behind all the others.
    const auto at = [&rows](const Area& area) { return std::ranges::find(rows, area.areaId, [](const auto& row) { return row->areaId; }); };
    return int32_t(at(a) - at(b));
}
// Compares whole percents, so 66.1 and 66.7 are equal and the road's order decides between them.
// With 80 against 50 the result is 30, which puts `a` later when ascending.
int32_t CompareChapterGradeAchievement(const Area& a, const Area& b) {
    return AdventureMapUtil::GetAreaAchievedChapterGradeStats(a.areaId).Percent() -
           AdventureMapUtil::GetAreaAchievedChapterGradeStats(b.areaId).Percent();
}

/// Between equals the road's order decides.
UIAdventureAreaListSorter::Sorter MakeSorter(Comparison compare, bool isAscending) {
    return [compare, isAscending](UIAdventureAreaListSorter::Sources& areas) {
        engine::Sort(areas, [&](const Ptr<Area>& a, const Ptr<Area>& b) {
            // Comes before the direction is looked at, so areas that can be opened stay on top in
            // both orders.
            if (a->canOpen != b->canOpen) return a->canOpen;
            // Descending swaps the arguments instead of turning the finished list round. The
            // tie-break below thus keeps the road's order either way: two areas at 50 percent
            // stand the same in both.
            const int32_t order = isAscending ? compare(*a, *b) : compare(*b, *a);
            return order != 0 ? order < 0 : CompareStory(*a, *b) < 0;
        });
    };
}

}  // namespace

UIAdventureAreaListSorter::Sorter UIAdventureAreaListSorter::StorySorter(bool isAscending) { return MakeSorter(CompareStory, isAscending); }
UIAdventureAreaListSorter::Sorter UIAdventureAreaListSorter::ChapterGradeAchievementSorter(bool isAscending) {
    return MakeSorter(CompareChapterGradeAchievement, isAscending);
}

void UIAdventureAreaFilterPopup::Show(const Ptr<AdventureAreaFilterContext>& ctx, CallbackDelegate callback) {
    auto* popup = UIPopupBase::Show<UIAdventureAreaFilterPopup>("Ui/Popup/FilterPopup/AdventureAreaFilterPopup");
    if (popup) popup->Init(ctx, std::move(callback));
}
void UIAdventureAreaFilterPopup::Init(const Ptr<AdventureAreaFilterContext>& ctx, CallbackDelegate callback) {
    UIFilterBasePopup::Init(ctx, std::move(callback));
    if (typeFilterTab) typeFilterTab->Init(Format("{0}", ctx->typeFilter));
}
void UIAdventureAreaFilterPopup::Reset() {
    UIFilterBasePopup::Reset();
    ChangeSorterOrder(true);  // from where the road begins
    if (sortTypeTab) sortTypeTab->SetSourceOnly("Story");
    if (typeFilterTab) typeFilterTab->SetSourceOnly("All");
}
// A name that doesn't parse leaves the filter as it was, and nothing is reported as changed.
void UIAdventureAreaFilterPopup::OnSelectTypeFilter(const String& type) {
    int32_t chosen = 0;
    if (!Context() || !EnumNames(&Context()->typeFilter)->Parse(type, chosen)) return;
    Context()->typeFilter = AdventureAreaFilterContext::Type(chosen);
    Changed();
}
UIAdventureAreaListSorter::Sorter UIAdventureAreaFilterPopup::Sorter(const AdventureAreaFilterContext& ctx) {
    using Sorters = UIAdventureAreaListSorter;
    // Any name other than "ChapterGradeStats" falls back to the story order.
    return (ctx.sorterType == "ChapterGradeStats" ? Sorters::ChapterGradeAchievementSorter : Sorters::StorySorter)(ctx.isAscending);
}

// ---- the fields ----

void UIAdventureAreaSelectPopup::Show(int32_t currentAreaId, Chosen chosen) {
    auto* popup = UIPopupBase::Show<UIAdventureAreaSelectPopup>("Ui/Popup/Adventure/AdventureAreaSelectPopup");
    if (!popup) return;
    // Made only when there is none yet, so the next opening starts with the filter and order last
    // chosen for as long as the context is kept.
    if (auto& order = _filterCtx.Get(); !order) {
        order = std::make_shared<AdventureAreaFilterContext>();
        order->isAscending = true;
    }
    // These three must be set before the tab page is started, because that already runs
    // RefreshList, which reads the area and the type.
    popup->_chosen = std::move(chosen);
    popup->_currentAreaId = currentAreaId;
    popup->_areaType = IsSideArea(currentAreaId) ? SubArea : MainArea;
    if (popup->tabPage) popup->tabPage->Init(popup->_areaType);  // which fills the list
    else popup->RefreshList();
}

// The tab's number is taken over as the area type, so the tabs must be numbered like MainArea and
// SubArea.
void UIAdventureAreaSelectPopup::OnEvent_TabClick(int32_t tab) {
    _areaType = tab;
    RefreshList();
}
void UIAdventureAreaSelectPopup::OnEvent_AreaFilterClick() {
    // The callback may come after this popup is gone, so it holds a Ref and tests it before use.
    UIAdventureAreaFilterPopup::Show(_filterCtx.Get(), [self = Ref<UIAdventureAreaSelectPopup>(this)](bool canRenew) {
        if (self && canRenew) self->RefreshList();
    });
}

// Writes to the shared context, so the filter popup will show the same choice when it is next
// opened.
void UIAdventureAreaSelectPopup::ShowAll() {
    _filterCtx.Get()->typeFilter = AdventureAreaFilterContext::Type::All;
    RefreshList();
}

/// The road has led there: its first lamp can be reached.
static bool IsReached(int32_t areaId) {
    // Only the first battle counts, whatever the state of those after it. An area without battles
    // is never reached.
    const AdventureMapUtil::Relations lamps = AdventureMapUtil::GetAreaChapterRelations(areaId);
    if (lamps.empty()) return false;
    const QuestStateType state = lamps.front()->quest->GetState();
    return AdventureMapUtil::IsNormalQuestOpen(*lamps.front()->quest) && state != QuestStateType::Locked;
}

static int32_t AreaOf(const Ptr<Entity>& entity) {
    // The place where the entity is wanted now goes first, then the main area among its listed
    // locations. Without an entity the result is 0.
    const auto location = entity ? entity->DesiredLocationData() : nullptr;
    return location ? location->areaId : entity ? AdventureCoreUtil::GetMajorAreaFromLocationDataArray(entity->Data().locations, 0) : 0;
}
/// Something of that kind is still to be done there.
static bool HasMore(AdventureAreaFilterContext::Type type, int32_t areaId) {
    using enum AdventureAreaFilterContext::Type;
    const QuestManager& quests = AdventureMainSystem::Instance().QuestManager();
    const auto isOpen = [](const auto* relation) { return AdventureMapUtil::IsNormalQuestOpen(*relation->quest); };
    const auto isLeft = [](const auto* relation) { return relation->quest->GetState() != QuestStateType::Completed; };
    switch (type) {
        case All:
            return true;
        case Story: {
            const auto stats = AdventureMapUtil::GetSubAreaClearedStoryStats(areaId);
            // A side area has more as long as it is reached and an interlude is missing. With 2 of
            // 3 cleared it stays, with 3 of 3 it drops out.
            if (IsSideArea(areaId)) return IsReached(areaId) && stats.achieved != stats.total;
            // Among the main areas only one can pass: the one to which the main quest being played
            // leads. If none is being played, or it is completed, no main area does.
            const QuestGroup* road = quests.GetMainQuestGroup();
            const auto playing = road ? road->GetPlayingQuestWithState() : QuestGroup::QuestWithState{};
            if (!playing.quest || playing.state == QuestStateType::Completed) return false;
            const auto target = AdventureAutoPathFinder::GetQuestRelatedEntityInfo(*playing.quest);
            const auto place = target.Place();
            // A place given by the path finder goes before the area of the entity.
            return (place ? place->areaId : AreaOf(target.entity)) == areaId;
        }
        case Chapter:
            // An open battle is enough, even one already won, since isLeft isn't asked here.
            return std::ranges::any_of(AdventureMapUtil::GetAreaChapterRelations(areaId), isOpen);
        case Quest:
            // With false, side quests that can't be done on the field at the moment count as well.
            return std::ranges::any_of(AdventureMapUtil::GetAreaLiveSubQuestRelations(areaId, false), isLeft);
        case Special:
            // Looks through the groups of every running pack and stops at the first unfinished
            // quest whose entity stands in this area. Groups that aren't found are skipped.
            for (const auto& pack : SpecialQuestManager::Instance()->RunningQuestPacks())
                for (const int32_t gid : pack.schema->gids) {
                    const QuestGroup* group = quests.GetQuestGroupByGid(gid);
                    const auto* relation = group ? AdventureMapUtil::GetSpecialQuestRelation(*group) : nullptr;
                    if (relation && isLeft(relation) && AreaOf(relation->entity) == areaId) return true;
                }
            return false;
    }
    return false;
}

// Handed to the list as a plain function, so it takes the filter from the shared context and not
// from a popup. The order of the areas is kept.
UIAdventureAreaSelectPopup::Areas UIAdventureAreaSelectPopup::FilterAreaList(const Areas& areas) {
    Areas left = Empty;
    for (const auto& area : areas)
        if (HasMore(_filterCtx.Get()->typeFilter, area->areaId)) left.push_back(area);
    return left;
}

void UIAdventureAreaSelectPopup::RefreshList() {
    Areas areas = Empty;
    // Where the party stands, which may differ from _currentAreaId, the area given to Show. The
    // party's area can be opened even if its first battle isn't reached. The other one is only
    // marked and focused.
    const int32_t here = AdventureMainSystem::Instance().PlayContext().CurrentAreaId();
    for (const int32_t id : AdventureMapUtil::GetAvailableMapAreaIds())
        if (IsSideArea(id) == (_areaType == SubArea))
            areas.push_back(std::make_shared<Area>(Area{id, id == here || IsReached(id), id == _currentAreaId}));
    // Filter and sorter must be in place before Renew, and the filtered count below is read after
    // it.
    list->customFilter = &FilterAreaList;
    list->customSorter = UIAdventureAreaFilterPopup::Sorter(*_filterCtx.Get());
    list->SetSourceList(areas).Renew();
    switcherByNarrowed.Switch(_filterCtx.Get()->typeFilter != AdventureAreaFilterContext::Type::All);
    // Looks at the areas before filtering, so it means that the tab itself is empty. With four
    // areas of which the filter keeps none, this one stays off and the next goes on.
    switcherByNoAvailableArea.Switch(areas.empty());
    switcherByNothingLeft.Switch(!areas.empty() && list->FilteredSourceCount() == 0);
    list->Focus([&](UIAdventureAreaListElem& elem) { return elem.Source()->areaId == _currentAreaId; });
}

void UIAdventureAreaSelectPopup::OnEvent_AreaClick(UIAdventureAreaListElem& elem) {
    // A closed area only brings the refusal. The popup stays open and the caller hears nothing.
    if (!elem.Source()->canOpen) return UIAlert::Refuse("code.uiadventureareaselectpopup.1");
    // The filter goes along with the area, so the caller knows which kind of task the player was
    // looking for. It is called before the popup closes.
    if (_chosen) _chosen(elem.Source()->areaId, _filterCtx.Get()->typeFilter);
    Close();
}

}  // namespace game
