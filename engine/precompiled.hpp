// What every file of every program reads: see kind() in CMakeLists.txt.
#include <fstream>
#include <functional>
#include <map>
#include <set>
#include <sstream>

#include "engine/engine.hpp"
