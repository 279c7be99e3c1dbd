/*
 * Keeps lists of named records: failed assets with their latest error, and bundles with their
 * digest. Adding goes through FindOrAdd, so a name that is already listed is overwritten in place
 * instead of appearing twice. Lookups return the shared record itself, or null.
 */
#include "game/core/AssetRecords.h"

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"

// The record of that name, or none.
template <class T>
static Rec<T> Find(const std::vector<Rec<T>>& records, std::string T::*name, const std::string& wanted) {
    return First(records, [&](const Rec<T>& record) { return (*record).*name == wanted; });
}

template <class T>
static T& FindOrAdd(std::vector<Rec<T>>& records, std::string T::*name, const std::string& wanted) {
    // The returned reference points into an object that the list shares ownership of, so it
    // outlives this local handle and stays valid when the vector grows.
    Rec<T> record = Find(records, name, wanted);
    if (!record) {
        record = records.emplace_back(std::make_shared<T>());
        (*record).*name = wanted;
    }
    return *record;
}

void AssetErrorLog::AddLoadAssetError(const std::string& assetname, const std::string& path, const std::string& errmsg,
                                      int64_t errcode) {
    LoadAssetError& error = FindOrAdd(loadAssetErrors, &LoadAssetError::assetname, assetname);
    error.assetpath = path;
    error.errmsg = errmsg;
    error.errocode = errcode;
}

Rec<LoadAssetError> AssetErrorLog::GetAssetErrorByName(const std::string& assetname) const {
    return Find(loadAssetErrors, &LoadAssetError::assetname, assetname);
}

Rec<BundlerVersionList::VersionInfo> BundlerVersionList::GetMd5ByName(const std::string& name) const {
    return Find(bundlerList, &VersionInfo::assetbundlename, name);
}

void BundlerVersionList::AddVersionInfo(const std::string& bundlename) {
    auto parts = Split(bundlename, '|');
    // "a|b" stores b under a; without a bar the digest becomes empty, even if one was stored
    // before.
    FindOrAdd(bundlerList, &VersionInfo::assetbundlename, parts[0]).md5num = parts.size() > 1 ? parts[1] : "";
}
