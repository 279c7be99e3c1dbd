#include "game/shop/offers/EndlessChain.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/EndlessPayDlg.h"
#include "game/ui/Rewards.h"

EndlessChain::Level EndlessChain::Next() const {
    return First(GetLevelList(), [this](const Level& level) { return !Has(level->id); });
}

EndlessChain::State EndlessChain::GetItemState(int id) const {
    Level next = Next();
    return Has(id) ? Taken : next && next->id == id ? Open : Locked;
}

std::string EndlessChain::PriceKey(int dangci) const {
    static const char* const kKeys[] = {"", "spin_pay1_1", "spin_pay1_2", "event_surprise_pack_5.99", "spin_pay1_4", "spin_pay1_5",
                                        "spin_pay1_6", "spin_pay2_1", "spin_pay2_2", "spin_pay2_3", "spin_pay2_4", "spin_pay2_5"};
    return kKeys[std::clamp(dangci, 0, int(std::size(kKeys)) - 1)];
}

void EndlessChain::Take(const EndlessPayLevelInfo& level) {
    if (!level.dangci && EndOfOffer() && GetItemState(level.id) == Open)
        GetReward(level.id, level.itemList);
}

std::string EndlessChain::Ticket(const EndlessPayLevelInfo& level) const {
    return ToText(Start()) + "/" + ToText(level.id) + "," + level.itemList;
}

void EndlessChain::Bought(const std::string& ticket) {
    size_t slash = ticket.find('/'), comma = ticket.find(',');
    bool running = ToInt64(ticket.substr(0, slash)) == Start();
    GetReward(running ? ToInt(ticket.substr(slash + 1, comma - slash - 1)) : 0, ticket.substr(comma + 1));
}

void EndlessChain::GetReward(int id, const std::string& goods) {
    if (id)
        AddReward(id);
    if (dialog)
        dialog->GetReward(id, Rewards::Read(goods));
    else
        Sold::Give(Rewards::Read(goods));
    TimedOffer::Update();
}
