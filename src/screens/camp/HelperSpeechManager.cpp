/*
 * Lets the companion speak in balloons: first a welcome with the story so far, then an invitation,
 * then lines from the guide groups in turn. OnUpdate starts the talk whenever the player is free
 * and none is running, and an interruption stops it and hides the balloons, so it begins again
 * from the top. Startup has to find at least one group, or nothing is said at all, not even a
 * stored welcome or invitation.
 */
#include "screens/camp/HelperSpeechManager.h"

#include <algorithm>

#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "core/RandomGenerator.h"
#include "data/BalanceManager.h"
#include "data/GuideRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Type.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UITween.h"
#include "screens/camp/CampViewParam.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/parts/camp/CompanionNews.h"
#include "screens/parts/camp/Rozo.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/menu/Ways.h"
#include "text/Localizer.h"
#include "text/StringUtil.h"
#include "ui/OptionalParts.h"
#include "ui/TextPages.h"
#include "ui/UIFollowTarget.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

MEMBERS(HelperSpeechManager, npcSpeechRoot, welcomeRoot, labelRozoGuideSpeech, labelRozoBasicSpeech, labelWelcome, labelSoFar,
        switcherIsGuideSpeech, tweenScale)
METHODS(HelperSpeechManager, ClickHelperSpeechBalloon)

namespace {

String TextOf(const HelperSpeechData& line) {
    // A basic line of type 3 gets the key HelperSpeech_BaseSpeech_3; a guide line uses the name of
    // its enum value in place of the number.
    const String key = line.isGuideType ? Format("HelperSpeech_Guide_{0}", EnumTypeOf<GuideType>()->NameOf(line.speechType))
                                        : Format("HelperSpeech_BaseSpeech_{0}", line.speechType);
    return StringUtil::StringMecroFormat(Format(Localizer::LT(GameOptionManager::Instance().KeyForLeading(key)), Team().name));
}

bool IsPlayerBusy() {
    const UIQuickMenu* menu = UIQuickMenu::Instance();
    return Tutorials::HasRunningOrDelayedTutorial() || UIPopupBase::GetLastPopup() || (menu && menu->Visible());
}

}  // namespace

void HelperSpeechManager::Startup(CampViewParam& param) {
    Pause();
    _helperSpeechGroups = Empty;
    // The limit is inclusive: a group with limit 10 is heard at level 10 and dropped at 11. Groups
    // without lines are left out, so Choose can index into any that remain.
    if (const GuideBalanceData* guide = BalanceManager::GetGuideBalanceData())
        for (const auto& group : guide->helperSpeechGroups)
            if (!group->helperSpeechDataList.empty() && group->showLimitLevel >= Team().level) _helperSpeechGroups.push_back(group);
    // Without groups the param stays null, which keeps OnUpdate from starting a talk and Choose
    // from dividing by zero.
    _param = _helperSpeechGroups.empty() ? nullptr : &param;
}

void HelperSpeechManager::Cleanup() {
    // With no param OnUpdate does nothing, so silence lasts until the next Startup.
    _param = nullptr;
    _invitation = Empty;
    _invitedTo = nullptr;
    _welcomes = false;
    Pause();
}

void HelperSpeechManager::Invite(const String& words, Func<void()> way) {
    _invitation = words;
    _invitedTo = std::move(way);
}

void HelperSpeechManager::Welcome(const StorySoFar& story) {
    // The name is the player's own text, so it is escaped to keep markup in it from taking effect.
    Write(labelWelcome, Localizer::LTFormat("ui.hub.welcome", EscapeMarkup(Team().name.View())));
    Write(labelSoFar, story.words);
    _invitedTo = story.way;
    _welcomes = true;
}

void HelperSpeechManager::Pause() {
    _talking.Stop();
    if (tweenScale) tweenScale->ResetToStart();
    Show(npcSpeechRoot, false);
    Show(welcomeRoot, false);
}

void HelperSpeechManager::OnUpdate() {
    if (!_param) return;
    if (IsPlayerBusy()) Pause();
    else if (!_talking.IsRunning()) _talking = GetWorld().Start(*this, Talk());
}

UILabel* HelperSpeechManager::Choose() {
    String text;
    if (!_invitation.empty()) {
        // Taken out, so it is said once. The null speech data tells a click that the stored way is
        // meant.
        text = std::exchange(_invitation, Empty);
        _currentSpeechData = nullptr;
    } else {  // a line of the group whose turn it is
        static Well512Generator random;
        int32_t& turn = _param->helperGuideGroupIdx;
        // The turn lives in the param and goes on at the next visit. The modulo also covers a list
        // that has become shorter: a stored 2 with two groups left means group 0.
        const auto& lines = _helperSpeechGroups[size_t(turn) % _helperSpeechGroups.size()]->helperSpeechDataList;
        turn = (turn + 1) % int32_t(_helperSpeechGroups.size());
        // A draw of 0.8 among four lines gives 3.2 and so index 3.
        _currentSpeechData = lines[size_t(random.NextDouble() * double(lines.size()))];
        if (!_currentSpeechData) return nullptr;
        text = TextOf(*_currentSpeechData);
    }
    const bool leads = !_currentSpeechData || _currentSpeechData->isGuideType;
    Switch(switcherIsGuideSpeech, leads);
    UILabel* label = (leads ? labelRozoGuideSpeech : labelRozoBasicSpeech).Get();
    Write(label, text);
    return label;
}

void HelperSpeechManager::StandByCompanion() {
    UIFollowTarget* place = Object().Get<UIFollowTarget>();
    if (Rozo* companion = Rozo::Instance(); companion && place) place->target = &companion->Object();
    Rozo::DoInteraction("hi");
}

Routine HelperSpeechManager::Talk() {
    if (_welcomes) {
        co_await Seconds(1);
        StandByCompanion();
        Show(welcomeRoot, true);
        // Only a click or Cleanup ends the welcome. Pause leaves the flag alone, so the welcome
        // returns once the player is free again.
        co_await Until([this] { return !_welcomes; });
    }
    const GuideBalanceData& guide = GuideRows();
    // The time between lines includes the holding: 10 and 4 leave 6 seconds of silence, while 3
    // and 4 give 0 instead of a negative wait.
    const float holding = guide.speechHoldingTime, silence = std::max(guide.nextSpeechTime - holding, 0.0f);
    co_await Seconds(_invitation.empty() ? guide.firstSpeechWaitTime : 1);
    for (;;) {
        UILabel* label = Choose();
        if (!label) co_return Cleanup();
        List<String> pages = Empty;
        // The whole text is split before the balloon opens, because the number of pages sets how
        // long each one stays.
        for (String rest = label->Text(); !rest.empty();) pages.push_back(TextPages::TakePage(*label, rest));
        StandByCompanion();
        npcSpeechRoot->SetActive(true);
        if (tweenScale) tweenScale->PlayForward();
        for (const String& page : pages) {
            label->SetText(page);
            // Pages share the holding time, so two pages in 4 seconds get 2 each. Without pages
            // the loop body, and with it the division, is never reached.
            co_await Seconds(holding / float(pages.size()));
        }
        if (tweenScale) {
            tweenScale->PlayBackward();
            // Waits for the shrinking to end, since hiding the root at once would cut it off.
            co_await Seconds(tweenScale->seconds);
        }
        npcSpeechRoot->SetActive(false);
        co_await Seconds(silence);
    }
}

void HelperSpeechManager::ClickHelperSpeechBalloon() {
    // Clearing the flag also lets the waiting Talk go on to its ordinary lines.
    if (std::exchange(_welcomes, false)) Show(welcomeRoot, false);
    if (!_currentSpeechData) _invitedTo ? _invitedTo() : void();
    else if (_currentSpeechData->isGuideType) Ways::guide(_currentSpeechData->speechType);
}

}  // namespace game
