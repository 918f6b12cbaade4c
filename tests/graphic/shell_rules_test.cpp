#include "card_test_host.h"
#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_placement.h"
#include "graphic/shell/command_line.h"
#include "graphic/shell/module_card_wrapper.h"
#include "graphic/shell/send_gate.h"
#include "toolkit/core/error.h"

#include <gtest/gtest.h>

namespace {

TEST(CommandLine, TakesOptionsInAnyCaseAndTheLastOfTwo)
{
    const QString home = "F(EXD;*SCO;) 2(MB;SCP_SCH;A)";
    const CommandLine line = CommandLine::fromArguments({"/x/KorTray", "/myport=7000", "/SERVERPORT= 7001",
        "/SERVERHOST=host", "--enc:CI", "/IDE", "/SFUNCTION=F(A)", "/SFUNCTION=" + home});
    EXPECT_EQ(line.ownPort, 7000);
    EXPECT_EQ(line.hostPort, 7001);
    EXPECT_EQ(line.host, "host");
    EXPECT_EQ(line.language, "CI");
    EXPECT_EQ(line.startFunction, home);
    EXPECT_EQ(CommandLine::fromArguments({"/SFUNCTION=" + QString(1200, 'x')}).startFunction.size(), 1000);
    for (const char *wrong : {"/MYPORT=abc", "/MYPORT=", "/SERVERPORT=70000"})
        EXPECT_THROW(CommandLine::fromArguments({wrong}), toolkit::Error) << wrong;
}

TEST(SendGate, KeepsWhatTheProgramOrTheHostCannotTakeNow)
{
    constexpr SendGate::State free = {.cards = 29}, full = {.cards = 30}, left = {.cards = 30, .waitForHide = true},
                              restarts = {.autoRestart = true};
    const struct
    {
        const char *message;
        SendGate::State state;
        SendGate::ObjectCounts held;
        SendGate::Decision expected;
    } cases[] = {
        {"|ACTION|F(EXD;A;B)|", free, {}, SendGate::Send},
        {"|ACTION|F(EXD;A;B)|", full, {}, SendGate::TooManyCards},
        {"|ACTION| F(EXF;A;B)|", left, {}, SendGate::TooManyCards},
        {"|ACTION|F(EXD;A;B)|", {.waitForHide = true}, {}, SendGate::Send},
        {"|ACTION|F(FBK;A;B)|", full, {}, SendGate::Send},
        {"|ACTION|F(FBK;A;B)|", left, {}, SendGate::Drop},
        {"|UNDO|0-1|", left, {}, SendGate::Drop},
        {"|SCO[H=1;M=2157]-{}|F(EXB;A;B)|", left, {}, SendGate::Send},
        {"|UNDO|0-1|", free, {.user = 9001}, SendGate::Restart},
        {"|HALT|", restarts, {.drawing = 9001}, SendGate::Restart},
        {"|HALT|", free, {.drawing = 9500}, SendGate::Send},
        {"|HALT|", free, {.drawing = 9501}, SendGate::TooManyObjects},
        {"|UNDO|0-1|", free, {.drawing = 9501}, SendGate::Send},
    };
    for (const auto &c : cases) {
        SendGate gate;
        gate.counts = [&c] { return c.held; };
        EXPECT_EQ(gate.decide(c.message, c.state), c.expected) << c.message << " " << c.held.user << c.held.drawing;
    }
}

TEST(CardPlacement, FollowsSizesAndWords)
{
    const QSize screen(1920, 1080);
    const struct
    {
        int width, height;
        const char *x, *y;
        QRect expected; // empty: the whole screen
    } cases[] = {
        {0, 0, "", "", {}},
        {1000, 0, "CENTER", "", {460, 0, 1000, 1080}},
        {1001, 0, "CENTER", "", {460, 0, 1001, 1080}}, // halves go to the even side
        {1000, 700, "right", "BOTTOM", {920, 380, 1000, 700}},
        {0, 0, "RIGHT", "CENTER", {}}, // without a size there is nothing to move by
        {1000, 700, "50%", "500", {960, 500, 960, 580}}, // what would leave the screen is cut
        {0, 0, "x", "0%", {}},
    };
    for (const auto &c : cases) {
        CardDisplay display;
        display.sW = c.width;
        display.sH = c.height;
        display.PositionX = c.x;
        display.PositionY = c.y;
        const QRect place = cardPlace(display, cardPosition(display, screen), screen);
        EXPECT_EQ(place, c.expected.isEmpty() ? QRect() : c.expected) << c.x << " " << c.y;
    }
}

TEST(ModuleCard, WrapsDataOfEachKindWithItsSetup)
{
    const struct
    {
        TKorModulo kind;
        const char *setup; // in the data
        const char *component;
        const char *attribute; // of the component's setup
        const char *value;
    } cases[] = {
        {kmGrid, "", "MAT", "ShowTotal", "Yes"},
        {kmGrid, "<Setup _Type=\"INP\"/>", "MAT", "ShowTotal", "Yes"},
        {kmGrid, "<Setup Name=\"A\"/>", "MAT", "Name", "A"},
        {kmChart, "", "CHA", "Typ", "VBAR"},
        {kmChart, "<Setup Typ=\"PIE\"/>", "CHA", "Typ", "PIE"},
        {kmHtml, "", "HTM", "ShowBar", "Yes"},
        {kmInput, "<Setup Load=\"D\" X=\"1\"/>", "INP", "Load", ""},
    };
    for (const auto &c : cases) {
        const QString text = QStringLiteral("<UiKorvo><Service Funzione=\"F(EXB;SVC;MTH)\"/>%1</UiKorvo>").arg(c.setup);
        tSchedaDomDocument data, card;
        ASSERT_TRUE(data.LoadCustomXml(text, false));
        ASSERT_TRUE(card.LoadCustomXml(wrappedCard(text, data, c.kind), false));
        const XmlNode component = card.root().selectFirst(QStringLiteral("Sez/Sub/") + c.component);
        EXPECT_TRUE(component.selectFirst("Dati/UiKorvo/Service")) << c.component;
        EXPECT_EQ(GetAttributeString(component.child("Setup"), c.attribute), c.value) << c.component << c.setup;
        if (c.kind == kmGrid)
            EXPECT_EQ(GetAttributeString(component.parent(), "Id"), "SVCMTH");
        EXPECT_FALSE(card.root().child("Service")) << "the parameters of the data are none of the card";
    }
}

TEST(ModuleCard, TakesSetupAndStylesOutOfTheDataOfAGrid)
{
    const struct
    {
        const char *setup;
        const char *expected; // the component
        const char *userSetup;
        const char *id;
    } cases[] = {
        {"<Setup Name=\"A\" Load=\"D\" UserSetup=\"On\"/>",
            "<MAT><Setup Name=\"A\" Load=\"I\"/><Dati Mode=\"IntFun\"><UiKorvo><Service/></UiKorvo></Dati></MAT>", "On",
            ""},
        {"<Setup><Program><EXB Context=\"CTX\"><Setup Name=\"B\"/></EXB></Program></Setup>",
            "<MAT><Dati Mode=\"IntFun\"><UiKorvo><Service/><Setup><Program><EXB Context=\"CTX\"><Setup "
            "Name=\"B\"/></EXB>"
            "</Program></Setup></UiKorvo></Dati></MAT>",
            "On", "CTX"},
    };
    for (const auto &c : cases) {
        const QString text =
            QStringLiteral("<UiKorvo><Service/>%1<Styles><Style Name=\"S\"/></Styles></UiKorvo>").arg(c.setup);
        tSchedaDomDocument data, card;
        ASSERT_TRUE(data.LoadCustomXml(text, false));
        ASSERT_TRUE(card.LoadCustomXml(wrappedCard(text, data, kmGrid), false));
        const XmlNode section = card.root().selectFirst("Sez/Sub");
        EXPECT_EQ(section.child("MAT").toXml().toStdString(), c.expected);
        EXPECT_EQ(GetAttributeString(section, "UserSetup"), c.userSetup);
        if (*c.id)
            EXPECT_EQ(GetAttributeString(section, "Id"), c.id);
        EXPECT_TRUE(card.root().selectFirst("Styles/Style"));
    }
}

} // namespace
