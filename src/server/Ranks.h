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

// What each ranking compares. The game asks for them by their place here.
constexpr int RankRow::*kRankings[] = {
    &RankRow::player_level, &RankRow::role_level, &RankRow::zoom_level, &RankRow::zoom_qxd_num,
    &RankRow::handbook_num, &RankRow::head_num, &RankRow::headk_num, &RankRow::minigame_star_num,
    &RankRow::fairytown_build_num, &RankRow::role_dress_num, &RankRow::pet_num};
