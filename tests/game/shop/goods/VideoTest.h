#pragma once

#include "device/DesktopDevice.h"
#include "game/net/AdManager.h"
#include "tests/game/play/MapTest.h"

// A player on the main map whose phone has videos.
class VideoTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        Device::Use(std::make_unique<DesktopDevice>(DesktopSettings{}));
        AdManager::Listen();
        AdManager::noAdsPass();  // the pass has been offered: now videos play
    }
    void TearDown() override {
        Device::Use(nullptr);
        MapTest::TearDown();
    }
    static void WatchToTheEnd() {
        for (int i = 0; i < 200; ++i) {
            Device::Current()->Step();
            Frames(1);
        }
    }
};
