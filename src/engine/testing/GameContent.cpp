/*
 * Takes the folder two levels above Data/constants.csv, wherever Resources finds that file.
 */
#include "engine/testing/GameContent.h"

#include "engine/files/Resources.h"

namespace Purrfold {

std::filesystem::path GameContent() {
    return Resources().Find("Data/constants", "csv").value().parent_path().parent_path();
}

} // namespace Purrfold
