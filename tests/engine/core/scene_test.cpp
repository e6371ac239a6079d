// Life of components, references, scenes, templates, events and their wiring.

#include "engine/core/scene_requests.h"
#include "engine/render/camera.h"
#include "support/engine_test.h"

#include <thread>

using namespace engine;

namespace
{

// Notes every hook that it gets.
class Witness : public Component
{
    COMPONENT(Witness)

public:
    int number = 0;
    Ref<Object> other;
    Ref<Witness> friendly;
    std::vector<Ref<Witness>> all;
    Event<int> raised;
    bool destroyItself = false;
    bool keepOther = false;
    bool fail = false;
    bool greets = false;

    void Note(const std::string& text) { notes.push_back(Owner().name + " " + text); }
    void Take(int value) { Note("int " + std::to_string(value)); }
    void Take(float value) { Note("float " + std::to_string(value).substr(0, 3)); }
    void Take() { Note("nothing"); }
    void Meet(Witness* witness) { Note("met " + std::to_string(witness->number)); }

private:
    void OnCreate() override
    {
        Note("create");
        if (destroyItself) Destroy(&Owner());
        if (keepOther) KeepAcrossScenes(*other);
    }
    void OnEnable() override { Note("enable"); }
    void OnStart() override
    {
        Note("start");
        if (greets) friendly->Note("is greeted");
    }
    void OnFrame() override
    {
        if (fail) throw std::runtime_error("broken on purpose");
        Note("frame");
    }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
};
SCENE_FIELDS(Witness, number, other, friendly, all, raised, destroyItself, keepOther, fail)
SCENE_NEEDS(Witness, friendly)
SCENE_OPERATIONS(Witness, Note, Take, Meet)

// Has to know its plan before it is created.
class Builder : public Component
{
    COMPONENT(Builder)

public:
    std::shared_ptr<int> plan;

private:
    std::function<void()> GetReady() override
    {
        return [this] {
            std::this_thread::sleep_for(std::chrono::milliseconds(30));
            plan = std::make_shared<int>(1);
        };
    }
    void OnCreate() override { notes.push_back(plan ? "built in time" : "built late"); }
};
SCENE_FIELDS(Builder)

// Inherits fields and hooks, and a private override.
class LoudWitness : public Witness
{
    COMPONENT(LoudWitness)
public:
    float loudness = 1;
};
SCENE_FIELDS(LoudWitness, loudness)

enum class Taste { Sweet, Sour = 7 };
struct Fruit
{
    std::string name;
    Taste taste = Taste::Sweet;
    std::optional<float> weight;
};
SCENE_FIELDS(Fruit, name, taste, weight)

class Basket : public DataAsset
{
    SCENE_CLASS(Basket)
public:
    std::vector<Fruit> fruit;
    std::map<Taste, Color> colors;
    Ref<Basket> next;
};
SCENE_FIELDS(Basket, fruit, colors, next)

// What workers read ahead of a scene.
class Leaflet : public Asset
{
    SCENE_CLASS(Leaflet)
public:
    std::thread::id reader;
    static inline std::atomic<int> count = 0; // that were read
    static inline std::atomic<int> begun = 0;
    static inline std::chrono::milliseconds takes{0};
    static constexpr std::string_view Endings[] = {".leaflet"};
    static std::unique_ptr<Leaflet> Read(const std::filesystem::path&)
    {
        ++begun;
        std::this_thread::sleep_for(takes);
        auto leaflet = std::make_unique<Leaflet>();
        leaflet->reader = std::this_thread::get_id();
        ++count;
        return leaflet;
    }
};

// Looks around as soon as it is created.
class Seeker : public Component
{
    COMPONENT(Seeker)
public:
    std::vector<Ref<Leaflet>> leaflets;

private:
    void OnCreate() override
    {
        auto note = [](const char* what, bool found) {
            notes.push_back(std::string(what) + (found ? " found" : " missed"));
        };
        note("name", FindObject("late"));
        note("path", FindObject("/late/inner"));
        note("tag", FindObjectWithTag("Goal"));
        note("component", FindComponent<Camera>());
        note("camera", Camera::Main());
        note("hidden", FindObject("hidden"));
    }
};
SCENE_FIELDS(Seeker, leaflets)

class SceneTest : public AssetTest
{
protected:
};

}

TEST_F(SceneTest, HooksRunInFileOrderAndOnce)
{
    WriteScene("A", R"({"name": "a", "components": [{"type": "Witness"}]},
                       {"name": "b", "active": false, "components": [{"type": "Witness"}]},
                       {"name": "c", "components": [{"type": "Witness", "enabled": false}]})");
    scenes::Loaded().Add([](Scene&) { notes.push_back("loaded"); });
    scenes::Load("A");
    Frames(1);
    EXPECT_EQ(Taken(), (Notes{"a create", "a enable", "c create", "loaded"}));
    Frames(1);
    EXPECT_EQ(Taken(), (Notes{"a start", "a frame"}));

    Object* b = scenes::Active()->Roots()[1];
    b->SetActive(true);
    EXPECT_EQ(Taken(), (Notes{"b create", "b enable"}));
    b->SetActive(false);
    Destroy(b);
    Frames(1);
    EXPECT_EQ(Taken(), (Notes{"b disable", "a frame", "b destroy"}));

    WriteScene("B", "");
    scenes::Load("B");
    scenes::Load("B"); // counts once
    Frames(2);
    EXPECT_EQ(Taken(), (Notes{"a frame", "a disable", "a destroy", "c destroy", "loaded"}));
    EXPECT_EQ(scenes::All().size(), 1u);
}

TEST_F(SceneTest, DestructionWaitsForTheEndOfTheFrame)
{
    Object& object = CreateObject("x");
    Ref<Witness> witness = object.Add<LoudWitness>();
    EXPECT_EQ(Taken(), (Notes{"x create", "x enable"}));
    Destroy(&object);
    EXPECT_TRUE(witness);
    Frames(1);
    EXPECT_FALSE(witness);
    EXPECT_EQ(witness, nullptr);
    EXPECT_EQ(Taken(), (Notes{"x start", "x frame", "x disable", "x destroy"}));

    WriteScene("A", R"({"name": "brief", "components": [{"type": "Witness", "destroyItself": true}],
                        "children": [{"name": "child", "components": [{"type": "Witness", "destroyItself": true}]}]})");
    LoadScene("A");
    EXPECT_EQ(Taken(), (Notes{"brief create", "child create", "brief destroy", "child destroy"}));

    // What has been destroyed together goes once, in whatever order; and also from below an object that is switched off.
    for (bool parentFirst : {true, false})
    {
        Object& parent = CreateObject("parent");
        Object& child = CreateObject("child", &parent);
        child.Add<LoudWitness>();
        Taken();
        Destroy(parentFirst ? &parent : &child);
        Destroy(parentFirst ? &child : &parent);
        Destroy(&parent);
        Frames(1);
        EXPECT_EQ(Taken(), (Notes{"child start", "child frame", "child disable", "child destroy"}));
    }
    Object& hidden = CreateObject("hidden");
    hidden.SetActive(false);
    CreateObject("entry", &hidden);
    Destroy(hidden.Children()[0]);
    Frames(1);
    EXPECT_TRUE(hidden.Children().empty());

    // A component that is destroyed twice goes once and leaves the others.
    Object& several = CreateObject("several");
    Witness& superfluous = several.Add<Witness>();
    several.Add<LoudWitness>();
    Destroy(&superfluous);
    Destroy(&superfluous);
    Frames(1);
    EXPECT_EQ(several.Components().size(), 1u);
    EXPECT_TRUE(several.Get<LoudWitness>()->IsRunning());

    // Until the end of the frame the switches still work, one way: off.
    Taken();
    several.SetActive(false);
    several.SetActive(true);
    Destroy(&several);
    several.SetActive(false);
    several.SetActive(true);
    EXPECT_EQ(Taken(), (Notes{"several disable", "several enable", "several disable"}));
    Frames(1);
    EXPECT_EQ(Taken(), (Notes{"several destroy"}));

    // What leaves a dying tree in time lives on.
    Object& sinking = CreateObject("sinking");
    Ref<Object> saved = CreateObject("saved", &sinking);
    Destroy(&sinking);
    saved->SetParent(nullptr);
    Frames(1);
    ASSERT_TRUE(saved);
    saved->SetActive(false);
    saved->Add<Witness>();
    Taken();
    saved->SetActive(true);
    EXPECT_EQ(Taken(), (Notes{"saved create", "saved enable"}));
}

TEST_F(SceneTest, RequestsTakeEffectInTheirOrder)
{
    WriteScene("City", R"({"name": "city"})");
    WriteScene("Level", R"({"name": "level"})");
    WriteScene("Menu", R"({"name": "menu"})");
    LoadScene("Menu");
    Ref<Object> menu = FindObject("menu");

    // One that is held back holds back those behind it: the level is to stand beside the city, not to go with the menu.
    auto city = scenes::Load("City");
    city->allowed = false;
    auto level = scenes::Add("Level");
    Frames(2);
    EXPECT_TRUE(menu);
    EXPECT_FALSE(level->done);
    EXPECT_FLOAT_EQ(city->Progress(), 0.9f);
    city->allowed = true;
    Frames(1);
    EXPECT_FALSE(menu);
    EXPECT_EQ(city->Progress(), 1);
    ASSERT_EQ(scenes::All().size(), 2u);
    EXPECT_EQ(scenes::All()[0], scenes::Active());
    EXPECT_EQ(scenes::All()[1]->name, "Level");

    // Something is always loaded: new objects need a place.
    log::Capture log;
    scenes::Unload("City");
    scenes::Unload("Level");
    Frames(1);
    EXPECT_TRUE(log.Contains("\"Level\" can't be unloaded"));
    EXPECT_EQ(scenes::Active()->name, "Level");
    EXPECT_TRUE(CreateObject("new").IsActive());
}

TEST_F(SceneTest, TheFirstCreationHookFindsAllOfItsScene)
{
    WriteScene("A", R"({"name": "seeker", "components": [{"type": "Seeker"}]},
                       {"name": "hidden", "active": false},
                       {"name": "late", "tag": "Goal", "children": [
                           {"name": "inner", "tag": "MainCamera", "components": [{"type": "Camera"}]}]})");
    const Notes all = {"name found", "path found", "tag found", "component found", "camera found", "hidden missed"};
    scenes::Load("A");
    Frames(1);
    EXPECT_EQ(Taken(), all);
}

TEST_F(SceneTest, PartsOfALevelComeOneByOneWithWhatWorkersHaveRead)
{
    Write("resources/Poster.leaflet", "");
    Write("resources/Map.leaflet", "");
    Write("resources/Wall.template.json", R"({"components": [{"type": "Seeker", "leaflets": ["Poster"]}]})");
    WriteScene("Menu", R"({"name": "menu"})");
    WriteScene("City", R"({"name": "wall", "template": "Wall"})");
    WriteScene("Level", R"({"name": "wall", "template": "Wall", "set": {"Seeker.leaflets": ["Poster", "Map"]}})");
    Write("scenes/Broken.scene.json", "{\"objects\": [");
    LoadScene("Menu");

    log::Capture log;
    const SceneLoads parts = scenes::LoadInBackground({"City", "Broken", "Sea", "Level"});
    EXPECT_TRUE(parts[2]->failed) << "there is none";
    std::vector<std::string> arrived;
    auto watch = [](SceneLoads loads, std::vector<std::string>& names) -> Routine {
        for (auto& load : loads)
        {
            co_await load->Ended();
            names.push_back(load->scene + (load->failed ? " failed" : ""));
        }
    };
    Detach(watch(parts, arrived));
    Frames(1);
    EXPECT_TRUE(scenes::IsLoaded("City") && !scenes::IsLoaded("Menu"));
    EXPECT_EQ(parts[0]->Progress(), 1);
    EXPECT_LT(parts[3]->Progress(), 1);
    Frames(3); // the city starts before others come
    EXPECT_TRUE(scenes::IsLoaded("Level"));
    Frames(3); // the routine looks at one part after the other
    EXPECT_EQ(arrived, (Notes{"City", "Broken failed", "Sea failed", "Level"}));
    EXPECT_EQ(scenes::Active()->name, "City");
    EXPECT_TRUE(log.Contains("Broken.scene.json is broken"));
    const auto& leaflets = scenes::Find("Level")->Roots()[0]->Get<Seeker>()->leaflets;
    ASSERT_EQ(leaflets.size(), 2u);
    for (auto& leaflet : leaflets) EXPECT_NE(leaflet->reader, std::this_thread::get_id());

    // A load of the menu meanwhile brings only the menu, and no part of a level whose first one fails stands in it.
    const SceneLoads left = scenes::LoadInBackground({"City", "Level"});
    scenes::Load("Menu");
    Frames(2);
    EXPECT_TRUE(left[0]->calledOff && left[1]->calledOff);
    const SceneLoads lost = scenes::LoadInBackground({"Broken", "Level"});
    Frames(2);
    EXPECT_TRUE(lost[0]->failed && lost[1]->failed);
    EXPECT_EQ(scenes::All().size(), 1u);
    EXPECT_TRUE(scenes::IsLoaded("Menu"));
}

TEST_F(SceneTest, ACitySceneGetsReadyBesideTheGameAndIsFreedBesideIt)
{
    WriteScene("Menu", R"({"name": "menu"})");
    WriteScene("City", R"({"name": "city", "components": [{"type": "Builder"}], "children": [{}, {"name": "house"}]})");
    LoadScene("Menu");
    LoadScene("City");
    EXPECT_EQ(Taken(), (Notes{"built late"})) << "nobody has asked before";
    LoadScene("Menu");

    time::SetManual(false);
    auto waitFor = [&](const SceneLoad& load) {
        for (int i = 0; i < 1000 && !load.HasEnded(); ++i)
            Frames(1), std::this_thread::sleep_for(std::chrono::milliseconds(1));
    };
    const SceneLoads city = scenes::LoadInBackground({"City"});
    waitFor(*city[0]);
    EXPECT_EQ(Taken(), (Notes{"built in time"}));

    Ref<Object> house = FindObject("/city/house");
    Ref<Builder> builder = FindComponent<Builder>();
    auto plan = builder->plan;
    scenes::Load("Menu");
    Frames(1);
    EXPECT_FALSE(house || builder);
    for (int i = 0; i < 1000 && plan.use_count() > 1; ++i) Frames(1);
    EXPECT_EQ(plan.use_count(), 1);

    // Another load meanwhile waits for no builder, and no city comes.
    const SceneLoads left = scenes::LoadInBackground({"City"});
    while (!left[0]->read) Frames(1);
    scenes::Load("Menu");
    Frames(3);
    EXPECT_TRUE(left[0]->calledOff);
    EXPECT_EQ(Taken(), Notes());
}

TEST_F(SceneTest, ATemplateThatIsLoadedAheadFindsItsFilesRead)
{
    Write("resources/Poster.leaflet", "");
    Write("resources/Wall.template.json", R"({"components": [{"type": "Seeker", "leaflets": ["Poster"]}]})");
    WriteScene("Menu", R"({"name": "menu"})");
    LoadScene("Menu");
    resources::LoadAhead({"Wall", "Sea"});
    Frames(1);
    const auto& leaflets = resources::Load<Object>("Wall")->Get<Seeker>()->leaflets;
    ASSERT_EQ(leaflets.size(), 1u);
    EXPECT_NE(leaflets[0]->reader, std::this_thread::get_id());
}

TEST_F(SceneTest, PartsOfALevelFindWhatWasReadAhead)
{
    Write("resources/Poster.leaflet", "");
    Write("resources/Map.leaflet", "");
    Write("resources/Wall.template.json", R"({"components": [{"type": "Seeker", "leaflets": ["Poster"]}]})");
    for (const char* simple : {"Menu", "Loader"}) WriteScene(simple, R"({"name": "menu"})");
    WriteScene("City", R"({"name": "wall", "template": "Wall"})");
    WriteScene("Level", R"({"name": "wall", "template": "Wall", "set": {"Seeker.leaflets": ["Poster", "Map"]}})");
    LoadScene("Menu");
    const int before = Leaflet::count;
    scenes::ReadAhead({"City", "Level"});
    for (int i = 0; i < 1000 && Leaflet::count < before + 2; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(Leaflet::count, before + 2);

    LoadScene("Loader");
    const SceneLoads parts = scenes::LoadInBackground({"City", "Level"});
    EXPECT_FALSE(scenes::IsReadAhead());
    Frames(6);
    EXPECT_TRUE(parts[1]->done);
    EXPECT_EQ(Leaflet::count, before + 2) << "nothing is read again";
    EXPECT_EQ(scenes::Find("Level")->Roots()[0]->Get<Seeker>()->leaflets.size(), 2u);

    // Elsewhere it is forgotten, and read when it is asked for.
    LoadScene("Menu");
    resources::UnloadAll();
    scenes::ReadAhead({"Level"});
    scenes::ForgetAhead();
    scenes::LoadInBackground({"Level"});
    Frames(4);
    EXPECT_EQ(scenes::Find("Level")->Roots()[0]->Get<Seeker>()->leaflets.size(), 2u);
}

TEST_F(SceneTest, NobodyWaitsForAFileThatIsNoLongerWanted)
{
    Write("resources/Poster.leaflet", "");
    WriteScene("Level", R"({"name": "wall", "components": [{"type": "Seeker", "leaflets": ["Poster"]}]})");
    WriteScene("Menu", R"({"name": "menu"})");
    LoadScene("Menu");
    Leaflet::takes = std::chrono::milliseconds(500);
    scenes::LoadInBackground({"Level"});
    while (Leaflet::begun == 0) std::this_thread::yield();
    const auto start = std::chrono::steady_clock::now();
    scenes::Load("Menu");
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(250));
    Frames(3);
    EXPECT_FALSE(scenes::IsLoaded("Level"));
}

TEST(ClassRegistry, RefusesTwoClassesOfOneName)
{
    const char* source = nullptr;
    detail::SetSource(source, "town/bell.cpp", typeid(Leaflet));
    detail::SetSource(source, "town/bell.cpp", typeid(Leaflet));
    EXPECT_EXIT(detail::SetSource(source, "church/bell.cpp", typeid(Leaflet)), testing::ExitedWithCode(1),
                "town/bell.cpp and church/bell.cpp both have a class .*Leaflet");
}

TEST_F(SceneTest, AFailingHookDoesNotStopTheOthers)
{
    CreateObject("bad").Add<Witness>().fail = true;
    CreateObject("good").Add<Witness>();
    log::Capture log;
    Frames(1);
    EXPECT_EQ(Taken().back(), "good frame");
    EXPECT_TRUE(log.Contains("broken on purpose"));
    EXPECT_TRUE(log.Contains("/bad"));

    // Nor does one that uses what the scene has left unset.
    CreateObject("lonely").Add<Witness>().greets = true;
    CreateObject("last").Add<Witness>();
    Frames(1);
    EXPECT_EQ(Taken().back(), "last frame");
    EXPECT_TRUE(log.Contains("/lonely: Witness.OnStart failed: its Witness isn't there"));

    Event<> event;
    event.Add(FindObject("bad")->Get<Witness>(), [] { throw std::runtime_error("no luck"); });
    event.Add([] { notes.push_back("heard"); });
    event();
    EXPECT_EQ(Taken().back(), "heard");
    EXPECT_TRUE(log.Contains("/bad: an event handler failed: no luck"));
}

TEST_F(SceneTest, BrokenDataIsNamedAndTheRestIsRead)
{
    WriteScene("A", R"({"name": "a", "components": [
        {"type": "Witness", "number": "many", "colour": 1, "friendly": "../nobody"},
        {"type": "Wizard"}, {"type": 7}, 8, {"type": "LoudWitness", "number": 3, "loudness": 2, "friendly": ".",
            "raised": [{"call": "Witness.Fly"}, {"call": "Witness.Take"}, {"target": "/nobody", "call": "Witness.Take"}]}]},
        {"name": 5, "template": false, "components": [{"type": "Witness", "enabled": "yes", "friendly": "."}]},
        {"name": "roof", "components": [{"type": "FallsOnRoofs"}]})");
    log::Capture log;
    LoadScene("A");
    EXPECT_TRUE(log.Contains("A.scene.json: /a: Witness.number: expected a number"));
    EXPECT_TRUE(log.Contains("Witness.colour: there is no such field"));
    EXPECT_TRUE(log.Contains("Witness.friendly: there is no object \"../nobody\""));
    EXPECT_TRUE(log.Contains("there is no component \"Wizard\""));
    EXPECT_TRUE(log.Contains("/a: Witness needs its friendly"));
    EXPECT_TRUE(log.Contains("/roof: FallsOnRoofs needs a ParticleEmitter beside it"));
    auto* loud = scenes::Active()->Roots()[0]->Get<LoudWitness>();
    ASSERT_TRUE(loud);
    EXPECT_EQ(loud->number, 3);
    EXPECT_EQ(loud->loudness, 2);
    EXPECT_TRUE(log.Contains("there is no operation \"Witness.Fly\""));
    Taken();
    loud->raised(6);
    EXPECT_EQ(Taken(), Notes{"a int 6"});
    EXPECT_TRUE(log.Contains("\"/nobody\""));
    EXPECT_TRUE(log.Contains("name: expected a text"));
    EXPECT_TRUE(log.Contains("template: expected a text"));
    EXPECT_TRUE(log.Contains("enabled: expected true or false"));
    EXPECT_TRUE(scenes::Active()->Roots()[1]->Get<Witness>()->IsRunning());

    // A broken file leaves the loaded scene alone.
    Write("scenes/B.scene.json", "{\"objects\": [");
    auto load = scenes::Load("B");
    Frames(1);
    EXPECT_TRUE(load->failed);
    EXPECT_TRUE(scenes::IsLoaded("A"));
    EXPECT_TRUE(scenes::Load("C")->failed);
    EXPECT_TRUE(log.Contains("there is no scene \"C\""));
    EXPECT_TRUE(scenes::Load("../scenes/A")->failed);
    EXPECT_TRUE(log.Contains("\"../scenes/A\" leads out of the folder of the scenes"));
}

TEST_F(SceneTest, MistakesAreNamedWithTheirPlaceAndWhatWasMeant)
{
    Write("resources/Props/Lamp.template.json",
          R"({"name": "Lamp", "components": [{"type": "Witness", "friendly": "."}]})");
    Write("resources/Props/Box.template.json", R"({"children": [{"template": "Props/Lid"}]})");
    Write("resources/Props/Lid.template.json", R"({"children": [{"template": "Props/Box"}]})");
    WriteScene("A", R"(
        {"name": "a", "children": [{"name": "House"}], "components": [
            {"type": "Witnes"},
            {"type": "Witness", "nubmer": 1, "friendly": "Hosue", "raised": [
                {"call": "Witness.Tak"}, {"call": "Witness.Meet", "with": 5},
                {"target": "House", "call": "Witness.Take"}, {"target": "/Nobody", "call": "Witness.Take"}]}]},
        {"name": "b", "template": "Prop/Lamp"},
        {"name": "c", "template": "Lamp"},
        {"name": "d", "template": "Props/Lamp", "set": {"Witness.nummer": 2, "Bulb/Witness.number": 1}},
        {"name": "f", "template": "Props/Box"},
        {"name": "e", "components": [{"type": "Witness", "friendly": ".", "all": ["."]}], "set": {"Witness.all": ["."]}},
        {"name": "g", "components": [{"type": "Witness", "friendly": ".", "number": 3000000000}]})");
    log::Capture log;
    LoadScene("A");
    scenes::Active()->Roots()[0]->Get<Witness>()->raised(1);
    for (const char* line : {
             R"(/a: there is no component "Witnes"; did you mean "Witness"?)",
             R"(/a: Witness.nubmer: there is no such field; did you mean "number"?)",
             R"(/a: Witness.friendly: there is no object "Hosue"; did you mean "House"?)",
             R"(/a: Witness.raised[0]: there is no operation "Witness.Tak"; did you mean "Witness.Take"?)",
             R"(/a: Witness.raised[1]: Witness.Meet does not take a whole number)",
             R"(/a: Witness.raised[2]: "House" has no Witness)",
             R"(/a: Witness.raised[3] calls Witness.Take of "/Nobody", which no loaded scene has)",
             R"(/b: there is no template "Prop/Lamp"; did you mean "Props/Lamp"?)",
             R"(/c: there is no template "Lamp"; did you mean "Props/Lamp"?)",
             R"(/d: Witness.nummer: there is no such field; did you mean "number"?)",
             R"(/d: Bulb/Witness.number: its template has no such object)",
             R"(/e: Witness.all: its template has no such component)",
             R"(/g: Witness.number: expected a number from -2147483648 to 2147483647)",
         })
        EXPECT_TRUE(log.Contains(std::string("scenes/A.scene.json: ") + line)) << line;
    EXPECT_TRUE(log.Contains("the templates Props/Box > Props/Lid > Props/Box need each other"));
}

TEST_F(SceneTest, CopiesOfATemplateKeepToThemselves)
{
    Write("resources/Props/Pair.template.json", R"({"name": "Pair", "components": [
        {"type": "Witness", "number": 1, "friendly": "Child", "all": [".", "Child"],
         "raised": [{"target": "Child", "call": "Witness.Take"}]}],
        "children": [{"name": "Child", "components": [{"type": "Witness", "number": 2, "other": ".."}]}]})");
    Object* original = resources::Load<Object>("Props/Pair");
    ASSERT_TRUE(original);
    EXPECT_EQ(original, resources::Load<Object>("Props\\Pair"));
    original->Get<Witness>()->Take(5); // callable, though no hook has run
    EXPECT_EQ(Taken(), (Notes{"Pair int 5"}));

    Object& copy = Instantiate(*original, nullptr, [](Object& c) { c.Get<Witness>()->number = 10; });
    EXPECT_EQ(copy.name, "Pair(Clone)");
    EXPECT_EQ(Taken().size(), 4u); // two objects, created and enabled
    Witness* witness = copy.Get<Witness>();
    EXPECT_EQ(witness->friendly, copy.Children()[0]->Get<Witness>());
    EXPECT_EQ(witness->all[0], witness);
    EXPECT_EQ(witness->friendly->other, &copy);
    witness->raised(4);
    EXPECT_EQ(Taken(), (Notes{"Child int 4"}));
    EXPECT_EQ(original->Get<Witness>()->number, 1);
    EXPECT_THROW(Instantiate(copy, copy.Children()[0]), std::invalid_argument); // or there would be no end of copies

    Object& shelf = CreateObject("shelf");
    Object& placed = Instantiate(*original, nullptr, [&](Object& c) { c.SetParent(&shelf); });
    EXPECT_EQ(placed.Parent(), &shelf);
    EXPECT_EQ(std::ranges::count(scenes::Active()->Roots(), &placed), 0);

    WriteScene("A", R"({"template": "Props/Pair", "name": "Mine", "position": [1, 2, 3],
                        "set": {"Child/Witness.number": 7, "Child/active": false,
                                "./Witness.all": ["Child", ".", "Child"], "Witness.all": ["Child"],
                                "Child/components": [{"type": "Witness", "number": 8, "other": ".."}],
                                "Child/children": [{"name": "Grandchild"}]}})");
    LoadScene("A");
    Object* mine = FindObject("/Mine");
    ASSERT_TRUE(mine);
    EXPECT_EQ(mine->Position(), Vector3(1, 2, 3));
    EXPECT_EQ(mine->Get<Witness>()->friendly->number, 7);
    EXPECT_EQ(mine->Get<Witness>()->all, std::vector<Ref<Witness>>{mine->Get<Witness>()->friendly}) << "set twice";
    EXPECT_FALSE(mine->Find("Child")->IsActive());
    EXPECT_EQ(mine->Find("Child")->GetAll<Witness>().back()->number, 8);
    EXPECT_EQ(mine->Find("Child")->GetAll<Witness>().back()->other, mine);
    EXPECT_TRUE(mine->Find("Child/Grandchild"));
}

TEST_F(SceneTest, DataAssetsAreSharedAndMayReferToEachOther)
{
    Write("resources/One.asset.json", R"({"type": "Basket", "next": "Two",
        "fruit": [{"name": "lemon", "taste": "Sour", "weight": 0.1}, {"name": "fig"}],
        "colors": {"Sour": "#ffff00", "Sweet": [1, 0, 0]}})");
    Write("resources/Two.asset.json", R"({"type": "Basket", "next": "One"})");
    Write("resources/One.txt", "a text under the same path");
    Basket* one = resources::Load<Basket>("One");
    ASSERT_TRUE(one);
    EXPECT_EQ(one->next->next, one);
    EXPECT_EQ(one->fruit[0].taste, Taste::Sour);
    EXPECT_FALSE(one->fruit[1].weight);
    EXPECT_EQ(one->colors[Taste::Sour], (Color{1, 1, 0, 1}));
    EXPECT_EQ(resources::Load<TextAsset>("One")->text, "a text under the same path");
    EXPECT_EQ(resources::Load<Basket>("Three"), nullptr);
    EXPECT_EQ(resources::Load<Basket>("../settings/One"), nullptr);
    EXPECT_EQ(resources::Load<Basket>(std::string(300, 'x')), nullptr);
    EXPECT_FALSE(scenes::Exists(std::string(300, 'x')));
    EXPECT_EQ(resources::List<Basket>(""), (Notes{"One", "Two"}));

    Write("resources/Hen.template.json", R"({"components": [{"type": "Witness", "other": "template:Egg"}]})");
    Write("resources/Egg.template.json", R"({"components": [{"type": "Witness", "other": "template:Hen"}]})");
    Object* hen = resources::Load<Object>("Hen");
    ASSERT_TRUE(hen->Get<Witness>()->other);
    EXPECT_EQ(hen->Get<Witness>()->other->Get<Witness>()->other, hen);
}

TEST_F(SceneTest, WiredCallsPickTheOverloadThatTakesTheValue)
{
    WriteScene("A", R"({"name": "a", "components": [{"type": "Witness", "friendly": ".", "number": 9, "raised": [
        {"call": "Witness.Take"}, {"call": "Witness.Take", "with": 1.5}, {"call": "Witness.Take", "with": null},
        {"call": "Witness.Note", "with": "hello"}, {"call": "Witness.Meet", "with": {"object": "."}},
        {"target": "/late", "call": "Object.SetActive", "with": false}]}]})");
    WriteScene("Late", R"({"name": "late", "components": [{"type": "Witness", "friendly": "."}]})");
    LoadScene("A");
    scenes::Add("Late");
    Frames(2);
    Taken();
    auto* witness = FindObject("a")->Get<Witness>();
    witness->raised.Clear(); // leaves the wiring alone
    witness->raised(3);
    EXPECT_EQ(Taken(), (Notes{"a int 3", "a float 1.5", "a nothing", "a hello", "a met 9", "late disable"}));
}

TEST_F(SceneTest, AClassTellsAuthorsWhatTheyMayWrite)
{
    const std::string text = ClassOf<LoudWitness>().Describe();
    for (const char* line :
         {"LoudWitness, a Witness\n", "  loudness                 1            number\n",
          "  number                   0            whole number\n", "  friendly                 needed       Witness\n",
          "list of Witness\n", "  Witness.Take             takes a whole number\n"})
        EXPECT_NE(text.find(line), std::string::npos) << line << "is not in: " << text;
    EXPECT_NE(ClassOf<Basket>().Describe().find(R"( {"name": "", "taste": )"), std::string::npos) << "a new fruit";
    EXPECT_EQ(FieldTypeOf<Fruit>().write(std::make_unique<Fruit>(Fruit{"fig", Taste::Sour, 0.1f}).get()),
              R"({"name": "fig", "taste": "Sour", "weight": 0.1})");
}

TEST_F(SceneTest, EventsWalkASnapshotAndForgetTheirDead)
{
    Event<int> event;
    auto& first = CreateObject("first").Add<Witness>();
    auto& second = CreateObject("second").Add<Witness>();
    Taken();
    event.Add(&first, [&](int) {
        first.Note("clears");
        event.Clear();
    });
    void (Witness::*take)(int) = &Witness::Take;
    event.Add(&second, take);
    event.Add(&second, take);
    event(1);
    EXPECT_EQ(Taken(), (Notes{"first clears", "second int 1", "second int 1"}));
    event(2);
    EXPECT_TRUE(Taken().empty());

    event.Add(&second, take);
    event.Add(&second, take);
    event.Remove(&second, take);
    event.Add(&first, take);
    Destroy(&first.Owner());
    Frames(1);
    Taken();
    event(3);
    EXPECT_EQ(Taken(), (Notes{"second int 3"}));
}

TEST_F(SceneTest, KeptObjectsStayAndPlacesFollowParents)
{
    Object& parent = CreateObject("parent");
    Object& child = CreateObject("child", &parent);
    parent.SetPlace({10, 0, 0}, Vector3(0, 90, 0));
    child.SetLocalPosition({0, 0, 2});
    EXPECT_NEAR(child.Position().x, 12, 0.001f);
    child.SetParent(nullptr);
    EXPECT_NEAR(child.Position().x, 12, 0.001f);
    EXPECT_NEAR(child.Angles().y, 90, 0.001f);

    // What is put into a panel that is about to open is there once it has.
    Object& panel = CreateObject("panel");
    panel.SetPlace({1, 2, 3}, FromEuler({0, 90, 0}));
    panel.SetLocalScale({2, 0, 0});
    Object& button = CreateObject("button", &panel);
    button.SetPosition({5, 5, -1});
    panel.SetLocalScale(Vector3(2));
    EXPECT_LT(glm::distance(button.Position(), {1, 2, -1}), 0.001f);

    Ref<Object> kept = child, gone = parent;
    KeepAcrossScenes(child);
    WriteScene("A", "");
    LoadScene("A");
    EXPECT_TRUE(kept && kept->IsActive());
    EXPECT_FALSE(gone);
    EXPECT_EQ(FindObject("child"), kept);
    EXPECT_TRUE(scenes::Active()->Roots().empty());

    // One that a hook before its own has taken out of the scene is created all the same.
    WriteScene("B", R"({"name": "keeper", "components": [{"type": "Witness", "keepOther": true, "other": "/late"}]},
                       {"name": "late", "components": [{"type": "Witness"}]})");
    Taken();
    LoadScene("B");
    EXPECT_EQ(Taken(), (Notes{"keeper create", "keeper enable", "late create", "late enable", "keeper start",
                              "late start", "keeper frame", "late frame"}));
}
