// The parts of the runtime that game code uses.
#pragma once
#include "engine/runtime/component.hpp"
#include "engine/runtime/scene.hpp"
#include "engine/runtime/scenes.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/task.hpp"
