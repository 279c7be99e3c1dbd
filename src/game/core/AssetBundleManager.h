#pragma once

#include <functional>
#include <string>

#include "engine/core/Math.h"
#include "engine/draw/Visual.h"

class Image;
class Sprite;

// Assets by address, for whoever has only that. Those whose names are known are used by them, without this class:
//     Layouts::Create("SeasonDlg", canvas);
//     button->SetPicture("UIIcon/bag");
// Loading one gives its name. A missing asset gives "" and leaves a line in the log; whoever asked goes on without it.
//
// Pictures (.png) are named as their address; figures and tiles (.asset) by their name alone. A layout (.prefab) is
// content/layouts/NAME.xml, or lies in a folder there when another bundle has one of the same name.
class AssetBundleManager {
public:
    static std::string LoadAsset(const std::string& address);
    // Calls back once, in a later frame.
    static void LoadAssetAsync(const std::string& address, std::function<void(const std::string&)> callback);
    static bool CheckIfAddressExists(const std::string& address);

    // Layouts
    static std::string LoadPrefabByName(const std::string& dialogName);
    static std::string LoadPrefab(const std::string& assetBundleName, const std::string& dialogName);
    static std::string LoadItemEffect(const std::string& itemid);
    static std::string LoadLandMainTaskDlg(const std::string& dlgname);

    // Pictures and tiles
    static std::string LoadUISprite(const std::string& pathName);
    static std::string LoadMainSceneTile(const std::string& titlename);
    // The address of an item's picture; 2 loads those of the islands.
    static std::string GetImgPaths(const std::string& itemicon, int loadType = 1);

    // Figures, "" without a line where the game only tries a name
    static std::string LoadSkeletonAsset(const std::string& pathName);
    static std::string LoadSkeletonAsset(const std::string& pathname, const std::string& abname);
    static std::string LoadZooSkeletonAsset(const std::string& pathName);
    static std::string LoadLandNpcSkeletonAsset(const std::string& aniName);
    static std::string LoadZuruvLandSkeleton(const std::string& path);
    // Never calls back when there is no such figure.
    static void LoadSpineAniAsync(const std::string& aniName, std::function<void(const std::string&)> callback);

    // Materials are looks.
    static Look LoadMaterial(const std::string& materialname);
    static Look LoadAniMaterial(const std::string& floatname, const std::string& pathName);

    // Pictures in their own size, scaled down to fit a box unless that is zero
    static void LoadImage(Image* image, const std::string& itemid, Vec2 size = {}, int loadType = 1);
    static void LoadUIImage(Image* image, const std::string& imgname, Vec2 size = {});
    static void FitPicture(Image* image, const std::string& address, Vec2 size = {});
    static void LoadSprite(Sprite* sprite, const std::string& itemid, float w, float h, int loadType = 1);
    static void LoadSpriteOrginal(Sprite* sprite, const std::string& itemid, int loadType = 1);
};
