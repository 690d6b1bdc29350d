// A player's friends: what the master server says of them, as the game keeps it.
#pragma once
#include "records/social.hpp"

using records::Friend, records::FriendList;
