/*
 * Shows captions from the spawn pool, one at a time, and reports when each is over. ShowEx picks a
 * template, hangs the object under the current view or the screen fade, and lets Narration::Show
 * lay out the words and start the routine that drives the panel's alpha. Whether a caption runs
 * out, is replaced or can't be laid out, it goes through Narration::Hide; its HideEvent makes the
 * manager despawn the object and call the waiting callback. Requests that fail before that call
 * the callback directly.
 */
#include "battle/show/speech/Narration.h"

#include "core/VantorHelper.h"
#include "data/tables/SoundTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "text/CutsceneDescTool.h"
#include "text/Localizer.h"
#include "text/StringUtil.h"
#include "ui/UILoader.h"
#include "ui/UIScreenFade.h"
#include "ui/UISpawnPool.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD_ENUM_NAMED(Narration::Type, "NarrationType", Normal, Letter, Chapter, Custom)
RECORD_IN(Narration, ChapterConfig, singleLine, configRoot, label1Emphasize, label1Remaining, label1Gap, label2)
MEMBERS(Narration, panel, labelMsg, chapterConfigs)
MAY_LACK(Narration, labelMsg, chapterConfigs)
MEMBERS(NarrationManager)

// ---- one of them ----

static List<String> LinesOf(std::string_view text) {
    List<String> lines = Empty;
    // The bound is <= so that empty text still yields one empty line; LayOutChapter relies on
    // lines[0]. A break at the very end yields an empty last line in the same way.
    for (size_t from = 0; from <= text.size();) {
        const size_t to = std::min(text.find_first_of("\r\n", from), text.size());
        lines.push_back(text.substr(from, to - from));
        // "\r\n" counts as one break: in "a\r\nb" the first line ends at 1 and the next begins at
        // 3.
        from = to + (text.substr(to, 2) == "\r\n" ? 2 : 1);
    }
    return lines;
}

// Fills the layout meant for one line or for several, and switches the roots of the others off.
// False if none fits or the fitting one has no label1Remaining; Show then ends the caption at
// once. Should several fit, the last is filled. Lines after the second aren't shown.
bool Narration::LayOutChapter(const String& msg) {
    const List<String> lines = LinesOf(msg.View());
    const ChapterConfig* layout = nullptr;
    for (const auto& config : chapterConfigs) {
        const bool fits = config->singleLine == (lines.size() < 2);
        if (config->configRoot) config->configRoot->SetActive(fits);
        if (fits) layout = config.get();
    }
    if (!layout || !layout->label1Remaining) return false;
    if (layout->label2 && lines.size() > 1) layout->label2->SetText(lines[1]);
    const std::string_view first = lines[0].View();
    const size_t cut = first.find("::");
    const auto place = [](UILabel& label, float x) {
        const Vec3 at = label.Object().LocalPosition();
        label.Object().SetLocalPosition({x, at.y, at.z});
    };
    UILabel &rest = *layout->label1Remaining, *head = layout->label1Emphasize.Get();
    if (head) head->Object().SetActive(cut != first.npos);
    if (!head || cut == first.npos) {
        rest.SetText(lines[0]);
        place(rest, 0);
        return true;
    }
    head->SetText(first.substr(0, cut));
    rest.SetText(first.substr(cut + 2));
    // Measured only after both texts are set, since the widths depend on them.
    const float headWidth = head->PrintedSize().x, restWidth = rest.PrintedSize().x;
    // Centres the pair around x 0, taking each label as centred on its own x. With widths 60 and
    // 128 and a gap of 12, half is 100: the head goes to -70 and spans -100 to -40, the rest goes
    // to 36 and spans -28 to 100.
    const float half = (headWidth + layout->label1Gap + restWidth) / 2;
    place(*head, headWidth / 2 - half);
    place(rest, half - restWidth / 2);
    return true;
}

void Narration::Show(Type type, const String& msg, float fadeInTime, float fadeOutTime, float duration, Func<void()> onFinished) {
    if (!panel) panel = Object().Get<UIPanel>();
    const String words = Localizer::Contains(msg.View()) ? Localizer::LT(msg.View()) : msg;
    if (type != Type::Chapter) {
        if (labelMsg) labelMsg->SetText(words);
    } else if (!LayOutChapter(words)) {
        Hide();
        if (onFinished) onFinished();
        return;
    }
    UISoundTable::PlaySound(UISoundType::Narration);
    playing = GetWorld().Start(*this, Play(fadeInTime, fadeOutTime, duration, std::move(onFinished)));
}

Routine Narration::Play(float fadeInTime, float fadeOutTime, float duration, Func<void()> onFinished) {
    for (float time = 0, whole = fadeInTime + duration + fadeOutTime; time < whole; time += GetWorld().Clock().delta) {
        // The smaller of the two ramps wins, and the clamp makes the plateau between them. With
        // 0.5 in, 2 staying and 0.5 out, alpha is 0.5 at 0.25 and again at 2.75 seconds. A fade of
        // 0 counts as complete, which avoids dividing by zero.
        const float in = fadeInTime > 0 ? time / fadeInTime : 1, out = fadeOutTime > 0 ? (whole - time) / fadeOutTime : 1;
        if (panel) panel->SetAlpha(Clamp01(std::min(in, out)));
        co_await NextFrame();
    }
    Hide();
    if (onFinished) onFinished();
}

void Narration::Hide() {
    // The handle moves to a local first: a listener of HideEvent may despawn this object or hide
    // it again, so after the event no member is touched, and a nested call finds no routine to
    // stop.
    const RoutineHandle ends = std::exchange(playing, {});
    if (panel) panel->SetAlpha(0);
    HideEvent(*this);
    RoutineHandle(ends).Stop();
}

// ---- all of them ----

void NarrationManager::ShowEx(Narration::Type type, String customPrefabName, String msg, float fadeInTime, float fadeOutTime,
                              float duration, bool overUIScreenFade, Func<void()> onFinished) {
    // The old caption's callback runs inside this call, before the new one is spawned.
    Hide();
    // Only for the early exits: it refers to onFinished, which is moved away once the object is
    // ready.
    const auto over = [&onFinished] {
        if (onFinished) onFinished();
    };
    static constexpr const char* Names[] = {"UINarration", "UIStoryNarration", "UIChapterNarration"};
    String name = int(type) >= 0 && int(type) < 3 ? Names[int(type)] : "";
    if (type == Narration::Type::Custom) {
        // Only a null name is taken from the words: " Box : Hello" gives the template Box and the
        // words Hello. An empty name that isn't null stays empty, finds no prefab and ends the
        // request below.
        if (customPrefabName.IsNull()) {
            const size_t colon = msg.find(':');
            if (colon == msg.npos || colon == 0) return over();
            size_t first = 0, last = colon, rest = colon + 1;
            while (first < last && StringUtil::IsWhiteSpace(uint8_t(msg[first]))) ++first;
            while (last > first && StringUtil::IsWhiteSpace(uint8_t(msg[last - 1]))) --last;
            while (rest < msg.size() && uint8_t(msg[rest]) <= ' ') ++rest;
            customPrefabName = msg.View().substr(first, last - first);
            if (rest < msg.size()) msg = String(msg.View().substr(rest));
        }
        name = customPrefabName;
    }
    const Ptr<const Template> prefab = name.empty() ? nullptr : UILoader::LoadPrefab("Ui/Prefab/Narration/" + name);
    const UIScreenFade* cover = overUIScreenFade ? GetWorld().Find<UIScreenFade>() : nullptr;
    const Component* around = cover ? static_cast<const Component*>(cover) : ViewLoader::Instance().CurrentView();
    GameObject* object = prefab && around ? UISpawnPool::Spawn(prefab) : nullptr;
    if (!object) return over();
    object->SetParent(&around->Object(), true);
    // A pooled object may still carry the placement of its last use, so it is reset under its new
    // parent.
    object->SetLocalPosition({});
    object->SetLocalRotation({});
    object->SetLocalScale(1);
    VantorHelper::SetLayer(*object, around->Object().Layer());
    Narration* narration = object->Get<Narration>();
    if (!narration) {
        UISpawnPool::Despawn(object);
        return over();
    }
    // The current caption, its callback and the listener must be in place before Show, which may
    // hide a chapter without a fitting layout right within the call.
    _curNarration = narration;
    finished = std::move(onFinished);
    narration->HideEvent.Add(this, [this](Narration& hidden) {
        if (_curNarration != &hidden) return;
        _curNarration = nullptr;
        // The object goes back to the pool, so the listener is taken off; otherwise its next use
        // would carry it twice. The callback comes last, when _curNarration is already free, so it
        // may ask for another caption.
        hidden.HideEvent.RemoveAllOf(this);
        UISpawnPool::Despawn(&hidden.Object());
        if (const Func<void()> callback = std::exchange(finished, nullptr)) callback();
    });
    // No callback goes along: the routine calls its own only when it runs out, while HideEvent is
    // also raised when the caption is cut short.
    narration->Show(type, CutsceneDescTool::GetLocalizedMsg(msg), fadeInTime, fadeOutTime, duration, nullptr);
}

void NarrationManager::Hide() {
    if (_curNarration) _curNarration->Hide();
}

}  // namespace game
