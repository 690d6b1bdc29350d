// The game's tables (data/tables), as game code reads them.
#pragma once
#include "engine/engine.hpp"
#include "engine/storage/table.hpp"
