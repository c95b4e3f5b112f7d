#pragma once

#include "screens/mission/StartMissionBattleUtil.h"

namespace engine {
class Component;
}

namespace game {

struct MissionData;
struct RewardGenData;
class UIRewardGenList;

/// A mission's battle as the player has chosen it on a screen: who goes, on which degree. Everyday missions, guests and festivals ask and
/// begin alike.
struct ChosenMission {
    Ptr<MissionSchema> mission;
    int32_t degree = 0, squadIdx = 0;

    const MissionData& Data() const;
    const StageData* Stage() const;  // null: the data lack it
    String StarsAsked() const;       // what is asked for beside a victory
    int32_t SuggestedPower() const;  // 0: nobody advises anything
    int32_t PowerOfBest() const;     // of as many as may go, of all who are rested
    int32_t PowerOfSquad() const;    // of the best where nobody has been chosen yet, or who has rests
    /// Each mission keeps its own squad: whoever has joined since, or grown, waits until he is chosen. Nobody misses him where the squad
    /// is strong enough for all that is open.
    bool LeavesOutStronger() const;
    /// What can be won, draws by what is in them, cards for any hero by those who go.
    List<Ptr<RewardGenData>> Rewards() const;
    void ShowRewards(UIRewardGenList& list) const;
    /// Who has fought in this period, where everybody fights once.
    List<String> UsedActorIds() const;
    /// Somebody hasn't fought here yet.
    bool IsAnybodyRested() const { return PowerOfBest() > 0; }
    /// The squad is out on the road, for this very mission.
    bool IsSquadInExpedition() const;
    int32_t ExpeditionUid() const;

    /// There is always a step to dare: with this share of what is advised an average hand wins six nights of ten.
    static constexpr float Dares = 0.85f;
    /// The hardest open step for which whoever goes next has that share of what is advised. Where he has it for none, the first.
    static int32_t FittingDegree(const Ptr<MissionSchema>& mission, float share = 1);
    /// What the game leads to by itself: a step before which it needn't ask whether one is sure. Once that is won, the next one to dare.
    static int32_t NextDegree(const Ptr<MissionSchema>& mission);

    // For buttons.
    bool CanBattle() const;
    bool CanRepeat() const;
    /// Today's battles are fought, and no more are sold.
    bool IsOverForToday() const;
    /// Of one more try. Null: there are some left today, or no more are sold.
    Ptr<GameResourceData> PriceOfTry() const;
    /// False: nothing is sold.
    bool ShowPriceOfTry(const Ref<UILabel>& sum, const Ref<UISprite>& money) const;

    /// Of the screen from which one sets out. It hears nothing once it has gone.
    struct Screen {
        Component* owner;
        Func<void()> keep;     // the player goes elsewhere for what is missing: what he has chosen is to be there when he is back
        Func<void()> changed;  // tries were bought
        Func<void(const Ptr<BattleViewOutput>& output)> setOut;
    };
    /// Asks for everything in its order, tells what is in the way and offers what helps. Then the battle begins, or a series of them.
    void Begin(const Screen& screen, bool doContinuousBattle) const;

private:
    bool HasTries() const;
    bool Check(const Screen& screen) const;
    void AskAboutBags(const Screen& screen, Func<void()> goOn) const;
    void AskAboutPower(const Screen& screen, Func<void()> goOn) const;
};

}  // namespace game
