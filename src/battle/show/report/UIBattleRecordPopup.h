#pragma once

#include "data/BattleStatRecords.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class UITabString;
struct BattleViewParam;

/// One hero's share of what the company did.
class UIBattleRecordActorInfo : public Component {
    COMPONENT(UIBattleRecordActorInfo, Component)
public:
    void Set(const BattleStat& stat, float value, float most, int rank);

private:
    Ref<UITexture> texPortrait;
    Ref<UISprite> sprRank;  // the first three have a medal
    Ref<UILabel> labelName, labelValue, labelRank;
    Ref<UIProgressBar> barMono;
};

/// Who did how much in a battle, while it rests or after it. Who did most stands there himself; the others are bars.
class UIBattleRecordPopup : public UIPopupBase {
    COMPONENT(UIBattleRecordPopup, UIPopupBase)
public:
    static void Show(const List<Ptr<BattleStat>>& stats, float playTime, const BattleViewParam* battle);
    /// A deed by the name that tabs give it. A stranger is nothing.
    static float ValueOf(const BattleStat& stat, std::string_view deed);

    void StatSorterMode(const String& mode);

private:
    void Init(const List<Ptr<BattleStat>>& stats, float playTime, const BattleViewParam* battle);

    Ref<UITabString> statSorterTab;
    Ref<UITexture> texBest;
    Ref<UILabel> labelBestName, labelBestValue, labelPlayTime, labelStageTitle;
    List<Ref<UIBattleRecordActorInfo>> recordActorList;
    std::vector<Ptr<BattleStat>> records;
};

}  // namespace game
