// Errors of the voice chat: at most five short notes. A touch removes a note.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class ErrorEntry : public Component {
 public:
  Ref<Label> message;
  SCENE_CLASS(ErrorEntry)

 protected:
  void created() override;

 private:
  void pressed();
};

class ErrorManager : public Component {
 public:
  static Ref<ErrorManager>& instance;
  static constexpr std::size_t MaxErrors = 5;
  Template entry;
  std::vector<Ref<ErrorEntry>> ErrorObjectList;  // the newest first

  void CreateError(const std::string& errorMessage);
  void RemoveError(const Ref<ErrorEntry>& note);

  SCENE_CLASS(ErrorManager)

 protected:
  void created() override;

 private:
  void arrange();
};

}  // namespace game
