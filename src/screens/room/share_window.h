#pragma once

#include "ui/popups/base_dialog.h"

/// One hashtag that can be switched on.
class TagNameBase : public Component {
public:
    void SetData(std::string tagName, bool toggle);
    /// "#tag " while it is on, and otherwise empty.
    std::string GetEnableTagNeme() const;

    void Bind(Fields& f) override;

private:
    Handle<Toggle> toggle_;
    Handle<Text> tagName_;
};

/// What the message about a shared room says.
std::string ShareText(const std::string& title, int roomId);

/// Composes the text of a post about a room: the player's comment, the caller's message, hashtags and a link.
class DioramaShareWindow : public Orsol::UI::BaseDialog {
public:
    /// Gets the whole text, once it fits. The caller sends it, and closes the window when that has succeeded.
    Callback<std::string> onClickOkButton;

    static Handle<DioramaShareWindow> CreateDialog(const std::string& title, std::string message);
    /// With a header that tells of the vote for that member.
    static Handle<DioramaShareWindow> VoteCreateDialog(const std::string& title, std::string message, int charaId);

    std::string GetText() const { return inputField_->GetText(); }

    void Bind(Fields& f) override;

protected:
    void OnUpdate() override;

private:
    void SetTag();
    void VoteInit(int charaId);
    void OnClickOkButton();
    std::string FixedText() const;
    /// In half-width characters; negative when the text is too long.
    int CharacterLimit() const;

    Handle<InputField> inputField_;
    Handle<Text> messageText_, subMessageText_, voteMessageText_;
    Handle<TagNameBase> tagNameBase_;
    Handle<Node> voteIconRoot_;

    std::string message_;
    std::vector<Handle<TagNameBase>> tagList_;
};
