#pragma once

#include <algorithm>
#include <cmath>

#include "tools/content/made/Plan.h"

namespace content::made {

inline constexpr double Gap = 16;
inline constexpr const char* Arrow = " → ";

inline int Rounded(double value) { return int(std::floor(value + 0.5)); }
inline int Floor(double value) { return int(std::floor(value)); }
inline int Ceil(double value) { return int(std::ceil(value)); }

inline bool Has(const Words& words, std::string_view word) { return std::find(words.begin(), words.end(), word) != words.end(); }
template <class List, class Test>
bool Any(const List& items, Test test) {
    return std::any_of(items.begin(), items.end(), test);
}
template <class List, class Test>
bool All(const List& items, Test test) {
    return std::all_of(items.begin(), items.end(), test);
}
template <class List, class Size>
double Sum(const List& items, double start, Size size) {
    for (const auto& item : items) start += size(item);
    return start;
}
template <class List, class Size>
double Largest(const List& items, Size size) {
    double largest = -1e9;
    for (const auto& item : items) largest = std::max(largest, double(size(item)));
    return largest;
}

/// One screen while it is laid out. Works from the outside in: heading, actions and tabs take their room from the area, the content
/// gets what is left.
class Planner {
public:
    Planner(const Declaration& declaration, const PlanOptions& options)
        : declaration(declaration),
          options(options),
          reader(options.text),
          isTall(options.width < options.height * 1.2),
          isPopup(declaration.isPopup),
          windowWidth(options.width),
          windowHeight(options.height),
          margin(std::max(options.safe, options.width < 1000 ? 16 : 24)) {}

    std::vector<Part> Run();
    std::deque<Item> TakeItems() { return reader.TakeItems(); }

private:
    using PagePart = Item::Part;
    using Content = std::vector<const Item*>;

    // ---- putting down ----
    Part& Put(PartKind kind, double x, double y, double w, double h, const Item* item = nullptr);
    int OpenView(double x, double y, double w, double h, double full);
    double Width(std::string_view text, int size, Face face) const { return options.measure(text, size, face); }
    FittedText Fitted(std::string_view text, double width, std::initializer_list<int> sizes, Face face, int lines) const {
        return Fit(text, width, sizes, face, lines, options.measure);
    }
    std::string KeyText(std::string_view key) const {
        const std::string text = reader.Translated(key);
        return text.empty() ? Say(WordsOf(key)) : text;
    }

    // ---- small parts: each knows its height ----
    int ButtonWidth(const Item& button) const;
    Part& PutButton(const Item& button, std::string_view look, double x, double y, double w, double h);
    static std::string FactText(const Item& fact);
    bool FactNeedsTwoLines(const Item& fact, double width) const;
    bool GaugeNeedsTwoLines(const Item& gauge, double width) const;
    int StripRows(const Item& list, double width) const;
    double HeightOf(const Item& item, double width) const;
    void PutItem(const Item& item, double x, double y, double w, double h);
    double PutTabs(const Item& tabs, double x, double y, double w, const char* form);

    // ---- a page of them ----
    static bool IsAlone(const Item* item);  // takes the whole width
    static std::vector<Content> Lines(const Content& content, int columns);
    static double GapAfter(const Content& line);
    double FlowHeight(const Content& content, double width, int columns) const;
    double Flow(const Content& content, double x, double y, double width, int columns);
    void Column(const Content& content, double x, double y, double w, double h, int columns);
    const Item* As(const Item& item, PagePart part) {
        Item* copy = reader.Copy(item);
        copy->part = part;
        return copy;
    }
    Content PaperOf(Groups& groups, bool inPanel);

    // ---- lists ----
    std::string ListLook(const Item& list);
    static bool HasPrices(const Item& list);
    bool IsShortStrip(const Item& list) { return ListLook(list) == "tiles" && list.Count() > 0 && list.Count() <= 8 && !HasPrices(list); }
    PlannedCell Row(const Item& list, int width);
    void PutList(const Item& list, double x, double y, double w, double h, double side);
    double WantedHeight(const Item& list, double width);
    struct Strip {
        std::vector<std::pair<const Item*, double>> lists;  // with the width that each needs
        double sum = 0, side = 0, height = 0;
    };
    struct Arrangement {
        Content large;
        std::vector<Strip> strips;
        double stripsHeight = 0;
    };
    Arrangement Arrange(const Content& lists, double width);
    static bool StandBeside(size_t count, double w, double h);
    double ListsHeight(const Content& lists, double width);
    void PutLists(const Content& lists, double x, double y, double w, double h);

    // ---- whole screens, step by step ----
    void ReadMembers();
    void PutSmallPopup();
    void PutLargePopup();
    void PutHeading();
    void SortContent();
    void ChooseSheetWidth();
    void PutActions();
    void PutSwitchesBesideActions(double left, double right);
    double NoteWidth(const Item& note) const;
    void PutNote(const Item& note, double x, double y, double w, double h);
    void PutLeftNotes();
    void PutPageTabs();
    void PutSheet(size_t firstTab);
    void PutPageBesideLists();
    void PutPageAboveLists();
    static PlannedCell DoorCell(int count, double w, double h);
    void PutDoors();

    const Declaration& declaration;
    const PlanOptions& options;
    MemberReader reader;
    const bool isTall, isPopup;
    const double windowWidth, windowHeight, margin;

    std::vector<Part> parts;
    Groups groups;
    std::string title, titleSign;
    int openView = 0, viewCount = 0;

    Content paper;               // all that is read
    Content content, notes;      // of it: on the page, and beside buttons or title
    Content lists, doors;        // doors: many buttons where there is nothing to list
    bool hasSigns = true;        // facts have signs
    bool hasOnlyStrips = false;  // every list is a short strip of tiles
    bool isSheet = false;        // one sheet in the middle, no lists
    bool isSingleList = false;   // a list alone
    bool isBand = false;         // little to read stands above a popup's lists
    int bandColumns = 1;

    // What the content may still take.
    double areaX = 0, areaY = 0, areaWidth = 0, areaBottom = 0;
    double sheetX = 0, sheetWidth = 0, pictureWidth = 0;  // pictureWidth: beside the sheet's texts
    int sheetColumns = 1;
    double headingEnd = 0, moneyWidth = 0;
};

}  // namespace content::made
