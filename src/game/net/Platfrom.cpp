#include "game/net/Platfrom.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/net/NetManager.h"

constexpr const char* kClassKey = "is_vip_user";

bool& Platfrom::IsChinese = CommonUtils::IsChinese;

Platfrom& Platfrom::Instance() {
    static Platfrom instance;
    return instance;
}

Rec<LoginInfo> Platfrom::ChineseLoginWX(const std::string& str) {
    Rec<LoginInfo> info = FromJson<LoginInfo>(str);
    if (!info || info->userid == 0)
        return nullptr;
    NetManager::KeepLogin(info);
    return info;
}

std::string Platfrom::PageAt(const std::string& path) const {
    return webHost + path + "?language=" + Texts::GetSysLanguage();
}

int Platfrom::VipUser() const { return Store::Int(kClassKey); }

void Platfrom::SetAdData(const AdDataInfo& data) {
    videoInfos = data.list;
    Decide(data);
}

// The first row decides, whatever it is about.
void Platfrom::Decide(const AdDataInfo& data) {
    if (VipUser() != 0 || videoInfos.empty())
        return;
    const VideoInfo& row = *videoInfos.front();
    int level = GameData::Instance().playInfo->playerLevel;
    if (level >= row.unpay_level && data.is_vip == 0)
        Store::SetInt(kClassKey, 1);
    else if (level > row.protection_days && row.frequency_param > data.current_real_frequency_param)
        Store::SetInt(kClassKey, 2);
}

Rec<VideoInfo> Platfrom::GetVideoInfo(int type) const {
    return First(videoInfos, [=](const auto& row) { return row->adv_type == type; });
}

std::string Platfrom::ValueOf(int type) const {
    Rec<VideoInfo> row = GetVideoInfo(type);
    if (!row)
        return "";
    int player = VipUser();
    return player == 2 ? row->android_frequency : player == 1 ? row->android_unpay_param : row->android_param;
}

int Platfrom::Number(int type, int otherwise) const {
    std::string value = ValueOf(type);
    return IsInt(value) ? ToInt(value) : otherwise;
}

void Platfrom::GetZooSunVideoRate(int& mintime, int& maxtime) const {
    mintime = 600;
    maxtime = 720;
    auto bounds = Split(ValueOf(2), ',');
    if (bounds.size() != 2 || !IsInt(bounds[0]) || !IsInt(bounds[1]))
        return;
    mintime = ToInt(bounds[0]);
    maxtime = std::max(mintime, ToInt(bounds[1]));
}

Rec<PriceData> Platfrom::PriceInfoBack(const std::string& product_id) const {
    Rec<PriceData> price = First(PriceList, [&](const auto& row) { return row->product_id == product_id; });
    return price ? price : std::make_shared<PriceData>();
}
