#include <gtest/gtest.h>

#include "engine/core/Object.h"
#include "game/board/ItemSceneTips.h"
#include "game/board/OrdinaryItem.h"
#include "game/board/ThreeAlike.h"

// What a tap there would only say
static std::string Refusal(const BaseItem& item) {
    const auto chest = item.Owner().Get<OrdinaryItem>();
    return item.LacksWorker() ? "nobody is free" : item.LacksRoom() ? "there is no room" : chest ? chest->WhyClosed() : "";
}

static bool IsMeant(const testing::TestResult& test) {
    for (int i = 0; i < test.test_property_count(); ++i)
        if (test.GetTestProperty(i).key() == std::string("refuses"))
            return true;
    return false;
}

// Whoever is led somewhere gets on there: whichever test sees an arrow over something whose tap is refused fails, unless it means to:
// RecordProperty("refuses", "meant"). What merges may be pointed at all the same.
static const bool s_watch = ItemSceneTips::pointedAt.Add({MapKind::Main, MapKind::Island, MapKind::Other}, [](const Object& thing) {
    const auto& item = *thing.Get<BaseItem>();
    const std::string refusal = Refusal(item);
    if (refusal.empty() || (item.CanMerge() && ThreeAlike::Like(item).Exist()))
        return;
    if (!IsMeant(*testing::UnitTest::GetInstance()->current_test_info()->result()))
        ADD_FAILURE() << "an arrow leads to " << item.Info()->itemId << ", where " << refusal;
});
