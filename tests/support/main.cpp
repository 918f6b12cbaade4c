#include "private_folders.h"

#include <QCoreApplication>
#include <gtest/gtest.h>

int main(int argc, char **argv)
{
    testing::InitGoogleTest(&argc, argv);
    PrivateFolders folders;
    QCoreApplication application(argc, argv);
    return RUN_ALL_TESTS();
}
