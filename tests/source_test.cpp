// What neither the compiler nor the linker refuses.

#include <filesystem>
#include <fstream>
#include <functional>
#include <gtest/gtest.h>
#include <map>
#include <regex>

namespace
{

void ForEachLine(const std::string& ending, const std::function<void(const std::string& file, const std::string&)>& see)
{
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src"))
    {
        const std::string file = entry.path().string();
        std::ifstream stream(entry.path());
        if (file.ends_with(ending))
            for (std::string line; std::getline(stream, line);) see(file, line);
    }
}

}

// The linker takes one of them for both, and memory is overwritten.
TEST(Source, NoTwoClassesShareAName)
{
    const std::regex space("^namespace ([\\w:]+)"),
        type("^(?:class|struct|enum class|union) (\\w+)(?: final)?(?: :.*)?$");
    std::map<std::string, std::string> files, spaces; // by the class, by the file
    ForEachLine(".h", [&](const std::string& file, const std::string& line) {
        std::smatch found;
        if (std::regex_search(line, found, space)) spaces[file] = found[1];
        if (!std::regex_match(line, found, type)) return;
        const std::string name = spaces[file] + "::" + found[1].str();
        const auto [first, isNew] = files.emplace(name, file);
        EXPECT_TRUE(isNew || first->second == file) << name << " stands in " << first->second << " and in " << file;
    });
    EXPECT_GT(files.size(), 500);
}

// Values from outside replace what ships, so nothing above the engine parses by itself.
TEST(Source, ValuesFromOutsideHaveOneWayIn)
{
    ForEachLine(".cpp", [](const std::string& file, const std::string& line) {
        if (!file.starts_with("src/engine/"))
            EXPECT_EQ(line.find("son::parse("), line.npos) << file << ": use net::ParseUntrustedJson";
    });
}
