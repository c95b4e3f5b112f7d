#include "ui/UINpcSpeech.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"

namespace game {

MEMBERS(UINpcSpeech, delay, charactersPerSecond)

namespace {

constexpr std::string_view More = "...";

/// Where the character of that number begins; marks like [FFCC88] are no characters.
size_t PlaceOf(std::string_view text, int character) {
    size_t at = 0;
    while (at < text.size()) {
        const size_t end = text[at] == '[' ? text.find_first_of(" []", at + 1) : std::string_view::npos;
        if (end != std::string_view::npos && text[end] == ']') {
            at = end + 1;
            continue;
        }
        if (character-- == 0) break;
        do ++at;
        while (at < text.size() && (uint8_t(text[at]) & 0xC0) == 0x80);
    }
    return at;
}

}  // namespace

void UINpcSpeech::OnCreate() {
    _label = Object().Get<UILabel>();
    if (!_label) return;
    _label->SetOverflow(TextOverflow::Clamp);  // pages, no smaller letters
    _label->Typed.Add(this, [this] { OnTyped(); });
}

void UINpcSpeech::Begin(const String& text) {
    GetWorld().GetTweens().CancelAllOf(this);
    _fullText = text;
    ShowPage(text);
    hasPages = !_nextText.empty();
}

void UINpcSpeech::ShowPage(String text) {
    if (!_label) return;
    _nextText = Empty;
    _label->SetText(text);
    const String whole = _label->Text();
    const int fits = _label->CharactersThatFit(whole);
    if (PlaceOf(whole.View(), fits) < whole.size()) {
        const size_t cut = PlaceOf(whole.View(), std::max(fits - int(More.size()), 1));
        _nextText = whole.View().substr(cut);
        _label->SetExactText(whole.substr(0, cut).append(More));
    }
    _label->Type(charactersPerSecond);
}

void UINpcSpeech::OnTyped() {
    if (hasPages) GetWorld().GetTweens().After(this, delay, [this] { ShowPage(_nextText.empty() ? _fullText : _nextText); });
}

}  // namespace game
