/*
 * Gathers what is wrong with the authored data as lines of text. Assets, templates and scenes are
 * loaded while the log is being captured, so the complaints of the loaders and those logged by the
 * checks here come the same way into one list. After that the raw JSON files are walked once more,
 * to compare the names written in them with the texts, scenes and cars that exist. The order
 * counts: the car catalogue has to be read before the names, because it fills the list that car
 * names are compared with.
 */
#include "debug/data_check.h"

#include "content/load_dynamic_data.h"
#include "core/state/progress.h"
#include "debug/text_check.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/core/text.h"
#include "engine/net/untrusted_json.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/storage/files.h"
#include "framework/actions/contact_reaction.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/localisation_data.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/select_world.h"
#include "play/level/game_play_manager.h"
#include "vehicle/driving/vehicle_control.h"
#include "vehicle/looks/cars.h"

#include <fstream>
#include <nlohmann/json.hpp>

namespace
{

// The loaders name what they can't read. What only the running game would look up is looked up here.
class DataCheck
{
public:
    std::vector<std::string> Run()
    {
        // The loaded asset itself is of no interest, only what its loader logs. Each path gets a
        // capture of its own, so that a line can be given the place it belongs to.
        for (const std::string& path : resources::List<DataAsset>(""))
            Listen(path, [&] { resources::Load<DataAsset>(path); });
        for (const std::string& path : resources::List<Object>(""))
            Listen(path, [&] {
                if (const auto* tree = resources::Load<Object>(path)) LookAt(*tree);
            });
        for (const std::string& name : sceneNames)
            Listen("scenes/" + name, [&] {
                if (const auto scene = scenes::Read(name))
                    for (const Object* root : scene->Roots()) LookAt(*root, name);
            });
        // A missing file is passed over without a word: there is then nothing to compare.
        if (const auto file = resources::AssetFolder() / "resources/Localisation.csv"; std::filesystem::exists(file))
            Listen("resources/Localisation.csv", [&] { LocalisationData::LoadCsv(file); });
        if (table)
            Listen("the texts", [&] {
                text_check::CompareLanguages(*table);
                text_check::ReadCode(*table, resources::AssetFolder().parent_path() / "src");
            });
        Listen("the cars", [&] { ReadCatalogue(); });
        Listen("the levels", [&] { ReadLevels(); });
        Listen("the names", [&] { ReadNames(); });
        return std::move(mistakes);
    }

private:
    // Runs `read` and keeps what it logs from Warning upwards, unless the same text stands in the
    // list already. `about` is put in front only if it is a path, which a slash shows, and the
    // line doesn't contain it: a line about "Garage/CarData" that names no file gets the path,
    // while "the cars" is never added.
    template <class Read>
    void Listen(const std::string& about, Read read)
    {
        // The capture has to be open before `read` runs, or its lines would be missed.
        log::Capture log;
        read();
        for (const log::Line& line : log.Lines())
            if (line.level >= log::Level::Warning && !std::ranges::count(mistakes, line.text))
                mistakes.push_back(line.text.find(about) == line.text.npos && about.find('/') != about.npos
                                       ? about + ": " + line.text
                                       : line.text);
    }

    // `name` is given for scenes only. A template leaves it empty, and so the rule about parkings
    // at the end passes it by.
    static void LookAt(const Object& tree, const std::string& name = "")
    {
        for (const auto* renderer : tree.GetAllInChildren<MeshRenderer>(true))
            renderer->Shape(); // names a missing part
        for (const auto* component : tree.GetAllInChildren<Component>(true)) LookAtZone(*component);
        const auto* level = tree.GetInChildren<GamePlayManager>(true);
        const auto* chapter = tree.GetInChildren<SelectWorld>(true);
        // SelectWorld.world is one more than the number of its ChapterMode. A level of the free
        // drive may be without parkings, so it is exempt below.
        const bool isFreeDrive = chapter && chapter->world == static_cast<int>(ChapterMode::FreeDrive) + 1;
        if (level && level->allParkings.empty() && name.starts_with("Level_") && !isFreeDrive)
            log::Error("{}: GamePlayManager.allParkings is empty: nothing is to be done", level->Owner().Path());
    }

    // Finds two reasons why a component with OnTriggerEnter would never be told of a car: its
    // object has no collider, or another component on the same object switches that object off
    // first.
    static void LookAtZone(const Component& component)
    {
        const Object& object = component.Owner();
        const bool noticesCars = component.Class().hooks & HookBit(Hook::OnTriggerEnter);
        if (!noticesCars || object.GetInParents<RigidBody>()) return; // a body hears of the colliders below it
        if (!object.Get<Collider>())
            log::Warning("{}: {} notices nobody without a collider", object.Path(), component.Class().name);
        for (const auto& other : object.Components())
        {
            // Only components that stand before this one can be in its way, so the search ends at
            // the component itself.
            if (other.get() == &component) break;
            const auto* earlier = dynamic_cast<const ContactReaction*>(other.get());
            if (earlier && earlier->DisableAfterUse == ContactReaction::DisableAfterUseType::GameObject)
                log::Warning("{}: {} notices nobody: {} before it switches the object off", object.Path(),
                             component.Class().name, earlier->Class().name);
        }
    }

    // Checks each car against the others, the texts and its template, and fills `cars` for
    // ReadName on the way. Without a catalogue the loop has nothing to go through, `cars` stays
    // empty, and car names are not judged later.
    void ReadCatalogue()
    {
        const auto* catalogue = resources::Load<CarData>("Garage/CarData");
        std::map<std::pair<VehicleCategory, int>, std::string> places;
        for (const auto& car : catalogue ? catalogue->cardata : CarList())
        {
            const auto complain = [&](const std::string& text) {
                log::Error("Garage/Cars: {} {}", car->CarName, text);
            };
            cars.push_back(car->CarName);
            // An entry that exists is left as it is, so `first` is the car that came first. If two
            // cars of one category both have number 3, the second finds the name of the first here
            // and complains; the first finds its own.
            const auto& [place, first] =
                *places.try_emplace({car->CarCategory, car->CarNumbInGarage}, car->CarName).first;
            if (first != car->CarName) complain(fmt::format("has the place of {}: No {}", first, place.second));
            if (!std::ranges::count(texts, car->CarName)) complain("has no name: a text with its id as the key");
            const std::string path = CarDynamicData::LocalResourcePath + car->CarName;
            if (const auto* tree = resources::Load<Object>(path))
                Compare(*car, *tree, complain);
            else if (!car->isAssetBundle)
                complain("has no template " + path);
        }
    }
    // A template without Cars or VehicleControl is not held against the car: only values that are
    // there are compared.
    template <class Complain>
    static void Compare(const DynamicCarProperties& car, const Object& tree, Complain complain)
    {
        const auto* looks = tree.Get<Cars>();
        if (looks && looks->carName != car.CarName)
            complain("is called " + looks->carName + " by its template: Cars.carName");
        const auto* driven = tree.Get<VehicleControl>();
        // The limit is cut to a whole number before the comparison, so 120.9 in the template
        // agrees with 120 in the catalogue. Without a VehicleControl the speed is compared with
        // itself, and nothing is said.
        if (const int speed = driven ? static_cast<int>(driven->carSetting.LimitForwardSpeed) : car.Speed;
            speed != car.Speed)
            complain(fmt::format("has Spd {}, but LimitForwardSpeed {} in its template", car.Speed, speed));
    }

    // Every number in the range of the career needs both a scene and a data asset, so either can
    // be reported as lacking the other.
    void ReadLevels() const
    {
        const auto* game = resources::Load<Object>("GameManager");
        if (!game) return;
        // The range of levels is asked for only when a game manager stands and the offline values
        // are loaded. One that is active already is used, so that there is no second.
        if (!GameManager::IsActive()) Instantiate(*game);
        LoadDynamicData::LoadValuesOffline();
        const MinMax career = KRVGameConstants::LevelNumbers(ChapterMode::Career);
        for (int number = career.Min; number <= career.Max; ++number)
        {
            const std::string name = fmt::format("Level_{}", number);
            if (!scenes::Exists(name)) log::Error("Level/{0} has no scene {0}", name);
            if (!resources::Load<DataAsset>("Level/" + name)) log::Error("scenes/{0} has no Level/{0}", name);
        }
    }

    void ReadNames()
    {
        // With the error code a folder that doesn't exist gives an empty walk instead of an
        // exception.
        std::error_code isMissing;
        for (const char* folder : {"scenes", "resources"})
            for (auto& file :
                 std::filesystem::recursive_directory_iterator(resources::AssetFolder() / folder, isMissing))
            {
                // The path starts below the asset folder, as in "scenes/Level_12.scene.json". The
                // test of level numbers relies on that beginning.
                const std::string name = file.path().lexically_relative(resources::AssetFolder()).string();
                if (!name.ends_with(".scene.json") && !name.ends_with(".template.json") &&
                    !name.ends_with(".asset.json"))
                    continue;
                const auto json = net::ParseUntrustedJson(files::Read(file.path()).value_or(""));
                if (json) ReadNames(*json, "", name); // else the loader has said so
            }
    }

    // `key` is that of the value, with its class: "LocaliseText.Key".
    void ReadNames(const Json& json, const std::string& key, const std::string& place)
    {
        // Strings are the leaves that can hold a name. Of the other plain values only the level
        // number is looked at, just below.
        if (json.is_string()) return ReadName(json.get<std::string>(), key, place);
        constexpr std::string_view OfLevel = "scenes/Level_"; // with its number
        // In "scenes/Level_12.scene.json" the level has to be 12: with 11 the path made from it
        // would end in "Level_11.scene.json" and differ. The digit is asked for so that scenes
        // with a word after "Level_" are left alone.
        if (key == "SelectWorld.level" && place.starts_with(OfLevel) && std::isdigit(place[OfLevel.size()]) &&
            place != fmt::format("{}{}.scene.json", OfLevel, json.dump()))
            log::Error("{}: {} is {}: the game would take it for another level", place, key, json.dump());
        if (!json.is_structured()) return;
        if (json.is_array() && key.ends_with(".components")) ExpectZone(json, place);
        const std::string type = json.is_object() ? detail::TypeIn(json) : "";
        for (auto& [name, value] : json.items())
        {
            // Elements of an array keep the key of the array. Elsewhere the part after the last
            // slash counts, and a name without a dot gets the class in front: "Key" in a
            // LocaliseText becomes "LocaliseText.Key", which ReadName knows.
            std::string inner = json.is_array() ? key : name.substr(name.rfind('/') + 1);
            if (name == "with") inner = json.value("call", ""); // what the operation is given
            ReadNames(value, inner.find('.') == inner.npos ? type + "." + inner : inner, place);
        }
    }

    // A zone that is no trigger is a wall. One that is meant says so.
    static void ExpectZone(const Json& components, const std::string& place)
    {
        // Writing "isTrigger" with either value is enough to settle the matter; only a collider
        // that leaves it out, beside a component that waits for OnTriggerEnter, is reported. If
        // there are several, the last of each is named.
        std::string notices;
        const Json* solid = nullptr;
        for (const Json& component : components)
        {
            const ClassInfo* info = classes::Find(detail::TypeIn(component));
            if (info && info->DerivesFrom(ClassOf<Collider>()) && !component.contains("isTrigger")) solid = &component;
            if (info && info->hooks & HookBit(Hook::OnTriggerEnter)) notices = info->name;
        }
        if (solid && !notices.empty())
            log::Warning("{}: the {} beside {} is a wall: say whether \"isTrigger\" is true or false", place,
                         detail::TypeIn(*solid), notices);
    }

    void ReadName(const std::string& name, const std::string& key, const std::string& place) const
    {
        // "LocaliseText.Key" gives "Key". A key without a dot stays whole, since npos plus one is
        // zero.
        const std::string field = key.substr(key.find('.') + 1);
        const auto expect = [&](const char* kind, const std::vector<std::string>& known) {
            if (!std::ranges::count(known, name))
                log::Error("{}: {}: there is no {} \"{}\"{}", place, key, kind, name,
                           text::DidYouMean(text::Nearest(name, known)));
        };
        if (name.empty() || name.find('{') != name.npos) return; // the game completes it
        // The key tells what kind of name the value must be. The first case that fits decides, and
        // a key that fits none is not judged.
        if (field == "key" || key == "LocaliseText.Key")
            expect("text", texts);
        else if (key == "Text.text" && table)
            text_check::ReadLabel(*table, name, place);
        else if (field.find("Scene") != field.npos)
            expect("scene", sceneNames);
        else if (!cars.empty() && (field == "carName" || field == "CarName"))
            expect("car", cars);
    }

    std::vector<std::string> Texts() const
    {
        std::vector<std::string> keys;
        if (table)
            for (const LocalisationEntry& entry : table->Entries()) keys.push_back(entry.Key);
        return keys;
    }

    // Members are made in the order they are declared. Texts() reads `table`, so `table` has to
    // stay above `texts`. It is null if the asset can't be loaded, and then `texts` is empty.
    std::vector<std::string> mistakes, cars;
    const LocalisationData* table = resources::Load<LocalisationData>("Localisation");
    const std::vector<std::string> sceneNames = scenes::Names(), texts = Texts();
};

}

// A new DataCheck for each call, because Run moves its list out.
std::vector<std::string> FindMistakes() { return DataCheck().Run(); }
