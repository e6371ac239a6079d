#include "engine/app/game.h"

int main(int argc, char** argv) { return engine::Run({.title = "Driving School", .firstScene = "Boot"}, argc, argv); }
