/*
 * Holds one text under its id, with a string for each language. A new language needs both a field
 * and its name in RECORD.
 */
#pragma once

#include "engine/data/Record.h"

// A text in all languages.
struct LanguageInfo {
    int id = 0;
    std::string zhongwen;
    std::string yingwen;
    std::string deyu;
    std::string riyu;
    std::string fanti;
    std::string fayu;
    std::string hanyu;
    std::string Italian;
    std::string putaoya;
    std::string xibanya;

    RECORD(LanguageInfo, id, zhongwen, yingwen, deyu, riyu, fanti, fayu, hanyu, Italian, putaoya, xibanya);
};
