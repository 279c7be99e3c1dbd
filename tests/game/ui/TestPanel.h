#pragma once

#include <gtest/gtest.h>

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "game/core/CommondInfo.h"

// The game was started by a tester, as long as this lives: maps that are entered meanwhile have the panel.
class TestPanel {
public:
    TestPanel() { CommondInfo::isintest = true; }
    ~TestPanel() { CommondInfo::isintest = false; }
    TestPanel(const TestPanel&) = delete;

    static void Press(int row, const std::string& typed = "") {
        auto panel = Scene::Find("Canvas/test");
        ASSERT_TRUE(panel);
        panel->Find("Button")->SetActive(true);
        panel->At<InputField>("Button/InputField").SetText(typed);
        auto button = panel->Find("Button/list/content/" + ToText(row));
        ASSERT_TRUE(button) << row;
        button->Get<Button>()->Click();
    }
};
