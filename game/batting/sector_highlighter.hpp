// After a shot into a wrong sector: that sector in red on the field, then the right ones in green.
#pragma once
#include "engine/engine.hpp"

class SectorHighlighter : public Component {
 public:
  std::vector<Ref<Node>> sectorObjects;  // by sector, 0 to 9

  void EventOnSectorMissmatch(int sector);
  Ref<Node> GetSectorObject(int index) const;  // the nearest one for an index without its own

  SCENE_CLASS(SectorHighlighter, sectorObjects)

 protected:
  void enabled() override;

 private:
  Routine UpdateWrongBattingSectors(int sector);
  void hide_all();
};
