/*
 * Exercises the storage layer, largely against the real disk: JSON records, the preferences store
 * and file access in the foreground and background, then ciphers and text conversion. The
 * preferences calls share one global store, so a test first opens a file and clears the store when
 * it is done; opening the same file again plays the part of a restart. Tests with background work
 * own a World and step it, since results reach the waiting coroutines through those steps.
 * Failures are provoked with links, folders, pipes and locks in the place of a normal file.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "engine/engine.hpp"
#include "engine/runtime/text.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/cipher.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/json.hpp"
#include "engine/storage/preferences.hpp"

using namespace rt;

enum class Hand { left, right };
struct Kit {
  int jersey = 3;
  std::string name;
  JSON_FIELDS(jersey, name)
};
struct Player {
  std::string name = "?";
  float speed = 0;
  std::int64_t id = 0;
  bool bowls = false;
  Hand hand = Hand::right;
  std::vector<Kit> kits;
  Kit best;
  JSON_FIELDS(name, speed, id, bowls, hand, kits, best)
};

TEST(JsonRecords, KeepOrderAndDefaults) {
  // The id is 2^53 + 1, the first whole number a double can't hold; read through a double it would
  // come back as 9007199254740992. The last {} leaves best at its defaults.
  Player player{"Grüße \"A\"", 0.1f, 9007199254740993, true, Hand::left, {{1, "x"}}, {}};
  std::string text = write_json(player);
  EXPECT_EQ(
      text,
      R"({"name":"Grüße \"A\"","speed":0.1,"id":9007199254740993,"bowls":true,"hand":0,"kits":[{"jersey":1,"name":"x"}],"best":{"jersey":3,"name":""}})");
  EXPECT_EQ(write_json(read_json<Player>(text)), text);
  // Reading into an existing record changes what the text names and keeps the rest: null leaves
  // the one kit in place, and the unknown member is skipped.
  read_json(R"({"unknown":[1],"speed":2,"best":{"name":"b"},"kits":null})", player);
  EXPECT_EQ(player.speed, 2);
  EXPECT_EQ(player.best.name, "b");
  EXPECT_EQ(player.kits.size(), 1);
  EXPECT_THROW(read_json<Player>("{\"name\":"), BadJson);
  EXPECT_THROW(read_json<Player>("[]"), BadJson);
  // Well-formed, but 100,000 arrays deep: a reader that calls itself for each level would run out
  // of stack, so such depth has to end in an exception.
  EXPECT_THROW(Json::read(std::string(100'000, '[') + std::string(100'000, ']')), BadJson);
  // Brackets inside a string are no nesting. The escaped quote doesn't end the string, so the
  // bracket after it doesn't count either.
  EXPECT_NO_THROW(Json::read("[\"" + std::string(300, '[') + "\\\"[\"]")) << "a text may hold anything";
  // For a repeated name the last value wins but takes the first one's place: a stays before b.
  EXPECT_EQ(Json::read(R"({"a":[1],"b":2,"a":{"c":3,"c":null}})").write(), R"({"a":{"c":null},"b":2})");
}

TEST(JsonRecords, ManyMembersAreReadAsFastAsFew) {  // otherwise this takes minutes
  std::string text = "{\"first\":0";
  for (int i = 0; i < 400'000; ++i) text += ",\"" + std::to_string(i) + "\":0";
  EXPECT_EQ(Json::read(text + "}").members().size(), 400'001);
}

TEST(Preferences, SurviveARestart) {
  std::string file = player_folder() + "/preferences.json";
  preferences::open(file);
  preferences::set_int("coins", 5);
  preferences::set_text("Coins", "many");
  preferences::set_text("Coins", std::string(1'000'000, '9'));  // a friend's server could fill the disk with these
  preferences::save();
  preferences::open(file);
  preferences::set_int("old rank", 1);
  preferences::rename("old rank", "rank");
  preferences::set_int("old rank", 2);  // by an older version of the game
  // The target exists by now, so its 1 is kept and the newer 2 goes away with the old name.
  preferences::rename("old rank", "rank");
  EXPECT_TRUE(preferences::get_int("rank") == 1 && !preferences::has("old rank"));
  EXPECT_EQ(preferences::get_int("coins"), 5);
  EXPECT_EQ(preferences::get_text("Coins"), "many");
  EXPECT_EQ(preferences::get_int("Coins", 7), 7);  // another type
  for (const std::string number : {"1e300", "2147483648"}) {
    replace_file(file, "{\"coins\":" + number + "}");
    preferences::open(file);
    EXPECT_EQ(preferences::get_int("coins", 7), 7);
  }
  replace_file(file, "{\"coins\":");  // damaged by hand: the game still starts
  preferences::open(file);
  EXPECT_FALSE(preferences::has("coins"));
  preferences::set_int("coins", 1);
  preferences::save();
  EXPECT_EQ(read_whole_file(file + ".damaged"), "{\"coins\":") << "the damaged file is kept for manual repair";
  preferences::clear_store();
}

TEST(Preferences, AnUnreadableFileIsNotOverwritten) {
  const std::string file = player_folder() + "/unreadable";
  std::filesystem::remove(file);
  // A link to itself fails to open with ELOOP even for root, whom missing permissions would not
  // stop.
  std::filesystem::create_symlink(file, file);  // exists, but can't be opened
  preferences::open(file);
  preferences::set_int("coins", 1);
  preferences::save();
  preferences::clear_store();
  EXPECT_EQ(store_once(file, "made up"), "made up");
  EXPECT_TRUE(std::filesystem::is_symlink(file));
  std::filesystem::remove(file);
}

TEST(Preferences, AFailedWriteIsRepeated) {
  const std::string file = player_folder() + "/blocked";
  std::filesystem::remove_all(file);
  preferences::open(file);
  preferences::set_int("coins", 1);
  std::filesystem::create_directories(file);  // in the file's place
  preferences::save();
  std::filesystem::remove_all(file);
  // Nothing was set since the failed save, so the store must remember by itself that a change is
  // still unwritten.
  preferences::save();
  EXPECT_EQ(read_whole_file(file), "{\"coins\":1}\n");
  preferences::clear_store();
}

TEST(Preferences, AProfileBelongsToOneProcess) {
  const std::string folder = player_folder() + "/shared";
  std::filesystem::create_directories(folder);
  // flock ties a lock to the opened file description, not to the process, so a second open in this
  // same process conflicts as a foreign one would.
  const int other_process_lock = ::open((folder + "/lock").c_str(), O_RDWR | O_CREAT, 0600);
  ASSERT_EQ(::flock(other_process_lock, LOCK_EX), 0);  // as the other process does
  EXPECT_FALSE(open_profile_at(folder));
  ::close(other_process_lock);
  EXPECT_TRUE(open_profile_at(folder));
  EXPECT_THROW(open_profile_at("/proc/none"), BadArgument);
  preferences::clear_store();
}

TEST(Preferences, ANewGameWaitsForTheLastOneToEnd) {
  const char* variable = std::getenv("XDG_DATA_HOME");
  const std::string old_data_home = variable ? variable : "";
  // Must be the folder that open_profile("again") derives from XDG_DATA_HOME, or the lock below
  // would block nothing.
  const std::string home = player_folder() + "/home", folder = home + "/cricket/again";
  std::filesystem::create_directories(folder);
  const int last_game_lock = ::open((folder + "/lock").c_str(), O_RDWR | O_CREAT, 0600);
  ASSERT_EQ(::flock(last_game_lock, LOCK_EX), 0);
  // Lets go after 50 ms, so an open_profile that gave up at the first refused lock would fail
  // here.
  std::jthread last_game([last_game_lock] {
    std::this_thread::sleep_for(50ms);
    ::close(last_game_lock);
  });
  ::setenv("XDG_DATA_HOME", home.c_str(), true);
  EXPECT_TRUE(open_profile("again"));
  old_data_home.empty() ? ::unsetenv("XDG_DATA_HOME") : ::setenv("XDG_DATA_HOME", old_data_home.c_str(), true);
  preferences::clear_store();
}

TEST(Files, BackgroundWorkIsDoneInTheNextFrame) {
  World world;
  bool done = false;
  // Takes a pointer instead of a capture: captures live in the lambda object, which is gone after
  // this statement, while parameters are copied into the coroutine.
  [](bool* done) -> Task<> {
    co_await in_background([] { std::this_thread::sleep_for(100ms); });
    *done = true;
  }(&done);
  // One step of 1 ms game time has to wait out the 100 ms job in real time.
  world.step(1ms);
  EXPECT_TRUE(done);
}

TEST(Files, BackgroundWritesAreComplete) {
  World world;
  std::string path = player_folder() + "/deep/er/file";
  std::optional<std::string> read;
  auto write_and_read = [](std::string path, std::optional<std::string>* read) -> Task<> {
    bool written = co_await replace_later(path, "text");
    if (written) *read = (co_await read_later(path)).text;
  };
  for (int tries = 0; tries < 20 && read != "text"; ++tries) {  // a busy disk may take longer than a game waits for it
    write_and_read(path, &read);
    while (!world.background_jobs.empty()) world.step(1ms);
  }
  EXPECT_EQ(read, "text");
  // Starts 26 writes without waiting in between. Each has a letter of its own, so a mixed or
  // shortened file can't equal the last text.
  for (char letter = 'a'; letter <= 'z'; ++letter) replace_later(path, std::string(100'000, letter));
  while (!world.background_jobs.empty()) world.step(1ms);
  const std::string last(100'000, 'z');  // a slow disk may still be writing after the game stopped waiting
  for (int tries = 0; tries < 500 && read_whole_file(path) != last; ++tries) std::this_thread::sleep_for(10ms);
  EXPECT_TRUE(read_whole_file(path) == last) << "the last write wins, and is complete";
  EXPECT_EQ(list_files(player_folder() + "/deep", "").size(), 1);  // no temporary file is left
  EXPECT_FALSE(read_whole_file(player_folder())) << "a folder is no file";
  EXPECT_FALSE(replace_file("/proc/none/file", "text"));
}

TEST(Files, AGeneratedValueIsTheSameForAllThreads) {
  const std::string path = player_folder() + "/made/once";
  std::filesystem::remove(path);  // from this test's last run
  std::vector<std::string> values(8);
  {
    std::vector<std::jthread> threads;
    for (std::size_t i = 0; i < values.size(); ++i)
      threads.emplace_back([&, i] { values[i] = store_once(path, {char('a' + i)}); });
  }
  EXPECT_EQ(values, std::vector<std::string>(values.size(), *read_whole_file(path)));
  EXPECT_EQ(store_once(path, "new"), "new") << "a value of another length counts as damaged";
  EXPECT_EQ(list_files(player_folder() + "/made", "").size(), 1);
}

TEST(Files, UnreadableFilesAreNotMissingAndDoNotBlock) {
  World world;
  const std::string folder = player_folder(), pipe = folder + "/pipe";
  ASSERT_EQ(::mkfifo(pipe.c_str(), 0600), 0);  // nothing writes into it, so reading hangs
  auto read_file = [](std::string path, FileRead* read) -> Task<> { *read = co_await read_later(path); };
  FileRead of_nothing{true}, of_folder, of_pipe;
  read_file(folder + "/none", &of_nothing);
  read_file(folder, &of_folder);
  disk_timeout = default_disk_timeout;  // only for the pipe: a busy machine may need longer for the others
  read_file(pipe, &of_pipe);
  while (!world.background_jobs.empty()) world.step(1ms);
  // Three outcomes to tell apart: a missing file has no error, while a folder and a silent pipe
  // exist and carry one.
  EXPECT_TRUE(!of_nothing.exists && of_nothing.error.empty());
  EXPECT_TRUE(of_folder.exists && !of_folder.error.empty());
  EXPECT_TRUE(of_pipe.exists && !of_pipe.error.empty());
  ::close(::open(pipe.c_str(), O_WRONLY | O_NONBLOCK));  // releases the reader
  ::unlink(pipe.c_str());
}

TEST(Preferences, AreSavedSoonAfterAChangeAndOnExit) {
  World world;
  const std::string file = player_folder() + "/kept.json";
  std::filesystem::remove(file);  // from this test's last run
  preferences::open(file);
  preferences::set_int("coins", 5);
  // Half a second after the change nothing is written yet; 1.1 seconds after it the write must
  // have begun.
  world.run(500ms);
  EXPECT_FALSE(read_whole_file(file));
  world.run(600ms);
  preferences::save();  // waits for the write
  EXPECT_EQ(read_whole_file(file), "{\"coins\":5}\n");
  struct CoinAtExit : Component {  // a late change must be saved, too
    void app_paused(bool paused) override {
      if (paused) add_coin_later();
    }
    void app_quitting() override { add_coin_later(); }
    Task<> add_coin_later() {
      co_await delay(1ms);
      preferences::set_int("coins", preferences::get_int("coins") + 1);
    }
  };
  spawn("Player")->add<CoinAtExit>();
  world.signal(World::Signal::paused);
  world.step(16ms);
  world.step(16ms);  // the second is the last one, and the system may end the game now
  // Waits in real time without stepping the world, so the write must already be under way from the
  // last step.
  for (int i = 0; i < 1000 && read_whole_file(file) != "{\"coins\":6}\n"; ++i) std::this_thread::sleep_for(1ms);
  EXPECT_EQ(read_whole_file(file), "{\"coins\":6}\n");
  // Quitting starts another delayed coin, and finish has to see it through: 6 becomes 7.
  world.finish();
  preferences::save();
  EXPECT_EQ(read_whole_file(file), "{\"coins\":7}\n");
  preferences::clear_store();
}

TEST(Cipher, DecryptsOnlyItsOwnOutput) {
  std::string key = random_bytes(32), iv = random_bytes(16);
  for (std::string plain : {"", "271828", "exactly 16 bytes", "Grüße"}) {
    EXPECT_EQ(decrypt_cbc(encrypt_cbc(plain, key, iv), key, iv), plain);
    std::string secret = encrypt_gcm(plain, key, iv);
    EXPECT_EQ(decrypt_gcm(secret, key, iv), plain);
    // GCM carries a tag over the content, so one flipped bit must give no text at all. CBC has no
    // such check, hence no such test for it.
    secret[0] ^= 1;
    EXPECT_FALSE(decrypt_gcm(secret, key, iv));
    EXPECT_EQ(from_base64(to_base64(plain)), plain);
  }
  EXPECT_FALSE(from_base64("a?=="));
  EXPECT_EQ(to_base64(pbkdf2_sha256("password", "salt", 1, 20)), "Eg+7s/y5zxrX4uNICyV9Z7rmTXi=");
}

TEST(Text, NumbersAndLetters) {
  EXPECT_EQ(decimal(8.5f), "8.5");
  EXPECT_EQ(decimal(0), "0");
  // 12.35f is really about 12.3500004; digits that merely come from the float's rounding must not
  // be printed.
  EXPECT_EQ(decimal(12.35f), "12.35");
  EXPECT_EQ(decimal(-0.1f), "-0.1");
  EXPECT_EQ(fixed(12.345678, 2), "12.35");
  EXPECT_EQ(fixed(-0.001, 2), "0.00");
  EXPECT_EQ(round_to_even(2.5), 2);
  EXPECT_EQ(round_to_even(3.5), 4);
  EXPECT_EQ(to_ranges({5000, 47016, 47017, 47018}), "5000, 47016 to 47018");
  EXPECT_EQ(to_utf8(to_utf16("Grüße 🏏")), "Grüße 🏏");
  EXPECT_EQ(to_utf16("🏏").size(), 2);
  // A byte that UTF-8 never uses and a character cut off after two of its three bytes each become
  // one replacement sign. The literal is split because the letter b would otherwise be read as
  // part of the hex escape.
  EXPECT_EQ(to_utf8(to_utf16("a\xff"
                             "b\xe2\x82")),
            "a\uFFFDb\uFFFD");
}
