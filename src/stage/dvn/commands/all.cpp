/*
 * Boot settles which banks a line is meant for and makes one command for each, and later option
 * and sub-option lines are repeated to those same commands, so a type with no banks simply
 * swallows its options.
 */
#include "stage/dvn/commands/all.h"

#include "stage/dvn/dvn_object_controller.h"

namespace dvn {

std::vector<int> All::Banks(Type type) const {
    std::vector<int> banks;
    if (const auto manager = Stage().GetManager(type)) {
        for (const auto& object : manager->GetAll()) banks.push_back(object->Bank);
    } else if (type != Type::Bg && type != Type::Branch) {
        // With no manager to ask, every possible bank counts: a BankCount of 3 gives 0, 1, 2. Bg
        // and Branch get none.
        banks.resize(static_cast<std::size_t>(BankCount(type)));
        std::iota(banks.begin(), banks.end(), 0);
    }
    return banks;
}

void All::Boot(const Words& fields) {
    const Type type = fields.ObjectType(1);
    const auto* word = type == Type::Message ? CommandWord::Find("msg") : CommandWord::Find(type);
    if (!word) return;
    for (const int bank : Banks(type)) {
        const auto command = word->make(bank);
        command->Bank = bank;
        command->SetVariableData(Variables());
        commands_.push_back(command);
    }
    AddInlineOption(fields, 2);
}

void All::AddOption(const Words& fields) {
    for (const auto& command : commands_) command->AddOption(fields);
}

void All::AddSubOption(const Words& fields) {
    for (const auto& command : commands_) command->AddSubOption(fields);
}

}  // namespace dvn
