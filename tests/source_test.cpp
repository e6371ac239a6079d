// What neither the compiler nor the linker refuses.

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <regex>

namespace
{

struct Source
{
    std::string file;
    std::vector<std::string> lines;
};

std::vector<Source> SourcesIn(std::initializer_list<const char*> folders)
{
    std::vector<Source> sources;
    for (const char* folder : folders)
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        {
            if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") continue;
            std::ifstream stream(entry.path());
            Source& source = sources.emplace_back(Source{entry.path().string(), {}});
            for (std::string line; std::getline(stream, line);) source.lines.push_back(line);
        }
    return sources;
}

}

// The linker takes one of them for both, and memory is overwritten. What belongs to a namespace begins at the start of a line,
// for the code is formatted.
TEST(Source, NoTwoClassesShareAName)
{
    const std::regex space("^(?:inline )?namespace ?([\\w:]*)"),
        type("^(?:class|struct|enum class|union) (\\w+)(?: final)?(?: :.*)?$");
    std::map<std::string, std::string> classes; // the file, by the name
    for (const auto& [file, lines] : SourcesIn({"src", "tests", "bench"}))
    {
        std::vector<std::string> within; // for each open brace at the start of a line
        std::string next;
        for (const std::string& line : lines)
        {
            std::smatch found;
            if (line.starts_with("}") && !within.empty()) within.pop_back();
            if (line.empty() || line.starts_with(" ")) continue;
            if (std::regex_search(line, found, space)) next = found.length(1) ? found[1].str() + "::" : file + "::";
            if (std::regex_match(line, found, type))
            {
                std::string name = found[1];
                for (auto outer = within.rbegin(); outer != within.rend(); ++outer) name = *outer + name;
                const std::string& first = classes.emplace(name, file).first->second;
                EXPECT_EQ(first, file) << "both have a class " << name;
            }
            if (line.ends_with("{")) within.push_back(std::exchange(next, ""));
        }
    }
    EXPECT_GT(classes.size(), 500);
}

// Files are compiled together: a file's own constant would be taken for the header's.
TEST(Source, NoFileNamesAConstantAsAHeaderDoes)
{
    const std::regex name("(\\w+)(?:\\[[^\\]]*\\])?(?: =|\\{)");
    std::map<std::string, std::string> shared, own; // the file, by the name
    for (const auto& [file, lines] : SourcesIn({"src", "tests", "bench"}))
        for (const std::string& line : lines)
        {
            const bool isConstant = line.starts_with("const") || line.starts_with("inline const");
            for (std::sregex_iterator each(line.begin(), line.end(), name), end; isConstant && each != end; ++each)
                (file.ends_with(".h") ? shared : own)[(*each)[1]] = file;
        }
    for (const auto& [constant, file] : own)
        EXPECT_FALSE(shared.contains(constant)) << constant << " stands in " << shared[constant] << " and in " << file;
    EXPECT_GT(shared.size(), 100);
}

// Values from outside replace what ships, so nothing above the engine parses by itself.
TEST(Source, ValuesFromOutsideHaveOneWayIn)
{
    for (const auto& [file, lines] : SourcesIn({"src"}))
        for (const std::string& line : lines)
            if (!file.starts_with("src/engine/") && file.ends_with(".cpp"))
                EXPECT_EQ(line.find("son::parse("), line.npos) << file << ": use net::ParseUntrustedJson";
}

// Whoever works on today's game need not read what only developers and older scenes use.
TEST(Source, TodaysGameStandsWithoutItsOlderScenes)
{
    const std::regex include("^#include \"(debug|older)/.*");
    int found = 0;
    for (const auto& [file, lines] : SourcesIn({"src"}))
        for (const std::string& line : lines)
        {
            if (!std::regex_match(line, include)) continue;
            ++found;
            const bool isOutside =
                file.starts_with("src/debug/") || file.starts_with("src/older/") || file == "src/main.cpp";
            EXPECT_TRUE(isOutside) << file << ": " << line;
        }
    EXPECT_GT(found, 0);
}
