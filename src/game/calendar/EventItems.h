#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/Hooks.h"

class BaseItem;

// What events put on the main map.
class EventItems {
public:
    // Leads the player to where an event begins: the first time it comes down from the sky before their eyes. One that is
    // missing finds a place near its event's figure, or near another.
    static void Place(const std::string& itemId, Vec3 place = {});
    static void LeadTo(Object* item);  // or, while nobody can get on there, to who is done first or to what makes room
    static void LeadBackTo(Object* item);  // who only closes a page hears nothing of that
    static void LeadBackTo(const std::string& itemId);
    static void LeadTo(Vec3 place);
    static void ShowPlace(Vec3 place);  // moves the map there, whatever card is open over it
    // For what the player hasn't asked for: the hand that is at work goes on. What is seen only gets its arrow, and nothing else
    // comes by itself meanwhile. The map goes to what isn't, or lies behind a page.
    static void PointOut(Object* item);
    static void PointOut(Vec3 place);  // without an arrow
    // The tree or rock that is used up soonest; none without any. For work on these events give something. What is full already
    // counts only for who harvests it to the end.
    static Object* Work(bool toTheEnd = false);
    static void LeadToWork();
    static void LeadToLastWork();
    // Such a thing comes with an event alone.
    static bool IsOfEvents(const std::string& itemId);
    static void Unveil(Object* item);
    // Out of an event's button to where the player looks
    static Object* Send(const TimedEvent& event, const std::string& itemId);
    // What guides and arrows point at when they mean an item
    static Object* Spot(Object& item);
    // One that is missing comes without a word, if there is room.
    static void Restore(const std::string& itemId, Vec3 place = {});
    // Something that is worked off for a while only goes, but never while somebody is busy with it or it still has
    // something to give. False as long as it stays.
    static bool Wither(const std::string& itemId);
    // What an event still owes at its end and has no room for comes by plane: as what its things turn into, if they do.
    static void Deliver(std::vector<std::string>& waiting);
    // What an event counts flies from the item that has brought it to whatever has this `tag` in the event's button, and rises
    // over it as a number.
    static void ShowPoints(BaseItem& item, const std::string& tag, int points);
    // What the player spends stamina on sends it to the button of an event that counts it on such maps, as long as it does.
    static void StaminaFlies(int event, const std::string& tag, Some<MapKind> maps, std::function<bool()> counts);
    // The same with a number
    static void StaminaRises(int event, const std::string& tag, Some<MapKind> maps, std::function<bool()> counts);
    // A tap on one of these takes up all of them that are wanted. Each is paid for, and flies to whatever has it as `tag`.
    using Items = std::vector<std::string>;
    static void HandIn(const Items& items, std::function<bool(const std::string& item)> wanted,
                       std::function<void(const std::string& item)> pay);
    // One of the effects that items have, somewhere on the map
    static void ShowEffect(const char* layout, Vec3 place);
    // A tap on such a family brings out a question mark, which opens the event's help: all pages, or one alone.
    static bool Explain(const std::vector<const char*>& families, const std::string& help, int page = -1);
    static void Help(const std::string& help, int page = -1);
};

// A row of a gift track: for each stage of the season an item and how many of it.
struct GiftRow {
    int id = 0;
    int level = 0;
    int needJf = 0;
    std::vector<std::string> rewardList, rewardNumList;
    RECORD(GiftRow, id, level, needJf, rewardList, rewardNumList);

    GiftTrack::Gift AsGift() const;
};

// The same where a gift may be chosen otherwise: by the monument that the player works towards, or by the friends who have
// come. Then one entry holds all of them.
struct ChosenGiftRow {
    enum Type { Season = 1, Monument, Friends };

    int id = 0;
    int needJf = 0;
    int type = Season;
    std::vector<std::string> rewardList;
    RECORD(ChosenGiftRow, id, needJf, type, rewardList);

    GiftTrack::Gift AsGift() const;
};
