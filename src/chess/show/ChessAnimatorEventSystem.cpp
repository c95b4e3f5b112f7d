/*
 * Runs a small state machine over a table of timed events and reports to a listener. A requested
 * state waits in _nextState until Advance, where the listener may refuse it; then the clock moves
 * on and the events it has passed are sent out. Init must come before Advance, which uses the
 * listener unchecked.
 */
#include "chess/show/ChessAnimatorEventSystem.h"

#include "data/tables/AssetTable.h"

namespace game {

using enum ChessAnimatorState;

const ChessAnimatorDataTable* ChessAnimatorEventSystem::GetTable(const String& modelName) {
    struct Read {
        Ptr<const Json> json;
        std::unique_ptr<ChessAnimatorDataTable> table;
    };
    static Dict<String, Read> tables;
    const Ptr<const Json> json = TableFiles::load ? TableFiles::load("chess_" + modelName) : nullptr;
    if (!json) return nullptr;
    Read& read = tables[modelName];
    // A new Json object is read into the same table, so pointers given out earlier stay valid.
    if (read.json != json) {
        read.json = json;
        if (!read.table) read.table = std::make_unique<ChessAnimatorDataTable>();  // whoever holds it sees what has changed
        *read.table = {};
        ReadJson(*json, ChessAnimatorDataTable::Type, read.table.get());
    }
    return read.table.get();
}

void ChessAnimatorEventSystem::Init(const ChessAnimatorDataTable* table, IChessAnimatorEventSystemListener& listener) {
    _table = table;
    _listener = &listener;
    Clear();
}
void ChessAnimatorEventSystem::Clear() {
    _curState = Invalid;
    _nextState = Stay1;
    _curData = nullptr;
    _elapsed = 0;
}

void ChessAnimatorEventSystem::Advance(float dt) {
    if (_nextState != Invalid) {
        // The request is taken out first: a refused one is dropped, and one made by the listener
        // meanwhile is kept for the next step.
        const ChessAnimatorState next = std::exchange(_nextState, Invalid);
        if (_listener->CanChangeState(next)) {
            _curState = next;
            _listener->OnChangeState(next);
            _curData = _table ? _table->GetData(next) : nullptr;
            _elapsed = 0;
        }
    }
    if (_curState == Invalid || !_curData) return;
    const ChessAnimatorData& data = *_curData;
    const float before = _elapsed;
    if (before <= data.actionLength) {
        _elapsed += dt;
        for (const ChessAnimatorEventData& event : data.events) {
            // The start counts and the end doesn't: going from 0.25 to 0.5 sends an event at 0.25
            // and leaves one at 0.5 for the next step. A step of no time sends nothing.
            if (!event.enabled || event.time < before || event.time >= _elapsed) continue;
            switch (event.type) {
                case ChessAnimatorEventType::PlayFx:
                    _listener->OnPlayFx(event.fxData);
                    break;
                case ChessAnimatorEventType::PlaySound:
                    _listener->OnPlaySound(event.soundData);
                    break;
                case ChessAnimatorEventType::Hit:
                    _listener->OnHit(event.hitData);
                    break;
                case ChessAnimatorEventType::FakeHit:
                    _listener->OnFakeHit();
                    break;
            }
        }
    }
    if (_elapsed <= data.actionLength) return;
    // Stay1 and Run1 go round, Die1 stays as it is, and the others return to Stay1 unless
    // something is already queued.
    if (_curState == Stay1 || _curState == Run1) _elapsed -= data.actionLength;
    else if (_curState != Die1 && _nextState == Invalid) _nextState = Stay1;
}

}  // namespace game
