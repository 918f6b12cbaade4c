/*
 * Measures how long a card of twenty sections takes from its XML to a picture, against plain Qt
 * tabs and labels with the same titles and texts. The document is built once, outside the timing.
 * In each round reportRatio first builds and paints the plain window, then opens the card in a new
 * host and paints that.
 */
#include "common/hostlink/host_message.h"
#include "common/widgets/label.h"
#include "graphic/card/section_page.h"
#include "ratio.h"
#include "tests/graphic/card_test_host.h"

#include <QApplication>
#include <QImage>
#include <QTabWidget>

namespace {

constexpr int Sections = 20;

QString cardWithData()
{
    QString layout, body;
    for (int i = 0; i < Sections; ++i) {
        layout += QStringLiteral("<Sez Name=\"S%1\" Top=\"5%\"/>").arg(i);
        body +=
            QStringLiteral("<Sez Name=\"S%1\"><Sub Id=\"S%1\" Tit=\"Sezione %1\"><LAB><Dati Mode=\"IntFun\"><UiKorvo>"
                           "<Oggetto Testo=\"Testo %1\"/></UiKorvo></Dati></LAB></Sub></Sez>")
                .arg(i);
    }
    // One call puts in both texts, so a percent sign inside them is never taken for a place
    // marker.
    return QStringLiteral(
        "<UiKorvo><Service CodiceFinestra=\"0-1\" Funzione=\"F(EXD;*SCO;)\"/><Layout Scheda=\"A;B;C\" "
        "Lib=\"D\">%1</Layout>%2</UiKorvo>")
        .arg(layout, body);
}

QImage pictureOf(QWidget &widget)
{
    QImage image(widget.size(), QImage::Format_RGB32);
    widget.render(&image);
    return image;
}

// From the arrival of a card's document to its complete picture.
void showCard(benchmark::State &state)
{
    const QString document = cardWithData();
    reportRatio(
        state, 3,
        [] {
            QWidget window;
            window.resize(1280, 800);
            for (int i = 0; i < Sections; ++i) {
                auto *tabs = new QTabWidget(&window);
                tabs->setGeometry(0, i * 40, 1280, 40);
                // addTab() hands the label to the tabs, which belong to the window, so leaving the
                // lambda frees them all and counts as bare cost.
                auto *label = new tSchedaLabel;
                label->setText(QStringLiteral("Testo %1").arg(i));
                tabs->addTab(label, QStringLiteral("Sezione %1").arg(i));
            }
            window.show();
            pictureOf(window);
        },
        [&] {
            CardTestHost host;
            TFrmScheda &card = host.open(document);
            host.deliver();
            pictureOf(card);
            // A card that left its sections empty would look fast, so a page without a component
            // turns the run into an error.
            for (const tSchedaTabSheet *page : card.sheets()) {
                if (!page->Componente())
                    state.SkipWithError("A section has no component");
            }
        });
}
BENCHMARK(showCard)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
