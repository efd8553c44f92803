// Reads one cell of a table into a value. "No value" (see Cell.h) gives the caller's default; a text that
// does not fit throws, and the table tells where it stands.
#pragma once

#include "data/Range.h"
#include "data/formats/Cell.h"
#include "engine/base/Math.h"
#include "engine/time/ServerTime.h"

#include <cstdint>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Purrfold {

class MergeResultData;
struct ComboResultData;
struct ItemData;
struct MultiStuffListItem;
struct Sprite;

namespace BoolParser {
// True for "true", "on", "enabled", "enable" and "1"; any other text is false.
bool Parse(Cell cell, bool defaultValue);
} // namespace BoolParser
namespace IntegerParser {
int Parse(Cell cell, int defaultValue);
IntRange ParseRange(Cell cell, int defaultValue);
std::vector<int> ParseArray(Cell cell);
} // namespace IntegerParser
namespace LongParser {
std::int64_t Parse(Cell cell, std::int64_t defaultValue);
LongRange ParseRange(Cell cell, std::int64_t defaultValue);
std::vector<std::int64_t> ParseArray(Cell cell);
} // namespace LongParser
namespace FloatParser {
float Parse(Cell cell, float defaultValue);
FloatRange ParseRange(Cell cell, float defaultValue);
std::vector<float> ParseArray(Cell cell);
} // namespace FloatParser
namespace DoubleParser {
double Parse(Cell cell, double defaultValue);
DoubleRange ParseRange(Cell cell, double defaultValue);
std::vector<double> ParseArray(Cell cell);
} // namespace DoubleParser
// Prices in a shop's currency: no exponent. A double holds every price exactly enough to print.
namespace DecimalParser {
double Parse(Cell cell, double defaultValue);
std::vector<double> ParseArray(Cell cell);
} // namespace DecimalParser
namespace StringParser {
std::string Parse(Cell cell); // the cell as written; no value gives the empty text
std::vector<std::string> ParseArray(Cell cell);
std::map<std::string, int> ParseStringToInt(Cell cell, int defaultValue); // "name:5", a line each
std::map<int, std::string> ParseIntToString(Cell cell);
Color ParseColor(Cell cell); // "#RGB", "#RGBA", "#RRGGBB" or "#RRGGBBAA"; anything else is wholly transparent
} // namespace StringParser
namespace ListParser {
std::vector<std::string> Parse(Cell cell); // as StringParser::ParseArray, but "-" is an element
}
namespace DateTimeParser {
// Dates read as UTC, no value as ServerTime::Never. A format is made of d, M, yyyy, HH, mm, ss and characters
// that stand for themselves; the first that fits is taken.
inline constexpr const char* Day = "d.M.yyyy";
inline constexpr const char* TimeAndDay = "HH:mm:ss d.M.yyyy";
ServerTime Parse(Cell cell, std::initializer_list<std::string_view> formats = {Day});
std::optional<ServerTime> TryParse(std::string_view text, std::string_view format);
} // namespace DateTimeParser
namespace ItemParser {
const ItemData* Parse(Cell cell); // none when the catalogue lacks it
std::vector<const ItemData*> ParseArray(Cell cell);
} // namespace ItemParser
namespace MergeResultParser {
// "name:chance:weight", a line each; nullptr for no value.
std::shared_ptr<const MergeResultData> Parse(Cell cell);
} // namespace MergeResultParser
namespace MultiStuffParser {
// "name:chance:weight:conditions", a line each.
std::vector<MultiStuffListItem> ParseArray(Cell cell);
} // namespace MultiStuffParser
namespace ComboResultParser {
std::shared_ptr<const ComboResultData> Parse(Cell cell); // nullptr for no value
}

// A translated text with a sprite, written "sprite:text_key".
struct TextImage {
    std::string text;
    const Sprite* image = nullptr;
};
namespace TextImageParser {
TextImage Parse(Cell cell);
std::vector<TextImage> ParseArray(Cell cell);
} // namespace TextImageParser
namespace VideoPlacementParser {
std::string Parse(Cell cell,
                  std::string_view defaultValue); // a text that holds "video_chest" or "video_lamp"
}

} // namespace Purrfold
