#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UICamera;
class UIWidget;
}  // namespace engine

namespace game {

/// What comes by itself covers nothing that the player is about to press or reads, nor what has come before it: on each screen it lies at
/// the first of its places that is free, or in a gap of a crowded page, or where it covers the least, and goes on to another place only
/// when something comes to lie beneath it. It stays there while the alert around it moves.
///
/// What is said in passing covers no title and hangs over no popup's edge, if there is any other place. What may also be missed keeps off
/// popups and buttons altogether, rather lies on nobody's small print and cards, and isn't seen at all where nothing else is left. What
/// stays for long rather lies on no small print, either.
class UIQuietPlace : public Component {
    COMPONENT(UIQuietPlace, Component)
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    void Begin();
    void Settle(const UICamera& camera);
    bool IsCovered(const UICamera& camera) const;
    Vec2 MiddleOf(Vec2 place, Vec2 window) const;
    bool IsTaken(Vec2 middle) const;
    int CoveredButtons(Vec2 middle, const UICamera& camera) const;
    int CoveredWords(Vec2 middle) const;
    void ReadWords(const UICamera& camera);
    void KeepWhatStays();
    void ReadSheet(const UICamera& camera);
    bool IsForbidden(Vec2 middle) const;
    bool FindGap(const UICamera& camera);

    List<Vec2> places;  // the widget's upper left corner, as layouts count; on the left they follow that side of wide windows
    bool isInPassing = false, mayBeMissed = false, stays = false;
    Ref<UIWidget> widget;
    std::vector<Rect> words;       // where something is to be read or looked at, in units from the camera's upper left corner
    std::vector<Rect> titles;      // the largest of them
    std::vector<Rect> details;     // all of these, with small print and pictures
    std::vector<Rect> seenBefore;  // all words of the look before
    List<Vec2> ceded;              // to notices that came before it: nor does it hop there once those have gone
    Rect sheet;                    // of the popup on top
    Vec2 chosen;                   // one of its places
    Vec2 settled;                  // its middle there, in units from the camera's upper left corner
    int looks = 0;                 // since it was shown
    bool hasPlace = true;
    float sinceLook = 0;
};

}  // namespace game
