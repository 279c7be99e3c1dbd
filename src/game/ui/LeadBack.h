#pragma once

#include <string>

class Object;

// When the dialog is gone, the picture of the button beside the map that leads back to it flies there, if it still stands.
void LeadBack(Object* dialog, const std::string& button);
