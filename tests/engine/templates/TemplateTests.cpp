/*
 * Writes small XML templates into a temporary folder, instantiates them and looks at the objects
 * that come out. The fixture puts that folder first among the resources, registers Greeter as a
 * component that templates can name, and gathers log lines that are more than plain messages. A
 * test calls Write before Make, since Make finds the template by its name under "Test/". Faulty
 * templates are judged by the gathered errors and by what still stands in the tree.
 */
#include "engine/files/Resources.h"
#include "engine/templates/Templates.h"
#include "engine/testing/PlayTest.h"
#include "engine/ui/Label.h"

#include <fstream>

using namespace Purrfold;

namespace {

struct Greeter : Component {
    float volume = 1;
    Ref<Object> listener;
    Ref<Label> sign;
    std::string seen;
    // Freezes what is set at this moment, so a test can tell whether settings and references were
    // filled in before creation and not after it. Volume 3, a listener "Ear" and a sign "meow"
    // give "3Earmeow".
    void OnCreated() override {
        seen =
            std::to_string(int(volume)) + (listener ? listener->name : "nobody") + (sign ? sign->Text() : "");
    }
};

struct TemplateTest : testing::Test {
    // The process id keeps test programs that run at the same time out of each other's files.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("purrfold-templates-" + std::to_string(getpid()));
    PlayTest play;
    std::vector<std::string> errors;
    // Declared after play and errors, so it is destroyed first and the listener no longer runs
    // when they go.
    Connection log;

    TemplateTest() {
        std::filesystem::create_directories(folder / "Prefabs/Test");
        Service<Resources>().AddFirst(folder);
        Service<LogHub>().SetConsole(false);
        log = Service<LogHub>().Listen([this](const LogLine& line) {
            if (line.type != LogType::Log) errors.push_back(line.message);
        });
        Service<ComponentRegistry>().Add<Greeter>(
            "Greeter",
            {{"volume", &Greeter::volume}, {"listener", &Greeter::listener}, {"sign", &Greeter::sign}});
    }
    ~TemplateTest() override { std::filesystem::remove_all(folder); }
    void Write(const std::string& name, const std::string& xml) const {
        // The stream is a temporary: it is closed at the end of this statement, so the file is
        // complete before a template is read from it.
        std::ofstream(folder / ("Prefabs/Test/" + name + ".xml")) << xml;
    }
    Object& Make(const std::string& name, Active active = Active::Yes) {
        return Service<Templates>().Instantiate("Test/" + name, nullptr, active);
    }
};

TEST_F(TemplateTest, ComponentsFindTheirSettingsAndTheWholeTreeWhenTheyAreCreated) {
    // Greeter stands before the objects that it names, and Sign lies inside an inactive Board.
    // Both references can be found only once the whole tree is built.
    Write("Cat", R"(<object tag="pet" position="1 2">
        <Greeter listener="Ear" sign="Board/Sign" volume="3"/>
        <object name="Board" active="no"><object name="Sign"><Label text="meow"/></object></object>
        <object name="Ear"/>
    </object>)");
    // Made inactive, yet seen is filled below: OnCreated does not wait for the object to become
    // active.
    Object& cat = Make("Cat", Active::No);
    EXPECT_EQ(cat.Need<Greeter>().seen, "3Earmeow");
    EXPECT_EQ(cat.templateName, "Cat");
    EXPECT_EQ(cat.tag, "pet");
    EXPECT_EQ(cat.Position(), Vec2(1, 2));
    EXPECT_FALSE(cat.IsActive());
    // Activating the parent leaves the child's own active="no" in force.
    cat.SetActive(true);
    EXPECT_FALSE(cat.Child("Board")->IsActive());
    // The full path with backslashes leads to the same template as "Test/Cat". The new object
    // becomes the last child of the given parent.
    const Object& kitten = Service<Templates>().Instantiate("Prefabs\\Test\\Cat", &cat);
    EXPECT_EQ(&kitten, cat.Children().back());
    EXPECT_TRUE(errors.empty());
}

TEST_F(TemplateTest, IncludesChangeWhatTheyNeedAndFillSlots) {
    // One file holds two templates, found by their own names and not as "Shapes". The slot without
    // a name takes plain children; "Buttons" takes what a fill addresses to it.
    Write("Shapes", R"(<templates>
        <object name="Window">
            <object name="Title"><Label text="?" size="30"/></object>
            <object name="Body"><slot/></object>
            <slot name="Buttons"/>
        </object>
        <include name="Question" template="Test/Window">
            <at path="Title"><Label text="Sure?"/></at>
            <fill slot="Buttons"><object name="Yes"/></fill>
        </include>
    </templates>)");
    // An include of an include: "Buttons" already received Yes from Question and gets No after it.
    // Picture stands in no fill and so lands in the unnamed slot in Body, while Greeter goes onto
    // the root.
    Write("Delete", R"(<include template="Test/Question" position="5 0">
        <Greeter volume="7"/>
        <object name="Picture"/>
        <fill slot="Buttons"><object name="No"/></fill>
    </include>)");
    Object& window = Make("Delete");
    EXPECT_EQ(window.name, "Delete");
    EXPECT_EQ(window.Child("Title")->Need<Label>().Text(), "Sure?");
    // Question changed the text of this label only; the size comes through from Window.
    EXPECT_EQ(window.Child("Title")->Need<Label>().Size(), 30);
    EXPECT_TRUE(window.Child("Body/Picture"));
    EXPECT_EQ(window.Child("Yes")->SiblingIndex() + 1, window.Child("No")->SiblingIndex());
    EXPECT_EQ(window.Need<Greeter>().volume, 7);
    EXPECT_EQ(Make("Window").Child("Title")->Need<Label>().Text(), "?") << "the included one stays as it is";
}

TEST_F(TemplateTest, EveryFaultNamesFileLineAndObjectAndTheRestIsThere) {
    struct Case {
        const char* name;
        const char* xml;
        const char* error;
    };
    const Case cases[] = {
        {"A", "<object>\n  <object name='Sign'>\n    <Lable text='x'/>\n  </object>\n</object>",
         "Test/A.xml:3: \"A/Sign\": there is no component \"Lable\""},
        {"B", "<object>\n<Greeter\n volume='loud'/></object>",
         "Test/B.xml:2: \"B\": Greeter volume: \"loud\" is not made of numbers"},
        {"C", "<object><Label color='red'/></object>",
         "Test/C.xml:1: \"C\": Label color: \"red\" is no colour"},
        {"D", "<object><Label colour='#FFFFFF'/></object>",
         "Test/D.xml:1: \"D\": Label has no setting \"colour\""},
        {"E", "<object>\n<include template='Test/Nowhere'/></object>",
         "Test/E.xml:2: there is no template \"Test/Nowhere\""},
        {"F", "<object>\n\n<include template='Test/F'/></object>",
         "Test/F.xml:3: \"Test/F\" includes itself"},
        {"G", "<object>\n<Greeter listener='Ghost'/></object>",
         "Test/G.xml:2: \"G\": there is no object \"Ghost\""},
        {"H", "<object>\n<object name='x'>\n</object", "Test/H.xml:3: "},
        {"I", "<object active='maybe'/>", "Test/I.xml:1: \"I\": active: \"maybe\" is neither yes nor no"},
        {"J", "<object><Label style='Notte'/></object>",
         "Test/J.xml:1: \"J\": Label style: \"Notte\" is none of: Title"},
    };
    for (const Case& c : cases)
        Write(c.name, c.xml);
    for (const Case& c : cases) {
        Object& made = Make(c.name);
        play.Frame();
        // Errors pile up over the cases, but the file name in the expected text keeps one case
        // from passing on another's error.
        EXPECT_TRUE(std::any_of(errors.begin(), errors.end(),
                                [&](const std::string& e) { return e.find(c.error) != std::string::npos; }))
            << c.error << "\n  got: " << (errors.empty() ? "nothing" : errors.back());
        std::vector<Object*> all{&made};
        // Walks the tree level by level while the vector grows. An index is needed because insert
        // may move the elements and would invalidate iterators.
        for (std::size_t i = 0; i < all.size(); ++i)
            all.insert(all.end(), all[i]->Children().begin(), all[i]->Children().end());
        // A fault still yields an object, with one named "Fault" somewhere in its tree.
        EXPECT_TRUE(std::any_of(all.begin(), all.end(), [](Object* o) { return o->name == "Fault"; }))
            << c.name;
    }
}

} // namespace
