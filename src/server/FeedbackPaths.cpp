// Players' questions to support, the replies, and the pictures that come with a question.

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "server/Api.h"
#include "server/Pictures.h"
#include "server/ServiceRecords.h"

constexpr int kMostQuestions = 10;
constexpr size_t kLongestText = 4000;  // bytes
constexpr size_t kMostPictures = 3;

// Questions

static std::string PictureFolder(const Api& api) { return api.address + "pictures/"; }

static JsonText TakeQuestion(ApiCall& call, const UpLoadFeedBackData& sent) {
    // A question may be text alone or pictures alone, but not neither. Both texts are measured in
    // bytes, so letters outside ASCII use up the limit sooner.
    if ((sent.question.empty() && sent.images.empty()) || sent.question.size() > kLongestText
        || sent.contact.size() > kLongestText || sent.images.size() > kMostPictures)
        throw Refusal{"no such question"};
    int64_t user = call.player.id;
    Query kept = call.Sql("SELECT count(*) FROM questions WHERE user = ?", user);
    // The count is taken before the new row is added: with 9 kept the tenth goes in, with 10 the
    // next is refused until one is deleted.
    if (kept.Next() && kept.Number(0) >= kMostQuestions)
        throw Refusal{"too many questions"};
    // This server's own address changes from start to start.
    std::vector<std::string> names;
    for (const std::string& image : sent.images) {
        // Cuts as many bytes as the folder's address has, whatever they are. The comparison below
        // puts the folder in front again, so an address from elsewhere doesn't match. The min
        // keeps substr from throwing when the address is shorter than the folder's.
        std::string name = image.substr(std::min(image.size(), PictureFolder(call.api).size()));
        if (image != PictureFolder(call.api) + name
            || !call.Sql("SELECT 1 FROM pictures WHERE name = ? AND user = ?", name, user).Next())
            throw Refusal{"no such picture"};
        names.push_back(name);
    }
    // Only names are stored, one to a line, such as "7/a.png". Questions and Delete split them at
    // the line breaks again.
    call.Sql("INSERT INTO questions (user, question, contact, pictures, time) VALUES (?, ?, ?, ?, ?)", user,
             sent.question, sent.contact, Join(names, "\n"), call.api.Now())
        .Run();
    return {};
}

namespace {
struct QuestionAndReply {
    int id = 0;
    std::string question;
    std::vector<std::string> images;
    int userid = 0;
    std::string title, content, image_url;
    int is_reply = 0;
    int64_t create_time = 0;
    int is_read = 0;
    int64_t reply_time = 0;
    RECORD(QuestionAndReply, id, question, images, userid, title, content, image_url, is_reply, create_time, is_read,
           reply_time);
};
struct QuestionList {
    std::vector<QuestionAndReply> list;
    RECORD(QuestionList, list);
};
}
static QuestionList Questions(ApiCall& call, const Sender&) {
    QuestionList questions;
    // The numbers in the loop follow the order of these columns: 2 is the pictures, 4 the reply.
    // Whoever inserts a column must count anew.
    Query row = call.Sql(
        "SELECT id, question, pictures, time, reply, reply_time, is_read FROM questions WHERE user = ? ORDER BY id",
        call.player.id);
    while (row.Next()) {
        QuestionAndReply entry;
        entry.id = int(row.Number(0));
        entry.question = row.Text(1);
        entry.userid = call.player.id;
        entry.create_time = row.Number(3);
        entry.content = row.Text(4);
        entry.reply_time = row.Number(5);
        // There is no separate mark for a reply: a reply_time other than 0 makes it one.
        entry.is_reply = entry.reply_time != 0;
        entry.is_read = int(row.Number(6));
        // A question without pictures has an empty text here. Without the check for empty names it
        // could list the bare folder as a picture.
        for (const std::string& name : Split(row.Text(2), '\n'))
            if (!name.empty())
                entry.images.push_back(PictureFolder(call.api) + name);
        questions.list.push_back(std::move(entry));
    }
    return questions;
}

namespace {
// MarkRead and Delete take only the id from this. Whose question it is comes from call.player, not
// from the userid sent along.
struct OneQuestion {
    int userid = 0, id = 0;
    RECORD(OneQuestion, userid, id);
};
}
static JsonText Delete(ApiCall& call, const OneQuestion& question) {
    const int64_t user = call.player.id;
    // RETURNING hands over the picture names of the row that is being removed, since they can't be
    // looked up afterwards. Somebody else's id finds no row and is refused.
    Query shown = call.Sql("DELETE FROM questions WHERE user = ? AND id = ? RETURNING pictures", user, question.id);
    if (!shown.Next())
        throw Refusal{"no such question"};
    // The question is gone by now, so it doesn't count as a user of its own pictures. A picture
    // that another question of the same player still names stays.
    for (const std::string& name : Split(shown.Text(0), '\n'))
        call.Sql("DELETE FROM pictures WHERE name = ?1 AND user = ?2"
                 " AND NOT EXISTS (SELECT 1 FROM questions WHERE user = ?2 AND instr(pictures, ?1))",
                 name, user)
            .Run();
    return {};
}
static JsonText MarkRead(ApiCall& call, const OneQuestion& question) {
    if (!call.Sql("UPDATE questions SET is_read = 1 WHERE user = ? AND id = ?", call.player.id, question.id).Run())
        throw Refusal{"no such question"};
    return {};
}

// Pictures are kept in the same file. Whoever has asked for it may put some there for a while, among their own.

static std::string Permission(const Api& api, const std::string& folder, const std::string& until) {
    // The end time stands readable in front of the signature, and the signature covers folder and
    // time. Changing either one makes the token worthless.
    return until + "." + Sign(api.settings.platformSecret, {"pictures", folder, until});
}

// Nothing is stored about the permission: the token carries all that PutPicture needs. Player 7
// gets the folder "7/" for 900 seconds, a quarter of an hour.
static OssConfig OpenStorage(ApiCall& call) {
    constexpr int64_t kOpenSeconds = 900;
    OssConfig storage;
    storage.status = 200;
    storage.AccessKeyId = ToText(call.player.id);
    storage.Expiration = ToText(call.api.Now() + kOpenSeconds);
    storage.Endpoint = call.api.address;
    storage.BucketName = "pictures";
    storage.UploadUrl = storage.AccessKeyId + "/";
    storage.ReturnUrl = PictureFolder(call.api);
    storage.SecurityToken = Permission(call.api, storage.AccessKeyId, storage.Expiration);
    return storage;
}

static ApiAnswer Not(int status, const char* why) {
    ApiAnswer answer = Refused({why});
    answer.status = status;
    return answer;
}

// Enough for the photographs of all questions that a player may have. Beyond that the oldest go, a few at a time: others wait
// meanwhile.
static void KeepFew(ApiCall& call, int64_t user) {
    // That makes 10 * 3 = 30 pictures, and 30 * 4 MiB = 120 MiB for all of them together. A single
    // picture may be larger than 4 MiB as long as the sum fits.
    constexpr size_t kKept = kMostQuestions * kMostPictures, kAtOnce = 4;
    constexpr int64_t kKeptBytes = int64_t(kKept) * (4 << 20);
    std::vector<int64_t> tooMany;
    size_t count = 0;
    int64_t bytes = 0;
    // Newest first, so that the limits are used up by the newer ones. Once the sum of bytes is
    // over its limit it stays over, and all older ones are too many as well.
    Query own = call.Sql("SELECT rowid, length(bytes) FROM pictures WHERE user = ? ORDER BY rowid DESC", user);
    while (own.Next()) {
        bytes += own.Number(1);
        if (++count > kKept || bytes > kKeptBytes)
            tooMany.push_back(own.Number(0));
    }
    // The oldest are at the end of the list, so it goes backwards and stops after kAtOnce. With 6
    // too many, i runs from 6 to 3 and two are left for the next upload.
    for (size_t i = tooMany.size(); i > 0 && i + kAtOnce > tooMany.size(); --i)
        call.Sql("DELETE FROM pictures WHERE rowid = ?", tooMany[i - 1]).Run();
}

static ApiAnswer Keep(ApiCall& call, int64_t user) {
    // The user comes from the folder in the permission, not from a sign-in, so the account may
    // have vanished since the permission was given.
    if (!call.Sql("SELECT 1 FROM users WHERE id = ?", user).Next())
        return Not(403, "the storage is closed");
    if (!call.api.HasRoom(Api::For::Pictures))
        return Not(507, "no room");
    call.Sql("REPLACE INTO pictures (name, user, time, bytes) VALUES (?, ?, ?, ?)", call.rest, user, call.api.Now(),
             Bytes{call.body})
        .Run();
    // Comes after the new picture is stored, so that it is counted too.
    KeepFew(call, user);
    return Good(JsonText{});
}

static ApiPath::Work PutPicture(ApiCall& call) {
    // What stands before the first dot is the end time. Without a dot it is the whole token, which
    // then can't equal a permission, since that is longer.
    std::string token = call.header("x-oss-security-token"), until = token.substr(0, token.find('.'));
    std::string folder = call.rest.substr(0, call.rest.find('/'));
    // The permission is made anew from the folder in the path and compared, so a token for "7"
    // doesn't open "8/a.png". The time is read only once the signature fits, and is then a number
    // that OpenStorage wrote.
    if (!SameSecret(token, Permission(call.api, folder, until)) || ToInt64(until) < call.api.Now())
        return [] { return Not(403, "the storage is closed"); };
    if (PictureType(call.body).empty())
        return [] { return Not(415, "no whole picture"); };
    // The work holds call by reference and runs later, so call must outlive it. The user is
    // copied.
    return [&call, user = ToInt64(folder)] { return Keep(call, user); };
}

static ApiPath::Work GetPicture(ApiCall& call) {
    ApiAnswer answer = Not(404, "no such picture");
    call.api.database.Look([&](Database& database) {
        // The length is asked for alone first, so that a large picture isn't loaded just to find
        // out that it is large. Past kMuch / 8 the call gives up here unless it already runs as a
        // large one.
        Query size(database, "SELECT length(bytes) FROM pictures WHERE name = ?", call.rest);
        if (!size.Next())
            return;
        if (!call.isLarge && size.Number(0) > kMuch / 8)
            throw TakesMuch();
        Query picture(database, "SELECT bytes FROM pictures WHERE name = ?", call.rest);
        if (picture.Next())
            answer = {picture.Text(0)};
    });
    if (answer.status == 200)
        answer.type = PictureType(answer.body);
    // The body is moved out instead of copied, so this work can give its answer only once.
    return [answer = std::move(answer)]() mutable { return std::move(answer); };
}

// PutPicture asks for no player because the token in its header stands for one.
static const ApiPaths s_paths{
    Post("v1/index/question", kPlayer, TakeQuestion),
    Post("v1/QuestionReply/index", kPlayer | kLooks, Questions),
    Post("v1/QuestionReply/detail", kPlayer, MarkRead),
    Post("v1/user/deleteQuestion", kPlayer, Delete),
    Post("v1/oss/signature", kPlayer | kLooks, OpenStorage),
    {"PUT", "pictures/(.+)", kNothing, PutPicture},
    {"GET", "pictures/(.+)", kLooks, GetPicture},
};
