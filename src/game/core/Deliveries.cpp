#include "game/core/Deliveries.h"

#include "engine/core/Lists.h"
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
    static Unkept unkept;
    return s_main ? *s_main : unkept;
}

void Deliveries::Add(const Rec<FeiJiInfo>& info) {
    if (!Holds(List(), info))
        List().push_back(info);
    Save();
}

bool Deliveries::TakeOut(FeiJiInfo& plane, Vec3) {
    size_t animals = std::erase_if(plane.itemList, [](const std::string& id) {
        Rec<ItemInfo> item = ItemRows::GetItemInfoById(id);
        if (!item || !item->isZoo)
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
