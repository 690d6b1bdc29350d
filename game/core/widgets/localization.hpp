// The menu's fixed captions in the player's language. A label whose node has a UiLocalize shows the text of its key;
// texts from code stay English. The table is data/settings/LocalizedData.json.
#pragma once
#include "engine/engine.hpp"
#include "engine/storage/json.hpp"
#include "engine/ui/text_field.hpp"

namespace game {

struct LanguageSetting {
  static std::string& currentLanuageName;
  static int CurrentLanguage();  // 0 English, 1 Hindi, 2 Chinese
  static void CurrentLanguage(int language);
};

struct Localization {
  static std::string& jsonString;
  static std::optional<Json>& localizedData;

  static void ParseLocalizationFile();
  static std::optional<std::string> SET(const std::string& key);  // none until the table is loaded
  static std::string FindData(const Json& table, const std::string& key, const std::string& language);
  static void CheckLanguageSetting();  // an unknown language changes nothing
  static void SetLanguage(int language);
};

class UiLocalize : public Component {
 public:
  std::string key;
  void ReLocalizeData() const;
  SCENE_CLASS(UiLocalize)

 protected:
  void enabled() override { ReLocalizeData(); }
};

class LanguageColumn : public Component {  // shows all texts of one language, for checking them
 public:
  std::string language;
  SCENE_CLASS(LanguageColumn)

 protected:
  void started() override;
};

class LanguageSelection : public Component {
 public:
  Ref<DropDown> dropDown;
  std::vector<Ref<UiLocalize>> uilocalizes;  // visible while the language changes; others follow when they are enabled
  void OnCLiCKLanguageSelect();
  SCENE_CLASS(LanguageSelection)

 protected:
  void created() override { dropDown->changed += {this, &LanguageSelection::OnCLiCKLanguageSelect}; }
  void enabled() override { dropDown->set(LanguageSetting::CurrentLanguage()); }
};

}  // namespace game
