#pragma once

#include "screens/parts/flow/RequestSequence.h"
#include "ui/UIAlert.h"

namespace game {

/// Sends one decision that costs nothing, and keeps it. What may forbid it is asked before:
///
///     Decision<GameRequest::ChangeTeamCountry>::Run({country}, [](const auto& sent) { Team().country = sent.country; }, callback);
template <class R>
class Decision : public RequestSequence {
public:
    using Keep = void (*)(const typename R::RequestData& sent);
    Decision(typename R::RequestData data, Keep change, const char* told) : sent(std::move(data)), keep(change), words(told) {}
    static void Run(typename R::RequestData data, Keep keep, ResultCallback callback, const char* words = nullptr) {
        StartFlow<Decision>(std::move(callback), std::move(data), keep, words);
    }

protected:
    void Execute(ResultCallback report) override {
        Send<R>(report, sent, [this](const auto&, int64_t) {
            keep(sent);
            return Deal{};
        }, [this, report](const auto&, const auto&) {
            if (words) UIAlert::Tell(words);
            report(true);
        });
    }

private:
    typename R::RequestData sent;
    Keep keep;
    const char* words;
};

}  // namespace game
