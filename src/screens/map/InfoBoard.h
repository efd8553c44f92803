// A board at the map's edge that tells of one place. At most one is open; the map stays free to touch.
#pragma once

#include "engine/scene/Object.h"

#include <functional>
#include <string>

namespace Purrfold {

class Label;

class InfoBoard : public Component {
public:
    virtual ~InfoBoard() = default;
    // On a template of content/Prefabs/Map. Closes the one that was open.
    template <class T> static T& Open(const std::string& templateName) {
        return static_cast<T&>(Put(templateName, &AddTo<T>));
    }
    static void CloseCurrent();
    static void TurnAway(); // the same, by the player
    template <class T> static T* Current() { return dynamic_cast<T*>(Shown()); }

    void Close();
    void OnUpdate() override; // Escape means that the player has read enough

protected:
    Label& Text(std::string_view path) const;
    void SetPicture(std::string_view path, const std::string& sprite) const;
    void OnClick(std::string_view path, std::function<void()> action);
    virtual void OnClosedByPlayer() {}
    void FitHeight(); // to what its column shows; smaller as a whole where the map's buttons would be covered
    // A button with its price in fish; none for 0.
    void ShowPrice(const std::string& button, int fish);

private:
    template <class T> static InfoBoard& AddTo(Object& object) { return object.template Add<T>(); }
    static InfoBoard& Put(const std::string& templateName, InfoBoard& (*add)(Object&));
    static InfoBoard* Shown();
    void Appear();
};

} // namespace Purrfold
