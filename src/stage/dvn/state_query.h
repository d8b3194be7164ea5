#pragma once

#include "stage/controller/base_controller.h"
#include "stage/dvn/words.h"

namespace dvn {

/// A line of the table behind "$state(query,Type,bank[,extra])". In the source file of the class that answers:
///
///     const StateQuery level("Level", [](CharaController& chara, const Words&) { return chara.GetLevel(); });
///
/// An object of another class fails the script.
class StateQuery {
public:
    using Object = orsol::controller::BaseController;
    using Answer = std::function<std::string(Object& object, const Words& arguments)>;

    template <class F>
    StateQuery(std::string name, F answer) {
        Register(std::move(name), Adapt(std::function(answer)));
    }
    /// `arguments` starts with the query's name.
    static std::string Ask(Object& object, const Words& arguments);

private:
    static void Register(std::string name, Answer answer);

    template <class Result, class T>
    static Answer Adapt(std::function<Result(T&, const Words&)> answer) {
        return [answer](Object& object, const Words& arguments) {
            auto* target = dynamic_cast<T*>(&object);
            if (!target) throw ScriptError("{0} {1} has no {2}", arguments[1], arguments[2], arguments[0]);
            return engine::ToString(answer(*target, arguments));
        };
    }
};

}  // namespace dvn
