#pragma once

#include "game/core/ActivityServerInfo.h"
#include "game/core/GameServerData.h"
#include "game/core/Hooks.h"
#include "game/core/ServerRecords.h"

// What travels between the game and its server.

// What every answer has around its data. error 0 is success.
template <class T>
struct NetAnswer {
    int error = -1;
    std::string msg;
    Rec<T> data;
    RECORD(NetAnswer, error, msg, data);
};

// Requests

// What most requests carry; each path reads the fields that it needs.
struct GetUseInfo {
    int userid = 0;
    int module_id = 0;  // 0 reads the cloud's progress, 1 writes it
    std::string scene;  // the progress
    std::string receive_code;
    int is_reload_data = 0;
    int id = 0;
    RECORD(GetUseInfo, userid, module_id, scene, receive_code, is_reload_data, id);
};
struct LoginUserInfo {
    int userid = 0;
    std::string sdk_id, sdk_token, device_token;
    RECORD(LoginUserInfo, userid, sdk_id, sdk_token, device_token);
};
struct IosLoginInfo {
    std::string apple_client_user, nickname;
    RECORD(IosLoginInfo, apple_client_user, nickname);
};
struct AndroidLoginInfo {
    std::string google_id, nickname, avatar, email;
    RECORD(AndroidLoginInfo, google_id, nickname, avatar, email);
};
struct FacebookLoginInfo {
    std::string facebook_id, nickname, avatar;
    RECORD(FacebookLoginInfo, facebook_id, nickname, avatar);
};
struct BuyGoodsInfo {
    int userid = 0;
    std::string receipt_data, transaction_id, product_id;
    int is_test = 0;
    std::string account;      // that paid
    std::string goods, data;  // what it was paid for
    std::string story;        // for which
    RECORD(BuyGoodsInfo, userid, receipt_data, transaction_id, product_id, is_test, account, goods, data, story);
};

// Whether the player is there, and the reminders that are due while they are away: a status of 1 and a Unix time each.
struct NoticeDataInfo {
    int userid = 0, is_online = 0;
    // Stamina is full, there is a scratch card, the first worker is done, the second one; statues, new goods in the shop,
    // orders, stamina on the island
    int first_status = 0, second_status = 0, third_status = 0, third_new_status = 0;
    int fourth_status = 0, fifth_status = 0, sixth_status = 0, seventh_status = 0;
    int64_t first_time = 0, second_time = 0, third_time = 0, third_new_time = 0;
    int64_t fourth_time = 0, fifth_time = 0, sixth_time = 0, seventh_time = 0;
    RECORD(NoticeDataInfo, userid, is_online, first_status, first_time, second_status, second_time, third_status,
           third_time, third_new_status, third_new_time, fourth_status, fourth_time, fifth_status, fifth_time,
           sixth_status, sixth_time, seventh_status, seventh_time);

    // The parts of the game that know of the others add them.
    static inline Hook<void(NoticeDataInfo& notice)> fill;
};

// Answers

struct LoginSceneInfo {
    int module_id = 0;
    int release = 0;  // of the game that has saved it
    std::string digest;
    int64_t time = 0, rested = -1;  // as in GameServerData
    std::string held;              // the newest of the documents known here that has ever been there
    Rec<GameServerData> scene;     // none when it is known here
    RECORD(LoginSceneInfo, module_id, release, digest, time, rested, held, scene);
};
struct UpLoadListInfo {
    std::vector<Rec<LoginSceneInfo>> list;
    RECORD(UpLoadListInfo, list);
};
struct ActivityTempData {
    std::vector<Rec<ActivityServerInfo>> list;
    RECORD(ActivityTempData, list);
};
