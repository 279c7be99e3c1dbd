/*
 * Reports a name or number registered from two different places and aborts, and turns a code place
 * into "file:line" text.
 */
#include "engine/core/Registry.h"

#include <cstdio>
#include <cstdlib>

void Clash(const std::string& what, const std::string& one, const std::string& other) {
    std::fprintf(stderr, "%s is taken twice: by %s and by %s\n", what.c_str(), one.c_str(), other.c_str());
    std::abort();
}

std::string PlaceOf(CodePlace code) {
    return code.file + (":" + std::to_string(code.line));
}
