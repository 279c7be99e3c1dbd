#pragma once

// How many callbacks threw something that Guard has caught. A test can insist on none.
int ThrownCount();
