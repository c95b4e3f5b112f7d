#include "battle/rules/actor/GameCharacterMaker.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "battle/show/speech/SpeechConfig.h"
#include "text/Localizer.h"

// What fighters say of their own accord, over their heads.

namespace game {
namespace {

const FighterPart speech([](IActor& actor) {
    actor.Events().Said.Add([](IActor& speaker, const String& key) {
        if (!BattleView::Instance()) return;  // nobody reads it
        SpeechBalloonParam words;
        words.bgType = SpeechBalloonBgType::Battle;
        words.speaker = &speaker;
        words.msg = Localizer::LT(key.View());
        words.stayDuration = SpeechConfig::GetBalloonDurationInBattle(words.msg);
        SpeechBalloonManager::Instance().Show(words);
    });
});

}  // namespace
}  // namespace game
