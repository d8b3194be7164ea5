#pragma once

#include <future>

#include "screens/gacha/gacha_catalog.h"
#include "screens/gacha/gacha_play.h"
#include "ui/costume/costume_icon.h"
#include "ui/popups/new_member_information.h"

namespace engine {
class Camera;
}

/// Presents the play of `GachaResultArgments`, and offers to repeat and to share it.
class GachaResult : public Component {
public:
    /// What became of a box that the play has emptied; 0 when prizes remain.
    ENGINE_MEMBER_ENUM(BoxEmptyType, NextBox = 1, Reset, Finish)

    void Bind(Fields& f) override;

protected:
    void OnStart() override { StartRoutine(GetGachaTop()); }

private:
    using Chara = BaseCostumeIcon::Chara;
    using Costume = BaseCostumeIcon::Costume;

    Routine GetGachaTop();
    void SetReplayGachaInfo();
    /// Its notices follow one another, and only the first time.
    Routine ShowGachaResult();
    void CenterShortList();
    void ShowCostume(Costume costume, bool isNew);
    Routine Announce(Costume costume, bool isNew);
    Routine ShowNewMemberInfomation(Chara member);
    void ShowItems();
    Routine ShowNotices();
    Routine ShowFeaturedPrizes(Ref<OrsolResponse::LotBoxInfo> info, std::string whichBox);

    void OnTapIcon(Chara chara, Costume costume);
    void OnClickReplayGacha();
    void OnClickGachaTop();
    Routine TweetDiorama();
    std::future<Bytes> CreateThumbnail() const;

    static void ReturnToPlayedGacha();

    Ref<engine::Template> costumeIconTemplate_, itemIconTemplate_;
    Handle<engine::GridLayout> listParent_;
    Handle<Node> block_;
    Handle<orsol::battle::NewMemberInformation> newMemberInformation_;
    Handle<Button> replayButton_;
    Handle<engine::Camera> tweetCamera_;

    Ref<OrsolResponse::PlayLot> play_ = GachaResultArgments::playGachaResultData;
    /// As it stands after the play. Absent when the server no longer lists it, or could not be asked.
    GachaCatalog::Gacha gacha_;
    bool hasCatalogue_ = false;
    std::optional<GachaOffer> replay_;
    std::vector<Handle<CostumeIconA>> costumeIcons_;
    /// The player's words for the social network, until they have been posted.
    std::string comment_;
};
