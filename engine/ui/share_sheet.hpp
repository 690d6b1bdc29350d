// The device's share sheet: the player passes a text or a picture to another program. Until there is a real one, a
// window shows the content and lets the player copy it. The game loses the focus meanwhile.
#pragma once
#include <string>

#include "engine/ui/widgets.hpp"

namespace rt {

struct SharedContent {
  std::string subject, text;
  std::string picture;  // a PNG file; empty: text only
  std::string title;    // of the list of programs; empty: the device's own
  std::string advice;   // for whoever gets the text, and copied with it
};
void share(const SharedContent& content);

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
