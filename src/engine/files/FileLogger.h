// Mirrors the log into a file, for when support asks for it: "Logs/log.txt", with that of the run before
// beside it. The game goes on when there can be no file.
#pragma once

#include "engine/base/Connection.h"
#include "engine/base/Log.h"

#include <cstdio>
#include <memory>

namespace Purrfold {

class FileLogger {
public:
    static constexpr const char* FOLDER_NAME = "Logs";
    static constexpr const char* LOG_FILE_NAME = "log.txt";
    static constexpr const char* LOG_PREVIOUS_FILE_NAME = "log-previous.txt";

    FileLogger(); // in the player's data folder

private:
    void WriteToFile(const LogLine& line);

    struct Close {
        void operator()(std::FILE* file) const { std::fclose(file); }
    };
    std::unique_ptr<std::FILE, Close> _file;
    Connection _listening;
};

// Mail addresses, tokens, passwords and receipts as "***".
std::string WithoutSecrets(const std::string& text);

} // namespace Purrfold
