// How somebody of the town looks.

#include "engine/render/light.h"
#include "engine/render/model.h"
#include "support/engine_test.h"
#include "vehicle/characters/person.h"

using namespace engine;

TEST_F(EngineTest, PeopleWearCoatsWhileSnowLiesAndMoveInThemAsEver)
{
    const auto shown = [this](const std::string& who) {
        auto& person = *Instantiate(*resources::Load<Object>("People/Person"), nullptr, [&](Object& figure) {
                            figure.Get<Person>()->model = resources::Load<Model>("Models/People/" + who);
                        }).Get<Person>();
        Frames(2);
        std::string all;
        for (const auto* part : person.Owner().GetAllInChildren<MeshRenderer>(true))
        {
            const Ref<Model>& model = part->model;
            EXPECT_GE(model->Find(std::string(part->part)), 0) << who << " " << std::string(part->part);
            EXPECT_TRUE(all.empty() || all == model->path) << who;
            all = model->path;
        }
        return all;
    };
    EXPECT_EQ(shown("Anna"), "Models/People/Anna");
    CreateObject("Snow").Add<SnowCover>();
    EXPECT_EQ(shown("Viktor"), "Models/People/Viktor") << "he sits in the car";
    int coats = 0;
    for (const std::string& model : resources::List<Model>("Models/People"))
        if (model.ends_with("InSnow"))
        {
            ++coats;
            const std::string who = model.substr(0, model.size() - 6);
            EXPECT_EQ(shown(who.substr(who.rfind('/') + 1)), model);
        }
    EXPECT_GT(coats, 10);
}
