// After a shot into a wrong sector, shows that sector in red with a cross on the field, then the right ones in green
// with arrows.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/render.hpp"
#include "engine/tween/tween.hpp"

namespace game {

class SectorHighlighter : public Component {
 public:
  std::vector<Ref<MeshRenderer>> sectorObjects;  // by sector, 0 to 9

  virtual void EventOnSectorMissmatch(const int& sector);
  // With an arrow, or another sign of tools/art/ground.py. A sector without its own object uses the nearest one.
  void show(int sector, Color color, const char* sign = "");
  void hide_all();

  SCENE_CLASS(SectorHighlighter)

 protected:
  void enabled() override;

  void HighLightWrongSector(int sector);
  Ref<MeshRenderer> GetSectorObject(int sector) const;
  static constexpr Color wrong_color{0.9843137f, 0.2627f, 0.2705882f}, right_color{0.6235294f, 0.8352941f, 0.2156863f};

 private:
  Routine UpdateWrongBattingSectors(int sector);
  Routine UpdateRightBattingSector();
};

}  // namespace game
