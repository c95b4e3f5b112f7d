#pragma once

#include "data/tables/SoundTables.h"
#include "engine/object/GameObject.h"
#include "screens/lesson/TutorialManager.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
struct UIBounds;
}  // namespace engine

namespace game {

class Character;
class SoundHandle;
class UIModelViewer;

/// In which lessons talk: somebody small stands in a corner and says one thing after the other, until the player has tapped through them.
///
/// What is said comes with tags between angle brackets:
///
///     <Left><$Text_Tutorial_CampEnter_1><Race_25036><Anim_victory1>
///
/// `$` names the words, which are also the recording unless `<Audio_key>` names another. `<Left>`: who speaks stands there, with `<Top>`
/// above; usually at the right, and in another corner where something lies there that is pointed at. `<Race_>`: somebody else than the
/// companion. `<Anim_>`: how he stands. `<Prefab_Name>` lays a template over the box until `</Prefab>`. `<idName>`, also within the words,
/// is the company's name. After `<Points>` the words stay while a thing is pointed at.
class UITutorialDialog : public Component {
    COMPONENT(UITutorialDialog, Component)
public:
    /// Where somebody stands and speaks.
    struct Side {
        Ref<GameObject> root, words, tail, arrow;
        Ref<UILabel> labelActorName, labelMsg;
        Ref<UIModelViewer> modelViewer;
        static const RecordType Type;
    };

    /// Made when it is first needed, and gone with its scene. Null without a template.
    static UITutorialDialog* Instance();
    static bool HasInstance();

    bool IsShowing() const { return _isShowing; }
    /// While it shows, it goes on with what it has.
    void Show(const List<String>& msgs, Func<void()> endCallback);
    void Hide();
    /// All of the message at once, or the next one.
    void Next();
    /// Something is pointed at: nothing else is lit, and the lesson can still be skipped.
    void AccompanyGuide(bool guided);
    /// Neither the way out of the lesson nor whoever speaks lies over what is lit, nor over the arrow at it and its string. Both are
    /// measured below the layer of popups.
    void LeaveRoomFor(const UIBounds& lit, const UIBounds& withArrow);
    /// The lesson is over.
    void End();

    void OnClick() { Next(); }
    void OnSkipBtn();

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override { ShowDoubles(); }
    void OnDestroy() override;

private:
    enum ModelLocation { Left, Right };
    struct Message {
        String text, voiceKey = Empty, pose = "nstay1", decoration;
        int32_t race;
        ModelLocation location = Right;
        bool isTop = false, points = false, endsDecoration = false;
    };
    struct Corner {
        int side = Right;
        bool isTop = false;
    };
    /// Who speaks goes there with his words.
    void StandIn(Corner corner);
    UIBounds PlaceIn(Corner corner) const;
    void MoveAside(const UIBounds& lit, const UIBounds& withArrow);
    static Message ProcessMsg(std::string_view msg);
    static String ParseLocalizeKey(std::string_view msg, Message& message);
    void SetMsg();
    void ShowSpeaker(UIModelViewer& viewer, const Message& message);
    /// Who speaks here doesn't stand on the page behind at the same time.
    void HideDoubles(int32_t race);
    void ShowDoubles();
    void OnTypeWriteFinished();
    void RemoveDecoration();
    void StopSounds();
    void SetTouchable(bool touchable);

    // Set by the template.
    List<Ptr<Side>> sides;  // by ModelLocation
    Ref<GameObject> shade, touch, skip;
    Ptr<UISwitcherByBool> switcherSkippable;
    UISoundType closeSound = UISoundType::ClickSub_4;

    static inline PerWorld<Ref<UITutorialDialog>> _instance;
    List<String> _msgs;
    size_t _curIdx = 0;
    Func<void()> _endCallback;
    Ptr<Side> _side;
    Message _message;
    Corner _corner;
    std::optional<Vec3> skipPlace;  // in the corner of the words
    bool _isShowing = false, _waitForMoveToNextPage = false, points = false, isGuided = false;
    List<Ref<Character>> doubles;
    Ref<GameObject> _prefabInstance;
    Ptr<SoundHandle> _voiceHandle;
    InputRelease input;

    friend class TutorialDialogTest;
};

}  // namespace game
