#include "data/check/CheckData.h"
#include "engine/scene/Stage.h"

#include <string_view>

int main(int argc, char** argv) {
    if (argc > 1 && std::string_view(argv[1]) == "--check-data") return Purrfold::RunDataCheck();
    Purrfold::GameContext context;
    Purrfold::Service<Purrfold::Stage>().Frame({0.016});
}
