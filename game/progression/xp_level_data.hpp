// Experience and what it unlocks.
#pragma once

class XpLevelData {};
