// Everything that the player can collect, by type, and what he has found of it.
//
// A model is known from its first time on a board. Its card then waits for a tap, which opens it for good and
// pays its reward.
#pragma once

#include "data/catalogue/CatalogueEntry.h"

#include <string>
#include <vector>

namespace Purrfold {

struct CollectionPage {
    const CollectionTypeData* type = nullptr;
    std::vector<const ICollectionItemData*> models; // by level
    int maxLevel = 0;                               // 0: nothing to show
    int known = 0, waiting = 0;

    bool IsUnknown() const { return known == 0; }
    bool IsComplete() const { return known == int(models.size()); }
};

// The hovering ones have a card, too, but not in the short form of the book.
enum class Helpers { Shown, LeftOut };

class CollectionBook {
public:
    explicit CollectionBook(Helpers helpers = Helpers::Shown);

    // Counts what the player has; to be asked for after each change.
    void Count();
    // In the order of the catalogue.
    const std::vector<CollectionPage>& Pages() const { return _pages; }
    // Those worth a look first: partly known ones, complete ones, the rest.
    std::vector<const CollectionPage*> Sorted() const;
    const CollectionPage* PageOf(const CollectionTypeData* type) const;
    // Where the first card waits; none when none does.
    const CollectionPage* FirstWaiting() const;

    int KnownTypes() const;
    int KnownModels() const;
    int AllModels() const;

private:
    std::vector<CollectionPage> _pages;
};

// A text with {count} and {total}.
std::string CountText(std::string_view key, int count, int total);
bool IsWaiting(const ICollectionItemData& model);
// Cards that were opened, over the whole game.
int OpenedCards();
// Takes the card off the waiting ones, and then pays for it and gives the present that it reaches. False when
// it doesn't wait.
bool OpenCard(const ICollectionItemData& model);

} // namespace Purrfold
