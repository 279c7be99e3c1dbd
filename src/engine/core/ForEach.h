#pragma once

// FOR_EACH(macro, fixed, a, b, c) writes macro(fixed, a) macro(fixed, b) macro(fixed, c), for up to 256 names.
#define FE_PARENS ()
#define FE_EXPAND(...) FE_EXPAND4(FE_EXPAND4(FE_EXPAND4(FE_EXPAND4(__VA_ARGS__))))
#define FE_EXPAND4(...) FE_EXPAND3(FE_EXPAND3(FE_EXPAND3(FE_EXPAND3(__VA_ARGS__))))
#define FE_EXPAND3(...) FE_EXPAND2(FE_EXPAND2(FE_EXPAND2(FE_EXPAND2(__VA_ARGS__))))
#define FE_EXPAND2(...) FE_EXPAND1(FE_EXPAND1(FE_EXPAND1(FE_EXPAND1(__VA_ARGS__))))
#define FE_EXPAND1(...) __VA_ARGS__

#define FOR_EACH(macro, fixed, ...) __VA_OPT__(FE_EXPAND(FE_NEXT(macro, fixed, __VA_ARGS__)))
#define FE_NEXT(macro, fixed, first, ...) macro(fixed, first) __VA_OPT__(FE_AGAIN FE_PARENS(macro, fixed, __VA_ARGS__))
#define FE_AGAIN() FE_NEXT
