// What a match changes in the trophies of both players.
#pragma once

class TrophiesData {};
