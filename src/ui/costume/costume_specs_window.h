#pragma once

#include "data/records/friend.h"
#include "data/records/quest.h"
#include "ui/costume/costume_sheets.h"
#include "ui/popups/base_dialog.h"

/// Asks the server to turn over the lock of an owned costume. Only when it agrees does the record change and `changed`
/// run; the record changes even if the owner of `changed` has gone by then.
void ToggleCostumeLock(CostumeUtil::Costume costume, Action changed);

/// A costume, a group or another player's card in detail. The creators return it unshown. Those that take possession
/// ids throw `UsageError`, and open nothing, for a costume that the player does not own.
class CostumeSpecsWindow : public Orsol::UI::BaseDialog {
public:
    using Chara = Ref<OrsolResponse::UserChara>;
    using Costume = CostumeUtil::Costume;
    using Friend = Ref<OrsolResponse::Friend>;

    Callback<Friend> onRequestFriend, onRemoveFriend, onDenyFriendRequest, onAcceptFriendRequest;
    Callback<Costume> onChangedCostumeLockStat;

    static Handle<CostumeSpecsWindow> CreateSingleStatusWindow(int possessionId);
    /// `other` is true for another player's costume, which has no lock button.
    static Handle<CostumeSpecsWindow> CreateSingleStatusWindow(const Chara& chara, const Costume& costume, bool other);
    /// A sample whose record already holds its highest values. An absent member counts as level 1.
    static Handle<CostumeSpecsWindow> CreateSingleMaxStatusWindow(const Chara& chara, const Costume& costume);
    /// A preview. Its lock button acts on the owned costume.
    static Handle<CostumeSpecsWindow> CreateSinglePowerupStatusWindow(const Costume& powerupCostume);
    static Handle<CostumeSpecsWindow> CreateOverallStatusWindow(const std::vector<int>& possessionIds);
    static Handle<CostumeSpecsWindow> CreateOverallStatusWindow(const Chara& userChara,
                                                                const CostumeUtil::Costumes& costumeList);
    static Handle<CostumeSpecsWindow> CreateHelperOverallStatusWindow(
        const Ref<OrsolResponse::SupportUser>& user, const Ref<OrsolResponse::SupportCostume>& costume);
    static Handle<CostumeSpecsWindow> CreateHelperOverallStatusWindow(const Friend& data, const Costume& userCostume);
    /// A player found by a search.
    static Handle<CostumeSpecsWindow> CreateRequestFriendOverallStatusWindow(const Friend& data);
    /// A friend or an applicant.
    static Handle<CostumeSpecsWindow> CreateFriendOverallStatusWindow(const Friend& data);

    void Bind(Fields& f) override;

private:
    static Handle<CostumeSpecsWindow> Open(const std::string& title);
    template <class User>
    static Handle<CostumeSpecsWindow> OpenCard(const User& user, const Costume& costume, int charaLevel);
    void OfferLock(Costume costume);
    void AnswerFriend(const Callback<Friend>& action);

    void OnLockCostumeButtonClick();
    void OnRequestFriendButtonClick() { AnswerFriend(onRequestFriend); }
    void OnRemoveFriendButtonClick() { AnswerFriend(onRemoveFriend); }
    void OnDenyFriendButonClick() { AnswerFriend(onDenyFriendRequest); }
    void OnAcceptFriendButonClick() { AnswerFriend(onAcceptFriendRequest); }

    Handle<Node> goPowerupCostumeTitle_, goSampleCostumeTitle_;
    Handle<engine::Text> userRankText_, userName_, lastPlayText_, invitationIdText_;
    Handle<CostumeSingleStatusPanel> singleStatusPanel_;
    Handle<CostumeOverallStatusPanel> overallStatusPanel_;
    Handle<Node> requestFriendButon_, removeFriendButon_, denyFriendButon_, acceptFriendButon_;
    Handle<Node> lockCostumeButon_, unlockCostumeButon_;

    Friend friendData_;
    /// The record whose lock the buttons change.
    Costume userCostume_;
};
