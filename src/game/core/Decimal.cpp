/*
 * Swaps each point for the separator that the language's texts hold.
 */
#include "game/core/Decimal.h"

#include "engine/core/Strings.h"
#include "game/core/Texts.h"

std::string Decimal(const std::string& number) {
    constexpr int kSign = 90040;
    return Replace(number, ".", Texts::Of(kSign));
}
