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
#include "engine/render/camera.hpp"
#include "engine/render/font.hpp"
#include "engine/render/offscreen_picture.hpp"
#include "engine/render/painter.hpp"
#include "engine/render/preload.hpp"
#include "engine/render/texture.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/text.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"
#if __has_feature(address_sanitizer)
// Graphics drivers stay loaded. Otherwise the memory that one keeps would look like our leak.
int dlclose(void*) noexcept { return 0; }
#endif

namespace rt {

namespace {
Vector2& screen_pixels = initially(Vector2{1080, 1920});
Vector2& requested_size = initially();  // 0: as high as the desktop allows
Screen::Graphics* open_graphics = nullptr;
std::vector<std::string> requested_screenshots,
    failed_files;                              // files that wait for a picture, and files that couldn't be written
std::vector<PictureRequest> picture_requests;  // of the unseen interface
std::vector<TexturePtr> requested_copies;      // textures that want a copy of what is seen now
}  // namespace

Vector2 screen_size() { return screen_pixels; }

using Clock = std::chrono::steady_clock;

// Pictures of what the player sees, at the time when they see it.
struct Film {
  std::string folder;
  Clock::duration interval{};
  int taken = 0, count = 0;
  Clock::time_point started_at = Clock::now();
  bool is_due() const { return taken < count && Clock::now() >= started_at + taken * interval; }
  std::string next_file() {  // skips late ones, so that the numbers tell the time
    taken = int((Clock::now() - started_at) / interval) + 1;
    return folder + "/" + std::to_string(1000 + taken - 1).substr(1) + ".png";
  }
};

static void set_requested_size(const std::string& text) {
  if (!read_value(std::string_view(text), requested_size) || requested_size.x < 100 || requested_size.y < 100)
    throw BadArgument(text, "Not a size like 540,960");
  screen_pixels = requested_size;
}
static const bool sized =
    option("--size", "WIDTH,HEIGHT", "sets the size of the window, or of pictures without one", set_requested_size);

struct Screen::Graphics : Object {
  World& world;
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  std::unique_ptr<Painter> painter;
  Frame frame, shown_frame;                                  // `shown_frame` is what the player sees
  std::optional<RealTime> last_drawn_at;                     // when it last drew; only used without a window
  std::uint64_t scene_start_frame = 0, next_trim_frame = 0;  // numbers of frames
  bool is_hidden, is_offscreen, is_minimised = false, is_complete = true, has_new_frame = false, skips_frame = false;
  Film film;
  TexturePtr copy_before_scene;  // a copy of what the player sees, in case a scene begins now

  Graphics(World& world, Kind kind, int width, int height) : world(world), is_hidden(kind == Screen::hidden) {
    // Memory fresh from the system takes many times longer to fill. So pictures and frames reuse what others have
    // freed, on whichever thread. `trim_memory` returns the rest.
    mallopt(M_ARENA_MAX, 1);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    if (is_hidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "1");        // one finger counts as the mouse
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // a swipe that also gives the window the focus counts
    if (SDL_InitSubSystem(SDL_INIT_VIDEO)) fail("No picture can be shown");
    survive_x_errors();
    if (width <= 0 || height <= 0) choose_size(width, height);
    open_window(width, height, 0);
    if (!is_hidden && !uses_software_rendering()) {  // on a graphics card smooth edges cost next to nothing
      close_window();
      open_window(width, height, 4);
    }
    is_offscreen = std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";
    SDL_GL_SetSwapInterval(is_offscreen ? 0 : 1);
    int w = 0, h = 0;
    SDL_GL_GetDrawableSize(window, &w, &h);
    screen_pixels = {float(w), float(h)};
    painter = std::make_unique<Painter>(uses_software_rendering());
    world.draw += {this, &Graphics::draw};
    world.scene_loaded += {this, &Graphics::on_scene_start};
    open_graphics = this;
    preloads_pictures = !is_hidden;
    get_clipboard = [] {
      const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
      return std::string(text ? text.get() : "");
    };
    set_clipboard = [](const std::string& text) { SDL_SetClipboardText(text.c_str()); };
    if (!is_offscreen)
      device::open_in_system = [](const std::string& address) {
        if (SDL_OpenURL(address.c_str()))
          log(Level::warning, std::string("The system opens no links: ") + SDL_GetError());
      };
    if (!is_offscreen)
      tray::bring_to_front = [this] {
        SDL_RestoreWindow(window);
        SDL_RaiseWindow(window);
      };
  }

  ~Graphics() override {  // the world may be gone already; it forgets its listeners by itself
    preloads_pictures = false;
    preload_queue().clear();
    requested_copies.clear();
    copy_before_scene = {};
    if (open_graphics == this) {
      open_graphics = nullptr;
      get_clipboard = {};
      set_clipboard = {};
      device::open_in_system = {};
      tray::bring_to_front = {};
    }
    painter.reset();
    close_window();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    screen_pixels = {1080, 1920};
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

  void on_scene_start() {
    painter->on_scene_start();
    clear_scene_file_cache();
    scene_start_frame = now().frame;
    next_trim_frame = scene_start_frame + 600;
  }

  // Every ten seconds: returns unused memory to the system, if there is much of it. Frames request a little again and
  // again, and would take longer if it had to come from the system. The first frames of a scene are spared.
  void trim_memory() {
    next_trim_frame = now().frame + 600;
    constexpr std::size_t max_unused_bytes = 32 << 20;
    if (mallinfo2().fordblks > max_unused_bytes) malloc_trim(0);
  }

  [[noreturn]] static void fail(const std::string& message) {
    const std::string reason = SDL_GetError();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw std::runtime_error(message + ": " + reason + ".");
  }

  void choose_size(int& width, int& height) const {  // portrait, as high as the desktop allows
    width = 1080;
    height = 1920;
    if (requested_size.x > 0) {
      width = int(requested_size.x);
      height = int(requested_size.y);
      return;
    }
    SDL_Rect desktop;
    if (is_hidden || SDL_GetDisplayUsableBounds(0, &desktop)) return;
    constexpr int title_bar = 40;
    height = std::min(height, desktop.h - title_bar);
    width = std::min(height * 9 / 16, desktop.w);
  }

  bool uses_software_rendering() {
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return renderer.find("llvmpipe") != renderer.npos || renderer.find("softpipe") != renderer.npos;
  }

  void close_window() {
    if (context) SDL_GL_DeleteContext(std::exchange(context, nullptr));
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
  }

  void show_icon() {  // in the window's title, and among the running programs
    Texture icon;
    if (is_hidden || !read_png(installed_path("assets/ui/ball.png"), icon)) return;
    auto* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.pixels.data(), icon.width, icon.height, 32, icon.width * 4,
                                                       SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
  }

  void open_window(int width, int height, int samples) {
    const struct {
      int profile, major, minor, samples;
    } profiles[] = {{SDL_GL_CONTEXT_PROFILE_ES, 3, 0, samples},
                    {SDL_GL_CONTEXT_PROFILE_CORE, 3, 3, samples},
                    {SDL_GL_CONTEXT_PROFILE_ES, 3, 0, 0},
                    {SDL_GL_CONTEXT_PROFILE_CORE, 3, 3, 0}};
    for (auto [profile, major, minor, smoothing] : profiles) {
      SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, smoothing > 0);
      SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, smoothing);
      SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, profile);
      SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, major);
      SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minor);
      SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
      window = SDL_CreateWindow("Cricket", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
      if (window && (context = SDL_GL_CreateContext(window))) return show_icon();
      close_window();
    }
    fail("The graphics of this machine can't show the game (OpenGL ES 3.0 or OpenGL 3.3 is needed)");
  }

  void draw() {  // at the end of world.step
    // Setting up a scene and drawing it for the first time both take long, so they happen in two frames.
    const bool is_scene_start = scene_start_frame == now().frame;
    if (is_minimised || (requested_screenshots.empty() && picture_requests.empty() &&
                         (is_hidden || !world.is_frame_visible || is_scene_start)))
      return move_effects();
    const bool must_be_complete = is_hidden || !requested_screenshots.empty() || !picture_requests.empty();
    // If the last picture had to be drawn again, that took as long as a frame, so the new one waits for the next frame.
    skips_frame = copy_shown_frame() && !must_be_complete && !skips_frame;
    if (skips_frame) return move_effects();
    gather(frame);
    if (is_empty(frame)) std::swap(frame, shown_frame);  // between two scenes the old picture stays
    is_complete = painter->paint(frame, int(screen_pixels.x), int(screen_pixels.y), must_be_complete);
    has_new_frame = true;
    if (!must_be_complete) prepare_letters();
    if (now().frame > next_trim_frame) trim_memory();
    if (!requested_screenshots.empty()) {
      const Texture picture = painter->read_screen(int(screen_pixels.x), int(screen_pixels.y));
      for (auto& file : std::exchange(requested_screenshots, {}))
        if (!write_png(file, picture)) {
          world.report_error("No picture in " + file);
          failed_files.push_back(file);
        }
    }
    for (auto& wish : std::exchange(picture_requests, {})) {
      const bool success =
          write_png(wish.png_file, painter->paint_unseen_interface(wish.from, wish.to, wish.width, wish.height));
      if (wish.done) post([done = wish.done, success] { done(success); });
    }
    if (is_hidden) {
      prepare_scene_copy();
      show_frame();
      std::swap(frame, shown_frame);
      last_drawn_at = now().real;
    }
  }

  static bool is_empty(const Frame& candidate) {
    return std::ranges::all_of(candidate.views, [](auto& view) { return bool(view.target); }) &&
           std::ranges::all_of(candidate.interface_list.commands,
                               [](auto& command) { return command.depth >= offscreen_depth; });
  }

  // Gives each texture in `requested_copies` a copy of what the player sees. True: this had to be drawn again for it.
  bool copy_shown_frame() {
    if (copy_before_scene && copy_before_scene->opaque && requested_copies.size() == 1) {  // there is a copy already
      painter->move_content(std::exchange(copy_before_scene, {}), requested_copies.front());
      requested_copies.clear();
      return false;
    }
    auto& commands = shown_frame.interface_list.commands;
    const std::size_t old_count = commands.size();
    for (auto& into : std::exchange(requested_copies, {})) {
      auto& copy = commands.emplace_back();
      copy.copies_screen = true;
      copy.depth = offscreen_depth - 1;
      copy.texture = into;
    }
    const bool has_copies = commands.size() > old_count;
    if (has_copies) painter->paint(shown_frame, int(screen_pixels.x), int(screen_pixels.y), true);
    commands.resize(old_count);
    return has_copies;
  }

  // The first frame of a scene takes longest. So what was seen before is copied now, and needn't be drawn again then.
  // Memory for the copy is reserved in an earlier frame, while the scene's files are read.
  void prepare_scene_copy() {
    const auto is_loading = [](const World::SceneChange& change) { return bool(change.loading); };
    const auto is_activating = [](const World::SceneChange& change) {
      return change.loading && change.loading->may_activate;
    };
    const int width = int(screen_pixels.x), height = int(screen_pixels.y);
    if (std::ranges::none_of(world.scene_changes, is_loading)) copy_before_scene = {};
    else if (!copy_before_scene || copy_before_scene->width != width || copy_before_scene->height != height)
      painter->reserve_copy(copy_before_scene = camera_texture(width, height));
    if (std::ranges::any_of(world.scene_changes, is_activating)) painter->copy_screen(copy_before_scene);
  }

  void show_frame() {
    if (film.is_due()) write_png(film.next_file(), painter->read_screen(int(screen_pixels.x), int(screen_pixels.y)));
    SDL_GL_SwapWindow(window);
    if (is_offscreen) glFinish();  // nothing waits for this screen, so frames would pile up in memory
  }

  void present() {
    const auto deadline = Clock::now() + 20s;  // a graphics card that no longer responds mustn't block the game
    for (auto next_wait_sign = Clock::now() + 300ms;
         !is_complete && !is_minimised && !quitting();) {  // short waits need no sign
      pump();  // first, because these touches were meant for what is still shown
      if (Clock::now() > deadline) {
        painter->paint(frame, int(screen_pixels.x), int(screen_pixels.y), true);
        break;
      }
      if (painter->load_missing())
        is_complete = painter->paint(frame, int(screen_pixels.x), int(screen_pixels.y), false);
      else if (Clock::now() < next_wait_sign) std::this_thread::sleep_for(2ms);
      else {
        show_wait_sign();
        next_wait_sign = Clock::now() + 60ms;
      }
    }
    if (!std::exchange(has_new_frame, false)) return;
    prepare_scene_copy();
    show_frame();
    std::swap(frame, shown_frame);
  }

  // Shows the last picture, with a turning sign in its corner.
  void show_wait_sign() {
    InterfaceList& list = shown_frame.interface_list;
    const auto vertices = list.vertices.size(), indices = list.indices.size(), commands = list.commands.size();
    const float sign_angle = -240 * std::chrono::duration<float>(Clock::now().time_since_epoch() % 60s).count();
    const auto add = [&](const char* picture, float size, Color color, float angle) {
      const auto first = std::uint32_t(list.vertices.size());
      const float x = size / 2 * (cosine(angle) - sine(angle)), y = size / 2 * (cosine(angle) + sine(angle));
      const Vector2 at{list.canvas.x - 110, 110};
      const float corners[4][4] = {{x, y, 1, 0}, {-y, x, 0, 0}, {-x, -y, 0, 1}, {y, -x, 1, 1}};
      for (auto [dx, dy, u, v] : corners) list.vertices.push_back({at.x + dx, at.y + dy, u, v, pack_color(color)});
      list.commands.push_back({texture(picture), std::uint32_t(list.indices.size()), 6});
      list.commands.back().depth = 4000;
      for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) list.indices.push_back(first + corner);
    };
    add("ui/glow", 260, {0.02f, 0.06f, 0.18f, 0.9f}, 0);
    add("ui/loader", 90, {}, sign_angle);
    if (painter->paint(shown_frame, int(screen_pixels.x), int(screen_pixels.y), false)) show_frame();
    list.vertices.resize(vertices);
    list.indices.resize(indices);
    list.commands.resize(commands);
  }

  void pump() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) handle_event(event);
  }

  // ---- events from the player and the desktop

  void handle_event(const SDL_Event& event) {
    switch (event.type) {
      case SDL_QUIT:
        return quit();
      case SDL_WINDOWEVENT:
        return handle_event(event.window);
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        return press_key(key_name(event.key.keysym.sym), event.type == SDL_KEYDOWN);
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
          send_touch(event.type == SDL_MOUSEBUTTONDOWN ? WindowTouch::down : WindowTouch::up, event.button.x,
                     event.button.y);
        return;
      case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK) send_touch(WindowTouch::drag, event.motion.x, event.motion.y);
        return;
      case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        if (on_wheel) on_wheel(window_fraction(x, y), event.wheel.preciseY);
        return;
      }
      case SDL_TEXTINPUT:
        if (on_text) on_text(event.text.text);
        return;
    }
  }

  void handle_event(const SDL_WindowEvent& event) {
    if (event.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
      int w = 0, h = 0;
      SDL_GL_GetDrawableSize(window, &w, &h);
      screen_pixels = {float(std::max(w, 1)), float(std::max(h, 1))};
    } else if (event.event == SDL_WINDOWEVENT_MINIMIZED &&
               !is_minimised) {  // looking at another window isn't leaving the game
      is_minimised = true;
      world.signal(World::Signal::focus_lost);
      world.signal(World::Signal::paused);
    } else if (event.event == SDL_WINDOWEVENT_RESTORED && is_minimised) {
      is_minimised = false;
      world.signal(World::Signal::resumed);
      world.signal(World::Signal::focus_gained);
    }
  }

  Vector2 window_fraction(int x, int y) const {  // from the lower left corner
    int w = 1, h = 1;
    SDL_GetWindowSize(window, &w, &h);
    return {(x + 0.5f) / w, 1 - (y + 0.5f) / h};
  }
  void send_touch(WindowTouch::Kind kind, int x, int y) {
    if (on_touch) on_touch({kind, window_fraction(x, y), is_complete ? nullptr : &shown_frame.interface_list});
  }

  static std::string key_name(SDL_Keycode key) {
    if (key == SDLK_AC_BACK) return "escape";
    if (key == SDLK_KP_ENTER) return "return";
    return lower(SDL_GetKeyName(key));
  }
};

Screen::Screen(World& world, Kind kind, int width, int height)
    : graphics_(std::make_unique<Graphics>(world, kind, width, height)) {}
Screen::~Screen() = default;

void Screen::pump() {
  graphics_->pump();
  if (are_keys_redirected() != bool(SDL_IsTextInputActive()))
    are_keys_redirected() ? SDL_StartTextInput() : SDL_StopTextInput();
}
std::size_t Screen::picture_bytes() const { return graphics_->painter->picture_bytes(); }
void Screen::present() {
  if (!graphics_->is_hidden) graphics_->present();
}

bool display_available() {
  // If none of these is set there is no screen, and the libraries would print errors of their own.
  const auto is_set = [](const char* name) { return std::getenv(name) != nullptr; };
  if (!is_set("DISPLAY") && !is_set("WAYLAND_DISPLAY") && !is_set("XDG_RUNTIME_DIR") && !is_set("SDL_VIDEODRIVER"))
    return false;
  if (SDL_InitSubSystem(SDL_INIT_VIDEO)) return false;
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  // The connection stays open for the window. An X server may restart when its last client leaves, and reject new ones
  // meanwhile. Then the game would be drawn where nobody sees it.
  if (driver != "offscreen" && driver != "dummy") return true;
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  return false;
}
void show_message(const std::string& text) {
  SDL_QuitSubSystem(SDL_INIT_VIDEO);  // opened by display_available; it would keep signals from ending the program
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Cricket", text.c_str(), nullptr);
}

namespace {
struct HiddenScreen : Component {  // an invisible screen, which closes with its world
  std::optional<Screen> screen{std::in_place, World::current(), Screen::hidden};
};
}  // namespace

void take_screenshot(const std::string& png_file) {
  if (!open_graphics) World::current().root->add<HiddenScreen>();
  requested_screenshots.push_back(png_file);
}

void take_picture(PictureRequest request) {
  if (!open_graphics) World::current().root->add<HiddenScreen>();
  picture_requests.push_back(std::move(request));
}

bool capture_screen(const TexturePtr& into) {
  const auto* screen = open_graphics;
  if (!screen || screen->is_minimised) return false;
  if (screen->is_hidden && (!screen->last_drawn_at || now().real > *screen->last_drawn_at + 500ms))
    return false;  // it only draws from time to time
  requested_copies.push_back(into);
  return true;
}

static Task<> screenshot_step(Words words) {
  take_screenshot(words.at(1));
  co_await delay(1ms);  // it is drawn at the end of this frame
  if (std::erase(failed_files, words[1])) throw BadArgument(words[1], "The picture can't be written");
}
// The script goes on meanwhile, and the pictures show what it does.
static Task<> take_pictures(std::string folder, double interval_seconds, int count) {
  const RealTime begin = now().real,
                 interval = std::chrono::duration_cast<RealTime>(std::chrono::duration<double>(interval_seconds));
  for (int taken = 0, i = 0; i < count; ++taken) {
    take_screenshot(folder + "/" + std::to_string(1000 + taken).substr(1) + ".png");
    i = std::max(i + 1, int((now().real - begin) / interval) + 1);  // pictures missed under load aren't made up for
    co_await delay(begin + interval * i -
                   now().real);  // frames don't match the intervals exactly, but mustn't shift them
  }
}
static Task<> film_step(Words words) {
  double interval_seconds = 0, length = 0;
  if (words.size() < 4 || !read_value(words[2], interval_seconds) || !read_value(words[3], length) ||
      interval_seconds <= 0)
    throw BadArgument(words.at(0), "It needs a folder, the seconds between two pictures, and its length");
  const int count = int(length / interval_seconds);
  if (open_graphics && !open_graphics->is_hidden)
    open_graphics->film = {words[1],
                           std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(interval_seconds)),
                           0, count};
  else take_pictures(words[1], interval_seconds, count);
  co_return;
}
static Task<> resize_step(Words words) {
  set_requested_size(words.at(1));
  if (const auto hidden_screen = World::current().root->get<HiddenScreen>())
    hidden_screen->screen.emplace(World::current(), Screen::hidden);
  else if (open_graphics) SDL_SetWindowSize(open_graphics->window, int(screen_pixels.x), int(screen_pixels.y));
  co_return;
}
static const bool registered =
    script_step("resize", "WIDTH,HEIGHT", "changes the size of the window, or of pictures without one", resize_step) &&
    script_step("shot", "FILE", "saves the screen as a PNG file", screenshot_step) &&
    script_step("film", "FOLDER EVERY SECONDS", "takes pictures while the next steps run, at most 1000", film_step);

}  // namespace rt
