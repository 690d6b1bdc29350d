// All that game code needs to be seen.
#pragma once
#include "engine/render/camera.hpp"
#include "engine/render/effects.hpp"
#include "engine/render/light.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/render/volume.hpp"
