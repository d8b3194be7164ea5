#pragma once

#include "stage/dvn/command.h"

namespace dvn {

/// "all Type": hands its option lines to one command for each object of the type. The parser puts those in the block.
class All : public Command {
public:
    All() : Command(Type::All) {}
    void Boot(const Words& fields) override;
    void AddOption(const Words& fields) override;
    void AddSubOption(const Words& fields) override;
    const std::vector<Ref<Command>>& Commands() const { return commands_; }

private:
    std::vector<int> Banks(Type type) const;

    std::vector<Ref<Command>> commands_;
};

}  // namespace dvn
