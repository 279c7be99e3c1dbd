/*
 * Converts typed records to JSON text and back by passing their field list and an untyped pointer
 * to two functions shared by all record types.
 */
#pragma once

#include "engine/data/Kinds.h"

std::string WriteRecord(const RecordType& type, const void* record);
bool ReadRecord(const RecordType& type, const std::string& text, void* record);

template <IsRecord T>
std::string ToJson(const T& record) {
    return WriteRecord(T::Fields(), &record);
}
// None when the text isn't JSON.
template <IsRecord T>
Rec<T> FromJson(const std::string& text) {
    auto record = std::make_shared<T>();
    return ReadRecord(T::Fields(), text, record.get()) ? record : nullptr;
}
