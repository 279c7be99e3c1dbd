#pragma once

#include <cstdint>
#include <string>
#include <vector>

class PlayInfo;

// What this device knows of the progress in the cloud: the digests of the documents that it has sent there or taken from
// there, and whether its player has done anything since. What a start or the time changes by itself is no play.
class CloudNotes {
public:
    // The player does something.
    static void Played();
    static int64_t Rested();  // seconds since then; -1 when that isn't known
    // There is something to save: play, or a first document.
    static bool HasPlayed();
    // The same for a device that has the cloud's document `held` for its newest one there.
    static bool HasPlayedSince(const std::string& held);

    // A document leaves that holds what was played until Moment() was asked. It may arrive unheard.
    static int Moment();
    static void Leaves(const std::string& digest, int moment);
    static void Arrived(const std::string& digest, int64_t time);
    static void Refused(const std::string& digest);
    // So many have left unheard that the cloud is asked before another one does. If none of them is the newest there, the oldest
    // won't arrive any more.
    static bool AreFull();
    static void ForgetOldest();
    // The progress here goes on from this document of the cloud: it was taken over, or given up for what was played here.
    static void GoOnFrom(const std::string& digest, int64_t time, bool played);
    // A progress that was taken over doesn't go on from what other accounts hold.
    static void ForgetOthers();

    // All that the cloud may hold without anybody else having played; "" stands for nothing at all.
    static std::vector<std::string> Known();
    static bool GoesOnFrom(const std::string& digest);
    // Whether this account's progress has been met here, and whether the player has then gone on without the account.
    static bool HasMet();
    static bool HasLeft();
    // The account was empty then, and nothing that was saved from here is known to have arrived.
    static bool HasBegunHere();
    // What whoever chooses between two progresses sees of each
    static std::string LookOf(const PlayInfo& player);
    // The player logs out; and whether the progress still looks as it did then.
    static void Leave();
    static bool LooksAsLeft();
    // This device's own play in the newest document that has arrived, as far as `held` or an answer has told
    static int64_t MarkOf(const std::string& held);
    // When the last of them arrived, by the server's clock
    static int64_t Time();
    // What is stored here may not be what was sent. That holds for the account that is signed in, until one is met again.
    static void Forget();
    static bool IsForgotten();
};
