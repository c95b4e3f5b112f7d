#pragma once

#include "core/Singleton.h"
#include "engine/base/Dict.h"
#include "engine/object/Event.h"
#include "engine/object/Template.h"

namespace engine {
class UILabel;
class UIPanel;
}  // namespace engine

namespace game {

/// A caption that fades in over the screen, stays for a while and fades out: a line of the tale, a letter, a chapter's title.
class Narration : public Component {
    COMPONENT(Narration, Component)
public:
    enum class Type : int32_t { Normal, Letter, Chapter, Custom };

    /// How a chapter's title of one line, or of more, is laid out.
    struct ChapterConfig {
        bool singleLine = false;
        Ref<GameObject> configRoot;
        Ref<UILabel> label1Emphasize, label1Remaining;  // "Chapter 3::Black thread"
        float label1Gap = 12;
        Ref<UILabel> label2;
        static const RecordType Type;
    };

    /// Words, or their key. `onFinished` hears when it has faded out.
    void Show(Type type, const String& msg, float fadeInTime, float fadeOutTime, float duration, Func<void()> onFinished);
    void Hide();
    Event<Narration&> HideEvent;

private:
    Routine Play(float fadeInTime, float fadeOutTime, float duration, Func<void()> onFinished);
    bool LayOutChapter(const String& msg);

    Ref<UIPanel> panel;
    Ref<UILabel> labelMsg;
    List<Ptr<ChapterConfig>> chapterConfigs;
    RoutineHandle playing;
};
const EnumType* EnumNames(const Narration::Type*);

/// Shows one at a time.
class NarrationManager : public Component, public Singleton<NarrationManager> {
    COMPONENT(NarrationManager, Component)
public:
    static constexpr const char* ObjectName = "~NarrationManager";

    void Show(Narration::Type type, const String& customPrefabName, const String& msg, float fadeInTime, float fadeOutTime, float duration,
              Func<void()> onFinished) {
        ShowEx(type, customPrefabName, msg, fadeInTime, fadeOutTime, duration, false, std::move(onFinished));
    }
    /// A custom one stands in the template of that name, or of what stands before a colon in its words. One that can't be shown is over at
    /// once; one that another replaces, too.
    void ShowEx(Narration::Type type, String customPrefabName, String msg, float fadeInTime, float fadeOutTime, float duration,
                bool overUIScreenFade, Func<void()> onFinished);
    void Hide();

private:
    Ref<Narration> _curNarration;
    Func<void()> finished;
};

}  // namespace game
