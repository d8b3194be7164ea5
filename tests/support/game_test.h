#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/ui/ui.h"
#include "tools/drive/driver.h"
#include "tools/drive/scratch_folder.h"

/// The whole client, just started, with a sandbox server. Any error log that was not announced fails the test.
/// `shot` steps draw only when the environment variable ORSOL_SHOTS names a folder.
class GameTest : public testing::Test {
protected:
    void Play(std::string_view steps) { driver.Play(steps); }
    void TearDown() override {
        if (!HasFailure()) driver.Finish();
    }

    template <class T>
    static Handle<T> Find(engine::Inactive inactive = engine::Inactive::Skip) {
        return engine::Scene::FindComponent<T>(inactive);
    }
    /// A component of the node of that name inside `holder`.
    template <class T>
    static Handle<T> Part(const Handle<Component>& holder, std::string_view name) {
        return holder->GetNode().FindDeep(name)->Get<T>();
    }
    /// What a text reads, without its tags.
    static std::string TextOf(const Component& holder, std::string_view name) {
        return holder.GetNode().FindDeep(name)->Get<Text>()->PlainText();
    }
    static std::string TextOf(std::string_view name) { return engine::Scene::Find(name)->Get<Text>()->PlainText(); }

    drive::ScratchFolder folder;
    drive::Driver driver{folder.Path(), std::getenv("ORSOL_SHOTS") ? std::getenv("ORSOL_SHOTS") : ""};
};
