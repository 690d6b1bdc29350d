// Curved paths: a closed chain of points, joined by cubic curves that are sampled into lists.
#pragma once
#include <string>
#include <vector>

#include "engine/engine.hpp"

namespace game {

struct BezierPoint {
  std::string name;
  Vector3 position;
  std::vector<Vector3> points;      // the curve to the next point, both ends included
  int smoothness = 0;               // samples between the ends
  Vector3 handleBack, handleFront;  // offsets that shape the incoming and the outgoing curve

  BezierPoint() = default;
  BezierPoint(Vector3 pos, Vector3 handleB, Vector3 handleF, int iter, std::string name)
      : name(std::move(name)), position(pos), smoothness(iter), handleBack(handleB), handleFront(handleF) {}
  void IterateBezierPoints(const BezierPoint& next);
  static Vector3 CalculateBezier(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t);
};

struct BezierChain : Component {
  bool enablePath = false;
  void Generate(int index);  // samples the two curves that meet at this point again
  static int Mod(int a, int b);

 private:
  virtual std::vector<BezierPoint>& chain() = 0;
};

struct BezierPath : BezierChain {
  std::vector<BezierPoint> bezierPoints;
  SCENE_CLASS(BezierPath)

 private:
  std::vector<BezierPoint>& chain() override { return bezierPoints; }
};

struct BezierPathBowling : BezierChain {
  std::vector<BezierPoint> bezierPointsBowling;
  SCENE_CLASS(BezierPathBowling)

 private:
  std::vector<BezierPoint>& chain() override { return bezierPointsBowling; }
};

}  // namespace game
