/*
 * Covers the variables kept in memory by tMirvalVariables and those that GetMirVariable and
 * SetMirVariable exchange with the host. The host is a set of replaceable functions behind
 * hostRequests(); the fixture puts in its own, which record a request in sent and return answer.
 * As these functions are shared by the whole process, TearDown clears them, also because they
 * point to the fixture.
 */
#include "common/card/host_requests.h"
#include "common/card/host_variables.h"
#include "common/card/variables.h"
#include "toolkit/core/error.h"

#include <gtest/gtest.h>

namespace {

TEST(Variables, IgnoreCaseAndVanishWithTheirValue)
{
    tMirvalVariables variables;
    variables.set("Name", "a=b");
    variables.set("NAME", "c");
    // Setting an empty value removes the variable or, as here, never creates it.
    variables.set("Other", "");
    EXPECT_EQ(variables.value("name"), "c");
    EXPECT_FALSE(variables.contains("Other"));
    variables.set("name", "");
    EXPECT_TRUE(variables.isEmpty());
}

class HostVariables : public testing::Test
{
protected:
    void SetUp() override
    {
        hostRequests().syncCall = [this](const HostRequest &request) { return take(request); };
        hostRequests().commandFun = hostRequests().syncCall;
        // The added words show in a result whether it went through this second service.
        hostRequests().callServiceInternal = [](const QString &xml) { return QString("service of " + xml); };
    }
    void TearDown() override { hostRequests() = {}; }

    QString take(const HostRequest &request)
    {
        sent.push_back(request);
        return answer;
    }

    QString value(const QString &name)
    {
        // This start value tells a result left untouched from one that was emptied.
        QString result = "before";
        GetMirVariable(name, result);
        return result;
    }

    std::vector<HostRequest> sent;
    QString answer = "answer";
};

TEST_F(HostVariables, AreAskedByTheShapeOfTheirName)
{
    // The name decides how the host is asked. The id drops '|' and '=', the function keeps them.
    // An object holding an EXB function runs that function and passes the answer on to the
    // service. With ZZZ the whole object is asked for as a variable, under an id with I_ in front
    // and with 8 seconds.
    const struct
    {
        const char *name;
        const char *id;
        const char *function;
        int seconds;
        const char *value;
    } cases[] = {
        {"__X", "GETVARIABLE___X", "F(INT;JA_00_20;VAR.GET) 1(J1;VAR;__X)", 120, "answer"},
        {"A|B=C", "GETVARIABLE_ABC", "F(INT;JA_00_20;VAR.GET) 1(J1;VAR;A|B=C)", 0, "answer"},
        {"IMG:J1;FUN;F(EXB;X;Y)", "GETVARIABLE_IMG:J1;FUN;F(EXB;X;Y)", "F(EXB;X;Y)", 120, "service of answer"},
        {"IMG:J1;FUN;F(ZZZ;X;Y)", "I_GETVARIABLE_IMG:J1;FUN;F(ZZZ;X;Y)",
            "F(INT;JA_00_20;VAR.GET) 1(J1;VAR;IMG:J1;FUN;F(ZZZ;X;Y))", 8, "answer"},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(value(c.name), c.value);
        EXPECT_EQ(sent.back().id, c.id);
        EXPECT_EQ(sent.back().function, c.function);
        EXPECT_EQ(sent.back().seconds, c.seconds);
    }
}

TEST_F(HostVariables, EmptyAnswersAndFailures)
{
    for (const char *empty : {"*BLANK", "<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?>\n<UiKorvo/>", ""}) {
        answer = empty;
        EXPECT_EQ(value("FLR.001"), "") << empty;
    }
    // A failing host must neither throw into the caller nor change the result.
    hostRequests().syncCall = [](const HostRequest &) -> QString { throw toolkit::Error("no host"); };
    EXPECT_EQ(value("FLR.001"), "before");
    // With no functions set, reading gives an empty value and writing does nothing.
    hostRequests() = {};
    EXPECT_EQ(value("FLR.001"), "");
    SetMirVariable("a", "b");
}

TEST_F(HostVariables, AreSetInCapitalsAndFromTheEnvironment)
{
    SetMirVariable("name", "Value");
    EXPECT_EQ(sent.back().id, "SETVARIABLE");
    EXPECT_EQ(sent.back().function, "F(INT;JA_00_20;VAR.SET) 1(J1;VAR;NAME)");
    EXPECT_EQ(sent.back().xml, "Value");

    sent.clear();
    qputenv("KORVO_TEST", "yes");
    UI_SendEnvironmentVariables();
    // The process has other environment variables too, so just the one set here is counted. Its
    // name is sent with a star in front.
    const auto isOurs = [](const HostRequest &request) {
        return request.function.contains("VAR;*KORVO_TEST)") && request.xml == "yes";
    };
    EXPECT_EQ(std::count_if(sent.begin(), sent.end(), isOurs), 1);
}

} // namespace
