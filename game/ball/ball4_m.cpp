#include "game/ball/ball4_m.hpp"

#include "game/ball/ball4_c.hpp"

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

void Ball4_M::CalculateBouncePositions(const FeilderBall& ball) {
  const int count = ball.numberOfBounce;
  const auto& shares = currentTrajectory.bounceDistribution;
  bouncePointList.assign(std::size_t(count), {});
  for (int i = 0; i < count; ++i) {
    auto& bounce = bouncePointList[i];
    if (i == 0) bounce = {ball.startPosition, smoothnessBetweenBouncePoints, {}};
    else if (i == count - 1) bounce = {ball.destinationPoint, 0, {}};
    else
      bounce = {lerp(ball.startPosition, ball.destinationPoint, shares.at(i - 1)),
                int(shares.at(count - 2 - i) * smoothnessBetweenBouncePoints),
                {}};
  }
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

void Ball4_M::GeneratePath() {
  CalculateBouncePositions(feilderball);
  ballPathArray.clear();
  for (std::size_t i = 0; i + 1 < bouncePointList.size(); ++i) {
    const auto& from = bouncePointList[i];
    const int steps = std::max(1, from.smoothness);
    for (int step = 0; step <= steps; ++step) {
      const float t = float(step) / float(steps);
      const Vector3 point = lerp(lerp(from.position, from.curveControl, t),
                                 lerp(from.curveControl, bouncePointList[i + 1].position, t), t);
      if (!std::ranges::count(ballPathArray, point)) ballPathArray.push_back(point);
    }
  }
}

void Ball4_M::ResetAnimOnInningsStart() {
  if (ball4_C) ball4_C->ResetAnimOnInningsStart();
}
