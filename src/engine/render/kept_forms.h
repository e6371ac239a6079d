// The simpler forms of models, for far views, take a third of all loading to make. They are kept in the data folder, under what
// the model's file holds: a changed one has others.
#pragma once

#include <string_view>
#include <vector>

namespace engine
{

struct ModelShape;

// Makes all levels of detail of a model's shapes, or reads them. What is damaged is made again.
void PrepareLevelsOfDetail(std::string_view file, const std::vector<const ModelShape*>& shapes);

}
