// Opens windows by identifier, stacks them in groups, lets them wait behind a unique one, and closes them.
#pragma once

#include "engine/scene/Stage.h"
#include "framework/windows/Window.h"

#include <functional>
#include <optional>
#include <unordered_map>

namespace Purrfold {

// What the opener may say instead of the window's template.
struct ShowOptions {
    std::optional<bool> isUnique, overlap;
    std::optional<std::string> group;
};

class IWindowManager {
public:
    virtual ~IWindowManager() = default;
    // The new window, shown or waiting; nullptr, with a log line, when it can't be opened.
    virtual Window* ShowWindow(const std::string& windowId, const std::any& args,
                               const ShowOptions& options) = 0;
    // How many windows it was asked to close.
    virtual int CloseAll(const std::vector<std::string>& windowIds) = 0;
    virtual void Close(Window& window) = 0;
    // Shown ones first, then those that wait. No identifier: all.
    virtual std::vector<Window*> GetWindows(std::string_view windowId = {}) const = 0;
    virtual std::vector<Window*> GetCurrentUnique(const std::optional<std::string>& group = {}) const = 0;
    virtual IObservable<Window*>& WindowOpenedStream() = 0;
    virtual IObservable<std::string>& WindowClosedStream() = 0;

    Window* GetWindow(std::string_view windowId) const {
        const auto windows = GetWindows(windowId);
        return windows.empty() ? nullptr : windows.front();
    }
    template <class W> W* Show(typename W::Args args = {}, const ShowOptions& options = {}) {
        return dynamic_cast<W*>(ShowWindow(W::Id, std::any(std::move(args)), options));
    }
};

class WindowManager final : public IWindowManager {
public:
    // Makes an inactive object with the window on it.
    using Template = std::function<Window&()>;

    static constexpr int StartCanvasSortingOrder = 1000;

    WindowManager();

    // False when the identifier is taken; replacing closes the open windows of that identifier.
    enum class Replace { No, Yes };
    bool RegisterWindow(const std::string& windowId, Template windowTemplate, Replace replace = Replace::No);
    bool UnregisterWindow(const std::string& windowId) { return _windowsMap.erase(windowId) > 0; }
    // A window on a template of content/Prefabs; one class may serve several identifiers.
    template <class W> void Register(std::string templateName, const std::string& id = W::Id) {
        RegisterWindow(id,
                       [name = std::move(templateName)]() -> Window& { return OnTemplate(name, &Add<W>); });
    }

    // Groups named later lie above those before.
    void SetGroupHierarchy(std::vector<std::string> groups) { _groupHierarchy = std::move(groups); }

    Window* ShowWindow(const std::string& windowId, const std::any& args,
                       const ShowOptions& options) override;
    int CloseAll(const std::vector<std::string>& windowIds) override;
    void Close(Window& window) override;
    std::vector<Window*> GetWindows(std::string_view windowId = {}) const override;
    std::vector<Window*> GetCurrentUnique(const std::optional<std::string>& group = {}) const override;
    IObservable<Window*>& WindowOpenedStream() override { return _windowOpenedStream; }
    IObservable<std::string>& WindowClosedStream() override { return _windowClosedStream; }

private:
    struct OpenedWindow {
        Window* window;
        std::string group;
        Lifetime handlers;
    };
    // Unique ones come first, then the older request; the number settles a tie.
    struct DelayedWindow {
        Ref<Window> window;
        std::string id;
        bool isUnique, overlap;
        std::string group;
        std::int64_t timestamp, number;
    };

    template <class W> static Window& Add(Object& object) { return object.Add<W>(); }
    static Window& OnTemplate(const std::string& name, Window& (*add)(Object&));

    void Display(Window& window, bool isUnique, bool overlap, const std::string& group);
    void OnCloseWindow(Window& window);
    void ShowDelayed(const std::string& group);
    void Reset();
    void HearKeys();
    std::vector<Window*> OpenedIn(const std::string& group) const;
    int OrderOffset(const std::string& group) const;

    std::unordered_map<std::string, Template> _windowsMap;
    std::vector<std::unique_ptr<OpenedWindow>> _openedWindows; // in the order of showing
    std::vector<DelayedWindow> _delayedWindows;                // in the order of their turn
    std::unordered_map<std::string, bool> _isUniqueMap;
    std::vector<std::string> _groupHierarchy;
    std::int64_t _counter = 0;
    ObservableImpl<Window*> _windowOpenedStream;
    ObservableImpl<std::string> _windowClosedStream;
    Connection _sceneLeaving, _keys;
};

} // namespace Purrfold
