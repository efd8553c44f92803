/*
 * Checks how CSV text turns into cells, records, keyed values and grids, and what is reported when
 * it can't. Some tests hand the text straight to a table; others write a file with Table and then
 * load it by path, so the write has to come first. Failures are compared as messages through
 * ErrorOf or Logged, which pins down the file and line they name. Once DataReport starts checking,
 * a bad cell is collected as a fault instead of ending the table.
 */
#include "data/DataTest.h"

#include "data/DataReport.h"
#include "data/formats/CellParsers.h"
#include "data/tables/CsvLoader.h"
#include "data/tables/CsvTable.h"
#include "data/tables/RawTableLoader.h"
#include "engine/scene/Stage.h"

using namespace Purrfold;

namespace {

struct Tables : DataTest {};

using Cells = std::vector<std::optional<std::string>>;
// Keeps a missing cell (nullopt) apart from an empty one (""). The count may exceed the cells in
// the row, which is how the tests show where a row ends.
Cells Read(const TableRow& row, std::size_t count) {
    Cells cells;
    for (std::size_t i = 0; i < count; ++i)
        cells.push_back(row[i] ? std::optional(row.Text(i)) : std::nullopt);
    return cells;
}

TEST_F(Tables, QuotedCellsHoldCommasLinesAndQuotes) {
    const CsvTable table("Data\\items", "name,note,third\r\n"
                                        "yarn,\"red, soft\nand \"\"round\"\"\",\r\n"
                                        "\r\n"
                                        "fish,5\" long");
    ASSERT_EQ(table.RowCount(), 2u);
    EXPECT_EQ(Read(table.Row(0), 4), (Cells{"yarn", "red, soft\nand \"round\"", "", std::nullopt}));
    // A quote in the middle of an unquoted cell is plain text and opens nothing.
    EXPECT_EQ(Read(table.Row(1), 3), (Cells{"fish", "5\" long", std::nullopt}));
    // Lines are counted in the file, not in rows: the header is 1, yarn takes 2 and 3 because of
    // its quoted break, the blank line is 4, so fish stands on 5.
    EXPECT_EQ(table.Row(1).Line(), 5);
    EXPECT_EQ(table.Header()[0], "name");
}

TEST_F(Tables, ABadCellEndsTheTableAndNamesItsPlace) {
    const CsvTable table("Data\\Levels\\level_1\\shop", "name,width\na,1\nb,\"x\ny\"\nc,3\nd,wide\n");
    int sum = 0;
    const auto read = [&](const TableRow& row) { sum += IntegerParser::Parse(row[1], 0); };
    EXPECT_EQ(ErrorOf([&] { table.ForEach(read); }),
              "Levels/level_1/shop.csv:3: \"x\ny\" is not a whole number (width)");
    // Only row a was added; the throw at b kept c's 3 out of the sum.
    EXPECT_EQ(sum, 1);
    // An unclosed quote already fails in the constructor, and the message gives the line where the
    // quote opened.
    EXPECT_NE(ErrorOf([] { CsvTable("Data\\a", "h\n\"open\n"); }).find("a.csv:2"), std::string::npos);

    // A check goes on, and tells them all.
    Service<DataReport>().StartChecking();
    table.ForEach(read);
    // The second run adds a and c to the 1 from before: 1 + 1 + 3. Rows b and d add nothing, as
    // their cells are faults.
    EXPECT_EQ(sum, 5);
    ASSERT_EQ(Service<DataReport>().Faults().size(), 2u);
    EXPECT_EQ(Service<DataReport>().Faults()[1],
              "Levels/level_1/shop.csv:6: \"wide\" is not a whole number (width)");
}

TEST_F(Tables, ACheckTellsWhichCellNamesWhatDoesNotExist) {
    auto& report = Service<DataReport>();
    report.StartChecking();
    CsvTable("Data\\items", "name,merge\nyarn_1,yarn_2\nyarn_2,yarn_9\nyarn_3,-\n")
        .ForEach([](const TableRow& row) { ExpectName(NameKind::Item, *row[1], "merge result"); });
    // ExpectName only notes the name and its place; the verdict falls here, once the known names
    // can be asked. The dash of yarn_3 raises no fault.
    report.Resolve(NameKind::Item, [](const std::string& name) { return name == "yarn_2"; });
    EXPECT_EQ(report.Faults(),
              std::vector<std::string>{"items.csv:3: merge result \"yarn_9\" does not exist (merge)"});
    EXPECT_FALSE(report.HasExpected());
}

TEST_F(Tables, RawRecordsAreCutAtTheirMarksAndKeepTheirLineBreaks) {
    const RawTable table("Data\\rewards", "@,name,method,stuff,end\r\n"
                                          "@,  gift,bubble,\"a, \"\"b\"\"\",-\r\n"
                                          "@,two,x\ny,\\n1\r\n"
                                          "@,alone");
    ASSERT_EQ(table.Records().size(), 3u);
    EXPECT_EQ(table.ColumnCount(), 4u);
    EXPECT_EQ(table.Records()[0].key, "gift");
    EXPECT_EQ(table.Records()[1].line, 3);
    EXPECT_EQ(table.Records()[2].key, ""); // no comma, no name
    EXPECT_EQ(RawTable::Cut(table.Records()[0].text, 4), (Cells{"gift", "bubble", "a, \"b\"", "-\r\n"}));
    // Outside quotes a line break stays in the cell, and a backslash is dropped while the
    // character after it stays, so \n1 becomes n1.
    EXPECT_EQ(RawTable::Cut(table.Records()[1].text, 4), (Cells{"two", "x\ny", "n1\r\n", std::nullopt}));
    EXPECT_TRUE(RawTable("Data\\rewards", "@,name,method\n @, ").Records().empty());

    // Editors put a byte order mark before it all.
    Table("marked", "\xEF\xBB\xBF@,name,end\n@,one,-\n");
    EXPECT_EQ(RawTable::Load("Data\\marked").Records().size(), 1u);
    // If the mark were not skipped, its three bytes would cling to the first header cell.
    EXPECT_EQ(CsvTable::Load("Data\\marked").Header()[0], "@");
}

TEST_F(Tables, ALongQuotedCellIsCutWithoutTrouble) {
    // Builds about 1.2 million characters of quotes and commas. A cut that recursed for each piece
    // could run out of stack here, so finishing at all matters more than the cell compared.
    std::string text = "a,";
    for (int i = 0; i < 300'000; ++i)
        text += "\"\",\"";
    EXPECT_EQ(RawTable::Cut(text, 2)[0], "a");
}

struct NumberLoader : RawTableLoader<int> {
    // Counts the calls of Read to show when records are parsed; mutable because Read is const.
    mutable int reads = 0;
    NumberLoader()
        : RawTableLoader("Data\\numbers", "Numbers", "Empty number name") {}
    std::optional<int> Read(const std::string&, const TableRow& row) const override {
        ++reads;
        return IntegerParser::Parse(row[1], 0);
    }
};

TEST_F(Tables, RawRecordsAreReadOnceWhenWanted) {
    Table("numbers", "@,name,value,end\n@,one,1,-\n@,bad,x,-\n@,one,11,-\n@,nothing");
    const NumberLoader numbers;
    // The record without a comma has an empty key. It is logged while the loader is built, before
    // any value is read.
    EXPECT_TRUE(Logged("numbers.csv:5: Empty number name"));
    EXPECT_EQ(numbers.reads, 0);
    const int* one = numbers.Get("one");
    EXPECT_EQ(*one, 11); // the later record
    EXPECT_EQ(numbers.Get("one"), one);
    // Still one read: the earlier record of the same name was skipped unparsed, and the second Get
    // returned the kept value.
    EXPECT_EQ(numbers.reads, 1);
    EXPECT_EQ(numbers.Get("two"), nullptr);
    EXPECT_EQ(ErrorOf([&] { numbers.Get("bad"); }), "numbers.csv:3: \"x\" is not a whole number (value)");
    EXPECT_EQ(ErrorOf([] { CsvTable::Load("Data\\none"); }), "No resource with path Data\\none exists");
}

TEST_F(Tables, AGridIsWrittenAsItIsRead) {
    Table("grid", ",1,2,3\n1,a,\"b,c\"\n2,-,,d\n");
    // The 1 leaves out the label row and label column, so At(0, 0) is the cell "a". At takes the
    // column first, then the row.
    TextGrid grid = CsvLoader::LoadGrid("Data\\grid", 1);
    ASSERT_EQ(grid.Width(), 3);
    ASSERT_EQ(grid.Height(), 2);
    EXPECT_EQ(grid.At(1, 0), "b,c");
    EXPECT_EQ(grid.At(2, 0), std::nullopt);
    EXPECT_EQ(grid.At(2, 1), "d");

    CsvLoader::SaveGrid(folder / "Data" / "saved.csv", grid);
    // Saving changes the grid it is given: the cell missing at the end of the first row is now a
    // dash in memory too.
    EXPECT_EQ(grid.At(2, 0), "-");
    std::ifstream file(folder / "Data" / "saved.csv");
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), ",1,2,3\n1,a,\"b,c\",-\n2,-,-,d");
    EXPECT_EQ(CsvLoader::LoadGrid("Data\\saved", 1).At(1, 0), "b,c");
}

TEST_F(Tables, TheOldToNewMapHasFiftyColumnsAtMost) {
    Table("map", "a,\"b\",\r\nc");
    const TextGrid map = CsvLoader::LoadOldToNewMap("Data\\map");
    EXPECT_EQ(map.Width(), 50);
    EXPECT_EQ(map.Height(), 2);
    // Unlike the other readers, this one keeps the quotes as part of the cell.
    EXPECT_EQ(map.At(1, 0), "\"b\"");
    EXPECT_EQ(map.At(2, 0), "");
    EXPECT_EQ(map.At(3, 0), std::nullopt);
    // Fifty commas make 51 cells, one more than the fixed width.
    Table("wide", std::string(50, ','));
    EXPECT_THROW(CsvLoader::LoadOldToNewMap("Data\\wide"), std::out_of_range);
}

} // namespace
