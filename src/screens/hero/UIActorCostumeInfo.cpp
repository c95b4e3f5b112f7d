/*
 * Shows a hero's costumes as a list with a detail panel, and keeps locks, prices and sale times
 * current while they are on show. Show makes a source for each live costume and fills the list; a
 * selection comes back through OnSelectedActorCostume, which stores `chosen` and fills the panel.
 * TriedOn, LookCloser and ShowWhere work from that choice and do nothing without one. The lock is
 * a stored answer that Refresh renews, whereas prices and sale states are read from the shop
 * record and the clock. ShowTimes sets timers that refresh the page and then set the next ones.
 */
#include "screens/hero/UIActorCostumeInfo.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/CostumeManager.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/TextureTables.h"
#include "engine/base/Sort.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "showcase/PortraitModelView.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIActorCostumeInfo, texCostumeImage, conditionList, labelBuyableRange, labelRemainedDiscountTime, labelFormatters, switchers)
MAY_LACK(UIActorCostumeInfo)
MEMBERS(UIActorCostumeListElem)
MEMBERS(UIActorCostumeList)
MEMBERS(UICostumeWardrobe, listActorCostume, actorCostumeInfo, ChosenEvent)
METHODS(UICostumeWardrobe, OnSelectedActorCostume)

namespace {

// Either part of the answer may be null, so callers test groupData and rewardGenData separately.
ItemBalanceData::CostumeProduct ProductOf(const UIActorCostumeInfoSource& costume) {
    return ItemRows().FindCostumeShopProductData(costume.raceType, costume.costumeType);
}
const RaceData_CostumeData* DataOf(const UIActorCostumeInfoSource& costume) {
    const RaceData* race = RowOf::Race(costume.raceType);
    return race ? race->FindCostumeData(costume.costumeType) : nullptr;
}
// The question goes to the player's own company, whichever hero is on show.
bool IsWearable(const UIActorCostumeInfoSource& costume, bool orEarned) {
    return CostumeManager::IsWearable(Team(), RaceTypeUtil::BuildRaceAndCostumeType(costume.raceType, costume.costumeType), orEarned);
}

}  // namespace

// ---- one costume ----

Ptr<UIActorCostumeInfoSource> UIActorCostumeInfoSource::Of(int32_t raceType, int32_t costumeType) {
    const auto costume = std::make_shared<UIActorCostumeInfoSource>(UIActorCostumeInfoSource{raceType, costumeType});
    costume->isLocked = !IsWearable(*costume, true);
    return costume;
}

// The rate is the percentage taken off: at 30, a price of 999 becomes 70 * 999 / 100 = 699, the
// fraction dropped. The product is formed in 64 bits because a large price times 99 would overflow
// 32. A missing group, reward or price gives 0.
int32_t UIActorCostumeInfo::GetPrice(const ShopRewardGroupData* group, const RewardGenData* reward, int64_t timestamp) {
    const int32_t price = group && reward && reward->price ? reward->price->point : 0;
    return IsValidDiscountTimeRange(group, timestamp) ? int32_t(int64_t(100 - group->discountRate) * price / 100) : price;
}
// A rate below 1 is no discount, whatever the dates say. The end is exclusive: from 100 to 200,
// 199 still counts and 200 does not, so a timer that fires at the end finds the discount over.
bool UIActorCostumeInfo::IsValidDiscountTimeRange(const ShopRewardGroupData* group, int64_t timestamp) {
    if (!group || group->discountRate < 1) return false;
    return group->discountStartTime == 0 || group->discountEndTime == 0 ||
           (group->discountStartTime <= timestamp && timestamp < group->discountEndTime);
}
bool UIActorCostumeInfo::IsInSaleTime(const ShopRewardGroupData* group, int64_t timestamp) {
    return group && group->startTime <= timestamp && timestamp < group->endTime;
}

// Source() is used untested, so this may run only once OnRefresh has found a source. The cases
// that break out yield an empty text, for instance a discount date with one end missing.
FormatValue UIActorCostumeInfo::ValueOf(LabelFormatterValueType type) const {
    const UIActorCostumeInfoSource& costume = *Source();
    const auto [group, reward] = ProductOf(costume);
    switch (type) {
        case LabelFormatterValueType::Name:
            return ActorDescTool::GetCostumeName(costume.raceType, costume.costumeType);
        case LabelFormatterValueType::Desc:
            return ActorDescTool::GetCostumeDesc(costume.raceType, costume.costumeType);
        case LabelFormatterValueType::ShopPrice:
            return GetPrice(group, reward, Now());
        case LabelFormatterValueType::ShopPriceExcludingDiscount:
            // Read from the reward alone, so it stays the same when a discount begins or ends.
            return Format("{0:N0}", reward && reward->price ? reward->price->point : 0);
        case LabelFormatterValueType::BuyableDate:
            return group && group->startTime && group->endTime ? TimeFormatter::GetRangeDateString(group->startTime, group->endTime)
                                                               : Localizer::LT("code.uiactorcostumeinfo.3");
        case LabelFormatterValueType::DiscountDate:
            if (group && group->discountStartTime && group->discountEndTime)
                return TimeFormatter::GetRangeDateString(group->discountStartTime, group->discountEndTime);
            break;
        case LabelFormatterValueType::DiscountRate:
            if (group) return Format("{0}", group->discountRate);
            break;
        case LabelFormatterValueType::None:
            break;
    }
    return String(Empty);
}

// Wearable and time answers are worked out anew at each call, so they can be ahead of the stored
// isLocked. Without a param there is no hero, and then both IfIsUsed and IfIsNotUsed are false.
bool UIActorCostumeInfo::Holds(LabelFormatterConditionType type) const {
    using enum LabelFormatterConditionType;
    const UIActorCostumeInfoSource& costume = *Source();
    const auto* param = dynamic_cast<const UIActorCostumeInfoParam*>(Param().get());
    const ActorSchema* hero = param ? param->orgActorSchema.get() : nullptr;
    const RaceData_CostumeData* data = DataOf(costume);
    const ShopRewardGroupData* group = ProductOf(costume).groupData;
    switch (type) {
        case Always:
            return true;
        case IfIsLocked:
            return costume.isLocked;
        case IfIsUsed:
            return hero && hero->_id != NilId && hero->costume == costume.costumeType;  // the book also shows whom nobody has
        // No id is needed here, unlike above: for a hero without one, both answers are false for
        // the very costume he is set to.
        case IfIsNotUsed:
            return hero && hero->costume != costume.costumeType;
        case HasCostume:
            return IsWearable(costume, false);
        case ShowBuyButton:
            // A reward record is required too, so a locked costume that the shop has no reward for
            // gets no button.
            return !IsWearable(costume, true) && ProductOf(costume).rewardGenData;
        case IfHasDiscountRate:
            return IsValidDiscountTimeRange(group, Now());
        case IfHasNotDiscountRate:
            return !IsValidDiscountTimeRange(group, Now());
        case IfHasTimeRange:
            return group && group->startTime && group->endTime;
        case IfHasNotTimeRange:
            return !group || !group->startTime || !group->endTime;
        case CanUnlockByCondition:
            return data && !data->condDatas.empty();
        case CanNotUnlockByCondition:
            return !data || data->condDatas.empty();
        case HasDesc:
            // The same boundary as in Sort: types up to and including Awakening belong to the
            // first group.
            return costume.costumeType > int32_t(CostumeType::Awakening);
        case HasNotDesc:
            return costume.costumeType <= int32_t(CostumeType::Awakening);
    }
    return false;
}

// The early return has to stay ahead of AnswerLayout, since ValueOf and Holds do not test the
// source themselves.
void UIActorCostumeInfo::OnRefresh() {
    if (!Source()) return;
    if (texCostumeImage) texCostumeImage->SetPicture(PortraitTable::Instance().GetTexture(Source()->raceType, Source()->costumeType));
    if (conditionList) conditionList->ListFor(Source()->raceType, Source()->costumeType);
    AnswerLayout([this](LabelFormatterValueType type) { return ValueOf(type); },
                 [this](LabelFormatterConditionType type) { return Holds(type); });
}

void UIActorCostumeListElem::OnRefresh() {
    UIActorCostumeInfo::OnRefresh();
    if (!Source()) return;
    const ShopRewardGroupData* group = ProductOf(*Source()).groupData;
    // The first condition that holds wins: an unlocked costume stays "Unlocked" even while it is
    // sold, and a locked one at a discount shows "InDiscountTime" rather than "InBuyableTime".
    const std::string_view state = !Source()->isLocked                      ? "Unlocked"
                                   : IsValidDiscountTimeRange(group, Now()) ? "InDiscountTime"
                                   : IsInSaleTime(group, Now())             ? "InBuyableTime"
                                                                            : "Locked";
    // The other three are switched off as well, because the state can change between two refreshes
    // and the old tag would stay lit.
    for (const std::string_view tag : {"Unlocked", "Locked", "InBuyableTime", "InDiscountTime"}) SetTagActive(tag, tag == state);
}

// ---- all of a hero's ----

void UICostumeWardrobe::Sort(List<Ptr<UIActorCostumeInfoSource>>& costumes) {
    // Two types up to Awakening go by number. Otherwise types above 100 come after the rest, so
    // 101 follows 5. On the same side of 100, unsold ones precede sold ones, and a dispPriority of
    // 20 precedes one of 10. Equal priorities compare as false both ways, as a strict order
    // requires.
    engine::Sort(costumes, [](const auto& a, const auto& b) {
        const int32_t one = a->costumeType, other = b->costumeType, last = int32_t(CostumeType::Awakening);
        if (one <= last && other <= last) return one < other;
        if ((one > 100) != (other > 100)) return other > 100;
        const ShopRewardGroupData *sold = ProductOf(*a).groupData, *otherSold = ProductOf(*b).groupData;
        return sold && otherSold ? sold->dispPriority > otherSold->dispPriority : !sold && otherSold;
    });
}

/// As the company's own goes about now: what was just bought may have been put on at once.
void UICostumeWardrobe::Dress() {
    // When no such hero is found in the company, the given costume stays. The write goes into the
    // ActorSchema that Show was handed, so whoever shares it sees the change.
    if (const Ptr<ActorSchema> own = hero ? Team().FindActor(hero->_id) : nullptr) hero->costume = own->costume;
}

// Dress has to come before the selection, because -1 selects hero->costume and that must be the
// current one. `chosen` is dropped so that a costume of the previous hero cannot remain as the
// choice.
void UICostumeWardrobe::Show(const Ptr<ActorSchema>& shown, int32_t costumeType) {
    hero = shown;
    Dress();
    chosen = nullptr;
    const RaceData* race = hero ? hero->CachedRaceData() : nullptr;
    if (!race || !listActorCostume) return;
    List<Ptr<UIActorCostumeInfoSource>> costumes = Empty;
    for (const auto& data : race->costumeDatas)
        if (data->isLiveData) costumes.push_back(UIActorCostumeInfoSource::Of(hero->race, data->costumeType));
    // One param is shared by all elements. It gives IfIsUsed and IfIsNotUsed the hero to compare
    // with.
    const auto about = std::make_shared<UIActorCostumeInfoParam>();
    about->orgActorSchema = hero;
    listActorCostume->postProcessor = [about](UIActorCostumeListElem& element) { element.SetParamOnly(about); };
    listActorCostume->customSorter = &UICostumeWardrobe::Sort;
    listActorCostume->SetSourceList(costumes).Renew();
    const int32_t wanted = costumeType == -1 ? hero->costume : costumeType;
    listActorCostume->SelectAndFocus([wanted](UIActorCostumeListElem& element) { return element.Source()->costumeType == wanted; });
    ShowTimes();
}

void UICostumeWardrobe::Clear() {
    // Timers go first: one that fired later would refresh a page that has no hero any more.
    TimeEventSystem::Attach(Object()).Clear();
    if (listActorCostume) listActorCostume->Clear();
    hero = nullptr;
    chosen = nullptr;
}

/// What was locked may have come with a package that was bought above the page.
void UICostumeWardrobe::Refresh() {
    Dress();
    if (listActorCostume) {
        // Locks are renewed before the elements redraw, because their tag depends on isLocked. The
        // sources are changed in place, so `chosen`, which points to one of them, is up to date
        // too.
        for (const auto& costume : listActorCostume->Sources()) costume->isLocked = !IsWearable(*costume, true);
        listActorCostume->RefreshAllElems();
    }
    if (actorCostumeInfo) actorCostumeInfo->Refresh();
}

/// What is sold for a while says how long; when that begins or is over, the list knows it.
void UICostumeWardrobe::ShowTimes() {
    // Clearing first lets this run again at any time without leaving old timers behind. The list
    // is used untested and must already be filled, which is why Show calls this last.
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    times.Clear();
    // Runs at a beginning as well as at an end. Refresh precedes ShowTimes because a redraw may
    // fill the same labels that the countdown writes. The event comes last, so listeners find the
    // page renewed. ShowTimes has set whatever timers are still needed, hence StopRunning.
    const auto renew = [this](int64_t) {
        Refresh();
        ShowTimes();
        TimeIsUpEvent();
        return TimeEventOnTimeResult::StopRunning;
    };
    const auto countDown = [&](const String& name, TimeEventPriority priority, int64_t span, Ref<UILabel> label, const char* words) {
        // The label and the words are captured by value, since updates come after this function
        // has returned; `words` must therefore be a literal or live as long.
        times.SetTimeout(name, priority, span)
            .SetOnUpdate([label, words](int64_t left) {
            Write(label, Localizer::LTFormat(words, TimeFormatter::GetRemainTimeString(left)));
        }).SetOnTime(renew);
    };
    for (UIActorCostumeListElem* element : listActorCostume->ContElems()) {
        const ShopRewardGroupData* group = element ? ProductOf(*element->Source()).groupData : nullptr;
        if (!group) continue;
        const int32_t type = element->Source()->costumeType;
        // The begin time is part of the name, so a sale and a discount of one costume that start
        // at different times get a timer each. With a begin of 500 and a present time of 440 it
        // fires after 60.
        for (const int64_t begin : {group->startTime, group->discountStartTime})
            if (begin > Now())
                times.SetTimeout(Format("Begins_{0}_{1}", type, begin), TimeEventPriority::Medium, begin - Now()).SetOnTime(renew);
        // A discount with an open end is valid but has nothing to count down to, hence the second
        // test.
        if (UIActorCostumeInfo::IsValidDiscountTimeRange(group, Now()) && group->discountEndTime > Now())
            countDown(Format("RemainedDiscountTime_{0}", type), TimeEventPriority::High, group->discountEndTime - Now(),
                      element->labelRemainedDiscountTime, "code.uiactorcostumeinfo.4");
        if (!group->startTime || !group->endTime) continue;
        if (!UIActorCostumeInfo::IsInSaleTime(group, Now()))
            Write(element->labelBuyableRange, TimeFormatter::GetRangeDateString(group->startTime, group->endTime));
        else
            countDown(Format("RemainedBuyableTime_{0}", type), TimeEventPriority::Medium, group->endTime - Now(),
                      element->labelBuyableRange, "code.uiactorcostumeinfo.4");
    }
}

void UICostumeWardrobe::OnSelectedActorCostume(UIActorCostumeListElem& element) {
    chosen = element.Source();
    // The panel and `chosen` are both set before the event, so a listener may ask for Chosen or
    // TriedOn at once.
    if (actorCostumeInfo) actorCostumeInfo->SetSourceOf(&element);
    ChosenEvent();
}

Ptr<ActorSchema> UICostumeWardrobe::TriedOn() const {
    if (!hero || !chosen) return nullptr;
    // A clone is dressed, so trying on leaves the hero's real costume alone.
    const Ptr<ActorSchema> dressed = hero->Clone();
    dressed->costume = chosen->costumeType;
    return dressed;
}

// `lookedAt` must be callable: it is told the starting costume here, before the view opens, and
// then goes along in the param. TriedOn being non-null also proves that `chosen` is set.
void UICostumeWardrobe::LookCloser(const Func<void(int32_t)>& lookedAt) const {
    if (!TriedOn()) return;
    const auto param = std::make_shared<PortraitModelViewParam>();
    param->actorSchema = TriedOn();
    for (const auto& costume : listActorCostume->Sources()) param->costumes.push_back(costume->costumeType);
    param->lookedAt = lookedAt;
    lookedAt(chosen->costumeType);
    ViewLoader::Instance().Push(ViewType::PortraitModelView, param);
}

void UICostumeWardrobe::ShowWhere() {
    if (!chosen) return;
    const auto costume = std::make_shared<GameResourceData>();
    costume->type = int32_t(GameResourceType::Costume);
    costume->raceAndCostume = RaceTypeUtil::BuildRaceAndCostumeType(chosen->raceType, chosen->costumeType);
    // The page may be gone when the popup closes, so the callback holds a Ref and tests it.
    // isLocked is the answer of the last refresh and IsWearable the present one: locked then and
    // wearable now means it was obtained meanwhile, and the page is rebuilt with it selected.
    UIGameResourceLocationInfoPopup::Show(costume, nullptr, [self = Ref<UICostumeWardrobe>(this)](UIPopupResult) {
        const Ptr<UIActorCostumeInfoSource> sought = self ? self->chosen : nullptr;
        const bool isFound = sought && sought->isLocked && IsWearable(*sought, true);
        if (isFound) self->Show(self->hero, sought->costumeType);  // some can be had on the spot
    });
}

}  // namespace game
