// The ranks of all players by trophies, from the master server. The last list that the player saw is stored, so that
// the next one can show how the player's rank changed.
#pragma once
#include "engine/engine.hpp"
#include "engine/storage/json.hpp"

namespace records {
struct ProtoLeaderboard;
}

namespace game {

class Leaderboard_C;

struct ReceivedStat {
  std::string rID, rank, name, country, trophies, numberOfMatchPlayed, emblem, jersey, playerxplevel;
  JSON_FIELDS(rID, rank, name, country, trophies, numberOfMatchPlayed, emblem, jersey, playerxplevel)
  static ReceivedStat from_record(const records::ProtoLeaderboard& row);
  int rank_number() const;  // 0: unknown
  bool in_top() const { return rank_number() >= 1 && rank_number() <= 3; }
};
struct ReceivedItem {
  ReceivedStat myRank;
  std::vector<ReceivedStat> topRanks, arroundMeRank;
  JSON_FIELDS(myRank, topRanks, arroundMeRank)
};

// A player's title on the leaderboard, for levels from 1: "BEGINNER" to "CRICKET GOD". Empty beyond the last one.
std::optional<std::string> player_skill(int level);

class Leaderboard_M : public Component {
 public:
  Ref<Leaderboard_C> view;

  void Openleaderboard();
  Task<> show_ranks(ReceivedItem ranks);  // shows the stored list first, then this one
  static void EventLeaderboardClose() {}
  const std::optional<ReceivedItem>& GetRecivedItem() const { return receivedItems; }
  const std::optional<ReceivedItem>& GetOldItem() const { return oldItems; }
  void SaveLeaderboardToFile() const;  // call when the player has seen the whole animation
  SCENE_CLASS(Leaderboard_M)

 protected:
  void enabled() override { retry(); }

 private:
  Task<> RequestLeaderboardData();
  void retry();
  void OnSuccessfullRequest();
  static std::string file_name();
  static Task<std::optional<ReceivedItem>> read_stored_ranks();
  bool requestLeaderboardIsRunning = false, is_error_shown_ = false;
  std::optional<ReceivedItem> receivedItems, oldItems;
};

}  // namespace game
