/*
 * Trims, reads, prints, splits, joins and replaces text. Numbers go through from_chars and
 * to_chars, so the locale has no say in them.
 */
#include "engine/core/Strings.h"

#include <charconv>
#include <cmath>

std::string_view Trim(std::string_view text) {
    auto blank = [](char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; };
    while (!text.empty() && blank(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && blank(text.back()))
        text.remove_suffix(1);
    return text;
}

template <class T>
static T Parse(std::string_view text) {
    text = Trim(text);
    // The number reader takes neither leading blanks nor a plus sign.
    if (text.starts_with('+'))
        text.remove_prefix(1);
    // Stays 0 when nothing can be read or the number doesn't fit. What follows a number is
    // ignored: "12px" gives 12.
    T value{};
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

int ToInt(std::string_view text) { return Parse<int>(text); }
int64_t ToInt64(std::string_view text) { return Parse<int64_t>(text); }
double ToDouble(std::string_view text) { return Parse<double>(text); }

// Stricter than ToInt: the whole text must be the number, so " 5" and "+5" fail here.
bool IsInt(std::string_view text) {
    int value;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return !text.empty() && error == std::errc() && end == text.data() + text.size();
}

template <class T>
static std::string Print(T value) {
    char buffer[64];
    auto [end, error] = std::to_chars(buffer, buffer + sizeof buffer, value);
    return std::string(buffer, end);
}

// Whole numbers print plainly, also where the shortest form would be 1e+06.
template <class T>
static std::string PrintReal(T value) {
    // Below 1e15 the cast to int64_t is exact. Infinity and NaN fail the test and go to Print.
    if (value == std::trunc(value) && std::abs(value) < 1e15)
        return Print(int64_t(value));
    return Print(value);
}

std::string ToText(double value) { return PrintReal(value); }
std::string ToText(float value) { return PrintReal(value); }
std::string ToText(int value) { return Print(value); }
std::string ToText(int64_t value) { return Print(value); }

// Gives at least one piece, and empty ones are kept: "a,,b" has three, and an empty text gives one
// empty piece.
std::vector<std::string> Split(std::string_view text, char at) {
    std::vector<std::string> pieces;
    for (;;) {
        size_t end = text.find(at);
        pieces.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos)
            return pieces;
        text.remove_prefix(end + 1);
    }
}

std::string Join(const std::vector<std::string>& pieces, std::string_view with) {
    std::string text;
    for (size_t i = 0; i < pieces.size(); ++i) {
        if (i > 0)
            text += with;
        text += pieces[i];
    }
    return text;
}

// One pass from left to right. What was put in isn't searched again, so "a" to "aa" ends. An empty
// search text changes nothing.
std::string Replace(std::string text, std::string_view what, std::string_view with) {
    size_t at = what.empty() ? std::string::npos : text.find(what), from = 0;
    if (at == std::string::npos)
        return text;
    std::string replaced;
    for (; at != std::string::npos; at = text.find(what, from)) {
        replaced.append(text, from, at - from).append(with);
        from = at + what.size();
    }
    return replaced.append(text, from);
}
