#pragma once

#include "engine/ui/UIPanel.h"
#include "showcase/CampCharacterMaker.h"

namespace engine {
class UISolids;
class UISprite;
}  // namespace engine

namespace game {

struct SpeechModelAnimationConfig;

/// A live hero or monster inside a screen, framed by the widget that it sits on.
///
///     viewer->SetActorRaceType(hero->race, hero->costume).Refresh();
///
/// It stands among the widgets, seen straight on: distance and field of view only say how large it is. In a layout:
/// {"panel": "viewer", "width": 300, "height": 400, "with": {"UIWidget": {"width": 300, "height": 400}}, "stack": []}.
class UIModelViewer : public Component {
    COMPONENT(UIModelViewer, Component)
public:
    enum class CamPosType : int32_t { Manual, Auto };  // framed by the members below, or by a row of ActorCameraConfigTable

    UIModelViewer& SetActorRaceType(int32_t race, int32_t costume);
    UIModelViewer& SetActorScale(float scale);
    UIModelViewer& UseOriginalScale();
    int32_t GetActorRaceType() const { return _actorRaceType; }
    void SetNullActionSystem(bool value) { _useNullActionSystem = value; }
    /// Once, when the model stands there.
    void SetOnLoadCallback(Func<void()> callback) { _onLoad = std::move(callback); }

    void Refresh() {
        if (syncRefresh) RefreshInternal();
    }
    void RefreshInternal();
    Character* GetCharacter() const { return _character.Get(); }  // null while none is shown

    void SetSpeechModelAnimationConfig(const SpeechModelAnimationConfig& config);
    void SetActorCameraConfig(const String& name);
    /// Between the framing of its table's row (0) and that of the row `campActorTableZoomInConfigName` (1).
    void UseZoom(float rate);
    void ChangeCharacterState(const String& stateName);
    void ChangeCharacterFacial(const String& name);  // empty: the face that he always has
    void ShowSideKicks(bool on);
    void RotateModel(float rotation, bool absolute);
    void SetColor(Color color);
    void SetGrayscale(bool value);

    float BodyHeight() const { return _tall * (_useOriginalScale ? 1 : _actorScale); }  // of who is shown

    static UIModelViewer* FindModelViewerByActor(const IActor& actor);

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override { Reset(); }
    void OnLateUpdate() override;

private:
    void Reset();
    void ResetAnimation();
    void Measure();
    void Place();
    Rect Shown(Rect seen) const;
    struct Framing {
        Vec3 middle;   // of what is seen, from the feet
        float height;  // of what is seen, in the model's units
        float turn, pitch;
        bool isWhole = false;  // nothing is to be cut off
    };
    Framing Frame() const;
    Framing FrameOf(std::string_view table) const;
    Rect Window() const;

    CamPosType camPosType = CamPosType::Manual;
    float pitch = 0, distance = 0, width = 0, height = 0;
    float modelRotation = 0;
    bool autoFit = false;  // so is a framing without a distance
    String campActorTableConfigName = "Default", campActorTableZoomInConfigName = Empty;
    float fov = 60;
    int32_t defaultActorType = 0;
    bool forceNormalState = false;
    String actorAnimationStateName = "nstay1";
    float actorAnimationSpeed = 1, actorAnimationNormalizedTime = 0;
    String actorFacialName = Empty;
    bool useFloorClipPlane = false;  // what of him lies below his feet isn't seen
    bool syncRefresh = true;         // false: only RefreshInternal shows somebody
    CampActorCreateType campActorCreateType = CampActorCreateType::Default;

    int32_t _actorRaceType = -1, _actorCostumeType = 0;  // -1: nobody said who
    bool _useNullActionSystem = false, _useOriginalScale = false;
    float _actorScale = 1, _zoomRate = 0;
    Color _color{1, 1, 1, 1};
    Func<void()> _onLoad;
    Ref<GameObject> _root;
    Ref<UIPanel> _panel;
    Ref<UISprite> _shadow;  // without it everybody would float
    Ref<Character> _character;
    float _tall = 0, _wide = 0;  // his size, and how far he reaches from the middle
};
const EnumType* EnumNames(const UIModelViewer::CamPosType*);

}  // namespace game
