#pragma once

#include "data/TeamRecords.h"
#include "screens/parts/hero/UIActorInfo.h"

namespace game {

/// Who goes along, as every battle's entry shows it.
struct UISquadInfoSource {
    int32_t squadIdx = 0;
    Ptr<SquadSchema> squadSchema;  // null: nobody yet
    const StageData* stageData = nullptr;
    Dict<String, List<int32_t>> actorBuffOps;  // what a hero has besides, counted in the power
};

/// Whose squad it is. Without it the player's own.
struct UISquadInfoParam : UIParam {
    Ptr<TeamSchema> teamSchema;
};

/// The squad's cards; how large they are depends on how many go.
class UISquadMemberList : public UIActorList {
    COMPONENT(UISquadMemberList, UIActorList)
public:
    void SetCard(const AssetRef<const Template>& card) { settings.contElemPrefab = card; }
};

/// A squad outside the squad view: its name, its power, who leads, and a card for each place. Whatever a layout doesn't need it leaves out.
class UISquadInfo : public UIInfo<UISquadInfoSource> {
    COMPONENT(UISquadInfo, UIInfo<UISquadInfoSource>)
public:
    /// Other cards for small and large squads.
    struct ActorListElemConfig {
        int32_t minActorNum = 0, maxActorNum = 0;  // how many may go, both included
        AssetRef<const Template> elemPrefab;
        float gridWidth = 0;
        static const RecordType Type;
    };
    const ActorListElemConfig* UsableActorListElemConfig() const;

protected:
    void OnRefresh() override;

private:
    void ShowHeroes(const TeamSchema& team);

    Ref<UILabel> labelName, labelBattlePower, labelBattlePowerOnlyMainActors, labelBattlePowerOnlyBreakIntoActors,
        labelSurvivalPvpDefaultScore;
    Ref<UIActorInfo> leaderInfo;
    Ref<UISquadMemberList> actorList;
    List<Ptr<ActorListElemConfig>> actorListElemConfigs;
    bool nullActorPadding = true;  // an empty place is a blank card; otherwise it is left out
};

}  // namespace game
