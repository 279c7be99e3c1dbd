#include <algorithm>
#include <set>
#include <unordered_map>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/DropTypeInfo.h"
#include "game/core/PlayerView.h"
#include "game/core/StepItems.h"
#include "game/core/rows/BookRows.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/StatueAssisedInfo.h"

// Not used alike: kRoles is the first role without a material of its own, kStatues the last statue
// that has one.
constexpr int kRoles = 15;
constexpr int kStatues = 14;

template <class F>
static void ForEachId(const std::string& groups, F&& take) {
    if (groups.empty())
        return;
    // "7,30;8,70~9,1" hands over 7, 8 and 9. An entry without a comma is taken whole, since substr
    // then runs to the end.
    for (const std::string& group : Split(groups, '~'))
        for (const std::string& entry : Split(group, ';'))
            take(entry.substr(0, entry.find(',')));
}

std::vector<std::string> DropRows::DropAllItemType(int dropId) {
    std::vector<std::string> ids;
    Rec<DropInfo> info = GetDropInfo(dropId);
    if (!info)
        return ids;
    // Fixed ids are listed as written, repeats included.
    ForEachId(info->fixedDrop, [&](const std::string& id) { ids.push_back(id); });
    // Without counts no random group ever falls, so none is listed.
    if (info->randomDropNum.empty())
        return ids;
    ForEachId(info->randomDrop, [&](const std::string& id) {
        std::string current = StepItems::Current(id);
        // These are told as often as the row names them; chapter items only in the first chapter.
        if (StepItems::IsPumpkinItem(id) || (StepItems::IsChapterItem(id) && current == id))
            ids.push_back(current);
        else
            AddOnce(ids, current);
    });
    return ids;
}

// Gives the random ids as the row has them, without the change to the current step that
// DropAllItemType makes.
std::vector<std::string> DropRows::DropRandomItemList(int dropId) {
    std::vector<std::string> ids;
    Rec<DropInfo> info = GetDropInfo(dropId);
    if (info && !info->randomDropNum.empty())
        ForEachId(info->randomDrop, [&](const std::string& id) { AddOnce(ids, id); });
    return ids;
}

namespace {
// A box with materials for the next role and the next statue: a page of the picture book for each.
struct StatueBox {
    std::vector<DropTypeInfo> always;
    int rolePage, roleCount;
    int statuePage, statueCount;
    // 0 means no line at all for the role.
    int afterLastRole;  // takes the place of the role's material
};
}
static const StatueBox kOtherBox{{}, 1, 2, 2, 3, 0};
static const std::unordered_map<int, StatueBox> kStatueBoxes{
    {2139, {{{1940, 2}, {3230, 3}, {2076, 1000}}, 6, 1, 6, 4, 2446}},
    {2141, {{{2112, 5}, {1720, 1}}, 1, 2, 2, 3, 2441}},
    {2142, {{{2113, 5}, {1730, 1}}, 2, 2, 3, 3, 2442}},
    {2143, {{{2114, 5}, {1730, 2}, {3220, 1}}, 3, 3, 4, 3, 2443}},
    {2149, {{{2115, 5}, {1740, 3}, {3230, 1}}, 4, 3, 5, 3, 2444}}};

// What the picture book has on this page of a friend or a statue. Where one is made of fewer things, it is the finest of them.
static int MaterialOf(int book, int type, int page) {
    // With entries at paixu 1 and 2, page 3 gives the one at 2. No match gives 0, which
    // GetDropTypeList takes as nothing to show.
    Rec<TuJianInfo> finest;
    for (const auto& entry : BookRows::listTuJian())
        if (entry->bigType == book && entry->type == type && entry->paixu <= page && (!finest || entry->paixu > finest->paixu))
            finest = entry;
    return finest ? ToInt(finest->itemId) : 0;
}

// For box 2141 at role level 4 and statue level 2, the lines are 5 of 2112 and 1 of 1720, then 2
// of what page 1 has for role 5 and 3 of what page 2 has for statue 3. From role level 14 on, 2441
// stands in for the role's material.
std::vector<DropTypeInfo> DropRows::GetDropTypeList(int itemId) {
    auto known = kStatueBoxes.find(itemId);
    const StatueBox& box = known == kStatueBoxes.end() ? kOtherBox : known->second;
    int nextRole = PlayerView::Now().roleLevel() + 1;
    int nextStatue = std::min(kStatues, PlayerView::Now().statueOpenLevel() + 1);
    int roleItem = nextRole < kRoles ? MaterialOf(1, nextRole, box.rolePage) : box.afterLastRole;
    int statueItem = MaterialOf(2, nextStatue, box.statuePage);
    // A copy, because the box is shared and the lines are added to.
    std::vector<DropTypeInfo> lines = box.always;
    if (roleItem)
        lines.push_back({roleItem, box.roleCount});
    if (statueItem)
        lines.push_back({statueItem, box.statueCount});
    return lines;
}

std::vector<DropTypeInfo> DropRows::GetStatueBoxDrop(int itemId) {
    struct Share {
        // The place in a statue's list of items, counted from 0.
        size_t item;
        int count;
    };
    static const std::unordered_map<int, Share> kShares{{2144, {0, 6}}, {2145, {1, 7}}, {2146, {2, 8}},
                                                        {2147, {3, 9}}, {2148, {6, 3}}};
    auto share = kShares.find(itemId);
    std::vector<DropTypeInfo> lines;
    for (const auto& statue : ProducerRows::statueAssiseds()) {
        // Lets in one line more than the open level: level 2 gives three statues, if the table has
        // them.
        if (int(lines.size()) > PlayerView::Now().statueOpenLevel())
            break;
        // Stands with the box's own id and a count of 0 when the box is not in kShares or the
        // statue's list is too short.
        DropTypeInfo& line = lines.emplace_back(DropTypeInfo{itemId, 0, statue->roleId});
        if (share != kShares.end() && share->second.item < statue->items.size())
            line = {ToInt(statue->items[share->second.item]), share->second.count, statue->roleId};
    }
    return lines;
}

static std::vector<std::string> TownGoods() {
    std::string goods = PlayerView::Now().fairytownDrops();
    // No goods means an empty list, so the callers' bounds come to 0 and nothing is read from it.
    return goods.empty() ? std::vector<std::string>() : Split(goods, ';');
}

std::string DropRows::ChangDropStr(const std::string& changstr, int dropId) {
    static const std::set<int> kTownDrops{5502, 5503, 5504, 5505, 5506, 5507, 5727};
    static const std::vector<std::string> kPlaces{"20111", "20112", "20113"};
    if (!kTownDrops.contains(dropId))
        return changstr;
    auto goods = TownGoods(), entries = Split(changstr, ';');
    for (std::string& entry : entries) {
        auto parts = Split(entry, ',');
        // An id that is not a place yields 3, which fails the test below and leaves the entry as
        // it was. With goods "a;b;c", "20112,30" becomes "b,30".
        size_t place = size_t(std::find(kPlaces.begin(), kPlaces.end(), parts[0]) - kPlaces.begin());
        if (place < std::min(kPlaces.size(), goods.size()))
            entry = goods[place] + "," + parts.back();
    }
    return Join(entries, ";");
}

std::vector<std::string> DropRows::ChangeItemList(const std::string& boxid,
                                                          const std::vector<std::string>& droplist) {
    static const std::set<std::string> kTownBoxes{"20001", "20002", "20003"};
    if (!kTownBoxes.contains(boxid))
        return droplist;
    auto goods = TownGoods();
    std::vector<std::string> changed;
    // The id in the entry is ignored, only its last part is kept. Entries beyond the number of
    // goods fall away, so a town without goods gives an empty list.
    for (size_t i = 0; i < std::min(droplist.size(), goods.size()); ++i)
        changed.push_back(goods[i] + "," + Split(droplist[i], ',').back());
    return changed;
}
