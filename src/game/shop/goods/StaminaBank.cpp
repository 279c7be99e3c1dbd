/*
 * Fills a bank up to its limit and writes the ticket, opening time and amount joined by a comma,
 * that identifies a purchase.
 */
#include "game/shop/goods/StaminaBank.h"

#include "engine/core/Strings.h"

std::string StaminaBank::Ticket() { return ToText(Inside().openTime) + "," + ToText(Inside().useTili); }

bool StaminaBank::Put(int stamina) {
    const Terms& terms = GetTerms();
    int before = Inside().useTili;
    if (Inside().isBuy || before >= terms.full || stamina < 1)
        return false;
    int now = Inside().useTili = std::min(terms.full, before + stamina);
    SaveBank();
    // With least 500 and full 800, going from 490 to 510 gives true, 510 to 530 false, and 790 to
    // 800 true.
    return (before < terms.least && now >= terms.least) || now == terms.full;
}
