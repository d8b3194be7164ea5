#pragma once

#include "screens/room/room_panel.h"

/// The day's, the week's and the month's ranking side by side. One page bar turns all three.
class DioramaRanking : public Component {
public:
    static constexpr int Length = 6;

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Routine GetRanking(int page);

    Handle<PageControl> pageControlScript_;
    Handle<PagedList> daily_, weekly_, monthly_;
    int shownPage_ = 0;
};

/// The player's posts, fetched a page at a time.
class DioramaPost : public Component {
public:
    static constexpr int MaxCountPerPage = 18;

    void Bind(Fields& f) override { f("list", list_); }

protected:
    void OnStart() override;

private:
    Routine GetPost(int page);

    Handle<PagedList> list_;
};

/// All of the player's posts in a chosen order, each of which can be brought back into a slot.
class DioramaProfile : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Routine GetProfileList();
    void OnClickSortButton();
    void ShowSorted();

    Handle<PagedList> list_;
    Handle<Text> sortButtonText_;
    Ref<OrsolResponse::DioramaProfile> profile_;
};
