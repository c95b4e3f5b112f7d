/*
 * Shows buffs with an icon and the seconds they have left. Show makes a source of each buff that
 * is not over yet, and OnUpdate drops those that end later and lets the remaining elements rewrite
 * their time. Both go by RemainTime, where 0 means over and -1 without end, so a check for "not
 * above zero" would wrongly drop the endless ones.
 */
#include "arena/battle/UIArenaBuffList.h"

#include <algorithm>

#include "arena/net/NetworkService.h"
#include "core/TimeUtil.h"
#include "data/HeroRecords.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIArenaBuffListElem, sprIcon, labelRemainTime)
MEMBERS(UIArenaBuffList)

int64_t UIArenaBuffListSource::RemainTime() const {
    const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    // Comes before the line is needed, so endless buffs stay even without one, while timed ones
    // then count as over. With an end at client tick 90000, tick 87500 leaves 2500.
    if (buff.endTime < 0) return -1;
    return arena ? std::max<int64_t>(0, arena->ToClientTick(buff.endTime) - TimeUtil::GetCurrentClientTick()) : 0;
}

const char* UIArenaBuffListElem::GetAbilityIconName(int32_t ability) {
    using enum ActorAbilityType;
    switch (ActorAbilityType(ability)) {
        case AllAtkRate:
            return "Battle_Item_Buff_AllAtkRate";
        case AllDefRate:
            return "Battle_Item_Buff_AllDefRate";
        case HpRate:
            return "Battle_Item_Buff_HpRate";
        case MoveSpdRate:
            return "Battle_Item_Buff_MoveSpeed";
        case AtkSpdRate:
            return "Battle_Item_Buff_AtkSpdRate";
        case CriticalDmgRate:
            return "Battle_Item_Buff_CriticalDmgRate";
        case UsableShield:
        case Shield:
            return "Battle_Item_Buff_Shield";
        default:
            return "Battle_Item_Buff_Blank";
    }
}

void UIArenaBuffListElem::OnRefresh() {
    if (!Source()) return;
    if (sprIcon) sprIcon->SetSprite(GetAbilityIconName(Source()->buff.type));
    if (labelRemainTime) labelRemainTime->Object().SetActive(Source()->buff.endTime >= 0);
    // ShowTime never arrives at -1, as even an endless buff gives -1 / 1000 = 0, so the label is
    // surely written anew for the new source.
    shown = -1;
    ShowTime();
}
void UIArenaBuffListElem::ShowTime() {
    const int64_t seconds = Source() ? Source()->RemainTime() / 1000 : 0;
    // Stores the new second while comparing the former, so the text is written only when it
    // changes. 2500 ms reads 2s, and the last 999 ms read 0s.
    if (std::exchange(shown, seconds) != seconds) Write(labelRemainTime, Format("{0}s", seconds));
}

void UIArenaBuffList::Show(const std::vector<ArenaSystem::Buff>* buffs) {
    List<Ptr<UIArenaBuffListSource>> sources = Empty;
    for (const auto& buff : buffs ? *buffs : std::vector<ArenaSystem::Buff>())
        if (const UIArenaBuffListSource source{buff}; source.RemainTime() != 0)
            sources.push_back(std::make_shared<UIArenaBuffListSource>(source));
    SetSourceList(sources).Renew();
}
void UIArenaBuffList::OnUpdate() {
    const auto hasEnded = [](const auto& source) { return source->RemainTime() == 0; };
    // The list is rebuilt only when something has ended; otherwise just the times move on.
    if (std::ranges::any_of(Sources(), hasEnded)) {
        auto sources = Sources();
        std::erase_if(sources, hasEnded);
        SetSourceList(sources).Renew();
    }
    for (UIArenaBuffListElem* element : ContElems())
        if (element) element->ShowTime();
}

}  // namespace game
