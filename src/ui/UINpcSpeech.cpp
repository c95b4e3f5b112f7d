#include "ui/UINpcSpeech.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "ui/TextPages.h"

namespace game {

MEMBERS(UINpcSpeech, delay, charactersPerSecond)

namespace {

constexpr std::string_view More = "...";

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
    if (TextPages::PlaceOf(whole.View(), fits) < whole.size()) {
        const size_t cut = TextPages::PlaceOf(whole.View(), std::max(fits - int(More.size()), 1));
        _nextText = whole.View().substr(cut);
        _label->SetExactText(whole.substr(0, cut).append(More));
    }
    _label->Type(charactersPerSecond);
}

void UINpcSpeech::OnTyped() {
    if (hasPages) GetWorld().GetTweens().After(this, delay, [this] { ShowPage(_nextText.empty() ? _fullText : _nextText); });
}

}  // namespace game
