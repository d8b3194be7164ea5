#pragma once

#include "stage/controller/base_controller.h"

namespace engine {
class Animator;
class Canvas;
class RawImage;
class Renderer;
class Text;
}  // namespace engine

namespace orsol::controller {

/// A ready-made object in a template bank: a prop or an effect. A template without a controller gets this one.
class TemplateController : public BaseController {
public:
    TemplateController() : BaseController(dvn::Type::Template) {}

    void Enable(bool enable) override;
    void Paint(engine::Color color) override;
    engine::Color GetColor() const override;
    void Copy(BaseController& other) override;
    void Init() override;
    void Remove() override { DestroyContent(GetNode()); }

private:
    std::vector<Handle<engine::Renderer>> renderers_;
};

/// A picture on a canvas, placed in canvas units.
class TemplateImageController : public TemplateController {
public:
    /// `finish` runs whether or not the picture could be loaded.
    void SetImage(const std::string& url, Action finish);
    void SetDistance(float z);

    void Paint(engine::Color color) override;
    void SetTransform(Vec3 position, Vec3 euler, Vec3 scale) override;
    Vec3 GetPosition() const override;
    Vec3 GetEulerRotation() const override;
    Vec3 GetScale() const override;
    void Init() override;
    void Bind(Fields& f) override;

private:
    void OnCreate() override;

    Handle<engine::RawImage> image_;
    Handle<engine::Canvas> canvas_;
};

/// An animated title card.
class TitleController : public TemplateController {
public:
    void Play(std::string_view stateName, std::string title);
    /// False until it has been played.
    bool IsFinish() const;
    void Bind(Fields& f) override;

private:
    Handle<engine::Text> titleText_;
    Handle<engine::Animator> animator_;
    bool played_ = false;
};

}  // namespace orsol::controller
