#pragma once

#include <optional>

#include "account/guild/GuildApi.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/parts/flow/RequestSequence.h"
#include "ui/UIAlert.h"

namespace game {

/// What somebody with keys changes about the player's house: a right, a question, a request, and what has come of it.
template <class R>
class HouseChange final : public RequestSequence {
public:
    struct About {
        const char* command;            // by which the right is asked
        String target;                  // a team; empty: the house itself
        const char* refused;            // the key of what he hears who hasn't the right
        String question = Empty;        // empty: nothing is asked
        const char* done = nullptr;     // the key of what he hears then
        Func<void()> failed = nullptr;  // the server has said no
        /// To whom it is done, where that is no team but a kind of people.
        std::optional<GuildMemberPrivilegeClass> among = std::nullopt;
        GameResources costs = Empty;  // whoever lacks them hears so before he is asked
    };

    /// `change(guild, time)` does to the house's record what the server did. It may return a Deal.
    template <class F>
    static void Run(About about, typename R::RequestData data, F change, ResultCallback callback) {
        const auto flow = std::make_shared<HouseChange>();
        flow->about = std::move(about);
        flow->data = std::move(data);
        flow->change = [change = std::move(change)](GuildSchema& guild, int64_t time) -> Deal {
            if constexpr (std::is_void_v<decltype(change(guild, time))>) return change(guild, time), Deal{};
            else return change(guild, time);
        };
        flow->RunSequence(std::move(callback));
    }

protected:
    void PreCheck(ResultCallback report) override {
        const GuildSchema* guild = Team().guild.get();
        const bool may = about.among            ? GuildViewUtil::HasPermission(guild, about.command, *about.among)
                         : about.target.empty() ? GuildViewUtil::HasPermission(guild, about.command)
                                                : GuildViewUtil::HasPermission(guild, about.command, about.target);
        const bool isGone = GuildApi::IsValidObjectId(about.target.View()) && !GuildApi::HasMember(guild, about.target.View()) &&
                            !GuildApi::HasApplicant(guild, about.target.View());
        if (may) CheckResources(report, about.costs);
        else Refuse(report, isGone ? "Error_Guild_Changed" : about.refused);  // he may have moved out while he was being chosen
    }
    void Ask(ResultCallback report) override {
        if (about.question.empty()) report(true);
        else AskPlayer(report, about.question);
    }
    void Execute(ResultCallback report) override {
        const auto self = std::static_pointer_cast<HouseChange>(shared_from_this());
        Send<R>(report, data, [self](const auto&, int64_t time) { return Team().guild ? self->change(*Team().guild, time) : Deal{}; },
                [self, report](const auto&, const auto&) {
            if (self->about.done) UIAlert::Tell(self->about.done);
            report(true);
        });
    }

    bool HandleError(GameResponseType) override {
        if (about.failed) about.failed();
        return false;
    }

private:
    About about{};
    typename R::RequestData data;
    Func<Deal(GuildSchema& guild, int64_t time)> change;
};

}  // namespace game
