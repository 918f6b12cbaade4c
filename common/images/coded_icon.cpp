/*
 * Splits on the form of the code: without a semicolon it is an icon under J4;ICO, otherwise a
 * picture of the object spelled out.
 */
#include "coded_icon.h"

#include "common/card/object_key.h"
#include "image_provider.h"

QImage codedIcon(const QString &code)
{
    if (code.isEmpty())
        return {};
    TUIGetImage &images = TUIGetImage::shared();
    if (!code.contains(QLatin1Char(';')))
        return images.GetImage(QStringLiteral("J4"), QStringLiteral("ICO"), code, ImgIcon);
    const ObjectKey object = ObjectKey::fromText(code);
    return images.GetImage(object.type, object.parameter, object.code, ImgImage);
}
