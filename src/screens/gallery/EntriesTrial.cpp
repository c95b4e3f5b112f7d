// What fits for one hero or thing may not for the next: a page is looked at with each of them.

#include <fstream>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/app/Driver.h"
#include "engine/object/World.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UIToggle.h"
#include "screens/gallery/PageFaults.h"
#include "screens/gallery/Swiftly.h"
#include "screens/gallery/TrialButtons.h"
#include "screens/progress/UIAchievementAlert.h"
#include "ui/UIPopupBase.h"
#include "ui/UISource.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

class EntryReader {
public:
    explicit EntryReader(const std::string& file) : out(file, std::ios::app) { UIAchievementAlert::Suppress(ViewLoader::Instance()); }
    ~EntryReader() { UIAchievementAlert::Unsuppress(ViewLoader::Instance()); }

    bool GoesOn() {
        return Swiftly([this] {
            constexpr int Settling = 6;  // frames until all that a choice changes stands still
            return ++frame % Settling != 0 || ChooseNext() ? Settling : 0;
        });
    }

private:
    /// But for colours: what has just opened is hardly drawn yet.
    void Judge() {
        for (const std::string& fault : FaultsInSight())
            if (!fault.starts_with("pale") && told.insert(fault).second) out << InOneLine(fault) << std::endl;
    }
    bool ChooseNext() {
        if (next > 0) Judge();
        while (UIPopupBase::GetLastPopup() && UIPopupBase::GetLastPopup() != popup) UIPopupBase::GetLastPopup()->DestroyForcefully();
        if (UIPopupBase::GetLastPopup() != popup || ViewLoader::Instance().CurrentView() != view) return false;  // it has led away
        const std::vector<UIToggle*> entries = Entries();
        if (next < entries.size()) {
            entries[next++]->Set(true);
            return true;
        }
        // Long lists make the others as one comes near them.
        std::vector<UIScrollView*> scrolls;
        Page().GetAllInChildren(scrolls);
        for (UIScrollView* scroll : scrolls) scroll->SetDragAmount(1, 1);
        return std::exchange(counted, entries.size()) != entries.size();
    }
    const GameObject& Page() const { return popup ? popup->Object() : view->Object(); }
    std::vector<UIToggle*> Entries() const {
        std::vector<UIToggle*> toggles;
        Page().GetAllInChildren(toggles);
        std::erase_if(toggles, [](const UIToggle* toggle) {
            const GameObject& object = toggle->Object();
            return !toggle->IsActive() || !object.Get<UISourceBase>() || object.GetInParent<UITabString>() ||
                   object.GetInParent<UITabInt>();
        });
        return toggles;
    }

    std::ofstream out;
    const UIPopupBase* popup = UIPopupBase::GetLastPopup();
    const ViewBase* view = ViewLoader::Instance().CurrentView();
    std::set<std::string> told;
    size_t next = 0, counted = 0;
    int frame = 0;
};

/// entries FILE: chooses each entry of all lists on the page in sight, one after the other, and adds to the file what FaultsInSight tells
/// of it. What opens is closed again.
const DriverStep entries("entries", [](const std::vector<std::string>& words) {
    return HasEnded<EntryReader>([&words](auto& reader) { reader.emplace(words.at(1)); });
});

}  // namespace
}  // namespace game
