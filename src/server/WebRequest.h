#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

struct WebRequest {
    std::string method, path, query;  // what stands behind the path's "?"
    std::map<std::string, std::string, std::less<>> headers;  // by their names in small letters
    std::string body;
    bool isLast = false;   // the line ends with its answer
    bool isLarge = false;  // it may take much time and memory

    std::string Header(std::string_view name) const;
    // The address for which whatever stands between the server and the world asks; empty when nothing does. One client has all
    // IPv6 addresses that share their first half, so that is given.
    std::string Address() const;
    // Of the body when it is unpacked, as it says itself.
    size_t PlainSize() const;
    // Unpacks a compressed body. Gives the status to refuse it with, or 200; unpacked, it has the same limit.
    int Unpack(size_t largest);
};

// Puts requests together out of the bytes of one line, as they arrive. It never holds more than a request may have, and
// stops at the first byte that has no place in one.
class RequestReader {
public:
    // How long a body may be, by what stands before it.
    using Limit = std::function<size_t(const WebRequest& head)>;
    explicit RequestReader(Limit largestBody) : m_largestBody(std::move(largestBody)) {}

    static constexpr int kMore = 0, kGoOn = 100, kWhole = 200;
    // kMore while something is missing, kGoOn when the sender waits for that word, kWhole when there is a request to
    // take, otherwise the status to refuse it with.
    int Read(std::string_view arrived);
    WebRequest Take();
    bool IsEmpty() const { return !m_hasHead && m_bytes.empty(); }
    // What stands before the body that is arriving; none before it is whole.
    const WebRequest* Head() const { return m_hasHead ? &m_request : nullptr; }
    size_t Size() const { return m_bytes.size() + m_request.body.size(); }

private:
    enum class Chunk { Size, End, Trailer };  // what comes after the bytes that are left

    std::optional<std::string> Line();
    int ReadHead();
    int ReadHeadLines(std::string_view text);
    int ExpectBody();
    int ReadBody();
    int ReadChunks();
    int BeginChunk(const std::string& line);

    Limit m_largestBody;
    WebRequest m_request;
    std::string m_bytes;
    size_t m_at = 0;    // so many of them are read
    size_t m_left = 0;  // of the body, or of its chunk
    size_t m_largest = 0;
    bool m_hasHead = false, m_isChunked = false;
    Chunk m_next = Chunk::Size;
};
