// Players who walk about together on a small ground: one is the host, the others join him at his address. Each moves
// his own figure with the arrow keys; the host passes on where everybody is.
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
  int port = 47029;  // 0: the host takes any
  PlayerSpawnMethod playerSpawnMethod = PlayerSpawnMethod::Random;
  std::vector<Ref<Node>> places;  // where players begin
  Ref<Node> map;
  Template mark;    // of a player on it
  float scale = 1;  // units of the map a metre

  void StartHost();  // others reach him where --listen says
  void StartClient();
  void StopHost();
  void StopClient();
  Ref<Node> own_figure() const;  // none before he was let in
  void stand_at(float x, float z);
  SCENE_CLASS(Session)

 protected:
  virtual std::string own_name() const { return ""; }
  virtual void OnServerConnect() {}  // the host himself is a client, too
  virtual void OnStopHost() {}
  virtual void OnStartClient() {}
  virtual void OnClientConnect() {}
  virtual void OnClientDisconnect() { leave(); }
  void update() override;
  void destroyed() override { leave(); }

 private:
  struct News;
  struct Figure {
    Ref<Node> body, mark;
  };
  News place_for(int player) const;
  void accept(net::Link link);
  void take(const News& news);
  void tell_guests(const News& news);
  void leave();
  std::unique_ptr<net::Listener> listener_;
  std::map<int, net::Link> guests_;
  int last_player_ = 0;
  net::Link host_;
  std::map<int, Figure> figures_;
  int own_ = 0;  // his number; 0: not let in
  double due_ = 0;
};

}  // namespace game
