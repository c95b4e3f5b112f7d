/*
 * Types a text into a label, one letter at a time. Begin resets the state and starts Type, which
 * lets TakeTag handle the tags at `_curPos` and adds anything else to the label. At an end tag and
 * after the last letter it waits for `_waitInput` to be cleared by the release handler from
 * OnCreate. Then it goes on, or calls the callback and hides the box.
 */
#include "ui/UIDialogue.h"

#include <utility>

#include "engine/base/LetterCase.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UIDialogue, portraits, activate, deactivate, labelTalker, labelText, interval, activateOnShow, deactivateOnHide, skipOnClick)

namespace {

/// Of one letter, however many bytes it has.
size_t LengthAt(std::string_view text, size_t at) {
    // Bytes of the form 10xxxxxx continue a UTF-8 letter: "é" gives 2, so it is never shown by
    // halves.
    size_t end = at + 1;
    while (end < text.size() && (uint8_t(text[end]) & 0xC0) == 0x80) ++end;
    return end - at;
}
/// Of a code that changes the letters after it, as "[e2553f]"; 0: there is none.
size_t CodeAt(std::string_view text, size_t at) {
    const size_t end = text[at] == '[' ? text.find(']', at) : std::string_view::npos;
    if (end == std::string_view::npos) return 0;
    const std::string_view code = text.substr(at, end + 1 - at);
    // "[e2553f]" gives 8 and is added in one step; brackets that StripMarkup doesn't remove whole
    // are typed as letters.
    return StripMarkup(code).empty() ? code.size() : 0;
}

}  // namespace

void UIDialogue::SetShown(bool shown) {
    if (shown ? activateOnShow : deactivateOnHide) Object().SetActive(shown);
    for (const Ref<GameObject>& object : activate)
        if (object) object->SetActive(shown);
    for (const Ref<GameObject>& object : deactivate)
        if (object) object->SetActive(!shown);
}
void UIDialogue::Show() { SetShown(true); }
void UIDialogue::Hide() { SetShown(false); }

void UIDialogue::Begin(const String& text, EndCallback callback) {
    Show();
    _text = text;
    _curPos = 0;
    _callback = std::move(callback);
    _skip = _waitInput = false;
    labelText->SetText(Empty);
    // Two routines would both move `_curPos` and write to the label.
    typing.Stop();
    typing = GetWorld().Start(*this, Type());
}

void UIDialogue::ChangeTalker(const String& talkerName) {
    // Only the portrait's name is lowered here, so `talkerName` must come in lower case, as
    // TakeTag passes it.
    for (const Ref<GameObject>& portrait : portraits)
        if (portrait) portrait->SetActive(Lower(portrait->Name().View()) == talkerName.View());
    if (labelTalker) labelTalker->SetText(Localizer::LT(talkerName.View()));
}

/// What is no tag is typed as it stands.
UIDialogue::Tag UIDialogue::TakeTag() {
    const std::string_view text = _text.View();
    const size_t end = text[_curPos] == '<' ? text.find('>', _curPos) : std::string_view::npos;
    if (end == std::string_view::npos) return Tag::None;
    const std::string_view tag = text.substr(_curPos + 1, end - _curPos - 1);
    const size_t colon = tag.find(':');
    const std::string name = Lower(tag.substr(0, colon));
    const bool ends = name == "end" || name == "0", talks = name == "talker" || name == "1";
    // A talker tag without a colon names nobody and is typed; "max" and "2" are passed over
    // without effect.
    if ((!ends && !talks && name != "max" && name != "2") || (talks && colon == std::string_view::npos)) return Tag::None;
    if (talks) ChangeTalker(Lower(tag.substr(colon + 1)));
    _curPos = end + 1;
    return ends ? Tag::End : Tag::Other;
}

Routine UIDialogue::Type() {
    const auto touch = [this] {
        // A skip ends with its paragraph, so the next one is typed at the usual pace.
        _skip = false;
        _waitInput = true;
        return Until([this] { return !_waitInput; });
    };
    String shown;
    while (_curPos < _text.size()) {
        if (const Tag tag = TakeTag(); tag != Tag::None) {
            if (tag == Tag::Other) continue;
            co_await touch();
            // Emptied only if more follows, so the last paragraph stays until the box is hidden.
            if (_curPos < _text.size()) labelText->SetText(shown = Empty);
            continue;
        }
        const size_t code = CodeAt(_text.View(), _curPos), length = code ? code : LengthAt(_text.View(), _curPos);
        shown += _text.View().substr(_curPos, length);
        _curPos += length;
        labelText->SetText(shown);
        if (!code && !_skip) co_await Seconds(interval);
    }
    co_await touch();
    const EndCallback callback = std::exchange(_callback, nullptr);
    if (callback) callback();
    Hide();
}

void UIDialogue::OnCreate() {
    GetWorld().Service<UISystem>().AnyReleased.Add(this, [this](const UITouch&) {
        // A release ends the wait if there is one; otherwise the rest of the paragraph comes
        // without pauses.
        if (skipOnClick && !std::exchange(_waitInput, false)) _skip = true;
    });
}

}  // namespace game
