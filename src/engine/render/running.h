// Every running component of a class, in the order in which they began to run.
#pragma once

#include <algorithm>
#include <vector>

namespace engine
{

template <class T>
class Running
{
public:
    static const std::vector<T*>& All() { return list; }
    static void Add(T& component) { list.push_back(&component); }
    static void Remove(T& component) { std::erase(list, &component); }

private:
    inline static std::vector<T*> list;
};

}
