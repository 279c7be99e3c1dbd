/*
 * Turns asset addresses into the names that the engine uses, and puts pictures on widgets. The
 * loaders build an address from a folder, a name and an ending, and Find decides by the ending
 * where to look. LoadAsset adds a log line and an error record when nothing is found; loaders that
 * call Find directly leave no such record. The widget helpers go through LoadAsset as well, then
 * set the picture and the scale.
 */
#include "game/core/AssetBundleManager.h"

#include <set>

#include "engine/anim/Clips.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "game/core/GameData.h"
#include "game/core/rows/ItemRows.h"

// The name by which the engine knows what lies at an address; "" when nothing does.
static std::string Find(const std::string& address) {
    // "Dialog/BagDlg.prefab" splits into the path "Dialog/BagDlg", the kind ".prefab" and the name
    // "BagDlg". Without a slash, rfind gives npos, and adding 1 wraps to 0, so the name is the
    // whole path.
    size_t dot = address.rfind('.');
    std::string path = address.substr(0, dot), kind = address.substr(path.size());
    std::string name = path.substr(path.rfind('/') + 1);
    // The full path is tried first, so a layout in a folder wins over one with the same bare name.
    if (kind == ".prefab")
        return Layouts::Exists(path) ? path : Layouts::Exists(name) ? name : "";
    // Must come before the general .asset case, which looks among the clips. "tile" may stand
    // anywhere in the address, folder included. A tile counts as present when its picture numbered
    // 0 exists, but the name is returned without the number.
    if (kind == ".asset" && address.find("tile") != std::string::npos)
        return Pictures::Find("world/" + name + "0") || Pictures::Find(name) ? name : "";
    if (kind == ".asset")
        return Clips::Knows(name) ? name : "";
    return Pictures::Find(path) ? path : "";
}

bool AssetBundleManager::CheckIfAddressExists(const std::string& address) { return !Find(address).empty(); }

std::string AssetBundleManager::LoadAsset(const std::string& address) {
    std::string name = Find(address);
    if (name.empty()) {
        LogWarn("资源加载失败 %s", address.c_str());
        // The address serves as both the asset's name and its path in the record.
        GameData::Instance().logInfo.AddLoadAssetError(address, address, "资源加载失败", 0);
    }
    return name;
}

void AssetBundleManager::LoadAssetAsync(const std::string& address, std::function<void(const std::string&)> callback) {
    // The lambda holds copies of the address and the callback, so the caller's own may be gone by
    // then. The lookup also waits until then, and the callback gets "" if it fails.
    After(nullptr, 0, [=] { callback(LoadAsset(address)); });
}

// Layouts

std::string AssetBundleManager::LoadPrefabByName(const std::string& dialogName) {
    return LoadAsset("Dialog/" + dialogName + ".prefab");
}

std::string AssetBundleManager::LoadPrefab(const std::string& assetBundleName, const std::string& dialogName) {
    // The dialogs of these events and offers share a folder.
    static const std::set<std::string> kTogether{
        "IsolaAct", "IsolaDlg", "isolagrade", "ballnoon", "beastPrince", "BeerGamedlg", "BinguoChouJiangdlg", "buffdrop",
        "candysprint", "CatRacingdlg", "Christmasdlg", "dress", "DressPumpkindlg", "elfContest", "EndlessPaydlg",
        "EndlessPayPetdlg", "FastBuydlg", "feedbackdlg", "finishNowPackdlg", "firework", "Fishing", "ForgeActdlg",
        "GrowthFund", "GuessColordlg", "huolong", "KnockIceCubesdlg", "LotteryDrawdlg", "magnetprefab", "MakeDrinkdlg",
        "MergeCakedlg", "miehuo", "OneAddOnePaydlg", "OrderSpeedDlg", "potholingab", "RankingListdlg",
        "recyclestatuesdlg", "RepairShip", "SaveWhales", "season", "shopdlg", "SignInActdlg", "statuelevelupdlg",
        "Streetdlg", "SupervaluePaydlg", "FoodActdlg", "TiliBankdlg", "WhackMoledlg", "XiangouPaydlg"};
    // A listed bundle "season" with the dialog "X" gives "panelab/X.prefab". The comparison minds
    // upper and lower case. Since Find falls back to the bare name, the folder decides only where
    // a layout exists under that full path.
    std::string folder = kTogether.contains(assetBundleName) ? "panelab" : assetBundleName;
    return LoadAsset(folder + "/" + dialogName + ".prefab");
}

std::string AssetBundleManager::LoadItemEffect(const std::string& itemid) {
    return LoadAsset("daoju/" + itemid + "_E.prefab");
}

std::string AssetBundleManager::LoadLandMainTaskDlg(const std::string& dlgname) {
    return LoadAsset("LandMainTaskReward/" + dlgname + ".prefab");
}

// Pictures and tiles

std::string AssetBundleManager::LoadUISprite(const std::string& pathName) {
    return LoadAsset("UIIcon/" + pathName + ".png");
}

std::string AssetBundleManager::LoadMainSceneTile(const std::string& titlename) {
    return LoadAsset("tileSprite/" + titlename + ".asset");
}

std::string AssetBundleManager::GetImgPaths(const std::string& itemicon, int loadType) {
    static const std::set<std::string> kAlwaysThere{"1970", "1980", "1990", "2000", "2001", "2010"};
    // The listed ids come first, whatever the load type: "1970" with type 2 still gives
    // "NoPackageAsset/1970.png".
    std::string folder = kAlwaysThere.contains(itemicon) ? "NoPackageAsset/" : loadType == 2 ? "LandItemIcon/" : "itemIcon/";
    return folder + itemicon + ".png";
}

// Figures

std::string AssetBundleManager::LoadSkeletonAsset(const std::string& pathName) {
    // Find instead of LoadAsset, so a miss is neither logged nor recorded.
    return Find("juese/" + pathName + ".asset");
}

std::string AssetBundleManager::LoadSkeletonAsset(const std::string& pathname, const std::string& abname) {
    // Figures are looked up by name alone, so abname doesn't choose between two of the same name.
    // It shows in the error, and would send the lookup to the tiles if it contained "tile".
    return LoadAsset(abname + "/" + pathname + ".asset");
}

std::string AssetBundleManager::LoadZooSkeletonAsset(const std::string& pathName) {
    return LoadSkeletonAsset(pathName, "zoo");
}

std::string AssetBundleManager::LoadLandNpcSkeletonAsset(const std::string& aniName) {
    return LoadSkeletonAsset(aniName);
}

std::string AssetBundleManager::LoadZuruvLandSkeleton(const std::string& path) {
    const std::string address = "fairylandspineani/" + path + ".asset";
    // Logs a miss itself and then uses Find, so that nothing is added to the error records.
    if (!CheckIfAddressExists(address))
        LogWarn("缺少资源：%s", address.c_str());
    return Find(address);
}

void AssetBundleManager::LoadSpineAniAsync(const std::string& aniName, std::function<void(const std::string&)> callback) {
    // Checking first keeps a missing figure from reaching LoadAsset, which would log it and call
    // back with "".
    if (std::string address = "juese/" + aniName + ".asset"; CheckIfAddressExists(address))
        LoadAssetAsync(address, std::move(callback));
}

// Looks

Look AssetBundleManager::LoadMaterial(const std::string& materialname) {
    // Only the name is judged, no asset is looked up. LoadAniMaterial passes folder and name
    // together, so "Bloom" in either gives the glow.
    if (materialname.find("Bloom") != std::string::npos)
        return Look::Glow;
    LogWarn("资源加载失败 %s", materialname.c_str());
    return Look::Normal;
}

Look AssetBundleManager::LoadAniMaterial(const std::string& floatname, const std::string& pathName) {
    return LoadMaterial(floatname + "/" + pathName + ".mat");
}

// Widgets

static float ScaleToFit(Vec2 own, Vec2 box) { return std::min({1.f, box.x / own.x, box.y / own.y}); }

void AssetBundleManager::FitPicture(Image* image, const std::string& address, Vec2 size) {
    // On a miss the widget keeps the picture and scale it had.
    std::string picture = LoadAsset(address);
    if (picture.empty())
        return;
    image->SetPicture(picture);
    // Must precede the scaling, which measures the size; otherwise the previous picture's size
    // would count.
    image->SetNativeSize();
    // Sets the scale rather than multiplying it, so an image can be filled again and again.
    // Without a box the old scale stays.
    if (size != Vec2())
        image->Owner().SetLocalScale(ScaleToFit(image->Owner().Size(), size));
}

static std::string AddressOf(const std::string& itemid, int loadType) {
    // The picture's name comes from the item's row and can differ from the item's id.
    return AssetBundleManager::GetImgPaths(ItemRows::GetPicByItemId(itemid), loadType);
}

void AssetBundleManager::LoadImage(Image* image, const std::string& itemid, Vec2 size, int loadType) {
    FitPicture(image, AddressOf(itemid, loadType), size);
}

void AssetBundleManager::LoadUIImage(Image* image, const std::string& imgname, Vec2 size) {
    const std::string address = "UIIcon/" + imgname + ".png";
    // Both cases are caught before FitPicture, so they leave a log line but no error record.
    if (imgname.empty())
        LogWarn("路径为空");
    else if (!CheckIfAddressExists(address))
        LogWarn("缺少资源 %s", address.c_str());
    else
        FitPicture(image, address, size);
}

void AssetBundleManager::LoadSprite(Sprite* sprite, const std::string& itemid, float w, float h, int loadType) {
    std::string picture = LoadAsset(AddressOf(itemid, loadType));
    if (picture.empty())
        return;
    sprite->SetPicture(picture);
    Object& object = sprite->Owner();
    // Multiplies the scale that the object already has, where FitPicture replaces it.
    object.SetLocalScale(object.LocalScale() * ScaleToFit(object.Size(), {w, h}));
}

void AssetBundleManager::LoadSpriteOrginal(Sprite* sprite, const std::string& itemid, int loadType) {
    // Passes the name on untested, so a miss hands "" to the sprite; the scale is left alone.
    sprite->SetPicture(LoadAsset(AddressOf(itemid, loadType)));
}
