/*
 * Fills four popups about helpers from translated texts and, except for the general help, from one
 * helper's state. Each SetArgs writes into named children of its window, so the paths must match
 * the window's template. The animated upgrade window also hands over to ShowAnim, which hides the
 * new figure in shadow until a bar has filled. That step comes last because it alters the figure
 * that SetArgs has just set up.
 */
#include "screens/helpers/AutomergerPopups.h"

#include "data/catalogue/GameConfig.h"
#include "data/formats/TextTemplate.h"
#include "data/settings/AutomergerSettings.h"
#include "data/texts/TranslateManager.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Slider.h"
#include "screens/helpers/AutomergerViews.h"

namespace Purrfold {

namespace {

std::string PraiseFor(const AutomergerState& automerger) {
    auto& texts = Service<ITranslateManager>();
    return TextTemplate::Tpl(texts.Get("auto_merger_popup_level_up_description"),
                             {{"auto_merger_name", texts.Get(automerger.GetViewData()->Label)}});
}

// Compares the number of tags, not the items behind them: going from 2 tags to 3 counts as more,
// while swapping one tag for another does not. A missing level on either side gives false.
bool MergesMore(const AutomergerLevelSettings* than, const AutomergerLevelSettings* now) {
    return than && now && now->ItemsToMergeTags.size() > than->ItemsToMergeTags.size();
}

} // namespace

void AutomergerHelpWindow::SetArgs(const Args&) {
    auto& texts = Service<ITranslateManager>();
    SetText("Window/Title/Text", texts.Get("auto_merger_window_title"));
    // The place of a key in the list picks its line: the third key goes to Window/Body/Line3/Text.
    // Reordering the keys therefore moves the texts, and a fifth key would need a fifth line in
    // the template.
    int line = 0;
    for (const char* key : {"auto_merger_popup_help_works_title", "auto_merger_popup_help_resource_title",
                            "auto_merger_popup_help_setup_title", "auto_merger_popup_help_exp_title"})
        SetText("Window/Body/Line" + std::to_string(++line) + "/Text", texts.Get(key));
}

void AutomergerInfoWindow::SetArgs(const Args& args) {
    SetVanishes();
    // Get throws when the window was opened without a helper, so the reference needs no check
    // below.
    const AutomergerState& automerger = args.Get();
    auto& texts = Service<ITranslateManager>();
    const AutomergerLevelSettings& level = *automerger.GetLevelData();
    SetText("Window/Title/Text", texts.Get(automerger.GetViewData()->Label));
    SetText("Window/Body/Level", PrintLevel(level.Level));
    // A rarity that the config does not know leaves the Quality text as it was, where at() alone
    // would throw.
    if (const auto& rarities = GameConfig::Instance().Rarities; rarities.contains(level.Rarity))
        SetText("Window/Body/Quality", rarities.at(level.Rarity).ToString());
    SetText("Window/Body/Description", texts.Get(automerger.GetViewData()->Description));
    ShowAutomerger(Owner().NeedChild("Window/Body/Figure"), *automerger.GetViewData());
}

void AutomergerUpgradeWindow::SetArgs(const Args& args) {
    const AutomergerState& automerger = args.Get();
    const AutomergerLevelSettings& level = *automerger.GetLevelData();
    SetText("Window/Title/Text", PrintLevel(level.Level));
    SetText("Window/Body/Text", PraiseFor(automerger));
    Owner().NeedChild("Window/Body/More").SetActive(MergesMore(automerger.GetPrevLevelData(), &level));
    ShowAutomerger(Owner().NeedChild("Window/Body/Figure"), *automerger.GetViewData());
    OnClick("Window/Buttons/Ok", [this] { Close(); });
}

void AutomergerUpgradeAnimWindow::SetArgs(const Args& args) {
    const AutomergerState& automerger = args.Get();
    const AutomergerLevelSettings& level = *automerger.GetLevelData();
    const AutomergerLevelSettings* before = automerger.GetPrevLevelData();
    // With no previous level, the look of the current level stands in for the old one.
    const auto* oldView =
        Service<IAutomergerViewSettingsProvider>().GetSetting(before ? before->AnimKey : level.AnimKey);
    SetText("Window/Title/Text", Service<ITranslateManager>().Get(automerger.GetViewData()->Label));
    // At level 1 this passes 0, for which PrintLevel gives an empty text instead of a level 0.
    SetText("Window/Body/Level", PrintLevel(level.Level - 1));
    SetText("Window/Body/NextLevel", PrintLevel(level.Level));
    SetText("Window/Body/Text", PraiseFor(automerger));
    Owner().NeedChild("Window/Body/More").SetActive(MergesMore(&level, automerger.GetNextLevelData()));
    ShowAutomerger(Owner().NeedChild("Window/Body/OldFigure"), *oldView);
    Object& grown = Owner().NeedChild("Window/Body/Figure");
    ShowAutomerger(grown, *automerger.GetViewData());
    ShowAnim();
}

void AutomergerUpgradeAnimWindow::ShowAnim() {
    // The bar is only for show: it counts to this total and never reads the helper's real
    // experience.
    constexpr int total = 20;
    constexpr float wait = 0.5f, filling = 1;
    Object& grown = Owner().NeedChild("Window/Body/Figure");
    auto& figure = grown.Need<Figure>();
    // Read before the shadow is laid on, since this colour is what the sequence below gives back.
    const Color colour = figure.Tint();
    figure.SetTint({0.1f, 0.05f, 0.15f, 1}); // a shadow of what is to come
    auto& bar = Owner().NeedChild("Window/Body/Bar").Need<ProgressBar>();
    bar.SetValue(0);
    SetText("Window/Body/Bar/Text", "0/" + std::to_string(total));
    Tween::Value<float>(bar, 0, float(total), filling, [this, &bar](float amount) {
        bar.SetValue(amount / float(total));
        // The cast drops the fraction, so an amount of 10.7 reads 10/20 while the bar stands at
        // 0.535; 20/20 appears only when the count is complete.
        SetText("Window/Body/Bar/Text", std::to_string(int(amount)) + "/" + std::to_string(total));
    }).Delay(wait);
    Object& question = Owner().NeedChild("Window/Body/Question");
    // The opening interval equals the bar's delay, so shaking and filling begin together. The
    // colour returns and the question mark goes only after the shake, just before the final punch;
    // change the two waits together.
    Sequence(grown)
        .Interval(wait)
        .Append(Tween::ShakePosition(grown, {20, 20}, 1, 80))
        .Call([&figure, &question, colour] {
            figure.SetTint(colour);
            question.SetActive(false);
        })
        .Append(Tween::PunchScale(grown, {0.14f, 0.14f}, 1, 6));
}

} // namespace Purrfold
