#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>

// The fields of a saved record that this version doesn't know: a newer one has written them, and finds them again. Their text
// belongs to what ends the shared record, so those that have none are no larger.
class LaterFields {
public:
    template <class T>
    static std::string_view Of(const std::shared_ptr<T>& record) {
        const auto* later = std::get_deleter<LaterFields>(record);
        return later ? std::string_view(later->m_text) : std::string_view();
    }
    template <class T>
    static std::shared_ptr<T> Add(std::shared_ptr<T> record, std::string text) {
        if (text.empty())
            return record;
        T* const known = record.get();
        return {known, LaterFields(std::move(record), std::move(text))};
    }
    void operator()(const void*) { m_record = nullptr; }

private:
    LaterFields(std::shared_ptr<void> record, std::string text) : m_record(std::move(record)), m_text(std::move(text)) {}

    std::shared_ptr<void> m_record;
    std::string m_text;  // as in an object: "lamps":3,"lit":[]
};
