/*
 * Reads and writes UTF-8 one character at a time. Mended and CharacterCount both go through
 * NextCharacter, which takes at least one byte off a text that isn't empty, so their loops end.
 */
#include "engine/core/Utf8.h"

constexpr char32_t kBroken = 0xFFFD;

char32_t NextCharacter(std::string_view& text) {
    auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    unsigned first = byte(0);
    // 0 marks a byte that can't begin a character: 0x80 to 0xBF, and 0xF8 upwards.
    size_t length = first < 0x80 ? 1 : first >= 0xF0 && first < 0xF8 ? 4 : first >= 0xE0 ? 3 : first >= 0xC0 ? 2 : 0;
    // Keeps the payload bits of the first byte. For C3 A9 the length is 2, C3 & 1F gives 3, and 3
    // << 6 | 29 gives E9.
    char32_t character = length == 1 ? first : first & (0xFFu >> (length + 1));
    for (size_t i = 1; i < length; ++i) {
        // Behind the end byte() gives 0, so a character cut short fails here too. A length of 0
        // also ends the loop.
        if ((byte(i) & 0xC0) != 0x80)
            length = 0;
        character = character << 6 | (byte(i) & 0x3F);
    }
    text.remove_prefix(length ? length : 1);
    return length ? character : kBroken;
}

void AppendCharacter(std::string& text, char32_t c) {
    if (c < 0x80) {
        text += char(c);
    } else if (c < 0x800) {
        text += char(0xC0 | c >> 6);
        text += char(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
        text += char(0xE0 | c >> 12);
        text += char(0x80 | (c >> 6 & 0x3F));
        text += char(0x80 | (c & 0x3F));
    } else {
        text += char(0xF0 | c >> 18);
        text += char(0x80 | (c >> 12 & 0x3F));
        text += char(0x80 | (c >> 6 & 0x3F));
        text += char(0x80 | (c & 0x3F));
    }
}

std::string Mended(std::string_view text) {
    std::string mended;
    while (!text.empty()) {
        const char32_t c = NextCharacter(text);
        // The bytes may be well formed and still give a surrogate or a number above the last
        // character.
        const bool isCharacter = c < 0xD800 || (c >= 0xE000 && c <= 0x10FFFF);
        const bool isControl = c < ' ' || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029;  // the last two end a line
        AppendCharacter(mended, isControl ? U' ' : isCharacter ? c : kBroken);
    }
    return mended;
}

int CharacterCount(std::string_view text) {
    int count = 0;
    for (; !text.empty(); ++count)
        NextCharacter(text);
    return count;
}
