#include "engine/widgets/Arrange.h"

#include "engine/core/Object.h"
#include "engine/widgets/FitText.h"

COMPONENT(Arrange, Component, Settle);
SETTINGS(Arrange, gap, lineGap, padding, columns, even, fit, shrink, stretch, reversed);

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

// Inner ones first: the outer ones need their sizes. Settling an inner one wakes the one around it. Whoever hears of new sizes may ask
// for places, too.
void Arrange::SettleAll() {
    static bool settles = false;
    if (std::exchange(settles, true))
        return;
    auto& waiting = Waiting();
    for (int round = 0; round < 20 && !waiting.empty(); ++round)
        for (Arrange* arrange : std::exchange(waiting, {}))
            if (arrange)
                arrange->Settle();
    settles = false;
}

// Children that pop up or give way to a finger keep their room.
static Vec2 Extent(const Object& child) { return child.Size(); }

static void PutCorner(Object& child, Vec2 corner) {
    Vec2 extent = Extent(child);
    child.SetLocalPosition(Vec3(corner + extent * child.Pivot(), child.LocalPosition().z));
}

// Texts that fit themselves give way to what stands beside them. Who needs less than the others leaves the rest to them.
static void LimitTexts(const std::vector<Object*>& children, float room, float gap) {
    std::vector<FitText*> texts;
    room += gap;
    for (Object* child : children) {
        auto text = child->Get<FitText>();
        room -= gap + (text ? 0 : child->Size().x);
        if (text)
            texts.push_back(text);
    }
    auto width = [](const FitText* text) { return text->Owner().Size().x; };
    if (texts.size() > 1)
        for (FitText* text : texts)
            text->SetRoom(std::max(room, 1.f));
    std::ranges::sort(texts, {}, width);
    for (size_t left = texts.size(); FitText* text : texts) {
        text->SetRoom(std::max(room / float(left--), 1.f));
        room -= width(text);
    }
}

// A row is one line, a column has one child a line; a grid breaks after so many children, or where the room ends.
std::vector<Arrange::Line> Arrange::Lines(const std::vector<Object*>& children, float room, int most) const {
    std::vector<Line> lines;
    auto full = [&](const Line& line, float width) {
        if (way != Way::Grid)
            return way == Way::Column;
        return most > 0 ? int(line.children.size()) >= most : line.size.x + gap + width > room + 0.5f;
    };
    for (Object* child : children) {
        Vec2 extent = Extent(*child);
        if (lines.empty() || full(lines.back(), extent.x))
            lines.push_back({{}, {-gap, 0}});
        Line& line = lines.back();
        line.children.push_back(child);
        line.size = {line.size.x + gap + extent.x, std::max(line.size.y, extent.y)};
    }
    return lines;
}

// A row grows along its children and never gets lower, a column never narrower; a grid keeps its width.
void Arrange::TakeSize(Vec2 whole) {
    Vec2 own = Owner().Size(), wanted = whole + Vec2(padding, padding) * 2;
    if (way == Way::Row)
        Owner().SetSize({wanted.x, std::max(own.y, wanted.y)});
    else
        Owner().SetSize({way == Way::Grid ? own.x : std::max(own.x, wanted.x), wanted.y});
}

// It takes the same room as before.
void Arrange::ShrinkFor(float width) {
    const float room = Owner().Size().x * Owner().LocalScale().x, scale = std::min(1.f, room / (width + 2 * padding));
    Owner().SetLocalScale(scale);
    Owner().SetSize({room / scale, Owner().Size().y});
}

void Arrange::Place(const std::vector<Line>& lines, float height, float between) const {
    Rect box = Owner().Box();
    Vec2 room = Owner().Size() - Vec2(padding, padding) * 2;
    float top = box.y + padding + height + (room.y - height) * align.y;
    for (const Line& line : lines) {
        float width = way == Way::Grid && !even ? lines.front().size.x : line.size.x;
        float x = box.x + padding + (room.x - width) * align.x;
        for (Object* child : line.children) {
            Vec2 extent = Extent(*child);
            PutCorner(*child, {x, top - (line.size.y + extent.y) / 2});
            x += extent.x + gap;
        }
        top -= line.size.y + between;
    }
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

    auto lines = Lines(children, room.x, columns);
    if (even && lines.size() > 1)
        lines = Lines(children, room.x, int((children.size() + lines.size() - 1) / lines.size()));
    float between = way == Way::Column ? gap : lineGap;
    Vec2 whole{0, lines.empty() ? 0 : -between};
    for (const Line& line : lines)
        whole = {std::max(whole.x, line.size.x), whole.y + between + line.size.y};
    if (fit)
        TakeSize(whole);
    else if (shrink)
        ShrinkFor(whole.x);
    Place(lines, whole.y, between);
    m_settling = false;
}
