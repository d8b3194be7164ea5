/*
 * Takes every still picture that the generator makes of members, cards, monsters and places.
 * `Photographer` reads the motions and photographs all backgrounds when it is built. Its methods
 * then seat a figure in a `Studio`, aim a shot with `Framing`, lay the result over a coloured
 * ground and write it through `Output`. Posters are layered from a background view, a wash of
 * colour, a figure and SVG lettering. `MakePortraits` at the end runs the whole series with one
 * photographer, so that this preparation happens once.
 */
#include "sandbox/content/generator/drawing.h"
#include "sandbox/content/generator/figure.h"
#include "sandbox/content/generator/monster.h"
#include "sandbox/content/generator/motion.h"
#include "sandbox/content/generator/scenery.h"
#include "sandbox/content/generator/sitting.h"
#include "sandbox/content/generator/steps.h"
#include "sandbox/content/generator/studio.h"

namespace content {
namespace {

using engine::Picture;

/// A shot from `turn` degrees round the subject that shows `span` metres of height about `target`.
Shot Framing(Vec3 target, float span, float turn, int width, int height) {
    constexpr float kFieldOfView = 16;
    // Half the span over the tangent of half the angle: a span of 1.05 puts the camera about 3.74
    // away. The narrow angle keeps faces from being distorted. The camera also stands 4% of the
    // distance higher than its target.
    const float distance = span / 2 / std::tan(kFieldOfView / 2 * engine::kDegToRad);
    return {target + Around(turn, distance, distance * 0.04f), target, kFieldOfView, width, height};
}

/// The lowest and the highest point.
Vec2 HeightsOf(const Model& model) {
    // Looks only at the first surface of the first mesh, which must have vertices. For a monster
    // that is its whole body.
    const auto [low, high] = std::ranges::minmax(model.meshes.front().surfaces.front().vertices, {},
                                                 [](const Vertex& vertex) { return vertex.position.y; });
    return {low.position.y, high.position.y};
}

Picture Silhouette(Picture picture) {
    // Pixels are four bytes each. Only the three colour bytes are overwritten, so the alpha keeps
    // the outline and its soft edge.
    for (std::size_t i = 0; i < picture.pixels.size(); i += 4)
        std::ranges::copy(std::array<std::uint8_t, 3>{24, 30, 62}, &picture.pixels[i]);
    return picture;
}

Picture OnGround(const Picture& subject, Rgb color, std::string_view decoration = "") {
    // The decoration is drawn with the ground, so it always ends up behind the subject.
    Picture picture = *Rasterize(subject.width, subject.height,
                                 Glow(Vec2(subject.width, subject.height), color) + std::string(decoration));
    Overlay(picture, subject);
    return picture;
}

/// A red rim tells an enemy from the party in the turn order.
Picture AsEnemy(Picture icon) {
    // The stroke is centred on the picture's edge, so 8 of its 16 pixels are visible.
    Overlay(icon,
            *Rasterize(icon.width, icon.height,
                       fmt::format(R"(<rect width="{}" height="{}" fill="none" stroke="#f0404c" stroke-width="16"/>)",
                                   icon.width, icon.height)));
    return icon;
}

std::string IdleOf(const Member& member) { return fmt::format("m_standup_idle_{}", member.id); }

class Photographer {
public:
    // Keeps references to the catalogue and the output, which must both outlive it.
    Photographer(const Catalog& catalog, const Output& output)
        : catalog_(catalog), output_(output), symbols_(catalog.source), motions_(ReadMotions(catalog)) {
        for (const Background& background : catalog.backgrounds) {
            Studio studio;
            const Model model = BuildBackground(background);
            studio.Add(model, SkinMatrices(model, {}));
            // Every view is shot with the same camera and kept by background id. The posters look
            // theirs up with `at`, so a poster that names an unknown background throws.
            views_[background.id] = studio.Take({{0.6f, 1.5f, 5}, {0, 1.9f, -5}, 42, kViewWidth, kViewHeight});
        }
    }

    void Members() {
        for (const Member& member : catalog_.members) {
            MemberIcons(member);
            MapFigure(member, member.id);
        }
        for (const int id : GuestIds(catalog_)) MapFigure(StandInFor(catalog_, id), id);
    }

    // Card pictures go into the same battle folders as those from `MemberIcons`, so an id shared
    // by a card and a member would make the later picture replace the earlier one.
    void Costumes() {
        for (const Outfit& outfit : catalog_.outfits)
            output_.Picture(
                fmt::format("ModelCostumeIcon/icon_model_costume_{}", outfit.id),
                OnGround(Seat({outfit.id}).Take(Framing({0, 1.17f, 0}, 1.05f, 14, 160, 160)), Hex("#7f9fd8")));
        constexpr std::array kFaces{"normal", "smile", "serious", "cheerful", "wink"};
        constexpr std::array kPoses{"", "m_talk_3", "m_think", "m_talk_1", "m_pose_1"};
        for (const Card& card : catalog_.cards) {
            // Rarity picks both the pose and the face. It must be from 1 to 5, as `at` throws for
            // anything else.
            const int look = card.rarity - 1;
            const Studio studio = Seat({card.outfit, kPoses.at(look), kFaces.at(look), Form::Full, &card});
            std::string decoration = symbols_.Colored(card.rarity >= 4 ? "rune" : "ring", {80, 70}, 190,
                                                      Lighten(ElementColor(card.element), 0.6f));
            // Rarities 1 and 2 get no sparks, and each step above adds one, alternating between
            // the sides. Rarity 5 has three, at heights 26, 56 and 86.
            for (int i = 2; i < card.rarity; ++i)
                decoration += symbols_.White("spark", {i % 2 ? 142 : 16, i * 30 - 34}, 26);
            // Odd and even ids are turned to opposite sides, which gives variety to a list of
            // cards.
            const Picture icon = OnGround(studio.Take(Framing({0, 1.425f, 0}, 0.44f, card.id % 2 ? 11 : -9, 160, 160)),
                                          ElementColor(card.element), decoration);
            output_.Picture(fmt::format("CostumeIconL/icon_costume_{:02}", card.id), icon);
            output_.Picture(fmt::format("CostumeIconS/icon_costume_S_{:02}", card.id), icon);
            output_.Picture(fmt::format("BattleMembers/battle_member_{:02}", card.id), icon);
            // The same sitting is shot again, closer and twice as wide as high, for the footer.
            output_.Picture(
                fmt::format("BattleMembersFooter/battle_member_M_{:02}", card.id),
                OnGround(studio.Take(Framing({0, 1.49f, 0}, 0.3f, 9, 192, 96)), ElementColor(card.element)));
        }
    }

    void Monsters() {
        for (const Monster& monster : catalog_.monsters)
            for (int coloring = 0; coloring < kMonsterColorings; ++coloring) {
                Model model = BuildMonster(monster);
                // The model comes with the ordinary colouring, so the texture is replaced before
                // the studio takes the model.
                model.meshes.front().surfaces.front().material.texture = PaintMonster(monster, coloring);
                Studio studio;
                studio.Add(model, SkinMatrices(model, {}));
                // A boss shows its head, any other its whole height.
                const Vec2 heights = monster.boss ? Vec2(0.5f, 1.05f) * monster.size : HeightsOf(model);
                // Aims at the middle of the chosen heights. For a boss of size 2 they are 1.0 and
                // 2.1, so the target is at 1.55 and the shot spans 1.1 * 1.3 = 1.43. Its target
                // also lies further forward, where the head is.
                const Vec3 target(0, (heights.x + heights.y) / 2, monster.boss ? 0.5f : 0);
                const auto icon = [&](int side) {
                    return OnGround(studio.Take(Framing(target, (heights.y - heights.x) * 1.3f, 20, side, side)),
                                    Darken(ElementColor(monster.element), 0.55f));
                };
                const auto face = AsEnemy(icon(160));
                // The leader form has an id of its own but looks the same, so one picture is
                // written under both.
                for (const int id : {monster.id, kLeaderModels + monster.id})
                    output_.Picture(fmt::format("UniqueIcon/enemy_{}_{}", id, coloring), face);
                // The colouring becomes the last digit: monster 7 in colouring 2 gives
                // "raid_g_0072". That stays unambiguous while there are at most ten colourings.
                output_.Picture(fmt::format("RaidBossIcon/raid_g_{:04}", monster.id * 10 + coloring), icon(256));
            }
    }

    void Views() {
        for (const auto& [id, view] : views_) {
            const auto jpeg = engine::EncodeJpeg(view, 90);
            output_.Asset(fmt::format("Room/room0_Texture/{}", id), ".jpg", jpeg);
            output_.Asset(fmt::format("MapBg/{}", id), ".jpg", jpeg);
        }
        // These two are written after the catalogue's views and would replace a background with
        // the id 999 or 1000.
        output_.Picture("Room/room0_Texture/999", Picture(4, 4));
        output_.Picture("Room/room0_Texture/1000", *Rasterize(284, 160, Glow({284, 160}, Hex("#3759a8"))));
    }

    /// A colour that thins out to the right, as a ground for lettering.
    static std::string Wash(Rgb color, int width, int height) {
        // Nearly opaque over the first 0.3 of the width, then fading until 0.85, so lettering on
        // the left stays readable and the view shows on the right.
        return fmt::format(
            R"svg(<linearGradient id="f"><stop offset=".3" stop-color="{0}" stop-opacity=".92"/><stop offset=".85" stop-color="{0}" stop-opacity=".1"/></linearGradient>
<rect width="{1}" height="{2}" fill="url(#f)"/>)svg",
            Css(color), width, height);
    }

    void Banner(const Poster& poster) {
        constexpr int kWidth = 512, kHeight = 160;
        Picture picture(kWidth, kHeight);
        // The negative offsets choose the part of the view that shows: here x from 200 to 712 and
        // y from 190 to 350.
        Overlay(picture, views_.at(poster.background), -200, -190);
        Overlay(picture, Wash(poster.color, kWidth, kHeight) +
                             symbols_.Colored("rune", {420, 80}, 230, Lighten(poster.color, 0.7f)));
        // A poster whose member is 0 has no figure.
        if (poster.member) Overlay(picture, Bust(poster.member, "cheerful", 1.43f, 0.42f, 220, kHeight), 305);
        const Rgb edge = Darken(poster.color, 0.85f);
        std::string text = Lettering(poster.title, {22, 80}, FittedSize(poster.title, 44, 284), kWhite, edge);
        // Only the first line fits on a banner, and any others are ignored.
        if (!poster.lines.empty())
            text += Lettering(poster.lines[0], {24, 122}, FittedSize(poster.lines[0], 22, 280), Hex("#ffe9a8"), edge);
        // Drawn last so that the lettering and the frame lie above the figure.
        Overlay(
            picture,
            text +
                R"(<path d="M22 94H300" stroke="#ffd77a" stroke-width="2"/><rect x="2" y="2" width="508" height="156" fill="none" stroke="#ffd77a" stroke-width="4"/>)");
        output_.Asset("Banners/GP_IOS/" + poster.name, ".jpg", engine::EncodeJpeg(picture, 95));
    }

    void Notice(const Poster& poster) {
        constexpr int kWidth = 800, kHeight = 400;
        Picture picture(kWidth, kHeight);
        Overlay(picture, views_.at(poster.background), -160, -110);
        Overlay(picture, Wash(poster.color, kWidth, kHeight) +
                             symbols_.Colored("rune", {660, 190}, 420, Lighten(poster.color, 0.7f)));
        Overlay(picture, Bust(poster.member, "cheerful", 1.3f, 0.8f, 360, kHeight), 460);
        const Rgb edge = Darken(poster.color, 0.85f);
        std::string svg = Lettering(poster.title, {40, 140}, FittedSize(poster.title, 62, 410), kWhite, edge) +
                          R"(<path d="M40 168H420" stroke="#ffd77a" stroke-width="3"/>)";
        // Lines stand 46 apart from 224 down, so the fourth is at 362 and a fifth would fall below
        // the picture's 400.
        float y = 224;
        for (const auto& line : poster.lines) {
            svg += Lettering(line, {42, y}, FittedSize(line, 26, 410), Hex("#ffe9a8"), edge);
            y += 46;
        }
        Overlay(picture, svg);
        output_.Asset("Banners/GP_IOS/" + poster.name, ".jpg", engine::EncodeJpeg(picture, 92));
    }

    void HelpPage(const Poster& poster) {
        constexpr int kWidth = 800, kHeight = 400;
        const Rgb ink = Hex("#14204a"), paper = Hex("#f6f8fe");
        Picture picture(kWidth, kHeight);
        Overlay(picture, views_.at(poster.background), -160, -110);
        std::string svg = fmt::format(
            R"(<rect x="24" y="28" width="540" height="344" rx="18" fill="{}" stroke="#ffd77a" stroke-width="4"/>
<path d="M26 116V46q0-16 16-16H546q16 0 16 16V116z" fill="#223a7c"/>)",
            Css(paper));
        svg += symbols_.Colored(poster.symbol, {76, 73}, 54, Hex("#ffd77a")) +
               Lettering(poster.title, {118, 86}, FittedSize(poster.title, 36, 430), kWhite, ink);
        // More than three lines are set closer together. The block is centred on 252: three lines
        // stand at 180, 252 and 324, four at 159, 221, 283 and 345.
        const float step = poster.lines.size() > 3 ? 62 : 72;
        float y = 252 - (poster.lines.size() - 1) * step / 2;
        for (const auto& line : poster.lines) {
            svg += symbols_.Colored("spark", {58, y - 9}, 24, Hex("#3f92e8")) +
                   Lettering(line, {80, y}, FittedSize(line, 27, 470), ink, paper);
            y += step;
        }
        Overlay(picture, svg);
        // Drawn after the panel, which ends at 564, so the figure from 520 on stands in front of
        // its edge.
        if (poster.member) Overlay(picture, Bust(poster.member, "smile", 1.22f, 0.95f, 320, kHeight), 520);
        output_.Asset("Tutorial/HelpImage/" + poster.name, ".jpg", engine::EncodeJpeg(picture, 92));
    }

    void LineUp() {
        constexpr float kSpacing = 0.62f;
        Studio studio;
        // The row is centred on 0 and starts at the highest x, which the camera sees on the left.
        // The names below are laid out from left to right in the same order.
        float x = kSpacing * (catalog_.members.size() - 1) / 2;
        for (const Member& member : catalog_.members) {
            // Each figure is turned by 8 degrees for every unit that it stands away from the
            // middle.
            Seat(studio, {member.defaultOutfit}, engine::Compose({x, 0, 0}, engine::Euler(0, -x * 8, 0), Vec3(1)));
            x -= kSpacing;
        }
        constexpr int kWidth = 1600, kHeight = 800;
        constexpr float kSpan = 1.95f;
        std::string labels;
        // Converts the spacing to pixels: 800 / 1.95 is about 410 for each unit, so neighbours are
        // some 254 apart, and with five members the first name is centred near 291. This must use
        // the same span as the shot, or names and figures drift apart.
        x = kWidth / 2.f - kSpacing * (catalog_.members.size() - 1) / 2 * kHeight / kSpan;
        for (const Member& member : catalog_.members) {
            labels += fmt::format(R"(<ellipse cx="{}" cy="716" rx="90" ry="14" fill="#14204a" opacity=".3"/>)", x) +
                      Lettering(member.shortName, {x, 776}, 28, kWhite, Hex("#14204a"), "middle");
            x += kSpacing * kHeight / kSpan;
        }
        output_.File("lineup.png",
                     engine::EncodePng(OnGround(studio.Take(Framing({0, 0.77f, 0}, kSpan, 0, kWidth, kHeight)),
                                                Hex("#6f94d8"), labels)));
    }

private:
    static constexpr int kViewWidth = 1136, kViewHeight = 639;

    void Seat(Studio& studio, const Sitting& sitting, const Mat4& place) const {
        AddSitter(studio, catalog_, motions_, sitting, place);
    }

    Studio Seat(const Sitting& sitting) const {
        Studio studio;
        Seat(studio, sitting, Mat4(1));
        return studio;
    }

    /// Posters share these.
    const Picture& Bust(int member, const char* face, float y, float span, int width, int height) {
        Picture& bust = busts_[{member, height}];
        if (bust.pixels.empty())
            bust = Seat({catalog_.MemberOf(member).defaultOutfit, "m_talk_3", face})
                       .Take(Framing({0, y, 0}, span, 16, width, height));
        return bust;
    }

    /// The point between her eyes in her idle pose.
    Vec3 EyesOf(const Member& member) const {
        const Model skeleton = Skeleton();
        // The matrices carry points from the rest pose, so the eye's place is given there and
        // moved by the head bone alone. Every member has an idle clip, since `ReadMotions` fills
        // in missing ones.
        const auto skin = SkinMatrices(skeleton, motions_.at(IdleOf(member)).frames.back());
        return skin[BoneIndex(skeleton, "Head")] * Vec4(0, kEyeLevel, 0.04f, 1);
    }

    void MemberIcons(const Member& member) {
        const Studio studio = Seat({member.defaultOutfit});
        const Rgb ground = Lighten(ElementColor(member.element), 0.25f), gray = Hex("#66739c");
        const auto write = [&](const char* pattern, const Picture& picture) {
            // The pattern is an argument and not a constant, so it has to be passed as a runtime
            // format.
            output_.Picture(fmt::format(fmt::runtime(pattern), member.id), picture);
        };
        const auto face = [&](int width, int height, float span) {
            // Aims 7% of the span above the eyes, so they sit a little below the middle at every
            // size of icon.
            return studio.Take(Framing(EyesOf(member) + engine::kUp * span * 0.07f, span, 7, width, height));
        };

        // Both shots are reused below for several files, and the "_off" variants are their
        // silhouettes on gray.
        const Picture small = face(128, 128, 0.29f), panel = studio.Take(Framing({0, 1.24f, 0}, 0.88f, 12, 240, 400));
        write("CharaIcon/icon_face_{:02}", OnGround(small, ground));
        write("CharaIcon/icon_face_{:02}_off", OnGround(Silhouette(small), gray));
        write("CharaIconL/icon_face_L_{:02}", OnGround(face(320, 320, 0.36f), ground));
        write("MemberPanel/ui_member_chara_{:02}", OnGround(panel, ground));
        write("MemberPanel/ui_member_chara_{:02}_off", OnGround(Silhouette(panel), gray));
        // Uses the same darkened ground and red rim as the monsters' icons, so a member on the
        // other side reads as an enemy.
        write("UniqueIcon/enemy_0_{}", AsEnemy(OnGround(small, Darken(ElementColor(member.element), 0.55f))));
        write("BattleMembers/battle_member_{:02}", OnGround(small, ground));
        write("BattleMembersL/battle_member_L_{:02}", OnGround(face(160, 160, 0.31f), ground));
        write("BattleMembersFooter/battle_member_M_{:02}", OnGround(face(192, 96, 0.21f), ground));
    }

    // `member` decides the looks and the stance, `id` only the file's name.
    void MapFigure(const Member& member, int id) {
        const Studio studio =
            Seat({member.defaultOutfit, fmt::format("Battle/bt_wait_sd_{}", member.id), "smile", Form::Battle});
        output_.Picture(fmt::format("MapCharaIcon/sd_c_{:02}", id),
                        studio.Take(Framing({0, 0.86f, 0.1f}, 1.9f, 30, 224, 224)));
    }

    const Catalog& catalog_;
    const Output& output_;
    Symbols symbols_;
    std::map<std::string, Clip> motions_;
    std::map<int, Picture> views_;
    std::map<std::pair<int, int>, Picture> busts_;
};

}  // namespace

void MakePortraits(const Catalog& catalog, const Output& output) {
    Photographer photographer(catalog, output);
    photographer.LineUp();
    photographer.Members();
    photographer.Costumes();
    photographer.Monsters();
    photographer.Views();
    for (const Poster& poster : catalog.banners) photographer.Banner(poster);
    for (const Poster& poster : catalog.notices) photographer.Notice(poster);
    for (const Poster& poster : catalog.helpPages) photographer.HelpPage(poster);
}

}  // namespace content
