#pragma once

#include "ui/popups/base_dialog.h"

/// Asks for a numeric id.
class IDSearchWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<IDSearchWindow> CreateWindow(const std::string& title, std::string message, std::string placeholder,
                                               Callback<std::string> okAction);
    void Bind(Fields& f) override;

private:
    void ValueChangedCheck(std::string text);

    Handle<Text> messageText_, placeHolderText_;
    Handle<InputField> inputField_;
};

/// Base of the popups that choose a list's order: one toggle for each, in the order of their numbers.
class RoomSortWindow : public Orsol::UI::BaseDialog {
public:
    void Bind(Fields& f) override;

protected:
    /// OK always reports an order: the first, should no toggle be on.
    void Init(int priority, Callback<int> onClick);

private:
    std::vector<Handle<Toggle>> toggles_;
};

class FollowListSortSettingWindow : public RoomSortWindow {
public:
    ENGINE_MEMBER_ENUM(Priority, FollowDate, LastUploadDate, IineCount, FollowerCount)
    static Handle<FollowListSortSettingWindow> CreateWindow(int priority, Callback<int> onClick);
};

class ProfileListSortSettingWindow : public RoomSortWindow {
public:
    ENGINE_MEMBER_ENUM(Priority, LastUploadDate, IineCount)
    static Handle<ProfileListSortSettingWindow> CreateWindow(int priority, Callback<int> onClick);
};
