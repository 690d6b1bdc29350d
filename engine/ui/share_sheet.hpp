// The device's share sheet: the player hands a text or a picture to another program. Until there is a real one, a
// window shows what is handed over and lets him copy it. The game loses the focus meanwhile.
#pragma once
#include <string>

#include "engine/ui/widgets.hpp"

namespace rt {

struct Shared {
  std::string subject, text;
  std::string picture;  // a PNG file; none: a text alone
  std::string title;    // of the list of programs; none: the device's own
};
void share(const Shared& what);

class ShareSheet : public Component {  // data/views/popups/ShareSheet.xml
 public:
  Ref<Rect> sheet;
  Ref<Label> title, text;
  Ref<Picture> picture;
  Ref<Node> copied;
  void Copy();
  void Close();
  SCENE_CLASS(ShareSheet)

 protected:
  void created() override;
  void destroyed() override;
};

}  // namespace rt
