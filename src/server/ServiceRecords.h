#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Record.h"

// What travels between the game and its server for mail, gift codes, rankings and teams. Both sides have the same records, so
// that a field can't have two names. Those that a keeper writes tell the server by which name no other row may go, and what
// is wrong with them: "" for nothing.

// A mail with its gifts, or an older progress that support offers. mails.json has the designers' ones.
struct MailInfo {
    int is_unreceived = 0, userid = 0;
    std::string receive_code;
    std::string title, chinese_title, zh_hant_title, spanish_title, french_title, german_title, italian_title;
    std::string japanese_title, korean_title, portuguese_title;
    std::string content, chinese_content, zh_hant_content, spanish_content, french_content, german_content;
    std::string italian_content, japanese_content, korean_content, portuguese_content;
    std::string btn_text;
    int gold = 0, diamond = 0, magic_point = 0, physical_power = 0;
    std::string scene;                       // the offered progress
    std::string prop1, prop2, prop3, prop4;  // an item each, perhaps with "|" and a count
    float timecount = 0;
    double day = 0;  // the server's own: so many days after the player's first sign-in
    RECORD(MailInfo, is_unreceived, userid, receive_code, title, chinese_title, zh_hant_title, spanish_title, french_title,
           german_title, italian_title, japanese_title, korean_title, portuguese_title, content, chinese_content, zh_hant_content,
           spanish_content, french_content, german_content, italian_content, japanese_content, korean_content,
           portuguese_content, btn_text, gold, diamond, magic_point, physical_power, scene, prop1, prop2, prop3, prop4, timecount,
           day);
    std::string Name() const { return receive_code; }
    std::string Slip() const;
};

// What a gift code gives. A row of codes.json is one.
struct ExchangLiHeBackInfo {
    int gold = 0, diamond = 0, quintessence = 0, physical_power = 0;
    std::string prop1, prop2;
    int64_t expire_time = 0;  // Unix seconds; 0 for never
    std::string words;        // the code as everybody writes it
    RECORD(ExchangLiHeBackInfo, gold, diamond, quintessence, physical_power, prop1, prop2, expire_time, words);
    std::string Name() const;
    std::string Slip() const;
};

// Rankings

struct GetRankingInfo {
    int userid = 0, type = 0;  // the place of what is compared in kRankings
    RECORD(GetRankingInfo, userid, type);
};
// What others may know of a player. The server takes it from the progress that the game sends.
struct RankingListServerRankInfo {
    int userid = 0;
    std::string nickname, avatar;
    std::string used_id, used_hk_id;  // avatar and frame; "" or "0" for none
    int player_level = 0, role_level = 0, zoom_level = 0, zoom_qxd_num = 0, handbook_num = 0, head_num = 0, headk_num = 0;
    int ranking = 0;  // from 1
    int fairytown_build_num = 0, minigame_star_num = 0, role_dress_num = 0, pet_num = 0;
    RECORD(RankingListServerRankInfo, userid, nickname, avatar, used_id, used_hk_id, player_level, role_level, zoom_level,
           zoom_qxd_num, handbook_num, head_num, headk_num, ranking, fairytown_build_num, minigame_star_num, role_dress_num,
           pet_num);
};
struct RankingListServerInfo {
    std::vector<Rec<RankingListServerRankInfo>> total_rank_list;
    int current_user_total_ranking = 0;  // the player's own place
    RECORD(RankingListServerInfo, total_rank_list, current_user_total_ranking);
};

// Teams

// The player's points in an event, for the small team in which they are compared.
struct JoinTeamInfo {
    int userid = 0, activity_id = 0, activity_number = 0, user_current_integral = 0, dan_grading = 0, flag = 0;
    int64_t start = 0;  // of the run that they belong to: the calendar may have changed since
    RECORD(JoinTeamInfo, userid, activity_id, activity_number, user_current_integral, dan_grading, flag, start);
};
struct TeamIdInfo {
    int team_id = 0;
    RECORD(TeamIdInfo, team_id);
};
struct GetRankInfo {
    int userid = 0, activity_id = 0, team_id = 0, activity_number = 0;
    RECORD(GetRankInfo, userid, activity_id, team_id, activity_number);
};
struct ArenaServerRankInfo {
    int userid = 0;
    std::string nickname, avatar;
    int status = 0, integral = 0, dan_grading = 0, ranking = 0;
    std::string used_id, used_hk_id;
    RECORD(ArenaServerRankInfo, userid, nickname, avatar, status, integral, dan_grading, ranking, used_id, used_hk_id);
};
struct ArenaServerInfo {
    std::vector<Rec<ArenaServerRankInfo>> activity_team_user_list;
    int current_user_act_ranking = 0, current_user_act_intergral = 0;
    RECORD(ArenaServerInfo, activity_team_user_list, current_user_act_ranking, current_user_act_intergral);
};

// Questions to support

struct UpLoadFeedBackData {
    std::string question, contact;
    std::vector<std::string> images;  // addresses
    int userid = 0;
    RECORD(UpLoadFeedBackData, question, contact, images, userid);
};

// Where the pictures of a question may be put for a while.
struct OssConfig {
    std::string AccessKeyId, AccessKeySecret, Endpoint, BucketName, SecurityToken;
    std::string UploadUrl;  // begins each picture's name there
    std::string CallbackUrl;
    std::string ReturnUrl;  // begins its public address
    int status = 0;
    std::string Expiration;
    RECORD(OssConfig, AccessKeyId, AccessKeySecret, Endpoint, BucketName, SecurityToken, UploadUrl, CallbackUrl, ReturnUrl,
           status, Expiration);
};
