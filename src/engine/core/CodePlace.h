#pragma once

// A place in the code. As a default argument it is the place of the call, also with compilers that have no
// std::source_location yet:
//     static bool Add(const std::string& name, CodePlace code = CodePlace::Here());
struct CodePlace {
    const char* file;
    int line;

    static constexpr CodePlace Here(const char* file = __builtin_FILE(), int line = __builtin_LINE()) {
        return {file, line};
    }
};
