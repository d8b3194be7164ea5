#pragma once

#include "engine/engine.h"

namespace Kp::detail {

/// "Kp.SoundManager" for `Kp::SoundManager`.
std::string DottedName(const std::type_info& type);

/// A component of which there is one, kept across scenes. `Instance` takes the one in the scene or else makes it:
/// from the built-in template `T::kTemplate` if `T` declares one, otherwise on a new node.
template <class T, bool kDuplicateTakesItsNode>
class Singleton : public Component {
public:
    static Handle<T> Instance() {
        if (!instance_) Adopt(FindOrMake());
        return instance_;
    }
    static bool IsInstanceActive() { return static_cast<bool>(instance_); }
    /// Makes nothing, so it may be empty. For `OnDestroy` and destructors, which also run when everything goes.
    static Handle<T> Existing() { return instance_; }

protected:
    /// In place of `OnCreate`: runs once for the instance, and never for a duplicate.
    virtual void OnSetUp() {}

    /// Removes this component if it is a duplicate; returns whether it is the instance.
    bool CheckInstance() {
        if (!instance_) Adopt(static_cast<T*>(this));
        if (instance_.Get() == this) return true;
        if constexpr (kDuplicateTakesItsNode) {
            GetNode().DestroyNow();
        } else {
            SetEnabled(false);
            RemoveComponent();
        }
        return false;
    }

private:
    void OnCreate() final {
        if (CheckInstance()) OnSetUp();
    }

    static void Adopt(Handle<T> component) {
        instance_ = component;
        component->GetNode().KeepAcrossScenes();
    }

    static Handle<T> FindOrMake() {
        if (auto found = engine::Scene::FindComponent<T>(engine::Inactive::Include)) return found;
        if constexpr (requires { T::kTemplate; })
            return engine::Instantiate<T>(T::kTemplate);
        else
            return Node::Create(DottedName(typeid(T)))->template Add<T>();
    }

    static inline Handle<T> instance_;
};

}  // namespace Kp::detail

/// A duplicate removes only itself, at the end of the frame.
template <class T>
class SingletonBehaviour : public Kp::detail::Singleton<T, false> {};

/// A duplicate removes its whole node, at once.
template <class T>
class SingletonSceneObject : public Kp::detail::Singleton<T, true> {};
