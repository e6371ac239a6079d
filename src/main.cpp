#include "debug/data_check.h"
#include "engine/app/game.h"

int main(int argc, char** argv)
{
    return engine::Run({.title = "Driving School", .firstScene = "Boot", .findMistakes = FindMistakes}, argc, argv);
}
