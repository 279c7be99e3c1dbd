#pragma once

#include <string>

#include "engine/core/Math.h"
#include "game/core/Hook.h"

class PlayInfo;

// Where things happen of which others hear
enum class MapKind { Main, Island, Other };

// What the core tells and asks the parts of the game that are built on it. A part adds its side when it is made,
// and what may end before the game does says who owns the call:
//     Hooks::tiLiSpent.Add(MapKind::Main, [this](int stamina) { MakeNoise(stamina); });
//     Hooks::eachSecond.Add(this, [this] { ShowTime(); });
struct Hooks {
    // A map's stamina was spent. Whoever counts it says on which maps.
    static inline HookOf<MapKind, void(int value)> tiLiSpent;

    // Task counters, by their id or kind, and how far they move. The last one is for the monthly pass.
    static inline Hook<void(int id, int num)> dailyTask;
    static inline Hook<void(int id, int num)> weeklyTask;
    static inline Hook<void(int id, int num)> newbieTask;
    static inline Hook<void(int kind, int num)> monthlyPassTask;
    // Main tasks of a type; an item id narrows them to those that list it.
    static inline Hook<void(int type, const std::string& itemId)> mainTask;

    // What a pet buff adds, by its id: the pets say.
    static inline Hook<float(int buffId)> petBuff;
    // The monthly pass may grant shorter building.
    static inline Hook<bool()> passCutsBuildTime;

    // A reward that the profile has already flies from a place in the world to its counter.
    static inline Hook<void(const std::string& itemId, Vec3 from, int amount)> rewardFlies;
    // Deliveries wait for the map: a plane brings each that has none yet, from this place in the world.
    static inline Hook<void(Vec3 from)> planesCome;
    // A number that the rankings show may have changed.
    static inline Hook<void(int kind)> rankingChanged;
    // Shows a language text as a floating tip.
    static inline Hook<void(int textId)> showTip;
    // The same as soon as the player has begun to play and nothing lies over the map
    static inline Hook<void(int textId)> showTipInPlay;
    // A new day has begun for the player, and before it perhaps a new week, counted from Monday: the monthly pass counts
    // by weeks. Each map's display notices while it is shown. Who shows what is new today comes last.
    static inline Hook<void()> newWeek;
    static inline Hook<void()> newDay;
    // Once a second while the main map is shown: offers count down here. Events begin and end in the frames after it.
    static inline Hook<void()> eachSecond;
    // The same on every map
    static inline Hook<void()> eachSecondAnywhere;
    // The main screen may offer a stamina pack.
    static inline Hook<void()> offerTiLiBag;
    // One more of the storybook's friends has come to the land.
    static inline Hook<void()> friendCame;
    // New avatars wait behind the head button.
    static inline Hook<void()> headRedPoint;
    // The player looks at the avatars: those of the costumes that events gave are granted by now.
    static inline Hook<void()> addAvatars;
    // Something that lives in the zoo was earned elsewhere: it waits there until the player comes.
    static inline Hook<void(const std::string& itemId, int count)> toZoo;
    // The zoo's magnet has changed; the zoo saves it with its own record.
    static inline Hook<void()> saveZooMagnet;
    // Another player's progress stands here, or none: models forget what they remember without saving it. Saved records
    // are replaced already.
    static inline Hook<void()> playerChanged;
    // Somewhere the player can no longer be: the main map opens instead.
    static inline Hook<bool(const std::string& scene)> mapIsGone;
    // The models are ready and the first map may open.
    static inline Hook<void()> gameReady;
};
