#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"
#include "engine/record/Record.h"

namespace engine {
class UIGrid;
}

namespace game {

class IReportViewSequenceHandler;
class ReportViewContext;
class UIGameResourceList;
class UINumberCounter;

/// Reveals a report step by step, by a clock of its own. Its steps stand in the page's layout; all that are due in a frame run in it.
///
/// The clock stands while a popup is open or rewards appear: each reason holds it by itself.
class ReportViewSequence : public Component {
    COMPONENT(ReportViewSequence, Component)
public:
    enum class SequenceType : int32_t {
        SlideIn,
        GridAnim,
        FadeIn,
        ClearGradeAnim = 100,  // those without a comment are the page's own
        TeamExpAnim,           // the company's experience, and its new level
        ActorExpAnim,          // each hero's
        RewardAnim,
        ClearTextAnim,
        HunterExpAnim,
        DominionLpAnim,
        DominionRecentGameAnim,
        FlagPvpRankAnim,
        SurvivalPvpScoreAnim,
        DominionPreNotice = 200,
        DominionPostNotice,
        OpenAchievementAlert,
        OpenWandererShopAlert,
        OpenRaidBossAlert,
        SurvivalPvpNewRankPopup,
        MakeBackable = 300  // from here on the player may leave by the back key
    };
    struct SequenceConfig {
        float time = 0;
        SequenceType type{};
        Ref<GameObject> target;
        float duration = 0.5f, interval = 0;  // seconds
        Ease tweenType = Ease::OutCubic;
        bool forMainQuest = true, forSubQuest = true;
        bool showChestAnim = false;
        bool pauseWhile = false;  // the clock waits for it
        int32_t soundType = 0;    // a UISoundType; 0: none
        bool done = false;
        static const RecordType Type;
    };

    void OnStartupViewContext(ReportViewContext& context, IReportViewSequenceHandler* handler);
    void OnEnterViewContext();
    /// Whether a chest opens where rewards are revealed.
    void SetShowChest(bool shows);

    /// For waits of the page itself.
    void PauseSequence() { _paused = true; }
    void ResumeSequence() { _paused = false; }
    void PauseWhile(float seconds);
    /// Holds the clock until what it returns is called.
    Func<void()> Wait();
    bool IsLastSequenceDone() const { return sequences.empty() || sequences.back()->done; }

    static void InitGridAnim(UIGrid& grid);
    /// The seconds that it takes.
    static float PlayGridAnim(UIGrid& grid, float duration, float interval);

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    float Run(const SequenceConfig& step);
    void PlayTeamExp(UINumberCounter& counter, float duration);
    void PlayRewards(UIGameResourceList& rewards, const SequenceConfig& step);
    void FollowRewards(float seconds);

    float startDelay = 0.5f, sequenceTimeScale = 1;
    List<Ptr<SequenceConfig>> sequences;

    Ref<ReportViewContext> _viewContext;
    IReportViewSequenceHandler* _handler = nullptr;  // the context itself
    bool _paused = false;                            // by the page
    int32_t waits = 0;                               // popups, rewards and timed pauses that aren't over
    float _elapsed = 0, _scrollBarVelocity = 0;
    Ref<UIGameResourceList> _rewardList;  // while it is revealed
};
const EnumType* EnumNames(const ReportViewSequence::SequenceType*);

/// A page that plays steps itself. Each answers whether the sequence has nothing more to do about the step.
class IReportViewSequenceHandler {
public:
    using Step = ReportViewSequence::SequenceConfig;
    virtual ~IReportViewSequenceHandler() = default;
    virtual bool PreInit(const Step&) { return false; }
    virtual bool PostInit(const Step&) { return false; }
    /// `processedDuration`: how long it takes, in seconds.
    virtual bool RunSequence(const Step& step, float& processedDuration) = 0;
};

}  // namespace game
