/*
 * Checks how assets are looked up, shown and reported, and the helpers that scale icons, call the
 * camera and play effects. One application, opened without a window, is shared by the tests, which
 * build their objects on its canvas. Warnings are therefore counted from the number found at the
 * start, not from zero.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Log.h"
#include "engine/draw/Image.h"
#include "game/core/AssetBundleManager.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/SoundManager.h"
#include "tests/engine/Screen.h"

namespace {
class AssetBundleManagerTest : public ScreenTest {
protected:
    static void SetUpTestSuite() {
        ASSERT_TRUE(App::Open({.assets = ASSETS, .headless = true, .plain = true, .blind = true}));
    }
};
}

TEST_F(AssetBundleManagerTest, AssetsAreFoundByAddressAndMissedOnce) {
    using Assets = AssetBundleManager;
    EXPECT_EQ(Assets::LoadPrefab("season", "CdDialog"), "CdDialog");
    EXPECT_EQ(Assets::LoadPrefabByName("CdDialog"), "CdDialog");
    EXPECT_EQ(Assets::LoadUISprite("touxiang3"), "UIIcon/touxiang3");
    EXPECT_EQ(Assets::GetImgPaths("2001", 2), "NoPackageAsset/2001.png");
    // The same call with another id, or without the 2, leads to another folder.
    EXPECT_EQ(Assets::GetImgPaths("60", 2), "LandItemIcon/60.png");
    EXPECT_EQ(Assets::GetImgPaths("60"), "itemIcon/60.png");
    EXPECT_EQ(Assets::LoadSkeletonAsset("lh_bxgz"), "lh_bxgz");
    EXPECT_EQ(Assets::LoadSkeletonAsset("nobody"), "");
    EXPECT_EQ(Assets::LoadMainSceneTile("grass"), "grass");
    EXPECT_FALSE(Assets::CheckIfAddressExists("../secret.prefab"));

    int warnings = WarningCount(), answers = 0;
    std::string answer = "?";
    Assets::LoadAssetAsync("UIIcon/nothing.png", [&](const std::string& name) {
        answer = name;
        ++answers;
    });
    // The answer for a missing asset comes in a later frame, not from within the call.
    EXPECT_EQ(answers, 0);
    Frames(3);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(answer, "");
    Assets::LoadUISprite("nothing");
    // Both ways of loading warn, though they miss the same picture; the list of errors below keeps
    // a single entry for it.
    EXPECT_EQ(WarningCount(), warnings + 2);
    auto& log = GameData::Instance().logInfo;
    EXPECT_EQ(log.loadAssetErrors.size(), 1u) << "one entry an asset";
    EXPECT_TRUE(log.GetAssetErrorByName("UIIcon/nothing.png"));
    BundlerVersionList bundles;
    bundles.AddVersionInfo("zoo|1a");
    bundles.AddVersionInfo("zoo|2b");
    EXPECT_EQ(bundles.bundlerList.size(), 1u);
    EXPECT_EQ(bundles.GetMd5ByName("zoo")->md5num, "2b");
    EXPECT_FALSE(bundles.GetMd5ByName("island"));
}

TEST_F(AssetBundleManagerTest, PicturesAndWidgetsAreScaledDownToABoxAndNeverUp) {
    Object* icon = Object::Create("icon", canvas);
    Image& image = icon->Add<Image>();
    AssetBundleManager::LoadUIImage(&image, "touxiang3", {64, 200});
    EXPECT_EQ(icon->Size(), Vec2(128, 128));
    // 64 / 128 is 0.5 and 200 / 128 is above 1. The smaller one counts, so the picture fits the
    // box on both sides.
    EXPECT_EQ(icon->LocalScale().x, 0.5f);
    AssetBundleManager::LoadUIImage(&image, "touxiang6");
    EXPECT_EQ(icon->LocalScale().x, 0.5f) << "without a box the scale stays";
    AssetBundleManager::LoadUIImage(&image, "");
    EXPECT_EQ(image.PictureName(), "UIIcon/touxiang6");
    // The box is 100 by 100. A width of 200 asks for 0.5, while 80 could grow by 1.25 and stays at
    // 1.
    for (auto [size, scale] : {std::pair(Vec2(200, 50), 0.5f), {Vec2(80, 80), 1.f}}) {
        icon->SetSize(size);
        CommonUtils::ResizeIcon(100, 100, icon);
        EXPECT_EQ(icon->LocalScale().x, scale);
    }
    Image& below = Object::Create("below", icon)->Add<Image>();
    CommonUtils::SetFade(icon);
    EXPECT_EQ(below.Tint().a, 150);
}

namespace {
struct Camera : Living {
    void Move(const EventData& event) { moves.push_back(event.data.To<Vec3>()); }
    std::vector<Vec3> moves;
};
}

TEST_F(AssetBundleManagerTest, TheCameraIsAskedToFollowWhatNearsTheEdge) {
    Camera camera;
    EventManager::addEventListener(EventType::MOVECAMERA, {&camera, &Camera::Move});
    Vec3 middle = View::Main()->Owner().Position();
    CommonUtils::IsBytheScreen(View::Main()->ViewToWorld({0.5f, 0.1f}));
    EXPECT_TRUE(camera.moves.empty());
    // The first point, at 0.1 of the height, called for no move. This one, at 0.05 of the width,
    // does, and shifts the camera by -1.2 in x and 1 in y.
    CommonUtils::IsBytheScreen(View::Main()->ViewToWorld({0.05f, 0.8f}));
    ASSERT_EQ(camera.moves.size(), 1u);
    EXPECT_NEAR(camera.moves[0].x - middle.x, -1.2f, 0.01f);
    EXPECT_NEAR(camera.moves[0].y - middle.y, 1, 0.01f);
}

TEST_F(AssetBundleManagerTest, AWaitingRewardHoversAndALoopingSoundHoldsBack) {
    Object *reward = Object::Create("reward", canvas), *light = Object::Create("light", canvas);
    Sequence waiting = CommonUtils::DoEffect(reward, light);
    Frames(90);
    EXPECT_NEAR(reward->LocalPosition().y, 4, 0.1f);
    Frames(600);
    EXPECT_TRUE(waiting.Running());
    EXPECT_GT(std::abs(light->LocalRotation()), 1);
    // The effect is still running after 690 frames, so the test has to end it itself.
    waiting.Kill();

    SoundManager::PlaySoundEffect("object_tap");
    SoundManager::PlaySoundEffect("crystal_drag", true);
    // Asked to loop, the sound isn't started while another one plays. Without the loop it starts
    // at once, and after everything has been stopped the loop may begin.
    EXPECT_FALSE(Sounds::Playing("crystal_drag"));
    SoundManager::PlaySoundEffect("crystal_drag");
    EXPECT_TRUE(Sounds::Playing("crystal_drag"));
    SoundManager::StopSoundEffect();
    EXPECT_FALSE(Sounds::Playing());
    SoundManager::PlaySoundEffect("crystal_drag", true);
    EXPECT_TRUE(Sounds::Playing("crystal_drag"));
}
