#pragma once

#include "account/modes/ArenaRule.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
}

namespace game {

/// One way to earn points in a live game.
struct UIArenaScoreDescSource {
    String desc;
    float score = 0;

    static List<Ptr<UIArenaScoreDescSource>> Create(const ArenaRule& rule);
};
class UIArenaScoreDescElem : public UIInfo<UIArenaScoreDescSource> {
    COMPONENT(UIArenaScoreDescElem, UIInfo<UIArenaScoreDescSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelDesc, labelScore;
};
class UIArenaScoreDescList : public UIList<UIArenaScoreDescElem, UIArenaScoreDescSource> {
    COMPONENT(UIArenaScoreDescList, UIList<UIArenaScoreDescElem, UIArenaScoreDescSource>)
};

/// What counts in a live game. Where nothing does it isn't there.
class UIArenaScoreInfo : public UIInfo<ArenaRule> {
    COMPONENT(UIArenaScoreInfo, UIInfo<ArenaRule>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelDesc;
    Ref<UIArenaScoreDescList> list;
};

}  // namespace game
