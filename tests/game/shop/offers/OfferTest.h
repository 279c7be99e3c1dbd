#pragma once

#include "engine/widgets/Button.h"
#include "game/net/Purchases.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PayButton.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/net/TestStore.h"

// A player whose map is quiet, until the calendar brings an offer.
class OfferTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Quiet();
        PopupQueue::GreetAgain();  // they have been at play for a while
    }
    static Object* ButtonOf(const std::string& name) {
        for (const char* row : {"activitynode", "btns"})
            if (auto found = Scene::Find("PrefabmainPanel")->Find(row + std::string("/") + name))
                return found->Dying() ? nullptr : found.Get();
        return nullptr;
    }
    // Of the first trial that is on
    static Object* TrialButton() {
        for (Object* button : Scene::Find("PrefabmainPanel/activitynode")->Children())
            if (button->Name().starts_with("trialBtn") && !button->Dying())
                return button;
        return nullptr;
    }
    static void Buy(TestStore& store, const std::string& button, const std::string& order, const std::string& product) {
        auto pay = Scene::Find(button);
        ASSERT_NE(pay, nullptr) << button;
        pay->Get<PayButton>()->ClickPay();
        store.Pay(order, "p", product);
    }
};
