#include "private_folders.h"
#include "toolkit/application/program_application.h"

#include <gtest/gtest.h>

int main(int argc, char **argv)
{
    testing::InitGoogleTest(&argc, argv);
    PrivateFolders folders;
    qputenv("QT_QPA_PLATFORM", "offscreen");
    toolkit::ProgramApplication application(argc, argv);
    application.setQuitOnLastWindowClosed(false);
    return RUN_ALL_TESTS();
}
