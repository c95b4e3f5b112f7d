#pragma once

#include "battle/show/report/ReportViewParam.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UITexture;
}  // namespace engine

namespace game {

class UIGameResourceList;
struct ActorSchema;

/// What a battle has made of one hero.
class UIReportHero : public Component {
    COMPONENT(UIReportHero, Component)
public:
    void Set(const ActorSchema& hero, const GameResourceApplyExpResult* gain);

private:
    Ref<UITexture> texturePortrait;
    Ref<UILabel> labelName, labelLevel;
    Ref<UIProgressBar> barExp, barBefore;
    Ref<GameObject> markLevelUp;
};

/// After a battle: how it went, what the heroes learned and what was found. From here back to the camp, or into the same battle again.
class ReportView : public ViewBaseEx<ReportViewParam> {
    COMPONENT(ReportView, ViewBaseEx<ReportViewParam>)
public:
    game::ViewType ViewType() const override { return game::ViewType::ReportView; }
    void ExitStage();
    void RetryStage();
    void ShowRecord();

protected:
    void OnStartup() override;

private:
    void ShowRewards();

    void BlurWorld();

    Ref<UILabel> labelTitle, labelTime, labelPlace;
    List<Ref<GameObject>> stars;
    List<Ref<UIReportHero>> heroes;
    Ref<UIGameResourceList> listReward;
    Ref<GameObject> rootFound, rootNothing;
};

}  // namespace game
