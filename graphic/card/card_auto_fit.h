#pragma once

class TFrmScheda;
class tSchedaTabSheet;

// Gives the card the size that its component wishes for, within a third of the screen and all of it.
void fitCardTo(TFrmScheda &card, const tSchedaTabSheet &page);
