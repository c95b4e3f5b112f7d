#pragma once

#include "data/BattleStatRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class UITabString;
struct BattleViewParam;

/// One hero's or tower's share of what was done.
struct BattleRecordRow {
    Ptr<BattleStat> stat;
    float value = 0, most = 0;
    int rank = 0;
    bool isRival = false;
};
class UIBattleRecordActorInfo : public UIInfo<BattleRecordRow> {
    COMPONENT(UIBattleRecordActorInfo, UIInfo<BattleRecordRow>)
protected:
    void OnRefresh() override;

private:
    Ref<UITexture> texPortrait;
    Ref<UISprite> sprTower;  // in place of a face
    Ref<UISprite> sprRank;   // the first three have a medal
    Ref<UILabel> labelName, labelValue, labelRank;
    Ref<UIProgressBar> barMono;
    Ptr<UISwitcherByBool> switcherIsRival;
};

class UIBattleRecordActorList : public UIList<UIBattleRecordActorInfo, BattleRecordRow> {
    COMPONENT(UIBattleRecordActorList, UIList<UIBattleRecordActorInfo, BattleRecordRow>)
};

/// Who did how much in a battle, while it rests or after it. Who did most stands there himself; the others are bars.
class UIBattleRecordPopup : public UIPopupBase {
    COMPONENT(UIBattleRecordPopup, UIPopupBase)
public:
    static void Show(const List<Ptr<BattleStat>>& stats, float playTime, const BattleViewParam* battle);
    /// "1:01". A second that has begun counts: whoever had a minute and took a moment more sees that he was late.
    static String TimeOf(float playTime);
    /// A deed by the name that tabs give it. A stranger is nothing.
    static float ValueOf(const BattleStat& stat, std::string_view deed);

    void StatSorterMode(const String& mode);
    void TeamFilterMode(const String& mode);

private:
    void Init(const List<Ptr<BattleStat>>& stats, float playTime, const BattleViewParam* battle);

    void Refresh();

    Ref<UITabString> statSorterTab, teamFilterTab;
    Ref<UITexture> texBest;
    Ref<UISprite> sprBestTower;
    Ref<UILabel> labelBestName, labelBestValue, labelPlayTime, labelStageTitle;
    Ref<UIBattleRecordActorList> recordActorList;
    std::vector<Ptr<BattleStat>> records;
    String deed, side;
    int32_t ownFlag = 0;
};

}  // namespace game
