#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Record.h"

// An asset that couldn't be loaded.
struct LoadAssetError {
    std::string assetname;
    std::string assetpath;
    int64_t errocode = 0;
    std::string errmsg;
    RECORD(LoadAssetError, assetname, assetpath, errocode, errmsg);
};

// The assets that this run missed, each with its latest error.
struct AssetErrorLog {
    std::vector<Rec<LoadAssetError>> loadAssetErrors;
    RECORD(AssetErrorLog, loadAssetErrors);

    void AddLoadAssetError(const std::string& assetname, const std::string& path, const std::string& errmsg,
                           int64_t errcode);
    Rec<LoadAssetError> GetAssetErrorByName(const std::string& assetname) const;
};

// Which bundles of assets have been downloaded, and in which version.
struct BundlerVersionList {
    struct VersionInfo {
        std::string assetbundlename;
        std::string md5num;
        RECORD(VersionInfo, assetbundlename, md5num);
    };
    std::vector<Rec<VersionInfo>> bundlerList;
    RECORD(BundlerVersionList, bundlerList);

    Rec<VersionInfo> GetMd5ByName(const std::string& name) const;
    // "NAME|DIGEST"
    void AddVersionInfo(const std::string& bundlename);
};
