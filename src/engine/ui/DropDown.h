// Chooses one of several options, each with a text, a picture or both.
//
// Its children "Text" and "Picture" show the chosen one; "List" shows while it is open, and there "Options"
// gets one object for each option, made from a template with such children of its own.
#pragma once

#include "engine/ui/Button.h"

#include <string>
#include <vector>

namespace Purrfold {

class DropDown final : public UiPart {
public:
    struct Option {
        std::string text;
        const Sprite* picture = nullptr;
    };
    Signal<int> chosen; // by the player

    void SetOptions(std::vector<Option> options);
    void SetChosen(int index);
    int Chosen() const { return _chosen; }
    void SetOptionTemplate(std::string name) { _template = std::move(name); }

    void Open();
    void Close();
    bool IsOpen() const { return _isOpen; }

    void OnCreated() override;
    void OnDisabled() override { Close(); }

private:
    static void Show(Object& place, const Option& option);

    std::string _template = "Common/DropDownOption";
    std::vector<Option> _options;
    int _chosen = 0;
    bool _isOpen = false;
    Connection _pressedElsewhere, _button;
};

} // namespace Purrfold
