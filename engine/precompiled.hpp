// Read once where no compiler cache is at work. Only what every file includes anyway: it must add no names to any.
#include <fstream>
#include <functional>
#include <map>
#include <set>
#include <sstream>

#include "engine/engine.hpp"
