/*
 * Turns what stands on the screen into lines of text that can be compared. Read takes the popups,
 * or the scenes if no popup says anything, and Look walks down each tree of objects. Each step of
 * that walk returns two versions: the whole text, and the text to show, in which groups known from
 * an earlier page are replaced by a reference. The known groups stay with the PagesInWords object,
 * so what it writes for a page depends on which pages it has read before and in what order.
 */
#include "tests/pages/PageInWords.h"

#include <algorithm>
#include <cstdio>
#include <string_view>

#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIToggle.h"
#include "screens/camp/HelperSpeechManager.h"
#include "screens/menu/UITopBar.h"
#include "screens/parts/menu/UIMoney.h"
#include "showcase/UIModelViewer.h"
#include "ui/Screen.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"
#include "ui/ViewSceneSelector.h"

namespace game {
namespace {

using Lines = std::vector<std::string>;

// Judged by the middle alone: a widget that reaches into the screen with less than half its width
// is not seen. The middle must also lie within what its panel lets through.
bool IsSeen(const UIWidget& widget) {
    const UICamera* camera = widget.GetWorld().Service<UISystem>().CameraOf(widget.Object().Layer());
    if (!camera || !widget.IsActive() || widget.IsDying() || widget.FinalAlpha() < 0.1f) return false;
    Vec3 corners[4];
    widget.WorldCorners(corners);
    const Vec3 middle = Lerp(corners[0], corners[2], 0.5f);
    return Rect{0, 0, 1, 1}.Contains(camera->FromWorld(middle)) && (!widget.Panel() || widget.Panel()->IsVisible(middle));
}

/// "" for grounds, frames and handles.
std::string Meaning(std::string_view picture) {
    // These are beginnings, not whole names: "tab" also silences a picture called "table-lamp".
    static constexpr std::string_view Plain[] = {
        "white", "night", "paper",  "spot", "disc",  "shade", "pin",   "scroll", "trough", "fill",  "stage",  "tool",   "row",    "chip",
        "tab",   "stick", "button", "knob", "shelf", "input", "thumb", "dot",    "ring-p", "look/", "behind", "toggle", "Frame_", "hollow"};
    if (picture.empty() || std::ranges::any_of(Plain, [&](std::string_view begin) { return picture.starts_with(begin); })) return "";
    // Only after the test above, so "sign-button" is told as "(button)" while "button" says
    // nothing. "sign-lantern-large" becomes "(lantern)".
    if (picture.starts_with("sign-")) picture.remove_prefix(5);
    if (picture.ends_with("-large")) picture.remove_suffix(6);
    return "(" + std::string(picture) + ")";
}

std::string Said(const UIWidget& widget) {
    if (const auto* label = dynamic_cast<const UILabel*>(&widget)) {
        std::string text(StripMarkup(label->Text().View()));
        // One label must stay one line, since Join and LeaveOutKnown count lines.
        std::ranges::replace(text, '\n', ' ');
        return text;
    }
    if (const auto* sprite = dynamic_cast<const UISprite*>(&widget)) return Meaning(sprite->Sprite().View());
    const auto* texture = dynamic_cast<const UITexture*>(&widget);
    return texture && texture->GetPicture() ? Meaning(texture->GetPicture()->path.View()) : "";
}

std::string Hex(const Color& color) {
    // Exactly a blank, six digits and the closing zero. The channels are expected from 0 to 1: 1,
    // 0.5 and 0 give " ff8000".
    char text[8];
    std::snprintf(text, sizeof text, " %02x%02x%02x", int(color.r * 255 + 0.5f), int(color.g * 255 + 0.5f), int(color.b * 255 + 0.5f));
    return text;
}

bool LooksPale(const GameObject& object) {
    const auto* button = object.Get<UIButton>();
    const auto* ground = object.Get<UISprite>();
    return (button && !button->Usable()) || (ground && ground->Sprite().find("disabled") != String::npos);
}

// Two lines of 50 become one of 103 with the bar between them; two of 55 would make 113 and stay
// apart. The size counts bytes, so letters outside ASCII weigh more.
void Join(Lines& lines) {
    constexpr size_t Wide = 110;
    std::string all;
    for (const std::string& line : lines) all += (all.empty() ? "" : " | ") + line;
    if (all.size() <= Wide) lines = {all};
}

/// Whether or not it has come down yet. What a page costs would be in the purses of all that follow: they are left out.
std::string InBar(const GameObject& part) {
    // A purse is left out together with all that hangs below it.
    if (!part.IsActive() || part.Get<UIMoney>()) return "";
    const auto* label = part.Get<UILabel>();
    std::string text = label ? Said(*label) : "";
    for (const auto& child : part.Children())
        if (const std::string more = InBar(*child); !more.empty()) text += (text.empty() ? "" : " | ") + more;
    return text;
}

void Append(Lines& lines, const Lines& more) { lines.insert(lines.end(), more.begin(), more.end()); }

}  // namespace

std::string PagesInWords::Ground() {
    const ViewType view = ViewLoader::Instance().CurrentViewType();
    if (!Screens::Of(view).scene) return "";
    std::string all;
    for (const String& name : ViewSceneSelector::LoadedSceneNames()) all += (all.empty() ? "on " : ", ") + std::string(name.View());
    return all;
}

Lines PagesInWords::Read(World& world, const std::string& name) {
    // Set before any Look, because LeaveOutKnown writes this name down as the place where a group
    // stood first.
    page = name;
    Lines all;
    // Empty entries are skipped, and a popup without words does not hide the page beneath.
    for (const auto& popup : UIPopupBase::Popups())
        if (popup) Append(all, Look(popup->Object()).shown);
    if (!all.empty()) return all;  // what lies beneath has a page of its own
    if (const std::string ground = Ground(); !ground.empty()) all.push_back(ground);
    for (const auto& scene : world.Scenes())
        for (const auto& root : scene->Roots()) Append(all, Look(*root).shown);
    for (const auto& root : world.KeptRoots()) Append(all, Look(*root).shown);
    return all;
}

PagesInWords::Sight PagesInWords::Look(const GameObject& object) {
    const bool isChatter = object.Name() == "npcSpeechRoot" && object.GetInParent<HelperSpeechManager>();  // chosen by chance
    const bool isWait = object.Name() == "labelRemainRefreshDelay";  // it has begun with the servers' answer
    // An empty Sight here leaves out the whole branch, children included.
    if (!object.IsActive() || isChatter || isWait) return {};
    if (const auto* bar = object.Get<UITopBar>()) {
        const std::string said = bar->SlideIn() ? InBar(object) : "";
        // The bar becomes a single line, and its children are not walked again by the code below.
        return said.empty() ? Sight{} : Sight{{"^ " + said}, {"^ " + said}};
    }
    Sight sight;
    // An object's own lines go into both versions; only what its children bring can make the two
    // differ.
    const auto add = [&sight](const std::string& line) {
        if (line.empty()) return;
        sight.whole.push_back(line);
        sight.shown.push_back(line);
    };
    for (const auto& component : object.Components())
        if (const auto* widget = dynamic_cast<const UIWidget*>(component.get()); widget && IsSeen(*widget)) {
            std::string said = Said(*widget);
            if (tellsColours && said.ends_with(')') && dynamic_cast<const UISprite*>(widget))
                said.insert(said.size() - 1, Hex(widget->GetColor()));
            add(said);
        }
    const bool isSeen = object.widget && IsSeen(*object.widget);
    if (const auto* gauge = object.Get<UIProgressBar>(); gauge && isSeen) add(Format("= {0:N0}%", gauge->Value() * 100));
    if (const auto* figure = object.Get<UIModelViewer>(); figure && isSeen && figure->GetActorRaceType() > 0)
        add(Format("(figure {0})", figure->GetActorRaceType()));
    for (const auto& child : object.Children()) {
        const Sight more = Look(*child);
        Append(sight.whole, more.whole);
        Append(sight.shown, more.shown);
    }
    const auto* toggle = object.Get<UIToggle>();
    const bool isButton = object.Get<UIButton>() && object.Get<UICollider>();
    // A button without words or a telling picture, on itself or below, would vanish from the page,
    // so its object's name stands for it.
    if (sight.whole.empty() && isButton && isSeen) add(std::string(object.Name().View()));
    if (sight.whole.empty()) return sight;
    // Lines are joined before the brackets go on, so a short button is closed on one line: "Level
    // up", chosen, becomes "[* Level up]". A long one opens on its first line and closes on its
    // last. Neither version is empty here, which front and back need.
    for (Lines* lines : {&sight.whole, &sight.shown}) {
        Join(*lines);
        if (!isButton && !toggle) continue;
        lines->front().insert(0, toggle && toggle->Value() ? "[* " : "[");
        lines->back() += LooksPale(object) ? ", pale]" : "]";
    }
    // Last, so that the brackets, the choice and the paleness belong to the text compared: a group
    // that is pale on one page is not taken for the same group in use on another.
    LeaveOutKnown(sight);
    return sight;
}

/// So a change of what many pages share is read once.
void PagesInWords::LeaveOutKnown(Sight& sight) {
    constexpr size_t Short = 3, Enough = 20;
    if (sight.whole.size() <= Short) return;
    std::string text;
    // The whole text serves as the key and not the shown one, because references inside the latter
    // would make equal groups look different.
    for (const std::string& line : sight.whole) text += line + "\n";
    const auto& [first, isNew] = known.try_emplace(text, page);
    // The first page keeps its claim. A group met twice on that same page is written out both
    // times, as a reference to the page being read would help nobody.
    if (isNew || first->second == page) return;
    // Cut at the first blank from position 20 on, or at the end of the first line if that comes
    // sooner: "Hold the Lamps tonight and" gives "Hold the Lamps tonight".
    const std::string begin = text.substr(0, std::min(text.find(' ', Enough), text.find('\n')));  // whole words
    sight.shown = {"{" + begin + "…, as on " + first->second + "}"};
}

}  // namespace game
