#pragma once

#include <string>
#include <vector>

#include "game/core/Tables.h"

struct DailyTaskInfo;
struct NewbieTaskInfo;
struct OrderInfo;
struct TaskInfo;
struct WeeklyTaskInfo;

// Tasks of all kinds, and what the friends order.
class TaskRows : public Lookups {
public:
    static const Dict<int, Rec<TaskInfo>>& taskDic();
    static List<DailyTaskInfo>& dailyTaskList();
    static List<WeeklyTaskInfo>& weeklyTaskList();
    static List<NewbieTaskInfo>& newbieTaskList();
    static List<OrderInfo>& listOrder();
    static Rec<OrderInfo> GetOrderInfoByItemId(const std::string& itemId);
    static List<OrderInfo> GetOrderListByLevel(int level);  // records of the caller's own
};
