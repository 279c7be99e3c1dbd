/*
 * Runs orders on up to three worker threads and finishes them on the game's thread in the order
 * they were asked for. Ask puts an order into two queues: workers take from m_untouched, while
 * PutReady takes from the front of m_orders once that one is ready. Ask, PutReady, Settled and
 * GiveUp must share one thread, since m_last and m_settled aren't guarded by the lock.
 */
#include "engine/draw/PieceMaker.h"

#include <chrono>

constexpr int kWorkers = 3;

PieceMaker::~PieceMaker() {
    GiveUp();
    {
        // Set under the lock, so that no worker can miss it between its check and its sleep. The
        // joins then last until pieces in the making are done.
        std::lock_guard lock(m_lock);
        m_ends = true;
    }
    m_wanted.notify_all();
    for (std::thread& worker : m_workers)
        worker.join();
}

uint32_t PieceMaker::Ask(std::function<AtlasPiece()> make, std::function<bool(AtlasPiece&)> put) {
    auto order = std::make_shared<Order>(Order{std::move(make), std::move(put), {}});
    bool isFirst = false;
    {
        std::lock_guard lock(m_lock);
        isFirst = m_untouched.empty();
        m_orders.push_back(order);
        m_untouched.push_back(std::move(order));
    }
    // To wake somebody takes longer than all else here: who takes one wakes the next.
    if (isFirst)
        m_wanted.notify_one();
    // Threads start with the first order, so a maker that is never asked costs none.
    while (int(m_workers.size()) < kWorkers)
        m_workers.emplace_back([this] { Work(); });
    return ++m_last;
}

std::shared_ptr<PieceMaker::Order> PieceMaker::Next() {
    std::unique_lock lock(m_lock);
    m_wanted.wait(lock, [this] { return m_ends || (!m_untouched.empty() && !IsFarAhead()); });
    if (m_ends)
        return nullptr;
    std::shared_ptr<Order> order = std::move(m_untouched.front());
    m_untouched.pop_front();
    if (!m_untouched.empty())
        m_wanted.notify_one();
    return order;
}

void PieceMaker::Work() {
    while (std::shared_ptr<Order> order = Next()) {
        // Made without the lock, so that workers run side by side.
        AtlasPiece piece = order->make();
        std::lock_guard lock(m_lock);
        order->piece = std::move(piece);
        order->ready = true;
        // GiveUp has set m_ready to 0 and PutReady will not see this order, so its bytes must not
        // be counted.
        if (order->wanted)
            m_ready += order->piece.pixels.size();
        m_made.notify_one();
    }
}

// What is ready takes memory until the game has put it.
bool PieceMaker::IsFarAhead() const {
    constexpr size_t kMost = 8 << 20;
    return m_ready > kMost;
}

bool PieceMaker::FirstIsReady() const { return !m_orders.empty() && m_orders.front()->ready; }

void PieceMaker::PutReady(float seconds) {
    auto end = std::chrono::steady_clock::now() + std::chrono::duration<float>(seconds);
    do {
        std::shared_ptr<Order> order;
        {
            std::lock_guard lock(m_lock);
            // A slow first order holds back those behind it; that is why one number can tell what
            // is settled.
            if (!FirstIsReady())
                return;
            order = std::move(m_orders.front());
            m_orders.pop_front();
        }
        if (!order->put(order->piece)) {
            std::lock_guard lock(m_lock);
            m_orders.push_front(std::move(order));
            // Goes on to the check of the time, so an unfinished put is repeated until the time is
            // up.
            continue;
        }
        ++m_settled;
        std::lock_guard lock(m_lock);
        const bool waited = IsFarAhead();
        // Takes off what Work added, so put must leave the number of pixel bytes as it was.
        m_ready -= order->piece.pixels.size();
        // Workers sleep while too much is ready; falling below the limit is what wakes one again.
        if (waited && !IsFarAhead())
            m_wanted.notify_one();
    } while (std::chrono::steady_clock::now() < end);
}

void PieceMaker::Await(float seconds) {
    std::unique_lock lock(m_lock);
    if (!m_orders.empty())
        m_made.wait_for(lock, std::chrono::duration<float>(seconds), [this] { return FirstIsReady(); });
}

void PieceMaker::GiveUp() {
    std::lock_guard lock(m_lock);
    for (const auto& order : m_orders)  // somebody may still be making it
        order->wanted = false;
    m_orders.clear();
    m_untouched.clear();
    m_ready = 0;
    // Everything asked for so far counts as settled, so that nobody waits for it.
    m_settled = m_last;
}
