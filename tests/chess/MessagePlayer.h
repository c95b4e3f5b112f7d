/*
 * A chess client for tests that keeps a board of its own in step with the messages. Set the match,
 * then call Connect and SitDown; OnReadyStep builds the board, and each OnUseSkill moves it on.
 * Choice only proposes a skill: the board doesn't change until the use comes back as a message.
 * Words for what was heard gather in `heard` until Heard takes them.
 */
#pragma once

#include "account/modes/ResultCode.h"
#include "chess/battle/ChessBattleSkillSelector.h"
#include "chess/net/ChessVirtualClient.h"

namespace game {

/// A player who writes down what he hears, and plays along on a board of his own.
struct MessagePlayer : IChessNetClientListener {
    std::unique_ptr<ChessNetClient> client;
    std::string teamId, heard;
    Match match;
    String turnOf = Empty;
    int32_t order = -1, winner = -1;
    ReadyStep last;
    std::unique_ptr<ChessBattleWorld> world;
    List<ChessGameActor> pool = Empty;
    List<int32_t> taken = Empty;  // of both, while they choose
    // Those heard one by one. Records that come with a ready step are played but not added here.
    std::vector<ChessGameUseSkillRecord> uses;

    explicit MessagePlayer(const char* id) : teamId(id) {}
    // The client keeps a reference to this object from here on, so it must not be moved. The
    // listener joins after the first update and hears nothing of what that one brings.
    void Connect() {
        client = MakeChessClient(ChessHomeTable::Address);
        client->Connect(ChessHomeTable::Address, 0, [](bool) {});
        client->Update(0);
        client->AddListener(*this);
    }
    // Needs `match` filled, by hand or by OnMatchCreated. `forTeam` lets him ask for a place under
    // another id.
    void SitDown(const char* forTeam = nullptr) {
        client->RequestGameReady(match.serverGuid, match.gameId, forTeam ? forTeam : teamId.c_str(), "token");
    }
    void Hear(const std::string& word) { heard += (heard.empty() ? "" : " ") + word; }

    void OnError(int32_t code) override { Hear("error" + std::to_string(code)); }
    void OnMatchCreated(const Match& made) override { match = made; }
    void OnMatchReconnected(const Match& made) override {
        match = made;
        Hear("again");
    }
    void OnReadyPick(const ChessGameTeam& a, const ChessGameTeam& b) override { pool = a.teamId == teamId ? a.gameActors : b.gameActors; }
    void OnStartPick(const String& team, int32_t at) override {
        turnOf = team;
        order = at;
    }
    void OnConfirmPick(const String&, const List<int32_t>& picks) override { taken.insert(taken.end(), picks.begin(), picks.end()); }
    void OnPickCompleted() override { Hear("chosen"); }
    void OnPickCancelled() override { Hear("cancelled"); }
    // Builds the board anew from the seed and the teams, even if there was one. Past uses are
    // reserved before the board runs, so it goes through the turns already decided and stops at
    // the first open one.
    void OnReadyStep(const ReadyStep& step) override {
        last = step;
        Hear("step" + std::to_string(int32_t(step.step)) + "/" + std::to_string(step.useSkillRecords.size()));
        world = BuildChessWorld(step.randSeed, step.gameTeams);
        for (const auto& use : step.useSkillRecords) ReserveUse(*world, use);
        PlayOn();
    }
    // Needs the board from OnReadyStep. His own skills arrive here too, so both sides are played
    // in the order they were told.
    void OnUseSkill(int32_t, const ChessGameUseSkillRecord& use) override {
        uses.push_back(use);
        ReserveUse(*world, use);
        PlayOn();
    }
    void OnOverStep(int32_t winClientId, int32_t, const String& reason) override {
        winner = winClientId;
        Hear(std::string(reason.View()));
    }
    void OnGameTeamDisconnected(int32_t) override { Hear("gone"); }
    void OnGameTeamReconnected(int32_t) override { Hear("back"); }

    void PlayOn() {
        while (world->Advance() == ChessBattleWorld::AdvanceResult::Processing) {
        }
    }
    /// What the piece in turn would do.
    ChessGameUseSkillRecord Choice() {
        ChessBattleActor& actor = *world->FindBattleActorById(world->ActorIdInTurn());
        const auto choice = ChessBattleSkillSelector::SelectSkill(*world, actor);
        ChessGameUseSkillRecord use{actor.ExternalId(), actor.Turn(), choice.skillType};
        for (const int32_t id : choice.targetIds) use.targetGameActorIds.push_back(world->FindBattleActorById(id)->ExternalId());
        return use;
    }
    // False as well before the first ready step, and while no piece is in turn.
    bool IsInTurn() const {
        const ChessBattleActor* actor = world ? world->FindBattleActorById(world->ActorIdInTurn()) : nullptr;
        return actor && actor->ClientId() == last.myClientId;
    }
    std::string Heard() { return std::exchange(heard, {}); }
};

}  // namespace game
