#pragma once

#include "stored_image.h"

#include <functional>

// Reads all picture files below a folder, each under the key that its folders and its name give it: without a type the
// first level of folders names it, the next one the parameter. Icons are GIF and PNG files only. Runs on any thread and
// ends early when stop() answers true.
ImageCache readPictures(const QString &folder, const QString &type, bool onlyIcons, const std::function<bool()> &stop);
