#include "screens/progress/UIActorChallengeAchievementPopup.h"

#include "account/hero/ActorDescTool.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UIActorChallengeAchievementPopup, labelTitle, labelCompletedCount, modelViewer, listAchievement, listCompleteAchievement)

void UIActorChallengeAchievementPopup::Show(int32_t race, UIPopupCallback callback) {
    using Popup = UIActorChallengeAchievementPopup;
    if (Popup* popup = UIPopupBase::Show<Popup>("Ui/Popup/ActorChallengeAchievementPopup", std::move(callback))) popup->Init(race);
}

void UIActorChallengeAchievementPopup::Init(int32_t hero) {
    race = hero;
    labelTitle->SetText(Localizer::LTFormat("code.uiactorchallengeachievementpopup.1", ActorDescTool::GetActorName(race)));
    const Ptr<ActorSchema> own = Session::Instance().Team().FindActorByRaceType(race);
    modelViewer->SetActorRaceType(race, own ? own->costume : 0).RefreshInternal();
    for (UIAchievementList* list : {listAchievement.Get(), listCompleteAchievement.Get()})
        list->postProcessor = [this](UIAchievementListElem& element) { element.onCompleteAchievement = [this] { Refresh(); }; };
    listAchievement->customSorter = UIAchievementListSorter::AchievementDefaultSorter;
    Refresh();
}

void UIActorChallengeAchievementPopup::Refresh() {
    const auto* challenges = BalanceManager::GetAchievementBalanceData()->GetCachedActorChallengeAchievementDataMap().Find(race);
    if (!challenges) return;
    const auto sources = [](const List<const AchievementData*>& datas) {
        AchievementSources all = Empty;
        for (const AchievementData* data : datas) all.push_back(UIAchievementInfoSource::OfTeam(*data));
        return all;
    };
    listCompleteAchievement->SetSourceList(sources(challenges->completeAchievementData)).Renew();

    const AchievementSources all = sources(challenges->achievementDatas);
    const auto taken =
        std::ranges::count_if(all, [](const auto& source) { return AchievementContSchemaUtil::IsCompleted(source->achievement); });
    labelCompletedCount->SetText(Localizer::LTFormat("code.uiactorchallengeachievementpopup.2", int32_t(taken), int32_t(all.size())));
    listAchievement->SetSourceList(all).Renew();
}

}  // namespace game
