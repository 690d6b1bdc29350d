#include "engine/render/screen.hpp"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <dlfcn.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <optional>
#include <thread>

#include "engine/input/keys.hpp"
#include "engine/input/touches.hpp"
#include "engine/platform/device.hpp"
#include "engine/platform/tray.hpp"
#include "engine/render/ahead.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/font.hpp"
#include "engine/render/painter.hpp"
#include "engine/render/unseen.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/preferences.hpp"
#if defined(__has_feature) && __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
struct DriverMemory {  // memory that a graphics driver never frees isn't our leak
  DriverMemory() { __lsan_disable(); }
  ~DriverMemory() { __lsan_enable(); }
};
#else
struct [[maybe_unused]] DriverMemory {
  DriverMemory() {}
};
#endif

namespace rt {

namespace {
Vector2& pixels = initially(Vector2{1080, 1920});
Vector2& wished = initially();  // 0: as high as the desktop allows
Screen::Graphics* open_graphics = nullptr;
std::vector<std::string> shots, unwritten;  // files that wait for a picture, and files that couldn't be written
std::vector<PictureWish> wishes;            // of the unseen interface
std::vector<TexturePtr> kept_pictures;      // textures that want a copy of what is seen now
}  // namespace

Vector2 screen_size() { return pixels; }

using Clock = std::chrono::steady_clock;

// Pictures of what the player sees, at the time when they see it.
struct Film {
  std::string folder;
  Clock::duration every{};
  int taken = 0, count = 0;
  Clock::time_point begun = Clock::now();
  bool due() const { return taken < count && Clock::now() >= begun + taken * every; }
  std::string next() {  // skips late ones, so that the numbers tell the time
    taken = int((Clock::now() - begun) / every) + 1;
    return folder + "/" + std::to_string(1000 + taken - 1).substr(1) + ".png";
  }
};

static void wish(const std::string& text) {
  if (!read_value(std::string_view(text), wished) || wished.x < 100 || wished.y < 100)
    throw BadArgument(text, "Not a size like 540,960");
  pixels = wished;
}
static const bool sized =
    option("--size", "WIDTH,HEIGHT", "sets the size of the window, or of pictures without one", wish);

struct Screen::Graphics : Object {
  World& world;
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  std::unique_ptr<Painter> painter;
  Frame frame, last;                           // `last` is what the player sees
  std::optional<Real> drawn;                   // when it last drew; only used without a window
  std::uint64_t scene_began = 0, settles = 0;  // numbers of frames
  bool hidden, unwatched, away = false, whole = true, fresh = false, rests = false;
  Film film;
  TexturePtr before_scene;  // a copy of what the player sees, in case a scene begins now

  Graphics(World& world, Kind kind, int width, int height) : world(world), hidden(kind == Screen::hidden) {
    // Memory fresh from the system takes many times longer to fill. So pictures and frames reuse what others have
    // freed, on whichever thread. `settle` returns the rest.
    mallopt(M_ARENA_MAX, 1);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    if (hidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "1");  // one finger counts as the mouse
    if (SDL_InitSubSystem(SDL_INIT_VIDEO)) fail("No picture can be shown");
    survive_x_errors();
    if (width <= 0 || height <= 0) fit(width, height);
    {
      DriverMemory not_ours;
      open_window(width, height, 0);
      if (!hidden && !drawn_by_processor()) {  // on a graphics card smooth edges cost next to nothing
        close_window();
        open_window(width, height, 4);
      }
    }
    unwatched = std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";
    SDL_GL_SetSwapInterval(unwatched ? 0 : 1);
    int w = 0, h = 0;
    SDL_GL_GetDrawableSize(window, &w, &h);
    pixels = {float(w), float(h)};
    painter = std::make_unique<Painter>(drawn_by_processor());
    world.draw += {this, &Graphics::draw};
    world.scene_loaded += {this, &Graphics::scene_begins};
    open_graphics = this, reads_ahead = !hidden;
    copied_text = [] {
      const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
      return std::string(text ? text.get() : "");
    };
    copy_text = [](const std::string& text) { SDL_SetClipboardText(text.c_str()); };
    if (!unwatched)
      device::hand_to_system = [](const std::string& address) {
        if (SDL_OpenURL(address.c_str()))
          log(Level::warning, std::string("The system opens no links: ") + SDL_GetError());
      };
    if (!unwatched) tray::bring_to_front = [this] { SDL_RestoreWindow(window), SDL_RaiseWindow(window); };
  }

  ~Graphics() override {  // the world may be gone already; it forgets its listeners by itself
    reads_ahead = false, wanted_soon().clear(), kept_pictures.clear(), before_scene = {};
    if (open_graphics == this)
      open_graphics = nullptr, copied_text = {}, copy_text = {}, device::hand_to_system = {}, tray::bring_to_front = {};
    painter.reset();
    close_window();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    pixels = {1080, 1920};
  }

  // A broken graphics driver causes X errors, which end the program by default. If the X server itself goes away, the
  // program must end, but first it saves what the player has won.
  static void survive_x_errors() {
    using Handler = int (*)(void* display, void* error);
    if (auto* set_handler = reinterpret_cast<Handler (*)(Handler)>(dlsym(RTLD_DEFAULT, "XSetErrorHandler")))
      set_handler([](void*, void*) { return 0; });
    using LastHandler = int (*)(void* display);
    if (auto* set_handler = reinterpret_cast<LastHandler (*)(LastHandler)>(dlsym(RTLD_DEFAULT, "XSetIOErrorHandler")))
      set_handler([](void*) -> int {
        World::current().finish();
        preferences::save();
        std::_Exit(1);
      });
  }

  void scene_begins() {
    painter->scene_begins();
    forget_scene_files();
    scene_began = now().frame, settles = scene_began + 600;
  }

  // Returns unused memory to the system every ten seconds. The next frames take longer, because they request some of it
  // again, so the first frames of a scene are spared.
  void settle() {
    settles = now().frame + 600;
    malloc_trim(0);
  }

  [[noreturn]] static void fail(const std::string& what) {
    const std::string reason = SDL_GetError();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw std::runtime_error(what + ": " + reason + ".");
  }

  void fit(int& width, int& height) const {  // portrait, as high as the desktop allows
    width = 1080, height = 1920;
    if (wished.x > 0) return void((width = int(wished.x), height = int(wished.y)));
    SDL_Rect desktop;
    if (hidden || SDL_GetDisplayUsableBounds(0, &desktop)) return;
    constexpr int title_bar = 40;
    height = std::min(height, desktop.h - title_bar);
    width = std::min(height * 9 / 16, desktop.w);
  }

  bool drawn_by_processor() {
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return renderer.find("llvmpipe") != renderer.npos || renderer.find("softpipe") != renderer.npos;
  }

  void close_window() {
    if (context) SDL_GL_DeleteContext(std::exchange(context, nullptr));
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
  }

  void open_window(int width, int height, int samples) {
    const struct {
      int profile, major, minor, samples;
    } wanted[] = {{SDL_GL_CONTEXT_PROFILE_ES, 3, 0, samples},
                  {SDL_GL_CONTEXT_PROFILE_CORE, 3, 3, samples},
                  {SDL_GL_CONTEXT_PROFILE_ES, 3, 0, 0},
                  {SDL_GL_CONTEXT_PROFILE_CORE, 3, 3, 0}};
    for (auto [profile, major, minor, smoothing] : wanted) {
      SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, smoothing > 0);
      SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, smoothing);
      SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, profile);
      SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, major);
      SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minor);
      SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
      window = SDL_CreateWindow("Cricket", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
      if (window && (context = SDL_GL_CreateContext(window))) return;
      close_window();
    }
    fail("The graphics of this machine can't show the game (OpenGL ES 3.0 or OpenGL 3.3 is needed)");
  }

  void draw() {  // at the end of world.step
    // Setting up a scene and drawing it for the first time both take long, so they happen in two frames.
    const bool sets_up = scene_began == now().frame;
    if (away || (shots.empty() && wishes.empty() && (hidden || !world.shown || sets_up))) return move_effects();
    const bool kept = hidden || !shots.empty() || !wishes.empty();
    // If the last picture had to be drawn again, that took as long as a frame, so the new one waits for the next frame.
    rests = keep_last() && !kept && !rests;
    if (rests) return move_effects();
    gather(frame);
    if (nothing_is_seen(frame)) std::swap(frame, last);  // between two scenes the old picture stays
    whole = painter->paint(frame, int(pixels.x), int(pixels.y), kept);
    fresh = true;
    if (!kept) prepare_letters();
    if (now().frame > settles) settle();
    if (!shots.empty()) {
      const Texture picture = painter->read_screen(int(pixels.x), int(pixels.y));
      for (auto& file : std::exchange(shots, {}))
        if (!write_png(file, picture)) world.report_text("No picture in " + file), unwritten.push_back(file);
    }
    for (auto& wish : std::exchange(wishes, {})) {
      const bool written = write_png(wish.png_file, painter->picture(wish.from, wish.to, wish.width, wish.height));
      if (wish.done) post([done = wish.done, written] { done(written); });
    }
    if (hidden) keep_before_scene(), swap(), std::swap(frame, last), drawn = now().real;
  }

  static bool nothing_is_seen(const Frame& in) {
    return std::ranges::all_of(in.views, [](auto& view) { return bool(view.target); }) &&
           std::ranges::all_of(in.interface_list.commands, [](auto& command) { return command.depth >= unseen; });
  }

  bool keep_last() {  // true: it had to be drawn again
    if (before_scene && before_scene->opaque && kept_pictures.size() == 1) {
      painter->give(std::exchange(before_scene, {}), kept_pictures.front());
      return kept_pictures.clear(), false;
    }
    auto& commands = last.interface_list.commands;
    const std::size_t drawn = commands.size();
    for (auto& into : std::exchange(kept_pictures, {})) {
      auto& copy = commands.emplace_back();
      copy.keep = true, copy.depth = unseen - 1, copy.texture = into;
    }
    const bool wanted = commands.size() > drawn;
    if (wanted) painter->paint(last, int(pixels.x), int(pixels.y), true);
    commands.resize(drawn);
    return wanted;
  }

  // The first frame of a scene takes longest. So what was seen before is copied now, and needn't be drawn again then.
  // Memory for the copy is reserved in an earlier frame, while the scene's files are read.
  void keep_before_scene() {
    const auto comes = [](const World::SceneChange& change) { return bool(change.loading); };
    const auto begins = [](const World::SceneChange& change) { return change.loading && change.loading->may_activate; };
    const int width = int(pixels.x), height = int(pixels.y);
    if (std::ranges::none_of(world.scene_changes, comes)) before_scene = {};
    else if (!before_scene || before_scene->width != width || before_scene->height != height)
      painter->make_room(before_scene = camera_texture(width, height));
    if (std::ranges::any_of(world.scene_changes, begins)) painter->keep(before_scene);
  }

  void swap() {
    if (film.due()) write_png(film.next(), painter->read_screen(int(pixels.x), int(pixels.y)));
    SDL_GL_SwapWindow(window);
    if (unwatched) glFinish();  // nothing waits for this screen, so frames would pile up in memory
  }

  void present() {
    const auto enough = Clock::now() + 20s;  // a graphics card that no longer responds mustn't block the game
    for (auto next_sign = Clock::now() + 300ms; !whole && !away && !quitting();) {  // short waits need no sign
      if (Clock::now() > enough) {
        painter->paint(frame, int(pixels.x), int(pixels.y), true);
        break;
      }
      if (painter->fetch()) whole = painter->paint(frame, int(pixels.x), int(pixels.y), false);
      else if (Clock::now() < next_sign) std::this_thread::sleep_for(2ms);
      else {
        show_wait();
        next_sign = Clock::now() + 60ms;
      }
      pump();
    }
    if (!std::exchange(fresh, false)) return;
    keep_before_scene();
    swap();
    std::swap(frame, last);
  }

  // Shows the last picture, with a turning sign in its corner.
  void show_wait() {
    InterfaceList& list = last.interface_list;
    const auto vertices = list.vertices.size(), indices = list.indices.size(), commands = list.commands.size();
    const float turn = -240 * std::chrono::duration<float>(Clock::now().time_since_epoch() % 60s).count();
    const auto add = [&](const char* picture, float size, Color color, float angle) {
      const auto first = std::uint32_t(list.vertices.size());
      const float x = size / 2 * (cosine(angle) - sine(angle)), y = size / 2 * (cosine(angle) + sine(angle));
      const Vector2 at{list.canvas.x - 110, 110};
      const float corners[4][4] = {{x, y, 1, 0}, {-y, x, 0, 0}, {-x, -y, 0, 1}, {y, -x, 1, 1}};
      for (auto [dx, dy, u, v] : corners) list.vertices.push_back({at.x + dx, at.y + dy, u, v, packed(color)});
      list.commands.push_back({texture(picture), std::uint32_t(list.indices.size()), 6});
      list.commands.back().depth = 4000;
      for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) list.indices.push_back(first + corner);
    };
    add("ui/glow", 260, {0.02f, 0.06f, 0.18f, 0.9f}, 0);
    add("ui/loader", 90, {}, turn);
    if (painter->paint(last, int(pixels.x), int(pixels.y), false)) swap();
    list.vertices.resize(vertices), list.indices.resize(indices), list.commands.resize(commands);
  }

  void pump() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) take(event);
  }

  // ---- events from the player and the desktop

  void take(const SDL_Event& event) {
    switch (event.type) {
      case SDL_QUIT:
        return quit();
      case SDL_WINDOWEVENT:
        return take(event.window);
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        return press_key(key_name(event.key.keysym.sym), event.type == SDL_KEYDOWN);
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
          touch(event.type == SDL_MOUSEBUTTONDOWN ? WindowTouch::down : WindowTouch::up, event.button.x,
                event.button.y);
        return;
      case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK) touch(WindowTouch::drag, event.motion.x, event.motion.y);
        return;
      case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        if (on_wheel) on_wheel(part_of_window(x, y), event.wheel.preciseY);
        return;
      }
      case SDL_TEXTINPUT:
        if (on_text) on_text(event.text.text);
        return;
    }
  }

  void take(const SDL_WindowEvent& event) {
    if (event.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
      int w = 0, h = 0;
      SDL_GL_GetDrawableSize(window, &w, &h);
      pixels = {float(std::max(w, 1)), float(std::max(h, 1))};
    } else if (event.event == SDL_WINDOWEVENT_MINIMIZED && !away) {  // looking at another window isn't leaving the game
      away = true;
      world.signal(World::Signal::focus_lost);
      world.signal(World::Signal::paused);
    } else if (event.event == SDL_WINDOWEVENT_RESTORED && away) {
      away = false;
      world.signal(World::Signal::resumed);
      world.signal(World::Signal::focus_gained);
    }
  }

  Vector2 part_of_window(int x, int y) const {  // from the lower left corner
    int w = 1, h = 1;
    SDL_GetWindowSize(window, &w, &h);
    return {(x + 0.5f) / w, 1 - (y + 0.5f) / h};
  }
  void touch(WindowTouch::Kind kind, int x, int y) {
    if (on_touch) on_touch({kind, part_of_window(x, y), whole ? nullptr : &last.interface_list});
  }

  static std::string key_name(SDL_Keycode key) {
    if (key == SDLK_AC_BACK) return "escape";
    if (key == SDLK_KP_ENTER) return "return";
    std::string name = SDL_GetKeyName(key);
    for (char& c : name) c = char(std::tolower(static_cast<unsigned char>(c)));
    return name;
  }
};

Screen::Screen(World& world, Kind kind, int width, int height)
    : graphics_(std::make_unique<Graphics>(world, kind, width, height)) {}
Screen::~Screen() = default;

void Screen::pump() {
  graphics_->pump();
  if (keys_taken() != bool(SDL_IsTextInputActive())) keys_taken() ? SDL_StartTextInput() : SDL_StopTextInput();
}
std::size_t Screen::picture_bytes() const { return graphics_->painter->picture_bytes(); }
void Screen::present() {
  if (!graphics_->hidden) graphics_->present();
}

bool display_available() {
  // If none of these is set there is no screen, and the libraries would print errors of their own.
  const auto set = [](const char* name) { return std::getenv(name) != nullptr; };
  if (!set("DISPLAY") && !set("WAYLAND_DISPLAY") && !set("XDG_RUNTIME_DIR") && !set("SDL_VIDEODRIVER")) return false;
  if (SDL_InitSubSystem(SDL_INIT_VIDEO)) return false;
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  // The connection stays open for the window. An X server may restart when its last client leaves, and reject new ones
  // meanwhile. Then the game would be drawn where nobody sees it.
  if (driver != "offscreen" && driver != "dummy") return true;
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  return false;
}

namespace {
struct PictureTaker : Component {  // an invisible screen, which closes with its world
  std::optional<Screen> screen{std::in_place, World::current(), Screen::hidden};
};
}  // namespace

void take_shot(const std::string& png_file) {
  if (!open_graphics) World::current().root->add<PictureTaker>();
  shots.push_back(png_file);
}

void take_picture(PictureWish wish) {
  if (!open_graphics) World::current().root->add<PictureTaker>();
  wishes.push_back(std::move(wish));
}

bool keep_what_is_seen(const TexturePtr& into) {
  const auto* screen = open_graphics;
  if (!screen || screen->away) return false;
  if (screen->hidden && (!screen->drawn || now().real > *screen->drawn + 500ms))
    return false;  // it only draws from time to time
  kept_pictures.push_back(into);
  return true;
}

static Task<> shot(Words words) {
  take_shot(words.at(1));
  co_await delay(1ms);  // it is drawn at the end of this frame
  if (std::erase(unwritten, words[1])) throw BadArgument(words[1], "The picture can't be written");
}
// The script goes on meanwhile, and the pictures show what it does.
static Task<> take_pictures(std::string folder, double every, int count) {
  const Real begin = now().real, beat = std::chrono::duration_cast<Real>(std::chrono::duration<double>(every));
  for (int taken = 0, i = 0; i < count; ++taken) {
    take_shot(folder + "/" + std::to_string(1000 + taken).substr(1) + ".png");
    i = std::max(i + 1, int((now().real - begin) / beat) + 1);  // pictures missed under load aren't made up for
    co_await delay(begin + beat * i - now().real);  // frames don't match the intervals exactly, but mustn't shift them
  }
}
static Task<> film(Words words) {
  double every = 0, length = 0;
  if (words.size() < 4 || !read_value(words[2], every) || !read_value(words[3], length) || every <= 0)
    throw BadArgument(words.at(0), "It needs a folder, the seconds between two pictures, and its length");
  const int count = int(length / every);
  if (open_graphics && !open_graphics->hidden)
    open_graphics->film = {words[1], std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(every)),
                           0, count};
  else take_pictures(words[1], every, count);
  co_return;
}
static Task<> resize(Words words) {
  wish(words.at(1));
  if (const auto taker = World::current().root->get<PictureTaker>())
    taker->screen.emplace(World::current(), Screen::hidden);
  else if (open_graphics) SDL_SetWindowSize(open_graphics->window, int(pixels.x), int(pixels.y));
  co_return;
}
static const bool registered =
    script_step("resize", "WIDTH,HEIGHT", "changes the size of the window, or of pictures without one", resize) &&
    script_step("shot", "FILE", "saves the screen as a PNG file", shot) &&
    script_step("film", "FOLDER EVERY SECONDS", "takes pictures while the next steps run, at most 1000", film);

}  // namespace rt
