/*
 * Looks up the preset that a cloud region names by its id, and writes the region to the log with
 * its matrix as a grid of numbers.
 */
#include "state/board/CloudRegion.h"

#include "data/catalogue/PresetsLoader.h"
#include "engine/base/Log.h"

namespace Purrfold {

const PresetData* CloudRegion::Preset() const {
    return PresetsLoader::Instance().Get(PresetID);
}

void CloudRegion::Log() const {
    std::string text = "Cloud region, power: " + std::to_string(Power) +
                       ", offsetX: " + std::to_string(OffsetX) + ", offsetY: " + std::to_string(OffsetY) +
                       "\n";
    // Each row becomes one line of text; x and y count from the region's offsets, not from the
    // board's corner.
    for (int y = 0; y < Matrix.Height(); ++y, text += '\n')
        for (int x = 0; x < Matrix.Width(); ++x)
            text += std::to_string(int(Matrix.At(x, y))) + " ";
    LogInfo(text);
}

} // namespace Purrfold
