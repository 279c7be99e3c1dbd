#include "engine/core/Value.h"

#include "engine/core/Strings.h"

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
    if (auto* value = If<std::string>()) {
        if (*value == "true")
            return 1;
        if (*value == "false" || value->empty())
            return 0;
        return ToDouble(*value);
    }
    throw ValueError();
}

std::string Value::Text() const {
    if (Empty())
        return {};
    if (auto* value = If<bool>())
        return *value ? "true" : "false";
    if (auto* value = If<std::string_view>())
        return std::string(*value);
    return ToText(Number());
}
