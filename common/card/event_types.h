#pragma once

// What happens in a component, as the event targets of its section name it.
enum tSchedaEventType {
    sevOnClick,
    sevOnChange,
    sevOnChangeCol,
    sevOnChangeRow,
    sevOnDblClick,
    sevOnDrop,
    sevOnReturn, // back to the card that called this one
    sevOnExpand,
    sevOnInit,
    sevOnUpdate,
    sevOnFocus,
    sevOnLostFocus,
    sevOnAll // targets only: answers every event
};
