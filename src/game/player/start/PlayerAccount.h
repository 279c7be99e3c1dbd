#pragma once

#include <string>
#include <string_view>

#include "game/core/ServerRecords.h"

// What a player does with their account while the game runs. The screen is covered until it is done. Whoever leaves an
// account has their progress in its cloud first. What fails is told, and the game goes on as before.
class PlayerAccount {
public:
    // Signs in with the device's account and asks which progress goes on when its cloud holds another.
    static void SignIn();
    // Goes on with an account that the server has just let in; none tells that it hasn't.
    static void GoOnWith(Rec<LoginInfo> info);
    // Ties a guest's account to one of "IOS", "FACEBOOK", "GOOGLE" or "EMAIL", so that other devices can sign in to it.
    // Whoever has done that before is signed in to the account of that time: after a yes, if a guest's story has begun here.
    static void Bind(const std::string& platform);
    // The device goes on as a guest, with the progress that is there.
    static void LogOut();
    // The same, but somebody else begins their own story here.
    static void SwitchPlayer();
    // The account ends on the server, then its progress here: the next start sees to it, also after a crash.
    static void Delete();
    // The player doesn't wait any longer for what was begun here: the game goes on with what is known.
    static void GiveUp();
    static constexpr const char* kEnded = "accountEnded";
    // Kept on the device as soon as somebody has left their account: they may come back to it.
    static constexpr const char* kPlayedBefore = "playedBefore";
    // What is played here is past the first lesson: somebody would miss it.
    static bool HasStory();
    // Whether the player has told a name. Until then there is none, or one that the game has made up: this and so many letters.
    static constexpr std::string_view kUnnamed = "Player_";
    static constexpr int kNameLetters = 6;
    static bool HasToldName();
};
