#include "screens/guild/GuildWeeklyPopups.h"

#include "account/guild/GuildApi.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "data/BalanceManager.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/progress/CompleteAchievementSequence.h"
#include "server/GameClient.h"
#include "server/requests/AchievementRequests.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/PopupLayer.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UIGuildChallengeAchievementPopup, labelCurScore, labelResetTime, listAchievements)
METHODS(UIGuildChallengeAchievementPopup, OnCompleteAllAchievement)
MEMBERS(UIGuildAchievementPopup)
MEMBERS(UIGuildMemberWeeklyAchievementAlert)

const AchievementSetData* UIGuildChallengeAchievementPopup::Set() const {
    const AchievementBalanceData* rules = BalanceManager::GetAchievementBalanceData();
    return rules ? rules->FindAchievementSetData(Kind()) : nullptr;
}

void UIGuildChallengeAchievementPopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIGuildChallengeAchievementPopup>("Ui/Popup/Guild/GuildChallengeAchievementPopup", std::move(callback));
    if (popup) popup->Refresh();
}
void UIGuildAchievementPopup::Show() {
    auto* popup = UIPopupBase::Show<UIGuildAchievementPopup>("Ui/Popup/Guild/GuildAchievementPopup");
    if (!popup) return;
    popup->Refresh();
    GuildRequestUtil::LookedAgain.RemoveAllOf(popup);
    GuildRequestUtil::LookedAgain.Add(popup, [popup] { popup->Refresh(); });
}
String UIGuildAchievementPopup::Standing() const {
    return Localizer::LTFormat("code.uiguildinfopopup.5", GuildApi::GetGuildCoin(Team().guild.get()));
}
String UIGuildChallengeAchievementPopup::Standing() const {
    return Localizer::LTFormat("code.uiguildchallengeachievementpopup.1",
                               Session::Instance().TeamCache()->GuildMemberWeeklyAchievementScore);
}

void UIGuildChallengeAchievementPopup::Refresh() {
    RenewAchievementList();
    RefreshCurScoreLabel();
    SetTimeEventSystem();
}

void UIGuildChallengeAchievementPopup::RenewAchievementList() {
    if (!Set()) return;
    AchievementSources sources = Empty;
    for (const auto& data : Set()->achievementDatas) sources.push_back(UIAchievementInfoSource::OfTeam(*data));
    listAchievements->customSorter = UIAchievementListSorter::AchievementDefaultSorter;
    listAchievements->postProcessor = [this](UIAchievementListElem& row) { row.onCompleteAchievement = [this] { Refresh(); }; };
    listAchievements->SetSourceList(sources).Renew();
}
void UIGuildChallengeAchievementPopup::RefreshCurScoreLabel() { Write(labelCurScore, Standing()); }
void UIGuildChallengeAchievementPopup::OnCompleteAllAchievement() {
    List<int64_t> all = Empty;
    for (const auto& source : listAchievements->Sources()) all.push_back(source->achievement);
    CompleteAchievementSequence::RunAll(all, {this, [this](bool worked) {
                                                  if (worked) Refresh();
                                              }});
}

void UIGuildChallengeAchievementPopup::SetTimeEventSystem() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    times.Clear();
    if (!Set() || !Set()->resetPlan) return;
    times.SetPlanStartTime("resetAchievementSet", TimeEventPriority::VeryHigh, Set()->resetPlan)
        .SetOnUpdate([this](int64_t remaining) {
            Write(labelResetTime,
                  Localizer::LTFormat("commonstring.msg.refreshAfterSometime", TimeFormatter::GetRemainTimeString(remaining)));
        })
        .SetOnTime([this](int64_t) { return RequestResetAchievementsByTime(), TimeEventOnTimeResult::StopRunning; });
}
void UIGuildChallengeAchievementPopup::RequestResetAchievementsByTime() {
    GameRequest::ResetAchievementsByTime::Request({}, [self = Ref(this)](GameResponseType type, const auto&) {
        if (type != GameResponseType::OK) return false;
        AchievementProgressUpdater::UpdateCmds(
            Team(), Empty, AchievementProgressUpdaterParamMaker::MakeDefaultParam(GameClient::Instance().LastTimestamp()));
        Session::Instance().TeamCache()->GuildMemberWeeklyAchievementScore = 0;
        if (self) self->Refresh();
        return true;
    });
}

void UIGuildMemberWeeklyAchievementAlert::Show() {
    static PerWorld<Ref<UIGuildMemberWeeklyAchievementAlert>> shown;
    PopupLayer* layer = PopupLayer::Instance();
    const auto made = shown || !layer ? nullptr : UILoader::LoadPrefab("Ui/Prefab/Alert/UIGuildMemberWeeklyAchievementAlert");
    if (made) shown = made->Instantiate(layer->GetWorld(), &layer->Object()).Get<UIGuildMemberWeeklyAchievementAlert>();
    if (!shown) return;
    shown->Object().SetActive(true);
    shown->PlayAnim();
}

}  // namespace game
