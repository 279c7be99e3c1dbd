/*
 * Keeps the player's avatars and decides which are unlocked. InitHeadInfoList copies in the
 * table's rows as locked, UpdateAllState unlocks those whose condition is met, and AddInfo grants
 * an avatar by its picture alone. Names and descriptions are text numbers, filled in again after
 * loading by AddNameDesctoInfo. Throughout, state 0 is locked, state 2 is unlocked, and isRed 1
 * marks an avatar the player hasn't tapped yet.
 */
#include "game/player/avatars/HeadStateInfo.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "game/core/Tables.h"
#include "game/core/rows/DressListInfo.h"

namespace {
// Ties a picture to the numbers of the texts for its name and description, for avatars that are
// known by their picture only.
struct GrantedName {
    const char* icon;
    int name;
    int desc;
};
}

// Avatars that no table row describes: rewards of events, passes and costumes.
static const std::vector<GrantedName> kGrantedNames = {
    {"touxiang_10zhuangban1", 5111, 427}, {"touxiang_20zhuangban1", 5112, 427}, {"touxiang_30zhuangban1", 5113, 427},
    {"touxiang_40zhuangban1", 5114, 427}, {"touxiang_50zhuangban1", 5115, 427}, {"touxiang401", 107401, 431},
    {"touxiang402", 107402, 432}, {"touxiang403", 107403, 433}, {"touxiang404", 107404, 434},
    {"touxiang405", 108405, 435}, {"touxiang406", 107406, 436}, {"touxiang_60zhuangban1", 5116, 427},
    {"touxiang407", 104407, 437}, {"touxiang501", 5117, 438}, {"touxiang502", 5118, 439}, {"touxiang503", 5119, 461},
    {"touxiang504", 5120, 462}, {"touxiang506", 5122, 464}, {"touxiang_tonghuajidi1", 8038, 8050},
    {"touxiang505", 5121, 463}, {"touxiang507", 2421, 465}, {"touxiang508", 120508, 466},
    {"touxiang_tongxingzheng3001", 8178, 467}, {"touxiang603", 2445, 409}, {"touxiang604", 2459, 411},
    {"touxiang_tongxingzheng3002", 8159, 468}, {"touxiang_70zhuangban1", 5123, 427}, {"touxiang_qiandao", 5124, 412},
    {"touxiang_tongxingzheng3003", 8190, 469}, {"touxiangZhuangshidao3", 5125, 471}, {"touxiang605", 2471, 413},
    {"touxiangZhuangshidao4", 2421, 472}, {"touxiang_tongxingzheng3004", 8191, 481},
    {"touxiangZhuangshidao5", 473, 474}, {"touxiang_tongxingzheng3005", 483, 482},
    {"touxiangZhuangshidao6", 476, 475}, {"touxiang509", 122509, 131509}, {"touxiang606", 121606, 132606},
    {"touxiang510", 106510, 131510}, {"touxiangZhuangshidao7", 477, 478}, {"touxiang_tongxingzheng3006", 485, 487},
    {"touxiangZhuangshidao8", 1846, 1845}, {"touxiang511", 106511, 131511}, {"touxiang607", 106607, 131607},
    {"touxiang_tongxingzheng3007", 505, 507}, {"touxiangZhuangshidao9", 1854, 1855},
    {"touxiang_tongxingzheng3008", 508, 511}, {"touxiang608", 120608, 131608}, {"touxiang609", 120609, 131609},
    {"touxiangZhuangshidao10", 10369, 1863}, {"touxiang512", 106512, 131512},
    {"touxiang_tongxingzheng3009", 512, 514}, {"touxiangZhuangshidao11", 1872, 1871},
    {"touxiangZhuangshidao12", 1880, 1881}, {"touxiang_tongxingzheng3010", 515, 517},
    {"touxiang610", 129610, 131610}, {"touxiang611", 129611, 131611}, {"touxiang_tongxingzheng3011", 521, 523},
    {"touxiang612", 120612, 131612}, {"touxiang513", 106513, 131513}, {"touxiang613", 120613, 131613},
    {"touxiangZhuangshidao13", 1889, 1890}, {"touxiang_tongxingzheng3012", 524, 526},
    {"touxiang614", 120614, 131614}, {"touxiangZhuangshidao14", 1898, 1899},
    {"touxiang701", 104701, 634}, {"touxiang702", 104702, 634}, {"touxiang703", 104703, 634},
    {"touxiang704", 104704, 634}, {"touxiang705", 104705, 634},
    {"touxiang_tongxingzheng3013", 8393, 8395}, {"touxiang514", 130607, 131514},
    {"touxiang_tongxingzheng3014", 8422, 8424}, {"touxiang_tongxingzheng4001", 8460, 8459},
    {"touxiang_tongxingzheng4002", 8462, 8461}, {"touxiang_tongxingzheng4003", 8100, 8464},
    {"touxiang_tongxingzheng4004", 8465, 8466}, {"touxiang_jijie1", 18061, 4077}, {"touxiang_jijie2", 18062, 4077},
    {"touxiang_jijie3", 18063, 4077}, {"touxiang_jijie4", 18064, 4077}, {"touxiang_jijie5", 18065, 4077},
    {"touxiang_jijie6", 18066, 4077}, {"touxiang_jijie7", 18067, 4077},
};

static Table<HeadInfo> s_heads("headInfoList");
static Table<DressListInfo> s_costumes("dressListInfos", "acitivtyExcel");

const std::vector<Rec<HeadInfo>>& HeadStateInfo::Rows() { return s_heads.Rows(); }

// Looks for a costume with this picture first and then goes through the list above, so the list
// wins where both know it: "touxiang401" ends with name 107401 and desc 431 whatever a costume
// says. A picture that neither knows leaves the record as it was.
static void NameGranted(HeadInfo& info) {
    constexpr int kComesWithACostume = 427;
    if (auto costume = s_costumes.First([&](const DressListInfo& row) { return row.type != 0 && row.headIcon == info.icon; })) {
        info.name = costume->dressname;
        info.desc = kComesWithACostume;
    }
    for (const GrantedName& granted : kGrantedNames) {
        if (info.icon != granted.icon)
            continue;
        info.name = granted.name;
        info.desc = granted.desc;
    }
}

// How avatars unlock: 1 at once, 2 and 3 by roles (what follows the comma is a hint's number), 4 by days, 5 by level.
static bool IsEarned(const HeadInfo& info) {
    // Only the part before the comma counts here: "5,3" needs 5.
    int needed = ToInt(Split(info.canshu, ',')[0]);
    const PlayInfo& player = *GameData::Instance().playInfo;
    switch (info.type) {
        case 1: return true;
        case 2:
        case 3: return player.roleLevel >= needed;
        case 4: return Store::Int("loginDay") >= needed;
        case 5: return player.playerLevel >= needed;
        // An unknown type is never earned, so such an avatar stays locked here.
        default: return false;
    }
}

// The result is empty when no avatar has the id. InHeadList tests for just that.
Rec<HeadInfo> HeadStateInfo::Find(int id) const {
    return First(m_headInfoList, [=](const auto& info) { return info->id == id; });
}

bool HeadStateInfo::HasRedPoint() const {
    return std::any_of(m_headInfoList.begin(), m_headInfoList.end(), [](const auto& info) { return info->isRed == 1; });
}

bool HeadStateInfo::IsInHeardList(const std::string& imgName) const {
    return std::any_of(m_headInfoList.begin(), m_headInfoList.end(),
                       [&](const auto& info) { return info->icon == imgName; });
}

void HeadStateInfo::InitHeadInfoList() {
    for (const auto& row : Rows()) {
        // Going by id makes it harmless to call this again: avatars already in the list keep their
        // state.
        if (InHeadList(row->id))
            continue;
        // A clone, because the table's rows are shared and the state written below belongs to this
        // player. What a row itself says about state or watched videos is overwritten.
        m_headInfoList.push_back(Clone(row));
        m_headInfoList.back()->state = 0;
        m_headInfoList.back()->watchTvTime = 0;
    }
}

// The result is the strongest news met, by the order None, Quiet, RedPoint: unlocking a type 1 and
// a type 5 avatar together gives RedPoint, a type 1 alone gives Quiet. Any news means that the
// loop found a record, so the list can't be empty when its first entry is touched below.
HeadStateInfo::News HeadStateInfo::UpdateAllState() {
    News news = News::None;
    for (const auto& info : m_headInfoList) {
        // What is unlocked already is passed over. Otherwise its red mark would come back on each
        // call after the player had cleared it.
        if (info->state == 2 || !IsEarned(*info))
            continue;
        info->state = 2;
        info->isRed = 1;
        news = std::max(news, info->type == 1 ? News::Quiet : News::RedPoint);
    }
    // The first avatar is everybody's.
    if (news != News::None)
        m_headInfoList[0]->isRed = 0;
    return news;
}

// The picture is what tells granted avatars apart, so granting the same one twice adds nothing.
bool HeadStateInfo::AddInfo(const std::string& img) {
    if (IsInHeardList(img))
        return false;
    // The new id is 10 above the highest in the list, so it can't meet one that is there: after
    // 250 comes 260, and an empty list begins with 10.
    int highest = 0;
    for (const auto& other : m_headInfoList)
        highest = std::max(highest, other->id);
    // Starts out unlocked, so UpdateAllState will pass over it; that is why the red mark has to be
    // set here.
    auto info = std::make_shared<HeadInfo>(
        HeadInfo{.id = highest + 10, .type = 1, .canshu = "0", .icon = img, .state = 2, .isRed = 1});
    NameGranted(*info);
    m_headInfoList.push_back(info);
    return true;
}

void HeadStateInfo::AddNameDesctoInfo() {
    for (const auto& info : m_headInfoList) {
        for (const auto& row : Rows()) {
            // Names that are there already are kept. The picture must match as well as the id,
            // because AddInfo makes up ids that a row of the table could also have.
            if (info->name != 0 || row->id != info->id || row->icon != info->icon)
                continue;
            info->name = row->name;
            info->desc = row->desc;
        }
        // Runs for each avatar, named or not, so a costume or the granted list replaces even a
        // text that came from the table.
        NameGranted(*info);
    }
}
