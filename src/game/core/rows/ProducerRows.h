#pragma once

#include <string>
#include <vector>

#include "game/core/Tables.h"
#include "game/core/rows/JumpSack.h"

struct BoxInfo;
struct CastleInfo;
struct FarmInfo;
struct HourLimiInfo;
struct KanFaInfo;
struct NengliangInfo;
struct StatueAssisedInfo;
struct StatueInfo;
struct SunEnergyInfo;
struct SunShineInfo;

// What gives something on the main map: trees and rocks, factories, statues, farms, chests, suns.
class ProducerRows : public Lookups {
public:
    static List<KanFaInfo>& listKanfa();
    static List<KanFaInfo> GetKanFaInfoByItemId(const std::string& itemId);
    static List<CastleInfo>& listCastle();
    static Rec<CastleInfo> GetCastleInfoByItemId(const std::string& itemId, int level);  // an empty row when there is none
    static List<StatueInfo>& statueInfo();
    static List<StatueInfo> GetStatueInfoList(int type);
    static Rec<StatueInfo> GetStatueInfoByStar(int type, int star);  // stars beyond 5 count as 5
    static List<StatueAssisedInfo>& statueAssiseds();
    static Rec<StatueAssisedInfo> GetStatueAssisedInfo(int statueId);
    static const Dict<std::string, Rec<FarmInfo>>& farmDic();
    static const Dict<std::string, Rec<BoxInfo>>& boxDic();
    static Rec<HourLimiInfo> GetHourLimiInfo(int itemId);
    static List<JumpSack>& jumpSackList();
    static Rec<JumpSack> GetJumpSack(const std::string& itemId);
    static List<SunShineInfo>& sunShineList();
    static List<SunEnergyInfo>& sunEnergyList();
    static Rec<SunEnergyInfo> GetSunEnergyActTili();  // the player's step, the last one when there are no more
    static List<NengliangInfo>& nengliangList();
};
