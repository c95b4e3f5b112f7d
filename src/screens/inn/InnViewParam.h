#pragma once

#include "core/ViewParam.h"

namespace game {

struct AlchemyData;

/// Where the inn opens, and what its sub-screens find again when the player comes back from elsewhere.
struct InnViewParam : ViewParam {
    /// One visit shows the tabs of one group.
    enum class TabMenuType : int32_t { None, ActorScout, SpecialQuest, AlchemyAndCook, StoryQuest };

    struct RelationContextParam {
        int32_t startupRaceType = -1;
        bool startupShowInnRelationPopup = false;
    };
    struct SpecialQuestContextParam {
        int32_t startupSpecialQuestPackType = 0;  // 0: none is chosen
        String openTab = "Daily";
        int32_t frontPack = 0;  // the paper that hangs in front. 0: the first
    };
    struct StoryQuestContextParam {
        int32_t startupSpecialQuestActorRace = 0;
        int32_t startupSpecialQuestPackType = 0;
    };
    /// -1: nothing is chosen.
    struct AlchemyContextParam {
        int32_t startupAlchemyGameResourceType = -1;
        int32_t startupAlchemyItemType = -1;
        int32_t startupSlotIdx = -1;           // of the kettles that brew it. -1: any
        int32_t startupMaterialItemType = -1;  // only what is made of it
        const AlchemyData* wanted = nullptr;   // whoever chooses a brew finds this one chosen
        bool showAllStartPopup = false;
        bool showGameResourceLocationInfoPopup = false;
    };
    struct CookContextParam {
        int32_t startupCraftItemType = -1;
        int32_t startupCraftMaterialType = -1;
        int32_t startupCraftTryCnt = -1;
        String openTab = "All";  // a kind of food
    };

    String startupMode = "Relation";                     // the sub-screen. Empty while the inn is open
    TabMenuType startupTabMenuType = TabMenuType::None;  // None: the one that has the sub-screen
    int32_t startupMaterialType = -1;                    // only meals that are made of it
    RelationContextParam relationContextParam;
    SpecialQuestContextParam specialQuestContextParam;
    StoryQuestContextParam storyQuestContextParam;
    AlchemyContextParam alchemyContextParam;
    CookContextParam cookContextParam;

    /// With that pack on the board.
    void OpenQuests(int32_t packType, bool isStory) {
        startupMode = isStory ? "StoryQuest" : "SpecialQuest";
        (isStory ? storyQuestContextParam.startupSpecialQuestPackType : specialQuestContextParam.startupSpecialQuestPackType) = packType;
    }
};

}  // namespace game
