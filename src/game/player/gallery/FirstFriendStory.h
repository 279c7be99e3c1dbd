#pragma once

// A player who met the first friend before the story could tell of it hears it at the next start. False when nothing waits.
bool ShowMergryJuqing();
