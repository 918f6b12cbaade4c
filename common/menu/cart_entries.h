#pragma once

class TTrayPopUpMenu;

// Adds what every object offers: run its function here or in a new window, and put it into the cart, where users keep
// what they need often.
void addCartEntries(TTrayPopUpMenu &menu);
