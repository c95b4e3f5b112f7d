/*
 * Puts a pretended game where the current one is looked for and opens a loading screen for it.
 * Next starts the routine Play, which owns that game, moves everybody's progress on in each frame,
 * and at the end reports the start and takes the game away.
 */
#include "account/modes/ResultCode.h"
#include "account/team/Session.h"
#include "arena/IArenaGame.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "data/ArenaGameRecords.h"
#include "data/LayoutRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/Routine.h"
#include "engine/object/World.h"
#include "ui/LoadingScreen.h"

namespace game {
namespace {

/// Eight players who load at their own pace, and a server that waits for all of them.
class PretendedGame : public IArenaGame {
public:
    PretendedGame() {
        int32_t race = 0;
        for (const char* name : {"You", "Tansy", "Old Marrow", "Pim", "Quill", "Sorrel", "Brother Ash", "Wren"}) {
            const auto entry = std::make_shared<Arena_GameEntryInfo>();
            // The number is still 0 for the first entry alone, which thus gets the id of the
            // player's own team.
            entry->id = race ? String(name) : Team()._id;
            entry->teamName = name;
            entry->teamFlag = int32_t(race % 2 ? TeamFlagType::Red : TeamFlagType::Blue);
            entry->actorInfo = std::make_shared<ActorSchema>();
            // Raised only here, after id and side were chosen: races run from 1 to 8, and sides
            // alternate, beginning with Blue.
            entry->actorInfo->race = ++race;
            info.entries.push_back(entry);
        }
        info.state = int32_t(State::Ready);
    }
    const Arena_GameInfo* GameInfo() const override { return &info; }
    void UpdateLoadingProgress(int32_t) override {}
    void GetWorldInfo(Func<void(Arena::ResultCode)> callback) override { callback(Arena::ResultCode::Ok); }
    void EnterGame(Func<void(Arena::ResultCode)>) override {}
    void Leave() override {}

    /// How far everybody is after a share of the time.
    void Show(float share) {
        for (size_t i = 0; i < info.entries.size(); ++i) {
            Arena_GameEntryInfo& entry = *info.entries[i];
            // Later entries are faster: the last reaches 100 after 100/230 of the time, about 2.6
            // of 6 seconds, while the first stays below 90 to the end.
            entry.loadingProgress = std::min(100, int32_t(share * float(90 + i * 20)));
            entry.isEntered = entry.loadingProgress == 100;
        }
    }

private:
    Arena_GameInfo info;
};

}  // namespace

/// Shows in the scene "Showcase" how players of a live battle wait for each other, without such a battle.
class ArenaWaitTester : public Component {
    COMPONENT(ArenaWaitTester, Component)
public:
    void Next() {
        // One game at a time: while any is current, a further call does nothing.
        if (!*IArenaGame::current) GetWorld().Start(*this, Play());
    }

protected:
    // The game lives inside the routine, so the pointer must not outlast this component.
    void OnDestroy() override { *IArenaGame::current = nullptr; }

private:
    Routine Play() {
        constexpr GameModeType Modes[] = {GameModeType::Dominion, GameModeType::Raid, GameModeType::Duel};
        constexpr float LoadTime = 3, WholeTime = 6;
        PretendedGame game;
        *IArenaGame::current = &game;
        const auto param = std::make_shared<BattleViewParam>();
        // Each run takes the next mode, and the fourth begins with Dominion again.
        param->modeType = Modes[mode++ % std::size(Modes)];
        LoadingScreen::Begin(ViewType::NullView, ViewType::BattleView, param, {"Battle"}, false, -1, [] {});
        bool loads = true;
        for (float time = 0; time < WholeTime; time += GetWorld().Clock().unscaledDelta) {
            game.Show(time / WholeTime);
            if (loads) LoadingScreen::SetProgress(time / LoadTime);
            // The player's own loading ends once, after half the time; the rest shows the waiting.
            if (loads && time > LoadTime) {
                loads = false;
                LoadingScreen::End();
            }
            co_await NextFrame();
        }
        game.GameStarted();
        *IArenaGame::current = nullptr;
    }

    size_t mode = 0;
};

MEMBERS(ArenaWaitTester)
METHODS(ArenaWaitTester, Next)

}  // namespace game
