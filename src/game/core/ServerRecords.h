#pragma once

#include "engine/data/Record.h"

// The game server's sign-in record, kept as it was sent.
struct LoginInfo {
    int userid = 0;  // 0 = not signed in
    std::string nickname;
    std::string avatar;
    int level = 0;
    int64_t app_svip_level_dateline = 0;
    int64_t last_login_time = 0;
    std::string appkey;
    std::string uuid;
    std::string accesstoken;
    int64_t expires = 0;
    std::string drivers;
    std::string version;
    std::string platformOS;
    std::string sdk_id;
    RECORD(LoginInfo, userid, nickname, avatar, level, app_svip_level_dateline, last_login_time, appkey, uuid,
           accesstoken, expires, drivers, version, platformOS, sdk_id);
};

// The platform's account.
struct VEKUserInfo {
    std::string id;
    std::string name;
    bool agreementChecked = false;
    bool isGuest = false;
    std::string token;
    bool newUser = false;
    int bindStaus = 0;
    std::string platform;
    RECORD(VEKUserInfo, id, name, agreementChecked, isGuest, token, newUser, bindStaus, platform);
};

// A question of the player and its reply.
struct FeedBackInfo {
    int id = 0;
    std::string question;
    std::vector<std::string> images;
    int userid = 0;
    std::string title;
    std::string content;
    std::string image_url;
    int is_reply = 0;
    int64_t create_time = 0;
    int is_read = 0;
    int64_t reply_time = 0;
    RECORD(FeedBackInfo, id, question, images, userid, title, content, image_url, is_reply, create_time, is_read,
           reply_time);
};

struct CummunityLanInfo {
    std::string language;
    std::string title;
    std::string content;
    RECORD(CummunityLanInfo, language, title, content);
};

// A piece of community news, for players from a level on, within a window of Unix seconds.
struct CummunityInfo {
    std::string img;
    int level = 0;
    int64_t start = 0;
    int64_t end = 0;
    std::vector<CummunityLanInfo> msg;
    RECORD(CummunityInfo, img, level, start, end, msg);
};
