// Balls: where they pitch, meet the bat and end.
#include <fstream>
#include <set>

#include "game/ball/all_coordinates.hpp"
#include "game/ball/ball2_data.hpp"
#include "game/ball/ball3_data2.hpp"
#include "game/bowling/all_deliveries2.hpp"
#include "game/bowling/bowler_strength_weakness_manager.hpp"
#include "game/bowling/delivery_data.hpp"
#include "game/bowling/delivery_type.hpp"
#include "game/bowling/swipe_to_bpc_mapping.hpp"
#include "game/core/palvenor_config.hpp"
#include "game/match/rules/match_context.hpp"
#include "tools/rules/rules.hpp"

namespace {

Vector3 contact_of_selected(bool right_handed) {
  return AllCoordinates::cpDictionary.at(AllDeliveries2::GetSelectedDelivery().GetCpNumber())
      .GetCorrectedCpCoordsBasedOnBatsmanType(right_handed);
}

void ball(const Arguments& a) {
  const bool right_handed = !a.has("left");
  the_match().right_handed = right_handed;
  const std::string& key = a.word(0);
  AllDeliveries2::SetRightySelectedDelivery(DeliveryKey::read(key) ? key
                                                                   : SwipeToBpcMapping::GetBpcKeyForDelivery(key));
  print({{"delivery", AllDeliveries2::GetDeliveryKey()},
         {"name", DeliveryType::name(DeliveryType::GetInvertedDeliveryType(AllDeliveries2::GetDeliveryType()))},
         {"pitch", rounded(AllDeliveries2::GetLengthIndicatorBasedOnBpcLineAndLength())},
         {"contact", rounded(contact_of_selected(right_handed))},
         {"keeper", rounded(AllDeliveries2::GetKeeperPointBasedOnBatsmanType(right_handed))},
         {"stump", AllDeliveries2::GetStumpIndexBasedOnBatsmanType(right_handed)},
         {"clip", AllDeliveries2::GetDt_Rp_LineLength()}});
}
const bool has_ball = rule("ball", "SWIPE|DELIVERY [--left]", "what a swipe such as 0_1_61 bowls", ball);

// ---- all of them

struct Farthest {  // distances that should be 0, in metres
  float distance = 0;
  std::string key;
  void note(Vector3 a, Vector3 b, const std::string& of) {
    if (length(a - b) > distance) distance = length(a - b), key = of;
  }
};

void check() {
  auto& swipes = SwipeToBpcMapping::swipeToBpcDictionary();
  auto& data = DeliveryData::asset();
  auto& clips = Ball2Data::asset();
  int no_record = 0, no_clip = 0, not_itself = 0;
  std::set<std::string> balls;
  Farthest marker, contact, keeper;
  for (auto& [swipe, delivery] : swipes) {
    balls.insert(delivery);
    if (!data.has_record(delivery)) {
      ++no_record;
      continue;
    }
    AllDeliveries2::SetRightySelectedDelivery(delivery);
    const auto clip = clips.animIndex.find(AllDeliveries2::GetDt_Rp_LineLength());
    if (clip == clips.animIndex.end()) {
      ++no_clip;
      continue;
    }
    not_itself += clip->first != swipe;
    const Ball2Flight& flight = clips.flights[clip->second];
    Vector3 bounce = flight.at(flight.bounce_frame());
    marker.note({bounce.x, 0, bounce.z}, AllDeliveries2::GetLengthIndicatorBasedOnBpcLineAndLength(), swipe);
    contact.note(flight.at(Ball2Flight::contact_frame), contact_of_selected(true), swipe);
    keeper.note(flight.at(flight.keeper_frame), AllDeliveries2::GetKeeperPoint(), swipe);
  }
  int listed_without_record = 0, record_without_clip = 0;
  for (auto& key : data.availableDeliveryKeys) {
    if (!data.has_record(key)) {
      ++listed_without_record;
      continue;
    }
    AllDeliveries2::SetRightySelectedDelivery(key);
    record_without_clip += !clips.animIndex.contains(AllDeliveries2::GetDt_Rp_LineLength());
  }
  const int faults = no_record + no_clip + not_itself + listed_without_record + record_without_clip;
  print({{"swipes", swipes.size()},
         {"balls", balls.size()},
         {"records", data.allDeliveriesFile.size()},
         {"clips", clips.animList.size()},
         {"no_record", no_record + listed_without_record},
         {"no_clip", no_clip + record_without_clip},
         {"other_clip", not_itself}});
  print({{"marker_to_bounce", marker.distance},
         {"contact_table_to_clip", contact.distance},
         {"keeper_point_to_clip", keeper.distance}});
  if (faults || marker.distance > 0 || contact.distance > 0 || keeper.distance > 0 || balls.size() != 1392) fail();
}

// From above (the bowler on top) and from the side, for a right-hander and a left-hander.
void picture(int type, const std::string& file) {
  std::ofstream svg(file);
  constexpr int panel = 330, height = 1000;
  constexpr float scale = 60;
  const char* colours[] = {"#d33", "#e80", "#2a2", "#26d"};  // from full to short
  svg << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" << panel * 4 << "\" height=\"" << height * 2 << "\">"
      << "<rect width=\"100%\" height=\"100%\" fill=\"#fff\"/>\n";
  int at = 0;
  for (int release_point : {1, 2})
    for (bool left_handed : {false, true}) {
      const float middle = panel * (at + 0.5f), foot = 600;  // of the batsman's wicket
      auto line = [&](float x1, float y1, float x2, float y2, const char* colour, float width) {
        svg << "<line x1=\"" << x1 << "\" y1=\"" << y1 << "\" x2=\"" << x2 << "\" y2=\"" << y2 << "\" stroke=\""
            << colour << "\" stroke-width=\"" << width << "\"/>\n";
      };
      svg << "<text x=\"" << panel * at + 8 << "\" y=\"22\" font-size=\"18\">" << type << "_" << release_point
          << (left_handed ? " to a left-hander" : " to a right-hander") << "</text>\n";
      line(middle - 0.114f * scale * 2, foot, middle + 0.114f * scale * 2, foot, "#000", 5);
      const float side = height + 60 + at * 230 + 180;  // ground of the side view
      line(20, side, panel * 4 - 20, side, "#888", 1);
      int row = 0;
      for (char code : {'7', '1', '3', '5'}) {
        for (char line_code = '1'; line_code <= '6'; ++line_code) {
          const std::string key = std::to_string(type) + "_" + std::to_string(release_point) + "_" + line_code + code;
          const Ball2Flight& flight = Ball2Data::asset().flights[Ball2Data::asset().GetBall2AnimClipIndex(key)];
          Vector3 before = flight.at(0);
          for (int frame = 1; frame <= flight.keeper_frame; ++frame) {
            const Vector3 now = flight.at(frame);
            const float hand = left_handed ? -1 : 1;
            // x is drawn twice as wide as the pitch is long; seen from the bowler's end, +x lies to the left
            if (now.z > -5)
              line(middle - before.x * hand * scale * 2, foot - before.z * 42, middle - now.x * hand * scale * 2,
                   foot - now.z * 42, colours[row], 1);
            line(300 + (13.5f - before.z) * 42, side - before.y * scale, 300 + (13.5f - now.z) * 42,
                 side - now.y * scale, colours[row], 0.7f);
            before = now;
          }
          const Vector3 bounce = flight.at(flight.bounce_frame());
          svg << "<circle cx=\"" << middle - bounce.x * (left_handed ? -1 : 1) * scale * 2 << "\" cy=\""
              << foot - bounce.z * 42 << "\" r=\"3\" fill=\"" << colours[row] << "\"/>\n";
        }
        ++row;
      }
      ++at;
    }
  svg << "</svg>\n";
  print({{"written", file}});
}

void balls(const Arguments& a) {
  if (a.has("picture")) picture(a.number("picture", 0), a.text("to", "balls.svg"));
  else check();
}
const bool has_balls = rule("balls", "--check | --picture TYPE [--to FILE.svg]",
                            "whether every ball fits together; how a type flies", balls);

void speed(const Arguments& a) {
  using Bowler = BowlerStrengthWeaknessManager;
  for (bool right_handed : {true, false}) {
    Json::List overs;
    for (int over = 0; over < 3; ++over) {
      Bowler::SetCanIncreaseBall2Speed(a.number(0), right_handed, over);
      overs.push_back(Bowler::GetSpeedFactor());
    }
    print({{"bowler", a.number(0)}, {"to", right_handed ? "right-hander" : "left-hander"}, {"by_over", overs}});
  }
}
const bool has_speed = rule("speed", "BOWLER", "when he bowls quicker or slower", speed);

const bool facts = table_facts("deliveries",
                               []() -> Json::Members {
                                 return {{"swipes", SwipeToBpcMapping::swipeToBpcDictionary().size()},
                                         {"records", DeliveryData::asset().allDeliveriesFile.size()},
                                         {"clips", Ball2Data::asset().animList.size()},
                                         {"lines", DeliveryData::asset().lineXCoords.size()},
                                         {"lengths", DeliveryData::asset().lengthZCoords.size()},
                                         {"bowler_types", DeliveryType::deliveryTypeBasedOnBowlerType().size()}};
                               }) &&
                   table_facts("geometry",
                               []() -> Json::Members {
                                 return {{"release_points", AllCoordinates::releasePointsDictionary.size()},
                                         {"contact_points", AllCoordinates::cpDictionary.size()},
                                         {"bounce_points", AllCoordinates::bpDictionary.size()}};
                               }) &&
                   table_facts("struck_ball_paths", []() -> Json::Members {
                     std::size_t points = 0;
                     for (auto& path : Ball3Data2::ball3AnimationsPoints2()) points += path.points.size();
                     return {{"paths", Ball3Data2::ball3AnimationsPoints2().size()}, {"points", points}};
                   });

}  // namespace
