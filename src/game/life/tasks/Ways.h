#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/ProgressRecords.h"
#include "game/core/rows/ItemInfo.h"

// One way to where something can be done: whether it is open to the player by now, and what leads along it.
struct Way {
    std::function<bool()> exists;
    std::function<void()> lead;
    std::function<std::string()> cell = nullptr;  // of the main map, where it leads to one
    std::function<int()> left = nullptr;  // how often it can still be done there, where that comes to an end
    // A merge to which players were led again and again, or a site that they have just seen or to which nobody can go
    std::function<bool()> wasInVain = nullptr;

    // Things on the main map: the camera goes to the one that is ready first, and an arrow stays over it for a while
    static Way Item(const std::string& itemId);
    static Way Kind(int kindType);
    // The tree or rock of these that has the fewest steps left. Whoever wants only one, or has no worker to send to another, is
    // led there also while somebody works at it.
    static Way Felled(std::vector<std::string> items, bool onlyOne);
    // To which a worker can go, or can go next: for who counts what workers do, and not what is taken from there.
    static Way Work(std::vector<int> kinds = {ItemInfo::Felling, ItemInfo::RichTree});
    static Way Pickup(const std::string& itemType);  // a tap collects it
    // Three of a kind, of any family or of that: first those that lie side by side, and last what somebody waits for as it is
    static Way Mergeable(const std::string& itemType = "");
    static Way Three(const std::string& itemId);
    static Way ThreeThat(std::function<bool(const ItemInfo& item)> fits);
    static Way NewSite();  // three whose merge has to be built
    // From the finest of a family downwards, what waits for its builder, then three that make the next one, and a plane that brings
    // some; then a chest that offers some, and what gives more of them
    static std::vector<Way> ToMore(const std::vector<std::string>& family);
    // Chests, all or these alone: on the land, aboard a plane there, in the shop, or where new land has some
    static std::vector<Way> ToChests(const std::vector<std::string>& chests = {});
    static Way Aboard(std::function<bool(const ItemInfo& item)> fits);  // a plane of the main map that brings such a thing
    static Way RedWorker();  // who has the least left of his hour
    static Way Statue();     // one that stands, and gives presents
    static Way Site();       // what still has to be built
    static Way Unbuilt();    // what waits for a builder, houses, too
    static Way SiteOf(std::vector<std::string> items);  // one of these, which waits for a builder
    static Way BuiltNow(const std::string& itemId);     // its site, also while a builder is there
    static Way Customer();   // the friend whose order is furthest on
    static Way Harvest(std::vector<std::string> goods = {});  // the next one, of all goods or of these
    static Way NextLand();   // the first that is still under clouds
    static Way Sun();        // those that drift by now and then
    // Buttons of the display; that of a function which the player doesn't have leads nowhere.
    static Way Button(const std::string& path);
    static Way Story();      // the first of its tasks
    static Way Shop();
    static Way Orders();
    static Way Zoo();        // the way there, on the page that leads to other maps
    static Way ZooGifts();   // and on to a gift there, or the bush that has some first
    static Way Town();       // the way there, on the same page
    static Way LuckyCards();
    static Way Dialog(const std::string& layout);
    static Way Page(FollowType type = FollowType::FB);  // where players meet
    static Way Setting(int part);  // the settings point at it
};

// The ways to one thing, the best first. Who was led along the first one in vain, or finds nobody free to build there, is led along the
// next one that helps at once.
class Ways {
public:
    Ways(std::vector<Way> ways) : m_ways(std::move(ways)) {}
    Ways(std::initializer_list<Way> ways) : m_ways(ways) {}

    bool Exist() const;
    // Whether it can be done so often along the first that is open.
    bool Suffice(int times) const;
    // Along the first that is open. Where none is, the player is told so, and gets false.
    bool Lead() const;
    // The cell of the main map to which that way leads, or ""
    std::string Goal() const;
    bool MustWait() const;  // the same as at what lies there

private:
    const Way* First() const;

    std::vector<Way> m_ways;
};
