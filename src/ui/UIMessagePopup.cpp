/*
 * Shows a message with one or two buttons and lets the text itself decide part of the layout. The
 * Show that takes yes and no splits an answer mark off the message with Answers, opens the popup,
 * and has Set fill the labels, where Question may lift a question into an empty title. A '!' in
 * the mark puts the refusing answer on the yes button, so the callback and the result of an
 * outside touch are turned round together. ShowButtonSwapped doesn't read marks; it changes the
 * places of the buttons and not their meaning.
 */
#include "ui/UIMessagePopup.h"

#include <algorithm>
#include <cstring>

#include "engine/object/Members.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "text/UILabelLocalString.h"
#include "ui/OptionalParts.h"
#include "ui/UIEnterButton.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIMessagePopup, labelTitle, labelMessage, labelYes, labelYes2, labelNo, cross, switcherIsOneButton)

namespace {

/// "Sign out? Your company waits here." in its parts: what is asked can be the title, and the facts stand below it.
struct Question {
    // Both stay empty when the text can't be split, and Set then shows the message whole.
    String asked, facts;

    explicit Question(std::string_view text) {
        constexpr size_t Longest = 48;  // in one line of a title
        const size_t mark = text.find('?');
        // Just the first '?' is looked at. One inside a word, as in "a?b", ends the attempt.
        if (mark == text.npos || (mark + 1 < text.size() && text[mark + 1] != ' ' && text[mark + 1] != '\n')) return;
        size_t begin = 0;
        // The question begins after the nearest sentence end or line break before the mark. In
        // "All is lost. Try again? It is free." the mark is at 22 and ". " at 11, so begin is 13
        // and the question "Try again?".
        for (const char* end : {". ", "! ", "\n"})
            if (const size_t at = text.rfind(end, mark); at != text.npos) begin = std::max(begin, at + std::strlen(end));
        const String question = text.substr(begin, mark + 1 - begin);
        if (question.Length16() > Longest) return;
        asked = question;
        std::string rest(text.substr(0, begin));
        // What stood before keeps its trailing blank, which joins it to what follows: "All is
        // lost. It is free." With nothing after the question, that blank or line break is dropped
        // instead.
        if (mark + 2 < text.size()) rest += text.substr(mark + 2);
        else if (!rest.empty()) rest.pop_back();
        facts = rest;
    }
};

/// "Leave the camp? [Leave!|Stay]": a question of the texts brings its answers along, in the order of the buttons; the last one glows.
/// It answers yes, unless the mark says that the other one is what was asked for: nobody shall leave by touching what glows. "[Give up|Try
/// again+]" says that yes does no harm either, so that Enter may answer.
struct Answers {
    String question, first, last;
    bool isLastNo = false, isHarmless = false;

    explicit Answers(std::string_view text) {
        const size_t begin = text.rfind('['), middle = text.rfind('|');
        // The mark has to close the text; a blank after ']' is enough to make it plain text, and
        // the parts stay empty.
        if (!text.ends_with(']') || begin == text.npos || middle == text.npos || middle < begin) return;
        std::string_view left = text.substr(begin + 1, middle - begin - 1);
        isLastNo = left.ends_with('!');
        if (isLastNo) left.remove_suffix(1);
        std::string_view right = text.substr(middle + 1, text.size() - middle - 2);
        isHarmless = isLastNo || right.ends_with('+');
        if (right.ends_with('+')) right.remove_suffix(1);
        first = left;
        last = right;
        text = text.substr(0, begin);
        // If only blanks stand before the mark, npos + 1 gives 0 and the question is empty.
        question = text.substr(0, text.find_last_not_of(' ') + 1);
    }
};

UIPopupResult Opposite(UIPopupResult result) {
    // Results other than yes and no, such as Close, pass unchanged.
    return result == UIPopupResult::Yes ? UIPopupResult::No : result == UIPopupResult::No ? UIPopupResult::Yes : result;
}

}  // namespace

UIMessagePopup* UIMessagePopup::Show(UIPopupCallback callback) {
    if (ViewLoader::IsBeforeContent()) return ShowFromResource<UIMessagePopup>("_Prefab/LoginMessagePopup", std::move(callback));
    return UIPopupBase::Show<UIMessagePopup>("Ui/Popup/MessagePopup", std::move(callback));
}

UIMessagePopup* UIMessagePopup::Show(const String& message, UIPopupCallback callback) {
    return Show(nullptr, message, nullptr, nullptr, std::move(callback));
}
UIMessagePopup* UIMessagePopup::Show(const String& title, const String& message, UIPopupCallback callback) {
    return Show(title, message, nullptr, nullptr, std::move(callback));
}
UIMessagePopup* UIMessagePopup::Show(const String& title, const String& message, const String& yes, const String& no,
                                     UIPopupCallback callback) {
    // Without a no there is nothing to choose between, so the message isn't searched for a mark.
    const Answers answers(no.empty() ? std::string_view() : message.View());
    if (answers.isLastNo)
        callback = [callback = std::move(callback)](UIPopupResult result) {
            // With "[Leave!|Stay]" Stay sits on the yes button, so its Yes has to reach the caller
            // as No, and the No of Leave as Yes.
            if (callback) callback(Opposite(result));
        };
    UIMessagePopup* popup = Show(std::move(callback));
    if (!popup) return nullptr;
    if (answers.last.empty()) popup->Set(title, message, yes, no, false);
    else popup->Set(title, answers.question, answers.last, answers.first, false);
    // The callback turns this result too; turning it here first makes the two cancel out, and the
    // caller gets what was set before.
    if (answers.isLastNo) popup->outsideTouchResult = Opposite(popup->outsideTouchResult);
    const UIButton* shining = popup->labelYes2 ? popup->labelYes2->Object().GetInParent<UIButton>() : nullptr;
    if (answers.isHarmless && shining) shining->Object().Add<UIEnterButton>();
    return popup;
}
UIMessagePopup* UIMessagePopup::ShowButtonSwapped(const String& title, const String& message, const String& yes, const String& no,
                                                  UIPopupCallback callback) {
    UIMessagePopup* popup = Show(std::move(callback));
    if (popup) popup->Set(title, message, yes, no, true);
    return popup;
}

void UIMessagePopup::SetMessage(const String& message) {
    if (labelMessage) UILabelLocalString::Replace(*labelMessage, message);
}

void UIMessagePopup::ShowCross() {
    outsideTouchResult = UIPopupResult::Close;
    // Qualified because the Show methods of the class hide the free function.
    game::Show(cross, true);
}

void UIMessagePopup::UseRoomOfBoth(const Ref<UILabel>& title, const Ref<UILabel>& message) {
    // Nothing moves when both labels have text or both are blank.
    if (!title || !message || title->Text().empty() == message->Text().empty()) return;
    const auto bottom = [](const UILabel& label) { return label.Object().LocalPosition().y + label.LocalRect().y; };
    const auto top = [&](const UILabel& label) { return bottom(label) + label.LocalRect().height; };
    const bool isTitle = message->Text().empty();
    // Half the difference centres the lone label in the room of both. With the title from 40 to 80
    // and the message from -60 to 20, a lone title moves by -50 and a lone message by 30; either
    // centre ends at 10. The labels need a common parent for these positions to compare.
    const float up = isTitle ? bottom(*message) - bottom(*title) : top(*title) - top(*message);
    GameObject& alone = (isTitle ? title : message)->Object();
    alone.SetLocalPosition(alone.LocalPosition() + Vec3{0, up / 2, 0});
}

void UIMessagePopup::Set(const String& title, const String& message, const String& yes, const String& no, bool buttonSwapped) {
    const auto set = [](const Ref<UILabel>& label, const String& text) {
        // An empty text leaves the label as the template has it.
        if (label && !text.empty()) UILabelLocalString::Replace(*label, text);
    };
    // A given title is never replaced, and without a title label the question has to stay in the
    // message.
    const Question question(title.empty() && labelTitle ? message.View() : std::string_view());
    set(labelTitle, question.asked.empty() ? title : question.asked);
    set(labelMessage, question.asked.empty() ? message : question.facts);
    // Reads the texts of the labels, so it comes after both are set. It adds to the present
    // position: a second call would move the label again.
    UseRoomOfBoth(labelTitle, labelMessage);
    const bool one = no.empty();
    set(one ? labelYes : labelYes2, yes);
    // OwnNo still asks for two buttons but keeps the text already on the label.
    if (!one && !(no == OwnNo)) set(labelNo, no);
    Switch(switcherIsOneButton, one);
    if (one || !buttonSwapped || !labelYes2 || !labelNo) return;
    UIGrid* grid = labelYes2->Object().GetInParent<UIGrid>();
    UIButton *first = labelNo->Object().GetInParent<UIButton>(), *second = labelYes2->Object().GetInParent<UIButton>();
    if (!grid || !first || !second) return;
    // The grid orders by name, so the new names put no before yes; Reposition has to come after
    // them.
    grid->sorting = UISorting::Name;
    first->Object().SetName("0_NO");
    second->Object().SetName("1_YES");
    grid->Reposition();
}

}  // namespace game
