/*
 * Checks ray queries against box, sphere, capsule and mesh colliders. The first test builds one
 * shape at a time and compares hit distance and surface normal; the second puts several boxes in
 * one scene to check order and filtering. Rays are cast straight after building, without a frame
 * in between.
 */
#include "engine/render/collider.h"

#include "tests/engine/sample_model.h"

namespace engine {
namespace {

using ColliderTest = EngineTest;

TEST_F(ColliderTest, RaysEnterEachShapeFromOutside) {
    // A missing distance means that the ray must miss, as it does when it starts inside a shape,
    // points away or meets a box scaled to zero. For the sphere of radius 5, a ray at x = 3 enters
    // at z = -4, which is 6 from its start, with normal (3, 0, -4) / 5.
    const struct {
        std::string shape;
        Ray ray;
        std::optional<float> distance;
        Vec3 normal = -kForward;
    } cases[] = {
        {R"(<BoxCollider center="0 0 1" extent="1 1 4"/>)", {{0, 0, -5}, {0, 0, 9}}, 4},
        {R"(<BoxCollider rotation="0 90 0" scale="4 1 1"/>)", {{0, 0, -5}, kForward}, 3},
        {"<BoxCollider/>", {{0.6f, 0, -5}, kForward}, {}},
        {"<BoxCollider/>", {{0, 0, 0}, kForward}, {}},
        {"<BoxCollider/>", {{0, 0, 5}, kForward}, {}},
        {R"(<BoxCollider scale="0"/>)", {{0, 0, -5}, kForward}, {}},
        {R"(<SphereCollider scale="10"/>)", {{3, 0, -10}, kForward}, 6, {0.6f, 0, -0.8f}},
        {"<SphereCollider/>", {{0, 0, 0}, kForward}, {}},
        {"<CapsuleCollider/>", {{0, 0.4f, -5}, kForward}, 4.5f},
        {"<CapsuleCollider/>", {{0, 0.8f, -5}, kForward}, 4.6f, {0, 0.6f, -0.8f}},
        {"<CapsuleCollider/>", {{0, 1.1f, -5}, kForward}, {}},
        {"<CapsuleCollider/>", {{0, -0.2f, 0}, kUp}, {}},
        {R"(<CapsuleCollider axis="z"/>)", {{0, 0, -5}, kForward}, 4},
        {R"(<MeshCollider mesh="Cube"/>)", {{0.3f, -0.1f, -5}, kForward}, 4.5f},
        {R"(<MeshCollider mesh="Quad" rotation="0 0 45"/>)", {{0.45f, 0.45f, -5}, kForward}, {}},
        {R"(<MeshCollider mesh="Quad"/>)", {{0, 0, 5}, -kForward}, {}},
        {R"(<MeshRenderer mesh="Plane"><Add.MeshCollider/></MeshRenderer>)", {{0, 2, 0}, -kUp}, 2, kUp},
    };
    for (const auto& [shape, ray, distance, normal] : cases) {
        SCOPED_TRACE(shape);
        const auto node = Build(shape);
        const auto hit = Physics::Raycast(ray);
        // The shape has to go before the assertion can leave the test, and before the next case
        // casts its ray.
        node->DestroyNow();
        ASSERT_EQ(hit.has_value(), distance.has_value());
        if (!hit) continue;
        EXPECT_NEAR(hit->distance, *distance, 1e-3f);
        EXPECT_THAT(hit->normal, IsNear(normal));
    }
}

TEST_F(ColliderTest, QueriesSortAndHeedLayersDistanceAndActivity) {
    const auto root = Build(R"(<Node><BoxCollider name="far" position="0 0 9" layer="31"/>
        <BoxCollider name="near" position="0 0 3"/><BoxCollider name="ignored" position="0 0 1" layer="2"/>
        <BoxCollider position="0 0 5" enabled="false"/><BoxCollider position="0 0 6" active="false"/></Node>)");
    const auto names = [](auto... arguments) {
        std::string found;
        for (const auto& hit : Physics::RaycastAll({Vec3(0), kForward}, arguments...))
            found += hit.collider->GetNode().Name() + " ";
        return found;
    };
    // Without arguments the query skips layer 2, and hits come nearest first, not in layout order.
    EXPECT_EQ(names(), "near far ");
    // The front of "far" is at 8.5, just beyond the limit of 8.
    EXPECT_EQ(names(8.f, LayerMask::kAll), "ignored near ");
    EXPECT_EQ(names(100.f, 1 << 31), "far ");
    // The line ends short of the near box, whose front is at 2.5.
    EXPECT_FALSE(Physics::Linecast(Vec3(0), {0, 0, 2.4f}));
    EXPECT_THAT(Physics::Linecast({0, 0, 20}, Vec3(0)).value().point, IsNear(Vec3(0, 0, 9.5f)));
}

}  // namespace
}  // namespace engine
