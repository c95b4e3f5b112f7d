/*
 * Types a text page by page: ShowPage writes one page and keeps the rest, the label's Typed event
 * leads to OnTyped, and that calls ShowPage again after the delay, with the rest or, when none is
 * left, with the full text.
 */
#include "ui/UINpcSpeech.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "ui/TextPages.h"

namespace game {

MEMBERS(UINpcSpeech, delay, charactersPerSecond)

void UINpcSpeech::OnCreate() {
    _label = Object().Get<UILabel>();
    if (!_label) return;
    _label->SetOverflow(TextOverflow::Clamp);  // pages, no smaller letters
    _label->Typed.Add(this, [this] { OnTyped(); });
}

void UINpcSpeech::Begin(const String& text) {
    // Otherwise a page still waiting from the earlier text would replace the new one.
    GetWorld().GetTweens().CancelAllOf(this);
    _fullText = text;
    ShowPage(text);
    // Settled by the first page: a text that fits on it is typed once and stays.
    hasPages = !_nextText.empty();
}

void UINpcSpeech::ShowPage(String text) {
    if (!_label) return;
    _label->SetText(text);
    _nextText = _label->Text();
    const String page = TextPages::TakePage(*_label, _nextText);
    if (!_nextText.empty()) _label->SetText(page);
    _label->Type(charactersPerSecond);
}

void UINpcSpeech::OnTyped() {
    if (hasPages) GetWorld().GetTweens().After(this, delay, [this] { ShowPage(_nextText.empty() ? _fullText : _nextText); });
}

}  // namespace game
