// Hooks that do anything to the objects around them, at random. Every component still lives its life in order.

#include "engine/app/screen.h"
#include "engine/input/pointer.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/interface.h"
#include "support/engine_test.h"

#include <set>

using namespace engine;

namespace
{

void Riot();

class Rioter : public Component
{
    COMPONENT(Rioter)

public:
    Ref<Object> friendly;

    Rioter() { ++alive; }
    ~Rioter() override { --alive; }
    void Call() { Expect(!isDestroyed, "call"); }
    Routine Walk()
    {
        for (int i = 0; i < 3; ++i)
        {
            co_await engine::Seconds(0.03f);
            Expect(isCreated && !isDestroyed && Owner().IsActive(), "routine");
        }
    }

    static inline int alive = 0;
    static inline std::set<std::string> disorder;

private:
    void Expect(bool isInOrder, const char* hook)
    {
        if (!isInOrder) disorder.insert(hook);
        Riot();
    }

    void OnCreate() override { Expect(!std::exchange(isCreated, true), "create"); }
    void OnEnable() override { Expect(isCreated && !isDestroyed && !std::exchange(isOn, true), "enable"); }
    void OnStart() override { Expect(isOn && !std::exchange(isStarted, true), "start"); }
    void OnFixedStep() override { Expect(isOn && isStarted, "step"); }
    void OnFrame() override { Expect(isOn && isStarted, "frame"); }
    void OnLateFrame() override { Expect(isOn && isStarted, "late frame"); }
    void OnDisable() override { Expect(std::exchange(isOn, false) && !isDestroyed, "disable"); }
    void OnDestroy() override { Expect(isCreated && !isOn && !std::exchange(isDestroyed, true), "destroy"); }
    void OnTriggerEnter(Collider&) override { Expect(isCreated && Owner().IsActive(), "trigger enter"); }
    void OnTriggerExit(Collider&) override { Expect(isCreated && Owner().IsActive(), "trigger exit"); }
    void OnCollisionEnter(const Collision&) override { Expect(isCreated && Owner().IsActive(), "collision"); }
    void OnVisible() override { Expect(isCreated && Owner().IsActive(), "visible"); }
    void OnInvisible() override { Expect(isCreated && !isDestroyed, "invisible"); }
    void OnPointerEnter(const Pointer&) override { Expect(isCreated && !isDestroyed, "pointer enter"); }
    void OnPointerExit(const Pointer&) override { Expect(isCreated && !isDestroyed, "pointer exit"); }
    void OnPointerDown(const Pointer&) override { Expect(isCreated && !isDestroyed, "pointer down"); }
    void OnPointerUp(const Pointer&) override { Expect(isCreated && !isDestroyed, "pointer up"); }
    void OnPointerClick(const Pointer&) override { Expect(isCreated && !isDestroyed, "click"); }
    void OnDrag(const Pointer&) override { Expect(isCreated && !isDestroyed, "drag"); }

    bool isCreated = false, isOn = false, isStarted = false, isDestroyed = false;
};
SCENE_FIELDS(Rioter, friendly)
SCENE_OPERATIONS(Rioter, Call, Walk)

constexpr size_t MostObjects = 60;
std::vector<Ref<Object>> crowd;

Object& Join(Object& object)
{
    for (auto* rioter : object.GetAllInChildren<Rioter>(true)) crowd.push_back(rioter->Owner());
    return object;
}

Component& AnyOf(Object& object) { return *random::Pick(object.Components()); }

Vector3 Somewhere() { return {random::Float(-2.0f, 2.0f), 0, random::Float(-2.0f, 2.0f)}; }

using Deed = void (*)(Object& one, Object& other);
constexpr auto Deeds = std::to_array<Deed>({
    [](Object& one, Object&) { one.SetActive(!one.IsSwitchedOn()); },
    [](Object& one, Object&) { one.SetActive(true); },
    [](Object& one, Object&) {
        Component& part = AnyOf(one);
        part.SetEnabled(!part.IsEnabled());
    },
    [](Object& one, Object&) { Destroy(&one); },
    [](Object& one, Object&) { Destroy(&AnyOf(one)); },
    [](Object& one, Object& other) { one.SetParent(&other, random::Chance(0.5f)); },
    [](Object& one, Object&) { one.SetParent(nullptr); },
    [](Object& one, Object&) { one.SetPosition(Somewhere()); },
    [](Object& one, Object&) { one.SetLocalScale(Vector3(random::Float(0.5f, 2.0f))); },
    [](Object& one, Object& other) {
        const bool goesBelow = random::Chance(0.5f) && !other.IsChildOf(one);
        if (crowd.size() < MostObjects) Join(Instantiate(one, goesBelow ? &other : nullptr));
    },
    [](Object& one, Object& other) { one.SetParent(&CreateObject("shelter", &other)); },
    [](Object& one, Object&) { one.Add<Rioter>(); },
    [](Object& one, Object&) { one.Add<BoxCollider>().isTrigger = random::Chance(0.5f); },
    [](Object& one, Object&) { AnyOf(one).CallLater("Call", 0.02f); },
    [](Object& one, Object&) {
        if (auto* rioter = one.Get<Rioter>()) rioter->StartRoutine(rioter->Walk());
    },
    [](Object& one, Object&) { AnyOf(one).StopRoutines(); },
    [](Object& one, Object&) {
        if (random::Chance(0.2f)) KeepAcrossScenes(one);
    },
    [](Object&, Object&) { scenes::Add("Part"); },
    [](Object&, Object&) { scenes::Unload("Part"); },
    [](Object&, Object&) {
        if (random::Chance(0.1f)) scenes::Load("Part");
    },
});

void Riot()
{
    static int depth = 0;
    if (depth > 3 || !random::Chance(0.15f)) return;
    ++depth;
    std::erase_if(crowd, [](const Ref<Object>& object) { return !object || object->Components().empty(); });
    if (!crowd.empty())
    {
        const Ref<Object> one = random::Pick(crowd), other = random::Pick(crowd);
        random::Pick(Deeds)(*one, *other);
    }
    --depth;
}

using RiotTest = AssetTest;

}

TEST_F(RiotTest, EveryComponentLivesItsLifeInOrder)
{
    const std::string body = R"({"name": "body", "components": [{"type": "BoxCollider"}, {"type": "Rioter"},
        {"type": "RigidBody", "useGravity": false}], "children": [{"name": "part", "position": [1, 0, 0], "components": [
        {"type": "SphereCollider"}, {"type": "Rioter", "friendly": ".."}]}]})";
    const std::string zone = R"({"name": "zone", "components": [{"type": "Rioter"}, {"type": "BoxCollider",
        "isTrigger": true, "size": [3, 3, 3]}]})";
    const std::string panel = R"({"name": "panel", "components": [{"type": "Canvas"}, {"type": "Image"}], "children": [
        {"name": "list", "components": [{"type": "Box", "size": [900, 900]}, {"type": "Image"}, {"type": "Rioter"},
            {"type": "ScrollView", "content": "button"}, {"type": "ToggleGroup"}], "children": [
            {"name": "button", "components": [{"type": "Box", "size": [500, 500]}, {"type": "Image"}, {"type": "Rioter"},
                {"type": "Toggle", "group": "..", "changed": [{"call": "Rioter.Call"}]}]}]}]})";
    WriteScene("Part", body + "," + zone + "," + panel);
    screen::SetSize(800, 600);
    auto anywhere = [] { return Vector2(random::Float(0, 800), random::Float(0, 600)); };
    const auto box = Model::Box(Vector3(1), {});
    for (uint64_t seed = 1; seed <= 60; ++seed)
    {
        Restart();
        random::Seed(seed);
        log::Capture log;
        scenes::Loaded().Add([](Scene& scene) {
            for (Object* root : scene.Roots()) Join(*root);
        });
        LoadScene("Part");
        scenes::Add("Part");
        Object& eye = CreateObject("Eye");
        eye.Add<Camera>();
        eye.SetPosition({0, 0, -3});
        for (int frame = 0, finger = 0; frame < 100; ++frame)
        {
            if (frame % 3 == 0)
                finger = ui::Touch(anywhere());
            else
                frame % 3 == 1 ? ui::Drag(finger, anywhere()) : ui::Release(finger);
            if (crowd.size() < 5) scenes::Add("Part");
            if (!crowd.empty() && crowd.back() && !crowd.back()->Get<MeshRenderer>())
                crowd.back()->Add<MeshRenderer>().model = box.get();
            Frames(1);
        }
        runtime.reset();
        crowd.clear();
        EXPECT_EQ(Rioter::disorder, std::set<std::string>()) << "seed " << seed;
        EXPECT_EQ(Rioter::alive, 0) << "seed " << seed;
        runtime.emplace();
        if (HasFailure()) break;
    }
}
