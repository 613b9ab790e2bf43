// A phone is as wide as itself.
export {};
