/*
 * Declares the panel for one piece and, built on it, an element and a list of such pieces. The
 * element differs from the panel only in clearing its tags whenever it gets a source.
 */
#pragma once

#include "screens/chess/UIChessPieceInfo.h"

namespace game {

/// A piece as the company has it, or as it would begin.
class UIChessActorInfo : public UIChessPieceInfo<ChessActorSchema> {
    COMPONENT(UIChessActorInfo, UIChessPieceInfo<ChessActorSchema>)
    LAYOUT_ASKS((None, Name = 100, Level = 110, Tier = 120, Hp = 200, HpGain, Attack = 210, AttackGain, Defense = 220, DefenseGain,
                 AttackSpeed = 230),
                (Always, HaveActor = 10, CanRise))
public:
    // Needs a source, since it reads the piece without asking whether there is one.
    void RefreshCardNum();

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelInfoCardNum, labelBarCardNum;
    Ref<UISprite> progressForeground;
};
class UIChessActorListElem : public UIChessActorInfo {
    COMPONENT(UIChessActorListElem, UIChessActorInfo)
public:
    using UIChessActorInfo::SetSourceOnly;
    // Tags of the piece shown before must not stay on the next one. This override would hide the
    // other overloads of the base, hence the using above.
    UISource<ChessActorSchema>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIChessActorInfo::SetSourceOnly(source, param);
    }
};
class UIChessActorList : public UIList<UIChessActorListElem, ChessActorSchema> {
    COMPONENT(UIChessActorList, UIList<UIChessActorListElem, ChessActorSchema>)
};

}  // namespace game
