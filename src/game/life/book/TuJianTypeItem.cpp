#include "game/life/book/TuJianTypeItem.h"

#include <cmath>

#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"

COMPONENT(TuJianTypeItem, Component);

constexpr int kMostInLine = 9;
constexpr float kWidth = 525, kLine = 128, kTitle = 56;  // of a line, and what lies above the first

Color TuJianTypeItem::ColourOf(int number) {
    constexpr uint32_t kColours[] = {0x4C9A2B, 0xE0457B, 0xC9770F, 0x2E86C8, 0x9A4FC9, 0xD2502F};
    uint32_t rgb = kColours[size_t(number) % std::size(kColours)];
    return Color(uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb));
}

Color TuJianTypeItem::Pale(Color colour, float part) { return Mix(colour, Color(0xFF, 0xF9, 0xEA), part); }

namespace {

// How a family lies on the page: in equal lines, with more room for each where there are few.
struct Lines {
    explicit Lines(size_t size) : count((int(size) + kMostInLine - 1) / kMostInLine), each((int(size) + count - 1) / count) {}
    float Step() const { return kWidth / float(std::max(6, each)); }
    // On crests and in dips by turns, measured from the row's upper left corner.
    Vec2 PlaceOf(int line, float along) const {
        return {Step() * (along + 0.5f), -kTitle - kLine * (float(line) + 0.5f) - 14 * std::cos(along * 3.14159f)};
    }
    int count, each;
};

}  // namespace

float TuJianTypeItem::HeightOf(const Family& family) { return kTitle + kLine * float(Lines(family.size()).count); }

int TuJianTypeItem::Found(const Family& family) {
    return int(std::count_if(family.begin(), family.end(), [](const auto& entry) {
        return TuJIanItem::LookOf(*entry) != TuJIanItem::NotMet;
    }));
}

bool TuJianTypeItem::IsYetToCome(const Family& family) {
    constexpr int kPeople = 1, kFriends = 14;
    const TuJianInfo& entry = *family.front();
    return entry.activityId == 0 && entry.bigType == kPeople && entry.type <= kFriends && entry.type - 1 > GameData::Instance().playInfo->roleLevel;
}

std::string TuJianTypeItem::NameOf(const Family& family) {
    constexpr int kYetToCome = 20;
    const std::string& name = family.front()->bigName;
    if (IsYetToCome(family))
        return CommonUtils::SetLanguageText(kYetToCome);
    return IsInt(name) ? CommonUtils::SetLanguageText(ToInt(name)) : name;
}

void TuJianTypeItem::UpdateTypeItem(const Family& family, int number) {
    Color colour = ColourOf(number);
    m_name->SetText(NameOf(family) + "  " + ToText(Found(family)) + "/" +
                    ToText(int(family.size())));
    m_plate->SetTint(colour);
    Owner().SetSize({Owner().Size().x, HeightOf(family)});
    while (m_items->ChildCount() < int(family.size()))
        m_items->ChildAt(0)->Copy(m_items);
    Lines lines(family.size());
    Rect box = m_items->Box();
    Vec2 corner(box.x, box.y + box.h);
    for (int i = 0; i < m_items->ChildCount(); ++i) {
        Object* item = m_items->ChildAt(i);
        item->SetActive(i < int(family.size()));
        if (!item->Active())
            continue;
        int along = i % lines.each;
        float size = std::min(lines.Step() - 2, 56 + 7 * float(along));
        item->Find("icon")->SetSize({size, size});
        item->SetLocalPosition(Vec3(corner + lines.PlaceOf(i / lines.each, float(along))));
        item->Get<TuJIanItem>()->UpdateItem(family[size_t(i)], Pale(colour, 0.5f));
    }
    std::vector<Vec2> path;
    for (float along = 0; lines.count == 1 && along <= float(lines.each - 1); along += 0.0625f)
        path.push_back(corner + lines.PlaceOf(0, along) + Vec2(0, -20));
    m_path->SetTint(Pale(colour, 0.78f));
    m_path->SetPoints(path);
}
