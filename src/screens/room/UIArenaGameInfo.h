/*
 * Joins a game's record and its rule into one source for the heading of a room, and declares the
 * component that shows it. The source answers from the record whenever it is asked, so power
 * changes with the entries.
 */
#pragma once

#include "data/ArenaGameRecords.h"
#include "data/GameType.h"
#include "ui/UIInfo.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

class UIModelViewer;
struct ArenaRule;
struct SquadConstraint;

/// A raid's or a great boss's room, as its heading tells of it.
struct UIArenaGameInfoSource {
    // Needs a game that isn't null. The rule and the boss are looked up here once and don't follow
    // later changes of the record.
    explicit UIArenaGameInfoSource(const Ptr<Arena_GameInfo>& gameInfo);

    // Category, sub-type and difficulty are all contained in the game's one type number and are
    // taken out of it at each call.
    GameCategoryType Category() const { return GameType::GetCategory(_gameInfo->type); }
    int32_t SubType() const { return GameType::GetSubType(_gameInfo->type); }
    int32_t Difficulty() const { return GameType::GetDifficulty(_gameInfo->type); }
    int32_t BossRaceType() const { return _bossType; }
    int32_t RandSeed() const { return _gameInfo->randSeed; }
    bool AllowSameHero() const;
    bool AllowSameRole() const;
    int32_t TotalBattlePower() const;
    int32_t SuggestedBattlePower() const;
    /// Of great bosses only.
    const game::SquadConstraint* SquadConstraint() const;

private:
    Ptr<Arena_GameInfo> _gameInfo;
    Ptr<ArenaRule> _rule;  // null: nowhere to play
    // Stays 0 when there is no rule.
    int32_t _bossType = 0;
};

class UIArenaGameInfo : public UIInfo<UIArenaGameInfoSource> {
    COMPONENT(UIArenaGameInfo, UIInfo<UIArenaGameInfoSource>)
    LAYOUT_ASKS((None, BattlePower, SuggestedBattlePower, Difficulty, Constraint, HashTag = 6), (Always, IfIsStrongEnough))
public:
    /// Whenever somebody comes or goes.
    void RefreshBattlePower() { Answer(); }

protected:
    void OnRefresh() override;

private:
    // The part that depends on who is in the room; does nothing without a source.
    void Answer();
    String DifficultyText() const;
    String ConstraintText() const;

    Ref<UIModelViewer> modelViewerBoss;
    Ref<UITexture> texBoss;
    Ref<UILabel> labelBossName;
};

}  // namespace game
