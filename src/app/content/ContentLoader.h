// The start's step that brings new content: asks before the first download, shows how far it is, and says so
// when it can't be had. Nothing of it is seen as long as nothing is missing.
#pragma once

#include "app/content/ContentDelivery.h"
#include "framework/startup/GameService.h"

namespace Purrfold {

class ContentLoader final : public GameService<> {
public:
    ContentLoader() = default;
    explicit ContentLoader(ContentDelivery delivery)
        : _delivery(std::move(delivery)) {}
    void Initialize() override;

private:
    Task<> Run();
    Task<> DownloadAll(std::vector<ContentFile> files);

    ContentDelivery _delivery;
    Lifetime _life;
};

// "1.00 Kb"
std::string GetBytesString(double bytes);

} // namespace Purrfold
