#pragma once

#include <cstdint>
#include <string>

struct sqlite3;

// What the store writes stands in a journal first. The file and its journal have room of their own, on which they live while
// the disk is full.
class Journal {
public:
    static constexpr int64_t kRoom = 256 << 10;

    // Where this file stands or should stand. A disk that doesn't tell has enough.
    static bool DiskHas(int64_t bytes, const std::string& path);

    // Into the file; the next write begins a new one. False when the disk refuses.
    static bool BringHome(sqlite3* file);
    // The same for a write that was refused. False when that finds no more room than before.
    static bool GiveWay(sqlite3* file);
    // Makes room for both where it has been used up and the disk has plenty. It is there once the journal has been brought home.
    static void KeepRoom(sqlite3* file);
    // Once it is home: it counts for nothing from now on, whatever file it lies beside, and keeps its room.
    static void Empty(sqlite3* file);
};
