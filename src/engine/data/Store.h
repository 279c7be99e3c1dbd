#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// The key-value preferences in which the whole progress lives. Everything is in memory; what has changed goes to the
// disk in one transaction at the frame's end. It is written while the frame is drawn, and the next frame begins when it
// is there: a killed process costs at most the current frame. Text, whole numbers and fractions are told apart: 0, -1
// and absent are three states.
class Store {
public:
    // Reads the file. A damaged one is set aside and a new one begun with what can still be read. An empty path keeps all in memory.
    static bool Open(const std::string& path);
    // False while a sound file can't be read, most likely because a second game holds it. Each call tries again; until
    // it succeeds nothing is written.
    static bool Ready();
    static void Close();

    static std::string Text(std::string_view key, std::string_view otherwise = "");
    static int Int(std::string_view key, int otherwise = 0);
    static int64_t Int64(std::string_view key, int64_t otherwise = 0);
    static float Float(std::string_view key, float otherwise = 0);
    // Seconds since a moment that is kept there, by the rule of Clock::Since.
    static int64_t Since(std::string_view key);
    static bool Has(std::string_view key);
    static std::vector<std::string> Keys();

    static void SetText(std::string_view key, std::string value);
    static void SetInt(std::string_view key, int64_t value);
    static void SetFloat(std::string_view key, float value);
    static void Delete(std::string_view key);
    static void DeleteAll();

    // Keeps a text that couldn't be read under a name of its own before something new takes its place.
    static void SetAside(std::string_view key);
    // Something couldn't be read since the file was opened.
    static bool Damaged();
    // The last game ended while the disk refused what was played.
    static bool Behind();
    // What must be brought into the store before it writes: records that gather their changes over a frame.
    static void BeforeFlush(std::function<void()> work);
    // Begins to write what has changed, on a thread of its own.
    static void Write();
    // Waits until it is written. False when the disk refuses; the changes are kept and tried again.
    static bool Finish();
    // Both.
    static bool Flush();
    // The same for what must outlive a loss of power, too. It takes as long as the disk needs: for what money has bought.
    static bool Secure();
    // The same beside the game: what changes until this frame's end is settled on a thread of its own, and no frame waits.
    static void Settle();
    // Whether that is done. Where the disk refuses there is nothing to wait for.
    static bool Settled();
    // The disk refused the last changes, or will soon: it has hardly any room left.
    static bool Failing();
    // Nothing at all can be written where the file stands or should stand.
    static bool Locked();
};
