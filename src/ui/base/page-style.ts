// Phones need no page style.
export {};
