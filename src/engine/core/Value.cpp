/*
 * Turns a held value into a number or a text when To finds no exact match. Number tries the kinds
 * it knows in turn and throws for the rest; Text falls back on Number for what isn't a text
 * itself.
 */
#include "engine/core/Value.h"

#include "engine/core/Strings.h"
#include "engine/core/Written.h"

bool IsNumber(std::string_view text) {
    text = Trim(text);
    // std::from_chars takes no leading plus.
    if (text.starts_with('+'))
        text.remove_prefix(1);
    double value = 0;
    const char* end = text.data() + text.size();
    auto read = std::from_chars(text.data(), end, value);
    return read.ec == std::errc() && read.ptr == end;
}

double Value::Number() const {
    if (auto* value = If<int>())
        return *value;
    if (auto* value = If<bool>())
        return *value;
    if (auto* value = If<float>())
        return *value;
    if (auto* value = If<double>())
        return *value;
    if (auto* value = If<long>())
        return double(*value);
    // A plain text is read leniently: "abc" gives 0 here, while the same text as a Written throws.
    if (auto* value = If<std::string>()) {
        if (*value == "true")
            return 1;
        if (*value == "false" || value->empty())
            return 0;
        return ToDouble(*value);
    }
    if (auto* written = If<Written>()) {
        const std::string& text = written->text;
        // Goes through the branch above as a plain string, so both kinds share its rules for
        // truths and empty texts.
        if (text.empty() || text == "true" || text == "false" || IsNumber(text))
            return Value(text).Number();
    }
    // A Value that holds nothing ends here as well, though Text gives an empty text for it.
    throw ValueError();
}

std::string Value::Text() const {
    if (Empty())
        return {};
    if (auto* value = If<bool>())
        return *value ? "true" : "false";
    if (auto* value = If<std::string_view>())
        return std::string(*value);
    if (auto* written = If<Written>())
        return written->text;
    return ToText(Number());
}
