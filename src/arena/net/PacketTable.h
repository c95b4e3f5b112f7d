#pragma once

#include <initializer_list>
#include <unordered_map>

#include "account/modes/ResultCode.h"
#include "arena/net/ArenaPacketId.h"
#include "engine/base/Func.h"

namespace game {

/// What a server does with what it is told: one row for each kind of packet, with the states in which it is heard.
///
///     const PacketTable<ResultCode(Duel&, const std::string& data)> packets{
///         {NET_CHESS_GIVEUP_REQUEST, Seated, GiveUp, ResultCode::NoGame},
///     };
///
/// States are bits, which each server counts in its own way. Whoever isn't heard in his gets the row's last word.
template <class Signature, class Key = ArenaPacketId>
class PacketTable {
public:
    static constexpr uint32_t Always = ~0u;
    struct Row {
        Key packet;
        uint32_t states;
        Func<Signature> handler;
        Arena::ResultCode otherwise = Arena::ResultCode::Error;

        bool IsHeardIn(uint32_t state) const { return (states & state) != 0; }
        template <class... Args>
        Arena::ResultCode Take(uint32_t state, Args&&... args) const {
            return IsHeardIn(state) ? handler(std::forward<Args>(args)...) : otherwise;
        }
    };

    PacketTable() = default;
    PacketTable(std::initializer_list<Row> all) {
        for (const Row& row : all) Add(row);
    }
    void Add(Row row) {
        const Key packet = row.packet;
        rows.insert_or_assign(packet, std::move(row));
    }
    /// Null: nobody here answers it.
    const Row* Find(const Key& packet) const {
        const auto found = rows.find(packet);
        return found == rows.end() ? nullptr : &found->second;
    }

private:
    std::unordered_map<Key, Row> rows;
};

}  // namespace game
