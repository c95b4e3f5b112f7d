/*
 * Gives sample data to the controls of a scene when it starts, and changes some of them afterwards
 * through the methods listed in METHODS. The controls come in as references, and each is checked
 * before use, so a scene may leave some out. Health, count and notice number live in the component
 * and last as long as it does. Notices take another way: they go to the shared BroadcastNotices,
 * as if they had been received.
 */
#include "core/TimeUtil.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/social/BroadcastNotices.h"
#include "ui/UIAnimatedSlider.h"
#include "ui/UIGridTable.h"
#include "ui/UINpcSpeech.h"
#include "ui/UINumberCounter.h"
#include "ui/UIPlanTimeRangeList.h"
#include "ui/UIPopupBase.h"
#include "ui/UIScrollingText.h"
#include "ui/UITab.h"

namespace game {

/// Feeds the scene "Components", in which everybody who builds a screen can try what screens are put together from.
class ComponentGallery : public Component {
    COMPONENT(ComponentGallery, Component)
public:
    // Goes from 1 to about 0.7, 0.4 and 0.1, and from there back to 1. The limit of 0.2 lies well
    // between two steps, so rounding doesn't matter.
    void Strike() {
        _health = _health < 0.2f ? 1 : _health - 0.3f;
        if (health) health->SetValue(_health);
    }
    void CountOne() {
        if (count) count->SetText(std::to_string(++_count));
    }
    void ShowThings() { UIPopupBase::Show<UIPopupBase>("Ui/Popup/ResourceGalleryPopup"); }
    void SayWhile() {
        Say(SDK::GameNotice::Scrolling, "The lamps go out for a quarter of an hour at noon. Please be home by then, and mind the step.");
    }
    void SayOnce() { Say(SDK::GameNotice::Once, "The mill is open again.//{6}"); }

protected:
    void OnStart() override {
        FillTable();
        // The validator turns down only the tab "Later", to show a tab that can't be chosen.
        if (tabs) tabs->validator = [](const String& tab) { return !(tab == "Later"); };
        if (health) health->SetValue(_health);
        if (speech) speech->Begin("The lamp went out at the mill. Nobody knows who has the matches, but the fox was seen with a full bag.");
        if (counter) {
            counter->sequences = UINumberCounterUtil::BuildLevelChangeSequences(3, 120, 400, 4, 260, 600, 0.5f, "{0:N0} / {1:N0}", 3);
            counter->Play();
        }
        FillHours();
        UIScrollingText::Param lines;
        lines.range = {-330, -250};
        lines.scrollSpeed = 30;
        lines.text = "Lines rise\none after another\nand fade";
        if (UIScrollingText* text = UIScrollingText::Instance()) {
            text->Object().SetParent(&Object(), true);  // there is no view here
            text->Play(lines);
        }
    }

private:
    void Say(SDK::GameNotice::Kind kind, const char* text) {
        const auto notice = std::make_shared<SDK::GameNotice>();
        notice->type = kind;
        notice->msg = text;
        notice->active = true;
        // Both kinds of notice share this number, so the same text said twice still goes out under
        // a new one.
        notice->revId = ++_said;
        BroadcastNotices::Instance().Receive({notice});
    }
    /// Mornings, evenings until midnight, and the hour that it is.
    void FillHours() {
        constexpr int64_t Hour = 3600000;
        // Read once, so that the hour and the midnight below belong to the same day.
        const DateTime now = TimeUtil::GetCurrentServerDateTime();
        List<Ptr<PlanTimeRangeSchema>> ranges = Empty;
        // Hours of the day, neither sorted nor kept apart: at 7 the last range, 7 to 8, lies
        // within the first. At 23 it ends at 24, the next midnight.
        for (const auto& [from, to] : {std::pair{6, 9}, {20, 24}, {now.Hour(), now.Hour() + 1}}) {
            const int64_t midnight = TimeUtil::ConvertServerDateTimeToTick(now.Midnight());
            // Ticks are milliseconds: 6 to 9 becomes midnight + 21,600,000 to midnight +
            // 32,400,000.
            ranges.push_back(std::make_shared<PlanTimeRangeSchema>(PlanTimeRangeSchema{midnight + from * Hour, midnight + to * Hour}));
        }
        if (hours) hours->SetSourceList(ranges).Renew();
    }
    void FillTable() {
        if (!table) return;
        List<UIGridTableColumn> columns = Empty;
        for (const char* name : {"Hero", "Level", "Strikes", "Damage", "Healing", "Share"}) {
            UIGridTableColumn& column = columns.emplace_back();
            column.name = name;
            column.headerPrefab = LoadAsset<const Template>("ui/prefab/TableHeader");
            column.cellPrefab = LoadAsset<const Template>("ui/prefab/TableCell");
            // The new column is already counted, so size 1 is "Hero", which is wider and has no
            // number format, and size 6 is "Share", shown in percent.
            column.fixedWidth = columns.size() == 1 ? 110 : 96;
            if (columns.size() == 6) column.fmt = "{0:P0}";
            else if (columns.size() > 1) column.fmt = "{0:N0}";
        }
        table->SetHeaders(columns);
        List<UIGridTable::Row> rows = Empty;
        int32_t number = 7;
        for (const char* name : {"Tallo", "Linsa", "Fletta", "Otto", "Mirra", "Hob", "Wick", "Senna"}) {
            // Looks like chance but is the same in each run. 1009 is prime, so the number stays
            // between 1 and 1008. Tallo gets 7 * 37 = 259: level 259 % 60 + 1 = 20, damage 29,267,
            // healing 1,813 and a share of about 26 percent.
            number = number * 37 % 1009;
            // The values stand in the order of the columns above; a new column needs a value here,
            // too.
            rows.push_back({String(name), number % 60 + 1, number, number * 113, number * 7 % 5000, float(number) / 1009});
        }
        table->SetRowDatas(rows);
        table->Renew();
    }

    Ref<UIGridTable> table;
    Ref<UINumberCounter> counter;
    Ref<UIAnimatedSlider> health;
    Ref<UINpcSpeech> speech;
    Ref<UILabel> count;
    Ref<UITabString> tabs;
    Ref<UIPlanTimeRangeList> hours;
    float _health = 1;
    int _count = 0, _said = 0;
};

// Lists the references only; _health, _count and _said are left out, as they change while the
// scene runs.
MEMBERS(ComponentGallery, table, counter, health, speech, count, tabs, hours)
METHODS(ComponentGallery, Strike, CountOne, SayWhile, SayOnce, ShowThings)

}  // namespace game
