// What every catalogue loader is: made once on first use, when it reads its tables; `ItemLoader::Instance()`
// is the current game's. A failure is remembered and thrown again at each later use, until
// somebody asks for another try.
//
//   class GoodsLoader : public CatalogueLoader<GoodsLoader> {
//   public:
//       GoodsLoader(); // reads the table
#pragma once

#include "engine/base/GameContext.h"
#include "engine/base/Lazy.h"
#include "engine/base/Signal.h"

#include <memory>

namespace Purrfold {

// Raised before tables are read anew, some of which may have been mended.
struct TablesTriedAgain : Signal<> {};

template <class Loader> class CatalogueLoader {
public:
    static Loader& Instance() { return *Service<Holder>().Get(); }

    CatalogueLoader() = default;
    CatalogueLoader(const CatalogueLoader&) = delete;
    CatalogueLoader& operator=(const CatalogueLoader&) = delete;

private:
    struct Holder : Lazy<std::unique_ptr<Loader>> {
        Holder()
            : Lazy<std::unique_ptr<Loader>>([] { return std::make_unique<Loader>(); })
            , retry(Service<TablesTriedAgain>().Connect([this] { this->ForgetFailure(); })) {}
        Connection retry;
    };
};

} // namespace Purrfold
