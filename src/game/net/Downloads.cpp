/*
 * Keeps one list entry per address and moves it from Running to Finished or Failed as the answer
 * comes in. Failed entries stay listed, so an address can be fetched again only after
 * RemoveHttpList.
 */
#include "game/net/Downloads.h"

#include <algorithm>

bool Downloads::AddToLoadList(HttpRequest request, std::function<void(const HttpAnswer&)> callback) {
    std::string url = request.url;
    if (std::ranges::count(wwwlist, url, &Entry::url) > 0)
        return false;
    wwwlist.push_back({.url = url});
    Http::Request sent = Http::Send(std::move(request), [url, callback = std::move(callback)](const HttpAnswer& answer) {
        // Looked up by address, since the list may have changed by now. The callback runs even
        // when the entry is gone.
        for (Entry& entry : wwwlist)
            if (entry.url == url)
                entry.state = answer.Good() ? State::Finished : State::Failed;
        callback(answer);
    });
    wwwlist.back().request = sent;
    return true;
}

void Downloads::RemoveHttpList(const std::string& url) {
    std::erase_if(wwwlist, [&](const Entry& entry) { return entry.url == url; });
}

void Downloads::CancelAllRequest() {
    for (Entry& entry : wwwlist)
        if (entry.state != State::Finished) {
            entry.request.Abort();
            entry.state = State::Failed;
        }
}

bool Downloads::IsLoadFairl() { return std::ranges::count(wwwlist, State::Failed, &Entry::state) > 0; }

float Downloads::ReturnLoadProgress() {
    // Failed ones count in the total: 3 finished of 4 give 0.75.
    return wwwlist.empty() ? 0 : float(std::ranges::count(wwwlist, State::Finished, &Entry::state)) / float(wwwlist.size());
}
