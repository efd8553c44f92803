/*
 * Draws one model of the collection as a card and opens it on a tap. Show() picks the face from
 * the player's state; OnTap() changes that state through OpenCard and then calls Show() again, so
 * the card never sets its opened face by itself. The free functions for level, rarity and the
 * burst of light keep no state and serve other screens as well.
 */
#include "screens/collection/CollectionCard.h"

#include "data/catalogue/CatData.h"
#include "data/catalogue/GameConfig.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "data/settings/AutomergerSettings.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "screens/collection/CollectionBook.h"
#include "state/outside/GameSounds.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

namespace {

// Things have a flat picture, cats and helpers an animated figure. A model of another kind leaves
// the display as it was constructed.
StuffDisplay LookOf(const ICollectionItemData& model) {
    StuffDisplay display;
    if (const auto* item = dynamic_cast<const ItemData*>(&model))
        display.picture = item->Image.GetSprite();
    else if (const auto* cat = dynamic_cast<const CatData*>(&model))
        display.figure = cat->Skeleton;
    else if (const auto* helper = dynamic_cast<const AutomergerViewSettings*>(&model))
        display.figure = helper->Skeleton();
    return display;
}

std::string DescriptionOf(const ICollectionItemData& model) {
    const std::string text = Translate(model.Description);
    const auto* cat = dynamic_cast<const CatData*>(&model);
    if (!cat) return text;
    // The text describes the cat at its best, so both placeholders get the same number: a maximum
    // of 20 reads as 20 of 20.
    const std::string stamina = std::to_string(cat->MaxStamina);
    return TextTemplate::Tpl(text, {{"stamina", stamina}, {"maxStamina", stamina}});
}

} // namespace

std::string LevelText(int level) {
    // From this level on the number is no longer shown: 99 still gives the word for level and 99,
    // 100 gives the word for a wonder.
    constexpr int wonder = 100;
    if (level <= 0) return "";
    return level >= wonder ? Translate("wonder") : Translate("level") + " " + std::to_string(level);
}

void ShowRarity(Object& label, Rarity rarity) {
    const auto& rarities = GameConfig::Instance().Rarities;
    const auto found = rarities.find(rarity);
    auto& text = label.Need<Label>();
    // A rarity without an entry empties the label, so no text remains from a model shown there
    // before. Its colour then doesn't matter.
    text.SetText(found == rarities.end() ? "" : found->second.GetRarityName());
    if (found != rarities.end()) text.SetColor(found->second.Color);
}

void Celebrate(Object& picture) {
    Object& light = Service<Templates>().Instantiate("Collection/Light", picture.Parent());
    light.SetPosition(picture.Position());
    light.SetSiblingIndex(picture.SiblingIndex() + 1); // in front of it
    // This tween changes nothing. It is a timer of two seconds that ends by removing the light.
    Tween::Value<float>(light, 0, 0, 2, [](float) {}).OnComplete([&light] { light.Destroy(); });
    Tween::PunchScale(Settled(picture), {0.15f, 0.15f}, 1.5f, 2, 1);
}

void CollectionCard::OnCreated() {
    Life() += Need<Button>().clicked.Connect([this] { OnTap(); });
}

void CollectionCard::ShowFace(std::string_view face) {
    for (const char* one : {"Unknown", "Waiting", "Known"})
        Owner().NeedChild(one).SetActive(one == face);
    // The other two faces have nothing to open, so they take no taps.
    Need<Button>().SetEnabled(face == "Waiting");
}

void CollectionCard::Show(const ICollectionItemData& model) {
    // Kept for the later tap, so the model must outlive its time on this card.
    _model = &model;
    // An unknown model gets the plain frame, though its level and rarity are written on the card
    // all the same.
    Need<Image>().SetSprite(FrameOf(model.IsKnown() ? model.Rarity : Rarity::NONE));
    SetText("Level", LevelText(model.Level));
    ShowRarity(Owner().NeedChild("Rarity"), model.Rarity);
    // Stands for the unknown and the waiting face; ShowOpened writes the real name over it.
    SetText("Name", "?????");
    if (!model.IsKnown())
        ShowFace("Unknown");
    else if (IsWaiting(model))
        ShowWaiting();
    else
        ShowOpened();
}

void CollectionCard::ShowWaiting() {
    ShowFace("Waiting");
    const std::string reward = StuffViewer::PrintMoney(_model->UnlockReward, "+");
    Object& label = Owner().NeedChild("Waiting/Reward");
    label.Need<Label>().SetText(reward.empty() ? "???" : reward);
}

void CollectionCard::ShowOpened() {
    ShowFace("Known");
    SetText("Name", Translate(_model->Label));
    SetText("Known/Description", DescriptionOf(*_model));
    constexpr float figureScale = 1.1f; // as large as the pictures of things
    ShowPicture(Owner().NeedChild("Known/Picture"), LookOf(*_model), figureScale);
}

void CollectionCard::OnTap() {
    // OpenCard refuses a model that doesn't wait, so a repeated tap brings no second sound or
    // burst.
    if (!_model || !OpenCard(*_model)) return;
    Service<GameSounds>().Play(GameSound::ItemOpenedInCollection);
    // The model no longer waits, so this turns the card to its opened face. It comes before the
    // burst, which needs that face's picture to be active.
    Show(*_model);
    Celebrate(Owner().NeedChild("Known/Picture"));
}

} // namespace Purrfold
