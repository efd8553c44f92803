#include "cloud/standin/RunServers.h"

#include "cloud/standin/StandInServers.h"
#include "engine/files/SafeFile.h"
#include "engine/net/LoopbackServer.h"
#include "engine/platform/Wishes.h"

#include <chrono>
#include <cstdio>

namespace Purrfold {

namespace {

// Keeps the certificate from run to run. If either file can't be read both are made anew, since a
// key fits only its own certificate.
LoopbackIdentity IdentityIn(const std::filesystem::path& folder) {
    const SafeFile certificate(folder / "certificate.pem"), key(folder / "key.pem");
    const auto kept = certificate.Read(), keptKey = key.Read();
    if (kept && keptKey) return {*kept, *keptKey};
    LoopbackIdentity fresh = LoopbackIdentity::Make();
    if (!certificate.Write(fresh.certificate) || !key.Write(fresh.privateKey))
        throw std::runtime_error("nothing can be written in " + folder.string());
    return fresh;
}

// Other servers may run already: then on any port.
std::unique_ptr<LoopbackServer> ServeOnUsualPort(const HttpServer& answer, const LoopbackIdentity& identity) {
    constexpr int usual = 8443, any = 0;
    try {
        return std::make_unique<LoopbackServer>(answer, usual, &identity);
    } catch (const std::exception&) {
        // Any failure on the usual port leads here; a second one goes on to RunServers.
        return std::make_unique<LoopbackServer>(answer, any, &identity);
    }
}

} // namespace

int RunServers(const std::filesystem::path& folder) {
    try {
        std::filesystem::create_directories(folder);
        // Comes before IdentityIn, which writes the private key into this folder.
        std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
        const LoopbackIdentity identity = IdentityIn(folder);
        StandInServers servers(folder);
        const auto answer = [&](const HttpRequest& request) {
            std::printf("%s %s\n", request.method.c_str(),
                        request.url.substr(0, request.url.find('?')).c_str());
            std::fflush(stdout);
            return servers.Answer(request);
        };
        const auto server = ServeOnUsualPort(answer, identity);
        std::printf("All servers are there; Ctrl+C ends them. Each data folder is a device:\n\n"
                    "  PURRFOLD_HOST=%s PURRFOLD_CERTIFICATE=%s PURRFOLD_DATA=/tmp/first-device ./play\n\n",
                    server->Url().c_str(), std::filesystem::absolute(folder / "certificate.pem").c_str());
        std::fflush(stdout);
        HearWishes();
        // The end is noticed within about a tenth of a second.
        while (!IsWishedToEnd())
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The servers can't start: %s\n", error.what());
        return 1;
    }
}

} // namespace Purrfold
