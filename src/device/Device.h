#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// What the phone's own layer does for the game: accounts, purchases, rewarded videos, notices, language, links and
// reports. The game calls it by method name. What takes time is answered later, by name too, never inside the call.
// Whoever logs out of a linked account goes on as a guest whose id nobody has had: stories are told apart by it.
class Device {
public:
    using Texts = std::vector<std::string>;
    using Pairs = std::vector<std::pair<std::string, std::string>>;

    virtual ~Device() = default;

    // Some methods answer at once with a text; the others give an empty one.
    virtual std::string Call(const std::string& method, const Texts& arguments = {}) = 0;
    virtual void Report(const std::string& event, const Pairs& pairs) = 0;
    // Hands over the answers that are due; the frame loop calls it.
    virtual void Step() = 0;

    using Receiver = std::function<void(const std::string& method, const std::string& argument)>;
    void SetReceiver(Receiver receiver) { m_receiver = std::move(receiver); }

    // The device that the game runs on; none on a bare machine, where calls do nothing.
    static Device* Current();
    static void Use(std::unique_ptr<Device> device);

protected:
    void Answer(const std::string& method, const std::string& argument) const {
        if (m_receiver)
            m_receiver(method, argument);
    }

private:
    Receiver m_receiver;
};
