/*
 * Holds the tables of tasks, orders, shop goods, scratch cards, exchanges and hero sales, and
 * hands out their rows. The plain list getters return a reference to the table's own list, so a
 * change made through one reaches whoever asks later. Orders chosen by level are different: they
 * come as a new list of clones.
 */
#include "game/core/GameModelManager.h"
#include "game/core/ProgressRecords.h"
#include "game/core/rows/DailyTaskInfo.h"
#include "game/core/rows/FreeExchangeInfo.h"
#include "game/core/rows/GuaGuaCaiInfo.h"
#include "game/core/rows/HeroSaleInfo.h"
#include "game/core/rows/NewbieTaskInfo.h"
#include "game/core/rows/ShopInfo.h"
#include "game/core/rows/TaskInfo.h"
#include "game/core/rows/WeeklyTaskInfo.h"

// Keyed by taskId, which is what taskDic is searched by; the other tables here are plain lists.
static KeyedTable s_tasks("taskList", &TaskInfo::taskId);
static Table<DailyTaskInfo> s_daily("dailyTaskList");
static Table<WeeklyTaskInfo> s_weekly("weeklyTaskList");
static Table<NewbieTaskInfo> s_newbie("newbieTaskList");
static Table<OrderInfo> s_orders("orderInfoList");
static Table<ShopInfo> s_shop("shopList");
static Table<GuaGuaCaiInfo> s_scratchCards("guaguacaiList");
static Table<FreeExchangeInfo> s_exchange("freeExchangeList");
static Table<HeroSaleInfo> s_heroSales("heroSaleList");

const Dict<int, Rec<TaskInfo>>& GameModelManager::taskDic() { return s_tasks.ByKey(); }
GameModelManager::List<DailyTaskInfo>& GameModelManager::dailyTaskList() { return s_daily.Rows(); }
GameModelManager::List<WeeklyTaskInfo>& GameModelManager::weeklyTaskList() { return s_weekly.Rows(); }
GameModelManager::List<NewbieTaskInfo>& GameModelManager::newbieTaskList() { return s_newbie.Rows(); }
GameModelManager::List<OrderInfo>& GameModelManager::listOrder() { return s_orders.Rows(); }

Rec<OrderInfo> GameModelManager::GetOrderInfoByItemId(const std::string& itemId) {
    // The id is compared with the row's iconId, and the first row that has it wins.
    return s_orders.First([&](const OrderInfo& row) { return row.iconId == itemId; });
}

GameModelManager::List<OrderInfo> GameModelManager::GetOrderListByLevel(int level) {
    // The level itself is included: at level 5, rows of levels 3 and 5 are taken and one of level
    // 8 is left out.
    List<OrderInfo> orders = s_orders.All([=](const OrderInfo& row) { return row.level <= level; });
    // The loop variable must be a reference, so that each clone replaces its entry in the new
    // list. Callers can then change an order without changing the table's row.
    for (auto& order : orders)
        order = Clone(order);
    return orders;
}

GameModelManager::List<ShopInfo>& GameModelManager::shopInfoList() { return s_shop.Rows(); }
GameModelManager::List<GuaGuaCaiInfo>& GameModelManager::listGuaGuaCai() { return s_scratchCards.Rows(); }
GameModelManager::List<FreeExchangeInfo>& GameModelManager::freeExchangeList() { return s_exchange.Rows(); }
GameModelManager::List<HeroSaleInfo>& GameModelManager::heroSaleList() { return s_heroSales.Rows(); }
