#pragma once

#include "screens/parts/hero/UIActorInfo.h"

namespace game {

namespace GameRequest {
struct GetDuelInfo;
}
struct ItemSchema;

/// How somebody does in duels, and who fights them for him.
struct UIDuelInfoSource {
    int32_t todayWin = 0, todayLose = 0, totalWin = 0, totalLose = 0;
    Ptr<ActorSchema> actorSchema;  // with what he wears

    /// He comes without his things, which are told beside him.
    static Ptr<ActorSchema> Equip(const Ptr<ActorSchema>& hero, const List<Ptr<ItemSchema>>& items);
};

class UIDuelInfo : public UIInfo<UIDuelInfoSource> {
    COMPONENT(UIDuelInfo, UIInfo<UIDuelInfoSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelTotal, labelToday, labelBattlePower;
    Ref<UIActorInfo> actorInfo;
};

}  // namespace game
