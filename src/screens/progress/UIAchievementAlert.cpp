#include "screens/progress/UIAchievementAlert.h"

#include <algorithm>

#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementDescTool.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/progress/AchievementUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/object/Holders.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "screens/parts/progress/UIRewardAlert.h"
#include "screens/progress/UIAchievementInfo.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIAchievementAlert, labelAchievementName, labelAchievementSetName, labelAchievementDesc, infoAchievement)

namespace {

PerWorld<Ref<UIAchievementAlert>> _instance;
PerWorld<List<int32_t>> _pendedAchievementIds;  // outlives its scene

const AchievementSetData* SetOf(int32_t aid) {
    const AchievementBalanceData* achievements = BalanceManager::GetAchievementBalanceData();
    return achievements ? achievements->FindAchievementSetDataById(aid) : nullptr;
}

/// Some are found without a word, some belong to the house, and not everybody has a festival's list of the day.
bool IsAnnounced(int32_t aid) {
    const AchievementSetData* set = SetOf(aid);
    const auto type = AchievementSetType(set ? set->type : 0);
    if (set && set->eventType == int32_t(AchievementSetEventType::Daily) && !Team().FindDailyAchievementEvent(set->type)) return false;
    return set && type != AchievementSetType::HiddenAchievement && type != AchievementSetType::GuildMemberWeeklyAchievement;
}

bool IsTaken(int32_t aid) {
    const AchievementData* data = RowOf::Achievement(aid);
    return data && AchievementContSchemaUtil::IsCompleted(AchievementUtil::ValueOf(Team(), *data));
}

/// It isn't given before one takes it. Empty: in the house.
String WhereRewardWaits(int32_t aid) {
    const AchievementSetData* set = SetOf(aid);
    const auto type = AchievementSetType(set ? set->type : 0);
    if (type == AchievementSetType::GuildMemberAchievement || type == AchievementSetType::GuildAchievement) return Empty;
    return Localizer::LTFormat("ui.deed.waits",
                               Localizer::LT(type > AchievementSetType::EventAchievement_Start ? "ui.hub.festival" : "ui.hub.today"));
}

/// What somebody else has achieved on this device isn't told.
PerWorld<String> _whose;
bool BelongsToPlayer() { return *_whose == Team()._id; }

/// Whoever has fought nowhere yet doesn't know what there is to achieve: the road's first steps belong to the story.
bool IsNewcomer() { return Team().level == 1 && Team().exp == 0; }

/// Nothing slides over what asks for an eye and a quick hand, nor lies on its side while the device is turned.
bool IsOutOfPlace() { return Screens::Of(ViewLoader::Instance().CurrentViewType()).isQuiet; }

PerWorld<Holders> _suppressors;
bool IsScreenFree() {
    _suppressors->Tidy();
    return _suppressors->IsEmpty() && !UIPopupBase::GetLastPopup() && !ViewLoader::Instance().IsLoading() && !IsOutOfPlace() &&
           !UIRewardAlert::IsStageTaken() && !UIRewardAlert::IsShowing();
}

}  // namespace

void UIAchievementAlert::Push(int32_t aid) {
    if (!_instance || !UnlockDescTool::IsUnlocked(int32_t(UnlockId::Achievement))) return;
    if (!BelongsToPlayer()) _pendedAchievementIds->clear();
    *_whose = Team()._id;
    _pendedAchievementIds->push_back(aid);
}
void UIAchievementAlert::Suppress(const Living& holder) { _suppressors->Add(holder); }
void UIAchievementAlert::Unsuppress(const Living& holder) { _suppressors->Remove(holder); }
void UIAchievementAlert::ClearAllPendedAchievements() { _pendedAchievementIds->clear(); }
void UIAchievementAlert::Close() {
    ClearAllPendedAchievements();
    if (_instance && !_instance->IsDying()) _instance->HideImmediately();
}

void UIAchievementAlert::OnCreate() {
    _instance = this;
    if (alphaPanel) alphaPanel->Object().SetActive(false);
    AchievementProgressUpdater::onCompleteAchievement.Add(this, [](int32_t aid) {
        if (IsAnnounced(aid)) Push(aid);
    });
    // What opens in the middle of it comes first.
    UIPopupBase::onShowPopup().Add(this, [this](UIPopupBase&) {
        if (told != 0) Interrupt();
    });
}
void UIAchievementAlert::OnEnable() { GetWorld().Start(*this, ShowOneByOne()); }
void UIAchievementAlert::OnDestroy() {
    if (_instance == this) _instance = nullptr;
}

void UIAchievementAlert::Interrupt() {
    constexpr float UntilRead = 1;
    HideImmediately();
    const int32_t aid = std::exchange(told, 0);
    if (GetWorld().Clock().time < toldAt + UntilRead) _pendedAchievementIds->push_back(aid);
}

/// What is said in one line takes no room for two.
void UIAchievementAlert::FitSheet() {
    constexpr int Margin = 4;
    UIWidget* sheet = infoAchievement && labelAchievementDesc ? infoAchievement->Object().Parent()->widget : nullptr;
    if (!sheet) return;
    if (fullHeight == 0) fullHeight = sheet->Height();
    const int spare = std::max(0, labelAchievementDesc->Height() - int(labelAchievementDesc->PrintedSize().y) - Margin);
    sheet->SetHeight(fullHeight - spare);
    GameObject& words = *labelAchievementDesc->Object().Parent();
    words.SetLocalPosition({words.LocalPosition().x, -float(spare) / 2, 0});
}
void UIAchievementAlert::Tell(int32_t aid) {
    Write(labelAchievementName, AchievementDescTool::BuildName(aid));
    if (const AchievementSetData* all = SetOf(aid)) Write(labelAchievementSetName, AchievementDescTool::BuildSetName(all->type));
    const String desc = AchievementDescTool::DoesNameTellAll(aid) ? WhereRewardWaits(aid) : AchievementDescTool::BuildDesc(aid);
    Write(labelAchievementDesc, desc.View().substr(0, desc.View().find(". ")));  // what else it brings is told by itself
    if (const AchievementData* data = RowOf::Achievement(aid); data && infoAchievement)
        infoAchievement->SetSource(UIAchievementInfoSource::OfTeam(*data));
    PlayAnim();
    FitSheet();
}
void UIAchievementAlert::Show(int32_t aid) {
    if (_instance) _instance->Tell(aid);
}

Routine UIAchievementAlert::ShowOneByOne() {
    while (true) {
        co_await Until([] { return !_pendedAchievementIds->empty() && BelongsToPlayer() && IsScreenFree(); });
        co_await Seconds(0.6f);  // what opens just now comes first
        if (IsNewcomer()) _pendedAchievementIds->clear();
        std::erase_if(*_pendedAchievementIds, IsTaken);  // while its notice waited
        if (_pendedAchievementIds->empty() || !IsScreenFree()) continue;
        const auto next = std::ranges::min_element(*_pendedAchievementIds);
        told = *next;
        _pendedAchievementIds->erase(next);
        toldAt = GetWorld().Clock().time;
        Tell(told);
        // One notice at a time: what is given or said meanwhile comes first.
        const auto makesWay = [] { return UIRewardAlert::IsShowing() || UIRewardAlert::IsStageTaken() || IsOutOfPlace(); };
        co_await Until([&] { return told == 0 || makesWay() || GetWorld().Clock().time >= toldAt + duration; });
        if (told != 0 && makesWay()) Interrupt();
        told = 0;
    }
}

}  // namespace game
