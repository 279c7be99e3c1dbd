/*
 * Shows what a chest may hold as cells on an arc, with a band of light behind each group and a
 * chance on each item. UpdateDescItem hands the chest's lists to AddGroup, which turns weights
 * into percentages and fills m_groups and m_names; ShowGroups then lays them out from left to
 * right. The layout's first band and first thing are patterns, copied and then destroyed, so
 * UpdateDescItem is meant to run once for a dialog.
 */
#include "game/ui/BoxDescDialog.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/CommonUtils.h"
#include "game/core/Decimal.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/BoxInfo.h"
#include "game/ui/BoxContents.h"
#include "game/ui/ChestFace.h"
#include "game/ui/RewardCell.h"

COMPONENT(BoxDescDialog, BaseDialog, UpdateDescItem);

void BoxDescDialog::UpdateDescItem(const std::string& boxId) {
    auto& tables = GameModelManager::Instance();
    At<ChestFace>("view/chest").Show(boxId);
    ChestFace::ShowPlate(At<Object>("view/caitiao"), boxId);
    if (Rec<ItemInfo> item = tables.GetItemInfoById(boxId))
        At<Label>("view/caitiao/title").SetText(Texts::Of(ToInt(item->itemName)));
    if (Rec<BoxInfo> box = tables.boxDic().Get(boxId)) {
        AddGroup(box->bujian1, tables.ChangeItemList(boxId, box->list1));
        AddGroup(box->bujian2, box->list2);
        AddGroup(box->bujian3, box->list3);
        AddGroup(box->bujian4, box->list4);
        AddGroup(box->bujianteshu, ForThisPlayer(*box));
    }
    ShowGroups();
}

// "|8184|" in a group's name stands for that language text.
static std::string NameOf(const std::string& namestr) {
    std::string name;
    for (const std::string& piece : Split(namestr, '|'))
        name += CommonUtils::IsNumeric(piece) ? Texts::Of(ToInt(piece)) : piece;
    return name;
}

void BoxDescDialog::AddGroup(const std::string& name, const std::vector<std::string>& items) {
    if (name.empty() || items.empty())
        return;
    // Groups of the same name stay apart on the arc, but the name is written once.
    if (std::string says = NameOf(name); std::ranges::find(m_names, says) == m_names.end())
        m_names.push_back(says);
    Group& group = m_groups.emplace_back();
    Dict<std::string, int> weights;
    int total = 0, left = 1000;
    for (const std::string& entry : items) {
        const int weight = ToInt(Split(entry, ',').back());
        // Entries that become the same item are added up, so it gets one cell with the joint
        // chance.
        weights[AsItComes(entry.substr(0, entry.find(',')))] += weight;
        total += weight;
    }
    for (const auto& [itemId, weight] : weights) {
        // Tenths of a percent; the last item has what is left, so that a group is always whole.
        int chance = total > 0 ? int(1000.f * float(weight) / float(total) + 0.5f) : 0;
        // Three equal weights give 333, 333 and, for the last, 1000 - 666 = 334: 33.3%, 33.3% and
        // 33.4%.
        if (group.size() + 1 == weights.Count())
            chance = left;
        left -= chance;
        char text[16];
        std::snprintf(text, sizeof text, "%d.%d%%", chance / 10, chance % 10);
        group.emplace_back(itemId, Decimal(text));
    }
}

namespace {
// The way over the chest, from left to right, on which so many things and the gaps between their groups find room
struct Arc {
    static constexpr float kGap = 0.3f;  // of the room for one thing

    // More things get a wider span, in degrees, and smaller cells. steps is the length of the way,
    // counted in cells: groups of 3 and 2 stand at 0, 1, 2, 3.3 and 4.3, so steps is 4 + 0.3.
    Arc(size_t things, size_t groups)
        : span(things > 8 ? 190 : things > 6 ? 172 : things < 4 ? 84 : things < 6 ? 126 : 156),
          size(things > 8 ? 94 : things > 6 ? 100 : things < 4 ? 136 : 114),
          steps(float(things) - 1 + (float(groups) - 1) * kGap) {}

    // The angle is measured from straight up, with the middle of the way at 0. For five things in
    // two groups, step 0 lies at -63 degrees, about (-344, 81). A lone thing has steps 0, which
    // can't be divided by, and stands at the top, (0, 248).
    Vec2 At(float step) const {
        constexpr float kWide = 386, kHigh = 306, kMiddle = -58;
        const float angle = (steps > 0 ? step / steps - 0.5f : 0) * span * std::numbers::pi_v<float> / 180;
        return {kWide * std::sin(angle), kMiddle + kHigh * std::cos(angle)};
    }

    float span, size, steps;
};
}

// A half disc where a band of light begins or ends, turned away from what lies on it
static void Round(Object& end, Vec2 place, Vec2 away, float width) {
    end.SetSize({width, width});
    end.SetLocalPosition(place);
    end.SetLocalRotation(std::atan2(away.y, away.x) * 180 / std::numbers::pi_v<float>);
}

static void ShowBand(Object& band, const Arc& arc, float first, float last) {
    constexpr float kRim = 22, kStep = 0.05f;
    const float width = arc.size + kRim;
    // Rounded, since a quotient a hair below a whole number would lose a step: a group of three
    // gives 2 / 0.05 = 40 steps and 41 points.
    const int steps = int(std::lround((last - first) / kStep));
    std::vector<Vec2> way;
    for (int i = 0; i <= steps; ++i)
        way.push_back(arc.At(first + kStep * float(i)));
    // Its ends are as straight as the first and last piece of it.
    const Vec2 across = arc.steps > 0 ? arc.At(first + kStep) - arc.At(first - kStep) : Vec2(1, 0);
    // A group of one has a single point and so no piece to take a direction from. The direction of
    // the arc at that place stands in, and the two half discs close to a full one.
    const Vec2 in = steps ? way[1] - way[0] : across, out = steps ? way[size_t(steps)] - way[size_t(steps) - 1] : across;
    band.At<Line>("light").SetWidth(width);
    band.At<Line>("light").SetPoints(way);
    Round(*band.Find("begin"), way.front(), -in, width);
    Round(*band.Find("end"), way.back(), out, width);
}

void BoxDescDialog::ShowGroups() {
    constexpr float kLargeIcon = 1.15f;
    Object &bands = At<Object>("view/bands"), &things = At<Object>("view/things");
    Object *band = bands.ChildAt(0), *thing = things.ChildAt(0);
    size_t count = 0;
    for (const Group& group : m_groups)
        count += group.size();
    const Arc arc(count, m_groups.size());
    float step = 0;
    for (const Group& group : m_groups) {
        // AddGroup lets no empty group in; for one, size() - 1 would wrap around.
        ShowBand(*band->Copy(&bands), arc, step, step + float(group.size() - 1));
        for (const auto& [itemId, chance] : group) {
            Object* cell = thing->Copy(&things);
            cell->SetLocalPosition(arc.At(step++));
            // Fits the cell to the arc whatever its width in the layout: one 200 wide gets 0.5
            // where size is 100.
            cell->SetLocalScale(arc.size / cell->Size().x);
            cell->Get<RewardCell>()->Show({ToInt(itemId), 1});
            cell->At<Label>("num").SetText(chance);
            cell->Find("icon")->SetLocalScale(kLargeIcon);
        }
        step += Arc::kGap;
    }
    band->Destroy();
    thing->Destroy();
    std::string says;
    for (const std::string& name : m_names)
        says += (says.empty() ? "" : " · ") + name;
    At<Object>("view/groups").SetActive(!says.empty());
    At<Label>("view/groups/desc").SetText(says);
}
