#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/draw/Atlas.h"

// Makes pieces for the textures beside the running game, so that no frame waits for the disk. They are put there in the
// order in which they were asked for.
class PieceMaker {
public:
    ~PieceMaker();

    // The first works beside the game, the second in its frames, again and again until it says that all is done. The answer is a
    // number, and later ones are higher.
    uint32_t Ask(std::function<AtlasPiece()> make, std::function<bool(AtlasPiece&)> put);
    // Up to this number nothing is under way any more.
    uint32_t Settled() const { return m_settled; }
    // Puts what is ready, for about so many seconds.
    void PutReady(float seconds);
    // Waits so long at most until there is something to put.
    void Await(float seconds);
    // Nothing that was asked for is put any more.
    void GiveUp();

private:
    struct Order {
        std::function<AtlasPiece()> make;
        std::function<bool(AtlasPiece&)> put;
        AtlasPiece piece;
        bool ready = false, wanted = true;
    };
    void Work();
    std::shared_ptr<Order> Next();
    bool FirstIsReady() const;
    bool IsFarAhead() const;

    std::mutex m_lock;
    std::condition_variable m_wanted, m_made;
    std::deque<std::shared_ptr<Order>> m_orders, m_untouched;
    std::vector<std::thread> m_workers;
    size_t m_ready = 0;  // bytes that wait to be put
    uint32_t m_last = 0, m_settled = 0;
    bool m_ends = false;
};
