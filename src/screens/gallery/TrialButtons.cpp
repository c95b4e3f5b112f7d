/*
 * Finds what can be tapped like a button on the current screen, and puts into words what a tap has
 * changed. TrialButton::All tests the collider at each touchable point by its pictures and
 * components, and Shining leaves out the pale ones. A TrialSight is a snapshot of page, popup,
 * texts, pictures and guild; one is taken before a touch and one after, and Since on the later one
 * tells the difference.
 */
#include "screens/gallery/TrialButtons.h"

#include <algorithm>
#include <string_view>

#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"
#include "engine/object/World.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIToggle.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

std::string InOneLine(std::string text) {
    std::ranges::replace(text, '\n', ' ');
    return text;
}

// Separators go along with the digits, so "1,250 gold" and "80 gold" both become " gold" and
// compare as equal.
std::string WithoutNumbers(std::string text) {
    std::erase_if(text, [](char c) { return (c >= '0' && c <= '9') || c == ',' || c == '.'; });
    return text;
}

std::string WordsOf(const GameObject& object) {
    std::vector<UILabel*> labels;
    object.GetAllInChildren(labels);
    std::string words;
    for (const UILabel* label : labels)
        if (label->IsActive() && !label->Text().empty()) words += (words.empty() ? "" : " / ") + StripMarkup(label->Text().View());
    return words;
}

namespace {

// Below the current view or the last popup. All() takes whatever lies elsewhere for a part of the
// bar.
bool IsOfPage(const GameObject& object) {
    const ViewBase* view = ViewLoader::Instance().CurrentView();
    const UIPopupBase* popup = UIPopupBase::GetLastPopup();
    return (view && object.IsBelow(view->Object())) || (popup && object.IsBelow(popup->Object()));
}

/// Goods have a tag with their price in place of a button.
bool IsForSale(const GameObject& object) {
    const auto* goods = object.Get<UIGameResourceListElem>();
    const GameObject* price = goods ? goods->GetTagGameObject("Priced") : nullptr;
    return price && price->IsActive();
}

// Sprites give the name of their picture, other widgets that of their object. The order is that in
// which the widgets are found, and it counts when two sights are compared.
std::vector<std::string> PicturesOfPage() {
    std::vector<UIWidget*> widgets;
    if (const ViewBase* view = ViewLoader::Instance().CurrentView()) view->Object().GetAllInChildren(widgets);
    if (const UIPopupBase* popup = UIPopupBase::GetLastPopup()) popup->Object().GetAllInChildren(widgets);
    std::vector<std::string> names;
    for (const UIWidget* widget : widgets)
        if (const auto* sprite = dynamic_cast<const UISprite*>(widget); widget->IsActive())
            names.emplace_back((sprite ? sprite->Sprite() : widget->Object().Name()).View());
    return names;
}

std::string Beginning(const std::string& text) {
    constexpr size_t Enough = 160;
    return InOneLine(text.substr(0, Enough));
}

}  // namespace

std::vector<TrialButton> TrialButton::All(Application& app) {
    constexpr float Faint = 0.5f;  // as locked tabs are, and menus while they slide in
    std::vector<TrialButton> buttons;
    for (const auto& [name, at] : Driver::Touchables(app)) {
        // Touchables gives units of a window of 1280 by 720, Pick wants fractions of it: 640, 360
        // becomes 0.5, 0.5. The name comes from Touchables, all the rest from the collider that is
        // hit here.
        const UICollider* collider = app.Ui().Pick({at.x / 1280, at.y / 720});
        if (!collider) continue;
        const UIButton* own = collider->Object().Get<UIButton>();
        const UIToggle* choice = collider->Object().Get<UIToggle>();
        std::vector<UISprite*> sprites;
        collider->Object().GetAllInChildren(sprites);
        // Either mark is enough to be listed below: a pale thing needs no button picture, and
        // goods for sale need none either.
        bool isButton = IsForSale(collider->Object()), isPale = own && !own->Usable();
        for (const UISprite* sprite : sprites) {
            if (sprite->Object().GetInParent<UICollider>() != collider) continue;  // of a button that lies on it
            const std::string_view picture = sprite->Sprite().View();
            if (!sprite->IsActive()) continue;
            const bool isGround = picture.starts_with("button-");
            isButton |= isGround;
            // Faintness counts only for the ground picture of a toggle; a faint ornament, or a
            // button without a toggle, doesn't become pale by it.
            isPale |= picture.find("disabled") != picture.npos || (isGround && choice && sprite->FinalAlpha() < Faint);
        }
        // Group 0 is no group: such a toggle stays in the list even while it is on, because it can
        // be switched off again.
        if (name.starts_with("Chosen") || (choice && choice->group != 0 && choice->Value())) continue;  // nothing comes of it once more
        if (isButton || isPale)
            buttons.push_back({name, InOneLine(WordsOf(collider->Object())), at, !IsOfPage(collider->Object()), isPale});
    }
    return buttons;
}

std::vector<TrialButton> TrialButton::Shining(Application& app) {
    std::vector<TrialButton> buttons = All(app);
    std::erase_if(buttons, [](const TrialButton& button) { return button.isPale; });
    return buttons;
}

TrialSight::TrialSight()
    : popup(UIPopupBase::GetLastPopup()),
      view(ViewLoader::Instance().CurrentViewType()),
      texts(Driver::VisibleTexts(World::Here())),
      pictures(PicturesOfPage()),
      house(Team().guildId) {}

// The cases go from the greatest change to the smallest, and the first that fits is told: a new
// page hides a new popup, and that hides new texts. The popup of the earlier sight is only
// compared, never read, so it may be gone by now; the popup of this sight is read and must still
// exist.
std::string TrialSight::Since(const TrialSight& before) const {
    const ViewBase* page = ViewLoader::Instance().CurrentView();
    if (*this == before) return "nothing seen";
    if (view != before.view) return std::string("leads to ") + NameOf(view) + (page ? " | " + Beginning(WordsOf(page->Object())) : "");
    if (popup && popup != before.popup)
        return "opens " + std::string(popup->Object().Name().View()) + " | " + Beginning(WordsOf(popup->Object()));
    if (popup != before.popup) return "closes it";
    // Only texts that are new are listed; those that vanished are not named.
    std::string news;
    for (const std::string& text : texts)
        if (std::ranges::find(before.texts, text) == before.texts.end()) news += (news.empty() ? "" : " / ") + text;
    return news.empty() ? "seen in pictures alone" : "shows " + Beginning(news);
}

}  // namespace game
