#pragma once

#include "screens/flow/RequestSequence.h"
#include "screens/guild/GuildRequestUtil.h"

namespace game {

/// What somebody with keys changes about the player's house: a right, a question, a request, and what has come of it.
template <class R>
class HouseChange final : public RequestSequence {
public:
    struct About {
        const char* command;             // by which the right is asked
        String target;                   // a team; empty: the house itself
        const char* refused;             // the key of what he hears who hasn't the right
        const char* question = nullptr;  // null: nothing is asked
        const char* done = nullptr;      // the key of what he hears then
    };
    using Change = Func<void(GuildSchema& guild, int64_t time)>;

    static void Run(const About& about, typename R::RequestData data, Change change, ResultCallback callback) {
        const auto flow = std::make_shared<HouseChange>();
        flow->about = about;
        flow->data = std::move(data);
        flow->change = std::move(change);
        flow->RunSequence(std::move(callback));
    }

protected:
    void PreCheck(ResultCallback report) override {
        const GuildSchema* guild = Team().guild.get();
        const bool may = about.target.empty() ? GuildViewUtil::HasPermission(guild, about.command)
                                              : GuildViewUtil::HasPermission(guild, about.command, about.target);
        if (may) report(true);
        else Refuse(report, about.refused);
    }
    void Ask(ResultCallback report) override {
        if (about.question) Question(report, about.question);
        else report(true);
    }
    void Execute(ResultCallback report) override {
        const auto self = std::static_pointer_cast<HouseChange>(shared_from_this());
        Send<R>(
            report, data,
            [self](const auto&, int64_t time) {
                if (Team().guild) self->change(*Team().guild, time);
                return Deal{};
            },
            [self, report](const auto&, const auto&) {
                if (self->about.done) UIAlert::Show(Localizer::LT(self->about.done));
                report(true);
            });
    }

private:
    About about{};
    typename R::RequestData data;
    Change change;
};

}  // namespace game
