/*
 * Draws one family as a row of the picture book: a title, the things in one or more lines and a
 * path behind them. The geometry is worked out by Lines, which is built from the family alone.
 * That lets HeightOf answer before a row exists and agree with what UpdateTypeItem lays out later.
 * Lines measures from the row's upper left corner with y falling, and UpdateTypeItem moves its
 * points to the corner of the items' box.
 */
#include "game/life/book/TuJianTypeItem.h"

#include <cmath>

#include "engine/core/Strings.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"

COMPONENT(TuJianTypeItem, Component);

constexpr int kMostInLine = 9;
constexpr float kWidth = 525, kLine = 128, kTitle = 56;  // of a line, and what lies above the first
constexpr float kRim = 7;  // so that the coins over the outermost things are whole

Color TuJianTypeItem::ColourOf(int number) {
    constexpr uint32_t kColours[] = {0x4C9A2B, 0xE0457B, 0xC9770F, 0x2E86C8, 0x9A4FC9, 0xD2502F};
    // After six families the colours start again: number 7 gets the same one as number 1.
    uint32_t rgb = kColours[size_t(number) % std::size(kColours)];
    return Color(uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb));
}

Color TuJianTypeItem::Pale(Color colour, float part) { return Mix(colour, Color(0xFF, 0xF9, 0xEA), part); }

namespace {

// How a family lies on the page: in equal lines, with more room for each where there are few. Two chains that make something
// together have a line each, and it stands where both end.
struct Lines {
    static constexpr int kSecondChain = 11, kJoint = 21;  // places in the table

    explicit Lines(const TuJianTypeItem::Family& family) {
        int size = int(family.size());
        // The joint has to be the last of the family, and the first chain has to come before the
        // second, because places are told from the index alone. Five things, four things and a
        // joint give ends {5, 9} and each = 5; the joint's own index is 9.
        joins = family.back()->paixu == kJoint;
        if (joins) {
            int first = int(std::ranges::count_if(family, [](const auto& entry) { return entry->paixu < kSecondChain; }));
            ends = {first, size - 1};
            each = std::max(first, size - 1 - first);
        } else {
            // Both divisions round up, so the lines come out as even as they can. Eleven things
            // need two lines of at most nine; each = 6, and the ends are 6 and 11, the last cut to
            // the size.
            int count = (size + kMostInLine - 1) / kMostInLine;
            each = (size + count - 1) / count;
            for (int end = each; end < size + each; end += each)
                ends.push_back(std::min(end, size));
        }
    }
    float Height() const { return kTitle + kLine * float(ends.size()); }
    // The 511 units between the rims are shared by at least six places, so a small family isn't
    // spread too wide. A joint takes two places more, and Joint() stands in the middle of them,
    // between the two lines.
    float Step() const { return (kWidth - 2 * kRim) / float(std::max(6, each + 2 * joins)); }
    bool IsJoint(int i) const { return joins && i == ends.back(); }
    int LineOf(int i) const { return int(std::ranges::upper_bound(ends, i) - ends.begin()); }
    int AlongOf(int i) const { return LineOf(i) == 0 ? i : i - ends[size_t(LineOf(i)) - 1]; }
    // On crests and in dips by turns, measured from the row's upper left corner.
    Vec2 PlaceOf(int line, float along) const {
        return {kRim + Step() * (along + 0.5f), -kTitle - kLine * (float(line) + 0.5f) - 14 * std::cos(along * 3.14159f)};
    }
    Vec2 Joint() const { return {kRim + Step() * (float(each) + 1), -kTitle - kLine}; }
    Vec2 PlaceOf(int i) const { return IsJoint(i) ? Joint() : PlaceOf(LineOf(i), float(AlongOf(i))); }
    // From thing to thing; with two chains there and back again.
    std::vector<Vec2> Path() const {
        std::vector<Vec2> path;
        auto follow = [&](int line, int length) {
            for (float along = 0; along <= float(length - 1); along += 0.0625f)
                path.push_back(PlaceOf(line, along));
        };
        // Several lines without a joint get no path at all, and the points stay empty.
        if (ends.size() == 1 || joins)
            follow(0, ends.front());
        if (joins) {
            path.insert(path.end(), {Joint() + Vec2(0, 14), Joint() - Vec2(0, 14)});
            size_t joint = path.size();
            follow(1, ends.back() - ends.front());
            // The second chain was followed from left to right; turned round, it leads on from the
            // joint back to the left without a jump.
            std::reverse(path.begin() + std::ptrdiff_t(joint), path.end());
        }
        return path;
    }
    std::vector<int> ends;  // of each line
    int each = 0;
    bool joins = false;
};

}  // namespace

float TuJianTypeItem::HeightOf(const Family& family) { return Lines(family).Height(); }

int TuJianTypeItem::Found(const Family& family) {
    return int(std::count_if(family.begin(), family.end(), [](const auto& entry) {
        return TuJIanItem::LookOf(*entry) != TuJIanItem::NotMet;
    }));
}

bool TuJianTypeItem::IsYetToCome(const Family& family) {
    constexpr int kPeople = 1, kFriends = 14;
    const TuJianInfo& entry = *family.front();
    // Type 1 is never hidden at level 0 or above. At level 3, type 4 is already shown by name, as
    // 3 > 3 fails, while type 5 is still to come.
    return entry.activityId == 0 && entry.bigType == kPeople && entry.type <= kFriends && entry.type - 1 > GameData::Instance().playInfo->roleLevel;
}

std::string TuJianTypeItem::NameOf(const Family& family) {
    constexpr int kYetToCome = 20;
    const std::string& name = family.front()->bigName;
    if (IsYetToCome(family))
        return Texts::Of(kYetToCome);
    return IsInt(name) ? Texts::Of(ToInt(name)) : name;
}

void TuJianTypeItem::UpdateTypeItem(const Family& family, int number) {
    Color colour = ColourOf(number);
    m_name->SetText(NameOf(family) + "  " + ToText(Found(family)) + "/" +
                    ToText(int(family.size())));
    m_plate->SetTint(colour);
    Owner().SetSize({Owner().Size().x, HeightOf(family)});
    Lines lines(family);
    Rect box = m_items->Box();
    Vec2 corner(box.x, box.y + box.h);
    FillRow(*m_items, family, [&](Object& item, const auto& entry, int i) {
        constexpr float kJointSize = 104;
        // Things grow by 7 along their line until they would touch. With six places a step is
        // about 85, so the sizes are 56, 63, 70, 77 and then about 83.
        float size = lines.IsJoint(i) ? kJointSize : std::min(lines.Step() - 2, 56 + 7 * float(lines.AlongOf(i)));
        item.Find("icon")->SetSize({size, size});
        item.SetLocalPosition(Vec3(corner + lines.PlaceOf(i)));
        item.Get<TuJIanItem>()->UpdateItem(entry, Pale(colour, 0.5f));
    });
    std::vector<Vec2> path = lines.Path();
    for (Vec2& point : path)
        point = corner + point + Vec2(0, -20);
    m_path->SetTint(Pale(colour, 0.78f));
    m_path->SetPoints(path);
}
