// What nearly every file includes. Read once where no compiler cache is at work; each file still includes what it needs.
#include <fstream>
#include <map>
#include "engine/animation/animator.hpp"
#include "engine/engine.hpp"
#include "engine/render/render.hpp"
#include "engine/storage/json.hpp"
#include "engine/tween/tween.hpp"
#include "engine/ui/widgets.hpp"
