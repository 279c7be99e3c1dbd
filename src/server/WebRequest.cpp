/*
 * Turns the bytes of a connection into requests and reads what their headers say about sender and
 * packing. Read appends what has arrived, then goes through the head, the choice of how the body
 * is measured, and the body or its chunks, going on where it stopped last time. After kWhole the
 * caller must Take the request before reading on; bytes of the next one stay behind for an empty
 * Read. Unpack is a separate step on a request that is complete.
 */
#include "server/WebRequest.h"

#include <arpa/inet.h>
#include <zlib.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <iterator>
#include <utility>
#include <vector>

#include "engine/core/Strings.h"

constexpr size_t kLongestHead = 16 << 10;
constexpr size_t kLongestLine = 1 << 10;  // between chunks

static std::string Small(std::string_view text) {
    std::string small(text);
    // By way of unsigned char, since tolower isn't defined for negative values.
    std::transform(small.begin(), small.end(), small.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return small;
}

// Digits and nothing else, as far as they fit into a length.
static std::optional<size_t> Number(std::string_view digits, int base) {
    size_t number = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, base);
    // Refuses empty text, signs, a number too large for size_t, and anything behind the digits,
    // such as "12x".
    if (error != std::errc() || end != digits.data() + digits.size())
        return std::nullopt;
    return number;
}

// A header that is missing and one that is empty look the same to the caller.
std::string WebRequest::Header(std::string_view name) const {
    auto found = headers.find(Small(name));
    return found == headers.end() ? "" : found->second;
}

// What stands before it in the list is what the sender says.
std::string WebRequest::Address() const {
    // Takes the last entry: "a, b" gives "b". Without a comma rfind + 1 is 0, which takes the
    // whole text.
    std::string asked = Header("x-forwarded-for"), address(Trim(std::string_view(asked).substr(asked.rfind(',') + 1)));
    in6_addr parts;
    // IPv4 addresses and unreadable text go back as they are. IPv4 written as IPv6 must, too: its
    // first half is the same for everybody, so all these clients would become one.
    if (inet_pton(AF_INET6, address.c_str(), &parts) != 1 || IN6_IS_ADDR_V4MAPPED(&parts))
        return address;
    std::fill(parts.s6_addr + 8, std::end(parts.s6_addr), 0);
    char half[INET6_ADDRSTRLEN];
    return inet_ntop(AF_INET6, &parts, half, sizeof half);
}

static bool IsPlain(const std::string& packing) { return packing.empty() || packing == "identity"; }

// It stands at the end of what gzip packs. Other ways don't tell, and make a thousand bytes of one at best.
size_t WebRequest::PlainSize() const {
    // A gzip file has at least 10 bytes of header and 8 at its end, the last 4 of which are the
    // size, lowest byte first: 0, 1, 0, 0 means 256.
    constexpr size_t kTail = 4, kLeast = 18, kMost = 1032;
    std::string packing = Small(Header("content-encoding"));
    if (IsPlain(packing) || body.size() < kLeast)
        return body.size();
    if (packing != "gzip")
        return body.size() * kMost;
    size_t size = 0;
    for (size_t i = 0; i < kTail; ++i)
        size |= size_t((unsigned char)body[body.size() - kTail + i]) << 8 * i;
    return size;
}

int WebRequest::Unpack(size_t largest) {
    std::string packing = Small(Header("content-encoding"));
    if (IsPlain(packing))
        return 200;
    if (packing != "gzip" && packing != "deflate")
        return 415;
    size_t promised = PlainSize();
    // Only gzip states a size. For deflate the number is an upper bound, and a small body may stay
    // far below it.
    if (promised > largest && packing == "gzip")
        return 413;
    // Adding 32 lets zlib tell from the header whether it is gzip or zlib.
    constexpr int kAnyHeader = MAX_WBITS + 32;
    z_stream stream{};
    if (inflateInit2(&stream, kAnyHeader) != Z_OK)
        return 500;
    std::string plain;
    stream.next_in = reinterpret_cast<Bytef*>(body.data());
    stream.avail_in = uInt(body.size());
    int result = Z_OK;
    // Stops soon after the limit or the promise is passed, at most one piece too far, so a false
    // promise can't fill the memory. Equality goes on, because the end of the stream may still
    // have to be read.
    while (result == Z_OK && plain.size() <= std::min(largest, promised)) {
        char piece[16 << 10];
        stream.next_out = reinterpret_cast<Bytef*>(piece);
        stream.avail_out = sizeof piece;
        result = inflate(&stream, Z_NO_FLUSH);
        plain.append(piece, sizeof piece - stream.avail_out);
    }
    // A stream that is cut off fails here, and so does one with more bytes behind it.
    bool isWhole = result == Z_STREAM_END && stream.avail_in == 0;
    inflateEnd(&stream);
    if (plain.size() > largest)
        return 413;
    if (!isWhole)
        return 400;
    body = std::move(plain);
    headers.erase("content-encoding");  // it may be read again
    return 200;
}

int RequestReader::Read(std::string_view arrived) {
    m_bytes += arrived;
    int status = m_hasHead ? kWhole : ReadHead();
    if (status == kWhole)
        status = m_isChunked ? ReadChunks() : ReadBody();
    // Drops what has been used. What follows a complete request remains for the next one.
    m_bytes.erase(0, m_at);
    m_at = 0;
    return status;
}

// Makes the reader ready for the next head, but keeps the bytes that have arrived already.
WebRequest RequestReader::Take() {
    m_hasHead = m_isChunked = false;
    m_next = Chunk::Size;
    return std::exchange(m_request, {});
}

int RequestReader::ReadHead() {
    size_t end = m_bytes.find("\r\n\r\n");
    // While the end isn't found, npos gives way to the number of bytes so far, so a head that
    // never ends is refused, too.
    if (std::min(end, m_bytes.size()) > kLongestHead)
        return 431;
    if (end == std::string::npos)
        return kMore;
    m_at = end + 4;
    // Set before the lines are read, so that Head() also gives a request that is then refused.
    m_hasHead = true;
    int status = ReadHeadLines(std::string_view(m_bytes).substr(0, end));
    return status == kWhole ? ExpectBody() : status;
}

static bool HasControls(std::string_view line) {
    // Finds a lone CR or LF, too, since the lines are split only at both together. Tabs are
    // allowed.
    return std::any_of(line.begin(), line.end(), [](unsigned char c) { return (c < ' ' && c != '\t') || c == 127; });
}

// What another program on the way might understand differently is refused.
int RequestReader::ReadHeadLines(std::string_view text) {
    std::vector<std::string> lines;
    for (size_t at = 0, end; at < text.size(); at = end + 2) {
        end = std::min(text.find("\r\n", at), text.size());
        lines.emplace_back(text.substr(at, end - at));
    }
    if (lines.empty() || std::any_of(lines.begin(), lines.end(), HasControls))
        return 400;
    std::vector<std::string> first = Split(lines[0], ' ');
    if (first.size() != 3 || !first[1].starts_with('/') || !first[2].starts_with("HTTP/1."))
        return 400;
    m_request.method = first[0];
    size_t end = std::min(first[1].find('?'), first[1].size());
    m_request.path = first[1].substr(0, end);
    // Without a "?" end is already the size, and one more would make substr throw. "/a?b=1" gives
    // the path "/a" and the query "b=1".
    m_request.query = first[1].substr(std::min(end + 1, first[1].size()));
    for (size_t i = 1; i < lines.size(); ++i) {
        size_t colon = lines[i].find(':');
        std::string name = Small(lines[i].substr(0, colon));
        // This also refuses a space before the colon and a line that continues the one above.
        if (colon == std::string::npos || name.empty() || name.find_first_of(" \t") != std::string::npos)
            return 400;
        // Repeated headers are joined. Two content-lengths of 5 become "5, 5", which isn't a
        // number, so ExpectBody refuses them.
        std::string& value = m_request.headers[name];
        value += (value.empty() ? "" : ", ") + std::string(Trim(lines[i].substr(colon + 1)));
    }
    m_request.isLast = first[2] == "HTTP/1.0" || Small(m_request.Header("connection")) == "close";
    return kWhole;
}

int RequestReader::ExpectBody() {
    std::string length = m_request.Header("content-length"), coding = Small(m_request.Header("transfer-encoding"));
    std::optional<size_t> size = length.empty() ? 0 : Number(length, 10);
    m_isChunked = !coding.empty();
    // With both a length and chunks, two readers could disagree on where the body ends.
    if (!size || (m_isChunked && !length.empty()))
        return 400;
    if (m_isChunked && coding != "chunked")
        return 501;
    // The limit may depend on the head, so it can be asked only now. A chunked body has size 0
    // here and is measured chunk by chunk.
    m_largest = m_largestBody(m_request);
    if (*size > m_largest)
        return 413;
    m_left = *size;
    // Nobody needs to be told to go on when part of the body is here already.
    bool waits = m_at == m_bytes.size() && (m_left > 0 || m_isChunked);
    return waits && Small(m_request.Header("expect")) == "100-continue" ? kGoOn : kWhole;
}

// Serves whole bodies and single chunks alike. With nothing left to read it is kWhole at once,
// which lets ReadChunks get to its first line.
int RequestReader::ReadBody() {
    size_t count = std::min(m_left, m_bytes.size() - m_at);
    m_request.body.append(m_bytes, m_at, count);
    m_at += count;
    m_left -= count;
    return m_left > 0 ? kMore : kWhole;
}

std::optional<std::string> RequestReader::Line() {
    size_t end = m_bytes.find("\r\n", m_at);
    if (end == std::string::npos)
        return std::nullopt;
    std::string line = m_bytes.substr(m_at, end - m_at);
    m_at = end + 2;
    return line;
}

int RequestReader::ReadChunks() {
    // For "5", "hello", "", "0", "", each ended by CRLF, m_next goes from Size to End, back to
    // Size after the empty line, then to Trailer, where the last empty line completes the body.
    while (ReadBody() == kWhole) {
        std::optional<std::string> line = Line();
        // An unfinished line may wait for more, but not grow beyond kLongestLine.
        if (!line)
            return m_bytes.size() - m_at > kLongestLine ? 400 : kMore;
        if (m_next == Chunk::Trailer && line->empty())
            return kWhole;
        if (m_next == Chunk::End && !line->empty())
            return 400;
        if (m_next == Chunk::End)
            m_next = Chunk::Size;
        else if (int status = m_next == Chunk::Size ? BeginChunk(*line) : kWhole; status != kWhole)
            return status;
    }
    return kMore;
}

int RequestReader::BeginChunk(const std::string& line) {
    // What follows a ";" is left out: "1a;x=y" is a chunk of 26 bytes.
    std::string digits = line.substr(0, line.find(';'));
    std::optional<size_t> size = Number(Trim(digits), 16);
    if (!size)
        return 400;
    // The body never exceeds m_largest, so the difference can't wrap, whereas adding a huge size
    // to the body's could.
    if (*size > m_largest - m_request.body.size())
        return 413;
    m_left = *size;
    // A chunk of size 0 is the last; only trailer lines follow, and ReadChunks drops them.
    m_next = m_left > 0 ? Chunk::End : Chunk::Trailer;
    return kWhole;
}
