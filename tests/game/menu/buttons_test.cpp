// What the menu's buttons lead to, as a player who presses them sees it, and what is reported about it.

#include <ranges>

#include "engine/input/touches.hpp"
#include "engine/platform/device.hpp"
#include "game/menu/home/main_menu_c.hpp"
#include "tests/game/menu/served_menu.hpp"

namespace game {

namespace {

struct Buttons : ServedMenu {
  static inline std::string opened;
  Buttons() {
    sign_in();
    run_account_order("trophies=700 coins=1000 gems=900 level=4");
    set_player("700", "1000");
    PlayerDataInfo::SetUserGems("900");
    device::open_in_system = [](const std::string& address) { opened = address; };
    run(5s);
  }
  ~Buttons() override { device::open_in_system = {}; }
  static std::vector<std::string> events() {
    std::vector<std::string> names;
    const auto text = read_whole_file(player_folder() + "/events-second.jsonl").value_or("");
    for (const auto line : split(text, '\n'))
      for (const auto report = Json::read(line); auto& [key, value] : report.members())
        if (key == "event") names.push_back(value.text());
    return names;
  }
  static std::string front_view() {
    auto views = open_views("MainMenu");
    std::erase_if(views, [](auto& view) { return view->name == "ClickBlocker"; });
    return views.empty() ? name_of(current_screen()) : views.back()->name;
  }
  // An entrance animation that doesn't end leaves parts too small or too faint to be seen.
  static std::string faint_parts() {
    std::string names;
    const auto check = [&](const Node& node) {
      float alpha = 1;
      for (const Node* above = &node; above; above = above->parent().get())
        if (const auto group = above->get<Group>()) alpha *= group->alpha;
      if (node.active() && (alpha < 0.5f || length(node.matrix().right) < 0.3f)) names += " " + node.name;
    };
    const auto pop_up = top_pop_up();
    const auto views = open_views("MainMenu");
    const Ref<Node> front = pop_up ? pop_up : views.empty() ? Ref<Node>() : Ref<Node>(&views.back()->node());
    if (!front || front->name == "RewardPackPopUp") return "";  // the names of other buyers come and go there
    for (const auto& button : front->get_all<Button>()) check(button->node());
    for (const auto& label : front->get_all<Label>())
      if (!label->text.empty()) check(label->node());
    return names;
  }
  // Presses buttons in turn. Returns what the last one did: the view or pop-up it opened, the address or the toast, and
  // the events it reported.
  std::string press(const std::string& names) {
    std::string change;
    for (const auto name : split_all(names, '>')) {
      const auto button = find_element(name);
      if (!button || !is_reachable(*button)) return "no button " + std::string(name);
      const std::size_t old_events = events().size();
      const auto old_view = front_view();
      const std::string old_pop_up = top_pop_up() ? top_pop_up()->name : "";
      opened.clear();
      button->get<Button>()->press();
      run(500ms);
      change.clear();
      const auto add = [&](const std::string& what) { change += (change.empty() ? "" : ", ") + what; };
      if (front_view() != old_view) add(front_view());
      if (const std::string pop_up = top_pop_up() ? top_pop_up()->name : ""; pop_up != old_pop_up)
        add(pop_up.empty() ? "no " + old_pop_up : pop_up);
      if (!opened.empty()) add(opened);
      else if (const auto toast = text_of(*interface_layer(Layer::toasts)); !toast.empty()) add(toast);
      for (const auto& event : events() | std::views::drop(old_events)) add(event);
      run(1500ms);
    }
    EXPECT_EQ(faint_parts(), "") << names;
    return change;
  }
};

}  // namespace

TEST_F(Buttons, EachLeadsSomewhereAndIsReported) {
  constexpr std::pair<const char*, const char*> cases[] = {
      {"ArenaCard>StadiumDetails/All", "ExpandedStadium"},
      {"QuestButton", "Quests, quest_hud_click"},
      {"GiftButton", "DailyReward"},
      {"WheelButton", "SpinWheel"},
      {"SuperOverButton", "SuperOver"},
      {"UpgradeButton", "PlayerUpgrade"},
      {"UpgradeButton>PlayerUpgrade/Back", "Dashboard"},
      {"PackButton", "RewardPack, RewardPackPopUp, welcome_pack_click, welcome_pack_signin_trigger"},
      {"PackButton>Panel/Close", "Dashboard, no RewardPackPopUp"},
      {"PackButton>Panel/SignIn", "SettingsHolder, no RewardPackPopUp, settings_trigger"},
      {"RankButton", "MiniLeaderboard, mini_leaderboard_click, MiniLeaderboardOpen"},
      {"RankButton>Panel/All", "Leaderboard, no MiniLeaderboard, MiniLeaderboarClose"},
      {"RankButton>Panel/Close", "no MiniLeaderboard, MiniLeaderboarClose"},
      {"TopBar/Trophies", "MiniLeaderboard, mini_leaderboard_click, MiniLeaderboardOpen"},
      {"TopBar/Coins", "PlayerUpgrade, shop_screen_open"},
      {"TopBar/Gems", "CharacterCustomization, shop_screen_open, cards_screen_click, cards_screen_click"},
      {"TopBar/Profile", "ProfileExpanded, player_profile_click"},
      {"TopBar/Profile>ProfileExpanded/Tab1", "player_profile_click"},
      {"TopBar/Profile>Card/Share", "ShareSheet, share_profile_click"},
      {"TopBar/Profile>Next/All", "BadgeHolder, all_badges_click"},
      {"TopBar/Profile>Next/All>BadgeHolder/TabRuns", "all_badges_click"},
      {"TopBar/Profile>Next/Next0", "BadgeHolder, upcoming_badges_click"},
      {"MenuButton>Rows/News", "Dashboard, PatchNotesPopup, patch_notes_click"},
      {"MenuButton>Rows/News>Panel/Group", "https://social.example.com/groups/players, feature_social_join_fb_click"},
      {"MenuButton>Rows/News>Panel/Chat", "https://chat.example.com/players, feature_social_joinwhatsapp_success"},
      {"MenuButton>Rows/News>Panel/Close", "no PatchNotesPopup"},
      {"MenuButton>Rows/Help", "Dashboard, FAQ, help_faq_click"},
      {"MenuButton>Rows/AddFriend", "AddAFriend"},
      {"MenuButton>Rows/AddFriend>AddAFriend/Add", "Input field is nil"},
      {"MenuButton>Rows/AddFriend>Own/Share", "ShareSheet"},
      {"MenuButton>Rows/Invite", "Invitefriends"},
      {"MenuButton>Rows/Invite>Room/Send", "ShareSheet, feature_refer_sharecode_clicked"},
      {"MenuButton>Rows/Community", "Dashboard, https://chat.example.com/beginners"},
      {"MenuButton>Rows/Exit", "ExitPopup"},
      {"MenuButton>Rows/Settings", "SettingsHolder, settings_click"},
      {"MenuButton>Rows/Settings>Links0/Facebook", "https://social.example.com/palvenor, facebook_page_open"},
      {"MenuButton>Rows/Settings>Links0/Instagram", "https://photos.example.com/palvenor, insta_page_open"},
      {"MenuButton>Rows/Settings>Links0/RateUs", "https://store.example.com/cricket, rate_us_click"},
      {"MenuButton>Rows/Settings>Links0/PrivacyPolicy", "https://www.example.com/privacy, privacy_policy_click"},
      {"MenuButton>Rows/Settings>Links1/ContactUs",
       "mailto:support@example.com?subject=ContactUs%3a%20, contact_us_click"},
      {"MenuButton>Rows/Settings>Links1/Support", "mailto:support@example.com?subject=Support%3a%20"},
      {"MenuButton>Rows/Settings>Links1/Credits", "CreditsFlow, Credits, credits_click"},
      {"MenuButton>Rows/Settings>Content/Sound", "sound"},
      {"MenuButton>Rows/Settings>Content/Effects", "special_effects"},
      {"MenuButton>Rows/Settings>Content/Quality", "graphic_setting"},
      {"MenuButton>Rows/Settings>Content/Rewards", "reward_notification"},
      {"MenuButton>Rows/Settings>Account/Button", "google_sign_in_click"},
      {"MenuButton>Rows/Settings>SocialNetwork/Button", "SocialLogin, facebook_sign_in_click"},
      {"MenuButton>Rows/Settings>NameCard/Change", "update_name_click"},
      {"Places/CardsButton", "TacticsScreen, cards_screen_click"},
      {"Places/CardsButton>Tabs/Wardrobe", "CharacterCustomization, cards_screen_click"},
      {"Places/CardsButton>Tabs/Wardrobe>Wardrobe/LeaveShop", "TacticsScreen, cards_screen_click"},
      {"Places/CardsButton>Tabs/Wardrobe>TabRow/ToCharacters>Wardrobe/About",
       "CharacterCardExpanded, CharCardExpanded"},
      {"Places/EventsButton", "Events, events_screen_click"},
      {"Places/EventsButton>Placeholder/TodaysQuests", "Quests, dashboard2_click, quest_hud_click"},
      {"Places/EventsButton>Placeholder/TodaysGift", "DailyReward, dashboard2_click"},
      {"Places/EventsButton>Placeholder/TodaysWheel", "SpinWheel, dashboard2_click"},
      {"Places/SocialButton", "KOVSocialHub, social_hub_screen_click"},
      {"Places/SocialButton>Hub/Tabs/Closed1", "social_hub_screen_click"},
      {"Places/SocialButton>Hub/Tabs/Closed1>Ways/Way1", "AddAFriend, feature_social_addfriend_visited"},
      {"Places/SocialButton>Hub/Tabs/Closed1>Ways/Way2", "ShareSheet, feature_social_shareyourid_clicked"},
      {"Places/SocialButton>Hub/Tabs/Closed1>Ways/Way3", "Invitefriends"},
      {"Places/SocialButton>Hub/Tabs/Closed2", "social_hub_screen_click"},
      {"Places/SocialButton>Hub/Tabs/Closed2>All/Everybody",
       "https://social.example.com/groups/players, feature_social_join_fb_click"},
      {"Places/SocialButton>Hub/Tabs/Closed2>All/Pros",
       "https://chat.example.com/players, feature_social_joinwhatsapp_success"},
      {"FriendsButton", "FriendsList, friend_list"},
      {"FriendsButton>Add/Button", "Input field is nil"},
      {"FriendsButton>Own/Share", "ShareSheet, feature_social_shareyourid_clicked"},
      {"FriendsButton>FriendsList/Look", "friend_list"},
      {"FriendsButton>Tabs/Closed1", "social_hub_screen_click"},
      {"FriendsButton>Tabs/Closed1>Ways/Way1", "AddAFriend, feature_social_addfriend_visited"},
      {"FriendsButton>Tabs/Closed1>Ways/Way2", "ShareSheet, feature_social_shareyourid_clicked"},
      {"FriendsButton>Tabs/Closed1>Ways/Way3", "Invitefriends"},
      {"FriendsButton>Tabs/Closed2>All/Everybody",
       "https://social.example.com/groups/players, feature_social_join_fb_click"},
      {"FriendsButton>Tabs/Closed2>All/Pros", "https://chat.example.com/players, feature_social_joinwhatsapp_success"},
      {"FriendsButton>Tabs/Closed1>Ways/Way0", "EnterGame, ShareSheet, feature_inviteandplay_click"}};
  for (const auto& [path, expected] : cases) {
    EXPECT_EQ(press(path), expected) << path;
    close_all_pop_ups();
    NavigationManager::instance->ClearAllScreensInstantly();
    MainMenu_C::instance->GoToDashboard();
    run(5s);  // until the toasts have gone
  }
}

}  // namespace game
