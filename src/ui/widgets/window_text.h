#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

/// Shows its node's image only while `text` is not empty.
class WindowText : public Component {
public:
    void Bind(Fields& f) override { f("text", text_); }

protected:
    void OnCreate() override { image_ = GetComponent<Image>(); }
    void OnUpdate() override;

private:
    Handle<Image> image_;
    Handle<Text> text_;
};
