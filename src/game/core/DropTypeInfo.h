#pragma once

// A line of what a box may hold: an item, how many of it, and for which role.
struct DropTypeInfo {
    int itemdId = 0;
    int dropNum = 0;
    int roleId = 0;
};
