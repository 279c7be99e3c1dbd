/*
 * Looks through the story rows for the first that fits what has happened, and sends its id out as
 * a PLAYSTORY event. The methods that start a story differ in the test they hand to Begin; none
 * asks here whether the row was played before. The second half keeps the ids of owed stories as
 * one comma-separated text in the store, which is read afresh for each call and written back when
 * it changes.
 */
#include "game/core/Stories.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"

// The first fit in list order ends the search, so of two rows with the same trigger the later one
// isn't reached.
template <class Fits>
static bool Begin(Fits&& fits) {
    for (const auto& line : GameModelManager::Instance().listStory())
        if (fits(*line)) {
            EventManager::dispatchEvent(EventType::PLAYSTORY, line->id);
            return true;
        }
    return false;
}

// Whole entries are compared: "[10,20]" holds "20" but not "2".
static bool Lists(const std::string& items, const std::string& itemId) {
    auto listed = Split(Replace(Replace(items, "[", ""), "]", ""), ',');
    return std::find(listed.begin(), listed.end(), itemId) != listed.end();
}

// "LEVEL;[ITEM,ITEM]": one of the items, from that level on.
static void FirstSight(const char* code, const std::string& itemId) {
    Begin([&](const StoryInfo& line) {
        // A row with another code gives no parts, and the size test then stops before parts[0] is
        // read. "5;[10811,10812]" fits item 10812 from player level 5 on, not at level 4.
        auto parts = line.apperaType == code ? Split(line.apperaCanshu, ';') : std::vector<std::string>();
        return parts.size() >= 2 && ToInt(parts[0]) <= GameData::Instance().playInfo->playerLevel && Lists(parts[1], itemId);
    });
}

void Stories::LandOpened(int mapType) {
    Begin([=](const StoryInfo& line) { return line.apperaType == "3" && line.apperaCanshu == ToText(mapType); });
}

bool Stories::TaskDone(int taskId) {
    return Begin([=](const StoryInfo& line) { return line.apperaType == "2" && line.apperaCanshu == ToText(taskId); });
}

void Stories::ItemMade(const std::string& itemId) { FirstSight("6", itemId); }

void Stories::ItemFound(const std::string& itemId) { FirstSight("5", itemId); }

void Stories::Felled(const std::string& itemId) {
    Begin([&](const StoryInfo& line) { return line.apperaType == "4" && Lists(line.apperaCanshu, itemId); });
}

void Stories::Play(int storyId) {
    Begin([=](const StoryInfo& line) { return line.id == storyId; });
}

// Those that wait

static constexpr const char* kOwed = "owedStories";

static void Keep(const std::vector<int>& stories) {
    std::vector<std::string> texts;
    for (int story : stories)
        texts.push_back(ToText(story));
    Store::SetText(kOwed, Join(texts, ","));
}

std::vector<int> Stories::Owed() {
    std::vector<int> stories;
    // Whatever reads as 0 is left out, so 0 can't be the id of an owed story.
    for (const std::string& text : Split(Store::Text(kOwed), ','))
        if (int story = ToInt(text))
            stories.push_back(story);
    return stories;
}

void Stories::Owe(int storyId) {
    auto stories = Owed();
    if (std::find(stories.begin(), stories.end(), storyId) != stories.end())
        return;
    stories.push_back(storyId);
    Keep(stories);
}

void Stories::Begun(int storyId) {
    auto stories = Owed();
    // std::erase gives the number removed, so nothing is written when the story wasn't owed.
    if (std::erase(stories, storyId))
        Keep(stories);
}
