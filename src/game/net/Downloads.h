#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/net/Http.h"

// The files that are being fetched from the network, and how far they are.
class Downloads {
public:
    // Fetches it, unless that address is listed already.
    static bool AddToLoadList(HttpRequest request, std::function<void(const HttpAnswer&)> callback);
    static void RemoveHttpList(const std::string& url);
    // What hasn't arrived yet never will, and counts as failed. Callbacks of it don't come.
    static void CancelAllRequest();
    static bool IsLoadFairl();
    // The part that has arrived, 0 to 1; 0 when nothing is listed.
    static float ReturnLoadProgress();

private:
    enum class State { Running, Finished, Failed };
    struct Entry {
        std::string url;
        Http::Request request;
        State state = State::Running;
    };
    static inline std::vector<Entry> wwwlist;
};
