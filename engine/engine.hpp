// All that game code includes of the engine. No header behind it knows a renderer, XML, JSON or a network.
#pragma once
#include "engine/runtime/errors.hpp"
#include "engine/runtime/random.hpp"
#include "engine/runtime/rt.hpp"
#include "engine/runtime/text.hpp"
#include "engine/runtime/values.hpp"

namespace game {
using namespace rt;  // only game code sees the engine's names without a prefix
}
