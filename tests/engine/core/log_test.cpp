#include "engine/storage/files.h"
#include "support/engine_test.h"

using namespace engine;

TEST_F(EngineTest, FailuresAreKeptWhenTheLogIsSwitchedOff)
{
    const auto file = files::DataFolder() / "errors.txt";
    log::KeepErrors(file);
    log::SetEnabled(false);
    log::Warning("the tyres are worn");
    log::Error("the brakes failed");
    log::SetEnabled(true);
    log::KeepErrors("");
    const std::string kept = files::Read(file).value_or("");
    EXPECT_NE(kept.find("the brakes failed\n"), std::string::npos);
    EXPECT_EQ(kept.find("tyres"), std::string::npos);
}
