#pragma once

// Numbers and names that several parts of the game share.
struct MyEnum {
    // Ids of tweens
    static constexpr int BAGARROWANIID = 1001;
    static constexpr int JUMPUPDOWN = 1002;
    static constexpr int ZOOGIFTRED = 1003;
    static constexpr int ZOOBAGLEFTRIGHT = 1004;
    static constexpr int ZOOJUMPPANELSTRENGTH = 1005;
    static constexpr int SPACECRAFDANIID = 500;  // the airship adds its own code

    // The player's level from which the zoo can be entered
    static constexpr int LUCKANIMALLEVEL = 9;
    // Zoo levels, as they are shown, from which its features open
    static constexpr int LUCKSHOPBOXLEVEL = 4;
    static constexpr int LUCKHANDBOOKLEVEL = 4;
    static constexpr int LUCKGIFTLEVEL = 5;
    static constexpr int LUCKBAGLEVEL = 7;
    static constexpr int LUCKTRADLEVEL = 8;
    static constexpr int LUCKSHOPFREELEVEL = 5;
    static constexpr int LUCKDECORATELEVEL = 1000;
    static constexpr int NOVICELEVEL = 6;

    // Keys of the store
    static constexpr const char* PLAYINGGAMESCENE = "playIngGAmeScene";  // the map to open at the next start
    static constexpr const char* PLAYMODULEID = "playModuleid";
};
