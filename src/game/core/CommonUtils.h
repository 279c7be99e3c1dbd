#pragma once

#include <cstdint>
#include <ctime>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/draw/Label.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"

class Image;
class InputField;
class ScrollView;
class Sequence;

// Small operations that the whole game shares: the clock and its days, prices, curves, and a few rules about items, roles
// and islands. It is full: a new one goes to its subject, such as TimeUtil.h, ItemRows.h or ui/.
class CommonUtils : public Texts {
public:
    static std::string SetLanguageText(int id) { return Of(id); }
    // Letters of every language come from the widgets' own fonts.
    static void SetTextString(const std::string& str, Label* widget);
    static void SetTextString(const std::string& str, InputField* widget);

    // Unix seconds of the device
    static int64_t GetNowTime();
    static int64_t GetServerDtTime() { return GetNowTime(); }
    static int64_t GetLocaleTime() { return GetNowTime(); }
    static std::tm ConvertLongToDateTime(int64_t timeStamp);
    // Remembers a moment as that of the last daily reset.
    static void ConverDateTimeToLong(int64_t time);
    static bool isSameDay();
    static bool IsSameWeek();
    static bool IsToday(int64_t time);
    // The moment lies ahead, but not by more than a day or so many seconds: the device's clock was put back, or put right. What
    // comes once in that time has come, and doesn't come a second time.
    static bool IsPutBack(int64_t moment, int64_t within = 86400);
    // What comes once a day came then.
    static bool HasComeToday(int64_t moment) { return IsToday(moment) || IsPutBack(moment); }
    static int GetDayFreshLeft();  // seconds to the next midnight
    static int64_t RecycleOpenTime();  // the Tuesday of this week, which begins on Sunday

    static std::string GetPriceText(const std::string& price);
    // So many dollars from before the price was lowered, in the currency in which the price is shown.
    static std::string GetFormerPriceText(const std::string& price, float dollars);
    static std::string GetShopPriceText(const std::string& price);
    // Gems that finish a wait at once.
    static int GetCostByTime(int seconds);
    static std::string ChangNumToString(int num);
    static int GetReduceSeasonTime(int seconds);
    static bool IsNumeric(const std::string& number);

    // Where a flight from start to end bends: beside the middle, so far toward the reference direction.
    static Vec3 CalcControlPos(Vec3 startPos, Vec3 endPos, float offset, float center);
    static Vec3 CalcControlPosUp(Vec3 startPos, Vec3 endPos, float offset, Vec3 otherDir);

    static std::string GetRoleItemIdByRoleLv(int level);
    // The layout of a role's figure; "" when the item is no role.
    static std::string LoadRoleSpineAni(const std::string& itemId);
    static std::string GetHeadNameById(const std::string& itemId);
    // Panels and scene of the island that is open
    static std::string GetLandSellName();
    static std::string GetLandTaskName();
    static std::string GetLandActivitySceneName(int activeId);
    static void DeleteExplorData(const std::string& key);
    // The player has its level, and whoever it leads to isn't here yet.
    static bool IsOfUse(const ItemInfo& item);
    // A reward's items that the player can use, each as often as it counts, the first to be placed first.
    static std::vector<std::string> AddCreateItemToList(const GameModelManager::Drops& drops);

    // Scales a widget down to fit a box.
    static void ResizeIcon(float w, float h, Object* widget);
    // Fades a widget with all below it, as something that is over.
    static void SetFade(Object* object);
    // Brings an entry to the middle of its list: at once upwards and downwards, gliding sideways.
    static void ScrollToItem(ScrollView* list, const Object* entry);
    // Makes a reward that waits hover and shake, and the light behind it turn.
    static Sequence DoEffect(Object* reward, Object* light);
    // Moves the camera on a little when a place lies too near to the screen's edge.
    static void IsBytheScreen(Vec3 place);
    static bool IsPointerOverUIObject();
    // Pictures of explorations and of the small games
    static void LoadExplorTaskIcon(Image* image, const std::string& path, Vec2 size = {});
    static void LoadFindFaultImage(Image* image, const std::string& path, Vec2 size = {});

    // The local market's prices; nothing switches it on.
    static inline bool IsChinese = false;
};
