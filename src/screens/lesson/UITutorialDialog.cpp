/*
 * Says a list of tagged messages one after the other. Show keeps them and calls SetMsg, which
 * reads the tags, has StandIn place the speaker and starts voice and typing; the end of the typing
 * comes back to OnTypeWriteFinished. From there Next, called by a tap or at the end of a
 * recording, leads to the following message or to Hide, which calls the lesson back. With points
 * set the words outlast Hide, and LeaveRoomFor moves them out of a guide's way. _isShowing tells
 * of a talk, isGuided of a guide; either can hold without the other.
 */
#include "screens/lesson/UITutorialDialog.h"

#include <algorithm>
#include <initializer_list>

#include "account/hero/ActorDescTool.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "battle/rules/actor/Character.h"
#include "core/SystemLanguageUtil.h"
#include "core/VantorHelper.h"
#include "data/TeamRecords.h"
#include "data/tables/SceneTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIBounds.h"
#include "engine/ui/UILabel.h"
#include "screens/lesson/SpeechFigure.h"
#include "screens/lesson/UIGuide.h"
#include "showcase/UIModelViewer.h"
#include "sound/VoicePlayer.h"
#include "text/CutsceneDescTool.h"
#include "text/Localizer.h"
#include "ui/PopupLayer.h"
#include "ui/UILoader.h"
#include "ui/UILock.h"

namespace game {

namespace {

// Edges that merely touch don't count: boxes from 0 to 10 and from 10 to 20 are clear of each
// other. An empty one is clear of everything.
bool Overlap(const UIBounds& a, const UIBounds& b) {
    return !a.empty && !b.empty && a.min.x < b.max.x && b.min.x < a.max.x && a.min.y < b.max.y && b.min.y < a.max.y;
}

}  // namespace

RECORD_IN(UITutorialDialog, Side, root, words, tail, arrow, labelActorName, labelMsg, modelViewer)
MEMBERS(UITutorialDialog, sides, shade, touch, skip, switcherSkippable, closeSound)
METHODS(UITutorialDialog, OnClick, OnSkipBtn)

bool UITutorialDialog::HasInstance() { return _instance && !_instance->IsDying(); }
UITutorialDialog* UITutorialDialog::Instance() {
    if (HasInstance()) return _instance.Get();
    PopupLayer* layer = PopupLayer::Instance();
    const bool isKorean = Localizer::CurLanguage() == SystemLanguageId::Korean;
    GameObject* object = layer ? UILoader::Instantiate(isKorean ? "Ui/Prefab/Tutorial/Dialog/UITutorialDialog_Kr"
                                                                : "Ui/Prefab/Tutorial/Dialog/UITutorialDialog_En")
                               : nullptr;
    if (!object) return nullptr;
    _instance = object->Get<UITutorialDialog>();
    if (!_instance) {
        object->Destroy();
        return nullptr;
    }
    object->SetParent(&layer->Object(), true);
    VantorHelper::SetLayer(*object, LayerPopup);
    object->SetLocalPosition({});
    object->SetLocalScale(1);
    object->SetActive(false);
    return _instance.Get();
}

// A pause hides the dialog without ending the talk: _msgs, _curIdx and the callback stay, so the
// same page is there again on resuming. The recording isn't begun anew, and no longer turns the
// page.
void UITutorialDialog::OnCreate() {
    TutorialManager& lessons = TutorialManager::Instance();
    lessons.onPause.Add(this, [this] {
        StopSounds();
        Object().SetActive(false);
    });
    lessons.onResume.Add(this, [this] { Object().SetActive(_isShowing || isGuided); });
    for (const auto& side : sides)
        if (side && side->labelMsg)
            side->labelMsg->Typed.Add(this, [this, label = side->labelMsg] {
                if (_side && _side->labelMsg == label) OnTypeWriteFinished();
            });
}

// ---- what is said ----

/// Exactly one text is named; a message without, or with several, says nothing.
String UITutorialDialog::ParseLocalizeKey(std::string_view msg, Message& message) {
    const auto isWord = [](char c) { return std::isalnum(uint8_t(c)) || c == '_'; };
    std::string_view tag;
    // The search goes on after a key is found, because a second one makes the message void. A name
    // that is empty, or has other signs than letters, digits and underscores before its bracket,
    // is no key and is skipped.
    for (size_t at = msg.find("<$"); at != msg.npos; at = msg.find("<$", at + 1)) {
        size_t end = at + 2;
        while (end < msg.size() && isWord(msg[end])) ++end;
        if (end == at + 2 || end == msg.size() || msg[end] != '>') continue;
        if (!tag.empty()) return Empty;
        tag = msg.substr(at, end + 1 - at);
    }
    if (tag.empty()) return Empty;
    // Two signs go off the front and one off the end: of a tag nine long, the six in the middle
    // are the key.
    message.voiceKey = tag.substr(2, tag.size() - 3);
    const size_t at = size_t(tag.data() - msg.data());
    // The tags around the key stay in, and so do those inside the translated words; ProcessMsg
    // takes both out in one pass.
    return std::string(msg.substr(0, at)) + Localizer::LT(message.voiceKey.View()) + std::string(msg.substr(at + tag.size()));
}

UITutorialDialog::Message UITutorialDialog::ProcessMsg(std::string_view msg) {
    Message message;
    message.race = RozoAndPetUtil::RozoRaceType;
    // Side and height are read from the raw message, so a translation can't move the speaker. The
    // other tags are read once its words are in, so it can use those.
    message.location = msg.find("<Left>") == msg.npos ? Right : Left;
    message.isTop = msg.find("<Top>") != msg.npos;
    const String words = ParseLocalizeKey(msg, message);

    std::string text;
    for (size_t at = 0; at < words.size();) {
        const size_t open = words.find('<', at), close = open == words.npos ? open : words.find('>', open);
        // A bracket that isn't closed is kept as text, with whatever follows it.
        if (close == words.npos) {
            text += words.substr(at);
            break;
        }
        text += words.substr(at, open - at);
        at = close + 1;
        const std::string_view tag = words.View().substr(open + 1, close - open - 1);
        // Gives what follows the prefix, and nothing if the underscore is missing: Race_25036
        // gives 25036. Where that is no number, the companion speaks.
        const auto value = [tag](std::string_view name) { return tag.starts_with(name) ? tag.substr(name.size()) : std::string_view(); };
        // The name goes straight to the text, not back into words, so brackets in it aren't read
        // as tags here. Tags that match nothing below, such as those for side and height, just
        // vanish.
        if (tag == "idName") text += EscapeMarkup(Team().name.View());
        else if (tag == "Points") message.points = true;
        else if (tag == "/Prefab") message.endsDecoration = true;
        else if (tag.starts_with("Anim")) message.pose = value("Anim_");
        else if (tag.starts_with("Audio")) message.voiceKey = value("Audio_");
        else if (tag.starts_with("Race")) message.race = Tutorial::NumberIn(value("Race_")).value_or(RozoAndPetUtil::RozoRaceType);
        else if (tag.starts_with("Prefab")) message.decoration = value("Prefab_");
    }
    message.text = text;
    return message;
}

void UITutorialDialog::SetMsg() {
    // Kept as a member because StandIn shows it again when MoveAside changes the corner.
    _message = ProcessMsg(_msgs[_curIdx].View());
    const Message& message = _message;
    if (message.endsDecoration) RemoveDecoration();
    if (!message.decoration.empty())
        if (GameObject* decoration = UILoader::Instantiate("Ui/Prefab/Tutorial/Dialog/Prefabs/" + message.decoration)) {
            // The old decoration goes once the new one exists; if that has no template, the old
            // one stays.
            RemoveDecoration();
            _prefabInstance = decoration;
            VantorHelper::AddChild(Object(), *decoration);
        }
    points = message.points;
    _waitForMoveToNextPage = false;
    // StandIn chooses _side and gives its label the new words, so it has to run before Type. With
    // no side for the corner nothing is spoken or typed.
    StandIn({message.location, message.isTop});
    if (!_side) return;

    if (_voiceHandle) _voiceHandle->Stop();
    _voiceHandle = VoicePlayer::Instance().Play(VoiceLayer::Speech, message.voiceKey);
    UISoundTable::PlaySound(UISoundType::Typing, true);
    const CutsceneSpeechDelayConfig* pace = CutsceneDescTool::CurSpeechDelay();
    constexpr float UsualPace = 40;
    if (!_side->labelMsg) return;
    // At the usual pace 80 letters take two seconds. A pace of zero or less counts as none.
    _side->labelMsg->Type(pace && pace->charsPerSec > 0 ? float(pace->charsPerSec) : UsualPace);
}

void UITutorialDialog::ShowSpeaker(UIModelViewer& viewer, const Message& message) {
    SpeechModelAnimationConfig framing = SpeechModelTable::Instance().GetAnimationConfig(message.race, message.pose.View());
    if (_corner.side == Right) framing.rotation = -framing.rotation;  // towards the words
    const int32_t costume = message.race == RozoAndPetUtil::RozoRaceType ? RozoAndPetUtil::RozoCostumeType() : 0;
    SpeechFigure::Show(viewer, framing, message.race, costume, message.pose);
    // Comes after the figure is in the viewer, since HideDoubles spares the viewer's own
    // character.
    HideDoubles(message.race);
}

void UITutorialDialog::HideDoubles(int32_t race) {
    // Those hidden for the speaker before come back first, as he may have been of another race.
    ShowDoubles();
    std::vector<Character*> characters;
    for (const auto& scene : GetWorld().Scenes())
        for (const auto& root : scene->Roots()) root->GetAllInChildren(characters);
    for (const auto& root : GetWorld().KeptRoots()) root->GetAllInChildren(characters);
    for (Character* character : characters) {
        const bool isSpeaker = _side->modelViewer && _side->modelViewer->GetCharacter() == character;
        if (isSpeaker || character->Parameter().RaceType() != race) continue;
        character->Hide();
        doubles.push_back(character);
    }
}
void UITutorialDialog::ShowDoubles() {
    // The list is emptied before anybody is shown, so a second call does nothing. Those destroyed
    // meanwhile are passed over.
    for (const Ref<Character>& character : std::exchange(doubles, {}))
        if (character) character->Show();
}

// ---- going on ----

void UITutorialDialog::Show(const List<String>& msgs, Func<void()> endCallback) {
    // A second talk is dropped together with its callback, so whoever waits for that has to ask
    // IsShowing first.
    if (_isShowing) return;
    _isShowing = true;
    _msgs = msgs;
    _endCallback = std::move(endCallback);
    _curIdx = 0;
    // Closed again by Hide, or by OnDestroy if the talk is cut short.
    input.Open();
    Object().SetActive(true);
    SetTouchable(true);
    SetMsg();
}

// The first tap on a page that is still typing completes it, the next one leaves it. With two
// messages _curIdx goes from 0 to 1 and SetMsg runs; then it becomes 2, and Hide ends the talk.
void UITutorialDialog::Next() {
    if (!_isShowing) return;
    if (_side && _side->labelMsg && _side->labelMsg->IsTyping()) return _side->labelMsg->FinishTyping();
    UISoundTable::PlaySound(closeSound);
    if (++_curIdx < _msgs.size()) SetMsg();
    else Hide();
}

void UITutorialDialog::OnTypeWriteFinished() {
    UISoundTable::StopLoop(UISoundType::Typing);
    if (!_isShowing) return;
    const bool isLast = _curIdx + 1 >= _msgs.size();
    // The words before a guide need no tap: as soon as they stand there, Hide calls the lesson
    // back, which can then point at something. On an earlier page the tag doesn't do this.
    if (points && isLast) return Hide();
    if (_side->arrow) _side->arrow->SetActive(true);
    const Ptr<AudioClip> clip = _voiceHandle ? _voiceHandle->Clip() : nullptr;
    // Recordings whose name begins with Text_ turn their page when they end. The last page still
    // waits for a tap.
    _waitForMoveToNextPage = clip && !isLast && clip->Name().View().starts_with("Text_");
}

void UITutorialDialog::OnUpdate() {
    if (_waitForMoveToNextPage && _voiceHandle && !_voiceHandle->IsPlaying()) Next();
    // Asked anew each frame, so the shade follows the guide without being told.
    if (shade) shade->SetActive(!UIGuideManager::CurGuide());
}

/// What has just been said before something is pointed at can still be read.
void UITutorialDialog::Hide() {
    if (!std::exchange(_isShowing, false)) return;
    RemoveDecoration();
    StopSounds();
    SetTouchable(false);
    if (!points) Object().SetActive(false);
    input.Close();
    // Comes last, and out of the member first: the lesson may call Show from here, and its new
    // callback must not be overwritten.
    if (const Func<void()> callback = std::exchange(_endCallback, nullptr)) callback();
}

// ---- where it stands ----

void UITutorialDialog::StandIn(Corner corner) {
    _corner = corner;
    _side = sides.ValueAt(size_t(corner.side));
    for (const auto& side : sides)
        if (side && side->root) side->root->SetActive(side == _side);
    if (!_side || !_side->root) return;
    // Set back first, so that the raise below starts from the low place. If the box ends at -100
    // when low, it ends at 352 when high, and the root goes up by 452.
    _side->root->SetLocalPosition({});
    if (corner.isTop) _side->root->SetLocalPosition({0, PlaceIn(corner).max.y - PlaceIn({corner.side, false}).max.y, 0});
    if (_side->modelViewer) ShowSpeaker(*_side->modelViewer, _message);
    if (_side->labelActorName) _side->labelActorName->SetText(ActorDescTool::GetActorName(_message.race));
    if (_side->labelMsg) _side->labelMsg->SetText(_message.text);
    if (_side->arrow) _side->arrow->SetActive(false);
    if (!skip || !_side->words) return;
    constexpr Vec2 FromCorner{-58, 32};
    const GameObject& layer = *Object().Parent();
    const UIBounds words = BoundsOf(*_side->words, layer);
    // Inside the lower right corner of the words, 58 from the right edge and 32 above the lower
    // one, measured in the layer and turned into a world position. LeaveRoomFor starts its search
    // from there.
    skip->SetPosition(layer.WorldMatrix().Point({words.max.x + FromCorner.x, words.min.y + FromCorner.y, 0}));
    skipPlace = skip->LocalPosition();
}

/// Both sides are each other's mirror image.
UIBounds UITutorialDialog::PlaceIn(Corner corner) const {
    constexpr float HalfWindow = 360, Gap = 8;
    const GameObject& layer = *Object().Parent();
    // Words and figure are measured where they are now, and the box is then shifted by reckoning;
    // nothing on the screen moves.
    UIBounds place = BoundsOf(*_side->words, layer);
    if (_side->modelViewer) {
        const UIBounds figure = BoundsOf(_side->modelViewer->Object(), layer);
        place.Add(figure.min);
        place.Add(figure.max);
    }
    // From -600 to -100 becomes from 100 to 600. The exchange sets the new right edge and hands
    // over the old one.
    if (sides.ValueAt(size_t(corner.side)) != _side) place.min.x = -std::exchange(place.max.x, -place.min.x);
    const float raised = _side->root->LocalPosition().y;
    // The present raise is taken off again, so the answer doesn't depend on how high the speaker
    // stands now.
    const float by = (corner.isTop ? HalfWindow - Gap - (place.max.y - raised) : 0) - raised;
    place.min.y += by;
    place.max.y += by;
    return place;
}

void UITutorialDialog::MoveAside(const UIBounds& lit, const UIBounds& withArrow) {
    constexpr float HalfWindow = 360, HalfString = 4;
    // The string is a strip 8 wide from the middle of the target to the edge of the window:
    // upwards if the arrow reaches above the target, otherwise downwards.
    UIBounds string;
    string.Add({lit.Center().x - HalfString, lit.Center().y});
    string.Add({lit.Center().x + HalfString, withArrow.max.y > lit.max.y ? HalfWindow : -HalfWindow});
    const int here = _corner.side, there = here == Left ? Right : Left;
    // Tried in this order: staying comes first, then low before high, and his own side before the
    // other.
    const Corner corners[] = {_corner, {here, false}, {there, false}, {here, true}, {there, true}};
    const auto isClear = [&](Corner corner) {
        const UIBounds place = PlaceIn(corner);
        return !Overlap(place, withArrow) && !Overlap(place, string);
    };
    const auto* corner = std::ranges::find_if(corners, isClear);
    // If arrow and string can't be kept clear, the target at least should be. When that fails too
    // he stays, as he does when his present corner will do.
    if (corner == std::end(corners)) corner = std::ranges::find_if(corners, [&](Corner one) { return !Overlap(PlaceIn(one), lit); });
    if (corner != std::end(corners) && corner != std::begin(corners)) StandIn(*corner);
}

void UITutorialDialog::LeaveRoomFor(const UIBounds& lit, const UIBounds& withArrow) {
    constexpr Vec3 Beside{-132, 0, 0}, Beyond{132, 0, 0};  // twice: some buttons are broad
    if (points && _side && _side->root && _side->words) return MoveAside(lit, withArrow);
    if (!skip) return;
    if (!skipPlace) skipPlace = skip->LocalPosition();
    const GameObject& layer = *Object().Parent();
    const auto isClearOf = [&](const UIBounds& others) {
        // Trying moves the button, and any_of stops at the first clear place, so the button is
        // left there: at home, else 132 to the left, 132 to the right, then 264 either way.
        return std::ranges::any_of(std::initializer_list<Vec3>{{}, Beside, Beyond, Beside * 2, Beyond * 2}, [&](const Vec3& way) {
            skip->SetLocalPosition(*skipPlace + way);
            return !Overlap(BoundsOf(*skip, layer, true), others);
        });
    };
    if (!isClearOf(withArrow)) isClearOf(lit);  // better beside the arrow than on what is to be touched
}

void UITutorialDialog::AccompanyGuide(bool guided) {
    // Keeps the exclusive lock in pairs: one added when a guide comes, one removed when it goes.
    if (isGuided == guided) return;
    isGuided = guided;
    if (guided) {
        if (!points)
            for (const auto& side : sides)
                if (side && side->root) side->root->SetActive(false);
        // Nobody is seen speaking now, so the doubles may stand on the page again.
        if (!points) ShowDoubles();
        SetTouchable(false);
        Object().SetActive(true);
        UILock::AddExclusiveLock(skip.Get());
    } else {
        if (!TutorialManager::Instance().IsPaused()) points = false;  // after a pause it goes on pointing
        UILock::RemoveExclusiveLock(skip.Get());
        if (!_isShowing) Object().SetActive(false);
    }
}

void UITutorialDialog::End() {
    // Both are cleared before Hide, so that it neither calls the lesson back nor leaves the words
    // standing.
    _endCallback = nullptr;
    points = false;
    Hide();
    AccompanyGuide(false);
    // Needed where Hide and AccompanyGuide both returned at once: words left by an earlier Hide
    // would still stand there.
    Object().SetActive(false);
}

void UITutorialDialog::OnDestroy() {
    // Destroyed in the middle of a talk it still calls back, so that a lesson waiting for the end
    // hears of it.
    if (std::exchange(_isShowing, false)) {
        StopSounds();
        input.Close();
        if (_endCallback) _endCallback();
    }
}

void UITutorialDialog::OnSkipBtn() {
    if (TutorialManager::Instance().CurTutorial()) TutorialManager::Instance().SkipCurTutorial();
}

void UITutorialDialog::SetTouchable(bool touchable) {
    if (touch) touch->SetActive(touchable);
    const TutorialData* tutorial = TutorialManager::Instance().CurTutorial();
    if (switcherSkippable) switcherSkippable->Switch(tutorial && tutorial->skippable);
}
void UITutorialDialog::RemoveDecoration() {
    if (_prefabInstance) std::exchange(_prefabInstance, nullptr)->Destroy();
}
void UITutorialDialog::StopSounds() {
    UISoundTable::StopLoop(UISoundType::Typing);
    if (_voiceHandle) std::exchange(_voiceHandle, nullptr)->Stop();
    // A recording stopped here hasn't been heard to its end, so it mustn't turn the page.
    _waitForMoveToNextPage = false;
}

}  // namespace game
