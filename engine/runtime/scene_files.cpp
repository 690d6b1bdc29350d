#include <algorithm>

#include "engine/runtime/named_in.hpp"
#include "engine/runtime/scene_source.hpp"
#include "engine/runtime/scenes.hpp"
#include "engine/storage/files.hpp"

namespace rt {

void Document::parse() {
  if (auto result = xml.load_buffer(text.data(), text.size()); !result)
    error = place(result.offset) + result.description();
  struct Needs : pugi::xml_tree_walker {
    std::vector<std::string>& files;
    explicit Needs(std::vector<std::string>& all) : files(all) {}
    bool for_each(pugi::xml_node& at) override {
      for (const char* name : {"file", "template"})
        if (const auto path = at.attribute(name)) files.emplace_back(path.value());
      return true;
    }
  } walker(needs);
  xml.traverse(walker);
}
std::string Document::place(std::ptrdiff_t offset) const {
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
  auto& known = documents()[path];
  if (known) return known;
  auto text = read_whole_file(path.ends_with(".xml") ? path : shipped("data/" + path + ".xml"));
  if (!text) return {};
  known = std::make_shared<Document>();
  known->name = path, known->text = *std::move(text);
  known->parse();
  return known;
}

bool read_ahead(const Document& document) {
  for (auto& path : document.needs) {
    const auto known = documents().find(path);
    if (known == documents().end()) return open_document(path), true;
    if (known->second && read_ahead(*known->second)) return true;
  }
  return false;
}

void forget_scene_files() {
  std::erase_if(documents(), [](auto& known) { return known.first.starts_with("scenes/"); });
}

// ---- what a scene will need

static bool collect(const std::string& file, const char* attribute, std::string_view also,
                    std::set<std::string>& names) {
  const auto found = documents().find(file);
  if (found == documents().end()) return false;
  if (!found->second) return true;  // there is no such file
  const auto look = [&](auto& self, pugi::xml_node at) -> bool {
    const std::string_view name = at.attribute("name").value();
    if (!at.attribute("active").as_bool(true) && name != also) return true;
    if (const auto said = at.attribute(attribute)) names.emplace(said.value());
    for (const char* needed : {"file", "template"})
      if (const auto path = at.attribute(needed); path && !collect(path.value(), attribute, also, names)) return false;
    return std::ranges::all_of(at.children(), [&](pugi::xml_node child) { return self(self, child); });
  };
  return look(look, found->second->xml.document_element());
}

std::optional<std::set<std::string>> named_in(const std::string& file, const char* attribute, std::string_view also) {
  std::set<std::string> names;
  if (!collect(file, attribute, also, names)) return {};
  names.erase("");
  return names;
}

}  // namespace rt
