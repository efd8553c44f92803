// The types in which catalogue records keep what their cells say.
#pragma once

#include "data/catalogue/SpriteHolder.h"
#include "data/formats/CellParsers.h"
#include "data/formats/MergeResultData.h"
#include "data/formats/StuffMoney.h"
#include "data/tables/NameMap.h"
