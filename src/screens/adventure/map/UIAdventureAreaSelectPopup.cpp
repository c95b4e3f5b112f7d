#include "screens/adventure/map/UIAdventureAreaSelectPopup.h"

#include <algorithm>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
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
MEMBERS(UIAdventureAreaSelectPopup, list, typeFilterTab, switcherByNoAvailableArea)
METHODS(UIAdventureAreaSelectPopup, OnEvent_AreaClick, OnSelectTypeFilter)

void UIAdventureAreaInfo::OnRefresh() {
    if (!Source()) return;
    const int32_t area = Source()->areaId;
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
    if (areaTexture) areaTexture->SetPicture(Format("behind/Map_{0}.jpg", area));
}

bool UIAdventureAreaInfo::Holds(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    const UIAdventureAreaInfoSource& area = *Source();
    const bool isMain = AdventureCoreUtil::GetAreaLocal(area.areaId) == 0;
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

void UIAdventureAreaSelectPopup::Show(int32_t currentAreaId, Func<void(int32_t)> chosen) {
    auto* popup = UIPopupBase::Show<UIAdventureAreaSelectPopup>("Ui/Popup/Adventure/AdventureAreaSelectPopup");
    if (!popup) return;
    popup->_chosen = std::move(chosen);
    popup->_currentAreaId = currentAreaId;
    if (popup->typeFilterTab) popup->typeFilterTab->Init(Format("{0}", _filterCtx.typeFilter));  // which fills the list
    else popup->RefreshList();
}

void UIAdventureAreaSelectPopup::OnSelectTypeFilter(const String& type) {
    using Type = AdventureAreaFilterContext::Type;
    for (const Type each : {Type::All, Type::Story, Type::Chapter, Type::Quest, Type::Special})
        if (Format("{0}", each) == type) _filterCtx.typeFilter = each;
    RefreshList();
}

/// The road has led there: its first lamp can be reached.
static bool IsReached(int32_t areaId) {
    const AdventureMapUtil::Relations lamps = AdventureMapUtil::GetAreaChapterRelations(areaId);
    if (lamps.empty()) return false;
    const QuestStateType state = lamps.front()->quest->GetState();
    return AdventureMapUtil::IsNormalQuestOpen(*lamps.front()->quest) && state != QuestStateType::Locked;
}

static int32_t AreaOf(const Ptr<Entity>& entity) {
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
            if (AdventureCoreUtil::GetAreaLocal(areaId) != 0) return IsReached(areaId) && stats.achieved != stats.total;
            const QuestGroup* road = quests.GetMainQuestGroup();
            const auto playing = road ? road->GetPlayingQuestWithState() : QuestGroup::QuestWithState{};
            return playing.quest && playing.state != QuestStateType::Completed &&
                   AreaOf(AdventureAutoPathFinder::GetQuestRelatedEntityInfo(*playing.quest).entity) == areaId;
        }
        case Chapter:
            return std::ranges::any_of(AdventureMapUtil::GetAreaChapterRelations(areaId), isOpen);
        case Quest:
            return std::ranges::any_of(AdventureMapUtil::GetAreaLiveSubQuestRelations(areaId, false), isLeft);
        case Special:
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

void UIAdventureAreaSelectPopup::RefreshList() {
    List<Ptr<UIAdventureAreaInfoSource>> areas = Empty;
    const int32_t here = AdventureMainSystem::Instance().PlayContext().CurrentAreaId();
    for (const int32_t id : AdventureMapUtil::GetAvailableMapAreaIds())
        if (HasMore(_filterCtx.typeFilter, id))
            areas.push_back(std::make_shared<UIAdventureAreaInfoSource>(
                UIAdventureAreaInfoSource{id, id == here || IsReached(id), id == _currentAreaId}));
    list->SetSourceList(areas).Renew();
    switcherByNoAvailableArea.Switch(areas.empty());
    list->Focus([&](UIAdventureAreaListElem& elem) { return elem.Source()->areaId == _currentAreaId; });
}

void UIAdventureAreaSelectPopup::OnEvent_AreaClick(UIAdventureAreaListElem& elem) {
    if (!elem.Source()->canOpen) return UIAlert::Show(Localizer::LT("code.uiadventureareaselectpopup.1"));
    if (_chosen) _chosen(elem.Source()->areaId);
    Close();
}

}  // namespace game
