/*
 * Uploads a picture with one HTTP PUT and hands its public address to the callback, or an empty
 * text on failure.
 */
#include "game/player/feedback/OssWithProcess.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/net/Http.h"
#include "game/core/CommonUtils.h"

std::string OssWithProcess::NameFor(const OssConfig& ossConfig, const std::string& fileName) {
    std::tm day = CommonUtils::ConvertLongToDateTime(Clock::Now());
    // tm_year counts from 1900 and tm_mon from 0, so 124, 2 and 5 become 2024/3/5 before the file
    // name. UploadUrl goes in front with no separator added.
    return ossConfig.UploadUrl
           + Join({ToText(day.tm_year + 1900), ToText(day.tm_mon + 1), ToText(day.tm_mday), fileName}, "/");
}

void OssWithProcess::PutObjectUp(const OssConfig& ossConfig, const std::string& bytes, const std::string& fileName,
                                 std::function<void(const std::string& address)> upLoadCallback) {
    constexpr float kPatience = 60;
    // Made once for both addresses: a second NameFor in the callback could fall on the next day
    // and name another folder.
    std::string name = NameFor(ossConfig, fileName);
    HttpRequest request;
    request.method = "PUT";
    request.url = ossConfig.Endpoint + ossConfig.BucketName + "/" + name;
    request.headers = {"x-oss-security-token: " + ossConfig.SecurityToken};
    request.body = bytes;
    request.timeout = kPatience;
    Http::Send(std::move(request), [=, address = ossConfig.ReturnUrl + name](const HttpAnswer& answer) {
        upLoadCallback(answer.Good() ? address : "");
    });
}
