/*
 * Plain records of texts and numbers, without behaviour of their own. Each struct names its fields
 * a second time in RECORD, so a new field has to be added in both places. The three sign-in
 * records begin with the same eight fields and differ in the identity that follows them.
 */
#pragma once

#include "engine/data/Record.h"

// What travels between the game and the phone's own layer.

struct TouristsInfo {
    // Only here does packageName start with a value; in the sign-in records it is empty until
    // somebody fills it.
    std::string platformOs, drivers, packageName = "mer", uuid, version, country;
    RECORD(TouristsInfo, platformOs, drivers, packageName, uuid, version, country);
};
struct VekBindInfo {
    std::string platform;
    int bindStaus = 0;
    RECORD(VekBindInfo, platform, bindStaus);
};
struct FaceBookUserInfo {
    std::string country, drivers, platformOs, timeStamp, uuid, nickname, version, packageName, facebook_id, avatar;
    RECORD(FaceBookUserInfo, country, drivers, platformOs, timeStamp, uuid, nickname, version, packageName, facebook_id,
           avatar);
};
struct GooGleUserInfo {
    std::string country, drivers, platformOs, timeStamp, uuid, nickname, version, packageName;
    std::string google_id, google_token, avatar, email;
    RECORD(GooGleUserInfo, country, drivers, platformOs, timeStamp, uuid, nickname, version, packageName, google_id,
           google_token, avatar, email);
};
struct AppleUserInfo {
    std::string country, drivers, platformOs, timeStamp, uuid, nickname, version, packageName, apple_client_user;
    RECORD(AppleUserInfo, country, drivers, platformOs, timeStamp, uuid, nickname, version, packageName,
           apple_client_user);
};
struct VekRoleInfo {
    std::string roleId, roleName;
    // The role's level is a number, while vipLevel below is text and may be empty.
    int roleLevel = 0;
    std::string serverId, serverName, vipLevel;
    RECORD(VekRoleInfo, roleId, roleName, roleLevel, serverId, serverName, vipLevel);
};
struct VEKPayParamters {
    std::string productId, productName;
    double amount = 0;
    std::string developerPayload;
    RECORD(VEKPayParamters, productId, productName, amount, developerPayload);
};
