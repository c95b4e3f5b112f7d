#pragma once

#include "account/social/GameNotice.h"
#include "ui/UIAlert.h"

namespace engine {
class UITween;
}

namespace game {

/// A line that stands still where it fits, and else runs through from the right, again and again.
class UINoticeSlide : public Component {
    COMPONENT(UINoticeSlide, Component)
public:
    void Play(const String& text);

private:
    float noticeSlidePixelsPerSecond = 50;
    Ref<UIPanel> noticeSlidePanel;  // which cuts it off
    Ref<UILabel> noticeSlideLabel, noticeFixedLabel;
    Ref<UITween> noticeSlideTween;
};

/// A strip over everything with a notice that counts for a while: the servers will go down at noon.
class UINoticeAlert : public Component {
    COMPONENT(UINoticeAlert, Component)
public:
    /// The same notice again changes nothing; none takes the strip away.
    static void Show(const Ptr<SDK::GameNotice>& notice);
    static void Close();

private:
    Ref<UINoticeSlide> slide;
    String _text;
};

/// A notice that each device shows once, for as long as it needs to be read.
class UINoticeAlertOnce : public UIAlertBase {
    COMPONENT(UINoticeAlertOnce, UIAlertBase)
public:
    /// Shows it unless it has been seen here.
    static void Show(const Ptr<SDK::GameNotice>& notice);
    static void Close();

    /// The last one seen, kept on the device. Null when there was none.
    static Ptr<SDK::GameNotice> Load();
    static void Save(const SDK::GameNotice& notice);

protected:
    void OnUpdate() override;

private:
    void Begin(const SDK::GameNotice& notice);
    void PlayAlertType();
    void OnPlayFinish();

    bool useAlertType = true;             // it pops up, instead of running through
    bool alertPlayTweenOnlyOnce = false;  // it then counts as seen, whatever the time
    float noticeKeepTime = 12;
    Ref<UILabel> alertLabel;
    Ref<UINoticeSlide> slide;
    Ptr<SDK::GameNotice> _notice;
    String _text;
};

}  // namespace game
