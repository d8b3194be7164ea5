#pragma once

#include "data/records/gift.h"
#include "screens/shop/list_contents.h"
#include "ui/popups/base_dialog.h"

/// One campaign.
class SerialcodePlate : public Component {
public:
    Callback<Ref<OrsolResponse::Serialcode>> onTapped;

    void SetData(Ref<OrsolResponse::Serialcode> campaign);
    void Bind(Fields& f) override;

private:
    void OnClick();

    Handle<Text> campaignName_, description_, endDate_;
    Ref<OrsolResponse::Serialcode> serialcode_;
};

class SerialcodeListContents : public ListContents<OrsolResponse::Serialcode, SerialcodePlate> {};

class SerialcodeInputWindow : public Orsol::UI::BaseDialog {
public:
    /// Returns it unshown. "送信" is of type OK.
    static Handle<SerialcodeInputWindow> CreateWindow(const std::string& title);

    std::string GetCode() const { return inputField_->GetText(); }
    void Bind(Fields& f) override;

private:
    Handle<InputField> inputField_;
};

/// Lists the running campaigns and sends their codes. The server puts the rewards into the gift box.
class Serialcode : public Component {
public:
    void Bind(Fields& f) override { f("listContents", listContents_); }

protected:
    void OnStart() override;

private:
    Routine GetSerialcodes();
    void AskForCode(Ref<OrsolResponse::Serialcode> campaign);
    Routine SendSerialcode(int campaignId, std::string code);

    Handle<SerialcodeListContents> listContents_;
};
