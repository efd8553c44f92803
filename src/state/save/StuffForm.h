// Stuff in a save: an object with its kind's word as "Type". A value of a kind that no longer exists reads as
// nothing.
#pragma once

#include "data/formats/StuffBase.h"
#include "state/save/Json.h"

namespace Purrfold {

template <> struct JsonForm<StuffPointer> {
    static void Write(JsonWriter& writer, const StuffPointer& stuff);
    static void Read(const JsonValue& json, StuffPointer& stuff);
};

} // namespace Purrfold
