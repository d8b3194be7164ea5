#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/engine.h"
#include "tools/drive/scratch_folder.h"

/// A fresh engine with empty folders of its own, a seeded random source and a clock that moves with the frames.
/// The test fails on any error log that it did not ask for.
class EngineTest : public testing::Test {
protected:
    EngineTest();
    ~EngineTest() override;

    static void Frames(int count = 1);
    /// Steps frames, letting requests be answered, until the condition holds. False when it never does.
    [[nodiscard]] static bool StepUntil(const std::function<bool()>& condition, int maxFrames = 1000);
    /// Builds the nodes of a layout given without its <Layout> element.
    static Handle<Node> Build(std::string_view xml, Handle<Node> parent = nullptr);

    /// At least one error that contains `text` must be logged before the test ends.
    void ExpectError(std::string text) { expectedErrors_.push_back(std::move(text)); }
    /// For tests that feed in garbage.
    void AllowAnyErrors() { anyErrors_ = true; }

    drive::ScratchFolder scratch;
    const std::filesystem::path& folder = scratch.Path();

private:
    engine::Scope listening_;
    std::vector<std::string> errors_, expectedErrors_;
    bool anyErrors_ = false;
};

/// Files held in memory.
Ref<engine::AssetSource> MakePack(const std::map<std::string, Bytes>& files);
