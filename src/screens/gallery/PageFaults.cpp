/*
 * Judges the page in front by what is drawn and returns a line of text for each fault it finds.
 * FaultsInSight takes the last popup, or else the current view, and gathers the opaque sheets of
 * the whole world first, because they decide which texts of the page are kept. The kept texts are
 * compared in pairs for overlaps, then looked at singly for their cut, size, contrast and wording,
 * the contrast being measured in a captured picture. Places are held in window units from the
 * upper left corner, so that things under different cameras can be compared and one factor leads
 * to pixels.
 */
#include "screens/gallery/PageFaults.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "battle/show/hud/FloatingText.h"
#include "engine/app/Application.h"
#include "engine/base/Pixels.h"
#include "engine/object/World.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Atlas.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "ui/SeenParts.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// A text fainter than Clear is not judged. A sprite must reach Covering to hide anything: a shade
// of 0.6 leaves what is beneath it in the list.
constexpr float Clear = 0.5f, Covering = 0.9f;  // alpha

// Label and camera are borrowed from the world, so a list of these is good only while the page
// stands.
struct Words {
    const UILabel* label;
    const UICamera* camera;
    Rect place;     // in units of the window, from its upper left corner
    float letters;  // how high they are there

    /// Not where a list has scrolled it out of sight.
    bool IsSeenAt(Vec2 at) const {
        // ToWorld wants fractions of the window: 250 in a window 1000 wide becomes 0.25. A label
        // without a panel is clipped by nothing and counts as seen.
        const Vec2 window = camera->Size();
        return !label->Panel() || label->Panel()->IsVisible(camera->ToWorld({at.x / window.x, at.y / window.y}));
    }
};

/// A notice or another sheet, whatever it belongs to.
struct Sheet {
    // Pairs compare by camera first and by panel second, so {2, 0} lies above {1, 50}.
    std::pair<int, int> order;  // as it is drawn
    Rect place;

    // Any shared area is enough, while edges that merely meet are not. Equal order covers nothing,
    // or the ground of a panel would hide the texts of that same panel.
    bool Covers(std::pair<int, int> other, const Rect& what) const {
        return order > other && place.x < what.x + what.width && place.y < what.y + what.height && what.x < place.x + place.width &&
               what.y < place.y + place.height;
    }
};

std::pair<int, int> OrderOf(const UIWidget& widget, const UICamera& camera) {
    return {camera.order, widget.Panel() ? widget.Panel()->DrawingOrder() : 0};
}

// Looks through all scenes and not just the page, because what lies over a page may belong
// elsewhere.
std::vector<Sheet> SheetsIn(World& world) {
    std::vector<UISprite*> sprites;
    for (const auto& scene : world.Scenes())
        for (const auto& root : scene->Roots()) root->GetAllInChildren(sprites);
    std::vector<Sheet> sheets;
    for (const UISprite* sprite : sprites) {
        const AtlasSprite* picture =
            sprite->IsActive() && sprite->HasPicture() ? sprite->GetAtlas()->Find(sprite->Sprite().View()) : nullptr;
        const UICamera* camera = world.Service<UISystem>().CameraOf(sprite->Object().Layer());
        // The plain "white" sprite and pictures with a left border count as ground; others are
        // passed over, however opaque they are.
        const bool isGround = picture && (sprite->Sprite() == "white" || picture->border.left > 0);  // no glow
        if (!isGround || !camera || sprite->FinalAlpha() < Covering) continue;
        Vec3 corners[4];
        sprite->WorldCorners(corners);
        const Vec2 window = camera->Size(), from = camera->FromWorld(corners[1]), to = camera->FromWorld(corners[3]);
        sheets.push_back(
            {OrderOf(*sprite, *camera), {from.x * window.x, from.y * window.y, (to.x - from.x) * window.x, (to.y - from.y) * window.y}});
    }
    return sheets;
}

std::vector<Words> WordsOf(const GameObject& page, const std::vector<Sheet>& sheets) {
    std::vector<UILabel*> labels;
    page.GetAllInChildren(labels);
    std::vector<Words> words;
    for (const UILabel* label : labels) {
        if (!label->IsActive() || label->Text().empty() || label->FinalAlpha() < Clear) continue;
        if (label->Panel() && !label->Panel()->IsVisible(*label)) continue;
        if (label->Object().GetInParent<FloatingText>()) continue;  // a battle's numbers make room for each other as they rise
        const UICamera* camera = label->GetWorld().Service<UISystem>().CameraOf(label->Object().Layer());
        if (!camera) continue;
        const Rect own = PrintedPlace(*label);
        // In the label's own space y grows upward, so its upper left corner is at own.y +
        // own.height; in the window y grows downward.
        const Mat4& m = label->Object().WorldMatrix();
        const Vec2 window = camera->Size(), from = camera->FromWorld(m.Point({own.x, own.y + own.height, 0})),
                   to = camera->FromWorld(m.Point({own.x + own.width, own.y, 0}));
        const Rect place{from.x * window.x, from.y * window.y, (to.x - from.x) * window.x, (to.y - from.y) * window.y};
        const auto covers = [&](const Sheet& sheet) { return sheet.Covers(OrderOf(*label, *camera), place); };
        // One sheet touching a text drops the whole text. The letter size follows the drawn scale:
        // letters of 20 in a text 30 high that is drawn 24 high come to 16.
        if (std::ranges::none_of(sheets, covers))
            words.push_back({label, camera, place, label->PrintedFontSize() * place.height / own.height});
    }
    return words;
}

void LookForOverlaps(const std::vector<Words>& words, std::vector<std::string>& faults) {
    // By so much letters may reach into others; of large ones, only their lines do.
    const auto touching = [](const Words& one) { return std::max(10.0f, one.label->PrintedFontSize() * 0.35f); };
    // k stays below i, so each pair is met once and no text is compared with itself.
    for (size_t i = 0; i < words.size(); ++i)
        for (size_t k = 0; k < i; ++k) {
            const Rect &a = words[i].place, &b = words[k].place;
            // Negative when the two are apart: 0 to 100 and 80 to 200 share 20, but 0 to 100 and
            // 120 to 200 give -20, which fails the test below.
            const float wide = std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x);
            const float high = std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y);
            const Vec2 middle{std::max(a.x, b.x) + wide / 2, std::max(a.y, b.y) + high / 2};
            // The more lenient of the two counts: sizes 40 and 20 allow 14 and 10, so an overlap
            // of 12 passes.
            const float most = std::max(touching(words[i]), touching(words[k]));
            if (wide > most && high > most && words[i].label->Text() != words[k].label->Text() && words[i].IsSeenAt(middle) &&
                words[k].IsSeenAt(middle))
                faults.push_back("over one another: " + words[k].label->Text() + " | " + words[i].label->Text());
        }
}

/// As eyes see it: 0 black, 1 white.
float Luminance(float r, float g, float b) {
    // Undoes the sRGB curve, since light has to be added up linearly: a channel of 0.5 is only
    // about 0.21 of full light.
    const auto light = [](float c) { return c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f); };
    return 0.2126f * light(r) + 0.7152f * light(g) + 0.0722f * light(b);
}

/// How much lighter or darker letters are than what lies around them, an outline or the ground. 1: not at all.
float Contrast(const Words& words, const Pixels& picture, float pixelsPerUnit) {
    const Rect& p = words.place;
    // Clipped to the picture, so that a text reaching over the edge reads no pixel outside it.
    const int left = std::max(0, int(p.x * pixelsPerUnit)), right = std::min(picture.width, int((p.x + p.width) * pixelsPerUnit));
    const int top = std::max(0, int(p.y * pixelsPerUnit)), bottom = std::min(picture.height, int((p.y + p.height) * pixelsPerUnit));
    std::vector<float> seen;
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x) {
            const uint8_t* pixel = picture.At(x, y);
            seen.push_back(Luminance(float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255));
        }
    // 21 is the contrast of black and white, the highest there is, so too few pixels never make a
    // text pale.
    if (seen.size() < 40) return 21;  // stands outside
    std::ranges::sort(seen);
    const Color color = words.label->GetColor();
    // The middle value is taken as the ground, and see-through letters are mixed with it: white at
    // half alpha over 0.2 gives 0.6.
    const float ground = seen[seen.size() / 2], own = Lerp(ground, Luminance(color.r, color.g, color.b), words.label->FinalAlpha());
    // Light letters are held against the darker quarter and dark ones against the lighter, which
    // lets an outline help. 0.6 against 0.2 gives 0.65 / 0.25 = 2.6, below what is readable.
    const float around = own > ground ? seen[seen.size() / 4] : seen[seen.size() * 3 / 4];
    return (std::max(own, around) + 0.05f) / (std::min(own, around) + 0.05f);
}

/// 1101 is read as a year.
bool IsLongNumberWithoutCommas(std::string_view text) {
    // "1200" is found, "999" is too short and "1,200" has its comma. The cast is needed because
    // isdigit must not be given a negative char, as bytes of UTF-8 can be.
    return text.size() > 3 && std::ranges::all_of(text, [](char c) { return std::isdigit(static_cast<unsigned char>(c)); });
}

/// "CutsceneChapter_201", "ui.market.owned": what stands there when nobody has written the words.
bool NamesAKey(std::string_view text) {
    const auto isLetter = [](char c) { return std::isalpha(static_cast<unsigned char>(c)) != 0; };
    const auto isOfKeys = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '.'; };
    for (size_t at = 0; at < text.size(); ++at) {
        const size_t begin = at;
        while (at < text.size() && isOfKeys(text[at])) ++at;
        const std::string_view word = text.substr(begin, at - begin);
        // The ends of a word are not looked at, so a full stop after a sentence is no key. A dot
        // needs letters on both sides, which spares "v1.2"; words under three characters never
        // enter the loop.
        for (size_t i = 1; i + 1 < word.size(); ++i)
            if (isLetter(word[0]) && (word[i] == '_' || (word[i] == '.' && isLetter(word[i - 1]) && isLetter(word[i + 1])))) return true;
    }
    return false;
}

}  // namespace

std::vector<std::string> FaultsInSight() {
    constexpr float Readable = 3, Smallest = 15;  // letters that have room are 18 high
    const UIPopupBase* popup = UIPopupBase::GetLastPopup();
    const ViewBase* view = ViewLoader::Instance().CurrentView();
    const GameObject* page = popup ? &popup->Object() : view ? &view->Object() : nullptr;
    if (!page) return {};
    std::vector<std::string> faults;
    const std::vector<Sheet> sheets = SheetsIn(page->GetWorld());
    const std::vector<Words> words = WordsOf(*page, sheets);
    LookForOverlaps(words, faults);
    const Pixels picture = Application::Instance()->Draw().Capture({});
    const float pixelsPerUnit = page->GetWorld().Service<UISystem>().PixelsPerUnit();
    for (const Words& one : words) {
        const Rect& place = one.place;
        // Both edges must be in sight, or a row half scrolled out of a list would be measured
        // against pixels that are not its own.
        if (!one.IsSeenAt({place.x + place.width / 2, place.y}) || !one.IsSeenAt({place.x + place.width / 2, place.y + place.height}))
            continue;
        const String& text = one.label->Text();
        if (one.label->Layout().IsCut()) faults.push_back("cut: " + text);
        if (one.letters < Smallest) faults.push_back(Format("small, {0:N0}: ", one.letters) + text);
        // A text with "[-]" in it may have several colours, while Contrast knows only the label's
        // own. It gets exactly Readable, which is not reported.
        const bool hasOneColour = text.View().find("[-]") == std::string_view::npos;
        if (const float contrast = hasOneColour ? Contrast(one, picture, pixelsPerUnit) : Readable; contrast < Readable)
            faults.push_back(Format("pale, {0:N1}: ", contrast) + text);
        if (IsLongNumberWithoutCommas(StripMarkup(text.View()))) faults.push_back("without commas: " + text);
        if (NamesAKey(StripMarkup(text.View()))) faults.push_back("a key: " + text);
    }
    std::vector<UISprite*> sprites;
    page->GetAllInChildren(sprites);
    const auto glows = [&](const UISprite* s) {
        if (!s->IsActive() || s->FinalAlpha() <= Clear || s->Sprite() != "button-primary") return false;
        const UICamera* camera = s->GetWorld().Service<UISystem>().CameraOf(s->Object().Layer());
        // Without a camera the point falls outside the unit square, and the next line returns
        // before the camera is used.
        const Vec2 at = camera ? camera->FromWorld(s->Object().Position()) : Vec2{-1, -1};  // some wait outside the window
        if (!Rect{0, 0, 1, 1}.Contains(at)) return false;
        // One unit at the button's position stands for all of it, so a sheet that only touches its
        // rim does not hide it.
        const Rect middle{at.x * camera->Size().x, at.y * camera->Size().y, 1, 1};
        return std::ranges::none_of(sheets, [&](const Sheet& sheet) { return sheet.Covers(OrderOf(*s, *camera), middle); });
    };
    if (const auto count = std::ranges::count_if(sprites, glows); count > 1) faults.push_back(std::to_string(count) + " amber buttons");
    return faults;
}

}  // namespace game
