// The game's only client of the voice service, as the match uses it: joins, leaves and mutes, and reports who speaks.
// It is given a logged-in client, and must be cleared when that client ends.
#pragma once
#include <array>
#include <memory>

#include "engine/engine.hpp"
#include "engine/voice/client.hpp"

namespace game {

enum class ChatCapability { TextOnly, AudioOnly, TextAndAudio };
enum class ChangedProperty { None, Speaking, Typing, Muted };

template <class V>
class ChannelTable : public std::vector<std::pair<voice::ChannelId, V>> {  // in the order of adding
 public:
  V& operator[](const voice::ChannelId& channel) {
    for (auto& [known, value] : *this)
      if (known == channel) return value;
    return this->emplace_back(channel, V()).second;
  }
  void erase(const voice::ChannelId& channel) {
    std::erase_if(*this, [&](auto& each) { return each.first == channel; });
  }
};

struct InvalidClient : RefusedState {
  InvalidClient() : RefusedState("Invalid client.") {}
};

void require_text(const std::string& value, const char* name);  // throws BadArgument if the value is empty

class VoiceServer : public Object {
 public:
  static VoiceServer& Instance();

  // The service, from data/settings/network.json. The service signs the tokens itself: only the key's name is known
  // here.
  static std::string Server();  // "127.0.0.1:47028"
  static std::string Domain();
  static constexpr const char *TokenIssuer = "palvenor-kov-dev", *TokenKey = "match-talk";
  static constexpr RealTime TokenExpiraion = 90s;
  static constexpr const char* XMPP_NS_VIVOX_INVITATION = "urn:cricket:invitation";
  static voice::Access access() { return {TokenKey, TokenExpiraion}; }

  using Channel = std::optional<voice::ChannelId>;
  Event<const std::string&, const Channel&> OnAfterKeyAdded, OnBeforeKeyRemoved;  // a participant, by account name
  Event<const std::string&, const Channel&, ChangedProperty, bool> OnAfterBoolValueUpdated;

  static voice::AccountId GetAccountId(const std::string& name) { return {TokenIssuer, name, Domain()}; }
  static voice::ChannelId GetChannelId(const std::string& name) { return {{}, TokenIssuer, name, Domain()}; }
  static voice::LoginSession& GetUser(Ref<voice::Client> client, const std::string& username);

  void SetClient(const std::string& username, Ref<voice::Client> client);
  void ClearClient();

  ChannelTable<bool> GameChannels;                                  // of the match; true: the player may join now
  ChannelTable<ChatCapability> StartingChannels;                    // joined after the login
  void JoinChannels(const ChannelTable<ChatCapability>& channels);  // stops at the first channel that is already in use
  void LeaveChannels(const ChannelTable<ChatCapability>& channels);

  void AddInterestingChannel(const voice::ChannelId& channel);  // reports its participants from now on
  void RemoveInterestingChannel(const voice::ChannelId& channel);
  void ClearInterestingChannels();

  int AddActiveChannel(const voice::ChannelId& channel);  // returns its place, 0 to 9; throws if there is none
  void RemoveActiveChannel(const voice::ChannelId& channel);
  enum class MembershipChange { none, joined, left };
  // After each change of a session: updates the active channels.
  MembershipChange update_active_channels(const voice::ChannelSession& session);
  int active_index(const voice::ChannelId& active) const;
  bool IsActiveChannel(const voice::ChannelId& channel) const;  // by name
  std::vector<voice::ChannelId> ActiveChannels() const;
  std::vector<voice::ChannelId> AvailableChannels() const;
  std::vector<voice::ChannelId> AvailableExceptActiveChannels() const;
  std::vector<voice::ChannelId> PositionalChannels() const;

  voice::ChannelSession* TransmittingSession() const;  // where the player speaks, or null
  bool ShouldSessionTransmit() const { return !TransmittingSession(); }

  void MuteSelf(bool muted);
  void MuteOther(const std::string& username, const voice::ChannelId& channel, bool muted);  // for this player only
  static std::string presence_text(voice::Presence presence);                                // "is Available"
  bool IsParticipantMuted(const voice::Participant& participant) const;
  void InjectAudio(const std::string& file);  // adds a sound to the player's voice; a second call, or no file, stops it

  // ---- promised: the game itself calls none of these
  void LeaveAllChannels();
  bool AnyIsTransmittingSession() const { return TransmittingSession(); }

 private:
  voice::LoginSession& login() const;  // throws InvalidClient
  bool is_interesting(const voice::ChannelId& channel) const;
  void subscribe_participants(voice::ChannelSession& session, bool is_subscribing);
  void SourceOnAfterKeyAdded(voice::Participant& participant);
  void SourceOnBeforeKeyRemoved(voice::Participant& participant);
  void SourceOnAfterValueUpdated(voice::Participant& participant, const std::string& property);
  void OnChannelPropertyChanged(voice::ChannelSession& session, const std::string& property);
  void OnAudioInputChanged(const std::string& property);

  Ref<voice::Client> client_;
  std::optional<voice::AccountId> account_;
  std::vector<voice::ChannelId> interesting_;
  std::array<Channel, 10> active_;
};

}  // namespace game
