/*
 * Play cuts a text into lines and starts a routine that takes them from _texts one by one, makes a
 * label for each and enters it in _labels. OnUpdate moves these labels toward the end of the range
 * and hands those that arrive to FadeOut, whose tween carries them on and destroys them. Lines
 * still moving read the shared _param, so a new Play changes their speed and goal too.
 */
#include "ui/UIScrollingText.h"

#include <algorithm>
#include <cmath>

#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "ui/UILoader.h"
#include "ui/ViewRoot.h"

namespace game {

MEMBERS(UIScrollingText, textPrefab)

UIScrollingText* UIScrollingText::Instance() {
    static PerWorld<Ref<UIScrollingText>> instance;
    if (instance && !instance->IsDying()) return instance.Get();
    GameObject* object = UILoader::Instantiate("UI/Prefab/ScrollingText/UIScrollingText");
    if (!object) return nullptr;
    if (ViewRoot* root = ViewRoot::Instance()) object->SetParent(&root->Object(), true);
    VantorHelper::SetLayer(*object, LayerUi);
    instance = object->Get<UIScrollingText>();
    return instance.Get();
}

void UIScrollingText::Play(const Param& param) {
    _param = param;
    _texts.clear();
    std::string line;
    for (size_t i = 0; i < param.text.size(); ++i) {
        const std::string_view rest = param.text.View().substr(i);
        // A break is CR LF, a lone LF, or a backslash and an n written out. In "one", CR LF, "two"
        // the pair is found at 3, i becomes 4, and the loop goes on at 5 with the "t".
        const bool isPair = rest.starts_with("\r\n") || rest.starts_with("\\n");
        if (!isPair && rest[0] != '\n') {
            line += rest[0];
            continue;
        }
        i += isPair;
        _texts.push_back(std::exchange(line, {}));
    }
    // The last line has no break after it. Empty lines are kept as well and take their turn, which
    // leaves a gap between the others.
    _texts.push_back(line);
    // Two routines would both take lines from the same list, so the old one must stop first.
    spawning.Stop();
    spawning = GetWorld().Start(*this, Spawn());
}

Routine UIScrollingText::Spawn() {
    while (!_texts.empty() && textPrefab) {
        const String text = _texts.front();
        _texts.erase(_texts.begin());
        GameObject& object = textPrefab->Instantiate(GetWorld(), &Object());
        VantorHelper::SetLayer(object, Object().Layer());
        object.SetLocalPosition({0, _param.range.x, 0});
        if (UILabel* label = object.Get<UILabel>()) {
            label->SetText(text);
            label->SetAlpha(0);
            _labels.push_back(label);
            GetWorld().GetTweens().Run(label, 0, 1, {.seconds = _param.fadeInTime}, [label](float alpha) { label->SetAlpha(alpha); });
        }
        // The delay and the speed together set the distance between lines: 1 second at 50 units a
        // second puts them 50 apart.
        co_await Seconds(_param.spawnDelay);
    }
}

void UIScrollingText::OnUpdate() {
    const float step = GetWorld().Clock().delta * _param.scrollSpeed;
    // Runs backwards, because erasing an entry shifts those behind it.
    for (size_t i = _labels.size(); i-- > 0;) {
        if (UILabel* label = _labels[i].Get()) {
            Vec3 at = label->Object().LocalPosition();
            // The clamp works for ranges that go up or down and never overshoots: with 3 units
            // left and a step of 5 the line moves 3.
            at.y += std::clamp(_param.range.y - at.y, -step, step);
            label->Object().SetLocalPosition(at);
            if (std::abs(at.y - _param.range.y) > 0.01f) continue;
            FadeOut(*label);
        }
        _labels.erase(_labels.begin() + ptrdiff_t(i));
    }
}

/// It goes on moving while it fades.
void UIScrollingText::FadeOut(UILabel& label) {
    const float speed = _param.range.y >= _param.range.x ? _param.scrollSpeed : -_param.scrollSpeed, seconds = _param.fadeOutTime;
    const float from = label.Object().LocalPosition().y;
    // A fade-in may still be running on a short range; both tweens would set the alpha.
    GetWorld().GetTweens().CancelAllOf(&label);
    GetWorld().GetTweens().Run(&label, 1, 0, {.seconds = seconds, .done = [gone = Ref<GameObject>(&label.Object())] { gone->Destroy(); }},
                               [&label, from, speed, seconds](float alpha) {
        // The label has left _labels, so this tween alone moves it now. At speed 50 over 1 second
        // it stands 25 units past its start at alpha 0.5, and 50 when it is gone.
        label.SetAlpha(alpha);
        label.Object().SetLocalPosition({0, from + speed * seconds * (1 - alpha), 0});
    });
}

}  // namespace game
