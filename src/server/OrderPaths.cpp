// What players have paid for. The store signs each order for the account that paid. Whoever shows it, it counts for that account,
// and once; and since it is known what it was for, and for which story, a device that has lost it, or goes on with a progress from
// before it, gets it again.

#include "engine/core/Log.h"
#include "engine/data/Digest.h"
#include "server/Api.h"

namespace {
struct Purchase {
    int userid = 0;
    std::string receipt_data, transaction_id, product_id;
    int is_test = 0;
    std::string account;      // that paid; the player's own when that isn't told
    std::string goods, data;  // what the game gives for it
    std::string story;        // to whom: a name; whoever plays in that account when it isn't told. Without goods, whom their price reaches
    RECORD(Purchase, userid, receipt_data, transaction_id, product_id, is_test, account, goods, data, story);
};
struct Granted {
    int is_new = 0;
    int userid = 0;  // for whom it counts
    RECORD(Granted, is_new, userid);
};
}

// The account that has paid, or the one with which its player has gone on
static int OwnerOf(ApiCall& call, const std::string& account) {
    Query owner = call.Sql("SELECT ifnull(heir, id) FROM users WHERE platform = ?", account);
    if (!owner.Next())
        throw Refusal{"nobody has signed in with that account"};
    return int(owner.Number(0));
}

static Granted Bought(ApiCall& call, const Purchase& purchase) {
    const std::string& order = purchase.transaction_id;
    const std::string& account = purchase.account.empty() ? call.player.identity : purchase.account;
    std::string proof = Sign(call.api.settings.platformSecret, {"purchase", account, order, purchase.product_id});
    if (order.empty() || !SameSecret(purchase.receipt_data, proof))
        throw Refusal{"unknown order"};
    const int owner = OwnerOf(call, account);
    constexpr size_t kLongest = 4000;  // no goods say more
    const bool isKept = purchase.goods.size() + purchase.data.size() + purchase.story.size() <= kLongest;
    auto kept = [isKept](const std::string& text) { return isKept ? text : std::string(); };
    const bool knowsStory = !purchase.goods.empty() || owner == call.player.id;  // somebody else's isn't played in that account
    int isNew = call.Sql("INSERT OR IGNORE INTO orders (number, user, product, time, goods, data, story) VALUES (?, ?, ?, ?, ?, ?, ?)",
                         order, owner, purchase.product_id, call.api.Now(), kept(purchase.goods), kept(purchase.data), knowsStory ? kept(purchase.story) : "")
                    .Run();
    if (!isNew && !call.Sql("SELECT 1 FROM orders WHERE number = ? AND user = ?", order, owner).Next())
        throw Refusal{"unknown order"};
    if (isNew)
        LogInfo("player %d bought %s", owner, purchase.product_id.c_str());
    return {isNew, owner};
}

namespace {
struct Order {
    std::string transaction_id, product_id, goods, data, story;
    RECORD(Order, transaction_id, product_id, goods, data, story);
};
struct OrderList {
    std::vector<Order> list;
    RECORD(OrderList, list);
};
}
static OrderList Orders(ApiCall& call, const Sender&) {
    OrderList orders;
    Query row = call.Sql("SELECT number, product, ifnull(nullif(goods, ''), 'unknown'), data, story FROM orders WHERE user = ? ORDER BY time, rowid",
                         call.player.id);
    while (row.Next())
        orders.list.push_back({row.Text(0), row.Text(1), row.Text(2), row.Text(3), row.Text(4)});
    return orders;
}

// Who leaves a guest's account for another one takes along what they have paid for: they leave a word with the first, and
// claim it with the second.

namespace {
struct Claim {
    int userid = 0;
    std::string word;
    RECORD(Claim, userid, word);
};
}

static std::string Kept(const Claim& claim) {
    constexpr size_t kUnguessable = 32;
    if (claim.word.size() < kUnguessable)
        throw Refusal{"too short"};
    return Sha256(claim.word);
}

static JsonText MoveOut(ApiCall& call, const Claim& claim) {
    call.Sql("UPDATE users SET claim = ? WHERE id = ?", Kept(claim), call.player.id).Run();
    return {};
}

static JsonText MoveIn(ApiCall& call, const Claim& claim) {
    Query left = call.Sql("SELECT id FROM users WHERE claim = ?", Kept(claim));
    if (!left.Next())
        throw Refusal{"nothing there"};
    int64_t before = left.Number(0);
    call.Sql("UPDATE users SET claim = '' WHERE id = ?", before).Run();
    if (before == call.player.id)
        return {};
    call.Sql("UPDATE orders SET user = ? WHERE user = ?", call.player.id, before).Run();
    call.Sql("UPDATE users SET heir = nullif(?1, id) WHERE id IN (?1, ?2) OR heir = ?2", call.player.id, before).Run();
    return {};
}

static const ApiPaths s_paths{
    Post("v1/account/add", kGame | kPlayer, Bought),
    Post("v1/account/orders", kGame | kPlayer | kLooks, Orders),
    Post("v1/account/moveOut", kGame | kPlayer, MoveOut),
    Post("v1/account/moveIn", kGame | kPlayer, MoveIn),
};
