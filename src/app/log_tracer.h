#pragma once

#include "kp/singleton.h"

/// While enabled, appends the log's messages of the chosen levels to "log.txt" in the data folder, in batches.
class LogTracer : public SingletonBehaviour<LogTracer> {
public:
    std::vector<engine::LogLevel> levels{engine::LogLevel::Warning, engine::LogLevel::Error};
    void Bind(Fields& f) override { f("levels", levels); }

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void Capture(engine::LogLevel level, const std::string& message);
    void Flush();

    engine::Scope listening_;
    std::vector<std::string> logs_;
};
