#pragma once

#include "screens/chess/ChessMgrViewParam.h"
#include "screens/chess/UIChessActorInfo.h"
#include "screens/chess/UIChessSkillInfo.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

/// All pieces: one of them as large as a hero, with what it can do and what its next level costs.
class ChessMgrView : public ViewBaseEx<ChessMgrViewParam> {
    COMPONENT(ChessMgrView, ViewBaseEx<ChessMgrViewParam>)
public:
    void CheckWhenBack(Func<void(bool)> callback) override;

    void OnChangeAttrFilter(const String& type);
    void OnChessActorSelected(UIChessActorListElem& elem);
    void OnSkillSelected(UIChessSkillListElem& elem);
    void OnLevelUpChessActor() { RequestLevelUpChessActor(false); }
    void OnMaxLevelUpChessActor() { RequestLevelUpChessActor(true); }
    void OnToggleLocationToolTip();

    static bool CanLevelUpChessActor(const ChessActorSchema* chessActor, bool showAlert);
    /// So many levels can be paid for now.
    static int32_t CalcMaxLevelUpIncLevel(const ChessActorSchema& chessActor);

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    bool IsNew(int32_t race) const { return _racePossessed.Contains(race) && !_prevPossessed.Contains(race); }
    void TakeStock();
    void RefreshChessActorList();
    void RefreshChessActorInfo();
    void ShowFigure();
    void RequestLevelUpChessActor(bool isMaxLevelUp);

    Ref<UITabString> tabAttrFilter;
    Ref<UIChessActorList> listChessActors;
    // On the button, and on the grey one in its place.
    List<Ref<UILabel>> labelLevelUpMax, labelLevelUpOnce;
    List<Ref<UILabel>> labelReqChessActorCardMax, labelReqChessActorCardOnce, labelReqChessTokenMax, labelReqChessTokenOnce;
    Ptr<UISwitcherByBool> switcherByMaxLevel, switcherByCanLevelUp, switcherByLeaderSkill, switcherByCanGetChessActorCard;
    Ref<UIChessActorInfo> infoSelectedActor;
    Ref<UIChessSkillList> listSkill;
    Ref<UIChessSkillInfo> infoSelectedSkill;

    AttrTabFilterType _curAttrTabFilterType = AttrTabFilterType::All;
    List<Ptr<ChessActorSchema>> _actors = Empty;  // those of the company are the account's own
    List<int32_t> _racePossessed = Empty, _prevPossessed = Empty;
    Ptr<ChessActorSchema> _selectedActor;
    int32_t _shownRace = 0;
};

}  // namespace game
