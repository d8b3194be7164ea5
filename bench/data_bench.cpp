/*
 * Measures the work on costume data without screens or a running server: decoding a large reply,
 * sorting the box and building a team. One generator makes the costumes for all three. The
 * decoding benchmark packs them into an encoded reply body, while the other two put them into the
 * global session data, which they reset first.
 */
#include <benchmark/benchmark.h>
#include <simdjson.h>

#include "data/costume_util.h"
#include "data/deck_util.h"
#include "data/game_data.h"
#include "data/record_io.h"
#include "kp/settings.h"
#include "net/network_manager.h"

namespace {

constexpr int kCostumes = 3000, kCharas = 23;

/// A veteran's costume box: every costume has three skills and three options.
RefList<OrsolResponse::UserCostume> MakeCostumes() {
    // The fixed seed gives the same costumes in every run, so that times can be compared.
    engine::Random::Seed(1);
    const auto upTo = [](int most) { return engine::Random::Range(1, most + 1); };
    RefList<OrsolResponse::UserCostume> costumes;
    for (int id = 1; id <= kCostumes; ++id) {
        // Name, character and skill ids all follow from the kind, so costumes of one kind agree in
        // them. Kind 400 gives character 1 + 400 % 23 = 10. With 3,000 costumes and at most 400
        // kinds, many kinds repeat.
        const int kind = upTo(400);
        const auto costume = costumes.AddNew();
        *costume = {.possessionId = id,
                    .costumeId = kind,
                    .name = Format("蒼天の騎士装束 {0}", kind),
                    .charaId = 1 + kind % kCharas,
                    .elementId = upTo(6),
                    .rarity = upTo(5),
                    .exp = upTo(90000),
                    .level = upTo(80),
                    .hp = upTo(9000),
                    .atk = upTo(3000),
                    .spd = upTo(200),
                    .battleType = upTo(5),
                    .charaName = "リオネ"};
        // Three ids per kind never overlap: kind 7 has 21 to 23, and kind 8 starts at 24.
        for (int slot = 0; slot < 3; ++slot) {
            *costume->skills.AddNew() = {.id = kind * 3 + slot,
                                         .level = upTo(10),
                                         .name = "烈風の一閃",
                                         .text = Format("敵単体に{0}%のダメージを与え、防御力を下げる", upTo(400)),
                                         .recast = upTo(8),
                                         .durationText = "3ターン"};
            *costume->options.AddNew() = {.type = upTo(8), .value = upTo(5000), .learningLevel = slot * 20};
        }
    }
    return costumes;
}

// The settings chosen here stay in force, so the benchmark decodes the body under the same ones
// that encoded it.
Bytes MakeReplyBody() {
    Kp::Settings::Use(Kp::Settings::Sandbox());
    OrsolResponse reply;
    reply.status = MakeRef<CommonResponse::Status>("api-0");
    reply.userCostumeData = MakeRef<OrsolResponse::UserCostumeData>(kCostumes, MakeCostumes());
    return NetworkManager::EncodeBody(record::WriteReply(reply));
}

// Gives every character id that a costume can have, 1 to 23, its record, and makes deck 1, which
// the team building asks for. The two rates run against each other, from 101 and 129 for the first
// character to 123 and 107 for the last, so the best for one is not the best for the other.
void FillSession() {
    engine::ResetAll();
    GameData::userCostumeList = MakeCostumes();
    for (int id = 1; id <= kCharas; ++id)
        *GameData::userCharaList.AddNew() = {.charaId = id, .hpSynchroRate = 100 + id, .atkSynchroRate = 130 - id};
    *GameData::userDeckList.AddNew() = {.deckId = 1, .deck = DeckUtil::Slots(Const::DeckCostumeCount)};
}

// The steady clock never jumps when the system's time is set, so a difference cannot come out
// negative.
template <class Work>
double SecondsFor(Work work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// Budget: `ratio` at most 2, against decrypting, unzipping and parsing without making records.
void DecodeCostumeReply(benchmark::State& state) {
    const Bytes body = MakeReplyBody();
    double bare = 0, whole = 0;
    for (auto _ : state) {
        // The parser is made inside the timed work, so the buffers that it allocates count each
        // time.
        bare += SecondsFor([&] {
            simdjson::dom::parser parser;
            if (parser.parse(NetworkManager::DecodeBody(body)).error()) state.SkipWithError("not JSON");
        });
        // Made outside the timed work and destroyed at the end of the iteration, so freeing the
        // records is not counted.
        ResponseData response;
        const double seconds = SecondsFor([&] { response.SetResponse(200, NetworkManager::DecodeBody(body)); });
        if (!response.IsOk()) state.SkipWithError("not decoded");
        whole += seconds;
        state.SetIterationTime(seconds);
    }
    // Both sums cover the same iterations, so their number cancels out: 70 ms against 40 ms gives
    // 1.75.
    state.counters["ratio"] = whole / bare;
}
// Manual time makes the report show only the full decoding; otherwise the bare pass would be added
// to it.
BENCHMARK(DecodeCostumeReply)->UseManualTime()->Unit(benchmark::kMillisecond);

/// Budget: 10 ms.
void SortCostumes(benchmark::State& state) {
    FillSession();
    for (auto _ : state)
        benchmark::DoNotOptimize(
            CostumeUtil::SortCostumeList(GameData::userCostumeList, GameData::costumeSortSettings));
}
BENCHMARK(SortCostumes)->Unit(benchmark::kMillisecond);

/// Budget: 10 ms.
void BuildTeam(benchmark::State& state) {
    FillSession();
    DeckMakeAutoTeamSetArgments settings;
    settings.SetElementFlag(Const::ElementFlags::All);
    for (auto _ : state) benchmark::DoNotOptimize(DeckUtil::DeckMake(1, settings, DeckUtil::MainGroupCount, true));
}
BENCHMARK(BuildTeam)->Unit(benchmark::kMillisecond);

}  // namespace
