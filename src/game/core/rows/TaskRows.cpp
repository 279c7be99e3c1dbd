/*
 * Hands out the tables of tasks and orders: the main tasks by their id, the others as lists.
 * Orders can also be picked by item or by level.
 */
#include "game/core/rows/TaskRows.h"

#include "game/core/ProgressRecords.h"
#include "game/core/rows/DailyTaskInfo.h"
#include "game/core/rows/NewbieTaskInfo.h"
#include "game/core/rows/TaskInfo.h"
#include "game/core/rows/WeeklyTaskInfo.h"

static KeyedTable s_tasks("taskList", &TaskInfo::taskId);
static Table<DailyTaskInfo> s_daily("dailyTaskList");
static Table<WeeklyTaskInfo> s_weekly("weeklyTaskList");
static Table<NewbieTaskInfo> s_newbie("newbieTaskList");
static Table<OrderInfo> s_orders("orderInfoList");

const Dict<int, Rec<TaskInfo>>& TaskRows::taskDic() { return s_tasks.ByKey(); }
TaskRows::List<DailyTaskInfo>& TaskRows::dailyTaskList() { return s_daily.Rows(); }
TaskRows::List<WeeklyTaskInfo>& TaskRows::weeklyTaskList() { return s_weekly.Rows(); }
TaskRows::List<NewbieTaskInfo>& TaskRows::newbieTaskList() { return s_newbie.Rows(); }
TaskRows::List<OrderInfo>& TaskRows::listOrder() { return s_orders.Rows(); }

// Compares with iconId, which holds the item's id as text.
Rec<OrderInfo> TaskRows::GetOrderInfoByItemId(const std::string& itemId) {
    return s_orders.First([&](const OrderInfo& row) { return row.iconId == itemId; });
}

// Takes the orders of this level and of those below: level 5 keeps rows of 3 and 5 and drops one
// of 6.
TaskRows::List<OrderInfo> TaskRows::GetOrderListByLevel(int level) {
    List<OrderInfo> orders = s_orders.All([=](const OrderInfo& row) { return row.level <= level; });
    // The loop goes by reference so that each clone replaces the table's record in the list.
    for (auto& order : orders)
        order = Clone(order);
    return orders;
}
