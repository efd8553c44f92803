/*
 * Shows the chosen option on its own object and opens a list to choose another. A click on the
 * button toggles between Open and Close; Open makes the option objects anew from _options each
 * time, and a click on one of them runs SetChosen, Close and the signal. SetChosen alone doesn't
 * emit the signal, so code can set the choice silently.
 */
#include "engine/ui/DropDown.h"

#include "engine/input/Pointers.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Label.h"

namespace Purrfold {

void DropDown::OnCreated() {
    Owner().Need<Button>();
    _button = Owner().Need<Button>().clicked.Connect([this] { _isOpen ? Close() : Open(); });
    if (Object* list = Owner().Child("List")) list->SetActive(false);
}

void DropDown::Show(Object& place, const Option& option) {
    if (const Object* text = place.Child("Text"))
        if (auto* label = text->Find<Label>()) label->SetText(option.text);
    if (Object* picture = place.Child("Picture")) {
        picture->SetActive(option.picture != nullptr);
        if (auto* image = picture->Find<Image>()) image->SetSprite(option.picture);
    }
}

void DropDown::SetOptions(std::vector<Option> options) {
    Close();
    _options = std::move(options);
    SetChosen(_chosen);
}

void DropDown::SetChosen(int index) {
    // After a change from five options to three, index 4 becomes 2. Without options it is 0, and
    // an empty Option blanks the text and picture.
    _chosen = std::clamp(index, 0, std::max(0, int(_options.size()) - 1));
    Show(Owner(), _options.empty() ? Option{} : _options[std::size_t(_chosen)]);
}

void DropDown::Open() {
    Object* list = Owner().Child("List");
    Object* holder = list ? list->Child("Options") : nullptr;
    if (_isOpen || !holder || _options.empty()) return;
    _isOpen = true;
    // Close only hides the list, so the objects of the last opening are still here.
    holder->DestroyChildren();
    for (int i = 0; i < int(_options.size()); ++i) {
        Object& option = Service<Templates>().Instantiate(_template, holder);
        Show(option, _options[std::size_t(i)]);
        if (Object* mark = option.Child("Chosen")) mark->SetActive(i == _chosen);
        option.Life() += option.Need<Button>().clicked.Connect([this, i] {
            SetChosen(i);
            Close();
            // Comes last, so listeners find the list closed and Chosen() already new.
            chosen(i);
        });
    }
    list->SetActive(true);
    _pressedElsewhere = Service<Pointers>().pressed.Connect([this](const Touch& touch) {
        // A press on the drop-down itself, its button included, is left alone: closing here would
        // make the click that follows open the list again.
        for (const Object* above = touch.target.Get(); above; above = above->Parent())
            if (above == &Owner()) return;
        Close();
    });
}

void DropDown::Close() {
    if (!std::exchange(_isOpen, false)) return;
    _pressedElsewhere.Disconnect();
    if (Object* list = Owner().Child("List")) list->SetActive(false);
}

} // namespace Purrfold
