#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Component.h"

class ScrollView;

// A long list in a scroll view: only the rows that can be seen exist, and are filled anew as they come into sight.
// Rows are copies of hidden models in the content, "cell" unless `kind` names another.
class RecyclingList : public Component {
public:
    void OnCreate() override;

    // What shows an entry; set it before the count.
    std::function<void(int index, Object& cell)> fill;
    std::function<std::string(int index)> kind;
    std::function<float(int index)> length;  // along the list; the model's own without it

    // Also before the list is shown for the first time: its rows come then.
    void SetCount(int count);
    int Count() const { return m_count; }
    // Fills all visible rows again; each stays with its entry.
    void Refresh();
    void ScrollTo(int index, float seconds = 0);
    // The scroll view's offset with which this place along the list stands in the window's middle.
    float OffsetOf(float along) const;
    // The visible cell of an entry, or none.
    Object* CellOf(int index) const;

    int columns = 1;
    float gap = 0;
    float margin = 0;  // before the first and after the last row
    bool upwards = false;  // the first row is the lowest; each stands before the one above it
    float reach = 0;       // how far something hangs out of a row, which has to be there before its row can be seen

private:
    struct Row {
        Ref<Object> cell;
        std::string kind;
    };
    Sought<Object> Model(const std::string& kind) const;
    std::string KindOf(int index) const { return kind ? kind(index) : "cell"; }
    void Measure();
    void ShowVisible(bool fillAgain);
    // A cell for an entry: the one it has, a spare one or a new copy.
    Object* CellFor(int index);
    void Place(int index, Object& cell);
    void Release(int index);
    // Where the window begins, along the list.
    float Seen() const;
    void Stack() const;

    Ref<ScrollView> m_scroll;
    Ref<Object> m_content;
    int m_count = 0;
    int m_first = 0;  // asked for before the list was shown
    bool m_measuring = false;
    std::vector<float> m_starts;  // of the lines, and the end of the last
    std::map<int, Row> m_shown;
    std::map<std::string, std::vector<Ref<Object>>> m_spare;
};
