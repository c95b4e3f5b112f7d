#pragma once

#include "data/ChessRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

/// What has got hold of a piece, and for how many turns more.
struct UIChessEffectListElemSource {
    ChessEffect type = ChessEffect::None;
    int32_t keepTime = 0;
};
class UIChessEffectListElem : public UIInfo<UIChessEffectListElemSource> {
    COMPONENT(UIChessEffectListElem, UIInfo<UIChessEffectListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UISprite> sprIcon;
    Ref<UILabel> labelKeepTime;
};
class UIChessEffectList : public UIList<UIChessEffectListElem, UIChessEffectListElemSource> {
    COMPONENT(UIChessEffectList, UIList<UIChessEffectListElem, UIChessEffectListElemSource>)
};

}  // namespace game
