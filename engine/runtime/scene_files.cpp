#include <algorithm>

#include "engine/runtime/scene_attributes.hpp"
#include "engine/runtime/scene_source.hpp"
#include "engine/runtime/scenes.hpp"
#include "engine/storage/files.hpp"

namespace rt {

void Document::parse() {
  if (auto result = xml.load_buffer(text.data(), text.size()); !result)
    error = location(result.offset) + result.description();
  struct ReferenceFinder : pugi::xml_tree_walker {
    std::vector<std::string>& files;
    explicit ReferenceFinder(std::vector<std::string>& found) : files(found) {}
    bool for_each(pugi::xml_node& element) override {
      for (const char* reference : {"file", "template"})
        if (const auto path = element.attribute(reference)) files.emplace_back(path.value());
      return true;
    }
  } walker(referenced_files);
  xml.traverse(walker);
}
std::string Document::location(std::ptrdiff_t offset) const {
  return name + ":" +
         std::to_string(1 + std::count(text.begin(),
                                       text.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(text)), '\n')) +
         ": ";
}

namespace {
std::map<std::string, std::shared_ptr<Document>>& documents() {
  static std::map<std::string, std::shared_ptr<Document>> all;
  return all;
}
}  // namespace

std::shared_ptr<Document> open_document(const std::string& path) {
  auto& cached = documents()[path];
  if (cached) return cached;
  auto text = read_whole_file(path.ends_with(".xml") ? path : installed_path("data/" + path + ".xml"));
  if (!text) return {};
  cached = std::make_shared<Document>();
  cached->name = path;
  cached->text = *std::move(text);
  cached->parse();
  return cached;
}

bool load_next_reference(const Document& document) {
  for (auto& path : document.referenced_files) {
    const auto cached = documents().find(path);
    if (cached == documents().end()) {
      open_document(path);
      return true;
    }
    if (cached->second && load_next_reference(*cached->second)) return true;
  }
  return false;
}

void clear_scene_file_cache() {
  std::erase_if(documents(), [](auto& known) { return known.first.starts_with("scenes/"); });
}

// ---- what a scene will need

static bool collect_attribute_values(const std::string& file, const char* attribute, std::string_view hidden_name,
                                     std::set<std::string>& names) {
  const auto found = documents().find(file);
  if (found == documents().end()) return false;
  if (!found->second) return true;  // there is no such file
  const auto search = [&](auto& self, pugi::xml_node element) -> bool {
    const std::string_view name = element.attribute("name").value();
    if (!element.attribute("active").as_bool(true) && name != hidden_name) return true;
    if (const auto value = element.attribute(attribute)) names.emplace(value.value());
    for (const char* needed : {"file", "template"})
      if (const auto path = element.attribute(needed);
          path && !collect_attribute_values(path.value(), attribute, hidden_name, names))
        return false;
    return std::ranges::all_of(element.children(), [&](pugi::xml_node child) { return self(self, child); });
  };
  return search(search, found->second->xml.document_element());
}

std::optional<std::set<std::string>> attribute_values_in(const std::string& file, const char* attribute,
                                                         std::string_view hidden_name) {
  std::set<std::string> names;
  if (!collect_attribute_values(file, attribute, hidden_name, names)) return {};
  names.erase("");
  return names;
}

}  // namespace rt
