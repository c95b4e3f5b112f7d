#pragma once

#include "engine/object/Component.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "server/ApplyAnswer.h"
#include "server/GameRequestDesc.h"
#include "text/Localizer.h"

namespace game {

/// Hears how something went. A screen names itself as the owner: `{this, [this](bool done) {...}}`. Once it has gone, nobody hears.
template <class... Args>
class OwnedCallback {
public:
    OwnedCallback() = default;
    template <class F>
        requires std::is_invocable_v<F&, Args...>
    OwnedCallback(F hears) : heard(std::move(hears)) {}
    template <class F>
    OwnedCallback(Component* owner, F hears)
        : heard([owner = Ref<Component>(owner), hears = std::move(hears)](Args... args) mutable {
              if (owner) hears(args...);
          }) {}
    void operator()(const Args&... args) const {
        if (heard) heard(args...);
    }

private:
    Func<void(Args...)> heard;
};

/// A flow: one thing that the player does, from a screen to the server and back.
///
/// It checks, asks the player, checks once more and executes; the first step that reports false ends it. A flow overrides the steps that it
/// needs. Each reports exactly once, now or later, and may use `this` until then. Nothing is reported when the connection goes meanwhile.
class RequestSequence : public std::enable_shared_from_this<RequestSequence> {
public:
    using ResultCallback = OwnedCallback<bool>;
    using DefferedExecutionResultCallback = OwnedCallback<bool, Ptr<RequestSequence>>;

    virtual ~RequestSequence() = default;

    void RunSequence(ResultCallback callback) { RunSequenceInternal(std::move(callback), false); }
    /// Checks and asks now, and hands out the flow. What it needs comes with another request; then RunDeferredExecution sends it.
    void RunSequence(DefferedExecutionResultCallback callback);
    void RunDeferredExecution(const ResultCallback& callback);
    bool DefferedExecution() const { return _defferedExecution; }

protected:
    virtual void PreCheck(ResultCallback report) { report(true); }
    virtual void Ask(ResultCallback report) { report(true); }
    virtual void PostCheck(ResultCallback report) { report(true); }
    virtual void Execute(ResultCallback report) { report(true); }
    /// True: the flow has told the player itself, or lets it pass.
    virtual bool HandleError(GameResponseType) { return false; }

    // ---- what nearly all steps do ----
    /// Tells why not, and reports false.
    template <class... Args>
    static void Refuse(const ResultCallback& report, const char* key, const Args&... args) {
        Tell(Localizer::LTFormat(key, args...));
        report(false);
    }
    /// Whether the player has the costs and room for the rewards. He is told what is missing.
    static void CheckResources(
        const ResultCallback& report, const GameResources& costsAndRewards,
        GameResourceNotAppliablePopupUtil::RewardOption option = GameResourceNotAppliablePopupUtil::RewardOption::Ok);
    /// Only Yes goes on.
    static void AskPlayer(const ResultCallback& report, const String& question);
    template <class... Args>
    static void Question(const ResultCallback& report, const char* key, const Args&... args) {
        AskPlayer(report, Localizer::LTFormat(key, args...));
    }
    /// Sends the request R. Once the server has agreed, `change(answer, time)` does to the account what it did, and returns the Deal, which
    /// is applied together with the answer. Then reports true, or leaves that to `show(answer, applied)`, which shows what came.
    template <class R, class Change>
    void Send(const ResultCallback& report, typename R::RequestData data, Change change) {
        Send<R>(report, std::move(data), std::move(change), [report](const auto&, const auto&) { report(true); });
    }
    template <class R, class Change, class Show>
    void Send(const ResultCallback& report, typename R::RequestData data, Change change, Show show) {
        using Answer = typename R::ResponseData;
        R::Request(std::move(data), [self = shared_from_this(), report, change, show](GameResponseType type, const Ptr<Answer>& answer) {
            if (type != GameResponseType::OK || !answer) {
                const bool isHandled = self->HandleError(type);
                report(false);
                return isHandled;
            }
            const GameResourceApplyResult applied = Apply(*answer, change(*answer, AnswerTime()));
            if (applied.isApplied) show(*answer, applied);
            else report(false);
            return true;
        });
    }

private:
    using Step = void (RequestSequence::*)(ResultCallback);
    void RunSequenceInternal(ResultCallback callback, bool deffered);
    void Go(size_t step, const ResultCallback& callback);
    static void Tell(const String& text);
    static int64_t AnswerTime();
    static GameResourceApplyResult Apply(const AnswerParts& answer, const Deal& deal);

    bool _defferedExecution = false;
};

/// Makes a flow and begins it: StartFlow<LevelUp>(std::move(callback), hero).
template <class Flow, class Callback, class... Args>
void StartFlow(Callback callback, Args&&... args) {
    std::make_shared<Flow>(std::forward<Args>(args)...)->RunSequence(std::move(callback));
}

}  // namespace game
