/*
 * Plays one journey file from the command line and reports the result through the exit code. The
 * options decide where saves and screenshots go and whether frames are drawn; the driver then
 * plays the file and makes its closing checks. A failure at any stage arrives as an exception,
 * whose text goes to the error stream with exit code 1.
 */
#include <CLI/CLI.hpp>
#include <iostream>

#include "engine/platform/window.h"
#include "tools/drive/driver.h"
#include "tools/drive/scratch_folder.h"

int main(int argc, char** argv) {
    CLI::App command("Plays a journey on the real client, headless, against a sandbox server of its own.");
    std::string journey, dataFolder, shotFolder = engine::Folders::Install() / "shots";
    bool noShots = false, realWindow = false, draw = false;
    command.add_option("journey", journey, "The file of steps")->required()->check(CLI::ExistingFile);
    command.add_option("--data-dir", dataFolder, "Keeps what client and server save; by default it is thrown away");
    command.add_option("--shots", shotFolder, "Where screenshots go");
    command.add_flag("--no-shots", noShots, "Draws nothing");
    command.add_flag("--draw", draw, "Draws every frame, off-screen");
    command.add_flag("--window", realWindow, "Plays in a real window with real clicks, on an X screen of 1136 x 639");
    CLI11_PARSE(command, argc, argv);

    try {
        const drive::ScratchFolder scratch;
        // Declared after the scratch folder, so the driver is destroyed first and the folder is
        // removed only then.
        drive::Driver driver(dataFolder.empty() ? scratch.Path() : std::filesystem::absolute(dataFolder),
                             noShots ? "" : shotFolder);
        if (realWindow) driver.UseRealWindow();
        if (draw) engine::Window::EnsureOpen();
        driver.drawsFrames = draw;
        const double start = engine::Clock::UnixNow();
        driver.PlayFile(journey);
        const auto seconds = static_cast<int>(engine::Clock::UnixNow() - start);
        // Comes before the success line because it can still fail the journey, for instance over
        // an announced error that never came.
        driver.Finish();
        std::cout << Format("{0}: passed in {1}:{2:D2} of game time\n", journey, seconds / 60, seconds % 60);
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << '\n';
        return 1;
    }
}
