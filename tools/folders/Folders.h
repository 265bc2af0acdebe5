#pragma once

#include <string>

// Where this checkout and its build stand: for tests, benchmarks and the stand-in, which read files of theirs. In one
// place, because a path in a compile command makes the cache useless for every other checkout.
std::string InSource(const std::string& path); // InSource("content/maps")
std::string InBuild(const std::string& path);
