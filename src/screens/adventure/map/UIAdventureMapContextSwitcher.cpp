/*
 * Opens and shuts the map that lies over the field, and decides which area and which kind of task
 * it shows. Show, the tabs, the paging and the area popup end in Change, which notes the choice in
 * the per-story memory and sets a new source. OnRefresh then lets the object manager lay out the
 * signs and answers the layout through ValueOf and Holds. While the map is open, entity behaviours
 * that would hold up the party are caught and kept in that memory, and the first of them has the
 * map put away. Hide starts them, CleanUp alone drops them.
 */
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"

#include <algorithm>
#include <cmath>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/modes/StageDescTool.h"
#include "battle/show/screen/PlayerController.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/map/DarkLamp.h"
#include "screens/adventure/map/UIAdventureAreaSelectPopup.h"
#include "screens/adventure/map/UIAdventureMapObjectManager.h"
#include "screens/adventure/quests/PerStory.h"
#include "screens/adventure/quests/UISubQuestDetailPopup.h"
#include "text/Localizer.h"

namespace game {

// These names are the keys of the tabs: NameOf hands them to tabContext and OnSelectContext parses
// them back, so renaming a value means renaming its tab too.
RECORD_ENUM_NAMED(UIAdventureMapContextSource::Context, "Context", Chapter, SubQuest, SpecialQuest)
MEMBERS(UIAdventureMapContextSwitcher, mapObjectManager, tabContext, labelFormatters, switchers)
METHODS(UIAdventureMapContextSwitcher, OnSelectContext, OnClickPrevArea, OnClickNextArea, OnClickBack, OnClickShowAreaSelectPopup,
        LookAtDarkLamp)

AdventureMapGlobalController& AdventureMapGlobalController::Instance() {
    static PerStory<AdventureMapGlobalController> instance;
    return instance.Get();
}

namespace {

AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }
AdventureMapGlobalController& Memory() { return AdventureMapGlobalController::Instance(); }

using Context = UIAdventureMapContextSource::Context;
// The pointer only picks the EnumNames overload by its type; OnSelectContext passes a null one to
// the same function.
String NameOf(Context context) { return EnumNames(&context)->NameOf(int32_t(context)); }

/// Whoever asked where favours are left sees them there.
Context ToShow(AdventureAreaFilterContext::Type left, Context shown) {
    using enum AdventureAreaFilterContext::Type;
    // Only All keeps the present view. A filter that is neither Quest nor Special leads to
    // Chapter, even if SubQuest was shown.
    return left == All ? shown : left == Quest ? Context::SubQuest : left == Special ? Context::SpecialQuest : Context::Chapter;
}

void LetPlayerLead(bool on) {
    if (PlayerController::HasInstance()) PlayerController::Instance().SetIsActive(on);
}

}  // namespace

// ---- open and shut ----

bool UIAdventureMapContextSwitcher::Visible() const { return Object().IsActive(); }

// Opens with the tab of last time, but in the area where the party stands now. _mapAreaOrders has
// to be filled before Change, because AreaIndex searches it when the layout asks for a previous or
// next area.
void UIAdventureMapContextSwitcher::Show() {
    *isOpen = true;
    current = this;
    LetPlayerLead(false);
    Object().SetActive(true);
    _mapAreaOrders = AdventureMapUtil::GetAvailableMapAreaIds();
    if (tabContext) tabContext->Init(NameOf(Memory().lastContext));
    Change(Memory().lastContext, Story().PlayContext().CurrentAreaId());

    // Showing twice without a Hide between would otherwise leave two handlers. The handler
    // captures this, so Hide and OnDestroy must take it out again.
    Story().EntityManager().RunBehavior.RemoveAllOf(this);
    Story().EntityManager().RunBehavior.Add(this, [this](Entity::PendingBehaviorInfo& pending) { OnPendingEntityBehavior(pending); });

    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    TimeEventSystem& events = TimeEventSystem::Attach(Object());
    events.Clear();
    if (stages->adventureData && stages->adventureData->worldPointResetPlan)
        events
            .SetPlanStartTime("UIAdventureEntryPopup.WorldPointReset", TimeEventPriority::VeryHigh,
                              stages->adventureData->worldPointResetPlan)
            .SetOnTime([this](int64_t) {
            // Of all views only the Chapter view of a side area is refreshed when the reset comes.
            if (Holds(LabelFormatterConditionType::ContextIsSubAreaChapter)) Refresh();
            return TimeEventOnTimeResult::KeepRunning;
        });
}

// The order matters. The handler goes first, so that nothing started below is caught here again.
// The waiting list is moved out before CleanUp, which clears it, and CleanUp gives control back to
// the player before the first behaviour starts.
void UIAdventureMapContextSwitcher::Hide() {
    Object().SetActive(false);
    Story().EntityManager().RunBehavior.RemoveAllOf(this);
    const std::vector<Entity::PendingBehaviorInfo> waited = std::exchange(Memory().pendingBehaviors, {});
    CleanUp();
    for (const Entity::PendingBehaviorInfo& pending : waited) pending.Start();
    if (SpecialQuestManager* inn = SpecialQuestManager::Instance()) inn->RefreshSimple();
}

// Static, so it also works when no map object is left. lastContext stays, so the next Show opens
// with the same tab. Whoever wants the waiting behaviours started must take them out beforehand,
// as Hide does.
void UIAdventureMapContextSwitcher::CleanUp() {
    *isOpen = false;
    LetPlayerLead(true);
    AdventureMapGlobalController& memory = Memory();
    memory.pendingBehaviors.clear();
    memory.questPackType = 0;
    UIPopupBase::CloseSpecifiedPopups<UISubQuestDetailPopup>();
}

void UIAdventureMapContextSwitcher::OnDestroy() {
    // The story system may be gone before this object. isOpen is left alone, since loading the
    // field anew destroys the map without shutting it.
    if (AdventureMainSystem::HasInstance()) Story().EntityManager().RunBehavior.RemoveAllOf(this);
}

void UIAdventureMapContextSwitcher::PutAway() {
    // current may point to a map that is already hidden. Only a visible one starts what waited;
    // otherwise it is forgotten.
    if (current && current->Visible()) current->Hide();
    else CleanUp();
}

/// What would hold up the party while the player looks at the map begins when that has been put away for it.
void UIAdventureMapContextSwitcher::OnPendingEntityBehavior(Entity::PendingBehaviorInfo& pending) {
    // Teleport is the one exclusive action that can be let through: a jump to an entity in the
    // party's present area does not hold up. One to another area, to an unknown entity or to one
    // without a location does.
    const auto holdsUp = [](const EntityActionData& action) {
        if (!EntityActionTypeExtension::IsExclusiveActionType(action.type)) return false;
        if (action.type != EntityActionType::Teleport) return true;
        const Ptr<Entity> target = Story().EntityManager().GetEntityById(action.refEntityId);
        const auto location = target ? target->DesiredLocationData() : nullptr;
        return !location || location->areaId != Story().PlayContext().CurrentAreaId();
    };
    if (!std::ranges::any_of(pending.behavior->actions, holdsUp)) return;
    pending.consumed = true;
    AdventureAutoPathFinder::StopFinding();
    Memory().pendingBehaviors.push_back(pending);
    // Only the first to wait schedules the shutting; later ones join the list and are started in
    // the order they came.
    if (Memory().pendingBehaviors.size() > 1) return;
    GetWorld().GetTweens().After(this, 0, [] { PutAway(); }, TweenClock::Unscaled);  // whoever tells it is still at work
}

// ---- what is shown ----

void UIAdventureMapContextSwitcher::Change(Context context, int32_t areaId) {
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();
    const Ptr<SpecialQuestPackSchema> list = inn ? inn->GetQuestPackSchema(Memory().questPackType) : nullptr;
    // The pack filter survives only if the area stays the same, or none was shown yet, and its
    // pack exists and is accepted. Another tab in area 5 keeps it, paging on to area 6 drops it.
    // It is settled before SetSource, because the signs of special quests are chosen by it.
    const bool looksAround = Source() && Source()->areaId != areaId, isUnderWay = list && list->IsAccepted();
    if (looksAround || !isUnderWay) Memory().questPackType = 0;  // he sees what else there is
    Memory().lastContext = context;
    Memory().mapAreaId = areaId;
    SetSource(std::make_shared<UIAdventureMapContextSource>(UIAdventureMapContextSource{context, areaId}));
    if (tabContext) tabContext->SetSourceOnly(NameOf(context));
}

void UIAdventureMapContextSwitcher::OnRefresh() {
    if (!Source()) return;
    const WorldPointData* lamp = DarkLamp::FindBesideTheStory();
    // This and the manager's refresh come before AnswerLayout, since Holds reads _darkLampArea and
    // asks the manager whether it has quests.
    _darkLampArea = lamp && lamp->areaId != Source()->areaId ? lamp->areaId : 0;
    if (mapObjectManager) mapObjectManager->Refresh(*Source());
    AnswerLayout([this](auto value) { return ValueOf(value); }, [this](auto condition) { return Holds(condition); });
}

void UIAdventureMapContextSwitcher::OnUpdate() {
    if (Source() && mapObjectManager) mapObjectManager->Step();
}

int UIAdventureMapContextSwitcher::AreaIndex() const {
    const auto at = std::ranges::find(_mapAreaOrders, Source()->areaId);
    // For an area that is not listed, -1 makes HasPrevArea false, while paging forward leads to
    // index 0, the first area.
    return at == _mapAreaOrders.end() ? -1 : int(at - _mapAreaOrders.begin());
}

FormatValue UIAdventureMapContextSwitcher::ValueOf(LabelFormatterValueType value) const {
    using enum LabelFormatterValueType;
    const int32_t area = Source()->areaId;
    const auto percent = [](const char* key, int32_t value) { return Format(Localizer::LT(key), value); };
    switch (value) {
        case AreaName:
            return StageDescTool::BuildWorldAreaName(area);
        case LampsLit:
            return int32_t(std::ranges::count_if(AdventureMapUtil::GetAreaChapterRelations(area), [](AdventureMapUtil::Relation relation) {
                return relation->quest->GetState() == QuestStateType::Completed;
            }));
        case LampCount:
            return int32_t(AdventureMapUtil::GetAreaChapterRelations(area).size());
        case DarkLampArea:
            return StageDescTool::BuildWorldAreaName(_darkLampArea);
        case SubAreaStoryCompletionPercent: {
            const AdventureMapUtil::Stats stats = AdventureMapUtil::GetSubAreaClearedStoryStats(area);
            // Without stories the share is 0, which avoids dividing 0 by 0. Otherwise it is
            // rounded to the nearest whole: 2 of 3 gives 67, and 249 of 250 already gives 100.
            const float share = stats.total == 0 ? 0 : float(stats.achieved) * 100 / float(stats.total);
            return percent("code.uiadventuremapcontextswitcher.2", int32_t(std::nearbyint(share)));
        }
        case AreaChapterGradeAchievedPercent:
            return percent("code.uiadventuremapcontextswitcher.3", AdventureMapUtil::GetAreaAchievedChapterGradeStats(area).Percent());
        case None:
            break;
    }
    return String(Empty);
}

bool UIAdventureMapContextSwitcher::Holds(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    const UIAdventureMapContextSource& shown = *Source();
    // A local number above 0 marks a side area.
    const bool isSubAreaChapter = shown.context == Context::Chapter && AdventureCoreUtil::GetAreaLocal(shown.areaId) > 0;
    switch (condition) {
        case Always:
            return true;
        case HasPrevArea:
            return AreaIndex() > 0;
        case HasNextArea:
            // With 3 areas, index 2 asks whether 3 < 3, so the last one has no next.
            return AreaIndex() + 1 < int(_mapAreaOrders.size());
        case HasPoints:
            return mapObjectManager && mapObjectManager->HasQuests();
        case HasNoPoints:
            return !Holds(HasPoints);
        case HasDarkLamp:
            return _darkLampArea != 0;
        case ContextIsMainQuest:
            return shown.context == Context::Chapter;
        case ContextIsSubQuest:
            return shown.context == Context::SubQuest;
        case ContextIsSpecialQuest:
            return shown.context == Context::SpecialQuest;
        case ContextIsSubAreaChapter:
            return isSubAreaChapter;
        case ContextIsSubAreaChapterInv:
            return !isSubAreaChapter;
        case ContextIsSubAreaChapterAndHasMoreStoryQuests: {
            const AdventureMapUtil::Stats stats = AdventureMapUtil::GetSubAreaClearedStoryStats(shown.areaId);
            return stats.achieved < stats.total;
        }
    }
    return false;
}

// ---- what is touched; nothing while somebody waits for the map to be shut ----

void UIAdventureMapContextSwitcher::OnSelectContext(const String& context) {
    if (!Source() || !Memory().pendingBehaviors.empty()) return;
    int32_t chosen = 0;
    // A name that does not parse is ignored, and so is the context already shown; Change sets the
    // source before the tab, so a tab set from there cannot start a second Change.
    if (EnumNames(static_cast<Context*>(nullptr))->Parse(context, chosen) && Context(chosen) != Source()->context)
        Change(Context(chosen), Source()->areaId);
}
void UIAdventureMapContextSwitcher::ChangeMapArea(int32_t areaId) { Change(Source()->context, areaId); }
void UIAdventureMapContextSwitcher::GoOnLookingAt(int32_t areaId) {
    if (areaId != 0 && current && current->Visible()) current->ChangeMapArea(areaId);
}
void UIAdventureMapContextSwitcher::Page(int step) {
    const int index = AreaIndex() + step;
    if (Memory().pendingBehaviors.empty() && index >= 0 && index < int(_mapAreaOrders.size())) ChangeMapArea(_mapAreaOrders[size_t(index)]);
}
void UIAdventureMapContextSwitcher::LookAtDarkLamp() {
    // Goes to Chapter as well, because lamps get their signs only in that view.
    if (Memory().pendingBehaviors.empty() && _darkLampArea != 0) Change(Context::Chapter, _darkLampArea);
}
void UIAdventureMapContextSwitcher::OnClickShowAreaSelectPopup() {
    AdventureAutoPathFinder::StopFinding();
    // The popup may outlive the map, so its answer goes through a Ref that is tested first. The
    // present context is read when the answer comes, not when the popup opens.
    UIAdventureAreaSelectPopup::Show(Source()->areaId, [self = Ref<UIAdventureMapContextSwitcher>(this)](int32_t areaId, auto left) {
        if (self) self->Change(ToShow(left, self->Source()->context), areaId);
    });
}

}  // namespace game
