#include "game/pitch/ball/throw_to_keeper.hpp"

#include "game/pitch/ball/throw_view.hpp"

namespace game {

SCENE_FIELDS(Ball4_M, ball4Curve, currentBallcurveIndex, smoothnessBetweenBouncePoints, ball3, ball4_C)

void Ball4_M::Init(Ref<Ball4_C> view) {
  ball4_C = view;
  InitializeController();
}

void Ball4_M::InitializeController() { ball4_C->Init(this, ball3); }

void Ball4_M::StartBall4Animation(Vector3 release, Ref<Object>) {
  ball4_C->SetCurrentThrowDuration(release, wicketKeeperHandPosition);
  Ball4_Trajactory(release, wicketKeeperHandPosition);
}

void Ball4_M::Ball4_Trajactory(Vector3 start, Vector3 end) {
  feilderball = {2, end, start};
  GeneratePath();
  ball4_C->StartBall4_Animation(ballPathArray, start);
}

void Ball4_M::GetCurrentBallcurveIndex(float distance) {
  const float first = ball4Curve.at(0).sector, second = ball4Curve.at(1).sector;
  if (distance < first) currentBallcurveIndex = 0;
  else if (distance > first && distance > second) currentBallcurveIndex = 1;
  else if (distance == first && distance > second) currentBallcurveIndex = 2;
}

void Ball4_M::ResetPath(int count) {
  ballPathArray.clear();
  bouncePointList.assign(std::size_t(count), {});
}

void Ball4_M::CalculateBouncePositions(const FeilderBall& ball) {
  const int last = ball.numberOfBounce - 1;
  const auto& shares = currentTrajectory.bounceDistribution;
  ResetPath(ball.numberOfBounce);
  AssignPoints({ball.startPosition, smoothnessBetweenBouncePoints, {}}, 0);
  for (int i = 1; i < last; ++i)
    AssignPoints({GetPoint(ball.startPosition, ball.destinationPoint, shares.at(i - 1)),
                  int(shares.at(last - 1 - i) * float(smoothnessBetweenBouncePoints)),
                  {}},
                 i);
  AssignPoints({ball.destinationPoint, 0, {}}, last);
  CalculateCurveControl();
}

void Ball4_M::CalculateCurveControl() {
  const Ball4Curve& curve = ball4Curve.at(std::size_t(currentBallcurveIndex));
  float height = feilderball.startPosition.y + curve.curveHeightCorrection;
  for (std::size_t i = 0; i + 1 < bouncePointList.size(); ++i) {
    if (i > 0) height *= currentTrajectory.heightDamping;
    const Vector3 from = bouncePointList[i].position, to = bouncePointList[i + 1].position;
    const Vector3 top = from + (to - from) / curve.curvePeakPosition;
    bouncePointList[i].curveControl = {top.x, height, top.z};
  }
}

Vector3 Ball4_M::CalculateQuadraticBezierPoint(float t, Vector3 p0, Vector3 p1, Vector3 p2) {
  return lerp(lerp(p0, p1, t), lerp(p1, p2, t), t);
}

void Ball4_M::GeneratePath() {
  CalculateBouncePositions(feilderball);
  for (std::size_t i = 0; i + 1 < bouncePointList.size(); ++i) {
    const auto& from = bouncePointList[i];
    const int steps = std::max(1, from.smoothness);
    for (int step = 0; step <= steps; ++step) {
      const Vector3 point = CalculateQuadraticBezierPoint(float(step) / float(steps), from.position, from.curveControl,
                                                          bouncePointList[i + 1].position);
      if (!std::ranges::count(ballPathArray, point)) ballPathArray.push_back(point);
    }
  }
}

void Ball4_M::ResetAnimOnInningsStart() {
  if (ball4_C) ball4_C->ResetAnimOnInningsStart();
}

}  // namespace game
