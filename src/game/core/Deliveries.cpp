/*
 * Sorts what planes carry by where it is of use, and keeps the rest until it is unloaded. Add
 * tests each item with Brings and hands strangers to SendElsewhere, which leads to the zoo, the
 * main map or the sentElsewhere hook. Add, Await and Remove save after their change. Here and Main
 * fall back step by step, so callers get an object even before a map has registered one.
 */
#include "game/core/Deliveries.h"

#include "engine/core/Lists.h"
#include "game/core/HiddenPlane.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ItemRows.h"

namespace {
// Until somebody keeps them: only for this run.
class Unkept : public Deliveries {
public:
    std::vector<Rec<FeiJiInfo>>& List() override { return m_list; }
    void Save() override {}

private:
    std::vector<Rec<FeiJiInfo>> m_list;
};
}

Deliveries& Deliveries::Here() { return s_here ? *s_here : Main(); }

Deliveries& Deliveries::Main() {
    // Stands in until KeepMain is called; what it collects is neither saved nor handed over.
    static Unkept unkept;
    return s_main ? *s_main : unkept;
}

static bool IsZoos(const std::string& itemId) {
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId);
    return item && item->isZoo;
}

bool Deliveries::Brings(const std::string& itemId) const { return !IsZoos(itemId) && !belongsElsewhere(itemId); }

void Deliveries::Add(const Rec<FeiJiInfo>& info) {
    // The list is emptied first and only what stays is put back, so the loop never changes the
    // list it walks through. Ids without an item row go to HiddenPlane instead.
    for (const std::string& itemId : std::exchange(info->itemList, {}))
        if (!ItemRows::GetItemInfoById(itemId))
            HiddenPlane::Load(itemId);
        else if (Brings(itemId))
            info->itemList.push_back(itemId);
        else
            SendElsewhere(itemId);
    // A plane left with nothing isn't kept, and one already in the list isn't added twice.
    if (!info->itemList.empty() && !Holds(List(), info))
        List().push_back(info);
    Save();
}

void Deliveries::SendElsewhere(const std::string& itemId) {
    // The zoo comes first, whichever map asks. Another map then offers the item to the main map,
    // where it waits if it is of use; otherwise this method runs once more on the main map and
    // ends at the hook.
    if (IsZoos(itemId))
        Hooks::toZoo(itemId, 1);
    else if (this == &Main())
        sentElsewhere(itemId);
    else if (Main().Brings(itemId))
        Main().Await(itemId);
    else
        Main().SendElsewhere(itemId);
}

void Deliveries::Await(const std::string& itemId) {
    // An empty position marks a plane that hasn't landed. The hidden plane is passed over, so
    // ordinary items don't get mixed into it.
    auto plane = First(List(), [](const auto& waiting) { return waiting->pos.empty() && !HiddenPlane::IsIt(*waiting); });
    if (!plane)
        plane = List().emplace_back(std::make_shared<FeiJiInfo>());
    plane->itemList.push_back(itemId);
    Save();
}

bool Deliveries::TakeOut(FeiJiInfo& plane, Vec3) {
    // Each animal is handed to the zoo in the same step that takes it off the plane, so none is
    // delivered twice or lost.
    size_t animals = std::erase_if(plane.itemList, [](const std::string& id) {
        if (!IsZoos(id))
            return false;
        Hooks::toZoo(id, 1);
        return true;
    });
    if (animals > 0)
        Save();
    return true;
}

void Deliveries::Remove(const Rec<FeiJiInfo>& info) {
    std::erase(List(), info);
    Save();
}
