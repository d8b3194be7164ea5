#include "tests/support/engine_test.h"

namespace {

using EveryLayout = EngineTest;

/// Files below a folder called Parts are pieces that other layouts include; they are checked through those.
TEST_F(EveryLayout, BindsAllItsNames) {
    constexpr std::string_view kFolder = "layouts/", kExtension = ".xml";
    int checked = 0;
    for (const auto& file : engine::BuiltIn().Files()) {
        if (!file.starts_with(kFolder) || engine::Contains(file, "/Parts/")) continue;
        ASSERT_TRUE(file.ends_with(kExtension)) << file;
        const auto name = file.substr(kFolder.size(), file.size() - kFolder.size() - kExtension.size());
        EXPECT_NO_THROW(engine::BuiltIn().Load<engine::Template>(name)->Check()) << file;
        ++checked;
    }
    EXPECT_GT(checked, 0);
}

}  // namespace
