/*
 * Builds a pack from the files below a folder, or prints the size and name of each file in an
 * existing pack. Errors thrown on the way end in a message and exit code 1.
 */
#include <CLI/CLI.hpp>
#include <iostream>

#include "engine/assets/pack.h"
#include "engine/platform/files.h"

namespace fs = std::filesystem;

int main(int argc, char** argv) {
    CLI::App command("Builds an asset pack from the files of a folder, or lists one.");
    std::string pack, folder;
    command.add_option("pack", pack, "The pack file")->required();
    command.add_option("folder", folder, "What to put in it; without this the pack is listed")
        ->check(CLI::ExistingDirectory);
    CLI11_PARSE(command, argc, argv);

    try {
        if (folder.empty()) {
            const auto archive = engine::ReadFile(pack);
            if (!archive) throw engine::FileError(pack + " does not exist");
            const auto opened = engine::OpenPack(pack, *archive);
            for (const auto& file : opened->Files()) std::cout << opened->Read(file)->size() << '\t' << file << '\n';
        } else {
            std::map<std::string, engine::Bytes> files;
            // Keeps an older pack inside the folder out of the new one. While there is no pack
            // yet, the comparison yields false instead of throwing.
            std::error_code notBuiltYet;
            for (const auto& entry : fs::recursive_directory_iterator(folder))
                if (entry.is_regular_file() && !fs::equivalent(entry, pack, notBuiltYet))
                    files[entry.path().lexically_relative(folder)] = engine::ReadFile(entry.path()).value();
            const auto archive = engine::BuildPack(files);
            // Refuses one that is too large for the game to open.
            engine::OpenPack(pack, archive);
            // Written last, so a failure while reading or checking leaves an existing pack as it
            // was.
            engine::WriteFile(pack, archive);
        }
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << '\n';
        return 1;
    }
}
