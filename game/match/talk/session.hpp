// Players who walk around together on a small ground. One is the host, and the others join at the host's address. Each
// player moves a figure with the arrow keys, and the host forwards all positions.
#pragma once
#include <map>
#include <memory>

#include "engine/engine.hpp"
#include "engine/net/net.hpp"

namespace game {

enum class PlayerSpawnMethod { Random, RoundRobin };

class Session : public Component {
 public:
  std::string networkAddress;
  int port = 47029;  // 0: the host uses any free port
  PlayerSpawnMethod playerSpawnMethod = PlayerSpawnMethod::Random;
  std::vector<Ref<Node>> places;  // where players start
  Ref<Node> map;
  Template mark;    // marks a player on the map
  float scale = 1;  // map units per metre

  void StartHost();  // listens at the address given by --listen
  void StartClient();
  void StopHost();
  void StopClient();
  Ref<Node> own_figure() const;  // null until the host has accepted the player
  void stand_at(float x, float z);
  SCENE_CLASS(Session)

 protected:
  virtual std::string own_name() const { return ""; }
  virtual void OnServerConnect() {}  // also for the host, which is a client too
  virtual void OnStopHost() {}
  virtual void OnStartClient() {}
  virtual void OnClientConnect() {}
  virtual void OnClientDisconnect() { leave(); }
  void update() override;
  void destroyed() override { leave(); }

 private:
  struct PlayerReport;
  struct Figure {
    Ref<Node> body, mark;
  };
  PlayerReport start_report(int player) const;
  void accept(net::Link link);
  void apply(const PlayerReport& report);
  void send_to_guests(const PlayerReport& report);
  void leave();
  std::unique_ptr<net::Listener> listener_;
  std::map<int, net::Link> guests_;
  int last_player_ = 0;
  net::Link host_;
  std::map<int, Figure> figures_;
  int own_player_ = 0;  // the player's number; 0: not accepted yet
  double next_report_at_ = 0;
};

}  // namespace game
