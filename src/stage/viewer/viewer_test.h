#pragma once

#include "stage/controller/chara_controller.h"

namespace engine {
class Text;
}

/// For development scenes: builds a character on its own node, and steps through her motions and expressions.
class ViewerTest : public Component {
public:
    Handle<orsol::controller::CharaController> CharacterController() const { return character_; }
    int CharaId() const { return charaId_; }

    /// Each plays the next entry of its list.
    virtual void Motion();
    void Facial();
    /// Switches her look on or off.
    void HeadLook();
    void Bind(Fields& f) override;

protected:
    void ShowMotion(std::size_t index);

    std::array<std::string, dvn::SubChara::Set::PARTS_MAX> parts_{"hair1", "face1", "body11"};
    std::size_t motionCnt_ = 0;

private:
    void OnCreate() override;
    virtual void FirstMotion() { Motion(); }
    Routine Load();
    Routine LoadCharacter();
    Routine LoadAccessory();
    Routine ListFacials();
    Routine DropMissingMotions();

    Handle<orsol::controller::CharaController> character_;
    int heightId_ = 0, charaId_ = 1;
    /// By default the body's name and "_0_0"; "-" for none.
    std::string bodyTexture_;
    std::string accName_, accParent_ = "Head", accPos_, accRot_, accScale_;
    std::string bgName_;
    std::vector<std::string> motionNames_, facialNames_;
    Handle<engine::Text> motionText_, facialText_;
    Handle<Node> lookTarget_;
    float trans_ = 0;
    std::size_t facialCnt_ = 0;
};

/// The viewer of the small battle forms, whose motions can be played again.
class ViewerTest2 : public ViewerTest {
public:
    ViewerTest2() { parts_ = {"hair1_s", "face1_s", "body510_s"}; }

    void Motion() override { ShowMotion(++motionCnt_); }
    void MotionOneMore() { ShowMotion(motionCnt_); }
    void Bind(Fields& f) override;

private:
    void FirstMotion() override { MotionOneMore(); }
};
