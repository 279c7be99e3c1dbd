#include "game/core/Deliveries.h"

#include "engine/core/Lists.h"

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

void Deliveries::Remove(const Rec<FeiJiInfo>& info) {
    std::erase(List(), info);
    Save();
}
