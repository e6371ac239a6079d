// Named values that designers attach to a game item, or to the whole game, without code.
#pragma once

#include "engine/core/math.h"

#include <string>
#include <string_view>
#include <vector>

namespace framework
{

template <class T>
struct Variable
{
    std::string Tag;            // finds it, and ends its preference key
    std::string Name, Category; // for authors
    T DefaultValue{};
    bool PersistChanges = false; // survives the end of the game
    T Value{};
};

using BoolVariable = Variable<bool>;
using IntVariable = Variable<int>;
using FloatVariable = Variable<float>;
using StringVariable = Variable<std::string>;
using Vector2Variable = Variable<Vector2>;
using Vector3Variable = Variable<Vector3>;
using ColorVariable = Variable<Color>;

class Variables
{
public:
    std::vector<BoolVariable> BoolVariables;
    std::vector<IntVariable> IntVariables;
    std::vector<FloatVariable> FloatVariables;
    std::vector<StringVariable> StringVariables;
    std::vector<Vector2Variable> Vector2Variables;
    std::vector<Vector3Variable> Vector3Variables;
    std::vector<ColorVariable> ColorVariables;

    // Values that persist are read from the preferences, the others start again from their defaults.
    void Load(std::string_view prefix = "");
    void UpdatePreferences(std::string_view prefix = "") const;

    // The first with that tag; none where there is no such.
    BoolVariable* GetBool(std::string_view tag) { return Find(BoolVariables, tag); }
    IntVariable* GetInt(std::string_view tag) { return Find(IntVariables, tag); }
    FloatVariable* GetFloat(std::string_view tag) { return Find(FloatVariables, tag); }
    StringVariable* GetString(std::string_view tag) { return Find(StringVariables, tag); }
    Vector2Variable* GetVector2(std::string_view tag) { return Find(Vector2Variables, tag); }
    Vector3Variable* GetVector3(std::string_view tag) { return Find(Vector3Variables, tag); }
    ColorVariable* GetColor(std::string_view tag) { return Find(ColorVariables, tag); }

private:
    template <class T>
    static Variable<T>* Find(std::vector<Variable<T>>& variables, std::string_view tag)
    {
        for (Variable<T>& variable : variables)
            if (variable.Tag == tag) return &variable;
        return nullptr;
    }
};

}
