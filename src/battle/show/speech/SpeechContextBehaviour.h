#pragma once

#include "battle/show/speech/Speech.h"

namespace game {

/// Decides when the pages of a speech turn, and when it ends. A layout makes a new one for every speech, and keeps its state.
class SpeechContextBehaviour {
public:
    virtual ~SpeechContextBehaviour() = default;
    virtual bool CanAutoMoveToNextPage(const SpeechContext& ctx) const = 0;
    /// False: it is over.
    virtual bool Process(SpeechContext& ctx, float deltaTime) = 0;
    virtual bool MoveToNextPage(SpeechContext& ctx, bool force) = 0;
    /// False: there is no such page.
    virtual bool SetText(SpeechContext& ctx, int32_t idx) = 0;
    virtual void OnSpeechClicked(SpeechContext& ctx, UISoundType nextSound) = 0;
    virtual void OnTypewriterEffectFinished(SpeechContext& ctx) = 0;
    virtual void OnFinished(SpeechContext& ctx) = 0;
    virtual void OnWaitForEndVoice(SpeechContext& ctx) = 0;

protected:
    static bool HasMoreText(const SpeechContext& ctx) { return ctx._msgIdx + 1 < int32_t(ctx._msgList.size()); }
    static bool PlaysVoice(const SpeechContext& ctx) { return ctx._voiceHandle && ctx._voiceHandle->IsPlaying(); }
    static void WaitForVoice(SpeechContext& ctx);
};

class SpeechContextBehaviour_Normal : public SpeechContextBehaviour {
public:
    bool CanAutoMoveToNextPage(const SpeechContext& ctx) const override;
    bool Process(SpeechContext& ctx, float deltaTime) override;
    bool MoveToNextPage(SpeechContext& ctx, bool force) override;
    bool SetText(SpeechContext& ctx, int32_t idx) override;
    void OnSpeechClicked(SpeechContext& ctx, UISoundType nextSound) override;
    void OnTypewriterEffectFinished(SpeechContext& ctx) override;
    void OnFinished(SpeechContext& ctx) override { ctx.StopVoice(); }
    void OnWaitForEndVoice(SpeechContext& ctx) override;

protected:
    /// The last page is done with.
    virtual void Leave();
    void TurnWhenDue(SpeechContext& ctx, float deltaTime);
};

/// While a cutscene plays, which goes on with the end of each speech and waits for its voice.
class SpeechContextBehaviour_Cutscene : public SpeechContextBehaviour_Normal {
public:
    bool CanAutoMoveToNextPage(const SpeechContext& ctx) const override;
    bool Process(SpeechContext& ctx, float deltaTime) override;
    bool SetText(SpeechContext& ctx, int32_t idx) override;
    void OnTypewriterEffectFinished(SpeechContext& ctx) override;
    void OnFinished(SpeechContext& ctx) override;
    void OnWaitForEndVoice(SpeechContext& ctx) override;

protected:
    void Leave() override;
};

}  // namespace game
