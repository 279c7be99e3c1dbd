/*
 * Shows a long list with a few cells that are used again and again. A new count lays out the
 * starts of all lines and the content's length; then each move of the scroll view looks up which
 * lines are in sight, releases the cells that left and takes spare or new ones for those that
 * came. Placing, looking up and scrolling all read the measured starts, so measuring has to come
 * first.
 */
#include "engine/widgets/RecyclingList.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/widgets/ScrollView.h"

COMPONENT(RecyclingList, Component, Refresh);
SETTINGS(RecyclingList, columns, gap, margin, upwards, reach);

void RecyclingList::OnCreate() {
    m_scroll = Owner().GetUp<ScrollView>();
    m_content = m_scroll ? m_scroll->Content() : nullptr;
    if (!m_content)
        return;
    for (Object* model : m_content->Children())
        model->SetActive(false);
    m_scroll->moved.Listen(this, [this] {
        if (!m_measuring)
            ShowVisible(false);
    });
    SetCount(m_count);
    ScrollTo(m_first);
}

Sought<Object> RecyclingList::Model(const std::string& kind) const { return m_content ? m_content->Find(kind) : nullptr; }

// Sums up the line starts, one more than there are lines. With margin 10, gap 5 and three entries
// of 100 in one column they are 10, 115, 220 and 325, and the content becomes 325 - 5 + 10 = 330
// long, as no gap follows the last line.
void RecyclingList::Measure() {
    m_starts = {margin};
    bool across = m_scroll->horizontal;
    for (int first = 0; first < m_count; first += columns) {
        float longest = 0;
        for (int i = first; i < std::min(m_count, first + columns); ++i) {
            auto model = Model(KindOf(i));
            longest = std::max(longest, length ? length(i) : model ? (across ? model->Size().x : model->Size().y) : 0);
        }
        m_starts.push_back(m_starts.back() + longest + gap);
    }
    float whole = m_starts.back() - (m_count ? gap : 0) + margin;
    Vec2 size = m_content->Size();
    // A new size may make the scroll view signal a move. It is ignored here, because SetCount
    // fills all visible rows right afterwards.
    m_measuring = true;
    m_content->SetSize(across ? Vec2(whole, size.y) : Vec2(size.x, whole));
    m_measuring = false;
}

void RecyclingList::SetCount(int count) {
    m_count = std::max(0, count);
    if (!m_content)
        return;
    Measure();
    Refresh();
}

void RecyclingList::Refresh() { ShowVisible(true); }

void RecyclingList::Release(int index) {
    Row row = m_shown[index];
    m_shown.erase(index);
    if (!row.cell)
        return;
    row.cell->SetActive(false);
    m_spare[row.kind].push_back(row.cell);
}

Object* RecyclingList::CellFor(int index) {
    std::string name = KindOf(index);
    if (auto row = m_shown.find(index); row != m_shown.end()) {
        if (row->second.cell && row->second.kind == name)
            return row->second.cell;
        Release(index);
    }
    auto model = Model(name);
    if (!model)
        return nullptr;
    auto& spare = m_spare[name];
    Ref<Object> cell;
    // Spare cells may be gone by now; empty references are dropped until a living one turns up.
    while (!cell && !spare.empty()) {
        cell = spare.back();
        spare.pop_back();
    }
    if (!cell)
        cell = model->Copy(m_content);
    m_shown[index] = {cell, name};
    cell->SetName(std::to_string(index));
    return cell;
}

void RecyclingList::Place(int index, Object& cell) {
    bool across = m_scroll->horizontal;
    Rect box = m_content->Box(), own = cell.Box();
    float start = m_starts[size_t(index / columns)];
    float slot = (across ? box.h : box.w) / float(columns);
    float middle = slot * (float(index % columns) + 0.5f);
    Vec2 corner = across ? Vec2(box.x + start, box.y + box.h - middle - own.h / 2)
                         : Vec2(box.x + middle - own.w / 2, box.y + (upwards ? start : box.h - start - own.h));
    cell.SetLocalPosition(Vec3(corner - Vec2(own.x, own.y)));
}

// Offsets count from the top, but the lines of an upwards list from the bottom: content 1000,
// window 400 and offset 600 give 0.
float RecyclingList::Seen() const {
    return upwards ? m_content->Size().y - m_scroll->Owner().Size().y - m_scroll->Offset() : m_scroll->Offset();
}

float RecyclingList::OffsetOf(float along) const {
    if (!m_content)
        return 0;
    const Vec2 window = m_scroll->Owner().Size();
    return upwards ? m_content->Size().y - along - window.y / 2 : along - (m_scroll->horizontal ? window.x : window.y) / 2;
}

void RecyclingList::Stack() const {
    for (auto row = m_shown.rbegin(); row != m_shown.rend(); ++row)
        if (row->second.cell)
            row->second.cell->SetLast();
}

void RecyclingList::ShowVisible(bool fillAgain) {
    if (!m_content || m_starts.empty())
        return;
    Vec2 window = m_scroll->Owner().Size();
    const float begins = Seen(), from = begins - reach, to = begins + reach + (m_scroll->horizontal ? window.x : window.y);
    auto seen = [&](int index) {
        size_t line = size_t(index / columns);
        // The count is checked first: after it has shrunk, old indices may lie beyond the measured
        // starts.
        return index < m_count && m_starts[line + 1] - gap > from && m_starts[line] < to;
    };
    // Release erases from m_shown, so the entries are gathered first. Releasing before filling
    // lets this same pass reuse their cells.
    std::vector<int> gone;
    for (const auto& [index, row] : m_shown)
        if (!seen(index))
            gone.push_back(index);
    for (int index : gone)
        Release(index);

    // A row that is being filled may change the list.
    size_t line = size_t(std::upper_bound(m_starts.begin(), m_starts.end(), from) - m_starts.begin());
    int first = int(line > 0 ? line - 1 : 0) * columns;
    bool came = false;
    for (int index = first; index < m_count && m_starts[size_t(index / columns)] < to; ++index) {
        if (!seen(index) || (m_shown.contains(index) && !fillAgain))
            continue;
        came |= !m_shown.contains(index);
        Object* cell = CellFor(index);
        if (!cell)
            continue;
        Place(index, *cell);
        cell->SetActive(true);
        if (fill)
            Guard("list", [&] { fill(index, *cell); });
    }
    if (upwards && came)
        Stack();
}

void RecyclingList::ScrollTo(int index, float seconds) {
    if (!m_content) {
        m_first = index;
        return;
    }
    if (m_starts.size() < 2)
        return;
    size_t line = size_t(std::clamp(index / columns, 0, int(m_starts.size()) - 2));
    const float begins = m_starts[line] - margin;
    const float target = m_scroll->Within(upwards ? m_content->Size().y - m_scroll->Owner().Size().y - begins : begins);
    if (seconds <= 0)
        m_scroll->SetOffset(target);
    else
        m_scroll->GlideTo(target, seconds);
}

Object* RecyclingList::CellOf(int index) const {
    auto row = m_shown.find(index);
    return row == m_shown.end() ? nullptr : row->second.cell.Get();
}
