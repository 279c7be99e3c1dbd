#pragma once

#include <string>
#include <vector>

#include "game/core/EventManager.h"
#include "game/core/ServerRecords.h"

// A row of the server's price list.
struct PriceData {
    float money = 0;
    std::string product_id;
    std::string drivers;
    std::string description;
    RECORD(PriceData, money, product_id, drivers, description);
};

// How often one kind of video is offered, for each class of players.
struct VideoInfo {
    int id = 0;
    int adv_type = 0;
    std::string android_param;
    std::string ios_param;
    std::string android_unpay_param;
    std::string ios_unpay_param;
    int unpay_level = 0;
    std::string remark;
    std::string ios_frequency;
    std::string android_frequency;
    int protection_days = 0;  // compared with the player's level
    float frequency_param = 0;
    RECORD(VideoInfo, id, adv_type, android_param, ios_param, android_unpay_param, ios_unpay_param, unpay_level, remark,
           ios_frequency, android_frequency, protection_days, frequency_param);
};

// The server's settings for videos.
struct AdDataInfo {
    std::vector<Rec<VideoInfo>> list;
    int is_vip = 0;
    float current_real_frequency_param = 0;
    RECORD(AdDataInfo, list, is_vip, current_real_frequency_param);
};

// What the platform and the server say about this player and this build, as opposed to their progress: newest version,
// prices, and how often videos are offered. Until the server has answered, everything has a sensible value.
class Platfrom {
public:
    static Platfrom& Instance();

    static bool& IsChinese;  // the local market: it has its own sign-in, prices, pay panel and requests
    // Who was signed in there goes on as this player; none when the answer names nobody.
    Rec<LoginInfo> ChineseLoginWX(const std::string& str);
    bool IosOrAndroid = false;
    std::string serverVersion;
    int needupdate = 0;  // 1 when the server offers an update
    bool versionPanelIsShow = false;
    bool reminds = false;    // the server tells players who are away what has become ready
    std::string socialLink;  // where players meet
    std::string webHost;     // of the legal pages, with a "/" at its end
    // Such a page in the player's language
    std::string PageAt(const std::string& path) const;
    std::vector<Rec<PriceData>> PriceList;

    // Videos
    void SetAdData(const AdDataInfo& data);
    Rec<VideoInfo> GetVideoInfo(int type) const;
    int GetMainSunVideoRate() const { return Number(1, 33); }  // percent
    void GetZooSunVideoRate(int& mintime, int& maxtime) const;  // seconds between two suns
    int GetMainBuildVideoTime() const { return Number(3, 900); }
    int GetActivityBuildVideoTime() const { return Number(4, 60); }
    int VideoTiLiFresh() const { return Number(5, 0); }  // 0: by the time of day
    // 0 anybody, 1 long without a purchase, 2 spared from videos. Once it is more than 0 it stays.
    int VipUser() const;

    // An empty row when there is none.
    Rec<PriceData> PriceInfoBack(const std::string& product_id) const;

    // A cover over the shown display takes all touches while the store or the server works.
    static void ShowTopMask() { EventManager::dispatchEvent(EventType::SHOWTOPMASKEVENT, true); }
    // The same with a language text that says what for.
    static void ShowTopMask(int text) { EventManager::dispatchEvent(EventType::SHOWTOPMASKEVENT, text); }
    static void HideTopMask() { EventManager::dispatchEvent(EventType::SHOWTOPMASKEVENT, false); }

private:
    std::string ValueOf(int type) const;
    int Number(int type, int otherwise) const;
    void Decide(const AdDataInfo& data);

    std::vector<Rec<VideoInfo>> videoInfos;
};
