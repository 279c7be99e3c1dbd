/*
 * Collects rows by number and offers those that fit the scene as buttons. Open puts the panel on
 * the canvas, and OnCreate copies a button for each fitting row. The row's number travels as the
 * button's argument, by which ClickBtn finds the row again and hands its act the typed text.
 */
#include "game/ui/TestCtl.h"

#include <algorithm>

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Registry.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "game/core/CommondInfo.h"
#include "game/core/Texts.h"
#include "game/ui/UITipsManager.h"

COMPONENT(TestCtl, Component, ClickBtn, ClickDebugBtn);

static Registry<int, TestCtl::Row>& Rows() {
    // Made at the first call, so rows can be added by static initialisers in any order.
    static Registry<int, TestCtl::Row> rows("the testers' row");
    return rows;
}

static bool IsShown(const TestCtl::Row& row) {
    // kAnyBoard fits wherever there is an "itemParent". Other rows go by the beginning of the
    // name: "MainScene" fits "MainScene2" too.
    return row.map == TestCtl::kAnyBoard ? Scene::Find("itemParent") != nullptr : Scene::Name().starts_with(row.map);
}

bool TestCtl::Add(int type, Row row, CodePlace code) { return Rows().Add(type, std::move(row), code); }

int TestCtl::Amount(const std::string& typed, int otherwise) {
    constexpr int kMost = 1000000;  // so that no counter runs over
    // "-5" gives 0 and "2000000" gives 1000000, but otherwise is returned as it is, without these
    // limits.
    return typed.empty() ? otherwise : std::clamp(ToInt(typed), 0, kMost);
}

void TestCtl::Open() {
    bool any = false;
    Rows().Each([&](int, const Row& row) { any |= IsShown(row); });
    auto canvas = Scene::Find("Canvas");
    // Looking for "test" first keeps a second call from laying another panel over the one that is
    // there.
    if (CommondInfo::isintest && any && canvas && !canvas->Find("test"))
        Layouts::Create("test", canvas);
}

void TestCtl::OnCreate() {
    auto list = Owner().Find("Button/list/content");
    Object* model = list->ChildAt(0);
    Rows().Each([&](int type, const Row& row) {
        if (!IsShown(row))
            return;
        Object* button = model->Copy(list);
        button->SetName(ToText(type));
        button->Get<Button>()->argument = ToText(type);
        button->At<Image>("row/icon").SetPicture(row.icon);
        button->At<Label>("row/text").SetText(Layouts::TextOf(row.text));
    });
    model->Destroy();
}

void TestCtl::ClickBtn(int type) {
    constexpr int kNothing = 150651;
    const Row* row = Rows().Find(type);
    // A number without a fitting row does nothing at all; the tip comes only when act itself
    // returns false.
    if (row && IsShown(*row) && !row->act(At<InputField>("Button/InputField").GetText()))
        UITipsManager::ShowUiTips(Texts::Of(kNothing));
}

void TestCtl::ClickDebugBtn() {
    for (Object* part : Owner().Children())
        if (part->Name() != "debugbtn")
            part->SetActive(!part->Active());
}
