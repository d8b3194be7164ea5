/*
 * Builds small binary glTF files from SampleModel, whose JSON text the tests edit before use, and
 * checks what the engine makes of them. One group instantiates the model through a layout, lets
 * frames pass and compares poses, blend shapes and materials with worked values. The other hands
 * damaged or greedy files straight to Model::Parse and expects a LoadError that carries the file's
 * name or the problem. Edits to the JSON have to come before Place() or Glb(), which take the
 * sample as it then stands.
 */
#include "engine/render/model.h"

#include "engine/animation/animator.h"
#include "engine/render/collider.h"
#include "engine/render/renderer.h"
#include "tests/engine/sample_model.h"

namespace engine {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::ThrowsMessage;

class ModelTest : public EngineTest {
protected:
    // Wraps the sample in a layout that adds an Animator starting in the state "Lift" and a
    // collider on the bone "Tip". The tests therefore need only let frames pass to see motion.
    Handle<Node> Place() {
        const auto pack = sample.Pack({{"thing.xml", R"(<Layout><Model model="flag"><Add.Animator defaultState="Lift"/>
            <At node="Tip"><Add.SphereCollider radius="0.1"/></At></Model></Layout>)"}});
        return pack->Load<Template>("thing")->Instantiate();
    }
    SampleModel sample;
};

TEST_F(ModelTest, ALayoutPlacesItMirroredWithItsComponents) {
    const auto root = Place();
    EXPECT_THAT(root->Find("Hips/Tip")->Position(), IsNear(Vec3(-1, 1, 0)));
    // The collider has a radius of 0.1 and the ray runs along x = -1, so it hits only if the
    // collider follows the mirrored bone. At x = 1 it would miss by far.
    EXPECT_TRUE(Physics::Raycast({{-1, 1, -5}, kForward}));
    const auto flag = root->Find("Flag")->Get<SkinnedMeshRenderer>();
    EXPECT_EQ(flag->BlendShapeName(0), "face.wide");
    EXPECT_THROW(flag->SetBlendShapeWeight(1, 100), UsageError);
    EXPECT_EQ(flag->GetMaterial().name, "cloth");
    EXPECT_THAT(flag->mesh->Data().normals.at(0), IsNear(kForward));
}

TEST_F(ModelTest, ItsAnimationsAreStatesAndLeaveAnUnmovedScaleAlone) {
    // Both samples must arrive at the same pose, whatever their first key.
    for (const float firstKey : {0.5f, -9.f}) {
        sample = SampleModel(firstKey);
        const auto hips = Place()->Find("Hips");
        // The sample has a scale channel for this node, but its value never changes. Such a
        // channel must not write, so the 0.9 set here has to survive, and is compared exactly
        // below.
        hips->SetLocalScale(Vec3(0.9f));
        // A round takes 60 frames, so frame 90 shows the same pose as frame 30, which also proves
        // that the state loops.
        Frames(90);  // One and a half rounds.
        EXPECT_THAT(hips->LocalPosition(), IsNear(Vec3(0, 1.5f, 0))) << firstKey;
        // Angles are read in the range from 0 to 360, so a turn of -45 degrees appears as 315.
        EXPECT_NEAR(hips->LocalEuler().y, 315, 0.01f);
        EXPECT_EQ(hips->LocalScale(), Vec3(0.9f));
    }
}

TEST_F(ModelTest, CubicSplinesFollowTheirTangents) {
    // In glTF a cubic spline stores three values per key: the tangent coming in, the value and the
    // tangent going out. Hence the sampler needs another output accessor along with the new mode.
    sample.json = Replace(sample.json, R"("output":8)", R"("output":11,"interpolation":"CUBICSPLINE")");
    const auto hips = Place()->Find("Hips");
    Frames(30);
    // The tangents lift the curve: without them the height at frame 30 is 1.5.
    EXPECT_THAT(hips->LocalPosition(), IsNear(Vec3(0, 2.5f, 0)));
    EXPECT_NEAR(hips->LocalEuler().y, 315, 0.01f);
}

TEST_F(ModelTest, AnimatedWeightsReachAMeshThatIsNamedLikeTheModel) {
    // The same moment tells the modes apart: STEP still holds the earlier key's 50, while the
    // straight line has come to 150.
    const std::pair<const char*, float> cases[] = {{R"("output":7)", 150},
                                                   {R"("output":7,"interpolation":"STEP")", 50},
                                                   {R"("output":12,"interpolation":"CUBICSPLINE")", 25}};
    for (const auto& [sampler, halfway] : cases) {
        // Each case starts from a fresh sample, since the texts to be replaced are gone after the
        // first round.
        sample = {};
        sample.json = Replace(sample.json, R"("output":10)", sampler);
        // The channel that scaled node 0 now drives the weights of node 2, with the sampler output
        // changed above to suit them.
        sample.json = Replace(sample.json, R"("node":0,"path":"scale")", R"("node":2,"path":"weights")");
        const auto root = Place();
        // The root now has the same name as the mesh node below it, so a search by name that
        // stopped at the root would find no mesh to animate.
        root->SetName("Flag");
        Frames(30);
        EXPECT_NEAR(root->GetInChildren<SkinnedMeshRenderer>()->BlendShapeWeight(0), halfway, 0.01f) << sampler;
    }
}

TEST_F(ModelTest, ACopyMadeInMidMotionHasItsOwnBonesMaterialsAndTheTrueRestPose) {
    const auto root = Place();
    Frames(30);
    const auto copy = root->Clone();
    const auto flag = copy->GetInChildren<SkinnedMeshRenderer>();
    // Bones are references to nodes, so a plain copy of the list would leave the clone's skin
    // hanging on the original's skeleton.
    EXPECT_EQ(flag->bones.at(1), copy->Find("Hips/Tip"));
    flag->SetColor(Color::Black());
    EXPECT_EQ(root->GetInChildren<Renderer>()->GetMaterial().color, Color::White());
    // The copy was made while the hips stood at 1.5. Advancing by nothing must show 0.5, so the
    // pose at the moment of copying was not taken for the rest pose.
    copy->Get<Animator>()->Advance(0);
    EXPECT_THAT(copy->Find("Hips")->LocalPosition(), IsNear(Vec3(0, 0.5f, 0)));
}

TEST_F(ModelTest, DamageIsALoadErrorThatNamesTheFile) {
    // Each case swaps one piece of JSON and names a part of the expected message, as a refusal for
    // another reason would prove nothing. The offset 18446744073709551614 is 2 below 2^64, so
    // adding 12 to it in 64 bits gives 10, and a careless range check would pass. "%2e%2e%2f" is
    // "../" once its percent signs are decoded.
    const struct {
        std::string from, to, problem;
    } cases[] = {
        {R"("nodes":[0,2])", R"("nodes":[0,7])", "no node 7"},
        {R"("nodes":[0,2])", R"("nodes":[2])", "bone is not in the scene"},
        {R"("name":"Tip")", R"("children":[0])", "do not form a tree"},
        {R"("mesh":0)", R"("mesh":3)", "no mesh 3"},
        {R"("material":0)", R"("material":1)", "no material 1"},
        {R"("material":0)", R"("mode":1)", "not a list of triangles"},
        {R"("source":0)", R"("source":4)", "no image 4"},
        {R"("sampler":2)", R"("sampler":9)", "no animation sampler 9"},
        {R"("TEXCOORD_0":1)", R"("TEXCOORD_0":0)", "wrong type"},
        {R"("POSITION":0)", R"("POSITION":8)", "differ in length"},
        {R"("joints":[0,1])", R"("joints":[0])", "bone that the skin lacks"},
        {R"("bufferView":4,"componentType")", R"("bufferView":5,"componentType")", "vertex that its primitive lacks"},
        {R"("count":6)", R"("count":9)", "outside its buffer view"},
        {R"("count":6)", R"("count":6,"byteOffset":18446744073709551614)", "outside its buffer view"},
        {R"("count":6)", R"("count":4000000000)", "too much data"},
        {R"("byteOffset":0,)", R"("byteOffset":9000,)", "outside its buffer"},
        {R"("bufferView":4,"byteOffset":2)", R"("bufferView":0,"byteOffset":2)", "element that it lacks"},
        {R"("output":8)", R"("output":0)", "times and values"},
        {"[0,0.5,0]", "[0,0.5]", "wrong length"},
        {"flag.png", "../flag.png", "outside the pack"},
        {"flag.png", "/etc/flag.png", "outside the pack"},
        {"flag.png", "https://example.com/flag.png", "outside the pack"},
        {"flag.png", "%2e%2e%2fflag.png", "outside the pack"},
        {"flag.png", "other.png", "is missing"},
        {R"("uri":"flag.png")", R"("bufferView":0,"mimeType":"image/png")", "image 0"},
        {R"("buffers":[{)", R"("buffers":[{"uri":"CMakeLists.txt",)", "not found"},
        {R"("unlit")", R"("shiny")", "bad shading"},
        {R"("scene":0)", R"("extensionsRequired":["EXT_other"])", "EXT_other"},
        {R"("accessors":[{"bufferView":0,)",
         R"("extensionsRequired":["KHR_draco_mesh_compression"],"accessors":[{"bufferView":99,)", "KHR_draco"},
        {R"("unlit")", std::string(100000, '[') + std::string(100000, ']'), "nested too deeply"},
    };
    // The pack around the file stays intact, so the damage lies in the model's bytes alone.
    const auto pack = sample.Pack();
    for (const auto& [from, to, problem] : cases) {
        SampleModel damaged;
        damaged.json = Replace(damaged.json, from, to);
        EXPECT_THAT([&] { Model::Parse(damaged.Glb(), "bad.glb", pack.Get()); },
                    ThrowsMessage<LoadError>(AllOf(HasSubstr("bad.glb"), HasSubstr(problem))))
            << from;
    }
}

TEST_F(ModelTest, ASmallFileCannotAskForMuchMemory) {
    // Writes a JSON array of so many entries, with "#" standing for the index: three of
    // {"source":#} give sources 0, 1 and 2.
    const auto list = [](int count, const char* entry) {
        std::vector<std::string> entries;
        for (int i = 0; i < count; ++i) entries.push_back(Replace(entry, "#", ToString(i)));
        return "[" + Join(entries, ",") + "]";
    };
    const auto primitives = [&](int count, const std::string& more) {
        return R"("meshes":[{"primitives":)" + list(count, (R"({"attributes":{"POSITION":0})" + more + "}").c_str()) +
               "}]";
    };
    // An accessor without a buffer view counts as zeros in glTF, so it can claim a huge count
    // without one byte of data behind it.
    const auto vertices = [](int count) {
        return Format(R"(,"accessors":[{{"componentType":5126,"type":"VEC3","count":{0}}}])", count);
    };
    const std::string oneNode = R"(,"nodes":[{"mesh":0}])";
    // Only its header, which claims 8192 x 8192 pixels.
    const auto* huge = R"({"uri":"data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAIAAAACAACAYAAAByqspZAAAAAElEQVQ="})";
    // Each claim is cheap to write but costly to fulfil. 2000 primitives shown by 2000 nodes make
    // 4 million parts, 256 targets of 90,000 vertices make 23 million entries, and 40 pictures of
    // 8192 x 8192 at four bytes a pixel would fill 10 GiB.
    const std::pair<std::string, const char*> cases[] = {
        {primitives(2000, "") + vertices(3) + R"(,"nodes":)" + list(2000, R"({"mesh":0})"), "too much data"},
        {primitives(1, R"(,"targets":)" + list(256, "{}")) + vertices(90'000) + oneNode, "too much data"},
        {primitives(1, "") + vertices(9'000'000) + oneNode, "too much data"},
        {R"("materials":)" + list(60'000, "{}"), "too much data"},
        {R"("buffers":)" + list(100, R"({"byteLength":300})"), "larger than the file"},
        {R"("images":)" + list(40, huge) + R"(,"textures":)" + list(40, R"({"source":#})") + R"(,"materials":)" +
             list(40, R"({"pbrMetallicRoughness":{"baseColorTexture":{"index":#}}})"),
         "pictures are too large"}};
    for (const auto& [content, problem] : cases) {
        sample.json = R"({"asset":{"version":"2.0"},)" + content + "}";
        EXPECT_THAT([&] { Model::Parse(sample.Glb(), "greedy.glb", nullptr); },
                    ThrowsMessage<LoadError>(HasSubstr(problem)))
            << content.substr(0, 80);
    }
}

TEST_F(ModelTest, ABoneKeepsItsNameAndItsAnimationAgainstAMeshOfThatName) {
    // The mesh takes the bone's name and also moves to the front of the scene's list, so that
    // whoever comes first cannot simply win the name.
    sample.json = Replace(Replace(sample.json, R"("name":"Flag")", R"("name":"Hips")"), "[0,2]", "[2,0]");
    const auto root = Place();
    Frames(30);
    // The bone is reached through its child, since looking for "Hips" could just as well find the
    // mesh.
    EXPECT_THAT(root->FindDeep("Tip")->Parent()->LocalPosition(), IsNear(Vec3(0, 1.5f, 0)));
    EXPECT_EQ(root->FindDeep("Tip")->Parent()->Name(), "Hips");
}

TEST_F(ModelTest, APictureMayHaveAJapaneseName) {
    // The address is percent-encoded UTF-8 and decodes to the name that the pack uses, including
    // the space.
    sample.json = Replace(sample.json, "flag.png", "%E6%97%97%201.png");
    const auto pack = sample.Pack({{"旗 1.png", EncodePng(Picture(3, 3))}});
    EXPECT_EQ(Model::Instantiate(pack->Load<Model>("flag"))->GetInChildren<Renderer>()->GetMaterial().texture->Width(),
              3);
}

TEST_F(ModelTest, NoCutOrChangedByteCrashes) {
    const auto pack = sample.Pack();
    const Bytes whole = sample.Glb();
    // The header of a GLB states the total length, so a shorter file always contradicts it. Steps
    // of 7 keep the number of parses low.
    for (std::size_t size = 0; size < whole.size(); size += 7)
        EXPECT_THROW(Model::Parse(Bytes(whole, 0, size), "cut.glb", pack.Get()), LoadError) << size;

    for (std::size_t place = 0; place < whole.size(); ++place) {
        Bytes changed = whole;
        // A digit becomes another digit or a minus, which mostly leaves the JSON readable and so
        // reaches the checks behind the parser. Other bytes become 0xFF, which never occurs in
        // UTF-8. The draw may repeat the old digit, so success is a valid outcome too.
        changed[place] = whole[place] >= '0' && whole[place] <= '9' ? "0123456789-"[Random::Range(0, 11)] : '\xff';
        try {
            // Instantiating belongs to the check, because a value that parses may still do harm
            // when nodes and meshes are built from it.
            Model::Instantiate(Model::Parse(changed, "changed.glb", pack.Get()))->DestroyNow();
        } catch (const LoadError& error) {
            EXPECT_THAT(error.what(), HasSubstr("changed.glb"));
        }
    }
}

}  // namespace
}  // namespace engine
