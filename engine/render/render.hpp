// The parts of the renderer that game code uses.
#pragma once
#include "engine/render/camera.hpp"
#include "engine/render/effects.hpp"
#include "engine/render/light.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/render/volume.hpp"
