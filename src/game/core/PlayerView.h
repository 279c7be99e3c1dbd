#pragma once

#include <functional>
#include <string>
#include <vector>

// What lookups and drops ask about the player and about what is running. The parts of the game that know answer;
// until they do, the answer is that of a new game.
struct PlayerView {
    std::function<int()> roleLevel = [] { return 0; };
    std::function<int()> playerLevel = [] { return 1; };
    std::function<bool(int function)> functionOpen = [](int) { return false; };
    std::function<std::string()> language = [] { return std::string("en"); };
    std::function<int(const std::string& itemId)> bookState = [](const std::string&) { return 0; };
    std::function<bool(const std::string& cell)> cellOpen = [](const std::string&) { return false; };
    std::function<bool(int area, const std::string& cell)> inEventArea = [](int, const std::string&) { return false; };

    std::function<int()> seasonStage = [] { return 0; };
    std::function<int()> chapter = [] { return 1; };
    std::function<int()> pumpkinLine = [] { return 0; };
    std::function<int()> statueOpenLevel = [] { return 0; };
    std::function<int()> statueActiveLevel = [] { return 0; };
    std::function<std::string()> fairytownDrops = [] { return std::string(); };
    std::function<int(int kindType)> farmState = [](int) { return 0; };

    std::function<std::vector<int>()> openMapTypes = [] { return std::vector<int>(); };
    std::function<int()> sunEnergyStep = [] { return 0; };
    // The head picture of the costume that a role's item wears, if it wears one.
    std::function<std::string(const std::string& itemId)> dressHead = [](const std::string&) { return std::string(); };
    // The picture that stands for the player.
    std::function<std::string()> avatar = [] { return std::string("touxiang_baby"); };
    std::function<bool(int dressId)> townDressEarned = [](int) { return false; };
    std::function<std::vector<int>()> zooAnimals = [] { return std::vector<int>(); };
    std::function<int()> islandActivity = [] { return 0; };

    static PlayerView& Now();
};
