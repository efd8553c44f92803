// What every catalogue loader is: made once on first use, when it reads its tables; `ItemLoader::Instance()`
// is the current game's. A failure is remembered and thrown again at each later use.
//
//   class GoodsLoader : public CatalogueLoader<GoodsLoader> {
//   public:
//       GoodsLoader(); // reads the table
#pragma once

#include "engine/base/GameContext.h"
#include "engine/base/Lazy.h"

#include <memory>

namespace Purrfold {

template <class Loader> class CatalogueLoader {
public:
    static Loader& Instance() { return *Service<Holder>().Get(); }

    CatalogueLoader() = default;
    CatalogueLoader(const CatalogueLoader&) = delete;
    CatalogueLoader& operator=(const CatalogueLoader&) = delete;

private:
    struct Holder : Lazy<std::unique_ptr<Loader>> {
        Holder()
            : Lazy<std::unique_ptr<Loader>>([] { return std::make_unique<Loader>(); }) {}
    };
};

} // namespace Purrfold
