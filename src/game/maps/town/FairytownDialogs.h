#pragma once

#include <string>

#include "game/ui/BaseDialog.h"

// A whole street is home, and stands on a stage. Its friend has a word to say.
class FairytownbuildComplete : public BaseDialog {
public:
    static Object* Open(int areaId);
    void InitUI() override;

private:
    void ShowStreet();
    Task Celebrate();

    int m_areaId = 1;
};

// How a statue is made on the main map, before it can stand in the town as well.
class FairytownHelp : public BaseDialog {
public:
    static Object* Open(const std::string& itemId);
};
