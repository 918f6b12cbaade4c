#pragma once

// Gives the test process a home, temporary and configuration folder of its own, gone at its end, so that
// tests run in parallel and never touch the user's files. Called before the application object is made.
class PrivateFolders
{
public:
    PrivateFolders();
    ~PrivateFolders();
    PrivateFolders(const PrivateFolders &) = delete;
    PrivateFolders &operator=(const PrivateFolders &) = delete;
};
