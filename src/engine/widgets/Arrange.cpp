#include "engine/widgets/Arrange.h"

#include "engine/core/Object.h"
#include "engine/widgets/FitText.h"

COMPONENT(Arrange, Component, Settle);
SETTINGS(Arrange, gap, lineGap, padding, columns, fit, stretch, reversed);

static std::vector<Ref<Arrange>>& Waiting() {
    static std::vector<Ref<Arrange>> waiting;
    return waiting;
}

void Arrange::Wake() {
    if (m_waiting || m_settling || !Owner().Shown())
        return;
    m_waiting = true;
    Waiting().emplace_back(this);
}

// Inner ones first: the outer ones need their sizes. Settling an inner one wakes the one around it.
void Arrange::SettleAll() {
    auto& waiting = Waiting();
    for (int round = 0; round < 20 && !waiting.empty(); ++round)
        for (Arrange* arrange : std::exchange(waiting, {}))
            if (arrange)
                arrange->Settle();
}

// Children that pop up or give way to a finger keep their room.
static Vec2 Extent(const Object& child) { return child.Size(); }

static void PutCorner(Object& child, Vec2 corner) {
    Vec2 extent = Extent(child);
    child.SetLocalPosition(Vec3(corner + extent * child.Pivot(), child.LocalPosition().z));
}

// Texts that fit themselves give way to what stands beside them.
static void LimitTexts(const std::vector<Object*>& children, float room, float gap) {
    std::vector<FitText*> texts;
    room += gap;
    for (Object* child : children) {
        FitText* text = child->Get<FitText>();
        room -= gap + (text ? 0 : child->Size().x);
        if (text)
            texts.push_back(text);
    }
    for (FitText* text : texts)
        text->SetRoom(std::max(room / float(texts.size()), 1.f));
}

void Arrange::Settle() {
    m_waiting = false;
    m_settling = true;
    std::vector<Object*> children;
    for (Object* child : Owner().Children())
        if (child->Active())
            children.push_back(child);
    if (reversed)
        std::reverse(children.begin(), children.end());

    Vec2 room = Owner().Size() - Vec2(padding, padding) * 2;
    if (way == Way::Row && !fit)
        LimitTexts(children, room.x, gap);
    if (stretch && way != Way::Grid)
        for (Object* child : children)
            child->SetSize(way == Way::Row ? Vec2(child->Size().x, room.y) : Vec2(room.x, child->Size().y));
    // Lines of children; a row is one line, a column has one child a line.
    std::vector<std::vector<Object*>> lines;
    float used = 0;
    for (Object* child : children) {
        float width = Extent(*child).x;
        bool next = lines.empty() || way == Way::Column
                 || (way == Way::Grid && (columns > 0 ? int(lines.back().size()) >= columns : used + gap + width > room.x + 0.5f));
        if (next) {
            lines.emplace_back();
            used = -gap;
        }
        lines.back().push_back(child);
        used += gap + width;
    }
    std::vector<Vec2> sizes;
    Vec2 whole;
    float between = way == Way::Column ? gap : lineGap;
    for (const auto& line : lines) {
        Vec2 size{-gap, 0};
        for (Object* child : line)
            size = {size.x + gap + Extent(*child).x, std::max(size.y, Extent(*child).y)};
        whole = {std::max(whole.x, size.x), whole.y + size.y + (sizes.empty() ? 0 : between)};
        sizes.push_back(size);
    }
    if (fit)
        Owner().SetSize(way == Way::Row ? Vec2(whole.x + padding * 2, std::max(Owner().Size().y, whole.y + padding * 2))
                                        : Vec2(std::max(Owner().Size().x, way == Way::Grid ? 0 : whole.x + padding * 2), whole.y + padding * 2));
    Rect box = Owner().Box();
    room = Owner().Size() - Vec2(padding, padding) * 2;
    float top = box.y + padding + whole.y + (room.y - whole.y) * align.y;
    for (size_t i = 0; i < lines.size(); ++i) {
        float x = box.x + padding + (room.x - sizes[i].x) * align.x;
        // The last line of a grid begins where the others do.
        if (way == Way::Grid && i > 0)
            x = box.x + padding + (room.x - sizes[0].x) * align.x;
        for (Object* child : lines[i]) {
            Vec2 extent = Extent(*child);
            PutCorner(*child, {x, top - sizes[i].y + (sizes[i].y - extent.y) / 2});
            x += extent.x + gap;
        }
        top -= sizes[i].y + between;
    }
    m_settling = false;
}
