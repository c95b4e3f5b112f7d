/*
 * Turns the pages of a speech and decides when it is over, in one way for general use and in
 * another for cutscenes. Both work on the state kept in SpeechContext: SetText starts a page, the
 * end of its typing allows the turn, TurnWhenDue lets the delay run out, and MoveToNextPage shows
 * the next page or leaves. Process gives false when the speech has run its time. The cutscene
 * variant leaves by jumping to the next point where it can, and holds the cutscene while a voice
 * runs late.
 */
#include "battle/show/speech/SpeechContextBehaviour.h"

#include "battle/show/speech/CutsceneEventManager.h"
#include "data/tables/SceneTables.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "text/CutsceneDescTool.h"

namespace game {
namespace {

/// How long a written page stays before the next one comes by itself.
float ReadingTime(const String& page) {
    const CutsceneSpeechDelayConfig* config = CutsceneDescTool::CurSpeechDelay();
    return config ? config->CalcWaitDelay(page) : 1;
}

}  // namespace

void SpeechContextBehaviour::WaitForVoice(SpeechContext& ctx) {
    Speech& speech = ctx.GetSpeech();
    // Handed to the speech, so that the wait ends with it. Callers look at _waitForEndVoice first,
    // lest a second wait be started.
    speech.OnSpeechRelatedCoroutine(speech.GetWorld().Start(speech, ctx.WaitForEndVoice()));
}

// ---- everywhere ----

bool SpeechContextBehaviour_Normal::CanAutoMoveToNextPage(const SpeechContext& ctx) const { return HasMoreText(ctx) && PlaysVoice(ctx); }

bool SpeechContextBehaviour_Normal::SetText(SpeechContext& ctx, int32_t idx) {
    // Past the last page nothing changes, and MoveToNextPage takes the false as the sign to end.
    if (idx >= int32_t(ctx._msgList.size())) return false;
    if (ctx.objArrow) ctx.objArrow->SetActive(ctx._waitForInput);
    ctx._msgIdx = idx;
    ctx._typeWriterFinished = ctx._waitForMoveToNextPage = false;
    const String& page = ctx._msgList[size_t(idx)];
    // One recording covers all the pages, so each gets an even share: 9 seconds over 3 pages make
    // 3.
    ctx._autoMoveDelay = ctx._voiceHandle ? ctx._voiceHandle->Length() / float(ctx._msgList.size()) : ReadingTime(page);
    const CutsceneSpeechDelayConfig* config = CutsceneDescTool::CurSpeechDelay();
    constexpr float UsualSpeed = 40;
    UISoundTable::PlaySound(UISoundType::Typing, true);
    ctx.labelText->SetText(page);
    ctx.labelText->Type(config && config->charsPerSec > 0 ? float(config->charsPerSec) : UsualSpeed);
    return true;
}

void SpeechContextBehaviour_Normal::OnTypewriterEffectFinished(SpeechContext& ctx) {
    ctx._typeWriterFinished = true;
    if (CanAutoMoveToNextPage(ctx)) ctx._waitForMoveToNextPage = true;
    if (HasMoreText(ctx)) return;
    if (!ctx._autoHideWhenPlayingVoice) {
        Speech& speech = ctx.GetSpeech();
        speech.OnSpeechRelatedCoroutine(speech.GetWorld().Start(speech, speech.PlayAudioAfterVoiceStop(ctx._voiceHandle)));
    } else if (ctx._voiceHandle && !ctx._waitForEndVoice) {
        WaitForVoice(ctx);
    }
}

void SpeechContextBehaviour_Normal::OnSpeechClicked(SpeechContext& ctx, UISoundType nextSound) {
    // A tap during the typing only completes it; turning or closing takes another.
    if (!ctx._typeWriterFinished) return ctx.labelText->FinishTyping();
    if (HasMoreText(ctx)) {
        SetText(ctx, ctx._msgIdx + 1);
        UISoundTable::PlaySound(nextSound);
    } else if (ctx._clickToNext) {
        MoveToNextPage(ctx, true);
    } else if (ctx._waitForInput) {
        ctx.StopVoice();
        UISoundTable::PlaySound(nextSound);
        SpeechManager::Instance().Hide();
    }
}

// False means that a voice is still awaited: TurnWhenDue then keeps its flag and asks again next
// frame. With force the voice is cut off instead.
bool SpeechContextBehaviour_Normal::MoveToNextPage(SpeechContext& ctx, bool force) {
    if (SetText(ctx, ctx._msgIdx + 1)) return true;
    if (force) {
        ctx.StopVoice();
    } else if (ctx._waitForEndVoice) {
        return false;
    } else if (PlaysVoice(ctx)) {
        WaitForVoice(ctx);
        return false;
    }
    Leave();
    return true;
}
void SpeechContextBehaviour_Normal::Leave() { SpeechManager::Instance().Hide(); }

void SpeechContextBehaviour_Normal::TurnWhenDue(SpeechContext& ctx, float deltaTime) {
    // The delay shrinks only once the flag is set, which is after the typing.
    if (!ctx._waitForMoveToNextPage || (ctx._autoMoveDelay -= deltaTime) > 0) return;
    if (MoveToNextPage(ctx, false)) ctx._waitForMoveToNextPage = false;
}

bool SpeechContextBehaviour_Normal::Process(SpeechContext& ctx, float deltaTime) {
    constexpr float Close = 1;
    if (ctx._autoPaging || !ctx._waitForInput) {
        ctx._visibleDuration -= deltaTime;
        // In the last second a voice that outlasts the box starts the wait: with 0.8 seconds left
        // and 2.5 of voice, the return below then keeps the box up past its time.
        if (!ctx._waitForEndVoice && PlaysVoice(ctx) && ctx._visibleDuration < Close &&
            ctx._voiceHandle->RemainLength() > ctx._visibleDuration)
            WaitForVoice(ctx);
        if (ctx._visibleDuration <= 0) return ctx._waitForEndVoice;
    } else if (!HasMoreText(ctx)) {
        return true;
    }
    TurnWhenDue(ctx, deltaTime);
    return true;
}
void SpeechContextBehaviour_Normal::OnWaitForEndVoice(SpeechContext&) { SpeechManager::Instance().Hide(); }

// ---- in cutscenes ----

bool SpeechContextBehaviour_Cutscene::CanAutoMoveToNextPage(const SpeechContext& ctx) const {
    // Unlike in the normal variant, further pages come without a voice too.
    if (HasMoreText(ctx)) return true;
    return !ctx._dontUseAutoJump && !ctx._waitForInput && CutsceneEventManager::CanJumpToNextPoint();
}

bool SpeechContextBehaviour_Cutscene::SetText(SpeechContext& ctx, int32_t idx) {
    if (!SpeechContextBehaviour_Normal::SetText(ctx, idx)) return false;
    if (ctx.objArrow) ctx.objArrow->SetActive(ctx._waitForInput && !HasMoreText(ctx));
    // Replaces the share of the voice that the call above has set, so it has to come after it.
    ctx._autoMoveDelay = ReadingTime(ctx._msgList[size_t(idx)]);
    return true;
}
void SpeechContextBehaviour_Cutscene::OnTypewriterEffectFinished(SpeechContext& ctx) {
    ctx._typeWriterFinished = true;
    if (CanAutoMoveToNextPage(ctx)) ctx._waitForMoveToNextPage = true;
}
void SpeechContextBehaviour_Cutscene::Leave() {
    if (!CutsceneEventManager::JumpToNextPoint()) SpeechManager::Instance().Hide();
}

bool SpeechContextBehaviour_Cutscene::Process(SpeechContext& ctx, float deltaTime) {
    constexpr float Close = 0.1f;
    if (!ctx._waitForInput) {
        ctx._visibleDuration -= deltaTime;
        if (PlaysVoice(ctx) && ctx._visibleDuration < Close && ctx._voiceHandle->RemainLength() > ctx._visibleDuration) {
            // Keeps the cutscene from running on while the voice still speaks; OnWaitForEndVoice
            // and OnFinished let it go again.
            CutsceneEventManager::Hold();
            if (!ctx._waitForEndVoice) WaitForVoice(ctx);
        }
        if (ctx._visibleDuration <= 0) return ctx._waitForEndVoice;
    } else if (!HasMoreText(ctx)) {
        return true;
    }
    TurnWhenDue(ctx, deltaTime);
    return true;
}

void SpeechContextBehaviour_Cutscene::OnFinished(SpeechContext& ctx) {
    if (ctx._waitForEndVoice) CutsceneEventManager::Resume();
    ctx.StopVoice();
}
void SpeechContextBehaviour_Cutscene::OnWaitForEndVoice(SpeechContext& ctx) {
    // Both are read first, so that the calls below can't change the choice midway. With a turn
    // due, the cutscene resumes before the jump; otherwise the box is hidden first and the
    // cutscene resumes after it.
    const bool turns = ctx._waitForMoveToNextPage, inTime = ctx._visibleDuration >= 0;
    if (turns) CutsceneEventManager::Resume();
    if (!turns || !inTime || !CutsceneEventManager::JumpToNextPoint()) SpeechManager::Instance().Hide();
    if (!turns) CutsceneEventManager::Resume();
}

}  // namespace game
