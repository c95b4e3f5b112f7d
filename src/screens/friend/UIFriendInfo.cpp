/*
 * Fills one element of the friend lists from its source, and builds the orders in which such
 * sources can be sorted. A refresh pushes the source into whichever widgets exist, then lets Holds
 * decide condition by condition about the remaining switches. Sorting touches no element: the
 * filter popup turns the key and direction in a FriendFilterContext into a sorter that rearranges
 * the sources themselves.
 */
#include "screens/friend/UIFriendInfo.h"

#include <functional>

#include "account/modes/ArenaDescTool.h"
#include "account/social/FriendDeals.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/tables/IconTables.h"
#include "engine/base/Sort.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/friend/FriendUtil.h"
#include "screens/parts/team/UITeamInfo.h"
#include "showcase/UIEffectTexture.h"
#include "text/Localizer.h"
#include "text/StringUtil.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"

namespace game {

// OnRefresh hands these names to switcherByMode, so a renamed mode needs its counterpart there.
RECORD_ENUM_NAMED(UIFriendInfoSource::FilterMode, "FilterMode", Send, Remove, Reward, Invite, Recommend)
MEMBERS(UIFriendInfo, switcherByMode, labelRemainedTime, labelGameCategory, labelGameDifficulty, infoTeam, friendNotifier,
        sprActorMedalFrame, actorMedalEffectTexture, photo, switcherHasRoom, switcherCanWrite, switcherShowsLevel, switchers)
METHODS(UIFriendInfo, OnDetailButtonClicked, OnRemoveButtonClicked, OnSendButtonClicked, OnRewardButtonClicked, OnAcceptButtonClicked,
        OnRejectButtonClicked, OnInviteButtonClicked, OnChatButtonClicked)
MEMBERS(UIFriendListElem)
MEMBERS(UIFriendList)
MEMBERS(UIFriendFilterPopup)
METHODS(UIFriendFilterPopup, SortAscending, SortDescending, ChangeSorterType, Reset)

namespace {

constexpr int32_t WorldBoss = 4, Raid = 2;  // in the highest byte of a game's type

// The type packs the category into the top byte, the kind into the middle two and the difficulty
// into the lowest. 0x04000302 is category 4, kind 3, difficulty 2, named after its world boss row;
// for the raid 0x02000005 the number 5 itself goes into the text. Other categories and missing
// rows give an empty string.
String DifficultyOf(int32_t gameType) {
    const int32_t category = gameType >> 24, kind = gameType >> 8 & 0xffff, difficulty = gameType & 0xff;
    if (category == Raid) return Localizer::LTFormat("code.uifriendinfo.3", difficulty);
    const WorldBossData* boss = category == WorldBoss ? ArenaRows().FindWorldBossData(kind) : nullptr;
    const WorldBossDifficultyData* row = boss ? boss->GetDifficultyData(difficulty) : nullptr;
    return row ? ArenaDescTool::GetWorldBossDifficultyTypeName(row->type) : String(Empty);
}

/// The same company always hangs the same way.
float TiltOf(const String& id) { return float(std::hash<std::string_view>()(id.View()) % 31) / 10 - 1.5f; }

}  // namespace

void UIFriendInfo::OnRefresh() {
    const auto source = Source();
    if (!source) return;
    if (friendNotifier) {
        const auto context = std::make_shared<FriendContext>();
        // Only a friend in Send mode feeds the notifier; otherwise type None and an empty context
        // replace what a reused element had before.
        const bool canGreet = source->mode == UIFriendInfoSource::FilterMode::Send && source->friendSchema;
        if (canGreet) context->friendTeamIds = {source->friendSchema->id};
        friendNotifier->types = {canGreet ? NotifierType::Friendship : NotifierType::None};
        friendNotifier->SetContext(context);
    }
    if (infoTeam) infoTeam->SetSource(source->teamSchema);
    Switch(switcherCanWrite, !source->isAway);
    Switch(switcherHasRoom, !FriendDeals::IsFull(Team()));  // in the book, for one more
    Switch(switcherShowsLevel, source->showsLevel);
    if (switcherByMode) switcherByMode->Switch(EnumNames(&source->mode)->NameOf(int32_t(source->mode)));
    ProcessSwitchers(switchers, [this](LabelFormatterConditionType condition) { return Holds(condition); });
    if (sprActorMedalFrame) {
        const String medal = MedalIconTable::Instance().GetSpriteNameByActorRank(source->actorRank);
        sprActorMedalFrame->SetSprite(medal);
        if (actorMedalEffectTexture) actorMedalEffectTexture->Spawn(medal.View());
    }
    // The remainder in TiltOf runs from 0 to 30, so the tilt stays between -1.5 and 1.5; a
    // remainder of 20 gives 0.5.
    if (photo && source->teamSchema) photo->SetLocalRotation(AxisAngle({0, 0, 1}, TiltOf(source->teamSchema->_id)));
    if (const auto& gift = source->friendCommonRewardRewardSchema) {
        // Overrides the switch set above: with a gift, room means room for that gift, not in the
        // book, so this must come second.
        Switch(switcherHasRoom, FriendUtil::HasRoomFor({gift}));
        if (labelGameCategory) labelGameCategory->SetText(ArenaDescTool::GetCategoryName(gift->gameType));
        if (const String difficulty = DifficultyOf(gift->gameType); labelGameDifficulty && !difficulty.empty())
            labelGameDifficulty->SetText(difficulty);
    }
}

// Needs a source to be set, which OnRefresh has checked before it asks.
bool UIFriendInfo::Holds(LabelFormatterConditionType condition) const {
    const UIFriendInfoSource& source = *Source();
    const auto& own = source.friendSchema;
    const auto& gift = source.friendCommonRewardRewardSchema;
    const int64_t now = Now();
    // Without a friend record all three tests fail, so their CanNot conditions hold. Removal is
    // possible from the moment the delay is reached; a gift is already gone at expireTime itself.
    const auto canSend = [&] { return own && FriendDeals::CanSendFriendship(*own, now); };
    const auto canRemove = [&] { return own && now - own->time >= TeamRows().removeFriendDelay; };
    const auto canGet = [&] { return own && gift && now < gift->expireTime; };
    using enum LabelFormatterConditionType;
    switch (condition) {
        case Always:
            return true;
        case CanSendFriendship:
        case CanNotSendFriendship:
            // One comparison serves the pair: if sending is impossible, CanNotSendFriendship
            // compares false with false and holds.
            return canSend() == (condition == CanSendFriendship);
        case CanRemove:
        case CanNotRemove:
            return canRemove() == (condition == CanRemove);
        case CanGetReward:
        case CanNotGetReward:
            return canGet() == (condition == CanGetReward);
    }
    return false;
}

void UIFriendInfo::SetRemainedTimeLabel(int64_t remainedTime) {
    if (!labelRemainedTime) return;
    labelRemainedTime->SetText(remainedTime > 0
                                   ? Localizer::LTFormat("code.uifriendinfo.1", TimeFormatter::GetRemainTimeString(remainedTime))
                                   : Localizer::LT("code.uifriendinfo.2"));
}

/// The element goes back to others, who do other things.
void UIFriendInfo::OnDisable() {
    // An action added to the class belongs in this list too, or it would outlast the element's
    // use.
    for (Action* action : {&OnDetail, &OnRemove, &OnSend, &OnReward, &OnAccept, &OnReject, &OnInvite, &OnChat}) *action = nullptr;
}

// ---- their order ----

namespace {

using Comparison = int (*)(const TeamSchema& a, const TeamSchema& b);
template <class T>
int Sign(const T& a, const T& b) {
    // Needs only operator<, and avoids a subtraction that could overflow.
    return a < b ? -1 : b < a ? 1 : 0;
}
int ByActiveTime(const TeamSchema& a, const TeamSchema& b) { return Sign(a.lastActiveTime, b.lastActiveTime); }
int ByLevel(const TeamSchema& a, const TeamSchema& b) { return Sign(a.level, b.level); }
int ByName(const TeamSchema& a, const TeamSchema& b) { return StringUtil::CompareNames(a.name, b.name); }

// A later key counts only when the earlier ones tie, and the direction turns all three around.
// With level/active time 10/5, 10/9 and 12/1, LevelSorter gives that order ascending and 12/1,
// 10/9, 10/5 descending. The keys are captured by value because the sorter outlives this call.
// Every source must have a teamSchema.
UIFriendListSorter::Sorter By(std::array<Comparison, 3> keys, bool isAscending) {
    return [keys, isAscending](UIFriendListSorter::Sources& sources) {
        Sort(sources, [&](const auto& a, const auto& b) {
            for (const Comparison key : keys)
                if (const int order = key(*a->teamSchema, *b->teamSchema)) return isAscending ? order < 0 : order > 0;
            // Full ties answer false both ways round, as a strict ordering requires.
            return false;
        });
    };
}

}  // namespace

UIFriendListSorter::Sorter UIFriendListSorter::ActiveTimeSorter(bool isAscending) {
    return By({ByActiveTime, ByName, ByLevel}, isAscending);
}
UIFriendListSorter::Sorter UIFriendListSorter::LevelSorter(bool isAscending) { return By({ByLevel, ByActiveTime, ByName}, isAscending); }
UIFriendListSorter::Sorter UIFriendListSorter::NameSorter(bool isAscending) { return By({ByName, ByActiveTime, ByLevel}, isAscending); }

// If the popup doesn't open, the callback is dropped without being called.
void UIFriendFilterPopup::Show(const Ptr<FriendFilterContext>& ctx, CallbackDelegate callback) {
    auto* popup = UIPopupBase::Show<UIFriendFilterPopup>("Ui/Popup/FilterPopup/FriendFilterPopup");
    if (popup) popup->Init(ctx, std::move(callback));
}
// Any sorterType but the two named here, even an empty one, sorts by level.
UIFriendListSorter::Sorter UIFriendFilterPopup::Sorter(const FriendFilterContext& ctx) {
    return ctx.sorterType == "ActiveTime" ? UIFriendListSorter::ActiveTimeSorter(ctx.isAscending)
           : ctx.sorterType == "Name"     ? UIFriendListSorter::NameSorter(ctx.isAscending)
                                          : UIFriendListSorter::LevelSorter(ctx.isAscending);
}
// Selects the tab after the base class has reset, by the same key that Sorter compares with.
void UIFriendFilterPopup::Reset() {
    UIFilterBasePopup::Reset();
    if (sortTypeTab) sortTypeTab->Select([](const String& key) { return key == "ActiveTime"; });
}

}  // namespace game
