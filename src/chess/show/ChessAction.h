#pragma once

#include <memory>
#include <vector>

#include "chess/show/ChessBattlePlayer.h"

namespace game {

/// A piece of what is shown of a duel. Instant ones are over in the frame in which they begin, others take their time.
///
/// A jump applies whatever lies before a place of the log at once, without pictures and sounds: so a player who comes back finds the board
/// as it is.
class ChessAction {
public:
    static constexpr int32_t NoJump = -1;

    explicit ChessAction(ChessBattlePlayer& player) : _player(player) {}
    virtual ~ChessAction() = default;
    virtual bool IsInstant() const = 0;
    /// The log's place behind the last event that it shows; 0: nobody asks for it.
    ChessAction& Track(int32_t eventIdx) {
        _eventTrackIdx = eventIdx;
        return *this;
    }
    int32_t EventTrackIdx() const { return _eventTrackIdx; }
    /// True: it is over, and never runs again.
    bool Run(float dt, int32_t jumpEventIdx) {
        if (_done) return true;
        if (jumpEventIdx > 0 && !IsInstant() && _eventTrackIdx >= jumpEventIdx) return false;
        return _done = OnRun(dt, jumpEventIdx);
    }
    bool isCreation = false;  // shown before the duel begins

protected:
    virtual bool OnRun(float dt, int32_t jumpEventIdx) = 0;
    ChessBattlePlayer& _player;

private:
    bool _done = false;
    int32_t _eventTrackIdx = 0;
};

class ChessActionComposite : public ChessAction {
public:
    using ChessAction::ChessAction;
    bool IsInstant() const override;
    int32_t ActionCount() const { return int32_t(_actions.size()); }
    ChessAction& AddAction(std::unique_ptr<ChessAction> action) { return *_actions.emplace_back(std::move(action)); }
    void InsertAction(int32_t index, std::unique_ptr<ChessAction> action) { _actions.insert(_actions.begin() + index, std::move(action)); }
    template <class T, class... Args>
    T& Add(Args&&... args) {
        return static_cast<T&>(AddAction(std::make_unique<T>(_player, std::forward<Args>(args)...)));
    }

protected:
    std::vector<std::unique_ptr<ChessAction>> _actions;
};

/// All at the same time; over with the longest.
class ChessActionParallel final : public ChessActionComposite {
public:
    using ChessActionComposite::ChessActionComposite;

protected:
    bool OnRun(float dt, int32_t jumpEventIdx) override;
};

/// One after the other. What follows something that took its time begins a frame later.
class ChessActionSequence : public ChessActionComposite {
public:
    using ChessActionComposite::ChessActionComposite;

protected:
    bool OnRun(float dt, int32_t jumpEventIdx) override;
    size_t _idx = 0;
};

/// Everything of one duel. It grows while it is played, and is over only once the duel is.
class ChessActionRoot final : public ChessActionSequence {
public:
    using ChessActionSequence::ChessActionSequence;
    int32_t CurEventIdx() const { return _idx < _actions.size() ? _actions[_idx]->EventTrackIdx() : -1; }
    void SetAdvanceDone() { _advanceDone = true; }
    void RunInit();

protected:
    bool OnRun(float dt, int32_t jumpEventIdx) override { return ChessActionSequence::OnRun(dt, jumpEventIdx) && _advanceDone; }

private:
    bool _advanceDone = false;
};

/// What one moment brings, all at once.
class ChessActionHitGroup : public ChessActionComposite {
public:
    using ChessActionComposite::ChessActionComposite;
    bool IsInstant() const override { return true; }
    void RunActionsInstantly(int32_t jumpEventIdx) {
        for (const auto& action : _actions) action->Run(0, jumpEventIdx);
    }

protected:
    bool OnRun(float, int32_t jumpEventIdx) override {
        RunActionsInstantly(jumpEventIdx);
        return true;
    }
};

class ChessActionDelay final : public ChessAction {
public:
    ChessActionDelay(ChessBattlePlayer& player, float delay) : ChessAction(player), _delay(delay) {}
    bool IsInstant() const override { return false; }

protected:
    bool OnRun(float dt, int32_t jumpEventIdx) override { return jumpEventIdx > 0 || (_elapsed += dt) >= _delay; }

private:
    float _delay, _elapsed = 0;
};

/// Turns what has been added to the log into actions. What belongs together is always added together.
class ChessActionBuilder {
public:
    ChessActionBuilder(ChessBattlePlayer& player, ChessActionRoot& root) : _player(player), _root(root) {}
    void Build(const std::vector<ChessBattleEvent>& events, int32_t from);

private:
    void AddHits(ChessBattleEventIterator& events, ChessActionComposite& group, ChessBattleEventType closing) const;
    void AddUse(ChessBattleEventIterator& events, ChessActionComposite& sequence, const ChessBattleEvent& start) const;

    ChessBattlePlayer& _player;
    ChessActionRoot& _root;
    int32_t _curTurnStartIdx = -1, _lastTurnTick = 0;
};

}  // namespace game
