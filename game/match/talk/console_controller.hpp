// Shows the log of the voice service, with an input line for commands.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/text_field.hpp"

namespace game {

class CommandProcessor;

class ConsoleController : public Component {
 public:
  Ref<Label> OutText;
  Ref<TextField> InField;
  void SubmitText();
  void UpdateLog(const std::vector<std::string>& log);
  SCENE_CLASS(ConsoleController)

 protected:
  void started() override;

 private:
  Ref<CommandProcessor> _console;
};

}  // namespace game
