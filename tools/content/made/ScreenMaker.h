#pragma once

#include "tools/content/made/ClassReader.h"
#include "tools/content/made/PartPainter.h"
#include "tools/content/made/Scenes.h"

namespace content {

/// Makes the templates of all classes that are opened by name: views, their sub-screens, popups, and the entries of their lists.
class ScreenMaker {
public:
    /// With samples the screens show values, for photographs.
    ScreenMaker(const Brush& brush, MadeTemplates& made, PartPainter::Samples* samples = nullptr)
        : brush(brush), made(made), samples(samples) {}

    void MakeAll();
    void Make(const engine::ComponentType& type);

private:
    struct Screen;
    void MakeView(Screen& screen, Node::Component& self, const engine::Json& declared);
    void MakeEntries(Screen& screen);
    void PaintPages(Screen& screen, const PlanOptions& options);
    void PaintMore(Screen& screen, const PlanOptions& options);
    std::string SwitcherJson(Screen& screen, int source);
    void Bind(Screen& screen, int owner, const Node& ownerNode, const engine::ComponentType& ownerType, Node::Component& self);
    Shown Place(Screen& screen, int source);
    Shown FindPlace(Screen& screen, int source);
    Node::Component& ComponentFor(Screen& screen, int source, const Shown& shown);
    void FillList(Screen& screen, int source, Node::Component& list, const Shown& shown);
    void FillTabs(Screen& screen, int source, Node::Component& tabs);

    const Brush& brush;
    MadeTemplates& made;
    PartPainter::Samples* samples;
};

}  // namespace content
