#pragma once

#include <string>

#include "engine/data/Record.h"

// What the rankings know of a player, taken from the progress that the game sends.
struct RankRow {
    int userid = 0;
    std::string nickname, avatar;
    std::string used_id, used_hk_id;  // picture and frame; empty for none
    int player_level = 0, role_level = 0, zoom_level = 0, zoom_qxd_num = 0, handbook_num = 0, head_num = 0,
        headk_num = 0;
    int ranking = 0;
    int fairytown_build_num = 0, minigame_star_num = 0, role_dress_num = 0, pet_num = 0;
    RECORD(RankRow, userid, nickname, avatar, used_id, used_hk_id, player_level, role_level, zoom_level, zoom_qxd_num,
           handbook_num, head_num, headk_num, ranking, fairytown_build_num, minigame_star_num, role_dress_num, pet_num);
};

// What each ranking compares, and how far anybody can have come: more isn't believed. The game asks for them by their place
// here.
struct RankingOf {
    int RankRow::*value;
    int most;
};
constexpr RankingOf kRankings[] = {
    {&RankRow::player_level, 301}, {&RankRow::role_level, 20},        {&RankRow::zoom_level, 101},
    {&RankRow::zoom_qxd_num, 200}, {&RankRow::handbook_num, 5000},    {&RankRow::head_num, 500},
    {&RankRow::headk_num, 200},    {&RankRow::minigame_star_num, 2000}, {&RankRow::fairytown_build_num, 1000},
    {&RankRow::role_dress_num, 500}, {&RankRow::pet_num, 500}};
