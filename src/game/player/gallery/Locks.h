#pragma once

#include <functional>
#include <string>

// What keeps a chapter or a picture shut, and what opens it. Each opens nothing while it is there already.
struct Locks {
    // A friend, by how many are awake before; and the chapter that waits for them.
    static void OpenUnlockedRole(int friends, int type, int chapter);
    static void OpenUnlockedLevel(int playerLevel);
    // A video opens what the key says, "1,101" or "1,101,3"; then the callback.
    static void OpenUnlockedWatchCd(const std::string& key, std::function<void()> opened);

    // The friend's face
    static std::string FaceOf(int friends);
};
