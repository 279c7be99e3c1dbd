#include "engine/widgets/RecyclingList.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/widgets/ScrollView.h"

COMPONENT(RecyclingList, Component, Refresh);
SETTINGS(RecyclingList, columns, gap, margin);

void RecyclingList::OnCreate() {
    m_scroll = Owner().GetUp<ScrollView>();
    m_content = m_scroll ? m_scroll->Content() : nullptr;
    if (!m_content)
        return;
    for (Object* model : m_content->Children())
        model->SetActive(false);
    m_scroll->moved.Listen(this, [this] { ShowVisible(); });
}

Object* RecyclingList::Model(const std::string& kind) const { return m_content ? m_content->Find(kind) : nullptr; }

void RecyclingList::Measure() {
    m_starts = {margin};
    bool across = m_scroll->horizontal;
    for (int first = 0; first < m_count; first += columns) {
        float longest = 0;
        for (int i = first; i < std::min(m_count, first + columns); ++i) {
            Object* model = Model(KindOf(i));
            longest = std::max(longest, length ? length(i) : model ? (across ? model->Size().x : model->Size().y) : 0);
        }
        m_starts.push_back(m_starts.back() + longest + gap);
    }
    float whole = m_starts.back() - (m_count ? gap : 0) + margin;
    Vec2 size = m_content->Size();
    m_content->SetSize(across ? Vec2(whole, size.y) : Vec2(size.x, whole));
}

void RecyclingList::SetCount(int count) {
    if (!m_scroll)
        return;
    m_count = std::max(0, count);
    float offset = m_scroll->Offset();
    Measure();
    m_scroll->SetOffset(std::clamp(offset, 0.f, m_scroll->Range()));
    Refresh();
}

void RecyclingList::Refresh() {
    while (!m_shown.empty())
        Release(m_shown.begin()->first);
    ShowVisible();
}

void RecyclingList::Release(int index) {
    Row row = m_shown[index];
    m_shown.erase(index);
    if (!row.cell)
        return;
    row.cell->SetActive(false);
    m_spare[row.kind].push_back(row.cell);
}

void RecyclingList::ShowVisible() {
    if (!m_content || m_starts.empty())
        return;
    bool across = m_scroll->horizontal;
    Vec2 window = m_scroll->Owner().Size();
    float from = m_scroll->Offset(), to = from + (across ? window.x : window.y);
    auto seen = [&](int index) {
        size_t line = size_t(index / columns);
        return index < m_count && m_starts[line + 1] - gap > from && m_starts[line] < to;
    };
    std::vector<int> gone;
    for (const auto& [index, row] : m_shown)
        if (!seen(index))
            gone.push_back(index);
    for (int index : gone)
        Release(index);

    size_t line = size_t(std::upper_bound(m_starts.begin(), m_starts.end(), from) - m_starts.begin());
    for (int index = int(line > 0 ? line - 1 : 0) * columns; index < m_count && m_starts[size_t(index / columns)] < to; ++index) {
        if (!seen(index) || m_shown.contains(index))
            continue;
        std::string name = KindOf(index);
        Object* model = Model(name);
        if (!model)
            continue;
        auto& spare = m_spare[name];
        Ref<Object> cell = spare.empty() ? Ref<Object>(model->Copy(m_content)) : spare.back();
        if (!spare.empty())
            spare.pop_back();
        m_shown[index] = {cell, name};
        cell->SetName(std::to_string(index));
        Rect box = m_content->Box(), own = cell->Box();
        int column = index % columns;
        float start = m_starts[size_t(index / columns)];
        float slot = (across ? box.h : box.w) / float(columns);
        Vec2 corner = across ? Vec2(box.x + start, box.y + box.h - slot * (float(column) + 0.5f) - own.h / 2)
                             : Vec2(box.x + slot * (float(column) + 0.5f) - own.w / 2, box.y + box.h - start - own.h);
        cell->SetLocalPosition(Vec3(corner - Vec2(own.x, own.y)));
        cell->SetActive(true);
        if (fill)
            Guard("list", [&] { fill(index, *cell); });
    }
}

void RecyclingList::ScrollTo(int index, float seconds) {
    if (!m_scroll || m_starts.size() < 2)
        return;
    size_t line = size_t(std::clamp(index / columns, 0, int(m_starts.size()) - 2));
    float target = std::clamp(m_starts[line] - margin, 0.f, m_scroll->Range());
    Ref<ScrollView> scroll = m_scroll;
    if (seconds <= 0)
        return scroll->SetOffset(target);
    NumberTo(&Owner(), scroll->Offset(), target, seconds, [scroll](float offset) { scroll->SetOffset(offset); });
}

Object* RecyclingList::CellOf(int index) const {
    auto row = m_shown.find(index);
    return row == m_shown.end() ? nullptr : row->second.cell.Get();
}
