#include "screens/adventure/map/UIAdventureAreaSelectPopup.h"

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIAdventureAreaInfo, areaTexture, labelFormatters, switchers)
MEMBERS(UIAdventureAreaListElem)
MEMBERS(UIAdventureAreaList)
MEMBERS(UIAdventureAreaSelectPopup, list)
METHODS(UIAdventureAreaSelectPopup, OnEvent_AreaClick)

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
    popup->RefreshList(currentAreaId);
}

/// The road has led there: its first lamp can be reached.
static bool IsReached(int32_t areaId) {
    const AdventureMapUtil::Relations lamps = AdventureMapUtil::GetAreaChapterRelations(areaId);
    if (lamps.empty()) return false;
    const QuestStateType state = lamps.front()->quest->GetState();
    return AdventureMapUtil::IsNormalQuestOpen(*lamps.front()->quest) && state != QuestStateType::Locked;
}

void UIAdventureAreaSelectPopup::RefreshList(int32_t currentAreaId) {
    List<Ptr<UIAdventureAreaInfoSource>> areas = Empty;
    const int32_t here = AdventureMainSystem::Instance().PlayContext().CurrentAreaId();
    for (const int32_t id : AdventureMapUtil::GetAvailableMapAreaIds())
        areas.push_back(
            std::make_shared<UIAdventureAreaInfoSource>(UIAdventureAreaInfoSource{id, id == here || IsReached(id), id == currentAreaId}));
    list->SetSourceList(areas).Renew();
    list->Focus([&](UIAdventureAreaListElem& elem) { return elem.Source()->areaId == currentAreaId; });
}

void UIAdventureAreaSelectPopup::OnEvent_AreaClick(UIAdventureAreaListElem& elem) {
    if (!elem.Source()->canOpen) return UIAlert::Show(Localizer::LT("code.uiadventureareaselectpopup.1"));
    if (_chosen) _chosen(elem.Source()->areaId);
    Close();
}

}  // namespace game
