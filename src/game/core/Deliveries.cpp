#include "game/core/Deliveries.h"

#include "engine/core/Lists.h"
#include "game/core/ShopModel.h"

namespace {
class ToTheMainMap : public Deliveries {
public:
    std::vector<Rec<FeiJiInfo>>& List() override { return ShopModel::Instance().shopStateInfo->feiJiList; }
    void Save() override { ShopModel::Instance().shopStateInfo.Save(); }
};
}

Deliveries& Deliveries::Here() { return s_here ? *s_here : Main(); }

Deliveries& Deliveries::Main() {
    static ToTheMainMap main;
    return main;
}

void Deliveries::Add(const Rec<FeiJiInfo>& info) {
    if (!Holds(List(), info))
        List().push_back(info);
    Save();
}

void Deliveries::Remove(const Rec<FeiJiInfo>& info) {
    std::erase(List(), info);
    Save();
}
