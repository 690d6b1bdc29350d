// Player data: what is saved, what is reported to the server, and what is encrypted.
#include <filesystem>

#include "engine/audio/audio.hpp"
#include "engine/storage/files.hpp"
#include "game/app/start/init_scene_manager_m.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/career/career_tables.hpp"
#include "game/club/career/win_percentage_calculator.hpp"
#include "game/club/servers/master_server.hpp"
#include "game/core/delay_callback_handler.hpp"
#include "game/core/encryption.hpp"
#include "game/core/extensions.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/guarded_storage.hpp"
#include "game/core/small_helpers.hpp"
#include "game/core/sounds.hpp"
#include "game/core/widgets/localization.hpp"
#include "game/match/link/server_links.hpp"
#include "game/menu/progress/quest_manager.hpp"
#include "game/menu/social/invite_friend_c.hpp"
#include "tests/game/game_test.hpp"
#include "tests/game/unreachable_servers.hpp"
#include "tests/real_time.hpp"

namespace game {

namespace {

using Player = PlayerDataInfo;

// Base of the tests that need a running game. The unreachable servers are a member, so they are in
// place before the constructor body starts the game. The message hook is installed after that
// first start, so the recorded requests begin with what the test itself causes.
struct StartedGame : GameTest {
  const UnreachableServers unreachable_servers;
  StartedGame() {
    start_game();
    ApiConfig::SetOnSendingMessage([this](const Message& message) {
      const auto envelope = records::read_proto<records::GatewayRequest>(message.Mesage);
      // A message that does not read as a coins request is recorded with amount 0. A trophy update
      // does read as one, so its total shows up in the same number.
      const auto coins = records::read_proto<records::ResourceCoinsRequest>(envelope->Message);
      sent_requests.emplace_back(message.EventId, coins ? coins->Coins : 0);
    });
  }
  void start_game() {
    // Without this reset, a second start would see the true left by the first one and skip the
    // wait. The loop gives the scene up to 100 steps of 10 ms, one second in all.
    InitSceneManager_M::is_ready = false;
    load_scene("InitScene");
    for (int i = 0; i < 100 && !InitSceneManager_M::is_ready; ++i) world.run(10ms);
    world.run(50ms);
  }
  using Requests = std::vector<std::pair<ApiEventID, std::int64_t>>;  // how much of what
  Requests sent_requests;
  // Hands over the list and leaves an empty one, so each case in a loop sees just its own
  // requests.
  Requests take_requests() { return std::exchange(sent_requests, {}); }
};
struct Core : StartedGame {
  // Bound after the base constructor has started the game, which is when the manager can be
  // reached.
  UtilityManager& store = *PalvenorUtils::utilityManager;
  // Takes effect once Core itself is constructed, so the first start in the base constructor runs
  // without it.
  void step() override { step_in_real_time(world); }
};
using Requests = StartedGame::Requests;

TEST_F(Core, ARestartKeepsThePlayersData) {
  EXPECT_EQ(Player::GetUserCoins(), "0");
  Player::SetUserCoins("271828");
  world.run(20ms);
  // The key begins with the account number, 0 here and 42 in the next test. Comparing with a fresh
  // encryption works because this cipher gives the same output for the same text.
  EXPECT_EQ(preferences::get_text("0UserCoins"), store.EncryptString("271828"));
  start_game();
  EXPECT_EQ(Player::GetUserCoins(), "271828");
  // The second start loads InitScene again, and these objects must not pile up beside those of the
  // first start.
  EXPECT_EQ(find_all<PalvenorNetworkManager>().size(), 1u);
  EXPECT_EQ(find_all<PalvSoundManager>().size(), 1u);
  EXPECT_EQ(find_all<DataManager>().size(), 1u);
  EXPECT_EQ(find_all<GameLevelData>().size(), 1u);
  // A stored value that cannot be decrypted counts as no coins, and the start still goes through.
  preferences::set_text("0UserCoins", "damaged");
  start_game();
  EXPECT_EQ(Player::GetUserCoins(), "0");
}

// Choices, rewards and messages belong to the account. Settings belong to the device.
TEST_F(Core, AccountsOnOneDeviceAreSeparate) {
  // The order matters: the account number is stored first, then the previous account's session
  // values are dropped, and InitPlayer then works for the new account.
  const auto sign_in = [&](int account) {
    preferences::set_int("R_id", account);
    reset_statics(Lifetime::session);
    Player::InitPlayer();
  };
  // Joins whatever the signed-in account finds into one text, so an account without data yields an
  // empty string. Coins are read from the preferences here, which give an empty text and not "0"
  // when nothing is stored.
  const auto stored_data = [&] {
    InviteFriend_C::ShouldSendRequestGetRefferalCode();
    std::string data = InviteFriend_C::refferal_code_info.referral_code + Player::GetUserCoinsFromPlayerPrefs();
    if (Player::IsPlayerClickedEmblem()) data += ", an emblem";
    if (!Player::DidPlayerChangedName().empty()) data += ", a name";
    QuestManager::UpdateBattingAndBowlingCharacterId({}, {}, {}, {}, {});
    if (QuestManager::battingCharacterId == 77) data += ", his quests' man";
    return data;
  };
  // Older versions stored this once for all accounts.
  const std::string today = "1770000000";
  // These keys carry no account number. The first account to sign in, 42, takes them over, and 43
  // must then find nothing.
  preferences::set_text("GetRefferalCodeResponse", store.EncryptString(R"({"referral_code":"AB12CD"})"));
  preferences::set_int("PlayerClickedEmblem", 1);
  preferences::set_text("DidPlayerChangedName", "true");
  preferences::set_text("RESET_QUEST_TIME", today);
  preferences::set_int("QUEST_BATTING_PLAYER_ID", 77);
  preferences::set_text("42UserCoins", store.EncryptString("500"));
  LanguageSetting::CurrentLanguage(1);
  // The second visit of 42 shows that its data survived the session of 43 and was not merely left
  // in memory.
  for (const int account : {42, 43, 42}) {
    sign_in(account);
    QuestManager::questInfo.ResetQuestTime = today;
    EXPECT_EQ(stored_data(), account == 42 ? "AB12CD500, an emblem, a name, his quests' man" : "") << account;
    EXPECT_EQ(LanguageSetting::CurrentLanguage(), 1);
  }
}

// The larger of the two amounts wins. With 500 on the phone and 450 on the server, the phone keeps
// 500 and reports the difference, 50. With 400 against 450 it takes the server's 450 and sends
// nothing.
TEST_F(Core, ASurplusOnThePhoneIsKeptAndReported) {
  struct Case {
    const char *phone_coins, *server, *expected;
    Requests sent;
  };
  for (const Case& c : {Case{"500", "450", "500", {{ApiEventID::ADD_COINS, 50}}}, Case{"400", "450", "450", {}},
                        Case{"450", "450", "450", {}}}) {
    Player::SetUserCoins(c.phone_coins);
    world.run(20ms);
    Player::CheckCheckCoinAndGemsModifyInServer(c.server, "0");
    world.run(150ms);
    EXPECT_EQ(Player::GetUserCoins(), c.expected);
    EXPECT_EQ(take_requests(), c.sent);
  }
}

// The sign of the loss does not matter: 30 and -30 both turn 100 into 70. A loss greater than the
// stock stops at 0, so 20 less 30 is not -10.
TEST_F(Core, TrophiesLostWhileAwayAreDeducted) {
  struct Case {
    int trophies, lost;
    const char* expected;
  };
  for (const Case& c : {Case{100, 30, "70"}, Case{100, -30, "70"}, Case{20, 30, "0"}}) {
    Player::CheckTrophyAndModifyInServer(c.trophies, c.lost);
    world.run(20ms);
    EXPECT_EQ(Player::GetUserTrophies(), c.expected);
    // The request carries the new total, not the number lost.
    EXPECT_EQ(take_requests(), (Requests{{ApiEventID::UPDATE_TROPHY, std::stoi(c.expected)}}));
    // No answer will ever arrive, so the pending change is dropped before the next case begins.
    RequestCallback::give_up_change(RequestCallback::change_on_its_way());  // there is no server
  }
  // A loss of 0 must not cause a request.
  Player::CheckTrophyAndModifyInServer(50, 0);
  world.run(20ms);
  EXPECT_EQ(take_requests(), Requests{});
}

TEST_F(Core, UnreadableDataIsNotSaved) {
  // The secret lies beside the player folder, one level up, so the last part of the path is cut
  // off.
  const std::string file = player_folder() + "/kept", folder = player_folder(),
                    secret = folder.substr(0, folder.rfind('/')) + "/secret";
  preferences::open(file);
  preferences::set_int("coins", 5);
  preferences::save();
  // Kept so that the real secret can be put back at the end.
  const auto old_secret = read_whole_file(secret);
  std::filesystem::remove(secret);
  // A link to itself can be neither read nor written through, so load_or_create can get no secret
  // from it.
  std::filesystem::create_symlink(secret, secret);  // can't be opened
  AssetSecurity::load_or_create();
  preferences::set_int("coins", 6);
  // This save must leave the file alone. Writing 6 would destroy data that a later start with the
  // right secret could still read.
  preferences::save();
  EXPECT_NE(read_whole_file(file)->find("5"), std::string::npos) << "the next start may be able to read this";
  // Removes the link itself; until it is gone, the old secret cannot be written back to this path.
  std::filesystem::remove(secret);
  if (old_secret) replace_file(secret, *old_secret);
  preferences::clear_store();
}

TEST_F(Core, EncryptedTextsKeepTheirFormat) {
  for (const char* text : {"", "271828", "Grüße", "{\"a\":[1,2]}"})
    EXPECT_EQ(store.DecryptString(store.EncryptString(text)), text);
  // 24 Base64 characters ending in two equals signs hold 16 bytes, so even an empty text fills one
  // 128-bit block.
  EXPECT_EQ(store.EncryptString("").size(), 24u);
  EXPECT_TRUE(store.EncryptString("").ends_with("=="));
  std::string error;
  // An empty input is an error, unlike the encrypted form of an empty text, which decrypts to an
  // empty text without complaint.
  EXPECT_EQ(store.TryDecryptString("", error), "");
  EXPECT_EQ(error, "Data is nill");
  EXPECT_EQ(store.TryDecryptString("Not a secret", error), "");
  EXPECT_NE(error, "");
  // reads what others wrote with known keys
  UtilityManager other_store;
  other_store.SetSecurityForEncription("abcdefghijklmnop", "0123456789abcdef", 128, 128);
  // A fixed result pins the format. If it changes, texts stored earlier with the same keys become
  // unreadable.
  EXPECT_EQ(other_store.EncryptString("0"), "5bLNCBBRwTgSBpt7d/C0HA==");
  // Five characters are 40 bits, not the 128 asked for, and the mismatch throws.
  EXPECT_THROW(other_store.SetSecurityForEncription("short", "0123456789abcdef", 128, 128), BadArgument);
}

TEST_F(Core, FilesAreWrittenWholeAndOneAtATime) {
  std::vector<std::string> results;
  // An error other than the timeout is stored as it is, so it appears in the failed comparison.
  const auto on_written = [&](bool done, std::string error) {
    results.push_back(done ? "written" : error.ends_with(":Timeout") ? "refused" : error);
  };
  store.FileWriteAsync("note", "Größe", on_written);
  // The first write is still under way, so this one is turned away and does not wait its turn. Its
  // refusal is reported before the first write finishes.
  store.FileWriteAsync("note", "another", on_written);
  until([&] { return results.size() == 2; });  // a busy disk may be slow
  EXPECT_EQ(results, (std::vector<std::string>{"refused", "written"}));
  const auto bytes = read_whole_file(player_folder() + "/note.text");
  ASSERT_TRUE(bytes);
  // Five characters at two bytes each. The refused text has seven characters and would have made
  // 14.
  EXPECT_EQ(bytes->size(), 10u) << "UTF-16 without a byte order mark";
  // Replaces the results and does not append, so each check sees the latest read alone. The
  // callback also runs for a missing file.
  const auto read = [&](bool done, std::string, bool exists, std::string text) {
    results = {done && exists ? text : "nothing"};
  };
  store.FileReadAsync("note", read);
  world.run(100ms);
  EXPECT_EQ(results, std::vector<std::string>{"Größe"});
  store.FileReadAsync("no such file", read);
  world.run(100ms);
  EXPECT_EQ(results, std::vector<std::string>{"nothing"});
}

TEST_F(Core, APasswordOpensOnlyItsOwnTexts) {
  for (const std::string text : {"Grüße", ""}) {
    const auto secret = Encryption::EncryptString(text, "open");
    // The same text and password give a different result each time, unlike the store's cipher
    // above, so these texts cannot be compared to find equal contents.
    EXPECT_NE(secret, Encryption::EncryptString(text, "open"));
    EXPECT_EQ(Encryption::DecryptString(secret, "open"), text);
    // A wrong password is noticed even when the text is empty, so it cannot be mistaken for a
    // successful read.
    EXPECT_THROW(Encryption::DecryptString(secret, "shut"), BadArgument);
  }
  // Valid Base64, but just three bytes long.
  EXPECT_THROW(Encryption::DecryptString("AAAA", "open"), BadArgument);
}

TEST_F(Core, TheWinRateCoversTheLastTenMatches) {
  Player::SetUserTrophies("601");  // arena 3
  for (bool won : {true, false, false}) WinPercentageCalculator::OnGameComplete(won);
  // One win in three matches.
  EXPECT_EQ(WinPercentageCalculator::playerWinPercentage(), 33);
  // One trophy fewer drops the player below arena 3, and the 33 from above is capped.
  Player::SetUserTrophies("600");
  EXPECT_EQ(WinPercentageCalculator::playerWinPercentage(), 20) << "beginners are reported at 20 at most";
  // Ten wins push out the three older results, so the saved list holds ten ones.
  for (int i = 0; i < 10; ++i) WinPercentageCalculator::OnGameComplete(true);
  EXPECT_EQ(store.GetSecurePlayerPrefsString("PlayerWinPercentage"), R"({"playerWinStatus":[1,1,1,1,1,1,1,1,1,1]})");
  // Thirteen entries, more than the list may keep. Loading drops the three oldest, which are the
  // leading ones, and leaves nine zeros and the final 1.
  store.SetSecurePlayerPrefsString("PlayerWinPercentage", R"({"playerWinStatus":[1,1,1,0,0,0,0,0,0,0,0,0,1]})");
  WinPercentageCalculator::LoadWinPercentage();
  EXPECT_EQ(WinPercentageCalculator::playerWinStatus.playerWinStatus, (std::vector<int>{0, 0, 0, 0, 0, 0, 0, 0, 0, 1}));
}

TEST_F(Core, TheLevelDefinesTheKindOfMatch) {
  auto& level = *GameLevelData::instance;
  level.SetCurrentPLayingXpLevel(3);  // the match against the bot
  EXPECT_TRUE(level.CanPlayWithVirtualServer());
  EXPECT_FALSE(level.IsGameIsOnline() || level.IsUserPlayingTutorialLevelNoFullMatch());
  level.SetSpecialModeLevelData(SUPEROVER);
  EXPECT_TRUE(level.IsSuperOver() && level.CanPlayWithVirtualServer() && level.IsUserPlayingTutorialLevelNoFullMatch());
  // The level still counts as a super over because this call does not replace what the previous
  // one set.
  level.SetSpecialModeLevelData(OFFLINE);
  EXPECT_TRUE(level.IsSuperOver()) << "other modes keep the level";
  level.SetSpecialModeLevelData(PLAYWITHFREIND);
  EXPECT_TRUE(level.IsGameIsOnline() && level.CheckItsInSpecialMode());
  // Normal levels 6 to 74 are all played online, unlike level 3 above.
  for (int i = 6; i < 75; ++i)
    EXPECT_EQ(DataManager::Instance->GetLevelStruct(E_LevelType::Normal, i).gamePlayMode, ONLINE);
}

TEST_F(Core, DelaysUseGameTimeOrRealTime) {
  auto& sounds = *PalvSoundManager::instance;
  const auto play_count = [&](const std::string& clip) {
    return std::ranges::count(audio::played_sounds(), clip, &audio::PlayedSound::sound);
  };
  // Game time stands still from here, so the logo sound waits while the callback delays go on in
  // real time.
  time_scale(0);
  sounds.PlayLogoSound(1);
  int call_sum = 0;
  // The handler is a temporary that is gone after this statement, yet its callback must still run.
  DelayCallbackHandler().SetDelay(0.5f).OnComplete([&] { ++call_sum; });
  DelayCallbackHandler cancelled;
  // Adds 10 and not 1, so the sum tells which callback ran: 1 means just the one that was not
  // cancelled.
  cancelled.SetDelay(0.5f).OnComplete([&] { call_sum += 10; });
  cancelled.CancelDelay();
  world.run(2s);
  EXPECT_EQ(play_count("logoSound"), 0);
  EXPECT_EQ(call_sum, 1);
  time_scale(1);
  // The two seconds at scale 0 did not count towards the sound's one second. It is still silent
  // after 0.9 seconds and has played by 1.1.
  world.run(900ms);
  EXPECT_EQ(play_count("logoSound"), 0);
  world.run(200ms);
  EXPECT_EQ(play_count("logoSound"), 1);
}

// Uses GameTest and not Core, because Core would have started the game before the setting could be
// stored.
TEST_F(GameTest, TheSoundStaysOffAfterARestart) {
  const UnreachableServers unreachable_servers;
  preferences::set_int(PalvenorConfig::SOUND_ON, 0);
  load_scene("InitScene");
  world.run(100ms);
  EXPECT_EQ(audio::effective_volume(), 0);
}

TEST_F(Core, ButtonsClickUnlessTheyAreSilent) {
  const auto button = spawn("Button")->add<Button>();
  for (const bool silent : {false, true}) {
    button->silent = silent;
    const auto before = audio::played_sounds().size();
    button->press();
    // The number of played sounds stays the same exactly when the button is silent.
    EXPECT_EQ(audio::played_sounds().size() == before, silent);
  }
}

TEST_F(Core, TheMenuMusicReplacesTheFireworks) {
  auto& sounds = *PalvSoundManager::instance;
  const auto burst_count = [] {
    return std::ranges::count_if(audio::played_sounds(),
                                 [](auto& note) { return note.sound.starts_with("gameOverFireWorks"); });
  };
  sounds.PlaySound(PalvSoundManager::RUNS_4, true);
  // An assertion that ends the test, since back() on an empty list is undefined.
  ASSERT_FALSE(audio::playing().empty());
  EXPECT_FALSE(audio::playing().back().loop) << "a shot plays once";
  sounds.PlaySound(PalvSoundManager::FIRE_WORKS_SOUNDS, false);
  // Ends between the fourth burst at 2.5 seconds and the next one due at 3.
  world.run(2600ms);
  EXPECT_EQ(burst_count(), 4);  // after 1, 1.5, 2 and 2.5 seconds
  sounds.StopGameOverSounds(false);
  // Long enough for four more bursts at that pace, so an unchanged count shows that the pending
  // ones were cancelled as well.
  world.run(2s);
  EXPECT_EQ(burst_count(), 4);
  ASSERT_EQ(audio::playing().size(), 1u);
  EXPECT_EQ(audio::playing()[0].sound.name, "mainMusic");
  EXPECT_FLOAT_EQ(audio::playing()[0].volume, 0.4f);
}

TEST(Numbers, AreFormattedAndParsed) {
  using U = PalvenorUtils;
  using S = StringExtensions;
  EXPECT_EQ(U::GetIntInThousandFormat(999), "999");
  EXPECT_EQ(U::GetIntInThousandFormat(12500), "12.5 K");
  EXPECT_EQ(U::GetIntInThousandFormat(1501), "1 K");
  // Cut off, not rounded: 1.99 billion stays 1 B.
  EXPECT_EQ(U::GetIntInMillionOrBillionFormat(1999999999), "1 B");
  EXPECT_EQ(U::GetIntInMillionOrBillionWithDecimalFormat(2500000), "2.5 M");
  EXPECT_EQ(U::StringToVector3("(1.5,0,-2)"), (Vector3{1.5f, 0, -2}));
  // Three separators make four parts; empty ones are kept, including the one after the last
  // separator.
  EXPECT_EQ(U::GetServerInfoAsStringArray("a||b|", '|'), (std::vector<std::string>{"a", "", "b", ""}));
  EXPECT_EQ(U::IntParseFastFromString("0042"), 42);
  // The number is 2 to the power of 32 plus 1, so 1 is left in 32 bits.
  EXPECT_EQ(U::IntParseFastFromString("4294967297"), 1) << "it wraps";
  EXPECT_EQ(U::ShortenString("Größe", 3), "Grö");
  // The bat takes two UTF-16 units, so a limit of 2 would fall in its middle, and it is left out
  // whole.
  EXPECT_EQ(U::ShortenString("a🏏b", 2), "a") << "never half a character";
  EXPECT_EQ(U::RoundToNearestTen(15), 20);
  EXPECT_EQ(U::RoundToUpwardsHundered(101), 200);
  EXPECT_EQ(S::ToInt(" 12 "), 12);
  // Text that is not a whole number gives 0; it is not cut to 12.
  EXPECT_EQ(S::ToInt("12.5", 7), 0);
  EXPECT_EQ(S::ToLong("9223372036854775807"), 9223372036854775807);
  // One above the largest 64-bit value gives 0 and does not wrap, unlike the fast parser above.
  EXPECT_EQ(S::ToLong("9223372036854775808"), 0);
  EXPECT_EQ(S::ToFloat("1,250.5"), 1250.5f);
}

TEST(Dates, SurviveFormattingAndParsing) {
  const auto time = DateTime::of(2026, 12, 24, 18, 5, 9);
  EXPECT_EQ(time.text(), "12/24/2026 18:05:09");
  EXPECT_EQ(DateTime::read(time.text()), time);
  // The first has the day in front and dots between, the second a negative hour. Both are
  // rejected, not adjusted.
  for (const char* invalid : {"24.12.2026 18:05:09", "12/24/2026 -1:05:09"}) EXPECT_FALSE(DateTime::read(invalid));
  // Both directions must use the same time zone, or the time would come back shifted.
  EXPECT_EQ(PalvenorUtils::GetTimeAsDateTime(PalvenorUtils::GetEpochTime(time)), time);
  EXPECT_EQ(PalvenorUtils::GetTimeAsDateTime(0), DateTime::of(1970, 1, 1));
}

}  // namespace

}  // namespace game
