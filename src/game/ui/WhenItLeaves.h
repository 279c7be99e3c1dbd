#pragma once

#include <functional>

class BaseDialog;

// For what a dialog changes around itself: runs once, when it begins to leave or ends otherwise. When it has gone the same dialog
// may be open again.
void WhenItLeaves(BaseDialog& dialog, std::function<void()> back);
