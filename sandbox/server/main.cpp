#include <CLI/CLI.hpp>
#include <csignal>
#include <iostream>

#include "kp/settings.h"
#include "sandbox/server/server.h"

int main(int argc, char** argv) {
    CLI::App command("A local game server with a small sample game.");
    std::string config, dataFolder;
    std::optional<int> port;
    std::uint32_t seed = std::random_device()();
    command.add_option("--config", config, "The settings file that the client uses")->required();
    command.add_option("--data-dir", dataFolder, "Where the accounts are kept")->required();
    command.add_option("--port", port, "0 picks a free one; by default the port of api_url")
        ->check(CLI::Range(0, 65535));
    command.add_option("--seed", seed, "Makes battles and drops repeatable");
    CLI11_PARSE(command, argc, argv);

    // Blocked before the server's threads start, so that they inherit it and the signal is left to this one.
    sigset_t stop;
    sigemptyset(&stop);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&stop, signal);
    pthread_sigmask(SIG_BLOCK, &stop, nullptr);

    try {
        Kp::Settings::Use(Kp::Settings::Load(config));
        const std::string& api = Kp::Settings::Current().apiUrl;
        const int configured = engine::ParseInt(api.substr(api.rfind(':') + 1)).value_or(0);
        const sandbox::Server server({dataFolder, port.value_or(configured), seed});
        std::cout << "listening on " << server.Url() << std::endl;
        int signal = 0;
        sigwait(&stop, &signal);
        // No client can hold this up. A request under way is rolled back, and its client asks again.
        std::_Exit(0);
    } catch (const std::exception& failure) {
        std::cerr << "orsol-sandbox: " << failure.what() << '\n';
        return 1;
    }
}
