#include "ui/UILabelTwin.h"

#include "engine/object/Members.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "ui/resource/PriceLook.h"

namespace game {

MEMBERS(UILabelTwin, of)

void UILabelTwin::OnLateUpdate() {
    UILabel* label = Object().Get<UILabel>();
    if (!label || !of || of->Text() == said) return;
    said = of->Text();
    if (!own) own = label->GetColor();
    // A sum that can't be paid brings its red along, which is for a bright button and drowns on a grey one.
    const String plain = StripMarkup(said.View());
    label->SetText(plain);
    label->SetColor(plain == said ? *own : UnpaidColor(*own));
}

}  // namespace game
