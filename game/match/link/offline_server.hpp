// PalvenorVirtualServer: replaces the game server in matches on one device. It answers each ready message with "both
// are ready" after a second, and provides the opponent. It outlives all scenes.
#pragma once
#include "game/core/event_bus.hpp"
#include "game/pitch/context/innings_game_state.hpp"
#include "records/match/messages.hpp"

namespace game {

struct DeliveryInfoForTutorial {  // content of a ready message
  int ballsFaced = 0, currentTeamScore = 0;
  bool isBatting = false, isOppenentBot = false;
};

class PalvenorVirtualServer : public InningsGameState {
 public:
  static Ref<PalvenorVirtualServer>& instance;

  float waitTime = 1;   // seconds before each answer
  int currentOver = 0;  // overs begun in this innings
  DeliveryInfoForTutorial deliveryInfoForTutorial;
  // From the last message. The score is the target of objective levels.
  int ballsfaced = 0, currentTeamScore = 0;             // promised: ballsfaced is never read
  bool isPlayerBatting = false, isOpponentBot = false;  // promised: isOpponentBot is never read
  // Possible looks of the opponent, one of which is chosen per match.
  std::vector<std::string> opponenetCustomizationSetting;
  std::string currentOpponenetCustomizationSetting;
  std::string opponentTeamConfig, opponentPlayerInfo;
  static bool& playerBowlsFirst;  // in the next match

  enum Message {
    READY_DELIVERY = 4,
    BOTH_READY_DELIVERY = 5,
    DELIVERY_SELECTED = 7,
    SHOT_SELECTED = 8,
    DELIVERY_OUTCOME = 9,
    EMOJI = 100
  };
  void RecieveUserMessage(int code, const std::string& text);
  bool SetReadyDeliveryData(const std::string& text);  // ignores an incomplete text
  void SetReadyDeliveryDataLocally();
  void SendBothReadyDelivery();
  records::BothReady both_ready() const;
  int GetTeamCurrentOverCompleted() const { return currentOver - 1; }
  int GetCurrentTeamBallsFacedInOver() const;
  int GetCurrentTeamScore() const;
  int GetTeamWinningScore() const;
  void HandleOfflineGame(int code, const records::BothReady& score);
  bool IsPlayerBatting() const;
  const std::string& GetOpponenetCustomizationSetting();
  void ConnectVirtualServer();

  // Starts a match against the bot, once per practice game: clears the last match, sets up the opponent and begins the
  // introduction.
  void OnMatchMakingConfomationDoneDoneOfflineMatch();

  void OnInningsStart() override { currentOver = 0; }
  void OnOverStart() override;
  void created() override;

  // ---- promised: the game itself calls none of these
  std::string Get28Data() const;  // both_ready() as text

  SCENE_CLASS(PalvenorVirtualServer)

 private:
  void read_opponent();
  int ready_message_count_ = 0;

  // The bot answers some of the player's emojis.
  void answer_emoji();
  int emoji_pack_ = -1, emoji_count_ = 0, emoji_answered_at_ = 0;
};

class PalvenorVirtualClient : public Component {
 public:
  static Ref<PalvenorVirtualClient>& instance;
  void HandleMatchMakingConfirmation();  // stops input to the practice game
  void created() override {
    if (!instance) instance = this;
  }
  SCENE_CLASS(PalvenorVirtualClient)
};

}  // namespace game
