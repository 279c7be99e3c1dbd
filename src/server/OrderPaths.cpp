// What players have paid for. The store signs each order for the account that paid. Reported again, it counts once; and
// since it is known what it was for, a device that has lost it, or goes on with a progress from before it, gets it again.

#include "engine/core/Log.h"
#include "engine/data/Digest.h"
#include "server/Api.h"

namespace {
struct Purchase {
    int userid = 0;
    std::string receipt_data, transaction_id, product_id;
    int is_test = 0;
    std::string account;      // that paid; older games don't tell, and mean the player's own
    std::string goods, data;  // what the game gives for it
    RECORD(Purchase, userid, receipt_data, transaction_id, product_id, is_test, account, goods, data);
};
struct Granted {
    int is_new = 0;
    RECORD(Granted, is_new);
};
}

// The player's own account, or one that they have left for it.
static bool IsOwn(ApiCall& call, const std::string& account) {
    return account == call.player.identity
           || call.Sql("SELECT 1 FROM users WHERE platform = ? AND heir = ?", account, call.player.id).Next();
}

static Granted Bought(ApiCall& call, const Purchase& purchase) {
    const std::string& order = purchase.transaction_id;
    const std::string& account = purchase.account.empty() ? call.player.identity : purchase.account;
    std::string proof = Sign(call.api.settings.platformSecret, {"purchase", account, order, purchase.product_id});
    if (order.empty() || !SameSecret(purchase.receipt_data, proof))
        throw Refusal{"unknown order"};
    if (!IsOwn(call, account))
        throw Refusal{"not your order"};
    constexpr size_t kLongest = 4000;  // no goods say more
    bool isKept = purchase.goods.size() + purchase.data.size() <= kLongest;
    int isNew = call.Sql("INSERT OR IGNORE INTO orders (number, user, product, time, goods, data) VALUES (?, ?, ?, ?, ?, ?)",
                         order, call.player.id, purchase.product_id, call.api.Now(), isKept ? purchase.goods : std::string(),
                         isKept ? purchase.data : std::string())
                    .Run();
    if (!isNew && !call.Sql("SELECT 1 FROM orders WHERE number = ? AND user = ?", order, call.player.id).Next())
        throw Refusal{"unknown order"};
    if (isNew)
        LogInfo("player %d bought %s", call.player.id, purchase.product_id.c_str());
    return {isNew};
}

namespace {
struct Order {
    std::string transaction_id, product_id, goods, data;
    RECORD(Order, transaction_id, product_id, goods, data);
};
struct OrderList {
    std::vector<Order> list;
    RECORD(OrderList, list);
};
}
static OrderList Orders(ApiCall& call, const Sender&) {
    OrderList orders;
    Query row = call.Sql("SELECT number, product, goods, data FROM orders WHERE user = ? AND goods != '' ORDER BY time, rowid",
                         call.player.id);
    while (row.Next())
        orders.list.push_back({row.Text(0), row.Text(1), row.Text(2), row.Text(3)});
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
