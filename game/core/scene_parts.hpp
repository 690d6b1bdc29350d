// Small components that scenes are built from.
#pragma once
#include <string>
#include <vector>

#include "engine/engine.hpp"

namespace game {

struct GenericList {  // fields of a message
  std::vector<std::string> Message;
  GenericList() = default;
  explicit GenericList(std::vector<std::string> fields) : Message(std::move(fields)) {}
};

struct PV_SpineHolder {  // animations of the delivery cards, by type of delivery
  std::vector<std::string> spinePVAssests;
  SCENE_RECORD(spinePVAssests)
};

class Rotate : public Component {  // spins around the vertical axis
 public:
  Vector3 angle;
  SCENE_CLASS(Rotate)

 protected:
  void started() override { angle = node().euler(); }
  void update() override {
    angle.y += float(now().delta) * 100;
    node().euler(angle);
  }
};

class RotateObj : public Component {  // rolls at 500 degrees per second, whatever the scene says
 public:
  float angle = 500;
  Vector3 axis{0, 0, -1};
  SCENE_CLASS(RotateObj)

 protected:
  void update() override { node().rotation(Quaternion::around(axis, angle * float(now().delta)) * node().rotation()); }
};

class RotationBlocker : public Component {  // keeps its direction while its parent turns
 public:
  SCENE_CLASS(RotationBlocker)

 protected:
  void started() override { initialRotation = node().rotation(); }
  void late_update() override { node().rotation(initialRotation); }

 private:
  Quaternion initialRotation;
};

class DestroyObj : public Component {
 public:
  void DestroySelf() { node().destroy(); }
  SCENE_CLASS(DestroyObj)
};

}  // namespace game
