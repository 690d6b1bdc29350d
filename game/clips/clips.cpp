#include "game/clips/clips.hpp"
#include <algorithm>
#include <map>

namespace clips {
namespace {

struct Entry {
  std::string name;
  std::function<ClipPtr()> make;
};
std::map<std::string, std::vector<Entry>, std::less<>>& all() {
  static std::map<std::string, std::vector<Entry>, std::less<>> all;
  return all;
}

bool bank(const std::string& name, std::vector<Entry> entries) {
  auto& known = all()[name] = std::move(entries);
  return clip_bank(name, [&known](std::string_view wanted) {
    auto entry = std::ranges::find(known, wanted, &Entry::name);
    return entry == known.end() ? ClipPtr() : entry->make();
  });
}

Entry still(std::string name, float seconds) { return {name, [=] { return still_clip(name, seconds); }}; }
Entry run_up(std::string name) {
  return {name, [=] {
            auto clip = std::make_shared<Clip>(name, 151, std::vector<ClipEvent>{{4, "RunupSound"}, {72, "PauseMethod"}, {90, "BallRelease"}, {150, "RunupEnd"}});
            clip->length = 5.33f;
            return clip;
          }};
}
std::vector<Entry> numbered(std::string before, int from, int to, float seconds, std::vector<Entry> more) {
  for (int i = from; i <= to; ++i) more.push_back(still(before + std::to_string(i), seconds));
  return more;
}
std::vector<Entry> batting() {
  auto entries = numbered("shot ", 0, 719, 1.6f, {still("stance", 2), still("return", 1), still("missed", 1.5f), still("out", 2.5f), still("run start", .4f), still("run", .467f),
       still("ground stop", .31f), still("turn back", .5f), still("run completed", .5f), still("step left", .3f), still("step right", .3f), still("victory", 4), still("defeat", 4)});
  for (int i = 0; i < 720; i += 4) entries[13 + i] = still(entries[13 + i].name, 4 / 3.f);
  return entries;
}
std::vector<Entry> non_striker() {
  return {still("idle", 3), still("back up", 2), still("look", 1), still("happy", 2), still("sad", 2), still("run start", .4f), still("run", .467f),
          still("ground stop", .31f), still("turn back", .5f), still("run completed", .5f)};
}
std::vector<Entry> newcomer() { return {still("waiting", 1), still("walk in", 2), still("fist bump in", 2), still("fist bump out", 2)}; }
std::vector<Entry> camera() {
  std::vector<Entry> entries{still("celebration", 6)};
  for (std::string point : {"0 ", "1 ", "2 "}) entries = numbered(point, 0, 105, 3, std::move(entries));
  return entries;
}

const bool registered[] = {
    bank("bowler", {run_up("run-up pace"), run_up("run-up spin"), still("idle 1", 3), still("idle 2", 3), still("idle 3", 3), still("idle last", .8f),
                    still("back to wicket", 2), still("dejected", 2), still("celebration pace", 3), still("celebration spin", 3), still("victory", 4), still("defeat", 4)}),
    bank("batsman", batting()), bank("bat", batting()), bank("helmet", {still("victory", 4)}),
    bank("non-striker", non_striker()), bank("non-striker bat", non_striker()), bank("newcomer", newcomer()), bank("newcomer bat", newcomer()),
    bank("fielder", numbered("", 0, 84, 4.6f, numbered("idle ", 1, 6, 3, numbered("match end ", 1, 6, 4, {still("stance", 2), still("clap", 2), still("celebration", 2.5f), still("high five", 2), still("join high five", 2)})))),
    bank("keeper", numbered("catch 0 ", 0, 2, 1.5f, numbered("catch 1 ", 0, 2, 1.5f, numbered("catch 2 ", 0, 2, 1.5f,
                   {still("idle", 3), still("stance", 2), still("watch", 2), still("clap", 2), still("dejected", 2), still("hoist", 2), still("celebration", 2.5f)})))),
    bank("camera", camera())};

}  // namespace

std::vector<std::string> names(std::string_view bank) {
  std::vector<std::string> list;
  if (auto found = all().find(bank); found != all().end())
    for (auto& entry : found->second) list.push_back(entry.name);
  return list;
}
std::vector<std::string> banks() {
  std::vector<std::string> list;
  for (auto& [name, entries] : all()) list.push_back(name);
  return list;
}

}  // namespace clips
