#include "engine/scene/Stage.h"

int main() {
    Purrfold::GameContext context;
    Purrfold::Service<Purrfold::Stage>().Frame({0.016});
}
