#pragma once

#include "data/tables/ChessAnimatorDataTable.h"

namespace game {

/// Whose animation it is.
class IChessAnimatorEventSystemListener {
public:
    virtual bool CanChangeState(ChessAnimatorState state) = 0;
    virtual void OnChangeState(ChessAnimatorState state) = 0;
    virtual void OnPlayFx(const ChessFxData& fx) = 0;
    virtual void OnPlaySound(const ChessSoundData& sound) = 0;
    virtual void OnHit(const ChessHitData& hit) = 0;
    virtual void OnFakeHit() = 0;

protected:
    ~IChessAnimatorEventSystemListener() = default;
};

/// Follows a piece's animation and tells when its blow lands, and what is seen and heard meanwhile.
class ChessAnimatorEventSystem {
public:
    /// Null for a model without one; read once.
    static const ChessAnimatorDataTable* GetTable(const String& modelName);

    void Init(const ChessAnimatorDataTable* table, IChessAnimatorEventSystemListener& listener);
    void Clear();
    /// With the next step, if the listener allows it then.
    void ChangeState(ChessAnimatorState state) { _nextState = state; }
    ChessAnimatorState CurState() const { return _curState; }
    float GetActionLength(ChessAnimatorState state) const { return _table ? _table->GetActionLength(state) : 1; }
    void Advance(float dt);

private:
    const ChessAnimatorDataTable* _table = nullptr;
    IChessAnimatorEventSystemListener* _listener = nullptr;
    ChessAnimatorState _curState = ChessAnimatorState::Invalid, _nextState = ChessAnimatorState::Stay1;
    const ChessAnimatorData* _curData = nullptr;
    float _elapsed = 0;
};

}  // namespace game
