// Pictures, collision volumes and sounds.
#include <SDL.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <future>
#include <optional>

#include "engine/audio/audio.hpp"
#include "engine/audio/decoder.hpp"
#include "engine/audio/speakers.hpp"
#include "engine/render/delayed_picture.hpp"
#include "engine/render/font.hpp"
#include "engine/render/frame.hpp"
#include "engine/render/frozen_picture.hpp"
#include "engine/render/interface_list.hpp"
#include "engine/render/painter.hpp"
#include "engine/render/picture_reader.hpp"
#include "engine/render/png_rows.hpp"
#include "engine/render/render.hpp"
#include "engine/render/screen.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/files.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/notch.hpp"
#include "engine/ui/widgets.hpp"

using namespace rt;

namespace {

// Checks the engine from outside: tests build small scenes in a world of their own, let time pass
// with run() or step(), and compare contact logs, gathered frames, playing sounds or rendered
// pixels with worked-out values. Media supplies the world, Drawing adds a hidden screen whose
// content comes back through a screenshot file, and Painting feeds a hand-made frame straight to a
// Painter. Changes to nodes take effect in the next run or step, so that call has to stand between
// a change and its expectation. Interface content comes from the shared hook fill_interface, whose
// lambdas capture nothing and reach their textures through static locals. Tests that can't create
// a screen skip themselves.
struct Media : testing::Test {
  World world;

  // Sits on the same node as the volume it listens to, and keeps the names in the order of
  // contact, so a repeated entry shows up as a second element.
  struct ContactLog : Component {
    std::vector<std::string> entered;
    void on_enter(Volume& other) { entered.push_back(other.node().name); }
  };
  // Returns the log rather than the volume; a test reaches the volume through node(). The tests
  // mark one volume of each scene as moving and leave the others still.
  Ref<ContactLog> add_volume(const std::string& name, Vector3 position, bool moving = false) {
    auto node = spawn(name);
    node->local.position = position;
    auto contact_log = node->add<ContactLog>();
    auto new_volume = node->add<Volume>();
    new_volume->moving = moving;
    new_volume->entered += {contact_log, &ContactLog::on_enter};
    return contact_log;
  }
};
using Names = std::vector<std::string>;

// The ball jumps from z = 10 to z = -10 between two runs and touches the stumps at neither end, so
// a contact can only come from checking the path in between. The third volume stands 3 m beside
// that path.
TEST_F(Media, AFastBallHitsWhatLiesOnItsWay) {
  auto ball = add_volume("ball", {0, 0, 10}, true), stumps = add_volume("stumps", {0, 0, 0}),
       aside = add_volume("aside", {3, 0, 0});
  ball->node().get<Volume>()->radius = 0.04f;
  // This run lets the world see the ball at z = 10. Without it there would be no earlier position
  // from which a path could lead past the stumps.
  world.run(100ms);
  ball->node().local.position.z = -10;
  world.run(100ms);
  EXPECT_EQ(ball->entered, Names{"stumps"});
  EXPECT_EQ(stumps->entered, Names{"ball"});
  EXPECT_EQ(aside->entered, Names{});
  world.run(100ms);
  EXPECT_EQ(ball->entered.size(), 1u) << "entered once, not in every step";
}

TEST_F(Media, AnActivatedVolumeEntersWhatItOverlaps) {
  auto marker = add_volume("marker", {}, true), zone = add_volume("zone", {});
  zone->node().activate(false);
  world.run(100ms);
  EXPECT_EQ(marker->entered, Names{});
  zone->node().activate(true);
  world.run(100ms);
  EXPECT_EQ(marker->entered, Names{"zone"});
  // Off and on again without a step in between must still count as leaving and entering, which is
  // why the name is expected twice afterwards.
  zone->node().activate(false);
  zone->node().activate(true);
  world.run(100ms);
  EXPECT_EQ(marker->entered, (Names{"zone", "zone"}));
}

// The boxes are 1 m wide, so at a distance of 1.15 the gap is 1.15 - 0.5 - 0.5 = 0.15. Turned by
// 45 degrees, b reaches 0.707 towards a, and 1.15 - 0.707 = 0.443 is less than a's half width of
// 0.5.
TEST_F(Media, RotatedBoxesCollideByTheirTrueShape) {
  auto a = add_volume("a", {}, true), b = add_volume("b", {1.15f, 0, 0});
  world.run(100ms);
  EXPECT_EQ(a->entered, Names{}) << "their sides lie 0.15 apart";
  b->node().euler({0, 45, 0});
  world.run(100ms);
  EXPECT_EQ(a->entered, Names{"b"}) << "turned, a corner reaches in";
}

TEST_F(Media, SharedMaterialsChangeTogetherAndCopiesDoNot) {
  auto shared = spawn("one")->add<MeshRenderer>(), also_shared = spawn("other")->add<MeshRenderer>(),
       separate = spawn("own")->add<MeshRenderer>();
  for (auto& r : {shared, also_shared, separate}) r->material = material("ball");
  // own_material() gives this renderer a copy before the colour is written, so the material that
  // the other two share keeps its own colour.
  separate->own_material().color = Color::hex(0x00ff00);
  shared->material->color = Color::hex(0xff0000);
  EXPECT_EQ(also_shared->material->color, Color::hex(0xff0000));
  EXPECT_EQ(separate->material->color, Color::hex(0x00ff00));
  // Puts the shared material back into a renderer that already had a copy. The next own_material()
  // must copy again; if the renderer merely remembered that it once had its own, the blue would
  // reach the shared material.
  separate->material = material("ball");
  separate->own_material().color = Color::hex(0x0000ff);
  EXPECT_EQ(also_shared->material->color, Color::hex(0xff0000)) << "a shared material that is set later stays shared";
}

TEST_F(Media, AHeldPictureCatchesUpAfterwards) {
  auto ball = spawn("ball");
  ball->add<MeshRenderer>()->mesh.name = "ball";
  // Moves the node first, lets 30 ms pass and then gathers what would be drawn. The ball is the
  // only mesh in the scene, so it is item 0.
  const auto drawn_x_at = [&](float x) {
    ball->local.position.x = x;
    world.run(30ms);
    Frame frame;
    gather(frame);
    return frame.items.at(0).transform.origin.x;
  };
  EXPECT_EQ(drawn_x_at(1), 1);
  // The three draws that follow come about 30, 60 and 90 ms after this call. The first two fall
  // within the 80 ms and show x = 2; the third lies beyond them and jumps to 4, leaving out 3.
  freeze_world_picture(0.08);
  EXPECT_EQ(drawn_x_at(2), 2);
  EXPECT_EQ(drawn_x_at(3), 2);
  // Only the picture is held: the node itself has moved on to 3, so game logic isn't affected.
  EXPECT_EQ(ball->position().x, 3);
  EXPECT_EQ(drawn_x_at(4), 4);
}

// Bones carry points of the rest pose to where the nodes now put them. The figure's own position
// and turn are given on purpose and must not appear in the result, which is relative to the
// figure.
TEST_F(Media, AFigureHasThePoseOfItsNodes) {
  const auto figure = spawn("figure"), hip = spawn("Hip_Root", figure), neck = spawn("Neck", hip);
  spawn("body", figure)->add<SkinnedMesh>()->mesh.name = "ball";
  figure->local = {{5, 0, 0}, Quaternion::from_euler({0, 90, 0}), {1, 1, 1}};
  hip->local.position = {0, 0.5f, 2};
  neck->local = {{0, 1, 0}, Quaternion::from_euler({0, 0, 180}), {1, 1, 1}};
  Frame frame;
  gather(frame);
  const Bones& bones = frame.bones.at(std::size_t(frame.items.at(0).bones));
  const Vector3 rest_hip{0, 0.8642f, 0}, above_rest_neck{0, 1.4222f + 0.1f, -0.006f};  // data/tables/skeleton.tsv
  EXPECT_LE(distance(bones[0].point(rest_hip), {0, 0.5f, 2}), 1e-4f);
  // The neck node lies at 0.5 + 1 = 1.5 above the figure's origin. Turned by 180 degrees about z,
  // a point 0.1 above the resting neck ends up 0.1 below it, at 1.4.
  EXPECT_LE(distance(bones[3].point(above_rest_neck), {0, 1.5f - 0.1f, 2}), 1e-4f) << "the neck is upside down";
}

TEST_F(Media, PastMomentsCanBeReplayed) {
  auto ball = spawn("ball");
  ball->add<MeshRenderer>()->mesh.name = "ball";
  const auto drawn_x_after =
      [&](int frames) {  // the ball moves a metre a second; most frames of a hidden game aren't drawn
        for (int i = 0; i < frames; ++i) {
          // The position is the game time itself, so a drawn x can be read as the moment that is
          // being shown. It is set before the step and therefore lags one frame, about 0.017,
          // which the tolerances allow for.
          ball->local.position.x = float(now().game);
          world.run(RealTime(1s) / 60);
          move_effects();
        }
        Frame frame;
        gather(frame);
        return frame.items.at(0).transform.origin.x;
      };
  drawn_x_after(1);
  const double start_time = now().game;
  // Recording has to begin before the moments that are to be replayed; the following 30 frames
  // give it half a second of past.
  record_world(2);
  const float undelayed_x = drawn_x_after(30);
  EXPECT_NEAR(undelayed_x, start_time + 0.5, 0.04);
  // Each pair holds a game time and the moment to show then, with a straight line between pairs.
  // At +0.75, halfway from 0.5 to 1, the picture shows the middle of 0.3 and 0.4, which is 0.35.
  // At +1.25 it shows the middle of 0.4 and 1.5, which is 0.95.
  show_delayed(
      {{start_time + 0.5, start_time + 0.3}, {start_time + 1, start_time + 0.4}, {start_time + 1.5, start_time + 1.5}});
  EXPECT_NEAR(drawn_x_after(15), start_time + 0.35, 0.04) << "slowly";
  EXPECT_NEAR(ball->position().x, start_time + 0.75, 0.04);
  // Here the picture runs through 1.1 s of the past in half a second, more than twice as fast as
  // the game, so one frame of difference counts for more and the tolerance is doubled.
  EXPECT_NEAR(drawn_x_after(30), start_time + 0.95, 0.08) << "it catches up";
  // At +1.75 the last pair is over, and the picture is again the present one.
  EXPECT_NEAR(drawn_x_after(30), start_time + 1.75, 0.04);
}

// A remembered moment holds a reference to the ball's material, so the use count tells how many
// moments are kept. Adding one moment in each frame of a pause would raise it without end.
TEST_F(Media, APausedGameRemembersOneMoment) {  // a broken link can pause it for minutes
  const auto paint = std::make_shared<Material>();
  const auto ball = spawn("ball")->add<MeshRenderer>();
  ball->mesh.name = "ball";
  ball->material = paint;
  record_world(2);
  time_scale(0);
  const auto material_uses_after = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      world.run(RealTime(1s) / 60);
      move_effects();
    }
    return paint.use_count();
  };
  // Three frames let the count settle after the pause begins; sixty more must then leave it
  // unchanged.
  const auto expected_uses = material_uses_after(3);
  EXPECT_EQ(material_uses_after(60), expected_uses);
  time_scale(1);
}

// The camera sees 20 * tan(7°) = 2.456 m above and below its axis at a distance of 20 m. Points
// placed at known parts of that rectangle must come back as the same parts, counted from the lower
// left corner, with the distance as z.
TEST_F(Media, ACameraFindsPlacesOnTheScreen) {
  auto node = spawn("camera");
  node->local.position = {1, 8, 45};
  node->euler({11, 180, 0});
  auto camera = node->add<Camera>();
  camera->fov = 14;
  const float half_height = 20 * sine(7) / cosine(7),
              half_width = half_height * camera->aspect();  // of what it sees 20 m away
  for (Vector2 part : {Vector2{0.5f, 0.5f}, {0, 0}, {1, 0.25f}}) {
    const Vector3 place = node->matrix().point({(part.x * 2 - 1) * half_width, (part.y * 2 - 1) * half_height, 20});
    EXPECT_LT(distance(camera->world_to_screen(place), {part.x, part.y, 20}), 0.001f);
  }
  const Vector3 middle = node->matrix().point({0, 0, 20});
  // The shift is a part of the screen's height: what was at 0.5 is now expected at 0.5 - 0.2 =
  // 0.3.
  camera->shift = -0.2f;
  EXPECT_LT(distance(camera->world_to_screen(middle), {0.5f, 0.3f, 20}), 0.001f);
  // The camera is turned by 180 degrees and looks against the z axis, so a larger world x gives a
  // smaller screen x.
  EXPECT_LT(camera->world_to_screen({5, 0, 0}).x, camera->world_to_screen({0, 0, 0}).x)
      << "from the bowler's end, +x lies on the left";
}

TEST_F(Media, UnknownCharactersAndBrokenTextAreHarmless) {
  // Holds the letter a, a two-byte é, a byte that can't occur in UTF-8, and a three-byte sign that
  // loses its last byte below.
  std::string_view text = "a\xc3\xa9\xff\xe2\x82\xac";
  text.remove_suffix(1);  // cuts the last letter
  std::u32string letters;
  while (!text.empty()) letters += next_letter(text);
  // An unreadable byte becomes one replacement sign and the reading goes on with the next byte.
  // That makes one for ff and two for the remains e2 82 of the cut sign.
  EXPECT_EQ(letters, U"a\u00e9\ufffd\ufffd\ufffd");
  // A sign that the font may lack still takes up room, so text that contains it keeps a sensible
  // width.
  EXPECT_GT(font("display").width("\U0001F3CF"), 0);
  EXPECT_GT(font("display").width("W"), font("display").width("i"));
}

// shape() turns letters into placed glyphs, and their number tells whether signs were joined. The
// Latin text has nine characters including the space, so a joined "fi" would give eight.
TEST_F(Media, ComplexScriptsAreShapedCorrectly) {
  Font& display = font("display");
  const auto glyphs = [&](std::string_view text) { return display.shape(text).size(); };
  EXPECT_EQ(glyphs("Wicket fi"), 9u) << "Latin letters form no ligatures";
  EXPECT_EQ(glyphs("\u0915\u094d\u0937"), 1u) << "three signs, one Devanagari letter";
  EXPECT_EQ(glyphs("\u0644\u0627"), 1u) << "lam and alef form one glyph";
  int breaks = 0;
  // Of the five signs, the third is a comma, which must not begin a line, and the first has no
  // place before it where the text could break. The three others remain.
  for (const PlacedGlyph& glyph : display.shape("\u4f60\u597d\uff0c\u677f\u7403")) breaks += glyph.may_begin_line;
  EXPECT_EQ(breaks, 3) << "a line may begin with any sign but the comma";
}

TEST_F(Media, LettersAreDrawnUpright) {
  Font& display = font("display");
  Glyph& letter = *display.shape("L").front().glyph;
  display.draw(letter);
  // The atlas is fetched after draw(), because drawing can replace it with a larger texture.
  const Texture& atlas = *display.atlas();
  const Vector2 size = letter.picture_high - letter.picture_low;
  // picture_low and picture_high are parts of the atlas between 0 and 1, so they are scaled by its
  // width and height to find a shade, which is stored row by row.
  const auto is_ink = [&](float right, float up) {  // at this part of the letter's width and height
    const Vector2 at = letter.picture_low + Vector2{right * size.x, up * size.y};
    return atlas.shades.at(std::size_t(at.y * float(atlas.height)) * atlas.width +
                           std::size_t(at.x * float(atlas.width))) > 127;
  };
  // The first point lies on the stem of the L and the second on its foot. In a letter drawn upside
  // down the foot would be near 0.65, close to the point that must be empty.
  EXPECT_TRUE(is_ink(0.4f, 0.7f) && is_ink(0.6f, 0.35f));
  EXPECT_FALSE(is_ink(0.6f, 0.7f));
}

TEST_F(Media, TheGlyphAtlasGrows) {
  Font growing_font(installed_path("assets/fonts/text.ttf"));
  const TexturePtr before = growing_font.atlas();
  // Draws one Chinese sign after another until the atlas is replaced. The upper limit of 0x5400
  // ends the loop after 1536 signs if that doesn't happen, and the comparison of heights below
  // then fails.
  for (int sign = 0x4e00; sign < 0x5400 && growing_font.atlas() == before; ++sign) {
    // Builds the three UTF-8 bytes by hand: 4 bits, 6 bits and 6 bits of the code. For 0x4e00 this
    // gives e4 b8 80.
    std::string text{char(0xe0 | sign >> 12), char(0x80 | (sign >> 6 & 0x3f)), char(0x80 | (sign & 0x3f))};
    growing_font.draw(*growing_font.shape(text).front().glyph);
  }
  EXPECT_GT(growing_font.atlas()->height, before->height);
  const Glyph& first = *growing_font.shape("\u4e00").front().glyph;
  // The place is stored as a part of the height, so it has to be recomputed when the atlas grows.
  // Multiplied by the new height it must still give one of the first rows.
  EXPECT_LT(first.picture_low.y * growing_font.atlas()->height, 200) << "earlier glyphs keep their place";
}

TEST_F(Media, SoundsEndMusicFadesAndVolumesMultiply) {
  const int crowd = audio::play_music({"crowdSound2"});
  // A name without a file must not fail, nor leave an entry behind in the list of what is playing.
  audio::play({"nothing of that name"});
  EXPECT_EQ(audio::play_music({"crowdSound2"}), crowd) << "the same music plays only once";
  world.run(1s);
  ASSERT_EQ(audio::playing().size(), 1u) << "a missing sound is over at once";
  EXPECT_EQ(audio::playing()[0].id, crowd);
  audio::set_master_volume(0.5f);
  audio::duck(0.5f);
  // The master volume and the ducking are multiplied: 0.5 * 0.5 = 0.25.
  EXPECT_FLOAT_EQ(audio::effective_volume(), 0.25f);
  audio::stop_effects();
  EXPECT_EQ(audio::playing().size(), 1u);
  // Fades for half a second. After 400 ms the music is still listed, and after 600 ms it is gone.
  audio::stop_music(0.5);
  world.run(400ms);
  EXPECT_EQ(audio::playing().size(), 1u);
  // This call also starts the music anew, beside the fading one. The single entry counted 200 ms
  // later is therefore the new one.
  EXPECT_NE(audio::play_music({"crowdSound2"}), crowd) << "what fades out won't be heard much longer";
  world.run(200ms);
  EXPECT_EQ(audio::playing().size(), 1u);
}

// Otherwise speech would crackle after each late packet.
TEST_F(Media, AStreamCollectsSoundAgainAfterAGap) {
  audio::Stream speech;
  // Sends the given length of one-channel sound, then mixes 60 ms of two-channel sound into
  // silence, so that a positive sample can only come from the stream.
  const auto is_heard = [&](int sent_milliseconds) {
    speech.push(std::vector<float>(std::size_t(audio::sample_rate * sent_milliseconds / 1000), 1));
    std::vector<float> heard(2 * audio::sample_rate * 60 / 1000);
    speech.mix_into(heard);
    return std::ranges::any_of(heard, [](float sample) { return sample > 0; });
  };
  // Ten milliseconds are too little to begin with, while the 40 after them are enough. Mixing asks
  // for 60 ms, more than was sent altogether, so the stream runs dry and has to collect again: the
  // last ten stay silent.
  EXPECT_FALSE(is_heard(10));
  EXPECT_TRUE(is_heard(40));
  EXPECT_FALSE(is_heard(10));
}

TEST_F(Media, AMinimisedGameIsSilent) {
  ::setenv("SDL_AUDIODRIVER", "dummy", 1);
  // The dummy driver must be chosen before this line, where the device is opened, and works
  // without sound hardware. It is unset right afterwards so that later tests don't inherit it.
  const Speakers speakers(world, "");
  ::unsetenv("SDL_AUDIODRIVER");
  ASSERT_TRUE(speakers.is_open());
  // SDL numbers the devices it opens from 2, since 1 is kept for its older SDL_OpenAudio
  // interface.
  constexpr SDL_AudioDeviceID first_device = 2;
  world.signal(World::Signal::paused);
  EXPECT_EQ(SDL_GetAudioDeviceStatus(first_device), SDL_AUDIO_PAUSED);
  world.signal(World::Signal::resumed);
  EXPECT_EQ(SDL_GetAudioDeviceStatus(first_device), SDL_AUDIO_PLAYING);
}

TEST_F(Media, FrequentSoundsAlternateTheirRecordings) {
  const auto file = player_folder() + "/heard.wav";
  // With a file name, the speakers write what is mixed into a WAV file that can be compared
  // afterwards.
  Speakers speakers(world, file);
  for (int play = 0; play < 4; ++play) {
    audio::play({"gulls"});
    world.run(2s, 20ms);
  }
  // The file is read only after finish() has completed it.
  ASSERT_TRUE(speakers.finish());
  const auto recording = read_whole_file(file);
  ASSERT_TRUE(recording);
  // Cuts out the two seconds that belong to one play: 44 bytes of WAV header, then four bytes for
  // each moment, as two channels have 16 bits each.
  const auto recording_of = [&](std::size_t play) {
    constexpr std::size_t head = 44, length = 2 * audio::sample_rate * 4;
    return std::string_view(*recording).substr(head + play * length, length);
  };
  // Plain comparisons inside EXPECT_TRUE keep a failure from printing whole recordings. Three
  // plays differ from each other and the fourth equals the first byte for byte, so the recordings
  // take turns in a fixed cycle.
  EXPECT_TRUE(recording_of(0) != recording_of(1) && recording_of(1) != recording_of(2) &&
              recording_of(2) != recording_of(0));
  EXPECT_TRUE(recording_of(3) == recording_of(0));
  std::filesystem::remove(file);
}

TEST_F(Media, ASoundFileIsDecodedSampleBySample) {
  const std::string bytes = *read_whole_file(installed_path("assets/sounds/aimSet.ogg"));
  Decoder decoder(bytes);
  ASSERT_TRUE(decoder.is_open());
  int frames = 0, changes = 0;
  float last = 0, loudest = 0;
  while (const auto frame = decoder.next(false)) {
    ++frames;
    // Counts how often a sample differs from the one before it. A decoder that repeated samples or
    // returned whole blocks of one value would stay below half of the frames.
    changes += frame->left != std::exchange(last, frame->left);
    loudest = std::max(loudest, std::abs(frame->left));
  }
  EXPECT_GT(frames, audio::sample_rate / 10);
  EXPECT_GT(changes, frames / 2);
  EXPECT_GT(loudest, 0.05f);
}

TEST_F(Media, ARestartedHumPlaysOnce) {
  const auto file = player_folder() + "/hum.wav";
  Speakers speakers(world, file);
  // Shifts the first play to 0.1 s. The four plays then start at 0.1, 2.1, 4.1 and 6.1 s, and the
  // stop comes at 8.1 s; the times measured below follow from this.
  world.run(100ms, 20ms);
  const auto play_hum = [&] {
    audio::play({"onBowlingStart"});
    world.run(2s, 20ms);
  };
  for (int play = 0; play < 4; ++play) play_hum();
  audio::stop_effects();
  world.run(2s, 20ms);
  ASSERT_TRUE(speakers.finish());
  const auto recording = read_whole_file(file).value_or("");
  // Root of the mean square over a span of the recording, both channels together. It divides by
  // bytes instead of samples, which makes each result smaller by the same factor and doesn't
  // matter, as results are only compared with each other or with zero.
  const auto loudness = [&](double from, double to) {
    double sum = 0;
    // Rounds to a whole moment before multiplying by 4, so that reading can't begin in the middle
    // of a sample or with the wrong channel.
    const auto byte_offset = [](double second) { return 44 + std::size_t(second * audio::sample_rate) * 4; };
    for (std::size_t at = byte_offset(from); at < byte_offset(to); at += 2) {
      std::int16_t sample;
      std::memcpy(&sample, recording.data() + at, 2);
      sum += double(sample) * sample;
    }
    return std::sqrt(sum / double(byte_offset(to) - byte_offset(from)));
  };
  const double once = loudness(0.8, 2);
  EXPECT_GT(once, 0);
  // Four hums that overlap without being in step would add their energy, and the root of 4 is 2. A
  // ratio near 1 shows that a restart replaces the hum that is still playing.
  EXPECT_NEAR(loudness(6.8, 8) / once, 1, 0.25) << "four at once are twice as loud";
  EXPECT_LT(loudness(0.1, 0.15), once / 4) << "it fades in";
  EXPECT_GT(loudness(8.1, 8.2), once / 4) << "and fades out";
  EXPECT_EQ(loudness(9, 10), 0);
  std::filesystem::remove(file);
}

TEST(Pictures, AreTakenWithoutAWindow) {
  const auto file = player_folder() + "/shot.png";
  // The second turn shows that pictures can still be taken after the first world and what it used
  // are gone.
  for (int time = 0; time < 2; ++time) {
    World world;
    try {
      take_screenshot(file);
    } catch (const std::exception& e) { GTEST_SKIP() << e.what(); }
    world.step(1ms);
    // remove() returns true only if the file existed, so this checks that the picture was written
    // and tidies up at once.
    EXPECT_TRUE(std::filesystem::remove(file)) << "world " << time;
  }
}

// One ball needs a large texture and the other none. While the texture is being read, a frame that
// showed just the plain ball would be incomplete, so in each filmed picture both balls must be lit
// or both dark.
TEST_F(Media, AFrameIsShownOnlyWhenComplete) {
  // The last argument 0 keeps a driver that is already set in the environment.
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  std::optional<Screen> window;
  try {
    window.emplace(world, Screen::window, 120, 120);
  } catch (const std::exception& e) { GTEST_SKIP() << e.what(); }
  auto camera = spawn("camera");
  camera->local.position = {0, 0, -3};
  camera->add<Camera>()->clear = Clear::color;
  camera->get<Camera>()->background = {0, 0, 0, 1};
  for (const float side : {-0.87f, 0.87f}) {
    auto ball = spawn("ball");
    ball->local = {{side, 0, 0}, {}, {12, 12, 12}};
    ball->add<MeshRenderer>()->mesh = {"ball"};
    ball->get<MeshRenderer>()->material = std::make_shared<Material>();
    if (side > 0) ball->get<MeshRenderer>()->material->texture = texture("textures/crowd_1");  // it takes long to read
  }
  const auto folder = player_folder() + "/seen";
  run_step("film " + folder + " 0.05 40");
  for (int frame = 0; frame < 3; ++frame) {
    world.step(20ms);
    window->present();
  }
  int pictures = 0;
  for (auto& file : std::filesystem::directory_iterator(folder)) {
    Texture seen;
    ASSERT_TRUE(read_png(file.path(), seen));
    // Looks at row 60, the middle one, and leaves out the alpha byte, as the black background is
    // opaque as well.
    const auto is_lit = [&](int x) { return (seen.pixels.at(60 * 120 + std::size_t(x)) & 0xffffff) != 0; };
    EXPECT_EQ(is_lit(30), is_lit(90)) << file.path() << ": only one of two balls";
    ++pictures;
  }
  // Without this the test would pass with an empty folder, where the loop above compares nothing.
  EXPECT_GT(pictures, 0);
  std::filesystem::remove_all(folder);
}

// Joins the names with a space after each, so one string tells which buttons were clicked, in
// which order and how often.
struct ClickLog : Component {
  std::string clicked_buttons;
  void on_click(Button& button) { clicked_buttons += button.node().name + " "; }
};

// A click must go to a button that the player sees and that is still there. While a missing
// picture holds back the next frame, the scene has already changed but the window shows the old
// one, and presses fall into that gap.
TEST_F(Media, APressCountsForWhatThePlayerSees) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  std::optional<Screen> window;
  try {
    window.emplace(world, Screen::window, 120, 120);
  } catch (const std::exception& e) { GTEST_SKIP() << e.what(); }
  const auto frame = [&] {
    world.step(20ms);
    window->present();
  };
  // The events only enter SDL's queue here; they take effect when the window next fetches them, in
  // pump() or present().
  const auto press = [] {  // in the middle
    for (const auto type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
      SDL_Event event{.type = type};
      event.button.button = SDL_BUTTON_LEFT;
      event.button.x = event.button.y = 60;
      SDL_PushEvent(&event);
    }
  };
  // load() returns the problems it found, so an empty list means that the scene was understood.
  // Later nodes lie over earlier ones: Shop covers Ranks, and both cover Veil.
  ASSERT_EQ(world.load("S", R"xml(<scene><node name="Canvas" anchor="fill" pivot="0, 0"><Canvas/>
    <node name="Veil" anchor="fill"><Button/></node>
    <node name="Ranks" size="600, 300"><Picture picture="ui/white"/><Button/></node>
    <node name="Shop" size="600, 300"><Picture picture="ui/white"/><Button/></node>
    <node name="New" at="0, 700" size="300, 300"><Picture/></node></node></scene>)xml"),
            std::vector<std::string>());
  const auto click_log = spawn("presses")->add<ClickLog>();
  on_button_clicked() += {click_log, &ClickLog::on_click};
  const auto picture = find_element("New")->get<Picture>();
  const Ref<Node> buttons[] = {find_element("Veil"), find_element("Ranks"), find_element("Shop")};
  const auto show = [&](std::string_view names) {
    // Looks for the name within the given text, which works as long as no button's name is part of
    // another's. Buttons that aren't named are switched off.
    for (auto& button : buttons) button->activate(names.find(button->name) != names.npos);
  };
  const struct {
    const char *what, *before, *after, *expected_clicks;  // shown at first, and once a picture is missing
    bool pressed_before;
  } cases[] = {
      {"the visible button stays", "Ranks", "Ranks", "Ranks ", false},
      {"a button not yet visible covers it", "Ranks", "Ranks Shop", "", false},
      {"the button behind it takes its place", "Ranks Shop", "Ranks", "", false},
      {"the first press has no visible effect yet", "Ranks", "Ranks", "Ranks ", true},
      {"the button fills the whole screen", "Veil", "Veil", "", false},
  };
  // Each case needs a picture that hasn't been loaded yet; one used before would no longer hold
  // back the frame.
  int next_picture = 3;
  for (const auto& [what, before, after, expected_clicks, pressed_before] : cases) {
    click_log->clicked_buttons = "";
    show(before);
    // Three complete frames bring the "before" state into the window, so that the player really
    // sees it.
    for (int i = 0; i < 3; ++i) frame();
    if (pressed_before) {
      press();
      // Handles the first press while the scene is unchanged. Only this one may count in that
      // case: the second comes before its effect could be seen, hence one name and not two.
      window->pump();
    }
    show(after);
    picture->picture = "ui/vista_" + std::to_string(next_picture++);
    // Steps the world without presenting, so the press below arrives while the window still shows
    // the earlier frame.
    world.step(20ms);
    press();
    window->present();
    EXPECT_EQ(click_log->clicked_buttons, expected_clicks) << what;
  }
  SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 240, 120);
  window->pump();
  EXPECT_EQ(screen_size(), Vector2(240, 120)) << "the picture fills the larger window";
}

TEST(PngFiles, ReadTheSameInRowsAndAsAWhole) {
  for (const char* name : {"ui/arrow_12", "ui/badge_high_score_18", "ui/poster_5"}) {  // the three kinds that we have
    const std::string file = installed_path(std::string("assets/") + name + ".png");
    Texture whole;
    ASSERT_TRUE(read_png(file, whole));
    std::vector<std::uint32_t> rows;
    // The strips are joined in the order in which they arrive, so this also checks that they come
    // from top to bottom without gaps or overlaps.
    EXPECT_TRUE(read_png_rows(
        file, [&](Texture& strip) { rows.insert(rows.end(), strip.pixels.begin(), strip.pixels.end()); }));
    EXPECT_TRUE(std::ranges::equal(rows, whole.pixels)) << name;
  }
  EXPECT_FALSE(read_png_rows(installed_path("assets/no picture.png"), [](Texture&) {}));
}

// The reader reads only a little ahead, and then sleeps.
TEST(PictureReading, AnUrgentPictureWakesTheReader) {
  // Declared before the reader, so they are destroyed after it and its thread can't set a promise
  // that is gone. A promise set twice throws, so a picture that was read again would be noticed as
  // well.
  std::promise<void> large_is_read, needed_is_read;
  PictureReader reader([&](const WantedPicture& wanted) {
    const bool large = wanted.file == "large";
    (large ? large_is_read : needed_is_read).set_value();
    Texture picture;
    // A million pixels use up what the reader may hold in advance, so it stops before "needed"
    // although that was asked for.
    picture.pixels.resize(large ? 1'000'000 : 1);
    return MipLevels{std::move(picture)};
  });
  for (auto* file : {"large", "needed"}) reader.take_levels({file}, false);
  large_is_read.get_future().wait();
  for (int turn = 0; turn < 100; ++turn) std::this_thread::yield();  // the reader falls asleep
  // Now the same picture is wanted urgently. The reader must wake up and read it in spite of the
  // large one it still holds.
  reader.take_levels({"needed"}, true);
  // The time limit turns a reader that stays asleep into a failure instead of a test that hangs.
  EXPECT_EQ(needed_is_read.get_future().wait_for(10s), std::future_status::ready);
}

// The screen refers to the world of the base class, which is built before it and destroyed after
// it. Width and height are read in SetUp(), so a derived fixture can change them in its
// constructor.
struct Drawing : Media {  // 120 x 120 pixels
  int width = 120, height = 120;
  std::unique_ptr<Screen> screen;
  void SetUp() override {
    try {
      screen = std::make_unique<Screen>(world, Screen::hidden, width, height);
    } catch (const std::exception& e) { GTEST_SKIP() << e.what(); }
  }
  // Asks for a screenshot, lets the world run so that it is taken, and reads it back. Each call
  // therefore moves the game on by 20 ms, which matters to effects that fade.
  std::vector<std::uint32_t> picture() {
    const std::string file = player_folder() + "/picture.png";
    take_screenshot(file);
    world.run(20ms);
    Texture read;
    EXPECT_TRUE(read_png(file, read));
    std::filesystem::remove(file);
    return read.pixels;
  }
  // Two triangles cover a canvas of 1 by 1. Its y grows upwards while a texture's first row is its
  // top, so v is 1 at the lower corners. Later commands are drawn over earlier ones.
  static void fill_screen(InterfaceList& list, const std::vector<TexturePtr>& pictures) {  // one over the other
    list.canvas = {1, 1};
    list.vertices = {{0, 0, 0, 1}, {1, 0, 1, 1}, {1, 1, 1, 0}, {0, 1, 0, 0}};
    list.indices = {0, 1, 2, 0, 2, 3};
    list.commands.clear();
    for (const auto& picture : pictures) list.commands.push_back({picture, 0, 6});
  }
  // Red is the lowest byte of a pixel and row 0 is the top. The row length is fixed at 120, so
  // this doesn't fit the pictures of TallPhone.
  static int red(const std::vector<std::uint32_t>& pixels, int x, int y) {
    return int(pixels.at(std::size_t(y) * 120 + x) & 255);
  }
  // world_to_screen() counts y from the bottom and pictures count rows from the top, hence 1 - y.
  static int red_at(const std::vector<std::uint32_t>& pixels, const Ref<Camera>& camera, Vector3 place) {
    const Vector3 point = camera->world_to_screen(place);
    return red(pixels, int(point.x * 120), int((1 - point.y) * 120));
  }
};

// The sizes are set in the constructor because SetUp() creates the screen with them; 108 by 234
// pixels make ten canvas units to a pixel.
struct TallPhone : Drawing {  // its canvas is 2340 high
  TallPhone() {
    width = 108;
    height = 234;
  }
};

// The field of view holds for a 9:16 screen. A taller one keeps the width and shows more above and
// below, so the old upper edge moves inwards to 0.5 + 0.5 * 1920 / 2340 = 0.910.
TEST_F(TallPhone, ACameraSeesTheFullWidth) {
  auto camera = spawn("camera")->add<Camera>();
  camera->fov = 40;
  const float half_height = 10 * sine(20) / cosine(20);  // of the height that it sees at 9:16, 10 m away
  EXPECT_NEAR(camera->world_to_screen({half_height * 9 / 16, 0, 10}).x, 1, 0.001f);
  EXPECT_NEAR(camera->world_to_screen({0, half_height, 10}).y, 0.5f + 0.5f * 1920 / 2340, 0.001f);
}

TEST_F(TallPhone, OnlyBackdropsReachBehindTheNotch) {
  world.load("S", R"xml(<scene><node name="Canvas" anchor="fill" pivot="0, 0"><Canvas/>
    <node name="Backdrop" anchor="fill"/>
    <node name="Score" anchor="top" at="0, -80" size="640, 140"/>
    <node name="List" anchor="fill" at="0, 50" size="-40, -300"><node name="Row" anchor="wide top" pivot="0.5, 1" size="0, 90"/></node>
    </node></scene>)xml");
  world.run(50ms);
  const auto top_edge = [](const char* name) { return find_element(name)->get<Rect>()->point({0, 1}).y; };
  EXPECT_GT(notch_height(), 100);
  EXPECT_EQ(top_edge("Backdrop"), 2340);
  // Its middle is 80 below the top and half its height is 70: 2340 - 80 + 70 = 2330, then lowered
  // by the notch.
  EXPECT_EQ(top_edge("Score"), 2330 - notch_height());
  // The list is 2340 - 300 = 2040 high with its middle at 1170 + 50 = 1220, so it reaches from 200
  // to 2240. The notch lowers only the upper edge; the lower one stays at 200.
  EXPECT_EQ(top_edge("List"), 2240 - notch_height());
  // The row must follow its parent and not be lowered a second time on its own.
  EXPECT_EQ(top_edge("Row"), top_edge("List")) << "the row is anchored to the list";
  EXPECT_EQ(find_element("List")->get<Rect>()->point({0, 0}).y, 200);
}

TEST_F(Drawing, MirroredMeshesAreDrawnCorrectly) {
  auto camera = spawn("camera");
  camera->local.position = {0, 0, -3};
  camera->add<Camera>()->clear = Clear::color;
  camera->get<Camera>()->background = {0, 0, 0, 1};
  auto ball = spawn("ball");
  ball->local.scale = {12, 12, 12};
  ball->add<MeshRenderer>()->mesh = {"ball"};
  const auto plain = picture();
  // Two pictures of an unchanged scene must be equal; otherwise the comparison with the mirrored
  // one would mean little.
  EXPECT_EQ(plain, picture());
  // A negative scale reverses the order of each triangle's corners. Unless the drawing allows for
  // that, the near side is taken for the back and left out.
  ball->local.scale.x = -12;
  const auto mirrored = picture();
  EXPECT_GT(red(plain, 60, 60), 60);
  EXPECT_NEAR(red(mirrored, 60, 60), red(plain, 60, 60), 25) << "its near side shows, lit as before";
}

TEST_F(Drawing, ADistantBallStaysVisibleAndRound) {
  const auto camera = spawn("camera")->add<Camera>();
  camera->clear = Clear::color;
  camera->background = {0, 0, 0, 1};
  const auto ball = spawn("ball");
  ball->local.position = {0, 0, 60};
  ball->add<MeshRenderer>()->mesh = {"ball"};
  const auto lit_pixels = [&] {  // in the ball's middle column and row
    const auto pixels = picture();
    int high = 0, wide = 0;
    for (int i = 0; i < 120; ++i) {
      high += red(pixels, 60, i) > 0;
      wide += red(pixels, i, 60) > 0;
    }
    return std::pair(high, wide);
  };
  EXPECT_LE(lit_pixels().first, 1);
  // The least size is a part of the screen's height: 0.25 * 120 = 30 pixels, where the ball would
  // otherwise fill one at most. The three angles show that it grows equally in all directions.
  ball->get<MeshRenderer>()->least = 0.25f;
  for (const Vector3 angles : {Vector3{}, Vector3{90, 0, 0}, Vector3{0, 90, 0}}) {
    ball->euler(angles);
    const auto [high, wide] = lit_pixels();
    EXPECT_NEAR(high, 30, 2);
    EXPECT_NEAR(wide, 30, 2);
  }
  ball->get<MeshRenderer>()->least = 0.1f;
  camera->node().local.position.y = 2;
  const int height = lit_pixels().first;
  const auto ground = spawn("ground")->add<MeshRenderer>();
  // Lies just below the ball and is black, so the pixels counted are still the ball's. An enlarged
  // ball that took part in the depth test at its new size would lose its lower part here.
  ground->node().local = {{0, -0.04f, 60}, {}, {200, 1, 200}};
  ground->mesh = {"quad"};
  ground->own_material().color = {0, 0, 0, 1};
  ground->own_material().shading = Shading::plain;
  EXPECT_GT(lit_pixels().first, height * 3 / 4) << "it has not grown into the ground";
}

TEST_F(Drawing, EachLightShinesFromItsOwnSide) {
  spawn("camera")->add<Camera>()->node().local.position = {0, 0, -3};
  const auto ball = spawn("ball");
  ball->local.scale = {12, 12, 12};
  ball->add<MeshRenderer>()->mesh = {"ball"};
  constexpr Color white{1, 1, 1, 1}, black{0, 0, 0, 1};
  // The namespace is written out because the C library on some platforms has a global variable
  // called daylight, too.
  rt::daylight.to_sun = {0, 1, 0};
  for (auto [light, from_above] :
       {std::pair{&Daylight::sun, true}, {&Daylight::sky, true}, {&Daylight::ground, false}}) {
    // Leaves one light on at a time. Row 50 lies above the ball's middle and row 70 below it, so
    // their order tells from which side the light comes.
    rt::daylight.sun = rt::daylight.sky = rt::daylight.ground = black;
    rt::daylight.*light = white;
    const auto lit = picture();
    EXPECT_EQ(red(lit, 60, 50) > red(lit, 60, 70), from_above);
  }
}

// Flat marks that lie almost in one plane are ordered by their height, not by their distance from
// the eye. Each case is drawn with the black mark nearer and farther, and the result must not
// change.
TEST_F(Drawing, MarksOnTheGroundCoverEachOtherByHeight) {
  const auto eye = spawn("eye");
  eye->local.position = {0, 3, -3};
  eye->euler({45, 0, 0});
  eye->add<Camera>()->clear = Clear::color;
  const auto mark = [](Color color) {
    const auto made = spawn("mark")->add<MeshRenderer>();
    made->mesh = {"quad"};
    made->material = std::make_shared<Material>();
    made->material->blend = Blend::blend;
    made->material->shading = Shading::plain;
    made->material->color = color;
    return Ref<Node>(&made->node());
  };
  const auto black = mark({0, 0, 0, 1}), white = mark({1, 1, 1, 1});
  const struct {
    const char* what;
    float height, size;  // of the black one
    bool covers;
  } cases[] = {
      {"a lower mark", 0.02f, 1, false},
      {"a higher mark", 0.04f, 1, true},
      {"a wide one, such as worn grass below a player's shadow", 0.04f, 9, false},
  };
  white->local = {{0, 0.03f, 0}, {}, {1, 1, 1}};
  for (const auto& [what, height, size, covers] : cases)
    for (const float nearer : {-0.3f, 0.3f}) {
      // The eye stands at negative z, so a mark that is nearer by 0.3 has z = -0.3.
      black->local = {{0, height, -nearer}, {}, {size, 1, size}};
      EXPECT_EQ(red(picture(), 60, 60) < 100, covers) << what << ", nearer by " << nearer;
    }
}

static Ref<Camera> camera_before_black() {
  const auto camera = spawn("camera")->add<Camera>();
  camera->node().local.position = {0, 0, -3};
  camera->clear = Clear::color;
  camera->background = {0, 0, 0, 1};
  return camera;
}
// The quad mesh lies flat, so it is turned by -90 degrees to face the camera. It gets a material
// of its own, which a test can change without touching other quads.
static Ref<MeshRenderer> plain_quad(Vector3 position, Color color) {  // two metres wide and high, as seen by the camera
  const auto quad = spawn("quad")->add<MeshRenderer>();
  quad->node().local = {position, Quaternion::from_euler({-90, 0, 0}), {1, 1, 1}};
  quad->mesh = {"quad"};
  quad->material = std::make_shared<Material>();
  quad->material->shading = Shading::plain;
  quad->material->color = color;
  return quad;
}

TEST_F(Drawing, ATrailFadesBehindItsNode) {
  const auto camera = camera_before_black();
  const auto trail = spawn("ball")->add<Trail>();
  trail->seconds = 1;
  trail->width = 0.4f;
  for (int frame = 0; frame <= 50; ++frame) {
    // Moves from -0.5 to 0.5 in steps of 0.02, which takes about half a second. With a life of one
    // second no part of the trail has ended yet, but the older part at -0.2 must be darker than
    // the one at 0.4.
    trail->node().local.position.x = -0.5f + float(frame) / 50;
    world.run(10ms);
    move_effects();
  }
  const auto pixels = picture();
  const auto brightness = [&](float x, float y = 0) { return red_at(pixels, camera, {x, y, 0}); };
  EXPECT_GT(brightness(0.4f), brightness(-0.2f));
  EXPECT_GT(brightness(-0.2f), 0);
  // The trail is 0.4 wide and reaches 0.2 to each side, so 0.4 above it nothing is drawn.
  EXPECT_EQ(brightness(0.4f, 0.4f), 0) << "beside the trail";
  trail->clear();
  EXPECT_EQ(red(picture(), 60, 60), 0);
}

TEST_F(Drawing, ParticlesGlowUntilTheirLifeEnds) {
  camera_before_black();
  const auto sparks = spawn("sparks")->add<ParticleSystem>();
  sparks->burst = 100;
  // Without speed, gravity and spread all hundred particles stay on one spot and live equally
  // long, so chance can't change the result.
  sparks->speed = sparks->speed_spread = sparks->gravity = 0;
  sparks->size = sparks->end_size = 0.6f;
  sparks->life_spread = 0;
  sparks->colors = {{1, 0, 0, 1}};
  sparks->play();
  const auto pixels_after = [&](RealTime time) {
    for (; time > 0s; time -= 50ms) {
      world.run(50ms);
      move_effects();
    }
    return picture();
  };
  const auto burst = pixels_after(200ms);
  EXPECT_GT(red(burst, 60, 60), 200);
  // Reads the green byte. A hundred glowing particles lie over each other, and their sum must keep
  // its hue.
  EXPECT_EQ(burst.at(60 * 120 + 60) >> 8 & 255, 0) << "red, not white";
  EXPECT_EQ(red(burst, 10, 60), 0);
  EXPECT_EQ(red(pixels_after(1500ms), 60, 60), 0);
}

TEST_F(Drawing, ABallCastsAShadowAwayFromTheSun) {
  const auto camera = camera_before_black();
  camera->node().local.position = {0, 6, 0};
  camera->node().euler({90, 0, 0});
  const auto sun = spawn("sun")->add<Light>();
  // The light falls at 45 degrees, so a ball 1 m above the ground at x = -1 has its shadow around
  // x = 0. The point at 0.1 lies in it and the one at 1 outside.
  sun->node().euler({45, 90, 0});  // shines to the right
  const auto ground = plain_quad({}, {1, 1, 1, 1});
  ground->node().local = {{}, {}, {4, 1, 4}};
  ground->material->shading = Shading::lit;
  const auto ball = spawn("ball");
  ball->local = {{-1, 1, 0}, {}, {12, 12, 12}};
  ball->add<MeshRenderer>()->mesh = {"ball"};
  const auto ground_brightness = [&](float x) { return red_at(picture(), camera, {x, 0, 0}); };
  const int lit = ground_brightness(1), shaded = ground_brightness(0.1f);
  EXPECT_LT(shaded, lit * 9 / 10);
  sun->shadows = false;
  EXPECT_NEAR(ground_brightness(0.1f), lit, 3);
}

TEST_F(Drawing, OnlyTheFrontOfATranslucentFigureIsVisible) {
  camera_before_black();
  const auto front = plain_quad({0, 0, 0}, {1, 1, 1, 1}), back = plain_quad({0, 0, 1}, {1, 1, 1, 1});
  for (const auto& part : {back, front}) part->opacity = 0.5f;
  // White at half opacity over black gives about 128. If the rear quad shone through the front
  // one, it would be 0.5 + 0.25 = 0.75, or about 191.
  EXPECT_NEAR(red(picture(), 60, 60), 128, 3);
  front->node().activate(false);
  EXPECT_NEAR(red(picture(), 60, 60), 128, 3);
}

TEST_F(Drawing, ACutOutMaterialHasHolesThatHideNothing) {
  camera_before_black();
  const auto net = plain_quad({}, {1, 1, 1, 1});
  plain_quad({0, 0, 1}, {1, 0, 0, 1});  // behind it
  net->material->texture = make_texture(2, 2, {0, 0, 0, 0});
  // The texture is fully transparent. A solid material ignores that and hides the red quad with
  // black; a cut-out one must draw nothing there, nor leave a depth that would hide the quad
  // behind.
  for (const auto& [blend, shows_what_is_behind] : {std::pair{Blend::solid, false}, {Blend::cut, true}}) {
    net->material->blend = blend;
    EXPECT_EQ(red(picture(), 60, 60) > 200, shows_what_is_behind);
  }
}

TEST_F(Drawing, AMaskCutsOffWhatLiesOutside) {
  fill_interface = [](InterfaceList& list) {
    fill_screen(list, {texture("ui/white")});
    list.commands[0].clipped = true;
    // The limits are left, lower, right and upper edge as parts of the canvas, with y upwards.
    // Column 60 and row 30 lie inside; columns 20 and 100 lie at 0.17 and 0.83, and row 90 in the
    // lower half.
    std::ranges::copy(std::array{0.25f, 0.5f, 0.75f, 1.f}, list.commands[0].clip);
  };
  camera_before_black();
  const auto pixels = picture();
  EXPECT_EQ(red(pixels, 60, 30), 255);
  for (const auto& [x, y] : {std::pair{20, 30}, {100, 30}, {60, 90}}) EXPECT_EQ(red(pixels, x, y), 0) << x << ", " << y;
}

static Ref<Camera> portrait_camera(int width, int height) {
  const auto camera = spawn("portrait")->add<Camera>();
  camera->clear = Clear::color;
  camera->background = {0, 0, 0, 1};
  camera->target = camera_texture(width, height);
  return camera;
}

TEST_F(Drawing, ACameraTextureIsUprightAndCanBeBlurred) {
  auto ball = spawn("ball");
  ball->local = {{0, 0.9f, 0}, {}, {12, 12, 12}};  // in the upper half
  ball->add<MeshRenderer>()->mesh = {"ball"};
  const auto camera = portrait_camera(64, 64);
  camera->node().local.position = {0, 0, -3};
  static TexturePtr portrait;
  static bool blurred;
  portrait = camera->target;
  blurred = false;
  fill_interface = [](InterfaceList& list) {
    fill_screen(list, {portrait});
    if (blurred) list.commands.emplace_back().blur = true;
  };
  const auto sharp = picture();
  EXPECT_GT(red(sharp, 60, 24), 60) << "the ball is above";
  EXPECT_EQ(red(sharp, 60, 110), 0);
  int edge = 60;  // the ball's left rim
  while (edge > 0 && red(sharp, edge - 1, 24) > 30) --edge;
  blurred = true;
  const auto soft = picture();
  EXPECT_GT(red(soft, edge - 2, 24), red(sharp, edge - 2, 24)) << "the blur spreads over the rim";
  EXPECT_EQ(red(soft, 60, 112), 0) << "and stays upright";
  portrait = nullptr;
}

TEST_F(Drawing, AFigureBendsWithItsBones) {
  const auto camera = camera_before_black();
  camera->node().local.position = {0, 1.2f, -3};
  const auto figure = spawn("figure"), hip = spawn("Hip_Root", figure), chest = spawn("Spine2", hip);
  const auto body = spawn("body", figure)->add<SkinnedMesh>();
  body->mesh = {"figure/body_0_0"};
  body->own_material().shading = Shading::plain;
  hip->local.position = {0, 0.8642f, 0};  // as in data/tables/skeleton.tsv
  // A node's position is relative to its parent, so the hip's height is subtracted from the
  // chest's. In this pose the nodes agree with the resting skeleton and the mesh keeps its shape.
  chest->local.position = {0, 1.1762f - 0.8642f, 0};
  const auto is_lit = [&](const std::vector<std::uint32_t>& pixels, Vector3 place) {
    return red_at(pixels, camera, place) > 0;
  };
  constexpr Vector3 upright_chest{0, 1.3f, 0}, bent_chest{0.5f, 1.3f, 0}, hips{0, 0.85f, 0};
  const auto upright = picture();
  EXPECT_TRUE(is_lit(upright, upright_chest) && is_lit(upright, hips));
  EXPECT_FALSE(is_lit(upright, bent_chest));
  // Moves the chest alone by half a metre: the upper body must follow while the hips stay where
  // they were.
  chest->local.position.x = 0.5f;
  const auto bent = picture();
  EXPECT_TRUE(is_lit(bent, bent_chest) && is_lit(bent, hips));
}

TEST_F(Drawing, ALeftHandersShirtIsNotMirrored) {
  const auto camera = camera_before_black();
  camera->node().local.position = {0, 1.2f, -1.5f};
  const auto player = spawn("player")->add<MeshRenderer>();
  player->mesh = {"figure/body_0_0"};
  player->material = std::make_shared<Material>();
  player->material->shading = Shading::plain;
  const auto print = player->material->texture = make_texture(64, 64, {});
  print->repeats = true;
  for (std::size_t i = 0; i < print->pixels.size(); ++i)  // brighter to the right
    print->pixels[i] = 0xff000000 | std::uint32_t(i % 64 * 4);
  for (const float side : {1.f, -1.f})
    for (const float yaw : {0.f, 180.f}) {  // chest and back
      player->node().local.scale.x = side;
      player->node().euler({0, yaw, 0});
      const auto pixels = picture();
      EXPECT_LT(red(pixels, 50, 60), red(pixels, 70, 60)) << side << ", " << yaw;
    }
}

TEST_F(Drawing, WhatACameraTextureShowsStaysOffTheScreen) {
  camera_before_black();
  const auto portrait = portrait_camera(64, 64);
  portrait->background = {1, 0, 0, 1};
  // Gives the portrait a higher depth than the main camera. Its red background must still end up
  // in its texture and leave the rest of the screen black.
  portrait->depth = 5;
  static TexturePtr shown;
  shown = portrait->target;
  fill_interface = [](InterfaceList& list) {  // in the lower left quarter
    fill_screen(list, {shown});
    for (auto& corner : list.vertices) corner = {corner.x / 2, corner.y / 2, corner.u, corner.v};
  };
  const auto pixels = picture();
  EXPECT_EQ(red(pixels, 30, 90), 255);
  EXPECT_EQ(red(pixels, 90, 30), 0);
  shown = nullptr;
}

TEST_F(Drawing, ALargerCameraTextureDoesNotAffectOthers) {  // they share one depth buffer
  const auto camera = portrait_camera(64, 48);
  static TexturePtr portrait;
  portrait = camera->target;
  fill_interface = [](InterfaceList& list) { fill_screen(list, {portrait}); };
  // This first picture is taken with the small texture alone, so the shared buffer exists before
  // the larger camera needs a bigger one.
  EXPECT_EQ(red(picture(), 60, 60), 0);
  spawn("larger")->add<Camera>()->target = camera_texture(96, 128);
  camera->background = {1, 0, 0, 1};
  EXPECT_EQ(red(picture(), 60, 60), 255);
  portrait = nullptr;
}

TEST_F(Drawing, TheScreenCanBeCaptured) {
  auto ball = spawn("ball");
  ball->local = {{0, 0.9f, 0}, {}, {12, 12, 12}};  // in the upper half
  ball->add<MeshRenderer>()->mesh = {"ball"};
  auto eye = spawn("eye");
  eye->local.position = {0, 0, -3};
  eye->add<Camera>()->clear = Clear::color;
  eye->get<Camera>()->background = {0, 0, 0, 1};
  static TexturePtr last;
  last = camera_texture(128, 128);
  fill_interface = [](InterfaceList& list) {
    auto& command = list.commands.emplace_back();
    command.copies_screen = true;
    command.texture = last;
  };
  picture();
  // With the ball gone, what the next picture shows of it can only come from the copy.
  ball->destroy_now();
  fill_interface = [](InterfaceList& list) { fill_screen(list, {last}); };
  const auto kept = picture();
  // The ball was in the upper half and now appears in the lower one, because fill_screen() expects
  // the top row first.
  EXPECT_GT(red(kept, 60, 103), 60) << "the lowest row comes first";
  EXPECT_LT(red(kept, 60, 24), 60);
  last = nullptr;
}

TEST_F(Drawing, TheLastFrameOutlivesItsScene) {
  auto eye = spawn("eye")->add<Camera>();
  eye->clear = Clear::color;
  eye->background = {1, 0, 0, 1};
  static TexturePtr last;
  last = camera_texture(120, 120);
  EXPECT_FALSE(capture_screen(last)) << "nothing has been drawn yet";
  for (const bool is_scene_loading : {false, true}) {
    eye->background = {1, 0, 0, 1};
    // The loading is posted and so begins within the next run, in which the picture is taken.
    if (is_scene_loading) post([] { load_scene("nowhere"); });
    picture();
    last = camera_texture(120, 120);
    EXPECT_TRUE(capture_screen(last));
    eye->node().activate(false);
    // No camera is active now, and yet the screen must keep the red of the last frame instead of
    // turning black.
    EXPECT_GT(red(picture(), 60, 60), 200) << "between two scenes";
    eye->node().activate(true);
    eye->background = {0, 0, 0, 1};
    fill_interface = [](InterfaceList& list) { fill_screen(list, {last}); };
    EXPECT_GT(red(picture(), 60, 60), 200);
    EXPECT_TRUE(last->opaque) << "the layers behind it needn't be drawn";
    // Leaves the interface empty for the next turn, which would otherwise capture the old texture
    // instead of the camera's picture.
    fill_interface = [](InterfaceList&) {};
  }
  last = nullptr;
}

TEST_F(Drawing, BackgroundElementsStayOutOfCameraTextures) {
  auto portrait = spawn("portrait")->add<Camera>(), in_front = spawn("in front")->add<Camera>();
  portrait->clear = Clear::color;
  portrait->background = {0, 0, 0, 1};
  portrait->target = camera_texture(64, 64);
  in_front->clear = Clear::nothing;
  in_front->depth = 9;
  static TexturePtr seen;
  seen = portrait->target;
  fill_interface = [](InterfaceList& list) {
    fill_screen(list, {texture("ui/white"), seen});
    // Depth 7 puts the white picture below the camera with depth 9, as a background. It must not
    // be drawn into the portrait as well; that would make the black texture shown on top white.
    list.commands[0].depth = 7;
  };
  EXPECT_EQ(red(picture(), 60, 60), 0);
  seen = nullptr;
}

TEST_F(Drawing, APictureCanBeFilledFromEachSide) {
  world.load("S", R"xml(<scene><node name="Canvas" anchor="fill" pivot="0, 0"><Canvas/>
      <node name="Plain" anchor="fill"><Picture fill="0.25"/></node></node></scene>)xml");
  const auto plain = find_element("Plain")->get<rt::Picture>();
  plain->texture = make_texture(2, 2, {1, 1, 1, 1});
  camera_before_black();
  // Each point is the middle of the quarter that is filled from its side, as 15 is half of 30.
  // Every side is checked against all four points, so a fill from the wrong side shows twice.
  constexpr struct {
    FillFrom side;
    int x, y;  // a point in the filled quarter
  } cases[]{{FillFrom::left, 15, 60}, {FillFrom::right, 105, 60}, {FillFrom::top, 60, 15}, {FillFrom::bottom, 60, 105}};
  for (const auto& one : cases) {
    plain->fill_from = one.side;
    const auto pixels = picture();
    for (const auto& other : cases)
      EXPECT_EQ(red(pixels, other.x, other.y), one.side == other.side ? 255 : 0) << int(one.side) << int(other.side);
  }
}

TEST_F(Drawing, ASilhouetteShowsOnlyTheShape) {
  world.load("S", R"xml(<scene><node name="Canvas" anchor="fill" pivot="0, 0"><Canvas/>
      <node name="Shape" anchor="fill"><Picture silhouette="true" color="#ffffff"/></node>
      <node name="Plain" anchor="fill"><Picture fill_from="left" fill="0.5"/></node></node></scene>)xml");
  const auto black = make_texture(2, 2, {0, 0, 0, 1});
  for (auto* name : {"Shape", "Plain"}) find_element(name)->get<rt::Picture>()->texture = black;
  // Both textures are black. The silhouette takes only the shape from its texture and its colour
  // from the element, so it is white on the right; on the left the plain picture covers it with
  // real black.
  const auto pixels = picture();
  EXPECT_EQ(red(pixels, 30, 60), 0);
  EXPECT_EQ(red(pixels, 90, 60), 255);
}

// The painter is made after the screen, whose graphics context it draws with, and as a member of
// the derived class it is destroyed before it. Command 0 is the hidden picture and command 1 the
// front one.
struct Painting : Drawing {  // one picture fills the screen, and may hide another
  std::optional<Painter> painter;
  Frame frame;
  void SetUp() override {
    Drawing::SetUp();
    // A skip inside Drawing::SetUp() only leaves that function, so the missing screen has to be
    // noticed here.
    if (!screen) return;
    painter.emplace(true);
    fill_screen(frame.interface_list, {nullptr, nullptr});
    set_front_picture(make_texture(2, 2, {1, 1, 1, 1}));
  }
  void set_hidden_picture(const char* picture) { frame.interface_list.commands[0].texture = texture(picture); }
  void set_front_picture(const TexturePtr& picture) {
    (frame.interface_list.commands[1].texture = picture)->opaque = true;
  }
  void flip_vertically() {
    for (auto& corner : frame.interface_list.vertices) corner.y = frame.interface_list.canvas.y - corner.y;
  }
  // The result tells whether the frame could be painted completely. A patient call waits for the
  // visible pictures; an impatient one returns false while one of them is missing.
  bool paint(bool patient = false) { return painter->paint(frame, 120, 120, patient); }
};

TEST_F(Painting, HiddenPicturesLoadWithoutDelayingTheFrame) {
  for (int turn = 1; turn < 16; ++turn) {  // a new one each time, which isn't read yet
    if (turn == 8) flip_vertically();      // copies of the screen are upside down
    set_hidden_picture(("ui/badge_high_score_" + std::to_string(turn)).c_str());
    // The hidden picture has just been asked for, so a painter that waited for it would return
    // false here.
    EXPECT_TRUE(paint()) << turn;
  }
  const auto before = painter->picture_bytes();
  set_hidden_picture("textures/crowd_1");
  EXPECT_TRUE(paint(true));
  EXPECT_EQ(painter->picture_bytes(), before) << "waiting for the visible pictures loads no hidden ones";
  // Impatient frames do load hidden pictures in the background, so the byte count must change at
  // some point. The deadline ends the loop if it doesn't.
  for (const auto deadline = std::chrono::steady_clock::now() + 10s; painter->picture_bytes() == before;) {
    ASSERT_LT(std::chrono::steady_clock::now(), deadline);
    EXPECT_TRUE(paint());
    std::this_thread::sleep_for(1ms);  // the reader needs the processor, too
  }
}

TEST_F(Painting, SmallWindowsLoadSmallerPictures) {
  // Returns by how much the loaded pictures grow when this one is shown in front; a pixel takes
  // four bytes.
  const auto bytes_of = [&](const char* picture) {
    const auto before = painter->picture_bytes();
    set_front_picture(texture(picture));
    paint(true);
    return painter->picture_bytes() - before;
  };
  // The window has 120 by 120 pixels, so a reduced version is enough. The second expectation is
  // the other limit: a picture mustn't be reduced too far.
  EXPECT_LT(bytes_of("ui/super_over"), 256 * 256 * 4);
  EXPECT_GT(bytes_of("ui/badge_high_score_20"), 160 * 160 * 4);
}

TEST_F(Painting, PicturesLoadedDuringASceneStartAreKept) {
  world.run(30s);
  painter->on_scene_start();
  set_front_picture(texture("textures/heads/10"));
  paint(true);
  // One long step, as a slow scene start may cause. The impatient paint after it succeeds only if
  // the picture is still loaded.
  world.step(3s);
  EXPECT_TRUE(paint());
}

}  // namespace
