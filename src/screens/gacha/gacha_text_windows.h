#pragma once

#include "data/records/lottery.h"
#include "ui/popups/base_dialog.h"

// The two popups that list costumes as lines of text. The creators return them unshown.

/// The rates of a gacha and all that it can give.
class GachaContentsWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<GachaContentsWindow> CreateWindow();
    static std::string Describe(const OrsolResponse::LotContents& contents);

    void SetData(const OrsolResponse::LotContents& contents) { contentsText_->text = Describe(contents); }
    void Bind(Fields& f) override;

private:
    Handle<Text> contentsText_;
};

/// One past play. It is as high as its lines need.
class HistoryTexts : public Component {
public:
    void SetData(const OrsolResponse::LotHistory& play);
    void Bind(Fields& f) override;

private:
    Handle<Text> gachaName_, receiveDateTime_, getCostumeText_;
};

class GachaHistoryWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<GachaHistoryWindow> CreateWindow();

    void SetData(const RefList<OrsolResponse::LotHistory>& gachaHistory);
    void Bind(Fields& f) override;

private:
    Handle<Node> rectTransformGroup_, goNoContentText_;
};
