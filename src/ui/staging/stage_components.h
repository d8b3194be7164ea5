#pragma once

#include "engine/engine.h"
#include "stage/dvn/types.h"

namespace engine {
class CanvasGroup;
class Renderer;
}  // namespace engine

/// Gives a renderer its sorting order at the first frame.
class ChangeOrderInLayer : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Handle<engine::Renderer> target_;
    int orderInLayer_ = 0;
};

/// Gives its node's mesh renderer, and its mesh collider if it has one, a disc or a fan of radius 1.
class CircleMeshRender : public Component {
public:
    /// In degrees, from +x towards +y.
    void SetCircle(int from, int arc);
    void SetCircle() { SetCircle(startAngle_, arcAngle_); }

    void Bind(Fields& f) override;

protected:
    void OnStart() override { SetCircle(); }

private:
    int partition_ = 100, startAngle_ = 0, arcAngle_ = 360;
};

/// Keeps a named part of a stage object, as found at the first frame, at this node's position.
class CommunicationAttachObject : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnLateUpdate() override;

private:
    dvn::Type type_ = dvn::Type::Chara;
    int bank_ = 0;
    std::string attachName_;
    Handle<Node> part_;
};

/// On a backdrop: shows it while no room stands on the stage, as until the first one has loaded.
class StageSky : public Component {
protected:
    void OnCreate() override;
    /// Once the scripts have done their part of the frame.
    void OnLateUpdate() override;

private:
    Handle<engine::CanvasGroup> group_;
};

/// For developers: casts a sequence's parts with sample models and plays it.
class PlaySampleSequencer : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    std::string path_ = "Battle/BattleTest1";
    /// `Chara` or `Unique` for each part.
    std::vector<dvn::Type> changeChara_;
};
