/*
 * Runs one generator step, chosen by name from a table, on a catalog loaded from the source
 * folder.
 */
#include <cstdio>

#include "sandbox/content/generator/steps.h"

int main(int count, char** arguments) {
    using namespace content;
    const std::map<std::string_view, void (*)(const Catalog&, const Output&)> steps{
        {"models", MakeModels},       {"portraits", MakePortraits}, {"icons", MakeIcons},
        {"furniture", MakeFurniture}, {"rooms", MakeRooms},         {"vote", MakeVote},
        {"effects", MakeEffects},     {"sounds", MakeSounds},       {"scripts", MakeScripts}};
    // The count is tested first, so arguments[1] is read only when it exists. Wrong usage returns
    // 2, a failed step 1.
    if (count != 4 || !steps.contains(arguments[1])) {
        fmt::print(stderr, "usage: orsol-content STEP SOURCE_FOLDER OUTPUT_FOLDER\n");
        return 2;
    }
    try {
        steps.at(arguments[1])(Catalog::Load(arguments[2]), Output(arguments[3]));
    } catch (const std::exception& error) {
        fmt::print(stderr, "orsol-content: {}\n", error.what());
        return 1;
    }
}
