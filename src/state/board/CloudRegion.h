// One connected cloud over a board.
#pragma once

#include "state/save/Matrix.h"

#include <cstdint>
#include <string>

namespace Purrfold {

struct PresetData;

struct CloudRegion {
    int Power = 0;                         // what opening it takes
    int OffsetX = 0, OffsetY = 0;          // of its bounding box
    Purrfold::Matrix<std::uint8_t> Matrix; // over the box: 1 where the cloud is
    int PresetID = 0;                      // the purchase that opens it; 0: none
    int KeyGroup = 0;                      // 0: none
    std::string IAPRequestID;

    const PresetData* Preset() const;
    void Log() const;

    template <class Archive> void Fields(Archive& a) {
        a("Power", Power);
        a("OffsetX", OffsetX);
        a("OffsetY", OffsetY);
        a("Matrix", Matrix);
        a("PresetID", PresetID);
        a("KeyGroup", KeyGroup);
        a("IAPRequestID", IAPRequestID);
    }
};

} // namespace Purrfold
