#pragma once

#include "account/modes/ChessDescTool.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UITexture;
}

namespace game {

/// Whose skill it is: then it tells numbers instead of shares.
struct UIChessSkillInfoParam : UIParam {
    explicit UIChessSkillInfoParam(ChessStrength of) : strength(of) {}
    ChessStrength strength;
};

/// A skill by its number, for lists and sheets of pieces.
class UIChessSkillInfo : public UIInfo<int32_t> {
    COMPONENT(UIChessSkillInfo, UIInfo<int32_t>)
    LAYOUT_ASKS((None, Name, Desc, Cooltime, Reach), (Always))
protected:
    void OnRefresh() override;

private:
    Ref<UITexture> texIcon;
};
class UIChessSkillListElem : public UIChessSkillInfo {
    COMPONENT(UIChessSkillListElem, UIChessSkillInfo)
};
class UIChessSkillList : public UIList<UIChessSkillListElem, int32_t> {
    COMPONENT(UIChessSkillList, UIList<UIChessSkillListElem, int32_t>)
public:
    /// All that a piece can do. What it does as the leader comes last, with a tag. The one that was chosen stays so, else the first.
    void ShowSkillsOf(const ChessRaceData& race);
};

/// "Turns of rest: 2", or nothing.
String ChessRestOf(const char* key, int32_t skillType);
/// "For one rival", or that it works by itself.
String ChessReachOf(const ChessSkillData& skill);

}  // namespace game
