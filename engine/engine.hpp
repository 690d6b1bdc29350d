// All that game code includes of the engine. No header behind it knows a renderer, XML, JSON or a network.
#pragma once
#include "engine/runtime/rt.hpp"

using namespace rt;
