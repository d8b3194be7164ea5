/*
 * Reads the command line, sets up the engine's surroundings and runs the main loop until it ends.
 * The settings come first because the default data folder depends on them, and both must be in
 * place before the client starts. An exception from the setup or the loop is printed and gives
 * exit status 1.
 */
#include <CLI/CLI.hpp>
#include <csignal>
#include <iostream>

#include "app/ports.h"
#include "client/client.h"
#include "engine/audio/audio.h"
#include "engine/platform/files.h"
#include "engine/platform/window.h"
#include "engine/ui/text.h"
#include "kp/device.h"
#include "kp/settings.h"

namespace {

void TellOfMissingPicker() {
    Notices::Show("画像の選択", "画像を選ぶには、次のどれかが必要です。\nyad、zenity、kdialog");
}

}  // namespace

int main(int argc, char** argv) {
    CLI::App command("A 3D role-playing game.", "orsol");
    std::string config = engine::Folders::Install() / "config/sandbox.json", dataFolder, viewer;
    command.add_option("--config", config, "The settings file; by default that of the local sandbox server");
    command.add_option("--data-dir", dataFolder, "Keeps saved data, cache and pictures below this folder");
    command.add_option("--viewer", viewer, "Opens a model viewer instead of the game")
        ->check(CLI::IsMember({"Character", "Battle", "Fight", "Turntable", "Walk"}));
    bool warmUp = false;
    command.add_flag("--warm-up", warmUp, "Only has the graphics driver compile the game's shaders, which it keeps");
    command.set_version_flag("--version", "orsol " ORSOL_VERSION);
    // Returns from main by itself on a bad option, and after --help or --version.
    CLI11_PARSE(command, argc, argv);
    // Writing to a connection that the other end has closed would otherwise end the process; now
    // the write fails with an error instead.
    std::signal(SIGPIPE, SIG_IGN);

    try {
        // Draws one frame in a hidden window and leaves before settings, folders or audio are
        // touched, so it needs no valid settings file.
        if (warmUp) {
            engine::Window::Open({.hidden = true});
            engine::DrawFrame();
            engine::Window::Close();
            return 0;
        }
        Kp::Settings::Use(Kp::Settings::Load(config));
        if (dataFolder.empty())
            engine::Folders::UseHome("orsol", Kp::Settings::Current().OwnFolder());
        else
            engine::Folders::UseRoot(std::filesystem::absolute(dataFolder));
        engine::RequireFont();
        engine::Window::Open({.title = "Orsol – ヴェルナゼルス"});
        engine::UseAudioDevice();
        Kp::Device::Use(Kp::MakeDesktopDevice({engine::Owner::Forever(), TellOfMissingPicker}));

        viewer.empty() ? StartClient() : StartViewer(viewer);
        engine::Window::RunMainLoop();
        engine::Shutdown();
        engine::Window::Close();
    } catch (const std::exception& failure) {
        std::cerr << "orsol: " << failure.what() << '\n';
        return 1;
    }
}
